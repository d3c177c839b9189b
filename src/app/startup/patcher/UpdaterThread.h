#pragma once
#include "app/startup/patcher/IUpdaterBase.h"
#include "app/startup/patcher/UpdaterErrorCode.h"
#include "engine/io/Worker.h"
#include "engine/routine/Routine.h"
#include "game/account/Login.h"
#include <atomic>
#include <memory>

namespace Engine {
enum class NetworkKind : int;
}

namespace Game {
class FsmMgr;
class VersionControl;
struct PackBundleInfo;
struct PackFileInfo;
} // namespace Game

namespace Game::Update {
class LookAhead;
class MyWebClient;
class PackVoice;
class Progress;

// Brings the bundles of an old-style package up to date on a worker thread, so that the entry screen can play its
// intro. The worker runs the states of UpdaterStates.h. What must happen on the main thread it asks for by flags and
// queues, which OnUpdate serves.
class UpdaterThread : public IUpdaterBase, public std::enable_shared_from_this<UpdaterThread> {
  public:
    using Completion = Engine::Callback<void(std::shared_ptr<VersionControl>)>;

    enum class ThreadUnpackWwiseState { None, Request, Doing, End };

    // What the entry screen shows.
    std::atomic<float> progress = 0; // of the CRC check, 0 to 1
    std::atomic<std::int64_t> needDownloadBytes = 0;
    std::atomic<int> introDownloadIdx = 0; // the intro file that is being fetched; their number once all are in

    UpdaterThread();
    ~UpdaterThread() override;

    // Returns that of the entry flow's manager, or null.
    static std::shared_ptr<UpdaterThread> Get();

    static constexpr bool IsOptimizeWifiDownload() { return true; }

    // Starts a run on the manager's local manifest, unless one is under way. `pEnd` gets the new manifest.
    void Begin(std::int64_t totalBytes, Completion pEnd);
    void OnUpdate() override;
    // Stops the run and waits for the worker, which gives up any wait at once and leaves no file half written.
    void Destroy();

    // Returns true once a run has begun.
    bool IsValid() const { return fsm != nullptr; }

    std::int64_t CurrentDownloadBytes() const;
    void RequestUpdateThreadPriority(bool isLowest);

    // The worker asks the main thread to tell the player that the app must be started again.
    void RequestQuitGameUpdateCompleted(bool isRequested) { bWaitQuitWhenUpdateCompleted = isRequested; }

    bool GetQuitGameUpdateCompleted() const { return bWaitQuitWhenUpdateCompleted; }

    // The worker asks the main thread to unpack the sound banks.
    void RequestUnpackWwiseInThread() { eUnpackWwiseState = ThreadUnpackWwiseState::Request; }

    ThreadUnpackWwiseState GetUnpackWwiseStateInThread() const { return eUnpackWwiseState; }

  private:
    friend class StateBase;
    friend class StateDownloadRemoteVersion;
    friend class StateDownloadIntro;
    friend class StateDownloadPack;
    friend class StateDownloadBundle;
    friend class StateCheckCRC;

    // Leaves the worker's states from a wait, once the worker is asked to stop.
    struct Stopped {};

    // What the worker needs of the entry flow, which only the main thread may ask.
    struct Flow {
        std::shared_ptr<Progress> downloadProgress;
        std::shared_ptr<PackVoice> packVoice;
        int noRestartVersion = 0;
        bool isCheckUpdateOnEntryScene = false;
    };

    struct FileOrder {
        std::string url;
        std::string hash;       // its CRC-32; empty if unknown
        std::string signedName; // its name in the signed list; empty for what that can't vouch for
        std::string fileName;   // below the data folder; without one it is read into `buff`
        std::int64_t size = 0;  // a longer one is cut off and fails; 0 if unknown
        bool toSleepWhenReadFile = false;
    };

    // The main thread (UpdaterThread.cpp)
    void Init();
    void HandleQuitGameUpdateCompleted();
    void UnpackNextMovie();
    void SendNRVEvent();
    void SaveLocalVersion();
    void CheckCarrierDataNetwork();
    static Engine::Routine AskAndClear(std::shared_ptr<UpdaterThread> self, UpdaterErrorCode question,
                                       std::atomic<bool> UpdaterThread::*isWaiting);
    static Engine::Routine BeginUnpackWWiseBundle(std::shared_ptr<UpdaterThread> self);

