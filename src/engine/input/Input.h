#pragma once
#include "engine/math/Vec.h"
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
DEFINE_ENUM(TouchPhase, int, Began, Moved, Stationary, Ended, Cancelled)

struct Touch {
    int finger = 0; // the same until it is lifted
    Vec2 position;  // in screen pixels from the lower left, as everywhere here
    Vec2 movement;  // since the last frame
    TouchPhase phase = TouchPhase::Began;
    DESCRIBE(Touch, (), finger, position, movement, phase)
};

// Small letters have their own numbers: 'f' is 102. Further gamepad buttons count on from the first.
DEFINE_ENUM(Key, int, Escape = 27, Space = 32, Up = 273, Down, Right, Left, Home = 278, LeftControl = 306,
            GamepadButton0 = 330)

// What the player's fingers, keys and sensors do. Everything stays the same for the whole frame.
class Input {
  public:
    static const std::vector<Touch>& Touches(); // in the order of their fingers' coming
    static bool HasTouch();                     // the device does

    // The first finger or the left mouse button.
    static bool PointerDown(); // went down in this frame
    static bool PointerHeld();
    static bool PointerUp(); // went up in this frame
    static Vec2 Pointer();   // at any time

    // "Mouse X" and "Mouse Y": how far the mouse or a single finger has moved in this frame, in tens of pixels.
    // "Horizontal" and "Vertical": -1 to 1, by the arrow keys, A, D, S, W or a gamepad's stick. 0 for any other name.
    static float Axis(std::string_view name);
    static float Wheel(); // steps, up is positive
    static bool KeyDown(int key);
    static bool KeyHeld(int key);
    static const std::string& Typed(); // in this frame; "\b" is a backspace and "\n" the enter key

    // While a text field has the focus, keys with a character only write: they are neither down nor held, and no key
    // moves an axis.
    static void SetWriting(bool value);

    static bool HasGyroscope();
    static bool IsGyroscopeOn();
    static void SetGyroscopeOn(bool value);
    static Vec3 RotationRate(); // zero while it is off
    static Vec3 Acceleration();

    DESCRIBE_CLASS(Input, ()) {
        MEMBERS(Input, Touches, HasTouch, PointerDown, PointerHeld, PointerUp, Pointer, Axis, Wheel, KeyDown, KeyHeld,
                Typed, HasGyroscope, IsGyroscopeOn, SetGyroscopeOn, RotationRate, Acceleration)
    }
};

// What the device has and its sensors say. Also on the command line: --input.hasTouch=true
struct InputSensors {
    bool hasTouch = false, hasGyroscope = false;
    Vec3 rotationRate;             // radians a second about each axis, without bias
    Vec3 acceleration = -Vec3::Up; // in g
    Vec2 stick;                    // a gamepad's left one, -1 to 1
    DESCRIBE(InputSensors, (), hasTouch, hasGyroscope, rotationRate, acceleration, stick)
};

// For whoever drives the app: the window, a test, a remote control. What is fed in on the main thread is taken over at
// the start of the next frame. A press and its release never fall into one frame: what comes too early waits.
class InputFeed {
  public:
    static void Press(int finger, Vec2 position);
    static void Move(int finger, Vec2 position);
    static void Lift(int finger, Vec2 position);
    static void Cancel(int finger);
    static void MoveMouse(Vec2 position);
    static void MouseButton(bool down);
    static void TurnWheel(float steps);
    static void SetKey(int key, bool down);
    static void Type(std::string_view text);
    static void Clear(); // lifts everything, as when the focus is lost

    static InputSensors& Sensors();

    // For scripts, which get a copy of Sensors().
    static void SetSensors(const InputSensors& sensors) { Sensors() = sensors; }

    DESCRIBE(InputFeed, (), Press, Move, Lift, Cancel, MoveMouse, MouseButton, TurnWheel, SetKey, Type, Clear, Sensors,
             SetSensors)
};
} // namespace Engine
