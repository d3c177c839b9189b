/*
 * Plays battles with one girl and a vehicle to check boarding, driving, fire, skills and the ways
 * a ride can end. Each test calls StartWith for a new battle, which also points `vehicle` at the
 * new object, and many then call Board. Time is stepped by hand, so the waits are chosen to land
 * within or after a certain phase, such as halfway through boarding.
 */
#include "core/events/GameEvent.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/machinery/Vehicles.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "testing/Near.h"
#include "testing/fight/BulletTest.h"

using Engine::Ref;
using Engine::Vec3;
using Engine::Text::Of;
using Game::eEventName;
using Game::GlobalEvent;
using testing::ElementsAre;
using Testing::IsNear;
using Testing::StepSeconds;
using Testing::StepUntil;
using enum ECharacterCamp;

namespace {
constexpr int MechGun = 3010;
constexpr int MechStomp = 3011;
constexpr auto Mech = R"({"name": "Vehicle", "template": "Prefabs/Machinery/Mech", "position": [0, 0, 6]})";
// The turret is put together from components rather than a template. It borrows the walker's
// model, whose spine bone serves as the gun mount.
constexpr auto Turret = R"({"name": "Vehicle", "position": [0, 0, 6], "components": [
    {"type": "CharacterMover", "radius": 0.8, "height": 2.4, "center": [0, 1.2, 0]}, {"type": "VehicleCharacter"},
    {"type": "VehicleJQT", "vehiclePath": "Vehicle/Walker", "waistTransformName": "Bip001 Spine",
     "playerAnimPath": "Character/Player/AnimatorController/Player_Body/VehicleRider.controller",
     "fireSocketNames": ["FX_R_Hand_Weapon"]}]})";

struct Vehicles : Testing::BulletTest {
    void StartWith(const std::string& scenery) {
        StartBattle({.girls = 1, .scenery = scenery});
        // The vehicle is looked up by name, so scenery must call the one under test "Vehicle"; a
        // second one may go unnamed.
        vehicle = Find("Vehicle")->Get<VehicleBase>();
    }

    void StepOnBoardingPoint() const {
        MoveGirl(0, vehicle->getOffSeatTrans->Position());
        StepSeconds(0.1);
    }

    // A failed ASSERT in here ends only this helper, and the calling test runs on.
    void Board() const {
        StepOnBoardingPoint();
        // GetOnVehicle only begins the boarding; isOnVehicle turns true some time later, which the
        // next line waits for.
        ASSERT_TRUE(vehicle->GetOnVehicle());
        ASSERT_TRUE(StepUntil([&] { return vehicle->isOnVehicle; }, 2));
    }

    // Holds the girl's stick and fire button as her squad does.
    static void Drive(float seconds, Vec3 move, std::optional<Vec3> fire = {}) {
        // Input is given again before each frame and released at the end, so that later steps run
        // without it.
        for (float time = 0; time < seconds; time += Testing::FrameSeconds) {
            Girl()->SetMoveDirection(move);
            // A zero vector still presses the fire button but gives no direction; leaving `fire`
            // out doesn't press it.
            if (fire) Girl()->SetAttackStart(*fire);
            Testing::StepFrames();
        }
        Girl()->SetMoveDirection({});
        Girl()->SetAttackEnd();
    }

    Ref<VehicleBase> vehicle;
};
} // namespace

