/*
 * Defines the two notifications, whose lists hold records from `datadef`.
 */
#include "protocol/gsproto/FightHistory.h"
#include "protocol/ProtoLayout.h"

DEFINE_MESSAGES(gsproto, ChickenHisUpdateNtf, TeamFightRepoUpdateNtf)
