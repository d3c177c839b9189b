#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/config/tables/Parser.h"
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Game {
// One column of a table to be saved: its name, which is a field of the record, the word in the type row ("INT",
// "FLOAT", "STR", "STRARR") and the note above it.
struct TypeInfo {
    std::string name, type, explain;
};

// A configuration table: tab-separated text with a row of column names and a record in each row below.
//
//     auto strengths = CsvFile::Load<int, VehicleStrength>("Npc/VehicleStrength.txt", "ID", 2);
//
// Any described class can be a record: a column fills the field of its name. `header` counts the rows above the names,
// blank lines aside. What is broken is logged with file and line, and costs no more than the cell or row it stands in.
class CsvFile {
  public:
    // `file` is a path, or the table's text itself with `isContent`. Without `ignoreEmptyLine`, empty cells count as
    // empty texts instead of as missing.
    static CsvFile Load(std::string_view file, int header, bool isContent = false, bool ignoreEmptyLine = true);
    template <class T>
    static std::vector<std::shared_ptr<T>> Load(std::string_view file, int header, bool isContent = false,
                                                bool ignoreEmptyLine = true);
    // By the key in a column; of equal keys the last row stays.
    template <class K, class T>
    static Engine::OrderedMap<K, std::shared_ptr<T>> Load(std::string_view file, std::string_view key, int header,
                                                          bool isContent = false, bool ignoreEmptyLine = true);

    int Count() const { return static_cast<int>(lines.size()); }

    const std::vector<std::string>& Keys() const { return keys; }

    const std::string& Name() const { return name; }

    int Line(int index) const { return lines[index]; } // in the file, from 1

    // Logs each row whose cell in this column stands in an earlier row, too.
    void ReportRepeatedKeys(std::string_view key) const;

    std::optional<std::string_view> Cell(int index, std::string_view key) const;

    // The default when there is no such cell; a cell that doesn't fit gives the type's zero value.
    template <class T>
    T Get(int index, std::string_view key, T otherwise = {}) const {
        if (const auto cell = Cell(index, key)) Convert(index, key, *cell, Engine::TypeOf<T>(), &otherwise);
        return otherwise;
    }

    // Writes records as a table, with or without the row of type words. False when the file can't be written.
    template <class T>
    static bool Save(const std::vector<std::shared_ptr<T>>& content, std::span<const TypeInfo> types,
                     const std::string& path, bool withTypes) {
        std::vector<const void*> records;
        for (const auto& record : content) records.push_back(record.get());
        return Save(Engine::TypeOf<T>(), records, types, path, withTypes);
    }

    // Scripts load a table and read its cells as texts.
    DESCRIBE_CLASS(CsvFile, ()) {
        MEMBERS(CsvFile, Count, Keys)
        d.Member("Load", Engine::Overload<CsvFile(std::string_view, int, bool, bool)>(&CsvFile::Load),
                 Engine::Defaults(false, true));
        d.Member("Get", &CsvFile::Get<std::string>, Engine::Defaults(std::string()));
    }

  private:
    friend class RecordReader;

    bool Parse(std::string_view file, int header, bool isContent, bool ignoreEmptyLine);
    void ReadKeys(std::string_view line);
    void ReadRow(std::string_view line, int number, bool ignoreEmpty);
    int ColumnOf(std::string_view key) const;  // -1 when there is none
    int KeyColumn(std::string_view key) const; // the same, but logs a missing column
    void ReportMisspeltColumn(std::string_view key) const;

    std::string_view CellAt(int index, int column) const { return cells[std::size_t(index) * width + column]; }

    void Convert(int index, std::string_view key, std::string_view cell, const Engine::Type& type, void* value) const;
    // False when the row has no key, or one that doesn't fit.
    bool ReadKey(int index, int column, const Engine::Type& type, void* key) const;
    static bool Save(const Engine::Type& type, std::span<const void* const> records, std::span<const TypeInfo> types,
                     const std::string& path, bool withTypes);

    std::string name;
    std::shared_ptr<const std::string> text; // the cells lie in it
    std::vector<std::string> keys;
    std::vector<int> columns;            // of each key; equal keys share one, where the later cell stays
    int width = 0;                       // number of different keys
    std::vector<std::string_view> cells; // row by row; a missing cell has no data
    std::vector<int> lines;              // of each row
};

// Fills records of one class from the rows of one table. Which column goes where and how is found out only once.
class RecordReader {
  public:
    RecordReader(const CsvFile& table, const Engine::Type& record);
    void Read(int index, void* record) const;

  private:
    struct Column {
        int index;
        std::uint32_t offset;
        Parser::Reader read; // null when no cell can hold the field
        std::string_view key;
        const Engine::Type* type;
    };

    void AddColumns(const Engine::Type& record, std::ptrdiff_t offset);

    const CsvFile& table;
    std::vector<Column> columns;
};

template <class T>
std::vector<std::shared_ptr<T>> CsvFile::Load(std::string_view file, int header, bool isContent, bool ignoreEmptyLine) {
    const CsvFile table = Load(file, header, isContent, ignoreEmptyLine);
    const RecordReader reader(table, Engine::TypeOf<T>());
    const auto records = std::make_shared<T[]>(table.Count()); // in one piece, since they are kept together
    std::vector<std::shared_ptr<T>> list;
    list.reserve(table.Count());
    for (int i = 0; i < table.Count(); ++i) {
        reader.Read(i, &records[i]);
        list.emplace_back(records, &records[i]);
    }
    return list;
}

template <class K, class T>
Engine::OrderedMap<K, std::shared_ptr<T>> CsvFile::Load(std::string_view file, std::string_view key, int header,
                                                        bool isContent, bool ignoreEmptyLine) {
    const CsvFile table = Load(file, header, isContent, ignoreEmptyLine);
    const RecordReader reader(table, Engine::TypeOf<T>());
    const int column = table.KeyColumn(key);
    const auto records = std::make_shared<T[]>(table.Count());
    Engine::OrderedMap<K, std::shared_ptr<T>> map;
    map.reserve(table.Count());
    for (int i = 0; i < table.Count(); ++i) {
        K value{};
        if (!table.ReadKey(i, column, Engine::TypeOf<K>(), &value)) continue;
        reader.Read(i, &records[i]);
        map.insert_or_assign(std::move(value), std::shared_ptr<T>(records, &records[i]));
    }
    return map;
}
} // namespace Game
