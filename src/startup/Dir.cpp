/*
 * Maps paths by rules on their text alone, without a look at the disk. GetPathByType applies the
 * first rule that fits, so the order of its tests matters. Results that don't begin with "Assets/"
 * are in the short form that GetPathInBundle completes.
 */
#include "startup/Dir.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/Type.h"
#include <utility>

namespace Game {
REGISTER(Dir)

std::string Dir::storage() { return Engine::Path::DataFolder() + "/"; }

std::string Dir::GetStreamingAssetsPath() { return Engine::Path::AppFolder() + "!assets/"; }

std::string Dir::GetPathInBundle(std::string_view path) {
    return std::string(path.starts_with("Assets/") ? "" : "Assets/_Game/AssetBundle/").append(path);
}

std::string Dir::GetPathByType(std::string_view path, const Engine::Type& type) {
    constexpr std::string_view resources = "/Resources/", generated = "Assets/_Game/SettingGen/";
    // Comes first, so it holds below "Assets/" too: "Assets/X/Resources/UI/a" gives "UI/a".
    if (const auto at = path.find(resources); at != path.npos) return std::string(path.substr(at + resources.size()));
    // Must precede the general "Assets/" test, which would return the path unchanged.
    // "Assets/_Game/Setting/a.txt" becomes "Assets/_Game/SettingGen/a.txt".
    if (path.starts_with(SettingPath)) return std::string(generated).append(path.substr(SettingPath.size()));
    if (path.starts_with("Assets/")) return std::string(path);

    static constexpr std::pair<std::string_view, std::string_view> folders[] = {{"Engine.TextAsset", generated},
                                                                                {"Engine.SoundClip", "Audio/"},
                                                                                {"Engine.Texture", "Textures/"},
                                                                                {"Engine.Sprite", "Textures/"},
                                                                                {"Engine.VideoClip", "Movie/"}};
    // Scripts are text assets too, so they are picked out before the table sends them to the
    // settings: "a/b.lua" gives "Assets/_Game/LuaGen/a/b.lua.txt". The test reads folders[0], so
    // the text asset must stay the first entry.
    if (type.FullName() == folders[0].first && path.ends_with(".lua"))
        return "Assets/_Game/LuaGen/" + std::string(path) + ".txt";
    for (auto& [name, folder] : folders)
        if (type.FullName() == name) return std::string(folder).append(path);
    return std::string("Prefabs/").append(path);
}

bool Dir::IsPackedSprite(std::string_view path) {
    if (path.find("Resources") != path.npos) return false;
    // Both the short and the full form of a path are recognised.
    for (std::string_view start :
         {"UI/", "Num/", "Assets/_Game/AssetBundle/Textures/UI", "Assets/_Game/AssetBundle/Textures/Num"})
        if (path.starts_with(start)) return true;
    return false;
}
} // namespace Game
