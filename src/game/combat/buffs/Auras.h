#pragma once
#include <vector>

namespace Game {
class DamageCompent;

// The auras of one unit. Each puts a buff on everybody in reach, again and again; the buff runs out by itself.
class Auras {
  public:
    struct Aura {
        int sourceSkillId = 0;
        float radius = 0;
        int intervalTicks = 0;
        int skillId = 0;
        int level = 0;
        int ticksLeft = 0; // until the next check
    };

    explicit Auras(DamageCompent& unit) : unit(unit) {}

    void Add(const Aura& aura) { auras.push_back(aura); }

    void Remove(int sourceSkillId);
    void RestartTimers();
    void Step();

  private:
    DamageCompent& unit;
    std::vector<Aura> auras;
};

// What a unit's attributes heal as time passes.
class Regeneration {
  public:
    explicit Regeneration(DamageCompent& unit) : unit(unit) {}

    void Step();

    // Heals by an attribute: not the dead, not under ForbiddenHP, and more with AddTreatment. It never kills.
    static void Heal(DamageCompent& unit, int points, int skillId);

    int everySecond = 0;
    int everyTenSeconds = 0;

  private:
    DamageCompent& unit;
    int ticks = 0; // since there has been something to regenerate
};
} // namespace Game
