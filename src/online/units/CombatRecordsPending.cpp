/*
 * Passes the name of each combat record method to NOT_BUILT and leaves its arguments unread.
 * Nothing here gives a record a new version, changes a girl's skills or frees an effect.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/units/CombatRecords.h"

auto Online::DamageStatusBreak::Update(float, bool) -> void { NOT_BUILT("Update"); }

auto Online::DamageStatusBreak::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::DamageStatusSkills::Add(int) -> void { NOT_BUILT("Add"); }

auto Online::DamageStatusSkills::SetSkill(int) -> void { NOT_BUILT("SetSkill"); }

// The parameter is spelled unsigned short where CombatRecords.cpp writes std::uint16_t; both name
// one type on the usual platforms.
auto Online::DamageStatusSpecialState::Update(emSpecialState, float, int, unsigned short) -> void {
    NOT_BUILT("Update");
}

auto Online::DamageStatusRevive::Update(Online::ReviveState, float, float) -> void { NOT_BUILT("Update"); }

auto Online::DamageStatusRevive::OnDeath() -> void { NOT_BUILT("OnDeath"); }

auto Online::DamageStatusRevive::OnRevive() -> void { NOT_BUILT("OnRevive"); }

auto Online::DamageStatusRevive::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::DamageStatusRevive::ClearReviveEffect(SchoolPlayerController&) -> void { NOT_BUILT("ClearReviveEffect"); }

auto Online::DamageStatusRevive::ClearDeadEffect(SchoolPlayerController&) -> void { NOT_BUILT("ClearDeadEffect"); }

auto Online::DamageStatusRevive::ClearPlayerAllEffect() -> void { NOT_BUILT("ClearPlayerAllEffect"); }
