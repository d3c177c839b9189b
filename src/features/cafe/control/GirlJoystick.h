#pragma once
#include "engine/routine/Event.h"
#include "engine/scene/SceneObject.h"
#include "game/hud/controls/MoveStick.h"

// Steers a girl in the cafe, by finger or by keys. Its object has the children of a MoveStick.
class GirlJoystick : public Engine::Component {
  public:
    using Vec2 = Engine::Vec2;
    using Pointer = std::shared_ptr<Engine::PointerData>;

    static inline Engine::Ref<GirlJoystick> Ins;
    static inline Engine::Event<void(Vec2)> onMove; // in every frame of a press: a unit direction, or zero
    static inline Engine::Event<void()> onMoveStop;

    static bool IsDraging() { return Ins && Ins->stick.IsDraging(); }

    // The finger that is on it, -1 for the mouse.
    static std::optional<int> Finger() {
        return Ins && Ins->moveData ? std::optional(Ins->moveData->pointer) : std::nullopt;
    }

    static Vec2 GetMoveOffset(); // of the knob, in canvas units
    static float GetMoveAngle(); // OffsetToAngle of the knob, or -1 at rest

    static float OffsetToAngle(Vec2 offset) { return Game::MoveStick::OffsetToAngle(offset); }

    static void SetMoveOffset(Vec2 offset); // steers from code; zero stops
    static void StopMove();

    void OnMovePointerDown(Pointer data);
    void OnMoveDrag(Pointer data);
    void OnMovePointerUp(Pointer data);

    void Created() override;
    void Frame() override;
    void FocusChanged(bool hasFocus) override;
    void Disabled() override;

    DESCRIBE_CLASS(GirlJoystick, (Engine::Component)) {
        MEMBERS(GirlJoystick, Ins, onMove, onMoveStop, GetMoveOffset, GetMoveAngle, OffsetToAngle, SetMoveOffset,
                StopMove, OnMovePointerDown, OnMoveDrag, OnMovePointerUp)
        d.Property("IsDraging", &GirlJoystick::IsDraging);
    }

  private:
    Game::MoveStick stick;
    Pointer moveData; // null unless pressed
};
