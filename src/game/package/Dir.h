#pragma once
#include "engine/reflect/Describe.h"
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class Type;
}

namespace Game {
// The folders and addresses of the system, and the rules that turn the path of a request into that of an asset. Folders
// end with "/". Any thread may call.
class Dir {
  public:
    using Paths = std::vector<std::string>;

    static constexpr std::string_view SettingPath = "Assets/_Game/Setting/";
    static constexpr std::string_view bundle = "Bundles";
    static constexpr std::string_view pack = "pack";
    static constexpr std::string_view newStyleBundles = "Build/"; // below the shipped files

    // Both return the writable folder.
    static std::string storage();

    static std::string Storage() { return storage(); }

    // Return the folder of the files that the package ships: as an address for a request, and as a path.
    static std::string unpack();
    static std::string GetStreamingAssetsPath();

    // Return addresses on the patch server: the folders of the bundles and of the packs, and "miniVersion.json".
    static std::string update();
    static std::string packurl();
    static std::string GetMiniVersionUrl();

    // Chooses the patch server. Only this machine is reached by plain HTTP: any other "http://" becomes "https://", and
    // an address of another scheme is refused with an error.
    static void SetBaseUpdateUrl(const std::string& url);
    static std::string GetBaseUpdateUrl();
    // Chooses the build's folder on the patch server.
    static void SetUpdatePrefix(const std::string& prefix);
    static std::string GetUpdatePrefix();
    // Returns true if the address names this machine.
    static bool IsLoopbackUrl(std::string_view url);

    static std::string GetPathInBundle(std::string_view path);
    // Adds the folder that belongs to the class of the asset.
    static std::string GetPathByType(std::string_view path, const Engine::Type& type);
    // Returns true if the sprite lives in an atlas.
    static bool IsPackedSprite(std::string_view path);

    // Returns all files below a folder, except those whose names end in "meta". A missing folder has none.
    static Paths GetFiles(const std::string& path);
    // Returns the files with the ending `ext` (".png"; empty for any), except ".meta". Throws for a missing folder.
    static Paths GetFiles(const std::string& path, const std::string& ext, bool recursive);
    // Returns the folder and all below it, depth first.
    static Paths GetDirectories(const std::string& path);

    DESCRIBE_CLASS(Dir, ()) {
        MEMBERS(Dir, GetStreamingAssetsPath, GetMiniVersionUrl, SetBaseUpdateUrl, GetBaseUpdateUrl, SetUpdatePrefix,
                GetUpdatePrefix, GetPathInBundle, IsPackedSprite, GetDirectories)
        d.Member("GetFiles", Engine::Overload<Paths(const std::string&)>(&Dir::GetFiles));
        d.Member("GetFiles", Engine::Overload<Paths(const std::string&, const std::string&, bool)>(&Dir::GetFiles));
        d.Property("storage", &Dir::storage);
        d.Property("Storage", &Dir::Storage);
        d.Property("unpack", &Dir::unpack);
        d.Property("update", &Dir::update);
        d.Property("packurl", &Dir::packurl);
        d.Constant("SettingPath", SettingPath);
        d.Constant("bundle", bundle);
        d.Constant("pack", pack);
    }
};
} // namespace Game
