#pragma once
#include <functional>
#include <memory>
#include <type_traits>

namespace Engine {
// A load that runs in a later frame, to its end whether or not anyone waits. A failed one is done as well, with null.
//     auto request = Bundle::OpenLater(file);
//     co_await request;
//     if (request->result) …
template <class Result>
struct Request {
    Result result{};
    bool done = false;

    bool Done() const { return done; }
};

// Loads run in the order in which they were asked for, as many in a frame as fit into a few milliseconds.
namespace Background {
enum class Priority { Low, BelowNormal, Normal, High };
Priority GetPriority(); // kept for those who set it
void SetPriority(Priority priority);

void Run(std::function<void()> work);

template <class Work>
auto Load(Work work) {
    auto request = std::make_shared<Request<std::invoke_result_t<Work&>>>();
    Run([request, work = std::move(work)]() mutable {
        struct End {
            bool& done;
            ~End() { done = true; } // also after an error
        } end{request->done};
        request->result = work();
    });
    return request;
}
} // namespace Background
} // namespace Engine