    // The worker (UpdaterThreadWorker.cpp). Its waits throw Stopped.
    void ThreadMain();
    // Runs the states from the first one on. Returns false after a logged failure.
    bool RunStates();
    // Returns true, once for each release, if the server has replaced the one whose list of files the run has read.
    bool IsReleaseReplaced();
    static void Pause(std::chrono::milliseconds time);
    static void WaitWhile(const std::function<bool()>& condition);
    void WaitForNetwork() const;
    void ShowDownloadFailHint();
    void CacheNRVEvent(std::string eventId, std::string eventDesc, int eventVal, std::string eventBody);

    // Repeats an attempt with growing pauses. Throws an Engine::Error if all fail.
    void Persist(const std::function<bool()>& attempt);
    // Makes one attempt. Returns the bytes in `buff`, none for a file, or null after a logged failure.
    std::optional<Engine::BytesView> Download(const FileOrder& order);
    // Returns false after logging that the CRC is another. Throws if the signed list doesn't vouch for the bytes.
    static bool IsAsOrdered(const FileOrder& order, Engine::BytesView bytes);
    bool StoreFromLookAhead(const FileOrder& order, LookAhead& ahead) const;
    bool Transfer(const FileOrder& order, const std::string& path);
    Engine::BytesView ReadIntoBuffer(const std::string& path, bool toSleep);
    Engine::BytesView DownloadFile(const FileOrder& order);
    // Gets a bundle into the data folder: from `ahead`, unless it is there already, or else by DownloadFile.
    void DownloadBundle(const std::string& name, std::int64_t size, LookAhead* ahead = nullptr);
    void CountDownloaded(std::int64_t bytes);
    void QueueIfMovie(const std::string& name);

    // Returns the bundles that were written; the comparison of the manifests finds the others.
    PackBundleInfo DownloadPack(int i, const PackFileInfo& info);
    // Writes slowly, so that the intro movie doesn't stutter.
    bool WriteFileFromPack(const std::string& file, Engine::BytesView content) const;
    void ModifyLocalVerion(std::span<const PackBundleNode> lstPackNode) override;

    // The main thread's own.
    Completion pUpdateEnd;
    Engine::RoutineHandle finishing;
    Engine::NetworkKind beginNetwork{};
    float checkNetworkTime = 0; // game time of the last look at the network

    // Set by Begin, then the worker's until it has ended.
    std::unique_ptr<FsmMgr> fsm;
    Flow flow;
    std::shared_ptr<VersionControl> localVersion; // the main thread reads and saves it meanwhile, under its lock
    std::shared_ptr<VersionControl> remoteVersion;
    std::unique_ptr<MyWebClient> webClient; // dropped after a failed attempt
    Engine::Bytes signedList;               // the server's latest
    Engine::Bytes buff;                     // each download is read into it; it grows up to EntryMgr::BUFFERSIZE
    std::string lastUrl;
    int randomUrlTime = 0;
    int checkCRCTimes = 0;
    bool isChecked = false; // all bundles were found intact

    // From the worker to the main thread.
    std::atomic<bool> needShowWaitTip = false;
    std::atomic<UpdaterErrorCode> failure = UpdaterErrorCode::DownloadFailed; // what that tip tells
    std::atomic<bool> bWaitQuitWhenUpdateCompleted = false;
    std::atomic<bool> needUpdateGrey = false;
    std::atomic<bool> needSaveVersion = false;
    std::atomic<bool> isThreadEnd = false;
    std::atomic<ThreadUnpackWwiseState> eUnpackWwiseState = ThreadUnpackWwiseState::None;
    std::atomic<std::int64_t> currentDownloadBytes = 0; // of the finished files
    std::atomic<std::int64_t> tempDownloadBytes = 0;    // of the file in transfer
    std::atomic<int> moviesToUnpack = 0;                // queued, or being unpacked
    LockedQueue<std::string> unpackMP4;
    LockedQueue<Login::NRVEvent> queueNRV;

    // The worker waits while one of these is set.
    std::atomic<bool> isWaitChoice = false;        // for the answer after a failure
    std::atomic<bool> isWaitChoiceNetwork = false; // for Wi-Fi, or leave to use mobile data

    Engine::Worker thread;
};
} // namespace Game::Update
