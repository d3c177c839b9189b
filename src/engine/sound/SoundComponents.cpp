/*
 * Initialises the sound engine when a SoundStarter is created, and suspends or wakes it as the app
 * pauses.
 */
#include "engine/sound/SoundComponents.h"
#include "engine/reflect/Register.h"
#include "engine/sound/Sound.h"

namespace Engine {
REGISTER(SoundEmitter, AudioListener, SoundStarter)

void SoundStarter::Created() { Sound::Initialize(); }

void SoundStarter::Paused(bool isPaused) { isPaused ? Sound::Suspend() : Sound::Wake(); }
} // namespace Engine
