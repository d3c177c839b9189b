/*
 * Brings what a buff or item skill has done to a unit in line with what is wanted. Set stores the
 * wish, and Refresh ends the old state and begins the new one until both agree. A unit that has
 * left is due an empty state, but the wish is kept for its return.
 */
#include "game/combat/buffs/LastingEffect.h"
#include "engine/io/Log.h"
#include "game/combat/buffs/KNpcAttribModifyFunc.h"
#include "game/combat/damage/ScopedValue.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/FightSkillMagic.h"

namespace Game {
void LastingEffect::Set(DamageCompent& unit, State state) {
    wanted = std::move(state);
    Refresh(unit);
}

void LastingEffect::Refresh(DamageCompent& unit) {
    // If a handler sets 3 stacks while 2 are being applied, this nested call returns, and the
    // outer loop then ends the 2 and begins the 3.
    if (isChanging) return;

    const ScopedValue changing(isChanging, true);
    const auto due = [&] { return unit.Parts().hasLeft ? State() : wanted; };
    while (!IsUpToDate(due())) {
        Run(unit, std::exchange(applied, {}), /*isEnd=*/true);
        applied = due();
        Run(unit, applied, /*isEnd=*/false);
    }
}

bool LastingEffect::IsUpToDate(const State& due) const {
    if (!applied.skill || !due.skill) return applied.skill == due.skill;
    return applied.skill == due.skill && applied.stacks == due.stacks && applied.source == due.source;
}

void LastingEffect::Run(DamageCompent& unit, const State& state, bool isEnd) {
    if (!state.skill) return;

    const auto launcher = state.launcher.lock();
    for (const auto& [magicId, attribute] : state.skill->WholeMagic) {
        // Relies on the weapon ids being contiguous in the enum.
        const bool isWeaponOwn = magicId >= magic_Weapon_AddDodgeRate && magicId <= magic_Weapon_AntiCritDamage;
        if (state.source == Source::WeaponOnly && !isWeaponOwn) continue;

        // One failing handler must not leave the others half applied.
        const MagicUse use{
            launcher.get(), unit, *state.skill, attribute, state.stacks, isEnd, state.source != Source::Buff};
        Engine::Log::Guard("a magic attribute", [&] { KNpcAttribModifyFunc::ApplyLasting(use); });
    }
}
} // namespace Game
