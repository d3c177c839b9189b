#pragma once
#include "engine/io/Bytes.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <exception>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <utility>
#include <vector>

// Values to text and back, and what is done to texts. Texts are UTF-8; where a rule counts, cuts or indexes characters,
// it means 16-bit units. Nothing here depends on the machine's language.
namespace Engine {
class Date;
class Value;
struct Vec2;
struct Vec3;
struct Vec4;
} // namespace Engine

namespace Engine::Text {
// A value of any kind on its way into a string. A type of one's own takes part with a function `std::string
// ToText(const T&)` beside it.
class Argument {
  public:
    template <class T>
    Argument(const T& value) {
        if constexpr (std::is_same_v<T, bool>)
            text = value ? "True" : "False";
        else if constexpr (std::is_integral_v<T> && std::is_signed_v<T>)
            kind = Signed, bits = sizeof(T) * 8, whole = static_cast<std::uint64_t>(std::int64_t{value});
        else if constexpr (std::is_integral_v<T>)
            kind = Unsigned, bits = sizeof(T) * 8, whole = value;
        else if constexpr (std::is_same_v<T, float>)
            kind = Single, fraction = value;
        else if constexpr (std::is_same_v<T, double>)
            kind = Double, fraction = value;
        else if constexpr (std::is_enum_v<T>) {
            *this = Argument(static_cast<std::underlying_type_t<T>>(value));
            if constexpr (DescribedEnum<T>) names = DescribeEnumerators(static_cast<T*>(nullptr));
        } else if constexpr (std::is_convertible_v<const T&, std::string_view>)
            text = value;
        else if constexpr (std::is_base_of_v<std::exception, T>)
            SetError(value);
        else if constexpr (requires { ToText(value); })
            made = ToText(value), text = made;
        else if constexpr (requires { value->Describe(); }) {
            if (value) made = value->Describe(), text = made;
        } else if constexpr (requires { value.has_value(); }) {
            if (value) *this = Argument(*value);
        } else if constexpr (requires { value.get(); })
            SetObject(value.get());
        else
            SetObject(&value);
    }

    Argument(std::nullptr_t) {}

    Argument(std::nullopt_t) {}

    Argument(const char* value) : text(value ? value : "") {}

    Argument(char value) : made(1, value), text(made) {}

    Argument(char16_t value); // one unit

    template <class T>
    Argument(T* object) {
        if constexpr (requires { object->Describe(); }) {
            if (object) made = object->Describe(), text = made;
        } else
            SetObject(object);
    }

    Argument(const Value& value);

    Argument(const Argument& other) { *this = other; }

    Argument& operator=(const Argument& other);

    std::string Default() const;
    // Returns nullopt when the value has no such form.
    std::optional<std::string> Formatted(std::string_view suffix) const;

  private:
    enum Kind { Words, Signed, Unsigned, Single, Double };

    void SetObject(const void* object);
    void SetError(const std::exception& error);

    Kind kind = Words;
    int bits = 0;

    union {
        std::uint64_t whole = 0;
        double fraction;
    };

