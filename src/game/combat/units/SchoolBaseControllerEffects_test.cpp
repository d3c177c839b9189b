/*
 * Runs units through a simulated battle and checks what a player would see of them: effects, blur,
 * camera shake, the developer panel's texts and floating numbers. The first fixture supplies two
 * state effects, one of which survives hiding, and follows the spawned instances of an effect, so
 * a test can tell a kept instance from a new one. The second opens the battle screen and collects
 * the labels that float over it. Time moves only when a test steps it, so removals and timers take
 * effect at the steps between the checks.
 */
#include "engine/ui/UiText.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SkillRecords.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/effects/screen/FakeMotionBlur.h"
#include "game/fight/level/GameMode.h"
#include "game/hud/overlay/HUD.h"
#include "testing/fight/UnitsTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {
// Each number is the buff's id and also, as text, the StateEffID of the row that the buff points
// to.
constexpr int Glowing = 900;
constexpr int Marked = 901; // its effect stays while the unit is hidden

class UnitEffectsTest : public UnitsTest {
  protected:
    UnitEffectsTest() {
        AddPrefab("Glow");
        AddPrefab("Mark");
        AddRow("Skill/StateEff.txt", {{"StateEffID", "900"}, {"StateEff", "Glow"}});
        AddRow("Skill/StateEff.txt", {{"StateEffID", "901"}, {"StateEff", "Mark"}, {"DontHide", "1"}});
        AddBuff(Glowing, {{"StateEffID", "900"}});
        AddBuff(Marked, {{"StateEffID", "901"}});

        StartBattle({.girls = 1});
        unit = SpawnDummy(Slime, {0, 0, 20});
        WatchEffect("Glow");
    }

    // Looks at the instances in `spawned`, so it is false as long as nothing has been spawned.
    bool IsGlowing() const {
        return std::ranges::any_of(spawned, [](const ObjectRef& glow) { return glow->IsActive(); });
    }

    UnitRef unit;
};

TEST_F(UnitEffectsTest, AnEffectFollowsItsBoneUntilItsLastHolderLetsGo) {
    unit->AddShowEffect("Glow", /*effPos=*/0.5f, "Stalk");
    // Adds a second holder. It names no socket, yet the effect must stay on the stalk that the
    // first call chose.
    unit->AddShowEffect("Glow");
    unit->Object()->SetPosition({5, 0, 20});
    StepFrames(3);
    ASSERT_EQ(spawned.size(), 1u);
    // The 0.6 is effPos 0.5 times the slime's height of 1.2.
    EXPECT_THAT(spawned[0]->Position(),
                IsNear(unit->GetEffParentSoceket("Stalk")->Position() + Vec3{0, 0.6f, 0}, 0.1f));

    // One of the two holders remains, so the release pass must pass the effect over.
    unit->RemoveShowEffect("Glow");
    StepSeconds(0.1);
    EXPECT_TRUE(IsGlowing());

    // A buff that is renewed within one step keeps its effect, even if it was removed twice.
    unit->RemoveShowEffect("Glow");
    // The surplus removal must not be owed by the next addition: the count goes 1, 0, 0, 1.
    unit->RemoveShowEffect("Glow");
    unit->AddShowEffect("Glow");
    StepSeconds(0.1);
    EXPECT_TRUE(IsGlowing());
    // A single spawn in the whole test shows that the renewal did not restart the effect.
    EXPECT_EQ(spawned.size(), 1u);

    unit->RemoveShowEffect("Glow");
    StepSeconds(0.1);
    EXPECT_FALSE(IsGlowing());
}

TEST_F(UnitEffectsTest, AnEffectWhoseBoneIsGoneIsFreedOnce) {
    unit->AddShowEffect("Glow", 0, "Stalk");
    StepFrames();
    Scene::DestroyNow(unit->GetEffParentSoceket("Stalk"));
    ASSERT_TRUE(StepUntil([&] { return !IsGlowing(); }, 1));

    // The pool may hand out the very instance that the unit has just lost. The unit's late removal
    // must not reach it in the hands of its new owner.
    const auto reused = EffectPool::Spawn("Glow", {}, Rotation::Identity);
    unit->RemoveShowEffect("Glow");
    StepSeconds(0.2);
    EXPECT_TRUE(reused->IsActive());
}

