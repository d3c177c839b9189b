#pragma once
#include "core/Logger.h"
#include "engine/io/LogListener.h"

namespace Game {
// Logs at error level although nothing has failed, so that the line is kept at every log level. Neither a test nor a
// run of the sample game fails for it.
template <class... T>
void LogAlways(std::string_view text, const T&... arguments) {
    if (Logger::GetLevel() >= static_cast<int>(Logger::Level::Error))
        Engine::Log::LogAlways(Engine::Text::Format(text, arguments...));
}
} // namespace Game
