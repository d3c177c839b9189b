/*
 * Answers questions about the device and the package, and hands small requests on to the engine.
 * Device answers come straight from Device::Facts(). The platform name lives in
 * ServerList::sPlatform, which SetPlatform refreshes through PackageInfo and GetPlatform reads
 * back. Three calls at the end have no body of their own here and run through named Replaceable
 * handles.
 */
#include "engine/device/Device.h"
#include "engine/io/Settings.h"
#include "engine/render/Texture.h"
#include "engine/scene/App.h"
#include "engine/script/Patch.h"
#include "engine/text/Regex.h"
#include "engine/time/Time.h"
#include "game/account/PhoneNotificaiton.h"
#include "game/config/settings/GameSetting.h"
#include "game/net/ServerList.h"
#include "game/package/PackageInfo.h"
#include "game/package/PermissionManager.h"
#include "game/utils/Utils.h"

namespace Game {
using Engine::Device, Engine::Platform;

// The argument has no effect. Without a PackageInfo instance the answer is false, as it is on a
// server.
bool Utils::IsEnableGM(bool) {
    return !Engine::App::IsServer() && PackageInfo::Instance && !PackageInfo::Instance->disablegm;
}

bool Utils::IsAndroid() { return Device::Facts().platform == Platform::Android; }

bool Utils::IsIOS() { return Device::Facts().platform == Platform::IPhone; }

// The name is stored first and then read back through the package's getter, so sPlatform holds
// what GetPlatform() makes of it. With no package loaded, the old name stays.
void Utils::SetPlatform(const std::string& platform) {
    if (!PackageInfo::Instance) return;
    PackageInfo::Instance->platform = platform;
    ServerList::sPlatform = PackageInfo::Instance->GetPlatform();
}

std::string Utils::GetPlatform() { return ServerList::sPlatform; }

bool Utils::IsNetworkOk() { return Device::Facts().network != Engine::NetworkKind::None; }

bool Utils::IsValidIpAddess(std::string_view ip) {
    static const Engine::Text::Regex address(R"(((25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)(\.|$)){4})");
    return !ip.ends_with('.') && address.MatchesWhole(ip);
}

bool Utils::CanOpenDeeplink(const std::string& url) { return PermissionManager::CanOpenURL(url); }

bool Utils::IsSupportOpenGLES3() { return Engine::Texture::IsSupported(Engine::TextureFormat::Etc2); }

int Utils::GetMemorySize() { return Device::Facts().memory; }

std::string Utils::GetOperatingSystem() { return Device::Facts().system; }

bool Utils::IsNotifyPermissionEnabled() { return PermissionManager::isNotifyEnabled(); }

// Scales the clock by 1e-9: a reading of 2,500,000,000 gives 2.5.
double Utils::GetTimeStamp() { return static_cast<double>(Engine::Time::DeviceClock()) * 1e-9; }

void Utils::DoVibrate() {
    if (GameSetting::Instance().VibrateSetting()) Device::Vibrate();
}

bool Utils::IsOpenUpdaterWhilePlaying() { return PackageInfo::IsOpenUpdaterWhilePlaying(); }

bool Utils::IsOpenQtray() { return PackageInfo::Instance && PackageInfo::Instance->openQtray; }

void Utils::AddLocalNotification(const std::string& title, const std::string& contxt, int delayTime) {
    PhoneNotificaiton::SetNotification("Temp_Notification", title, contxt, delayTime, 0, 0, 0, "small_icon",
                                       "main_icon");
}

void Utils::CopyTxt(const std::string& str) { Device::SetClipboard(str); }

void Utils::QuitGame() {
    // Set before Quit, so that code which runs during the shutdown can already see it.
    IsApplyExitGame = true;
    Engine::App::Quit();
}

void Utils::DeleteAllPlayerPrefs() { Engine::Settings::DeleteAll(); }

// An index outside the table is ignored; the table does not grow.
void Utils::SetAutoReconnectTime(int idx, float time) {
    if (idx >= 0 && idx < static_cast<int>(AutoReconnectTime.size())) AutoReconnectTime[std::size_t(idx)] = time;
}

static const Engine::Replaceable linkGameSir("Game.Utils.LinkGameSir"), initAdjustEvent("Game.Utils.InitAdjustEvent"),
    fixFunction("Game.Utils.FixFunction");

void Utils::LinkGameSir() { linkGameSir.Call(); }

void Utils::InitAdjustEvent() { initAdjustEvent.Call(); }

bool Utils::FixFunction(int functionID) { return fixFunction.Call<bool>(functionID); }
} // namespace Game
