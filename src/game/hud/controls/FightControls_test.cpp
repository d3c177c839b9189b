/*
 * Plays the fight's controls through a running screen: fingers press, drag and lift on its
 * windows, Lua calls stand in for keys and for the screen's own switches, and the tests look at
 * the girl, the enemies and the joystick's state. The fixture starts a fight with one girl and
 * records each cast that FightSkillAim announces, so a test can tell a release that casts from one
 * that is cancelled. Time passes only through the Step functions, and a check that follows from a
 * later frame needs such a step before it.
 */
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/settings/GameSetting.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/controls/AimArea.h"
#include "game/hud/controls/FightAutoCheck.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/ui/widgets/Panels.h"
#include "testing/Near.h"
#include "testing/fight/HudTest.h"

using namespace Engine;
using namespace Game;
using testing::IsEmpty;
using Testing::IsNear;
using testing::SizeIs;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
const std::string Stick = "UI_Fight/MoveJoy/Move/Bg";
// Stands above the paths built from it, since the constants of one file are initialised in the
// order in which they are written.
const std::string Buttons = "UI_Fight/Content/Shooter/Btns/Skills/";
const std::string Fire = Buttons + "Weapon";
const std::string Firework = Buttons + "Skill2"; // the first girl's: thrown up to 10 metres, aims by itself
const std::string Dash = Buttons + "Skill3";

class FightControlsTest : public Testing::HudTest {
  protected:
    struct Cast {
        int skillId;
        Vec2 direction;
        float range;
    };

    void Start() {
        StartFight({.girls = 1});
        StepSeconds(1);
        // Listens to the event and not to the effect, so `casts` shows what a release asked for at
        // once, before the squad has acted on it.
        FightSkillAim::On_JoystickCastSkill.Add([this](int skillId, int, Vec2 direction, float range, auto&&...) {
            casts.push_back({skillId, direction, range});
        });
    }

    static bool IsCooling(const std::string& button) { return Part<FightSkillAim>(button)->IsCD(); }

    // Lets the player's settings be changed before the screen is made.
    void StartWith(void (GameSetting::*setting)(bool)) {
        Start();
        (GameSetting::Instance().*setting)(true);
        // Start has already opened a screen under the old settings, so that one is closed and a
        // new one made.
        RunLua("UI.Close('UI_Fight')");
        Open("UI_Fight");
    }

    std::vector<Cast> casts;
};

TEST(FightJoystickTest, AnglesStartAtTheLowerRight) {
    // The angle is the usual counter-clockwise one plus 45 degrees. Up is 90 + 45 = 135, down is
    // 270 + 45 = 315, and the lower left is 225 + 45 = 270.
    for (const auto& [offset, angle] : {std::pair{Vec2{1, 0}, 45}, {{0, 1}, 135}, {{0, -1}, 315}, {{-1, -1}, 270}})
        EXPECT_NEAR(FightJoystick::OffsetToAngle(offset), angle, 0.01f);
    // With no joystick made, the offset is zero and reads as rest. -1 can't be mistaken for a
    // direction, as 0 could.
    EXPECT_EQ(FightJoystick::GetMoveAngle(), -1);
}

TEST_F(FightControlsTest, TheJoystickMovesTheGirlOnceItHasLeftTheDeadZone) {
    Start();
    Press(Stick);
    // One unit less than FightJoystick::minDragDistance, which is 40.
    Drag({39, 0});
    StepSeconds(0.5);
    EXPECT_THAT(Girl()->Object()->Position(), IsNear({}, 0.2f));

    Drag({300, 0});
    StepSeconds(1);
    EXPECT_NEAR(FightJoystick::GetMoveOffset().x, 100, 0.01f) << "the knob stays on the panel";
    Lift();
    StepSeconds(0.3);
    // Noted a little after the release, so that the girl's slowing down isn't taken for movement
    // that goes on.
    const Vec3 stop = Girl()->Object()->Position();
    EXPECT_GT(stop.x, 3);

    StepSeconds(0.5);
    EXPECT_THAT(Girl()->Object()->Position(), IsNear(stop, 0.05f));
}

