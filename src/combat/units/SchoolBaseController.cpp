/*
 * Gives a unit its damage component; make_shared needs the complete DamageCompent type, hence its
 * header.
 */
#include "combat/units/SchoolBaseController.h"
#include "combat/damage/DamageCompent.h"

// A second call replaces the component, and the former one is destroyed unless another shared_ptr
// holds it.
void SchoolBaseController::DamageCompentInit() { damageCom = std::make_shared<Game::DamageCompent>(); }
