/*
 * Passes the game's account events to the NRV SDK and the advertisers' trackers: login, role
 * reports, gift codes, questionnaires and purchases. NRVSdkInit has to run first, because it sets
 * reportToNRV, which most calls test before they touch the SDK. Reports that need a logged-in
 * player go through CanReport, and RoleRecord then describes that player. The bool results tell
 * only whether the SDK was asked, not how the request ended.
 */
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/device/Device.h"
#include "engine/device/Reporting.h"
#include "engine/io/Settings.h"
#include "engine/time/Time.h"
#include "game/account/Login.h"
#include "game/account/Player.h"
#include "game/account/channel/Attribution.h"
#include "game/account/channel/NRVSDK2.h"
#include "game/account/channel/NRVSDKCallbackWrapper.h"
#include "game/config/settings/Localization.h"
#include "game/net/ServerStatus.h"
#include "game/utils/Utils.h"
#include <cmath>

namespace Game {
using Sdk = NRVSDK2::instance;
using NRVSDKEntity::RoleInfo;
using std::to_string;

namespace {
// The task that the server sets once a role has been created.
constexpr int RoleTaskGroup = 1;
constexpr int RoleCreatedTask = 15;

std::string LocalCurrency() {
    switch (Localization::GetLang()) {
    case LangType::ja_JP:
        return "JPY";
    case LangType::ko_KR:
    case LangType::en_US:
        return "USD";
    default:
        return "CNY";
    }
}

// Makes a trade number for a purchase that brings none. Player 42 at 12.3454 seconds gets
// "42_12346", since the milliseconds are rounded up. The id keeps apart two players who pay in the
// same millisecond.
std::string NewTradeNumber(const Player& player) {
    const auto milliseconds = static_cast<std::int64_t>(std::ceil(Utils::GetTimeStamp() * 1000));
    return to_string(player.id) + "_" + to_string(milliseconds);
}

// The login goes on if the advertisers' services fail.
void TellAdvertisers(const std::string& account, bool isNewRole) {
    // Both services share one try block, so an exception from the first also skips the Attribution
    // report.
    try {
        if (isNewRole)
            Engine::AdTracking::Register(account);
        else
            Engine::AdTracking::Login(account);

        if (Localization::GetLang() == LangType::zh_TC)
            Attribution::Report(isNewRole ? "af_complete_registration" : "af_login",
                                {{"af_customer_user_id", account}});
    } catch (const std::exception& error) {
        Logger::Warn("{0}", error.what());
    }
}
} // namespace

// The flag is set last, so a method that tests it can't reach the SDK before its manager and
// callback are in place. It also makes a second call return at once.
void Login::NRVSdkInit() {
    if (reportToNRV) return;
    nrvSDKInitState = TNRVSDKInitState::Initializing;

    const float start = Engine::Time::Real();
    NRVSDKCallbackWrapper::CreateSDKManager();
    Sdk::setCallback();
    Logger::Info("NRVSdkInit time = {0} ", Engine::Time::Real() - start);
    reportToNRV = true;
}

// Doesn't test reportToNRV, unlike binding and switching, so the caller must have initialized the
// SDK.
void Login::NRVLoginImpl() {
    Attribution::ReportKR("gameevent_61", "gameevent_61");
    Attribution::ReportKR("af_update2", "gameevent_61");
    curAccountOp = "login";
    Sdk::login("");
    isNRVLogining = true;
}

void Login::NRVOpenUserCenter() { Sdk::openUserCenter(""); }

void Login::NRVBindAccount() {
    if (!reportToNRV) return;
    // Set before the SDK is called, so that it already names the operation if an answer comes
    // during the call.
    curAccountOp = "bind";
    Sdk::bindAccount("");
}

void Login::NRVSwitchAccount() {
    if (!reportToNRV) return;
    curAccountOp = "switch";
    Sdk::switchAccount("");
}

// Starts a login without changing curAccountOp or isNRVLogining, unlike NRVLoginImpl.
void Login::NRVOperateeAccount(Text str) {
    if (reportToNRV) Sdk::login(str);
}

void Login::NrvsdkLogout(Text customParams) {
    if (reportToNRV) Sdk::logout(customParams);
}

// On false nothing has been done, and leaving the game is up to the caller.
bool Login::NRVExit() {
    if (reportToNRV) Sdk::exit("");
    return reportToNRV;
}

void Login::NRVQuitGame() {
    Logger::Debug("NRVQuitGame");
    if (reportToNRV) Sdk::releaseResource("");

    // CallNRVMethod would return "" for an unsupported method without a word, and the game would
    // stay open. Asking here first lets Utils::QuitGame take over.
    if (reportToNRV && Sdk::isMethodSupport("gameExit"))
        CallNRVMethod("gameExit", "", "");
    else
        Utils::QuitGame();
}

std::string Login::CallNRVMethod(Text fun, Text customParams, Text customInfo) {
    if (!reportToNRV) return "";
    const bool cannotBeAsked = Engine::Device::Facts().platform == Engine::Platform::IPhone;
    // The condition groups as (cannotBeAsked || supported), so an iPhone makes the call without
    // asking. An empty result can mean no SDK, no such method or an empty answer.
    return cannotBeAsked || Sdk::isMethodSupport(fun) ? Sdk::callNRVMethod(fun, customParams, customInfo) : "";
}

void Login::SetConfigProperties(Text jsonProperties) {
    if (reportToNRV) Sdk::setConfigProperties(jsonProperties);
}

// Returns true if there is an SDK to tell and a player to name.
bool Login::CanReport(std::string_view what) {
    // Without the SDK there is nothing to report to, so only a missing player is worth a warning.
    if (reportToNRV && !Player::me) Logger::Warn("{0} is skipped: no player is logged in", what);
    return reportToNRV && Player::me;
}

// Works without a player too, because OnEvent may report before a login: names are then "null" and
// numbers "0". With a player, server and zone share one name, and PartyName holds the club's id as
// text.
RoleInfo Login::RoleRecord() {
    RoleInfo role{.RoleType = "Manager", .Gender = "m"};
    const auto& player = Player::me;
    if (!player) {
        role.Uid = role.RoleName = role.ServerName = role.ZoneName = role.PartyName = "null";
        role.RoleId = role.RoleCreateTime = role.RoleLevel = role.ServerId = role.ZoneId = "0";
        return role;
    }

    role.Uid = player->account;
    role.RoleId = to_string(player->id);
    role.RoleName = player->name;
    role.RoleCreateTime = to_string(player->registerTime);
    role.RoleLevel = to_string(player->level);
    role.ServerId = to_string(ServerStatus::Sid);
    role.ServerName = serverName;
    role.ZoneId = to_string(ServerStatus::Aid);
    role.ZoneName = serverName;
    role.PartyName = to_string(player->clubid);
    return role;
}

void Login::OnEnterGame() {
    if (!CanReport("OnEnterGame")) return;

    const RoleInfo role = RoleRecord();
    // A task value of 0 means that the server hasn't yet recorded the role's creation, so this
    // entry is its first.
    const bool isNewRole = Player::GetTask(RoleTaskGroup, RoleCreatedTask) < 1;
    if (isNewRole) Sdk::onCreateRole(role);
    Sdk::onEnterGame(role);
    TellAdvertisers(*role.Uid, isNewRole);

    // The scripts note a failed payment, and hear of it again after each login.
    if (Engine::Settings::GetInt("Pay_Trade_Fail") == 1)
        Lua::Call("NRVSDK.OnPayResult", "fail", Engine::Settings::GetText("Pay_Trade_Fail_Msg"));
}

void Login::OnPlayerLevelUp() {
    if (CanReport("OnPlayerLevelUp")) Sdk::onRoleLevelup(RoleRecord());
}

void Login::OnEvent(Text eventId, Text eventDesc, int eventVal, Text eventBody) {
    if (reportToNRV) Sdk::onEvent(RoleRecord(), eventId, eventDesc, eventVal, eventBody);
}

// Only the length of the code is logged, which keeps the code itself out of the log.
bool Login::NRVExchangeGift(Text giftCode) {
    Logger::Info("--> NRVExchangeGift:<{0} bytes>", giftCode.size());
    if (!CanReport("NRVExchangeGift")) return false;

    Sdk::exchangeGiftCode(Player::me->account, to_string(Player::me->id), to_string(ServerStatus::Aid),
                          to_string(ServerStatus::Sid), giftCode);
    return true;
}

void Login::RefreshQuestion(Text questId, Text missionId) {
    if (!CanReport("RefreshQuestion")) return;

    // Level data for 1-6 gives the mission "1-6", its absence "0". Either is used only if the
    // caller names no mission.
    const bool isPastIntroduction = Player::me->GetPlayerLevelData(/*chapter=*/1, /*index=*/6, /*difficulty=*/1);
    const std::string progress = isPastIntroduction ? "1-6" : "0";
    Sdk::refreshQuestionnaireByQuestInfo(RoleRecord(),
                                         {.QuestId = questId, .MissionId = missionId.empty() ? progress : missionId});
}

void Login::OpenQuestion(int width, int height) {
    if (reportToNRV) Sdk::openNrvQuestionnaire(width, height, std::nullopt);
}

bool Login::NRVCharge(Text productId, Text productName, Text desc, int productNum, int money, int actualPay,
                      Text tradeNo, Text productUnit, Text currencyType, Text cbUrl) {
    Logger::Debug("{0}\t{1}\t{2}\t{3}\t{4}\t{5}\t{6}\t{7}", productId, productName, desc, productNum, money, actualPay,
                  productUnit, currencyType);
    // The line above logs the purchase even if it is skipped here. It leaves out the trade number
    // and the callback URL.
    if (!CanReport("NRVCharge")) return false;

    const Player& player = *Player::me;
    Logger::Debug("{0}\t{1}\t{2}", player.id, player.name, player.level);
    Logger::Debug("{0}\t{1}\t{2}", ServerStatus::Aid, ServerStatus::Sid, player.payIosDiamond());

    // Empty texts get defaults: without a product id, unit and currency, a player with the
    // language ja_JP buys "testCharge" in "Pay_Diamond" for JPY. An empty callback URL is left out
    // altogether, not sent as an empty text.
    Sdk::pay({.Uid = player.account,
              .ProductId = productId.empty() ? "testCharge" : productId,
              .ProductName = productName,
              .ProductDesc = desc,
              .ProductUnit = productUnit.empty() ? "Pay_Diamond" : productUnit,
              .ProductQuantity = productNum,
              .TotalAmount = money,
              .PayAmount = actualPay,
              .CurrencyName = currencyType.empty() ? LocalCurrency() : currencyType,
              .RoleId = to_string(player.id),
              .RoleName = player.name,
              .RoleLevel = to_string(player.level),
              .ServerId = to_string(ServerStatus::Sid),
              .ZoneId = to_string(ServerStatus::Aid),
              .VirtualCurrencyBalance = to_string(player.payIosDiamond()),
              .CustomInfo = "game7",
              .GameTradeNo = tradeNo.empty() ? NewTradeNumber(player) : tradeNo,
              .GameCallBackURL = cbUrl.empty() ? std::nullopt : std::optional(cbUrl)});
    return true;
}

void Login::OnPaySuccess(Text orderid, int payNum, Text payType) {
    if (Player::me)
        Engine::AdTracking::Pay(Player::me->account, orderid, payNum, payType);
    else
        Logger::Warn("OnPaySuccess is skipped: no player is logged in");
}

std::string Login::Base64Decode(Text str) { return Engine::Text::FromBytes(Engine::Text::FromBase64(str)); }

std::string Login::Base64Encode(Text str) {
    using Engine::Text::Base64, Engine::Text::BytesOf;
    // Encodes twice: "a" becomes "YQ==" and then "WVE9PQ==". A reader has to decode twice to get
    // "a" back.
    return Base64(BytesOf(Base64(BytesOf(str))));
}
} // namespace Game
