/*
 * Defines three DamageEvent methods whose bodies only pass their own name to NOT_BUILT. The
 * parameters are unnamed, so the controller and the TeamFighting passed by reference are not
 * touched here.
 */
#include "combat/damage/DamageEvent.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::DamageEvent::DoAddSkillState(SchoolBaseController&, const std::string&, int, int) -> void {
    NOT_BUILT("DoAddSkillState");
}

auto Game::DamageEvent::RemoveSkillState(SchoolBaseController&, int) -> void { NOT_BUILT("RemoveSkillState"); }

auto Game::DamageEvent::RecoverEnergy(Game::TeamFighting&, float) -> void { NOT_BUILT("RecoverEnergy"); }
