#pragma once
#include "engine/reflect/Describe.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
DEFINE_ENUM(LangType, int, None, zh_CN, zh_TC, ja_JP, en_US, ko_KR, Max)
DEFINE_ENUM(EPackType, int, Login, FirstLevel, AllIn, DontUpdate, Max) // how much content the package ships

// The settings that the build writes into every package.
class PackageInfo {
  public:
    static std::shared_ptr<PackageInfo> Instance; // none until the entry flow has loaded it

    LangType langType = LangType::ja_JP;
    EPackType packType = EPackType::AllIn;
    std::string version = "1.0.0";
    int versionCode = 10123;
    bool isDevelop = false, isSkipBundle = false, isCompress = false, isNewPack = false, isUpdatePack = false;
    std::string platform = "selftest";
    bool isOnline = false, enableUpdate = false;
    bool disablegm = false; // no developer features
    bool forLove = false, openQtray = false, enableStartUpdate = false, donotRemove = false;
    std::string time; // when the package was built
    int appVersion = 1, buildVersion = 1;
    bool isNewCheckUpdate = false;
    std::vector<std::string> arrUpdateUrl; // patch servers

    std::string sUrl() const; // where the server list of the current environment is asked for
    std::string GetPlatform() const;

    DESCRIBE(PackageInfo, (), Instance, langType, packType, version, versionCode, isDevelop, isSkipBundle, isCompress,
             isNewPack, isUpdatePack, platform, isOnline, enableUpdate, disablegm, forLove, openQtray,
             enableStartUpdate, donotRemove, time, appVersion, buildVersion, isNewCheckUpdate, arrUpdateUrl, sUrl,
             GetPlatform)
};
} // namespace Game
