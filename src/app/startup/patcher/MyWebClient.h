#pragma once
#include "engine/net/Download.h"
#include <atomic>

namespace Game::Update {
// Downloads one file after another for a worker thread.
//
//     client.Begin(url, path);
//     while (!client.WaitEnd(100ms))
//         if (client.IsTimeout() || Worker::Stopping()) client.Cancel();
//     if (!client.errorMsg().empty()) …
class MyWebClient {
  public:
    // How long a download may go without a byte; the updaters' requests on the main thread follow it, too.
    static inline std::chrono::milliseconds timeout{7'000};
    // How long a manifest, a signed list or an answer may take in all. A server that sends a byte now and then would
    // hold up the start for ever.
    static inline std::chrono::milliseconds replyTimeout{180'000};

    // Gets the bytes received so far, on another thread. Set it before Begin.
    std::function<void(std::int64_t)> pDownloadProgress;

    // Starts a download, which fails beyond `maxBytes`. The file appears once it is complete; its folder must exist.
    void Begin(const std::string& url, const std::string& path, std::int64_t maxBytes = INT64_MAX);

    bool IsEnd() const { return !download.Busy(); }

    // Returns IsEnd() as soon as it is true, and at the latest after `time` or when the worker is asked to stop.
    bool WaitEnd(std::chrono::milliseconds time) const { return download.Wait(time); }

    bool IsTimeout() const { return Clock::now() - lastCheckTime.load() >= timeout; }

    // The download ends soon, with an error.
    void Cancel() { download.Cancel(); }

    // Returns why the last download failed; empty while it runs and after a success.
    std::string errorMsg() const { return download.ErrorText(); }

  private:
    using Clock = std::chrono::steady_clock;

    std::atomic<Clock::time_point> lastCheckTime; // of the start or the last bytes
    Engine::Download download;
};
} // namespace Game::Update