TEST_F(UnitEffectsTest, HidingSparesTheEffectsThatAskForIt) {
    unit->AddSkillState(Glowing, 1);
    unit->AddSkillState(Marked, 1);

    // The second round would show counts or entries that the first one left wrong.
    for (int round = 0; round < 2; ++round) {
        unit->HideAllEffect();
        EXPECT_FALSE(IsGlowing());
        EXPECT_TRUE(unit->ContainShowEffect("Mark"));

        unit->ShowAllEffect();
        EXPECT_TRUE(IsGlowing());
        unit->RefreshAllEffect();
    }

    // It still goes with its buff, also when that ends in the step in which the unit hides.
    WatchEffect("Mark");
    unit->RefreshAllEffect();
    // Marked was added after Glowing, so its effect is the last one spawned.
    const ObjectRef mark = spawned.back();
    unit->RemoveStateSkillEffect(Marked);
    // The count is already 0 here, but the entry has to survive the hiding, or nothing would free
    // the effect in the next step.
    unit->HideAllEffect();
    StepSeconds(0.1);
    EXPECT_FALSE(mark->IsActive());
}

TEST_F(UnitEffectsTest, DeathAndPoolingGiveAllEffectsBack) {
    unit->AddSkillState(Glowing, 1);
    Kill(unit);
    EXPECT_FALSE(IsGlowing());

    // HideAllEffect skips effects that are switched off, so this checks that Clear gives back
    // those as well.
    unit->StateEffectScale = -1; // keeps effects inactive
    unit->AddShowEffect("Glow");
    unit->Clear();
    // The pool can return the second spawned instance only if Clear has freed it.
    EXPECT_EQ(EffectPool::Spawn("Glow", {}, Rotation::Identity), spawned.at(1));
}

TEST_F(UnitEffectsTest, TimedEffectsKeepTheirIntervalAndEnd) {
    for (int frame = 0; frame < 60; ++frame) {
        unit->ShowIntervalEff("Glow", 0, "", /*interval=*/0.5f, /*duration=*/0.2f);
        StepFrames();
    }
    // The first call shows at once, and the others wait until more than 0.5 seconds have passed
    // since the last showing.
    EXPECT_EQ(spawned.size(), 3u);

    unit->ShowShortEff("Glow", Vec3{1, 0, 2}, 0, "", /*posOffset=*/1, std::nullopt, /*duration=*/1);
    // A posOffset of 1 lifts the effect by the unit's full height from y = 0.
    EXPECT_THAT(spawned.back()->Position(), IsNear({1, unit->CollideHeigh, 2}));
    StepSeconds(0.9);
    EXPECT_TRUE(IsGlowing());
    StepSeconds(0.2);
    EXPECT_FALSE(IsGlowing());
}

TEST_F(UnitEffectsTest, AnEarlierBlurDoesNotEndALaterOne) {
    const auto motion = std::make_shared<FakeMotionInfo>();
    motion->ShowTime = 1;

    unit->FakeMotion(motion);
    StepSeconds(0.6);
    Girl()->FakeMotion(motion);
    // The first blur would end at 1.0 and the second, begun at 0.6, at 1.6. The checks at 1.2 and
    // 1.8 fall on either side of the later end.
    StepSeconds(0.6);
    const auto blur = GameMode::instance->fightCamera->cameraTrans->Get<FakeMotionBlur>();
    EXPECT_TRUE(blur->IsEnabled());

    StepSeconds(0.6);
    EXPECT_FALSE(blur->IsEnabled());
}

