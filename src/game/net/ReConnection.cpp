/*
 * Decides once a frame whether a link is lost and what to do about it. CheckReConnect is the
 * entry: it leaves online maps to CheckOnlineMap, and elsewhere keeps a finished fight's result
 * going out and watches the game server alone. CheckTCP and CheckUDP only set isOffline and
 * isOnlineOffline; the callers turn these into the reconnect box or a call of TryConnect. The
 * reconnect flag in Blocking holds back further attempts while one is under way.
 */
#include "game/net/ReConnection.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/device/Device.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/account/Login.h"
#include "game/account/Player.h"
#include "game/config/settings/Localization.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/maps/Map.h"
#include "game/net/Connection.h"
#include "game/online/FightConfig.h"
#include "game/online/OnlineProto.h"
#include "game/ui/dialogs/Blocking.h"
#include "game/ui/dialogs/Loading.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/Utils.h"
#include <cmath>

REGISTER(UNet::ReConnection)

using Engine::Time;
using Game::Blocking;
using Game::GameMode;
using Game::Map;
using Game::MessageBox;

namespace UNet {
float ReConnection::waitTime = 7;
bool ReConnection::IsSettled = false;
bool ReConnection::IsSendCalled = false;
float ReConnection::lastLoginSuccessTime = 0;
float ReConnection::LastActiveGameTime = 0;
bool ReConnection::IsOpenAutoReconnect = true;
float ReConnection::LastRevTime = 0;
float ReConnection::LastSendTime = 0;
bool ReConnection::roomClose = false;
// Seconds without the game server so far; stops growing once it has reached waitTime.
float ReConnection::offlineTime = 0;
std::uint32_t ReConnection::reSendId = 0;
bool ReConnection::isOffline = false;
bool ReConnection::isOnlineOffline = false;

static constexpr float MaxSilenceSeconds = 8; // seconds on the room's link
static constexpr float FirstResendDelay = 2;
static constexpr float ResendPeriod = 2;
static constexpr float RetryTime = 3;

void ReConnection::CheckTCP() {
    const bool isConnected = Connection::ins && Connection::ins->IsConnected();
    // Judged before this frame's time is added, so the loss shows one call after the limit is
    // reached: with steps of 0.25 s, 28 calls add up to 7 and the 29th reports it.
    isOffline = !isConnected && offlineTime >= waitTime;
    if (isConnected)
        offlineTime = 0;
    else if (!isOffline)
        offlineTime += Time::Delta();
}

void ReConnection::CheckUDP() {
    // Silence alone isn't enough; the last send and the last receipt must also lie more than 8 s
    // apart. Received at 100, sent at 109, now 109.5: lost. Sent at 101, now 120: not lost, as the
    // gap is only 1.
    const float now = Time::Real(), begin = Online::FightConfig::BeginReconnectTime;
    isOnlineOffline = !GameMode::IsEnd() && Map::isFight() && begin > 0 && now - begin > 2 &&
                      std::abs(LastRevTime - LastSendTime) > MaxSilenceSeconds && now - LastRevTime > MaxSilenceSeconds;
}

void ReConnection::CheckReConnect() {
    const auto& player = Game::Player::me;
    if (!player || player->isOffline || roomClose) return;
    if (Map::isOnline()) return CheckOnlineMap();

    const bool isFight = Map::isFight();
    // While an offline fight runs nothing is checked, and offlineTime stands still.
    if (isFight && !GameMode::IsEnd()) return;
    SendResultAgain(isFight);
    CheckTCP();
    if (!isOffline || Blocking::IsReconn()) return;
    const bool isJustBack = std::abs(Time::Now() - LastActiveGameTime) < Game::Utils::ReconnectionForActiveGameInterval;
    if (isJustBack && Engine::Device::Facts().network != Engine::NetworkKind::None)
        TryConnect();
    else
        MessageBox::ShowOrHideReconnect(true);
}

void ReConnection::CheckOnlineMap() {
    CheckUDP();
    CheckTCP();
    // During the fight only the room's link counts, after it only the game server's. A game server
    // lost in mid-fight thus brings up the box when the fight ends.
    const bool isLost = GameMode::IsEnd() ? Map::isFight() && isOffline : isOnlineOffline;
    if (isLost && !Blocking::IsReconn()) {
        MessageBox::ShowOrHideReconnect(true);
        Game::Loading::Hide();
    } else if (MessageBox::IsReconnectShow()) {
        MessageBox::ShowOrHideReconnect(false);
    }
}

// The result of a finished fight goes out again until it is settled, and once more when the player leaves before.
void ReConnection::SendResultAgain(bool isFight) {
    if (isFight && !IsSettled) {
        const auto resend = [] { Game::Lua::Call("GameManager.SendInfoToServer"); };
        // A reSendId of 0 means that no timer runs; without this test every frame would add
        // another.
        if (IsSendCalled && !reSendId)
            reSendId = Game::Timer::Add(FirstResendDelay, ResendPeriod, resend, /*bUseRealtime=*/true,
                                        /*dontDestroyOnLoad=*/true);
    } else if (reSendId) {
        Game::Timer::ForceEnd(std::exchange(reSendId, 0), true);
    }
}

void ReConnection::TryConnect() {
    if (Engine::Device::Facts().network == Engine::NetworkKind::None)
        return MessageBox::Simple(Game::Localization::Get("ui.UI_Login.NetWorkError"));
    Blocking::Show(7, false);
    // Keeps CheckReConnect from trying again each frame. The timer below lifts it after RetryTime,
    // whether or not the link is back.
    Blocking::SetIsReconn(true);
    MessageBox::SetIsReconnBox(true);
    const bool isOnline = Map::isOnline();
    if (!isOnline || isOffline) Game::Login::OnGameServerReconnet(false);
    if (isOnline && isOnlineOffline && !GameMode::IsEnd()) {
        Game::OnlineProto::ApplyCheckRoom();
        // Restarts the silence count, or CheckUDP would report the room as lost again in the next
        // frame.
        LastRevTime = Time::Real();
        isOnlineOffline = false;
        if (Game::Fight::Ins) Game::Fight::Ins->ReconnectRoom();
    }
    Game::Timer::Add(RetryTime, [] {
        Blocking::SetIsReconn(false);
        Blocking::Hide();
    });
    MessageBox::ShowOrHideReconnect(false);
}

// False only in a running fight that isn't online.
bool ReConnection::CanReconnect() { return Online::FightConfig::IsOnline() || !Map::isFight() || GameMode::IsEnd(); }

// Forgets the loss, not its causes: the receive and send times, the result flags and the resend
// timer stay as they are.
void ReConnection::Reset() {
    offlineTime = 0;
    isOffline = isOnlineOffline = false;
}

void ReConnection::SyncLocalData() { Game::Lua::Call("PlayerLogic.SyncStatus"); }
} // namespace UNet
