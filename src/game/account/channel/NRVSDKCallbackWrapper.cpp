/*
 * Takes messages from the SDK, each a name and a text, and turns them into typed calls on the
 * game's NRVSDKCallback. Receive looks the name up in the Messages table and runs the function
 * found there, which decodes the text and calls one method of the listener. The decoding comes
 * before the listener's call, so a malformed text throws and the listener hears nothing. The
 * results of the start are also stored in Login, and an exit first releases the SDK's resources.
 */
#include "game/account/channel/NRVSDKCallbackWrapper.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Json.h"
#include "game/account/Login.h"
#include "game/account/channel/NRVSDK2.h"
#include "game/account/channel/NRVSDKCallback.h"

using namespace Engine;
using Game::Login;
using Game::TNRVSDKInitState;

REGISTER(NRVSDKCallbackWrapper)

namespace {
using To = NRVSDKCallback;
using OptionalText = std::optional<std::string>;

// The JSON object of a message. Its errors name keys and never quote values, which may be secret.
class Fields {
  public:
    // Accepts objects only: a text such as "[1]" is valid JSON but is refused by the second check.
    explicit Fields(const std::string& text) {
        try {
            object = Json::Parse(text);
        } catch (const Json::Error&) {
            // Replaces the parser's error with a fixed text, so that nothing from the message can
            // get out through it.
            throw Error("its text is no JSON");
        }
        if (!object.Is(Json::Kind::Object)) throw Error("its text is no JSON object");
    }

    // A key counts as present whatever the kind of its value, so a number where a string is
    // expected is still "there".
    bool Has(std::string_view key) const { return !object[key].Is(Json::Kind::Absent); }

    // Some channels write numbers as strings. Throws if there is none.
    int Number(std::string_view key) const {
        const Json::Node& value = object[key];
        // Both {"code": 7} and {"code": "7"} give 7. An absent key and a value that can't be read
        // as a number end in the same error.
        const auto number = value.Is(Json::Kind::Text) ? Text::Try<int>(*value.TryText()) : value.Try<int>();
        if (!number) throw Error(Text::Format("it has no number \"{0}\"", key));
        return *number;
    }

    // Returns nothing for a value that is no string. Throws if the key is absent.
    OptionalText String(std::string_view key) const {
        if (!Has(key)) throw Error(Text::Format("it has no \"{0}\"", key));
        return object[key].TryText();
    }

    // The fallback replaces an absent key only. With "" as fallback for "channelCode", {} gives
    // "", but {"channelCode": 5} gives nothing, because the value is there and is no string.
    OptionalText StringOr(std::string_view key, OptionalText otherwise) const {
        return Has(key) ? String(key) : otherwise;
    }

