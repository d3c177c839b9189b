#pragma once
#include "engine/containers/OrderedSet.h"
#include <string>

namespace Game {
class SoundManager {
  public:
    static inline Engine::OrderedSet<std::string> AudioAsset; // paths, for a developer's list

    // Switch the music, the sound effects and the voices as the settings say.
    static void OnMusicSettingChanged();
    static void OnSoundSettingChanged();
    static void OnVoiceSettingChanged();
};
} // namespace Game
