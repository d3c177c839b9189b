/*
 * Defines what is said while players look for a match, gather in teams and signal to each other.
 * Requests that bring a player in carry a PlayerBaseInfo with the loadout, and many answers pair
 * the role with a `ret`. A Team travels whole when it is created, joined, asked for or changed,
 * while readiness alone goes in the smaller TeamReadyData. Field numbers identify the fields on
 * the wire, so a number in use must keep its meaning and type.
 */
#pragma once
#include "protocol/pvpproto/Loadout.h"

// Matchmaking, teams, and what players signal to each other.
namespace pvpproto {
// 1623: looks for a match.
struct ApplyBeginMatchReq : ProtoMessage {
    // The map is the one field that must be set; everything about the player is optional.
    MESSAGE(ApplyBeginMatchReq)
    REQUIRED(1, uint32, mapId)
    OPTIONAL(2, uint64, roleId)
    OPTIONAL(3, PlayerBaseInfo, info)
    OPTIONAL(4, uint32, solutionId) // number of the player's formation
    OPTIONAL(5, bool, allDiffMatch) // on all difficulties
    OPTIONAL(6, int32, activityId)
};

// 1624
struct ApplyBeginMatchRsp : ProtoMessage {
    // The map is required here as well, so the answer names the search it belongs to.
    MESSAGE(ApplyBeginMatchRsp)
    REQUIRED(1, uint32, mapId)
    OPTIONAL(2, uint64, roleId)
    OPTIONAL(3, uint32, ret)
};

// 1625: stops looking.
struct ApplyEndMatchReq : ProtoMessage {
    // No map is named: the role alone has to identify the search.
    MESSAGE(ApplyEndMatchReq)
    OPTIONAL(1, uint64, roleId)
};

// 1626
struct ApplyEndMatchRsp : ProtoMessage {
    MESSAGE(ApplyEndMatchRsp)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint32, ret)
};

// 1627
struct ApplyCreateTeamReq : ProtoMessage {
    // Fields 1 to 4 and 6 match ApplyBeginMatchReq, but 5 is `isPublic` here and `allDiffMatch`
    // there, so the two can't stand in for each other.
    MESSAGE(ApplyCreateTeamReq)
    REQUIRED(1, uint32, mapId)
    OPTIONAL(2, uint64, roleId)
    OPTIONAL(3, PlayerBaseInfo, info)
    OPTIONAL(4, uint32, solutionId)
    OPTIONAL(5, bool, isPublic)
    OPTIONAL(6, int32, activityId)
    OPTIONAL(7, bool, isReady)
};

struct Team : ProtoMessage {
    // Each entry of `players` has its own loadout and ready flag. `mgrid` is what a joining player
    // passes on in ApplyJoinTeamReq.
    MESSAGE(Team)
    REQUIRED(1, uint64, teamId)
    OPTIONAL(2, uint64, leaderId)
    OPTIONAL(3, uint32, mapid)
    REPEATED(4, PlayerBaseInfo, players)
    OPTIONAL(5, bool, isPublic)
    OPTIONAL(6, int32, closeTime)
    OPTIONAL(7, int32, closeTimeClient)
    OPTIONAL(8, int32, activityId)
    OPTIONAL(9, uint64, mgrid) // the PvP manager that holds it
};

// 1628
struct ApplyCreateTeamRsp : ProtoMessage {
    // `teamId`, `mapId` and `activityId` also have a place inside `team`; a sender that fills both
    // must keep them equal.
    MESSAGE(ApplyCreateTeamRsp)
    OPTIONAL(1, uint64, teamId)
    OPTIONAL(2, Team, team)
    OPTIONAL(3, uint64, roleId)
    OPTIONAL(4, uint32, mapId)
    OPTIONAL(5, int32, activityId)
};

// 1633
struct ApplyJoinTeamReq : ProtoMessage {
    // There is no map here, unlike in ApplyCreateTeamReq: the team already has one.
    MESSAGE(ApplyJoinTeamReq)
    REQUIRED(1, uint64, teamId)
    OPTIONAL(2, uint64, roleId)
    OPTIONAL(3, PlayerBaseInfo, info)
    OPTIONAL(4, uint32, solutionId)
    OPTIONAL(5, int32, activityId)
    OPTIONAL(6, uint64, mgrid) // the PvP manager that holds the team
};

// 1634
struct ApplyJoinTeamRsp : ProtoMessage {
    // `team` is optional, so look at `ret` before reading it.
    MESSAGE(ApplyJoinTeamRsp)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint64, teamId)
    OPTIONAL(3, Team, team)
    OPTIONAL(4, int32, ret) // 0: joined
};

// 1629
struct ApplyExitTeamReq : ProtoMessage {
    // The team isn't named, so it has to be found through the role.
    MESSAGE(ApplyExitTeamReq)
    OPTIONAL(1, uint64, roleId)
};

// 1630
struct ApplyExitTeamRsp : ProtoMessage {
    MESSAGE(ApplyExitTeamRsp)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint32, ret)
};

// 1631: the player changed the formation.
struct ApplyUpdatePlayerInfoReq : ProtoMessage {
    // `info` has room for the whole loadout, not just for what changed.
    MESSAGE(ApplyUpdatePlayerInfoReq)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, PlayerBaseInfo, info)
    OPTIONAL(3, uint32, solutionId)
};

