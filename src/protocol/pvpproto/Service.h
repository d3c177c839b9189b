/*
 * Defines how servers log in to the PvP manager, open, find and close rooms, and pass on chat.
 * Rooms are named by `roomId` throughout, and players come as the PlayerInfo of the loadout
 * messages.
 */
#pragma once
#include "protocol/pvpproto/Loadout.h"

// The PvP manager's talk with other servers. Nothing here sends or receives these.
namespace pvpproto {
struct ServerInfo : ProtoMessage {
    MESSAGE(ServerInfo)
    REQUIRED(1, string, ip)
};

// 1601
struct LoginToMgrReq : ProtoMessage {
    MESSAGE(LoginToMgrReq)
    REQUIRED(1, ServerInfo, server)
    REQUIRED(2, uint32, type)
    OPTIONAL(3, uint64, serverId)
};

// 1602
struct LoginToMgrRsp : ProtoMessage {
    MESSAGE(LoginToMgrRsp)
    REQUIRED(1, uint64, serverId)
};

// 1603
struct CreateRoomReq : ProtoMessage {
    // Room, map and seed are required, while the players may be left out.
    MESSAGE(CreateRoomReq)
    REQUIRED(1, uint64, roomId)
    REQUIRED(2, uint32, mapId)
    REQUIRED(3, uint32, seed)
    OPTIONAL(4, PlayerList, players)
    OPTIONAL(5, bool, isPublic)
};

// 1604
struct CreateRoomRsp : ProtoMessage {
    // Only the port comes back; an address has its place in ServerInfo.
    MESSAGE(CreateRoomRsp)
    REQUIRED(1, uint64, roomId)
    REQUIRED(2, uint32, udp_port)
};

// 1605
struct NotifyRoomCloseReq : ProtoMessage {
    MESSAGE(NotifyRoomCloseReq)
    REQUIRED(1, uint64, roomId)
};

// 1606
struct NotifyRoomCloseRsp : ProtoMessage {
    // Empty, so it doesn't say which room it confirms; the asker has to keep track of that.
    MESSAGE(NotifyRoomCloseRsp)
};

// 1607
struct SearchPlayerRoomReq : ProtoMessage {
    MESSAGE(SearchPlayerRoomReq)
    REQUIRED(1, uint64, roleId)
};

// 1608
struct SearchPlayerRoomRsp : ProtoMessage {
    // `list` holds the players directly, without a PlayerList around them. PlayerInfo has a field
    // for the secret `code`, so don't pass these entries on to a client as they are.
    MESSAGE(SearchPlayerRoomRsp)
    REQUIRED(1, uint64, roomId)
    REPEATED(2, PlayerInfo, list)
    OPTIONAL(3, ServerInfo, pvp)
    OPTIONAL(4, uint32, mapId)
};

// 1609 and 1610: calls a script. There is no handler for it here, and there must be none.
struct PvpMgrCall : ProtoMessage {
    // `cmd` and `sz_params` come from the other side, so a handler would let another server start
    // scripts in this process.
    MESSAGE(PvpMgrCall)
    REQUIRED(1, uint32, cmd)
    OPTIONAL(2, string, sz_params)
};

// 1611
struct NotifyReconnectToRoom : ProtoMessage {
    MESSAGE(NotifyReconnectToRoom)
    REQUIRED(1, uint64, roomId)
    OPTIONAL(2, uint64, roleId)
    OPTIONAL(3, uint32, playerIdx)
};

// 1612
struct NotifyCloseRoom : ProtoMessage {
    MESSAGE(NotifyCloseRoom)
    REQUIRED(1, uint64, roomId)
};

// 1642
struct PvpPingMgrReq : ProtoMessage {
    MESSAGE(PvpPingMgrReq)
    OPTIONAL(1, uint32, id)
};

// 1643
struct PvpPingMgrRsp : ProtoMessage {
    MESSAGE(PvpPingMgrRsp)
    OPTIONAL(1, uint32, ret)
};

// 1718 and 1719
struct ChatInfo : ProtoMessage {
    // The first eight fields are required and must be set even when they have nothing to say.
    MESSAGE(ChatInfo)
    REQUIRED(1, uint32, type)
    REQUIRED(2, uint64, sender_id)
    REQUIRED(3, uint32, receiver_id)
    REQUIRED(4, string, sender_name)
    REQUIRED(5, string, receiver_name)
    REQUIRED(6, string, message)
    REQUIRED(7, uint64, time)
    REQUIRED(8, uint32, sender_level)
    OPTIONAL(9, uint32, girlid)
    OPTIONAL(10, uint32, headframe)
    OPTIONAL(11, uint32, channelid)
    REPEATED(12, uint64, receiverlist)
};
} // namespace pvpproto
