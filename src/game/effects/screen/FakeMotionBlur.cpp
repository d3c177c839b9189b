/*
 * Blurs the picture with a strength that follows a fade timed from `startTime`. SetFadeIn and
 * SetTime both restart that clock, and Apply works out the strength anew for each picture. Started
 * disables the component when the effect isn't supported.
 */
#include "game/effects/screen/FakeMotionBlur.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/Drawing.h"
#include "engine/render/SceneLight.h"
#include "engine/time/Time.h"
#include "game/effects/GameQualityManager.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"

REGISTER(FakeMotionBlur)

using namespace Engine;

void FakeMotionBlur::SetFadeIn(float nTime) {
    // A positive `showTime` takes precedence in CurrentOffset and would hide the fade-in.
    showTime = 0;
    fadeInTime = nTime;
    startTime = Time::Now();
}

void FakeMotionBlur::SetTime(float nShowTime) {
    showTime = nShowTime;
    startTime = Time::Now();
}

bool FakeMotionBlur::CheckSupport() {
    // The quality setting and the server check count only in a fight.
    if (Game::Map::isFight() && (!Game::GameQualityManager::_PostProcess() || Online::FightConfig::IsServer()))
        return false;
    if (!Quality::hasImageEffects) {
        Game::Logger::Warn("This platform does not support image effects or render textures.");
        return false;
    }
    // A material that is already there is kept, so repeated calls don't load it again.
    return material || material.Load("Assets/FastShadow/Materials/FakeMotionBlur.mat");
}

void FakeMotionBlur::Started() {
    if (!CheckSupport()) SetEnabled(false);
}

// With an offset of 0.05 and a fade of 2 seconds, after 0.5 seconds a fade-out gives 0.05 * 0.75 =
// 0.0375 and a fade-in 0.05 * 0.25 = 0.0125. The limits hold the end value once the time is over.
float FakeMotionBlur::CurrentOffset() const {
    const float elapsed = Time::Now() - startTime;
    if (showTime > 0) return offset * std::max(1 - elapsed / showTime, 0.0f);
    return fadeInTime > 0 ? offset * std::min(elapsed / fadeInTime, 1.0f) : offset;
}

void FakeMotionBlur::Apply(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target) {
    if (material) {
        material->SetInt("_SampleNum", sampleNum);
        material->SetFloat("_Offset", CurrentOffset());
        material->SetFloat("_DisScale", disScale);
        material->SetFloat("_CenterX", centerX);
        material->SetFloat("_CenterY", centerY);
    }
    Drawing::Blit(picture, target, material.Get(), /*pass=*/0);
}
