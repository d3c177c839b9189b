#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "game/assets/AssetCache.h"
#include "game/config/records/Items.h"
#include "game/config/records/Skills.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/ui/widgets/cards/CardUpdateAnim.h"
#include "game/ui/widgets/cards/UI_Card.h"
#include "game/utils/Utils.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
struct CharacterCardTest : UiTest {
    void SetUp() override {
        // The prefabs are empty objects, which is enough because the tests look only at the number
        // and names of the instances.
        for (const std::string effect :
             {"e_ui_cc_rainbow_star_loop_mask", "E_card_ball", "E_card_qianghua", "E_card_tupo"})
            AddFile("Resources/Prefabs/Particle/other/G4_UI/other/" + effect + ".prefab", "{}");
        for (const std::string size : {"big", "small"})
            AddFile("Resources/Shaders/Shader_major/qianghuatupo_" + size + "_icon.mat", R"({"shader": "Standard"})");
        UiTest::SetUp();
        AssetCache::Init();
        ItemMgr::Initialize();
        // The cell test expects this level as "Lv.12".
        card = Utils::GetNewCard(1, 1, 1, 1, /*level=*/12, /*breakLevel=*/0);
    }

    void AddPresentation() {
        // Slot1 has a child with a renderer and Slot2 has none, a difference that the enhancement
        // test relies on.
        Add(R"({"children": [{"name": "ShowEftParent"}, {"name": "Anim", "components": [{"type": "Game.CardUpdateAnim"}], "children": [
        {"name": "ui_cc_qianghuatupo_card_prefab", "children": [{"name": "Plane001", "components": [{"type": "MeshRenderer"}]}]},
        {"name": "ui_cc_qianghuatupo_icon_prefab", "children": [
          {"name": "Slot1", "children": [{"components": [{"type": "MeshRenderer"}]}]}, {"name": "Slot2"}]}]}]})");
        // These values go into the card's template, not into the card itself.
        CharacterCardItemBaseInfo& info = *card->TemplateInfo();
        info.PicCard = "BG/bg_loading01.png";
        info.CardShowType = 2;
        info.ScaleNum = 1;
        info.Rarity = 9; // has no border
    }

    // Gives an object an animator with an idle state and two more, each with a clip of its name.
    static Ref<Animator> Animate(std::string_view path, std::string_view first, std::string_view second) {
        // Each clip has the name of its state, so the list of current clips tells which state is
        // playing.
        std::string json =
            R"({"clips": [{"name": "idle", "length": 1}, {"name": "$1", "length": 1}, {"name": "$2", "length": 1}],
            "layers": [{"name": "Base Layer", "start": "idle", "states": [
              {"name": "idle", "clip": "idle"}, {"name": "$1", "clip": "$1"}, {"name": "$2", "clip": "$2"}]}]})";
        json = Text::Replace(Text::Replace(json, "$1", first), "$2", second);

        const Ref<Animator> animator = Find(path)->Add<Animator>();
        animator->SetController(AnimatorController::Read(json, path));
        return animator;
    }

    std::shared_ptr<CharacterCard> card; // of rarity 3
};
} // namespace

TEST_F(CharacterCardTest, ACellShowsStarsAndARainbowOnceAllSkillsAreAtTheirBest) {
    // The cell has four star objects for a card of rarity 3, so the last one has to stay hidden.
    const auto cell = Add(R"({"components": [{"type": "Game.UI_Card", "level": "Level", "objLock": "Lock",
        "stars": ["S1", "S2", "S3", "S4"]}], "children": [{"name": "Level", "components": [{"type": "UiText"}]},
        {"name": "Lock"}, {"name": "S1"}, {"name": "S2"}, {"name": "S3"}, {"name": "S4"}]})")
                          ->Get<UI_Card>();
    // All three equal the cell's default MaxSkillLevel, which leaves the second passive skill to
    // decide alone.
    card->PassiveSkillLevel = card->TacticalSkillLevel = card->ResistanceSkillLevel = 4;
    // Level 0 means nothing to gain from that skill, 3 leaves one level open and 4 leaves none.
    // The order also checks that a rainbow goes away and comes back on the same cell.
    for (const auto& [secondSkill, hasRainbow] : {std::pair{0, true}, {3, false}, {4, true}}) {
        card->PassiveSkillLevel2 = secondSkill;
        cell->SetData(card);
        EXPECT_EQ(IsShown("S1/effstar"), hasRainbow);
    }
    // The rainbow was wanted twice, yet the star has one child, so the second time reused the
    // first effect. Hidden stars get it too.
    EXPECT_EQ(Find("S4")->ChildCount(), 1);
    EXPECT_TRUE(IsShown("S3") && !IsShown("S4") && !IsShown("Lock"));
    EXPECT_EQ(TextOf("Level"), "Lv.12");
}

