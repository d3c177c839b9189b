/*
 * Registers the skill record types and defines three of their members: SetNextIndx changes neither
 * the record nor the unit passed in, while Name and Desc return empty strings.
 */
#include "combat/skills/SkillRecords.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(SkillInfo)
REGISTER(FHealthRange)
REGISTER(FSkillStageInfo)
REGISTER(FakeMotionInfo)
REGISTER(CameraShakeInfo)
REGISTER(Game::MaskAttribute)
REGISTER(Game::TaskVar)

auto CastMulSKillInfo::SetNextIndx(Game::DamageCompent&) -> void { NOT_BUILT("SetNextIndx"); }

auto Game::MaskAttribute::Name() const -> std::basic_string<char> {
    NOT_BUILT("Name");
    return {};
}

auto Game::MaskAttribute::Desc() const -> std::basic_string<char> {
    NOT_BUILT("Desc");
    return {};
}
