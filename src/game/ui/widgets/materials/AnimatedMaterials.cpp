/*
 * Animates materials and colours over time: noise along curves, a colour gradient, scrolling lines
 * with a pulsing background, and a glow over the camera's picture. Noise and gradient advance
 * frame by frame. The co-op screen instead runs a chain for each line and for the background:
 * RunCycle plays a tween, waits in a routine and then calls ShowLine or ShowBg, which starts the
 * next cycle. Disabled stops these chains and Enabled starts them again.
 */
#include "game/ui/widgets/materials/AnimatedMaterials.h"
#include "engine/reflect/Register.h"
#include "engine/render/Drawing.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "game/assets/AssetCache.h"
#include "game/assets/Assets.h"
#include "game/config/settings/GSetting.h"

REGISTER(Game::Noise_UI, Game::ColorGradient, Game::CoopEventWhiteMat, Game::CoopEventWhiteMat::Line,
         Game::NewWeaponGlowEffect)

using namespace Engine;

namespace Game {
// Noise

void Noise_UI::Shake() {
    if (!graphic) return;
    // Copied once and kept for later shakes, so the values set below don't change the loaded
    // asset.
    if (!material_Noice)
        material_Noice.CopyOf(AssetCache::LoadObject<Material>("Assets/FastShadow/Materials/Unlit-SimpleNoise.mat",
                                                               AssetCache::ObjectRef::Always));
    graphic->SetMaterial(material_Noice.Get());

    // A second Shake starts the curves over; without this, two routines would write to the same
    // material.
    StopRoutines();
    if (material_Noice && Object()->IsActive()) Start(FollowCurves());
}

void Noise_UI::StopShake() {
    StopRoutines();
    End();
}

void Noise_UI::End() const {
    if (graphic) graphic->SetMaterial(nullptr);
}

Routine Noise_UI::FollowCurves() {
    for (float currentTime = Time::Delta();; currentTime += Time::Delta()) {
        material_Noice->SetFloat("_ShakeStrength", shakeCurve.At(currentTime) * shakeIntensity);
        material_Noice->SetFloat("_Alpha", AlphaCurve.At(currentTime));
        material_Noice->SetFloat("_NoiseNumber", noiseNumberCurve.At(currentTime));
        material_Noice->SetFloat("_NoiseDensity", noiseDensityCurve.At(currentTime));
        co_await NextFrame();
    }
}

// The gradient

void ColorGradient::Created() {
    if (const auto image = Object()->Get<Image>()) graphics.push_back(image);
    if (const auto rawImage = Object()->Get<RawImage>()) graphics.push_back(rawImage);
    if (!MaterialPath.empty()) mat = AssetCache::LoadObject<Material>(MaterialPath, AssetCache::ObjectRef::Always);
}

void ColorGradient::Enabled() {
    for (const Ref<Graphic>& graphic : graphics)
        if (graphic && mat) graphic->SetMaterial(mat);
}

void ColorGradient::Frame() {
    if (graphics.empty() || !graphics.front() || LiftTime == 0) return;
    key += Time::Delta();
    // Starts over at 0 without carrying the rest: with a LiftTime of 2, 2.01 becomes 0. This keeps
    // the share given to the gradient from passing 1.
    if (key > LiftTime) key = 0;
    graphics.front()->SetColor(gradient.At(key / LiftTime));
}

// Sets defaults, not what the graphics had before: a tint other than white is lost.
void ColorGradient::Disabled() {
    for (const Ref<Graphic>& graphic : graphics) {
        if (!graphic) continue;
        graphic->SetMaterial(nullptr);
        graphic->SetColor(Color::White);
    }
}

// The co-op event screen

static void ShowOn(const Ref<SceneObject>& object, const Ref<Material>& material) {
    if (const Ref<Image> image = object ? object->Get<Image>() : nullptr) image->SetMaterial(material);
}

// The arguments are taken by value, as the routine outlives the call that starts it.
static Routine CallAfter(float seconds, std::function<void()> call) {
    co_await Seconds(seconds);
    call();
}

std::string CoopEventWhiteMat::path1() const { return GSetting::GetStringValue(lineMatPathSetting); }

std::string CoopEventWhiteMat::path2() const { return GSetting::GetStringValue(bgMatPathSetting); }

void CoopEventWhiteMat::Created() {
    const auto load = [](const std::string& path) { return Assets::Load<Material>(path, Cache::Unload::Temp10); };
    for (const Ref<SceneObject>& line : objLines) {
        // A missing line still gets a loop, so that an index means the same line in `objLines`,
        // `lineLoops` and `Lines`. Running tweens hold references into `lineLoops`, so it mustn't
        // grow later.
        Loop& loop = lineLoops.emplace_back();
        if (line) ShowOn(line, loop.material.CopyOf(load(path1())));
    }

    if (objBgs.empty() || !bgLoop.material.CopyOf(load(path2()))) return;
    // Read before the first pulse overwrites it; each pulse multiplies this colour and not the
    // last result.
    orgColor = bgLoop.material->GetColor("_TintColor");
    // The backgrounds share one material, so one loop tints them together.
    for (const Ref<SceneObject>& background : objBgs) ShowOn(background, bgLoop.material.Get());
}

void CoopEventWhiteMat::Enabled() {
    for (int idx = 0; idx < std::ssize(lineLoops); ++idx) ShowLine(idx);
    ShowBg();
}

void CoopEventWhiteMat::Disabled() {
    for (Loop& loop : lineLoops) loop.Stop();
    bgLoop.Stop();
}

void CoopEventWhiteMat::Loop::Stop() {
    cycle.Kill();
    rest.Stop();
}

void CoopEventWhiteMat::ShowLine(int idx) {
    if (!IsActive() || idx < 0 || idx >= std::min(std::ssize(Lines), std::ssize(lineLoops))) return;
    const Ref<Material> material = lineLoops[idx].material.Get();
    if (!material) return;

    const auto scroll = [material](float offset) { material->SetOffset("_Words", {0, offset}); };
    RunCycle(lineLoops[idx], Lines[idx], scroll, [this, idx] { ShowLine(idx); });
}

void CoopEventWhiteMat::ShowBg() {
    if (!IsActive() || !bgLoop.material) return;
    Line pulse = Bg;
    // isUp starts false, so the first pulse runs from `to` to `from`, 0.5 to -0.4 by default, and
    // the next one back. Without the turn the tint would jump between pulses.
    if (!isUp) std::swap(pulse.from, pulse.to);
    isUp = !isUp;

    const auto tint = [this](float factor) { bgLoop.material->SetColor("_TintColor", orgColor * factor); };
    RunCycle(bgLoop, pulse, tint, [this] { ShowBg(); });
}

void CoopEventWhiteMat::RunCycle(Loop& loop, const Line& line, std::function<void(float)> show,
                                 std::function<void()> again) {
    loop.Stop();
    show(line.from);
    loop.cycle = Tween::Run(line.from, line.to, line.duration, std::move(show))
                     .OnComplete([this, &loop, seconds = line.intervalTime, again = std::move(again)] {
                         // Kept in the loop so that Stop can cancel the rest as well as the tween.
                         loop.rest = Start(CallAfter(seconds, again));
                     });
}

// The glow

void NewWeaponGlowEffect::Apply(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target) {
    if (mat) {
        // Set on each call, so changes to the fields show in the next picture.
        mat->SetMainTexture(picture);
        mat->SetColor("_GlowColor", GlowColor);
        mat->SetFloat("_Blur", BlurFactor);
        mat->SetColor("_TintColor", TintColor);
    }
    Drawing::Blit(picture, target, mat.Get());
}
} // namespace Game
