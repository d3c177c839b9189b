/*
 * Collects what is fed in and turns it into a state that holds still for a frame. InputFeed's
 * methods queue changes in `waiting` or add to the wheel and text; TakeOver, in the app's input
 * phase, applies them to the variables that Input's methods read. A change that would be a
 * source's second in one frame stays queued for the next. This state has no lock, so feeding,
 * taking over and asking belong on one thread.
 */
#include "engine/input/Input.h"
#include "engine/device/Settable.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include <algorithm>
#include <optional>
#include <set>

namespace Engine {
REGISTER(Input, InputFeed, InputSensors, Touch, Key)

namespace {
constexpr float PixelsOfAxis = 10;

enum class From { Finger, Mouse, Key };
using Source = std::pair<From, int>; // with the number of the finger or key

struct Change {
    enum Kind { Press, Move, Lift, Cancel } kind;

    // Empty for keys, mouse buttons and cancelled touches, which leave the last known position as
    // it is.
    Source source;
    std::optional<Vec2> position = {};

    int Number() const { return source.second; }
};

InputSensors sensors; // of this frame
bool gyroscopeOn = false;

// In order of arrival. What TakeOver puts off goes back in before anything new is fed, so it stays
// ahead.
std::vector<Change> waiting;
float wheelFed = 0;
std::string textFed;

std::vector<Touch> touches;
std::optional<int> primary; // the finger that is the pointer
bool mouseHeld = false, wentDown = false, wentUp = false;
std::optional<Vec2> mouse; // nobody knows where it is before it has moved
Vec2 pointer, mouseMovement;
float wheel = 0;
std::string typed;
std::set<int> keysHeld, keysDown;
bool isWriting = false; // a text field has the focus

// These are the numbers 32 to 126. Escape (27) and the arrows (from 273) still reach KeyDown and
// KeyHeld while writing.
bool OnlyWrites(int key) { return isWriting && key >= ' ' && key < 127; }

// The result points into the vector, so it holds only until a touch is added or removed.
Touch* Find(int finger) {
    auto found = std::ranges::find(touches, finger, &Touch::finger);
    return found == touches.end() ? nullptr : &*found;
}

void TakeKey(const Change& event) {
    // A cancel releases the key just as a lift does.
    if (event.kind != Change::Press)
        keysHeld.erase(event.Number());
    else if (keysHeld.insert(event.Number()).second) // a key that is held may repeat
        keysDown.insert(event.Number());
}

void TakeMouse(const Change& event) {
    if (event.position) {
        // The first known position gives no movement. After that it adds up: from (100, 100) to
        // (110, 95) is (10, -5).
        if (mouse) mouseMovement += *event.position - *mouse;
        mouse = pointer = *event.position;
    }
    if (event.kind == Change::Move) return;
    bool down = event.kind == Change::Press;
    // Only a real change sets a flag, so a second press of a held button does nothing.
    if (down != mouseHeld) (down ? wentDown : wentUp) = true;
    mouseHeld = down;
}

bool NobodyTouches() {
    // Relies on the order of TouchPhase, where Ended and Cancelled come last. Touches in those
    // phases stay in the list until the next frame.
    return std::ranges::none_of(touches, [](const Touch& touch) { return touch.phase < TouchPhase::Ended; });
}

void TakeTouch(const Change& event) {
    const int finger = event.Number();
    Touch* touch = Find(finger);
    if (event.kind == Change::Press) {
        if (touch) return;
        // Only a finger that lands while no other is down becomes the pointer. If it lifts while a
        // second one stays, there is no pointer until all are up and a new one lands.
        if (NobodyTouches()) {
            primary = finger;
            wentDown = true;
        }
        touch = &touches.emplace_back(Touch{finger, event.position.value_or(Vec2())});
    } else if (!touch) {
        return;
    } else {
        Vec2 position = event.position.value_or(touch->position);
        // Several moves in one frame add up.
        touch->movement += position - touch->position;
        touch->position = position;
        if (event.kind != Change::Move)
            touch->phase = event.kind == Change::Lift ? TouchPhase::Ended : TouchPhase::Cancelled;
    }
    // This also returns when there is no primary finger, as an empty optional equals no number.
    if (finger != primary) return;
    pointer = touch->position;
    if (touch->phase >= TouchPhase::Ended) primary.reset(), wentUp = true;
}

void TakeOver() {
    sensors = InputFeed::Sensors();
    wheel = std::exchange(wheelFed, 0);
    typed = std::exchange(textFed, {});
    wentDown = wentUp = false;
    mouseMovement = {};
    keysDown.clear();
    // Ended touches have been visible for one frame and go now, before new presses are looked at;
    // otherwise a finger's number couldn't be used again.
    std::erase_if(touches, [](const Touch& touch) { return touch.phase >= TouchPhase::Ended; });
    for (Touch& touch : touches) touch.movement = {}, touch.phase = TouchPhase::Stationary;

    // Each source changes once in a frame, and so does the pointer; what follows a second change waits with it.
    std::set<Source> changed, held;
    std::vector<Change> later;
    for (const Change& event : std::exchange(waiting, {})) {
        // Moves don't count as a change. When a finger's press, move and lift arrive together, the
        // press and move apply now and the lift waits for the next frame.
        bool again = event.kind != Change::Move && !changed.insert(event.source).second;
        // Another finger landing just after the pointer went up would make it go down and up in
        // the same frame, so its press waits as well.
        bool pointsAgain =
            event.kind == Change::Press && event.source.first == From::Finger && wentUp && NobodyTouches();
        if (again || pointsAgain || held.contains(event.source)) {
            // Once one change of a source waits, everything later from it must wait too, or a move
            // could overtake its press.
            held.insert(event.source);
            later.push_back(event);
            continue;
        }
        switch (event.source.first) {
        case From::Finger:
            TakeTouch(event);
            break;
        case From::Mouse:
            TakeMouse(event);
            break;
        case From::Key:
            TakeKey(event);
            break;
        }
    }
    waiting = std::move(later);
    // Only stationary touches become Moved: one that began in this frame keeps Began even if it
    // has moved since.
    for (Touch& touch : touches)
        if (touch.phase == TouchPhase::Stationary && touch.movement != Vec2()) touch.phase = TouchPhase::Moved;
}

App::Stage takeOver(App::Phase::Input, &TakeOver);

// Opposite keys cancel each other, and two keys for the same direction count once. A held key with
// the stick at 0.5 gives 1.5, which is clamped to 1. Writing silences the keys but not the stick.
float Direction(std::initializer_list<int> up, std::initializer_list<int> down, float stick) {
    const auto held = [](int key) { return keysHeld.contains(key) && !isWriting; };
    return Clamp(float(std::ranges::any_of(up, held)) - float(std::ranges::any_of(down, held)) + stick, -1, 1);
}

Vec2 Movement() {
    // Touches go before the mouse, and two or more of them give no movement. A finger lifted in
    // this frame still counts.
    if (touches.empty()) return mouseMovement;
    return touches.size() == 1 ? touches[0].movement : Vec2();
}
} // namespace

const std::vector<Touch>& Input::Touches() { return touches; }

bool Input::HasTouch() { return sensors.hasTouch; }

bool Input::PointerDown() { return wentDown; }

// Tests whether there is a primary finger, not its number, so finger 0 counts too.
bool Input::PointerHeld() { return mouseHeld || primary; }

bool Input::PointerUp() { return wentUp; }

Vec2 Input::Pointer() { return pointer; }

float Input::Wheel() { return wheel; }

bool Input::KeyDown(int key) { return keysDown.contains(key) && !OnlyWrites(key); }

bool Input::KeyHeld(int key) { return keysHeld.contains(key) && !OnlyWrites(key); }

void Input::SetWriting(bool value) { isWriting = value; }

const std::string& Input::Typed() { return typed; }

float Input::Axis(std::string_view name) {
    // A movement of 25 pixels gives 2.5.
    if (name == "Mouse X") return Movement().x / PixelsOfAxis;
    if (name == "Mouse Y") return Movement().y / PixelsOfAxis;
    if (name == "Horizontal") return Direction({int(Key::Right), 'd'}, {int(Key::Left), 'a'}, sensors.stick.x);
    if (name == "Vertical") return Direction({int(Key::Up), 'w'}, {int(Key::Down), 's'}, sensors.stick.y);
    return 0;
}

bool Input::HasGyroscope() { return sensors.hasGyroscope; }

bool Input::IsGyroscopeOn() { return gyroscopeOn && sensors.hasGyroscope; }

void Input::SetGyroscopeOn(bool value) { gyroscopeOn = value; }

Vec3 Input::RotationRate() { return IsGyroscopeOn() ? sensors.rotationRate : Vec3(); }

Vec3 Input::Acceleration() { return sensors.acceleration; }

static void Add(Change event) { waiting.push_back(event); }

void InputFeed::Press(int finger, Vec2 position) { Add({Change::Press, {From::Finger, finger}, position}); }

void InputFeed::Move(int finger, Vec2 position) { Add({Change::Move, {From::Finger, finger}, position}); }

void InputFeed::Lift(int finger, Vec2 position) { Add({Change::Lift, {From::Finger, finger}, position}); }

void InputFeed::Cancel(int finger) { Add({Change::Cancel, {From::Finger, finger}}); }

void InputFeed::MoveMouse(Vec2 position) { Add({Change::Move, {From::Mouse, 0}, position}); }

void InputFeed::MouseButton(bool down) { Add({down ? Change::Press : Change::Lift, {From::Mouse, 0}}); }

void InputFeed::TurnWheel(float steps) { wheelFed += steps; }

void InputFeed::SetKey(int key, bool down) { Add({down ? Change::Press : Change::Lift, {From::Key, key}}); }

void InputFeed::Type(std::string_view text) { textFed += text; }

// Queues a cancel for whatever is held or still waiting, so nothing is released before the next
// TakeOver. The set gives each source one cancel, and a press that hasn't been taken over yet is
// cancelled the frame after it applies.
void InputFeed::Clear() {
    std::set<Source> pressed;
    for (const Touch& touch : touches) pressed.insert({From::Finger, touch.finger});
    for (int key : keysHeld) pressed.insert({From::Key, key});
    if (mouseHeld) pressed.insert({From::Mouse, 0});
    for (const Change& event : waiting) pressed.insert(event.source);
    for (const Source& source : pressed) Add({Change::Cancel, source});
}

InputSensors& InputFeed::Sensors() {
    // The command line is read once, at first use. TakeOver copies this object each frame, so
    // later changes to it show from the next frame on.
    static InputSensors fed = [] {
        InputSensors made;
        SetFromArguments(TypeOf<InputSensors>(), &made, "input");
        return made;
    }();
    return fed;
}
} // namespace Engine
