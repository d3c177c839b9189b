/*
 * Tests the bridge between the game and the channel's SDK in both directions. Calls from scripts
 * or from C++ end up in the list of channel.phone, and Calls returns the new ones as text. Answers
 * go the other way: LocalChannel::Tell sends one, and after a frame it shows in Notes as a call to
 * the Lua table NRVSDK. Tests that expect answers or reports there call StartSdk first. The last
 * test needs no fixture and checks which platform reports errors.
 */
#include "app/localserver/LocalChannel.h"
#include "core/events/Timer.h"
#include "engine/device/Device.h"
#include "engine/device/Reporting.h"
#include "engine/io/Settings.h"
#include "engine/scene/App.h"
#include "engine/text/Regex.h"
#include "game/account/Login.h"
#include "game/account/channel/Faultwatch.h"
#include "game/account/channel/NRVSDK2.h"
#include "game/account/channel/NRVSDKCallbackWrapper.h"
#include "testing/AccountTest.h"

using namespace Engine;
using namespace Testing;
using Game::LocalChannel;
using Sdk = NRVSDK2::instance;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
class ChannelTest : public AccountTest {
  protected:
    void SetUp() override {
        AccountTest::SetUp();
        // The table answers every name with a noting function, so a callback is noted as its name
        // and arguments without being listed here. logIn is only defined, which lets a test choose
        // when there is a player.
        RunLua(R"(NRVSDK = setmetatable({}, {__index = function(_, name) return noting(name) end})
                  function logIn()
                      Game.ServerStatus.Aid, Game.ServerStatus.Sid = 2, 3
                      Login.SetServerParam(2, 3, 'east')
                      Player.Login('mika', 77, new.PlayerNtf{name = 'Mika', level = 5, register_time = 9})
                  end)");
    }

    void StartSdk() {
        // The second call must do nothing: one setCallback and one OnInitSuccess are expected.
        // Reading both here also keeps them out of what the test reads later.
        RunLua("Login.NRVSdkInit() Login.NRVSdkInit()");
        StepFrames();
        EXPECT_EQ(Notes(), "OnInitSuccess 0 ok ");
        EXPECT_EQ(Calls(), "setCallback");
    }

    // Returns the SDK's calls since the last time, with their arguments.
    std::string Calls() {
        std::vector<std::string> calls;
        // exchange returns the old count and stores the new one. With 3 calls seen and 5 recorded,
        // the loop gets the last two.
        for (const auto& call :
             std::span(channel.phone->Calls()).subspan(std::exchange(seen, channel.phone->Calls().size()))) {
            if (call.method == "getInstance") continue;
            calls.push_back(call.method);
            // A null shows as "null", while an empty text leaves just the space before it.
            for (const Value& argument : call.arguments) calls.back() += " " + (argument ? argument.Text() : "null");
        }
        return Text::Join(calls, "; ");
    }

    std::string CallsOf(const std::string& script) {
        RunLua(script);
        return Calls();
    }

    // Calls a method of the bridge with an argument of each parameter's type. Returns the arguments as the SDK sees
    // them, but records as "{}".
    template <class... Parameters>
    static std::string CallWithAll(void (*method)(Parameters...)) {
        int place = 0;
        std::string arguments;
        // The pointer carries only the type and is never followed. Each argument is made from its
        // place, so two swapped ones show: a text, a number and a record give " text1 2 {}".
        const auto make = [&]<class A>(A*) -> A {
            ++place;
            if constexpr (std::is_arithmetic_v<A>) {
                arguments += " " + std::to_string(place);
                return static_cast<A>(place);
            } else if constexpr (Engine::Described<A>) {
                arguments += " {}";
                return {};
            } else {
                arguments += " text" + std::to_string(place);
                return "text" + std::to_string(place);
            }
        };
        // The braces matter: their elements are evaluated from left to right, so place 1 goes to
        // the first parameter. Arguments in parentheses would have no fixed order. The tuple owns
        // the values, so parameters that are references stay valid during the call.
        std::tuple<std::remove_cvref_t<Parameters>...> all{
            make(static_cast<std::remove_cvref_t<Parameters>*>(nullptr))...};
        std::apply(method, all);
        return arguments;
    }

    LocalChannel channel;
    std::size_t seen = 0;
};

