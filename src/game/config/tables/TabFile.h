#pragma once
#include "engine/reflect/Type.h"
#include <string>
#include <string_view>
#include <vector>

namespace Game {
// A table whose first row says by a tag what each column holds (see TypedCell.h), and the third one which field of the
// record it fills. Rows without a first cell are comments.
//
//     for (const TabFile::Row& row : table.Rows()) table.Fill(row, type, record);
class TabFile {
  public:
    struct Row {
        int line; // in the file, from 1
        std::vector<std::string_view> cells;
    };

    TabFile(std::string text, std::string_view path); // the path is for messages
    TabFile(const TabFile&) = delete;

    const std::vector<Row>& Rows() const { return rows; }

    Engine::Value Key(const Row& row) const; // the first cell
    // A cell that doesn't fit is logged and leaves the field as it is.
    void Fill(const Row& row, const Engine::Type& type, void* record) const;

  private:
    void ReportMisspeltColumns(const Engine::Type& type) const;
    void Set(const Engine::Field& field, void* owner, std::string_view tag, std::string_view cell,
             const Row& row) const;

    std::string text, path;
    std::vector<std::string_view> tags, names;
    std::vector<Row> rows;
};
} // namespace Game
