/*
 * Takes the player from a connection through verification to the login, keeps the link alive, and
 * repeats the way when the link is lost. StartVerify and Login2Game store the proof, platform,
 * handler and account, which a reconnection sends again without asking the scripts. The server's
 * answers come in through the static handlers: PlayerLogined sets up the player and starts the
 * keep-alive timer, while a refusal or logout ends in a message, a disconnection or a new login by
 * script. The timer's id also tells a first login from a repeated one.
 */
#include "game/account/Login.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/device/Device.h"
#include "engine/reflect/Register.h"
#include "engine/time/Date.h"
#include "engine/time/Time.h"
#include "game/Hooks.h"
#include "game/account/GachaInfoMgr.h"
#include "game/account/PetMgr.h"
#include "game/account/Player.h"
#include "game/account/ServerError.h"
#include "game/account/channel/NRVSDK2.h"
#include "game/account/social/PhoneMsgMgr.h"
#include "game/audio/Audio.h"
#include "game/config/settings/Localization.h"
#include "game/fight/level/Fight.h"
#include "game/items/inventory/EquipManager.h"
#include "game/maps/Map.h"
#include "game/net/Connection.h"
#include "game/net/Net.h"
#include "game/net/ReConnection.h"
#include "game/net/ServerStatus.h"
#include "game/ui/dialogs/Blocking.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/Utils.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Login.h"
#include "protocol/gsproto/Player.h"
#include "protocol/gsproto/Social.h"

