/*
 * Plays the gear actions, the camera components and the gold box in small battles and checks what
 * they leave behind in the scene. The action tests build their scenery with StartWithFour and
 * start a machine of one action with Run, whose variables point at the four objects. The other two
 * tests write their own scenery, since the components under test sit in the scene itself.
 */
#include "engine/machine/StateMachine.h"
#include "engine/physics/Body.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/machinery/Gears.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/triggers/GoldBoxCollider.h"
#include "testing/Near.h"
#include "testing/fight/BattleTest.h"

using Engine::Vec3;
using Testing::IsNear;
using Testing::StepSeconds;
using Testing::StepUntil;

namespace {
struct GearSwitches : Testing::BattleTest {
    // Runs one action, in which the variables a, b, c and d name the objects A, B, C and D of the world.
    static Engine::Ref<Engine::StateMachine> Run(const std::string& action) {
        // The action's state leaves for Done when the action finishes or when a test sends Stop,
        // so both ways of ending can be played.
        return RunMachine(R"({"variables": {
            "a": {"type": "SceneObject", "value": "/World/A"}, "b": {"type": "SceneObject", "value": "/World/B"},
            "c": {"type": "SceneObject", "value": "/World/C"}, "d": {"type": "SceneObject", "value": "/World/D"}},
            "states": [{"name": "Run", "actions": [{)" +
                          action + R"(}], "on": {"finished": "Done", "Stop": "Done"}}, {"name": "Done"}]})");
    }

    // Starts a battle with the objects A, B, C and D, each of which has these members.
    void StartWithFour(const std::string& members, std::uint32_t seed = 1) {
        // The list opens with an empty object so that each of the four can be added with a leading
        // comma.
        std::string scenery = "{}";
        for (const char name : std::string("ABCD"))
            scenery += R"(, {"name": ")" + std::string(1, name) + "\", " + members + "}";
        StartBattle({.girls = 1, .scenery = scenery, .seed = seed});
    }

    // Returns the letters of the nets whose `bStart` is set, in the order A to D, such as "BD".
    static std::string PoweredNets() {
        std::string powered;
        for (const char name : std::string("ABCD")) {
            if (Find(std::string(1, name))->Get<MechineElectricityNet>()->bStart) powered += name;
        }
        return powered;
    }
};
} // namespace

TEST_F(GearSwitches, SwitchAndMoveTheObjectsThatTheyName) {
    StartWithFour(R"("position": [3, 0, 0], "children": [{"name": "Part", "position": [0, 2, 0]}])");
    const ObjectRef a = Find("A");
    const ObjectRef part = a->Child("Part");

    // The cases share their objects, so their order matters. The first switches Part off and the
    // second A. The third brings back A alone, the fourth Part as well, and the last names no
    // object and changes nothing.
    const struct {
        const char* fields;
        bool isWholeOn;
        bool isPartOn;
    } cases[] = {
        {R"("goRoot": "A", "goNode": "Part")", true, false},
        {R"("goRoot": "A", "bFindRood": true)", false, false},
        {R"("go": {"variable": "a"}, "bEnbale": true)", true, false},
        {R"("go": {"variable": "a"}, "bEnbale": true, "recursive": true)", true, true},
        {R"("goRoot": "Nowhere", "goNode": "Part")", true, true},
    };

    for (const auto& one : cases) {
        Run(R"("type": "Game_DisableGear", )" + std::string(one.fields));
        EXPECT_EQ(a->IsActive(), one.isWholeOn) << one.fields;
        EXPECT_EQ(part->IsActive(), one.isPartOn) << one.fields;
    }

    Run(R"("type": "Game_SetParent", "gameObject": {"variable": "a"}, "parentIsCameraParent": true)");
    EXPECT_EQ(a->Parent(), Game::GameMode::instance->fightCamera->cameraParentTrans);
    EXPECT_THAT(a->Position(), IsNear({3, 0, 0}));

    // A new battle puts the objects back at the top level. B gets no parent, so its local position
    // is its place in the world, and the reset takes it to the origin.
    StartWithFour(R"("position": [3, 0, 0])");
    Run(R"("type": "Game_SetParent", "gameObject": {"variable": "b"}, "resetLocalPosition": true)");
    EXPECT_THAT(Find("/B")->Position(), IsNear({}));
}

TEST_F(GearSwitches, TheSeedDecidesWhichNetsArePoweredAndAllGoOffAgain) {
    const std::string net =
        R"("position": [9, 0, 0], "components": [{"type": "MechineElectricityNet", "enabled": false}])";
    const std::string action = R"("type": "Game_ElectricityNetRandom", "activeTime": 1, "isAutoAvoid": true,
        "candidates": [{"variable": "a"}, {"variable": "b"}, {"variable": "c"}, {"variable": "d"}], "activeCount": )";

