#pragma once
#include "engine/reflect/Describe.h"

namespace Online {
// The stages of a match: Square to GameOver in a battle royale, the last three in a team fight, Ready everywhere else.
DEFINE_ENUM(EStageType, int, Ready, Square, Birth, BattleGroundChange, Resourse, GameOver, BattleTeamReady,
            BattleTeamFighting, BattleTeamEnd, Max)
} // namespace Online
