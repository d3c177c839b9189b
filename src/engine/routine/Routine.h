#pragma once
#include "engine/Object.h"
#include <coroutine>
#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Work that runs over several frames:
//
//     Routine Girl::ShowTombstone(float delay) {
//         co_await Seconds(delay);
//         Object()->SetActive(false);
//     }
//     RoutineHandle run = girl->Start(girl->ShowTombstone(2.0f));
//
// Its arguments must be copies, since the caller's own are gone after the first wait. For the same reason a lambda
// that is a routine can't capture anything; the compiler refuses both. Only the object whose method it is may be a
// reference: its memory stays until the routine has finished, even when another component hosts the routine.
//
// It can wait for NextFrame(), Frames(n), Seconds(s) of game time, EndOfFrame(), Until(condition), another Routine (a
// part of this one: it stops along with it, and its error is thrown here), the handle of a started routine (whatever
// its end), and every request, tween or loading that has a method `bool Done() const`, given by value or in a
// pointer.
namespace Engine {
class Component;
class RoutineRun;

class [[nodiscard("a routine runs only when it is started or awaited")]] Routine {
  public:
    struct promise_type;
    using Frame = std::coroutine_handle<promise_type>;

    Routine() = default;

    Routine(const Routine& other) : frame(other.frame) { Hold(); }

    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}

    Routine& operator=(Routine other) noexcept {
        std::swap(frame, other.frame);
        return *this;
    }

    ~Routine() { Drop(); }

    explicit operator bool() const { return static_cast<bool>(frame); }

    struct promise_type {
        RoutineRun* run = nullptr;
        std::coroutine_handle<> outer; // the routine that waits for this one
        std::exception_ptr error;
        Pin self; // the object whose method this is
        int holders = 1;

        promise_type() = default;

        template <std::derived_from<Object> Self, class... Rest>
        explicit promise_type(Self& object, Rest&...) : self(object) {}

        Routine get_return_object() { return Routine(Frame::from_promise(*this)); }

        std::suspend_always initial_suspend() noexcept { return {}; }

        struct End {
            bool await_ready() noexcept { return false; }

            std::coroutine_handle<> await_suspend(Frame frame) noexcept;

            void await_resume() noexcept {}
        };

        End final_suspend() noexcept { return {}; }

        void unhandled_exception() { error = std::current_exception(); }

        void return_void() {}
        template <class Awaited>
        decltype(auto) await_transform(Awaited&& awaited);
    };

  private:
    friend class RoutineRun;

    explicit Routine(Frame f) : frame(f) {}

    void Hold() {
        if (frame) ++frame.promise().holders;
    }

    void Drop() {
        if (frame && --frame.promise().holders == 0) frame.destroy();
    }

    Frame frame;
};

enum class RoutineState : std::uint8_t { None, Running, Finished, Failed, Stopped };

// A started routine, which may be kept and asked for ever.
class RoutineHandle {
  public:
    RoutineHandle() = default;

    explicit RoutineHandle(RoutineRun* r) : run(r) { Hold(); }

    RoutineHandle(const RoutineHandle& other) : run(other.run) { Hold(); }

    RoutineHandle(RoutineHandle&& other) noexcept : run(std::exchange(other.run, nullptr)) {}

    RoutineHandle& operator=(RoutineHandle other) noexcept {
        std::swap(run, other.run);
        return *this;
    }

    ~RoutineHandle();
    RoutineState State() const;

    bool IsRunning() const { return State() == RoutineState::Running; }

    bool Done() const { return !IsRunning(); }

    void Stop(); // an ended one stays as it is

    RoutineRun* Run() const { return run; }

    bool operator==(const RoutineHandle&) const = default;

  private:
    void Hold() const;
    RoutineRun* run = nullptr;
};

// Starts a routine without a host: it runs until it has finished or stopped, across scene changes.
RoutineHandle Start(Routine routine);

struct Frames {
    int count;
};

struct ToNextFrame {};

inline ToNextFrame NextFrame() { return {}; }

struct Seconds {
    float seconds;

    explicit Seconds(float s) : seconds(s) {}
};

struct EndOfFrame {};

template <class Condition>
struct Until {
    Condition condition;

    explicit Until(Condition c) : condition(std::move(c)) {}
};

// One started routine. The awaiters below tell it what it waits for; the list in which it then waits holds it.
class RoutineRun {
  public:
    struct Waiter {
        std::coroutine_handle<> leaf; // the innermost routine
        RoutineRun* run;

