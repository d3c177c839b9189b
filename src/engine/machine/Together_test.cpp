/*
 * Checks that a crowded fight with physics, navigation, animation, tweens and state machines comes
 * out the same in two separate processes. The test starts its own program twice with FIGHT_WASTE
 * set, and a process that finds this variable runs Fight and prints the transcript instead of
 * starting others. Fight steps a scene of monsters and loot and appends contacts, shots and exact
 * positions to `told`. The two runs allocate different amounts of unused memory, so a result that
 * depends on addresses shows up as a difference between the transcripts.
 */
#include "engine/animation/Animator.h"
#include "engine/io/Process.h"
#include "engine/machine/StateMachine.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeFile.h"
#include "engine/tween/Tween.h"
#include <cstdio>
#include <gtest/gtest.h>

using namespace Engine;

namespace {
// Contacts and shots land here in the order in which they happen, so a changed order fails the
// comparison just as a changed position does.
std::string told;

// Tells who touches its object, and chases another one.
struct Fighter final : Component {
    // Null until the graph calls Chase. An object with prey needs a NavigationAgent, which the
    // belt and the loot lack, but nothing calls Chase on those.
    Ref<SceneObject> prey;

    void ContactBegan(Collider& other) override { Tell(" meets ", other); }

    void ContactEnded(Collider& other) override { Tell(" leaves ", other); }

    // Called by name from the "attack" clip, 0.2 s after its start.
    void Shoot() { told += Object()->Name() + " shoots\n"; }

    void Chase(Ref<SceneObject> who) { prey = who; }

    void Frame() override {
        // The girl keeps moving, so the destination is renewed in each frame.
        if (prey) Object()->Get<NavigationAgent>()->SetDestination(prey->Position());
    }

  private:
    void Tell(const char* what, Collider& other) { told += Object()->Name() + what + other.Object()->Name() + "\n"; }
    DESCRIBE(Fighter, (Component), Shoot, Chase)
};
REGISTER(Fighter)

constexpr std::string_view arena = R"({"name": "Arena", "components": [{"type": "NavigationSurface"}], "children": [
    {"name": "Floor", "position": [0, -0.5, 0], "scale": [24, 1, 24], "components": [{"type": "BoxCollider"}]},
    {"name": "Wall", "position": [0, 1, 0], "scale": [10, 2, 0.6], "components": [{"type": "BoxCollider"}]},
    {"name": "Belt", "position": [5, 0.5, 3], "scale": [4, 1, 2], "components": [
        {"type": "BoxCollider", "isTrigger": true}, {"type": "Fighter"}]}]})";
constexpr std::string_view monster = R"({"name": "Monster", "components": [
    {"type": "Fighter"}, {"type": "CharacterMover", "center": [0, 1, 0], "radius": 0.4, "isTrigger": true},
    {"type": "NavigationAgent", "radius": 0.4, "speed": 4}, {"type": "Animator", "controller": "monster"},
    {"type": "StateMachine", "graph": "monster"}], "children": [{"name": "Gun", "position": [0, 1, 0.5]}]})";
constexpr std::string_view loot = R"({"name": "Loot", "components": [
    {"type": "Fighter"}, {"type": "Body"}, {"type": "BoxCollider", "size": [0.5, 0.5, 0.5]}]})";
// Bite waits 0.7 s, longer than the 0.45 s attack clip, so the shot at 0.2 s falls well before the
// return to Hunt.
constexpr std::string_view monsterGraph =
    R"({"variables": {"girl": {"type": "SceneObject", "value": "/Girl"}}, "states": [
    {"name": "Hunt", "actions": [
        {"type": "CallMethod", "method": "Chase", "argument": {"variable": "girl"}},
        {"type": "CheckDistance", "target": {"variable": "girl"}, "distance": 2, "nearEvent": "Bite"}],
     "on": {"Bite": "Bite"}},
    {"name": "Bite", "actions": [
        {"type": "CallMethod", "component": "Animator", "method": "Fade", "argument": "attack", "enabled": false},
        {"type": "CallMethod", "component": "Animator", "method": "Play", "argument": "attack"},
        {"type": "WaitSeconds", "seconds": 0.7}], "on": {"finished": "Hunt"}}]})";
constexpr std::string_view controller = R"({"clips": [
    {"name": "run", "length": 0.7, "loop": true, "bones": [{"name": "Gun", "angles": [[0, 0, 0, 0], [0.7, 0, 50, 9]]}]},
    {"name": "attack", "length": 0.45, "calls": [{"time": 0.2, "method": "Shoot"}]}],
  "layers": [{"states": [{"name": "run", "clip": "run"}, {"name": "attack", "clip": "attack"}],
              "transitions": [{"from": "attack", "to": "run", "after": 1, "fade": 0.3}]}]})";

