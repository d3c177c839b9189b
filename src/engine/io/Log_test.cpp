/*
 * Drives the log through its public functions and checks what listeners and the crash hook get to
 * hear. The listeners are local objects that collect entries into local variables, so what they
 * heard can be compared in order. Errors that a test provokes on purpose are named to the test
 * helpers before they are logged.
 */
#include "engine/Error.h"
#include "engine/io/LogListener.h"
#include "engine/io/Worker.h"
#include "testing/Log.h"
#include <atomic>
#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

TEST(Log, ListenersGetEveryEntryWithKindAndTrace) {
    Testing::ExpectError("a");
    Testing::ExpectError("b");
    Testing::ExpectError("e: f");
    std::vector<std::string> all, main;
    Log::Listener everyThread([&](std::string_view text, std::string_view trace, Log::Kind kind) {
        all.push_back(std::to_string(int(kind)) + std::string(text));
        // The trace is taken on the thread that writes, so the entry from the worker shows the
        // worker's own run function.
        if (text == "c") EXPECT_THAT(trace, HasSubstr("Engine::WorkerThread::Run"));
        EXPECT_THAT(trace, Not(HasSubstr("Engine::Log::")));
    });
    Log::Listener mainThread([&](std::string_view text, auto, auto) { main.emplace_back(text); },
                             Log::Hears::MainThread);
    Log::Error("a");
    Log::Write(Log::Kind::Assert, "b");
    // Joined before the next entry, so "c" has a fixed place in the order and two threads never
    // push into `all` at once.
    Worker("logs", [] { Log::Warning("c"); }).Join();
    Log::Info("d");
    Log::Guard("e", [] { throw Error("f"); });
    // The digit is the number of the kind, from Error = 0 to Exception = 4. Guard joins its place
    // and the error's text, which gives "4e: f".
    EXPECT_THAT(all, ElementsAre("0a", "1b", "2c", "3d", "4e: f"));
    EXPECT_THAT(main, ElementsAre("a", "b", "d", "e: f"));
    everyThread.Remove();
    Log::Info("g");
    EXPECT_EQ(all.size(), 5u);
}

TEST(Log, HintIsNoFailure) {
    std::vector<std::string> hints;
    Log::Listener listener([&](std::string_view text, auto, Log::Kind kind) {
        // This nested entry is no hint and clears the thread's mark while it is written. Write
        // then restores the mark, or the next line would miss the outer hint.
        if (text == "did you mean this?") Log::Info("an entry of the listener's own");
        if (Log::IsHint() && !Log::IsFailure(kind)) hints.emplace_back(text);
    });
    Log::Hint("did you mean this?");
    Log::Info("something else");
    EXPECT_THAT(hints, ElementsAre("did you mean this?"));
}

TEST(Log, ListenersMayLogFailAndRemoveThemselves) {
    Testing::ExpectError("expected");
    std::vector<std::string> heard;
    Log::Listener logs([&](std::string_view text, auto, auto) {
        heard.emplace_back(text);
        if (text == "first") Log::Info("second");
    });
    Log::Listener once([&](std::string_view, auto, auto) {
        // Remove doesn't count the call that it is made from, or it would wait for itself forever.
        // The error thrown afterwards is still caught and logged.
        once.Remove();
        throw Error("expected");
    });
    Log::Info("first");
    // `logs` comes first and writes "second" before `once` has heard "first". So `once` removes
    // itself and fails inside the nested entry, and is skipped when the outer one gets to it.
    EXPECT_THAT(heard, ElementsAre("first", "second", "log listener: expected"));
}

TEST(Log, ListenersComeAndGoWhileOthersLog) {
    std::atomic<bool> end = false;
    auto log = [&] {
        while (!end) Log::Info("");
    };
    Worker first("first", log), second("second", log);
    for (int i = 0; i < 200; ++i) {
        auto heard = std::make_unique<std::atomic<int>>(0);
        // Both workers may be inside this function at the same time, hence the atomic counter.
        Log::Listener listener([&](auto, auto, auto) { ++*heard; });
        while (!*heard) std::this_thread::yield();
        listener.Remove();
        heard.reset(); // no call may come after
    }
    end = true;
}

TEST(Log, CrashHookHearsWhatNobodyCaught) {
    Testing::ExpectError("boom");
    Testing::AllowError("context: map 3");
    std::string crash;
    Log::SetCrashContext("map 3");
    Log::SetCrashHook([&](const std::exception& error, const std::string& context) {
        crash = std::string(error.what()) + " in " + context;
    });
    Worker("fails", [] { throw Error("boom"); }).Join();
    EXPECT_EQ(crash, "boom in map 3");

    Log::SetCrashHook([](const std::exception& error, auto&) { std::fprintf(stderr, "hook: %s\n", error.what()); });
    auto fail = [] { throw Error("bang"); };
    // An error that leaves a noexcept function ends the program, so this runs in a child process,
    // where only stderr can show what the hook heard. The pattern leaves room for lines in
    // between, such as the context.
    EXPECT_DEATH([&]() noexcept { fail(); }(), "nobody caught: bang\n(.|\n)*hook: bang");
}
