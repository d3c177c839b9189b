#pragma once
#include "app/startup/bundles/BundleState.h"
#include "app/startup/patcher/IUpdaterBase.h"
#include "engine/io/Worker.h"
#include "engine/routine/Callback.h"
#include <atomic>
#include <list>

namespace Game::Update {
class MyWebClient;

// Fetches files of a new-style package from the patch server, one at a time on a thread, while the game goes on. A
// file replaces the old one only when it is whole and the maker has signed for it. A failing one is tried for ever, but
// lets the others pass after each round of tries; the player is told once. No file starts while the loading screen is
// shown.
//
// All methods and callbacks belong to the main thread.
class BuildBundleDownload : public IUpdaterBase {
  public:
    // Called once for each Push or Run: with true when all its files are stored, with false when it was dropped.
    using EndCall = Engine::Callback<void(bool isComplete)>;

    static constexpr std::string_view TempDirName = "__update_temp/temp_file.data";
    static constexpr int TriesPerRound = 11;

    std::int64_t needDownloadBytes = 0; // of the last Run
    Engine::Callback<void(const std::string& fileName)> onFileDownloadComplete;

    // Queues a small file, ahead of all bundles. A `size` of 0 is an unknown one. With `onFail` the file is given up
    // after one round of tries, and that is called in place of `enddl`.
    void Push(const std::string& fileName, const std::string& storageFileName, std::uint32_t crc, int size,
              EndCall enddl, Engine::Callback<void()> onFail = {});
    // Queues bundles, and starts the byte counts anew.
    void Run(const BundleStateAll::States& states, EndCall enddl);
    void RunStage(const std::string& name, const BundleStateAll::States& states, EndCall enddl);
    // Reports what the worker has finished.
    void OnUpdate() override;
    // Stops the worker and drops all that is queued. The next Push or Run starts a new one.
    void Destroy();

    // Returns true while a Push or Run has not had its end call.
    bool IsBusy() const { return !jobs.empty(); }

    bool IsRunningStage(std::string_view name) const;

    const std::string& downloadingStageName() const { return stageName; }

    std::int64_t CurrentDownloadBytes() const { return currentDownloadBytes.load() + tempDownloadBytes.load(); }

    double downloadProgres() const; // percent

    DESCRIBE_CLASS(BuildBundleDownload, ()) {
        MEMBERS(BuildBundleDownload, needDownloadBytes, Run, RunStage, OnUpdate, Destroy)
        d.Property("CurrentDownloadBytes", &BuildBundleDownload::CurrentDownloadBytes);
        d.Property("downloadProgres", &BuildBundleDownload::downloadProgres);
        d.Property("downloadingStageName", &BuildBundleDownload::downloadingStageName);
    }

  private:
    using Clock = std::chrono::steady_clock;

    // One Push or Run. The worker knows only its id.
    struct Job {
        int id = 0;
        std::size_t filesLeft = 0;
        bool isStage = false;
        bool hasFailed = false;
        bool hasToldPlayer = false; // that a file keeps failing
        EndCall end;
        Engine::Callback<void()> onFail;

        void End() const;
    };

    struct DownloadInfo {
        std::string fileName;
        std::string url;
        std::uint32_t crc = 0; // carried only
        std::int64_t size = 0;
        std::string path;
        int jobId = 0;
        bool isBundle = false; // counts towards the progress
        bool mayGiveUp = false;
        Clock::time_point notBefore;
    };

    // How a round of tries has ended.
    struct Outcome {
        enum class Kind { Stored, GivenUp, QueuedAgain };

        std::string fileName;
        int jobId = 0;
        Kind kind = Kind::Stored;
    };

    int AddJob(Job job);
    void CreateNewThread();
    void TakeOutcomes();

    // On the worker.
    void ThreadMain();
    std::optional<DownloadInfo> TakeNext();
    bool DownloadFile(DownloadInfo& file, MyWebClient& webClient);
    bool Download(const DownloadInfo& file, MyWebClient& webClient, Clock::time_point end);
    bool Transfer(const DownloadInfo& file, const std::string& received, MyWebClient& webClient, Clock::time_point end);
    void Store(const DownloadInfo& file, const std::string& received) const;

    std::list<Job> jobs;
    int lastJobId = 0;
    std::string stageName; // empty when none is being downloaded
    int mainThreadId = 0;

    std::atomic<std::int64_t> currentDownloadBytes = 0; // of the finished bundles
    std::atomic<std::int64_t> tempDownloadBytes = 0;    // of the one in progress
    std::atomic<bool> isLoadingShow = false;

    std::mutex listLock;
    std::deque<DownloadInfo> list; // without the file in progress
    Engine::Signal hasNewFiles;
    LockedQueue<Outcome> outcomes;
    Engine::Worker thread; // last, so that it is joined first
};
} // namespace Game::Update
