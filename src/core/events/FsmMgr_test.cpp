/*
 * Tests three separate helpers: the state machine FsmMgr, the search for a named node with
 * FindBone, and access to fields, properties and methods by name through GameReflect. The
 * machine's states write each hook call into a shared string, so one comparison at the end covers
 * the whole sequence.
 */
#include "core/events/FsmMgr.h"
#include "engine/Error.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/utils/Extension.h"
#include "game/utils/GameReflect.h"
#include "testing/Log.h"
#include <gtest/gtest.h>

using namespace Engine;

static std::string calls;

// Writes '>' on entering, '.' on updating and '<' on leaving, each followed by its name.
struct NotingState : Game::GameState {
    char name;
    Game::FsmMgr* machine = nullptr; // goes on to state 2 from OnEnter

    explicit NotingState(char n) : name(n) {}

    void OnEnter() override {
        (calls += '>') += name;
        if (machine) machine->Goto(2);
    }

    void OnUpdate() override { (calls += '.') += name; }

    void OnExit() override { (calls += '<') += name; }
};

TEST(FsmMgr, SwitchesStates) {
    Testing::ExpectError("不存在状态: 3");
    Game::FsmMgr machine;
    const auto a = std::make_shared<NotingState>('a'), b = std::make_shared<NotingState>('b');
    machine.AddState(a, {}, 1);
    machine.AddState(b, 5, 2);
    // A null state is not stored, which is why Goto(3) fails below and logs the expected error.
    machine.AddState(nullptr, {}, 3);
    EXPECT_EQ(b->hostIns.As<int>(), 5);
    machine.OnUpdate();
    EXPECT_TRUE(machine.Goto(1));
    // Going to the current state succeeds without leaving or entering it again.
    EXPECT_TRUE(machine.Goto(1));
    EXPECT_FALSE(machine.Goto(3));
    machine.OnUpdate();
    // Clear does not call OnExit, and with no current state the next Goto enters a again: ">a"
    // without "<a" before it.
    machine.Clear();
    machine.Goto(1);
    a->machine = &machine;
    machine.Goto(2);
    // Entering a switches on to b at once, which gives "<b>a<a>b". The update after it therefore
    // reaches b.
    machine.Goto(1);
    machine.OnUpdate();
    EXPECT_EQ(calls, ">a.a>a<a>b<b>a<a>b.b");
}

TEST(FindBone, TakesTheFirstInTreeOrder) {
    const auto root = Scene::New("root"), left = Scene::New("left", root), right = Scene::New("hand", root);
    const auto deep = Scene::New("hand", left);
    Scene::New("root", right);
    // The search goes down into "left" before it looks at the next child, so the deeper "hand" is
    // found first.
    EXPECT_EQ(Game::FindBone(root, "hand"), deep);
    EXPECT_EQ(Game::FindBone(root, "root"), root);
    EXPECT_FALSE(Game::FindBone(root, "Hand"));
}

namespace {
struct Base {
    int hidden = 1;
    DESCRIBE(Base, (), hidden)
};

struct Girl : Base {
    int speed = 0;

    int Hp() const { return speed * 10; }

    int Add(int a, int b) { return speed += a + b; }

    void Twice(int) {}

    void Twice(float) {}

    DESCRIBE_CLASS(Girl, (Base)) {
        MEMBERS(Girl, speed, Add)
        d.Property("hp", &Girl::Hp);
        d.Member("Twice", Overload<void(int)>(&Girl::Twice));
        d.Member("Twice", Overload<void(float)>(&Girl::Twice));
    }
};
REGISTER(Base, Girl)
} // namespace

TEST(GameReflect, ReachesMembersByName) {
    Testing::ExpectError("的值出错");
    const auto girl = std::make_shared<Girl>();
    // Halves are rounded to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
    for (auto [value, stored] : {std::pair(2.5f, 2), {3.5f, 4}}) {
        EXPECT_TRUE(GameReflect::SetField(girl, "speed", value));
        EXPECT_EQ(girl->speed, stored);
    }
    EXPECT_TRUE(GameReflect::SetField(girl, "speed", "12"));
    EXPECT_FALSE(GameReflect::SetField(girl, "speed", {}));
    EXPECT_FALSE(GameReflect::SetField(girl, "speed", "fast"));
    EXPECT_FALSE(GameReflect::SetField(girl, "unknown", 1));
    EXPECT_EQ(GameReflect::GetProperty(girl, "hp").As<int>(), 120);
    // The property was described with a getter alone, so it can't be set.
    EXPECT_FALSE(GameReflect::SetProperty(girl, "hp", 1));
    // With 1 as the last argument, the field of the base class is found and Girl's own speed is
    // not.
    EXPECT_EQ(GameReflect::GetField(girl, "hidden", 1).As<int>(), 1);
    EXPECT_FALSE(GameReflect::GetField(girl, "speed", 1));

    // Both arguments are converted to int, and speed is 12 by now: 12 + 1 + 2 = 15.
    EXPECT_EQ(GameReflect::CallMethod(girl, "Add", {"1", 2.0f}).As<int>(), 15);
    EXPECT_FALSE(GameReflect::CallMethod({}, "Add"));
    EXPECT_FALSE(GameReflect::CallMethod(girl, "Unknown"));
    EXPECT_ANY_THROW(GameReflect::CallMethod(girl, "Add", {1}));
    // Two overloads share this name, and the call by name does not choose between them.
    EXPECT_ANY_THROW(GameReflect::CallMethod(girl, "Twice", {1}));
    EXPECT_ANY_THROW(GameReflect::GetField({}, "speed"));
    EXPECT_EQ(GameReflect::ObjectTypeChange("12", TypeOf<int>()), Value(12));
    EXPECT_ANY_THROW(GameReflect::ObjectTypeChange({}, TypeOf<int>()));
}
