/*
 * Checks the bars, the rescue marker and the ring under a girl by what the scene shows: sprites,
 * slider values, texts and positions. The tests start from a fight with one girl and a bare object
 * named "Unit" to hang bars on. Calls go in through HUD, HUD_Hp::ins or Lua, and where the result
 * depends on updates, StepFrames or StepSeconds runs before the checks.
 */
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/hud/overlay/HUD.h"
#include "game/hud/overlay/HUD_Hp.h"
#include "game/hud/screen/HudTools.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/bars/UISlider.h"
#include "testing/fight/HudTest.h"

using namespace Engine;
using namespace Game;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
// The sample's layers are red, orange, violet, blue and green.
class UnitBarsTest : public Testing::HudTest {
  protected:
    void SetUp() override {
        StartFight({.girls = 1});
        unit = Scene::New("Unit");
    }

    // Returns the one bar that shows of a kind, or null.
    static ObjectRef ShownBar(std::string_view kind) {
        // Takes the first active child whose name begins with the kind, so hidden templates and
        // bars do not count, and a test should have one bar of a kind on screen.
        for (const auto& bar : Window("UI_HUD/Content")->Children())
            if (bar->IsActive() && bar->Name().starts_with(kind)) return bar;
        return {};
    }

    static std::string ColorOf(const ObjectRef& bar, std::string_view part) {
        const auto image = Hud::Part<Image>(bar, part);
        // An image that is switched off reads as "none", which lets the tables below expect a
        // missing next layer like a colour.
        return image->IsActive() ? image->Sprite()->Name() : "none";
    }

    ObjectRef unit;
};

TEST_F(UnitBarsTest, AMonstersBarShowsItsLayerOverTheNext) {
    HUD::RegisterMonster(unit, 7, /*currLayer=*/1, /*layerCount=*/3, "", /*offset=*/2, /*HasBreak=*/false);
    const auto bar = ShownBar("MonsterHp");
    EXPECT_FALSE(bar->Child("Magazine")->IsActive());

    // Layer 3 of 3 has no next layer to show beneath it. Layer 5 of 9 has one, but the sample's
    // colours end at green, so nothing shows beneath, and layer 6 stays green.
    const struct {
        int layer, lastLayer;
        const char *fill, *next;
    } cases[] = {{1, 3, "bar_red", "bar_orange"},
                 {3, 3, "bar_violet", "none"},
                 {2, 9, "bar_orange", "bar_violet"},
                 {5, 9, "bar_green", "none"},
                 {6, 9, "bar_green", "none"}};

    // The same bar goes through all cases, and 2 of 9 follows 3 of 3 so that the next layer has to
    // come back after it was switched off.
    for (const auto& [layer, lastLayer, fill, next] : cases) {
        HUD::UpdateMonsterHp(7, /*rate=*/0.25f, layer, lastLayer, /*mpRate=*/1);
        EXPECT_EQ(ColorOf(bar, "SldHP/Mask/ImgFill"), fill) << layer;
        EXPECT_EQ(ColorOf(bar, "SldHP/Mask2/Bg"), next) << layer;
    }
    EXPECT_EQ(Hud::Part<UISlider>(bar, "SldHP/Mask")->Value(), 0.25f);
}

TEST_F(UnitBarsTest, AMonstersBarFollowsItAndComesBackClean) {
    // Gives the bar an icon, skills, a break gauge and a rate of 0, so that there is something to
    // clean up when the bar is used again.
    RunLua(R"(Game.HUD.RegisterMonster(Engine.Scene.Find('Unit'), 7, 1, 1, 'UI/Common/win1150.png', 2, true)
              Game.HUD.UpdateMonsterSkills(7, {1002, 1005, 1007, 1008, 20068})
              Game.HUD.UpdateMonsterHp(7, 0, 1, 1, 0))");
    const auto bar = ShownBar("MonsterHp");
    unit->SetPosition({3, 0, 2});
    StepFrames();
    // The offset of 2 raises the unit's point (3, 0, 2) to (3, 2, 2), where the bar must be to
    // within a pixel.
    EXPECT_LT(Distance(Panels::ScreenPoint(bar), Camera::Main()->WorldToScreen({3, 2, 2}).XY()), 1);
    EXPECT_EQ(ColorOf(bar, "PnlSkillInfo/Skill4/Icon"), "skill_heal");

    Scene::DestroyNow(unit);
    StepFrames();
    EXPECT_LT(Panels::ScreenPoint(bar).y, 0) << "the bar of a unit that is gone is out of sight";

    HUD::RemoveMonster(7);
    HUD::RegisterMonster(Scene::New("Next"), 8, 1, 1, "", /*offset=*/2, /*HasBreak=*/false);
    // The pool must hand out the very same object, or the checks below would say nothing about
    // traces of its former monster.
    ASSERT_EQ(ShownBar("MonsterHp"), bar);
    EXPECT_EQ(Hud::Part<UISlider>(bar, "SldHP/Mask")->Value(), 1);
    EXPECT_FALSE(bar->Child("ImgType")->IsActive());
    EXPECT_FALSE(bar->Child("PnlSkillInfo")->IsActive());
}

