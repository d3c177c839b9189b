/*
 * Connects message ids to the functions that handle them, once per process. Initialize subscribes
 * to the loss of the connection, then registers the gsproto messages directly and the pvpproto
 * messages through RegisterFor. The latter wraps each handler in a check of the role in which the
 * process runs, because clients and room servers register the same table. After that, control
 * comes back only through Net, which calls the handler of an arriving message.
 */
#include "app/startup/ProtoRegister.h"
#include "core/Logger.h"
#include "features/cafe/net/NCafeNetController.h"
#include "features/live2d/Live2DMgr.h"
#include "game/account/GachaInfoMgr.h"
#include "game/account/Login.h"
#include "game/account/PetMgr.h"
#include "game/account/Player.h"
#include "game/account/social/CommentManager.h"
#include "game/account/social/EmailManager.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/inventory/LvPassEquipManager.h"
#include "game/net/Net.h"
#include "game/net/ReConnection.h"
#include "game/online/FightConfig.h"
#include "game/online/OnlineProto.h"
#include "game/online/royale/ChickenInfoMgr.h"
#include "game/online/team/KillData.h"
#include "protocol/gsproto/FightHistory.h"
#include "protocol/gsproto/Girls.h"
#include "protocol/gsproto/House.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Items.h"
#include "protocol/gsproto/Login.h"
#include "protocol/gsproto/Player.h"
#include "protocol/gsproto/Social.h"
#include "protocol/pvpproto/Ids.h"
#include "protocol/pvpproto/Lobby.h"
#include "protocol/pvpproto/Room.h"