namespace Game {
using Engine::Date;
using Engine::Device;
using Engine::Time;
using UNet::Connection;
using UNet::Net;
using UNet::ReConnection;

namespace {
constexpr float KeepAliveSeconds = 5;
// The timer's ticks are not exact. With a message sent at 10.02 and a tick at 15.00, a limit of
// the full 5 seconds would skip that tick and leave the link quiet for almost 10; with the slack
// the limit is 14.52 and the message goes out.
constexpr float KeepAliveSlackSeconds = 0.5f;
constexpr float MinSecondsBetweenLosses = 10;
constexpr float MinSecondsBetweenReconnects = 1;
constexpr float ReconnectBlockSeconds = 2;

constexpr std::uint16_t BannedCode = 10212;
constexpr std::int64_t BannedForEver = -1;

int PlatformNumber() { return static_cast<int>(Device::Facts().platform); }

std::string OrIfEmpty(std::string text, std::string_view otherwise) {
    return text.empty() ? std::string(otherwise) : text;
}

// Returns an empty string if the language has no text for this ban.
std::string BanText(const gsproto::LoginRsp& ban) {
    // Stands in for an end that is missing, below 1 or beyond the year 3000, so that a pattern
    // with a place for a date gets one that can be shown.
    const Date never(3000, 1, 1);
    const auto seconds = static_cast<double>(ban.optime());
    const Date end = seconds >= 1 && seconds < never.ToUnix() ? Date::FromUnix(seconds) : never;
    const auto withEnd = [&](std::string_view pattern) {
        return Engine::Text::Format(pattern, Engine::Text::FormatDate(end, "yyyy-MM-dd HH:mm"));
    };

    // The server's own text comes first, then the text numbered by its reason, so a reason of 3
    // reads "ui.BanError3". The end decides only when both are missing.
    if (!ban.strret().empty()) return withEnd(ban.strret());
    if (ban.retid() != 0) return withEnd(Localization::SharpGet("ui.BanError" + std::to_string(ban.retid())));
    if (ban.optime() == BannedForEver) return Localization::Get("ui.BanError1");
    return withEnd(Localization::SharpGet("ui.BanError2"));
}

void KeepAlive() {
    Connection& connection = Connection::Get();
    // The older of the two times counts, so one quiet direction is enough: if something was sent 1
    // second ago but nothing has come for 6, the link is idle.
    const float lastTraffic = std::min(connection.GetLastSendTime(), connection.GetLastReceiveTime());
    const bool isIdle = Time::Real() > lastTraffic + KeepAliveSeconds - KeepAliveSlackSeconds;
    const bool isDue = isIdle && Player::me;
    // Nothing is sent while the player is being asked to reconnect.
    if (isDue && MessageBox::IsReconnectShow()) return;

    if (isDue) {
        Login::SendAliveReq();
        // Tied to a request that has just been sent, so a tick that sends nothing expects no
        // answer either.
        connection.AwaitAnswer();
    }
    if (!Map::isFight()) Logger::Info(isDue ? "send keep alive message.." : "skip keep alive message..");
}

void EndReconnectScreens() {
    MessageBox::ShowOrHideReconnect(false);
    Blocking::SetIsReconn(false);
    Blocking::Hide();
    MessageBox::Simple(Localization::Get("ui.Communication.Success"));
    ReConnection::SyncLocalData();
}

// The handler gets a copy of the answer, which a script may keep.
template <class Answer>
void Ask(int id, const ProtoMessage& request, const Engine::Callback<void(int, std::shared_ptr<Answer>)>& handler) {
    // The handler is captured by value, because the answer comes after this function has returned
    // and its reference parameter may be gone by then.
    Net::Send<Answer>(id, request, [handler](std::uint16_t code, const Answer& answer) {
        handler(code, std::make_shared<Answer>(answer));
    });
}
} // namespace

template <class Reader>
void Login::DescribeMembers(Reader& d) {
    MEMBERS(Login, reconecting, hasUpdate, nrvSDKInitState, isNRVLogining, bCreateRole, curAccountOp, autoLoginAuthInfo)
    MEMBERS(Login, Connect, DisConnect, SetServerParam, Login2Game, SetAuthInfo, GetUserState, OnReLoginClear,
            SendAliveReq, SendPing, SendServerUpdateTime, CreateKeepAliveTimer, DeleteKeepAliveTimer,
            IsNetworkReachability, OnServerLost, OnGameServerReconnet, Reconnect2Server, PlayerLogineRsp, PlayerLogined,
            PlayerPhoneMsg, PlayerLogout, ItemNtfMsg, ServerUpdateTime)
    d.Member("StartVerify", &Login::StartVerify, Engine::Defaults(false));

    MEMBERS(Login, NRVSdkInit, NRVLoginImpl, NRVOpenUserCenter, NRVBindAccount, NRVSwitchAccount, NRVOperateeAccount,
            NrvsdkLogout, NRVExit, NRVQuitGame, CallNRVMethod, SetConfigProperties, OnPlayerLevelUp, OnEvent,
            NRVExchangeGift, RefreshQuestion, OpenQuestion, NRVCharge, OnPaySuccess, Base64Decode, Base64Encode)

    // Scripts still report missions, which no channel takes.
    constexpr auto ignoreMission = +[](Text, Text, int, int, Text) {};
    // The three names share one empty function, whose parameters have to match what the scripts
    // pass.
    for (const char* name : {"OnMissionBegin", "OnMissionSuccess", "OnMissionFail"}) d.Member(name, ignoreMission);
    d.Member(
        "OnNewUserMission", +[] {});
}

REGISTER(Login, Login::NRVEvent)

void Login::Connect(Text sIp, std::uint16_t wPort, const Engine::Callback<void(bool)>& handler) {
    // Reconnect2Server reads the address from here, so it is stored even if this attempt fails.
    ServerStatus::GS_IP = sIp;
    ServerStatus::GS_Port = wPort;
    Net::Disconnect();
    // Dropped before the new connection opens, so that the verification isn't sent with the cipher
    // of the last session.
    Net::SetCrypto(nullptr);
    Net::Connect(sIp, wPort, handler);
}

void Login::DisConnect() { Net::Disconnect(); }

void Login::SetServerParam(int, int, Text sName) { serverName = sName; }

void Login::SetAuthInfo(Text str) { authInfo = str; }

void Login::StartVerify(Text account, Text platform, Text authStr, const VerifyHandler& handler,
                        bool doNotRecodeHandle) {
    // The proof and the platform have to be stored before SendVerify, which reads them from these
    // fields and not from its parameters.
    authInfo = authStr;
    strPlat = platform;
    if (!doNotRecodeHandle) lasHandler = handler;

    SendVerify(account, handler);
    // Clears the server's clock until PlayerLogined sets it from the player's data.
    ServerStatus::SetTime(/*zone=*/0, /*timestamp=*/0, /*startTime=*/0);
}

// Shared by the first verification and by reconnections, which differ in the account and handler
// they pass.
void Login::SendVerify(Text account, const VerifyHandler& handler) {
    gsproto::VerifyReq request;
    request.set_platform(strPlat);
    request.set_account(account);
    request.set_third_key(authInfo);
    request.set_version(version);
    request.set_vantroplat(PlatformNumber());
    Ask(gsproto::CMD_VERIFY_REQ, request, handler);
}

// The player's id comes with his data, so `pid` is not needed.
void Login::Login2Game(Text account, std::uint64_t /*pid*/, bool bCreate, const LoginHandler& handler) {
    gsproto::LoginReq request;
    request.set_account(account);
    request.set_platform(PlatformNumber());
    request.set_equdid(Device::Facts().id);
    request.set_iccid("NO_SIMCARD");
    request.set_emulator(false);
    request.set_devname(Device::Facts().model);
    request.set_version(version);
    request.set_userstate(GetUserState());
    request.set_channel(Utils::GetPlatform());
    request.set_bindplatform(ServerStatus::BindChannels);
    request.set_CRCValue(Hooks::calls->GetCRCValue());
    // CallNRVMethod returns an empty string if the SDK has no such method, and the server then
    // gets "0".
    request.set_subplatform(OrIfEmpty(CallNRVMethod("getUoSubChannelId", "", ""), "0"));
    request.set_clientver(OrIfEmpty(Hooks::calls->GetBuildVersion(), "NULL"));

    bCreateRole = bCreate;
    // PlayerLogined names the player by this account, and OnReconnected verifies it again.
    // StartVerify doesn't set it, so a reconnection uses the account of the last login request.
    lastAccount = account;
    Ask(gsproto::CMD_LOGIN_REQ, request, handler);
}

void Login::PlayerLogineRsp(std::uint16_t code, const gsproto::LoginRsp& message) {
    if (code == 0) {
        OnEnterGame();
        return;
    }

    // The connection must be closed even if the message can't be shown.
    Engine::Log::Guard("refused login", [&] {
        const bool isBan = code == BannedCode && message.has_optime();
        // The general error text also serves a ban for which BanText finds no words.
        MessageBox::Simple(OrIfEmpty(isBan ? BanText(message) : "", ServerErrorText(code)));
    });

    // These two codes start the login over by script instead of closing the connection here.
    // Deleting the timer also resets its id, so the next PlayerLogined counts as a first login.
    if (code == gsproto::ERR_GS_TIME || code == gsproto::ERR_PLAYERDOLOGIN) {
        DeleteKeepAliveTimer();
        Lua::Call("GameManager.ReLogin");
    } else {
        Net::Disconnect();
    }
}

void Login::PlayerLogined(std::uint16_t code, const gsproto::PlayerNtf& message) {
    // Data that comes while the map id is 0 is dropped before it changes anything, even
    // `reconecting`.
    if (Map::id() == 0) return;
    reconecting = false;
    if (code != 0) return;

    // A script that fails must not leave the login half done.
    if (Blocking::IsReconn()) Engine::Log::Guard("reconnection", EndReconnectScreens);
    Connection::SetIsLogin(true);
    // OnGameServerReconnet measures the age of the proof from here.
    ReConnection::lastLoginSuccessTime = Time::Now();
    ReConnection::Reset();
    ServerStatus::SetTime(message.serverzone(), message.servertime(), message.starttime());
    // Comes before the script's "__init", so that the script starts with the player's data in
    // place.
    Player::Login(lastAccount, message.roleid(), message);

    // Has to be read before CreateKeepAliveTimer below, which sets a new id.
    const bool isRepeated = nTimerId != 0;
    Engine::Log::Guard("login", [&] { Lua::Call("__init", isRepeated); });
    if (!isRepeated) Blocking::Hide();
    CreateKeepAliveTimer(KeepAliveSeconds);
    Connection::Get().ResendClear();
}

void Login::PlayerLogout(std::uint16_t code, const gsproto::LoginRsp&) {
    reconecting = false;
    // After a kick or a login elsewhere the player is forgotten at once, but the SDK's logout
    // waits for the button of the dialog. With other codes the script logs in again straight away,
    // and code 0 shows no message.
    if (code == gsproto::ERR_GMKICK || code == gsproto::ERR_PLAYERDOLOGIN) {
        ForgetPlayer();
        Fight::Ins->DisconnectRoom(); // or both devices would steer her
        MessageBox::Dialog(Localization::Get("ui.systemnotes"), ServerErrorText(code), Localization::Get("ui.sure"),
                           [] { NrvsdkLogout(""); });
        return;
    }

    if (code != 0) MessageBox::Simple(ServerErrorText(code));
    Lua::Call("GameManager.ReLogin");
}

void Login::ForgetPlayer() {
    Player::Logout();
    // Without this, a later verification would send the old proof again.
    authInfo.clear();
}

void Login::OnReLoginClear() {
    Net::Disconnect();
    // The background music plays on into the new login.
    Audio::StopAllSound(/*isContainBGM=*/false);
    Player::EntryFlag = false;
    ForgetPlayer();
    Player::ClearZareState();
    Timer::OnDestroy();
    MessageBox::ClearDialog();
}

void Login::ItemNtfMsg(std::uint16_t code, const gsproto::ItemNtf& message) {
    if (code == 0) EquipManager::Instance().InitItem(message);
}

void Login::PlayerPhoneMsg(std::uint16_t code, const gsproto::PhoneMsgNtf& message) {
    if (code != 0) return;
    // One message carries the data of three managers, and each picks its own part.
    PhoneMsgMgr::Instance().PhoneMsgData(message);
    PetMgr::Instance().PetMsgData(message);
    GachaInfoMgr::Instance().GachaInfoData(message);
}

void Login::SendServerUpdateTime() { Net::Send(gsproto::CMD_TIME_REQ, gsproto::TimeReq()); }

void Login::ServerUpdateTime(std::uint16_t, const gsproto::TimeRsp& message) {
    // Leaves the start time alone, which comes with the player's data in PlayerLogined.
    ServerStatus::UpdateServerTime(message.serverzone(), message.servertime());
}

void Login::SendAliveReq() {
    gsproto::KeepAlive request;
    request.set_szData("0");
    Net::Send(gsproto::CMD_KEEP_ALIVE_REQ, request);
}

// Uses the same message id as SendAliveReq, but without the "0" in its data.
void Login::SendPing() { Net::Send(gsproto::CMD_KEEP_ALIVE_REQ, gsproto::KeepAlive()); }

void Login::CreateKeepAliveTimer(float delay) {
    // Keeps the number of timers at one, since each login calls this again.
    DeleteKeepAliveTimer();
    // Runs on real time, so that a paused or slowed game still keeps its link, and outlives the
    // change of scenes.
    nTimerId = Timer::Add(delay, KeepAliveSeconds, &KeepAlive, /*bUseRealtime=*/true, /*dontDestroyOnLoad=*/true);
}

void Login::DeleteKeepAliveTimer() {
    // The id is set to 0 as it is read, so a second call does nothing.
    if (nTimerId != 0) Timer::Delete(std::exchange(nTimerId, 0));
}

bool Login::IsNetworkReachability() { return Utils::IsNetworkOk(); }

void Login::OnServerLost() {
    if (MessageBox::IsReconnectShow() || !ReConnection::CanReconnect()) return;
    // After a loss at 100 seconds, one at 107 is ignored and one at 110 is handled.
    if (Time::Now() - lastConnectTimeByServerLost < MinSecondsBetweenLosses) return;

    // Set before the call, so an attempt that gives up early in there uses up the ten seconds too.
    lastConnectTimeByServerLost = Time::Now();
    OnGameServerReconnet(/*ignoreMessageBox=*/true);
}

void Login::OnGameServerReconnet(bool ignoreMessageBox) {
    if (ServerStatus::GS_IP.empty() || !Player::me) return;
    if (!ignoreMessageBox && !MessageBox::IsReconnectShow()) return;
    // A difference of exactly 1 second is still too soon. The time is stored only after the
    // network check below, so a try without a network doesn't delay the next.
    if (Time::Now() - lastConnectTime <= MinSecondsBetweenReconnects) return;
    if (!IsNetworkReachability()) {
        MessageBox::Simple(Localization::Get("ui.UI_Login.NetWorkError"));
        return;
    }

    MessageBox::SetIsReconnBox(false);
    Logger::Warn("OnGameServerReconnet [{0}] [{1}] [{2}] \n", ServerStatus::GS_IP, ServerStatus::GS_Port,
                 Player::me->id);
    lastConnectTime = Time::Now();
    Blocking::Show(ReconnectBlockSeconds, /*bForceHideMask=*/false);
    Net::Disconnect();
    // Stays set until PlayerLogined or PlayerLogout clears it.
    reconecting = true;

    const bool isProofStale = Time::Now() - ReConnection::lastLoginSuccessTime >= Utils::ReportToNRVTime;
    // A login with the SDK doesn't connect from here: its answer goes to the scripts, which have
    // to carry on with the new proof. If the SDK hasn't been set up, the stored proof is sent
    // however old it is.
    if (reportToNRV && isProofStale)
        NRVSDK2::instance::login("");
    else
        Reconnect2Server();
}

void Login::Reconnect2Server() { Net::Connect(ServerStatus::GS_IP, ServerStatus::GS_Port, &OnReconnected); }

void Login::OnReconnected(bool success) {
    Logger::Warn("OnGameServerReconnet Connect {0} \n", success);
    if (!success) return;

    // The new link starts without a cipher, as in Connect, so this has to come before the
    // verification is sent.
    Net::SetCrypto(nullptr);
    SendVerify(lastAccount, lasHandler);
}
} // namespace Game
