/*
 * Turns the text of table cells into typed values and writes them to reflected objects. SetFields
 * pairs column names with cells, As picks a converter by the field's type, and the result is
 * written unless it is empty. The Str2 functions do the conversions and can also be called alone.
 * Apart from these stand two forgiving rounding helpers and a lookup that interpolates a value by
 * level.
 */
#include "core/ConverUtils.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"

REGISTER(ConverUtils)

using namespace Engine;

// Text that can't be read gives zero without an error, so \"abc\" and \"0\" have the same result.
template <class T>
static T OrZero(std::string_view text) {
    return Text::Try<T>(text).value_or(T{});
}

std::vector<std::string> ConverUtils::Str2StrArr(std::string_view text) {
    return text.empty() ? std::vector<std::string>() : Text::Split(text, "|");
}

// True for \"1\" and for \"true\" in any case. Other texts, \"yes\" or \"2\" included, are false.
bool ConverUtils::Str2Bool(std::string_view text) { return text == "1" || Text::Upper(text) == "TRUE"; }

int ConverUtils::Str2Int(std::string_view text) { return OrZero<int>(text); }

std::uint32_t ConverUtils::Str2UInt(std::string_view text) { return OrZero<std::uint32_t>(text); }

std::uint64_t ConverUtils::Str2ULong(std::string_view text) { return OrZero<std::uint64_t>(text); }

float ConverUtils::Str2Float(std::string_view text) { return OrZero<float>(text); }

// Quotes and brackets go first, so \"[1,2]\" and \"1,2\" give the same list. An unreadable piece
// becomes 0 and keeps its place: \"1,x,3\" gives 1, 0, 3.
std::vector<int> ConverUtils::Str2IntArray(std::string_view text) {
    std::vector<int> numbers;
    const std::string plain = IgnoreVrqChar(text);
    if (plain.empty()) return numbers;
    for (std::string_view piece : Text::Pieces(plain, ",")) numbers.push_back(Str2Int(piece));
    return numbers;
}

std::vector<std::vector<int>> ConverUtils::Str2IntArray2D(std::string_view text) {
    std::vector<std::vector<int>> rows;
    if (text.empty()) return rows;
    for (std::string_view row : Text::Pieces(text, ";")) rows.push_back(Str2IntArray(row));
    return rows;
}

// Pieces go through Text::To, not through the zero fallback of Str2Float, so a bad number is
// handled as Text::To does it.
std::vector<float> ConverUtils::Str2FloatArray(std::string_view text) {
    std::vector<float> numbers;
    const std::string plain = IgnoreVrqChar(text);
    if (plain.empty()) return numbers;
    for (std::string_view piece : Text::Pieces(plain, ",")) numbers.push_back(Text::To<float>(piece));
    return numbers;
}

std::vector<std::vector<float>> ConverUtils::Str2FloatArray2(std::string_view text) {
    std::vector<std::vector<float>> rows;
    // Empty rows are dropped, so a \";\" at the end adds nothing. A row of \"[]\" isn't empty text
    // and still gives a list without numbers.
    for (std::string_view row : Text::Pieces(text, ";", Text::Empty::Drop)) {
        auto& numbers = rows.emplace_back();
        for (const std::string& piece : Text::SplitAtAny(row, ",[]", Text::Empty::Drop))
            numbers.push_back(Text::To<float>(piece));
    }
    return rows;
}

Vec3 ConverUtils::Str2Vector3(std::string_view text) {
    const auto v = Str2FloatArray(text);
    return v.size() == 3 ? Vec3{v[0], v[1], v[2]} : Vec3{};
}

Rotation ConverUtils::Str2Quaternion(std::string_view text) {
    const auto v = Str2FloatArray(text);
    return v.size() == 4 ? Rotation{v[0], v[1], v[2], v[3]} : Rotation::Identity;
}

Value ConverUtils::Str2Enum(const Type& type, std::string_view text) { return Value(text).To(type); }

// Removes the characters wherever they stand, not just at the ends, so \"[1,2],[3]\" becomes
// \"1,2,3\" and the nesting is lost.
std::string ConverUtils::IgnoreVrqChar(std::string_view text) {
    std::string plain(text);
    std::erase_if(plain, [](char c) { return c == '"' || c == '[' || c == ']'; });
    return plain;
}

// Drops the last character, so \"abc\" gives \"ab\". Empty text is taken out first, as its length
// less one would be below zero.
std::string ConverUtils::SubString(std::string_view text) {
    return text.empty() ? std::string() : Text::Cut(text, 0, Text::Length(text) - 1);
}

// An empty list of numbers counts as no value. One of lists does so only for an empty text.
template <auto convert>
static Value Converted(std::string_view text) {
    auto result = convert(text);
    using Result = decltype(result);
    // For a list of ints \"[]\" leaves no numbers and so gives no value. For a list of int lists
    // the same text gives one empty row, which is a value. A list of strings counts as a value
    // even when empty.
    constexpr bool isOfNumbers = std::is_same_v<Result, std::vector<int>> || std::is_same_v<Result, std::vector<float>>;
    constexpr bool isOfLists = ListLike<Result> && !isOfNumbers && !std::is_same_v<Result, std::vector<std::string>>;
    if constexpr (isOfNumbers || isOfLists)
        if (isOfLists ? text.empty() : result.empty()) return {};
    return Value(std::move(result));
}

