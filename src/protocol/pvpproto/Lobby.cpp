/*
 * Sets up the messages for matchmaking, teams and signals between players. Only the team and its
 * readiness records are registered for scripts; requests, answers and notices are not.
 */
#include "protocol/pvpproto/Lobby.h"
#include "engine/reflect/Register.h"
#include "protocol/ProtoLayout.h"

// Records such as Team and PlayerReadyData stand here beside the messages that carry them, so a
// new nested type needs its entry too.
DEFINE_MESSAGES(pvpproto, ApplyBeginMatchReq, ApplyBeginMatchRsp, ApplyEndMatchReq, ApplyEndMatchRsp,
                ApplyCreateTeamReq, Team, ApplyCreateTeamRsp, ApplyJoinTeamReq, ApplyJoinTeamRsp, ApplyExitTeamReq,
                ApplyExitTeamRsp, ApplyUpdatePlayerInfoReq, ApplyUpdatePlayerInfoRsp, ApplyTeamReadyReq,
                ApplyTeamReadyRsp, ApplyTeamDataReq, ApplyTeamDataRsp, ApplyModifyRoomPublicAttrReq, NotifyTeamData,
                PlayerReadyData, TeamReadyData, NotifyTeamReadyData, NotifyRoomPublicAttr, ApplySendEmoji,
                NotifySendEmoji, NotifyTeamMsg, NotifyPlayerOnlineState, ApplyZanReq, ApplyZanRsp, NotifyZan,
                ApplykickingReq, ApplykickingRsp, Notifykicking, CheckRoom)

// What scripts read or build.
REGISTER(pvpproto::Team, pvpproto::PlayerReadyData, pvpproto::TeamReadyData)
