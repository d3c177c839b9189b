/*
 * Receives the SDK's answers from NRVSDKCallbackWrapper and passes them to Lua functions, keeping
 * no state of its own. What happens before the scripts run depends on the answer: results of the
 * start are dropped, generic answers are retried on a timer, and a logout that asks for an exit
 * quits the game from here. Answers that the game doesn't expect throw.
 */
#include "game/account/channel/NRVSDKCallback.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/Error.h"
#include "game/account/Login.h"
#include "game/utils/Utils.h"

using Game::Login;
using Game::Lua;

namespace {
constexpr float RetrySeconds = 0.5f;

void DeliverWhenScriptsRun(const std::optional<std::string>& text) {
    if (Game::Lua::bInited) {
        Game::Lua::Call("NRVSDK.OnNRVGenericCallBack", text);
        return;
    }

    // Captures a copy, because the parameter is a reference to a text that may be gone when the
    // timer fires.
    const auto retry = [text] { DeliverWhenScriptsRun(text); };
    Game::Timer::Add(RetrySeconds, retry, /*bUseRealtime=*/false, /*dontDestroyOnLoad=*/true);
}

// The game never asks for what these would answer.
[[noreturn]] void Refuse(std::string_view answer) { throw Engine::Error(std::string(answer) + " is not implemented"); }

// Hands the answers to the scripts' table NRVSDK.
class NRVSDKCallbackImpl final : public NRVSDKCallback {
    // The SDK starts before the scripts, which then find its state in Login::nrvSDKInitState.
    void onInitSuccess(int code, Text msg, Text channelCode) override {
        if (Game::Lua::IsInit()) Game::Lua::Call("NRVSDK.OnInitSuccess", code, msg, channelCode);
    }

    void onInitFail(int code, Text msg, Text channelCode) override {
        if (Game::Lua::IsInit()) Game::Lua::Call("NRVSDK.OnInitFailed", code, msg, channelCode);
    }

    void onLoginSuccess(int code, Text authInfo) override { Game::Lua::Call("NRVSDK.OnLoginSuccess", code, authInfo); }

    void onLoginFail(int code, Text msg, Text channelCode) override {
        Game::Lua::Call("NRVSDK.OnLoginFailed", code, msg, channelCode);
    }

    void onLoginCancel(int code, Text msg) override { Game::Lua::Call("NRVSDK.OnLoginCancel", code, msg); }

    void onLogoutFinish(int code, Text msg) override {
        Game::Lua::Call("NRVSDK.OnLogoutFinish", code, msg);
        // With scripts running, quitting is left to them. Without them only a message that ends in
        // "gameExit" quits; a missing message or one with the word elsewhere does not.
        if (Game::Lua::bInited || !msg || !msg->ends_with("gameExit")) return;

        // No script is there to quit.
        Game::Utils::IsApplyExitGame = true;
        Login::NRVQuitGame();
    }

    // Tells the scripts first, since the game quits right after. Unlike onLogoutFinish, it quits
    // whether or not scripts run.
    void doExit(Text msg) override {
        Game::Lua::Call("NRVSDK.OnExit", msg);
        Login::NRVQuitGame();
    }

    // Shares OnExit with doExit but sends the fixed text "NoChannel" in place of the SDK's
    // message, and doesn't quit by itself.
    void onNoChannelExiter(Text) override { Game::Lua::Call("NRVSDK.OnExit", "NoChannel"); }

    void onNRVGenericCallBack(Text responseInfoStr) override { DeliverWhenScriptsRun(responseInfoStr); }

    // The four results of a payment go to one Lua function, which tells them apart by its first
    // argument.
    void onPaySuccess(Text payResult) override { Game::Lua::Call("NRVSDK.OnPayResult", "success", payResult); }

    void onPayFail(Text payResult) override { Game::Lua::Call("NRVSDK.OnPayResult", "fail", payResult); }

    void onPayCancel(Text payResult) override { Game::Lua::Call("NRVSDK.OnPayResult", "cancel", payResult); }

    void onPayOthers(Text payResult) override { Game::Lua::Call("NRVSDK.OnPayResult", "others", payResult); }

    void onExchangeGiftCodeFinish(Text responseInfoStr) override {
        Game::Lua::Call("NRVSDK.OnExchangeGiftFinish", responseInfoStr);
    }

    void doFreshQuestionnaire(Text questionnaireName) override {
        Game::Lua::Call("NRVSDK.OnFreshQuestion", questionnaireName);
    }

    void doFinishQuestionnaire(Text giftInfo) override { Game::Lua::Call("NRVSDK.OnFinishQuestion", giftInfo); }

    // Throws an error that names the method, as in "onInviteResult is not implemented"; it leaves
    // through NRVSDKCallbackWrapper::Receive.
    void onInviteResult(int, Text, Text) override { Refuse(__func__); }

    void onRequestChallengeResult(int, Text, Text) override { Refuse(__func__); }

    void onUpdateAchivementResult(int, Text, Text) override { Refuse(__func__); }

    void onShowAchivementResult(int, Text, Text) override { Refuse(__func__); }

    void onAnnounceResult(int, Text, Text) override { Refuse(__func__); }
};
} // namespace

// The listener is created at the first call and lives until the program ends, so callers may keep
// the reference but must not delete it.
NRVSDKCallback& NRVSDKCallback::getInstance() {
    static NRVSDKCallbackImpl instance;
    return instance;
}
