/*
 * Sets up the StatusEntity base with DamageStatusType::Max; the other methods pass their names to
 * NOT_BUILT.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/units/DamageStatus.h"

Online::DamageStatus::DamageStatus() : StatusEntity(DamageStatusType::Max) {}

auto Online::DamageStatus::Init(const std::shared_ptr<Game::DamageCompent>&) -> void { NOT_BUILT("Init"); }

auto Online::DamageStatus::GetOwnerIndex() const -> unsigned short {
    NOT_BUILT("GetOwnerIndex");
    // Gives 0 if control returns.
    return {};
}
