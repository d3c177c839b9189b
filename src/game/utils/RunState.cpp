/*
 * Tells whether this run acts as a server, by the engine's word or by the current map's exact
 * object name.
 */
#include "game/utils/RunState.h"
#include "engine/scene/App.h"
#include "engine/scene/SceneObject.h"
#include "game/maps/Map.h"

namespace Game {
bool RunState::IsServer() { return Engine::App::IsServer(); }

bool RunState::IsServerStart() {
    return IsServer() || (Map::current && Map::current->Object()->Name() == "OnlineServer");
}
} // namespace Game
