#pragma once
#include "engine/math/Vec.h"
#include "engine/routine/Event.h"
#include "engine/scene/Component.h"

namespace Game {
class UISlider;

// The timed-tap prompt of level scripts: a button that floats over a scene object and, once a tap is accepted, turns
// into a progress bar. When the bar is full it closes its window, "UI_CustomTextureButton".
class UI_CustomTextureButton : public Engine::Component {
  public:
    using CompleteEvent = Engine::Event<bool()>;

    std::string clickBtnSound;
    CompleteEvent onClickEvent; // the last listener says whether the tap is accepted
    CompleteEvent onComplete;

    // Shows the button over an object. The offset is in canvas units.
    void SetGameObject(const Engine::Ref<Engine::SceneObject>& g, Engine::Vec2 offset);
    // Sets the seconds that the bar takes to fill.
    void SetTime(float time);
    // Taps the button. Returns whether that was accepted.
    bool OnClick();
    // Taps the live prompt, if there is one that still waits for a tap.
    static bool OnClickBtn();

    void Created() override;
    void Frame() override;
    void Disabled() override;

  private:
    void ShowProgress(bool show);
    void FollowObject() const;
    void Advance();

    static inline Engine::Ref<UI_CustomTextureButton> ins;
    Engine::Ref<Engine::SceneObject> objBtn;
    Engine::Ref<Engine::SceneObject> objSlider;
    Engine::Ref<UISlider> uiSlider;
    Engine::Ref<Engine::SceneObject> objShow; // is followed
    Engine::Vec2 vectOffset;
    float costonTime = 0;  // seconds in all
    float currTime = 0;    // seconds left
    bool bBtnDown = false; // a tap was accepted and the bar runs

    DESCRIBE(UI_CustomTextureButton, (Engine::Component), clickBtnSound, onClickEvent, onComplete, SetGameObject,
             SetTime, OnClick, OnClickBtn)
};
} // namespace Game
