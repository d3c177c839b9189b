/*
 * Defines the three handlers for changed settings, each of which hands NOT_BUILT a phrase for its
 * job.
 */
#include "audio/SoundManager.h"
#include "engine/NotBuilt.h"

namespace Game {
void SoundManager::OnMusicSettingChanged() { NOT_BUILT("switches the music"); }

void SoundManager::OnSoundSettingChanged() { NOT_BUILT("switches the sound effects"); }

void SoundManager::OnVoiceSettingChanged() { NOT_BUILT("switches the voices"); }
} // namespace Game
