#pragma once
#include "game/combat/casts/AutoCast.h"
#include "game/config/records/Types.h"

namespace Game {
struct AutoSkillBaseInfo;

// One automatic skill at one level: which skill it casts, how often, and on what conditions. All units share it; each
// keeps its own counts and times in an AutoCast.
class AutoSkill {
  public:
    AutoSkill(int level, std::shared_ptr<const AutoSkillBaseInfo> info);

    const int AutoLevel; // also the level at which it casts
    const emAutoSKillType Type;
    const int SkillId;
    const int Percent;          // chance in thousandths
    const int PerCastTime;      // ticks between two casts
    const int CastCount;        // -1 for no limit
    const int RefreshCountTime; // ticks until the casts come back
    const int ExtParam1;        // their meaning depends on the type; see docs/combat.md
    const int ExtParam2;

    // Returns true if a cast starts the cool-down of every girl in the squad who has this skill.
    bool CheckGlobalCD() const;
    // Both return true if the skill that caused the trigger is one that this skill answers. -1 always is.
    bool CheckSourceSkillId(int nSourceSkillId, const DamageCompent& mNpc) const;
    bool CheckSkillGenrn(int nSourceSkillId) const;
    // Returns true if the condition of the skill's type holds. What the condition waited for is then used up.
    bool SpeciaChaeck(const DamageCompent* pCheckTarget, DamageCompent& pSelf, AutoCast::KAUTOCASTITEM& item) const;

  private:
    bool HasSourceSkill() const;
    bool CheckShield(const DamageCompent& self, bool isBreak) const;
    bool TakeGatheredDamage(DamageCompent& self) const;

    const std::shared_ptr<const AutoSkillBaseInfo> row;
};
} // namespace Game
