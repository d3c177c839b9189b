/*
 * Reads files that hold one JSON object and walks its members, so that an exception from one
 * member is logged and the next still gets its turn. Fill passes its path through Load and Parse
 * to ForEach, which runs ReadEntry around the reading of a member. Line numbers for messages are
 * worked out after a failure: LineOf loads the text again and searches it for the quoted names.
 */
#include "game/config/tables/JsonTable.h"
#include "core/text/TableText.h"
#include "engine/text/Text.h"
#include "game/config/tables/TableChecks.h"
#include <algorithm>

namespace Game::JsonTable {
// Returns the index behind the next `"name":`, or npos.
static std::size_t FindMember(std::string_view text, std::string_view name, std::size_t from) {
    const std::string quoted = Engine::Text::Format("\"{0}\"", name);
    // A match with no colon behind it is a string value, so the search goes on: for a in {"b":
    // "a", "a": 1} the first "a" is passed over.
    for (std::size_t at = text.find(quoted, from); at != text.npos; at = text.find(quoted, at + 1)) {
        const std::size_t next = text.find_first_not_of(" \t\r\n", at + quoted.size());
        if (next != text.npos && text[next] == ':') return next;
    }
    return text.npos;
}

std::string LineOf(std::string_view path, std::initializer_list<std::string_view> names) {
    const std::string text = TableText::Load(path);
    std::size_t at = 0;
    // A search starts at the colon of the name before it, so {"Beam", "Weapon"} finds the first
    // Weapon behind Beam. Once a name is missing, npos stays.
    for (const std::string_view name : names)
        if (at != text.npos) at = FindMember(text, name, at);
    if (text.empty() || at == text.npos) return "";
    return Engine::Text::Format(":{0}", 1 + std::count(text.begin(), text.begin() + std::ptrdiff_t(at), '\n'));
}

Engine::Json::Node Load(std::string_view path) {
    const std::string text = TableText::Load(path);
    if (!text.empty()) return Parse(text, path);
    Logger::Error("Load failed: {0}", path);
    return {};
}

Engine::Json::Node Parse(std::string_view text, std::string_view path) {
    Engine::Json::Node table;
    const bool read = Engine::Log::Guard(path, [&] { table = Engine::Json::Parse(text); });
    if (table.Is(Engine::Json::Kind::Object)) return table;
    // Text that parses, but to a list or a number, is told here; when Guard returns false, no line
    // is added.
    if (read) Logger::Error("Parse failed: {0}", path);
    return {};
}

void ReadEntry(std::string_view path, std::string_view name, const std::function<void()>& read) {
    try {
        read();
    } catch (const std::exception& error) {
        // "Skill/Json/MagicTb.json: Beam" splits into the file and the outer name Beam. Without ":
        // " the whole path is the file, and the min calls keep substr from throwing.
        const std::size_t fileEnd = std::min(path.find(": "), path.size());
        const std::string_view file = path.substr(0, fileEnd);
        const std::string_view outer = path.substr(std::min(fileEnd + 2, path.size()));
        const std::string line = outer.empty() ? LineOf(file, {name}) : LineOf(file, {outer, name});
        Logger::Error("{0}{1}{2}: {3}: {4}", file, line, path.substr(fileEnd), name, error.what());
    }
}

void ForEach(const Engine::Json::Node& table, std::string_view path,
             const std::function<void(const std::string&, const Engine::Json::Node&)>& read) {
    for (const auto& [name, value] : table.Fields()) ReadEntry(path, name, [&] { read(name, value); });
}

void Fill(std::string_view path, const Engine::Type& type, void* record) {
    // With references, members of members that mean nothing are told, too.
    std::optional<Engine::Json::References> references;
    if (TableChecks::areOn)
        references.emplace([](std::string_view name, const Engine::Type&) -> Engine::Ref<Engine::Object> {
            throw Engine::Error("nothing can be referred to here: \"" + std::string(name) + "\"");
        });
    // Fields without a member in the file are left as they are. A throw in here costs one member,
    // since ReadEntry catches it.
    ForEach(Load(path), path, [&](const std::string& name, const Engine::Json::Node& value) {
        const Engine::Field* field = type.FindField(name);
        if (field)
            Engine::Json::ReadInto(value, field->type(), field->At(record));
        else if (TableChecks::areOn)
            throw Engine::Error("there is no such setting");
    });
}
} // namespace Game::JsonTable
