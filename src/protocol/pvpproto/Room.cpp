/*
 * Sets up the messages of a fight's room, from connecting and keep-alive to leaving and results.
 * Scripts get just NotifyConnectToPvp, which tells where the room is and who plays; the rest stays
 * with native code.
 */
#include "protocol/pvpproto/Room.h"
#include "engine/reflect/Register.h"
#include "protocol/ProtoLayout.h"

DEFINE_MESSAGES(pvpproto, VantroApplyConnectToPvp, NotifyConnectToPvp, VantroPingReq, VantroPingRsp, VantroReviveReq,
                VantroReviveRsp, VantroWriteLog, ApplyExitFightRoomReq, ApplyExitFightRoomRsp, VantroPlayerReconnect,
                VantroGameEnd, VantroNotifyCloseRoom, NotifyEnterLevel, VantroApplyCreateRoom, PlayerFightResultInfo,
                VantroNotifyMgrFightResult, VantroNotifyMgrFightResultAndCreateRoom, VantroNotifyPvpResultInfo,
                VantroNotifyGsFightResult, NotifyPvpInfo)

// What scripts read.
REGISTER(pvpproto::NotifyConnectToPvp)
