#pragma once
#include "engine/math/Vec.h"
#include "game/hud/controls/FightSkillAim.h"

namespace Game {
// Asks for automatic fighting once the player has given no input for a while, so that an idle one doesn't hold up a
// room. It counts whole seconds of the level's clock.
class FightAutoCheck : public Engine::Component {
  public:
    // Switching it off removes the checks for good.
    static void SetOpen(bool open) { isOpen = open; }

    bool isAutoFighting() const;
    void ResetData();
    void OnPlayerControl(Engine::Vec2 direction);

    // Counts one second.
    void Checking();

    void Enabled() override;
    void Started() override;
    void PhysicsStep() override;
    void Disabled() override;

    static inline bool isOpen = true;

    DESCRIBE_CLASS(FightAutoCheck, (Engine::Component)) {
        MEMBERS(FightAutoCheck, SetOpen, ResetData, OnPlayerControl, Checking, isOpen)
        d.Property("isAutoFighting", &FightAutoCheck::isAutoFighting);
    }

  private:
    static constexpr int DefaultIdleSeconds = 15;

    FightSkillAim::FightSkillAimHandlder::Listener castListener;
    int intervalTime = DefaultIdleSeconds;
    int noControlTime = 0; // seconds
    int oldTime = 0;       // the second of the level's clock that was counted last
};

// Notes whether a gamepad is connected when the fight starts. The fight takes no input from it.
class Handle : public Engine::Component {
  public:
    // Puts one beside the fight camera.
    static void Init();

    void Started() override;

    void Frame() override { handleInput = false; }

    bool handleInput = false;

    DESCRIBE(Handle, (Engine::Component), Init, handleInput)
};

// The fight's screens call it as they start, and patches may fill it. By itself it reads no keys.
class Keyboard {
  public:
    static void Initialize() {}

    DESCRIBE(Keyboard, (), Initialize)
};
} // namespace Game
