/*
 * Registers SkillData and defines its skill queries, which pass their name to NOT_BUILT and return
 * a value-initialised result. No query looks at the id, level or enchantment map it is given, so a
 * known skill and an unknown one get the same answer. The tests call several of these through the
 * class name without an object, so those hold no per-instance state.
 */
#include "combat/skills/SkillData.h"
#include "combat/units/SchoolBaseController.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(SkillData)

auto SkillData::GetSkillName(int) -> std::basic_string<char> {
    NOT_BUILT("GetSkillName");
    return {};
}

// The map is taken by const reference and cannot be altered through it. The optional string lets a
// caller distinguish "not given" from an empty text.
auto SkillData::GetSkillDescription(int, int, const std::map<int, int>&, bool, std::optional<std::string>)
    -> std::basic_string<char> {
    NOT_BUILT("GetSkillDescription");
    return {};
}

auto SkillData::GetSkillDescriptionBySkill(int, int, const std::map<int, int>&, bool) -> std::basic_string<char> {
    NOT_BUILT("GetSkillDescriptionBySkill");
    return {};
}

auto SkillData::PreviewSkillDescription(int, int, int, const std::map<int, int>&) -> std::basic_string<char> {
    NOT_BUILT("PreviewSkillDescription");
    return {};
}

auto SkillData::GetSkillClassName(int) -> std::basic_string<char> {
    NOT_BUILT("GetSkillClassName");
    return {};
}

auto SkillData::GetSkillAnimStateName(int) -> std::basic_string<char> {
    NOT_BUILT("GetSkillAnimStateName");
    return {};
}

auto SkillData::GetSkillIcon(int) -> std::basic_string<char> {
    NOT_BUILT("GetSkillIcon");
    return {};
}

auto SkillData::GetSkillBuffIcon(int) -> std::basic_string<char> {
    NOT_BUILT("GetSkillBuffIcon");
    return {};
}

// Value-initialising an enum gives the value 0, whether or not an enumerator has that value, so a
// switch on the result needs to cope with it.
auto SkillData::GetSkillValidType(int) -> emSkillValidType {
    NOT_BUILT("GetSkillValidType");
    return {};
}

auto SkillData::GetSkillSP(int) -> int {
    NOT_BUILT("GetSkillSP");
    return {};
}

auto SkillData::GetSkillUseCount(int) -> int {
    NOT_BUILT("GetSkillUseCount");
    return {};
}

// The controller is a raw pointer and so may be null; it is borrowed and not owned. The tests also
// call this without the last two arguments, so both have defaults.
auto SkillData::GetSkillCD(int, int, SchoolBaseController*, bool) -> float {
    NOT_BUILT("GetSkillCD");
    return {};
}

auto SkillData::GetSkillDistance(int, int) -> float {
    NOT_BUILT("GetSkillDistance");
    return {};
}

auto SkillData::GetSkillHitDistance(int, int) -> float {
    NOT_BUILT("GetSkillHitDistance");
    return {};
}

auto SkillData::GetSkillAngle(int, int) -> int {
    NOT_BUILT("GetSkillAngle");
    return {};
}

auto SkillData::GetSkillPower(int, int, bool) -> float {
    NOT_BUILT("GetSkillPower");
    return {};
}

// A count of 0 makes a loop over the bullets run no times, and a spread angle divided by it would
// be a division by zero.
auto SkillData::GetScatterBulletNum(int, int) -> int {
    NOT_BUILT("GetScatterBulletNum");
    return {};
}

auto SkillData::GetBulletLifeTime(int) -> float {
    NOT_BUILT("GetBulletLifeTime");
    return {};
}

auto SkillData::GetBulletLimitNum(int) -> int {
    NOT_BUILT("GetBulletLimitNum");
    return {};
}

// The result is 0 and not the first argument, so a caller that assigns it back over its hit points
// loses the old value.
auto SkillData::GetHpWithSkills(int, const std::vector<SkillInfo>&) -> int {
    NOT_BUILT("GetHpWithSkills");
    return {};
}

auto SkillData::CompareMagic(int, int, int, int) -> int {
    NOT_BUILT("CompareMagic");
    return {};
}

// The list is an in-out parameter and there is no return value, so a caller learns the outcome by
// looking at the list. Here it keeps its contents.
auto SkillData::CompareExSkill(std::vector<SkillInfo>&, int, int) -> void { NOT_BUILT("CompareExSkill"); }

// The two outputs are pointers, not references, so null is a possible argument for either. Neither
// is written, and a vector that already holds entries keeps them.
auto SkillData::GetSkillPrefabList(int, std::vector<std::string>*, std::vector<int>*) -> void {
    NOT_BUILT("GetSkillPrefabList");
}

auto SkillData::GetMaskAttribute(int) -> std::shared_ptr<Game::MaskAttribute> {
    NOT_BUILT("GetMaskAttribute");
    return {};
}

auto SkillData::GetNpcDeathEFF(int, emAttributeType) -> std::basic_string<char> {
    NOT_BUILT("GetNpcDeathEFF");
    return {};
}

auto SkillData::GetNpcDeathAudio(int, emAttributeType) -> std::basic_string<char> {
    NOT_BUILT("GetNpcDeathAudio");
    return {};
}

// Returns a vector by value, so the caller owns the numbers and must check for an empty list
// before taking the first.
auto SkillData::GetEvadeCD() -> std::vector<float> {
    NOT_BUILT("GetEvadeCD");
    return {};
}
