#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiEvents.h"

namespace Engine {
class UiRect;
}

namespace Game {
// The stick of a joystick: the children "Move/Bg", "Move/Touch" (the knob) and "Move/Arrow" of its object. A press only
// counts once it has left the dead zone; the knob stays within the panel.
class MoveStick {
  public:
    using Vec2 = Engine::Vec2;

    static constexpr float KeyKnobOffset = 90; // canvas units, when code moves it

    void Init(const Engine::Ref<Engine::SceneObject>& joystick);

    explicit operator bool() const { return panel && knob && arrow; }

    // Follows a pointer at a point of the panel. Returns the direction, or zero within the dead zone.
    Vec2 Follow(Vec2 point, Vec2 screenPosition);
    // The same for a finger that may rest: then the last direction still holds.
    Vec2 Follow(const Engine::PointerData& data);
    void Show(Vec2 offset); // of the knob, in shares of KeyKnobOffset
    void Release();
    void ShowArrow() const;

    bool IsDraging() const { return isDragging; } // this press has left the dead zone

    bool IsResting(const Engine::PointerData& data) const { return isDragging && data.position == lastPosition; }

    const Engine::Ref<Engine::UiRect>& Panel() const { return panel; }

    const Engine::Ref<Engine::UiRect>& Knob() const { return knob; }

    Vec2 Offset() const; // of the knob, in canvas units

    // Returns degrees counter-clockwise from 0 up to 360, with 45 to the right.
    static float OffsetToAngle(Vec2 offset);

  private:
    void TurnArrow(Vec2 direction) const;

    Engine::Ref<Engine::UiRect> panel;
    Engine::Ref<Engine::UiRect> knob;
    Engine::Ref<Engine::SceneObject> arrow;
    bool isDragging = false;
    Vec2 lastPosition; // the screen position that lastDirection was computed from
    Vec2 lastDirection;
};
} // namespace Game
