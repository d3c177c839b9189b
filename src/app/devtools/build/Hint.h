#pragma once
#include "engine/io/Log.h"
#include "engine/text/Text.h"

namespace Game {
// Tells authors what looks like a slip, though the game may play it well. Only a Logger::Error refuses the content.
//
//     Hint("{0}:{1}: nothing reads \"{2}\"", file, line, name);
template <class... T>
void Hint(std::string_view text, const T&... arguments) {
    Engine::Log::Hint(Engine::Text::Format(text, arguments...));
}
} // namespace Game