TEST_F(CharacterCardTest, AnEnhancementShowsAWindowOfThePictureAndTheIconsThatThereAre) {
    AddPresentation();
    // The count of 6 is larger than the number of slots in the scene.
    Find<CardUpdateAnim>("Anim")->PlayAnim(card, /*type=*/1, /*count=*/6, {Value(card->TemplateInfo()->PicCard)});
    const Ref<Material> material = Find<MeshRenderer>("Plane001")->SharedMaterial();
    // The window covers 520 of 1200 across and 620 of 720 in height. The offsets 340 and 50 are
    // half of what remains each way, so it is centred.
    EXPECT_THAT(material->GetScale("_Card_Texture"), IsAt(520 / 1200.0f, 620 / 720.0f));
    EXPECT_THAT(material->GetOffset("_Card_Texture"), IsAt(340 / 1200.0f, 50 / 720.0f));
    EXPECT_TRUE(IsShown("Slot1") && !IsShown("Slot2"));
    // One child comes from the scene and the other from the presentation.
    EXPECT_EQ(Find("Slot1")->ChildCount(), 2);

    Find("Anim")->SetActive(false);
    // By the end of these frames the added child must be gone, leaving the slot's own.
    StepFrames(2);
    EXPECT_EQ(Find("Slot1")->ChildCount(), 1);
}

TEST_F(CharacterCardTest, EachKindOfPresentationPlaysItsStatesAndItsEffect) {
    AddPresentation();
    const auto big = Animate("ui_cc_qianghuatupo_card_prefab", "ui_cc_awaken_card_qianghua", "ui_cc_awaken_card_tupo");
    const auto icons = Animate("ui_cc_qianghuatupo_icon_prefab", "ui_cc_qianghua_icon", "ui_cc_tupo_icon");

    // The word stands for the type in the expected names of both clips and of the effect.
    for (const auto& [type, word] : {std::pair<int, std::string>{2, "qianghua"}, {3, "tupo"}}) {
        // Switches the object off before each run, so the second does not start on top of the
        // first.
        Find("Anim")->SetActive(false);
        // Starting from Lua also covers the binding of PlayAnim, with the pictures passed as a
        // table.
        RunLua("find('Anim'):Get('Game.CardUpdateAnim'):PlayAnim(Game.Utils.GetNewCard(1, 1, 1, 1, 1, 0), " +
               std::to_string(type) + ", 1, {'BG/bg_loading01.png'})");
        StepFrames(2);
        // The list must hold exactly this clip, so an idle state that still plays fails the test.
        EXPECT_THAT(big->CurrentClips(), testing::ElementsAre("ui_cc_awaken_card_" + word));
        EXPECT_THAT(icons->CurrentClips(), testing::ElementsAre("ui_cc_" + word + "_icon"));
        // In the second pass this also shows that the first effect has been removed. It asserts
        // because the next line reads the child.
        ASSERT_EQ(Find("ShowEftParent")->ChildCount(), 1);
        EXPECT_THAT(Find("ShowEftParent")->Child(0)->Name(), testing::HasSubstr("E_card_" + word));
    }
}

TEST_F(CharacterCardTest, ACutInIsFoundByAllPartsOfTheId) {
    ASSERT_TRUE(CutInExpression::GetConfig(*card));
    // The pointer leads to the configuration's own record, so the change makes the same card miss
    // although the other three parts still match.
    CutInExpression::GetConfig(*card)->Level = 2;
    EXPECT_FALSE(CutInExpression::GetConfig(*card));
}
