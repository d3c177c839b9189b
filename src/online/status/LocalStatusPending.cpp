/*
 * Defines the methods of LocalStatus and its records with bodies that pass the method's name to
 * NOT_BUILT. They store no input, raise no version and touch neither team nor player. The text
 * holds only the method, so the many Update and Exec bodies of different records read alike.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/status/LocalStatus.h"

auto Online::LocalRecord::Player() const -> Online::RoomPlayer& {
    NOT_BUILT("Player");
    // The method returns a reference, for which there is no empty value to hand back, so its last
    // statement throws instead.
    throw std::logic_error("Online::LocalRecord::Player is not built");
}

auto Online::LocalStatusMoveDir::Update(Engine::Vec3) -> void { NOT_BUILT("Update"); }

auto Online::LocalStatusMoveDir::Exec() -> void { NOT_BUILT("Exec"); }

auto Online::LocalStatusAttackDir::Update(Engine::Vec3, bool) -> void { NOT_BUILT("Update"); }

auto Online::LocalStatusAttackDir::Exec() -> void { NOT_BUILT("Exec"); }

auto Online::LocalStatusAttackDir::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::LocalStatusAutoController::Update(bool) -> void { NOT_BUILT("Update"); }

auto Online::LocalStatusAutoController::ForceUpdate(bool) -> void { NOT_BUILT("ForceUpdate"); }

auto Online::LocalStatusAutoController::Exec() -> void { NOT_BUILT("Exec"); }

auto Online::LocalStatusAutoSkill::Update(unsigned int) -> void { NOT_BUILT("Update"); }

auto Online::LocalStatusAutoSkill::Exec() -> void { NOT_BUILT("Exec"); }

auto Online::LocalStatusStillAutoAttackAim::Update(bool) -> void { NOT_BUILT("Update"); }

auto Online::LocalStatusStillAutoAttackAim::Exec() -> void { NOT_BUILT("Exec"); }

auto Online::LocalStatusBaseInfo::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::LocalStatusCastSkill::Update(Engine::Vec2, int, int, float, Engine::Vec2, int) -> void {
    NOT_BUILT("Update");
}

auto Online::LocalStatusCastSkill::Cast(int, Engine::Vec2, int, float, Engine::Vec2, int,
                                        std::shared_ptr<Online::RoomPlayer>) -> bool {
    NOT_BUILT("Cast");
    // Empty braces make the bool false, the same answer Cast gives when nothing was cast.
    return {};
}

auto Online::LocalStatusCastSkill::RemoveHasSyncSkill() -> void { NOT_BUILT("RemoveHasSyncSkill"); }

auto Online::LocalStatusCastSkill::Predict(Online::LocalStatusCastSkill::SkillInfo) -> void { NOT_BUILT("Predict"); }

auto Online::LocalStatusSkipCG::Update(int) -> void { NOT_BUILT("Update"); }

auto Online::LocalStatusMovePos::Update(Engine::Vec3) -> void { NOT_BUILT("Update"); }

auto Online::LocalStatusMovePos::Exec() -> void { NOT_BUILT("Exec"); }

auto Online::LocalStatusSendEmotion::Update(int) -> void { NOT_BUILT("Update"); }

// The owner is unnamed and not kept, and no records are created; only the type bound reaches the
// base.
Online::LocalStatus::LocalStatus(std::weak_ptr<Online::RoomPlayer>) : StatusEntity(LocalStatusType::Max) {}

auto Online::LocalStatus::GetOwnerIndex() const -> unsigned short {
    NOT_BUILT("GetOwnerIndex");
    // Empty braces make the index 0.
    return {};
}
