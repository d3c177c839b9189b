/*
 * Registers the description types and defines the SkillDescription functions that produce skill
 * texts and values. They pass their name to NOT_BUILT and ignore their arguments, returning an
 * empty string, an empty vector, 0 or nullopt. No text built by one function feeds another, so
 * summary, preview and per-level calls are independent.
 */
#include "combat/skills/SkillDescription.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(SKillMagicDescription)
REGISTER(SkillDescription)

auto SkillDescription::GetName(int) -> std::basic_string<char> {
    NOT_BUILT("GetName");
    return {};
}

auto SkillDescription::GetDescription(int, int, const std::map<int, int>&, bool, std::optional<std::string>)
    -> std::basic_string<char> {
    NOT_BUILT("GetDescription");
    return {};
}

auto SkillDescription::GetDescriptionSum(int, int, const std::map<int, int>&, bool, std::optional<std::string>)
    -> std::basic_string<char> {
    NOT_BUILT("GetDescriptionSum");
    return {};
}

auto SkillDescription::GetDescriptionByLevel(int, int, const std::map<int, int>&, bool) -> std::basic_string<char> {
    NOT_BUILT("GetDescriptionByLevel");
    return {};
}

// Three ints stand side by side and the compiler cannot notice a swap, so check their order at the
// call against the declaration.
auto SkillDescription::PreviewSkillDescription(int, int, int, const std::map<int, int>&) -> std::basic_string<char> {
    NOT_BUILT("PreviewSkillDescription");
    return {};
}

auto SkillDescription::PreviewSkillDescriptionSum(int, int, int, const std::map<int, int>&) -> std::basic_string<char> {
    NOT_BUILT("PreviewSkillDescriptionSum");
    return {};
}

auto SkillDescription::GetDescValue(int, int) -> int {
    NOT_BUILT("GetDescValue");
    return {};
}

// The braces make an empty optional, not an optional holding an empty map. Test the optional
// itself before looking at the map's size.
auto SkillDescription::GetSkillMagicInfo(int, int, const std::map<int, int>&)
    -> std::optional<Engine::OrderedMap<int, SKillMagicDescription>> {
    NOT_BUILT("GetSkillMagicInfo");
    return {};
}

// The value is a bare int, and the first argument is what carries how it is to be read, so the two
// must be passed as a matching pair.
auto SkillDescription::MagicVal2String(emMagicDesType, int) -> std::basic_string<char> {
    NOT_BUILT("MagicVal2String");
    return {};
}

auto SkillDescription::GetSpstName(emSpecialState) -> std::basic_string<char> {
    NOT_BUILT("GetSpstName");
    return {};
}

auto SkillDescription::GetSpstNameForEditor(emSpecialState) -> std::basic_string<char> {
    NOT_BUILT("GetSpstNameForEditor");
    return {};
}

// An empty list comes back for whichever attribute is passed, so a loop over it does nothing,
// while taking its first element is undefined.
auto SkillDescription::GetRestraintInfoATK(emAttributeType) -> std::vector<std::basic_string<char>> {
    NOT_BUILT("GetRestraintInfoATK");
    return {};
}

auto SkillDescription::GetRestraintInfoDefence(emAttributeType) -> std::vector<std::basic_string<char>> {
    NOT_BUILT("GetRestraintInfoDefence");
    return {};
}