    std::span<const Enumerator> names;
    std::string made;      // the text, where nobody else keeps it
    std::string_view text; // of what is no number
};

// Fills the places {0}, {1:0.##} … of a pattern. Patterns come from tables and the server, so what can't be filled
// stays as it stands.
std::string FormatList(std::string_view pattern, std::span<const Argument> arguments);
// Returns nullopt when something can't be filled or a brace stands alone.
std::optional<std::string> TryFormatList(std::string_view pattern, std::span<const Argument> arguments);

template <class... T>
std::string Format(std::string_view pattern, const T&... values) {
    const Argument arguments[] = {values..., nullptr};
    return FormatList(pattern, {arguments, sizeof...(values)});
}

template <class... T>
std::optional<std::string> TryFormat(std::string_view pattern, const T&... values) {
    const Argument arguments[] = {values..., nullptr};
    return TryFormatList(pattern, {arguments, sizeof...(values)});
}

// The default text of a value, as "{0}" gives it.
std::string Of(const Argument& value);
// A number so that it reads back the same, in the fewest digits: for scripts, JSON and printed messages.
std::string Exact(float value);
std::string Exact(double value);

std::optional<std::int64_t> ReadSigned(std::string_view text, int bits);
std::optional<std::uint64_t> ReadUnsigned(std::string_view text, int bits);
std::optional<float> ReadFloat(std::string_view text);
std::optional<double> ReadDouble(std::string_view text);
std::optional<bool> ReadBool(std::string_view text);
std::optional<std::int64_t> ReadEnum(std::string_view text, std::span<const Enumerator> names); // a number, too
[[noreturn]] void RaiseUnreadable(std::string_view text, const std::type_info& type);

// The whole text must be the value, white space around it aside. An empty string is no number.
template <class T>
std::optional<T> Try(std::string_view text) {
    if constexpr (std::is_same_v<T, bool>)
        return ReadBool(text);
    else if constexpr (std::is_same_v<T, float>)
        return ReadFloat(text);
    else if constexpr (std::is_same_v<T, double>)
        return ReadDouble(text);
    else if constexpr (DescribedEnum<T>) {
        const auto value = ReadEnum(text, DescribeEnumerators(static_cast<T*>(nullptr)));
        return value ? std::optional(static_cast<T>(*value)) : std::nullopt;
    } else if constexpr (std::is_integral_v<T> && std::is_signed_v<T>) {
        const auto value = ReadSigned(text, sizeof(T) * 8);
        return value ? std::optional(static_cast<T>(*value)) : std::nullopt;
    } else if constexpr (std::is_integral_v<T>) {
        const auto value = ReadUnsigned(text, sizeof(T) * 8);
        return value ? std::optional(static_cast<T>(*value)) : std::nullopt;
    } else
        return T(text);
}

template <class T>
T To(std::string_view text) {
    if (const auto value = Try<T>(text)) return *value;
    RaiseUnreadable(text, typeid(T));
}

// Characters
std::size_t Length(std::string_view text);
std::string Cut(std::string_view text, std::size_t start, std::size_t count = std::string::npos);
std::u16string Units(std::string_view text);
std::string FromUnits(std::u16string_view units);
// Text from outside: a byte-order mark is skipped, each invalid piece becomes U+FFFD.
std::string FromBytes(std::string_view bytes);

inline std::string FromBytes(BytesView bytes) {
    return FromBytes(std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size()));
}

// Takes one character off the front; an invalid piece gives U+FFFD.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);

std::string Lower(std::string_view text);
std::string Upper(std::string_view text);
bool EqualInAnyCase(std::string_view a, std::string_view b);

// Taking apart
enum class Empty { Keep, Drop };
std::vector<std::string> Split(std::string_view text, std::string_view separator, Empty empty = Empty::Keep);
std::vector<std::string> SplitAtAny(std::string_view text, std::string_view separators, Empty empty = Empty::Keep);
// Without copies, for large files: the pieces lie in `text`.
std::vector<std::string_view> Pieces(std::string_view text, std::string_view separator, Empty empty = Empty::Keep);

std::string Trim(std::string_view text);             // all Unicode white space off both ends
std::string_view TrimmedPart(std::string_view text); // the same without a copy
std::string Replace(std::string_view text, std::string_view what, std::string_view with);
std::string PadLeft(std::string_view text, std::size_t length, char with = ' ');

template <class List>
std::string Join(const List& list, std::string_view separator) {
    std::string all;
    bool first = true;
    for (const auto& item : list) {
        if (!std::exchange(first, false)) all += separator;
        all += Of(item);
    }
    return all;
}

// Bytes as text. Reading back throws on what isn't of the form.
std::string Hex(BytesView bytes);      // "0AFF"
std::string HexLower(BytesView bytes); // "0aff"
Bytes FromHex(std::string_view text);
std::string Base64(BytesView bytes);
Bytes FromBase64(std::string_view text);
std::string EscapeAddress(std::string_view text); // percent-encoding that leaves reserved characters alone

inline BytesView BytesOf(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

// "yyyy-MM-dd HH:mm:ss.fff": these parts are filled in, other characters are copied.
inline constexpr std::string_view UsualDate = "yyyy-MM-dd HH:mm:ss";
std::string FormatDate(const Date& date, std::string_view pattern = UsualDate);
std::optional<Date> TryReadDate(std::string_view text, std::string_view pattern = UsualDate);
Date ReadDate(std::string_view text, std::string_view pattern = UsualDate); // throws on another form
// "2024-05-06T07:08:09.5+08:00", a local date with the device's offset from UTC. Reading turns other offsets into it.
std::string IsoDate(const Date& date);
std::optional<Date> TryReadIsoDate(std::string_view text);
} // namespace Engine::Text

namespace Engine {
std::string ToText(const Date& date);
std::string ToText(const Vec2& point); // "(540.0, 960.0)"
std::string ToText(const Vec3& point);
std::string ToText(const Vec4& point);
} // namespace Engine
