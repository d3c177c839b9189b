/*
 * Defines the interface between the SDK's messages and the game's reaction to them.
 * NRVSDKCallbackWrapper decodes each message and calls the matching method on the listener from
 * getInstance. Every method has an empty body, so a listener overrides just what it needs.
 */
#pragma once
#include <optional>
#include <string>

// What the channel's SDK can tell the game. An answer that a listener doesn't override is ignored.
class NRVSDKCallback {
  public:
    using Text = const std::optional<std::string>&; // the SDK may leave one out

    virtual ~NRVSDKCallback() = default;

    // Returns the game's listener.
    static NRVSDKCallback& getInstance();

    // clang-format off
    virtual void onInitSuccess(int code, Text msg, Text channelCode) {}
    // In both results of the start, and in onLoginFail, channelCode is "" if the message has none.
    virtual void onInitFail(int code, Text msg, Text channelCode) {}
    // The code is -1 and authInfo is "" where the message lacks them.
    virtual void onLoginSuccess(int code, Text authInfo) {}
    virtual void onLoginFail(int code, Text msg, Text channelCode) {}
    virtual void onLoginCancel(int code, Text msg) {}
    virtual void onLogoutFinish(int code, Text msg) {}
    virtual void doExit(Text msg) {}
    virtual void onNoChannelExiter(Text msg) {}
    // Gets the message's text undecoded, and possibly empty.
    virtual void onNRVGenericCallBack(Text responseInfoStr) {}

    // The payment answers carry the SDK's text as it came, which may be empty.
    virtual void onPaySuccess(Text payResult) {}
    virtual void onPayFail(Text payResult) {}
    virtual void onPayCancel(Text payResult) {}
    virtual void onPayOthers(Text payResult) {}
    virtual void onPayProgress(Text payResult) {}
    // Not called for an empty text. The same holds for the messages from
    // dealWithNotificationMessage to openActivity, and for the next two after those.
    virtual void onExchangeGiftCodeFinish(Text responseInfoStr) {}

    virtual void dealWithNotificationMessage(Text msg) {}
    virtual void dealWithCustomMessage(Text msg) {}
    virtual void dealWithDeviceToken(Text token) {}
    virtual void dealWithCustomAction(Text msg) {}
    virtual void launchApp(Text msg) {}
    virtual void openUrl(Text msg) {}
    virtual void openActivity(Text msg) {}

    virtual void onSendCaptchaFinish(Text responseInfoStr) {}
    virtual void onBindMobileFinish(Text responseInfoStr) {}
    // Unlike the two above, the three answers about a binding are also passed on when their text
    // is empty.
    virtual void onGetBindInfoByUid(Text responseInfoStr) {}
    virtual void onGetBindInfoByMobile(Text responseInfoStr) {}
    virtual void onGetBindInfo(Text responseInfoStr) {}

    // The argument is absent if the SDK sent an object without the expected key.
    virtual void doFreshQuestionnaire(Text questionnaireName) {}
    virtual void doFinishQuestionnaire(Text giftInfo) {}

    virtual void onNrvLiveConnected(Text msg) {}
    virtual void onNrvLiveReconnecting(int times) {}
    virtual void onNrvLiveDisconnect(Text msg) {}
    virtual void onNrvLiveStatusEvent(int delayMs, int netBand) {}

    // The SDK's messages for these four have longer names, which begin with "onGameCenterSubmit".
    virtual void onSubmitScoreSuccess(int code, Text msg) {}
    virtual void onSubmitScoreFail(int code, Text msg) {}
    virtual void onSubmitAchievementSuccess(int code, Text msg) {}
    virtual void onSubmitAchievementFail(int code, Text msg) {}
    virtual void onShareSuccess(Text resultInfoStr) {}
    virtual void onShareFail(Text errorInfoStr) {}
    // From here on jsonParams must be in the message; without it the wrapper throws and the method
    // isn't called.
    virtual void onInviteResult(int code, Text msg, Text jsonParams) {}
    virtual void onRequestChallengeResult(int code, Text msg, Text jsonParams) {}
    virtual void onUpdateAchivementResult(int code, Text msg, Text jsonParams) {}
    virtual void onShowAchivementResult(int code, Text msg, Text jsonParams) {}
    virtual void onAnnounceResult(int code, Text msg, Text jsonParams) {}

    // clang-format on
};
