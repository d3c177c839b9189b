#include "engine/io/Post.h"
#include "engine/io/Log.h"
#include <mutex>
#include <thread>
#include <vector>

namespace Engine::App {
static const std::thread::id mainThread = std::this_thread::get_id();
static std::mutex lock;
static std::vector<std::function<void()>> posted;

void Post(std::function<void()> work) {
    std::lock_guard guard(lock);
    posted.push_back(std::move(work));
}

void RunPosted() {
    std::vector<std::function<void()>> due;
    {
        std::lock_guard guard(lock);
        due.swap(posted);
    }
    for (auto& work : due) Log::Guard("posted work", work);
}

bool IsMainThread() { return std::this_thread::get_id() == mainThread; }
} // namespace Engine::App
