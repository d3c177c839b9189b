/*
 * Registers two damage types and defines the ScratchComs constructor and destructor out of line,
 * after the headers they rely on.
 */
#include "combat/damage/DamageTypes.h"
#include "combat/units/SchoolBaseController.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(OnTakeDamageInfo)
REGISTER(Game::KUIBuffNode)

Game::ScratchComs::ScratchComs() {}

// The empty body still destroys the members, in reverse order of declaration, so their types must
// be complete at this point.
Game::ScratchComs::~ScratchComs() {}
