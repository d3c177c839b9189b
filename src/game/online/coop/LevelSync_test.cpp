// How clients follow the room server's level and monsters.
#include "engine/machine/StateMachine.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/NpcAISync.h"
#include "game/online/coop/RoomAISync.h"
#include "game/online/coop/SyncSpawnEnemy.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/status/GlobalStatus.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/units/DamageStatus.h"
#include "testing/fight/PartyTest.h"

using namespace Engine;
using namespace Online;
using Game::Fight, Game::GameMode;
using testing::ElementsAre;

namespace {
// The states of the level's machine.
enum LevelState { Waiting, Wave, Watch, Led };

// Builds a level machine that runs from Waiting through Wave to Watch on the server, while the
// WaitServer event takes a client to Led. The tests compare state ids with LevelState, so its
// values must follow the order of the states in the machine's text.
class LevelSync : public Testing::PartyTest {
  protected:
    // Loads a level whose wave has three points, at x = 1, 2 and 3.
    void Load(const std::string& waveFields = R"("enemyParams": {"enemyID": 101, "IsBornedStartAi": false})") {
        // The fight is not started here, so that a test can first choose to play server or client.
        StartParty({.girls = 1,
                    .starts = false,
                    .scenery = R"({"name": "Points", "position": [0, 0, 25], "children": [
                        {"position": [1, 0, 0]}, {"position": [2, 0, 0]}, {"position": [3, 0, 0]}]})",
                    .machine = R"({"on": {"WaitServer": "Led"}, "states": [
                        {"name": "Waiting", "on": {"BeginPlay": "Wave"}},
                        {"name": "Wave", "on": {"finished": "Watch"}, "actions": [
                            {"type": "Game_SpawnEnemyPvp", "bornPostions": "/World/Points", )" +
                               waveFields + R"(}]},
                        {"name": "Watch", "actions": [{"type": "Game_IsAllEnemyDead"}]},
                        {"name": "Led"}]})"});
    }

    // Call it after PlayServer or PlayClient, because the wave's action asks for the role when its
    // state is entered.
    static void Start() {
        GameMode::instance->GameStart(GameMode::NoTimeLimit);
        Testing::StepFrames();
    }

    static StateMachine& Machine() { return *GameMode::instance->gameFsm[0]; }

    // Returns "state number x" for each spawn in the room's log.
    static std::vector<std::string> RecordedSpawns() {
        // The log can hold other kinds of events, which the cast filters out. The text "1 2 2"
        // means state Wave, second monster, standing at x = 2 after rounding.
        std::vector<std::string> spawns;
        for (const auto& event : Fight::Ins->room->globalStatus->statusNeedUpdateAll)
            if (const auto* spawn = dynamic_cast<GlobalStatusSpawnEnemy*>(event.get()))
                spawns.push_back(Text::Format("{0} {1} {2:0}", spawn->stateIdx, spawn->spawnIdx, XOf(spawn->dmgIdx)));
        return spawns;
    }

    // The unit must exist, since the result of the lookup is used unchecked.
    static float XOf(std::uint16_t unitIndex) {
        return Game::DamageCompentList::Instance().FindByIndex(unitIndex)->CurrPostion().x;
    }
};

TEST_F(LevelSync, TheServerRecordsEachSpawnAndPublishesLedStates) {
    Load(R"("enemyParams": {"enemyID": 101, "IsBornedStartAi": false}, "internalTime": 0.01)");
    PlayServer();
    Start();
    // The interval of 0.01 s is raised to 0.2 s, so 0.3 s has room for the spawns at 0 and 0.2 s
    // only.
    Testing::StepSeconds(0.3);
    EXPECT_THAT(RecordedSpawns(), testing::SizeIs(2)) << "at most five a second";

    // The third monster ends the wave, and the machine moves on to Watch, whose id the room status
    // then holds.
    Testing::StepSeconds(1);
    EXPECT_THAT(RecordedSpawns(), ElementsAre("1 1 1", "1 2 2", "1 3 3"));
    EXPECT_EQ(Fight::Ins->room->roomStatus->RoomAI().lastStateId, Watch);
}

TEST_F(LevelSync, AWaveOfAnUnknownTemplateEnds) {
    // The negative interval selects the loop that spawns at once. Each failed attempt still
    // counts, so the loop ends after three points instead of running forever.
    Load(R"("enemyParams": {"enemyID": 987654}, "internalTime": -1)");
    PlayServer();
    Start();
    EXPECT_THAT(Testing::TakeErrors(), testing::SizeIs(1));

    Testing::StepSeconds(1);
    EXPECT_EQ(Machine().ActiveName(), "Watch");
    // A monster that was not created has no unit index to record.
    EXPECT_THAT(RecordedSpawns(), testing::IsEmpty());
}

TEST_F(LevelSync, TheTestModeHoldsTheWaveBack) {
    Load();
    // Must be set before Start, since the action reads it on entry and returns without finishing.
    // That is why the machine is still in Wave after two seconds.
    FightConfig::IsTestMode = true;
    Start();
    Testing::StepSeconds(2);
    EXPECT_EQ(Machine().ActiveName(), "Wave");
    EXPECT_EQ(Game::DamageCompentList::Instance().GetControllerCountByBatchID(""), 0);
}

