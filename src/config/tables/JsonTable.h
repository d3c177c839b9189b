#pragma once
#include "core/Logger.h"
#include "engine/io/Log.h"
#include "engine/text/Json.h"
#include <string>
#include <string_view>

// Tables whose file is a JSON object with a member for each entry.
namespace Game::JsonTable {
// The object; absent, with a log line, when there is none or the text is broken.
Engine::Json::Node Load(std::string_view path);
Engine::Json::Node Parse(std::string_view text, std::string_view path);

// Calls read(name, value) for each member. An error costs that entry alone, and is logged with its place.
template <class Read>
void ForEach(const Engine::Json::Node& table, std::string_view path, Read read) {
    for (const auto& [name, value] : table.Fields())
        Engine::Log::Guard(std::string(path) + ": " + name, [&] { read(name, value); });
}
} // namespace Game::JsonTable
