/*
 * Defines the cut-in pictures for skills and for switching girls. Each method ends in NOT_BUILT,
 * and the InitCutIn overloads do not pass on to Init or InitSwitchGirl.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/notices/UI_CutIn.h"

// The number of arguments selects the overload: one pointer for a skill, two for a switch. Null is
// accepted, as neither dereferences its arguments.
auto Game::UI_CutIn::InitCutIn(const Game::GirlSkillExpression*) -> void { NOT_BUILT("InitCutIn"); }

auto Game::UI_CutIn::InitCutIn(const Game::CharacterCard*, const Game::CharacterCard*) -> void {
    NOT_BUILT("InitCutIn");
}

auto Game::UI_CutIn::Init(const Game::GirlSkillExpression&) -> void { NOT_BUILT("Init"); }

auto Game::UI_CutIn::InitSwitchGirl(const Game::CharacterCard*, const Game::CharacterCard*) -> void {
    NOT_BUILT("InitSwitchGirl");
}

auto Game::UI_CutIn::Created() -> void { NOT_BUILT("Created"); }

auto Game::UI_CutIn::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::UI_CutIn::LateFrame() -> void { NOT_BUILT("LateFrame"); }

auto Game::UI_CutIn::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::UI_CutIn::SwitchPicture::Show(const Game::CharacterCard*) const -> std::basic_string<char> {
    NOT_BUILT("Show");
    // An empty string comes back for every card, including null.
    return {};
}

auto Game::UI_CutIn::CopyMaterials() -> void { NOT_BUILT("CopyMaterials"); }
