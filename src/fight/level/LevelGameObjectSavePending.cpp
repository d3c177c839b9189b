/*
 * Holds the LevelGameObjectSave bodies, which pass their name to NOT_BUILT. Park and Restore leave
 * the StateInfo they are given unchanged, and SetGameObjectActive returns false.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/level/LevelGameObjectSave.h"

auto Game::LevelGameObjectSave::SetGameObjectActive(const Engine::Ref<Engine::SceneObject>&, bool) -> bool {
    NOT_BUILT("SetGameObjectActive");
    return {};
}

auto Game::LevelGameObjectSave::Park(Engine::SceneObject&, Game::LevelGameObjectSave::StateInfo&) -> void {
    NOT_BUILT("Park");
}

auto Game::LevelGameObjectSave::Restore(Game::LevelGameObjectSave::StateInfo&) -> void { NOT_BUILT("Restore"); }
