/*
 * Passes a unit's buff changes to the fight screen, which is told a girl's place in the squad it
 * shows, and charges a squad's shared energy. Both buff calls look the place up first through
 * PlaceOnScreen and drop the change if there is none.
 */
#include "game/combat/damage/DamageEvent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UI_FightProxy.h"

namespace Game {
namespace {
// Returns the unit's place in the squad on the screen, if it is in it.
std::optional<int> PlaceOnScreen(const SchoolBaseController& unit) {
    const auto squad = unit.PlayerController ? UI_FightProxy::GetUILocalTeam() : nullptr;
    if (!squad) return std::nullopt;

    for (int place = 0; place < squad->memberCount(); ++place)
        if (squad->members[place] && squad->members[place]->playerController == unit.PlayerController) return place;
    return std::nullopt;
}
} // namespace

void DamageEvent::DoAddSkillState(SchoolBaseController& Controller, const std::string& icon, int skillId, int super) {
    if (const auto place = PlaceOnScreen(Controller))
        UI_FightProxy::HaveBuffState(*place, icon, skillId, super, Controller.DamageCom().get());
}

void DamageEvent::RemoveSkillState(SchoolBaseController& controller, int skillId) {
    if (const auto place = PlaceOnScreen(controller)) UI_FightProxy::RemoveBuff(*place, skillId);
}

void DamageEvent::RecoverEnergy(TeamFighting& team, float rate) {
    // The living split the charge: with 6 to give and 3 alive, each call adds 2. With nobody alive
    // the division would be by 0.
    if (team.AliveGirlCount > 0)
        team.EnergyCount += SingleFighting::TimeChargeEnergy * rate / static_cast<float>(team.AliveGirlCount);
}
} // namespace Game
