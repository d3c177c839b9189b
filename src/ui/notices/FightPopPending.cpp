/*
 * Defines the pop-up methods for scene objects; each ends in NOT_BUILT, and no pop-up is recorded
 * for a later RemovePop.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/notices/FightPop.h"

auto Game::FightPop::ShowPopInfo(const Engine::Ref<Engine::SceneObject>&, const std::string&, float, float) -> void {
    NOT_BUILT("ShowPopInfo");
}

auto Game::FightPop::RemovePop(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("RemovePop"); }

// RemovePop(0) picks this overload, as 0 is an exact int. Both overloads pass the same name, so
// that text does not show which one ran.
auto Game::FightPop::RemovePop(int) -> void { NOT_BUILT("RemovePop"); }

auto Game::FightPop::GetAnchor(const Engine::Ref<Engine::UiRect>&, Engine::Vec3, Engine::Vec3) -> Engine::Vec2 {
    NOT_BUILT("GetAnchor");
    return {};
}

auto Game::FightPop::Created() -> void { NOT_BUILT("Created"); }

auto Game::FightPop::LateFrame() -> void { NOT_BUILT("LateFrame"); }

auto Game::FightPop::Destroyed() -> void { NOT_BUILT("Destroyed"); }
