#include "engine/text/Json.h"
#include "engine/text/JsonParts.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <charconv>
#include <cmath>

namespace Engine::Json {
namespace {
const Node& Missing() {
    static const Node missing{};
    return missing;
}

constexpr std::string_view KindNames[] = {"nothing",    "null",   "a bool", "an integer",
                                          "a fraction", "a text", "a list", "an object"};
} // namespace

// Takes the value that its text will have, so that a tree is the same before writing and after reading.
Node::Node(float value)
    : kind(Kind::Fraction), single(value), number{.fraction = *Text::ReadDouble(Text::Exact(value))} {}

Node Node::List(std::vector<Node> items) {
    Node node;
    node.kind = Kind::List;
    node.entries = std::make_unique<Entries>(std::move(items));
    return node;
}

Node Node::Object(Members members) {
    Node node;
    node.kind = Kind::Object;
    node.entries = std::make_unique<Entries>(std::vector<Node>(), std::move(members));
    return node;
}

Node& Node::operator=(const Node& other) {
    auto copy = other.entries ? std::make_unique<Entries>(*other.entries) : nullptr;
    kind = other.kind;
    unsignedBits = other.unsignedBits;
    single = other.single;
    number = other.number;
    text = other.text;
    entries = std::move(copy);
    return *this;
}

std::size_t Node::Size() const { return entries ? entries->items.size() + entries->members.size() : 0; }

const Node& Node::operator[](std::string_view name) const {
    const Node* member = entries ? entries->members.Find(name) : nullptr;
    return member ? *member : Missing();
}

const Node& Node::operator[](std::size_t index) const {
    return entries && index < entries->items.size() ? entries->items[index] : Missing();
}

std::span<const Node> Node::Items() const {
    return entries ? std::span<const Node>(entries->items) : std::span<const Node>();
}

const Node::Members& Node::Fields() const {
    static const Members none;
    return entries ? entries->members : none;
}

Node& Node::Add(Node item) {
    if (kind == Kind::Absent) *this = List();
    if (kind != Kind::List) RaiseUnfit();
    return entries->items.emplace_back(std::move(item));
}

Node& Node::Set(std::string_view name, Node value) {
    if (kind == Kind::Absent) *this = Object();
    if (kind != Kind::Object) RaiseUnfit();
    return entries->members.insert_or_assign(name, std::move(value)).first->second;
}

std::optional<bool> Node::TryBool() const {
    return kind == Kind::Bool ? std::optional(number.whole != 0) : std::nullopt;
}

std::optional<std::int64_t> Node::TryInteger() const {
    const auto value = static_cast<std::int64_t>(number.whole);
    return kind == Kind::Integer && !(unsignedBits && value < 0) ? std::optional(value) : std::nullopt;
}

std::optional<std::uint64_t> Node::TryUnsigned() const {
    const bool fits = unsignedBits || static_cast<std::int64_t>(number.whole) >= 0;
    return kind == Kind::Integer && fits ? std::optional(number.whole) : std::nullopt;
}

std::optional<double> Node::TryFraction() const {
    if (kind == Kind::Fraction) return number.fraction;
    if (kind == Kind::Text && (text == "NaN" || text.ends_with("Infinity"))) return Text::ReadDouble(text);
    if (kind != Kind::Integer) return std::nullopt;
    return unsignedBits ? static_cast<double>(number.whole)
                        : static_cast<double>(static_cast<std::int64_t>(number.whole));
}

std::optional<float> Node::TryFloat() const {
    if (kind == Kind::Fraction) return single;
    if (kind == Kind::Integer && !unsignedBits) return static_cast<float>(static_cast<std::int64_t>(number.whole));
    const auto value = TryFraction();
    return value ? std::optional(static_cast<float>(*value)) : std::nullopt;
}

std::optional<std::string> Node::TryText() const { return kind == Kind::Text ? std::optional(text) : std::nullopt; }

void Node::RaiseUnfit() const {
    throw Error("the JSON value is " + std::string(KindNames[static_cast<int>(kind)]) +
                ", which is not what is wanted here");
}

bool Node::operator==(const Node& other) const {
    if (kind != other.kind || text != other.text) return false;
    if (kind == Kind::Fraction) return number.fraction == other.number.fraction;
    if (number.whole != other.number.whole || !entries != !other.entries) return false;
    return !entries || (entries->items == other.entries->items && entries->members == other.entries->members);
}

OrderedMap<std::string, std::string> Texts(const Node& node) {
    if (!node.Is(Kind::Object)) node.RaiseUnfit();
    OrderedMap<std::string, std::string> texts;
    for (const auto& [name, value] : node.Fields()) texts[name] = value.As<std::string>();
    return texts;
}

struct Parser {
    std::string_view text;
    std::size_t at = 0;
    int depth = 0;
    std::vector<Node> items; // of the lists that are being read; at its end, a list takes its own in one piece