        Waiter(std::coroutine_handle<> l, RoutineRun* r) : leaf(l), run(r) {}
    };

    using Ready = bool (*)(void* awaited);

    // By far the most frequent wait, so it is short: no call, and nothing to note in the run itself.
    void WaitForNextFrame(std::coroutine_handle<> leaf) { next.emplace_back(leaf, this); }

    void WaitFrames(std::coroutine_handle<> leaf, int count);
    void WaitSeconds(std::coroutine_handle<> leaf, float seconds);
    void WaitForEndOfFrame(std::coroutine_handle<> leaf);
    void WaitUntil(std::coroutine_handle<> leaf, Ready ready, void* awaited); // asked once a frame
    void WaitForEnd(std::coroutine_handle<> leaf, RoutineRun& other);
    void Over(); // the outermost routine has come to its end

    static RoutineHandle Begin(Routine routine, Ref<Component> host, std::string_view name);
    static void StopAll(const Component& host, std::string_view name = {}); // without a name, every one

    void Stop() { End(RoutineState::Stopped); }

    RoutineState State() const { return state; }

    void Hold() { ++holders; }

    void Drop() {
        if (--holders == 0) delete this;
    }

    static Routine::Frame FrameOf(const Routine& routine) { return routine.frame; }

    static void Claim(const Routine& routine, RoutineRun& run); // throws when it has been started before

  private:
    friend struct RoutineQueues;
    void Resume(std::coroutine_handle<> leaf);
    void End(RoutineState how);
    void Clear(); // frees what it holds and tells who waits for its end

    static std::vector<Waiter>& next;
    RoutineState state = RoutineState::Running;
    bool executing = false; // and has started or resumed another one meanwhile
    bool over = false;
    bool ending = false; // among those to clear
    int holders = 0;
    Routine routine;
    Ref<Component> host;
    std::string_view name;                        // the described method's, or empty
    std::unique_ptr<std::vector<Waiter>> waiting; // for the end of this one
};

inline std::coroutine_handle<> Routine::promise_type::End::await_suspend(Frame frame) noexcept {
    if (auto outer = frame.promise().outer) return outer;
    frame.promise().run->Over();
    return std::noop_coroutine();
}

inline void RoutineHandle::Hold() const {
    if (run) run->Hold();
}

inline RoutineHandle::~RoutineHandle() {
    if (run) run->Drop();
}

inline RoutineState RoutineHandle::State() const { return run ? run->State() : RoutineState::None; }

inline void RoutineHandle::Stop() {
    if (run) run->Stop();
}

namespace RoutineWaits {
template <class T>
struct Kept { // a variable of the routine's stays where it is, a temporary value moves in
    T value;
};

struct Base {
    RoutineRun* run;

    void await_resume() const noexcept {}
};

struct ForNextFrame : Base {
    bool await_ready() const { return false; }

    void await_suspend(std::coroutine_handle<> leaf) const { run->WaitForNextFrame(leaf); }
};

struct ForFrames : Base {
    int count;

    bool await_ready() const { return count <= 0; }

    void await_suspend(std::coroutine_handle<> leaf) const { run->WaitFrames(leaf, count); }
};

struct ForSeconds : Base {
    float seconds;

    bool await_ready() const { return false; }

    void await_suspend(std::coroutine_handle<> leaf) const { run->WaitSeconds(leaf, seconds); }
};

struct ForEndOfFrame : Base {
    bool await_ready() const { return false; }

    void await_suspend(std::coroutine_handle<> leaf) const { run->WaitForEndOfFrame(leaf); }
};

template <class Condition>
struct ForCondition : Base {
    Condition condition;
    std::exception_ptr error = nullptr; // thrown where the routine waits

    bool await_ready() { return condition(); }

    void await_suspend(std::coroutine_handle<> leaf) { run->WaitUntil(leaf, &IsReady, this); }

    void await_resume() const {
        if (error) std::rethrow_exception(error);
    }

    static bool IsReady(void* awaited) {
        auto* self = static_cast<ForCondition*>(awaited);
        try {
            return self->condition();
        } catch (...) {
            self->error = std::current_exception();
            return true;
        }
    }
};

struct ForHandle : Base {
    RoutineHandle handle;

    bool await_ready() const { return handle.Done(); }

    void await_suspend(std::coroutine_handle<> leaf) const { run->WaitForEnd(leaf, *handle.Run()); }