void Fight(std::size_t waste) {
    std::vector<std::unique_ptr<char[]>> between; // so that memory lies elsewhere
    const Ref<AnimatorController> states = AnimatorController::Read(controller, "monster.controller");
    const Ref<MachineGraph> machine = MachineGraph::Read(monsterGraph, "monster.machine");
    const auto make = [&](std::string_view text, Vec3 position) {
        // Sizes run from 40 bytes upwards and start over past 500: i = 20 gives 520, i = 21 gives
        // 44. The blocks live until Fight returns, so later allocations can't reuse them.
        for (std::size_t i = 0; i < waste; ++i) between.push_back(std::make_unique<char[]>(40 + i * 24 % 500));
        // The names "monster" in the prefab aren't looked up. The wanted type alone decides
        // between the graph and the controller.
        const auto made = TreeFile::ReadPrefab(text, "test", [&](std::string_view, const Type& wanted) {
            return wanted.Is(TypeOf<MachineGraph>()) ? Ref<Object>(machine) : Ref<Object>(states);
        });
        return Scene::Copy(made, {.position = position});
    };
    make(arena, {});
    // Made before the monsters, whose graph refers to "/Girl".
    const auto girl = Scene::New("Girl");
    girl->SetPosition({-3, 0, -6});
    Tween::Move(girl, {6, 0, -5}, 2.5f).Loops(-1, LoopKind::ToAndFro);
    std::vector<Ref<SceneObject>> all;
    for (int i = 0; i < 24; ++i) {
        // Six to a row, with i / 6 a whole division: i = 13 is column 1, row 2, which puts the
        // monster at x = -3.3, z = 6.8.
        const float column = static_cast<float>(i % 6), row = static_cast<float>(i / 6);
        all.push_back(make(monster, {column * 1.7f - 5, 0, 3 + row * 1.9f}));
        all.back()->SetName("Monster" + std::to_string(i));
        // Loot comes with every third monster, so `all` ends up with 24 monsters and 8 pieces of
        // loot.
        if (i % 3) continue;
        all.push_back(make(loot, {column * 0.9f - 2, 3 + row, -5 + row * 0.3f}));
        all.back()->SetName("Loot" + std::to_string(i));
        all.back()->Get<Body>()->Explode(6, {0, 0, -5}, 9, 1);
    }
    for (int frame = 0; frame < 150; ++frame) {
        // Uneven frames, so that the number of physics steps per frame can vary too.
        App::Step(frame % 7 == 0 ? 0.05 : 1.0 / 30);
        for (const auto& one : all) {
            const Vec3 at = one->Position();
            const auto animator = one->Get<Animator>();
            char line[120];
            // %a writes the exact binary value, so a difference in the last bit is seen, which
            // rounded decimals could hide. Loot has no animator and gets 0.
            std::snprintf(line, sizeof line, "%a %a %a %a\n", double(at.x), double(at.y), double(at.z),
                          animator ? double(animator->Current().share) : 0.0);
            told += line;
        }
    }
}

// Two processes with the same start tell the same to the last bit.
TEST(Together, FightsRepeatExactly) {
    // Must come first: without this return each child would start two more.
    if (const char* waste = std::getenv("FIGHT_WASTE")) {
        Fight(std::strtoul(waste, nullptr, 10));
        std::printf("BEGIN\n%s", told.c_str());
        return;
    }
    const std::string self = Engine::Process::OwnProgram();
    std::string runs[2];
    for (int i = 0; i < 2; ++i) {
        const std::string command =
            "FIGHT_WASTE=" + std::to_string(i * 37) + " '" + self + "' --gtest_filter=Together.*";
        std::FILE* output = popen(command.c_str(), "r");
        ASSERT_TRUE(output);
        char piece[4096];
        while (std::size_t count = std::fread(piece, 1, sizeof piece, output)) runs[i].append(piece, count);
        EXPECT_EQ(pclose(output), 0);
        // The test runner prints its own lines before the transcript, and after it a result line
        // with the time taken, which differs from run to run. Both are cut off.
        runs[i].erase(0, runs[i].find("BEGIN"));
        runs[i].resize(runs[i].find("[  "));
    }
    // Two empty transcripts would be equal as well, so these make sure that shots and contacts did
    // happen.
    for (const char* wanted : {"shoots", "Monster5 meets Belt", "Monster5 leaves Belt", "Loot3 meets Monster"})
        EXPECT_NE(runs[0].find(wanted), std::string::npos) << wanted;
    // Compared as a plain truth value, which keeps thousands of lines out of the failure message.
    EXPECT_TRUE(runs[0] == runs[1]);
}
} // namespace
