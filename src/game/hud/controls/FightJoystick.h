#pragma once
#include "engine/routine/Event.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiEvents.h"
#include "game/hud/controls/MoveStick.h"
#include <optional>

namespace Game {
class FloatJoystick;
class FloatMoveSkill;

// The move joystick, and the hub of the HUD's input: the fire buttons raise its two attack events. Directions are those
// of the screen; FightingCamera turns them into the world's.
class FightJoystick : public Engine::Component {
  public:
    using Vec2 = Engine::Vec2;
    using Pointer = std::shared_ptr<Engine::PointerData>;
    using MoveEvent = Engine::Event<void(Vec2)>;

    static constexpr float minDragDistance = 40; // canvas units; a shorter drag is a tap, on every control of the HUD
    static constexpr float srqMinDragDistance = minDragDistance * minDragDistance;
    static constexpr float MaxAngle = 360;

    static inline Engine::Ref<FightJoystick> Ins;
    static inline MoveEvent onMove; // in every frame of a press: a unit direction, or zero within the dead zone
    static inline Engine::Event<void()> onMoveStop;
    static inline MoveEvent onFight; // in every frame of an attack: the aim, or zero for the automatic one
    static inline Engine::Event<void()> onFightStop;
    static inline bool isAttackDown = false;

    // Returns how far the knob is from the centre, in canvas units.
    static Vec2 GetMoveOffset();

    // Returns OffsetToAngle of the knob, or -1 at rest.
    static float GetMoveAngle();

    // Returns degrees counter-clockwise from 0 up to 360, with 45 to the right.
    static float OffsetToAngle(Vec2 offset);

    // Moves by keys; zero stops.
    static void SetMoveOffset(Vec2 offset);
    static void StopMove();
    static void StopAttack();

    void OnMovePointerDown(Pointer data);
    void OnMoveDrag(Pointer data);

    // `data` is null when the game lets go, and not the player.
    void OnMovePointerUp(Pointer data);

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void FocusChanged(bool hasFocus) override;
    void Disabled() override;

    Engine::Ref<Engine::SceneObject> moveRegion;      // of the floating joystick
    Engine::Ref<Engine::SceneObject> moveskillRegion; // of the swipe that casts the move skill

    DESCRIBE(FightJoystick, (Engine::Component), Ins, onMove, onMoveStop, onFight, onFightStop, isAttackDown,
             GetMoveOffset, GetMoveAngle, OffsetToAngle, SetMoveOffset, StopMove, StopAttack, OnMovePointerDown,
             OnMoveDrag, OnMovePointerUp, moveRegion, moveskillRegion)

  private:
    // Lets the stick float or stand still, and a swipe dash, as the settings say now.
    void HeedSettings();
    void UpdateMovePosition(const Engine::PointerData& data);

    // Moves the knob to a point of the panel, and returns the direction.
    Vec2 MoveKnob(Vec2 point, Vec2 screenPosition);
    void ShowPressed();

    // Follows a finger that was down on the panel before the joystick appeared, and so sends it no events.
    void CheckTouchControll();
    bool IsOnPanel(Vec2 screenPosition) const;

    static inline Vec2 oldOffset; // of the keys

    MoveStick stick;
    Engine::Ref<FloatJoystick> floatJoystick; // null unless the stick floats
    Engine::Ref<FloatMoveSkill> swipe;

    Pointer moveData;               // null unless pressed
    std::optional<int> earlyFinger; // the one of CheckTouchControll
};
} // namespace Game
