#include "combat/damage/BreakState.h"

// Initialises the member unit from the parameter unit; the other arguments are unused.
Game::BreakState::BreakState(DamageCompent& unit, int, const MonsterTemplateInfo&) : unit(unit) {}
