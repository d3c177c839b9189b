#include "game/config/tables/JsonTable.h"
#include "core/text/TableText.h"

namespace Game::JsonTable {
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
    if (read) Logger::Error("Parse failed: {0}", path);
    return {};
}

void ReadEntry(std::string_view path, std::string_view name, const std::function<void()>& read) {
    try {
        read();
    } catch (const std::exception& error) {
        Logger::Error("{0}: {1}: {2}", path, name, error.what());
    }
}

void ForEach(const Engine::Json::Node& table, std::string_view path,
             const std::function<void(const std::string&, const Engine::Json::Node&)>& read) {
    for (const auto& [name, value] : table.Fields()) ReadEntry(path, name, [&] { read(name, value); });
}

void Fill(std::string_view path, const Engine::Type& type, void* record) {
    ForEach(Load(path), path, [&](const std::string& name, const Engine::Json::Node& value) {
        const Engine::Field* field = type.FindField(name);
        if (field) Engine::Json::ReadInto(value, field->type(), field->At(record));
    });
}
} // namespace Game::JsonTable
