/*
 * Draws a joystick's knob and arrow and turns the finger's place into a direction. Init must run
 * first, as most methods use its parts unchecked. Follow begins a drag, which lasts until Release.
 */
#include "game/hud/controls/MoveStick.h"
#include "engine/ui/UiRect.h"
#include "game/hud/screen/HudTools.h"

using namespace Engine;

namespace Game {
void MoveStick::Init(const Ref<SceneObject>& joystick) {
    panel = Hud::Part<UiRect>(joystick, "Move/Bg");
    knob = Hud::Part<UiRect>(joystick, "Move/Touch");
    arrow = Hud::Part(joystick, "Move/Arrow");
}

Vec2 MoveStick::Follow(const PointerData& data) {
    // A resting finger keeps the last direction, so the movement goes on.
    return IsResting(data) ? lastDirection : Follow(Hud::PointerIn(*panel, data), data.position);
}

Vec2 MoveStick::Follow(Vec2 point, Vec2 screenPosition) {
    const Vec2 offset = point - panel->AnchoredPosition();
    // The threshold counts only until the drag begins; after that, small offsets steer too.
    if (!isDragging && !Hud::IsDrag(offset)) return {};

    isDragging = true;
    lastPosition = screenPosition;
    lastDirection = offset.Normalized();
    TurnArrow(lastDirection);
    knob->SetAnchoredPosition(Hud::WithinRing(*panel, offset));
    return lastDirection;
}

void MoveStick::Show(Vec2 offset) {
    knob->SetAnchoredPosition(offset * KeyKnobOffset);
    TurnArrow(offset);
}

void MoveStick::Release() {
    isDragging = false;
    knob->SetAnchoredPosition({});
    arrow->SetLocalRotation(Rotation::Identity);
    arrow->SetActive(false);
}

void MoveStick::ShowArrow() const { arrow->SetActive(true); }

Vec2 MoveStick::Offset() const { return knob ? knob->AnchoredPosition() : Vec2(); }

float MoveStick::OffsetToAngle(Vec2 offset) {
    constexpr float ToTheRight = 45;
    // Up, (0, 1), gives 90 + 45 = 135. Down gives -90 + 45 = -45, which becomes 315.
    const float angle = Atan2(offset.y, offset.x) * DegreesPerRadian + ToTheRight;
    return angle < 0 ? angle + 360 : angle;
}

void MoveStick::TurnArrow(Vec2 direction) const {
    // The swapped arguments measure from up towards the right: (0, 1) gives 0, (1, 0) gives 90.
    arrow->SetLocalRotation(Rotation::About(-Vec3::Forward, Atan2(direction.x, direction.y) * DegreesPerRadian));
}
} // namespace Game
