/*
 * Finds out which bundles differ between the local and the remote manifest, and downloads bundles
 * one after another into the data folder. The comparison splits the differences into bundles that
 * must be fetched and optional ones, grouped by update flag. Bundles that aren't to be updated can
 * then be put back to their local state in the remote manifest. A download is checked against its
 * remote record before it is written, so a wrong file doesn't replace a stored one. Progress,
 * status and error are static, so callers share one set of them.
 */
#include "app/startup/versions/UpdaterCommon.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/versions/PatchRequest.h"
#include "app/startup/versions/PatchSteps.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/voice/AvaliableUpdate.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "game/package/Dir.h"

namespace Game {
using namespace Engine;
using Update::PatchRequest;

// The header only declares these two types, so their objects have to be defined here and can't
// stand inline in the class like `status` and `error`.
UpdaterCommon::Progress UpdaterCommon::downloadProgress;
AvaliableUpdate UpdaterCommon::avaliableUpdate;

UpdaterCommon::Difference UpdaterCommon::GetVersionDifferent(VersionControl& localVersion,
                                                             const VersionControl& remoteVersion, bool ignoreUpdateFlag,
                                                             bool synSameBundleDeps) {
    // SyncDependsFromVersion takes the same lock again below, so the manifest's lock has to be one
    // that its owner may re-enter.
    const std::lock_guard guard(localVersion);
    if (synSameBundleDeps) SyncDependsFromVersion(localVersion, remoteVersion, /*onlySyncSameBundleHash=*/true);

    Difference difference;
    // The walk goes over the remote records, so a bundle that only the local manifest has is not
    // reported.
    for (auto& [name, remote] : remoteVersion.abinfo) {
        const BundleNode* local = localVersion.GetBundleNode(name);
        if (local && local->hash == remote.hash) continue;

        const int group = ignoreUpdateFlag ? 0 : remote.flag;
        const bool hasHadIt = local && !local->IsAbsent();
        // An optional bundle that was once installed is updated like a required one. With flag 3,
        // 500 bytes and no local record, a bundle goes to dicUpdateFlag[3] and adds 500 to
        // dicUpdateSize[3]; with a local record of another hash, it goes to needUpdate and adds
        // 500 to needDownload.
        if (group == 0 || hasHadIt) {
            difference.needUpdate.push_back({name, remote.hash});
            difference.needDownload += remote.size;
        } else {
            difference.dicUpdateFlag[group].push_back(name);
            difference.dicUpdateSize[group] += remote.size;
        }
    }
    return difference;
}

void UpdaterCommon::SyncDependsFromVersion(VersionControl& localVersion, const VersionControl& remoteVersion,
                                           bool onlySyncSameBundleHash) {
    const std::lock_guard guard(localVersion);
    for (auto& [name, remote] : remoteVersion.abinfo) {
        BundleNode* local = localVersion.GetBundleNode(name);
        // Dependencies are indexes into a manifest's list of bundles, so the copied ones name the
        // right bundles only if both manifests number them alike.
        if (local && (!onlySyncSameBundleHash || local->hash == remote.hash)) local->deps = remote.deps;
    }
    // Cached dependency names were made from the old indexes and have to go.
    localVersion.ToSimple();
}

bool UpdaterCommon::RestoreNoUpdateInfoFromVersion(const VersionControl& localVersion, VersionControl& remoteVersion,
                                                   const Names& noUpdateBundleNames) {
    if (noUpdateBundleNames.empty()) return false;

    const std::lock_guard guard(localVersion);
    // Both tables are built once, before the loop edits the remote manifest. A bundle without
    // assets has no entry there, and GetOrAdd then gives an empty list.
    auto localIds = localVersion.B2A();
    auto remoteIds = remoteVersion.B2A();
    for (const std::string& name : noUpdateBundleNames) {
        // A bundle with a local record gets that record and its local assets back. One without is
        // taken out of the remote manifest, so that it doesn't count as installed if that manifest
        // is saved.
        if (const BundleNode* local = localVersion.GetBundleNode(name))
            remoteVersion.Replace(name, remoteIds.GetOrAdd(name), localIds.GetOrAdd(name), *local);
        else
            remoteVersion.Remove(name, remoteIds.GetOrAdd(name));
    }
    return true;
}

Routine UpdaterCommon::LoadVersion(std::string remoteUrl, Callback<void(std::shared_ptr<VersionControl>)> callCompleted,
                                   bool isLocal, std::string localVersionName) {
    // A local manifest is read through the same request as a remote one, by a file address. The
    // parameters are copies, since the routine goes on after the caller's own strings may be gone.
    PatchRequest request(isLocal ? "file://" + Dir::storage() + localVersionName : remoteUrl);
    co_await request.Send();

    std::shared_ptr<VersionControl> version;
    const bool isRead = request.Use([&](BytesView bytes) {
        Logger::Warn("local version file size:{0}", bytes.size());
        if (!bytes.empty()) version = VersionControl::FromBytes(bytes);
    });
    if (!isRead) Logger::Warn("local version load error:{0}", request.Error());
    // This runs after a failure and after an empty file too, so the receiver has to expect null.
    callCompleted(version);
}

// Leaves `isStored` false if the file doesn't come, isn't the one that the manifest lists, or can't be written.
static Routine DownloadBundle(std::string name, std::string suffix, BundleNode node, std::string failureLine,
                              bool& isStored) {
    // For the name "a/b/c.u" and the suffix "_12ab" the path is "a/b/c_12ab.u"; with an empty
    // suffix it is "a/b/c.u".
    PatchRequest request(Update::UpdateUrl(UpdaterCommon::GetDirectoryName(name) + Path::StemOf(name) + suffix + ".u"));
    request.ShowIn(UpdaterCommon::downloadProgress, node.size);
    co_await request.Send();

    // An exception from the check or the write makes Use return false, and its text is then logged
    // through Error. The check comes first, so that unverified bytes never reach the disk.
    isStored = request.Use([&](BytesView bytes) {
        Update::PatchSteps::CheckDownload(name, bytes, node.hash);
        if (!UpdaterCommon::Write(name, bytes)) throw Error("it can't be written");
    });
    if (isStored)
        Logger::Info("Download bundle {0} ... [Success].", request.Url());
    else
        Logger::Error(failureLine, request.Url(), request.Error());
}

Routine UpdaterCommon::EnumDownloadBundles(Names bundleNames, std::shared_ptr<VersionControl> remoteVersion, float step,
                                           std::shared_ptr<Names> downloadFiles, Callback<void(float)> calledProgress,
                                           Callback<void(int)> calledDownload) {
    for (const std::string& name : bundleNames) {
        // A name without a remote record gets size 0 and the hash that stands for an absent
        // bundle.
        const BundleNode node{.size = remoteVersion->GetBundleSize(name), .hash = remoteVersion->GetBundleHash(name)};

        // The server keeps each version of a bundle under a name with its hash.
        bool isStored = false;
        co_await DownloadBundle(name, "_" + node.hash, node, "Download bundle {0} ... [Failed] try without hash. {1}",
                                isStored);
        // The second attempt asks for the plain name and is checked against the same hash, so an
        // older file under that name is refused.
        if (!isStored) co_await DownloadBundle(name, "", node, "Download bundle {0} ... [Failed]. {1}", isStored);
        if (!isStored) {
            calledDownload(static_cast<int>(ErrorCode::DownloadFailed));
            co_return;
        }

        // The size is added only once the bundle is stored, so a failed first attempt doesn't
        // count it twice.
        downloadProgress.AlreadyDownload += node.size;
        downloadProgress.UpdateWww(nullptr, 0);
        if (downloadFiles) downloadFiles->push_back(name);
        calledProgress(step);
    }
}

bool UpdaterCommon::Write(const std::string& file, BytesView content) {
    return Update::PatchSteps::WriteBelow(Dir::storage(), file, content);
}

std::string UpdaterCommon::GetDirectoryName(std::string_view dir) {
    const std::string folder = Path::FolderOf(dir);
    // The check for an empty folder keeps "c.u" from turning into a path that starts with a slash.
    return folder.empty() ? "" : folder + "/";
}

// Both answers lead on to Downloading; which one it was can be told only from `avaliableUpdate`.
void UpdaterCommon::SetAvaliableUpdateChooseResult(bool isDowndown) {
    avaliableUpdate.SetSelectResult(isDowndown);
    error = ErrorCode::None;
    status = Status::Downloading;
}
} // namespace Game
