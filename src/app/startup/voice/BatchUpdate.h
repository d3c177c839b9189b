#pragma once
#include "app/startup/voice/AvaliableUpdate.h"
#include "app/startup/voice/BatchUpdateInfo.h"
#include "engine/containers/OrderedSet.h"
#include "engine/routine/Event.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include <optional>

namespace Game {
class VersionControl;

// Downloads the optional voice packs of an old-style package while the game is played, and unpacks their sound banks.
// Scripts reach it through LuaWwiseUpdate. Files go by their bundle names: "wwisedata/japanses/voice.u".
class BatchUpdate : public Engine::Component {
  public:
    using Info = BatchUpdateInfo::Info;
    using RequestPtr = BatchUpdateInfo::RequestPtr;
    using VersionPtr = std::shared_ptr<VersionControl>;
    using ProgressCall = Engine::Callback<void(int id, int downloadedBytes, int totalBytes)>;
    using ResultCall = Engine::Callback<void(bool)>;

    struct PararmDownload {
        std::string prefixUpdatePath; // the address of the bundles' folder
        bool ischeckNet = false;      // asks before it uses mobile data
        int maxRequests = 1;
        int timeoutSeconds = 0; // for a whole file; with 0, only a stall ends it
    };

    static constexpr std::string_view BatchConfigPath = "Assets/_Game/Setting/Audio/SoundBatchUpdate.json";

    static inline std::string DownloadFunction = "EnumDownload"; // or "EnumOriginDownload", for several at once
    static inline bool pauseWhenDownloadFail = false;            // else a failed file is tried again

    BatchUpdateInfo config;
    int concurrentNumber = 1; // of the requests of EnumOriginDownload

    // Returns the downloader, which is made at the first call and outlives scenes.
    static Engine::Ref<BatchUpdate> Get();
    static void Destroy();

    // The packs (BatchUpdateConfig.cpp)

    // Returns null, after logging why, if the file can't be read.
    static std::optional<BatchUpdateInfo> ReadBatchUpdateConfig();
    // Returns the paths of all packs, each with the value 1.
    static Engine::OrderedMap<std::string, int> GetBatchUpdatePackageNames();
    static std::string GetWithoutExtensionPath(std::string_view url);
    void Read();
    // Which packs are being downloaded, in the setting of earlier versions.
    void ReadProgress();
    void SaveProgress() const;
    // Rebuilds the index from a file to the packs that list it.
    void GenerateBroadcaseList(const std::string& prefix, bool toLower);
    // Returns how many of the packs that list a file are being downloaded.
    int GetDownloadingCompletedBroadcastCount(std::string_view path) const;
    bool HaveNewAsset() const;
    bool IsCompletedAll() const;

    // Its life and the manifests (BatchUpdate.cpp)

    // Finds out what each pack lacks; with `isBeginDownload` it also waits for the queued files.
    Engine::Routine EnumRun(bool isBeginDownload);
    // Takes this manifest as the server's; without one, the stored copy of the server's, or else the local one.
    Engine::Routine EnumSetRemoteVersion(VersionPtr remote);
    // Downloads the record of the sound banks if the server's differs. Reports whether the record is current.
    Engine::Routine EnumCheckAndLoadRecordJson(VersionPtr local, VersionPtr remote, ResultCall call);
    void CopyAvaliableUpdate(const AvaliableUpdate& groups);
    void CaculateDownloadProgress(const VersionPtr& remote, const std::string& prefix, const std::string& suffix);
    // Enters the downloaded files in the local manifest, and saves it.
    Engine::Routine EnumUpdateToLocalVersionControl(ResultCall calledWrite, bool checkUpdateComplete);
    // Returns true if `local` has all assets and bundles of `remote`.
    static bool CheckUpdateCompleted(const VersionPtr& remote, const VersionPtr& local);
    // While the flag is set, the patcher fetches optional bundles like all others.
    static void SetIgnoreUpdateFlag(bool ignoreFlag, const ResultCall& calledWrite);
    // Lets the scripts show the small download screen, if the download list has anything.
    void CheckAndOpenUI() const;
    void AddCallbackProgress(const ProgressCall& call);
    void RemoveCallbackProgress(const ProgressCall& call);
    static std::string GetUpdateDir();
    // Returns a byte count, or the largest int if it is larger.
    static int ForScripts(std::int64_t bytes);

    // The download list and its files (BatchUpdateQueue.cpp)

    void AddToDownloadlist(int batchId);
    // A request that runs is left to finish.
    void RemoveFromDownloadlist(int batchId);
    void CancelDownload();
    void SetPauseDownload(bool isPause);
    // Returns true if the pack is in the list but not being downloaded, as a finished one is, too.
    bool IsPause(int id) const;
    bool IsDownloading() const;
    std::int64_t GetDownloadingTotalSize() const;
    std::int64_t GetDownloadCompletedSize() const;

    bool IsUnpacking() const { return unpackingRequests > 0; }

    // Starts the download routine if it has work and isn't running.
    void ExcuteDownload();
    void StopEnumDownload();
    // Queues the missing files of all packs that are being downloaded, and forgets everything else.
    void GenerateWaitPaths();
    // Reports whether to go on over the present connection; on mobile data the player decides.
    static Engine::Routine EnumCheckNetwork(ResultCall calledIsContinue);

    void Created() override;
    void Enabled() override;
    void Started() override;
    void Frame() override;
    void Disabled() override;

    DESCRIBE_CLASS(BatchUpdate, (Engine::Component)) {}

  private:
    using Names = std::vector<std::string>;

    static std::vector<int> ReadDownloadingIds();
    static void SaveDownloadingIds(const std::vector<int>& ids);
    void FindMissingFiles(VersionControl& local, const VersionPtr& remote);

    std::vector<std::shared_ptr<Info>> BatchesOf(std::string_view file) const;
    std::vector<std::shared_ptr<Info>> ListedBatches() const;
    bool IsAllReceived() const;

    void Enqueue(const std::string& file);
    Engine::Routine EnumDownload(PararmDownload param);
    void StartNextRequest(const PararmDownload& param);
    void FinishRequest(const std::string& file, const Engine::HttpRequest& request);
    // Ends all requests; their files wait again if a pack that is being downloaded needs them.
    void DropRequests();
    void CallDownloadStart(const std::string& file, const RequestPtr& request);
    void CallDownloadSuccess(const std::string& file, std::int64_t bytes);
    void CallDownloadFail(const std::string& file);
    void RetryWhenDownloadFail(const std::string& file);

    void RequestUnpacking();
    void StartUnpacking();
    Engine::Routine EnumPersistenceWwiseByBundle();

    static inline Engine::Ref<BatchUpdate> msInstance;

    Engine::OrderedMap<std::string, std::vector<int>> dicCompletedBroadcast; // a file without ending to its packs
    Engine::Event<void(int, int, int)> callProgress;
    AvaliableUpdate avaliabeUpdate;
    VersionPtr remoteVersion; // loaded while it is needed
    int lastBuildId = 0;

    std::vector<int> DownloadingIds; // the download list; finished and paused packs stay in it
    Names waitPaths;                 // the last one is next; none of them has a request
    Engine::OrderedMap<std::string, RequestPtr> dicDownloadRequest;
    Names successPaths;
    Engine::OrderedSet<std::string> failedPaths;
    int failuresInARow = 0;
    float retryTime = 0; // real time; after a failure no request starts before it
    int unpackingRequests = 0;

    Engine::RoutineHandle coroutDownload;
    Engine::RoutineHandle coroutToLocalVersion;
    Engine::RoutineHandle coroutUnpack;
};
} // namespace Game
