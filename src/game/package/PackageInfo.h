#pragma once
#include "engine/reflect/Describe.h"
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Engine {
class Routine;
}

namespace Game {
DEFINE_ENUM(LangType, int, None, zh_CN, zh_TC, ja_JP, en_US, ko_KR, Max)
DEFINE_ENUM(EPackType, int, Login, FirstLevel, AllIn, DontUpdate, Max) // how much content the package ships

// The settings that the build writes into every package.
class PackageInfo {
  public:
    static constexpr std::string_view file = "package.txt";

    static std::shared_ptr<PackageInfo> Instance; // null until the entry flow has loaded it
    // Lets the program's command line change what Load has read, before anybody sees it.
    static std::function<void(PackageInfo&)> adjust;

    LangType langType = LangType::ja_JP;
    EPackType packType = EPackType::AllIn;
    std::string platform = "selftest"; // see GetPlatform
    bool isNewPack = false;            // it has bundle states in place of "version.data"
    bool disablegm = false;            // no developer features
    bool isLocked = false;             // it came without them, so scripts can't switch them on
    bool openQtray = false;            // performance may be recorded

    std::string version = "1.0.0";
    int versionCode = 10123;
    int appVersion = 1;
    int buildVersion = 1;
    std::string time; // when it was built; another one than last time means a new installation

    bool enableUpdate = false;
    bool enableStartUpdate = false;        // patches come before the login, too
    bool isNewCheckUpdate = false;         // the check-update service names the build, not "miniVersion.json"
    std::vector<std::string> arrUpdateUrl; // patch servers

    // Notes of the build, which only scripts read.
    bool isDevelop = false;
    bool isSkipBundle = false;
    bool isCompress = false;
    bool isUpdatePack = false;
    bool isOnline = false;
    bool forLove = false;
    bool donotRemove = false;

    // Reads "envir.json" and "package.txt" and sets Instance. Without usable files it takes the defaults, with the
    // developer features off.
    static Engine::Routine Load();
    static Engine::Routine LoadEnvirSetting();
    // Returns true if the package downloads bundles while the game is played.
    static bool IsOpenUpdaterWhilePlaying();
    // Writes the file into a folder, by default that of the shipped files. All patch addresses get the scheme.
    void Save(bool bHttps, const std::string& folder = "");

    // Builds ServerList::sUrl.
    static void SetServerListUrl();
    // Returns the address of the current environment's server list.
    std::string sUrl() const;
    // Returns `platform`, or in place of "selftest" the id of the channel, if there is one.
    std::string GetPlatform() const;

    // Returns the patch servers' addresses, each in its turn.
    std::string PeekUrl();
    void AddUrl(const std::string& url);
    void ClearUrl();

    // Scripts can change neither the patch servers nor the switch of the developer features.
    DESCRIBE_CLASS(PackageInfo, ()) {
        MEMBERS(PackageInfo, langType, packType, version, versionCode, isDevelop, isSkipBundle, isCompress, isNewPack,
                isUpdatePack, platform, isOnline, enableUpdate, forLove, openQtray, enableStartUpdate, donotRemove,
                time, appVersion, buildVersion, isNewCheckUpdate, GetPlatform)
        d.Member("Instance", &PackageInfo::Instance, Engine::ReadOnly);
        d.Member("arrUpdateUrl", &PackageInfo::arrUpdateUrl, Engine::Hidden);
        d.Member("disablegm", &PackageInfo::disablegm, Engine::Hidden);
        d.Property("disablegm", &PackageInfo::IsGMDisabled);
        d.Property("sUrl", &PackageInfo::sUrl);
    }

  private:
    bool IsGMDisabled() const { return disablegm; }

    std::size_t idxUpdateUrl = 0; // of the next address
};
} // namespace Game
