#pragma once
#include "engine/scene/SceneObject.h"

// A thunderstorm around a camera: rain, and every few seconds thunder with a burst of flashes.
class CameraFlashEffect : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> rainPrefab;
    std::string thunderSoundPath = "Play_Thunder_Lightning";
    std::string rainSoundPath = "Play_Rain_City_Loop";
    bool allowPlayLoopAudio = true; // the thunder; false while the game's sounds are paused

    void SetAllowPlayLoopAudio(const std::vector<Engine::Value>& pars);

    void Created() override;
    void Started() override;
    void Frame() override;
    void Destroyed() override;

  private:
    struct FlashInfo {
        float startTime; // in real time
        float endTime;
        float lighten;
    };

    bool HasEnabledCamera() const;
    Engine::Routine LightenLoop();

    std::vector<FlashInfo> flashs; // of the current burst
    std::uint32_t rainSoundId = 0;

    DESCRIBE(CameraFlashEffect, (Engine::Component), rainPrefab, thunderSoundPath, rainSoundPath, allowPlayLoopAudio)
};
