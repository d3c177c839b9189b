/*
 * Draws the comic's full-screen picture effects and advances them with time. The base class loads
 * a material and passes the picture through it, growing effects feed it a share that changes every
 * frame, and the scanline switches between a calm and a torn state. The blur instead steers a
 * BlurEffect on the same object through a tween.
 */
#include "features/story/effects/CartoonEffects.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/Drawing.h"
#include "engine/time/Time.h"
#include "game/audio/Audio.h"

using namespace Engine;

REGISTER(Game::Cartoon::CartoonEffectBase, Game::Cartoon::GrowingEffect, Game::Cartoon::CartoonBlack,
         Game::Cartoon::CartoonDiss, Game::Cartoon::CartoonScanline, Game::Cartoon::CartoonBlur)

namespace Game::Cartoon {
namespace {
constexpr float MaxBlurSize = 10;
constexpr float SharpSize = 0.01f; // below it the picture needn't be sampled down

// Around(5, 2) lies between 3 and 7.
float Around(float middle, float spread) { return Random::Float(middle - spread, middle + spread); }
} // namespace

void CartoonEffectBase::Created() { mat.Load("Assets/_Game/AssetBundle/" + MaterialPath()); }

void CartoonEffectBase::Apply(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target) {
    // While the effect is off the picture still has to reach the target, only without the
    // material.
    Drawing::Blit(picture, target, IsOff() ? nullptr : mat.Get());
}

void GrowingEffect::Created() {
    // The material has to be loaded first, as Show writes to it. Showing at once sets the starting
    // value before the first frame.
    CartoonEffectBase::Created();
    Show();
}

void GrowingEffect::Frame() {
    passTime += Time::Delta();
    Show();
}

void GrowingEffect::Show() const {
    if (mat) mat->SetFloat(valueName, Share());
}

void CartoonScanline::Frame() {
    if (IsOff() || !mat) return;
    const bool isTorn = bEffect; // this frame still shows what the last one has decided
    // One clock serves both states: it counts up to normalTime while calm, then is set to the
    // length of the tear and counts down to 0.
    time += isTorn ? -Time::Delta() : Time::Delta();
    if (isTorn && time <= 0) {
        bEffect = false;
        time = 0;
        normalTime = Around(DeltaTime, DeltaTimeRandom);
    } else if (!isTorn && time >= normalTime) {
        bEffect = true;
        time = Around(EffectTimeLen, EffectTimeLenRandom);
        Audio::PlaySound(EffectAudio);
    }

    // Only the alpha comes from Color; the material keeps its own red, green and blue.
    mat->SetColor("_Color", mat->GetColor("_Color").WithAlpha(Color.a));
    mat->SetFloat("_distSlider", isTorn ? DistSliderEffect : DistSlider);
    mat->SetFloat("_Distortion1", isTorn ? Dis1Effect : Dis1);
    mat->SetFloat("_Distortion2", isTorn ? Dis2Effect : Dis2);
    mat->SetFloat("_WaveSpeed", Speed);
    mat->SetFloat("_Show", 1);
}

// If the object has no BlurEffect, the other methods do nothing to the picture.
void CartoonBlur::Created() { blur = Object()->Get<BlurEffect>(); }

void CartoonBlur::Enabled() {
    if (blur) blur->SetEnabled(true);
}

void CartoonBlur::Disabled() {
    // A running tween would otherwise go on changing the size after the blur is off.
    change.Kill();
    if (blur) blur->SetEnabled(false);
}

void CartoonBlur::StartBlur(float totalTime, float from, float to) {
    if (!blur) return;
    // The previous change ends first, so that two tweens never write the size together.
    change.Kill();
    blur->iterations = 1;
    blur->downsampling = 1;
    const float end = std::clamp(to, 0.0f, MaxBlurSize);
    change = Tween::Run(std::clamp(from, 0.0f, MaxBlurSize), end, totalTime, [blur = blur](float size) {
                 if (blur) blur->size = size;
             }).OnComplete({blur, [blur = blur, end] {
                                // A blur that ends at 0 goes back to full resolution; one that
                                // ends at 3 stays sampled down.
                                if (end <= SharpSize) blur->downsampling = 0;
                            }});
}
} // namespace Game::Cartoon