TEST_F(FightControlsTest, KeysMoveTheGirlUntilTheScreenIsHidden) {
    Start();
    // A held key calls SetMoveOffset in each frame, and each call raises onMove once, so a single
    // call wouldn't keep her walking.
    for (int frame = 0; frame < 25; ++frame) {
        RunLua("Game.FightJoystick.SetMoveOffset(Engine.Vec2(0, 1))");
        StepFrames();
    }
    // No zero offset follows the last key, so the stop has to come from hiding the screen.
    RunLua("Game.UI_FightProxy.SetUIFightEnable(false)");
    StepSeconds(0.3);
    const Vec3 stop = Girl()->Object()->Position();
    EXPECT_GT(stop.z, 1.5f);

    StepSeconds(0.5);
    EXPECT_THAT(Girl()->Object()->Position(), IsNear(stop, 0.05f));
}

TEST_F(FightControlsTest, TheFireButtonShootsWhileItIsHeld) {
    Start();
    const auto boss = SpawnDummy(110, {0, 0, 5});
    Press(Fire);
    EXPECT_TRUE(Testing::StepUntil([&] { return boss->CurrHitPoint() < boss->MaxHitPoint(); }, 3));

    Lift();
    // Shots already on their way may still hit during this second, so the hit points are compared
    // over the next one.
    StepSeconds(1);
    const int left = boss->CurrHitPoint();
    StepSeconds(1);
    EXPECT_EQ(boss->CurrHitPoint(), left);
}

TEST_F(FightControlsTest, AHiddenScreenLetsGoOfItsButtons) {
    Start();
    const auto boss = SpawnDummy(110, {0, 0, 5});
    const Vec3 home = Window(Firework)->Position();
    for (const std::string& button : {Fire, Firework}) {
        Press(button);
        Drag({-90, 0});
        StepSeconds(0.5);
        RunLua("Game.UI_FightProxy.SetUIFightEnable(false)");
        // The finger is lifted only after the screen is hidden, so the button can't rely on
        // hearing the release. It has to end its press when it is disabled, without casting and
        // with its knob back in place.
        Lift();
        StepFrames();
        RunLua("Game.UI_FightProxy.SetUIFightEnable(true)");
        StepSeconds(1);

        EXPECT_FALSE(FightJoystick::isAttackDown);
        const int left = boss->CurrHitPoint();
        StepSeconds(1);
        EXPECT_EQ(boss->CurrHitPoint(), left) << button;
        EXPECT_THAT(Window(Firework)->Position(), IsNear(home));
        EXPECT_THAT(casts, IsEmpty());
    }
}

TEST_F(FightControlsTest, TapsToggleTheFireIfThePlayerWishes) {
    StartWith(&GameSetting::SetOnOffFire);
    // The first release switches the fire on and the second switches it off; see
    // FightSkillAim::ReleaseFire.
    Tap(Fire);
    EXPECT_TRUE(FightJoystick::isAttackDown);
    Tap(Fire);
    EXPECT_FALSE(FightJoystick::isAttackDown);

    Tap(Fire);
    RunLua("UI.Close('UI_Fight')");
    StepFrames();
    EXPECT_FALSE(FightJoystick::isAttackDown) << "the next fight begins without an attack";
}

TEST_F(FightControlsTest, ADragAimsAndTheReleaseCasts) {
    Start();
    Press(Firework);
    // Still a tap at 39 units, so the skill goes on aiming by itself and no direction is shown.
    Drag({0, 39});
    EXPECT_FALSE(AimArea::DirShow());

    Drag({0, 56}); // half of the ring's radius beyond its centre
    EXPECT_TRUE(AimArea::DirShow());
    EXPECT_THAT(AimArea::AimDir(), IsNear({0, 0, 1}));

    Lift();
    ASSERT_THAT(casts, SizeIs(1));
    EXPECT_EQ(casts[0].skillId, 1005);
    // Half of the ring's radius gives a rate of 0.5, and 0.5 of the skill's 10 metres is 5.
    EXPECT_NEAR(casts[0].range, 5, 0.01f);
    EXPECT_FALSE(AimArea::DirShow());
    // The event comes with the release, but the cooldown begins only once the girl carries out the
    // cast.
    ASSERT_TRUE(Testing::StepUntil([] { return IsCooling(Firework); }, 2));

    StepSeconds(1);
    EXPECT_NE(TextOf(Firework + "/TxtCD"), "");
    EXPECT_GT(FillOf(Firework + "/Progress"), 0);
    // A press during the cooldown is refused in AcceptsPress, so the number of casts stays at one.
    Tap(Firework);
    EXPECT_THAT(casts, SizeIs(1));

    ASSERT_TRUE(Testing::StepUntil([] { return !IsCooling(Firework); }));
    StepFrames(2);
    EXPECT_EQ(TextOf(Firework + "/TxtCD"), "");
    EXPECT_TRUE(IsShown(Firework + "/FillEff"));
}

