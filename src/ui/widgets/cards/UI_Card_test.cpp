/*
 * Tests the card widgets against small scenes written as JSON, with a fresh card made for each
 * test. The first fills a card cell and checks its stars, lock and level text; the second plays
 * the enhancement animation and checks the picture's material and the icon slots; the third looks
 * up a cut-in row. Scene objects are found by the names given in the JSON, so a name changed there
 * must change in the checks too.
 */
#include "assets/AssetCache.h"
#include "config/records/Items.h"
#include "config/records/Skills.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "items/catalogue/ItemMgr.h"
#include "items/kinds/CharacterCard.h"
#include "testing/UiTest.h"
#include "ui/widgets/cards/CardUpdateAnim.h"
#include "ui/widgets/cards/UI_Card.h"
#include "utils/Utils.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
struct CharacterCardTest : UiTest {
    void SetUp() override {
        // The asset files are added before the base SetUp and AssetCache::Init run, and the card
        // is made last, after ItemMgr is initialised.
        for (const std::string effect : {"e_ui_cc_rainbow_star_loop_mask", "E_card_ball"})
            AddFile("Resources/Prefabs/Particle/other/G4_UI/other/" + effect + ".prefab", "{}");
        for (const std::string size : {"big", "small"})
            AddFile("Resources/Shaders/Shader_major/qianghuatupo_" + size + "_icon.mat", R"({"shader": "Standard"})");
        UiTest::SetUp();
        AssetCache::Init();
        ItemMgr::Initialize();
        card = Utils::GetNewCard(1, 1, 1, 1, /*level=*/12, /*breakLevel=*/0);
    }

    std::shared_ptr<CharacterCard> card; // of rarity 3
};
} // namespace

TEST_F(CharacterCardTest, ACellShowsStarsAndARainbowOnceAllSkillsAreAtTheirBest) {
    const auto cell = Add(R"({"components": [{"type": "Game.UI_Card", "level": "Level", "objLock": "Lock",
        "stars": ["S1", "S2", "S3", "S4"]}], "children": [{"name": "Level", "components": [{"type": "UiText"}]},
        {"name": "Lock"}, {"name": "S1"}, {"name": "S2"}, {"name": "S3"}, {"name": "S4"}]})")
                          ->Get<UI_Card>();
    // Three levels stay at 4, so the second passive skill alone decides each case below: 0 doesn't
    // hold the rainbow back, 3 does, and 4 brings it back.
    card->PassiveSkillLevel = card->TacticalSkillLevel = card->ResistanceSkillLevel = 4;
    // The first pair is spelled out because the list's element type is deduced from it.
    for (const auto& [secondSkill, hasRainbow] : {std::pair{0, true}, {3, false}, {4, true}}) {
        card->PassiveSkillLevel2 = secondSkill;
        cell->SetData(card);
        EXPECT_EQ(IsShown("S1/effstar"), hasRainbow);
    }
    // SetData has run three times by now, so a single child shows that repeated calls don't pile
    // up effects, even under a hidden star.
    EXPECT_EQ(Find("S4")->ChildCount(), 1);
    // Rarity 3 lights the third star and leaves the fourth hidden.
    EXPECT_TRUE(IsShown("S3") && !IsShown("S4") && !IsShown("Lock"));
    EXPECT_EQ(TextOf("Level"), "Lv.12");
}

TEST_F(CharacterCardTest, AnEnhancementShowsAWindowOfThePictureAndTheIconsThatThereAre) {
    Add(R"({"children": [{"name": "ShowEftParent"}, {"name": "Anim", "components": [{"type": "Game.CardUpdateAnim"}], "children": [
        {"name": "ui_cc_qianghuatupo_card_prefab", "children": [{"name": "Plane001", "components": [{"type": "MeshRenderer"}]}]},
        {"name": "ui_cc_qianghuatupo_icon_prefab", "children": [
          {"name": "Slot1", "children": [{"components": [{"type": "MeshRenderer"}]}]}, {"name": "Slot2"}]}]}]})");
    // Taken by reference, as edits to a copy would not reach the card that PlayAnim is given.
    CharacterCardItemBaseInfo& info = *card->TemplateInfo();
    info.PicCard = "BG/bg_loading01.png";
    info.CardShowType = 2;
    info.ScaleNum = 1;
    info.Rarity = 9; // has no border

    Find<CardUpdateAnim>("Anim")->PlayAnim(card, /*type=*/1, /*count=*/6, {Value(info.PicCard)});
    const Ref<Material> material = Find<MeshRenderer>("Plane001")->SharedMaterial();
    // The expected window is 520 by 620 out of 1200 by 720, and it is centred: (1200 - 520) / 2 =
    // 340 and (720 - 620) / 2 = 50.
    EXPECT_THAT(material->GetScale("_Card_Texture"), IsAt(520 / 1200.0f, 620 / 720.0f));
    EXPECT_THAT(material->GetOffset("_Card_Texture"), IsAt(340 / 1200.0f, 50 / 720.0f));
    // One icon is passed for two slots, so the second slot is hidden although the count is 6.
    EXPECT_TRUE(IsShown("Slot1") && !IsShown("Slot2"));
    // One child comes from the JSON and the other is added by the animation; once the object is
    // switched off, the added one must be gone within two frames.
    EXPECT_EQ(Find("Slot1")->ChildCount(), 2);

    Find("Anim")->SetActive(false);
    StepFrames(2);
    EXPECT_EQ(Find("Slot1")->ChildCount(), 1);
}

TEST_F(CharacterCardTest, ACutInIsFoundByAllPartsOfTheId) {
    // ASSERT stops the test here on a null result, which the next line would dereference.
    ASSERT_TRUE(CutInExpression::GetConfig(*card));
    // Writes through the returned pointer, so the test needs GetConfig to hand out the stored row
    // and not a copy. With the row's level changed, the same card must no longer match.
    CutInExpression::GetConfig(*card)->Level = 2;
    EXPECT_FALSE(CutInExpression::GetConfig(*card));
}
