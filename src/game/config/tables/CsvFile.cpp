#include "game/config/tables/CsvFile.h"
#include "core/Logger.h"
#include "core/text/TableText.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/text/Nearest.h"
#include "engine/text/Text.h"
#include "game/config/tables/ParserToString.h"
#include "game/config/tables/TableChecks.h"
#include <algorithm>
#include <cctype>

REGISTER(Game::CsvFile)

namespace Game {
namespace {
constexpr std::size_t MaxCells = 16'000'000; // rows times columns, empty cells included

// Takes the part up to the next `end` off the front.
std::string_view Take(std::string_view& text, char end) {
    const std::size_t length = std::min(text.find(end), text.size());
    const std::string_view part = text.substr(0, length);
    text.remove_prefix(std::min(length + 1, text.size()));
    return part;
}

// Lines and cells are trimmed only when a space stands at one of their ends.
std::string_view Trimmed(std::string_view text) {
    const bool spaced = text.starts_with(' ') || text.ends_with(' ');
    return spaced ? Engine::Text::TrimmedPart(text) : text;
}

// A carriage return at the end of a line goes, and white space before it, too.
std::string_view WithoutReturn(std::string_view cell) {
    return cell.ends_with('\r') ? cell.substr(0, cell.find_last_not_of(" \t\r\v\f") + 1) : cell;
}

std::string Joined(std::span<const TypeInfo> types, std::string TypeInfo::*part) {
    std::vector<std::string> cells;
    for (const TypeInfo& type : types) cells.push_back(type.*part);
    return Engine::Text::Join(cells, "\t");
}
} // namespace

CsvFile CsvFile::Load(std::string_view file, int header, bool isContent, bool ignoreEmptyLine) {
    CsvFile table;
    table.Parse(file, header, isContent, ignoreEmptyLine);
    return table;
}

bool CsvFile::Parse(std::string_view file, int header, bool isContent, bool ignoreEmptyLine) {
    name = isContent ? "a given text" : file;
    text = std::make_shared<const std::string>(isContent ? std::string(file) : TableText::Load(file));
    if (text->empty()) {
        Logger::Error("Can NOT load CSV file at {0}", name);
        return false;
    }
    int number = 0, filled = 0;
    for (std::string_view rest = *text; !rest.empty();) {
        const std::string_view line = Trimmed(Take(rest, '\n'));
        ++number;
        if (line.empty()) continue;
        if (filled == header) ReadKeys(line);
        if (filled > header && cells.size() + width > MaxCells) {
            Logger::Error("{0}:{1}: the table has more than {2} cells; the rest is left out", name, number, MaxCells);
            break;
        }
        if (filled > header) ReadRow(line, number, ignoreEmptyLine);
        ++filled;
    }
    if (keys.empty()) Logger::Error("Bad header line {0} in {1}", header, name);
    return !keys.empty();
}

void CsvFile::ReadKeys(std::string_view line) {
    while (!line.empty()) {
        std::string_view key = Trimmed(Take(line, '\t'));
        if (line.empty() && key.ends_with('\r')) {
            key = WithoutReturn(key);
            if (key.empty()) break;
        }
        const auto same = std::find(keys.begin(), keys.end(), key);
        columns.push_back(same == keys.end() ? width++ : columns[same - keys.begin()]);
        keys.emplace_back(key);
    }
}

void CsvFile::ReadRow(std::string_view line, int number, bool ignoreEmpty) {
    const std::size_t start = cells.size();
    cells.resize(start + width);
    bool any = false;
    for (std::size_t i = 0; i < columns.size() && !line.empty(); ++i) {
        std::string_view cell = Trimmed(Take(line, '\t'));
        if (line.empty() && cell.ends_with('\r')) {
            cell = WithoutReturn(cell);
            if (cell.empty()) break;
        }
        if (cell.empty() && ignoreEmpty) continue;
        cells[start + columns[i]] = cell.empty() ? std::string_view("") : cell;
        any = true;
    }
    if (any)
        lines.push_back(number);
    else
        cells.resize(start);
}

int CsvFile::ColumnOf(std::string_view key) const {
    const auto found = std::find(keys.begin(), keys.end(), key);
    return found == keys.end() ? -1 : columns[found - keys.begin()];
}

std::optional<std::string_view> CsvFile::Cell(int index, std::string_view key) const {
    const int column = index >= 0 && index < Count() ? ColumnOf(key) : -1;
    if (column < 0 && index == 0 && TableChecks::areOn) ReportMisspeltColumn(key);
    if (column < 0 || !CellAt(index, column).data()) return std::nullopt;
    return CellAt(index, column);
}

void CsvFile::Convert(int index, std::string_view key, std::string_view cell, const Engine::Type& type,
                      void* value) const {
    if (!Parser::Convert(cell, type, value))
        Parser::LogMisfit(cell, type, Engine::Text::Format("{0}:{1}, {2}", name, Line(index), key));
}

int CsvFile::KeyColumn(std::string_view key) const {
    const int column = ColumnOf(key);
    if (column < 0 && !keys.empty()) Logger::Error("{0} has no key column \"{1}\"", name, key);
    if (column >= 0 && TableChecks::areOn) ReportRepeatedKeys(key);
    return column;
}

void CsvFile::ReportRepeatedKeys(std::string_view key) const {
    const int column = ColumnOf(key);
    if (column < 0) return;
    Engine::OrderedMap<std::string_view, int> firstLines;
    for (int i = 0; i < Count(); ++i) {
        const std::string_view cell = CellAt(i, column);
        if (cell.empty()) continue;
        const auto [first, isNew] = firstLines.try_emplace(cell, Line(i));
        if (!isNew) Logger::Error("{0}:{1}: {2} stands in line {3} already", name, Line(i), cell, first->second);
    }
}

// Tables needn't have every column, and some names are alike: "Skill4", "Skill5". So only a single wrong letter counts,
// or two that have changed places.
void CsvFile::ReportMisspeltColumn(std::string_view key) const {
    const auto isDigit = [](unsigned char c) { return std::isdigit(c); };
    for (const std::string& found : keys)
        if (Engine::Text::Distance(found, key) == 1 && std::ranges::none_of(found, isDigit))
            Engine::Log::Hint(Engine::Text::Format("{0}: the column \"{1}\" has no meaning here; did you mean \"{2}\"?",
                                                   name, found, key));
}

bool CsvFile::ReadKey(int index, int column, const Engine::Type& type, void* key) const {
    if (column < 0) return false;
    const std::string_view cell = CellAt(index, column);
    if (!cell.data()) return false;
    if (!cell.empty() && Parser::Convert(cell, type, key)) return true;
    Logger::Error("CsvFile.Load<K, T> error at {0}:{1}. Key {2} is not {3}", name, Line(index), Parser::Excerpt(cell),
                  Parser::NameOf(type));
    return false;
}

bool CsvFile::Save(const Engine::Type& type, std::span<const void* const> records, std::span<const TypeInfo> types,
                   const std::string& path, bool withTypes) {
    std::vector<const Engine::Field*> fields;
    for (const TypeInfo& column : types) {
        fields.push_back(type.FindField(column.name));
        if (!fields.back()) Logger::Error("can not find field: {0} in {1}", column.name, path);
    }
    std::vector<std::string> lines;
    if (withTypes) lines.push_back(Joined(types, &TypeInfo::type));
    lines.push_back(Joined(types, &TypeInfo::explain));
    lines.push_back(Joined(types, &TypeInfo::name));
    for (const void* record : records) {
        std::vector<std::string> cells;
        for (const Engine::Field* field : fields) {
            // A column without a field stays empty, so that the cells behind it keep their columns.
            const void* owner = field ? type.As(const_cast<void*>(record), *field->owner) : nullptr;
            cells.push_back(field ? ParserToString::As(field->type(), field->At(owner)) : "");
        }
        lines.push_back(Engine::Text::Join(cells, "\t"));
    }
    return Engine::Log::Guard("saving " + path, [&] {
        Engine::Folder::Create(Engine::Path::FolderOf(path));
        Engine::File::WriteLines(path, lines);
    });
}

RecordReader::RecordReader(const CsvFile& t, const Engine::Type& record) : table(t) {
    AddColumns(record, 0);
    if (!TableChecks::areOn) return;

    for (const std::string& key : table.keys) {
        const int column = table.ColumnOf(key);
        const bool isRead = key.empty() || std::ranges::find(columns, column, &Column::index) != columns.end();
        const auto isMisspelt = [&](const Engine::Field* field) {
            return Engine::Text::Distance(key, field->name) == 1;
        };
        const bool mayBeKey = column == 0 && std::ranges::none_of(record.AllFields(), isMisspelt);
        if (!isRead && !mayBeKey) // it may be for notes
            Engine::Log::Hint(Engine::Text::Format("{0}: the column \"{1}\" has no meaning here", table.name, key));
    }
}

void RecordReader::AddColumns(const Engine::Type& record, std::ptrdiff_t offset) {
    for (const Engine::Field& field : record.fields) {
        if (field.shared || !field.flags.saved) continue;
        // A field can't begin with a digit, so that of the column "1Star" is _1Star.
        const bool numbered = field.name.size() > 1 && field.name[0] == '_' && std::isdigit(field.name[1]);
        const std::string_view key = field.name.substr(numbered);
        const int column = table.ColumnOf(key);
        if (column < 0) continue;
        const Engine::Type& type = field.type();
        columns.push_back(
            {column, static_cast<std::uint32_t>(field.offset + offset), Parser::ReaderOf(type), key, &type});
    }
    for (const Engine::Base& base : record.bases) AddColumns(base.type(), offset + base.offset);
}

void RecordReader::Read(int index, void* record) const {
    for (const Column& column : columns) {
        const std::string_view cell = table.CellAt(index, column.index);
        if (!cell.data()) continue;
        void* field = static_cast<char*>(record) + column.offset;
        if (cell.empty() || !column.read || !column.read(cell, field))
            table.Convert(index, column.key, cell, *column.type, field);
    }
}
} // namespace Game
