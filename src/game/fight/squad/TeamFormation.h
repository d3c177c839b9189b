#pragma once
#include "engine/Object.h"
#include "engine/math/Vec.h"
#include <vector>

namespace Game {
class TeamFighting;
class TeamMember;

// Where the girls of a squad stand relative to its centre.
class TeamFormation {
  public:
    // Marks the girls who have strayed, speeds them up, and replaces a leader who is among them.
    static void CheckKeepFormation(TeamFighting& team);
    // Returns true if the girl is in formation.
    static bool Check(const Engine::Ref<TeamMember>& member);
    // Places the living girls on a small ring around the centre, from where their spacing spreads them.
    static void UpdateTeamMemberPosition(TeamFighting& team);
    // Fills the list with the angles of so many places on a ring, in whole degrees.
    static void UpdateAngles(std::vector<float>& list, int total);
    // Adds the side step to a move direction that brings the tank between the squad and its nearest target.
    static Engine::Vec3 LeaderIsTank(const TeamMember& girl, Engine::Vec3 moveDir);

    // The tank's last side step, which the other girls follow.
    static inline float leaderMoveStrength = 0;
    static inline bool clockwise = false;
};
} // namespace Game
