/*
 * Turns made-up touches into the UI events of a pointer. Simulate is called for each touch with
 * the pointer that the call before returned: a touch that begins makes a new one through Aim, and
 * later phases update it. The whole state of a touch lives in that PointerData, so the caller has
 * to hand it back until the touch ends.
 */
#include "app/devtools/automation/TouchInput.h"
#include "engine/Error.h"
#include "engine/reflect/Register.h"

REGISTER(TesselSDK::TouchInput)

namespace TesselSDK {
using namespace Engine;
using PointerPtr = std::shared_ptr<PointerData>;

namespace {
UiHit HitAt(Vec2 point) {
    std::vector<UiHit> hits;
    EventSystem::Cast(point, hits);
    return hits.empty() ? UiHit() : hits.front();
}

// Lets callers pass the object of an empty hit; nothing is raised then and the result is null.
Ref<SceneObject> SendUp(const Ref<SceneObject>& object, UiEventKind kind, const PointerPtr& data) {
    return object ? UiEvents::SendUp(object, kind, data) : nullptr;
}

PointerPtr Begin(const Touch& touch) {
    const PointerPtr data = TouchInput::Aim(touch.position);
    data->movement = touch.movement;
    data->pointer = touch.finger;
    const Ref<SceneObject> object = data->hit.object;
    // Replaces the handler Aim had looked up with the result of the Down event. End sends Up and
    // Click to this object.
    data->pressed = SendUp(object, UiEventKind::Down, data);
    SendUp(object, UiEventKind::PossibleDrag, data);
    // The drag begins with the touch itself, without waiting for a minimum distance.
    SendUp(object, UiEventKind::BeginDrag, data);
    data->entered = SendUp(object, UiEventKind::Enter, data);
    data->dragged = SendUp(object, UiEventKind::Drag, data);
    return data;
}

void Move(const Touch& touch, const PointerPtr& data) {
    data->movement = touch.movement;
    data->position = touch.position;
    data->hit = HitAt(touch.position);
    if (data->entered != data->hit.object) {
        // The old object hears Exit before the new one hears Enter.
        SendUp(data->entered, UiEventKind::Exit, data);
        SendUp(data->hit.object, UiEventKind::Enter, data);
        data->entered = data->hit.object;
    }
    // A touch that moved by nothing still updates the hit and the entered object, but raises no
    // Drag.
    if (touch.movement != Vec2()) SendUp(data->dragged, UiEventKind::Drag, data);
}

void End(const PointerPtr& data) {
    // Uses the position stored last, by Begin or Move. Drop and Exit go to what lies there, the
    // other events to the objects remembered from the start.
    data->hit = HitAt(data->position);
    SendUp(data->pressed, UiEventKind::Up, data);
    SendUp(data->pressed, UiEventKind::Click, data);
    SendUp(data->dragged, UiEventKind::EndDrag, data);
    SendUp(data->hit.object, UiEventKind::Drop, data);
    SendUp(data->hit.object, UiEventKind::Exit, data);
}
} // namespace

PointerPtr TouchInput::Aim(Vec2 point) {
    if (!EventSystem::Current()) throw Engine::Error("There is no event system.");
    const auto data = std::make_shared<PointerData>();
    data->position = data->pressPosition = point;
    data->hit = data->pressHit = HitAt(point);
    data->camera = data->hit.camera;
    // Only looks the handler up, so aiming has no effect on the scene.
    if (data->hit.object) data->pressed = UiEvents::HandlerOf(data->hit.object, UiEventKind::Down);
    return data;
}

PointerPtr TouchInput::Simulate(const Touch& touch, const PointerPtr& before) {
    // Tested first because Aim, which Begin calls, throws without an event system.
    if (!EventSystem::Current()) return nullptr;
    if (touch.phase == TouchPhase::Began) return Begin(touch);
    if (!before) return nullptr;
    if (touch.phase == TouchPhase::Moved) Move(touch, before);
    if (touch.phase == TouchPhase::Ended) End(before);
    return before;
}
} // namespace TesselSDK
