/*
 * Tries state-machine actions on a spawned monster by writing them into a small graph and watching
 * which state follows. The constructor provides the prefab, the machines and the table rows, which
 * Spawn needs. Spawn then sets the monster and its body, which the other methods use, so it comes
 * before Run, Again and Hit. Run swaps in a graph with the actions, and Outcome steps the battle
 * until the machine leaves them.
 */
#include "testing/fight/MonsterTest.h"
#include "engine/animation/Animator.h"
#include "engine/bundle/Bundle.h"
#include "engine/text/Text.h"

namespace Testing {
using namespace Engine;

constexpr std::string_view Prefab = R"({
  "components": [
    {"type": "CharacterMover", "radius": 0.5, "height": 1.2, "center": [0, 0.6, 0]},
    {"type": "NavigationAgent", "radius": 0.5, "acceleration": 50, "angularSpeed": 720},
    {"type": "NavigationObstacle"},
    {"type": "StateMachine", "graph": "Machines/Test"},
    {"type": "StateMachine", "graph": "Machines/Second"},
    {"type": "SchoolAIController"},
    {"type": "SchoolAICharacter", "mainPms": ".", "delayDestroy": 1, "bulletSpawnPos": ["Muzzle"]}],
  "children": [{"name": "Lamp"}, {"name": "Beam", "components": [{"type": "LineRenderer"}, {"type": "SchoolLightning"}]}]})";

// ACTIONS is a placeholder inside the list of the state "Run", so the text that replaces it must
// be JSON objects with commas between them. The constructor puts nothing there, which leaves an
// empty list.
constexpr std::string_view Graph = R"({
  "variables": {"count": 0},
  "states": [
    {"name": "Idle"},
    {"name": "Birth", "actions": [{"type": "AI_Birth"}], "on": {"finished": "Idle"}},
    {"name": "Run", "actions": [ACTIONS], "on": {"finished": "Done"}},
    {"name": "Done"}, {"name": "Yes"}, {"name": "No"}, {"name": "Think"}, {"name": "WaitServer"},
    {"name": "Hurt", "actions": [{"type": "AI_Hurt"}]},
    {"name": "Chaos", "actions": [{"type": "AI_Chaos"}]},
    {"name": "Death"},
    {"name": "DeathFly", "actions": [{"type": "AI_DeathFly"}]}],
  "on": {"Idle": "Idle", "Birth": "Birth", "Run": "Run", "Yes": "Yes", "No": "No", "Think": "Think", "Hurt": "Hurt",
         "WaitServer": "WaitServer", "Chaos": "Chaos", "Death": "Death", "DeathFly": "DeathFly"}})";

MonsterTest::MonsterTest() {
    AddFile("Resources/Prefabs/Monster/Test.prefab", Prefab);
    AddFile("Resources/Machines/Test.machine", Text::Replace(Graph, "ACTIONS", ""));
    AddFile("Resources/Machines/Second.machine", R"({"states": [{"name": "Watching"}]})");
    // Writes the same strength for each id. The template below finds its row through StrengthID
    // 900, so that number and TestMonster must stay equal.
    AddFile("Setting/Skill/MonsterStrength/FixedStrength.json", [] {
        std::string rows;
        for (const int id : {101, 102, 103, 110, 120, TestMonster})
            rows += Text::Format(
                R"({0}"{1}": {{"HP": 1000, "ATK": 10, "Defence": 0, "CritRate": 0, "AddMoveRate": 0, "Energy": 0}})",
                rows.empty() ? "" : ", ", id);
        return "{" + rows + "}";
    }());
    // The speed is in hundredths of a metre, 300 for 3 m/s, while sight and attack range are in
    // metres.
    AddRow("Npc/MonsterTemplate.txt", {{"ID", "900"},
                                       {"StrengthID", "900"},
                                       {"CampType", "1"},
                                       {"MoveSpeed", "300"},
                                       {"PrefabPath", "Monster/Test"},
                                       {"skeletalPath", "Monster/Models/Spitter"},
                                       {"sight", "20"},
                                       {"atkRange", "1"}});
}

void MonsterTest::Spawn(AIData::FSpawnEnemyParam param, const std::string& batchId) {
    param.enemyID = TestMonster;
    param.DontDropHE = true;
    monster = SpawnMonster(param, Home, batchId);
    body = monster->character();

    casts.clear();
    // The pooled monster may still carry the handler of an earlier life, which would record each
    // cast a second time.
    monster->OnCastSkill.Clear();
    monster->OnCastSkill.Add([this](int skillId) { casts.push_back(skillId); });
    // Birth leads to Idle when it finishes. Casts during the birth are already recorded.
    ASSERT_TRUE(StepUntil([&] { return StateName() == "Idle"; }, 2)) << "it is never born";
}

void MonsterTest::Run(std::string_view actions) {
    body->mainPms->SetGraph(
        MachineGraph::Read(Text::Replace(Graph, "ACTIONS", actions), "the test's actions", Bundle::Find));
    body->SwitchFsmState("Run");
}

std::string MonsterTest::Outcome(float seconds) {
    // Actions that go on use up the whole time, so a case that expects "Run" takes its full 5 s of
    // battle time unless it sets fewer.
    const bool hasLeft = StepUntil([&] { return StateName() != "Run"; }, seconds);
    return hasLeft ? StateName() : "Run";
}

std::string MonsterTest::Again(float seconds) {
    body->SwitchFsmState("Run");
    return Outcome(seconds);
}

void MonsterTest::Try(const std::vector<Case>& cases) {
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        Spawn();
        // The girl is shared by all cases, so an earlier one may have hurt or moved her.
        if (Girl()->IsAlive()) Girl()->AddHPByPer(100);
        MoveGirl(0, {});
        monster->SetCurrentTarget(Girl());
        // Runs after the common setup, so that a case can change the target or the places.
        if (row.before) row.before();

        Run(row.actions);
        // A mismatch does not stop the loop. The trace above tells which row it belongs to.
        EXPECT_EQ(Outcome(row.seconds), row.endsIn);
        if (row.after) row.after();
        body->DestroySelf();
    }
}

// Hands the damage straight to the monster's component with the girl as the attacker, so no shot
// has to be fired or to reach it.
void MonsterTest::Hit(int damage, emDamageAnim anim, emAtcResult result) const {
    constexpr int PistolShot = 1001;
    const auto unit = monster->DamageCom();
    unit->DoTakeDamage(Girl()->DamageCom().get(), PistolShot, result, damage, std::nullopt, /*serverCall=*/false, anim);
}

bool MonsterTest::Plays(std::string_view animation) const { return body->animator()->Current().Is(animation); }
} // namespace Testing
