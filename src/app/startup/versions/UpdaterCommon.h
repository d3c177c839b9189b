#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/io/Bytes.h"
#include "engine/reflect/Describe.h"
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
class AvaliableUpdate;
class VersionControl;

namespace Update {
class PackVoice;
class Progress;
} // namespace Update

// A bundle that an update has to fetch.
struct UpdateFileInfo {
    std::string fileName;
    std::string hashKey; // in the remote manifest
};

// What all updaters of old-style packages share: comparing two manifests, and a plain download of bundles.
class UpdaterCommon {
  public:
    DEFINE_NESTED_ENUM(Status, int, Unpacking, LoadLoacalVersion, LoadRemoteVersion, Checking, Calculating, Downloading,
                       Error, Done, None)
    DEFINE_NESTED_ENUM(ErrorCode, int, None, NetworkNotAvailable, NetworkNotStable, NetworkWiff, DownloadFailed,
                       ApkurlError, GotoDownloadApk, UnpackError, AvaliableUpdatePackage)

    using Progress = Update::Progress;
    using Names = std::vector<std::string>;

    // The bundles that differ between two manifests.
    struct Difference {
        std::vector<UpdateFileInfo> needUpdate; // those that must be fetched
        std::int64_t needDownload = 0;          // their bytes
        // The optional ones, which the player has never had, and their bytes, by update flag.
        Engine::OrderedMap<int, Names> dicUpdateFlag;
        Engine::OrderedMap<int, std::int64_t> dicUpdateSize;
    };

    // This class's own; the entry screen shows those of Updater.
    static inline Status status = Status::Unpacking;
    static inline ErrorCode error = ErrorCode::None;
    static Progress downloadProgress;
    static AvaliableUpdate avaliableUpdate;

    // With `ignoreUpdateFlag` no bundle is optional. With `synSameBundleDeps` the local records of unchanged bundles
    // take over the remote dependencies.
    static Difference GetVersionDifferent(VersionControl& localVersion, const VersionControl& remoteVersion,
                                          bool ignoreUpdateFlag, bool synSameBundleDeps);
    static void SyncDependsFromVersion(VersionControl& localVersion, const VersionControl& remoteVersion,
                                       bool onlySyncSameBundleHash);
    // Puts these bundles of the remote manifest back to their local state. Returns false if there are none.
    static bool RestoreNoUpdateInfoFromVersion(const VersionControl& localVersion, VersionControl& remoteVersion,
                                               const Names& noUpdateBundleNames);

    // Passes on the manifest in a file of the data folder, or at an address; null if it can't be read.
    static Engine::Routine LoadVersion(std::string remoteUrl,
                                       Engine::Callback<void(std::shared_ptr<VersionControl>)> callCompleted,
                                       bool isLocal, std::string localVersionName);
    // Downloads bundles into the data folder, adding each to `downloadFiles` and passing `step` to `calledProgress`.
    // The first one that fails or differs from its record ends it, and `calledDownload` gets DownloadFailed.
    static Engine::Routine EnumDownloadBundles(Names bundleNames, std::shared_ptr<VersionControl> remoteVersion,
                                               float step, std::shared_ptr<Names> downloadFiles,
                                               Engine::Callback<void(float)> calledProgress,
                                               Engine::Callback<void(int)> calledDownload);

    // Replaces a file below the data folder. Returns false after a logged failure, also for a name that leads outside.
    static bool Write(const std::string& file, Engine::BytesView content);
    // Returns "a/b/" of "a/b/c.u", and nothing of "c.u".
    static std::string GetDirectoryName(std::string_view dir);
    static void SetAvaliableUpdateChooseResult(bool isDowndown);
};
} // namespace Game
