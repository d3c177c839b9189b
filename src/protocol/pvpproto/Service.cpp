/*
 * Sets up the PvP manager's messages. None is registered for scripts, so there is no REGISTER list
 * here.
 */
#include "protocol/pvpproto/Service.h"
#include "protocol/ProtoLayout.h"

DEFINE_MESSAGES(pvpproto, ServerInfo, LoginToMgrReq, LoginToMgrRsp, CreateRoomReq, CreateRoomRsp, NotifyRoomCloseReq,
                NotifyRoomCloseRsp, SearchPlayerRoomReq, SearchPlayerRoomRsp, PvpMgrCall, NotifyReconnectToRoom,
                NotifyCloseRoom, PvpPingMgrReq, PvpPingMgrRsp, ChatInfo)
