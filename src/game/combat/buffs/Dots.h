#pragma once
#include "game/combat/damage/DamageTypes.h"

namespace Game {
class FightSkillMagic;

// The damage over time on one unit: an entry for each kind and skill, which beats once a second.
class Dots {
  public:
    explicit Dots(DamageCompent& unit) : unit(unit) {}

    // Fixes the damage of a beat now. Added again, the time restarts and the beat keeps its rhythm.
    void AddDot(emDOTstate kind, int ticks, float power, DamageCompent& launcher, const FightSkillMagic& skill);
    void Step();
    void Clear();

  private:
    struct Dot {
        emDOTstate kind{};
        int skillId = 0;
        int skillLevel = 0;
        std::weak_ptr<DamageCompent> launcher;
        int damage = 0;
        int ticksLeft = 0;
        int ticksToBeat = 0;
    };

    void TakeHold(const Dot& dot, const DamageCompent& launcher) const;
    void HideEffect(const Dot& dot) const;

    DamageCompent& unit;
    std::vector<Dot> dots;
};
} // namespace Game
