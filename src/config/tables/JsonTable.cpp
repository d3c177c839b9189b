/*
 * Reads a JSON table in two steps, Load for the text and Parse for the tree. Only an object is
 * passed on; any other outcome gives an empty Node.
 */
#include "config/tables/JsonTable.h"
#include "core/TableText.h"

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
    // Guard has already logged a parse that threw, so this message is for valid JSON of another
    // kind, such as [1].
    if (read) Logger::Error("Parse failed: {0}", path);
    return {};
}
} // namespace Game::JsonTable