  private:
    Json::Node object;
};

// The method to call is a template argument, so each use in the table is a plain function of its
// own. Raw passes an empty text on as well.
template <auto tell>
void Raw(To& listener, const std::string& text) {
    (listener.*tell)(text);
}

// For messages that mean nothing without a text; an empty one is dropped without an error.
template <auto tell>
void UnlessEmpty(To& listener, const std::string& text) {
    if (!text.empty()) (listener.*tell)(text);
}

template <auto tell>
void WithCode(To& listener, const std::string& text) {
    // Both keys are required. The text may be null to the listener if "msg" is there but holds no
    // string.
    const Fields fields(text);
    (listener.*tell)(fields.Number("code"), fields.String("msg"));
}

template <auto tell>
void WithChannelCode(To& listener, const std::string& text) {
    // Unlike "code" and "msg", "channelCode" may be missing.
    const Fields fields(text);
    (listener.*tell)(fields.Number("code"), fields.String("msg"), fields.StringOr("channelCode", ""));
}

template <auto tell>
void WithParams(To& listener, const std::string& text) {
    // Here all three keys are required.
    const Fields fields(text);
    (listener.*tell)(fields.Number("code"), fields.String("msg"), fields.String("jsonParams"));
}

void OnInitSuccess(To& listener, const std::string& text) {
    // Set before the text is decoded, so the state is right even if the text is malformed or the
    // listener drops the message because no scripts run yet. OnInitFail keeps the same order.
    Login::nrvSDKInitState = TNRVSDKInitState::Success;
    WithChannelCode<&To::onInitSuccess>(listener, text);
}

void OnInitFail(To& listener, const std::string& text) {
    Login::nrvSDKInitState = TNRVSDKInitState::Fail;
    WithChannelCode<&To::onInitFail>(listener, text);
}

void OnLoginSuccess(To& listener, const std::string& text) {
    const Fields fields(text);
    // An empty object still counts as a login, reported as -1 and "". A "code" that is present but
    // no number throws.
    listener.onLoginSuccess(fields.Has("code") ? fields.Number("code") : -1, fields.StringOr("authInfo", ""));
}

void DoExit(To& listener, const std::string& text) {
    // Has to come before the listener's call, because the game's listener quits the game in
    // doExit.
    NRVSDK2::instance::releaseResource("release source");
    listener.doExit(text);
}

// Some channels send the value itself, others an object that holds it.
OptionalText Unwrapped(const std::string& text, std::string_view key) {
    // The first character alone decides. For the key "giftInfo", both abc and {"giftInfo": "abc"}
    // give "abc", while an object without the key gives nothing.
    return text.starts_with('{') ? Fields(text).StringOr(key, std::nullopt) : text;
}

void DoFreshQuestionnaire(To& listener, const std::string& text) {
    listener.doFreshQuestionnaire(Unwrapped(text, "questionnaireName"));
}

void DoFinishQuestionnaire(To& listener, const std::string& text) {
    listener.doFinishQuestionnaire(Unwrapped(text, "giftInfo"));
}

void OnLiveReconnecting(To& listener, const std::string& text) {
    listener.onNrvLiveReconnecting(Fields(text).Number("times"));
}

void OnLiveStatus(To& listener, const std::string& text) {
    const Fields fields(text);
    // Both numbers are required; if either is missing, the listener isn't called.
    listener.onNrvLiveStatusEvent(fields.Number("delayMs"), fields.Number("netBand"));
}

struct Message {
    std::string_view name;
    // A plain function pointer, which lets the table below be constexpr.
    void (*forward)(To& listener, const std::string& text);
};

// Links the names that the SDK sends to the functions that handle them. A new message needs an
// entry here as well as a method in NRVSDKCallback, or Receive refuses it. The names are usually
// those of the methods, but the "onGameCenter" ones differ.
constexpr Message Messages[] = {
    {"onInitSuccess", OnInitSuccess},
    {"onInitFail", OnInitFail},
    {"onLoginSuccess", OnLoginSuccess},
    {"onLoginFail", WithChannelCode<&To::onLoginFail>},
    {"onLoginCancel", WithCode<&To::onLoginCancel>},
    {"onLogoutFinish", WithCode<&To::onLogoutFinish>},
    {"doExit", DoExit},
    {"onNoChannelExiter", Raw<&To::onNoChannelExiter>},
    {"onNRVGenericCallBack", Raw<&To::onNRVGenericCallBack>},

    {"onPaySuccess", Raw<&To::onPaySuccess>},
    {"onPayFail", Raw<&To::onPayFail>},
    {"onPayCancel", Raw<&To::onPayCancel>},
    {"onPayOthers", Raw<&To::onPayOthers>},
    {"onPayProgress", Raw<&To::onPayProgress>},
    {"onExchangeGiftCodeFinish", UnlessEmpty<&To::onExchangeGiftCodeFinish>},

    {"dealWithNotificationMessage", UnlessEmpty<&To::dealWithNotificationMessage>},
    {"dealWithCustomMessage", UnlessEmpty<&To::dealWithCustomMessage>},
    {"dealWithDeviceToken", UnlessEmpty<&To::dealWithDeviceToken>},
    {"dealWithCustomAction", UnlessEmpty<&To::dealWithCustomAction>},
    {"launchApp", UnlessEmpty<&To::launchApp>},
    {"openUrl", UnlessEmpty<&To::openUrl>},
    {"openActivity", UnlessEmpty<&To::openActivity>},

    {"onSendCaptchaFinish", UnlessEmpty<&To::onSendCaptchaFinish>},
    {"onBindMobileFinish", UnlessEmpty<&To::onBindMobileFinish>},
    {"onGetBindInfoByUid", Raw<&To::onGetBindInfoByUid>},
    {"onGetBindInfoByMobile", Raw<&To::onGetBindInfoByMobile>},
    {"onGetBindInfo", Raw<&To::onGetBindInfo>},

    {"doFreshQuestionnaire", DoFreshQuestionnaire},
    {"doFinishQuestionnaire", DoFinishQuestionnaire},

    {"onNrvLiveConnected", Raw<&To::onNrvLiveConnected>},
    {"onNrvLiveDisconnect", Raw<&To::onNrvLiveDisconnect>},
    {"onNrvLiveReconnecting", OnLiveReconnecting},
    {"onNrvLiveStatusEvent", OnLiveStatus},

    {"onGameCenterSubmitScoreSuccess", WithCode<&To::onSubmitScoreSuccess>},
    {"onGameCenterSubmitScoreFail", WithCode<&To::onSubmitScoreFail>},
    {"onGameCenterSubmitAchievementSuccess", WithCode<&To::onSubmitAchievementSuccess>},
    {"onGameCenterSubmitAchievementFail", WithCode<&To::onSubmitAchievementFail>},
    {"onShareSuccess", Raw<&To::onShareSuccess>},
    {"onShareFail", Raw<&To::onShareFail>},
    {"onInviteResult", WithParams<&To::onInviteResult>},
    {"onRequestChallengeResult", WithParams<&To::onRequestChallengeResult>},
    {"onUpdateAchivementResult", WithParams<&To::onUpdateAchivementResult>},
    {"onShowAchivementResult", WithParams<&To::onShowAchivementResult>},
    {"onAnnounceResult", WithParams<&To::onAnnounceResult>},
};
} // namespace

void NRVSDKCallbackWrapper::CreateSDKManager() {
    // Static, so that a repeated call finds the object and returns instead of making a second
    // receiver.
    static Ref<SceneObject> obj;
    if (obj) return;

    obj = Scene::New(ObjectName);
    obj->Add<NRVSDKCallbackWrapper>();
    Scene::Survive(obj);
}

void NRVSDKCallbackWrapper::Receive(std::string_view message, const std::string& text) {
    // Comes before the lookup, so unknown messages are logged too, by name and length.
    Game::Logger::Debug("nrvsdk : {0} with {1} bytes", message, text.size());

    // Compares whole names, including upper and lower case, and goes through the table in order.
    const auto* known = std::ranges::find(Messages, message, &Message::name);
    // An unknown name is an error and not ignored, in contrast to a known message whose method the
    // listener doesn't override.
    if (known == std::end(Messages)) throw Error("the game knows no such message");
    known->forward(NRVSDKCallback::getInstance(), text);
}
