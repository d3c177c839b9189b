#pragma once
#include "engine/machine/Action.h"
#include "engine/math/Color.h"

namespace StateMachine::Actions {
// Fades the screen in from a colour. It also works without a machine: call Reset, OnEnter, and OnUpdate in each frame.
class CameraFadeIn : public Engine::Action {
  public:
    Engine::Bindable<Engine::Color> color;
    Engine::Bindable<float> time;          // seconds
    Engine::Bindable<float> delayFadeTime; // seconds for which the colour holds first
    Engine::MachineEvent finishEvent;
    bool realTime = false;
    Engine::Bindable<bool> bExitCloseFade = true; // leaving the state hides the overlay

    void Reset() override;
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;
    void OnGui() override;

    // Shows the overlay in the start colour and starts the clock.
    void Init();

  private:
    float startTime = 0; // real time
    float currentTime = 0;
    Engine::Color colorLerp;
    bool isDelay = false;

    DESCRIBE(CameraFadeIn, (Engine::Action), color, time, delayFadeTime, finishEvent, realTime, bExitCloseFade)
};
} // namespace StateMachine::Actions
