/*
 * Defines the BreakState methods as markers that alter no break value. BreakDown, BeginRecovery
 * and Refill do not lead into each other, and FixedUpdate advances no timer.
 */
#include "combat/damage/BreakState.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::BreakState)

auto Game::BreakState::BreakReduce(float, Game::DamageCompent*, int) -> bool {
    // The amount is not subtracted from anything, and false is returned even for a large
    // reduction.
    NOT_BUILT("BreakReduce");
    return {};
}

auto Game::BreakState::BreakRecoverByRate(float) -> void { NOT_BUILT("BreakRecoverByRate"); }

auto Game::BreakState::FixedUpdate(float) -> void { NOT_BUILT("FixedUpdate"); }

auto Game::BreakState::addBreakRate() const -> float {
    // Zero added to a rate leaves it alone, but used as a factor it cancels the whole product.
    NOT_BUILT("addBreakRate");
    return {};
}

auto Game::BreakState::BreakDown(Game::DamageCompent&) -> void { NOT_BUILT("BreakDown"); }

auto Game::BreakState::BeginRecovery() -> void { NOT_BUILT("BeginRecovery"); }

auto Game::BreakState::Refill() -> void { NOT_BUILT("Refill"); }

auto Game::BreakState::Report() const -> void { NOT_BUILT("Report"); }
