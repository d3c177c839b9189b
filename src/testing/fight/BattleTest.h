#pragma once
#include "engine/scene/SceneObject.h"
#include "game/fight/level/SpawnParams.h"
#include "testing/GameTest.h"

class SchoolAIController;
class SchoolPlayerController;

namespace Engine {
class StateMachine;
}

namespace Testing {
// A small battle on an empty floor of 60 by 60 metres around the origin, loaded as the game loads a level: with
// navigation, cameras, a GameMode and an offline room. The squad is that of content/Setting/team.txt, born at the
// origin.
//
//     TEST_F(SlimeTest, BitesTheGirl) {
//         AddRow("Skill/FightSkill.txt", …); // content first
//         StartBattle({.girls = 1});
//         const auto slime = SpawnMonster(101, {0, 0, 3});
//         EXPECT_TRUE(Testing::StepUntil([&] { return Girl()->CurrHitPoint() < Girl()->MaxHitPoint(); }));
//     }
class BattleTest : public GameTest {
  protected:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    struct Options {
        int girls = 3;          // the first rows of team.txt; with 0 there is no squad
        bool screen = false;    // opens UI_HUD and UI_Fight
        bool starts = true;     // false leaves GameMode::GameStart to the test
        int seconds = -1;       // the time limit; -1 is none
        std::string scenery;    // further objects of the scene as JSON, separated by commas; they shape the navigation
        std::string machine;    // the level's state machine as JSON; it gets "BeginPlay" at the start
        std::uint32_t seed = 1; // of the shared random table and of the engine's generator
    };

    // Starts the services at the first call, loads the battle and returns when it runs. Each further call loads a fresh
    // one.
    void StartBattle(const Options& options);

    void StartBattle() { StartBattle(Options()); }

    // Returns the squad's member at this index.
    static Engine::Ref<SchoolPlayerController> Girl(int index = 0);
    static void MoveGirl(int index, Engine::Vec3 position);

    // Spawns a monster that faces the origin. Throws if that fails.
    static Engine::Ref<SchoolAIController> SpawnMonster(int templateId, Engine::Vec3 position,
                                                        const std::string& batchId = "");
    static Engine::Ref<SchoolAIController> SpawnMonster(const AIData::FSpawnEnemyParam& monster, Engine::Vec3 position,
                                                        const std::string& batchId = "");
    // The same for one that just stands there, and returns when it has been born and can be hit.
    static Engine::Ref<SchoolAIController> SpawnDummy(int templateId, Engine::Vec3 position,
                                                      const std::string& batchId = "");

    // Adds a state machine to the level and enters its start state. Paths in the JSON start with "/", as "/World/Door".
    static Engine::Ref<Engine::StateMachine> RunMachine(std::string_view json);
    // Runs these actions, JSON objects separated by commas, in the state "Run" of a new machine. It goes to "Done" when
    // all have finished; "Yes" and "No" are events that lead to the states of those names.
    static Engine::Ref<Engine::StateMachine> RunActions(std::string_view actions);

    // Returns the scene's object of this name or path, active or not. Throws if there is none.
    static ObjectRef Find(std::string_view nameOrPath);

  private:
    void WriteLevel(const Options& options);

    int battles = 0;
};
} // namespace Testing