TEST_F(UnitBarsTest, TheBossBarCountsTheLayersLeft) {
    const auto count = Part<UiText>("UI_HUD/Content/BossHp/Blood/TxtNum");
    // Kept for the last check: the bar may change the size for the infinity sign, and a new
    // introduction has to bring it back.
    const int fontSize = count->FontSize();
    const auto introduce = [] { HUD::SetBossHpActive(true, 1, "", /*layerCount=*/5, "Npc/boss.png", "Vendor"); };

    introduce();
    EXPECT_EQ(TextOf("UI_HUD/Content/BossHp/Text"), "Vendor");
    HUD::UpdateBossHp(0.5f, /*currLayer=*/4, /*maxLayer=*/5, 1, /*infiniteHp=*/false);
    // The current layer counts as left: on layer 4 of 5 there remain 4 and 5, so 5 - 4 + 1 = 2.
    EXPECT_EQ(count->Text(), "x2");

    // Layer 0 comes before the first, so the bar must look untouched: x5, not x6, and full in
    // spite of the rate of 0.
    HUD::UpdateBossHp(0, /*currLayer=*/0, /*maxLayer=*/5, 1, /*infiniteHp=*/false);
    EXPECT_EQ(count->Text(), "x5");
    EXPECT_EQ(Part<UISlider>("UI_HUD/Content/BossHp/Blood/Mask")->Value(), 1);

    HUD::UpdateBossHp(1, 1, 5, 1, /*infiniteHp=*/true);
    EXPECT_EQ(count->Text(), "∞");
    introduce();
    EXPECT_EQ(count->FontSize(), fontSize);
}

TEST_F(UnitBarsTest, MonstersHaveTheirBarsAgainAfterAComic) {
    constexpr int Slime = 101, Vendor = 110;
    SpawnMonster(Slime, {0, 0, 5});
    const auto boss = SpawnMonster({.enemyID = Vendor, .charType = AIData::EAICharType::EACT_Boss}, {0, 0, 20});
    StepSeconds(1);
    // Hurts the boss before the layer closes, so the count after reopening has to come from its
    // present state. The slime is left unhurt, and its bar must come back full.
    boss->AddHp(-boss->MaxHitPoint() / 2);

    RunLua("UI.Close('UI_HUD')  UI.Open('UI_HUD')");
    StepFrames(2);
    ASSERT_TRUE(ShownBar("MonsterHp"));
    EXPECT_EQ(Hud::Part<UISlider>(ShownBar("MonsterHp"), "SldHP/Mask")->Value(), 1);
    EXPECT_TRUE(IsShown("UI_HUD/Content/BossHp"));
    EXPECT_EQ(TextOf("UI_HUD/Content/BossHp/Blood/TxtNum"), "x2");
}