// Gives an empty Value when the type has no converter or the conversion throws. Only the second
// case is logged.
Value ConverUtils::As(const Type& type, std::string_view text) {
    static const std::pair<const Type*, Value (*)(std::string_view)> converters[] = {
        {&TypeOf<std::string>(), [](std::string_view t) { return Value(t); }},
        {&TypeOf<std::vector<std::string>>(), Converted<Str2StrArr>},
        {&TypeOf<bool>(), Converted<Str2Bool>},
        {&TypeOf<int>(), Converted<Str2Int>},
        {&TypeOf<std::uint32_t>(), Converted<Str2UInt>},
        {&TypeOf<std::vector<int>>(), Converted<Str2IntArray>},
        {&TypeOf<std::vector<std::vector<int>>>(), Converted<Str2IntArray2D>},
        {&TypeOf<float>(), Converted<Str2Float>},
        {&TypeOf<std::vector<float>>(), Converted<Str2FloatArray>},
        {&TypeOf<std::vector<std::vector<float>>>(), Converted<Str2FloatArray2>},
        {&TypeOf<std::uint64_t>(), Converted<Str2ULong>},
        {&TypeOf<Vec3>(), Converted<Str2Vector3>},
        {&TypeOf<Rotation>(), Converted<Str2Quaternion>},
    };
    try {
        // Enums are told by their kind, not by the table, so a new enum type needs no entry there.
        if (type.kind == Kind::Enum) return Str2Enum(type, text);
        for (auto& [target, convert] : converters)
            if (target == &type) return convert(text);
    } catch (const std::exception& error) {
        Game::Logger::Error("ConverFieldValue error [{0},{1}] \n{2}", type.Name(), text, error.what());
    }
    return {};
}

void ConverUtils::SetFields(const Type& type, void* object, const std::vector<std::string>& names,
                            const std::vector<std::string>& data) {
    // Stops at the shorter list or at the first empty name. With the names Id, \"\" and Scale only
    // Id is set, and the column after the gap is ignored.
    for (std::size_t i = 0; i < names.size() && i < data.size() && !names[i].empty(); ++i) {
        const Field* field = type.FindField(names[i]);
        // Unknown names and shared fields are skipped without a log line.
        if (!field || field->shared) continue;
        // Caught for each field, so one that fails leaves the rest of the row to be read.
        try {
            // An empty Value skips the write, and the field keeps what it held, such as its
            // default.
            if (const Value value = As(field->type(), data[i]))
                WriteField(*field, type.As(object, *field->owner), value);
        } catch (const std::exception& error) {
            Game::Logger::Error("can't set field {0} of {1}: {2}", names[i], type.FullName(), error.what());
        }
    }
}

// Rounds down but forgives float error just below a whole number: 2.9995 gives 3, while 2.5 gives
// 2. The test against the largest int keeps the added 1 from overflowing.
int ConverUtils::Floor2Int(float v) {
    const int whole = Floor(v);
    return v - static_cast<float>(whole) > 0.999f && whole < std::numeric_limits<int>::max() ? whole + 1 : whole;
}

int ConverUtils::Ceil2Int(float v) {
    const int whole = Ceil(v);
    return static_cast<float>(whole) - v > 0.999f && whole > std::numeric_limits<int>::min() ? whole - 1 : whole;
}

// Reads a flat list of level and value pairs, whose levels must rise, and interpolates between
// them. For 1, 100, 10, 200 at level 4 it takes 100 + 100 * 3 / 9 and gives 133. A level below 1
// or an empty list gives 0; a single number holds for each level from 1 on.
int ConverUtils::ArrValue2IntbyLevel(const std::vector<int>& values, int level) {
    if (level < 1 || values.empty()) return 0;
    if (values.size() == 1) return values[0];
    // The line starts from level 0 with value 0, so 5, 50 at level 2 gives 20. The 64-bit type
    // keeps the differences below from overflowing an int.
    std::int64_t beforeLevel = 0, before = 0;
    for (std::size_t i = 0;; i += 2) {
        const std::int64_t nextLevel = values[i], next = values[i + 1];
        if (level == nextLevel) return values[i + 1];
        // The last full pair also serves levels beyond it, continuing the slope: 1, 100, 10, 200
        // at level 19 gives 300. Testing i + 3 keeps the next pair inside the list and leaves out
        // a lone number at the end.
        if (level < nextLevel || i + 3 >= values.size()) {
            // Equal values need no interpolation, and equal levels would divide by zero, as with a
            // first pair at level 0.
            if (before == next || beforeLevel == nextLevel) return values[i + 1];
            const double way = static_cast<double>(next - before) * static_cast<double>(level - beforeLevel) /
                               static_cast<double>(nextLevel - beforeLevel);
            return Cut(static_cast<double>(before) + way);
        }
        beforeLevel = nextLevel;
        before = next;
    }
}
