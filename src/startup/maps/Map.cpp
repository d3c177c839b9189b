/*
 * Holds the static state of the current and the loading map and answers questions about them.
 * Queries on the current map go through Row, which is null without a map or without its row; they
 * then give -1 or false.
 */
#include "startup/maps/Map.h"
#include "config/records/Levels.h"
#include "engine/reflect/Register.h"

namespace Game {
REGISTER(Map)

Engine::Ref<Map> Map::current;
Engine::Ref<Map> Map::preMap;
Map::Handler Map::onLoading;
Map::Handler Map::onEnter;
Map::Handler Map::onLeave;
Map::Handler Map::onPass;
Map::Handler Map::onFailed;
Map::Handler Map::onReady;
std::shared_ptr<MapInfo> Map::loadingInfo;

static const MapInfo* Row() { return Map::current ? Map::current->info.get() : nullptr; }

int Map::id() { return Row() ? Row()->id : -1; }

int Map::loadingId() { return loadingInfo ? loadingInfo->id : -1; }

bool Map::isOnline() { return Row() && Row()->type == "Online"; }

// "Online" is in the list, so a map for which isOnline is true is a fight too.
bool Map::isFight() {
    if (Row())
        for (auto type : {"Chapter", "Activity", "Online", "Club", "SkillAutoTest"})
            if (Row()->type == type) return true;
    return false;
}
} // namespace Game
