#include "game/effects/props/SnowDecal.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "game/config/settings/Configure.h"
#include "game/maps/Map.h"

namespace Game {
REGISTER(SnowDecal)

bool SnowDecal::IsSnowMap() {
    return std::ranges::count(Configure::Get("SnowStepMaps", "snowMaps", std::vector<int>()), Map::id()) > 0;
}

void SnowDecal::Started() { NOT_BUILT("leaves the footprints"); }
} // namespace Game
