#pragma once
#include "engine/Error.h"
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Type.h"
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine::Json {
// "line 3, column 7: expected ':'"
struct Error : Engine::Error {
    using Engine::Error::Error;
};

enum class Kind { Absent, Null, Bool, Integer, Fraction, Text, List, Object };

// Any JSON value. Reading goes on through what is missing: node["a"]["b"][3] is absent when a step of the way is.
class Node {
  public:
    using Members = OrderedMap<std::string, Node>;

    Node() = default; // absent

    Node(std::nullptr_t) : kind(Kind::Null) {}

    Node(bool value) : kind(Kind::Bool), number{.whole = value} {}

    template <class T>
        requires(std::is_integral_v<T> && !std::is_same_v<T, bool>)
    Node(T value)
        : kind(Kind::Integer), unsignedBits(std::is_unsigned_v<T>), number{.whole = static_cast<std::uint64_t>(value)} {
    }

    Node(float value);

    Node(double value) : kind(Kind::Fraction), single(static_cast<float>(value)), number{.fraction = value} {}

    Node(std::string value) : kind(Kind::Text), text(std::move(value)) {}

    Node(std::string_view value) : Node(std::string(value)) {}

    Node(const char* value) : Node(std::string(value)) {}

    static Node List(std::vector<Node> items = {});
    static Node Object(Members members = {});

    Node(const Node& other) { *this = other; }

    Node& operator=(const Node& other);
    Node(Node&&) noexcept = default;
    Node& operator=(Node&&) noexcept = default;

    Json::Kind Kind() const { return kind; }

    bool Is(Json::Kind wanted) const { return kind == wanted; }

    explicit operator bool() const { return kind != Kind::Absent && kind != Kind::Null; }

    // Lists and objects. Other kinds have no entries.
    std::size_t Size() const;
    const Node& operator[](std::string_view name) const;
    const Node& operator[](std::size_t index) const;
    std::span<const Node> Items() const;
    const Members& Fields() const;
    // For writing; they turn an absent value into a list or an object.
    Node& Add(Node item);
    Node& Set(std::string_view name, Node value);

    // The value if it is there and fits, else nullopt. An integer is also a fraction.
    std::optional<bool> TryBool() const;
    std::optional<std::int64_t> TryInteger() const;
    std::optional<std::uint64_t> TryUnsigned() const;
    std::optional<double> TryFraction() const;
    std::optional<float> TryFloat() const; // rounded once, from the text
    std::optional<std::string> TryText() const;
    template <class T>
    std::optional<T> Try() const;

    // The value, or an error that says what stands there instead.
    template <class T>
    T As() const {
        if (auto value = Try<T>()) return *std::move(value);
        RaiseUnfit();
    }

    template <class T>
    T Or(T otherwise) const {
        return Try<T>().value_or(std::move(otherwise));
    }

    [[noreturn]] void RaiseUnfit() const;

    bool operator==(const Node& other) const;

  private:
    friend struct Parser;
    friend struct Writer;

    struct Entries {
        std::vector<Node> items;
        Members members;
    };

    Json::Kind kind = Kind::Absent;
    bool unsignedBits = false; // an integer above the signed ones
    float single = 0;

    union {
        std::uint64_t whole = 0;
        double fraction;
    } number;

    std::string text;
    std::unique_ptr<Entries> entries;
};

Node Parse(std::string_view text);

enum class LeaveOut { Nothing, Nulls, Defaults }; // fields that are null, or also 0, false and empty texts

struct Style {
    bool indented = false; // by two spaces
    bool ascii = false;    // everything else as \uXXXX
    LeaveOut leaveOut = LeaveOut::Nothing;
};

std::string Write(const Node& node, Style style = {});
// A map of texts accepts text members only.
OrderedMap<std::string, std::string> Texts(const Node& node);

// Values of any type that TypeOf knows, described classes above all. Fields go by name: unknown ones are skipped, and a
// field that is missing keeps its value. A record may also be a list of its fields' values: a point [0, 1.5, 0].
void ReadInto(const Node& node, const Type& type, void* value);
Node NodeOf(const Type& type, const void* value, LeaveOut leaveOut = LeaveOut::Nothing);

// While one lives, a string where a reference is wanted names an object or asset, which `find` looks up.
class References {
  public:
    using Find = std::function<Ref<Object>(std::string_view name, const Type& wanted)>;
    explicit References(Find find);
    ~References();
    References(const References&) = delete;

  private:
    friend void ReadInto(const Node& node, const Type& type, void* value);
    Find find;
    References* outer;
};

Node ParseRecord(std::string_view text); // absent for a blank text

// Returns nullopt for a blank string and for null. Broken text and values of the wrong kind throw an Error.
template <class T>
std::optional<T> Read(std::string_view text) {
    std::optional<T> value;
    if (const Node node = ParseRecord(text)) ReadInto(node, TypeOf<T>(), &value.emplace());
    return value;
}

template <class T>
    requires(!std::is_convertible_v<const T&, Node>)
std::string Write(const T& value, Style style = {}) {
    return Write(NodeOf(TypeOf<T>(), &value, style.leaveOut), style);
}

// A form of a class's own, which it takes on as a base:
//     template <class K, class V> class Bag : …, Json::InForm<Bag<K, V>, Json::KeysAndValues>
struct Form {
    Node (*write)(const Type& type, const void* value, LeaveOut leaveOut);
    void (*read)(const Node& node, const Type& type, void* value);
};

extern const Form KeysAndValues; // of maps: {"Count":1,"Keys":["a"],"Values":[5]}

bool SetForm(const std::type_info& type, const Form& form);

template <class T, const Form& form>
struct InForm {
    InForm() { static_cast<void>(&set); } // which makes it run while the program loads

    inline static const bool set = SetForm(typeid(T), form);
};

template <class T>
std::optional<T> Node::Try() const {
    if constexpr (std::is_same_v<T, bool>)
        return TryBool();
    else if constexpr (std::is_same_v<T, float>)
        return TryFloat();
    else if constexpr (std::is_same_v<T, double>)
        return TryFraction();
    else if constexpr (std::is_integral_v<T> && std::is_signed_v<T>) {
        const auto value = TryInteger();
        return value && static_cast<T>(*value) == *value ? std::optional(static_cast<T>(*value)) : std::nullopt;
    } else if constexpr (std::is_integral_v<T>) {
        const auto value = TryUnsigned();
        return value && static_cast<T>(*value) == *value ? std::optional(static_cast<T>(*value)) : std::nullopt;
    } else
        return TryText();
}
} // namespace Engine::Json
