/*
 * Drives the engine's input from outside and checks what a game would see of it. Each test feeds
 * raw events through InputFeed, calls App::Step to let a frame take them over, and then reads the
 * result from Input. The order matters: events show up only after a step, and values such as
 * movement, wheel and key presses hold for a single frame.
 */
#include "engine/input/Input.h"
#include "engine/scene/App.h"
#include "engine/script/Lua.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
// Reduces the touches to their phases, in the order in which Input lists them, so that a whole
// frame can be compared with one list.
std::vector<TouchPhase> Phases() {
    std::vector<TouchPhase> phases;
    for (const Touch& touch : Input::Touches()) phases.push_back(touch.phase);
    return phases;
}

using Phase = TouchPhase;
using List = std::vector<Phase>;

TEST(Input, ATouchHasItsLife) {
    InputFeed::Press(4, {100, 50});
    EXPECT_TRUE(Input::Touches().empty()) << "not before the frame";
    App::Step(0.05);
    EXPECT_EQ(Phases(), List{Phase::Began});
    EXPECT_TRUE(Input::PointerDown() && Input::PointerHeld() && !Input::PointerUp());
    App::Step(0.05);
    EXPECT_EQ(Phases(), List{Phase::Stationary});
    EXPECT_FALSE(Input::PointerDown());
    // Both moves fall into one frame and add up: from (100, 50) to (120, 40) is a movement of (20,
    // -10). The mouse axes report a tenth of it, 2 and -1.
    InputFeed::Move(4, {110, 50});
    InputFeed::Move(4, {120, 40});
    App::Step(0.05);
    EXPECT_EQ(Phases(), List{Phase::Moved});
    EXPECT_EQ(Input::Touches()[0].movement, (Vec2{20, -10}));
    EXPECT_EQ(Input::Axis("Mouse X"), 2);
    EXPECT_EQ(Input::Axis("Mouse Y"), -1);
    InputFeed::Lift(4, {120, 40});
    App::Step(0.05);
    EXPECT_EQ(Phases(), List{Phase::Ended});
    EXPECT_TRUE(Input::PointerUp() && !Input::PointerHeld());
    // An ended touch is listed for one frame and then dropped, while the pointer keeps its last
    // position.
    App::Step(0.05);
    EXPECT_TRUE(Input::Touches().empty());
    EXPECT_EQ(Input::Pointer(), (Vec2{120, 40}));
}

TEST(Input, APressAndItsReleaseNeverFallIntoOneFrame) {
    // Two taps of the same finger make four events, which need four frames: began, ended, began,
    // ended. The fifth frame has no touch left.
    for (int tap = 0; tap < 2; ++tap) {
        InputFeed::Press(0, {5, 5});
        InputFeed::Lift(0, {5, 5});
    }
    InputFeed::SetKey('f', true);
    InputFeed::SetKey('f', false);
    InputFeed::MouseButton(true);
    for (List expected : {List{Phase::Began}, {Phase::Ended}, {Phase::Began}, {Phase::Ended}, {}}) {
        App::Step(0.05);
        EXPECT_EQ(Phases(), expected);
        EXPECT_EQ(Input::Axis("Mouse X"), 0) << "a tap";
    }
    // Both events come before the step, yet the key counts as down and held for one whole frame,
    // and its release follows in the next.
    InputFeed::SetKey('v', true);
    InputFeed::SetKey('v', false);
    App::Step(0.05);
    EXPECT_TRUE(Input::KeyDown('v') && Input::KeyHeld('v'));
    App::Step(0.05);
    EXPECT_FALSE(Input::KeyDown('v') || Input::KeyHeld('v'));
}

TEST(Input, TheFirstFingerIsThePointer) {
    InputFeed::Press(0, {1, 1});
    InputFeed::Press(1, {9, 9});
    App::Step(0.05);
    // Only the second finger moves, so the pointer stays at (1, 1) and the mouse axis at 0.
    InputFeed::Move(1, {50, 50});
    App::Step(0.05);
    EXPECT_EQ(Phases(), (List{Phase::Stationary, Phase::Moved}));
    EXPECT_EQ(Input::Pointer(), (Vec2{1, 1}));
    EXPECT_EQ(Input::Axis("Mouse X"), 0);
    InputFeed::Lift(0, {1, 1});
    App::Step(0.05);
    EXPECT_TRUE(Input::PointerUp());
    // Finger 1 has been down since the start, so a further finger doesn't count as a new press of
    // the pointer.
    InputFeed::Press(2, {7, 7});
    App::Step(0.05);
    EXPECT_FALSE(Input::PointerDown()) << "another one is still down";
    // Fingers 1 and 2 are still down here, and both end as cancelled rather than lifted.
    InputFeed::Clear();
    App::Step(0.05);
    EXPECT_EQ(Phases(), (List{Phase::Cancelled, Phase::Cancelled}));
}

TEST(Input, MouseKeysAndSensors) {
    // The first position has nothing to be compared with and gives no movement. The next one lies
    // 5 further right, which makes 0.5 on the axis.
    InputFeed::MoveMouse({300, 200});
    App::Step(0.05);
    EXPECT_EQ(Input::Axis("Mouse X"), 0) << "it has only just been seen";
    InputFeed::MoveMouse({305, 200});
    InputFeed::MouseButton(true);
    InputFeed::TurnWheel(-1);
    InputFeed::SetKey('a', true);
    InputFeed::SetKey(int(Key::Up), true);
    App::Step(0.05);
    EXPECT_EQ(Input::Axis("Mouse X"), 0.5f);
    EXPECT_EQ(Input::Wheel(), -1);
    EXPECT_TRUE(Input::PointerDown());
    EXPECT_EQ(Input::Axis("Horizontal"), -1);
    EXPECT_EQ(Input::Axis("Vertical"), 1);
    // An axis with an unknown name reads as 0 and isn't an error.
    EXPECT_EQ(Input::Axis("Diagonal"), 0);
    InputFeed::SetKey('a', true);
    App::Step(0.05);
    EXPECT_FALSE(Input::KeyDown('a')) << "a repetition";
    EXPECT_EQ(Input::Wheel(), 0);

    // The wish is refused while there is no sensor but not forgotten: once the script reports a
    // gyroscope, the rate arrives without a second call. Switching it off clears the rate at once,
    // without a step.
    Input::SetGyroscopeOn(true);
    EXPECT_FALSE(Input::IsGyroscopeOn()) << "there is none";
    Lua().Run(R"(local sensors = Engine.InputFeed.Sensors()
                 sensors.hasGyroscope, sensors.rotationRate = true, Engine.Vec3(0, 2, 0)
                 Engine.InputFeed.SetSensors(sensors))",
              "test");
    App::Step(0.05);
    EXPECT_EQ(Input::RotationRate(), (Vec3{0, 2, 0}));
    Input::SetGyroscopeOn(false);
    EXPECT_EQ(Input::RotationRate(), Vec3());
}
} // namespace
