/*
 * Accompanies a camera with rain and thunderstorms. Started sets off the rain and a routine that,
 * after each pause, plans a burst of flashes as time spans on the real clock. Frame looks up which
 * span is running and switches the CameraLightenRender on the same object to match, so the list of
 * flashes is the only link between the two. A global event turns the thunder's sound on and off.
 */
#include "game/effects/screen/CameraFlashEffect.h"
#include "core/events/GameEvent.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/audio/SoundManager.h"
#include "game/effects/screen/CameraInverseRender.h"
#include "game/utils/Utils.h"

REGISTER(CameraFlashEffect)

using namespace Engine;
using Game::GlobalEvent;
using Game::SoundManager;

constexpr auto SoundsPaused = Game::eEventName::OnCameraEffect_RainningSetEnablePlayAudio;

void CameraFlashEffect::SetAllowPlayLoopAudio(const std::vector<Value>& pars) {
    allowPlayLoopAudio = pars.at(0).As<bool>();
}

void CameraFlashEffect::Created() { GlobalEvent::add(SoundsPaused, {this, &CameraFlashEffect::SetAllowPlayLoopAudio}); }

void CameraFlashEffect::Destroyed() {
    // 0 means that no rain sound was started, as when Started found no enabled camera.
    if (rainSoundId != 0) SoundManager::StopPlayingID(rainSoundId);
    // Must name the same object and method as in Created, so that the event no longer calls a
    // destroyed component.
    GlobalEvent::remove(SoundsPaused, {this, &CameraFlashEffect::SetAllowPlayLoopAudio});
}

bool CameraFlashEffect::HasEnabledCamera() const {
    const Ref<Camera> camera = Object()->Get<Camera>();
    return camera && camera->IsEnabled();
}

void CameraFlashEffect::Started() {
    if (!HasEnabledCamera()) return;
    if (rainPrefab) {
        const Ref<SceneObject> rain = Scene::Copy(rainPrefab);
        Game::Utils::setLayer(rain, Layers::Number("Effect"));
        Game::Utils::SetParent(Object(), rain, /*bReset=*/true, /*bNotScale=*/false);
    }
    rainSoundId = SoundManager::PostEvent(rainSoundPath);
    Start(LightenLoop());
}

Routine CameraFlashEffect::LightenLoop() {
    while (true) {
        co_await Seconds(Random::Float(5, 10));
        if (allowPlayLoopAudio) SoundManager::PostEvent(thunderSoundPath);

        flashs.clear();
        float end = Time::Real();
        for (int left = Random::Int(1, 6); left > 0; --left) {
            // Each flash begins after the previous one has ended, so they never overlap. From 100,
            // a gap of 0.1 and a length of 0.2 give 100.1 to 100.3, and the next gap counts from
            // 100.3.
            const float start = end + Random::Float(0.03f, 0.3f);
            end = start + Random::Float(0.1f, 0.3f);
            flashs.push_back({start, end, Random::Float(0, 1)});
        }
    }
}

void CameraFlashEffect::Frame() {
    if (!HasEnabledCamera()) return;
    const float now = Time::Real();
    float strength = 0;
    // At most one span can contain the present moment; between flashes the strength stays 0.
    for (const FlashInfo& flash : flashs)
        if (flash.startTime < now && now < flash.endTime) strength = flash.lighten;

    const auto lighten = Object()->GetOrAdd<CameraLightenRender>();
    // Runs every frame, so the effect goes off in the first frame after a flash ends.
    lighten->SetEnabled(strength > 0);
    if (strength > 0) lighten->SetLightenFactor(strength);
}