// 1632
struct ApplyUpdatePlayerInfoRsp : ProtoMessage {
    MESSAGE(ApplyUpdatePlayerInfoRsp)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint32, ret)
};

// 1635
struct ApplyTeamReadyReq : ProtoMessage {
    // The first three fields are those of PlayerReadyData, with the same numbers.
    MESSAGE(ApplyTeamReadyReq)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, bool, ready)
    OPTIONAL(3, bool, IsInFormation)
    OPTIONAL(4, uint32, mapId)
};

// 1636
struct ApplyTeamReadyRsp : ProtoMessage {
    // `ret` is a bool here. In ApplyJoinTeamRsp 0 means success, so one shared check of `ret`
    // would misread one of the two.
    MESSAGE(ApplyTeamReadyRsp)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, bool, ret)
};

// 1639
struct ApplyTeamDataReq : ProtoMessage {
    // `roleId` has number 2 and number 1 is unused. Moving it to 1, as in the neighbours, would
    // change the wire format.
    MESSAGE(ApplyTeamDataReq)
    OPTIONAL(2, uint64, roleId)
};

// 1641
struct ApplyTeamDataRsp : ProtoMessage {
    // The numbers of this pair aren't adjacent: 1639 asks and 1641 answers.
    MESSAGE(ApplyTeamDataRsp)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, Team, team)
};

// 1637: opens the team to others or closes it. NotifyRoomPublicAttr is the answer.
struct ApplyModifyRoomPublicAttrReq : ProtoMessage {
    // The answer has the same two fields, so `isPublic` there can be taken as the state that now
    // holds.
    MESSAGE(ApplyModifyRoomPublicAttrReq)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, bool, isPublic)
};

// 1653: the team changed.
struct NotifyTeamData : ProtoMessage {
    // Laid out like ApplyTeamDataRsp, so a receiver can treat an unasked change and a requested
    // team alike.
    MESSAGE(NotifyTeamData)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, Team, team)
};

struct PlayerReadyData : ProtoMessage {
    // Leaves out name and loadout; `roleId` is the link to the matching PlayerBaseInfo in Team.
    MESSAGE(PlayerReadyData)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, bool, ready)
    OPTIONAL(3, bool, IsInFormation)
};

struct TeamReadyData : ProtoMessage {
    // `whoId` tells whose change caused the message, while `players` has the flags of the members.
    MESSAGE(TeamReadyData)
    OPTIONAL(1, uint64, whoId) // whose state changed
    OPTIONAL(2, string, whoName)
    REPEATED(3, PlayerReadyData, players)
};

// 1654
struct NotifyTeamReadyData : ProtoMessage {
    // `team` is a TeamReadyData here, not a Team as in NotifyTeamData.
    MESSAGE(NotifyTeamReadyData)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, TeamReadyData, team)
};

// 1655
struct NotifyRoomPublicAttr : ProtoMessage {
    MESSAGE(NotifyRoomPublicAttr)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, bool, isPublic)
};

// 1720
struct ApplySendEmoji : ProtoMessage {
    MESSAGE(ApplySendEmoji)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, int32, emojiIndex)
};

// 1721
struct NotifySendEmoji : ProtoMessage {
    // The sender is in `sendId`, not in `roleId`. That moves `emojiIndex` from number 2 in the
    // request to 3 here.
    MESSAGE(NotifySendEmoji)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint64, sendId)
    OPTIONAL(3, int32, emojiIndex)
};

// 1656: a string for the team.
struct NotifyTeamMsg : ProtoMessage {
    MESSAGE(NotifyTeamMsg)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, string, msg)
};

// 1722
struct NotifyPlayerOnlineState : ProtoMessage {
    MESSAGE(NotifyPlayerOnlineState)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, int32, state)
};

// 1723: likes another player.
struct ApplyZanReq : ProtoMessage {
    // `whoId` is the player who is liked; in NotifyZan it is the one who likes.
    MESSAGE(ApplyZanReq)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint64, whoId)
    OPTIONAL(3, bool, isPvp)
};

// 1724
struct ApplyZanRsp : ProtoMessage {
    MESSAGE(ApplyZanRsp)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, int32, ret)
};

// 1725: somebody likes the player.
struct NotifyZan : ProtoMessage {
    MESSAGE(NotifyZan)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint64, whoId)
    OPTIONAL(3, string, whoName)
    OPTIONAL(4, bool, isPvp)
};

// 1729: removes a member from the team.
struct ApplykickingReq : ProtoMessage {
    // `memId` is the member to remove, `roleId` the player who asks.
    MESSAGE(ApplykickingReq)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint64, memId)
};

// 1730
struct ApplykickingRsp : ProtoMessage {
    MESSAGE(ApplykickingRsp)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint64, memId)
    OPTIONAL(3, uint32, ret)
};

// 1731
struct Notifykicking : ProtoMessage {
    // Has the same fields as ApplykickingRsp, but under its own number, so the two stay
    // distinguishable.
    MESSAGE(Notifykicking)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, uint64, memId)
    OPTIONAL(3, uint32, ret)
};

// 1732 and 1733: asks whether the fight's room still exists. An answer means that it doesn't.
struct CheckRoom : ProtoMessage {
    // As only a missing room is answered, silence has to count as "still there"; don't wait for a
    // confirmation.
    MESSAGE(CheckRoom)
    OPTIONAL(1, uint64, roleId)
};
} // namespace pvpproto
