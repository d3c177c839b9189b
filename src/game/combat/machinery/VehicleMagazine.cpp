/*
 * Counts a vehicle's bullets down and brings them back with the time passed to Recover. Emptying
 * the magazine sets bOverAmmo, and then only the refill runs until Fill clears it; otherwise a
 * rest longer than StopFireTime starts recovery bullet by bullet.
 */
#include "game/combat/machinery/VehicleMagazine.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/config/records/Units.h"

VehicleMagazine::VehicleMagazine(const VehicleTemplateInfo& row, int level) {
    const auto atLevel = [level](const std::vector<int>& curve) {
        return SchoolTools::ArrValue2IntbyLevel(curve, level);
    };
    maxAmmo = atLevel(row.MaxAmmo);
    StopFireTime = SchoolTools::Int2TimeWeapon(atLevel(row.StopFireTime));
    RecoverBulletRate = SchoolTools::Int2Rate(atLevel(row.RecoverBulletRate));
    ChangeBulletTime = SchoolTools::Int2TimeWeapon(atLevel(row.ChangeBulletTime));
    currAmmo = maxAmmo;
}

bool VehicleMagazine::Take() {
    // Only the shot that takes the count from 1 to 0 gets past this line; a call at 0 changes
    // nothing.
    if (currAmmo < 1 || --currAmmo > 0) return false;
    bOverAmmo = true;
    return true;
}

void VehicleMagazine::Fill() {
    currAmmo = maxAmmo;
    bOverAmmo = false;
    overElapsTime = 0;
    restClock = 0;
}

void VehicleMagazine::SetResting(bool resting) {
    if (resting == isResting) return;
    isResting = resting;
    // restClock is kept, so a rest that is broken off later goes on from where it stood.
    isRecovering = false;
}

void VehicleMagazine::Recover(float seconds) {
    if (bOverAmmo) {
        Refill(seconds);
        return;
    }

    if (isResting && !isRecovering) {
        restClock += seconds;
        isRecovering = restClock > StopFireTime;
        if (isRecovering) restClock = 0;
    }
    if (isRecovering) RecoverBullets(seconds);
}

void VehicleMagazine::Refill(float seconds) {
    if (ChangeBulletTime < 0) return;

    overElapsTime += seconds;
    // A time of 0 fills here at once, which also keeps the division below from dividing by 0.
    if (overElapsTime >= ChangeBulletTime)
        Fill();
    else
        currAmmo = Engine::Cut(overElapsTime * (static_cast<float>(maxAmmo) / ChangeBulletTime));
}

void VehicleMagazine::RecoverBullets(float seconds) {
    restClock += seconds;
    if (RecoverBulletRate < 0 || restClock < RecoverBulletRate) return;

    const int missing = maxAmmo - currAmmo;
    const int bullets = RecoverBulletRate > 0 ? Engine::Cut(restClock / RecoverBulletRate) : missing;
    if (bullets >= missing) {
        Fill();
        return;
    }
    // The remainder counts towards the next bullet: 0.6 s at 0.25 s each gives 2 bullets and
    // leaves 0.1 s.
    restClock -= static_cast<float>(bullets) * RecoverBulletRate;
    currAmmo += bullets;
}
