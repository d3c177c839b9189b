/*
 * Turns one table cell into a reflected value, with the notation chosen by the column's tag.
 * Convert treats enumeration tags as INT, looks the tag up in forms and calls the reader it finds
 * there. The readers build on one another: Each applies one to the pieces of a cell, and Numbers
 * and Whole produce lists of numbers. On bad input a reader either logs and returns a fallback, or
 * throws, and then Convert falls back to the cell's text.
 */
#include "game/config/tables/TypedCell.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/math/Rect.h"
#include "engine/text/Text.h"
#include "game/config/records/TextMap.h"
#include "game/config/records/Types.h"
#include "game/config/tables/Parser.h"
#include <algorithm>
#include <array>

namespace Game::TypedCell {
namespace {
using Engine::Value;
using Engine::Text::Empty;
using std::string_view;
template <class T>
using List = std::vector<T>;

template <class T>
T Number(string_view text) {
    return text.empty() ? T() : Engine::Text::To<T>(text);
}

bool Bool(string_view text) { return text == "1" || Engine::Text::EqualInAnyCase(text, "true"); }

// Brackets are dropped wherever they stand, and empty items keep their place as 0: "[1,-2,,3]"
// gives 1, -2, 0, 3. An empty cell gives an empty list, not a single 0.
template <class T>
List<T> Numbers(string_view text) {
    std::string plain(text);
    std::erase_if(plain, [](char c) { return c == '[' || c == ']'; });
    List<T> list;
    if (!plain.empty())
        for (string_view part : Engine::Text::Pieces(plain, ",")) list.push_back(Number<T>(part));
    return list;
}

List<std::string> Texts(string_view text) {
    return text.empty() ? List<std::string>() : Engine::Text::Split(text, "|");
}

auto Each(const List<string_view>& parts, auto read) {
    List<decltype(read(string_view()))> list;
    for (string_view part : parts) list.push_back(read(part));
    return list;
}

// Unlike Numbers, this drops empty items, so "3,,5" gives 3, 5.
List<int> Whole(string_view text) { // "[3,5]", "3,5"
    List<int> list;
    for (const std::string& part : Engine::Text::SplitAtAny(text, "[],", Empty::Drop))
        list.push_back(Number<int>(part));
    return list;
}

// Missing parts are 0. What can't be read gives the zero vector.
template <class Vector, std::size_t n>
Vector ReadVector(string_view text) {
    // Holds three parts for either vector, so n must not exceed 3.
    std::array<float, 3> parts{};
    if (text.empty() || text == "0") return {};
    const auto pieces = Engine::Text::SplitAtAny(text, "[],", Empty::Drop);
    // A cell of nothing but brackets or commas has no pieces and counts as unreadable.
    bool fits = !pieces.empty();
    // Pieces beyond n are ignored, and the first unreadable one ends the loop.
    for (std::size_t i = 0; fits && i < std::min(n, pieces.size()); ++i) {
        const auto number = Engine::Text::Try<float>(pieces[i]);
        fits = number.has_value();
        parts[i] = number.value_or(0);
    }
    if (!fits) {
        Logger::Error("StrToVector{0} Error: {1}", n, text);
        return {};
    }
    if constexpr (n == 3)
        return {parts[0], parts[1], parts[2]};
    else
        return {parts[0], parts[1]};
}

constexpr auto Vector3 = ReadVector<Engine::Vec3, 3>;

Engine::Rect Rectangle(string_view text) {
    const auto parts = Engine::Text::Pieces(text, ",");
    // Anything but four parts, an empty cell included, gives this default.
    if (parts.size() != 4) return {0, 0, 1, 1};
    return {Number<float>(parts[0]), Number<float>(parts[1]), Number<float>(parts[2]), Number<float>(parts[3])};
}

TextMap Map(string_view text) {
    TextMap map;
    if (!Parser::Convert(text, Engine::TypeOf<TextMap>(), &map)) throw Engine::Error("not a map");
    return map;
}

Engine::OrderedMap<int, bool> Set(string_view text) {
    Engine::OrderedMap<int, bool> set;
    // A repeated number throws, so Convert returns the whole cell as text instead of a set.
    for (int number : Whole(text))
        if (!set.try_emplace(number, true).second) throw Engine::Error("a number stands twice");
    return set;
}

List<std::array<int, 2>> Pairs(string_view text) {
    // Cutting "[1,2],[3,4]" at "]," leaves "[1,2" and "[3,4]"; Whole then removes the brackets
    // that remain. A part with fewer than two numbers becomes 0, 0.
    return Each(Engine::Text::Pieces(text, "],", Empty::Drop), [](string_view part) {
        const List<int> pair = Whole(part);
        return pair.size() > 1 ? std::array{pair[0], pair[1]} : std::array{0, 0};
    });
}

// Self, friend, enemy, neutral, and the four kinds of the own team, which take in the unit itself.
List<bool> Relations(string_view text) {
    static constexpr string_view names[] = {"Self", "Friend",  "Enemy",      "Neutrally",
                                            "Team", "TeamAll", "TeamFriend", "TeamRandomFriend"};
    // An empty cell sets all the flags. Otherwise "Team" sets flag 4 and, through the rule below,
    // flag 0 for the unit itself.
    List<bool> flags(std::size(names), text.empty());
    for (string_view word : Engine::Text::Pieces(text, "|")) {
        const std::size_t i = std::ranges::find(names, word) - names;
        // An unknown word gives i == flags.size() and is passed over without a message.
        if (i < flags.size()) flags[i] = true;
        if (i < flags.size() && i >= 4) flags[0] = true;
    }
    return flags;
}

emMagicDesType MagicDes(string_view word) {
    const auto value = Engine::TypeOf<emMagicDesType>().EnumValue(word, true);
    if (!value) Engine::Log::Error(Engine::Text::Format("MagicDesType error: {0} ", word));
    return static_cast<emMagicDesType>(value.value_or(0));
}

int Talent(string_view text) { // B, N, R, SR, SSR count from 1
    static constexpr string_view grades[] = {"B", "N", "R", "SR", "SSR"};
    // Case doesn't matter: "sr" becomes "SR", stands at index 3 and gives 4. An unknown grade is
    // logged and counts as 1.
    const auto grade = std::ranges::find(grades, Engine::Text::Upper(text));
    if (grade != std::end(grades)) return static_cast<int>(grade - grades) + 1;
    Engine::Log::Error(Engine::Text::Format("[{0}] is not emEuipTalent type !!!", text));
    return 1;
}

struct Form {
    string_view tag;
    Value (*read)(string_view cell);
};

template <auto read>
Value Plain(string_view cell) {
    return read(cell);
}

// Tells an empty cell from an empty collection: a Value without a type lets TabFile::Set keep what
// the field already holds.
template <auto read>
Value NoneWhenEmpty(string_view cell) {
    return cell.empty() ? Value() : Value(read(cell));
}

// Readers differ in how they treat empty pieces, so check a tag's own entry before changing a
// shared helper.
constexpr Form forms[] = {
    {"INT", Plain<Number<int>>},
    {"FLOAT", Plain<Number<float>>},
    {"BOOL", Plain<Bool>},
    {"INTARR", Plain<Numbers<int>>},
    {"FLOATARR", Plain<Numbers<float>>},
    {"STRARR", Plain<Texts>},
    {"INTARR2",
     [](string_view cell) -> Value {
         // "1,2;3" gives the lists 1, 2 and 3. Empty pieces are dropped here, while FLOATARR2
         // keeps them as empty lists.
         return Each(Engine::Text::Pieces(Engine::Text::TrimmedPart(cell), ";", Empty::Drop), Numbers<int>);
     }},
    {"FLOATARR2", [](string_view cell) -> Value { return Each(Engine::Text::Pieces(cell, ";"), Numbers<float>); }},
    {"STRARR2", [](string_view cell) -> Value { return Each(Engine::Text::Pieces(cell, "|"), Texts); }},
    {"VECTOR", Plain<Vector3>},
    {"VECTOR2", Plain<ReadVector<Engine::Vec2, 2>>},
    {"VECTORARR",
     [](string_view cell) -> Value {
         // Checked first, so that an empty cell can't turn into a list with one zero vector.
         return cell.empty() ? List<Engine::Vec3>() : Each(Engine::Text::Pieces(cell, "|"), Vector3);
     }},
    {"RECT", Plain<Rectangle>},
    {"MAP", NoneWhenEmpty<Map>},
    {"INTDIC", NoneWhenEmpty<Set>},
    {"GDARR", NoneWhenEmpty<Pairs>},
    {"RLT", Plain<Relations>},
    {"MDTARR", [](string_view cell) -> Value { return Each(Engine::Text::Pieces(cell, "|", Empty::Drop), MagicDes); }},
    {"ET", Plain<Talent>},
};
// Enumerations by their number: damage motions, kinds of skills, surfaces, weapons …
constexpr string_view enumerations[] = {"SDA", "SKT", "MMT", "SST", "WCT", "CCA", "ATP", "WTY", "PAS", "BMT", "RDT"};
} // namespace

Value Convert(string_view tag, string_view cell) {
    // Enumerations are read as plain numbers; turning them into the field's own type is left to
    // the caller.
    if (std::ranges::find(enumerations, tag) != std::end(enumerations)) tag = "INT";
    const auto form = std::ranges::find(forms, tag, &Form::tag);
    if (form == std::end(forms)) return cell;
    try {
        return form->read(cell);
    } catch (const std::exception& error) {
        // The error goes no further than this log line. The caller gets the text and has to cope
        // with a value of another type than the tag promises.
        Engine::Log::Info(std::string("ex = ") + error.what());
        return cell;
    }
}
} // namespace Game::TypedCell
