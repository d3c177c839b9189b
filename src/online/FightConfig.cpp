/*
 * Answers what kind of fight process this is, partly from the engine and the current map. IsServer
 * asks the app, and IsServerStart widens that answer to a process whose map object bears the
 * server's name. The remaining queries return what NOT_BUILT yields, and only the port is checked
 * before it is handed on.
 */
#include "online/FightConfig.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/SceneObject.h"
#include "startup/maps/Map.h"

namespace Online {
REGISTER(FightConfig)

bool FightConfig::IsOpenGM = false;
bool FightConfig::IsShowLog = true;

bool FightConfig::IsServer() { return Engine::App::IsServer(); }

// On a server the map is not looked at; elsewhere the null test must come first, because there may
// be no current map.
bool FightConfig::IsServerStart() {
    return IsServer() || (Game::Map::current && Game::Map::current->Object()->Name() == "OnlineServer");
}

bool FightConfig::IsOnlineClient() { return NOT_BUILT("whether a client takes part in an online fight"); }

bool FightConfig::isEC() { return NOT_BUILT("whether the room is of the battle-royale type"); }

std::string FightConfig::GetServerIP() { return NOT_BUILT("the configured address, or the device's own"); }

int FightConfig::GetServerPort() {
    const int configured = NOT_BUILT("the configured port");
    // Anything below 1 counts as not configured: 0 or -5 gives 33322, while 8080 stays 8080.
    return configured < 1 ? 33322 : configured;
}
} // namespace Online
