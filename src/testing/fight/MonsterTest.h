#pragma once
#include "engine/machine/StateMachine.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "testing/Near.h"
#include "testing/fight/BattleTest.h"

namespace Testing {
// A battle with one girl at the origin, for trying state-machine actions on a real monster. Its monster, template 900,
// has the sample spitter's model, 1000 hit points, a speed of 3 m/s, an attack range of 1 m and a sight of 20 m.
class MonsterTest : public BattleTest {
  protected:
    using Vec3 = Engine::Vec3;

    static constexpr int TestMonster = 900;
    static constexpr Vec3 Home{0, 0, 6}; // where it is spawned, facing the girl

    // One row of a table of actions.
    struct Case {
        std::string name;
        std::string actions;          // JSON objects, separated by commas
        std::string endsIn = "Done";  // as in Run; "Run" for actions that go on
        std::function<void()> before; // the monster stands at home, with the girl as its target
        std::function<void()> after;
        float seconds = 5; // how long to wait for the end
    };

    MonsterTest();

    // Puts a monster of the test template at home, and lets it be born.
    void Spawn(AIData::FSpawnEnemyParam param = {}, const std::string& batchId = "");
    // Runs actions in the state "Run" of the monster's machine, which goes to "Done" when all have finished. The events
    // "Yes", "No" and "WaitServer" lead to the states of those names, "Run" back to the actions.
    void Run(std::string_view actions);
    // Returns the state that the machine is in when it has left "Run", or when the time is up.
    std::string Outcome(float seconds = 5);
    // Enters "Run" once more, and returns the outcome.
    std::string Again(float seconds = 5);
    // Tries each case on a monster of its own. All of them are the same pooled object.
    void Try(const std::vector<Case>& cases);

    // Lets the girl take hit points off the monster.
    void Hit(int damage, emDamageAnim anim = emDamageAnim::Null, emAtcResult result = emAtcResult::Hit) const;

    std::string StateName() const { return body->mainPms->ActiveName(); }

    Vec3 Position() const { return body->Object()->Position(); }

    float Yaw() const { return body->Object()->Angles().y; }

    bool Plays(std::string_view animation) const;

    Engine::Ref<SchoolAIController> monster;
    Engine::Ref<SchoolAICharacter> body;
    std::vector<int> casts; // the skills that the monster has cast in this life
};
} // namespace Testing
