/*
 * Defines SoundListener::Get; the result of NOT_BUILT must convert to the returned reference.
 */
#include "audio/SoundListener.h"
#include "engine/NotBuilt.h"

Engine::Ref<SoundListener> SoundListener::Get() { return NOT_BUILT("makes the listener that follows the camera"); }
