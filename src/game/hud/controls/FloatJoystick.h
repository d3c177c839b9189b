#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiEvents.h"
#include <array>
#include <optional>

namespace Engine {
class Image;
class UiRect;
} // namespace Engine

namespace Game {
class FightJoystick;

// Makes the move joystick appear wherever a finger touches its region, and pulls it after a finger that leaves it. A
// flick casts the move skill, if the player has swipes switched on.
class FloatJoystick : public Engine::Component {
  public:
    using Pointer = std::shared_ptr<Engine::PointerData>;

    void Init(const Engine::Ref<Engine::SceneObject>& MoveJoyRegion, const Engine::Ref<FightJoystick>& joy);

    // Hears the finger's offset from the joystick's centre.
    void UpdatePos(Engine::Vec2 pos);
    void SetMoveOpacity(float opacity); // 1 is as opaque as on the prefab
    void ShowMoveJoy(Pointer data);
    void HideMoveJoy(Pointer data);

    // Puts the joystick back to its place.
    void Destroyed() override;

    DESCRIBE(FloatJoystick, (Engine::Component), Init, UpdatePos, SetMoveOpacity, ShowMoveJoy, HideMoveJoy)

  private:
    struct Home {
        Engine::Vec2 anchor, position;
    };

    void Place(Engine::Vec2 anchor, Engine::Vec2 position);
    void MirrorRegion();

    Engine::Ref<FightJoystick> joystick;
    Engine::Ref<Engine::UiRect> rectMove;
    Engine::Ref<Engine::UiRect> line;                 // from the centre towards the finger
    std::array<Engine::Ref<Engine::Image>, 3> images; // the panel, the knob and the arrow
    std::array<float, 3> opacities{};                 // that they have on the prefab
    std::optional<Home> home;                         // of the joystick, once it has left it
    bool isMirrored = false;
    float downTime = 0;
    Engine::Vec2 lastPos;
};

// Casts the move skill along a quick swipe in its region.
class FloatMoveSkill : public Engine::Component {
  public:
    using Pointer = std::shared_ptr<Engine::PointerData>;

    void Init(const Engine::Ref<Engine::SceneObject>& MoveSkillRegion);
    void OnPoinerDown(Pointer data);
    void OnPointerUp(Pointer data);

    DESCRIBE(FloatMoveSkill, (Engine::Component), Init, OnPoinerDown, OnPointerUp)

  private:
    Engine::Vec2 downPoint; // in pixels
    float downTime = 0;
};
} // namespace Game
