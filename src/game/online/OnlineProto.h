#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <optional>
#include <string>

namespace pvpproto {
struct ApplyBeginMatchRsp;
struct ApplyEndMatchRsp;
struct ApplyCreateTeamRsp;
struct ApplyExitTeamRsp;
struct ApplyUpdatePlayerInfoRsp;
struct ApplyJoinTeamRsp;
struct ApplyTeamReadyRsp;
struct ApplyTeamDataRsp;
struct NotifyConnectToPvp;
struct NotifyTeamData;
struct NotifyTeamReadyData;
struct NotifyRoomPublicAttr;
struct NotifyTeamMsg;
struct VantroApplyConnectToPvp;
struct VantroGameEnd;
struct VantroPlayerReconnect;
struct ApplyExitFightRoomReq;
struct ApplyExitFightRoomRsp;
struct VantroNotifyCloseRoom;
struct VantroPingRsp;
struct VantroReviveRsp;
struct NotifySendEmoji;
struct NotifyPlayerOnlineState;
struct ApplyZanRsp;
struct NotifyZan;
struct ApplykickingRsp;
struct Notifykicking;
struct CheckRoom;
} // namespace pvpproto

namespace Online {
class RoomPlayer;
}

namespace Game {
// The client's side of the PvP lobby, and the room server's side of its manager's orders. It keeps no state: requests
// leave at once, and what comes back goes to the player's record and to the scripts' table PvpClient.
class OnlineProto {
  public:
    using MapId = std::uint32_t; // level << 16 | difficulty

    // Returns the id of the formation with which the player enters a map. With `save`, scripts store it first.
    static std::uint32_t GetPlayerGroup(std::optional<MapId> mapId, bool save);
    // Stops all attempts to reach the fight's room again.
    static void SetRoomClose();

    // A client's requests.
    static void ApplyBeginMatchReq(MapId mapId, bool allDiffMatch, int eventId);
    static void ApplyEndMatchReq();
    static void ApplyCreateTeamReq(MapId mapId, bool isPublic, int activityId, bool isReady);
    static void ApplyExitTeamReq();
    static void UpdatePlayerInfoReq(std::optional<MapId> mapId);
    static void ApplyJoinTeamReq(std::uint64_t teamId, MapId mapId, std::uint64_t mgrId);
    static void ApplyTeamReady(bool ready, bool IsInFormation, MapId mapId);
    static void ApplySetRoomAccessAttr(bool value); // true opens the team to all
    static void ApplyTeamDataReq();
    static void ApplyExitFightRoomReq();
    static void ApplySendEmojiReq(int emojiIndex);
    static void ApplyZan(std::uint64_t whoId, bool isPvp); // gives a like
    static void ApplyKicking(std::uint64_t memId);
    static void ApplyCheckRoom(); // an answer comes only if the fight's room is gone

    // Joins the room of an invitation, which ends the fight that the player is in, and lets scripts load its level.
    static void AcceptInvitation(const pvpproto::NotifyConnectToPvp& invitation);

    // A client's handlers.
    static void BeginMatchRsp(std::uint16_t code, const pvpproto::ApplyBeginMatchRsp& message);
    static void EndMatchRsp(std::uint16_t code, const pvpproto::ApplyEndMatchRsp& message);
    static void CreateTeamRsp(std::uint16_t code, const pvpproto::ApplyCreateTeamRsp& message);
    static void ApplyExitTeamRsp(std::uint16_t code, const pvpproto::ApplyExitTeamRsp& message);
    static void UpdatePlayerInfoRsp(std::uint16_t code, const pvpproto::ApplyUpdatePlayerInfoRsp& message);
    static void ApplyJoinTeamRsp(std::uint16_t code, const pvpproto::ApplyJoinTeamRsp& message);
    static void TeamReadyRsp(std::uint16_t code, const pvpproto::ApplyTeamReadyRsp& message);
    static void ApplyTeamDataRsp(std::uint16_t code, const pvpproto::ApplyTeamDataRsp& message);
    static void NotifyConnectToPvp(std::uint16_t code, const pvpproto::NotifyConnectToPvp& message);
    static void NotifyTeamData(std::uint16_t code, const pvpproto::NotifyTeamData& message);
    static void NotifyTeamReadyData(std::uint16_t code, const pvpproto::NotifyTeamReadyData& message);
    static void NotifyRoomPublicAttr(std::uint16_t code, const pvpproto::NotifyRoomPublicAttr& message);
    static void NotifyTeamMsg(std::uint16_t code, const pvpproto::NotifyTeamMsg& message);
    static void ApplyExitFightRoomRsp(std::uint16_t code, const pvpproto::ApplyExitFightRoomRsp& message);
    static void ApplySendEmojiRsp(std::uint16_t code, const pvpproto::NotifySendEmoji& message);
    static void NotifyOnlineState(std::uint16_t code, const pvpproto::NotifyPlayerOnlineState& message);
    static void ApplyZanRsp(std::uint16_t code, const pvpproto::ApplyZanRsp& message);
    static void NotifyZan(std::uint16_t code, const pvpproto::NotifyZan& message);
    static void ApplykickingRsp(std::uint16_t code, const pvpproto::ApplykickingRsp& message);
    static void Notifykicking(std::uint16_t code, const pvpproto::Notifykicking& message);
    static void NotifyRoomNoExist(std::uint16_t code, const pvpproto::CheckRoom& message);

    // The room server's requests and handlers (OnlineProtoRoom.cpp).
    static void ApplyRevive(std::uint64_t roleId, int money, int count);
    static void WriteLog(const Online::RoomPlayer& player, int type, const std::string& msg);
    static void VantroApplyConnectToPvpRsp(std::uint16_t code, const pvpproto::VantroApplyConnectToPvp& message);
    static void VantroGameEndRsp(std::uint16_t code, const pvpproto::VantroGameEnd& message);
    static void VantroApplyReconnect(std::uint16_t code, const pvpproto::VantroPlayerReconnect& message);
    static void ServerPlayerExit(std::uint16_t code, const pvpproto::ApplyExitFightRoomReq& message);
    static void VantroNotifyCloseRoom(std::uint16_t code, const pvpproto::VantroNotifyCloseRoom& message);
    static void VantroPingRsp(std::uint16_t code, const pvpproto::VantroPingRsp& message);
    static void VantroReviveRsp(std::uint16_t code, const pvpproto::VantroReviveRsp& message);

    DESCRIBE_CLASS(OnlineProto, ());
};
} // namespace Game
