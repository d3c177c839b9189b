/*
 * Turns the scripts' lobby calls into messages for the game server, and hands its answers and
 * notices to functions of PvpClient. A request that needs a formation gets its id from
 * GetPlayerGroup, which reads the map id and may also store the choice. SetTeam keeps the player's
 * team id in step with what is sent and heard. An invitation takes a longer path:
 * NotifyConnectToPvp checks it and may ask the scripts, then AcceptInvitation fills FightConfig
 * and RoomData before it starts the client.
 */
#include "game/online/OnlineProto.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "game/account/Player.h"
#include "game/config/records/Online.h"
#include "game/maps/Map.h"
#include "game/net/Net.h"
#include "game/net/ReConnection.h"
#include "game/online/FightConfig.h"
#include "game/online/FightInterface.h"
#include "game/online/OnlineStart.h"
#include "game/online/room/RoomData.h"
#include "game/online/room/RoomPlayer.h"
#include "game/ui/dialogs/MessageBox.h"
#include "protocol/pvpproto/Ids.h"
#include "protocol/pvpproto/Lobby.h"
#include "protocol/pvpproto/Room.h"

namespace Game {
using Online::FightConfig, UNet::Net;

// UpdatePlayerInfoReq is described apart from the rest because scripts may call it without an
// argument. It then gets an empty map id, for which GetPlayerGroup returns the fallback formation.
template <class Reader>
void OnlineProto::DescribeMembers(Reader& d) {
    MEMBERS(OnlineProto, GetPlayerGroup, SetRoomClose, ApplyBeginMatchReq, ApplyEndMatchReq, ApplyCreateTeamReq,
            ApplyExitTeamReq, ApplyJoinTeamReq, ApplyTeamReady, ApplySetRoomAccessAttr, ApplyTeamDataReq,
            ApplyExitFightRoomReq, ApplySendEmojiReq, ApplyZan, ApplyKicking, ApplyCheckRoom, AcceptInvitation,
            ApplyRevive, WriteLog)
    d.Member("UpdatePlayerInfoReq", &OnlineProto::UpdatePlayerInfoReq, Engine::Defaults(nullptr));
}

REGISTER(OnlineProto)

namespace {
// The Type of a level's row.
constexpr int OneGirlLevel = 1;
constexpr int SquadLevel = 2;

// Returns a request whose sender the game server will fill in.
template <class Request>
Request FromMe() {
    // The role id is set even though it is 0, so that the field is written into the message; an
    // ApplyEndMatchReq would otherwise have no content.
    Request request;
    request.set_roleId(0);
    return request;
}

// A team id of 0 means that the player is in no team. Before there is a player record the id is
// simply dropped.
void SetTeam(std::uint64_t teamId) {
    if (Player::me) Player::me->teamid = teamId;
}

// Works on the player's current formation and leaves its id as it is. The script's answer is
// ignored, unlike in OneGirlFormation. Player::me must exist, which GetPlayerGroup checks before
// it calls this.
std::uint32_t SquadFormation(bool save) {
    const int id = Player::me->currentEquipSolutionId;
    if (save) {
        Lua::Call("PvpCommon.UpdatePvpSolution", id);
        Engine::Settings::SetInt("3p9cTeamId", id);
    }
    return id;
}

// Each one-girl level has a formation id of its own, SolutionBegin + level. With save, the script
// may answer with another id, and that one is both returned and made current: if it answers 4012
// to 4011, the result is 4012. Without save, the result is 4011 and the player's record stays
// untouched. Needs Player::me, as SquadFormation does.
std::uint32_t OneGirlFormation(int level, bool save) {
    std::uint32_t id = FightConfig::SolutionBegin + level;
    if (save) {
        id = Lua::Call<std::uint32_t>("PvpCommon.UpdatePvpSolution", id);
        Player::me->currentEquipSolutionId = static_cast<int>(id);
    }
    return id;
}

// Returns true if its player takes part in the match, and isn't one of the robots.
bool IsForPlayer(const pvpproto::NotifyConnectToPvp& invitation) {
    // Seats count from 1, so seat 2 is list()[1] and seat 0 is refused. The range is tested before
    // the list is indexed, and a serverid of 0 marks a robot.
    const std::uint32_t seat = invitation.myidx();
    const auto& players = invitation.players();
    return players && seat >= 1 && seat <= players->list().size() && players->list()[seat - 1]->serverid() != 0;
}
} // namespace

// Splits the map id and decides by level first, then by the row's Type. For example, 720897 is 11
// << 16 | 1, which is level 11 with difficulty 1. Only the squad and one-girl cases store
// anything, so save has no effect on the other paths.
std::uint32_t OnlineProto::GetPlayerGroup(std::optional<MapId> mapId, bool save) {
    const int stored = Engine::Settings::GetInt("currentEquipSolutionId", 0);
    // A setting of 0 counts as not set, and gives formation 1.
    const std::uint32_t fallback = stored == 0 ? 1 : stored;
    // No map and map 0 are treated alike, before any level is looked up.
    if (mapId.value_or(0) == 0) return fallback;

    const auto [level, difficulty] = Online::LevelKey::Of(*mapId);
    // Levels from RoyaleId up don't need a row or a player record. All levels above it share one
    // formation, so 101 and 103 give the same id.
    if (level > Online::LevelKey::RoyaleId) return FightConfig::SolutionBegin + FightConfig::TeamFightSolutionId;
    if (level == Online::LevelKey::RoyaleId) return FightConfig::SolutionBegin + Online::LevelKey::RoyaleId;

    const auto row = FightConfig::GetPvpLevelInfoById(level, difficulty);
    // A missing row is logged but doesn't stop the request, which goes out with the fallback. The
    // log shows the whole map id: level 14 with difficulty 1 appears as 917505.
    if (!row) Logger::Error("can not find online map: {0}", *mapId);
    if (!row || !Player::me) return fallback;
    if (row->Type == SquadLevel) return SquadFormation(save);
    // A row of any other Type is no error, and gets the fallback too.
    return row->Type == OneGirlLevel ? OneGirlFormation(level, save) : fallback;
}

void OnlineProto::SetRoomClose() { UNet::ReConnection::roomClose = true; }

// ---- Requests

void OnlineProto::ApplyBeginMatchReq(MapId mapId, bool allDiffMatch, int eventId) {
    pvpproto::ApplyBeginMatchReq request;
    request.set_mapId(mapId);
    // Choosing the formation has side effects here: with save, the scripts and the player's
    // settings or record may be updated before the request is sent.
    request.set_solutionId(GetPlayerGroup(mapId, /*save=*/true));
    request.set_allDiffMatch(allDiffMatch);
    request.set_activityId(eventId);
    Net::Send(pvpproto::CMD_APPLY_BEGIN_MATCH_REQ, request);
}

void OnlineProto::ApplyEndMatchReq() {
    Net::Send(pvpproto::CMD_APPLY_END_MATCH_REQ, FromMe<pvpproto::ApplyEndMatchReq>());
}

void OnlineProto::ApplyCreateTeamReq(MapId mapId, bool isPublic, int activityId, bool isReady) {
    pvpproto::ApplyCreateTeamReq request;
    request.set_mapId(mapId);
    request.set_solutionId(GetPlayerGroup(mapId, /*save=*/true));
    request.set_isPublic(isPublic);
    request.set_activityId(activityId);
    request.set_isReady(isReady);
    Net::Send(pvpproto::CMD_APPLY_CREATE_TEAM_REQ, request);
}

void OnlineProto::ApplyExitTeamReq() {
    // The team is forgotten at once, without waiting for the answer. ApplyExitTeamRsp clears the
    // id again, whatever its ret.
    SetTeam(0);
    Net::Send(pvpproto::CMD_APPLY_EXIT_TEAM_REQ, FromMe<pvpproto::ApplyExitTeamReq>());
}

void OnlineProto::UpdatePlayerInfoReq(std::optional<MapId> mapId) {
    auto request = FromMe<pvpproto::ApplyUpdatePlayerInfoReq>();
    request.set_solutionId(GetPlayerGroup(mapId, /*save=*/true));
    Net::Send(pvpproto::CMD_APPLY_UPDATE_PLAYERINFO_REQ, request);
}

void OnlineProto::ApplyJoinTeamReq(std::uint64_t teamId, MapId mapId, std::uint64_t mgrId) {
    auto request = FromMe<pvpproto::ApplyJoinTeamReq>();
    request.set_teamId(teamId);
    // During a fight the formation is only worked out and not stored, so the player's current one
    // doesn't change under it. If the team accepts, ApplyJoinTeamRsp stores the formation for the
    // team's map.
    request.set_solutionId(GetPlayerGroup(mapId, /*save=*/!Map::isFight()));
    request.set_mgrid(mgrId);
    Net::Send(pvpproto::CMD_APPLY_JOIN_TEAM_REQ, request);
}

void OnlineProto::ApplyTeamReady(bool ready, bool IsInFormation, MapId mapId) {
    auto request = FromMe<pvpproto::ApplyTeamReadyReq>();
    request.set_ready(ready);
    request.set_mapId(mapId);
    request.set_IsInFormation(IsInFormation);
    Net::Send(pvpproto::CMD_APPLY_TEAM_READY_REQ, request);
}

void OnlineProto::ApplySetRoomAccessAttr(bool value) {
    auto request = FromMe<pvpproto::ApplyModifyRoomPublicAttrReq>();
    request.set_isPublic(value);
    Net::Send(pvpproto::CMD_APPLY_MODIFY_ROOM_PUBLIC_REQ, request);
}

void OnlineProto::ApplyTeamDataReq() {
    Net::Send(pvpproto::CMD_APPLY_TEAM_DATA_REQ, FromMe<pvpproto::ApplyTeamDataReq>());
}

void OnlineProto::ApplyExitFightRoomReq() {
    // As when leaving a team, the id is cleared before the server answers, and once more in
    // ApplyExitFightRoomRsp.
    SetTeam(0);
    Net::Send(pvpproto::CMD_APPLY_EXIT_FIGHT_ROOM_REQ, FromMe<pvpproto::ApplyExitFightRoomReq>());
}

void OnlineProto::ApplySendEmojiReq(int emojiIndex) {
    auto request = FromMe<pvpproto::ApplySendEmoji>();
    request.set_emojiIndex(emojiIndex);
    Net::Send(pvpproto::CMD_APPLY_SEND_EMOJI_REQ, request);
}

void OnlineProto::ApplyZan(std::uint64_t whoId, bool isPvp) {
    auto request = FromMe<pvpproto::ApplyZanReq>();
    request.set_whoId(whoId);
    request.set_isPvp(isPvp);
    Net::Send(pvpproto::CMD_APPLY_ZAN_REQ, request);
}

void OnlineProto::ApplyKicking(std::uint64_t memId) {
    auto request = FromMe<pvpproto::ApplykickingReq>();
    request.set_memId(memId);
    Net::Send(pvpproto::CMD_APPLY_KICKING_REQ, request);
}

void OnlineProto::ApplyCheckRoom() { Net::Send(pvpproto::CMD_APPLY_CHECK_ROOM_REQ, FromMe<pvpproto::CheckRoom>()); }

// ---- Matching and the fight's room

void OnlineProto::BeginMatchRsp(std::uint16_t, const pvpproto::ApplyBeginMatchRsp& message) {
    Lua::Call("PvpClient.ApplyBeginMatchRsp", message.ret());
}

void OnlineProto::EndMatchRsp(std::uint16_t, const pvpproto::ApplyEndMatchRsp& message) {
    Lua::Call("PvpClient.ApplyEndMatchRsp", message.ret());
}

// An invitation may come at any moment. Scripts that have a function for it decide whether it is accepted now; they may
// keep it, and accept it later.
void OnlineProto::NotifyConnectToPvp(std::uint16_t, const pvpproto::NotifyConnectToPvp& message) {
    // An invitation with no valid seat for this player is dropped here, so neither the scripts nor
    // FightConfig see it.
    if (!IsForPlayer(message)) {
        Logger::Warn("the invitation to room {0} doesn't list its player", message.roomId());
        return;
    }

    constexpr std::string_view Question = "PvpClient.OnInvitation";
    // The scripts get a shared copy, which doesn't depend on this handler's message. They can
    // therefore hold it and pass it to AcceptInvitation at a later time.
    const auto invitation = std::make_shared<pvpproto::NotifyConnectToPvp>(message);
    // Without a script function the invitation is accepted at once. With one, only an answer of
    // true accepts it now.
    if (Lua::GetInPath<Engine::LuaFunction>(Question) && !Lua::Call<bool>(Question, invitation)) return;
    AcceptInvitation(*invitation);
}

void OnlineProto::AcceptInvitation(const pvpproto::NotifyConnectToPvp& invitation) {
    // The map is set before FightConfig::Init, and the room's data is in place before the client
    // starts to connect. Keep this order when adding steps.
    FightConfig::_isFromEntry = true;
    FightConfig::MapId = invitation.mapid();
    FightConfig::Init();
    Online::RoomData::Init(invitation);
    Online::OnlineStart::StartClient(invitation.ip(), invitation.port(), invitation.myidx());

    // These are written after Init and StartClient, so the invitation's values replace whatever
    // the fields held until then.
    FightConfig::IsWaitReconnect = invitation.reconnect();
    FightConfig::IsLoadingEnd = false;
    FightConfig::RoomId = invitation.roomId();
    MessageBox::HideDialog();

    // A player who returns to a running team fight goes straight to loading; the screen of
    // opponents is for a fresh start only.
    const bool showsOpponents = FightConfig::isTeamFight() && !invitation.reconnect();
    Lua::Call(showsOpponents ? "PvpClient.OpenBattleMatch" : "PvpClient.Loading", invitation.mapid());
}

void OnlineProto::ApplyExitFightRoomRsp(std::uint16_t, const pvpproto::ApplyExitFightRoomRsp&) {
    SetTeam(0);
    Lua::Call("PvpClient.ApplyExitFightRoomRsp");
}

void OnlineProto::NotifyRoomNoExist(std::uint16_t, const pvpproto::CheckRoom&) {
    // Reconnecting is stopped before the scripts hear of it, so they already find the room closed
    // when they act on the news.
    SetRoomClose();
    Lua::Call("PvpClient.RoomNoExistTipBackHome");
}

// ---- Teams

void OnlineProto::CreateTeamRsp(std::uint16_t, const pvpproto::ApplyCreateTeamRsp& message) {
    // The id comes from the answer's own field and not from its team, which is passed on to the
    // scripts as it is.
    SetTeam(message.teamId());
    Lua::Call("PvpClient.ApplyCreateTeamRsp", message.team());
}

void OnlineProto::ApplyExitTeamRsp(std::uint16_t, const pvpproto::ApplyExitTeamRsp& message) {
    SetTeam(0);
    Lua::Call("PvpClient.ApplyExitTeamRsp", message.ret());
}

// The answer changes nothing in the player's record, and the scripts aren't told of it. The same
// holds for TeamReadyRsp.
void OnlineProto::UpdatePlayerInfoRsp(std::uint16_t, const pvpproto::ApplyUpdatePlayerInfoRsp&) {}

void OnlineProto::ApplyJoinTeamRsp(std::uint16_t, const pvpproto::ApplyJoinTeamRsp& message) {
    const auto& team = message.team();
    // A ret of 0 means that the player has joined. Any other ret leaves the old team id in place:
    // a player in team 40 who gets ret 2 with team 41 stays in 40. The scripts are told in both
    // cases.
    if (message.ret() == 0) {
        const std::uint64_t teamId = team ? team->teamId() : 0;
        SetTeam(teamId);
        // Called for what it stores, not for its result. The map is the team's own, which may
        // differ from the one in the request.
        if (teamId != 0) GetPlayerGroup(team->mapid(), /*save=*/true);
    }
    Lua::Call("PvpClient.ApplyJoinTeamRsp", message.ret(), team);
}

void OnlineProto::TeamReadyRsp(std::uint16_t, const pvpproto::ApplyTeamReadyRsp&) {}

void OnlineProto::ApplyTeamDataRsp(std::uint16_t, const pvpproto::ApplyTeamDataRsp& message) {
    // An answer without a team leaves the id alone, but the scripts still hear it and get nil.
    if (message.team()) SetTeam(message.team()->teamId());
    Lua::Call("PvpClient.ApplyTeamDataRsp", message.team());
}

void OnlineProto::NotifyTeamData(std::uint16_t, const pvpproto::NotifyTeamData& message) {
    // Unlike the answer to ApplyTeamDataReq, a notice without a team is dropped without a word to
    // the scripts.
    if (!message.team()) return;

    SetTeam(message.team()->teamId());
    Lua::Call("PvpClient.NotifyTeamData", message.team());
}

void OnlineProto::NotifyTeamReadyData(std::uint16_t, const pvpproto::NotifyTeamReadyData& message) {
    // The team is unpacked into separate arguments here, and the player's team id isn't touched.
    if (const auto& team = message.team())
        Lua::Call("PvpClient.NotifyTeamReadyData", team->whoId(), team->whoName(), team->players());
}

void OnlineProto::NotifyRoomPublicAttr(std::uint16_t, const pvpproto::NotifyRoomPublicAttr& message) {
    Lua::Call("PvpClient.NotifyRoomPublicAttr", message.isPublic());
}

void OnlineProto::ApplykickingRsp(std::uint16_t, const pvpproto::ApplykickingRsp& message) {
    Lua::Call("PvpClient.ApplyKickingRsp", message.memId(), message.ret());
}

void OnlineProto::Notifykicking(std::uint16_t, const pvpproto::Notifykicking& message) {
    // The notice may be about another member, so the id is cleared only if the removed one is this
    // player. For player 7, memId 8 changes nothing and memId 7 sets the team to 0. The scripts
    // hear of both.
    if (Player::me && message.memId() == Player::me->id) SetTeam(0);
    Lua::Call("PvpClient.NotifyKicking", message.roleId(), message.memId());
}

// ---- What players signal to each other

void OnlineProto::NotifyTeamMsg(std::uint16_t, const pvpproto::NotifyTeamMsg& message) {
    Lua::Call("PvpClient.NotifyTeamMsg", message.msg());
}

void OnlineProto::ApplySendEmojiRsp(std::uint16_t, const pvpproto::NotifySendEmoji& message) {
    // The scripts get the emoji before its sender: emoji 2 from player 5 arrives as 2, 5.
    Lua::Call("PvpClient.ApplySendEmojiRsp", message.emojiIndex(), message.sendId());
}

void OnlineProto::NotifyOnlineState(std::uint16_t, const pvpproto::NotifyPlayerOnlineState& message) {
    Lua::Call("PvpClient.NotifyOnlineState", message.roleId(), message.state());
}

void OnlineProto::ApplyZanRsp(std::uint16_t, const pvpproto::ApplyZanRsp& message) {
    Lua::Call("PvpClient.ApplyZanRsp", message.ret());
}

void OnlineProto::NotifyZan(std::uint16_t, const pvpproto::NotifyZan& message) {
    Lua::Call("PvpClient.NotifyZan", message.whoId(), message.whoName());
}
} // namespace Game
