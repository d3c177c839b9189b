#pragma once
#include "engine/render/ImageEffect.h"
#include "game/effects/OwnedMaterial.h"

// Smears a camera's picture away from a centre. Callers set the fields and enable or disable the component.
class FakeMotionBlur : public Engine::ImageEffect {
  public:
    int sampleNum = 3;
    float offset = 0.05f; // the full strength
    float disScale = 1.5f;
    float centerX = 0.6f; // as shares of the screen
    float centerY = 0.6f;
    float fadeInTime = 0; // seconds
    float showTime = 0;   // seconds of the fade-out
    float startTime = 0;  // of the current fade

    // Starts the blur anew, fading in over `nTime` seconds.
    void SetFadeIn(float nTime);

    // Fades it out from full strength over `nShowTime` seconds; 0 keeps it.
    void SetTime(float nShowTime);

    // Loads the material. Returns false if that fails, or if the quality or the device doesn't allow the effect.
    bool CheckSupport();

    void Started() override;
    void Apply(const Engine::Ref<Engine::RenderTexture>& picture,
               const Engine::Ref<Engine::RenderTexture>& target) override;

  private:
    float CurrentOffset() const;

    Game::OwnedMaterial material;

    DESCRIBE(FakeMotionBlur, (Engine::ImageEffect), sampleNum, offset, disScale, centerX, centerY, fadeInTime, showTime,
             startTime, SetFadeIn, SetTime, CheckSupport)
};
