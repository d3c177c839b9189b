#pragma once
#include "core/Logger.h"

// What a peer sends must not fill the log, nor take the step's time by being logged.
namespace Online {
// Returns true if there is room for another line about a peer's input: a hundred at once, then a few each second.
bool MayComplain();

template <class... T>
void Complain(std::string_view text, const T&... arguments) {
    if (MayComplain()) Game::Logger::Error(text, arguments...);
}
} // namespace Online
