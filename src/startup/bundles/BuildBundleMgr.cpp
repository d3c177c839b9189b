/*
 * Loads the bundle tables from the storage folder and answers which bundles a scene or an asset
 * path needs. Init has to run first, because it fills the tables that the lookups read. A lookup
 * takes two steps: the path or scene gives numeric ids, and bundleIds turns those into file names.
 * Script and table paths without an entry in the dependency table fall back to fixed bundle names.
 */
#include "startup/bundles/BuildBundleMgr.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include <algorithm>

namespace Game::Update {
using namespace Engine;
using Def = BuildBundleDef;
const std::vector<std::string> BuildBundleMgr::ConstFiles = [] {
    std::vector<std::string> files;
    for (auto name : {Def::BundleDependName, Def::BundleStateName, Def::SceneToBundleIDName, Def::VersionFileName,
                      Def::BundleStateFirst, Def::BundleID})
        files.push_back(std::string(Def::Bundles).append(name));
    return files;
}();

void BuildBundleMgr::Init() {
    auto file = [](std::string_view name) { return Def::Storage().append(name); };
    // Each table is replaced by an empty one before its load, so a repeated Init keeps no entries
    // from the earlier run.
    depend = {};
    BundleDepend::LoadDepend(file(Def::BundleDependName), depend.bundledepend);
    bundleScene = {};
    SceneIds::LoadBinaryFile(bundleScene.list, file(Def::SceneToBundleIDName));
    bundleIds = {};
    bundleIds.LoadBundles(file(Def::BundleID));
    bundleStateAll = LoadBundleStateAll();
    // The manager owns the state list, so the link back is weak; a strong one would keep both
    // alive forever.
    bundleStateAll->mgr = weak_from_this();
    versionData.reset();
    if (const auto version = file(Def::VersionFileName); File::Exists(version))
        Log::Guard(version, [&] {
            // Text that gives no value becomes an empty VersionData, while a file that doesn't
            // exist leaves versionData without a value.
            auto read = Json::Read<VersionData>(File::ReadText(version)).value_or(VersionData());
            for (auto& listed : read.files)
                if (!Path::StaysBelow(listed.path)) throw Error("a file's name leads outside: " + listed.path);
            // Assigned only after every path has passed, so one bad path leaves versionData
            // without a value.
            versionData = std::move(read);
        });
}

std::shared_ptr<BundleStateAll> BuildBundleMgr::LoadBundleStateAll(const std::string& path) {
    auto all = std::make_shared<BundleStateAll>();
    const std::string file = path.empty() ? Def::Storage().append(Def::BundleStateName) : path;
    // A missing file gives an empty list, not null, so Init can set its mgr without a check.
    if (!File::Exists(file)) return all;
    const Bytes bytes = File::ReadBytes(file);
    ByteReader from(bytes);
    all->Init(BundleStateListSeriallizer::LoadFromStram(from));
    return all;
}

// Bundles shared by several scenes appear once for each of them; the caller gets the duplicates.
std::vector<std::string> BuildBundleMgr::GetAllNeedBundles(const std::vector<std::string>& scenes) const {
    std::vector<std::string> all;
    for (auto& scene : scenes)
        for (auto& name : bundleIds.GetBundleNamesByIds(bundleScene.GetBundlesByName(scene))) all.push_back(name);
    return all;
}

std::vector<std::string> BuildBundleMgr::GetAllNeedBundleByPath(std::string_view path) const {
    const auto ids = depend.getDependIDsFromPath(path);
    auto needs = bundleIds.GetBundleNamesByIds(ids);
    // A path with no ids returns an empty list quietly; the error is for ids that have no names.
    if (needs.empty() && !ids.empty()) Logger::Error("GetBundleDependList path is null, return empty.");
    return needs;
}

std::string BuildBundleMgr::GetBundleNameByPath(std::string_view path) const {
    // Bundle 0 is valid, so only a negative number means that the path isn't listed.
    if (const int bundle = depend.getBundleIDFromPath(path); bundle >= 0) return bundleIds.GetBundleNameByIdx(bundle);
    // Scripts and tables have fixed bundles.
    auto has = [&](std::string_view part) { return path.find(part) != path.npos; };
    if (has("/LuaGen/")) return "lua.u";
    // The narrower folders are tested first: "/SettingGen/Cartoon/a.txt" gives "com.u", and
    // "/SettingGen/Map/a.txt" falls through to "setting.u".
    if (has("/SettingGen/"))
        return has("Language/generate/")                                        ? "lang.u"
               : has("SettingGen/Cartoon/") || has("SettingGen/AnimatorEvent/") ? "com.u"
                                                                                : "setting.u";
    Logger::Error("找不到文件对应的Bundle: {0}，请注意动态加载的文件必须位于AssetBundle目录下，或者是固定目录", path);
    return {};
}
} // namespace Game::Update
