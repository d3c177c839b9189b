/*
 * Defines the nine record messages of the header. TeamFightAchieve is registered along with
 * TeamFightHistory, which holds one in `achieve`.
 */
#include "protocol/datadef/Records.h"
#include "engine/reflect/Register.h"
#include "protocol/ProtoLayout.h"

DEFINE_MESSAGES(datadef, ChickenHistory, ChickenAchieve, _3P9CAchieve, PvpNormalAchieve, PlayerInfo,
                RescueOperationResult, PvpResult, TeamFightAchieve, TeamFightHistory)

// What scripts read or build.
REGISTER(datadef::ChickenHistory, datadef::TeamFightAchieve, datadef::TeamFightHistory)
