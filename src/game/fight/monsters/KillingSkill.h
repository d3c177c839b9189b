#pragma once
#include "engine/Object.h"

namespace Game {
class DamageCompent;

// A monster skill that is repeated at the girls of all players who are still alive. The skill-cast action queues one in
// DamageCompent::KillingSkills; the monster spends it when the skill fires.
struct KillingSkill {
    int skillid = 0;
    int times = 0;
    bool isRandom = false;     // may pick a player again before all have had their turn
    float minIntervalTime = 0; // seconds from the first repeat to each later one
    float maxIntervalTime = 0;

    bool CanCost(int id) const { return id == skillid; }

    // Starts the repeats of the unit's first entry for this skill. Returns false if it has none.
    static bool Cast(int skillid, DamageCompent* DamageCom, bool bRemove);

    DESCRIBE(KillingSkill, (), skillid, times, isRandom, minIntervalTime, maxIntervalTime, CanCost)
};
} // namespace Game
