// The tables that other subjects keep in GameConfig.
#include "core/Logger.h"
#include "core/text/TableText.h"
#include "engine/io/Log.h"
#include "engine/text/Text.h"
#include "game/config/GameConfig.h"
#include "game/config/tables/TabFile.h"
#include "game/maps/MapList.h"

namespace Game {
namespace {
// The outer key is the name of the record class.
template <class T>
using ByName = Engine::OrderedMap<std::string, T>;
ByName<GameConfig::Rows> configs;
ByName<GameConfig::MapRows> mapConfigs;
// By class name, then by file name without its folder.
ByName<ByName<std::vector<Engine::SharedObject>>> fileConfigs;

template <class... T>
void LogError(std::string_view text, const T&... arguments) {
    Engine::Log::Error(Engine::Text::Format(text, arguments...));
}

bool Has(std::string_view path, std::string_view part) { return path.find(part) != path.npos; }

// Gives "Assets/_Game/Setting/Feature/CameraShake.txt" for "Feature/CameraShake". A path that
// contains ".json" or ".bytes" gets no ending added.
std::string FullPath(std::string_view path) {
    const std::string full = "Assets/_Game/Setting/" + std::string(path);
    return Has(path, ".json") || Has(path, ".bytes") ? full : full + ".txt";
}

// The type is kept beside the untyped object because GameConfig::As compares it before casting; a
// row asked for as another class gives null.
Engine::SharedObject NewRow(const TabFile& table, const TabFile::Row& row, const Engine::Type& type) {
    Engine::SharedObject record{type.makeShared(), &type};
    table.Fill(row, type, record.object.get());
    return record;
}
} // namespace

// Backslashes are accepted here and turned into slashes, so "Npc\A" and "Npc/A" load the same
// text.
std::string GameConfig::LoadSetting(std::string_view path) {
    const std::string full = Engine::Text::Replace("Assets/_Game/Setting/" + std::string(path), "\\", "/");
    return LoadTextAsset(Has(full, ".json") ? full : full + ".txt");
}

std::string GameConfig::LoadTextAsset(std::string_view path) { return TableText::Load(path); }

// Rows that callers still share outlive this. Afterwards the Read methods load their files anew.
void GameConfig::Destroy() {
    configs.clear();
    mapConfigs.clear();
    fileConfigs.clear();
}

// The class name alone decides whether a file was read: a second path for the same class does
// nothing until ClearConfig or Destroy. Content passed in directly is always parsed and replaces
// the table.
void GameConfig::ReadTabFile(const Engine::Type& record, std::string_view pathOrContent, bool isContent) {
    if (!isContent && configs.contains(record.Name())) return;
    const std::string path = isContent ? "" : FullPath(pathOrContent);
    std::string text = isContent ? std::string(pathOrContent) : LoadTextAsset(path);
    // Nothing is stored for an empty text, so a former table stays and a later call tries again.
    if (text.empty()) return LogError("{0} is null ！！！！", pathOrContent);
    const TabFile table(std::move(text), path);
    Rows rows;
    for (const TabFile::Row& row : table.Rows()) {
        const Key key{table.Key(row)};
        if (rows.contains(key))
            LogError("加载配置{0}失败。 原因是{1}已经存在. 文件路径:{2} {3}行", record.Name(), key.value, path,
                     row.line);
        else
            rows[key] = NewRow(table, row, record);
    }
    // The rows are built aside and stored only when complete.
    setConfig(record.Name(), std::move(rows));
}

const GameConfig::Rows* GameConfig::getConfig(std::string_view className) { return configs.Find(className); }

void GameConfig::setConfig(std::string_view className, Rows rows) { configs[std::string(className)] = std::move(rows); }

void GameConfig::ClearConfig(std::string_view className) { configs.erase(className); }

// A class without a table and a table without the row give the same log and null.
const Engine::SharedObject* GameConfig::FindRow(std::string_view className, const Engine::Value& id) {
    const Rows* rows = getConfig(className);
    const Engine::SharedObject* row = rows ? rows->Find(Key{id}) : nullptr;
    if (!row) Logger::Error("can not find {0} in {1}.txt", id, className);
    return row;
}

void GameConfig::ReadMapTabFile(const Engine::Type& record, std::string_view path) {
    if (mapConfigs.contains(record.Name())) return;
    std::string text = LoadSetting(path);
    if (text.empty()) return LogError("{0} is null ！！！！", path);
    const TabFile table(std::move(text), path);
    // Created only after the text was found, so a failed load can be repeated.
    MapRows& rows = mapConfigs[std::string(record.Name())];
    for (const TabFile::Row& row : table.Rows()) {
        const auto chapter = Engine::Text::Try<int>(row.cells[0]);
        // A row with a single cell has no index; it is logged and skipped, and the rest is still
        // read.
        const auto index = row.cells.size() > 1 ? Engine::Text::Try<int>(row.cells[1]) : std::nullopt;
        if (!chapter || !index) {
            LogError("map Tab File Error: no chapter and index in {0}:{1}", path, row.line);
            continue;
        }
        // The third part is fixed at 0, so getMapItem finds a row only by an id that was made with
        // 0 there.
        const std::uint32_t id = MapList::GetMapId(*chapter, *index, 0);
        if (rows.contains(id))
            LogError("map Tab File Error: {0},{1},{2} already exists in the {3}. !", *chapter, *index, 0, path);
        else
            rows[id] = NewRow(table, row, record);
    }
}

const GameConfig::MapRows* GameConfig::getMapConfig(std::string_view className) { return mapConfigs.Find(className); }

void GameConfig::ReadConfigWithFileName(const Engine::Type& record, std::string_view folder, std::string_view file) {
    auto& files = fileConfigs[std::string(record.Name())];
    if (files.contains(file)) return; // also when it couldn't be read
    // The empty list is entered before loading, which is how a failed file is remembered and not
    // tried or logged again.
    auto& list = files[std::string(file)];
    const std::string name = std::string(folder).append(file), path = FullPath(name);
    std::string text = LoadTextAsset(path);
    if (text.empty()) return LogError("{0} is null ！！！！", name);
    const TabFile table(std::move(text), path);
    for (const TabFile::Row& row : table.Rows()) list.push_back(NewRow(table, row, record));
}

// The shared empty list allows returning a reference when the class or file was not read. Callers
// can't tell that from a file without rows.
const std::vector<Engine::SharedObject>& GameConfig::RowsOfFile(std::string_view className, std::string_view file) {
    static const std::vector<Engine::SharedObject> none;
    const auto* files = fileConfigs.Find(className);
    const auto* list = files ? files->Find(file) : nullptr;
    return list ? *list : none;
}

// Drops all files of the class, including those remembered as failed, so each can be read again.
void GameConfig::ClearConfigFile(std::string_view className) { fileConfigs.erase(className); }
} // namespace Game
