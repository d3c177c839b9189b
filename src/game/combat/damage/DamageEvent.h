#pragma once
#include <string>

class SchoolBaseController;

namespace Game {
class TeamFighting;

// What a unit's combat component tells the fight screen and its squad.
struct DamageEvent {
    // Both do nothing unless the unit is a girl of the squad on the screen.
    static void DoAddSkillState(SchoolBaseController& Controller, const std::string& icon, int skillId, int super);
    static void RemoveSkillState(SchoolBaseController& controller, int skillId);

    // Adds one girl's share of a second's energy to her squad's pool.
    static void RecoverEnergy(TeamFighting& team, float rate);
};
} // namespace Game
