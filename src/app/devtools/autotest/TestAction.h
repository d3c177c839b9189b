#pragma once
#include "app/devtools/autotest/AutoTestGirl.h"
#include "engine/scene/SceneObject.h"
#include <memory>
#include <unordered_set>
#include <vector>

namespace Engine {
class MachineState;
class StateMachine;
} // namespace Engine

namespace Game {
struct CharacterCardItemBaseInfo;
class PlayerFightingData;
class TeamFighting;

// Tries the skills of all units in a running single-player level, whose own script it stops. Every two seconds the
// monster beside the squad casts a skill that was not seen before, or the next kind of monster comes; and another girl
// takes the lead, or casts her tactical skill.
class TestAction : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    struct Fsm_State {
        Engine::Ref<Engine::StateMachine> fsm;
        Engine::Ref<Engine::MachineState> state;

        DESCRIBE(Fsm_State, (), fsm, state)
    };

    static inline ObjectPtr gameObj; // carries the latest test

    static void BeginTest();

    void Init();
    void DoMonster();
    void CreateMonster(int id);
    // Queues the states in which the monster casts a skill that is new.
    void CastFsmSkill(const ObjectPtr& monster);
    void DoGril();
    void CreateGirl();
    // Returns null without a card or weapon.
    static std::shared_ptr<PlayerFightingData> CreateGirlData(const std::shared_ptr<TeamFighting>& team,
                                                              const std::shared_ptr<AutoTestGirl::TestCardGroup>& group,
                                                              int& power, int index);

    void Created() override;
    void Frame() override;

  private:
    static constexpr float StepSeconds = 2;

    float monFlgTime = 0; // of the physics steps: when the next monster step is due
    float girlFlgTime = 0;
    ObjectPtr curMonster;
    Fsm_State curAction;
    std::vector<int> monsterPool; // templates that are still to come, the last one next
    std::vector<Fsm_State> actionPool;
    std::unordered_set<int> monId; // skills that were queued
    std::vector<std::shared_ptr<CharacterCardItemBaseInfo>> ccTable;
    std::size_t ccIndex = 0;
    bool girl_skill = true; // the next girl step changes the girl

    DESCRIBE(TestAction, (Engine::Component), gameObj, BeginTest, Init, DoMonster, CreateMonster, CastFsmSkill, DoGril,
             CreateGirl, CreateGirlData)
};
} // namespace Game
