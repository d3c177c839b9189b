/*
 * Passes the name of each pose and animation method to NOT_BUILT. The arguments stay unread, and
 * no record, name list or key table changes. The signatures spell out the types behind the
 * aliases: std::basic_string_view<char> is std::string_view, and unsigned char and unsigned short
 * stand where PoseRecords.cpp has std::uint8_t and std::uint16_t.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/units/PoseRecords.h"

auto Online::DamageStatusMoveDir::Update(Engine::Vec3) -> void { NOT_BUILT("Update"); }

auto Online::DamageStatusAttackDir::Update(std::optional<Engine::Vec3>) -> void { NOT_BUILT("Update"); }

auto Online::DamageStatusAttackDir::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::DamageStatusPosition::Update(Engine::Vec3) -> void { NOT_BUILT("Update"); }

auto Online::DamageStatusPosition::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::DamageStatusRotation::TryUpdate(Engine::Rotation) -> void { NOT_BUILT("TryUpdate"); }

auto Online::DamageStatusRandom::Update(int) -> void { NOT_BUILT("Update"); }

auto Online::DamageStatusTarget::Update(unsigned short, unsigned short) -> void { NOT_BUILT("Update"); }

auto Online::DamageStatusTarget::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::DamageStatusMosPosAndAnim::Init() -> void { NOT_BUILT("Init"); }

auto Online::DamageStatusMosPosAndAnim::GetKey(std::basic_string_view<char>) -> unsigned char {
    NOT_BUILT("GetKey");
    // Yields 0, the key by which the animator updates recognise an unknown name and return early.
    return {};
}

auto Online::DamageStatusMosPosAndAnim::GetName(unsigned char) -> std::basic_string<char> {
    NOT_BUILT("GetName");
    // Yields an empty name, the same answer as for a key outside the list.
    return {};
}

auto Online::DamageStatusMosPosAndAnim::UpdatePos(Engine::Vec3, Engine::Vec3) -> void { NOT_BUILT("UpdatePos"); }

auto Online::DamageStatusMosPosAndAnim::UpdateAnim(std::basic_string_view<char>, int, float) -> void {
    NOT_BUILT("UpdateAnim");
}

auto Online::DamageStatusMosPosAndAnim::UpdateInt(std::basic_string_view<char>, int) -> void { NOT_BUILT("UpdateInt"); }

auto Online::DamageStatusMosPosAndAnim::UpdateBool(std::basic_string_view<char>, bool) -> void {
    NOT_BUILT("UpdateBool");
}

auto Online::DamageStatusMosPosAndAnim::UpdateFloat(std::basic_string_view<char>, float) -> void {
    NOT_BUILT("UpdateFloat");
}

auto Online::DamageStatusMosPosAndAnim::UpdateTrigger(std::basic_string_view<char>) -> void {
    NOT_BUILT("UpdateTrigger");
}

auto Online::DamageStatusMosPosAndAnim::UpdateSpeed(float) -> void { NOT_BUILT("UpdateSpeed"); }

auto Online::DamageStatusMosPosAndAnim::SlerpMove() -> void { NOT_BUILT("SlerpMove"); }

auto Online::DamageStatusMosPosAndAnim::Entry(Online::DamageStatusMosPosAndAnim::AnimType, unsigned char)
    -> Online::DamageStatusMosPosAndAnim::AnimInfo& {
    NOT_BUILT("Entry");
    // The return type is a reference, so there is no {} to fall back on: it would need an existing
    // entry to refer to. Throwing ends the function without one, and callers must expect
    // std::logic_error if NOT_BUILT lets control get this far.
    throw std::logic_error("Online::DamageStatusMosPosAndAnim::Entry is not built");
}

auto Online::DamageStatusMosPosAndAnim::Stamp(Online::DamageStatusMosPosAndAnim::AnimInfo&) -> void {
    NOT_BUILT("Stamp");
}
