/*
 * Gives UpdaterTip's static methods bodies that pass their name to NOT_BUILT: IsShow then returns
 * false, WaitShow ends without awaiting anything, and Ins stays as it was.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/patcher/UpdaterTip.h"

auto Game::Update::UpdaterTip::Show(Game::UpdaterErrorCode, Engine::Callback<void()>) -> void { NOT_BUILT("Show"); }

auto Game::Update::UpdaterTip::WaitShow(Game::UpdaterErrorCode, Engine::Callback<void()>) -> Engine::Routine {
    NOT_BUILT("WaitShow");
    co_return;
}

auto Game::Update::UpdaterTip::IsShow() -> bool {
    NOT_BUILT("IsShow");
    return {};
}

auto Game::Update::UpdaterTip::Hide(bool) -> void { NOT_BUILT("Hide"); }
