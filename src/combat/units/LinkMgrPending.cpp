/*
 * Registers SchoolEffLine and defines its frame step and the Game::LinkMgr operations on lines
 * between two units. They pass their name to NOT_BUILT and keep no line, so IsHaveLine answers
 * false even straight after AddLine.
 */
#include "combat/units/LinkMgr.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(SchoolEffLine)

auto SchoolEffLine::Frame() -> void { NOT_BUILT("Frame"); }

// The units are raw pointers, so the call takes no ownership and does not extend their lifetime.
auto Game::LinkMgr::AddLine(Game::DamageCompent*, Game::DamageCompent*) -> void { NOT_BUILT("AddLine"); }

auto Game::LinkMgr::RemoveLine(Game::DamageCompent*, Game::DamageCompent*) -> void { NOT_BUILT("RemoveLine"); }

auto Game::LinkMgr::IsHaveLine(Game::DamageCompent*, Game::DamageCompent*) -> bool {
    NOT_BUILT("IsHaveLine");
    return {};
}

auto Game::LinkMgr::DeadRemoveLine(Game::DamageCompent*) -> void { NOT_BUILT("DeadRemoveLine"); }

auto Game::LinkMgr::Clear() -> void { NOT_BUILT("Clear"); }

auto Game::LinkMgr::SetEffLineArg(const Engine::Ref<Engine::SceneObject>&, const Game::DamageCompent&,
                                  const Game::DamageCompent&) -> void {
    NOT_BUILT("SetEffLineArg");
}
