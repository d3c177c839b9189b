/*
 * Registers Game::KillingSkill; Cast reports itself through NOT_BUILT, then returns false.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/monsters/KillingSkill.h"

REGISTER(Game::KillingSkill)

auto Game::KillingSkill::Cast(int, Game::DamageCompent*, bool) -> bool {
    NOT_BUILT("Cast");
    return {};
}
