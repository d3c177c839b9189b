#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/text/Text.h"
#include "testing/GameTest.h"

namespace Testing {
// For widgets and dialogs: the sample game's services, an overlay canvas of 1280 by 720, and a finger. Scripts have
// `find(path)`, and for what a test wants to see in order `note(…)` and `noting(word)`, a function that notes its
// arguments after the word.
//
//     Add(R"({"name": "Buy", "components": [{"type": "Image"}, {"type": "Button"}]})");
//     RunLua("find('Buy'):Get('Engine.Button').onClick:Add(function() note('bought', 1) end)");
//     Tap("Buy");
//     EXPECT_EQ(Notes(), "bought 1");
class UiTest : public GameTest {
  protected:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Starts the services and creates the canvas. A fixture that adds files does so in its constructor.
    void SetUp() override;

    // Adds an object, written as in a prefab, to the canvas, and runs a frame.
    ObjectPtr Add(std::string_view json);
    // Returns the object of a name or path, also an inactive one. Throws if there is none.
    static ObjectPtr Find(std::string_view path);

    template <class T>
    static Engine::Ref<T> Find(std::string_view path) {
        return Find(path)->Get<T>();
    }

    static bool IsShown(std::string_view path) { return Find(path)->IsActive(); }

    static std::string TextOf(std::string_view path);
    static Engine::Vec2 PlaceOf(std::string_view path); // its anchored position

    // Returns what scripts have noted since the last call, joined by ", ".
    std::string Notes();

    // The finger. Points are pixels from the middle of the screen; each step takes a frame.
    void Press(Engine::Vec2 point);
    void Press(std::string_view path);
    void MoveBy(Engine::Vec2 way, int steps = 1);
    void Lift();
    void Tap(std::string_view path);
    void Drag(std::string_view path, Engine::Vec2 way, int steps = 1);

    ObjectPtr canvas;

  private:
    Engine::Vec2 finger; // pixels from the lower left
};

// Matches a vector within a distance of the expected one.
MATCHER_P2(IsNear, expected, tolerance, "is near " + Engine::ToText(expected)) {
    *result_listener << "which is " << Engine::ToText(arg);
    return Engine::Distance(arg, expected) <= tolerance;
}

inline auto IsAt(float x, float y) { return IsNear(Engine::Vec2{x, y}, 0.01f); }

inline auto IsAt(float x, float y, float z) { return IsNear(Engine::Vec3{x, y, z}, 0.01f); }
} // namespace Testing
