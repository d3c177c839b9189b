/*
 * Defines the auto-cast list and its item type with bodies that only report to NOT_BUILT. Adding
 * an item does not make it available to Find, and DoCast runs no chain through IsDue, Cast, Record
 * or EnterCD.
 */
#include "combat/damage/AutoCast.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::AutoCast::KAUTOCASTITEM::EnterCD(Game::DamageCompent&, bool) -> void { NOT_BUILT("EnterCD"); }

auto Game::AutoCast::AddAutoCastItem(int, int) -> void { NOT_BUILT("AddAutoCastItem"); }

auto Game::AutoCast::DelAutoCastItem(int) -> void { NOT_BUILT("DelAutoCastItem"); }

auto Game::AutoCast::Clear() -> void { NOT_BUILT("Clear"); }

auto Game::AutoCast::ClearCDTime() -> void { NOT_BUILT("ClearCDTime"); }

auto Game::AutoCast::ClearCastCount(int) -> void { NOT_BUILT("ClearCastCount"); }

auto Game::AutoCast::Find(int) const -> std::shared_ptr<Game::AutoCast::KAUTOCASTITEM> {
    // The pointer is null even for an id just given to AddAutoCastItem, so callers test it first.
    NOT_BUILT("Find");
    return {};
}

// Both units are raw pointers, so they may be null and carry no ownership. Neither is
// dereferenced, and the result is false.
auto Game::AutoCast::DoCast(Game::DamageCompent*, int, Game::DamageCompent*) -> bool {
    NOT_BUILT("DoCast");
    return {};
}

auto Game::AutoCast::Cast(Game::AutoCast::KAUTOCASTITEM&, Game::DamageCompent*) -> void { NOT_BUILT("Cast"); }

auto Game::AutoCast::AfterEnterGlobalCD(Game::AutoCast::KAUTOCASTITEM&) -> void { NOT_BUILT("AfterEnterGlobalCD"); }

auto Game::AutoCast::IsDue(Game::AutoCast::KAUTOCASTITEM&, Game::DamageCompent*, int, Game::DamageCompent*) -> bool {
    NOT_BUILT("IsDue");
    return {};
}

auto Game::AutoCast::Record(Game::AutoCast::KAUTOCASTITEM&, const Game::DamageCompent*) -> void { NOT_BUILT("Record"); }
