/*
 * Holds the room server's single link to its manager and sends the messages that carry only the
 * room's id. Create opens the link, and OnConnected then announces the room, tries again after a
 * pause, or aborts. NotifyPvpGameEnd quits at once if no link stands, and otherwise gives the
 * manager limited time to answer. The callbacks reach the object through the static Ins, so Ins
 * must be set before Connect runs.
 */
#include "game/online/PvpServer.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "game/net/Connection.h"
#include "game/net/Net.h"
#include "game/online/FightConfig.h"
#include "game/online/OnlineStart.h"
#include "game/utils/Utils.h"
#include "protocol/pvpproto/Ids.h"
#include "protocol/pvpproto/Room.h"

namespace Online {
using Game::Logger, Game::Timer, UNet::Net;

namespace {
constexpr int MaxConnectAttempts = 3;
constexpr float RetrySeconds = 1;
constexpr float MaxFarewellSeconds = 10; // for the answer to the room's end

template <class Message>
void SendRoomId(int id) {
    Message message;
    message.set_roomId(FightConfig::RoomId);
    Net::Send(id, message);
}

bool IsLinked() { return PvpServer::Ins && PvpServer::Ins->isConnect && UNet::Connection::Get().IsConnected(); }
} // namespace

std::shared_ptr<PvpServer> PvpServer::Create() {
    Net::Disconnect();
    Net::SetCrypto(nullptr);
    Ins = std::make_shared<PvpServer>();
    Ins->Connect();
    return Ins;
}

void PvpServer::Connect() {
    // The count includes the first attempt: with a limit of 3, the first two failures each lead to
    // a retry after 1 s, and the third aborts.
    ++attempts;
    Net::Connect(FightConfig::PvpServerIP, FightConfig::PvpServerPort,
                 [](bool hasSucceeded) { Ins->OnConnected(hasSucceeded); });
}

void PvpServer::OnConnected(bool hasSucceeded) {
    isConnect = hasSucceeded;
    const std::string address = Engine::Text::Format("{0}:{1}", FightConfig::PvpServerIP, FightConfig::PvpServerPort);
    Logger::Info("{0} connect to {1}", isConnect ? "success" : "failed", address);

    if (isConnect)
        ConnectToPvp();
    else if (attempts < MaxConnectAttempts)
        Timer::Add(
            RetrySeconds, [] { Ins->Connect(); }, /*bUseRealtime=*/true);
    else
        OnlineStart::Abort("The manager at " + address + " can't be reached.");
}

// Nothing here clears isConnect when a link breaks, which is how a lost link differs from one that
// never stood.
bool PvpServer::IsLinkLost() { return Ins && Ins->isConnect && !UNet::Connection::Get().IsConnected(); }

void PvpServer::ConnectToPvp() {
    SendRoomId<pvpproto::VantroApplyConnectToPvp>(pvpproto::CMD_VANTRO_CONNECT_TO_PVP_REQ);
    Logger::Info("send room id to pvp server");
}

void PvpServer::Ping() {
    if (Ins) SendRoomId<pvpproto::VantroPingReq>(pvpproto::CMD_VANTRO_PING_REQ);
}

void PvpServer::NotifyPvpGameEnd() {
    if (!IsLinked()) {
        Game::Utils::QuitGame();
        return;
    }

    SendRoomId<pvpproto::VantroGameEnd>(pvpproto::CMD_VANTRO_GAME_END_REQ);
    Logger::Info("send the game end message to pvp server");
    // Repeated calls send the message again, but only the first starts the 10 s timer. It runs on
    // real time, so it doesn't depend on the pace of the game.
    if (!std::exchange(Ins->isEnding, true))
        Timer::Add(MaxFarewellSeconds, &Game::Utils::QuitGame, /*bUseRealtime=*/true, /*dontDestroyOnLoad=*/true);
}
} // namespace Online
