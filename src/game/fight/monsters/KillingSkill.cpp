/*
 * Spends a queued multiple cast. Cast takes the unit's first matching entry, and Repeat picks a
 * player and then one of that player's living girls for each repeat. The first goes off at once;
 * later ones may wait in their own CastLater routine. Players and girls are drawn from the unit's
 * random source, the delays from the general one.
 */
#include "game/fight/monsters/KillingSkill.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
using namespace Engine;
REGISTER(KillingSkill)

// Draws a player who has not had a turn yet; when all have had one, the round starts over.
static int DrawUnused(Online::Random& random, int playerCount, std::vector<int>& used) {
    // Needs at least one player. The search ends because the list is never full on entry: with
    // three players it holds two at most, and the third draw empties it.
    int index = random.Range(0, playerCount);
    while (std::ranges::count(used, index)) index = random.Range(0, playerCount);

    used.push_back(index);
    if (std::ssize(used) == playerCount) used.clear();
    return index;
}

static Routine CastLater(Ref<SchoolAIController> caster, int skillId, Ref<SceneObject> girl, float seconds) {
    co_await Seconds(seconds);
    // The girl may have left the scene during the wait; the release position is read only now.
    if (girl) caster->CastDamage(skillId, caster->relesedPosition(), girl);
}

static void Repeat(const KillingSkill& skill, SchoolAIController& caster, Online::Random& random) {
    const auto players = Fight::Ins->room->GetAlivePlayers();
    const int playerCount = static_cast<int>(players.size());
    const bool hasDelay = skill.minIntervalTime != 0 || skill.maxIntervalTime != 0;
    std::vector<int> used;

    for (int repeat = 0; repeat < skill.times && playerCount > 0; ++repeat) {
        const int player = skill.isRandom ? random.Range(0, playerCount) : DrawUnused(random, playerCount, used);
        const auto girls = players[player]->team->GetAliveMemberList();
        if (girls.empty()) continue; // an earlier repeat has killed the last one

        const Ref<SceneObject> girl = girls[random.Range(0, static_cast<int>(girls.size()))]->Object();
        if (repeat == 0 || !hasDelay) {
            caster.CastDamage(skill.skillid, caster.relesedPosition(), girl);
        } else {
            // Each delay is drawn separately and counts from now, so a later repeat can overtake
            // an earlier one.
            const float delay = Random::Float(skill.minIntervalTime, skill.maxIntervalTime);
            caster.Start(CastLater(&caster, skill.skillid, girl, delay));
        }
    }
}

bool KillingSkill::Cast(int skillid, DamageCompent* DamageCom, bool bRemove) {
    if (!DamageCom) return false;

    auto& queued = DamageCom->KillingSkills;
    const auto entry = std::ranges::find_if(queued, [=](const KillingSkill& skill) { return skill.CanCost(skillid); });
    if (entry == queued.end()) return false;

    // Copied out, because erasing the entry would leave the reference dangling and the casts come
    // after that.
    const KillingSkill skill = *entry;
    if (bRemove) queued.erase(entry);

    const auto unit = DamageCom->shared_from_this(); // a cast may end the caster
    const auto caster = unit->Controller.As<SchoolAIController>();
    if (caster && Fight::Ins->room) Repeat(skill, *caster, unit->random);
    // True means that an entry was found, even if there was no controller or room to cast with.
    return true;
}
} // namespace Game
