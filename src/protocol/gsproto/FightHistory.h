#pragma once
#include "protocol/datadef/Records.h"

// The player's past online fights.
namespace gsproto {
// 1065: battle royale.
struct ChickenHisUpdateNtf : ProtoMessage {
    MESSAGE(ChickenHisUpdateNtf)
    REPEATED(1, datadef::ChickenHistory, chickenHistory)
};

// 1066: team fights.
struct TeamFightRepoUpdateNtf : ProtoMessage {
    MESSAGE(TeamFightRepoUpdateNtf)
    REPEATED(1, datadef::TeamFightHistory, history)
};
} // namespace gsproto
