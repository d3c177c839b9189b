/*
 * Holds the bundle tables of this device beside the server's record, and works out from them which
 * bundles are needed and which must be fetched. Scene names lead to bundle ids and those to bundle
 * names; each name's local record is then compared with the server's. Create links the parts, and
 * Init must load the stored tables before lookups can find anything. Finished downloads come back
 * through MarkDownloaded and reach the disk with SaveBundleState. While there is no server record,
 * nothing counts as needing a download.
 */
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/bundles/BuildBundleDownload.h"
#include "app/startup/bundles/BuildBundleDownloadMgr.h"
#include "app/startup/bundles/BuildBundleStage.h"
#include "app/startup/bundles/BuildBundleUpdater.h"
#include "app/startup/bundles/StoredJson.h"
#include "core/LogAlways.h"
#include "engine/reflect/Register.h"
#include "game/package/Dir.h"
#include <algorithm>

namespace Game::Update {
using namespace Engine;
using Def = BuildBundleDef;
REGISTER(BuildBundleMgr)

const BuildBundleMgr::Names BuildBundleMgr::ConstFiles = [] {
    Names files;
    for (auto name : {Def::BundleDependName, Def::BundleStateName, Def::SceneToBundleIDName, Def::VersionFileName,
                      Def::BundleStateFirst, Def::BundleID})
        files.push_back(std::string(Def::Bundles).append(name));
    return files;
}();

// The object must belong to a shared pointer before its parts are made, since the download manager
// keeps a weak pointer to it.
std::shared_ptr<BuildBundleMgr> BuildBundleMgr::Create() {
    const std::shared_ptr<BuildBundleMgr> mgr(new BuildBundleMgr);
    mgr->bundleStage = std::make_shared<BuildBundleStage>();
    mgr->downloadMgr = BuildBundleDownloadMgr::Create(mgr);
    mgr->bundleUpdater = std::make_shared<BuildBundleUpdater>(mgr);
    return mgr;
}

// Returns the stored version. If that is unreadable, the package's own tells at least which package this is; it lists
// no files then, so that the next check fetches all tables.
static std::optional<VersionData> ReadLocalVersion() {
    const std::string path = Def::PathOf(Def::VersionFileName);
    auto version = ReadStoredJson<VersionData>(path);
    // A missing file returns empty here. Only one that exists but can't be read goes on to the
    // package's copy.
    if (version || !File::Exists(path)) return version;

    version =
        ReadStoredJson<VersionData>(Dir::GetStreamingAssetsPath().append(Def::Bundles).append(Def::VersionFileName));
    if (version) version->files.clear();
    return version;
}

// Each table is replaced by an empty one before it is read, so a second Init can't mix old entries
// with new ones.
void BuildBundleMgr::Init() {
    depend = {};
    BundleDepend::LoadDepend(Def::PathOf(Def::BundleDependName), depend.bundledepend);
    bundleScene = {};
    SceneIds::LoadBinaryFile(bundleScene.list, Def::PathOf(Def::SceneToBundleIDName));
    bundleIds = {};
    bundleIds.LoadBundles(Def::PathOf(Def::BundleID));

    bundleStateAll = LoadBundleStateAll();
    // Weak, because this object owns the table and a shared pointer back would keep both alive.
    bundleStateAll->mgr = weak_from_this();
    versionData = ReadLocalVersion();
}

// Without bundleStateAll, MarkDownloaded and SaveBundleState do nothing until the next Init. The
// bundle ids and the version stay as they are.
void BuildBundleMgr::Clear() {
    bundleStateAll.reset();
    depend = {};
    bundleScene = {};
    downloadHandler()->Destroy();
}

void BuildBundleMgr::OnUpdate() { downloadHandler()->OnUpdate(); }

std::shared_ptr<BuildBundleDownload> BuildBundleMgr::downloadHandler() const { return downloadMgr->downloadHandler; }

// An empty path means the stored state file. A missing file gives an empty table, never null;
// every bundle in the server's record then counts as needing a download.
std::shared_ptr<BundleStateAll> BuildBundleMgr::LoadBundleStateAll(const std::string& path) {
    auto all = std::make_shared<BundleStateAll>();
    const std::string file = path.empty() ? Def::PathOf(Def::BundleStateName) : path;
    if (!File::Exists(file)) return all;

    ByteStream from(File::ReadBytes(file));
    all->Init(BundleStateListSeriallizer::LoadFromStram(from));
    return all;
}

void BuildBundleMgr::SaveBundleState() const {
    LogAlways("SaveBundleState");
    // Without a loaded table the stored file is left as it is.
    if (bundleStateAll)
        BundleStateListSeriallizer::SaveToBinaryFile(bundleStateAll->lstBundleState, Def::PathOf(Def::BundleStateName));
}

void BuildBundleMgr::MarkDownloaded(const BundleState& remoteState) {
    if (!bundleStateAll) return;

    // A copy, so that a failed check of the file doesn't change the server's record along with ours.
    const auto state = std::make_shared<BundleState>(remoteState);
    // Marks the bundle as a stored file, not a shipped one, so that IsBundleNeedDownload goes on
    // to look for it on disk.
    state->storePos = BundleStorePos::PersistentDataPath;
    bundleStateAll->UpdateBundle(state);
}

// Keeps repeats: if one scene needs a and b, and another b and c, the result is a, b, b, c.
BuildBundleMgr::Names BuildBundleMgr::GetAllNeedBundles(const Names& scenes) const {
    Names all;
    for (const std::string& scene : scenes)
        std::ranges::move(bundleIds.GetBundleNamesByIds(bundleScene.GetBundlesByName(scene)), std::back_inserter(all));
    return all;
}

void BuildBundleMgr::GetAllBundles(const Names& scenes, OrderedSet<std::string>& set) const {
    const Names all = GetAllNeedBundles(scenes);
    // Replaces what the set held before, and drops the repeats.
    set = {all.begin(), all.end()};
}

BundleStateAll::States BuildBundleMgr::GetNeedDownloadBundles(const Names& bundles,
                                                              BundleStateAll::States* states) const {
    BundleStateAll::States needed;
    // The set makes each bundle count once. The record looked up is never null, as
    // IsBundleNeedDownload is true only for names that the server's record has.
    for (const std::string& name : OrderedSet<std::string>(bundles.begin(), bundles.end()))
        if (IsBundleNeedDownload(name)) needed.push_back(bundleStateAllRemote->GetBundleStateByName(name));
    if (states) *states = needed;
    return needed;
}

bool BuildBundleMgr::IsBundleNeedDownload(std::string_view bundleName) const {
    const auto remote = bundleStateAllRemote ? bundleStateAllRemote->GetBundleStateByName(bundleName) : nullptr;
    if (!remote) return false;

    const auto local = bundleStateAll ? bundleStateAll->GetBundleStateByName(bundleName) : nullptr;
    // Comes before the test for shipped bundles, so that one whose CRC differs on the server is
    // fetched all the same.
    if (!local || local->crc != remote->crc) return true;
    if (local->storePos == BundleStorePos::StreamingAssets) return false;

    const std::string path = Def::PathOf(local->bundleID);
    // Compares lengths and doesn't read the content, which CheckBundleValid does. With a recorded
    // size of 500, a file of 300 bytes is fetched again; a negative size leaves only the test that
    // the file exists.
    return !File::Exists(path) || (local->size >= 0 && File::Length(path) != local->size);
}

// True also for a stage without bundles, and while there is no server record.
bool BuildBundleMgr::IsStageDownloadComplete(std::string_view stageName) const {
    return std::ranges::none_of(GetAllNeedBundles(bundleStage->GetSceneNamesByName(stageName)),
                                [&](const std::string& name) { return IsBundleNeedDownload(name); });
}

BuildBundleMgr::Names BuildBundleMgr::GetAllNeedBundleByPath(std::string_view path) const {
    const auto ids = depend.getDependIDsFromPath(path);
    Names needs = bundleIds.GetBundleNamesByIds(ids);
    // Logged only when ids were found but gave no names; a path without ids returns empty
    // silently.
    if (needs.empty() && !ids.empty()) Logger::Error("GetBundleDependList path is null, return empty.");
    return needs;
}

std::string BuildBundleMgr::GetBundleNameByPath(std::string_view filePath) const {
    const int bundle = depend.getBundleIDFromPath(filePath);
    // A negative id means that the table doesn't know the path; 0 is a valid id.
    return bundle >= 0 ? bundleIds.GetBundleNameByIdx(bundle) : FixedBundleOf(filePath);
}
} // namespace Game::Update
