/*
 * Passes the start of a scene on to the current map once isInited is set, so Map::current must
 * point to a map by then.
 */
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

void App::AppFlysEvent(const std::string&, const std::map<std::string, std::string>&) {
    NOT_BUILT("reports an attribution event");
}

void App::AppFlysEventKR(const std::string&, const std::string&) {
    NOT_BUILT("reports an attribution event of one field");
}
} // namespace Game
