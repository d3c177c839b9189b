/*
 * Fills the numbered places of a pattern with arguments and writes numbers in the forms the places
 * ask for. FillAll copies the pattern and finds the braces, Fill reads the index and suffix
 * between them, and Argument::Formatted picks the form. Numbers with a suffix pass through
 * Decimal, so rounding and padding work on decimal digits. A place that can't be filled doesn't
 * throw: FormatList leaves it in the text, while TryFormatList returns nothing.
 */
#include "engine/reflect/Type.h"
#include "engine/text/Decimal.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <charconv>
#include <cmath>

namespace Engine::Text {
// "12.5" gives the digits 125 and point 2; "0.05" gives 5 and point -1. Any character without a
// meaning of its own is taken as a digit, so the caller must pass a well-formed number.
Decimal Decimal::From(std::string_view number) {
    Decimal d;
    int whole = -1, exponent = 0;
    for (std::size_t i = 0; i < number.size(); ++i) {
        const char c = number[i];
        if (c == '-')
            d.negative = true;
        else if (c == '.')
            whole = static_cast<int>(d.digits.size());
        else if (c == 'e' || c == 'E') {
            // from_chars accepts a minus but no plus, so the plus is stepped over.
            i += number[i + 1] == '+' ? 2 : 1;
            // An exponent too large for an int is replaced by a bound that keeps its sign. The
            // clamp below holds the others to the same bound, so the sum with the point can't
            // overflow.
            if (std::from_chars(number.data() + i, number.data() + number.size(), exponent).ec != std::errc())
                exponent = number[i] == '-' ? -100'000 : 100'000;
            break;
        } else
            d.digits += c;
    }
    d.point = (whole < 0 ? static_cast<int>(d.digits.size()) : whole) + std::clamp(exponent, -100'000, 100'000);
    // For a number of zeros only, the find gives npos and all digits go, which is how zero is
    // stored.
    const std::size_t zeros = std::min(d.digits.find_first_not_of('0'), d.digits.size());
    d.digits.erase(0, zeros);
    d.point = d.digits.empty() ? 0 : d.point - static_cast<int>(zeros);
    return d;
}

void Decimal::Round(int decimals) {
    // How many digits stay: 12.345 to two decimals keeps 2 + 2 = 4, and the fifth, a 5, rounds it
    // up to 12.35.
    const int keep = point + decimals;
    if (keep >= static_cast<int>(digits.size())) return;
    // With a negative keep, the first digit lies beyond the place that decides, so the number
    // rounds to zero: 0.004 to one decimal has keep -1.
    const bool up = keep >= 0 && digits[static_cast<std::size_t>(keep)] >= '5';
    digits.resize(static_cast<std::size_t>(std::max(keep, 0)));
    if (!up) return;
    while (!digits.empty() && digits.back() == '9') digits.pop_back();
    // The carry ran past the first digit: 9.99 to one decimal loses both nines and becomes 1 with
    // point 2, which is 10. With a keep of 0, 0.07 becomes 0.1 in the same way.
    if (digits.empty()) {
        digits = "1";
        ++point;
    } else
        ++digits.back();
}

std::string Decimal::Plain(int whole, int fewest, int most, bool groups) const {
    Decimal rounded = *this;
    rounded.Round(most);
    while (!rounded.digits.empty() && rounded.digits.back() == '0') rounded.digits.pop_back();
    // Rounding may have removed every digit and left the old point, which would shift the counts
    // below.
    if (rounded.digits.empty()) rounded.point = 0;
    const int size = static_cast<int>(rounded.digits.size());
    // Places outside the digits read as zero. This fills up 1200, stored as 12 with point 4, as
    // well as leading zeros.
    const auto digit = [&](int i) { return i >= 0 && i < size ? rounded.digits[static_cast<std::size_t>(i)] : '0'; };
    // The sign needs a digit that survived, so -0.04 with one decimal is "0.0".
    std::string text(negative && size ? "-" : "");
    // Counts down the places before the decimal point. With a whole of 3, 12 starts at index 2 - 3
    // = -1 and gives "012"; with a whole of 0, a half has no leading zero. A comma follows places
    // 7 and 4 of 1234567.
    for (int left = size ? std::max(rounded.point, whole) : whole; left > 0; --left) {
        text += digit(rounded.point - left);
        if (groups && left > 1 && left % 3 == 1) text += ',';
    }
    // Rounding has already limited the digits to the most allowed, so only the fewest needs
    // enforcing here.
    const int decimals = std::max(fewest, size - rounded.point);
    if (decimals > 0 && (size || fewest)) text += '.';
    for (int i = 0; i < decimals && (size || fewest); ++i) text += digit(rounded.point + i);
    return text;
}

namespace {
template <class Number, class... How>
std::string Characters(Number value, How... how) {
    // Only the end pointer of the result is used, so the buffer must hold the longest form. Fixed
    // form is asked for only below 2^53 here, which stays far shorter.
    char buffer[400];
    return {buffer, std::to_chars(buffer, buffer + sizeof buffer, value, how...).ptr};
}

// NaN is tested first because its comparison with 0 is false and would end in "Infinity".
std::string OddNumber(double value) { return std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity"; }

template <class Float>
std::string ExactText(Float value) {
    if (!std::isfinite(value)) return OddNumber(value);
    // In this range the library's own form is the one wanted.
    constexpr Float whole = sizeof value == 4 ? Float(1 << 24) : Float(std::int64_t{1} << 53);
    if (const Float size = std::fabs(value); size >= Float(1e-5) && size < whole)
        return Characters(value, std::chars_format::fixed);
    const std::string shortest = Characters(value, std::chars_format::scientific);
    const Decimal d = Decimal::From(shortest);
    if (d.digits.empty()) return "0";
    // Outside the range above, Plain fills the places after the shortest digits with zeros.
    // 0.000001 has point -5 and is written out; 0.0000001 has point -6 and becomes "1e-07". At the
    // upper end, 1e16 has point 17 and becomes "1e+16".
    return d.point < -5 || d.point > 16 ? Characters(value) : d.Plain(1, 0, 400);
}

std::string Hexadecimal(std::uint64_t value, int bits, int width, bool upper) {
    // Cuts a negative number to its own width, so -1 in 32 bits gives eight digits and not
    // sixteen. A shift by 64 is undefined, hence the test. A width of -1 adds no zeros.
    if (bits < 64) value &= (std::uint64_t{1} << bits) - 1;
    std::string text = Characters(value, 16);
    text.insert(0, static_cast<std::size_t>(std::max(0, width - static_cast<int>(text.size()))), '0');
    return upper ? Upper(text) : text;
}

// "0.##%": the places of digits, and around them letters that stay.
std::optional<std::string> Custom(Decimal number, std::string_view pattern) {
    // With "0.##%", 0.125 has its point moved by two and gives "12.5%". A pattern without a place
    // for a digit gives nullopt.
    const std::size_t from = pattern.find_first_of("0#.");
    if (from == pattern.npos) return std::nullopt;
    const std::size_t to = std::min(pattern.find_first_not_of("0#.,", from), pattern.size());
    const std::string_view places = pattern.substr(from, to - from);
    const std::string_view whole = places.substr(0, places.find('.'));
    // Without a '.' the start would lie past the end and substr would throw, so it is held to the
    // size.
    const std::string_view decimals = places.substr(std::min(whole.size() + 1, places.size()));
    if (pattern.find('%') != pattern.npos) number.point += 2;
    // Places count as required from the first '0' on, commas aside: "#,##0" needs one digit,
    // "0000" four and "#" none.
    const std::size_t zero = std::min(whole.find('0'), whole.size());
    const auto least =
        std::count_if(whole.begin() + static_cast<std::ptrdiff_t>(zero), whole.end(), [](char c) { return c != ','; });
    // The last '0' after the point sets the fewest decimals: "0#" needs one and allows two.
    // Without a '0', npos + 1 wraps to 0.
    std::string text = number.Plain(static_cast<int>(least), static_cast<int>(decimals.rfind('0') + 1),
                                    static_cast<int>(decimals.size()), whole.find(',') != whole.npos);
    // The sign moves in front of the leading letters: -5 with "$0" is "-$5".
    const bool minus = text.starts_with('-');
    return (minus ? "-" : "") + std::string(pattern.substr(0, from)) + text.substr(minus) +
           std::string(pattern.substr(to));
}
} // namespace

Argument& Argument::operator=(const Argument& other) {
    kind = other.kind;
    bits = other.bits;
    whole = other.whole;
    names = other.names;
    made = other.made;
    // The text may be a view of the other argument's own string. It then has to point to the copy
    // here, or it would dangle once the other is gone.
    text = other.text.data() == other.made.data() ? std::string_view(made) : other.text;
    return *this;
}

void Argument::SetObject(const void* object) {
    // For null, the text stays as it was.
    if (object) {
        made = "0x" + Characters(reinterpret_cast<std::uintptr_t>(object), 16);
        text = made;
    }
}

void Argument::SetError(const std::exception& error) {
    made = DemangledName(typeid(error)) + ": " + error.what();
    text = made;
}

// The text views made, so made must be declared before it in the class: members are initialized in
// the order of their declaration.
Argument::Argument(char16_t value) : made(FromUnits({&value, 1})), text(made) {}

Argument::Argument(const Value& value) {
    const Type* type = value.HeldType();
    const auto wanted = type ? type->kind : Engine::Kind::None;
    if (wanted == Engine::Kind::Float) {
        kind = type->size == 4 ? Single : Double;
        fraction = kind == Single ? *value.Get<float>() : *value.Get<double>();
    } else if ((wanted == Engine::Kind::Integer || wanted == Engine::Kind::Enum) && !value.Is<char16_t>() &&
               !value.Is<char>()) {
        kind = type->isSigned ? Signed : Unsigned;
        bits = static_cast<int>(type->size) * 8;
        whole = static_cast<std::uint64_t>(type->ReadInteger(value.Address()));
        names = type->enumerators;
    } else {
        made = value.Text();
        text = made;
    }
}

std::string Argument::Default() const {
    // An enum value with a name is written as that name, the first one if several share the value;
    // without one, its number follows.
    for (const Enumerator& name : names)
        if (name.value == static_cast<std::int64_t>(whole)) return std::string(name.name);
    switch (kind) {
    case Words:
        return std::string(text);
    case Signed:
        return Characters(static_cast<std::int64_t>(whole));
    case Unsigned:
        return Characters(whole);
    default:
        break;
    }
    if (!std::isfinite(fraction)) return OddNumber(fraction);
    if (fraction == 0) return "0";
    // Seven and fifteen significant digits hide the binary remainder: 0.1 + 0.2 gives "0.3".
    std::string number = kind == Single ? Characters(static_cast<float>(fraction), std::chars_format::general, 7)
                                        : Characters(fraction, std::chars_format::general, 15);
    std::replace(number.begin(), number.end(), 'e', 'E');
    return number;
}

std::optional<std::string> Argument::Formatted(std::string_view suffix) const {
    const bool whole_number = kind == Signed || kind == Unsigned;
    if (kind == Words || suffix.empty() || (!whole_number && !std::isfinite(fraction))) return Default();

    // One digit before the point and 6 or 14 after make the same 7 or 15 as in Default. 1.005 with
    // "F2" thus gives 1.01, although its binary value lies slightly below.
    const Decimal number =
        Decimal::From(kind == Signed     ? Characters(static_cast<std::int64_t>(whole))
                      : kind == Unsigned ? Characters(whole)
                      : kind == Single   ? Characters(static_cast<float>(fraction), std::chars_format::scientific, 6)
                                         : Characters(fraction, std::chars_format::scientific, 14));
    // Folds lower case into upper; '0' and '#' land outside the letters and so lead to a custom
    // pattern.
    const char letter = suffix[0] & ~0x20;
    if (letter < 'A' || letter > 'Z') return Custom(number, suffix);
    int digits = -1;
    const char* end = suffix.data() + suffix.size();
    // A form is a letter and at most two digits. Anything else is tried as a custom pattern. For a
    // letter alone, digits stays -1.
    if (suffix.size() > 3 || (suffix.size() > 1 && std::from_chars(suffix.data() + 1, end, digits).ptr != end))
        return Custom(number, suffix);
    switch (letter) {
    case 'D':
        // At least one digit, so that zero isn't empty. For a fraction, nullopt leaves the place
        // unfilled.
        return whole_number ? std::optional(number.Plain(std::max(digits, 1), 0, 0)) : std::nullopt;
    case 'X':
        if (!whole_number) return std::nullopt;
        return Hexadecimal(whole, bits, digits, suffix[0] == 'X');
    case 'F':
    case 'N':
        // Two decimals unless told otherwise: 1234.5 with "N" gives "1,234.50".
        return number.Plain(1, digits < 0 ? 2 : digits, digits < 0 ? 2 : digits, letter == 'N');
    default:
        return std::nullopt;
    }
}

namespace {
// The text of the place between two braces, "0:D2", or nullopt.
std::optional<std::string> Fill(std::string_view place, std::span<const Argument> arguments) {
    std::size_t index = 0;
    const char* end = place.data() + place.size();
    const auto [after, error] = std::from_chars(place.data(), end, index);
    // Only the end or a colon may follow the index, so "{name}" and "{0 }" are no places.
    if (error != std::errc() || index >= arguments.size() || (after != end && *after != ':')) return std::nullopt;
    return arguments[index].Formatted(after == end ? "" : std::string_view(after + 1, end));
}

std::size_t NextBrace(std::string_view pattern, std::size_t at) {
    while (at < pattern.size() && pattern[at] != '{' && pattern[at] != '}') ++at;
    return at;
}

bool FillAll(std::string_view pattern, std::span<const Argument> arguments, std::string& text) {
    bool complete = true;
    if (pattern.size() > 15) text.reserve(pattern.size() + 16); // short ones need no memory of their own
    for (std::size_t at = 0;;) {
        const std::size_t brace = NextBrace(pattern, at);
        text += pattern.substr(at, brace - at);
        if (brace == pattern.size()) return complete;
        at = brace + 1;
        // A doubled brace stands for one.
        if (at < pattern.size() && pattern[at] == pattern[brace]) {
            text += pattern[at++];
            continue;
        }
        // A lone '}' closes nothing, so the end of the pattern stands for "not found".
        const std::size_t close = pattern[brace] == '{' ? NextBrace(pattern, at) : pattern.size();
        if (close < pattern.size() && pattern[close] == '}') {
            if (const auto filled = Fill(pattern.substr(at, close - at), arguments)) {
                text += *filled;
                at = close + 1;
                continue;
            }
        }
        // Only the brace itself is written, and the scan goes on right behind it. "{9}" without
        // such an argument thus comes out unchanged, and in "{a {0}" the inner place is still
        // filled.
        text += pattern[brace];
        complete = false;
    }
}
} // namespace

std::string FormatList(std::string_view pattern, std::span<const Argument> arguments) {
    std::string text;
    FillAll(pattern, arguments, text);
    return text;
}

std::optional<std::string> TryFormatList(std::string_view pattern, std::span<const Argument> arguments) {
    std::string text;
    return FillAll(pattern, arguments, text) ? std::optional(std::move(text)) : std::nullopt;
}

std::string Of(const Argument& value) { return value.Default(); }

std::string Exact(float value) { return ExactText(value); }

std::string Exact(double value) { return ExactText(value); }
} // namespace Engine::Text
