/*
 * Runs named threads that are asked to stop rather than killed, and a pool for short tasks. Start
 * registers a WorkerThread in a global list and launches it; its Run publishes the stop token to
 * the thread, does the work and marks the end, for which Join waits. Worker is a handle on that
 * shared state, so a thread can outlive it. Signal and the pool wait with the calling thread's
 * token, which is how a stop wakes them. At exit EndThreads stops and joins what the list still
 * holds.
 */
#include "engine/io/Worker.h"
#include "engine/Error.h"
#include "engine/io/LogListener.h"
#include "engine/io/Settings.h"
#include <cstdio>
#include <cstdlib>
#include <deque>
#include <pthread.h>
#include <sys/resource.h>
#include <system_error>
#include <thread>
#include <unistd.h>
#include <vector>

namespace Engine {
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// Empty on threads that Run didn't start, where a stop is never requested. It also tells a worker
// from others: Join compares tokens to see whether it runs on the very thread it would wait for.
static thread_local std::stop_token stopOfThisThread;

struct WorkerThread {
    std::string name;
    std::stop_source stop;
    std::mutex lock; // guards what follows
    std::condition_variable ended;
    // True even before the thread runs, so an early Join waits for it.
    bool running = true;
    pid_t id = 0; // 0 until the thread runs
    Worker::Priority priority = Worker::Priority::Normal;
    std::thread handle;

    void ApplyPriority() const {
        static constexpr int niceness[] = {19, 5, 0, -10};
        // On Linux this call takes a thread's id and changes just that thread. After the end the
        // system may give the id to another thread, hence the check of running.
        if (id && running) setpriority(PRIO_PROCESS, id_t(id), niceness[int(priority)]);
    }

    void Run(std::function<void()>& work) {
        stopOfThisThread = stop.get_token();
        // Linux takes at most 15 bytes and refuses longer names altogether.
        pthread_setname_np(pthread_self(), name.substr(0, 15).c_str());
        {
            std::lock_guard guard(lock);
            id = gettid();
            // A priority set before the id was known had no effect yet.
            if (priority != Worker::Priority::Normal) ApplyPriority();
        }
        try {
            work();
        } catch (...) {
            Log::Exception(name);
            Log::ReportCrash();
        }
        Log::Guard(name, [&] { work = nullptr; }); // what it captured goes before the thread counts as ended
        std::lock_guard guard(lock);
        running = false;
        ended.notify_all();
    }

