/*
 * Covers two levels, SpiritLink and SpiritLinkMgr, where the manager's Join and Leave take an
 * extra int ahead of the component. The two do not call each other here: each body goes straight
 * to NOT_BUILT, so joining records no member and the averaging methods have no order to respect.
 */
#include "combat/damage/SpiritLink.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::SpiritLink::Join(Game::DamageCompent&) -> void { NOT_BUILT("Join"); }

auto Game::SpiritLink::Leave(Game::DamageCompent&) -> void { NOT_BUILT("Leave"); }

auto Game::SpiritLink::AverageHpRate() -> void { NOT_BUILT("AverageHpRate"); }

auto Game::SpiritLink::AverageBreakRate() -> void { NOT_BUILT("AverageBreakRate"); }

auto Game::SpiritLink::LowerToWeakestGauge(Game::DamageCompent&) -> void { NOT_BUILT("LowerToWeakestGauge"); }

auto Game::SpiritLink::DrawLine() -> void { NOT_BUILT("DrawLine"); }

// The text passed on is the same as in SpiritLink::Join, so the string alone does not say which
// class was reached. Options comes by value, which leaves the caller's object unchanged.
auto Game::SpiritLinkMgr::Join(int, Game::DamageCompent&, Game::SpiritLink::Options) -> void { NOT_BUILT("Join"); }

auto Game::SpiritLinkMgr::Leave(int, Game::DamageCompent&) -> void { NOT_BUILT("Leave"); }

auto Game::SpiritLinkMgr::FixedUpdate() -> void { NOT_BUILT("FixedUpdate"); }

auto Game::SpiritLinkMgr::Clear() -> void { NOT_BUILT("Clear"); }

auto Game::SpiritLinkMgr::LineLink(const Game::DamageCompent&, const Game::DamageCompent&) -> void {
    NOT_BUILT("LineLink");
}

// Takes one component where LineLink takes two, so a call names one end of a line and not a
// particular pair.
auto Game::SpiritLinkMgr::ClearLineLink(const Game::DamageCompent&) -> void { NOT_BUILT("ClearLineLink"); }
