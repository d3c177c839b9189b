/*
 * Defines the Game::SkillEffectFilter members for effect counting and name checks. Most pass their
 * name to NOT_BUILT and return 0 or false; adding or removing an effect stores nothing, so the
 * counts read the same before and after. ins and Count return references and end in an exception,
 * so code that goes through ins receives no filter object.
 */
#include "combat/skills/SkillEffectFilter.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::SkillEffectFilter::ins() -> Game::SkillEffectFilter& {
    NOT_BUILT("ins");
    // A reference must refer to an existing object, so there is no empty value to return as the
    // other methods do. Leaving through an exception is the defined way out.
    throw std::logic_error("Game::SkillEffectFilter::ins is not built");
}

auto Game::SkillEffectFilter::Reset() -> void { NOT_BUILT("Reset"); }

auto Game::SkillEffectFilter::SkillHandle(std::basic_string_view<char>) -> bool {
    NOT_BUILT("SkillHandle");
    return {};
}

auto Game::SkillEffectFilter::GetEffectCountNow() const -> int {
    NOT_BUILT("GetEffectCountNow");
    return {};
}

// A maximum of 0 makes a test such as "now < max" false, since 0 < 0 does not hold.
auto Game::SkillEffectFilter::GetEffectCountMax() const -> int {
    NOT_BUILT("GetEffectCountMax");
    return {};
}

auto Game::SkillEffectFilter::AddEffectCount() -> void { NOT_BUILT("AddEffectCount"); }

auto Game::SkillEffectFilter::DelEffectCount() -> void { NOT_BUILT("DelEffectCount"); }

auto Game::SkillEffectFilter::IsNotOptimizeContainsThis(std::basic_string_view<char>) const -> bool {
    NOT_BUILT("IsNotOptimizeContainsThis");
    return {};
}

auto Game::SkillEffectFilter::IsFilterContainsThis(std::basic_string_view<char>) const -> bool {
    NOT_BUILT("IsFilterContainsThis");
    return {};
}

auto Game::SkillEffectFilter::Show(std::basic_string_view<char>) -> void { NOT_BUILT("Show"); }

auto Game::SkillEffectFilter::Count() -> int& {
    NOT_BUILT("Count");
    // Count returns a mutable int&, which would let the caller change the counter in place. With
    // no int to refer to, it throws instead.
    throw std::logic_error("Game::SkillEffectFilter::Count is not built");
}
