/*
 * Hands the name of each player status method to NOT_BUILT and does no other work there, so these
 * bodies read and change no record fields. The PlayerStatus constructor differs: it only sets up
 * its StatusEntity base.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/status/PlayerStatus.h"

auto Online::PlayerStatusShield::Update(float, int) -> void { NOT_BUILT("Update"); }

auto Online::PlayerStatusShield::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::PlayerStatusCastSkillResult::Update(int, int, Engine::Vec2, float, Engine::Vec2, int, bool, bool) -> void {
    NOT_BUILT("Update");
}

auto Online::PlayerStatusECJump::Update(bool, Engine::Vec3, float, float, int) -> void { NOT_BUILT("Update"); }

auto Online::PlayerStatusECJump::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::PlayerStatusCD::Update(int, float, int, int, int) -> void { NOT_BUILT("Update"); }

auto Online::PlayerStatusExp::Update(unsigned char, unsigned short) -> void { NOT_BUILT("Update"); }

auto Online::PlayerStatusExp::SetWeaponIdx(unsigned char) -> void { NOT_BUILT("SetWeaponIdx"); }

auto Online::PlayerStatusExp::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::PlayerStatusEmotion::Update(short) -> void { NOT_BUILT("Update"); }

auto Online::PlayerStatusEmotion::Reset() -> void { NOT_BUILT("Reset"); }

// Passes Max from the player's own slot enumeration, as RoomStatus does with RoomStatusType, but
// creates no records here.
Online::PlayerStatus::PlayerStatus(std::weak_ptr<Online::RoomPlayer>) : StatusEntity(PlayerStatusType::Max) {}

auto Online::PlayerStatus::GetOwnerIndex() const -> unsigned short {
    NOT_BUILT("GetOwnerIndex");
    // Satisfies the return type with 0 if NOT_BUILT hands control back.
    return {};
}
