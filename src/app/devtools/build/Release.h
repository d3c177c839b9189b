#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/io/Bytes.h"
#include "game/package/PackageInfo.h"
#include <string>
#include <vector>

namespace Game {
class ContentFolder;

// One version of the content, packed into bundles, before it is laid out as a package and a patch server's folder.
struct Release {
    struct Bundle {
        Engine::Bytes bytes;
        std::vector<std::string> assets; // their paths, as the game asks for them
        std::vector<std::string> needs;  // all other bundles that these use
        int updateFlag = 0;              // not 0: an optional download, such as a voice, which the package doesn't ship
    };

    // Below the patch server's root.
    static constexpr std::string_view PlatformFolder = "Android/";
    static constexpr std::string_view BundleFolder = "Android/Bundles/";

    int version = 1;
    int versionCode = PackageInfo().versionCode;     // of the app that the files are for
    Engine::OrderedMap<std::string, Bundle> bundles; // by name

    // Packs all assets, and the tables of the scenes. Tells its progress on the console.
    static Release Of(const ContentFolder& content, int version);
    // Returns the path by which the game asks for a table that it has found by listing its folder: bundles keep names
    // in lower case. Other assets have only their own.
    static std::string ListedPath(const std::string& path);
    // Adds a bundle for each sound bank, and their record, as an old-style package has them. The banks that
    // "Setting/Audio/SoundBatchUpdate.json" names become optional downloads.
    void AddSoundBundles(const ContentFolder& content);
};
} // namespace Game
