#include "engine/io/Log.h"
#include "engine/Error.h"
#include "engine/io/Console.h"
#include "engine/io/LogListener.h"
#include "engine/io/Post.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <cstdlib>
#include <mutex>
#include <utility>
#include <vector>

namespace Engine::Log {
struct ListenerEntry {
    Listener::Function function;
    Hears hears;
    bool removed = false;
    int running = 0;
};

namespace {
struct State {
    std::mutex lock;
    std::condition_variable returned;
    std::vector<std::shared_ptr<ListenerEntry>> listeners;
    CrashHook crashHook;
    std::string crashContext;
};

// Never destroyed: other static objects may log to the very end.
State& Shared() {
    static State& state = *new State;
    return state;
}

// A listener that this thread is inside of. They are chained through the stack, since the log is written to the very
// end, when a thread's containers are gone.
struct Entered {
    const ListenerEntry* listener;
    const Entered* outer;
};

thread_local const Entered* entered = nullptr; // the innermost
thread_local bool isHarmless = false;          // the entry that this thread is writing
thread_local bool isNextHarmless = false;      // the one that it is about to write
thread_local bool isNextSaid = false;          // … is printed in any case
thread_local bool isHint = false;              // the entry that this thread is writing
thread_local bool isNextHint = false;          // the one that it is about to write

std::atomic<bool (*)(Kind)> printFilter = nullptr;
std::atomic<std::string (*)()> lineStart = nullptr;

void Print(Kind kind, std::string_view text) {
    const auto isPrinted = printFilter.load();
    if (!std::exchange(isNextSaid, false) && isPrinted && !isPrinted(kind)) return;

    static constexpr std::string_view prefixes[] = {"error: ", "assert: ", "warning: ", "", "exception: "};
    const auto start = lineStart.load();
    std::string line = start ? start() : "";
    if (isHint)
        line += "hint: ";
    else if (!isHarmless)
        line += prefixes[int(kind)];
    line.append(text).append("\n");
    App::WriteError(line);
}

void Call(ListenerEntry& listener, std::string_view text, const std::string& trace, Kind kind) {
    static thread_local bool failing = false;
    State& state = Shared();
    {
        std::lock_guard guard(state.lock);
        if (listener.removed) return;
        ++listener.running;
    }
    const Entered own{&listener, entered};
    entered = &own;
    try {
        listener.function(text, trace, kind);
    } catch (...) {
        // A listener that always fails hears of it once.
        if (!std::exchange(failing, true)) {
            Exception("log listener");
            failing = false;
        }
    }
    entered = own.outer;
    std::lock_guard guard(state.lock);
    --listener.running;
    state.returned.notify_all();
}

// Calls the function with the error being handled.
template <class Function>
void WithCurrent(Function&& function) {
    try {
        throw;
    } catch (const std::exception& error) {
        function(error);
    } catch (...) {
        function(Engine::Error("unknown error"));
    }
}

void Terminate() {
    static std::atomic<bool> again = false;
    if (std::current_exception() && !again.exchange(true)) {
        Exception("nobody caught");
        ReportCrash();
    }
    std::abort();
}

[[maybe_unused]] const auto previousTerminate = std::set_terminate(Terminate);
} // namespace

void Write(Kind kind, std::string_view text) {
    // A listener may log in turn, so the marks of the outer entry come back afterwards.
    const bool isOuterHarmless = std::exchange(isHarmless, std::exchange(isNextHarmless, false));
    const bool isOuterHint = std::exchange(isHint, std::exchange(isNextHint, false));
    Print(kind, text);
    std::vector<std::shared_ptr<ListenerEntry>> due;
    {
        std::lock_guard guard(Shared().lock);
        for (auto& listener : Shared().listeners)
            if (listener->hears == Hears::EveryThread || App::IsMainThread()) due.push_back(listener);
    }
    const std::string trace = due.empty() ? "" : StackTrace();
    for (auto& listener : due) Call(*listener, text, trace, kind);
    isHarmless = isOuterHarmless;
    isHint = isOuterHint;
}

void LogAlways(std::string_view text) {
    isNextHarmless = true;
    Error(text);
}

void Say(std::string_view text) {
    isNextSaid = true;
    Info(text);
}

void Hint(std::string_view text) {
    isNextHint = true;
    Info(text);
}

void SetPrintFilter(bool (*isPrinted)(Kind kind)) { printFilter = isPrinted; }

void SetLineStart(std::string (*start)()) { lineStart = start; }

bool IsHint() { return isHint; }

bool IsFailure(Kind kind) { return kind != Kind::Log && kind != Kind::Warning && !isHarmless; }

void Info(std::string_view text) { Write(Kind::Log, text); }

void Warning(std::string_view text) { Write(Kind::Warning, text); }

void Error(std::string_view text) { Write(Kind::Error, text); }

void Exception(const std::exception& error) noexcept { Write(Kind::Exception, Text::Of(error)); }

void Exception(std::string_view place) noexcept {
    WithCurrent([&](const std::exception& error) {
        const bool isOurs = dynamic_cast<const Engine::Error*>(&error); // whose text says it all, without its class
        Write(Kind::Exception, std::string(place) + ": " + (isOurs ? error.what() : Text::Of(error)));
    });
}

Listener::Listener(Function function, Hears hears)
    : entry(std::make_shared<ListenerEntry>(ListenerEntry{std::move(function), hears})) {
    std::lock_guard guard(Shared().lock);
    Shared().listeners.push_back(entry);
}

Listener& Listener::operator=(Listener&& other) {
    if (this == &other) return *this;
    Remove();
    entry = std::move(other.entry);
    return *this;
}

void Listener::Remove() {
    const auto old = std::exchange(entry, nullptr);
    if (!old) return;
    State& state = Shared();
    std::unique_lock guard(state.lock);
    old->removed = true;
    std::erase(state.listeners, old);
    int own = 0; // calls that this thread is inside of
    for (const Entered* call = entered; call; call = call->outer) own += call->listener == old.get();
    state.returned.wait(guard, [&] { return old->running == own; });
}

void SetCrashHook(CrashHook hook) {
    std::lock_guard guard(Shared().lock);
    Shared().crashHook = std::move(hook);
}

void SetCrashContext(std::string context) {
    std::lock_guard guard(Shared().lock);
    Shared().crashContext = std::move(context);
}

void ReportCrash() noexcept {
    std::unique_lock guard(Shared().lock);
    const CrashHook hook = Shared().crashHook;
    const std::string context = Shared().crashContext;
    guard.unlock();
    if (!context.empty()) Print(Kind::Error, "context: " + context);
    if (hook) WithCurrent([&](const std::exception& error) { Guard("crash hook", [&] { hook(error, context); }); });
}
} // namespace Engine::Log