TEST_F(LevelSync, AClientRepeatsSpawnsAndStates) {
    Load();
    PlayClient();
    Start();
    // Had the client run the wave itself, its machine would have gone on to Watch.
    EXPECT_EQ(Machine().ActiveName(), "Led");

    // Plays the part of a record from the server, with 10042 as the unit index chosen there.
    SyncSpawnEnemy::Get()->OnSpawnEnemy(Wave, /*spawnIdx=*/2, 10042);
    EXPECT_NEAR(XOf(10042), 2, 0.1f) << "though the first has not come";

    // The client's machine has no transition from Led to Watch, so only the server's order can
    // bring it there.
    RoomAISync::Current()->GotoNextState(Watch);
    Testing::StepFrames(2);
    EXPECT_EQ(Machine().ActiveName(), "Watch");
    EXPECT_FALSE(RoomAISync::CanRunState());

    // Three orders that cannot be carried out: Watch has no spawning action, and neither -5 nor
    // 65539 is a state of this level. Each must leave one logged error.
    SyncSpawnEnemy::Get()->OnSpawnEnemy(Watch, 1, 10043);
    SyncSpawnEnemy::Get()->OnSpawnEnemy(-5, 1, 10043);
    RunLua("Game.GameMode.instance.gameFsm[0].object:Get('Online.RoomAISync'):GotoNextState(65539)");
    EXPECT_THAT(Testing::TakeErrors(), ElementsAre(testing::HasSubstr("no action Game_SpawnEnemyPvp"),
                                                   testing::HasSubstr("id -5"), testing::HasSubstr("id=65539")));
    // The two numbers are packed into one id as 1 * 65536 + 3.
    EXPECT_EQ(Eval<int>("Online.RoomAISync.GetStateUniqueId(1, 3)"), 65539);
}

TEST_F(LevelSync, AMonsterFollowsTheStatesThatTheServerPublishes) {
    Load();
    PlayServer();
    const auto slime = SpawnDummy(101, {0, 0, 20});
    const auto sync = slime->DamageCom()->npcAISync;
    StateMachine& mind = *slime->character()->mainPms;
    const auto chase = mind.State("Chase");
    auto& published = slime->DamageCom()->damageStatus->GetStatusAI().events;

    // Drops what the monster published while it was being spawned, so that only the calls below
    // are counted.
    published.clear();
    slime->DamageCom()->random.offset = 7;
    // These calls only report an entry; they do not switch the machine.
    sync->OnEnterState(mind.State("Rest"));
    sync->OnEnterState(chase);
    ASSERT_THAT(published, testing::SizeIs(1)) << "resting has no action to synchronise";
    EXPECT_EQ(published[0].stateIdx, chase->Index());
    EXPECT_EQ(published[0].randomOffset, 7);

    sync->FixState(chase);
    // The text starts with the command number in four digits, followed by unit index, state id and
    // random offset.
    const std::string fix = TakeSent().at(0);
    EXPECT_THAT(fix, testing::StartsWith("0124" + Hex(slime->Index()) + Hex(chase->Index()) + Hex(7)));

    // The same process now takes the client's part and receives its own message. The command
    // number is cut off because Receive gets it separately.
    PlayClient();
    slime->SetCurrentTargetServer(Girl());
    slime->DamageCom()->random.offset = 0;
    Receive(Command::NotifyFixAI, fix.substr(4));
    EXPECT_EQ(mind.ActiveName(), "Chase");
    // The flag holds only during the switch.
    EXPECT_FALSE(NpcAISync::ForceServerCall);

    // Chase is already active, so GotoState returns before it takes over the offset.
    sync->GotoState(chase->Index(), 99, {}, Rotation::Identity);
    EXPECT_NE(slime->DamageCom()->random.offset, 99) << "a correction leaves the active state alone";
    // GotoNextState enters the active state anew and therefore does take the 99.
    sync->GotoNextState(chase->Index(), 99, {}, Rotation::Identity);
    EXPECT_EQ(slime->DamageCom()->random.offset, 99);
}

TEST(SyncSpawnEnemy, ACallbackRunsOnceWhenItsSpawnIsKnown) {
    SyncSpawnEnemy sync;
    std::vector<int> units;
    sync.RegisterSpawnEnemyCallBack(12, 3, [&](int unit) { units.push_back(unit); });
    // A second callback for the same state and number is refused.
    EXPECT_THROW(sync.RegisterSpawnEnemyCallBack(12, 3, {}), Error);

    // The key joins state id and spawn number with a dash. Filling the map by hand stands for the
    // arrival of the spawn.
    sync.spawnIndex["12-3"] = 10001;
    // The second call finds nothing left to run, so the unit appears once.
    sync.TryExecCallBack();
    sync.TryExecCallBack();
    EXPECT_THAT(units, ElementsAre(10001));
}
} // namespace
