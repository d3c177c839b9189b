#pragma once
#include <exception>
#include <string_view>

// The engine's own log. It works before the game's logger starts and takes entries from any thread. Code that wants to
// hear them uses a Log::Listener (engine/io/LogListener.h).
namespace Engine::Log {
enum class Kind : int { Error, Assert, Warning, Log, Exception };

void Write(Kind kind, std::string_view text);
void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);
// Tells authors what looks like a slip in their content, though it may be meant. It reports no failure.
void Hint(std::string_view text);
void Exception(const std::exception& error) noexcept;
// Called inside a catch block: logs the error being handled, with the place where it was caught.
void Exception(std::string_view place) noexcept;

// Runs a callback at a boundary between the engine and the game: an error that leaves it is logged, and goes no
// further. Returns whether it ran to its end.
template <class Function>
bool Guard(std::string_view place, Function&& function) noexcept {
    try {
        function();
        return true;
    } catch (...) {
        Exception(place);
        return false;
    }
}
} // namespace Engine::Log
