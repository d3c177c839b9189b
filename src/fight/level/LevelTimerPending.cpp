/*
 * Registers LevelTimer and supplies its method bodies, which pass their name to NOT_BUILT and keep
 * no callback.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/level/LevelTimer.h"

REGISTER(Game::LevelTimer)

auto Game::LevelTimer::Add(float, const Engine::Callback<void()>&) -> unsigned int {
    NOT_BUILT("Add");
    return {};
}

auto Game::LevelTimer::Add(float, float, const Engine::Callback<void()>&) -> unsigned int {
    NOT_BUILT("Add");
    // Both Add overloads return 0, so two calls cannot be told apart by their result.
    return {};
}

auto Game::LevelTimer::Delete(unsigned int) -> void { NOT_BUILT("Delete"); }

auto Game::LevelTimer::ClearAll() -> void { NOT_BUILT("ClearAll"); }

auto Game::LevelTimer::OnFixedUpdate() -> void { NOT_BUILT("OnFixedUpdate"); }
