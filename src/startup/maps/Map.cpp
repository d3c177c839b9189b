#include "startup/maps/Map.h"
#include "config/records/Levels.h"
#include "engine/reflect/Register.h"

namespace Game {
REGISTER(Map)

Engine::Ref<Map> Map::current;
std::shared_ptr<MapInfo> Map::loadingInfo;

static const MapInfo* Info() { return Map::current ? Map::current->info.get() : nullptr; }

int Map::id() { return Info() ? Info()->id : -1; }

int Map::loadingId() { return loadingInfo ? loadingInfo->id : -1; }

bool Map::isOnline() { return Info() && Info()->type == "Online"; }

bool Map::isFight() {
    if (Info())
        for (auto type : {"Chapter", "Activity", "Online", "Club", "SkillAutoTest"})
            if (Info()->type == type) return true;
    return false;
}
} // namespace Game
