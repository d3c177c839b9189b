/*
 * Decides whether the current map is one of those listed under snowMaps in the SnowStepMaps
 * settings, and registers the component.
 */
#include "cafe/SnowDecal.h"
#include "config/settings/Configure.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/maps/Map.h"

namespace Game {
REGISTER(SnowDecal)

bool SnowDecal::IsSnowMap() {
    // With an empty list the count is 0 and the answer is false; an id listed twice counts 2,
    // which still passes the test.
    return std::ranges::count(Configure::Get("SnowStepMaps", "snowMaps", std::vector<int>()), Map::id()) > 0;
}

void SnowDecal::Started() { NOT_BUILT("leaves the footprints"); }
} // namespace Game