TEST_F(ChannelTest, AnswersReachTheScripts) {
    StartSdk();
    // Each row holds a message, its text and the note the scripts must get. A code may come as
    // text, but a number in place of a text gives nil. Without a code the scripts get -1. Payment
    // progress and gift codes reach no script.
    const std::array<std::string, 3> answers[] = {
        {"onInitFail", R"({"code": "3", "msg": 1, "channelCode": 5})", "OnInitFailed 3 nil nil"},
        {"onLoginSuccess", "{}", "OnLoginSuccess -1 "},
        {"onLoginFail", R"({"code": 1, "msg": "no", "channelCode": "c"})", "OnLoginFailed 1 no c"},
        {"onLogoutFinish", R"({"code": 0, "msg": "gameExit"})", "OnLogoutFinish 0 gameExit"},
        {"onPayOthers", "raw", "OnPayResult others raw"},
        {"onPayProgress", "raw", ""},
        {"onExchangeGiftCodeFinish", "", ""},
        {"onNoChannelExiter", "x", "OnExit NoChannel"},
        {"doFreshQuestionnaire", "plain", "OnFreshQuestion plain"},
        {"doFreshQuestionnaire", "{}", "OnFreshQuestion nil"},
        {"doFinishQuestionnaire", R"({"giftInfo": "g"})", "OnFinishQuestion g"},
    };
    for (const auto& [message, text, expected] : answers) {
        LocalChannel::Tell(message, text);
        StepFrames();
        EXPECT_EQ(Notes(), expected) << message;
    }
    // onInitFail in the first row overrides the earlier success. The gameExit message of
    // onLogoutFinish hasn't ended the game.
    EXPECT_EQ(Game::Login::nrvSDKInitState, Game::TNRVSDKInitState::Fail);
    EXPECT_FALSE(App::IsQuitting());

    // The first three messages each log one error, in this order: a missing field, broken JSON and
    // a message without a handler. None of them keeps doExit from being handled.
    LocalChannel::Tell("onLoginCancel", R"({"code": 1})");
    LocalChannel::Tell("onLoginFail", "[");
    LocalChannel::Tell("onInviteResult", R"({"code": 1, "msg": "", "jsonParams": ""})");
    LocalChannel::Tell("doExit", "bye");
    StepFrames();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no \"msg\""), HasSubstr("no JSON"), HasSubstr("not implemented")));
    EXPECT_EQ(Notes(), "OnExit bye");
    EXPECT_EQ(Calls(), "releaseResource release source; releaseResource ; isMethodSupport gameExit");
    EXPECT_TRUE(App::IsQuitting());
}

TEST_F(ChannelTest, OnlyThePhoneCanSendAnswers) {
    StartSdk();
    // Neither a message sent to the object directly nor one delivered by a script may pass for an
    // answer of the SDK. The pcall keeps an error raised there from ending the script.
    Find(NRVSDKCallbackWrapper::ObjectName)->Send("onPaySuccess", "fake");
    RunLua("pcall(function() Engine.Phone.Deliver('NRVSDKCallbackWrapper', 'onPaySuccess', 'fake') end)");
    StepFrames();
    EXPECT_EQ(Notes(), "");
}

TEST_F(ChannelTest, AGenericAnswerWaitsForTheScriptsAcrossMapLoads) {
    StartSdk();
    // While Lua isn't ready the answer has to wait. Clearing the timers in the middle must not
    // lose it, so it still arrives within two seconds after Lua is back.
    Game::Lua::bInited = false;
    LocalChannel::Tell("onNRVGenericCallBack", "late");
    StepSeconds(1);
    Game::Timer::OnDestroy();
    Game::Lua::bInited = true;
    StepSeconds(2);
    EXPECT_EQ(Notes(), "OnNRVGenericCallBack late");
}

TEST_F(ChannelTest, NothingIsReportedWithoutTheSdkOrWithoutAPlayer) {
    const std::string reports =
        R"(Login.PlayerLogineRsp(0, new.LoginRsp{}) Login.OnPlayerLevelUp() Login.RefreshQuestion('q', '')
        Login.OnMissionBegin('id', 'name', 1, 1, '') Login.OnNewUserMission()
        assert(not Login.NRVExchangeGift('code') and not Login.NRVCharge('', '', '', 1, 1, 1, '', '', '', '')))";
    // First there is a player but no SDK, then the SDK but no player; nothing may go out in either
    // case.
    EXPECT_EQ(CallsOf("logIn() Login.NRVBindAccount() assert(not Login.NRVExit()) " + reports), "");
    StartSdk();
    EXPECT_EQ(CallsOf("Player.Logout() Login.OnPaySuccess('order', 1, 'USD') " + reports), "");
    // OnEvent is the exception: it goes out without a player, with the text "null" as uid and "0"
    // as roleId.
    EXPECT_THAT(CallsOf("Login.OnEvent('id', 'what', 3, '{}')"),
                testing::AllOf(testing::StartsWith(R"(onEvent {"uid":"null","roleId":"0")"),
                               testing::EndsWith("} id what 3 {}")));
}

