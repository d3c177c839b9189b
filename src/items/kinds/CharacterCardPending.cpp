/*
 * Defines members of CharacterCard that each hand their name to NOT_BUILT and leave the card as it
 * is. Getters then return the default of their type: 0, a null pointer or an empty list. None of
 * them calls another, so a refresh or an added effect changes no later reading.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "items/kinds/CharacterCard.h"

auto Game::CharacterCard::Init(unsigned int, unsigned int, unsigned int, unsigned int) -> void { NOT_BUILT("Init"); }

auto Game::CharacterCard::RefreshLevelInfo() -> void { NOT_BUILT("RefreshLevelInfo"); }

// The map is lent as const and not kept, so a later change to it by the caller has no effect on
// the card.
auto Game::CharacterCard::UseEquipMagic(int, int, const std::map<int, int>&) -> void { NOT_BUILT("UseEquipMagic"); }

auto Game::CharacterCard::TemplateInfo() const -> std::shared_ptr<Game::CharacterCardItemBaseInfo> {
    NOT_BUILT("TemplateInfo");
    return {};
}

auto Game::CharacterCard::Attack() const -> int {
    NOT_BUILT("Attack");
    return {};
}

auto Game::CharacterCard::Hp() const -> int {
    NOT_BUILT("Hp");
    return {};
}

auto Game::CharacterCard::TacticalSkill() const -> int {
    NOT_BUILT("TacticalSkill");
    return {};
}

auto Game::CharacterCard::PassiveSkill1() const -> int {
    NOT_BUILT("PassiveSkill1");
    return {};
}

auto Game::CharacterCard::PassiveSkill2() const -> int {
    NOT_BUILT("PassiveSkill2");
    return {};
}

auto Game::CharacterCard::ResistanceSkill() const -> int {
    NOT_BUILT("ResistanceSkill");
    return {};
}

// A list, where the neighbouring skill getters return one int. Empty here, while those give 0, so
// callers need a different test for each.
auto Game::CharacterCard::CaptainSkill() const -> std::vector<int> {
    NOT_BUILT("CaptainSkill");
    return {};
}

auto Game::CharacterCard::SubsidiarySkill() const -> int {
    NOT_BUILT("SubsidiarySkill");
    return {};
}

auto Game::CharacterCard::SubsidiarySkillLevel() const -> int {
    NOT_BUILT("SubsidiarySkillLevel");
    return {};
}

auto Game::CharacterCard::GetRefitSkill(int) const -> int {
    NOT_BUILT("GetRefitSkill");
    return {};
}

auto Game::CharacterCard::GetRefitSubsidiarySkill() const -> std::vector<int> {
    NOT_BUILT("GetRefitSubsidiarySkill");
    return {};
}

auto Game::CharacterCard::GetRefitBuff() const -> std::vector<int> {
    NOT_BUILT("GetRefitBuff");
    return {};
}

auto Game::CharacterCard::GetTotalSkillLevel() const -> int {
    NOT_BUILT("GetTotalSkillLevel");
    return {};
}

auto Game::CharacterCard::Skill_ZDL() const -> int {
    NOT_BUILT("Skill_ZDL");
    return {};
}

// Not computed from Skill_ZDL; both are a plain 0.
auto Game::CharacterCard::UI_ZDL() const -> int {
    NOT_BUILT("UI_ZDL");
    return {};
}

// A span is only a view of the caller's numbers and must not be stored beyond the call.
auto Game::CharacterCard::Statistics::Add(std::span<const int>) -> void { NOT_BUILT("Add"); }

auto Game::CharacterCard::AddBreakEffect(int, int) -> void { NOT_BUILT("AddBreakEffect"); }

auto Game::CharacterCard::AddRefitAttr() -> void { NOT_BUILT("AddRefitAttr"); }

// The outer list is empty, so there is no inner list to read either.
auto Game::CharacterCard::DoneRefitSteps() const -> std::vector<std::vector<int>> {
    NOT_BUILT("DoneRefitSteps");
    return {};
}

// The return type fixes no length: the list has no elements here, not two, so check the size
// before reading both halves.
auto Game::CharacterCard::SubsidiaryPair() const -> std::vector<int> {
    NOT_BUILT("SubsidiaryPair");
    return {};
}
