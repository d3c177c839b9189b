/*
 * Asks Android about permissions, notifications and installed apps, through Phone and two Java
 * helper classes. Queries go through Ask and commands through Tell, which catch standard
 * exceptions, so each query names the answer that stands in for a failure. OnApplicationFocus
 * links two moments by a static flag: what was granted on leaving is compared with what is granted
 * on return.
 */
#include "game/package/PermissionManager.h"
#include "engine/device/Phone.h"
#include "engine/io/Log.h"
#include "engine/reflect/Type.h"
#include "game/assets/Assets.h"
#include "game/maps/Map.h"
#include <algorithm>

namespace Game {
using namespace Engine;

namespace {
constexpr std::string_view GameUtil = "com.example.threeandroidapp.GameUtil";
constexpr std::string_view GamePermissionUtil = "com.example.threeandroidapp.GamePermissionUtil";
constexpr int FirstApiWithRationale = 23;
constexpr int RestartMode = 3;
constexpr float RequestPauseSeconds = 0.3f;

enum class OnFailure { Log, KeepSilent };

// Returns what the call on the phone's side returns, or `otherwise` if it fails.
template <class T>
T Ask(const auto& call, T otherwise, OnFailure onFailure = OnFailure::Log) {
    try {
        return call();
    } catch (const std::exception& error) {
        if (onFailure == OnFailure::Log) Log::Error(error.what());
        return otherwise;
    }
}

void Tell(const auto& call) {
    try {
        call();
    } catch (const std::exception& error) {
        Log::Error(error.what());
    }
}

Value CallWithActivity(std::string_view className, std::string_view method, PhoneArguments arguments = {}) {
    // The Java methods called this way take the activity as their first argument. The list is
    // passed by value, so the caller's stays as it was.
    arguments.insert(arguments.begin(), Phone::Activity());
    return Phone::Call(className, method, arguments);
}
} // namespace

bool PermissionManager::HasUserAuthorizedPermission(const std::string& permission) {
    // An empty name counts as granted, and so does a failed query. Thus an unknown state neither
    // brings up a request nor makes OnApplicationFocus restart the app.
    return permission.empty() || Ask([&] { return Phone::Holds(permission); }, /*otherwise=*/true);
}

void PermissionManager::RequestPermission(const std::string& permission) {
    if (!HasUserAuthorizedPermission(permission)) Tell([&] { Phone::Ask(permission); });
}

// Takes the list by value because the coroutine outlives the call: a reference could dangle after
// the first pause.
Routine PermissionManager::RequestPermissions(std::vector<std::string> permissions) {
    for (const std::string& permission : permissions) {
        RequestPermission(permission);
        // A fixed pause, not a wait for the user's answer; it also follows permissions that were
        // already granted.
        co_await Seconds(RequestPauseSeconds);
    }
}

bool PermissionManager::shouldShowRequestPermissionRationale(const std::string& permission) {
    // Android has this query only from API 23 on. A failed version query gives 0 and therefore
    // ends here, too.
    if (GetAndroidVersion() < FirstApiWithRationale) return false;

    const std::string name = permission.empty() ? std::string(StoragePermission) : permission;
    const auto call = [&] {
        return CallWithActivity(GamePermissionUtil, "shouldShowRequestPermissionRationale", {name}).As<bool>();
    };
    return Ask(call, /*otherwise=*/false);
}

void PermissionManager::GotoSystemPermissionUI() {
    Tell([] { CallWithActivity(GameUtil, "gotoPermission"); });
}

int PermissionManager::GetAndroidVersion() {
    return Ask([] { return Phone::Call(GameUtil, "GetAndroidVersion").As<int>(); }, /*otherwise=*/0);
}

bool PermissionManager::isNotifyEnabled() {
    const auto call = [] { return CallWithActivity(GameUtil, "isNotifyEnabled").As<bool>(); };
    // A failure reads as "notifications are on" and leaves no log entry.
    return Ask(call, /*otherwise=*/true, OnFailure::KeepSilent);
}

bool PermissionManager::CanOpenURL(const std::string& url) {
    const auto call = [&] { return CallWithActivity(GameUtil, "checkAppInstalled", {url}).As<bool>(); };
    return !url.empty() && Ask(call, /*otherwise=*/false, OnFailure::KeepSilent);
}

void PermissionManager::RestartApp() {
    Tell([] { CallWithActivity(GameUtil, "RestartApplication3", {RestartMode}); });
}

void PermissionManager::OnApplicationFocus(bool focus, const std::vector<std::string>& permissions) {
    // Asks the phone anew at each use. An empty list counts as all granted.
    const auto areAllGranted = [&] { return std::ranges::all_of(permissions, HasUserAuthorizedPermission); };
    if (!focus) {
        // Once true, the flag stays true for the rest of the run, and the permissions aren't
        // queried again on leaving.
        hasPermissionWhenFocus = hasPermissionWhenFocus || areAllGranted();
        return;
    }

    // The phone is asked last, after the cheaper tests. A player who never had all permissions
    // isn't restarted, nor is one outside a map.
    if (hasPermissionWhenFocus && Assets::IsInit() && Map::id() > 0 && !areAllGranted()) RestartApp();
}
} // namespace Game
