/*
 * Puts a limit on loading: 35 seconds after the call the timer runs Fight::ForceLoadingEnd.
 */
#include "online/ServerDebug.h"
#include "core/Timer.h"
#include "fight/level/Fight.h"
#include "online/FightConfig.h"

namespace Online {
void ServerDebug::StartGameEndTimer() {
    constexpr float MaxLoadingSeconds = 35;
    // Both conditions must hold; a process that is not the server starts no timer and never asks
    // isFromEntry.
    if (FightConfig::IsServer() && FightConfig::isFromEntry())
        Game::Timer::Add(MaxLoadingSeconds, &Game::Fight::ForceLoadingEnd);
}
} // namespace Online
