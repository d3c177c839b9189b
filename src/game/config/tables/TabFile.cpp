/*
 * Cuts a tab-separated table into rows of cells and writes a row's cells into a record through
 * reflection. The constructor does the cutting once; tags, names and cells are views into the
 * object's own text, so that text must stay unchanged and in place. Fill matches columns to fields
 * by name and hands a cell to Set, which converts it by the column's tag and logs a failure
 * instead of passing it on.
 */
#include "game/config/tables/TabFile.h"
#include "engine/io/Log.h"
#include "engine/text/Nearest.h"
#include "engine/text/Text.h"
#include "game/config/tables/Parser.h"
#include "game/config/tables/TableChecks.h"
#include "game/config/tables/TypedCell.h"
#include <algorithm>

namespace Game {
TabFile::TabFile(std::string content, std::string_view file) : text(std::move(content)), path(file) {
    // Must come before the cutting, since erasing later would shift the text under the views.
    std::erase(text, '\r');
    const auto lines = Engine::Text::Pieces(text, "\n");
    if (lines.size() < 3) return;
    tags = Engine::Text::Pieces(lines[0], "\t");
    names = Engine::Text::Pieces(lines[2], "\t");
    // Columns end at the first empty name or with the last tag: five tags over "Id", "Name", ""
    // leave two columns. So names is no longer than tags, and Fill can index tags by a name's
    // position.
    names.resize(std::min(tags.size(), std::size_t(std::ranges::find(names, "") - names.begin())));
    for (std::size_t i = 3; i < lines.size(); ++i)
        if (!lines[i].empty() && lines[i][0] != '\t')
            rows.push_back({static_cast<int>(i) + 1, Engine::Text::Pieces(lines[i], "\t")});
}

Engine::Value TabFile::Key(const Row& row) const {
    return TypedCell::Convert(tags.empty() ? "" : tags[0], row.cells[0]);
}

void TabFile::ReportMisspeltColumns(const Engine::Type& type) const {
    for (const std::string_view name : names)
        for (const Engine::Field* field : type.AllFields())
            if (!type.FindField(name) && Engine::Text::Distance(name, field->name) == 1)
                Engine::Log::Hint(Engine::Text::Format(
                    "{0}: the column \"{1}\" has no meaning here; did you mean \"{2}\"?", path, name, field->name));
}

void TabFile::Fill(const Row& row, const Engine::Type& type, void* record) const {
    // Compares addresses, so the columns are checked once per pass over Rows(), and a copied row
    // wouldn't trigger it.
    if (TableChecks::areOn && &row == rows.data()) ReportMisspeltColumns(type);
    // A row may be shorter than the header; the fields of its missing cells keep their values.
    for (std::size_t i = 0; i < std::min(names.size(), row.cells.size()); ++i) {
        const Engine::Field* field = tags[i] == "NUL" ? nullptr : type.FindField(names[i]);
        if (!field || field->shared) continue;
        if (row.cells[i].find('"') != std::string_view::npos)
            Engine::Log::Error(Engine::Text::Format("{0} {1} erro !!! {2} ({3}:{4})", type.Name(), field->name,
                                                    Parser::Excerpt(row.cells[i]), path, row.line));
        else
            Set(*field, type.As(record, *field->owner), tags[i], row.cells[i], row);
    }
}

void TabFile::Set(const Engine::Field& field, void* owner, std::string_view tag, std::string_view cell,
                  const Row& row) const {
    // Tables leave texts in these on purpose.
    static constexpr std::string_view silent[] = {
        "Genre", "Detail", "Particular", "Level", "LevelLimit", "IsAwakenTalk", "AwakenInitiativeSkillId", "DevItems"};
    try {
        const Engine::Value value = TypedCell::Convert(tag, cell);
        // An empty MAP, INTDIC or GDARR cell yields a value without a type, which leaves the field
        // alone.
        if (value.HeldType()) field.type().assign(field.At(owner), value.To(field.type()).Address());
    } catch (const std::exception& error) {
        if (std::ranges::find(silent, field.name) != std::end(silent)) return;
        Engine::Log::Error(
            Engine::Text::Format("{0} is not a {1} property of {2}, path:{4} line:{5} data:{3} !!! \n {6}", field.name,
                                 Engine::Text::Upper(tag), field.owner->Name(), Parser::Excerpt(cell), path, row.line,
                                 Parser::Excerpt(error.what())));
    }
}
} // namespace Game
