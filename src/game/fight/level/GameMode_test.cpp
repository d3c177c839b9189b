/*
 * Runs whole battles in simulated time and checks how a level starts, counts down, ends, spawns
 * and cleans up after itself. Most tests call StartBattle, act on the level through GameMode or
 * through Lua, then step the clock and look at the outcome. Much of the state behind this is
 * static, so the tests lean on StartBattle to bring it back to its defaults, and what it doesn't
 * cover they restore by hand. The last test needs no battle: it moves GameMode::GameTime itself
 * and runs the timers directly.
 */
#include "core/events/Events.h"
#include "core/events/GameEvent.h"
#include "engine/machine/StateMachine.h"
#include "engine/physics/CharacterMover.h"
#include "engine/scene/Scene.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/LevelGuider.h"
#include "game/fight/level/LevelTimer.h"
#include "game/fight/monsters/Destructibles.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/utils/Layers.h"
#include "testing/Near.h"
#include "testing/fight/BattleTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;
using enum emGameEndType;
using testing::ElementsAre, testing::IsEmpty;

namespace {
// Two kinds are needed to show that a buff meant for monster 102 doesn't reach monster 101.
constexpr int Slime = 101;
constexpr int Spitter = 102;

struct GameModeTest : BattleTest {
    // Dereferences the instance, so it may be used only after StartBattle.
    static GameMode& Level() { return *GameMode::instance; }
};

TEST_F(GameModeTest, TheCountdownSkipsPausesAndEndsTheLevel) {
    StartBattle({.girls = 1, .starts = false});
    EXPECT_TRUE(GameMode::Pause()) << "no time has been given yet";
    Level().GameStart(3);
    StepSeconds(1.1);
    // 1.1 of the 3 seconds are gone, yet 2 are left and not 1.9: the countdown moves in whole
    // seconds.
    EXPECT_EQ(Level().GameleftTime(), 2);

    // The single hit point is a probe: it would not stay at 1 if the second start restored the
    // girl. The time-over further down also shows that the 100 seconds were not taken.
    Girl()->SetCurrHitPoint(1);
    Level().GameStart(100);
    EXPECT_EQ(Girl()->CurrHitPoint(), 1) << "a second start is ignored";

    // One second passes under SetPause and another under pauseTime. Neither may count, so the used
    // time is still 1 afterwards.
    GameMode::SetPause(true);
    StepSeconds(1);
    GameMode::SetPause(false);
    GameMode::pauseTime = true;
    StepSeconds(1);
    EXPECT_EQ(Level().GameUsedTime(), 1);

    GameMode::pauseTime = false;
    // With the 1.1 seconds from before the pauses this makes 3.1, just past the limit of 3.
    StepSeconds(2);
    EXPECT_EQ(Level().currEndReson(), GET_TimeOver);
}

TEST_F(GameModeTest, RemovingTheTimeLimitStopsTheCountdown) {
    StartBattle({.girls = 1, .seconds = 2});
    Level().RemoveGameLeftTime();
    // One second longer than the limit the battle began with, so a countdown still running would
    // have ended it.
    StepSeconds(3);
    EXPECT_FALSE(GameMode::IsEnd());
}

TEST_F(GameModeTest, TheResultFollowsTheEffectiveReason) {
    // Each row gives the reason passed to GameEnd, a static rule to switch on or null for none,
    // the text expected in told, and the seconds until it arrives. A rule changes only the reason
    // it is meant for: isTimeOverSuccess turns a time-over into a pass but leaves a death a
    // failure.
    const struct {
        emGameEndType given;
        bool* rule;
        const char* result;
        double delay;
    } cases[] = {
        {GET_Success, nullptr, "pass GET_Success", 1.7},
        {GET_TimeOver, nullptr, "fail GET_TimeOver", 1.7},
        {GET_PlayerDied, nullptr, "fail GET_PlayerDied", 0.15},
        {GET_PlayerDied, &GameMode::isChallengeCK, "pass GET_Success", 1.7},
        {GET_PlayerDied, &GameMode::isTimeOverSuccess, "fail GET_PlayerDied", 0.15},
        {GET_TimeOver, &GameMode::isTimeOverSuccess, "pass GET_Success", 1.7},
    };

    // Collects the map callback and the event in the order they come, so "pass GET_Success" also
    // proves that the callback runs first.
    std::string told;
    GlobalEvent::add(eEventName::OnNotifyGameEnd,
                     [&](const EventArguments& arguments) { told += arguments[0].Text(); });

    for (const auto& [given, rule, result, delay] : cases) {
        // A new battle per row also clears the rule set by the row before. Otherwise isChallengeCK
        // would still turn the death in the fifth row into a pass.
        StartBattle({.girls = 1});
        Map::onPass = [&](const auto&) { told += "pass "; };
        Map::onFailed = [&](const auto&) { told += "fail "; };
        if (rule) *rule = true;
        // Still holds the previous row's result up to here.
        told.clear();

        Level().GameEnd(given);
        // The first reason must stand; a later one may not replace it.
        Level().GameEnd(GET_Fail);
        // Looks 0.06 seconds before and after the expected moment. For a delay of 1.7 nothing may
        // have been told at 1.64, and all of it must have been by 1.76.
        StepSeconds(delay - 0.06);
        EXPECT_EQ(told, "");
        StepSeconds(0.12);
        EXPECT_EQ(told, result);
        // The stored reason stays the one given, even where a rule made the announced result
        // GET_Success.
        EXPECT_EQ(Level().currEndReson(), given);
        // A level that has ended spawns nothing more.
        EXPECT_FALSE(Level().SpawnEnemyLua(Slime, 1, nullptr, 0, 0, 0, 0, 0));
    }
}

TEST_F(GameModeTest, AMistakeInTheLogScriptDoesNotCostTheResult) {
    StartBattle({.girls = 1});
    // Replaces the script's log function with one that throws, so the error strikes while the
    // level is being left.
    RunLua("function LevelManager.WriteLog() error('broken log') end");
    bool hasFailed = false;
    Map::onFailed = [&](const auto&) { hasFailed = true; };

    // Announced before OnExit, which sets off the error.
    ExpectError("broken log");
    GameMode::OnExit();
    EXPECT_TRUE(StepUntil([&] { return hasFailed; }, 1));
}

TEST_F(GameModeTest, AnOnlineClientEndsOnlyWhenOrdered) {
    StartBattle({.girls = 1});
    // Offline the request is refused; the same call succeeds once the flag below is set.
    EXPECT_FALSE(GameMode::SetOnlineLook(true));
    Online::FightConfig::_isOnline = true;
    EXPECT_TRUE(GameMode::SetOnlineLook(true));
    // The local squad is the only one and has a living girl, so the search for somebody to watch
    // ends there.
    EXPECT_EQ(GameMode::followTeam, Fight::GetLocalTeam());

    // Without isOrder a client's own verdict is ignored; the same reason given as an order ends
    // the level.
    Level().GameEnd(GET_Success);
    EXPECT_FALSE(GameMode::IsEnd());
    Level().GameEnd(GET_Success, /*isOrder=*/true);
    EXPECT_TRUE(GameMode::IsEnd());
    // Static and set by hand, so it is put back by hand, or later tests would run as online
    // clients. The checks above use EXPECT, which carries on after a failure, so this line is
    // still reached.
    Online::FightConfig::_isOnline = false;
}

TEST_F(GameModeTest, NothingOfALevelOutlivesIt) {
    // The first battle leaves one of each kind of remains: a monster, static settings changed from
    // Lua, a pending timer and a squad.
    StartBattle({.screen = true});
    SpawnMonster(Slime, {0, 0, 20});
    RunLua(R"(local level = Game.GameMode
              level.pauseTime, level.BossPriorityDistence, level.IsInOnlineLook, level.MonLevel = true, 9, true, 5
              level.AddDeadGirl(1))");
    bool hasFired = false;
    LevelTimer::Add(1, [&] { hasFired = true; });
    // Weak pointers watch the squad and the girl's component without keeping them alive
    // themselves.
    const std::weak_ptr team = Fight::GetLocalTeam();
    const std::weak_ptr girl = Girl()->DamageCom();

    StartBattle({.girls = 1});
    // Long enough for the old one-second timer to fire if it had survived the change of level.
    StepSeconds(1.1);
    EXPECT_FALSE(hasFired || GameMode::pauseTime || GameMode::IsInOnlineLook);
    EXPECT_EQ(GameMode::BossPriorityDistence, 0);
    EXPECT_EQ(GameMode::MonLevel(), 1);
    // Only the new battle's single girl may be listed; the old squad and the slime must be gone.
    EXPECT_EQ(DamageCompentList::Instance().ComList.size(), 1u);
    EXPECT_TRUE(team.expired());
    EXPECT_TRUE(girl.expired());
}

TEST_F(GameModeTest, APooledMonsterIsParkedAndBeginsAfresh) {
    StartBattle({.girls = 1});
    const auto first = SpawnDummy(Slime, {0, 0, 20});
    // Remembered because parking moves the object to IgnoreRaycast, and reuse has to bring the old
    // layer back.
    const int layer = first->Object()->Layer();
    first->SetCurrHitPoint(1);
    GameMode::DestoryAllEnemy();
    // A parked monster keeps its object active. It is taken out of play by its layer and by
    // disabling its controller, mover and particles.
    EXPECT_TRUE(first->Object()->IsActive());
    EXPECT_EQ(first->Object()->Layer(), Game::Layers::IgnoreRaycast);
    EXPECT_FALSE(first->IsEnabled() || first->characterController()->IsEnabled() ||
                 first->character()->mainPms->IsEnabled());

    const auto second = SpawnMonster(Slime, {0, 0, 6});
    // ASSERT stops the test here, since the checks below say something about reuse only if this is
    // the same monster. Its hit points were lowered to 1 above, so a full bar shows a real reset.
    ASSERT_EQ(second, first);
    EXPECT_EQ(second->CurrHitPoint(), second->MaxHitPoint());
    // Going from z 6 to below 3 shows that the parts switched off by parking work again.
    EXPECT_TRUE(StepUntil([&] { return second->Object()->Position().z < 3; }, 5)) << "it hunts the girl";
    EXPECT_EQ(second->Object()->Layer(), layer);
}

TEST_F(GameModeTest, SpawnWishesReachTheMonster) {
    StartBattle({.girls = 1});
    // Asks for the same monster kind as the enemy below but as a hostage, so that a difference in
    // how they fare comes from the wishes and not from the template.
    const auto hostage = SpawnMonster({.Level = 4,
                                       .spawnType = AIData::emSpawnType::Npc,
                                       .enemyID = Slime,
                                       .CharacterCamp = ECharacterCamp::ECP_Hostage},
                                      {0, 0, 20});
    const auto enemy = SpawnDummy(Slime, {20, 0, 0});
    EXPECT_EQ(hostage->monLevel(), 4);
    EXPECT_EQ(hostage->Object()->Tag(), "NPC");
    EXPECT_EQ(hostage->Object()->Name(), Text::Format("Slime_index_{0}", hostage->Index()));

    // Spares the hostage, although it is a slime like the one that dies.
    GameMode::KillAllEnemy();
    EXPECT_TRUE(hostage->IsAlive());
    EXPECT_TRUE(enemy->IsDead());
}

TEST_F(GameModeTest, DestructiblesWakeInRings) {
    std::vector<std::string> crates;
    // Deliberately not in order of distance, so waking by position in the scenery would fail the
    // test. Each crate is named after its x, which is also its distance from the origin.
    for (const int x : {25, 5, 12})
        crates.push_back(Text::Format(R"({{"name": "{0}", "template": "Prefabs/Monster/Crate", "position": [{0}, 0, 0],
            "components": [{{"type": "SchoolDestructibleController", "TemplateId": 120}}]}})",
                                      x));
    StartBattle({.girls = 1, .starts = false, .scenery = Text::Join(crates, ",")}); // the start would wake all

    const auto isAwake = [](const char* name) { return Find(name)->Get<SchoolAIController>()->isInited; };
    // The nearest crate wakes first; the ones at 12 and 25 follow one at a time, each within a
    // further 0.12 seconds.
    EXPECT_TRUE(StepUntil([&] { return isAwake("5"); }, 3));
    EXPECT_FALSE(isAwake("12"));
    StepSeconds(0.12);
    EXPECT_TRUE(isAwake("12") && !isAwake("25"));
    StepSeconds(0.12);
    EXPECT_TRUE(isAwake("25"));
}

