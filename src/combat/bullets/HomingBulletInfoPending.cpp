/*
 * Defines how homing data is read from a row, queried and used for steering. Each function reports
 * its name through NOT_BUILT, and the queries then return false or default values.
 */
#include "combat/bullets/HomingBulletInfo.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

// The result is empty for any row, so callers must test it before use. The span only views the
// floats and does not own them.
auto Game::HomingBulletInfo::FromRow(std::span<const float>) -> std::optional<Game::HomingBulletInfo> {
    NOT_BUILT("FromRow");
    return {};
}

auto Game::HomingBulletInfo::HasBegun() const -> bool {
    NOT_BUILT("HasBegun");
    return {};
}

auto Game::HomingBulletInfo::HasLivingTarget() const -> bool {
    NOT_BUILT("HasLivingTarget");
    return {};
}

// The pointer is not stored, so the call adds no owner and HasLivingTarget stays false afterwards.
auto Game::HomingBulletInfo::SetTarget(const std::shared_ptr<Game::DamageCompent>&) -> void { NOT_BUILT("SetTarget"); }

// A default vector can't be told from a real position, so ask HasLivingTarget first.
auto Game::HomingBulletInfo::CurrTargetPosition() const -> Engine::Vec3 {
    NOT_BUILT("CurrTargetPosition");
    return {};
}

// The result is a default vector and not one of the vectors passed in, so it does not preserve the
// current course.
auto Game::HomingBulletInfo::Steer(Engine::Vec3, Engine::Vec3, float) -> Engine::Vec3 {
    NOT_BUILT("Steer");
    return {};
}
