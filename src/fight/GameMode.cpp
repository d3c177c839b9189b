/*
 * Passes a short description of the requested step to NOT_BUILT and leaves the player and count
 * arguments unread.
 */
#include "fight/GameMode.h"
#include "engine/NotBuilt.h"

namespace Game {
void GameMode::BeginDestructibleLogic(const Engine::Ref<Engine::SceneObject>&) {
    NOT_BUILT("starts the destructible objects, the nearest first");
}

void DropOthers::ResetStaticDropMo(int) { NOT_BUILT("finds out at which kills the items drop"); }

void DropOthers::preLoadEffect() { NOT_BUILT("makes an instance of each drop's effect"); }
} // namespace Game
