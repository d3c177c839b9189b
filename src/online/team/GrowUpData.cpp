/*
 * Hands NOT_BUILT a phrase for each ammunition method.
 */
#include "online/team/GrowUpData.h"
#include "engine/NotBuilt.h"

namespace Online {
bool GrowUpData::ServerWeaponShot() {
    NOT_BUILT("takes one shot off the growth ammunition");
    // True means that the shot was paid for.
    return true;
}

void GrowUpData::OnChangeBulletEnd() { NOT_BUILT("refills the growth ammunition"); }

void GrowUpData::OnReviveEndClient() { NOT_BUILT("clears the leader's isChangeBullet"); }
} // namespace Online