namespace Game {
using UNet::Net;
using UNet::ReConnection;

namespace {
// The role a message is meant for. A process has exactly one of the two at a time.
enum class Receiver { Client, RoomServer };

// Ignores a message that reaches the wrong one: the manager's order to a room server would end a player's game or
// change her fight, and an invitation to a match would turn a room server into a client.
template <class T>
void RegisterFor(Receiver receiver, int messageId, void (*handle)(std::uint16_t, const T&)) {
    // Net keeps the lambda after this function has returned, so everything is captured by value.
    Net::Register<T>(messageId, [receiver, messageId, handle](std::uint16_t code, const T& message) {
        // The role is asked for with each message and not at registration, so the table may be
        // filled before the role is settled.
        const Receiver own = Online::FightConfig::IsServer() ? Receiver::RoomServer : Receiver::Client;
        // A misdirected message leaves a warning and is otherwise dropped; the sender gets no
        // answer from here. If a client receives CMD_NOTIFY_CLOSE_VANTRO_ROOM, its own role is
        // Client, the receiver is RoomServer, and the log says that the message is for room
        // servers only.
        if (own == receiver)
            handle(code, message);
        else
            Logger::Warn("Message {0} is for {1} only", messageId,
                         own == Receiver::Client ? "room servers" : "clients");
    });
}
} // namespace

// These handlers go to Net without a check of the role, so a room server that received such a
// message would run them, too. A message that only one role may act on belongs in RegisterFor
// instead.
static void RegisterGameServer() {
    Net::Register(gsproto::CMD_LOGIN_RSP, &Login::PlayerLogineRsp);
    Net::Register(gsproto::NTF_PLAYERDATA, &Login::PlayerLogined);
    // This is the answer to the keep-alive of the gsproto side. The room server's ping has an id
    // and a handler of its own in InitServer.
    Net::Register(gsproto::CMD_KEEP_ALIVE_RSP, &ReConnection::PingRsp);
    Net::Register(gsproto::CMD_CHATTING_RSP, &Player::OnReciveChatMessageRsp);
    Net::Register(gsproto::NTF_CHATTING_MSG, &Player::OnReciveChatMessage);
    Net::Register(gsproto::CMD_GET_MAIL_RSP, &EmailManager::LoadMailInfo);
    Net::Register(gsproto::CMD_ADD_MAIL_NTF, &EmailManager::AddMailInfo);
    Net::Register(gsproto::CMD_GET_MAIL_ITEM_RSP, &EmailManager::GetMailItem);
    Net::Register(gsproto::CMD_SET_MAIL_READ_RSP, &EmailManager::SetMailRead);
    Net::Register(gsproto::CMD_DEL_MAIL_RSP, &EmailManager::DelMail);
    // The message type is spelled out because a template argument can't be deduced from a lambda.
    Net::Register<gsproto::C2SCallRsp>(gsproto::CMD_C2S_CALL_RSP,
                                       [](std::uint16_t, const gsproto::C2SCallRsp&) {}); // accepted
    Net::Register(gsproto::NTF_S2C_CALL, &Player::OnCallClient);
    Net::Register(gsproto::CMD_TASK_VALUE_RSP, &Player::OnTaskValueSyncRsp);
    Net::Register(gsproto::CMD_TASK_CHANGE_RSP, &Player::OnTaskValueChangedRsp);
    Net::Register(gsproto::CMD_PLAYER_UPDATE_NTF, &Player::OnPlayerDataChange);
    Net::Register(gsproto::CMD_GIRL_UPDATE_NTF, &Player::OnGirlUpdate);
    // The rows aren't grouped by class: item and formation updates go to EquipManager, in the
    // midst of those for Player. Search by id before adding a row, so that no id gets two
    // handlers.
    Net::Register(gsproto::CMD_ITEM_UPDATE_NTF, &EquipManager::OnUpdateItem);
    Net::Register(gsproto::CMD_MONEY_UPDATE_NTF, &Player::OnMoneyChange);
    Net::Register(gsproto::CMD_FORMATIONINFO_UPDATE_NTF, &EquipManager::UpdateFormationNtf);
    Net::Register(gsproto::CMD_CHAPTER_UPDATE_NTF, &Player::OnChapterChange);
    Net::Register(gsproto::CMD_PHONEMSG_NTF, &Login::PlayerPhoneMsg);
    Net::Register(gsproto::NTF_LIVE2D_ENABLE_LEVEL, &Live2DMgr::NoticeLive2dEnableLevel);
    Net::Register(gsproto::NTF_LIVE2D_HX_STATE, &Live2DMgr::NoticeLive2dHX);
    Net::Register(gsproto::CMD_LV_FIRST_SNAP_RSP, &LvPassEquipManager::UpdateLvFirstSnap);
    // The two messages for girls have their own ids and handlers beside the similar pair above, so
    // a change to one pair usually has to be considered for the other.
    Net::Register(gsproto::NTF_GIRL_ENABLE_LEVEL, &Live2DMgr::NoticeLive2dEnableLevelGirls);
    Net::Register(gsproto::NTF_GIRL_HX_STATE, &Live2DMgr::NoticeLive2dHXGirls);
    Net::Register(gsproto::CMD_GET_HOUSEINFO_RSP, &NCafeNetController::RsqHouseInfos);
    Net::Register(gsproto::CMD_ADD_FORNIATURES_RSP, &NCafeNetController::RspOnAddFornitures);
    Net::Register(gsproto::CMD_ADD_THEME_RSP, &NCafeNetController::RspOnAddDecorationTheme);
    Net::Register(gsproto::CMD_DEL_THEME_RSP, &NCafeNetController::RspOnDelDecorationTheme);
    Net::Register(gsproto::CMD_UPDATE_HOUSE_RSP, &NCafeNetController::RspOnUpdateHouse);
    Net::Register(gsproto::CMD_COMMENT_RSP, &CommentManager::LoadCommentDB);
    Net::Register(gsproto::CMD_PET_UPDATE_NTF, &PetMgr::PetDataUpdateNtf);
    Net::Register(gsproto::CMD_GACHAINFO_UPDATE_NTF, &GachaInfoMgr::GachaDataUpdateNtf);
    Net::Register(gsproto::CMD_CHICKENHIS_UPDATE_NTF, &ChickenInfoMgr::OnChickenHisUpdate);
    // The handler has the same name as the one in the row above but belongs to another class and
    // serves another id, so the two rows can't be merged.
    Net::Register(gsproto::CMD_TEAMFIGHT_REPO_UPDATE_NTF, &Online::KillData::OnChickenHisUpdate);
    Net::Register(gsproto::CMD_LOGOUT_NTF, &Login::PlayerLogout);
    Net::Register(gsproto::CMD_ITEM_NTF, &Login::ItemNtfMsg);
    Net::Register(gsproto::CMD_TIME_RSP, &Login::ServerUpdateTime);
    Net::Register(gsproto::CMD_HOUSE_OTHER_RSP, &NCafeNetController::OnOtherHouseInfoRsp);
    Net::Register(gsproto::CMD_HOUSE_RANDOM_RSP, &NCafeNetController::OnHouseRandomListRsp);
    Net::Register(gsproto::CMD_ZARE_LIST_RSP, &Player::OnZareListSyncRsp);
    Net::Register(gsproto::CMD_ZARE_DATA_RSP, &Player::OnZareDataSyncRsp);
    Net::Register(gsproto::CMD_ZARE_CLEAN_RSP, &Player::OnZareListCleanRsp);
}

void ProtoRegister::Initialize() {
    // The flag is set before the work, so even a call made during the registration returns at
    // once. If a registration throws, the flag stays set and a later call doesn't try again.
    if (std::exchange(IsInit, true)) return;
    // A lost connection sends no message, so it comes as an event and not through an id. Without
    // the check above, a second call would subscribe the handler twice.
    Net::OnServerLost.Add(&Login::OnServerLost);
    RegisterGameServer();
    // InitServer has no check of its own, so it runs once only as long as it is called from here.
    InitServer();
}

void ProtoRegister::InitServer() {
    // The message type comes from the handler's second parameter, while the id is a plain int. The
    // compiler therefore can't notice an id that is paired with the handler of another message;
    // compare both when adding a row.
    RegisterFor(Receiver::Client, pvpproto::CMD_APPLY_BEGIN_MATCH_RSP, &OnlineProto::BeginMatchRsp);
    RegisterFor(Receiver::Client, pvpproto::CMD_APPLY_END_MATCH_RSP, &OnlineProto::EndMatchRsp);
    RegisterFor(Receiver::Client, pvpproto::CMD_APPLY_CREATE_TEAM_RSP, &OnlineProto::CreateTeamRsp);
    RegisterFor(Receiver::Client, pvpproto::CMD_APPLY_EXIT_TEAM_RSP, &OnlineProto::ApplyExitTeamRsp);
    RegisterFor(Receiver::Client, pvpproto::CMD_APPLY_UPDATE_PLAYERINFO_RSP, &OnlineProto::UpdatePlayerInfoRsp);
    RegisterFor(Receiver::Client, pvpproto::CMD_APPLY_JOIN_TEAM_RSP, &OnlineProto::ApplyJoinTeamRsp);
    RegisterFor(Receiver::Client, pvpproto::CMD_APPLY_TEAM_READY_RSP, &OnlineProto::TeamReadyRsp);
    RegisterFor(Receiver::Client, pvpproto::CMD_APPLY_TEAM_DATA_RSP, &OnlineProto::ApplyTeamDataRsp);
    RegisterFor(Receiver::Client, pvpproto::CMD_NOTIFY_CONNECT_TO_PVP, &OnlineProto::NotifyConnectToPvp);
    RegisterFor(Receiver::Client, pvpproto::CMD_NOTIFY_TEAM_DATA, &OnlineProto::NotifyTeamData);
    RegisterFor(Receiver::Client, pvpproto::CMD_NOTIFY_TEAM_READY_DATA, &OnlineProto::NotifyTeamReadyData);
    RegisterFor(Receiver::Client, pvpproto::CMD_NOTIFY_ROOM_PUBLIC_ATTR, &OnlineProto::NotifyRoomPublicAttr);
    RegisterFor(Receiver::Client, pvpproto::CMD_NOTIFY_TEAM_MESSAGE, &OnlineProto::NotifyTeamMsg);
    RegisterFor(Receiver::Client, pvpproto::CMD_APPLY_EXIT_FIGHT_ROOM_RSP, &OnlineProto::ApplyExitFightRoomRsp);
    // The handler is named like an answer but is bound to the notification, so go by the id to see
    // what triggers it.
    RegisterFor(Receiver::Client, pvpproto::CMD_NOTIFY_EMOJI, &OnlineProto::ApplySendEmojiRsp);
    RegisterFor(Receiver::Client, pvpproto::CMD_NOTIFY_ONLINE_STATE, &OnlineProto::NotifyOnlineState);
    RegisterFor(Receiver::Client, pvpproto::CMD_APPLY_ZAN_RSP, &OnlineProto::ApplyZanRsp);
    RegisterFor(Receiver::Client, pvpproto::CMD_NOTIFY_ZAN, &OnlineProto::NotifyZan);
    // The answer to a request and the notification on the same subject are separate messages with
    // separate handlers, here as with CMD_APPLY_ZAN_RSP and CMD_NOTIFY_ZAN. Each needs its own
    // row.
    RegisterFor(Receiver::Client, pvpproto::CMD_APPLY_KICKING_RSP, &OnlineProto::ApplykickingRsp);
    RegisterFor(Receiver::Client, pvpproto::CMD_NOTIFY_KICKING, &OnlineProto::Notifykicking);
    RegisterFor(Receiver::Client, pvpproto::CMD_APPLY_CHECK_ROOM_RSP, &OnlineProto::NotifyRoomNoExist);

    // From here on the rows are for room servers; a client that gets one of these messages only
    // logs it.
    RegisterFor(Receiver::RoomServer, pvpproto::CMD_VANTRO_CONNECT_TO_PVP_RSP,
                &OnlineProto::VantroApplyConnectToPvpRsp);
    RegisterFor(Receiver::RoomServer, pvpproto::CMD_VANTRO_GAME_END_RSP, &OnlineProto::VantroGameEndRsp);
    RegisterFor(Receiver::RoomServer, pvpproto::CMD_NOTIFY_VANTROSERVER_RECONNECT, &OnlineProto::VantroApplyReconnect);
    // This is the one request in the table, where the other rows take answers and notifications.
    // Its answer, CMD_APPLY_EXIT_FIGHT_ROOM_RSP, is registered for clients above, so a process
    // acts on one half of the exchange.
    RegisterFor(Receiver::RoomServer, pvpproto::CMD_APPLY_EXIT_FIGHT_ROOM_REQ, &OnlineProto::ServerPlayerExit);
    RegisterFor(Receiver::RoomServer, pvpproto::CMD_NOTIFY_CLOSE_VANTRO_ROOM, &OnlineProto::VantroNotifyCloseRoom);
    RegisterFor(Receiver::RoomServer, pvpproto::CMD_VANTRO_PING_RSP, &OnlineProto::VantroPingRsp);
    RegisterFor(Receiver::RoomServer, pvpproto::CMD_VANTRO_REVIVE_RSP, &OnlineProto::VantroReviveRsp);
}
} // namespace Game
