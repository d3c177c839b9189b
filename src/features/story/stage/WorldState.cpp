/*
 * Quiets and hides the world behind a comic, then brings it back. Begin notes the volumes and
 * pauses sounds, Cover blanks the camera, and End reverts both.
 */
#include "features/story/stage/WorldState.h"
#include "features/story/CartoonMgr.h"
#include "game/audio/Audio.h"
#include "game/audio/SoundManager.h"

namespace Game {
void BlankedCamera::Blank() {
    camera = Engine::Camera::Main();
    layers = camera ? std::exchange(camera->layers, 0) : 0;
}

void BlankedCamera::Restore() {
    // The layers have to return before the camera is forgotten, since Show needs it.
    Show(true);
    camera = nullptr;
}

void BlankedCamera::Show(bool show) const {
    if (camera && layers != 0) camera->layers = show ? layers : 0;
}

void WorldState::Begin() {
    for (std::size_t kind = 0; kind < volumes.size(); ++kind)
        volumes[kind] = Audio::GetVolume(static_cast<Audio::TAudio>(kind));
    SoundManager::PausePlayingAudios(/*isContainMusic=*/false);
    hasBegun = true;
}

void WorldState::End() {
    // Clearing the flag here keeps a second End from writing old volumes over newer ones.
    if (!std::exchange(hasBegun, false)) return;
    SoundManager::ResumePlayingAudios(/*isContainMusic=*/false);
    camera.Restore();
    CartoonMgr::SetSpeedMode(false);
    for (std::size_t kind = 0; kind < volumes.size(); ++kind)
        Audio::SetVolume(static_cast<Audio::TAudio>(kind), volumes[kind], /*fadeTime=*/0);
}
} // namespace Game
