#pragma once
#include "engine/reflect/Describe.h"
#include <string>
#include <string_view>

namespace Engine {
class Type;
}

namespace Game {
// The folders of the system, and the rules that turn the path of a request into that of an asset.
class Dir {
  public:
    static constexpr std::string_view SettingPath = "Assets/_Game/Setting/";

    static std::string storage();                // writable
    static std::string GetStreamingAssetsPath(); // the bundles shipped with the package
    static std::string GetPathInBundle(std::string_view path);
    // By the class of the asset that is asked for.
    static std::string GetPathByType(std::string_view path, const Engine::Type& type);
    static bool IsPackedSprite(std::string_view path); // it lives in a sprite atlas

    DESCRIBE_CLASS(Dir, ()) {
        MEMBERS(Dir, GetStreamingAssetsPath, GetPathInBundle, IsPackedSprite)
        d.Property("storage", &Dir::storage);
        d.Constant("SettingPath", SettingPath);
    }
};
} // namespace Game
