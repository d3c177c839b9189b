// What moves a squad: jumps and conveyors.
#include "engine/machine/StateMachine.h"
#include "engine/physics/CharacterMover.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/triggers/GearConveyorBelt.h"
#include "game/fight/triggers/SchoolTriggerJump.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "testing/Near.h"
#include "testing/fight/BattleTest.h"

using Engine::Vec3;
using Testing::IsNear;
using Testing::StepFrames;
using Testing::StepSeconds;
using Testing::StepUntil;

namespace {
struct Jumps : Testing::BattleTest {
    static Vec3 PlaceOf(int girl) { return Girl(girl)->Object()->Position(); }
};

using Conveyors = Jumps;
} // namespace

TEST_F(Jumps, ThePadFliesTheWholeSquadEachTimeAGirlStepsOnIt) {
    StartBattle({.scenery = R"({"template": "Prefabs/Machinery/JumpPad", "position": [0, 0, 6]})"});
    const Vec3 landing{0, 0, 14};

    // The second round shows that the pad can launch the squad again after a landing.
    for (const int round : {1, 2}) {
        SCOPED_TRACE(round);
        // The first girl stands on the pad, the other two 2 metres short of it and to the side, so
        // they can fly only because she set it off.
        for (const int girl : {0, 1, 2}) MoveGirl(girl, {static_cast<float>(girl), 0, girl == 0 ? 6.0f : 4.0f});
        ASSERT_TRUE(StepUntil([] { return Girl()->isJump; }, 0.2));

        // Half a second is the middle of the flight: z is 10, halfway from 6 to 14, and the height
        // is near its peak of 3 metres.
        StepSeconds(0.5);
        EXPECT_THAT(PlaceOf(0), IsNear({0, 3, 10}, 0.3f));

        ASSERT_TRUE(StepUntil([] { return !Girl()->isJump; }, 0.6));
        EXPECT_THAT(PlaceOf(0), IsNear(landing, 0.2f));
        // The others come down about a metre from the landing point instead of on top of the first
        // girl.
        for (const int girl : {1, 2}) EXPECT_NEAR(Distance(PlaceOf(girl), landing), 1, 0.2f);

        StepSeconds(0.1);
        for (const int girl : {0, 1, 2}) EXPECT_TRUE(Girl(girl)->CanControllerPlayer());
    }
}

TEST_F(Jumps, AJumpThatIsCutShortGivesTheGirlsBackTheirControlAndColliders) {
    StartBattle();
    const auto machine = RunActions(
        R"({"type": "Game_PlayerJump", "landPosition": [0, 0, 9], "flyTime": 2, "delayTime": 0.5, "disableColliser": true})");
    // The signal arrives after 0.2 seconds, before the delay of 0.5 is over. The wait after it
    // goes well past that delay, so a jump that still started late would show.
    StepSeconds(0.2);
    machine->Send("No");

    StepSeconds(2);
    for (const int girl : {0, 1, 2}) {
        EXPECT_FALSE(Girl(girl)->isJump);
        EXPECT_TRUE(Girl(girl)->characterController()->IsEnabled());
    }
}

TEST_F(Jumps, OnlyTheRoomServersPadLaunchesAndOnlyWhenItIsReady) {
    // The pad's `NowCDTime` is set to 0 because it would otherwise begin with a cool-down of 5
    // seconds.
    StartBattle(
        {.girls = 1, .scenery = R"({"position": [5, 0, 0], "components": [{"type": "BoxCollider", "isTrigger": true},
        {"type": "SchoolTriggerJump", "Id": 2, "NowCDTime": 0, "CDTime": 3, "LandPos": [5, 0, 10], "AllJumpTime": 1}]})"});
    // The girl is first taken off the pad and then put on it, since a launch needs a contact that
    // begins. The short waits let the physics see both places.
    const auto stepOnPad = [] {
        for (const float x : {0.0f, 5.0f}) {
            MoveGirl(0, {x, 0, 0});
            StepSeconds(0.1);
        }
        return Girl()->isJump;
    };
    // The app is not a server yet, so the pad ignores her.
    EXPECT_FALSE(stepOnPad());

    Engine::App::SetServer(true);
    ASSERT_TRUE(stepOnPad());
    EXPECT_EQ(Girl()->RoomPlayer()->playerStatus->PlayerJump().JumpId, 2);
    ASSERT_TRUE(StepUntil([] { return !Girl()->isJump; }, 1.2));
    EXPECT_THAT(PlaceOf(0), IsNear({5, 0, 10}, 0.6f)) << "within one physics step";
    EXPECT_FALSE(Girl()->HasStateSkill(SchoolPlayerController::JumpSkillId));

    // The cool-down of 3 seconds began at the launch. About 1 second of it passed in flight, so
    // the pad still refuses now and is ready after 2 more.
    EXPECT_FALSE(stepOnPad());
    StepSeconds(2);
    EXPECT_TRUE(stepOnPad());
}

