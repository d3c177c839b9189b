/*
 * Keeps scheduled notices in an in-memory cache that is mirrored to a JSON file under the storage
 * folder. A new notice has its moment moved out of the quiet hours, is logged, cached and saved,
 * and a timer takes it out of the cache shortly before it is due. Init reads the file back,
 * repeats the hand-over and the timers for what it finds, and then loads the quiet hours from the
 * configuration. The cache, the quiet hours and the component pointer are file-wide state behind
 * static methods, so new notices are only shifted once Init has run.
 */
#include "game/account/PhoneNotificaiton.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/io/File.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Json.h"
#include "game/assets/Assets.h"
#include "game/config/settings/Configure.h"
#include "game/net/ServerStatus.h"
#include "game/package/Dir.h"
#include <cmath>

namespace Game {
using namespace Engine;

// A scheduled notice, as the file holds it.
struct CacheNode {
    // Local time, already moved out of the quiet hours when the notice was scheduled.
    Date doTime;
    std::string title;
    std::string content;
    std::string smallIcon;
    std::string largeIcon;

    DESCRIBE(CacheNode, (), doTime, title, content, smallIcon, largeIcon)
};

namespace {
using Notices = SimpleDictionary<std::string, std::shared_ptr<CacheNode>>;

// Starts with a slash because CacheFile appends it directly to the storage folder.
constexpr std::string_view SettingPath = "/Notofications/notificationSetting.txt";
constexpr std::string_view ActivitySettingPath = "Assets/_Game/Setting/Activities/ActivityNotification.txt";
constexpr double EarlyRemovalSeconds = 2;

struct TimeOfDay {
    int hour = 0;
    int minute = 0;

    // Hour 0 means that the time is not configured.
    bool IsSet() const { return hour >= 1 && minute >= 0; }

