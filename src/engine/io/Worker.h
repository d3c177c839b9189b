#pragma once
#include <chrono>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <stop_token>
#include <string>

namespace Engine {
struct WorkerThread;

// A thread with a name. An error that leaves its work is logged and ends only this thread.
//
// No thread is killed: Stop asks, every wait of the engine on that thread (Sleep, Signal, transfers, sockets) then ends
// at once, and the work returns. A wait of one's own listens to Token():
//     std::stop_callback wake(Worker::Token(), [&] { socket.Close(); });
//
// Workers don't keep the program alive: when it ends, all of them are asked to stop and get a moment to do so.
class Worker {
  public:
    enum class Priority { Lowest, BelowNormal, Normal, Highest };

    Worker() = default;
    Worker(std::string name, std::function<void()> work); // starts at once
    Worker(Worker&&) = default;
    Worker& operator=(Worker&& other);
    ~Worker(); // stops and joins

    void Stop();    // asks, without waiting
    void Join();    // waits for the end, except on the worker itself. Hold no lock that the worker may take.
    void Release(); // lets the thread go on by itself; this object has none any more
    bool Running() const;

    explicit operator bool() const { return thread != nullptr; }

    void SetPriority(Priority priority); // from any thread; where the system refuses it, the thread goes on without

    // A short task on a shared pool of threads.
    static void Run(std::function<void()> task);

    // For the calling thread. The main thread and foreign threads are never asked to stop.
    static std::stop_token Token();
    static bool Stopping();
    static bool Sleep(std::chrono::milliseconds time); // returns false when it was cut short by a stop

  private:
    std::shared_ptr<WorkerThread> thread;
};

// A flag that threads wait for. It stays set until Reset.
class Signal {
  public:
    void Set();
    void Reset();
    bool IsSet() const;
    // They return whether the signal is set; not so after the time, or when the waiting worker is asked to stop.
    bool Wait();
    bool Wait(std::chrono::milliseconds time);

  private:
    mutable std::mutex lock;
    std::condition_variable_any changed;
    bool set = false;
};
} // namespace Engine
