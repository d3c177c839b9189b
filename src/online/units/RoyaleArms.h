/*
 * Groups static queries and one request about a girl's battle royale weapons; each takes the girl
 * as an argument and passes NOT_BUILT a phrase for its task.
 */
#pragma once
#include "engine/NotBuilt.h"
#include <memory>
#include <vector>

class SchoolPlayerController;

namespace Game {
class WeaponItem;
}

namespace Online {
// The weapons that a girl has picked up in a battle royale.
struct RoyaleArms {
    // Returns the macro's result directly, so NOT_BUILT must yield something that converts to this
    // vector, and to int in the two methods below.
    static std::vector<std::shared_ptr<Game::WeaponItem>> GetWeapons(const SchoolPlayerController& girl) {
        return NOT_BUILT("lists the weapons that she carries");
    }

    static int GetWeaponIndexNow(const SchoolPlayerController& girl) { return NOT_BUILT("finds the weapon in hand"); }

    static int GetBulletNumber(const SchoolPlayerController& girl) { return NOT_BUILT("counts its bullets"); }

    static void ClickChangeWeapon(SchoolPlayerController& girl) { NOT_BUILT("asks the room for her next weapon"); }
};
} // namespace Online
