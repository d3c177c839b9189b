/*
 * Defines the choice dialog of a fight; ShowChoices ends in NOT_BUILT without calling ShowTitle or
 * ShowOption.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/notices/UI_FightChoices.h"

// The option texts and callbacks come in separate vectors. Their lengths are not compared and no
// callback is run or kept.
auto Game::UI_FightChoices::ShowChoices(const std::vector<std::string>&, const std::vector<Engine::Callback<void()>>&,
                                        const std::string&, const std::string&) -> void {
    NOT_BUILT("ShowChoices");
}

auto Game::UI_FightChoices::OnReset() -> void { NOT_BUILT("OnReset"); }

auto Game::UI_FightChoices::Created() -> void { NOT_BUILT("Created"); }

auto Game::UI_FightChoices::ShowTitle(const std::string&, const std::string&) -> void { NOT_BUILT("ShowTitle"); }

auto Game::UI_FightChoices::ShowOption(unsigned long, const std::string&, const Engine::Callback<void()>&) -> void {
    NOT_BUILT("ShowOption");
}