TEST_F(Vehicles, AGirlBoardsTheMechWalksFiresAndGetsOff) {
    StartWith(Mech);
    EXPECT_EQ(vehicle->CharacterCamp(), ECP_Neutrally);
    EXPECT_FALSE(vehicle->GetOnVehicle()) << "nobody stands at the boarding point";

    Board();
    EXPECT_TRUE(Girl()->IsOnVehicle());
    EXPECT_EQ(vehicle->CharacterCamp(), ECP_Player);

    Drive(1, Vec3::Forward);
    // At 3 m/s, one second takes the mech from z = 6 to z = 9.
    EXPECT_THAT(vehicle->Object()->Position(), IsNear({0, 0, 9}, 0.2f));
    EXPECT_THAT(Girl()->Object()->Position(), IsNear(vehicle->seatTrans->Position(), 0.2f));

    // The target stands 5 m to the side of a mech that faces forward, so hits need a turn of the
    // upper body by about 90 degrees. Its squared distance of 25 is also past the limit for aiming
    // from the gun hand.
    const auto monster = SpawnTarget({5, 0, 9});
    Drive(2, {}, /*fire=*/Vec3{});
    EXPECT_GT(HitsOn(monster, MechGun), 5) << "the upper body turns to the target";
    // Two seconds of fire use about 12 bullets, give or take 2 for the timing of the first and
    // last shots.
    EXPECT_NEAR(vehicle->currAmmo(), 30 - 12, 2);

    EXPECT_TRUE(vehicle->GetOffVehicle());
    ASSERT_TRUE(StepUntil([] { return !Girl()->IsOnVehicle(); }, 2.1));
    EXPECT_EQ(Girl()->CharacterCamp(), ECP_Player);
    EXPECT_EQ(vehicle->CharacterCamp(), ECP_Neutrally);
    EXPECT_THAT(Girl()->Object()->Position(), IsNear(vehicle->getOffSeatTrans->Position(), 0.3f));

    // The magazine was only part-used, so its bullets come back one by one, and they do so with
    // nobody aboard.
    StepSeconds(4);
    EXPECT_EQ(vehicle->currAmmo(), 30);
    // She first goes away from the vehicle, so that Board has her step onto the boarding point
    // anew.
    MoveGirl(0, {});
    StepSeconds(0.1);
    Board();
}

TEST_F(Vehicles, AMechThatWasSwitchedOffFightsAgain) {
    StartWith(Mech);
    // The mech gets a few frames before it is switched off, so the test covers one that was
    // already running.
    StepSeconds(0.1);
    vehicle->Object()->SetActive(false);
    StepSeconds(0.2);
    vehicle->Object()->SetActive(true);

    Board();
    const auto monster = SpawnTarget({5, 0, 6});
    Drive(2, {}, /*fire=*/Vec3{});
    EXPECT_GT(HitsOn(monster, MechGun), 5);
}

TEST_F(Vehicles, AMechThatVanishesLeavesItsRiderBesideIt) {
    // The four runs cover switching off and destroying, each with a seated rider and with one who
    // is just getting off.
    for (const bool isDestroyed : {false, true}) {
        for (const bool isLeaving : {false, true}) {
            StartWith(Mech);
            Board();
            if (isLeaving) ASSERT_TRUE(vehicle->GetOffVehicle());
            // The position is copied now, because the boarding point goes away with a destroyed
            // mech.
            const Vec3 place = vehicle->getOffSeatTrans->Position();

            if (isDestroyed)
                Engine::Scene::Destroy(vehicle->Object());
            else
                vehicle->Object()->SetActive(false);
            StepSeconds(0.1);
            // This comes first because the checks below go through her, and she must not have
            // vanished with the mech.
            ASSERT_TRUE(Girl());
            EXPECT_TRUE(Girl()->IsActive() && !Girl()->IsOnVehicle());
            EXPECT_EQ(Girl()->CharacterCamp(), ECP_Player);
            EXPECT_THAT(Girl()->Object()->Position(), IsNear(place, 0.3f));
            EXPECT_TRUE(Girl()->CanControllerPlayer());
        }
    }
}

