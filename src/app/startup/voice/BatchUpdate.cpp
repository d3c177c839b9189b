// The voice downloader's life, and its dealings with the manifests.
#include "app/startup/voice/BatchUpdate.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/versions/UpdaterCommon.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/voice/BundleWwise.h"
#include "core/LogAlways.h"
#include "core/Lua.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/online/FightConfig.h"
#include "game/package/Dir.h"

namespace Game {
using namespace Engine;
using Update::EntryMgr;
REGISTER(BatchUpdate)

static const std::string DownloadingIdsKey = "WwiseDownloadingIds";
static const std::string BuildIdKey = "WwiseBuildId";

Ref<BatchUpdate> BatchUpdate::Get() {
    // This relies on Created to set msInstance while the component is being added; the return
    // below reads it.
    if (!msInstance) Scene::New("VoiceUpdate")->Add<BatchUpdate>();
    return msInstance;
}

void BatchUpdate::Destroy() {
    if (msInstance) Scene::DestroyNow(msInstance);
}

void BatchUpdate::Created() {
    // A second copy leaves before it touches msInstance, so the first one stays the downloader.
    if (msInstance) {
        Logger::Error("BatchUpdate always exist");
        Scene::DestroyNow(this);
        return;
    }

    Logger::Info("{0}", Path::DataFolder());
    DownloadingIds = ReadDownloadingIds();
    lastBuildId = Settings::GetInt(BuildIdKey);
    msInstance = this;
    Scene::Survive(Object());
}

void BatchUpdate::Enabled() {
    // Disabled stops the routines and drops the requests, so both kinds of work have to be started
    // again when the component comes back.
    ExcuteDownload();
    StartUnpacking();
}

void BatchUpdate::Started() { Start(EnumRun(/*isBeginDownload=*/false)); }

void BatchUpdate::Frame() {
    // Without listeners the byte counts of the packs aren't worked out every frame.
    if (!callProgress.Any()) return;

    for (const auto& [id, batch] : config.dicInfo)
        if (batch->isDownloading)
            callProgress(batch->id, ForScripts(batch->DownloadedBytes()), ForScripts(batch->totalBytes));
}

void BatchUpdate::Disabled() {
    StopRoutines();
    DropRequests();
    // IsCompletedAll is true for a config without packs, so the check for an empty one keeps a run
    // that never read the packs from recording its build as complete.
    if (!config.dicInfo.empty() && IsCompletedAll() && config.buildId != lastBuildId)
        Settings::SetInt(BuildIdKey, config.buildId);
    if (IsUnpacking()) Logger::Warn("wwise bundle data has not been extracted ");
}

int BatchUpdate::ForScripts(std::int64_t bytes) {
    // The comparison is made in 64 bits, before the cast: 3,000,000,000 bytes become 2,147,483,647
    // and not a negative number.
    return static_cast<int>(std::min<std::int64_t>(bytes, std::numeric_limits<int>::max()));
}

void BatchUpdate::AddCallbackProgress(const ProgressCall& call) { callProgress.Add(call); }

void BatchUpdate::RemoveCallbackProgress(const ProgressCall& call) { callProgress.Remove(call); }

std::string BatchUpdate::GetUpdateDir() { return Dir::update(); }

void BatchUpdate::CheckAndOpenUI() const {
    if (GetDownloadingTotalSize() > 0) Lua::Call("AudioLogic.OnOpenVoiceDownloadSmall");
}

std::vector<int> BatchUpdate::ReadDownloadingIds() {
    std::vector<int> ids;
    // Both separators are read, though SaveDownloadingIds writes only "|". Parts that are no
    // number are dropped: "3,5|x" gives 3 and 5.
    for (const std::string& part : Text::Split(Text::Replace(Settings::GetText(DownloadingIdsKey), ",", "|"), "|"))
        if (const auto id = Text::Try<int>(part)) ids.push_back(*id);
    Logger::Info("{0}", Text::Join(ids, ","));
    return ids;
}

void BatchUpdate::SaveDownloadingIds(const std::vector<int>& ids) {
    Settings::SetText(DownloadingIdsKey, Text::Join(ids, "|"));
    Log::Guard(DownloadingIdsKey, Settings::Save);
}

// The run

// Sets `*version` to the manifest in a file of the data folder, or to null.
static Routine LoadStored(std::string name, std::shared_ptr<BatchUpdate::VersionPtr> version) {
    // The lambda shares ownership of the slot, so the slot stays valid for as long as the loader
    // keeps the callback.
    const auto store = [version](BatchUpdate::VersionPtr loaded) { *version = std::move(loaded); };
    co_await UpdaterCommon::LoadVersion("", store, /*isLocal=*/true, name);
}

static BatchUpdate::VersionPtr GetEntryMgrLocalVersion() {
    return EntryMgr::Ins ? EntryMgr::Ins->localVersion() : nullptr;
}

static void SetEntryMgrLocalVersion(BatchUpdate::VersionPtr version) {
    if (EntryMgr::Ins) EntryMgr::Ins->SetLocalVersion(std::move(version));
}

// Sets `*version` to the entry flow's local manifest, which is loaded if it has none.
static Routine LoadLocalVersion(std::shared_ptr<BatchUpdate::VersionPtr> version) {
    *version = GetEntryMgrLocalVersion();
    // The entry flow's manifest is shared, not copied, so the records that CopyRecords enters
    // later show up there too.
    if (*version) co_return;

    co_await LoadStored(VersionControl::FileName, version);
    // Handing the loaded manifest over lets the next call take it from the entry flow instead of
    // reading the file again.
    if (*version) SetEntryMgrLocalVersion(*version);
}

Routine BatchUpdate::EnumRun(bool isBeginDownload) {
    if (Online::FightConfig::IsServer() || !BundleWwise::IsUseBundleWwise) co_return;

    co_await EnumSetRemoteVersion(nullptr);
    // The run keeps its own reference, because EnumUpdateToLocalVersionControl may empty or
    // replace remoteVersion while this routine waits.
    const VersionPtr remote = remoteVersion;
    if (remote) Logger::Info("step 1");
    const auto local = std::make_shared<VersionPtr>();
    co_await LoadLocalVersion(local);
    if (!*local) {
        Logger::Warn("LoadLocalVersionControl Error..");
        co_return;
    }

    Logger::Info("step 2");
    co_await EnumCheckAndLoadRecordJson(*local, remote, {});

    Logger::Info("step 3");
    // Read has to come before FindMissingFiles. It replaces the config and the index, so run
    // afterwards it would throw away the sizes and missing files just worked out.
    Read();
    if (remote) FindMissingFiles(**local, remote);
    Logger::Info("step 4 {0}", Time::Now());

    // The download routine is started afresh and then waited for, so the steps below run only
    // after it has ended.
    if (isBeginDownload) {
        StopEnumDownload();
        ExcuteDownload();
        while (coroutDownload.IsRunning()) co_await NextFrame();
    }

    CheckAndOpenUI();
    Logger::Info("step 5 {0}", Time::Now());
    // EnumUpdateToLocalVersionControl loads the manifest again when it finds the member empty.
    remoteVersion.reset();
    co_await Updater::UnloadUnusedAssetsSync();
}

Routine BatchUpdate::EnumSetRemoteVersion(VersionPtr remote) {
    const auto version = std::make_shared<VersionPtr>(std::move(remote));
    if (!*version) co_await LoadStored(VersionControl::RemoteFileName, version);
    if (!*version) co_await LoadStored(VersionControl::FileName, version);
    // The member is set only here, so during the loads others still see the former manifest. It
    // becomes null if neither file could be loaded.
    remoteVersion = *version;
}

Routine BatchUpdate::EnumCheckAndLoadRecordJson(VersionPtr local, VersionPtr remote, ResultCall call) {
    const std::string name = BundleWwise::GetRecordPathBundleName();
    const bool isOffered = remote && remote->GetBundleNode(name);
    // The record is fetched only if the server's manifest lists it and the local one lacks it or
    // has another hash. With a null `local` an offered record is always fetched.
    if (!isOffered ||
        (local && local->GetBundleNode(name) && local->GetBundleHash(name) == remote->GetBundleHash(name))) {
        // False means that the server offers no record, true that the hashes are equal.
        call(isOffered);
        co_return;
    }

    const auto hasFailed = std::make_shared<bool>(false);
    // The last code reported decides: DownloadFailed makes the result false, while another code,
    // or none, leaves it true.
    const auto onError = [hasFailed](int code) { *hasFailed = code == int(UpdaterCommon::ErrorCode::DownloadFailed); };
    co_await UpdaterCommon::EnumDownloadBundles({name}, remote, /*step=*/0.5f, nullptr, {}, onError);
    call(!*hasFailed);
}

void BatchUpdate::FindMissingFiles(VersionControl& local, const VersionPtr& remote) {
    const auto difference =
        UpdaterCommon::GetVersionDifferent(local, *remote, /*ignoreUpdateFlag=*/false, /*synSameBundleDeps=*/false);
    AvaliableUpdate groups;
    groups.Init(difference.dicUpdateFlag, difference.dicUpdateSize);
    // CaculateDownloadProgress takes the missing files from avaliabeUpdate, so the new groups have
    // to be in place before it runs.
    CopyAvaliableUpdate(groups);
    CaculateDownloadProgress(remote, std::string(BundleWwise::BankBundleFolder),
                             std::string(BundleWwise::BundleSuffix));

    // The app may have been closed between a download and its unpacking, which deletes the bundle.
    const auto isStored = [](const auto& entry) {
        // The keys of the index have no ending, so the suffix is added to get the name of the
        // stored file.
        return File::Exists(Dir::storage() + entry.first + std::string(BundleWwise::BundleSuffix));
    };
    // One leftover bundle is enough to ask for unpacking.
    if (std::ranges::any_of(dicCompletedBroadcast, isStored)) RequestUnpacking();
}

void BatchUpdate::CopyAvaliableUpdate(const AvaliableUpdate& groups) { avaliabeUpdate = groups; }

void BatchUpdate::CaculateDownloadProgress(const VersionPtr& remote, const std::string& prefix,
                                           const std::string& suffix) {
    // The flag stays on the voices after the return. If the comparison gave no such group, Get
    // warns and returns an empty one; then nothing counts as missing, and all sizes go to
    // completedFilesBytes.
    avaliabeUpdate.CurrentFlag = AvaliableUpdate::VoiceFlag;
    const Names missingNames = avaliabeUpdate.Get().GetNoDownloadPaths();
    const OrderedSet<std::string> missing(missingNames.begin(), missingNames.end());
    if (!remote) return;

    waitPaths.clear();
    for (const auto& [id, batch] : config.dicInfo) {
        // The set drops a path that a pack lists twice or in different case, whose size would
        // otherwise be counted twice.
        OrderedSet<std::string> files;
        for (const std::string& path : batch->paths) files.Add(Text::Lower(prefix + path + suffix));

        batch->dicWaitPath.clear();
        batch->totalBytes = 0;
        batch->completedFilesBytes = 0;
        // With files of 30, 20 and 50 bytes, of which the second is missing, totalBytes becomes
        // 100 and completedFilesBytes 80, and dicWaitPath gets one entry, null until there is a
        // request. A file shared by two packs counts in both.
        for (const std::string& file : files) {
            const std::int64_t size = remote->GetBundleSize(file);
            batch->totalBytes += size;
            if (missing.contains(file))
                batch->dicWaitPath[file] = nullptr;
            else
                batch->completedFilesBytes += size;
        }
    }
}

// The local manifest

static void CopyRecords(const std::vector<std::string>& names, const VersionControl& remote, VersionControl& local) {
    // Held for the whole list, so others who take this lock see either none or all of the new
    // records.
    const std::lock_guard guard(local);
    const auto assetsOf = remote.B2A();
    for (const std::string& name : names) {
        const BundleNode* node = remote.GetBundleNode(name);
        if (!node) continue;

        // Asked before the node is added, since afterwards the name would be found each time. A
        // bundle that was already known keeps its asset links as they are.
        const bool isNew = !local.GetBundleNode(name);
        local.abinfo.Add(name, *node);
        if (const auto* assets = assetsOf.Find(name); assets && isNew)
            for (const std::uint32_t fileId : *assets) local.AddBundle(fileId, name);
    }
}

Routine BatchUpdate::EnumUpdateToLocalVersionControl(ResultCall calledWrite, bool checkUpdateComplete) {
    if (successPaths.empty() || !BundleWwise::IsUseBundleWwise) co_return;

    const auto local = std::make_shared<VersionPtr>();
    co_await LoadLocalVersion(local);
    if (!*local) Logger::Warn("Failed: EnumWriteRemoteVersionControl");
    // EnumRun empties remoteVersion at its end, so a download that finishes later has to load it
    // again.
    if (*local && !remoteVersion) co_await EnumSetRemoteVersion(nullptr);
    if (!*local || !remoteVersion) {
        calledWrite(false);
        co_return;
    }

    CopyRecords(successPaths, *remoteVersion, **local);
    // CopyRecords leaves buildVersion alone. Only when nothing is lacking does the server's
    // manifest, with its own build number, take the local one's place in the file; until then the
    // local number stays.
    if (checkUpdateComplete && CheckUpdateCompleted(remoteVersion, *local)) {
        *local = std::exchange(remoteVersion, nullptr);
        Logger::Warn("Bundle Update Completed");
    }

    // Saved before the wait, so the records are already stored if the routine is stopped during
    // the unloading. The callback comes last, with the result kept from here.
    const bool isSaved = (*local)->SaveToStorage();
    co_await Updater::UnloadUnusedAssetsSync();
    calledWrite(isSaved);
}

bool BatchUpdate::CheckUpdateCompleted(const VersionPtr& remote, const VersionPtr& local) {
    // A manifest that couldn't be loaded must not pass as complete, since the caller would then
    // save it.
    if (!remote || !local) return false;

    return std::ranges::all_of(remote->a2b.Keys(), [&](std::uint32_t id) { return local->a2b.ContainsKey(id); }) &&
           std::ranges::all_of(remote->abinfo.Keys(), [&](auto& name) { return local->abinfo.ContainsKey(name); });
}

// Makes the stored manifest look one build older, so that the next start compares it with the server's.
static bool LowerStoredBuild() {
    // A separate copy is read from storage, so the manifest in memory keeps its build number.
    VersionControl stored;
    if (!stored.InitFrom(Dir::storage() + VersionControl::FileName)) return false;

    // A stored build of 120 becomes 119; 0 is saved as it is and doesn't turn into -1.
    if (stored.buildVersion != 0) {
        --stored.buildVersion;
        LogAlways("batch update buildVersion:{0}", stored.buildVersion);
    }
    if (stored.SaveToStorage()) return true;

    Logger::Error("SetIgnoreUpdateFlag:{0} can't be saved", VersionControl::FileName);
    return false;
}

void BatchUpdate::SetIgnoreUpdateFlag(bool ignoreFlag, const ResultCall& calledWrite) {
    if (ignoreFlag == UpdaterDB::IsIgnoreUpdateFlag()) {
        calledWrite(true);
        return;
    }

    // Setting the flag needs the lowered build on disk first. If that can't be saved the flag
    // stays as it was, and the caller gets false. Clearing the flag doesn't touch the manifest.
    const bool canSwitch = !ignoreFlag || LowerStoredBuild();
    if (canSwitch) UpdaterDB::SetIgnoreUpdateFlag(ignoreFlag);
    calledWrite(canSwitch);
}
} // namespace Game