TEST_F(FightControlsTest, ATapAimsAtTheNearestEnemyAndNeedsOne) {
    Start();
    // With nobody to aim at, the release is refused and no cast is announced.
    Tap(Firework);
    EXPECT_THAT(casts, IsEmpty());

    // The farther enemy is spawned first, so that taking the first one found would give a
    // direction of -1 and fail.
    SpawnDummy(101, {-8, 0, 0});
    SpawnDummy(101, {6, 0, 0});
    Tap(Firework);
    ASSERT_THAT(casts, SizeIs(1));
    EXPECT_NEAR(casts[0].direction.x, 1, 0.01f);
    EXPECT_NEAR(casts[0].range, 6, 0.2f);
}

TEST_F(FightControlsTest, AnAimIsCancelledByItsRegionTheFocusOrABan) {
    Start();
    const Vec3 home = Window(Firework)->Position();
    // The first moves the finger onto the cancel region before it lifts. The other two end the aim
    // themselves, and the Lift that follows must not cast either.
    const std::function<void()> cancellations[] = {
        [&] { DragTo(Buttons + "RegionCancel"); },
        [&] { Part<FightSkillAim>(Firework)->FocusChanged(/*hasFocus=*/false); },
        [&] { RunLua("Game.UI_FightProxy.StopFight()  Game.UI_FightProxy.BanSkillByID(1005)"); }};

    for (const auto& cancel : cancellations) {
        Press(Firework);
        Drag({-90, 0});
        cancel();
        Lift();
        EXPECT_THAT(casts, IsEmpty());
        EXPECT_THAT(Window(Firework)->Position(), IsNear(home));
        EXPECT_FALSE(IsShown(Buttons + "RegionCancel"));
    }

    // The ban of the last round still holds here. Once it is lifted, the same drag that was
    // cancelled three times casts, which shows that the cancellations left nothing behind.
    EXPECT_EQ(PictureOf(Firework + "/None"), "fight_skill_death");
    RunLua("Game.UI_FightProxy.OpenSKillByID(1005)");
    Press(Firework);
    Drag({-90, 0});
    Lift();
    EXPECT_THAT(casts, SizeIs(1));
}

TEST_F(FightControlsTest, ADashSpendsOneCharge) {
    Start();
    const auto slot = UI_Fight::Ins->SkillMove()->skill;
    const int charges = slot->currUseCount;
    Press(Dash);
    Drag({-120, 0});
    Lift();
    StepSeconds(0.8);

    EXPECT_LT(Girl()->Object()->Position().x, -2);
    EXPECT_EQ(slot->currUseCount, charges - 1);
    // The bars are numbered from 1, so the one that bears the old number of charges is the one
    // that was just spent and is filling again.
    EXPECT_LT(FillOf(Dash + "/Energy/" + std::to_string(charges)), 1);
}

