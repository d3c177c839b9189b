/*
 * Registers PlayVideo for reflection and defines its start hook.
 */
#include "features/story/PlayVideo.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::PlayVideo)

namespace Game {
void PlayVideo::Started() { NOT_BUILT("plays the film"); }
} // namespace Game
