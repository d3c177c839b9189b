/*
 * Turns each call from the game into a call of a Java method on the SDK's one instance. Most
 * methods go through Forward, which converts the arguments with ToArgument and hands them to
 * callSdkApi; those that return text use callRetSdkApi, and both end in Call. The Java method's
 * name is usually __func__, so renaming a C++ method here also changes which Java method is
 * called. Nothing is kept between calls, and exceptions from the phone's side pass through to the
 * caller.
 */
#include "game/account/channel/NRVSDK2.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"

namespace NRVSDK2 {
using Engine::Value;
using Game::Logger;
namespace Json = Engine::Json;

// These are the records that the methods below pass to ToArgument, which reads their fields
// through reflection.
REGISTER(RoleInfo, PayInfo, ShareInfo, BindMobileInfo, QuestInfo, InviteInfo, RequestChallengeInfo, AchivementInfo)

namespace {
// A key is the field's name with a small first letter, except for these.
constexpr std::pair<std::string_view, std::string_view> OddKeys[] = {
    {"GameCallBackURL", "gameCallbackUrl"}, {"AppLinkUrl", "appLinkURL"}, {"PreviewImageUrl", "previewImageURL"}};

// The match with the table is exact and comes first. "AppLinkUrl" gives "appLinkURL" from the
// table, where the general rule would give "appLinkUrl".
std::string KeyOf(std::string_view field) {
    for (const auto& [name, key] : OddKeys)
        if (name == field) return std::string(key);
    // Needs a name of at least one character, since substr(1) throws on an empty one.
    return Engine::Text::Lower(field.substr(0, 1)).append(field.substr(1));
}

Value ToArgument(int number) { return number; }

Value ToArgument(double number) { return number; }

// An absent text becomes an empty Value and not an empty string, so the two cases stay distinct.
// Plain strings and literals also land here, by conversion to the optional.
Value ToArgument(instance::Text text) { return text ? Value(*text) : Value(); }

// Turns a record into one JSON text, so on the Java side it takes up a single argument however
// many fields it has.
template <Engine::Described Record>
Value ToArgument(const Record& record) {
    const Json::Node fields = Json::NodeOf(Engine::TypeOf<Record>(), &record);
    Json::Node object;
    // Only the record's own keys are renamed. A value that is itself an object is copied with the
    // keys that NodeOf gave it.
    for (const auto& [field, value] : fields.Fields()) object.Set(KeyOf(field), value);
    return Json::Write(object);
}

// Asks for the instance anew on each call, so no reference to a Java object is held here. The
// answer may be an empty Value, which callers test before they read it.
Value Call(std::string_view method, const Engine::PhoneArguments& arguments) {
    const Value sdk = Engine::Phone::Call(instance::SDK_JAVA_CLASS, "getInstance");
    // Stops here with a clear error, because the conversion below needs an object.
    if (!sdk) throw Engine::MissingOnPhone("the channel's SDK has no instance");
    return sdk.As<std::shared_ptr<Engine::PhoneObject>>()->Call(method, arguments);
}

// Converts the arguments one by one and keeps their order, which has to be the order of the Java
// method's parameters. The Java method's answer is dropped; use callRetSdkApi where it matters.
void Forward(std::string_view method, const auto&... arguments) {
    instance::callSdkApi(method, {ToArgument(arguments)...});
}
} // namespace

void instance::callSdkApi(std::string_view apiName, const Engine::PhoneArguments& args) {
    // Logged before the call, so the name is in the log even if the call throws.
    Logger::Debug("nrvsdk : {0} of {1}", apiName, SDK_JAVA_CLASS);
    Call(apiName, args);
}

// An empty answer becomes "", so a caller can't tell "no answer" from "an empty text". The log
// line is written after the call and is therefore missing if the call throws.
std::string instance::callRetSdkApi(std::string_view apiName, const Engine::PhoneArguments& args) {
    const Value answer = Call(apiName, args);
    std::string text = answer ? answer.As<std::string>() : "";
    Logger::Debug("nrvsdk : {0} returns {1} bytes", apiName, text.size());
    return text;
}

// Uses Call directly because this answer is a boolean and callRetSdkApi reads a string. No answer
// counts as false.
bool instance::isMethodSupport(Text methodName) {
    const Value answer = Call(__func__, {ToArgument(methodName)});
    return answer && answer.As<bool>();
}

// The Java method called is callNRVMethod itself; methodName is just its first argument.
std::string instance::callNRVMethod(Text methodName, Text args, Text customInfo) {
    return callRetSdkApi(__func__, {ToArgument(methodName), ToArgument(args), ToArgument(customInfo)});
}

std::string instance::getChannelId() { return callRetSdkApi(__func__); }

std::string instance::getDeviceId() { return callRetSdkApi(__func__); }

std::string instance::getToken() { return callRetSdkApi(__func__); }

// The state arrives as text and is parsed here: "2" gives 2. No answer reaches the parser as "",
// which is no number either.
int instance::getUserState() { return Engine::Text::To<int>(callRetSdkApi(__func__)); }

// Here the boolean comes as text, unlike in isMethodSupport. Only the exact text "true" counts;
// "True", "1" or no answer give false.
bool instance::hasPackedChannel() { return callRetSdkApi(__func__) == "true"; }

void instance::requestPermissions(const std::vector<std::string>& permissionList) {
    // The joined string is one argument for Java. The call is made for an empty list too.
    Forward(__func__, Engine::Text::Join(permissionList, ","));
}

// Needs the name written out, because __func__ would give "fbLoggerEvent". fbLoggerLevel and
// fbLoggerTutorial below do use their own names.
void instance::fbLoggerEvent(Text eventName, Text extJsonParams) { Forward("fbLogEvent", eventName, extJsonParams); }

void instance::setCallback() { Forward(__func__); }

void instance::login(Text customParams) { Forward(__func__, customParams); }

void instance::logout(Text customParams) { Forward(__func__, customParams); }

void instance::exit(Text customParams) { Forward(__func__, customParams); }

void instance::openUserCenter(Text customParams) { Forward(__func__, customParams); }

void instance::switchAccount(Text customParams) { Forward(__func__, customParams); }

// DoExit in NRVSDKCallbackWrapper.cpp calls this before it passes the exit on to the listener.
void instance::releaseResource(Text customParams) { Forward(__func__, customParams); }

void instance::bindAccount(Text customInfo) { Forward(__func__, customInfo); }

void instance::setConfigProperties(Text jsonProperties) { Forward(__func__, jsonProperties); }

void instance::addCommonAttribute(Text key, Text value) { Forward(__func__, key, value); }

void instance::sendCaptcha(const BindMobileInfo& info) { Forward(__func__, info); }

// Sends two arguments: the record as JSON, then the captcha as plain text.
void instance::bindMobile(const BindMobileInfo& info, Text captcha) { Forward(__func__, info, captcha); }

void instance::getBindInfo(Text jsonStr) { Forward(__func__, jsonStr); }

void instance::getBindInfoByUid(Text uid) { Forward(__func__, uid); }

void instance::getBindInfoByMobile(Text mobile) { Forward(__func__, mobile); }

void instance::pay(const PayInfo& info) { Forward(__func__, info); }

void instance::onPayFinish(const PayInfo& info) { Forward(__func__, info); }

// All five parameters have the same type, so the compiler won't notice two that are swapped, here
// or at the caller.
void instance::exchangeGiftCode(Text uid, Text roleId, Text zoneId, Text serverId, Text giftCode) {
    Forward(__func__, uid, roleId, zoneId, serverId, giftCode);
}

// The order differs from exchangeGiftCode: activityType stands between uid and roleId.
void instance::openWebActivity(Text uid, Text activityType, Text roleId, Text zoneId, Text serverId) {
    Forward(__func__, uid, activityType, roleId, zoneId, serverId);
}

void instance::onCreateRole(const RoleInfo& role) { Forward(__func__, role); }

void instance::onEnterGame(const RoleInfo& role) { Forward(__func__, role); }

void instance::onRoleLevelup(const RoleInfo& role) { Forward(__func__, role); }

void instance::onNewUserMission(const RoleInfo& role) { Forward(__func__, role); }

// The two counts go as numbers and not as text. onMissionSuccess and onMissionFail take the same
// list in the same order, so a change of the parameters concerns all three.
void instance::onMissionBegin(const RoleInfo& role, Text missionId, Text missionName, int doMissionTimes,
                              int roleCurrentPower, Text customParams) {
    Forward(__func__, role, missionId, missionName, doMissionTimes, roleCurrentPower, customParams);
}

void instance::onMissionSuccess(const RoleInfo& role, Text missionId, Text missionName, int doMissionTimes,
                                int roleCurrentPower, Text customParams) {
    Forward(__func__, role, missionId, missionName, doMissionTimes, roleCurrentPower, customParams);
}

void instance::onMissionFail(const RoleInfo& role, Text missionId, Text missionName, int doMissionTimes,
                             int roleCurrentPower, Text customParams) {
    Forward(__func__, role, missionId, missionName, doMissionTimes, roleCurrentPower, customParams);
}

void instance::onEvent(const RoleInfo& role, Text eventId, Text eventDesc, int eventVal, Text eventBody) {
    Forward(__func__, role, eventId, eventDesc, eventVal, eventBody);
}

void instance::onPrivateFunCodeUse(const RoleInfo& role, Text funCode, Text funCodeDesc, Text funCodeType,
                                   Text funCodeBatchId) {
    Forward(__func__, role, funCode, funCodeDesc, funCodeType, funCodeBatchId);
}

void instance::onPublicFunCodeUse(const RoleInfo& role, Text funCode, Text funCodeDesc, Text funCodeType,
                                  Text funCodeBatchId) {
    Forward(__func__, role, funCode, funCodeDesc, funCodeType, funCodeBatchId);
}

// The three currency reports share their first four parameters and differ in the rest. Amount and
// total are both int, with the name between them.
void instance::onVirtualCurrencyPurchase(const RoleInfo& role, int amount, Text currencyName, int currencyTotal,
                                         Text gameTradeNo) {
    Forward(__func__, role, amount, currencyName, currencyTotal, gameTradeNo);
}

void instance::onVirtualCurrencyReward(const RoleInfo& role, int amount, Text currencyName, int currencyTotal,
                                       Text reason, Text gainChannelType, Text gameTradeNo) {
    Forward(__func__, role, amount, currencyName, currencyTotal, reason, gainChannelType, gameTradeNo);
}

void instance::onVirtualCurrencyConsume(const RoleInfo& role, int amount, Text currencyName, int currencyTotal,
                                        Text itemName, int itemNum, Text itemType) {
    Forward(__func__, role, amount, currencyName, currencyTotal, itemName, itemNum, itemType);
}

void instance::onGameLoadResource() { Forward(__func__); }

void instance::onGameLoadConfig() { Forward(__func__); }

void instance::onOpenAnnouncement() { Forward(__func__); }

void instance::onCloseAnnouncement() { Forward(__func__); }

void instance::fbLoggerLevel(int level, Text extJsonParams) { Forward(__func__, level, extJsonParams); }

void instance::fbLoggerTutorial(Text extJsonParams) { Forward(__func__, extJsonParams); }

// The money goes through the double overload of ToArgument, so 4.99 keeps its fraction.
void instance::fbLogPurchase(double money, Text extJsonParams) { Forward(__func__, money, extJsonParams); }

void instance::nrvShare(const ShareInfo& info) { Forward(__func__, info); }

void instance::openNrvShare(const ShareInfo& info) { Forward(__func__, info); }

void instance::nrvShareViaChannel(const ShareInfo& info) { Forward(__func__, info); }

void instance::invite(const InviteInfo& info) { Forward(__func__, info); }

void instance::requestChallenge(const RequestChallengeInfo& info) { Forward(__func__, info); }

void instance::updateAchivement(const AchivementInfo& info) { Forward(__func__, info); }

void instance::showAchivement(Text extJsonParams) { Forward(__func__, extJsonParams); }

// The percentages go to the SDK as given, with no limits applied here.
void instance::openNrvQuestionnaire(int widthPercent, int heightPercent, Text customParams) {
    Forward(__func__, widthPercent, heightPercent, customParams);
}

void instance::refreshQuestionnaire(const RoleInfo& role, Text missionId, Text missionName, Text customParams) {
    Forward(__func__, role, missionId, missionName, customParams);
}

// Role and quest become two separate JSON texts, whereas refreshQuestionnaire sends the mission's
// id and name as plain texts.
void instance::refreshQuestionnaireByQuestInfo(const RoleInfo& role, const QuestInfo& quest) {
    Forward(__func__, role, quest);
}

void instance::nrvFeedBack(Text appuserid, Text roleid, Text rolename) {
    Forward(__func__, appuserid, roleid, rolename);
}

void instance::openAnnounce(Text extJsonParams) { Forward(__func__, extJsonParams); }

// Nine numbers in a row, told apart by position alone. They are passed on unchanged, so month and
// repeatUnit must already be counted the way the SDK counts them.
void instance::addLocalNotification(int year, int month, int date, int hourOfDay, int minute, int second, int repeatNum,
                                    int repeatInterval, int repeatUnit) {
    Forward(__func__, year, month, date, hourOfDay, minute, second, repeatNum, repeatInterval, repeatUnit);
}

// Hours and minutes alternate: 22, 30, 7, 0 stands for 22:30 to 7:00.
void instance::setNoDisturbMode(int startHour, int startMinute, int endHour, int endMinute) {
    Forward(__func__, startHour, startMinute, endHour, endMinute);
}

// The spelling is part of the call, since __func__ sends it to Java; correcting it here would ask
// for a different method. The same holds for updateAchivement and showAchivement.
void instance::setNotificaitonOnForeground(Text value) { Forward(__func__, value); }

void instance::setResourcePackageName(Text packageName) { Forward(__func__, packageName); }

void instance::setPushCheck(Text pushCheck) { Forward(__func__, pushCheck); }

void instance::initNrvLiveRtmpUrl(Text url, int stateType) { Forward(__func__, url, stateType); }

void instance::nrvLiveStart() { Forward(__func__); }

void instance::nrvLiveStop() { Forward(__func__); }
} // namespace NRVSDK2
