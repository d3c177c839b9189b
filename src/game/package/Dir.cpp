/*
 * Builds the local folders and patch-server addresses that other code reads from, turns short
 * asset paths into full ones and lists files on disk. The server's address and prefix are set
 * through two setters, kept in globals behind one mutex, and fetched as copies whenever an address
 * is put together. Until a base address is set, the patch addresses come out without a host. The
 * path rules are plain string tests whose order matters, because some prefixes contain others.
 */
#include "game/package/Dir.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/device/Device.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/Type.h"
#include "engine/text/Regex.h"
#include "game/package/PackageInfo.h"
#include <mutex>
#include <utility>

namespace Game {
using namespace Engine;
REGISTER(Dir)

namespace {
std::mutex serverLock; // the threaded updater changes the server
// Both are guarded by serverLock. They are joined to the next part without a separator, so a value
// that isn't empty has to end in "/".
std::string baseUpdateUrl;
std::string updatePrefix;

bool IsOn(Platform platform) { return Device::Facts().platform == platform; }

bool HasCheckUpdateService() { return PackageInfo::Instance && PackageInfo::Instance->isNewCheckUpdate; }

std::string PlatformFolder() { return IsOn(Platform::IPhone) ? "IOS/" : "Android/"; }

template <class Condition>
void CollectFiles(const std::string& folder, bool isRecursive, const Condition& isWanted, Dir::Paths& files) {
    // The filter sees the path as Folder gives it; only the stored copy gets its slashes changed.
    // A folder's own files come before those of its subfolders.
    for (const std::string& file : Folder::Files(folder))
        if (isWanted(file)) files.push_back(Path::WithSlashes(file));
    if (!isRecursive) return;

    for (const std::string& subfolder : Folder::Subfolders(folder))
        CollectFiles(subfolder, isRecursive, isWanted, files);
}
} // namespace

std::string Dir::storage() { return Path::DataFolder() + "/"; }

std::string Dir::unpack() {
    // On Android the shipped files lie inside the app's archive; "!" separates the archive's path
    // from the path within it.
    if (IsOn(Platform::Android)) return "jar:file://" + Path::AppFolder() + "!/assets/";
    return "file://" + Path::AppFolder() + (IsOn(Platform::IPhone) ? "/Raw/" : "/StreamingAssets/");
}

std::string Dir::GetStreamingAssetsPath() { return Path::AppFolder() + "!assets/"; }

std::string Dir::update() {
    // With the check-update service both the platform folder and the prefix are left out, whereas
    // packurl() then drops only the platform folder. Otherwise a prefix of "7/" on Android gives
    // "Android/7/Bundles/" after the base.
    const std::string build = HasCheckUpdateService() ? "" : PlatformFolder() + GetUpdatePrefix();
    return GetBaseUpdateUrl() + build + std::string(bundle) + "/";
}

std::string Dir::packurl() {
    const std::string platform = HasCheckUpdateService() ? "" : PlatformFolder();
    return GetBaseUpdateUrl() + platform + GetUpdatePrefix() + std::string(pack) + "/";
}

std::string Dir::GetMiniVersionUrl() {
    // Platform::Other gets no folder here, though PlatformFolder() would answer "Android/" for it.
    // The prefix isn't part of this address.
    return GetBaseUpdateUrl() + (IsOn(Platform::Other) ? "" : PlatformFolder()) + "miniVersion.json";
}

void Dir::SetBaseUpdateUrl(const std::string& url) {
    constexpr std::string_view Plain = "http://";
    const bool isPlain = url.starts_with(Plain);
    if (!isPlain && url.find("://") != url.npos && !url.starts_with("https://")) {
        Logger::Error("A patch server needs a web address, not \"{0}\".", url);
        return;
    }

    // An address without a scheme would be taken for a plain one.
    const bool isSafe = url.empty() || url.starts_with("https://") || IsLoopbackUrl(url);
    const std::lock_guard guard(serverLock);
    baseUpdateUrl = isSafe ? url : "https://" + url.substr(isPlain ? Plain.size() : 0);
}

std::string Dir::GetBaseUpdateUrl() {
    // The copy is made while the lock is held, so a reader can't see a string that another thread
    // is assigning. The mutex isn't recursive: calling this with serverLock already held would
    // deadlock.
    const std::lock_guard guard(serverLock);
    return baseUpdateUrl;
}

void Dir::SetUpdatePrefix(const std::string& prefix) {
    const std::lock_guard guard(serverLock);
    updatePrefix = prefix;
}

std::string Dir::GetUpdatePrefix() {
    const std::lock_guard guard(serverLock);
    return updatePrefix;
}

bool Dir::IsLoopbackUrl(std::string_view url) {
    // After the host only a port or a path may follow, and the whole address must match.
    // "localhost:8080/a" behind the scheme passes, but a longer host name that merely begins with
    // "localhost" doesn't.
    static const Text::Regex loopback(R"(https?://(localhost|127(\.\d{1,3}){3}|\[::1\])(:\d+)?(/.*)?)");
    return loopback.MatchesWhole(url);
}

std::string Dir::GetPathInBundle(std::string_view path) {
    return std::string(path.starts_with("Assets/") ? "" : "Assets/_Game/AssetBundle/").append(path);
}

std::string Dir::GetPathByType(std::string_view path, const Engine::Type& type) {
    constexpr std::string_view resources = "/Resources/", generated = "Assets/_Game/SettingGen/";
    // This test comes first, so a path under "Assets/" that contains "/Resources/" is cut, too:
    // "Assets/A/Resources/UI/b" becomes "UI/b".
    if (const auto at = path.find(resources); at != path.npos) return std::string(path.substr(at + resources.size()));
    // Has to precede the next test, since SettingPath itself begins with "Assets/".
    // "Assets/_Game/Setting/a.txt" becomes "Assets/_Game/SettingGen/a.txt".
    if (path.starts_with(SettingPath)) return std::string(generated).append(path.substr(SettingPath.size()));
    if (path.starts_with("Assets/")) return std::string(path);

    // The first row must stay that of the text asset, because the Lua rule below refers to it by
    // index. Names are compared exactly, so a class without a row ends up under "Prefabs/".
    static constexpr std::pair<std::string_view, std::string_view> folders[] = {{"Engine.TextAsset", generated},
                                                                                {"Engine.SoundClip", "Audio/"},
                                                                                {"Engine.Texture", "Textures/"},
                                                                                {"Engine.Sprite", "Textures/"},
                                                                                {"Engine.VideoClip", "Movie/"}};
    // Goes before the table, whose first row would otherwise claim scripts as well: "ui/a.lua"
    // becomes "Assets/_Game/LuaGen/ui/a.lua.txt".
    if (type.FullName() == folders[0].first && path.ends_with(".lua"))
        return "Assets/_Game/LuaGen/" + std::string(path) + ".txt";
    for (auto& [name, folder] : folders)
        if (type.FullName() == name) return std::string(folder).append(path);
    return std::string("Prefabs/").append(path);
}

bool Dir::IsPackedSprite(std::string_view path) {
    if (path.find("Resources") != path.npos) return false;
    // The two long forms have no final slash, so a folder whose name merely begins with "UI" or
    // "Num" matches there, too.
    for (std::string_view start :
         {"UI/", "Num/", "Assets/_Game/AssetBundle/Textures/UI", "Assets/_Game/AssetBundle/Textures/Num"})
        if (path.starts_with(start)) return true;
    return false;
}

Dir::Paths Dir::GetFiles(const std::string& path) {
    const auto isWanted = [](const std::string& file) { return !file.ends_with("meta"); };
    Paths files;
    CollectFiles(path, /*isRecursive=*/true, isWanted, files);
    return files;
}

Dir::Paths Dir::GetFiles(const std::string& path, const std::string& ext, bool recursive) {
    // Checked up front so that a mistyped folder isn't mistaken for an empty one.
    if (!Folder::Exists(path)) throw Error("There is no folder \"" + path + "\".");

    const auto isWanted = [&](const std::string& file) {
        return !file.ends_with(".meta") && (ext.empty() || Path::EndingOf(file) == ext);
    };
    Paths files;
    CollectFiles(path, recursive, isWanted, files);
    return files;
}

Dir::Paths Dir::GetDirectories(const std::string& path) {
    Paths folders{Path::WithSlashes(path)};
    // Each recursive result begins with the subfolder itself, so it needs no separate entry. A
    // folder "a" holding "a/b/c" and "a/d" gives "a", "a/b", "a/b/c", "a/d", if Folder names "b"
    // first.
    for (const std::string& subfolder : Folder::Subfolders(path))
        for (std::string& below : GetDirectories(subfolder)) folders.push_back(std::move(below));
    return folders;
}
} // namespace Game