TEST_F(Jumps, AClientsPadShowsItsCoolDown) {
    StartBattle({.girls = 0});
    Online::FightConfig::_isOnline = true;
    // This pad keeps the default Id 0. The stray one gets 5, the first number past the valid range
    // from 0 to 4, and must be reported when it starts.
    const auto pad = Engine::Scene::New("Pad")->Add<SchoolTriggerJump>();
    Engine::Scene::New("Stray")->Add<SchoolTriggerJump>()->Id = SchoolTriggerJump::MaxPads;
    Testing::ExpectError("Jump pad Stray has the Id 5");
    StepFrames();
    // The pad's first child is the "ready" effect that Started copied below it.
    const auto ready = pad->Object()->Children().at(0);

    // Pad 0 starts its cool-down. The Id 5 is out of range and 1 belongs to no pad, and both calls
    // must pass without effect.
    RunLua("SchoolTriggerJump.ShowCDEff(0, true) SchoolTriggerJump.ShowCDEff(5, true) SchoolTriggerJump.ShowCDEff(1, "
           "true)");
    // With the default cool-down of 5 seconds, the effect is checked at 4.9 seconds and again at
    // 5.1.
    StepSeconds(pad->CDTime - 0.1);
    EXPECT_FALSE(ready->IsActive());
    StepSeconds(0.2);
    EXPECT_TRUE(ready->IsActive());
}

TEST_F(Conveyors, TheBeltCarriesGirlsAndMonstersToItsEnd) {
    StartBattle({.girls = 1, .scenery = R"({"template": "Prefabs/Machinery/Conveyor", "position": [10, 0, 0]})"});
    const auto monster = SpawnDummy(101, {-9, 0, 0});
    // The monster is put on the belt beside the girl, 2 metres ahead of her, so that both are
    // carried at once.
    monster->Object()->SetPosition({10.8f, 0, 0});
    MoveGirl(0, {9.2f, 0, -2});

    // One second moves each of them 2 metres along z and leaves x as it was.
    StepSeconds(1);
    EXPECT_THAT(PlaceOf(0), IsNear({9.2f, 0, 0}, 0.2f));
    EXPECT_THAT(monster->Object()->Position(), IsNear({10.8f, 0, 2}, 0.2f));

    // At 2 metres a second they would by now be far beyond 4.5 if they were still carried, so this
    // shows that they are let go at the end.
    StepSeconds(4);
    EXPECT_NEAR(PlaceOf(0).z, 4.5f, 0.5f);
    EXPECT_NEAR(monster->Object()->Position().z, 4.5f, 0.5f);
}

TEST_F(Conveyors, AHairDryerBlowsHarderTheDeeperOneStands) {
    StartBattle(
        {.girls = 1,
         .scenery = R"({"name": "Dryer", "components": [{"type": "BoxCollider", "isTrigger": true, "size": [4, 4, 10]},
        {"type": "Game.GearConveyorBelt", "conveyorType": "ECT_HairDryer", "speed": -1, "minSpeed": 1, "maxSpeed": 5}]})"});
    Scripts().SetGlobal("dryer", Find("Dryer")->Get<Game::GearConveyorBelt>());
    Scripts().SetGlobal("girl", Girl()->Object());

    // The box reaches from z = 5, its front face, to z = -5. At z = -4 the girl is 9 of 10 metres
    // deep, which gives 1 + 0.9 * (5 - 1) = 4.6. The speed of -1 makes the dryer blow towards
    // negative z.
    for (const auto& [z, speed] : {std::pair(5.0f, 1.0f), {0.0f, 3.0f}, {-4.0f, 4.6f}}) {
        MoveGirl(0, {0, 0, z});
        EXPECT_NEAR(Eval<float>("dryer:CalcSpeed(girl)"), speed, 0.001f);
        StepFrames();
        EXPECT_NEAR(PlaceOf(0).z, z - speed * Testing::FrameSeconds, 0.001f);
    }

    EXPECT_TRUE(Eval<bool>("dryer:IsExistPassenger(girl)"));
    // PreLeaveConveyor returns nothing, which Lua's `or` treats as false, so the expression goes
    // on to ask whether she is still a passenger.
    EXPECT_FALSE(Eval<bool>("dryer:PreLeaveConveyor(girl) or dryer:IsExistPassenger(girl)"));
}
