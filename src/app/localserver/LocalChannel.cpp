#include "app/localserver/LocalChannel.h"
#include "engine/random/Random.h"
#include "engine/reflect/Type.h"
#include "game/account/channel/NRVSDK2.h"
#include "game/account/channel/NRVSDKCallbackWrapper.h"

namespace Game {
using namespace Engine;

namespace {
constexpr const char* Sdk = NRVSDK2::instance::SDK_JAVA_CLASS;

constexpr const char* Succeeded = R"({"code": 0, "msg": "ok"})";
constexpr const char* Failed = R"({"code": 1, "msg": "failed", "channelCode": "local"})";
constexpr const char* Cancelled = R"({"code": 2, "msg": "cancelled"})";
} // namespace

LocalChannel::LocalChannel() {
    phone->Answer(Sdk, "getInstance", phone->New(Sdk));
    phone->Answer(Sdk, "getChannelId", "local");
    phone->Answer(Sdk, "isMethodSupport", false);
    On("setCallback", [this] { AnswerStart(); });
    On("login", [this] { AnswerLogin(); });
    On("pay", [this] { AnswerPayment(); });
    On("logout", [] { Tell("onLogoutFinish", Succeeded); });
    On("exit", [] { Tell("onNoChannelExiter", ""); });
    // Comes last, so that the answers are in place before the game can reach this phone.
    Phone::SetSide(phone);
}

LocalChannel::~LocalChannel() { Phone::SetSide(nullptr); }

void LocalChannel::Tell(std::string message, std::string text) {
    Phone::Deliver(NRVSDKCallbackWrapper::ObjectName, std::move(message), std::move(text));
}

void LocalChannel::On(const std::string& method, std::function<void()> answer) {
    // The call itself returns an empty value; how it ended is told only by the messages.
    phone->AnswerWith(Sdk, method, [answer = std::move(answer)](const PhoneArguments&) {
        answer();
        return Value();
    });
}

void LocalChannel::AnswerStart() const {
    if (start == Outcome::Success)
        Tell("onInitSuccess", Succeeded);
    else if (start != Outcome::Silence)
        Tell("onInitFail", Failed);
}

void LocalChannel::AnswerLogin() {
    switch (login) {
    case Outcome::Success:
        // Stored before the message goes out, so that it already equals the authInfo that the game
        // receives. Other outcomes keep the former proof.
        proof = Random::Guid();
        Tell("onLoginSuccess", R"({"code": 0, "authInfo": ")" + proof + R"("})");
        break;
    case Outcome::Failure:
        Tell("onLoginFail", Failed);
        break;
    case Outcome::Cancel:
        Tell("onLoginCancel", Cancelled);
        break;
    case Outcome::Silence:
        break;
    }
}

void LocalChannel::AnswerPayment() const {
    switch (payment) {
    case Outcome::Success:
        Tell("onPaySuccess", Succeeded);
        break;
    case Outcome::Failure:
        Tell("onPayFail", Failed);
        break;
    case Outcome::Cancel:
        Tell("onPayCancel", Cancelled);
        break;
    case Outcome::Silence:
        break;
    }
}
} // namespace Game
