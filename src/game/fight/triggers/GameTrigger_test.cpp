/*
 * Plays trigger volumes through in simulated battles. The fixture's helpers splice JSON fields
 * into a scenery object with a trigger box, start a battle with it and hand back the component
 * under test. The tests then move girls or monsters in and out, let some time pass so that
 * contacts are reported, and check the outcome in event counts, machine states, monsters, sounds
 * or positions. Starting another battle within one test replaces the objects that the next checks
 * look at, so handles are fetched anew after each start.
 */
#include "core/events/GameEvent.h"
#include "engine/machine/StateMachine.h"
#include "engine/sound/Banks.h"
#include "engine/text/Text.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamMember.h"
#include "game/fight/triggers/GameTrigger.h"
#include "testing/Near.h"
#include "testing/fight/BattleTest.h"

using Engine::Vec3;
using Game::GameTrigger;
using Testing::IsNear;
using Testing::StepSeconds;

namespace {
constexpr int Slime = 101;
// The box reaches 3 m from here to each side, so x runs from 17 to 23 and the origin, 20 m off, is
// well outside.
constexpr Vec3 Inside{20, 0, 0};
constexpr Vec3 Outside{};

struct Triggers : Testing::BattleTest {
    // Returns an object with this component in a trigger box of 6 m around `Inside`.
    static std::string Volume(const std::string& component, const std::string& name = "Volume") {
        // `component` goes in as bare JSON fields without braces, its "type" included. Volumes
        // that share a scenery need different names, or Find could not tell them apart.
        return R"({"name": ")" + name + R"(", "position": [20, 0, 0], "components": [
            {"type": "BoxCollider", "isTrigger": true, "size": [6, 6, 6]}, {)" +
               component + "}]}";
    }

    // `fields` follows a comma in the JSON, so it must hold at least one field.
    Engine::Ref<GameTrigger> StartWithTrigger(const std::string& fields, int girls = 1) {
        StartBattle({.girls = girls, .scenery = Volume(R"("type": "Game.GameTrigger", )" + fields)});
        return Find("Volume")->Get<GameTrigger>();
    }

