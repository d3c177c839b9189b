/*
 * Defines accessors of Game::FightSkillMagic that pass their own name to NOT_BUILT and then, where
 * a result is due, return a value-initialised one. They read neither their arguments nor the
 * SkillId and Level set by the constructor, so the answer is the same for two different skills.
 * They do not call one another and share no state, so the order of calls makes no difference.
 */
#include "combat/skills/FightSkillMagic.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

// A span owns no memory, so whatever backs it must outlive the caller's use of it. The empty span
// has size 0, and indexing it is undefined; check the size first.
auto Game::FightSkillMagic::Values(int) const -> std::span<const int> {
    NOT_BUILT("Values");
    return {};
}

// The result is a plain int, so a 0 that means "no value" cannot be told from a 0 that was stored.
auto Game::FightSkillMagic::Value(int, unsigned long, int) const -> int {
    NOT_BUILT("Value");
    return {};
}

auto Game::FightSkillMagic::GetWeaponDamagePower() const -> float {
    NOT_BUILT("GetWeaponDamagePower");
    return {};
}

auto Game::FightSkillMagic::CDTime() const -> float {
    NOT_BUILT("CDTime");
    return {};
}

auto Game::FightSkillMagic::GetDamageTimeLimit() const -> float {
    NOT_BUILT("GetDamageTimeLimit");
    return {};
}

auto Game::FightSkillMagic::GetDamageAnimTime() const -> float {
    NOT_BUILT("GetDamageAnimTime");
    return {};
}

// The braces produce std::nullopt, not a default CastMulSKillInfo inside the optional. Test the
// result before dereferencing it.
auto Game::FightSkillMagic::GetCastMulSKillInfo(const Game::DamageCompent*, const Engine::Ref<SchoolBaseController>&,
                                                std::optional<Engine::Vec3>) const -> std::optional<CastMulSKillInfo> {
    NOT_BUILT("GetCastMulSKillInfo");
    return {};
}

auto Game::FightSkillMagic::CheckCastLimit(const Game::DamageCompent&) const -> bool {
    NOT_BUILT("CheckCastLimit");
    return {};
}

// Value-initialising the struct sets plain members to zero instead of leaving them indeterminate,
// unless the type supplies defaults of its own.
auto Game::FightSkillMagic::GetBulletScatter() const -> Game::FightSkillMagic::Scatter {
    NOT_BUILT("GetBulletScatter");
    return {};
}

auto Game::FightSkillMagic::GetBulletPieringInfo() const -> Game::FightSkillMagic::Piercing {
    NOT_BUILT("GetBulletPieringInfo");
    return {};
}

auto Game::FightSkillMagic::GetBulletPieringCrit() const -> Game::FightSkillMagic::PiercingCrit {
    NOT_BUILT("GetBulletPieringCrit");
    return {};
}

auto Game::FightSkillMagic::GetBlackBulletInfo() const -> Game::FightSkillMagic::BlackHole {
    NOT_BUILT("GetBlackBulletInfo");
    return {};
}

auto Game::FightSkillMagic::GetGrowBulletInfo() const -> Game::FightSkillMagic::Growth {
    NOT_BUILT("GetGrowBulletInfo");
    return {};
}

auto Game::FightSkillMagic::GetEnergyShieldHPRate() const -> float {
    NOT_BUILT("GetEnergyShieldHPRate");
    return {};
}

auto Game::FightSkillMagic::CheckBulletDestroySkillCanCast() const -> bool {
    NOT_BUILT("CheckBulletDestroySkillCanCast");
    return {};
}

// The bullet arrives by mutable reference, but it is left exactly as the caller passed it.
auto Game::FightSkillMagic::CheckRoundBullet(Game::SchoolBulletBase&) const -> void { NOT_BUILT("CheckRoundBullet"); }
