/*
 * Defines CombatConstants::Read, which takes the IniFile as const and reads no key.
 */
#include "combat/skills/CombatConstants.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::CombatConstants::Read(const IniFile&) -> void { NOT_BUILT("Read"); }