TEST_F(UnitEffectsTest, AShakeFadesWithDistanceUnlessTheWholeWorldShakes) {
    // The values are pairs of a distance and a factor: beyond 10 metres half of the shake is left,
    // beyond 20 nothing.
    DamageConfig::Instance->CameraShakeScale = {10, 0.5f, 20, 0};
    const auto camera = GameMode::instance->fightCamera;
    const auto shake = std::make_shared<CameraShakeInfo>();
    shake->Strength = 1;
    shake->ShakeTime = 1;

    for (const auto& [metres, isWorldShake, seconds] :
         {std::tuple(5.0f, false, 1.0f), {15.0f, false, 0.5f}, {30.0f, false, 0.0f}, {30.0f, true, 1.0f}}) {
        shake->WorldShake = isWorldShake;
        unit->CameraShakeByInfo(shake, Vec3{0, 0, metres});
        EXPECT_NEAR(camera->ShakeRemainTime, seconds, 0.02f) << metres;
        // Lets a shake of one second run out, so that the next case starts from rest.
        StepSeconds(1.1);
    }
}

TEST_F(UnitEffectsTest, TheDeveloperPanelListsEnchantmentsAndAutomaticSkills) {
    Scripts().SetGlobal("girl", Girl());
    Girl()->DamageCom()->SkillEnchants[7] = 3;
    EXPECT_EQ(Eval("girl:GetUIEnchantLst()[7]"), "Lv.3");
    EXPECT_THAT(Eval("girl:GetUIAutoSkillLst()[0]"), testing::HasSubstr("Lv.1 trigger"));
}

class UnitTextsTest : public UnitsTest {
  protected:
    UnitTextsTest() {
        StartBattle({.girls = 1, .screen = true});
        boss = SpawnDummy(Boss, {0, 0, 4});
    }

    // Returns the texts that have begun to float, and waits until they are gone.
    static std::vector<std::string> TakeTexts() {
        StepFrames(3);
        std::vector<std::string> texts;
        for (const auto& label : HUD::ins->anchorFloating->Object()->AllBelow<UiText>()) {
            if (!label->Text().empty()) texts.push_back(label->Text());
            // Emptied so that the next call does not return the same text again.
            label->SetText("");
        }
        StepSeconds(2);
        return texts;
    }

    UnitRef boss;
};

TEST_F(UnitTextsTest, HitsAndHealsFloatUp) {
    Hit(boss, 12, Girl());
    EXPECT_THAT(TakeTexts(), ElementsAre("12"));

    boss->AddHp(7);
    EXPECT_THAT(TakeTexts(), ElementsAre("+7"));

    // The shield takes 200 of the 230 and the hit points the other 30, each with a label of its
    // own, in no fixed order.
    Hit(Girl(), 230, boss);
    EXPECT_THAT(TakeTexts(), UnorderedElementsAre("-200", "-30")) << "shield and hit points";

    // The same damage as in the first case, but marked as self-harm, floats no number.
    Hit(boss, 12, boss, emDamageAnim::Null, emAtcResult::Selfharm);
    EXPECT_THAT(TakeTexts(), IsEmpty());
}

TEST_F(UnitTextsTest, ASkillRepeatsANoticeOnlyAfterAPause) {
    EXPECT_TRUE(boss->CheckFloatingCDbySkill(7, "Resist"));
    EXPECT_FALSE(boss->CheckFloatingCDbySkill(7, "Resist"));
    // The pause belongs to the skill: 7 is still blocked while 8 may show the same text.
    EXPECT_TRUE(boss->CheckFloatingCDbySkill(8, "Resist"));

    boss->RemoveFromDicFloating(8);
    EXPECT_TRUE(boss->CheckFloatingCDbySkill(8, "Resist"));
    // Forgetting skill 8 must leave the pause of skill 7 running.
    EXPECT_FALSE(boss->CheckFloatingCDbySkill(7, "Resist"));

    StepSeconds(1.1);
    EXPECT_TRUE(boss->CheckFloatingCDbySkill(7, "Resist"));
}
} // namespace
