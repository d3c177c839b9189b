/*
 * Holds a queue of functions that Post fills under a lock and RunPosted empties, and tells threads
 * apart.
 */
#include "engine/io/Post.h"
#include "engine/io/Log.h"
#include <mutex>
#include <thread>
#include <unistd.h>
#include <vector>

namespace Engine::App {
static const std::thread::id mainThread = std::this_thread::get_id();
static std::mutex lock;
static auto& posted = *new std::vector<std::function<void()>>; // never destroyed: threads may post until the very end

void Post(std::function<void()> work) {
    std::lock_guard guard(lock);
    posted.push_back(std::move(work));
}

void RunPosted() {
    std::vector<std::function<void()>> due;
    {
        std::lock_guard guard(lock);
        // Taken out under the lock but run without it, so work may itself call Post without a
        // deadlock.
        due.swap(posted);
    }
    // A function that throws is logged, and those after it still run.
    for (auto& work : due) Log::Guard("posted work", work);
}

bool IsMainThread() { return std::this_thread::get_id() == mainThread; }

int ThreadId() { return gettid(); }
} // namespace Engine::App
