/*
 * Passes names to NOT_BUILT; the constructor keeps no reference to its unit.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/units/DamageOnline.h"

auto Online::DamageOnline::OnUpdate() -> void { NOT_BUILT("OnUpdate"); }

Online::DamageOnline::DamageOnline(Game::DamageCompent&) { NOT_BUILT("DamageOnline"); }
