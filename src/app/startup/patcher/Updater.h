#pragma once
#include "app/startup/patcher/UpdaterErrorCode.h"
#include "engine/io/Bytes.h"
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include "game/utils/RunState.h"
#include <atomic>
#include <optional>

namespace Game {
class AvaliableUpdate;
class VersionControl;
struct PackBundleNode;
struct PackFileInfo;
struct PackInfo;

namespace Update {
class PackVoice;
class Progress;
class RemoteBuild;
} // namespace Update

// Brings the bundles of an old-style package up to date, on the main thread: the packs of the first run, the changed
// bundles, a check of all of them, and the sound banks. A failure shows the dialog, whose OK starts a new run.
//
// Its static state is what the entry screen shows, whichever updater runs.
class Updater : public Engine::Component {
  public:
    DEFINE_NESTED_ENUM(Status, int, DownloadPack, Unpacking, LoadLoacalVersion, LoadRemoteVersion, Checking,
                       Calculating, Downloading, SoundLoading, Error, CheckBundleCRC, Done, None)

    using Completion = Engine::Callback<void(std::shared_ptr<VersionControl>)>;
    using Names = std::vector<std::string>;

    static inline std::atomic<Status> status = Status::Checking;
    static inline UpdaterErrorCode error = UpdaterErrorCode::None;
    static inline std::atomic<float> progress = 0; // of the current step, 0 to 1
    static inline int curBundles = 0;              // copied by UnpackBundle
    static inline int unpackBundles = 0;
    static inline int totalBundles = 0;
    static inline bool isUnpackingWwise = false;
    static AvaliableUpdate avaliableUpdate; // the optional groups that the last comparison found
    static inline Engine::Ref<Updater> ins;
    // The download server's public key in Base64, DER inside. Scripts set it; while it is empty, any valid certificate
    // will do.
    static constexpr std::string& publicKey = RunState::serverKey;

    // Those of the entry flow's manager.
    static Update::Progress& downloadProgress();
    static Update::PackVoice& packVoice();

    // Starts a run in place of the current one. `onComplete` gets the new manifest.
    static void Check(Completion onComplete);
    // Starts the current run anew, if there is one.
    static void Continue();
    static void Quit();
    static void DestroyData();
    // Completes the run with the local manifest.
    static void SkipUpdate();
    static void SetAvaliableUpdateChooseResult(bool isDowndown);
    static void DownloadIntroduce();
    static void OpenBGMusic(bool isPlay);

    // Files. Those that return a bool log a failure and return false; a name that leads outside the data folder is one.
    static bool SaveLocalVersion();
    static bool Write(const std::string& file, Engine::BytesView content, int size = 0, int beginIdx = 0);
    static bool SaveFile(const std::string& path, Engine::BytesView contents, int sizes = 0, int beginIdx = 0);
    // Writes a downloaded bundle and its movies. Throws if it isn't the signed one with that hash, or can't be written.
    static void Store(const std::string& name, Engine::BytesView bytes, std::string_view hash);
    static void DelFile(const std::string& file);
    static std::string GetDirectoryName(std::string_view dir);

    // A movie bundle's assets are stored as "NAME.mp4" in the data folder; the first form passes over other bundles.
    static bool IsNeedUnpackMP4(std::string_view mp4BundleName);
    static bool UnpackMP4FromBundle(std::string_view mp4BundleName, Engine::BytesView paramdata);
    static bool UnpackMP4FromBundle(const std::string& fileName);

    static Engine::Routine UnloadUnusedAssetsSync();
    // Turns these sound bundles, or all, into the files that the sound engine reads. With `changedState` the status
    // tells so; with `canShowProgress` long work shows its own screen.
    static Engine::Routine EnumPersistenceWwiseByBundle(std::optional<Names> bundleNames, bool changedState,
                                                        bool canShowProgress, Engine::Callback<void()> call = {});

    // Copies every `len`th of these bundles, from `start` on, out of the app's package.
    Engine::Routine UnpackBundle(Names bundles, int start, int len);

    DESCRIBE(Updater, (Engine::Component), publicKey)

  private:
    // The run (Updater.cpp). A step that fails leaves `hasFailed` set, which ends the run.
    static void Create(Completion onComplete);
    Engine::Routine Run();
    Engine::Routine Patch();
    Engine::Routine DownloadRemoteBuild(Update::RemoteBuild& remote);
    Engine::Routine DownloadRemoteVersionFiles(std::shared_ptr<VersionControl> localVersion);
    Engine::Routine CheckUpdate(std::shared_ptr<VersionControl> localVersion);
    Engine::Routine EnumDownloadBundles(std::string fileName, std::int64_t nBundleSize, std::string hash);
    Engine::Routine CheckBundleCRC(std::shared_ptr<VersionControl> localVersion);
    void SetError(UpdaterErrorCode code);

    // The packs of the first run (UpdaterPacks.cpp).
    Engine::Routine DoUnpack(std::string version);
    Engine::Routine DownLoadPackFiles(PackInfo info);
    Engine::Routine DownLoadPackFilesOne(PackFileInfo packInfo, int i);
    static void ModifyLocalVerion(std::span<const PackBundleNode> lstPackNode);

    static inline bool isDownIntroduceOk = false;
    static inline int checkBundleTimes = 0; // since the entry screen was made

    Completion callback;
    std::shared_ptr<VersionControl> remoteVersion;
    bool hasFailed = false;
    bool isChecked = false; // all bundles were found intact
};
} // namespace Game
