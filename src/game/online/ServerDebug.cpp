#include "game/online/ServerDebug.h"
#include "core/events/Timer.h"
#include "game/fight/level/Fight.h"
#include "game/online/FightConfig.h"

namespace Online {
void ServerDebug::StartGameEndTimer() {
    constexpr float MaxLoadingSeconds = 35;
    if (FightConfig::IsServer() && FightConfig::isFromEntry())
        Game::Timer::Add(MaxLoadingSeconds, &Game::Fight::ForceLoadingEnd);
}
} // namespace Online
