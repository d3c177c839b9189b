#pragma once
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/text/Json.h"

namespace Game {
// Returns the record in a JSON file, or null if the file is missing, empty or damaged. Only the last is logged.
template <class T>
std::optional<T> ReadStoredJson(const std::string& path) {
    std::optional<T> record;
    if (Engine::File::Exists(path))
        Engine::Log::Guard(path, [&] { record = Engine::Json::Read<T>(Engine::File::ReadText(path)); });
    return record;
}
} // namespace Game
