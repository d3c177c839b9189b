/*
 * Loads the settings shipped with the package, publishes them as Instance and hands out patch
 * addresses built from them. Load runs in a fixed order: environment, package file, adjustments,
 * publication, server list. An unreadable file becomes an empty optional that the caller replaces
 * by defaults, so loading goes on. Save is the counterpart, encoding JSON with the cipher that
 * Load decodes with.
 */
#include "game/package/PackageInfo.h"
#include "core/Crypto.h"
#include "core/Logger.h"
#include "engine/device/Phone.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "engine/text/Json.h"
#include "game/account/Login.h"
#include "game/account/channel/NRVSDK2.h"
#include "game/net/EnvirPackage.h"
#include "game/net/ServerList.h"
#include "game/package/BuildSettings.h"
#include "game/package/Dir.h"
#include "game/package/ShippedFile.h"

REGISTER(Game::PackageInfo)

namespace Game {
using namespace Engine;

std::shared_ptr<PackageInfo> PackageInfo::Instance;
std::function<void(PackageInfo&)> PackageInfo::adjust;

namespace {
// The variable exists for its initializer, which installs the hook at program start. The hook
// looks at Instance whenever it is called, so until Load has finished it doesn't ask for errors
// only.
[[maybe_unused]] const auto logFilter =
    Logger::keepsOnlyErrors = [] { return PackageInfo::Instance && PackageInfo::Instance->disablegm; };

// Load and Save both get their cipher here; if they differed, a saved file couldn't be read back.
Encryptor PackageCipher() {
    Encryptor cipher;
    if (!BuildSettings::PackageKey.empty()) cipher.Init(BuildSettings::PackageKey);
    return cipher;
}

std::string WithScheme(const std::string& url, bool isSecure) {
    return isSecure ? Text::Replace(url, "http://", "https://") : Text::Replace(url, "https://", "http://");
}

// Returns the record of a shipped file; nullopt, with the reason in the log, if it is missing or damaged.
template <class Record>
std::optional<Record> RecordOf(const ShippedFile& file, Encryptor cipher, std::string_view name) {
    // An unfinished request counts as unread, too, so the caller has to await the file first.
    if (!file.IsRead()) {
        Logger::Warn("Faild to read {0}. Using default value.", file.Address());
        return std::nullopt;
    }

    try {
        // Decoding, parsing and value() all stay inside the try, so a standard exception from one
        // of them costs only this record and doesn't end the loading.
        return Json::Read<Record>(Text::FromBytes(cipher.Decode(file.Bytes()))).value();
    } catch (const std::exception& error) {
        Logger::Error("Load {0} Error", name);
        Log::Exception(error);
        return std::nullopt;
    }
}
} // namespace

Routine PackageInfo::Load() {
    // Must come first: SetServerListUrl below reaches through EnvirPackage::Ins, which this step
    // sets.
    co_await LoadEnvirSetting();

    Logger::Warn("begin load PackageInfo");
    const ShippedFile settings(file);
    co_await settings;
    const auto read = RecordOf<PackageInfo>(settings, PackageCipher(), "PackageInfo");
    if (read) Logger::Warn("PackageInfo was read.");

    const auto package = std::make_shared<PackageInfo>(read.value_or(PackageInfo()));
    // The default of disablegm is false, so without this line a damaged file would switch the
    // developer features on. It precedes adjust, which may still override it; isLocked then
    // records the final value.
    if (!read) package->disablegm = true;
    if (adjust) adjust(*package);
    package->isLocked = package->disablegm;
    // Published only when complete, yet before SetServerListUrl, which does nothing while Instance
    // is null.
    Instance = package;

    SetServerListUrl();
    ServerList::sPlatform = package->GetPlatform();
}

Routine PackageInfo::LoadEnvirSetting() {
    Logger::Warn("begin load EnvirSetting");
    const ShippedFile settings("envir.json");
    co_await settings;

    const auto read = RecordOf<EnvirPackage>(settings, Encryptor(), "LoadEnvirSetting");
    if (read) Logger::Warn("EnvirSetting was read.");
    EnvirPackage::Ins = std::make_shared<EnvirPackage>(read.value_or(EnvirPackage()));
}

void PackageInfo::Save(bool bHttps, const std::string& folder) {
    // Changes this object's own list, not a copy, so later PeekUrl calls start from the new
    // scheme.
    for (std::string& url : arrUpdateUrl) url = WithScheme(url, bHttps);
    const std::string json = Json::Write(*this);
    Logger::Info("param in package: {0}", json);

    const std::string target = folder.empty() ? Dir::GetStreamingAssetsPath() : folder;
    Folder::Create(target);
    File::Write(target + "/" + std::string(file), PackageCipher().Encode(Text::BytesOf(json)));
}

bool PackageInfo::IsOpenUpdaterWhilePlaying() { return Instance && Instance->enableUpdate && Instance->isNewPack; }

void PackageInfo::SetServerListUrl() {
    if (!Instance) return;
    const std::string base = Instance->sUrl();
    const bool hasScheme = base.starts_with("http://") || base.starts_with("https://");
    ServerList::ChangeBaseUrl(hasScheme ? base : "http://" + base, {}, /*isSetServerList=*/false);
}

std::string PackageInfo::sUrl() const { return EnvirPackage::Ins->GetServerList(); }

std::string PackageInfo::GetPlatform() const {
    if (platform != "selftest") return platform;

    try {
        // The SDK is set up before its channel is asked for. If the phone lacks it, MissingOnPhone
        // leads back to "selftest"; other exceptions reach the caller.
        Login::NRVSdkInit();
        // Commas and semicolons become dashes: "a,b;c" gives "a-b-c".
        return Text::Replace(Text::Replace(NRVSDK2::instance::getChannelId(), ",", "-"), ";", "-");
    } catch (const MissingOnPhone&) {
        return platform;
    }
}

std::string PackageInfo::PeekUrl() {
    const std::string code = Text::Format("{0:D5}/", versionCode);
    if (arrUpdateUrl.empty()) return EnvirPackage::Ins->GetUpdateUrl() + code;

    // Checked before use, so the index wraps around: with two addresses, successive calls take 0,
    // 1, 0. It also catches a list that has become shorter.
    if (idxUpdateUrl >= arrUpdateUrl.size()) idxUpdateUrl = 0;
    std::string url = arrUpdateUrl[idxUpdateUrl++];
    // With the check-update service the address is used as it stands. Otherwise the environment
    // and version follow, then "debug/" if developer features are on, as in "<cur>/10123/debug/".
    if (!isNewCheckUpdate) url += EnvirPackage::Ins->cur + "/" + code + (disablegm ? "" : "debug/");

    // Only a developer's own machine is reached without TLS.
    return WithScheme(url, /*isSecure=*/disablegm || !Dir::IsLoopbackUrl(url));
}

void PackageInfo::AddUrl(const std::string& url) { arrUpdateUrl.push_back(url); }

// The index goes back as well, so a new list starts with its first address.
void PackageInfo::ClearUrl() {
    arrUpdateUrl.clear();
    idxUpdateUrl = 0;
}
} // namespace Game