TEST_F(Vehicles, OnlyTheRiddenMechAnswersItsSkillButtonAndOneSkillRunsAtATime) {
    // The second mech has no rider. If it answered as well, there would be more than the three
    // answers expected below.
    StartWith(Mech + std::string(R"(, {"template": "Prefabs/Machinery/Mech", "position": [20, 0, 0]})"));
    const auto monster = SpawnTarget({2, 0, 6});
    std::vector<bool> answers;
    GlobalEvent::AddLuaEvent(eEventName::OnNotifyUseVehicleSkillRet,
                             [&](const Game::EventArguments& answer) { answers.push_back(answer[0].As<bool>()); });
    Board();

    // The gun's skill is refused because it isn't among the template's Skills, the first stomp is
    // accepted, and the second is refused because the first still runs.
    for (const int skill : {MechGun, MechStomp, MechStomp})
        GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyApplyUseVehicleSkill, {skill, 1, Engine::Vec2()});
    EXPECT_THAT(answers, ElementsAre(false, true, false));

    // The stomp is still playing, so stick and fire button must have no effect: the mech stays at
    // z = 6 and keeps its 30 bullets.
    Drive(0.4f, Vec3::Forward, /*fire=*/Vec3{});
    EXPECT_THAT(vehicle->Object()->Position(), IsNear({0, 0, 6}, 0.1f));
    EXPECT_EQ(vehicle->currAmmo(), 30);

    StepSeconds(0.5);
    // One hit shows that the refused second stomp wasn't stored to run later.
    EXPECT_EQ(HitsOn(monster, MechStomp), 1);
    EXPECT_TRUE(vehicle.As<VehicleMech>()->CheckCanSkill());
}

TEST_F(Vehicles, AWreckPutsItsRiderOffEvenWhileSheBoards) {
    const int strike = AddStrike();
    for (const bool isSeated : {true, false}) {
        StartWith(Mech);
        const auto monster = SpawnTarget({9, 0, 0});
        StepOnBoardingPoint();
        ASSERT_TRUE(vehicle->GetOnVehicle());
        // After 1 s she is seated; after 0.1 s she is still boarding.
        StepSeconds(isSeated ? 1 : 0.1);

        // Setting the camp by hand makes both runs alike: the strike meets a vehicle of the
        // player's camp, whether or not she is seated yet.
        vehicle->SetCharacterCamp(ECP_Player);
        // With a single hit point left, one strike is enough to wreck it.
        vehicle->SetCurrHitPoint(1);
        // At 5 m/s, a sprint that outlived the wreck would carry it up to 10 m in the 2 s below,
        // far beyond the 1 m allowed.
        vehicle.As<VehicleMech>()->NotifyStartSprint();
        monster->CastSkill(strike, /*level=*/1, vehicle);
        StepSeconds(2);
        EXPECT_THAT(vehicle->Object()->Position(), IsNear({0, 0, 6}, 1)) << "a wreck doesn't sprint on";
        EXPECT_TRUE(vehicle->IsDead());
        EXPECT_FALSE(Girl()->IsOnVehicle()) << isSeated;
        EXPECT_TRUE(Girl()->CanControllerPlayer()) << isSeated;
        EXPECT_FALSE(vehicle->GetOnVehicle());
    }
}

TEST_F(Vehicles, AGirlWhoIsDownBeforeTheVehicleIsFreeCanBoardAgainWhereSheStands) {
    StartWith(Mech);
    Board();
    const auto animator = vehicle->Object()->Below<Engine::Animator>();

    ASSERT_TRUE(vehicle->GetOffVehicle());
    // Freezing the vehicle's animator holds up its part of the dismount, while the girl still gets
    // down within the 2.5 s.
    animator->SetSpeed(0);
    StepSeconds(2.5);
    ASSERT_FALSE(Girl()->IsOnVehicle());
    EXPECT_FALSE(vehicle->GetOnVehicle()) << "it is still setting her down";

    animator->SetSpeed(1);
    // isOnVehicling stays true until the vehicle has finished, and until then it refuses to be
    // boarded.
    ASSERT_TRUE(StepUntil([&] { return !vehicle->isOnVehicling; }, 3));
    StepSeconds(0.1);
    // She hasn't been moved since she got down, so standing at the boarding point has to be
    // enough.
    EXPECT_TRUE(vehicle->GetOnVehicle());
}

TEST_F(Vehicles, AStunnedRiderLeavesAVehicleThatCanBeBoardedAgain) {
    for (const bool isSeated : {true, false}) {
        StartWith(Mech);
        StepOnBoardingPoint();
        ASSERT_TRUE(vehicle->GetOnVehicle());
        StepSeconds(isSeated ? 1 : 0.1);

        Girl()->Stun();
        // Moving her to the origin shows that the vehicle no longer holds her, and lets Board
        // bring her back to the boarding point.
        MoveGirl(0, {});
        StepSeconds(3);
        EXPECT_FALSE(vehicle->isOnVehicle) << isSeated;
        EXPECT_EQ(vehicle->CharacterCamp(), ECP_Neutrally) << isSeated;

        Girl()->RemoveStun();
        Board();
    }
}

