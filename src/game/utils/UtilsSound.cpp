/*
 * Wakes the sound engine, switches animator sounds on or off, and carries the login music's
 * position over to the music now playing.
 */
#include "core/Logger.h"
#include "engine/sound/Sound.h"
#include "engine/time/Time.h"
#include "game/audio/Audio.h"
#include "game/audio/AudioPlayer.h"
#include "game/audio/SoundManager.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/utils/Utils.h"

namespace Game {
void Utils::RestoreWwiseRender() {
    if (!Engine::Sound::IsInitialized()) return;
    Logger::Warn("RestoreWwiseRender");
    Engine::Sound::Wake();
    Engine::Sound::Render();
}

void Utils::SetEnableAnimatorWwise(bool enable) { AnimatorEventHandler::EnableAnimatorWwise = enable; }

bool Utils::GetEnableAnimatorWwise() { return AnimatorEventHandler::EnableAnimatorWwise; }

void Utils::SeekLoginBGM() {
    // Read before Destroy below, which runs whether or not there is music to seek.
    const float position = StartGameBGM::GetSeekPosition();
    if (const auto musics = Audio::GetIsPlayingMusics(); position > 0 && !musics.empty()) {
        // Adds the length of the current frame to the saved position.
        SoundManager::SeekAudioPosition(musics.front(), position + Engine::Time::Delta());
        Engine::Sound::DeliverCallbacks();
    }
    StartGameBGM::Destroy();
}
} // namespace Game
