/*
 * Plays out a girl's movement in a small fight and checks where she ends up: walking, vetoes by
 * listeners, the rescue after a fall, a jump and evades. The tests drive the controller's public
 * methods, let frames or seconds pass, and then compare position, facing, animation, layer and
 * weapon. Expected distances follow from her walking speed of about 5 a second, so a change to
 * that speed shifts them.
 */
#include "game/combat/girls/EvadeController.h"
#include "game/online/FightConfig.h"
#include "testing/fight/GirlTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
using GirlMoveTest = GirlTest;

TEST_F(GirlMoveTest, WalksAtHerSpeedTurnsThatWayAndStopsAtWalls) {
    Start({.girls = 1, .scenery = WallAt(3.1f)});

    // 0.6 seconds at 5 a second make 3, although the input is 3 long.
    EXPECT_THAT(Walk({-3, 0, 0}, 0.6f), IsNear({-3, 0, 0}, 0.15f)) << "the input's length doesn't count";
    EXPECT_THAT(girl->Object()->Forward(), IsNear(-Vec3::Right, 0.01f));
    EXPECT_TRUE(Plays("noamal_run"));

    // A free second would take her 5 forward; the wall at 3.1 holds her at about 2.65.
    EXPECT_THAT(Walk(Vec3::Forward, 1), IsNear({0, 0, 2.65f}, 0.1f));
    StepFrames(2);
    EXPECT_TRUE(Plays("stand"));
}

TEST_F(GirlMoveTest, OneVetoAmongSeveralListenersHoldsHer) {
    Start();
    bool allows = false;
    girl->callCanMoves.Add([&] { return allows; });
    girl->callCanMoves.Add([] { return true; });
    EXPECT_THAT(Walk(Vec3::Right, 0.2f), IsNear({}));

    allows = true;
    girl->callCanRotate.Add([] { return false; });
    const Vec3 facing = girl->Object()->Forward();
    // Only turning is vetoed, so she walks backwards: 0.2 seconds at 5 a second make 1.
    EXPECT_THAT(Walk(-Vec3::Forward, 0.2f), IsNear({0, 0, -1}, 0.15f));
    EXPECT_THAT(girl->Object()->Forward(), IsNear(facing));
}

TEST_F(GirlMoveTest, IsPutBackWhenSheFallsOffTheLevel) {
    Start();
    SchoolPlayerController::checkFallMode = SchoolPlayerController::CheckFallMode::ForPoint;
    SchoolPlayerController::FallBackPoint = {3, 0, 4};

    MoveGirl(0, {40, 0, 0});
    EXPECT_TRUE(StepUntil([&] { return Distance(girl->Object()->Position(), {3, 0, 4}) < 0.5f; }, 2));
}

TEST_F(GirlMoveTest, AJumpFromTheServerLandsWhereItShould) {
    Start();
    girl->BeginJump({2, 0, 0}, /*seconds=*/0, -20);
    EXPECT_THAT(PlaceOf(girl), IsNear({2, 0, 0}));
    EXPECT_TRUE(girl->CanControllerPlayer());

    // UpdateMove() flies the jump itself only on an online client.
    Online::FightConfig::_isOnline = true;
    girl->BeginJump({2, 0, 6}, /*seconds=*/1, -20);
    EXPECT_FALSE(girl->CanControllerPlayer());
    EXPECT_FALSE(ShowsWeapon());
    StepSeconds(0.5);
    // To cover 6 in a second and land at the same height under -20, she starts with 6 forward and
    // 10 up. After 0.5 seconds that is 3 forward and 10 * 0.5 - 20 * 0.25 / 2 = 2.5 up.
    EXPECT_THAT(girl->Object()->Position(), IsNear({2, 2.5f, 3}, 0.2f));

    ASSERT_TRUE(StepUntil([&] { return girl->CanControllerPlayer(); }, 0.6));
    EXPECT_THAT(PlaceOf(girl), IsNear({2, 0, 6}, 0.2f));
    EXPECT_TRUE(ShowsWeapon());
}

TEST_F(GirlMoveTest, EvadesCycleAndLeaveHerAsSheWas) {
    Start();
    const int layer = girl->Object()->Layer();

    for (const char* state : {"Evade1", "Evade2", "Evade3", "Evade1"}) {
        // Before each Evade1 a pause of 2.1 seconds lets the cycle start afresh; Evade2 and Evade3
        // follow without it.
        if (state == std::string_view("Evade1")) StepSeconds(2.1);
        ASSERT_TRUE(girl->EvadeHandler());
        StepFrames(2);
        EXPECT_TRUE(Plays(state)) << state;
        EXPECT_NE(girl->Object()->Layer(), layer);
        EXPECT_FALSE(ShowsWeapon());
        EXPECT_FALSE(girl->CanControllerPlayer());

        StepSeconds(0.6);
        EXPECT_TRUE(Plays("stand"));
        EXPECT_EQ(girl->Object()->Layer(), layer);
        EXPECT_TRUE(ShowsWeapon());
    }
}

TEST_F(GirlMoveTest, AnEvadeMovesHerAsItsEventsSayAndMayThenBeCutShort) {
    Start();
    const int layer = girl->Object()->Layer();
    girl->EvadeHandler();
    // This call uses up the press, so the later ones report the evade itself.
    EXPECT_TRUE(girl->GetIsInEvade()) << "the press itself is swallowed";
    StepFrames();

    Scripts().SetGlobal("evade", girl->evadeController);
    RunLua("evade:StartMoveHandler('10,10')");
    StepSeconds(0.2);
    // 10 a second for 0.2 seconds make 2.
    EXPECT_THAT(PlaceOf(girl), IsNear({0, 0, 2}, 0.1f));
    EXPECT_TRUE(girl->GetIsInEvade());

    RunLua("evade:EndMoveHandler()");
    EXPECT_FALSE(girl->GetIsInEvade());
    EXPECT_EQ(girl->Object()->Layer(), layer);

    // So does anything that resets her.
    StepFrames();
    girl->EvadeHandler();
    StepFrames(2);
    girl->OnPlayerHurt();
    EXPECT_EQ(girl->Object()->Layer(), layer);
}
} // namespace
