/*
 * Counts ticks for two effects of a unit: auras, which put a buff on the units around it, and
 * regeneration, which heals or drains it. Each Step is one tick, so the intervals hold only if it
 * is called once a tick.
 */
#include "game/combat/buffs/Auras.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/SchoolTools.h"

namespace Game {
void Auras::Remove(int sourceSkillId) {
    const auto found = std::ranges::find(auras, sourceSkillId, &Aura::sourceSkillId);
    if (found != auras.end()) auras.erase(found);
}

void Auras::RestartTimers() {
    for (Aura& aura : auras) aura.ticksLeft = aura.intervalTicks;
}

void Auras::Step() {
    // A buff may add and remove auras, so each is taken by its place and copied.
    for (std::size_t place = 0, count = auras.size(); place < std::min(count, auras.size()); ++place) {
        // An aura added with ticksLeft 0 fires on its first step; with an interval of 10 it fires
        // again on steps 11 and 21.
        if (--auras[place].ticksLeft > 0) continue;

        auras[place].ticksLeft = auras[place].intervalTicks;
        const Aura aura = auras[place];

        ScratchComs reached;
        unit.FindPawnBySphere(*reached, unit.CurrPostion(), aura.radius, aura.skillId);
        for (const auto& other : *reached) other->AddSkillState(aura.skillId, aura.level, &unit);
    }
}

void Regeneration::Step() {
    constexpr int TicksPerSecond = 20;
    constexpr int TicksPerTenSeconds = 200;

    if (everySecond == 0 && everyTenSeconds == 0) {
        ticks = 0;
        return;
    }

    ticks = ticks % TicksPerTenSeconds + 1;
    if (ticks % TicksPerSecond != 0) return;

    // The count runs from 1 to 200 and pays at multiples of 20, so rates of 3 and 10 give 3 points
    // nine times and then 13.
    const int points = everySecond + (ticks == TicksPerTenSeconds ? everyTenSeconds : 0);
    if (points < 0 || unit.currHitPoint() < unit.MaxHitPoint()) Heal(unit, points, /*skillId=*/0);
}

void Regeneration::Heal(DamageCompent& unit, int points, int skillId) {
    if (unit.IsDead()) return;

    if (points < 0) {
        // At 5 hit points a loss of 20 becomes -4 and leaves 1.
        unit.AddHP(std::max(points, 1 - unit.currHitPoint()), skillId);
    } else if (!unit.HasSpecialState(emSpecialState::ForbiddenHP)) {
        const float rate = std::max(1 + unit.addTreatmentRate, 0.0f);
        unit.AddHP(SchoolTools::FloorToInt(static_cast<float>(points) * rate), skillId);
    }
}

void DamageCompent::RefreshAura() { parts->auras.RestartTimers(); }
} // namespace Game