    [[noreturn]] void Fail(std::string_view why) const {
        const std::string_view before = text.substr(0, at);
        const std::size_t line = static_cast<std::size_t>(std::count(before.begin(), before.end(), '\n')) + 1;
        const std::size_t column = at - (before.rfind('\n') + 1) + 1;
        throw Error(Text::Format("line {0}, column {1}: {2}", line, column, why));
    }

    char Next() { // the next character that is no blank; 0 at the end
        while (at < text.size() && (text[at] == ' ' || text[at] == '\n' || text[at] == '\r' || text[at] == '\t')) ++at;
        return at < text.size() ? text[at] : '\0';
    }

    void Expect(char c) {
        if (Next() != c) Fail(Text::Format("expected '{0}'", c));
        ++at;
    }

    bool Take(std::string_view word) {
        if (!text.substr(at).starts_with(word)) return false;
        at += word.size();
        return true;
    }

    Node Value() {
        switch (Next()) {
        case '{':
            return Object();
        case '[':
            return List();
        case '"':
            return String();
        case 't':
            if (Take("true")) return true;
            break;
        case 'f':
            if (Take("false")) return false;
            break;
        case 'n':
            if (Take("null")) return nullptr;
            break;
        default:
            return Number();
        }
        Fail("expected a value");
    }

    void Enter() {
        ++at;
        if (++depth > 500) Fail("nested too deeply");
    }

    // After an entry: whether another one follows.
    bool More(char close) {
        const char c = Next();
        if (c != ',' && c != close) Fail(Text::Format("expected ',' or '{0}'", close));
        ++at;
        return c == ',';
    }

    Node Object(std::string_view longList = {}, const TakeItem& take = {}) {
        Enter();
        Node object = Node::Object();
        if (Next() == '}')
            ++at;
        else
            do {
                if (Next() != '"') Fail("expected a name");
                std::string name = String();
                Expect(':');
                const bool isHandedOver = take && name == longList && Next() == '[';
                object.entries->members.insert_or_assign(std::move(name), isHandedOver ? HandOver(take) : Value());
            } while (More('}'));
        --depth;
        return object;
    }

    Node List() {
        Enter();
        const std::size_t begin = items.size();
        if (Next() == ']')
            ++at;
        else
            do items.push_back(Value());
            while (More(']'));
        --depth;

        const auto first = items.begin() + static_cast<std::ptrdiff_t>(begin);
        Node list = Node::List(std::vector<Node>(std::move_iterator(first), std::move_iterator(items.end())));
        items.erase(first, items.end());
        return list;
    }

    Node HandOver(const TakeItem& take) {
        Enter();
        if (Next() == ']') {
            ++at;
        } else {
            std::size_t index = 0;
            do take(index++, Value());
            while (More(']'));
        }
        --depth;
        return Node::List();
    }

    static bool IsInFraction(char c) { return c == '.' || c == 'e' || c == 'E' || c == '+' || c == '-'; }

    Node Number() {
        const auto isDigit = [&](std::size_t i) { return i < text.size() && text[i] >= '0' && text[i] <= '9'; };
        std::size_t end = at + text.substr(at).starts_with('-');
        if (!isDigit(end)) Fail("expected a value");
        while (isDigit(end)) ++end;
        if (end == text.size() || !IsInFraction(text[end])) {
            const char *first = text.data() + at, *last = text.data() + end;
            if (std::int64_t whole; std::from_chars(first, last, whole).ec == std::errc()) return at = end, Node(whole);
            if (std::uint64_t whole; *first != '-' && std::from_chars(first, last, whole).ec == std::errc())
                return at = end, Node(whole);
        }
        while (end < text.size() && (isDigit(end) || IsInFraction(text[end]))) ++end;
        const std::string_view digits = text.substr(at, end - at);
        const auto fraction = Text::ReadDouble(digits);
        if (!fraction) Fail("expected a number that fits");
        Node node(*fraction);
        if (const auto single = Text::ReadFloat(digits)) node.single = *single;
        at = end;
        return node;
    }

    std::string String() {
        std::string value;
        for (++at;;) {
            std::size_t end = at;
            while (end < text.size() && text[end] != '"' && text[end] != '\\') ++end;
            if (end == text.size()) Fail("the text has no end");
            value += text.substr(at, end - at);
            at = end + 1;
            if (text[end] == '"') return value;
            Escape(value);
        }
    }

