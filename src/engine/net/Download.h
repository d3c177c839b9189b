#pragma once
#include "engine/io/Bytes.h"
#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace Engine {
// Downloads an address straight into a file, for use on any one thread. The file appears under its name once it is
// complete; after a failure it is as it was before.
class Download {
  public:
    // They run on another thread, never after Release or the destructor.
    std::function<void(std::int64_t received)> onProgress;
    std::function<void(const std::string& error)> onEnd; // empty when it worked
    std::chrono::milliseconds timeout{0};                // counts only while no bytes come; 0 means no limit
    std::int64_t maxBytes = INT64_MAX;                   // a longer file is an error

    Download() = default;
    Download(const Download&) = delete;

    ~Download() { Release(); }

    // Again for the next file, once this one is over. What is set above holds from the next start on.
    void Start(const std::string& address, const std::string& path);

    // The same without a file: TakeBytes returns what has come, once it is over.
    void StartInMemory(const std::string& address) { Start(address, ""); }

    Bytes TakeBytes();
    bool Busy() const;
    // Returns true as soon as it isn't busy; false after `time`, or when the waiting worker is asked to stop.
    bool Wait(std::chrono::milliseconds time) const;
    std::string ErrorText() const; // of the last one; empty while it runs and when it worked
    void Cancel();                 // it ends soon, with an error
    void Release();                // cancels it and forgets it. Hold no lock that the callbacks take.

  private:
    class Task;
    std::shared_ptr<Task> task;
};
} // namespace Engine
