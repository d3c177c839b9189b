#include "protocol/pvpproto/Room.h"
#include "protocol/ProtoLayout.h"

DEFINE_MESSAGES(pvpproto, VantroApplyConnectToPvp, NotifyConnectToPvp, VantroPingReq, VantroPingRsp, VantroReviveReq,
                VantroReviveRsp, VantroWriteLog, ApplyExitFightRoomReq, ApplyExitFightRoomRsp, VantroPlayerReconnect,
                VantroGameEnd, VantroNotifyCloseRoom, NotifyEnterLevel, VantroApplyCreateRoom, PlayerFightResultInfo,
                VantroNotifyMgrFightResult, VantroNotifyMgrFightResultAndCreateRoom, VantroNotifyPvpResultInfo,
                VantroNotifyGsFightResult, NotifyPvpInfo)