TEST_F(Vehicles, AWallBehindTheSeatKeepsTheRiderIn) {
    StartWith(Mech);
    Board();

    const auto wall = Engine::Scene::New("Wall");
    // The wall stands on the ground 1 m behind the mech, across the place where the rider would be
    // set down.
    wall->SetPosition({0, 1, 5});
    wall->Add<Engine::BoxCollider>()->SetSize({4, 2, 0.1f});
    EXPECT_FALSE(vehicle->GetOffVehicle());

    // The second attempt differs only in the missing wall, which shows that nothing else had kept
    // her in.
    wall->SetActive(false);
    EXPECT_TRUE(vehicle->GetOffVehicle());
}

TEST_F(Vehicles, ATurretStaysPutAndAutomaticControlLeavesItWhenItIsEmpty) {
    const int shot = AddShot({.move = "20", .cells = {{"UseSocketRot", "1"}}});
    // With both rates at -1 no bullet ever comes back, so 8 is the total number of shots. At 0.1 s
    // apiece they are gone in under a second.
    AddRow("Npc/VehicleTemplate.txt", {{"ID", "3"},
                                       {"StrengthID", "1"},
                                       {"MaxAmmo", "8"},
                                       {"RecoverBulletRate", "-1"},
                                       {"ChangeBulletTime", "-1"},
                                       {"TimeBetweenShots", "0.1"},
                                       {"Weapon1RotaSpeed", "20"},
                                       {"WeaponSkill", Of(shot)}});

    for (const bool isAutomatic : {false, true}) {
        StartWith(Turret);
        Board();
        Game::Fight::GetLocalTeam()->bAutoController = isAutomatic;

        for (int frame = 0; frame < 100; ++frame) {
            // The stick is held forward throughout to show that the turret ignores it.
            vehicle->SetMoveDirection(Vec3::Forward);
            vehicle->SetAttackStart(-Vec3::Right);
            Testing::StepFrames();
        }
        EXPECT_THAT(vehicle->Object()->Position(), IsNear({0, 0, 6}, 0.1f));
        // The last bullet is the one to check for direction, since the first ones may leave while
        // the mount is still turning to the left.
        ASSERT_THAT(BulletsOf(shot), testing::SizeIs(8));
        EXPECT_THAT(BulletsOf(shot).back()->Object()->Forward(), IsNear(-Vec3::Right, 0.01f));
        StepSeconds(0.5);
        // An empty turret puts its rider off only under automatic control; a player who steers by
        // hand stays seated.
        EXPECT_EQ(Girl()->IsOnVehicle(), !isAutomatic);
    }
}

TEST_F(Vehicles, ScriptsReadAndDriveThem) {
    StartWith(Mech);
    StepOnBoardingPoint();
    Scripts().SetGlobal("mech", vehicle);

    // The cases share one mech and run in order: the bullet taken in the third is restored in the
    // fourth, and the boarding begun in the sixth is why getting off is refused in the last. A
    // call that returns nothing lets `or` pass on the value after it.
    const std::pair<std::string, const char*> cases[] = {
        {"mech.vehicleType == emVehicleType.Humanoid", "true"},
        {"mech.vehicleBaseInfo.ID", "1"},
        {"mech:AmmoReduce() or mech.currAmmo", "29"},
        {"mech:ResetCurrAmmo() or mech.AmmoPre == 1", "true"},
        {"mech:SetAttackStart(Engine.Vec3(0, 0, 1))", "false"},
        {"mech:GetOnVehicle() and mech.isOnVehicling and not mech.isOnVehicle", "true"},
        {"mech:GetOffVehicle()", "false"},
    };
    // tostring turns numbers and booleans alike into text, so one comparison serves all cases.
    for (const auto& [expression, result] : cases)
        EXPECT_EQ(Eval("tostring(" + expression + ")"), result) << expression;
}
