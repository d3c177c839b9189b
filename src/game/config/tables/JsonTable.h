#pragma once
#include "core/Logger.h"
#include "engine/io/Log.h"
#include "engine/reflect/Type.h"
#include "engine/text/Json.h"
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

// Tables whose file is a JSON object with a member for each entry.
namespace Game::JsonTable {
// The object; absent, with a log line, when there is none or the text is broken.
Engine::Json::Node Load(std::string_view path);
Engine::Json::Node Parse(std::string_view text, std::string_view path);

// Returns ":12" if an entry stands in line 12 of a file, or nothing if it isn't found. The names lead to it from the
// outermost entry: {"Beam", "Weapon"}.
std::string LineOf(std::string_view path, std::initializer_list<std::string_view> names);

// Runs the reading of one entry. An error is logged with file, line and name, and goes no further. The path of an entry
// within another one names that, too: "Skill/Json/MagicTb.json: Beam".
void ReadEntry(std::string_view path, std::string_view name, const std::function<void()>& read);

// Calls read(name, value) for each member, as ReadEntry does.
void ForEach(const Engine::Json::Node& table, std::string_view path,
             const std::function<void(const std::string& name, const Engine::Json::Node& value)>& read);

// Fills a described record from a file that has a member for each field. A field that can't be read keeps its value.
void Fill(std::string_view path, const Engine::Type& type, void* record);

template <class Record>
void Fill(std::string_view path, Record& record) {
    Fill(path, Engine::TypeOf<Record>(), &record);
}
} // namespace Game::JsonTable
