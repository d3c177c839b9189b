#pragma once
#include "engine/render/ImageEffect.h"
#include "engine/tween/Tween.h"
#include "game/effects/OwnedMaterial.h"

// What a comic does to the picture of a camera. The components sit on that camera's object.
namespace Game::Cartoon {
// Passes the picture through a copy of its material; without one the picture stays as it is.
class CartoonEffectBase : public Engine::ImageEffect {
  public:
    virtual std::string MaterialPath() const { return {}; }

    void Created() override;
    void Apply(const Engine::Ref<Engine::RenderTexture>& picture,
               const Engine::Ref<Engine::RenderTexture>& target) override;

  protected:
    virtual bool IsOff() const { return false; }

    OwnedMaterial mat;

    DESCRIBE(CartoonEffectBase, (Engine::ImageEffect))
};

// One whose strength grows from 0 to 1.
class GrowingEffect : public CartoonEffectBase {
  public:
    float TotalTime = 2; // seconds
    float passTime = 0;

    float Share() const { return TotalTime > 0 ? Engine::Clamp01(passTime / TotalTime) : 1; }

    void Created() override;
    void Frame() override;

  protected:
    explicit GrowingEffect(const char* value) : valueName(value) {}

  private:
    void Show() const;

    const char* const valueName;

    DESCRIBE(GrowingEffect, (CartoonEffectBase), TotalTime, passTime)
};

// Takes the colours away.
class CartoonBlack : public GrowingEffect {
  public:
    CartoonBlack() : GrowingEffect("_GrayFactor") {}

    std::string MaterialPath() const override { return "Materials/Cartoon/cartoonblack.mat"; }

    DESCRIBE(CartoonBlack, (GrowingEffect))
};

// Dissolves the picture.
class CartoonDiss : public GrowingEffect {
  public:
    CartoonDiss() : GrowingEffect("_offset") {}

    std::string MaterialPath() const override { return "Materials/Cartoon/cartoondiss.mat"; }

    DESCRIBE(CartoonDiss, (GrowingEffect))
};

// A girl on a bad screen: the picture is torn for a moment every few seconds, with a sound.
class CartoonScanline : public CartoonEffectBase {
  public:
    // While it is calm
    float DistSlider = 0.21f; // 0 switches the effect off
    float Dis1 = 0.64f;
    float Dis2 = 0.01f;
    // While it is torn
    float DistSliderEffect = 1;
    float Dis1Effect = 13;
    float Dis2Effect = 2;

    float Speed = 1.9f;
    // Seconds, each with the most by which it varies
    float DeltaTime = 2.5f;
    float DeltaTimeRandom = 0.5f;
    float EffectTimeLen = 0.1f;
    float EffectTimeLenRandom = 0.15f;

    Engine::Color Color{0, 0.34f, 0.047f, 1}; // gives the material its alpha
    int EffectAudio = 60441;

    std::string MaterialPath() const override { return "Materials/Cartoon/ImageEffect_Scanline.mat"; }

    void Frame() override;

  protected:
    bool IsOff() const override { return DistSlider == 0; }

  private:
    float time = 0;       // that it has been calm, or will be torn
    float normalTime = 0; // how long it is calm
    bool bEffect = false; // it is torn

    DESCRIBE(CartoonScanline, (CartoonEffectBase), DistSlider, Dis1, Dis2, DistSliderEffect, Dis1Effect, Dis2Effect,
             Speed, DeltaTime, DeltaTimeRandom, EffectTimeLen, EffectTimeLenRandom, Color, EffectAudio)
};

// Drives the blur effect beside it.
class CartoonBlur : public Engine::Component {
  public:
    // Sizes lie between 0 and 10.
    void StartBlur(float totalTime, float from, float to);

    void Created() override;
    void Enabled() override;
    void Disabled() override;

  private:
    Engine::Ref<Engine::BlurEffect> blur;
    Engine::Tween change;

    DESCRIBE(CartoonBlur, (Engine::Component), StartBlur)
};
} // namespace Game::Cartoon
