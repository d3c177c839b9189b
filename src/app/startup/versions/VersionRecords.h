#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <optional>
#include <string>
#include <vector>

// What the servers answer to the version checks, in JSON.
namespace Game {
using BundleCRCs = Engine::OrderedMap<std::string, std::string>;  // of the protected bundles by name, in decimal
using PackageUrls = Engine::OrderedMap<std::string, std::string>; // where to get the app, by channel

// "miniVersion.json"
struct VersionMinimal {
    int BuildVersion = 0;     // 0: there is no update
    std::string PathPrefix;   // the build's folder on the patch server
    int norestartversion = 0; // older builds need a restart after the patch
    BundleCRCs CRC;

    DESCRIBE(VersionMinimal, (), BuildVersion, PathPrefix, norestartversion, CRC)
};

// "versioncrc.json"
struct VersionCRC {
    BundleCRCs CRC;

    DESCRIBE(VersionCRC, (), CRC)
};

// "apkurl.json"
struct VersionUpdate {
    PackageUrls channel2apkurl;

    // Returns the platform's address, else the default one, else the app's download page. Only web addresses count.
    std::string GetUrl(std::string_view platform) const;

    DESCRIBE(VersionUpdate, (), channel2apkurl)
};

// What the check-update service knows of the current build.
struct ServerVersionMinimal {
    std::string updatever;
    std::vector<std::string> updateurl; // patch servers
    std::string platform;
    std::string envir;
    int buildversion = 0; // 0: there is no update
    int norestartversion = 0;
    PackageUrls apklist;
    BundleCRCs crc; // replaced by those of "versioncrc.json"

    DESCRIBE(ServerVersionMinimal, (), updatever, updateurl, platform, envir, buildversion, norestartversion, apklist,
             crc)
};

// The answer to "checkupdate".
struct ServerVersion {
    std::string msg; // "0" on success
    std::optional<ServerVersionMinimal> urllist;

    DESCRIBE(ServerVersion, (), msg, urllist)
};
} // namespace Game