TEST_F(ChannelTest, ReportsTheRoleAndItsPayments) {
    StartSdk();
    const std::string role =
        R"({"uid":"mika","roleId":"77","roleType":"Manager","roleLevel":"5","roleVipLevel":null,"serverId":"3",)"
        R"("zoneId":"2","roleName":"Mika","serverName":"east","zoneName":"east","partyName":"0","gender":"m",)"
        R"("balance":null,"roleCreateTime":"9","ageInGame":null,"accountAgeInGame":null,"roleFigure":null,"ext":null})";
    // A failed payment left in the settings is told to the scripts at the next login.
    Settings::SetInt("Pay_Trade_Fail", 1);
    Settings::SetText("Pay_Trade_Fail_Msg", "declined");
    EXPECT_EQ(CallsOf("logIn() Login.PlayerLogineRsp(0, new.LoginRsp{})"),
              "onCreateRole " + role + "; onEnterGame " + role);
    EXPECT_EQ(Notes(), "OnPayResult fail declined");

    EXPECT_EQ(
        CallsOf("Login.NRVCharge('', 'Gems', 'ten', 1, 120, 100, 'T1', '', '', 'http://cb')"),
        R"(pay {"uid":"mika","productId":"testCharge","productName":"Gems","productDesc":"ten",)"
        R"("productUnit":"Pay_Diamond","productUnitPrice":0,"productQuantity":1,"totalAmount":120,"payAmount":100,)"
        R"("currencyName":"USD","roleId":"77","roleName":"Mika","roleLevel":"5","roleVipLevel":null,"serverId":"3",)"
        R"("zoneId":"2","partyName":null,"virtualCurrencyBalance":"0","customInfo":"game7","gameTradeNo":"T1",)"
        R"("gameCallbackUrl":"http://cb","additionalParams":null})");
    // Without a trade number such as T1 one is made from the role id, an underscore and 13 digits,
    // so only its shape is checked.
    EXPECT_THAT(CallsOf("Login.NRVCharge('', '', '', 1, 1, 1, '', '', '', '')"),
                testing::ContainsRegex(R"("77_[0-9]{13}")"));
    EXPECT_THAT(CallsOf("Login.RefreshQuestion('q', '')"),
                HasSubstr(R"({"questId":"q","questName":null,"missionId":"0")"));
    EXPECT_EQ(CallsOf("Login.NRVExchangeGift('code') Login.OpenQuestion(80, 60)"),
              "exchangeGiftCode mika 77 2 3 code; openNrvQuestionnaire 80 60 null");

    // Here the SDK is asked whether it supports the method, and no call follows. On the iPhone the
    // call goes out without asking, and nil arrives as an empty text.
    EXPECT_EQ(CallsOf("Login.CallNRVMethod('f', 'a', nil)"), "isMethodSupport f");
    Device::Facts().platform = Platform::IPhone;
    EXPECT_EQ(CallsOf("Login.CallNRVMethod('f', 'a', nil)"), "callNRVMethod f a ");
    // Encode applies Base64 twice and Decode removes one layer, so é comes back as w6k=.
    Expect({{"Login.Base64Encode('é'), Login.Base64Decode('dzZrPQ==')", "dzZrPQ== w6k="}});
}

TEST_F(ChannelTest, TheBridgeConvertsArgumentsAndAnswers) {
    // A list travels as one text joined by commas, fbLoggerEvent has another name in the SDK, and
    // unset fields of a record become null.
    Sdk::requestPermissions({"a", "b", "c"});
    Sdk::fbLoggerEvent("name", "{}");
    Sdk::invite({.AppLinkUrl = "link"});
    EXPECT_EQ(Calls(), "requestPermissions a,b,c; fbLogEvent name {}; invite "
                       R"({"appLinkURL":"link","channelName":null,"previewImageURL":null,"extJsonParams":null})");

    // "True" with a capital letter doesn't count as true.
    channel.phone->Answer(Sdk::SDK_JAVA_CLASS, "hasPackedChannel", "True");
    EXPECT_FALSE(Sdk::hasPackedChannel());
    EXPECT_THROW(Sdk::getUserState(), Error);
    // Without a phone side nothing can be called any more, so this comes last.
    Phone::SetSide(nullptr);
    EXPECT_THROW(Sdk::login(""), MissingOnPhone);
}

TEST_F(ChannelTest, EachMethodHandsItsArgumentsOnInTheirOrder) {
// The lambda captures nothing and so converts to a plain function pointer. That lets methods with
// different parameters share one table. A row needs the same name on both sides, which rules out
// fbLoggerEvent.
#define ROW(method)                                                                                                    \
    {                                                                                                                  \
        #method, [] { return CallWithAll(&Sdk::method); }                                                              \
    }
    const std::pair<std::string, std::string (*)()> methods[] = {ROW(login),
                                                                 ROW(logout),
                                                                 ROW(exit),
                                                                 ROW(openUserCenter),
                                                                 ROW(switchAccount),
                                                                 ROW(releaseResource),
                                                                 ROW(bindAccount),
                                                                 ROW(setConfigProperties),
                                                                 ROW(addCommonAttribute),
                                                                 ROW(sendCaptcha),
                                                                 ROW(bindMobile),
                                                                 ROW(getBindInfo),
                                                                 ROW(getBindInfoByUid),
                                                                 ROW(getBindInfoByMobile),
                                                                 ROW(onPayFinish),
                                                                 ROW(openWebActivity),
                                                                 ROW(onRoleLevelup),
                                                                 ROW(onMissionSuccess),
                                                                 ROW(onMissionFail),
                                                                 ROW(onPrivateFunCodeUse),
                                                                 ROW(onPublicFunCodeUse),
                                                                 ROW(onVirtualCurrencyPurchase),
                                                                 ROW(onVirtualCurrencyReward),
                                                                 ROW(onVirtualCurrencyConsume),
                                                                 ROW(onGameLoadResource),
                                                                 ROW(onGameLoadConfig),
                                                                 ROW(onOpenAnnouncement),
                                                                 ROW(onCloseAnnouncement),
                                                                 ROW(fbLoggerLevel),
                                                                 ROW(fbLoggerTutorial),
                                                                 ROW(fbLogPurchase),
                                                                 ROW(nrvShare),
                                                                 ROW(openNrvShare),
                                                                 ROW(nrvShareViaChannel),
                                                                 ROW(requestChallenge),
                                                                 ROW(updateAchivement),
                                                                 ROW(showAchivement),
                                                                 ROW(refreshQuestionnaire),
                                                                 ROW(nrvFeedBack),
                                                                 ROW(openAnnounce),
                                                                 ROW(addLocalNotification),
                                                                 ROW(setNoDisturbMode),
                                                                 ROW(setNotificaitonOnForeground),
                                                                 ROW(setResourcePackageName),
                                                                 ROW(setPushCheck),
                                                                 ROW(initNrvLiveRtmpUrl),
                                                                 ROW(nrvLiveStart),
                                                                 ROW(nrvLiveStop)};
#undef ROW
    // The pattern ends at the first closing brace, so it fits records without nested ones.
    const Text::Regex record(R"(\{[^}]*\})");
    for (const auto& [name, call] : methods) {
        // call() has to run before Calls() reads the list. A method without parameters expects its
        // bare name.
        const std::string expected = name + call();
        EXPECT_EQ(record.Replace(Calls(), "{}"), expected);
    }
}

TEST(Faultwatch, ReportsOnAndroidOnly) {
    std::vector<std::string> told;
    Reporting::WhenTold().Add([&](std::string, std::string what, std::vector<std::string>) { told.push_back(what); });
    // The empty breadcrumb is dropped, while the empty key is passed on as "value". Guard logs the
    // thrown error, and the frame is needed because its report is posted for later.
    const auto use = [] {
        Faultwatch::StartInitFaultwatch("key");
        Faultwatch::LeaveBreadcrumb("");
        Faultwatch::AddExtraData("", "");
        Log::Guard("test", [] { throw Error("on purpose"); });
        StepFrames();
    };

    ExpectError("on purpose");
    // This first run isn't on Android and must tell nothing. The second one tells of its error
    // once, although StartInitFaultwatch has been called twice by then.
    use();
    Device::Facts().platform = Platform::Android;
    use();
    EXPECT_THAT(told, ElementsAre("start", "value", "error"));
}
} // namespace
