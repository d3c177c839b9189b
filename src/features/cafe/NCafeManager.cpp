/*
 * Defines OnInit(), which is a coroutine through its co_return, though it awaits nothing.
 */
#include "features/cafe/NCafeManager.h"
#include "engine/NotBuilt.h"
#include "engine/routine/Routine.h"

namespace Game {
Engine::Routine NCafeManager::OnInit() {
    NOT_BUILT("loads the cafe's tables");
    co_return;
}
} // namespace Game
