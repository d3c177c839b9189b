#include "online/team/GrowUpData.h"
#include "engine/NotBuilt.h"

namespace Online {
bool GrowUpData::ServerWeaponShot() {
    NOT_BUILT("takes one shot off the growth ammunition");
    return true;
}
} // namespace Online
