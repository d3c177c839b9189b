/*
 * Downloads files on a worker thread and reports to the main thread, which alone handles the jobs.
 * Push and Run add a job and put its files in the list, which both threads use under listLock. The
 * worker takes one file at a time, fetches it to a temporary path, checks it and moves it into
 * place, then pushes an outcome. OnUpdate takes the outcomes, counts down the jobs and makes their
 * end calls, so it has to be called regularly.
 */
#include "app/startup/bundles/BuildBundleDownload.h"
#include "app/startup/patcher/MyWebClient.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/PatchRequest.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/io/Post.h"
#include "engine/reflect/Register.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/ui/dialogs/Loading.h"
#include <algorithm>

namespace Game::Update {
using namespace Engine;
using namespace std::chrono_literals;
using Def = BuildBundleDef;
REGISTER(BuildBundleDownload)

// The worker leaves the disk and the network to the game whenever it can.
constexpr auto StartDelay = 200ms;
// The end of a loading screen or of a file's rest sets no event, so the worker has to look again
// by itself.
constexpr auto IdlePause = 250ms;
constexpr auto PauseBetweenFiles = 10ms;
constexpr auto StallCheckPeriod = 100ms;

constexpr std::int64_t MaxUnknownFileBytes = 64 * 1024 * 1024;

// A bundle that arrives again and again in vain, as when the server has got a new release, would use up the player's
// data. It rests when one round has brought this much.
constexpr int MaxWastedCopies = 5;
// Keeps small files from resting too soon: five copies of a 10 KB file are only 50 KB, so the
// limit for it is this 1 MiB.
constexpr std::int64_t NegligibleBytes = 1024 * 1024;
constexpr auto WastefulFileRest = 5min;

// The main thread

void BuildBundleDownload::Push(const std::string& fileName, const std::string& storageFileName, std::uint32_t crc,
                               int size, EndCall enddl, Callback<void()> onFail) {
    Logger::Info("Push {0}", fileName);
    DownloadInfo file{fileName, Def::UpdateDir() + NameInUrl(fileName), crc, size, Def::PathOf(storageFileName)};
    // Only a caller with an onFail can be told of a failure. Other files are queued again until
    // they are stored.
    file.mayGiveUp = bool(onFail);
    file.jobId = AddJob({.filesLeft = 1, .end = std::move(enddl), .onFail = std::move(onFail)});

    const std::lock_guard guard(listLock);
    // Goes in front of the first bundle but behind the single files already waiting.
    list.insert(std::ranges::find_if(list, &DownloadInfo::isBundle), std::move(file));
    hasNewFiles.Set();
}

void BuildBundleDownload::Run(const BundleStateAll::States& states, EndCall enddl) {
    std::vector<DownloadInfo> files;
    for (const auto& state : states) {
        if (!state) continue;
        const std::string& name = state->bundleID;
        files.push_back({name, Def::UpdateDir() + NameInUrl(name), state->crc, state->size, Def::PathOf(name)});
    }

    // With no states the job has no files left from the start, and the next OnUpdate ends it as
    // complete.
    const int jobId = AddJob({.filesLeft = files.size(), .end = std::move(enddl)});
    needDownloadBytes = 0;
    currentDownloadBytes = 0;

    // The lock is held for the whole loop, so the worker cannot take a file before the total is
    // summed up.
    const std::lock_guard guard(listLock);
    for (DownloadInfo& file : files) {
        file.jobId = jobId;
        file.isBundle = true;
        needDownloadBytes += file.size;
        list.push_back(std::move(file));
    }
    hasNewFiles.Set();
}

void BuildBundleDownload::RunStage(const std::string& name, const BundleStateAll::States& states, EndCall enddl) {
    Run(states, std::move(enddl));
    // Run has just added its job at the back. Outcomes are read on this same thread, so none can
    // be handled before the mark is set.
    jobs.back().isStage = true;
    stageName = name;
}

int BuildBundleDownload::AddJob(Job job) {
    CreateNewThread();
    job.id = ++lastJobId;
    jobs.push_back(std::move(job));
    return lastJobId;
}

void BuildBundleDownload::CreateNewThread() {
    if (thread) return;

    // The worker reads both values without a lock, so they are set before it starts.
    storage = Def::Storage();
    mainThreadId = Engine::App::ThreadId();
    thread = Worker("bundle download", [this] { ThreadMain(); });
    thread.SetPriority(Worker::Priority::BelowNormal);
}

void BuildBundleDownload::TakeOutcomes() {
    while (const auto outcome = outcomes.Pop()) {
        const auto job = std::ranges::find(jobs, outcome->jobId, &Job::id);
        // Outcomes of a job that is no longer known are dropped.
        if (job == jobs.end()) continue;

        switch (outcome->kind) {
        case Outcome::Kind::Stored:
            --job->filesLeft;
            onFileDownloadComplete(outcome->fileName);
            break;
        case Outcome::Kind::GivenUp:
            --job->filesLeft;
            job->hasFailed = true;
            break;
        // The file still counts as left. The player is told once for each stage, however often its
        // files fail.
        case Outcome::Kind::QueuedAgain:
            if (job->isStage && !std::exchange(job->hasToldPlayer, true)) UpdaterTip::ToastDownloadFailed();
            break;
        }
    }
}

void BuildBundleDownload::OnUpdate() {
    if (!thread) return;

    TakeOutcomes();
    // An end call may queue or drop jobs. Those that it queues end in a later frame.
    const auto isOver = [lastId = lastJobId](const Job& job) { return job.filesLeft == 0 && job.id <= lastId; };
    // Searches from the beginning after each end call, because that call may have changed the
    // vector.
    for (auto over = std::ranges::find_if(jobs, isOver); over != jobs.end();
         over = std::ranges::find_if(jobs, isOver)) {
        // The job is taken out before its end call, which may add jobs and so move the vector's
        // elements.
        const Job job = std::move(*over);
        jobs.erase(over);
        if (std::ranges::none_of(jobs, &Job::isStage)) stageName.clear();
        Log::Guard("the end of a download", [&] { job.End(); });
    }

    // A copy for the worker: TakeNext hands out nothing while it is true. A transfer already under
    // way goes on.
    isLoadingShow = Loading::IsOpen();
    IUpdaterBase::OnUpdate();
}

// Only files that came with an onFail are given up, so onFail is set whenever hasFailed is.
void BuildBundleDownload::Job::End() const {
    if (hasFailed)
        onFail();
    else
        end(/*isComplete=*/true);
}

// The worker is ended first, which is why the list can then be cleared without the lock.
void BuildBundleDownload::Destroy() {
    thread = {};
    list.clear();
    tempDownloadBytes = 0;

    // Files stored before the stop are still reported. The jobs that remain then end with false,
    // and their onFail is not called.
    TakeOutcomes();
    // The jobs are moved out first, so an end call that adds a job does not disturb this loop.
    for (const Job& job : std::exchange(jobs, {}))
        Log::Guard("the end of a download", [&] { job.end(/*isComplete=*/false); });
}

bool BuildBundleDownload::IsRunningStage(std::string_view name) const {
    return stageName == name && std::ranges::any_of(jobs, &Job::isStage);
}

// Nothing to download counts as finished, which also avoids a division by zero.
double BuildBundleDownload::downloadProgres() const {
    return needDownloadBytes == 0 ? 100 : CurrentDownloadBytes() * 100.0 / needDownloadBytes;
}

// The worker

void BuildBundleDownload::ThreadMain() {
    MyWebClient webClient;
    Worker::Sleep(StartDelay);
    while (!Worker::Stopping()) {
        std::optional<DownloadInfo> file = TakeNext();
        if (!file) {
            hasNewFiles.Wait(IdlePause);
            continue;
        }

        if (DownloadFile(*file, webClient)) {
            outcomes.Push({file->fileName, file->jobId, Outcome::Kind::Stored});
        } else if (file->mayGiveUp) {
            // Sent even when the stop cut the round short, unlike QueuedAgain below.
            outcomes.Push({file->fileName, file->jobId, Outcome::Kind::GivenUp});
        } else if (!Worker::Stopping()) {
            outcomes.Push({file->fileName, file->jobId, Outcome::Kind::QueuedAgain});
            const std::lock_guard guard(listLock);
            // A failed file goes to the back, so the others get their turn before it is tried
            // again.
            list.push_back(std::move(*file));
        }
        Worker::Sleep(PauseBetweenFiles);
    }
}

std::optional<BuildBundleDownload::DownloadInfo> BuildBundleDownload::TakeNext() {
    const std::lock_guard guard(listLock);
    // Reset under the same lock under which files are added, so a file that comes later sets the
    // event again and is not missed.
    hasNewFiles.Reset();
    const auto due = std::ranges::find_if(list, [](auto& file) { return file.notBefore <= Clock::now(); });
    if (due == list.end() || isLoadingShow) return std::nullopt;

    DownloadInfo next = std::move(*due);
    list.erase(due);
    return next;
}

// Returns the pause after the nth failure of a round, counted from 1.
static std::chrono::milliseconds RetryPause(int failures) {
    // The first failure gives (1 + 1) * 50 = 100 ms and the second 150 ms, while tries remain. The
    // last of a round gives a full second.
    return failures < BuildBundleDownload::TriesPerRound ? (failures + 1) * 50ms : 1000ms;
}

// Makes one round of tries.
bool BuildBundleDownload::DownloadFile(DownloadInfo& file, MyWebClient& webClient) {
    // Only lists have no known size, and who waits for them sees no progress.
    const auto end = file.size > 0 ? Clock::time_point::max() : Clock::now() + MyWebClient::replyTimeout;
    std::int64_t receivedBytes = 0;
    for (int attempt = 1; attempt <= TriesPerRound; ++attempt) {
        const bool isStored = Download(file, webClient, end);
        // Takes this try's bytes out of the running count. Only bundles report there, so other
        // files stay at 0 and never reach the waste limit.
        receivedBytes += tempDownloadBytes.exchange(0);
        if (isStored) {
            if (file.isBundle) currentDownloadBytes += file.size;
            return true;
        }

        // A bundle of 10 MiB rests once a round has brought 50 MiB.
        if (receivedBytes >= std::max(MaxWastedCopies * file.size, NegligibleBytes)) {
            file.notBefore = Clock::now() + WastefulFileRest;
            return false;
        }

        // Sleep returns false when the worker is to stop, which ends the round early.
        if (Clock::now() >= end || !Worker::Sleep(RetryPause(attempt))) return false;
        if (attempt < TriesPerRound) Logger::Error("download fail: {0}, auto continue.", file.url);
    }
    return false;
}

// An exception from the disk or from the check counts as one failed try and does not end the
// worker.
bool BuildBundleDownload::Download(const DownloadInfo& file, MyWebClient& webClient, Clock::time_point end) try {
    // A bundle already stored in its current form is not fetched again, but its size still counts
    // as progress.
    const bool isStoredAlready = file.isBundle && File::Exists(file.path) &&
                                 BundleTrust::IsCurrent(file.fileName, Sha256OfFile(file.path), storage);
    if (isStoredAlready) return true;

    Logger::Info("Download {0} {1} curthreadid:{2} mianthreadid:{3}", file.url, file.path, Engine::App::ThreadId(),
                 mainThreadId);
    // One temporary path is enough, since the worker handles a single file at a time.
    const std::string received = storage + std::string(TempDirName);
    Folder::Create(Path::FolderOf(received));
    if (!Transfer(file, received, webClient, end)) return false;

    Store(file, received);
    return true;
} catch (const std::exception& error) {

    Logger::Error("download error: {0}", error.what());
    return false;
}

bool BuildBundleDownload::Transfer(const DownloadInfo& file, const std::string& received, MyWebClient& webClient,
                                   Clock::time_point end) {
    webClient.pDownloadProgress = [this, counts = file.isBundle](std::int64_t bytes) {
        if (counts) tempDownloadBytes = bytes;
    };
    // The size limits the transfer; a file of unknown size may bring up to 64 MiB.
    webClient.Begin(file.url, received, file.size > 0 ? file.size : MaxUnknownFileBytes);

    bool isTimeout = false;
    while (!webClient.WaitEnd(StallCheckPeriod)) {
        // Once set, it stays set, so the error that follows from Cancel is still logged as a
        // timeout.
        isTimeout = isTimeout || webClient.IsTimeout() || Clock::now() >= end;
        // The loop goes on after Cancel until the client has ended, so nothing is still writing to
        // the file on return.
        if (isTimeout || Worker::Stopping()) webClient.Cancel();
    }

    const std::string error = webClient.errorMsg();
    // An abort caused by stopping the worker is not logged as an error.
    if (error.empty() || Worker::Stopping()) return error.empty();
    if (isTimeout)
        Logger::Error("url={0} timeout", file.url);
    else
        Logger::Error("url={0} error={1}", file.url, error);
    return false;
}

void BuildBundleDownload::Store(const DownloadInfo& file, const std::string& received) const {
    // Who asks for these two proves them together, before the stored list is replaced.
    const bool isProvedLater = file.fileName == BundleTrust::FileName || file.fileName == Def::VersionFileName;
    // Checked while still at the temporary path, so if this throws, the file at the final path is
    // left as it was.
    if (!isProvedLater) BundleTrust::CheckFile(file.fileName, received, storage);
    Folder::Create(Path::FolderOf(file.path));
    File::Move(received, file.path);
}
} // namespace Game::Update
