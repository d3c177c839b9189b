#include "protocol/gsproto/FightHistory.h"
#include "net/ProtoLayout.h"

DEFINE_MESSAGES(gsproto, ChickenHisUpdateNtf, TeamFightRepoUpdateNtf)