TEST_F(GameModeTest, ChallengeRulesAreParsedAndApplied) {
    // Covers the ways a rule can be written: a single value, a list in braces, the same rule
    // spread over two columns, and a monster buff in the hidden column.
    AddRow("Map/Chapter.txt", {{"Chapter", "3"},
                               {"Index", "2"},
                               {"Difficult", "1"},
                               {"LimitParam1", "{TeamBuff:1100;ForbiddenGirl:{2,3};AppointWeapon:2-1-1-1}"},
                               {"LimitParam3", "{ForbiddenGirl:4}"},
                               {"HideParam", "{MonsterBuff:{1102L1M102,0}}"}});
    StartBattle({.girls = 1, .starts = false});
    RunLua(
        "limits = {} for _, limit in pairs(Game.LevelChallenge.GetLimit(3, 2, 1)) do limits[#limits + 1] = limit end");
    // Each value becomes its own entry behind the number of its rule: ForbiddenGirl gives 4_2 and
    // 4_3 from the first column and 4_4 from the third. TeamBuff:1100 names no level and comes out
    // as 1100L1.
    EXPECT_EQ(Eval("table.concat(limits, ' ')"), "1_1100L1 4_2 4_3 4_4 11_2-1-1-1");
    EXPECT_TRUE(Eval<bool>("Game.LevelChallenge.GetLimit(9, 9, 9) == nil"));

    // Set after StartBattle, which resets the challenge, and before GameStart, so that the buffs
    // are there when the level begins.
    GameMode::SetChallengeAttribute(3, 2, 1);
    Level().GameStart(GameMode::NoTimeLimit);
    EXPECT_TRUE(Girl()->HasStateSkill(1100));
    // 1102L1M102 ties skill 1102 to monster 102, so the spitter has it and the slime doesn't. The
    // team's 1100 must not reach monsters either.
    EXPECT_TRUE(SpawnMonster(Spitter, {0, 0, 20})->HasStateSkill(1102));
    const auto slime = SpawnMonster(Slime, {5, 0, 20});
    EXPECT_FALSE(slime->HasStateSkill(1102) || slime->HasStateSkill(1100));
}

