#pragma once
#include "engine/scene/Component.h"

// Smears a camera's picture away from a centre.
class FakeMotionBlur : public Engine::Component {
  public:
    int sampleNum = 3;
    float offset = 0.05f; // the full strength
    float disScale = 1.5f;
    float centerX = 0.5f;
    float centerY = 0.5f;

    // Starts the blur anew, fading in over `seconds`.
    void SetFadeIn(float seconds);
    // Fades it out over `seconds`.
    void SetTime(float seconds);

    DESCRIBE(FakeMotionBlur, (Engine::Component), sampleNum, offset, disScale, centerX, centerY, SetFadeIn, SetTime)
};
