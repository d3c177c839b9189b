/*
 * Defines the messages for the player's record, tasks, archive and script calls, and registers the
 * ones that reach script-callable handlers.
 */
#include "protocol/gsproto/Player.h"
#include "engine/reflect/Register.h"
#include "protocol/ProtoLayout.h"

// C2SCallReq, C2SCallRsp, TaskValueChangeReq and TaskValueSyncReq are defined without being
// registered below; a message added to the header needs its name here too.
DEFINE_MESSAGES(gsproto, MoneyInfo, Level, LevelList, LimitInfo, VisitingCardData, PlayerNtf, PlayerDataNtf,
                MoneyUpdateNtf, C2SCallReq, C2SCallRsp, NtfS2CCall, TaskInt, TaskValueChangeReq, TaskValueChangeRsp,
                TaskValueSyncReq, TaskValueSyncRsp, ZareData, ZareList, ZareListClean, ChapterUpdateNtf)

// What the handlers take that scripts can call.
REGISTER(gsproto::MoneyInfo, gsproto::Level, gsproto::LevelList, gsproto::LimitInfo, gsproto::VisitingCardData,
         gsproto::PlayerNtf, gsproto::PlayerDataNtf, gsproto::MoneyUpdateNtf, gsproto::NtfS2CCall, gsproto::TaskInt,
         gsproto::TaskValueChangeRsp, gsproto::TaskValueSyncRsp, gsproto::ZareData, gsproto::ZareList,
         gsproto::ZareListClean, gsproto::ChapterUpdateNtf)
