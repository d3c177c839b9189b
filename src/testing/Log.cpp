/*
 * Collects what the engine logs during a test and turns unexpected errors into failures. A
 * listener appends each message to one shared Watch, from whatever thread logs. The Take functions
 * remove entries from it, so what a test has taken isn't judged at the end. EndLogWatch holds the
 * remaining errors against the demanded and the allowed texts.
 */
#include "testing/Log.h"
#include "engine/io/LogListener.h"
#include <gtest/gtest.h>
#include <mutex>

namespace Testing {
namespace {
struct Entry {
    std::string text;
    bool isError;
};

// The listener and Take hold the lock for `entries`. The expected texts are used without it, so
// ExpectError and AllowError belong on the test's own thread.
struct Watch {
    std::mutex lock;
    std::vector<Entry> entries;
    std::vector<std::string> demanded;
    std::vector<std::string> allowed;
    Engine::Log::Listener listener;
};

Watch& TheWatch() {
    static Watch& watch = *new Watch; // worker threads may log while statics are destroyed
    return watch;
}

std::vector<std::string> Take(bool onlyErrors) {
    Watch& watch = TheWatch();
    const std::lock_guard guard(watch.lock);
    std::vector<std::string> texts;
    std::erase_if(watch.entries, [&](const Entry& entry) {
        // Other messages stay in the list, so a later TakeLog still returns them.
        if (onlyErrors && !entry.isError) return false;
        texts.push_back(entry.text);
        return true;
    });
    return texts;
}

bool Contains(const std::string& text, const std::string& part) { return text.find(part) != std::string::npos; }
} // namespace

void ExpectError(std::string text) {
    TheWatch().demanded.push_back(text);
    // A demanded error must be allowed too, or it would count as unexpected once it came.
    AllowError(std::move(text));
}

void AllowError(std::string text) { TheWatch().allowed.push_back(std::move(text)); }

std::vector<std::string> TakeErrors() { return Take(/*onlyErrors=*/true); }

std::vector<std::string> TakeLog() { return Take(/*onlyErrors=*/false); }

void BeginLogWatch() {
    using Engine::Log::Kind;
    TheWatch().listener = Engine::Log::Listener([](std::string_view text, std::string_view, Kind kind) {
        const std::lock_guard guard(TheWatch().lock);
        TheWatch().entries.push_back({std::string(text), Engine::Log::IsFailure(kind)});
    });
}

void EndLogWatch() {
    Watch& watch = TheWatch();
    watch.listener.Remove();
    std::vector<std::string> errors = TakeErrors();
    // Drops the warnings and plain lines that TakeErrors left, so the next test doesn't find them.
    watch.entries.clear();

    // Comes before the allowed texts, which erase the very errors that are looked for here. The
    // exchange empties the list for the next test.
    for (const std::string& text : std::exchange(watch.demanded, {})) {
        if (std::ranges::none_of(errors, [&](const std::string& error) { return Contains(error, text); }))
            ADD_FAILURE() << "An expected error was not logged: " << text;
    }

    // One text can clear several errors: "no table" removes both "no table row 7" and "no table
    // row 8".
    for (const std::string& text : std::exchange(watch.allowed, {}))
        std::erase_if(errors, [&](const std::string& error) { return Contains(error, text); });
    if (errors.empty()) return;

    constexpr std::size_t MaxShown = 6;
    testing::Message shown;
    // Of nine errors, six are shown, while the message still counts nine.
    for (std::size_t i = 0; i < std::min(errors.size(), MaxShown); ++i) shown << "\n  unexpected: " << errors[i];
    ADD_FAILURE() << errors.size() << " error(s) logged; mend the cause or call Testing::ExpectError." << shown;
}
} // namespace Testing
