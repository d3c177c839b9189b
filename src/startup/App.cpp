#include "startup/App.h"
#include "engine/NotBuilt.h"
#include "startup/maps/Map.h"

namespace Game {
void App::Start() {
    if (isInited)
        Map::current->EnterGame();
    else
        NOT_BUILT("starts the entry flow");
}
} // namespace Game
