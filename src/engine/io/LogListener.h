#pragma once
#include "engine/io/Log.h"
#include "engine/reflect/Describe.h"
#include <functional>
#include <memory>
#include <string>

namespace Engine::Log {
DESCRIBE_ENUM(Kind, Error, Assert, Warning, Log, Exception)

enum class Hears { EveryThread, MainThread };

struct ListenerEntry;

// Gets every entry while it lives, on the thread that wrote it. It may log, and is then entered again. Its end waits
// for calls that still run on other threads, so hold no lock then that the function takes.
class Listener {
  public:
    using Function = std::function<void(std::string_view text, std::string_view stackTrace, Kind kind)>;

    Listener() = default;
    explicit Listener(Function function, Hears hears = Hears::EveryThread);
    Listener(Listener&&) = default;
    Listener& operator=(Listener&& other);

    ~Listener() { Remove(); }

    void Remove();

  private:
    std::shared_ptr<ListenerEntry> entry;
};

// Writes an entry of the kind Error that reports no failure.
void LogAlways(std::string_view text);
// For listeners: returns true if the entry that they are hearing reports a failure.
bool IsFailure(Kind kind);
// For listeners and print filters: returns true if this entry is a hint, which is of the kind Log.
bool IsHint();

// Writes an entry of the kind Log that is printed whatever the filter says, as a script's `print` does.
void Say(std::string_view text);

// Only entries for which the function returns true are printed from now on. Listeners still hear all.
void SetPrintFilter(bool (*isPrinted)(Kind kind));
// Each printed entry begins with what the function returns from now on. Any thread may call it.
void SetLineStart(std::string (*start)());

// The calling thread's functions, innermost first, one a line.
std::string StackTrace();

// Called for an error that nobody caught, on its own thread: it has ended a worker, or is about to end the program.
// There is one hook; a new one replaces it. The context is what the game last said about itself.
using CrashHook = std::function<void(const std::exception& error, const std::string& context)>;
void SetCrashHook(CrashHook hook);
void SetCrashContext(std::string context);
void ReportCrash() noexcept; // called inside a catch block, after logging
} // namespace Engine::Log
