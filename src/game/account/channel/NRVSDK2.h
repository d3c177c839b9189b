#pragma once
#include "engine/device/Phone.h"
#include "game/account/channel/NRVSDKEntity.h"

namespace NRVSDK2 {
using namespace NRVSDKEntity;

// The bridge to the channel's SDK on the phone. Each method calls the SDK's method of the same name with the same
// arguments, records as JSON. A failure on the phone's side is thrown. Answers that come later go to
// NRVSDKCallbackWrapper. The log gets names and lengths only, since proofs, tokens and payments pass here.
class instance {
  public:
    using Text = const std::optional<std::string>&;

    static constexpr const char* SDK_JAVA_CLASS = "com.nrvsdk.client.api.vantro3d.NRVSDKVantro3DWrapper";
    static constexpr const char* API_VERSION = "2.3.2";

    // Any method, by its name.
    static void callSdkApi(std::string_view apiName, const Engine::PhoneArguments& args);
    static std::string callRetSdkApi(std::string_view apiName, const Engine::PhoneArguments& args = {});
    // A method that only some channels have.
    static bool isMethodSupport(Text methodName);
    static std::string callNRVMethod(Text methodName, Text args, Text customInfo);

    static std::string getChannelId();
    static std::string getDeviceId();
    static std::string getToken();
    // Throws if the answer is no whole number.
    static int getUserState();
    static bool hasPackedChannel();
    // The SDK gets them as one text, separated by commas.
    static void requestPermissions(const std::vector<std::string>& permissionList);
    // The SDK calls this one "fbLogEvent".
    static void fbLoggerEvent(Text eventName, Text extJsonParams);

    // The account.
    static void setCallback();
    static void login(Text customParams);
    static void logout(Text customParams);
    static void exit(Text customParams);
    static void openUserCenter(Text customParams);
    static void switchAccount(Text customParams);
    static void releaseResource(Text customParams);
    static void bindAccount(Text customInfo);
    static void setConfigProperties(Text jsonProperties);
    static void addCommonAttribute(Text key, Text value);

    // Binding a phone number.
    static void sendCaptcha(const BindMobileInfo& info);
    static void bindMobile(const BindMobileInfo& info, Text captcha);
    static void getBindInfo(Text jsonStr);
    static void getBindInfoByUid(Text uid);
    static void getBindInfoByMobile(Text mobile);

    // Payments and gifts.
    static void pay(const PayInfo& info);
    static void onPayFinish(const PayInfo& info);
    static void exchangeGiftCode(Text uid, Text roleId, Text zoneId, Text serverId, Text giftCode);
    static void openWebActivity(Text uid, Text activityType, Text roleId, Text zoneId, Text serverId);

    // Reports.
    static void onCreateRole(const RoleInfo& role);
    static void onEnterGame(const RoleInfo& role);
    static void onRoleLevelup(const RoleInfo& role);
    static void onNewUserMission(const RoleInfo& role);
    static void onMissionBegin(const RoleInfo& role, Text missionId, Text missionName, int doMissionTimes,
                               int roleCurrentPower, Text customParams);
    static void onMissionSuccess(const RoleInfo& role, Text missionId, Text missionName, int doMissionTimes,
                                 int roleCurrentPower, Text customParams);
    static void onMissionFail(const RoleInfo& role, Text missionId, Text missionName, int doMissionTimes,
                              int roleCurrentPower, Text customParams);
    static void onEvent(const RoleInfo& role, Text eventId, Text eventDesc, int eventVal, Text eventBody);
    static void onPrivateFunCodeUse(const RoleInfo& role, Text funCode, Text funCodeDesc, Text funCodeType,
                                    Text funCodeBatchId);
    static void onPublicFunCodeUse(const RoleInfo& role, Text funCode, Text funCodeDesc, Text funCodeType,
                                   Text funCodeBatchId);
    static void onVirtualCurrencyPurchase(const RoleInfo& role, int amount, Text currencyName, int currencyTotal,
                                          Text gameTradeNo);
    static void onVirtualCurrencyReward(const RoleInfo& role, int amount, Text currencyName, int currencyTotal,
                                        Text reason, Text gainChannelType, Text gameTradeNo);
    static void onVirtualCurrencyConsume(const RoleInfo& role, int amount, Text currencyName, int currencyTotal,
                                         Text itemName, int itemNum, Text itemType);
    static void onGameLoadResource();
    static void onGameLoadConfig();
    static void onOpenAnnouncement();
    static void onCloseAnnouncement();
    static void fbLoggerLevel(int level, Text extJsonParams);
    static void fbLoggerTutorial(Text extJsonParams);
    static void fbLogPurchase(double money, Text extJsonParams);

    // Sharing, friends and achievements.
    static void nrvShare(const ShareInfo& info);
    static void openNrvShare(const ShareInfo& info);
    static void nrvShareViaChannel(const ShareInfo& info);
    static void invite(const InviteInfo& info);
    static void requestChallenge(const RequestChallengeInfo& info);
    static void updateAchivement(const AchivementInfo& info);
    static void showAchivement(Text extJsonParams);

    // Questionnaires, feedback and announcements.
    static void openNrvQuestionnaire(int widthPercent, int heightPercent, Text customParams);
    static void refreshQuestionnaire(const RoleInfo& role, Text missionId, Text missionName, Text customParams);
    static void refreshQuestionnaireByQuestInfo(const RoleInfo& role, const QuestInfo& quest);
    static void nrvFeedBack(Text appuserid, Text roleid, Text rolename);
    static void openAnnounce(Text extJsonParams);

    // Notifications.
    static void addLocalNotification(int year, int month, int date, int hourOfDay, int minute, int second,
                                     int repeatNum, int repeatInterval, int repeatUnit);
    static void setNoDisturbMode(int startHour, int startMinute, int endHour, int endMinute);
    static void setNotificaitonOnForeground(Text value);
    static void setResourcePackageName(Text packageName);
    static void setPushCheck(Text pushCheck);

    // Live streams.
    static void initNrvLiveRtmpUrl(Text url, int stateType);
    static void nrvLiveStart();
    static void nrvLiveStop();
};
} // namespace NRVSDK2
