#pragma once
#include <string_view>

namespace Engine {
// Turns endless recursion through events and messages into one logged error instead of a crash:
//
//     const CallDepth depth("an event");
//     if (depth.IsExceeded()) return;
//
// Once the limit is hit, every nested call is refused until the outermost one has returned. Otherwise two listeners
// that both raise their event again would run 2^MaxDepth times.
class CallDepth {
  public:
    static constexpr int MaxDepth = 48; // stays below Lua's own limit of nested C calls

    // `what` names the kind of call in the error message.
    explicit CallDepth(std::string_view what) {
        if (++depth > MaxDepth && !exceeded) Report(what);
    }

    CallDepth(const CallDepth&) = delete;
    CallDepth& operator=(const CallDepth&) = delete;

    ~CallDepth() {
        if (--depth == 0) exceeded = false;
    }

    bool IsExceeded() const { return exceeded; }

  private:
    static void Report(std::string_view what);

    static inline thread_local int depth = 0;
    static inline thread_local bool exceeded = false;
};
} // namespace Engine
