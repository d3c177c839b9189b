#pragma once
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include <memory>

class AnimatorEventHandler;
class SchoolPlayerController;

namespace Game {
class AnimatorsSender;

// Sits on a weapon model and plays the animations that the girl above it asks for: "attack", "ChangeBullet", "focus".
class WeaponController : public Engine::Component {
  public:
    bool isOn = true; // the weapon switches only the firing hand's model on

    void setONOFF(bool on) { isOn = on; }

    // Restarts that state in all animators of the model, unless it is switched off.
    void Play(const std::string& animationName);
    // Fires the animation events that the last change of state has passed, in this frame.
    void UpdateAnimatorEvent();
    void AnimatorSenderBool(const std::string& animationName, bool isEnable);

    void Created() override { isOn = true; }

    void Started() override;
    void Enabled() override;
    void Disabled() override;

  private:
    // Waits until the model hangs below a girl, then subscribes to her requests.
    Engine::Routine EnumGetPlayerController();

    std::shared_ptr<AnimatorsSender> sender; // null until the start
    Engine::Ref<AnimatorEventHandler> eventHandler;
    Engine::Ref<SchoolPlayerController> playCtrl;

    DESCRIBE(WeaponController, (Engine::Component), isOn, setONOFF, Play, UpdateAnimatorEvent, AnimatorSenderBool)
};
} // namespace Game
