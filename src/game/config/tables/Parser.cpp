/*
 * Converts cell text through a table that pairs engine types with overloads of Read. Convert gets
 * the reader from ReaderOf, which looks it up with Find, and runs it on a living value. When the
 * text is empty or doesn't fit, Convert builds the value anew, which is why the readers may give
 * up halfway. The overloads for lists and vectors cut the text with Cutter and hand the pieces to
 * the overloads for single values. NameOf takes the names for log lines from the same table.
 */
#include "game/config/tables/Parser.h"
#include "core/Logger.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/text/Text.h"
#include "game/config/records/TextMap.h"
#include "game/config/records/Types.h"
#include <charconv>

namespace Game::Parser {
namespace {
template <class T>
using List = std::vector<T>;

// Goes through the pieces of a string between any of some characters, the empty ones left out.
class Cutter {
  public:
    Cutter(std::string_view t, std::string_view e) : text(t), ends(e) {}

    // The loop passes over empty pieces, so "[1,,2]" gives 1 and then 2. False means that nothing
    // is left; the piece is then of no use.
    bool Next(std::string_view& piece) {
        while (!text.empty()) {
            std::size_t end = 0;
            while (end < text.size() && ends.find(text[end]) == std::string_view::npos) ++end;
            piece = text.substr(0, end);
            // The last piece may have no separator behind it; without min, remove_prefix would go
            // past the end.
            text.remove_prefix(std::min(end + 1, text.size()));
            if (!piece.empty()) return true;
        }
        return false;
    }

