/*
 * Registers the two classes of the rhythm mini-game and defines their ending methods, each a
 * single NOT_BUILT.
 */
#include "features/cafe/GMiniMusicMgr.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::GMusicLoader, Game::GMiniMusicMgr)

namespace Game {
void GMusicLoader::Destroy() { NOT_BUILT("forgets the mini-game's tables"); }

void GMiniMusicMgr::OnDestroy() { NOT_BUILT("ends the mini-game's scene"); }
} // namespace Game