TEST_F(FightControlsTest, TheFloatingJoystickComesToTheFingerAndTrailsIt) {
    StartWith(&GameSetting::SetFloatJoystick);
    // Read before the press, since the joystick's panel moves to this point and the later checks
    // measure from it.
    const Vec2 touch = Panels::ScreenPoint(Window("UI_Fight/MoveJoy/MoveRegion"));
    Press("UI_Fight/MoveJoy/MoveRegion");
    EXPECT_LT(Distance(Panels::ScreenPoint(Window(Stick)), touch), 0.1f);

    Drag({160, 0});
    StepFrames();
    EXPECT_NEAR(Panels::ScreenPoint(Window(Stick)).x - touch.x, 10.7f, 0.1f);
    EXPECT_TRUE(IsShown("UI_Fight/MoveJoy/Move/Line"));
    Lift();
    EXPECT_EQ(Part<Image>(Stick)->Color().a, 0);

    Press(Stick); // where it lies hidden
    EXPECT_GT(Part<Image>(Stick)->Color().a, 0);
    EXPECT_LT(Part<Image>(Stick)->Color().a, 1);
    Lift();
}

TEST_F(FightControlsTest, TheJoystickStandsStillAgainOnceThePlayerWantsIt) {
    StartWith(&GameSetting::SetFloatJoystick);
    const Vec2 home = Panels::ScreenPoint(Window(Stick));
    // Takes the stick away from its home, so that turning the setting off has something to put
    // back.
    Tap("UI_Fight/MoveJoy/MoveRegion");
    GameSetting::Instance().SetFloatJoystick(false);
    // The joystick looks at its settings in Frame, so the change shows only after a step.
    StepFrames(2);
    EXPECT_LT(Distance(Panels::ScreenPoint(Window(Stick)), home), 0.1f);
    Press(Stick);
    Drag({0, 100});
    StepFrames();
    EXPECT_GT(FightJoystick::GetMoveOffset().y, 0);
    Lift();
}

TEST_F(FightControlsTest, AFingerThatWasThereFirstMovesTheSquadUntilItIsLifted) {
    Start();
    // Enabled looks for a finger that is already down only where the device has touch.
    InputFeed::Sensors().hasTouch = true;
    const Vec2 place = Panels::ScreenPoint(Window(Stick)) + Vec2{60, 0};
    const auto joystick = Window("UI_Fight/MoveJoy");
    // The joystick is off while the finger goes down, so it gets no press event and must find the
    // touch by itself when it is switched on again.
    joystick->SetActive(false);
    InputFeed::Press(1, place);
    StepFrames();
    joystick->SetActive(true);
    StepFrames();
    EXPECT_GT(FightJoystick::GetMoveOffset().x, 0);

    // The second finger is still down when the first is lifted. The joystick must tell them apart
    // by number, or it would go on moving.
    InputFeed::Press(2, {600, 500});
    InputFeed::Lift(1, place);
    StepFrames(2);
    EXPECT_EQ(FightJoystick::GetMoveOffset(), Vec2());
}

TEST_F(FightControlsTest, OnlyALongQuickSwipeDashes) {
    StartWith(&GameSetting::SetSlipMoveSkill);
    const auto slot = UI_Fight::Ins->SkillMove()->skill;

    const struct {
        float pixels, seconds;
        // The swipe must be longer than 150 pixels and quick: 150 is just too short, and 200 takes
        // too long. The case that dashes stands last, because it spends a charge and the others
        // expect the slot to be full.
        bool dashes;
    } cases[] = {{150, 0, false}, {200, 0.4f, false}, {151, 0, true}};

    for (const auto& [pixels, seconds, dashes] : cases) {
        Press("UI_Fight/MoveJoy/SwipeRegion");
        StepSeconds(seconds);
        Drag({0, pixels});
        Lift();
        StepSeconds(0.5);
        EXPECT_EQ(!slot->IsMaxUseCount(), dashes) << pixels;
    }
}

TEST_F(FightControlsTest, AnIdlePlayerIsRelievedAfterFifteenSeconds) {
    Start();
    UI_Fight::Ins->Object()->Add<FightAutoCheck>();
    StepSeconds(12);
    Tap(Stick);
    // 24 seconds have passed by now, but only 12 since the tap, which set the count back. Six more
    // make 18, beyond the limit of 15.
    StepSeconds(12);
    EXPECT_FALSE(UI_Fight::isAutoFight);

    StepSeconds(6);
    EXPECT_TRUE(UI_Fight::isAutoFight);
}
} // namespace