    // Starts a battle in which the volume's machine goes from "Waiting" to "Touched" by a Game_GearTriggerEvent.
    Engine::Ref<Engine::StateMachine> StartWithGear(const std::string& fields, int girls) {
        // Counting up gives each call its own graph path, so one test can start several gears
        // whose fields differ.
        const std::string graph = "Machines/Gear" + Engine::Text::Of(++gears);
        // "deck" is the volume's own object, so units that a gear attaches hang on the volume
        // itself.
        AddFile("Resources/" + graph + ".machine",
                R"({"variables": {"deck": {"type": "SceneObject", "value": "."}}, "states": [
            {"name": "Waiting", "on": {"Touch": "Touched"}, "actions": [
                {"type": "Game_GearTriggerEvent", "sendEvent": "Touch", "target": {"variable": "deck"}, )" +
                    fields + R"(}]},
            {"name": "Touched"}]})");
        StartBattle({.girls = girls, .scenery = Volume(R"("type": "StateMachine", "graph": ")" + graph + '"')});
        return Find("Volume")->Get<Engine::StateMachine>();
    }

    // Girls stand one metre apart by index so that they don't share a spot; girl 2 is 2 m from the
    // centre and still inside the box. The wait gives physics time to report the contact.
    static void Put(int girl, Vec3 place) {
        MoveGirl(girl, place + Vec3::Forward * static_cast<float>(girl));
        StepSeconds(0.1);
    }

    int gears = 0;
};
} // namespace

TEST_F(Triggers, FireInTheirPhaseForTheirKindUpToTheirLimit) {
    // Fields left out keep their defaults, OnEnter and ETPT_Player. The stay trigger would go on
    // counting for as long as she stands there, so its 3 shows the limit at work. The last two
    // rows name kinds that a girl is not.
    const std::pair<std::string, std::array<int, 3>> cases[] = {
        // the count after entering, leaving, and doing both again
        {R"("trigger": "OnEnter")", {1, 1, 2}},
        {R"("trigger": "OnExit")", {0, 1, 2}},
        {R"("trigger": "OnStay", "exCount": 3)", {3, 3, 3}},
        {R"("exCount": 1)", {1, 1, 1}},
        {R"("touchBy": "ETPT_Enemy")", {0, 0, 0}},
        {R"("touchBy": "ETPT_MAX")", {0, 0, 0}},
    };
    // The empty object lets each volume be appended with a leading comma.
    std::string scenery = "{}";
    for (std::size_t i = 0; i < std::size(cases); ++i)
        scenery += ", " + Volume(R"("type": "Game.GameTrigger", )" + cases[i].first, std::to_string(i));
    // The volumes all lie on the same spot, so a single walk exercises every case at once.
    StartBattle({.girls = 1, .scenery = scenery});

    // Counts run on from walk to walk. An OnEnter trigger has 1 after the first, still 1 after
    // leaving, and 2 after the third, which enters and leaves once more.
    const std::vector<Vec3> walks[] = {{Inside}, {Outside}, {Inside, Outside}};
    for (std::size_t walk = 0; walk < std::size(walks); ++walk) {
        for (const Vec3 place : walks[walk]) {
            MoveGirl(0, place);
            StepSeconds(0.2);
        }
        for (std::size_t i = 0; i < std::size(cases); ++i)
            EXPECT_EQ(Find(std::to_string(i))->Get<GameTrigger>()->count, cases[i].second[walk]) << cases[i].first;
    }
}

TEST_F(Triggers, DriveTheLevelsMachines) {
    // No transition leads to "Boss", so the second case can pass only if the trigger sets the
    // state directly.
    const std::pair<std::string, const char*> cases[] = {
        {R"({"template": "Prefabs/Machinery/Checkpoint", "position": [20, 0, 0]})", "Passed"},
        {Volume(R"("type": "Game.GameTrigger", "triggerEvent": "ETT_FsmSetState", "stateName": "Boss")"), "Boss"},
    };
    for (const auto& [scenery, state] : cases) {
        StartBattle({.girls = 1, .scenery = scenery});
        const auto machine = RunMachine(
            R"({"states": [{"name": "Start", "on": {"Checkpoint": "Passed"}}, {"name": "Passed"}, {"name": "Boss"}]})");

        Put(0, Inside);
        EXPECT_EQ(machine->ActiveName(), state);
    }
}

TEST_F(Triggers, WakeCountAndRemoveMonsters) {
    StartWithTrigger(R"("triggerEvent": "ETT_StartActiveAttack", "monBatchID": "7")");
    // Both monsters stand far from the volume, and the girl alone touches it, so the batch ID and
    // not the contact decides who wakes.
    const auto ofBatch = SpawnDummy(Slime, {-9, 0, 0}, "7");
    const auto other = SpawnDummy(Slime, {-9, 0, 5}, "8");
    Put(0, Inside);
    EXPECT_TRUE(ofBatch->IsActiveAttack);
    EXPECT_FALSE(other->IsActiveAttack);

    StartWithTrigger(R"("triggerEvent": "ETT_MissEnemy", "touchBy": "ETPT_Enemy", "monBatchID": "7")");
    int missed = 0;
    Game::GlobalEvent::AddLuaEvent(Game::eEventName::OnLevelMissEnemy, [&](const Game::EventArguments&) { ++missed; });
    // Both monsters spawn outside and are then set into the box, so each one enters it; only the
    // one of batch 7 may be reported.
    for (const char* batch : {"7", "8"}) SpawnDummy(Slime, {-9, 0, 0}, batch)->Object()->SetPosition(Inside);
    StepSeconds(0.1);
    EXPECT_EQ(missed, 1);

    StartWithTrigger(R"("triggerEvent": "ETT_DestoryTouch", "touchBy": "ETPT_Enemy")");
    const auto doomed = SpawnDummy(Slime, {-9, 0, 0});
    doomed->Object()->SetPosition(Inside);
    StepSeconds(1);
    // The handle turns null if the monster was destroyed, while one that was merely switched off
    // stays valid but inactive. Either counts as removed.
    EXPECT_FALSE(doomed && doomed->IsActive());
}

TEST_F(Triggers, ATeamTriggerWaitsForAllAndAScriptCanFetchTheLast) {
    // With OnStay the squad is checked again while the girls stand inside, and the limit of 1
    // keeps the count from growing after the first success.
    const auto trigger = StartWithTrigger(R"("touchBy": "ETPT_Team", "trigger": "OnStay", "exCount": 1)", /*girls=*/3);
    Scripts().SetGlobal("trigger", trigger);
    EXPECT_EQ(Eval<float>("trigger:GetTeamDelayTime()"), 0);

    Put(1, Inside);
    Put(1, Outside);
    Put(0, Inside);
    Put(2, Inside);
    EXPECT_EQ(trigger->count, 0) << "one has left again";
    // Girl 0 came in two waits of 0.1 s ago, and the range accepts 0.09 to 0.21 s. Counting from
    // girl 1, who had come and gone before, would give over 0.3 s and fail.
    EXPECT_NEAR(Eval<float>("trigger:GetTeamDelayTime()"), 0.15f, 0.06f);

    // The script reaches the trigger through the squad here, not through the global set above.
    RunLua("Game.Fight.GetLocalTeam().trigger:ForceTransferTeamMemberToTrigger()");
    EXPECT_THAT(Girl(1)->Object()->Position(), IsNear(Inside, 1));
    StepSeconds(0.1);
    EXPECT_EQ(trigger->count, 1);
}

TEST_F(Triggers, OfOneBatchOfSoundsTheLastEnteredPlays) {
    // The fragment ends in a comma, so each volume must add a field of its own. A fade of 0 s
    // makes a stopped sound vanish from the playing list without a wait.
    const std::string sound = R"("type": "Game.GameTriggerAudio", "wwiseEventName": "Play_Engine", "batchId": 1,
        "transitionDuration": 0, )";
    // The girl enters both boxes, but the first one reacts to NPCs only, so it sounds just when
    // the script plays it.
    StartBattle({.girls = 1,
                 .scenery = Volume(sound + R"("touchBy": "ETPT_NPC")", "First") + ", " +
                            Volume(sound + R"("exCount": 1, "triggerExitToStop": true)", "Second")});
    const auto first = Find("First")->Get<Game::GameTriggerAudio>();
    const auto playing = [] {
        return std::ranges::count(Engine::Sound::AllPlaying(), "Play_Engine", &Engine::Sound::Playing::name);
    };

