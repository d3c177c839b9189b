#include "protocol/gsproto/Player.h"
#include "net/ProtoLayout.h"

DEFINE_MESSAGES(gsproto, MoneyInfo, Level, LevelList, LimitInfo, VisitingCardData, PlayerNtf, PlayerDataNtf,
                MoneyUpdateNtf, C2SCallReq, C2SCallRsp, NtfS2CCall, TaskInt, TaskValueChangeReq, TaskValueChangeRsp,
                TaskValueSyncReq, TaskValueSyncRsp, ZareData, ZareList, ZareListClean, ChapterUpdateNtf)