    // Returns whether the thread has ended in time.
    bool Join(Clock::time_point limit) {
        std::unique_lock guard(lock);
        if (!ended.wait_until(guard, limit, [&] { return !running; })) return false;
        // The thread takes this lock for the last time to clear running, so joining under it can't
        // block the two on each other. A second caller finds the handle already joined.
        if (handle.joinable()) handle.join();
        return true;
    }
};

namespace {
// Every thread that was started and not yet joined.
struct Threads {
    std::mutex lock;
    std::vector<std::shared_ptr<WorkerThread>> all;
    bool ending = false;
};

// Short tasks share threads, which wait a while for the next task. A task that blocks costs one more thread.
struct Pool {
    static constexpr std::size_t MaxThreads = 64;
    std::mutex lock;
    std::condition_variable_any changed;
    std::deque<std::function<void()>> tasks;
    std::size_t threads = 0, idle = 0;
};

// Never destroyed, since threads may outlive the program's other static objects.
Threads& threads = *new Threads;
Pool& pool = *new Pool;

// At the program's end. A thread that doesn't listen can't hold it up: the rest of the clean-up is skipped then, since
// it would destroy what that thread still uses.
void EndThreads(int status, void*) {
    std::vector<std::shared_ptr<WorkerThread>> all;
    {
        std::lock_guard guard(threads.lock);
        threads.ending = true;
        // Taken out so that the waiting below happens without the lock, which other threads may
        // need in Start.
        all.swap(threads.all);
    }
    for (auto& thread : all) thread->stop.request_stop();
    // One limit for all threads together, so many slow ones don't add up.
    const auto limit = Clock::now() + 2s;
    for (auto& thread : all) {
        // The program may be ended from a worker, which can't wait for itself.
        if (thread->stop.get_token() == stopOfThisThread || thread->Join(limit)) continue;
        Log::Warning("thread \"" + thread->name + "\" didn't stop when the program ended");
        // _exit runs no exit handlers and flushes no streams, so both are made up for here.
        Log::Guard("saving the settings", Settings::Save);
        std::fflush(nullptr);
        _exit(status);
    }
}

std::shared_ptr<WorkerThread> Start(std::string name, std::function<void()> work) {
    [[maybe_unused]] static const int once = on_exit(EndThreads, nullptr);
    auto thread = std::make_shared<WorkerThread>();
    thread->name = std::move(name);

    std::lock_guard guard(threads.lock);
    // The default time point is long past, so this only joins threads that have already ended.
    std::erase_if(threads.all, [](auto& old) { return old->Join({}); });
    if (threads.ending) {
        // Too late to start: the caller gets a thread that counts as ended, and the work never
        // runs.
        thread->running = false;
        return thread;
    }
    threads.all.push_back(thread);
    // Run needs this lock before it does the work, so the thread can't end, nor can another one
    // join it, before the handle is stored.
    std::lock_guard threadGuard(thread->lock);
    try {
        thread->handle = std::thread([thread, work = std::move(work)]() mutable { thread->Run(work); });
    } catch (const std::system_error& error) {
        threads.all.pop_back();
        throw Error("can't start thread \"" + thread->name + "\": " + error.what());
    }
    return thread;
}

void ServePool() {
    std::unique_lock guard(pool.lock);
    for (;;) {
        ++pool.idle;
        // Returns on a task, on a stop or after ten seconds. With no task by then the thread
        // leaves the pool; on a stop it leaves even if tasks are queued.
        pool.changed.wait_for(guard, Worker::Token(), 10s, [] { return !pool.tasks.empty(); });
        --pool.idle;
        if (pool.tasks.empty() || Worker::Stopping()) break;
        auto task = std::move(pool.tasks.front());
        pool.tasks.pop_front();
        guard.unlock();
        Log::Guard("pool task", task);
        // Destroying what the task captured may run arbitrary code, so it happens before the
        // pool's lock is taken again.
        Log::Guard("pool task", [&] { task = nullptr; });
        guard.lock();
    }
    --pool.threads;
}
} // namespace

Worker::Worker(std::string name, std::function<void()> work) : thread(Start(std::move(name), std::move(work))) {}

Worker& Worker::operator=(Worker&& other) {
    if (this == &other) return *this;
    Stop();
    Join();
    thread = std::move(other.thread);
    return *this;
}

Worker::~Worker() {
    Stop();
    Join();
}

void Worker::Stop() {
    if (thread) thread->stop.request_stop();
}

void Worker::Join() {
    if (thread && thread->stop.get_token() != stopOfThisThread) thread->Join(Clock::time_point::max());
}

// The list of threads still holds it, so it is asked to stop when the program ends.
void Worker::Release() { thread = nullptr; }

bool Worker::Running() const {
    if (!thread) return false;
    std::lock_guard guard(thread->lock);
    return thread->running;
}

void Worker::SetPriority(Priority priority) {
    if (!thread) return;
    std::lock_guard guard(thread->lock);
    thread->priority = priority;
    thread->ApplyPriority();
}

void Worker::Run(std::function<void()> task) {
    std::lock_guard guard(pool.lock);
    // Each queued task already claims an idle thread. With 2 idle and 1 queued none is started;
    // with 2 queued the new task needs another. At 64 threads it waits its turn.
    if (pool.idle <= pool.tasks.size() && pool.threads < Pool::MaxThreads) {
        Start("pool", ServePool);
        ++pool.threads;
    }
    pool.tasks.push_back(std::move(task));
    pool.changed.notify_one();
}

std::stop_token Worker::Token() { return stopOfThisThread; }

bool Worker::Stopping() { return stopOfThisThread.stop_requested(); }

bool Worker::Sleep(std::chrono::milliseconds time) {
    // Nobody sets this signal, so only the time or a stop ends the wait.
    Signal never;
    never.Wait(time);
    return !Stopping();
}

void Signal::Set() {
    std::lock_guard guard(lock);
    set = true;
    // Notified under the lock, so a waiter that owns the Signal can't return and destroy it during
    // the call.
    changed.notify_all();
}

void Signal::Reset() {
    std::lock_guard guard(lock);
    set = false;
}

bool Signal::IsSet() const {
    std::lock_guard guard(lock);
    return set;
}

bool Signal::Wait() {
    std::unique_lock guard(lock);
    return changed.wait(guard, stopOfThisThread, [&] { return set; });
}

bool Signal::Wait(std::chrono::milliseconds time) {
    std::unique_lock guard(lock);
    return changed.wait_for(guard, stopOfThisThread, time, [&] { return set; });
}
} // namespace Engine
