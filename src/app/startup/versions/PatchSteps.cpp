/*
 * Holds the steps from which an update is put together: what is missing, whether a download is
 * sound, how it is recorded, and whether the stored files still match afterwards. BeginUpdate
 * compares the two manifests, RecordBundle notes each bundle that has arrived, and Install makes
 * the remote manifest the stored one. CheckBundle then compares files with it and marks damaged
 * ones in the local manifest, so that a later comparison finds them again. The local manifest is
 * locked wherever its records are changed here.
 */
#include "app/startup/versions/PatchSteps.h"
#include "app/startup/bundles/BuildBundlePack.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/versions/BaseNode.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/voice/AvaliableUpdate.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "engine/io/Log.h"
#include "features/live2d/Live2DMgr.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include <algorithm>

namespace Game::Update::PatchSteps {
using namespace Engine;

static std::string StoredPath(const std::string& name) {
    return Path::Below(Dir::storage(), BaseNode::StoredName(name));
}

// An empty hash and the absent mark fit any content, so a true result proves something only for a
// real CRC, which is written in decimal.
bool MatchesHash(BytesView bytes, std::string_view hash) {
    return hash.empty() || hash == BundleNode::Absent || hash == std::to_string(Crc32(bytes));
}

void CheckDownload(std::string_view name, BytesView bytes, std::string_view hash) {
    if (!MatchesHash(bytes, hash)) throw Error(Text::Format("its CRC isn't {0}", hash));
    // Runs also when there was no CRC to compare, so the signed list has the last word on each
    // download.
    BundleTrust::Check(name, bytes, Dir::storage());
}

bool IsStored(const std::string& name, std::int64_t size) {
    try {
        const std::string path = StoredPath(name);
        // The cheap tests come first: the file is read and hashed only if it exists with the right
        // size.
        return File::Exists(path) && File::Length(path) == size &&
               BundleTrust::IsCurrent(name, Sha256OfFile(path), Dir::storage());
    } catch (const Error&) { // then it is fetched
        return false;
    }
}

// A name that leads out of the folder is reported as false, like a failed write, and doesn't
// throw.
bool WriteBelow(const std::string& folder, const std::string& name, BytesView content, int size, int beginIdx) {
    try {
        return BaseNode::SaveFile(Path::Below(folder, name), content, size, beginIdx);
    } catch (const Error& error) {
        Log::Exception(error);
        return false;
    }
}

bool NeedsPacks() {
    const EPackType type = PackageInfo::Instance->packType;
    return (type == EPackType::Login || type == EPackType::FirstLevel) && !UpdaterDB::IsUnpacked();
}

std::vector<int> MissingPacks(const PackInfo& info) {
    std::vector<int> numbers;
    // The count is inclusive: with `count` 3, the packs 0, 1, 2 and 3 are looked at.
    for (int number = 0; number <= info.count; ++number) {
        if (UpdaterDB::IsPackDone(number)) continue;

        if (info.files.contains(PackInfo::KeyOf(number)))
            numbers.push_back(number);
        else
            Logger::Error("CalcDownloadCount packInfo == null i = {0}", number);
    }
    return numbers;
}

void CountPacks(const PackInfo& info, PackVoice& voice, Progress& progress) {
    std::int64_t allBytes = 0;
    std::int64_t voiceBytes = 0;
    for (const int number : MissingPacks(info)) {
        const PackFileInfo& pack = info.files.at(PackInfo::KeyOf(number));
        allBytes += pack.size;
        if (pack.isVoice) voiceBytes += pack.size;
    }

    voice.Size = voiceBytes;
    progress.AlreadyDownload = 0;
    // With 100 bytes missing, 30 of them voice, this gives 100 if the voice is wanted and 70 if
    // not.
    progress.NeedDownload = voice.NeedUpdate() ? allBytes : allBytes - voiceBytes;
}

std::string SignedPackName(int number) { return std::string(Dir::pack) + "/" + PackInfo::NameOf(number); }

void RecordPackBundles(VersionControl& local, std::span<const PackBundleNode> nodes) {
    const std::lock_guard guard(local);
    for (const PackBundleNode& node : nodes) {
        BundleNode& record = local.abinfo.GetOrAdd(node.bundleName);
        record.hash = node.hashKey;
        // The mark tells that the bundle's file belongs in storage and no longer comes with the
        // package. CheckMissingFile depends on it.
        record.updated = true;
    }
}

// The remote manifest replaces the local one in Install. Without these marks, a fetched bundle
// that later vanished from storage would pass for one shipped with the package.
void CarryOverMarks(const VersionControl& local, VersionControl& remote) {
    const std::lock_guard guard(local);
    for (auto& [name, node] : local.abinfo)
        if (BundleNode* same = remote.GetBundleNode(name); same && node.updated) same->updated = true;
}

UpdaterCommon::Difference BeginUpdate(VersionControl& local, VersionControl& remote) {
    CarryOverMarks(local, remote);
    local.TakeIndexesOf(remote);
    return UpdaterCommon::GetVersionDifferent(local, remote, UpdaterDB::IsIgnoreUpdateFlag(),
                                              /*synSameBundleDeps=*/true);
}

// Returns after how many bundles to save: 1,000 bundles give 50, hence 20 saves, while 100 would
// give 5 and are raised to 10.
int SaveInterval(std::size_t bundleCount) {
    constexpr int MaxSaves = 20;
    constexpr int MinBundlesPerSave = 10;
    return std::max(static_cast<int>(bundleCount) / MaxSaves, MinBundlesPerSave);
}

void RecordBundle(const std::string& name, VersionControl& local, VersionControl& remote) {
    // The name must be in the remote manifest, because the result isn't tested for null.
    BundleNode& node = *remote.GetBundleNode(name);
    node.updated = true;

    const std::lock_guard guard(local);
    local.Replace(name, {}, {}, node);
}

bool Install(const VersionControl& local, VersionControl& remote, const AvaliableUpdate& optional) {
    // Bundles that were left out get their local state back before saving, so the stored manifest
    // doesn't claim they are new.
    UpdaterCommon::RestoreNoUpdateInfoFromVersion(local, remote, optional.GetNoUpdateBundleNames());
    if (!remote.SaveToStorage()) return false;

    // Set only after the manifest is stored; if saving fails, the old build version stays and no
    // newer build is claimed.
    UpdaterDB::SetBuildVersion(remote.GetVersionString());
    return true;
}

void ForgetEarlierBuilds() {
    Log::Guard("forgetting older signed lists", [] { BundleTrust::Commit(Dir::storage()); });
}

void EndUpdate(bool isCheckClean) {
    // Older signed lists go only after a clean check. Otherwise files of an earlier build may
    // still lie in storage and need them.
    if (isCheckClean) ForgetEarlierBuilds();
    UpdaterDB::SetCheckCRCOK(isCheckClean);
}

bool isNeedCheck(std::string_view path) {
    constexpr std::string_view folders[] = {"l2dbg/", "bg/", "o_big/", "c_big/", "card/", "cardbig/", "l2dcard/"};
    // The exceptions below hold only for the zh_CN package with unencrypted models; otherwise each
    // path is checked.
    if (PackageInfo::Instance->langType != LangType::zh_CN || Live2DMgr::IsEncrypt) return true;

    // "l2d/" counts anywhere in the path, the other folders only at its start: "ui/l2d/a.u" is
    // skipped, but "ui/bg/a.u" is checked.
    return path.find("l2d/") == path.npos &&
           std::ranges::none_of(folders, [&](std::string_view folder) { return path.starts_with(folder); });
}

// Makes the local record differ from the remote one, since a bundle with equal hashes would not be
// fetched again. A hash that differs already is left alone, unless the remote flag is 0, which
// sets the absent mark.
static void MarkForDownload(const std::string& name, const BundleNode& remote, VersionControl& local) {
    const std::lock_guard guard(local);
    BundleNode* node = local.GetBundleNode(name);
    if (!node)
        local.abinfo.Add(name, {});
    else if (remote.flag == 0)
        node->hash = BundleNode::Absent;
    else if (node->hash == remote.hash)
        node->hash = BundleNode::Broken;
}

static Health CheckFile(const std::string& name, const std::string& path, const BundleNode& remote, Report report) {
    try {
        const std::string crc = std::to_string(Crc32OfFile(path));
        const bool isIntact = crc == remote.hash;
        // This switch affects the logging only, not the result.
        if (!PackageInfo::Instance->disablegm) {
            constexpr std::string_view line = "check crc {0} : {1} {2} {3} {4}";
            if (!isIntact)
                Logger::Error(line, "failed", name, crc, remote.hash, File::Length(path));
            else if (report == Report::All)
                Logger::Info(line, "ok", name, crc, remote.hash, File::Length(path));
        }
        return isIntact ? Health::Intact : Health::Damaged;
    } catch (const Error& error) {
        Log::Exception(error);
        // A file that can't be read counts as damaged, so it is fetched again.
        return Health::Damaged;
    }
}

static Health CheckMissingFile(const std::string& name, const VersionControl& local) {
    const std::lock_guard guard(local);
    const BundleNode* node = local.GetBundleNode(name);
    // A bundle that was never updated comes with the package, so its absence from storage is
    // normal.
    const bool isShipped = node && !node->updated;
    if (isShipped || IsSoundBundle(name)) return Health::NotChecked;

    Logger::Error("can not find bundle: {0}", name);
    return Health::Damaged;
}

Health CheckBundle(const std::string& name, const BundleNode& remote, VersionControl& local, Report report) {
    // An absent one is optional, and Install has put it back to its local state.
    if (!isNeedCheck(name) || remote.IsAbsent()) return Health::NotChecked;

    const std::string path = StoredPath(name);
    // Both helpers return before MarkForDownload takes the lock on the local manifest, so it isn't
    // held twice.
    const Health health = File::Exists(path) ? CheckFile(name, path, remote, report) : CheckMissingFile(name, local);
    if (health == Health::Damaged) MarkForDownload(name, remote, local);
    return health;
}
} // namespace Game::Update::PatchSteps
