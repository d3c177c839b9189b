// What a room server asks of its manager during a fight, and what the manager orders.
#include "core/LogAlways.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/net/Net.h"
#include "game/online/FightConfig.h"
#include "game/online/OnlineProto.h"
#include "game/online/OnlineStart.h"
#include "game/online/PvpServer.h"
#include "game/online/coop/FightRevive.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomData.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/units/DamageStatus.h"
#include "game/utils/Utils.h"
#include "protocol/pvpproto/Ids.h"
#include "protocol/pvpproto/Room.h"

namespace Game {
using namespace Online;

namespace {
// Returns null both when there is no room yet and when the role isn't in it, so callers must check
// the result. Fight::Ins itself has to exist.
std::shared_ptr<RoomPlayer> PlayerOf(std::uint64_t roleId) {
    return Fight::Ins->room ? Fight::Ins->room->FindPlayerByRoleId(roleId) : nullptr;
}

// Returns false for an order that was meant for another room. Some managers name none.
template <class Order>
bool IsForThisRoom(const Order& order) {
    // An order without a room id is accepted. One that names a room must match
    // FightConfig::RoomId, or it is logged and the caller drops it.
    if (!order.has_roomId() || order.roomId() == FightConfig::RoomId) return true;

    Logger::Warn("the manager's order is for room {0}", order.roomId());
    return false;
}

// Brings back the whole squad for one payment. The player must have a team, which VantroReviveRsp
// checks first.
void ReviveSquad(RoomPlayer& player) {
    // The loop runs over a copy of the list, so a step that changes the team's members can't
    // invalidate it.
    for (const auto& member : std::vector(player.team->members)) {
        member->OnlineRevive(/*IsTeam=*/true);
        FightRevive::Ins->Remove(member);
        member->playerController->DamageCom()->damageStatus->GetStatusRevive().Update(ReviveState::TeamAlive, 0, 0);
        member->Object()->SetActive(true);
        member->ReviveClear();
    }
    // Counted once for each paid revival, however many members came back. The team stops being
    // dead only after all of them have been handled.
    ++player.PayReviveTimes;
    player.team->IsTeamDead = false;
}
} // namespace

// The manager's answer comes later, to VantroReviveRsp, and is matched to the player by role id
// alone. Nobody is revived here.
void OnlineProto::ApplyRevive(std::uint64_t roleId, int money, int count) {
    pvpproto::VantroReviveReq request;
    request.set_roleId(roleId);
    request.set_money(money);
    request.set_count(count);
    request.set_roomId(FightConfig::RoomId);
    UNet::Net::Send(pvpproto::CMD_VANTRO_REVIVE_REQ, request);
}

void OnlineProto::WriteLog(const RoomPlayer& player, int type, const std::string& msg) {
    pvpproto::VantroWriteLog line;
    line.set_roleId(player.RoleId());
    line.set_log_type(type);
    line.set_msg(msg);
    line.set_roomId(FightConfig::RoomId);
    UNet::Net::Send(pvpproto::CMD_VANTRO_WRITE_LOG, line);
}

void OnlineProto::VantroApplyConnectToPvpRsp(std::uint16_t, const pvpproto::VantroApplyConnectToPvp& message) {
    LogAlways("[connect rsp] room id is: {0}", message.roomId());
    const auto link = Fight::Ins->pvpServer;
    if (!link || !link->pEndCall || !IsForThisRoom(message)) return; // nobody asked, or the room is there already

    // The fight's settings are copied before Init runs. RoomId isn't among them: it must be known
    // earlier, since IsForThisRoom compares with it.
    FightConfig::_isFromEntry = true;
    FightConfig::roomSeed = message.seed();
    FightConfig::MapId = message.mapid();
    FightConfig::IsPublic = message.isPublic();
    FightConfig::Init();

    // An empty list of players, or an exception from RoomData::Init or from the waiting call,
    // aborts the start with the error's text.
    try {
        if (!message.has_players() || message.players()->list().empty())
            throw Engine::Error("Data of rsp.player is null!");
        RoomData::Init(message);
        // The call is taken out of the link before it runs, so a repeated answer finds pEndCall
        // empty and is ignored. It runs after RoomData::Init, and can rely on the room's data.
        std::exchange(link->pEndCall, {})();
    } catch (const std::exception& error) {
        OnlineStart::Abort(error.what());
    }
}

void OnlineProto::VantroGameEndRsp(std::uint16_t, const pvpproto::VantroGameEnd& message) {
    if (!IsForThisRoom(message)) return;

    // The flag is set before QuitGame, so it is already there during shutdown. An order may also
    // come when there is no PvpServer.
    if (PvpServer::Ins) PvpServer::Ins->hasFarewell = true;
    Utils::QuitGame();
}

void OnlineProto::VantroNotifyCloseRoom(std::uint16_t, const pvpproto::VantroNotifyCloseRoom&) { Utils::QuitGame(); }

void OnlineProto::VantroPingRsp(std::uint16_t, const pvpproto::VantroPingRsp&) {}

void OnlineProto::VantroApplyReconnect(std::uint16_t, const pvpproto::VantroPlayerReconnect& message) {
    // Players are matched by their index in the room, not by role id. An index that nobody has
    // does nothing.
    for (const auto& player : Fight::Players())
        if (player->index == message.playerIdx()) player->Reconnect();
}

void OnlineProto::ServerPlayerExit(std::uint16_t, const pvpproto::ApplyExitFightRoomReq& message) {
    // Logged before the room is checked, so orders for other rooms show up in the log as well.
    LogAlways("[ExitMatchRoomRe {0} {1}", message.roomId(), message.ShouldClose());
    if (!IsForThisRoom(message)) return;

    // The player is marked as gone even if the room stays open. If the role is unknown, this is
    // skipped, but the order to close is still obeyed.
    if (const auto player = PlayerOf(message.roleId())) {
        player->isGiveUp = true;
        player->playerStatus->PlayerServerOnline().Update(OnlineState::Offline);
    }
    // Only a value of 1 closes the room; with any other, the fight goes on for those who remain.
    if (message.ShouldClose() != 1) return;

    // GameEnd needs both a game mode and a loaded level. Until then the end is reported directly.
    if (GameMode::instance && FightConfig::IsServerLoadingEnd)
        GameMode::instance->GameEnd(emGameEndType::GET_EXIT, /*isOrder=*/false);
    else
        PvpServer::NotifyPvpGameEnd(); // all have left before there was a level
}

void OnlineProto::VantroReviveRsp(std::uint16_t, const pvpproto::VantroReviveRsp& message) {
    const auto player = PlayerOf(message.roleId());
    // The player may have left the room while the payment was under way; the answer is then
    // dropped.
    if (!player || !player->team) return;

    if (message.success()) ReviveSquad(*player);
    // Both marks are cleared whether the payment succeeded or not, so a failure doesn't leave the
    // player waiting. The log then says in Chinese that the revival succeeded or failed.
    player->team->NeedMoneyForLive = false;
    player->IsInMoneyRevive = false;
    LogAlways(message.success() ? "复活成功" : "复活失败");
}
} // namespace Game
