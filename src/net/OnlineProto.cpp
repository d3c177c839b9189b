/*
 * Holds the handlers for pvpproto messages about teams, matches and rooms. Each method passes
 * NOT_BUILT a phrase for what its message calls for, and does nothing else. ApplyCheckRoom and
 * ApplyRevive take no message, and their phrases describe questions to be asked. The rest share
 * one form: a 16-bit number and a message by const reference. The parameters have no names because
 * no body reads them.
 */
#include "net/OnlineProto.h"
#include "engine/NotBuilt.h"

namespace Game {
void OnlineProto::ApplyCheckRoom() { NOT_BUILT("asks whether the fight's room still exists"); }

// Its phrase belongs with that of VantroReviveRsp, which speaks of the player who paid.
void OnlineProto::ApplyRevive(std::uint64_t, int, int) { NOT_BUILT("asks the manager for a paid revive"); }

void OnlineProto::BeginMatchRsp(std::uint16_t, const pvpproto::ApplyBeginMatchRsp&) {
    NOT_BUILT("shows that the match is being looked for");
}

void OnlineProto::EndMatchRsp(std::uint16_t, const pvpproto::ApplyEndMatchRsp&) {
    NOT_BUILT("shows that the search has ended");
}

void OnlineProto::CreateTeamRsp(std::uint16_t, const pvpproto::ApplyCreateTeamRsp&) {
    NOT_BUILT("takes the new team over");
}

void OnlineProto::ApplyExitTeamRsp(std::uint16_t, const pvpproto::ApplyExitTeamRsp&) { NOT_BUILT("leaves the team"); }

void OnlineProto::UpdatePlayerInfoRsp(std::uint16_t, const pvpproto::ApplyUpdatePlayerInfoRsp&) {
    NOT_BUILT("ends the update of the loadout");
}

void OnlineProto::ApplyJoinTeamRsp(std::uint16_t, const pvpproto::ApplyJoinTeamRsp&) { NOT_BUILT("joins a team"); }

void OnlineProto::TeamReadyRsp(std::uint16_t, const pvpproto::ApplyTeamReadyRsp&) { NOT_BUILT("shows who is ready"); }

// The answer here and the notice in NotifyTeamData both bring the team's data, but in two message
// types, so a change to one handler doesn't reach the other.
void OnlineProto::ApplyTeamDataRsp(std::uint16_t, const pvpproto::ApplyTeamDataRsp&) {
    NOT_BUILT("takes the team's data over");
}

void OnlineProto::NotifyConnectToPvp(std::uint16_t, const pvpproto::NotifyConnectToPvp&) {
    NOT_BUILT("starts the fight on the room server named");
}

void OnlineProto::NotifyTeamData(std::uint16_t, const pvpproto::NotifyTeamData&) {
    NOT_BUILT("takes the changed team over");
}

void OnlineProto::NotifyTeamReadyData(std::uint16_t, const pvpproto::NotifyTeamReadyData&) {
    NOT_BUILT("shows who became ready");
}

void OnlineProto::NotifyRoomPublicAttr(std::uint16_t, const pvpproto::NotifyRoomPublicAttr&) {
    NOT_BUILT("shows whether the room is open to all");
}

void OnlineProto::NotifyTeamMsg(std::uint16_t, const pvpproto::NotifyTeamMsg&) {
    NOT_BUILT("shows a line of the team's chat");
}

// The message type has no Rsp in its name, unlike the method; the same goes for VantroGameEndRsp.
void OnlineProto::VantroApplyConnectToPvpRsp(std::uint16_t, const pvpproto::VantroApplyConnectToPvp&) {
    NOT_BUILT("makes the room for its players");
}

void OnlineProto::VantroGameEndRsp(std::uint16_t, const pvpproto::VantroGameEnd&) { NOT_BUILT("ends the process"); }

void OnlineProto::VantroApplyReconnect(std::uint16_t, const pvpproto::VantroPlayerReconnect&) {
    NOT_BUILT("lets a player come back");
}

// Takes the request to leave, a Req type, while ApplyExitFightRoomRsp takes the answer to it. The
// two are opposite sides of one exchange.
void OnlineProto::ServerPlayerExit(std::uint16_t, const pvpproto::ApplyExitFightRoomReq&) {
    NOT_BUILT("takes a player out of the room");
}

void OnlineProto::ApplyExitFightRoomRsp(std::uint16_t, const pvpproto::ApplyExitFightRoomRsp&) {
    NOT_BUILT("leaves the room");
}

// Has the same phrase as VantroGameEndRsp: two different messages lead to the same end.
void OnlineProto::VantroNotifyCloseRoom(std::uint16_t, const pvpproto::VantroNotifyCloseRoom&) {
    NOT_BUILT("ends the process");
}

void OnlineProto::VantroPingRsp(std::uint16_t, const pvpproto::VantroPingRsp&) {
    NOT_BUILT("accepts the manager's sign of life");
}

void OnlineProto::VantroReviveRsp(std::uint16_t, const pvpproto::VantroReviveRsp&) {
    NOT_BUILT("revives the player who paid");
}

// Takes a Notify type although the method is named as the handler of an answer.
void OnlineProto::ApplySendEmojiRsp(std::uint16_t, const pvpproto::NotifySendEmoji&) { NOT_BUILT("shows an emoji"); }

void OnlineProto::NotifyOnlineState(std::uint16_t, const pvpproto::NotifyPlayerOnlineState&) {
    NOT_BUILT("shows who is online");
}

void OnlineProto::ApplyZanRsp(std::uint16_t, const pvpproto::ApplyZanRsp&) { NOT_BUILT("ends the giving of a like"); }

void OnlineProto::NotifyZan(std::uint16_t, const pvpproto::NotifyZan&) { NOT_BUILT("shows a like"); }

void OnlineProto::ApplykickingRsp(std::uint16_t, const pvpproto::ApplykickingRsp&) {
    NOT_BUILT("ends the removing of a member");
}

void OnlineProto::Notifykicking(std::uint16_t, const pvpproto::Notifykicking&) {
    NOT_BUILT("tells the player that he was removed");
}

// The type is CheckRoom, which goes with the question in ApplyCheckRoom.
void OnlineProto::NotifyRoomNoExist(std::uint16_t, const pvpproto::CheckRoom&) {
    NOT_BUILT("leaves a fight whose room is gone");
}
} // namespace Game
