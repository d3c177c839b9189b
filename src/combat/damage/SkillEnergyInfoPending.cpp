/*
 * Holds the energy and charge methods of SkillEnergyInfo, each of which only passes its name to
 * NOT_BUILT. The charging calls store nothing, so the two readers do not depend on an earlier
 * charge: they give zero if the macro lets control go on.
 */
#include "combat/damage/SkillEnergyInfo.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::SkillEnergyInfo::CurrEnergy() const -> int {
    NOT_BUILT("CurrEnergy");
    // Value-initialises the int to 0, the same number an empty gauge would show, so the result
    // alone cannot tell the two cases apart.
    return {};
}

auto Game::SkillEnergyInfo::EnergePre() -> float {
    NOT_BUILT("EnergePre");
    return {};
}

auto Game::SkillEnergyInfo::UseCharge(int) -> void { NOT_BUILT("UseCharge"); }

auto Game::SkillEnergyInfo::AddEnergy(int, float) -> void { NOT_BUILT("AddEnergy"); }

auto Game::SkillEnergyInfo::HitCharge(int, int) -> void { NOT_BUILT("HitCharge"); }

auto Game::SkillEnergyInfo::TimeCharge(float) -> void { NOT_BUILT("TimeCharge"); }

auto Game::SkillEnergyInfo::Add(int) -> void { NOT_BUILT("Add"); }
