#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/containers/OrderedSet.h"
#include "engine/io/Bytes.h"
#include <string>
#include <string_view>
#include <vector>

namespace Engine::Json {
class Node;
}

namespace Game {
// The content as people write it, with the place that each file gets in the packed game:
//     Scenes/Arena.scene            a bundle of its own
//     Setting/…, Lua/…              the bundles of tables and scripts
//     Resources/Prefabs/….prefab    a bundle for each folder
//     Resources/Assets/…            the same, for assets that the game names by a whole path outside its own folder
//     AutoAudio/Windows/…           sound banks, which the game unpacks from packs or bundles
//     Raw/…                         films, which stay files of their own
//     Build/…                       settings of the build, not packed
//     app/…, and all else           built into the app as it stands, such as files right in Resources/, and the
//                                   entry scene with what it shows
class ContentFolder {
  public:
    struct Asset {
        std::string file, bundle;
        // What the asset names in its file, and the whole path of what is meant.
        Engine::OrderedMap<std::string, std::string> references;
    };

    explicit ContentFolder(std::string folder); // reads all of it; mistakes in assets are logged

    const std::string& Path() const { return root; }

    const Engine::OrderedMap<std::string, Asset>& Assets() const { return assets; } // by path in the bundle

    const std::vector<std::string>& AppFiles() const { return appFiles; } // below the folder

    const std::vector<std::string>& SoundBanks() const { return soundBanks; } // below SoundFolder()

    std::string SoundFolder() const; // with a "/" behind

    const std::vector<std::string>& Films() const { return films; } // below the folder

    // An asset's bytes with all references in their whole form, so that the game needn't search.
    Engine::Bytes Packed(std::string_view path) const;
    // The bundles of an asset and all that it uses, its own at the end.
    std::vector<std::string> BundlesOf(std::string_view path) const;

    // Returns true for what the game shows before it can open bundles, or while it replaces them.
    static bool IsBuiltIn(std::string_view name);

    // Returns the names of all files that count, below the folder. Those are regular ones that lie there: no link leads
    // outside.
    static std::vector<std::string> FilesOf(const std::string& folder);

    // Returns what a JSON file holds, or an absent value if it can't be read, which its loading has told.
    static Engine::Json::Node ReadJson(const std::string& path);

  private:
    class Reader;
    void Place(const std::string& name);

    std::string root; // without a "/" behind
    Engine::OrderedMap<std::string, Asset> assets;
    std::vector<std::string> appFiles;
    std::vector<std::string> soundBanks;
    std::vector<std::string> films;
};
} // namespace Game