    // Two battles with the same seed stand for two peers, which must come to the same choices in
    // each of the four rounds.
    std::vector<std::string> choices[2];
    for (auto& peer : choices) {
        StartWithFour(net, /*seed=*/7);
        for (int round = 0; round < 4; ++round) {
            Run(action + "2");
            peer.push_back(PoweredNets());
            // The wait is a little longer than the activeTime of 1 second, so the action has
            // finished by itself and its nets are off before the next round.
            StepSeconds(1.1);
            EXPECT_EQ(PoweredNets(), "");
        }
    }
    EXPECT_EQ(choices[0], choices[1]);
    // All four candidates hold a net, so no draw is lost on an empty slot and each round powers
    // two.
    EXPECT_THAT(choices[0], testing::Each(testing::SizeIs(2)));
    // A count of 4 would mean that every round repeated the first choice.
    EXPECT_LT(std::ranges::count(choices[0], choices[0].front()), 4);

    // Asking for 9 of four nets powers them all and leaves no net to flee to. Stop comes before
    // the second is up, so here it is leaving the state that cuts the power.
    const auto machine = Run(action + "9");
    EXPECT_EQ(PoweredNets(), "ABCD");
    machine->Send("Stop");
    EXPECT_EQ(PoweredNets(), "");
}

TEST_F(GearSwitches, AScenesComponentsTuneTheCamera) {
    StartBattle({.girls = 1, .scenery = R"({"name": "Boss", "components": [{"type": "SetParent", "CameraMovePara": 0.5},
        {"type": "SetCenterMode", "LookMode": 2, "Cam_Height": 7, "boss": "."}]})"});

    // The boss is given as ".", which is the object that carries the component. `CameraMovePara`
    // is static, hence the access through the class.
    const auto camera = Game::GameMode::instance->fightCamera;
    EXPECT_EQ(camera->LookCenterMode, 2);
    EXPECT_EQ(camera->CenterTrans, Find("Boss"));
    EXPECT_EQ(Game::FightingCamera::CameraMovePara, 0.5f);
}

TEST_F(GearSwitches, AGoldBoxBurstsUpAndFallsFastEachTimeItAppears) {
    // The box starts inactive, so that each round's SetActive enables the collider anew. The
    // sideways ranges and the explosion's force keep their default of 0, which leaves the upward
    // speed from 4 to 5.
    StartBattle({.girls = 0, .scenery = R"({"name": "Box", "active": false, "components": [{"type": "Body"},
        {"type": "GoldBoxCollider", "MinY": 4, "MaxY": 5, "DownY": -9}]})"});
    const ObjectRef box = Find("Box");
    const auto body = box->Get<Engine::Body>();

    for (const int round : {1, 2}) {
        box->SetPosition(Vec3::Up);
        box->SetActive(true);
        EXPECT_NEAR(body->Velocity().y, 4.5f, 0.5f) << round;

        ASSERT_TRUE(StepUntil([&] { return body->Velocity().y < 0; }, 1));
        // This leaves time for a physics step to notice the fall and set -9, and for gravity to
        // pull the speed below that.
        StepSeconds(0.06);
        EXPECT_LT(body->Velocity().y, -9) << round;
        box->SetActive(false);
    }
}
