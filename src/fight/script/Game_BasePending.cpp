/*
 * Registers Game_Base and gives its methods bodies that report their names through NOT_BUILT, then
 * return empty values, except for GetRandom, which has to throw.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/level/GameMode.h"
#include "fight/script/Game_Base.h"

REGISTER(Game_Base)

auto Game_Base::OnEnter() -> void { NOT_BUILT("OnEnter"); }

auto Game_Base::FinishAction() -> void { NOT_BUILT("FinishAction"); }

auto Game_Base::GetRandom() -> Online::Random& {
    NOT_BUILT("GetRandom");
    // A non-const reference needs a real object and cannot be made from empty braces, so the path
    // past the macro ends in an exception instead of a return.
    throw std::logic_error("Game_Base::GetRandom is not built");
}

auto Game_Base::CheckOnlineLevel() -> bool {
    NOT_BUILT("CheckOnlineLevel");
    return {};
}

auto Game_Base::playerTeam() -> std::shared_ptr<Game::TeamFighting> {
    NOT_BUILT("playerTeam");
    return {};
}

auto Game_Base::playerController() -> Engine::Ref<SchoolPlayerController> {
    NOT_BUILT("playerController");
    return {};
}