  private:
    // Views alone, as are the pieces handed out: the text must outlive them.
    std::string_view text, ends;
};

// Brackets are separators like the comma, so they needn't match: "[1,2" reads as 1 and 2.
constexpr std::string_view ItemEnds = ",[]", RowEnds = ";", TextEnds = "|";

bool IsBlank(std::string_view text) { return text.find_first_not_of(' ') == std::string_view::npos; }

template <class Number>
    requires std::is_arithmetic_v<Number>
bool Read(std::string_view text, Number& value) {
    const char* end = text.data() + text.size();
    // Success needs the whole text used up: "12x" stops at the x and "1,234.5" at the comma. Both
    // go on to the slower Try, which takes the second as 1234.5.
    const auto [stop, error] = std::from_chars(text.data(), end, value);
    if (error == std::errc() && stop == end) return true;
    const auto unusual = Engine::Text::Try<Number>(text); // white space, a plus sign, groups of digits
    if (unusual) value = *unusual;
    return unusual.has_value();
}

// Takes bool away from the template above, since std::from_chars has no form for it. It accepts
// whatever it gets: "no" and " 0" are true.
bool Read(std::string_view text, bool& value) {
    value = !text.empty() && text != "0" && !Engine::Text::EqualInAnyCase(text, "false");
    return true;
}

bool Read(std::string_view text, std::string& value) {
    value = text;
    return true;
}

template <class Number>
bool ReadNumbers(std::string_view text, std::string_view separators, List<Number>& list) {
    list.clear();
    Cutter cutter(text, separators);
    // A blank piece is tested before emplace_back runs, so it adds no zero to the list.
    for (std::string_view piece; cutter.Next(piece);)
        if (!IsBlank(piece) && !Read(piece, list.emplace_back())) return false;
    return true;
}

bool Read(std::string_view text, List<int>& list) {
    // "-5" is one number. "-5,3" isn't, so it falls through to the cut at minus signs and gives 5
    // and 3, just as "1-2-3" gives 1, 2 and 3. ReadNumbers clears what the first attempt left.
    if (text.starts_with('-')) { // a single number keeps its sign
        list.assign(1, 0);
        if (Read(text, list[0])) return true;
    }
    return ReadNumbers(text, ",[]-", list);
}

// The minus is no separator here, so "-5,3" keeps its sign.
bool Read(std::string_view text, IntList& list) { return ReadNumbers(text, ItemEnds, list); }

bool Read(std::string_view text, List<float>& list) { return ReadNumbers(text, ItemEnds, list); }

bool Read(std::string_view text, List<std::string>& list) {
    list.clear();
    Cutter cutter(text, TextEnds);
    for (std::string_view piece; cutter.Next(piece);) list.emplace_back(piece);
    return true;
}

bool Read(std::string_view text, List<List<int>>& rows) {
    rows.clear();
    Cutter cutter(text, RowEnds);
    for (std::string_view piece; cutter.Next(piece);) {
        if (!ReadNumbers(piece, ItemEnds, rows.emplace_back())) return false;
        // "[]" gets through the cut at semicolons but holds no numbers. Its row is taken out
        // again, so "[1,2];[];[3]" has two rows; the overload for float keeps the empty one.
        if (rows.back().empty()) rows.pop_back();
    }
    return true;
}

bool Read(std::string_view text, List<List<float>>& rows) {
    rows.clear();
    Cutter cutter(text, RowEnds);
    for (std::string_view piece; cutter.Next(piece);)
        if (!ReadNumbers(piece, ItemEnds, rows.emplace_back())) return false;
    return true;
}

bool Read(std::string_view text, List<List<std::string>>& rows) {
    rows.clear();
    Cutter cutter(text, RowEnds);
    for (std::string_view row; cutter.Next(row);) {
        rows.emplace_back();
        Cutter items(row, ItemEnds);
        // Items are cut at commas and brackets, not at "|" as in a flat list of strings, and keep
        // their spaces.
        for (std::string_view item; items.Next(item);) rows.back().emplace_back(item);
    }
    return true;
}

// Further numbers are read and ignored.
template <std::size_t n>
bool ReadParts(std::string_view text, float* const (&parts)[n]) {
    std::size_t count = 0;
    Cutter cutter(text, ItemEnds);
    for (std::string_view item; cutter.Next(item);) {
        float number;
        if (!Read(item, number)) return false;
        if (count < n) *parts[count++] = number;
    }
    // Too few numbers fail after some parts are written: "1,2" for a Vec3 has set x and y by then.
    return count == n;
}

bool Read(std::string_view text, Engine::Vec2& v) { return ReadParts(text, {&v.x, &v.y}); }

bool Read(std::string_view text, Engine::Vec3& v) { return ReadParts(text, {&v.x, &v.y, &v.z}); }

// Whole numbers to 255, the last for opacity, which may be left out.
bool Read(std::string_view text, Engine::Color& color) {
    List<int> parts;
    // Semicolons are deleted, not cut at: "255;0;0" becomes the single number 25500 and fails.
    // Values aren't clamped, so 510 gives 2.
    if (!ReadNumbers(Engine::Text::Replace(text, ";", ""), ItemEnds, parts) || parts.size() < 3) return false;
    color = {parts[0] / 255.0f, parts[1] / 255.0f, parts[2] / 255.0f, parts.size() > 3 ? parts[3] / 255.0f : 1.0f};
    return true;
}

// "{key:value;key:{a,b}}". The outer characters go, whatever they are; a key alone has the value "0".
bool Read(std::string_view text, TextMap& map) {
    map.clear();
    if (text.size() < 2) return false;
    for (std::string_view entry : Engine::Text::Pieces(text.substr(1, text.size() - 2), ";")) {
        const auto parts = Engine::Text::Pieces(entry, ":");
        // What follows a second colon is ignored: "d:1:2" gives d the value 1.
        std::string_view value = parts.size() > 1 ? parts[1] : "0";
        List<std::string> values;
        if (!value.starts_with('{'))
            values.emplace_back(value);
        else if (value.size() > 1)
            values = Engine::Text::Split(value.substr(1, value.size() - 2), ",");
        else
            return false;
        // A key that comes twice fails the whole map.
        if (!map.try_emplace(std::string(parts[0]), std::move(values)).second) return false;
    }
    return true;
}

struct Form {
    const char* name;
    const Engine::Type* type;
    Reader read;
};

template <class T>
Form FormOf(const char* name) {
    // The lambda captures nothing, so it converts to a plain Reader. The cast relies on the caller
    // to pass a pointer to a T that is already constructed.
    return {name, &Engine::TypeOf<T>(),
            [](std::string_view cell, void* value) { return Read(cell, *static_cast<T*>(value)); }};
}

const Form* Find(const Engine::Type& type) {
    static const Form forms[] = {
        FormOf<int>("int"),
        FormOf<std::string>("string"),
        FormOf<float>("float"),
        FormOf<bool>("bool"),
        FormOf<List<int>>("int[]"),
        FormOf<std::uint32_t>("uint"),
        FormOf<List<float>>("float[]"),
        FormOf<List<std::string>>("string[]"),
        FormOf<Engine::Vec2>("Vector2"),
        FormOf<Engine::Vec3>("Vector3"),
        FormOf<IntList>("List<int>"),
        FormOf<List<List<int>>>("int[][]"),
        FormOf<List<List<float>>>("float[][]"),
        FormOf<List<List<std::string>>>("List<string[]>"),
        FormOf<TextMap>("Dictionary<string,string[]>"),
        FormOf<Engine::Color>("Color"),
        FormOf<std::uint8_t>("byte"),
        FormOf<std::int64_t>("long"),
        FormOf<std::uint64_t>("ulong"),
        FormOf<double>("double"),
    };
    // Enumerations as large as an int are read by the int form, so a number without a named member
    // fits as well. That form must stay first in the table. Enumerations of another size find no
    // form.
    const bool isNumber = type.kind == Engine::Kind::Enum && type.size == sizeof(int);
    for (const Form& form : forms)
        if (form.type == (isNumber ? forms[0].type : &type)) return &form;
    return nullptr;
}
} // namespace

Reader ReaderOf(const Engine::Type& type) {
    const Form* form = Find(type);
    return form ? form->read : nullptr;
}

std::string NameOf(const Engine::Type& type) {
    // Find would give "int" for an enumeration, so it is named by its own type instead.
    const Form* form = type.kind == Engine::Kind::Enum ? nullptr : Find(type);
    return form ? form->name : type.FullName();
}

bool Convert(std::string_view cell, const Engine::Type& type, void* value) {
    const Reader read = ReaderOf(type);
    // Empty text doesn't reach the reader. It counts as success even for a type without one.
    if (!cell.empty() && read && read(cell, value)) return true;
    // Destroying and constructing in place drops what a reader left half written.
    type.destroy(value);
    type.construct(value);
    return cell.empty();
}

std::string Excerpt(std::string_view cell) {
    constexpr std::size_t MaxCharacters = 200;
    if (cell.size() <= MaxCharacters) return std::string(cell);
    // A character takes at most four bytes in UTF-8, so the first 800 bytes are enough for 200
    // characters, however long the cell is.
    return Engine::Text::Cut(cell.substr(0, 4 * MaxCharacters), 0, MaxCharacters) + "…";
}

void LogMisfit(std::string_view cell, const Engine::Type& type, std::string_view place) {
    std::string text = "As Error: " + NameOf(type) + " - " + Excerpt(cell);
    if (!place.empty()) text.append(" (").append(place).append(")");
    Logger::Error(text);
}
} // namespace Game::Parser
