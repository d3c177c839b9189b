/*
 * Registers Game::SkillCDDebuger and defines its methods, whose bodies consist of a NOT_BUILT call
 * with their own name. No flag is stored and no cooldown is changed, so the methods can run in
 * whatever order.
 */
#include "combat/skills/SkillCDDebuger.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::SkillCDDebuger)

auto Game::SkillCDDebuger::SetShortCD(bool) -> void { NOT_BUILT("SetShortCD"); }

auto Game::SkillCDDebuger::ClearSkillCD() -> void { NOT_BUILT("ClearSkillCD"); }

auto Game::SkillCDDebuger::SetIsDebug(bool) -> void { NOT_BUILT("SetIsDebug"); }

// Both TouchSkillCD overloads pass the same text to NOT_BUILT, so that text does not tell which
// one ran. The same holds for ClearSkillCD.
auto Game::SkillCDDebuger::TouchSkillCD() -> void { NOT_BUILT("TouchSkillCD"); }

auto Game::SkillCDDebuger::TouchSkillCD(bool) -> void { NOT_BUILT("TouchSkillCD"); }

auto Game::SkillCDDebuger::ClearSkillCD(bool) -> void { NOT_BUILT("ClearSkillCD"); }

auto Game::SkillCDDebuger::Created() -> void { NOT_BUILT("Created"); }

auto Game::SkillCDDebuger::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::SkillCDDebuger::Deal(Game::TeamFighting&, bool) -> void { NOT_BUILT("Deal"); }

auto Game::SkillCDDebuger::Announce() -> void { NOT_BUILT("Announce"); }