    RoutineState await_resume() const { return handle.State(); }
};

struct ForRoutine : Base {
    Routine inner;

    bool await_ready() const { return !inner; }

    std::coroutine_handle<> await_suspend(std::coroutine_handle<> outer) {
        RoutineRun::Claim(inner, *run);
        auto frame = RoutineRun::FrameOf(inner);
        frame.promise().outer = outer;
        return frame;
    }

    void await_resume() const {
        if (inner && RoutineRun::FrameOf(inner).promise().error)
            std::rethrow_exception(RoutineRun::FrameOf(inner).promise().error);
    }
};

// A request that is given in a pointer is kept by it; one that belongs to the engine may end.
template <class Pointer>
auto HoldOnTo(Pointer&& pointer) {
    using Plain = std::remove_cvref_t<Pointer>;
    if constexpr (std::is_pointer_v<Plain>)
        return Ref<std::remove_pointer_t<Plain>>(pointer);
    else
        return Plain(std::forward<Pointer>(pointer));
}

// Whether a routine may keep an argument of this type. `const T&` and `T&&` would refer to something of the caller's
// that is gone after the first wait, unless it can't be copied and so has a place of its own.
template <class Argument>
constexpr bool CanKeep() {
    using Plain = std::remove_cvref_t<Argument>;
    constexpr bool borrowed = std::is_reference_v<Argument> && (std::is_rvalue_reference_v<Argument> ||
                                                                std::is_const_v<std::remove_reference_t<Argument>>);
    if constexpr (borrowed && requires { sizeof(Plain); })
        return !std::is_copy_constructible_v<Plain> || std::is_empty_v<Plain>;
    else
        return true;
}

// A lambda's type is incomplete inside its body, so its captures are checked here: the compiler instantiates this
// function at the end of the source file. `Argument` is a reference for the lambda that is the routine.
template <class Argument>
void RefuseCaptures() {
    constexpr bool isLambda =
        std::string_view(__PRETTY_FUNCTION__).find("= const (lambda at ") != std::string_view::npos ||
        std::string_view(__PRETTY_FUNCTION__).find("= (lambda at ") != std::string_view::npos;
    if constexpr (std::is_reference_v<Argument> && isLambda)
        static_assert(std::is_empty_v<std::remove_cvref_t<Argument>>,
                      "A lambda that is a routine can't capture: its captures are gone after the first wait. Pass "
                      "them as arguments.");
}
} // namespace RoutineWaits

template <class Awaited>
decltype(auto) Routine::promise_type::await_transform(Awaited&& awaited) {
    using namespace RoutineWaits;
    using Plain = std::remove_cvref_t<Awaited>;
    if constexpr (std::is_same_v<Plain, ToNextFrame>)
        return ForNextFrame{{run}};
    else if constexpr (std::is_same_v<Plain, Frames>)
        return ForFrames{{run}, awaited.count};
    else if constexpr (std::is_same_v<Plain, Seconds>)
        return ForSeconds{{run}, awaited.seconds};
    else if constexpr (std::is_same_v<Plain, EndOfFrame>)
        return ForEndOfFrame{{run}};
    else if constexpr (std::is_same_v<Plain, Routine>)
        return ForRoutine{{run}, std::forward<Awaited>(awaited)};
    else if constexpr (std::is_same_v<Plain, RoutineHandle>)
        return ForHandle{{run}, awaited};
    else if constexpr (requires { awaited.condition(); })
        return ForCondition<decltype(awaited.condition)>{{run}, std::move(awaited.condition)};
    else if constexpr (requires { awaited.Done(); }) {
        auto done = [kept = Kept<Awaited>{std::forward<Awaited>(awaited)}]() -> bool { return kept.value.Done(); };
        return ForCondition<decltype(done)>{{run}, std::move(done)};
    } else {
        auto done = [kept = HoldOnTo(std::forward<Awaited>(awaited))]() -> bool { return !kept || kept->Done(); };
        return ForCondition<decltype(done)>{{run}, std::move(done)};
    }
}
} // namespace Engine

template <class... Arguments>
struct std::coroutine_traits<Engine::Routine, Arguments...> {
    static_assert((Engine::RoutineWaits::CanKeep<Arguments>() && ...),
                  "A routine takes its arguments by value: the caller's own are gone after the first wait.");
    static_assert(((&Engine::RoutineWaits::RefuseCaptures<Arguments> != nullptr) && ...));
    using promise_type = Engine::Routine::promise_type;
};