TEST_F(UnitBarsTest, AGirlsBarShowsForAWhileAfterEachChange) {
    // Waits until no bar from the start of the fight shows, so the one found below must come from
    // the change of hit points.
    StepSeconds(8);
    ASSERT_FALSE(ShownBar("GirlHp"));

    Girl()->SetCurrHitPoint(Girl()->MaxHitPoint() / 2);
    StepSeconds(0.2);
    const auto bar = ShownBar("GirlHp");
    ASSERT_TRUE(bar);
    EXPECT_NEAR(Hud::Part<UiRect>(bar, "Bg/SldHP/Mask/Mask2")->AnchoredPosition().x, -42.5f, 0.5f);
    EXPECT_EQ(Hud::Part<Image>(bar, "Bg/SldHP/Mask/Mask2/ImgFill")->Color(), Color(Hud::HpYellow));

    // Shows the bar again 0.2 seconds into its fade, then waits longer, so that a fade still
    // running would have time to switch it off.
    HUD_Hp::ins->HideHp(0);
    StepSeconds(0.2);
    HUD_Hp::ins->ShowHp(0);
    StepSeconds(0.5);
    EXPECT_TRUE(bar->IsActive()) << "showing stops the fade";
}

TEST_F(UnitBarsTest, ARescueMarkerCountsUnlessItIsFrozen) {
    const auto object = HUD_Hp::ins->InstantiateGirlSave(*Girl(), {});
    const auto marker = Girl()->DeadSave;
    // The countdown goes from 2 to 1 in the first second and is then frozen, so the share stays at
    // 1 / 2; unfrozen, it would be at 0 by the check.
    marker->allTime = marker->nowTime = 2;
    StepSeconds(1);
    marker->DontChangeTime = true;
    StepSeconds(1);
    EXPECT_NEAR(marker->fill->FillShare(), 0.5f, 0.02f);

    // DontChangeTime is still set, but a rescue ignores it: 1 + 2 seconds is cut to the full 2, a
    // share of exactly 1.
    marker->IsAdd = true;
    StepSeconds(2);
    EXPECT_EQ(marker->fill->FillShare(), 1);

    HUD_Hp::ins->DestroyDeadSave(*Girl());
    // Gives the destruction a frame to take effect; after it the reference held here must read as
    // null.
    StepFrames();
    EXPECT_FALSE(object);
    EXPECT_FALSE(Girl()->DeadSave);
}

TEST_F(UnitBarsTest, AReopenedLayerGetsItsPools) {
    RunLua("UI.Close('UI_HUD')");
    // Registers while the layer is closed. This must not leave id 7 taken, since the same id has
    // to get its bar once the layer is open.
    HUD::RegisterMonster(unit, 7, 1, 1, "", /*offset=*/2, /*HasBreak=*/false);
    Open("UI_HUD");

    HUD::RegisterMonster(unit, 7, 1, 1, "", /*offset=*/2, /*HasBreak=*/false);
    HUD::Float(unit, HUD::FloatType::Damage, "1");
    StepFrames();
    int most = 0;
    EXPECT_EQ(HUD::GetCurrFloatCount(most), 1);
    EXPECT_TRUE(ShownBar("MonsterHp"));
}

TEST_F(UnitBarsTest, AGirlsRingGrowsWithTheSquadsSpread) {
    const auto ring = Panels::Instantiate("Player/Underfooting.prefab");
    StepFrames();

    // The growth flattens out: from 0.5 to 3 the speed gains 135, or 54 for each unit of spread,
    // and at that pace a spread of 10 would give 549 instead of 351.
    const struct {
        float spread, degreesPerSecond, scale, alpha;
    } cases[] = {{0.5f, 36, 0.995f, 0.1f}, {3, 171, 1.25f, 0.22f}, {10, 351, 1.59f, 0.38f}};

    for (const auto& [spread, degreesPerSecond, scale, alpha] : cases) {
        // Turned back before each case, because UpdateRot adds one frame's turn and the angle is
        // compared with that of a single frame.
        ring->SetRotation(Rotation::Identity);
        ring->Get<HPComponent>()->UpdateRot(spread);

        // The alpha is read from the renderer's overrides, which is where UpdateRot has to leave
        // it.
        ShaderValues values;
        ring->Get<Renderer>()->ReadOverrides(values);
        EXPECT_NEAR(ring->Angles().y, degreesPerSecond * Testing::FrameSeconds, 0.01f) << spread;
        EXPECT_NEAR(ring->LocalScale().x, scale, 0.001f) << spread;
        EXPECT_NEAR(values.GetColor("_TintColor1").a, alpha, 0.001f) << spread;
    }
}
} // namespace
