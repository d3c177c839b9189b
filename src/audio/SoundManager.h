#pragma once

namespace Game {
class SoundManager {
  public:
    // Switch the music, the sound effects and the voices as the settings say.
    static void OnMusicSettingChanged();
    static void OnSoundSettingChanged();
    static void OnVoiceSettingChanged();
};
} // namespace Game