    Scripts().SetGlobal("first", first);
    // The second call must not start another instance while the first still sounds.
    RunLua("first:Play() first:Play()");
    EXPECT_EQ(playing(), 1);

    Put(0, Inside);
    // One sound before and one after would also fit if nothing had happened; the cleared
    // `playingID` below proves that the second volume took over.
    EXPECT_EQ(playing(), 1);
    EXPECT_EQ(first->playingID, 0);

    Put(0, Outside);
    EXPECT_EQ(playing(), 0);
}

TEST_F(Triggers, AGearIsTouchedByThoseWhomItNames) {
    // With two girls in the squad, girl 0 leads. Girl 1 alone does not touch a player gear, one
    // girl of two is not a whole team, and an OnExit gear ignores an entry.
    const struct {
        const char* fields;
        std::vector<int> girls; // who enter
        bool hasMonster;
        bool isTouched;
    } cases[] = {
        {R"("collide": "EATG_Player")", {1}, true, false},
        {R"("collide": "EATG_Player")", {0}, false, true},
        {R"("collide": "EATG_Enemy")", {0}, false, false},
        {R"("collide": "EATG_Enemy")", {}, true, true},
        {R"("collide": "EAGT_Team")", {0}, true, false},
        {R"("collide": "EAGT_Team", "trigger": "OnStay")", {0, 1}, false, true},
        {R"("collide": "EAGT_ANY", "trigger": "OnExit")", {0}, false, false},
    };

    for (const auto& one : cases) {
        const auto machine = StartWithGear(one.fields, /*girls=*/2);
        if (one.hasMonster) SpawnDummy(Slime, Inside + Vec3::Right);
        for (const int girl : one.girls) Put(girl, Inside);
        StepSeconds(0.1);

        EXPECT_EQ(machine->ActiveName(), one.isTouched ? "Touched" : "Waiting") << one.fields;
    }
}

TEST_F(Triggers, APlatformTakesItsPassengersAlong) {
    const auto platform = StartWithGear(R"("collide": "EAGT_ANY", "bAttached": true)", /*girls=*/1)->Object();
    Put(0, Inside);

    // No time passes between this move and the check, so she must follow as a child of the
    // platform and not through some later update.
    platform->SetPosition(Inside + Vec3::Forward * 5);
    EXPECT_THAT(Girl()->Object()->Position(), IsNear(platform->Position(), 0.2f));
}