TEST_F(GameModeTest, TheGuidePointsAtObjectivesAndDistantUnits) {
    StartBattle({.girls = 0, .scenery = R"({"name": "Goal", "position": [0, 0, -9]},
        {"name": "Guide", "children": [{"name": "One"}, {"name": "Two"}, {"name": "Flag", "active": false}],
         "components": [{"type": "Game.LevelGuider", "compass": ".", "targetModel": ["One", "Two"], "enemyFlag": "Flag"}]})"});
    // Its AI is kept from starting, so the hostage stays where the expected marker position needs
    // it.
    SpawnMonster({.enemyID = Slime, .CharacterCamp = ECharacterCamp::ECP_Hostage, .IsBornedStartAi = false},
                 {-10, 0, 0});
    SpawnDummy(Slime, {3, 0, 0});
    SpawnDummy(Slime, {10, 0, 0});

    std::vector<ObjectRef> markers;
    int friends = 0;
    // The handler writes to locals of this test, so markers and friends hold whatever the latest
    // update delivered.
    Events::Register(Events::Type::OnUpdateFbGuideEnemy, [&](const Value& list, const Value& count, auto&, auto&) {
        markers = list.As<std::shared_ptr<GuideMarkers>>()->all;
        friends = count.As<int>();
    });
    GlobalEvent::dispatch(eEventName::OnShowFbGuideIcon, {Find("Goal")});
    StepFrames();
    ASSERT_EQ(markers.size(), 2u) << "the near slime has none";
    // The markers sit one unit from the guide at the origin, towards units ten away on either
    // side. The enemy's comes first although the hostage was spawned earlier.
    EXPECT_THAT(markers[0]->Position(), IsNear({1, 0, 0}, 0.05f));
    EXPECT_THAT(markers[1]->Position(), IsNear({-1, 0, 0}, 0.05f));
    EXPECT_EQ(friends, 1);
    EXPECT_THAT(Find("One")->Position(), IsNear({0, 0, -1.5f}));

    // With 0 as second argument the marker stays visible; the same event without it hides the
    // marker.
    GlobalEvent::dispatch(eEventName::OnHideFbGuideIcon, {2, 0});
    EXPECT_TRUE(Find("One")->IsActive());
    GlobalEvent::dispatch(eEventName::OnHideFbGuideIcon, {2});
    EXPECT_FALSE(Find("One")->IsActive());
}

TEST_F(GameModeTest, ScriptInterface) {
    StartBattle({.seconds = 60});
    // Enemy 1 is replaced by 2 under the key -1 and by 3 under the key 5. Asking for 5 finds its
    // own entry and asking for 6 falls back to -1, so the two joined ids read "32".
    RunLua(R"(Level, Squad = Game.GameMode, Game.SingleFighting
              Level.AddReplaceEnemyData(-1, 1, 2)
              Level.AddReplaceEnemyData(5, 1, 3))");
    // The rows run in order within one level and share its state. The -1 entry is read before it
    // is removed, and GameEnd comes last because it ends the level for whatever would follow.
    const std::pair<const char*, const char*> cases[] = {
        {"Level.IsBegin and not Level.IsEnd and not Level.Pause", "true"},
        {"Level.instance.GameleftTime", "60.0"},
        {"Level.instance.CurrGirlID", "1"},
        {"Level.GetTeamCards()[2]", "[1-3-1-1]"},
        {"Level.GetReplaceEnemyData(5, 1).newEnemyID .. Level.GetReplaceEnemyData(6, 1).newEnemyID", "32"},
        {"Level.RemoveReplaceEnemyData(-1, 1) or Level.GetReplaceEnemyData(6, 1)", "nil"},
        {"Level.GetDamageRate(2250, 4500)", "2.0"},
        {"Level.GetDamageRate(9000, 4500)", "1.0"},
        {"Level.GetDamageRate(0, 4500) < 5000", "true"},
        {"Level.instance:SpawnEnemyLua(101, 1).tag", "Enemy"},
        {"Level.GetBlur().enabled", "false"},
        {"Squad.Ins.RealFightingCount", "3"},
        {"Squad.IsNewHandLevel(1999) and not Squad.IsNewHandLevel(1000)", "true"},
        {"select(2, Squad.GetPetSkillLevel(101, 5))", "0"},
        {"Game.AssistData.GetCardData()", "NULL"},
        {"Game.LevelChallenge.GetMonPoint(102) + Game.LevelChallenge.GetMonPoint(7)", "20"},
        {"Game.Fight.GetLocalPlayer().index", "1"},
        {"Level.instance:GameEnd(Game.emGameEndType.GET_Success) or Level.instance.Successed", "true"},
    };
    for (const auto& [expression, expected] : cases)
        EXPECT_EQ(Eval("tostring(" + std::string(expression) + ")"), expected) << expression;
}

TEST(LevelTimer, CallbacksMayAddDeleteAndFail) {
    std::string calls;
    const auto step = [&](float seconds) {
        // Time moves only here, so each step decides exactly which timers are due. std::exchange
        // hands over the calls and empties the string for the next step.
        GameMode::GameTime += seconds;
        LevelTimer::OnFixedUpdate();
        return std::exchange(calls, "");
    };
    // Due at the same moment as the callback that deletes it, which was added later. Its absence
    // from the results shows that a timer deleted during a step no longer fires in it.
    const std::uint32_t doomed = LevelTimer::Add(1, [&] { calls += "doomed "; });
    LevelTimer::Add(1, 1, [&] { calls += "tick "; });
    LevelTimer::Add(1, [&] {
        LevelTimer::Delete(doomed);
        // Added in the middle of a step, so it may run only in the next one, even with no delay.
        LevelTimer::Add(0, 0, [&] { calls += "added "; });
        // Thrown after the delete and the add, both of which must still hold, and the ticking
        // timer must go on too.
        throw Error("broken timer");
    });

    EXPECT_EQ(step(0.5f), "");
    ExpectError("broken timer");
    // At 2 seconds the ticking timer is due for both 1 and 2, but fires once. The step of 0 that
    // follows makes up the second tick, and the last one finds nothing due before 3.
    EXPECT_EQ(step(1.5f), "tick ");
    EXPECT_EQ(step(0), "added tick ") << "a late timer catches up by one period a step";
    EXPECT_EQ(step(0), "");
}
} // namespace
