/*
 * Registers LevelGuider and GuideMarkers and supplies LevelGuider's method bodies, which pass
 * their own name to NOT_BUILT. Showing, hiding and updating share no state, so IsGuideActive
 * returns false whichever of them ran before.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/level/LevelGuider.h"

REGISTER(Game::LevelGuider)
REGISTER(Game::GuideMarkers)

auto Game::LevelGuider::IsGuideActive() -> bool {
    NOT_BUILT("IsGuideActive");
    return {};
}

auto Game::LevelGuider::OnShowGuider(const std::vector<Engine::Value>&) -> void { NOT_BUILT("OnShowGuider"); }

auto Game::LevelGuider::OnHideGuider(const std::vector<Engine::Value>&) -> void { NOT_BUILT("OnHideGuider"); }

auto Game::LevelGuider::Created() -> void { NOT_BUILT("Created"); }

auto Game::LevelGuider::Enabled() -> void { NOT_BUILT("Enabled"); }

auto Game::LevelGuider::LateFrame() -> void { NOT_BUILT("LateFrame"); }

auto Game::LevelGuider::Disabled() -> void { NOT_BUILT("Disabled"); }

auto Game::LevelGuider::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::LevelGuider::SetObjective(unsigned long, const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("SetObjective");
}

// Both objects come by plain reference, so a caller holding a Ref must make sure it is not empty
// before dereferencing it. The first is const, and the second may be changed.
auto Game::LevelGuider::UpdateObjective(const Engine::SceneObject&, Engine::SceneObject&) -> void {
    NOT_BUILT("UpdateObjective");
}

auto Game::LevelGuider::UpdateEnemy() -> void { NOT_BUILT("UpdateEnemy"); }
