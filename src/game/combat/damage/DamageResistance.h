#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/config/records/Skills.h"

namespace Game {
class FightSkillMagic;

// A unit's resistance against skills that hit it again and again: each hit within the skill's window is worth a share
// less than the one before.
class DamageResistance {
  public:
    // Counts a hit of a skill with RepeatDamageReduce, and restarts its window.
    void CheckRepeatDamageReduce(const FightSkillMagic& skill);
    // Both return what is left of `val` after the earlier hits of the window.
    int GetReduceDamage(int skillID, int val) const;
    float GetReduceBreakDamage(int skillID, float val) const;
    void FixedUpdate(float seconds);

  private:
    float ShareLeft(int skillID, bool ResistanceInfo::*applies) const;

    Engine::OrderedMap<int, ResistanceInfo> resistanceDic; // by skill
};

// The targets that one skill has hit in the current second.
struct DamageNumLimitInfo {
    // Returns true if the target has been counted already or there is room for it.
    bool Admit(int hitIndex, int limit, float now);

    float Time = 0; // when the second began
    std::vector<int> HisIndex;
};
} // namespace Game
