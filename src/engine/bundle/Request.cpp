#include "engine/bundle/Request.h"
#include "engine/io/Log.h"
#include "engine/scene/App.h"
#include "engine/time/Time.h"
#include <deque>

namespace Engine::Background {
namespace {
constexpr double budget = 0.008; // seconds in a frame; when the game is advanced from outside, no time passes in one
Priority kept = Priority::BelowNormal;
std::deque<std::function<void()>> waiting;

void RunWaiting() {
    const double start = Time::PreciseReal();
    for (std::size_t most = waiting.size(); most > 0 && Time::PreciseReal() - start < budget; --most) {
        const auto work = std::move(waiting.front());
        waiting.pop_front();
        Log::Guard("background load", work);
    }
}

const App::Stage stage(App::Phase::Begin, RunWaiting);
} // namespace

Priority GetPriority() { return kept; }

void SetPriority(Priority priority) { kept = priority; }

void Run(std::function<void()> work) { waiting.push_back(std::move(work)); }
} // namespace Engine::Background
