/*
 * Chooses by room mode, testing isEC before isTeamFight; a mode that matches neither goes straight
 * to null.
 */
#include "online/bots/FightBots.h"
#include "engine/NotBuilt.h"
#include "online/FightConfig.h"

namespace Game {
using Online::FightConfig;

Engine::Ref<IFightBot> AddFightBot(Engine::SceneObject&) {
    if (FightConfig::isEC()) NOT_BUILT("adds an ECBotController");
    if (FightConfig::isTeamFight()) NOT_BUILT("adds a TeamFightBot");
    return nullptr;
}
} // namespace Game