    void Escape(std::string& value) {
        constexpr std::string_view letters = "\"\\/bfnrt", meanings = "\"\\/\b\f\n\r\t";
        const char c = at < text.size() ? text[at] : '\0';
        if (c == 'u') {
            std::u16string units; // pairs follow each other
            while (at < text.size() && text[at] == 'u') {
                units += Unit();
                if (!text.substr(at).starts_with("\\u")) break;
                ++at;
            }
            value += Text::FromUnits(units);
            return;
        }
        const std::size_t i = letters.find(c);
        if (i == letters.npos) Fail("unknown escape");
        value += meanings[i];
        ++at;
    }

    char16_t Unit() {
        unsigned unit = 0;
        const char* start = text.data() + at + 1;
        if (text.size() - at < 5 || std::from_chars(start, start + 4, unit, 16).ptr != start + 4)
            Fail("expected four hexadecimal digits");
        at += 5;
        return static_cast<char16_t>(unit);
    }
};

Node Parse(std::string_view text) { return ParseInParts(text, {}, {}); }

Node ParseInParts(std::string_view text, std::string_view name, const TakeItem& take) {
    Parser parser{text};
    parser.Take("\xEF\xBB\xBF");
    Node node = parser.Next() == '{' ? parser.Object(name, take) : parser.Value();
    if (parser.Next() || parser.at < text.size()) parser.Fail("expected the end");
    return node;
}

Node ParseRecord(std::string_view text) { return Text::TrimmedPart(text).empty() ? Node() : Parse(text); }

struct Writer {
    Style style;
    std::string out;

    void Line(int depth) {
        if (style.indented) out.append("\n").append(static_cast<std::size_t>(depth) * 2, ' ');
    }

    void Value(const Node& node, int depth) {
        switch (node.Kind()) {
        case Kind::Absent:
        case Kind::Null:
            out += "null";
            break;
        case Kind::Bool:
            out += *node.TryBool() ? "true" : "false";
            break;
        case Kind::Integer:
            out += node.TryInteger() ? std::to_string(*node.TryInteger()) : std::to_string(node.number.whole);
            break;
        case Kind::Fraction: {
            const double value = *node.TryFraction(); // JSON has no word for the odd ones, so they are texts
            out += std::isfinite(value) ? Text::Exact(value) : '"' + Text::Exact(value) + '"';
            break;
        }
        case Kind::Text:
            String(node.text);
            break;
        case Kind::List:
            Entries('[', ']', node.Items(), depth, [&](const Node& item) { Value(item, depth + 1); });
            break;
        case Kind::Object:
            Entries('{', '}', node.Fields(), depth, [&](const auto& field) {
                String(field.first);
                out += style.indented ? ": " : ":";
                Value(field.second, depth + 1);
            });
        }
    }

    template <class List, class Function>
    void Entries(char open, char close, const List& list, int depth, Function&& write) {
        out += open;
        bool first = true;
        for (const auto& entry : list) {
            if (!std::exchange(first, false)) out += ',';
            Line(depth + 1);
            write(entry);
        }
        if (!first) Line(depth);
        out += close;
    }

    void String(std::string_view text) {
        constexpr std::string_view letters = "\"\\bfnrt", meanings = "\"\\\b\f\n\r\t";
        out += '"';
        for (;;) {
            std::size_t plain = 0;
            while (plain < text.size() && text[plain] >= ' ' && text[plain] < '\x7F' && text[plain] != '"' &&
                   text[plain] != '\\')
                ++plain;
            out += text.substr(0, plain);
            text.remove_prefix(plain);
            if (text.empty()) break;
            const char32_t c = Text::TakeCharacter(text);
            if (const std::size_t i = c < 0x80 ? meanings.find(static_cast<char>(c)) : meanings.npos;
                i != meanings.npos)
                out += {'\\', letters[i]};
            else if (c < 0x20 || (style.ascii && c > 0x7E))
                for (const char16_t unit : c > 0xFFFF ? Units(c) : std::u16string(1, static_cast<char16_t>(c)))
                    out += Text::Format("\\u{0:X4}", static_cast<std::uint16_t>(unit));
            else
                Text::AppendCharacter(out, c);
        }
        out += '"';
    }

    static std::u16string Units(char32_t c) {
        std::string text;
        Text::AppendCharacter(text, c);
        return Text::Units(text);
    }
};

std::string Write(const Node& node, Style style) {
    Writer writer{style, {}};
    writer.Value(node, 0);
    return std::move(writer.out);
}
} // namespace Engine::Json
