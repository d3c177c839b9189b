#pragma once
#include "game/combat/damage/DamageFormula.h"
#include "game/config/records/Types.h"

namespace Game {
class DamageCompent;
class FightSkillMagic;

// The numbers that two units bring to the formula for one skill.
class Strike {
  public:
    // `power` is the skill's, or that of its damage over time.
    Strike(const DamageCompent& launcher, const DamageCompent& target, const FightSkillMagic& skill, float power);

    // Strikes something of this defence and attribute in place of the target's own, such as its weapon shield.
    void Against(int defence, emAttributeType attribute);

    int Damage(bool isCritical) const;
    float BreakDamage() const;

    DamageFormula::Attacker attacker;
    DamageFormula::Defender defender;

  private:
    const DamageCompent& launcher;
    const DamageCompent& target;
    float restraint = 0;
};
} // namespace Game
