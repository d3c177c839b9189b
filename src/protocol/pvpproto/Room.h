#pragma once
#include "protocol/datadef/Records.h"
#include "protocol/pvpproto/Loadout.h"

// An online fight's room: who plays, keep-alive, revives, leaving, results.
namespace pvpproto {
// 1700 and 1701: a room server asks for its room with `roomId` alone; the answer has the rest.
struct VantroApplyConnectToPvp : ProtoMessage {
    MESSAGE(VantroApplyConnectToPvp)
    OPTIONAL(1, uint64, roomId)
    OPTIONAL(2, uint32, mapid) // level << 16 | difficulty
    OPTIONAL(3, PlayerList, players)
    OPTIONAL(4, uint32, seed)
    OPTIONAL(5, bool, isPublic)
};

// 1652: the room is ready: where it is and who plays.
struct NotifyConnectToPvp : ProtoMessage {
    MESSAGE(NotifyConnectToPvp)
    OPTIONAL(1, uint32, seed)
    OPTIONAL(2, string, ip)
    OPTIONAL(3, uint32, port)
    OPTIONAL(4, uint32, mapid)        // level << 16 | difficulty
    OPTIONAL(5, uint32, code, Secret) // goes into every frame to the room server
    OPTIONAL(6, uint32, myidx)        // the receiving player's index in the room
    OPTIONAL(7, bool, reconnect)      // back into a running fight
    OPTIONAL(8, uint64, roleId)
    OPTIONAL(9, PlayerList, players)
    OPTIONAL(10, uint64, roomId)
};

// 1712: a room server's keep-alive.
struct VantroPingReq : ProtoMessage {
    MESSAGE(VantroPingReq)
    OPTIONAL(1, int32, frame)
    OPTIONAL(2, uint64, roomId)
};

// 1713
struct VantroPingRsp : ProtoMessage {
    MESSAGE(VantroPingRsp)
    OPTIONAL(1, int32, frame)
};

// 1715: may this player pay for reviving the team?
struct VantroReviveReq : ProtoMessage {
    MESSAGE(VantroReviveReq)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, int32, money) // the price
    OPTIONAL(3, int32, count) // which of the player's paid revives it is, from 1
    OPTIONAL(4, uint64, roomId)
};

// 1716
struct VantroReviveRsp : ProtoMessage {
    MESSAGE(VantroReviveRsp)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, int32, money)
    OPTIONAL(3, bool, success)
    OPTIONAL(4, uint64, roomid)
};

// 1717: a line for the server's log, from scripts.
struct VantroWriteLog : ProtoMessage {
    MESSAGE(VantroWriteLog)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, int32, log_type)
    OPTIONAL(3, string, msg)
    OPTIONAL(4, uint64, roomId)
};

// 1705: a player leaves the room: from the client with `roleId` 0, then on to the room server.
struct ApplyExitFightRoomReq : ProtoMessage {
    MESSAGE(ApplyExitFightRoomReq)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint64, roomId)
    OPTIONAL(3, uint32, ShouldClose) // 1: the fight ends
};

// 1706
struct ApplyExitFightRoomRsp : ProtoMessage {
    MESSAGE(ApplyExitFightRoomRsp)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint32, ret)
};

// 1704: a player comes back.
struct VantroPlayerReconnect : ProtoMessage {
    MESSAGE(VantroPlayerReconnect)
    OPTIONAL(1, uint32, playerIdx)
};

// 1702 and 1703: the fight is over; the answer ends the room server.
struct VantroGameEnd : ProtoMessage {
    MESSAGE(VantroGameEnd)
    OPTIONAL(1, uint64, roomId)
};

// 1709: ends the room server at once.
struct VantroNotifyCloseRoom : ProtoMessage {
    MESSAGE(VantroNotifyCloseRoom)
};

// 1714: between the servers.
struct NotifyEnterLevel : ProtoMessage {
    MESSAGE(NotifyEnterLevel)
    REQUIRED(1, uint64, roleId)
    REQUIRED(2, int32, mapid)
    OPTIONAL(3, uint64, roomId)
    OPTIONAL(4, int32, battleGroupId)
};

// A new room for these players.
struct VantroApplyCreateRoom : ProtoMessage {
    MESSAGE(VantroApplyCreateRoom)
    OPTIONAL(1, uint32, mapid)
    REPEATED(2, PlayerInfo, players)
    OPTIONAL(3, bool, isPublic)
};

struct PlayerFightResultInfo : ProtoMessage {
    MESSAGE(PlayerFightResultInfo)
    OPTIONAL(1, PlayerInfo, players) // one player, in spite of the name
    OPTIONAL(2, string, log)         // a line of the result log
    OPTIONAL(3, uint32, ret)         // 1: was there to the end
    OPTIONAL(4, int32, rescueTimes)
    OPTIONAL(5, bool, isTeamFight)
    OPTIONAL(6, datadef::TeamFightHistory, teamHistory)
    OPTIONAL(7, int32, robotNum) // in the whole room
};

// 1710: the outcome of a fight, without the robots.
struct VantroNotifyMgrFightResult : ProtoMessage {
    MESSAGE(VantroNotifyMgrFightResult)
    OPTIONAL(1, uint32, levelId)
    OPTIONAL(2, uint32, diffId)
    REPEATED(3, PlayerFightResultInfo, players)
    OPTIONAL(4, bool, success)
    OPTIONAL(5, uint64, roomId)
};

// 1726: the outcome, and a new room for those who stayed.
struct VantroNotifyMgrFightResultAndCreateRoom : ProtoMessage {
    MESSAGE(VantroNotifyMgrFightResultAndCreateRoom)
    REQUIRED(1, VantroNotifyMgrFightResult, Result)
    REQUIRED(2, VantroApplyCreateRoom, CreateReq) // empty when there is to be none
    REQUIRED(3, uint64, roomId)
};

// 1727: one player's result.
struct VantroNotifyPvpResultInfo : ProtoMessage {
    MESSAGE(VantroNotifyPvpResultInfo)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, datadef::PvpResult, result)
    OPTIONAL(3, uint64, roomId)
};

// 1711: between the servers.
struct VantroNotifyGsFightResult : ProtoMessage {
    MESSAGE(VantroNotifyGsFightResult)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint32, levelId)
    OPTIONAL(3, uint32, diffId)
    OPTIONAL(4, bool, success)
    OPTIONAL(5, string, log)
    OPTIONAL(6, bool, reward)
    REPEATED(7, uint64, members)
    REPEATED(8, string, member_names)
    OPTIONAL(9, int32, rescueTimes)
    OPTIONAL(10, int32, solutionId)
    OPTIONAL(11, int32, activityId)
    OPTIONAL(12, bool, isTeamFight)
    OPTIONAL(13, datadef::TeamFightHistory, teamFightHistory)
    OPTIONAL(14, int32, robotNum)
};

// 1728: between the servers.
struct NotifyPvpInfo : ProtoMessage {
    MESSAGE(NotifyPvpInfo)
    OPTIONAL(1, int32, roomCount)
    OPTIONAL(2, int32, playerCount)
};
} // namespace pvpproto
