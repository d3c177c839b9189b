/*
 * Runs one download at a time, into memory or into a file. Start copies the settings into a new
 * Task, which stores the data as they arrive and reports progress and the end. Until the task sets
 * ended, Download gives out neither bytes nor error text. Release cancels a running task and lets
 * go of it, after which its callbacks no longer run.
 */
#include "engine/net/Download.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/io/Worker.h"
#include "engine/net/Transfer.h"
#include <mutex>
#include <utility>

namespace Engine {
class Download::Task : public Transfer {
  public:
    std::string path; // empty: into `bytes`
    Bytes bytes;
    std::function<void(std::int64_t)> onProgress;
    std::function<void(const std::string&)> onEnd;
    // Recursive, so that a callback can itself call Release, which takes the same lock in the same
    // thread.
    std::recursive_mutex calling; // held while a callback runs
    bool released = false;        // guarded by it
    std::int64_t maxBytes = 0;
    Signal ended;
    std::string failure; // complete once it has ended

  private:
    // An error's text is no file, so it isn't stored.
    bool Wanted() const { return status < 400; }

    // Data go to a file beside the final one, such as a.zip.download for a.zip, so that path never
    // names a half-finished file.
    std::string Unfinished() const { return path + ".download"; }

    void Store(std::string_view data) {
        if (path.empty()) {
            bytes.insert(bytes.end(), data.begin(), data.end());
            return;
        }

        if (!file) file = File::Stream(Unfinished(), File::Mode::Create);
        file.Write(data);
    }

    Take OnData(std::string_view data) override {
        if (!Wanted()) return Take::All;
        try {
            // Checked before storing: with a limit of 100 and 90 received, 10 more bytes are taken
            // and 11 are refused.
            if (std::ssize(data) > maxBytes - received) throw Error("the file is longer than it should be");
            Store(data);
        } catch (const std::exception& problem) {
            error = problem.what();
            return Take::Refuse;
        }
        received += std::int64_t(data.size());
        std::lock_guard guard(calling);
        if (onProgress && !released) Log::Guard("download progress", [&] { onProgress(received); });
        return Take::All;
    }

    void Complete() {
        if (!file) file = File::Stream(Unfinished(), File::Mode::Create); // of an empty reply
        // Closed before the move, so that an error in writing the last data keeps the file from
        // getting its final name.
        file.Close();
        File::Move(Unfinished(), path);
    }

    void OnEnd() override {
        // An earlier error, such as one from storing, is kept rather than replaced by the status.
        if (error.empty() && !Wanted()) error = "HTTP error " + std::to_string(status);
        try {
            if (error.empty() && !path.empty()) Complete();
        } catch (const std::exception& problem) { // a full disk may tell only now
            error = problem.what();
        }
        if (!error.empty() && !path.empty()) {
            {
                // Ends the stream before the file is deleted, as Windows may refuse to delete a
                // file that is open.
                const auto closing = std::move(file);
            }
            Log::Guard("download", [&] { File::Delete(Unfinished()); });
        }
        failure = error;
        {
            std::lock_guard guard(calling);
            if (onEnd && !released) Log::Guard("download end", [&] { onEnd(failure); });
        }
        // Set last, when failure and the file are final. During onEnd the download therefore still
        // counts as busy: TakeBytes and ErrorText give nothing yet, and Start throws.
        ended.Set();
    }

    File::Stream file;
    std::int64_t received = 0;
};

void Download::Start(const std::string& address, const std::string& path) {
    if (Busy()) throw Error("a download is still running: " + task->address);
    task = std::make_shared<Task>();
    task->address = address;
    task->path = path;
    task->idleTimeout = timeout;
    task->maxBytes = maxBytes;
    task->onProgress = onProgress;
    task->onEnd = onEnd;
    task->Start();
}

// Moves the bytes out, so they can be taken once. While the task runs the result is empty, as it
// is still adding to them.
Bytes Download::TakeBytes() { return !task || Busy() ? Bytes() : std::move(task->bytes); }

bool Download::Busy() const { return task && !task->ended.IsSet(); }

bool Download::Wait(std::chrono::milliseconds time) const { return !task || task->ended.Wait(time); }

std::string Download::ErrorText() const { return !task || Busy() ? "" : task->failure; }

void Download::Cancel() {
    if (Busy()) task->Cancel();
}

void Download::Release() {
    const auto old = std::exchange(task, nullptr);
    if (!old) return;
    if (!old->ended.IsSet()) old->Cancel();
    // Waits for a callback that is running in another thread. Later ones see released under the
    // same lock, so none begins after this returns, and what they refer to may then go.
    std::lock_guard guard(old->calling);
    old->released = true;
}
} // namespace Engine
