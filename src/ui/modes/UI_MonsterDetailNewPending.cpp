/*
 * Defines the methods of the monster detail panel: filling it, revealing its sections, the typing
 * sound and closing. Plain methods end in NOT_BUILT, while three are coroutines that also finish
 * at once without suspending in their bodies. No step starts the next one, so SetMsg does not lead
 * to RevealSections.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/modes/UI_MonsterDetailNew.h"

// The callback is neither invoked nor stored, so whatever a caller waits for in it does not happen
// through this call.
auto Game::UI_MonsterDetailNew::SetMsg(int, const std::string&, float, Engine::Vec2, Engine::Callback<void()>) -> void {
    NOT_BUILT("SetMsg");
}

auto Game::UI_MonsterDetailNew::AnimationComplate() -> void { NOT_BUILT("AnimationComplate"); }

auto Game::UI_MonsterDetailNew::AnimationUpdate() -> void { NOT_BUILT("AnimationUpdate"); }

auto Game::UI_MonsterDetailNew::OnClickClose() -> void { NOT_BUILT("OnClickClose"); }

auto Game::UI_MonsterDetailNew::Created() -> void { NOT_BUILT("Created"); }

auto Game::UI_MonsterDetailNew::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::UI_MonsterDetailNew::Disabled() -> void { NOT_BUILT("Disabled"); }

// A value-initialised Section comes back for every name, so an unknown name cannot be told from a
// known one.
auto Game::UI_MonsterDetailNew::FindSection(const std::string&) const -> Game::UI_MonsterDetailNew::Section {
    NOT_BUILT("FindSection");
    return {};
}

auto Game::UI_MonsterDetailNew::Reset() -> void { NOT_BUILT("Reset"); }

auto Game::UI_MonsterDetailNew::ShowTitles(const MonsterFieldGuideInfo&) -> void { NOT_BUILT("ShowTitles"); }

auto Game::UI_MonsterDetailNew::FollowMonster() -> void { NOT_BUILT("FollowMonster"); }

auto Game::UI_MonsterDetailNew::RevealSections() -> Engine::Routine {
    NOT_BUILT("RevealSections");
    // This co_return is what makes the function a coroutine. Without it the body would be an
    // ordinary function that runs off its end without producing a Routine.
    co_return;
}

auto Game::UI_MonsterDetailNew::Reveal(int) -> Engine::Routine {
    NOT_BUILT("Reveal");
    co_return;
}

auto Game::UI_MonsterDetailNew::FitLine(int) -> void { NOT_BUILT("FitLine"); }

auto Game::UI_MonsterDetailNew::OnTextAnimCompleted() -> void { NOT_BUILT("OnTextAnimCompleted"); }

auto Game::UI_MonsterDetailNew::PlayTypingSound() -> void { NOT_BUILT("PlayTypingSound"); }

auto Game::UI_MonsterDetailNew::StopTypingSound() -> void { NOT_BUILT("StopTypingSound"); }

auto Game::UI_MonsterDetailNew::CloseNextFrame() -> Engine::Routine {
    // Whether this runs at the call or at the first resume is decided by the promise type of
    // Engine::Routine, not by this body.
    NOT_BUILT("CloseNextFrame");
    co_return;
}

auto Game::UI_MonsterDetailNew::Close() -> void { NOT_BUILT("Close"); }