    Date On(Date day) const { return day.Midnight().AddHours(hour).AddMinutes(minute); }
};

Ref<PhoneNotificaiton> ins;
// Notices by id. SaveNotification writes the whole cache, so a notice that a timer has removed is
// absent from the next file written.
Notices notificationCache;
// Both stay at hour 0, which counts as not configured, until Init reads them; CheckSilence shifts
// nothing before that.
TimeOfDay silenceBegin;
TimeOfDay silenceEnd;

bool AreNoticesOn() { return Settings::GetInt("Notification_Switch") == 1; }

std::string CacheFile() { return Dir::storage().append(SettingPath); }

// Builds both keys from one prefix: "SilenceBegin" reads SilenceBegin_Hour and SilenceBegin_Min. A
// missing hour becomes 0, which switches the quiet hours off.
TimeOfDay ReadTime(const std::string& name) {
    return {Configure::Get("Notification", name + "_Hour", 0), Configure::Get("Notification", name + "_Min", 0)};
}

// Logs a file that is missing, empty or damaged, and returns an empty cache then.
Notices ReadCache() {
    if (!File::Exists(CacheFile())) {
        Logger::Error("InitNotification 路径不存在！");
        return {};
    }

    try {
        if (auto cache = Json::Read<Notices>(File::ReadText(CacheFile()))) return *std::move(cache);
        Logger::Error("InitNotification 内容为空");
    } catch (const Error& error) {
        Logger::Error("{0} can't be read: {1}", CacheFile(), error.what());
    }
    return {};
}
} // namespace

template <class Reader>
void PhoneNotificaiton::DescribeMembers(Reader& d) {
    using Self = PhoneNotificaiton;
    MEMBERS(Self, Init, InitNotification, SaveNotification, RemoveNotification, DelNotificationOnGame, CheckSilence,
            ActivitySetting)
    d.Member("SetNotification",
             Overload<void(Text, Text, Text, int, int, int, int, Text, Text)>(&Self::SetNotification));
    // The signature has to be spelled out, since the bare name stands for two functions.
    d.Member("SetNotification", Overload<void(Text, Text, Text, Date, Text, Text)>(&Self::SetNotification));
    d.Property("Ins", &Self::Ins, &Self::SetIns);
    d.Property("LocalZoneGep", &Self::LocalZoneGep);
    d.Constant("ActivitySettingPath", ActivitySettingPath);

    // These would only talk to the device.
    d.Member(
        "SetRepeatNotification", +[](Text, Text, Text, int, int, Text, Text) {});
    d.Member(
        "RemoveAllNotification", +[] {});
    d.Member(
        "SetActive", +[](bool) {});
    d.Member(
        "CheckPermission", +[](const Callback<void()>&) {});
}

REGISTER(PhoneNotificaiton, ActivityNotificationSetting, CacheNode)

Ref<PhoneNotificaiton> PhoneNotificaiton::Ins() {
    // Without an asset manager this stays null and null is returned; the next call tries again.
    if (!ins && Assets::ins) ins = Assets::ins->Object()->Add<PhoneNotificaiton>();
    return ins;
}

void PhoneNotificaiton::SetIns(const Ref<PhoneNotificaiton>& value) { ins = value; }

void PhoneNotificaiton::Init() {
    Ins();
    if (!AreNoticesOn()) return;

    // The stored times were shifted when they were scheduled and are handed over as they are, so
    // this doesn't need the quiet hours yet.
    InitNotification();
    silenceBegin = ReadTime("SilenceBegin");
    silenceEnd = ReadTime("SilenceEnd");
}

void PhoneNotificaiton::InitNotification() {
    // The loop runs over this separate copy because DelNotificationOnGame may remove entries from
    // notificationCache meanwhile.
    const Notices stored = ReadCache();
    notificationCache.Clear();
    for (const auto& [id, notice] : stored) {
        if (!notice) continue;

        // Has to come before DelNotificationOnGame, which looks the notice up by id and does
        // nothing if it isn't cached.
        notificationCache.Add(id, notice);
        DelNotificationOnGame(id, notice->doTime);
        SetNotification(id, notice->title, notice->content, notice->doTime, notice->smallIcon, notice->largeIcon);
    }
}

void PhoneNotificaiton::SaveNotification() {
    Folder::Create(Path::FolderOf(CacheFile()));
    File::Write(CacheFile(), Json::Write(notificationCache, {.indented = true, .leaveOut = Json::LeaveOut::Defaults}));
}

void PhoneNotificaiton::SetNotification(Text NotificationId, Text title, Text content, int seconds, int minutes,
                                        int hour, int day, Text smallIcon, Text largeIcon) {
    if (!AreNoticesOn()) return;

    const Date time = CheckSilence(seconds, minutes, hour, day);
    SetNotification(NotificationId, title, content, time, smallIcon, largeIcon);
    notificationCache.Add(NotificationId,
                          std::make_shared<CacheNode>(CacheNode{time, title, content, smallIcon, largeIcon}));
    // Runs before the save, so a notice that is due almost at once is dropped from the cache and
    // never reaches the file.
    DelNotificationOnGame(NotificationId, time);
    SaveNotification();
}

void PhoneNotificaiton::SetNotification(Text NotificationId, Text, Text, Date time, Text, Text) {
    Logger::Error("设定通知：{0} {1}", NotificationId, time);
}

void PhoneNotificaiton::RemoveNotification(Text NotificationId) { notificationCache.Remove(NotificationId); }

void PhoneNotificaiton::DelNotificationOnGame(Text NotificationId, Date doTime) {
    const auto* current = notificationCache.Find(NotificationId);
    if (!current) return;

    // Remembers the notice itself and not just its id. If the id has been scheduled again
    // meanwhile, the cache holds another pointer, and the older timer leaves the newer notice
    // alone.
    const auto remove = [id = NotificationId, notice = *current] {
        const auto* kept = notificationCache.Find(id);
        if (kept && *kept == notice) notificationCache.Remove(id);
    };
    // A notice due in 10.7 seconds gives 8.7, cut to 8, and is removed by a timer after 8 seconds.
    // One due in 2.5 seconds gives 0, and is removed right away, as is one already past.
    const double seconds = std::trunc((doTime - Date::Local()).TotalSeconds() - EarlyRemovalSeconds);
    if (seconds < 1)
        remove();
    else
        Timer::Add(static_cast<float>(seconds), remove, /*bUseRealtime=*/false, /*dontDestroyOnLoad=*/true);
}

Date PhoneNotificaiton::CheckSilence(int seconds, int minute, int hour, int day) {
    const Date due = Date::Local().AddSeconds(seconds).AddMinutes(minute).AddHours(hour).AddDays(day);
    if (Settings::GetInt("Notification_Silence") != 1 || !silenceBegin.IsSet() || !silenceEnd.IsSet()) return due;

    // Quiet hours that began the day before may reach over midnight.
    for (const Date firstDay : {due.AddDays(-1), due}) {
        // With quiet hours from 22:00 to 8:00 and a notice due at 3:00 on the 5th, the first pass
        // begins at 22:00 on the 4th. Its end, 8:00 on the 4th, lies before that and moves to the
        // 5th, so the notice is put off to 8:00 on the 5th.
        const Date begin = silenceBegin.On(firstDay);
        Date end = silenceEnd.On(firstDay);
        if (end < begin) end = end.AddDays(1);
        // Both bounds are exclusive: a notice due exactly when the quiet hours begin or end keeps
        // its time.
        if (due > begin && due < end) return end;
    }
    return due;
}

// With the server at zone 8 and the device one hour ahead of UTC, this gives 7.
int PhoneNotificaiton::LocalZoneGep() { return ServerStatus::Zone() - Date::OffsetFromUtc().Hours(); }
} // namespace Game
