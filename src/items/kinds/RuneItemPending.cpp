/*
 * Defines members of RuneItem that hand their name to NOT_BUILT and return the default of their
 * type. No level or skill is looked at, so current and next values are alike. Methods without a
 * result leave the rune unchanged.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "items/kinds/RuneItem.h"

auto Game::RuneItem::TemplateInfo() const -> std::shared_ptr<Game::RuneTemplateInfo> {
    NOT_BUILT("TemplateInfo");
    return {};
}

auto Game::RuneItem::NeedExp() const -> int {
    NOT_BUILT("NeedExp");
    return {};
}

auto Game::RuneItem::AddHp() const -> int {
    NOT_BUILT("AddHp");
    return {};
}

auto Game::RuneItem::AttackDamage() const -> int {
    NOT_BUILT("AttackDamage");
    return {};
}

auto Game::RuneItem::Defense() const -> int {
    NOT_BUILT("Defense");
    return {};
}

auto Game::RuneItem::Shield() const -> int {
    NOT_BUILT("Shield");
    return {};
}

// Both this and AddHp give 0, so a gain worked out as next less current is 0 as well.
auto Game::RuneItem::GetNextHp() const -> int {
    NOT_BUILT("GetNextHp");
    return {};
}

auto Game::RuneItem::GetNextAttackDamage() const -> int {
    NOT_BUILT("GetNextAttackDamage");
    return {};
}

auto Game::RuneItem::GetNextDefense() const -> int {
    NOT_BUILT("GetNextDefense");
    return {};
}

auto Game::RuneItem::GetNextShield() const -> int {
    NOT_BUILT("GetNextShield");
    return {};
}

auto Game::RuneItem::GetBreakEffect() const -> int {
    NOT_BUILT("GetBreakEffect");
    return {};
}

auto Game::RuneItem::UseRuneSkill(int, int) -> void { NOT_BUILT("UseRuneSkill"); }

auto Game::RuneItem::RuneSkillGoIntoEffect() -> void { NOT_BUILT("RuneSkillGoIntoEffect"); }

// The result belongs in the first argument, as the method is const and returns nothing. It is left
// as the caller passed it.
auto Game::RuneItem::SetRuneMagic(Game::RuneItem::TRuneMagic&, const std::shared_ptr<Game::RuneSkillInfo>&) const
    -> void {
    NOT_BUILT("SetRuneMagic");
}

// Returns a default TRuneMagic by value and doesn't go through SetRuneMagic.
auto Game::RuneItem::GetRuneSkillInfo(int) const -> Game::RuneItem::TRuneMagic {
    NOT_BUILT("GetRuneSkillInfo");
    return {};
}

auto Game::RuneItem::GetRuneBreakLevelSkillInfo(int, int) const -> Game::RuneItem::TRuneMagic {
    NOT_BUILT("GetRuneBreakLevelSkillInfo");
    return {};
}

// Reads neither the list nor the index, so no index is out of range here.
auto Game::RuneItem::GetAttributeValue(const std::vector<int>&, int, Game::CardBreakEffect::Statistic) const -> int {
    NOT_BUILT("GetAttributeValue");
    return {};
}
