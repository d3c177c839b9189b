#pragma once
#include "engine/scene/Component.h"

namespace Engine {
class Image;
}

namespace Game {
// A bar of two filled images. The main one jumps to each new value and a trail slides after it: red and fading after a
// loss, pale after a gain.
class FightHp : public Engine::Component {
  public:
    // Shows a change from `rateEffect` to `rateNomal`. With `checkColor` the bar takes the colour of its new value.
    void PlayEffect(float rateNomal, float rateEffect, bool checkColor, bool isUp);
    void UpdateHpColor(const Engine::Ref<Engine::Image>& img, float rate);

    // Shows a change of hit points, in the colour of the new value.
    void ShowChange(float from, float to) { PlayEffect(to, from, /*checkColor=*/true, /*isUp=*/to > from); }

    // Shows a value without a trail.
    void Jump(float rate) { PlayEffect(rate, 0, /*checkColor=*/true, /*isUp=*/false); }

    // The same for a full bar, whose colour stays as it is.
    void Fill() { PlayEffect(1, 0, /*checkColor=*/false, /*isUp=*/false); }

    void Created() override;
    void PhysicsStep() override;

    Engine::Ref<Engine::Image> imageHp;
    Engine::Ref<Engine::Image> imageEffect;
    float fadeTime = 0.8f;  // seconds of the slide, and of the fade
    float delayTime = 0.2f; // seconds before the fade

    DESCRIBE(FightHp, (Engine::Component), PlayEffect, UpdateHpColor, imageHp, imageEffect, fadeTime, delayTime)

  private:
    float startShowTime = 0;
    float startFillValue = 0;
    bool needFade = false;
    bool needFill = false;
};
} // namespace Game
