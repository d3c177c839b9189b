// Methods of the game's classes that need the comics.
#include "engine/render/Screen.h"
#include "features/story/CartoonMgr.h"
#include "game/utils/Utils.h"

namespace Game {
float Utils::CartoonPaticalScale() {
    if (CartoonMgr::GetCartoonTempConfig("ignoreParticleScaleFix") == 1 || IsWidthMatchMode()) return 1;
    return Engine::Screen::Width() / Engine::Screen::Height() > 1 ? 0.89f : 1;
}

} // namespace Game
