/*
 * Turns each field line of a message class into a stored member, its accessors and an overload of
 * DescribeField that is picked by field number. Type maps the type word in such a line to what is
 * stored, passed and listed, and to the Kind that says how it is encoded. DescribeFields runs
 * through the numbers with a reader: a Layout receives pointers to the stored members, another
 * reader receives properties and methods. ProtoMessage then reads, writes and prints a class
 * through the Layout that GetLayout returns. Accessors and codec share the bits in present, so a
 * change to a single field has to keep its value and its bit in step.
 */
#pragma once
#include "engine/io/Bytes.h"
#include "engine/reflect/Describe.h"
#include "protocol/NumberList.h"
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

// The messages between the game and its servers, in the Protocol Buffers (proto2) wire format. A message class lists
// its fields once, by number, type and name:
//
//     struct MoneyInfo : ProtoMessage {
//         MESSAGE(MoneyInfo)
//         REQUIRED(1, int32, id)
//         OPTIONAL(2, string, title)
//         REPEATED(3, GirlInfo, girls)
//     };
//
// and stands in its source file's DEFINE_MESSAGES (protocol/ProtoLayout.h). Types are int32, uint32, int64, uint64,
// sint32, sint64 (the s marks zigzag), fixed32, sfixed32, fixed64, sfixed64, bool, float, double, string, bytes and
// message classes. A field x that stands once has x(), set_x(value), has_x(), clear_x(); a repeated one has x_size(),
// x(), x(index), add_x(value), clear_x(). Messages inside messages are shared, not copied, and may be null. A field
// marked Secret never shows its value in a print.
namespace Proto {
class Layout;

// The order matters: the reader tests kind < Kind::String to tell numbers from what has a length
// in front, so a new number kind belongs before String.
enum class Kind : std::uint8_t {
    Int32,
    UInt32,
    SInt32,
    Fixed32,
    SFixed32,
    Float,
    Int64,
    UInt64,
    SInt64,
    Fixed64,
    SFixed64,
    Double,
    Bool,
    String,
    Bytes,
    Message
};
// Required and Optional fields get the same storage and accessors from PROTO_SINGLE and differ in
// this label alone. Repeated goes with a list.
enum class Label : std::uint8_t { Optional, Required, Repeated };

// Built at compile time by the field macros and handed to the reader next to the member. The flag
// stands last and has a default because most lines leave it out: OPTIONAL(2, string, title)
// becomes {2, Kind::String, Label::Optional}, and a further Secret fills the fourth place.
struct Wire {
    int number;
    Kind kind;
    Label label;
    bool secret = false;
};

// Makes a type of a field number, so that overload resolution can find the DescribeField of that
// field at compile time.
template <int number>
struct Number {};

// What a field of a type holds. A class that isn't listed here is a message.
template <class T>
struct Type {
    using Value = std::shared_ptr<T>;
    using Read = const Value&;
    using List = std::vector<Value>;
    using OrNil = Value; // what scripts assign
    static constexpr Kind kind = Kind::Message;

    // A null message counts as absent, so set_x(nullptr) takes the field's bit away.
    static bool Present(const Value& value) { return value != nullptr; }
};

// T is what is stored and k how it is encoded. So int32, sint32 and sfixed32 all hold a
// std::int32_t and differ in their kind alone.
template <class T, Kind k>
struct NumberType {
    using Value = T;
    using Read = T;
    using List = NumberList<T>;
    using OrNil = std::optional<T>;
    static constexpr Kind kind = k;

    // A number that was set is present even if it is 0: set_x(0) sets the bit, and the writer then
    // sends the field.
    static bool Present(T) { return true; }
};

// Texts are read by reference but set by value, so that a setter can move its argument into the
// field. The reference from x() shows later changes of the field and must not outlive the message.
template <class T, Kind k>
struct TextType {
    using Value = T;
    using Read = const T&;
    using List = std::vector<T>;
    using OrNil = std::optional<T>;
    static constexpr Kind kind = k;

    // An empty text that was set is present, too, and is sent with length 0.
    static bool Present(const T&) { return true; }
};
// These are mere names for field lines and need no definition, since Type is specialized on them
// and no object of them is made. If sint32 were an alias of std::int32_t, it would be the same
// type as int32 and could not have a kind of its own.
struct sint32;
struct sint64;
struct fixed32;
struct fixed64;
struct sfixed32;
struct sfixed64;
struct bytes;

// clang-format off
template <> struct Type<std::int32_t> : NumberType<std::int32_t, Kind::Int32> {};
template <> struct Type<std::uint32_t> : NumberType<std::uint32_t, Kind::UInt32> {};
template <> struct Type<std::int64_t> : NumberType<std::int64_t, Kind::Int64> {};
template <> struct Type<std::uint64_t> : NumberType<std::uint64_t, Kind::UInt64> {};
template <> struct Type<sint32> : NumberType<std::int32_t, Kind::SInt32> {};
template <> struct Type<sint64> : NumberType<std::int64_t, Kind::SInt64> {};
template <> struct Type<fixed32> : NumberType<std::uint32_t, Kind::Fixed32> {};
template <> struct Type<fixed64> : NumberType<std::uint64_t, Kind::Fixed64> {};
template <> struct Type<sfixed32> : NumberType<std::int32_t, Kind::SFixed32> {};
template <> struct Type<sfixed64> : NumberType<std::int64_t, Kind::SFixed64> {};
template <> struct Type<float> : NumberType<float, Kind::Float> {};
template <> struct Type<double> : NumberType<double, Kind::Double> {};
template <> struct Type<bool> : NumberType<bool, Kind::Bool> {};
template <> struct Type<std::string> : TextType<std::string, Kind::String> {};
// The kind Bytes also decides in ScriptValue that scripts get nil for an absent field, which a
// string field doesn't do.
template <> struct Type<bytes> : TextType<Engine::Bytes, Kind::Bytes> {};

// clang-format on

template <class T>
T ValueOf(std::optional<T> value) {
    // An empty optional is the nil of a script and becomes 0, false or an empty text, so an absent
    // field holds its default.
    return value ? *std::move(value) : T();
}

// For messages null itself is nil and passes through. The caller's pointer is null once it was
// moved in here, which is why Assign_x marks the field before it calls this.
template <class T>
std::shared_ptr<T> ValueOf(std::shared_ptr<T> value) {
    return value;
}

// What a script reads: bytes that are absent are nil; other absent values are their type's default.
template <class T>
using ScriptValue = std::conditional_t<Type<T>::kind == Kind::Bytes, typename Type<T>::OrNil, typename Type<T>::Read>;

// The flag isn't needed here: clearing a field or assigning nil puts the default back, so the
// stored value is right for absent fields as well.
template <class T>
const T& ForScripts(const T& value, bool) {
    return value;
}

// Wins over the template for byte arrays, since a function that is no template is preferred when
// both match equally. The script gets a copy, and an empty array that is present stays distinct
// from nil.
inline std::optional<Engine::Bytes> ForScripts(const Engine::Bytes& value, bool isPresent) {
    return isPresent ? std::optional(value) : std::nullopt;
}

// Calls DescribeField for Number<1>, Number<2> and so on, as i starts at 0. The fold runs from
// left to right, so fields are described in order of their numbers, whatever the order of their
// lines. A number without a field ends in the empty overload that MESSAGE declares.
template <class Class, class Reader, int... i>
void DescribeFields(Reader& d, std::integer_sequence<int, i...>) {
    (Class::DescribeField(d, Number<i + 1>()), ...);
}
} // namespace Proto

// Holds the presence bits and the work that is the same for all message classes. A derived class
// adds its fields and a Layout. Copying a message copies the pointers to the messages inside it,
// so that both then share these.
class ProtoMessage {
  public:
    // How far a message could be read. Only a broken one holds less than was sent.
    enum class eReading { Complete, FieldMissing, Broken };

    virtual ~ProtoMessage() = default;

    // Calls Clear first, so the result doesn't mix with earlier content. A required field that is
    // missing in a message further inside also gives FieldMissing, with a warning that names the
    // first class found lacking one. Broken goes before FieldMissing.
    eReading Read(Engine::BytesView encoded);

    // True when all could be read and no required field is missing.
    bool Parse(Engine::BytesView encoded) { return Read(encoded) == eReading::Complete; }

    // Adds the encoding behind what the array already holds, with no length in front of it.
    void AppendTo(Engine::Bytes& encoded) const;
    Engine::Bytes Serialize() const;
    // Writes from an index on. False, and nothing written, when the room from there on is too small.
    bool Serialize(std::span<std::uint8_t> room, std::size_t index) const;
    // Encodes the whole message to count its bytes and keeps no result, so it costs about as much
    // as writing; a caller that needs the bytes anyway should take the size from them.
    int ByteSize() const;

    void Clear();
    bool IsInitialized() const; // looks at its own required fields, not at those of messages inside it
    std::string ToText() const;
    void Print() const; // to the standard output

    // The offsets in the Layout are applied to this object's memory, so an override must describe
    // the object's own class. MESSAGE provides it.
    virtual const Proto::Layout& GetLayout() const = 0;

    // For scripts, which work with a part of a byte array and may touch the size that was once kept here.
    bool ParsePart(const Engine::Bytes& buffer, int index, int size);
    // Writes into the bytes the buffer already has and doesn't enlarge it: false if the message
    // doesn't fit from index on, std::out_of_range if index is negative.
    bool SerializePart(Engine::Bytes& buffer, int index) const;

    // Lets scripts assign cached_byte_size without effect; reading it still gives the computed
    // ByteSize.
    void IgnoreSize(int) {}

    // Scripts know ParsePart and SerializePart as Parse and Serialize, so these two are registered
    // under names that differ from their C++ ones.
    DESCRIBE_CLASS(ProtoMessage, ()) {
        d.Member("Parse", &ProtoMessage::ParsePart);
        d.Member("Serialize", &ProtoMessage::SerializePart);
        d.Property("cached_byte_size", &ProtoMessage::ByteSize, &ProtoMessage::IgnoreSize);
        MEMBERS(ProtoMessage, ByteSize, Clear, IsInitialized, Print)
    }

  protected:
    using int32 = std::int32_t;
    using uint32 = std::uint32_t;
    using int64 = std::int64_t;
    using uint64 = std::uint64_t;
    using sint32 = Proto::sint32;
    using sint64 = Proto::sint64;
    using fixed32 = Proto::fixed32;
    using fixed64 = Proto::fixed64;
    using sfixed32 = Proto::sfixed32;
    using sfixed64 = Proto::sfixed64;
    using string = std::string;
    using bytes = Proto::bytes;
    // The word that may end a REQUIRED or OPTIONAL line; it reaches the field's Wire as true.
    static constexpr bool Secret = true;

    // Creating and copying are left to derived classes. Assigning through two ProtoMessage
    // references would copy the presence bits without the fields they speak of.
    ProtoMessage() = default;
    ProtoMessage(const ProtoMessage&) = default;
    ProtoMessage& operator=(const ProtoMessage&) = default;

    // Field 1 has bit 0 and field 32 has bit 31; other numbers would shift out of range. With
    // present at binary 101, fields 1 and 3 are there and field 2 is not.
    bool Has(int number) const { return present >> (number - 1) & 1; }

    // Changes one bit and leaves the others: from binary 101, Mark(2, true) gives 111, and Mark(1,
    // false) after that gives 110.
    void Mark(int number, bool there) {
        const std::uint32_t bit = 1u << (number - 1);
        present = there ? present | bit : present & ~bit;
    }

  private:
    // Its 32 bits match the 32 numbers that MESSAGE describes. A field with a higher number would
    // need both to grow.
    std::uint32_t present = 0; // one bit for each field that stands once

    // ProtoCodec::Present hands these bits to the reader, the writer and the printer, which work
    // on the fields without their accessors.
    friend class ProtoCodec;
};

// Each of these lines is a field: its place, its accessors and its description.
#define REQUIRED(number, type, name, ...) PROTO_SINGLE(number, type, name, Required __VA_OPT__(, ) __VA_ARGS__)
// __VA_OPT__ adds the comma just when something follows the name, so that a line without Secret
// passes no empty argument on.
#define OPTIONAL(number, type, name, ...) PROTO_SINGLE(number, type, name, Optional __VA_OPT__(, ) __VA_ARGS__)

// Needed once in each message class, with that class's own name; without it GetLayout stays pure
// and the class can't be created. The DescribeField with the ellipsis takes the numbers that have
// no field. An ellipsis is the worst possible match, so the overload from a field line wins where
// there is one.
#define MESSAGE(Class)                                                                                                 \
    DESCRIBE_CLASS(Class, (ProtoMessage)) {                                                                            \
        ::Proto::DescribeFields<Class>(d, std::make_integer_sequence<int, 32>());                                      \
    }                                                                                                                  \
    template <class Reader>                                                                                            \
    static void DescribeField(Reader&, ...) {}                                                                         \
    static const ::Proto::Layout& StaticLayout();                                                                      \
    const ::Proto::Layout& GetLayout() const override { return StaticLayout(); }

// The writer goes by the bit, so each function that changes the value also sets the bit. set_x
// looks at the member after the move, when the argument is already empty. Assign_x, for scripts,
// marks before it moves for the same reason. DescribeField gives a Layout the bare member, while
// other readers get Read_x and Assign_x, which respect the bit; if constexpr keeps the unused
// branch from being compiled for the reader at hand. The closing public: lets whatever follows in
// the class be public again.
#define PROTO_SINGLE(number, type, name, label, ...)                                                                   \
  public:                                                                                                              \
    ::Proto::Type<type>::Read name() const { return name##_; }                                                         \
    void set_##name(::Proto::Type<type>::Value value) {                                                                \
        name##_ = std::move(value);                                                                                    \
        Mark(number, ::Proto::Type<type>::Present(name##_));                                                           \
    }                                                                                                                  \
    bool has_##name() const { return Has(number); }                                                                    \
    void clear_##name() {                                                                                              \
        name##_ = ::Proto::Type<type>::Value();                                                                        \
        Mark(number, false);                                                                                           \
    }                                                                                                                  \
    template <class Reader>                                                                                            \
    static void DescribeField(Reader& d, ::Proto::Number<number>) {                                                    \
        constexpr ::Proto::Wire wire{number, ::Proto::Type<type>::kind,                                                \
                                     ::Proto::Label::label __VA_OPT__(, ) __VA_ARGS__};                                \
        if constexpr (std::is_same_v<Reader, ::Proto::Layout>) {                                                       \
            d.Member(#name, &DescribedClass::name##_, wire);                                                           \
        } else {                                                                                                       \
            d.Property(#name, &DescribedClass::Read_##name, &DescribedClass::Assign_##name, wire);                     \
            d.Member("has_" #name, &DescribedClass::has_##name);                                                       \
            d.Member("clear_" #name, &DescribedClass::clear_##name);                                                   \
        }                                                                                                              \
    }                                                                                                                  \
                                                                                                                       \
  private:                                                                                                             \
    ::Proto::Type<type>::Value name##_{};                                                                              \
    ::Proto::ScriptValue<type> Read_##name() const { return ::Proto::ForScripts(name##_, Has(number)); }               \
    void Assign_##name(::Proto::Type<type>::OrNil value) {                                                             \
        Mark(number, static_cast<bool>(value));                                                                        \
        name##_ = ::Proto::ValueOf(std::move(value));                                                                  \
    }                                                                                                                  \
                                                                                                                       \
  public:

// There is no has_x, as the writer visits lists whatever their bit says, and an empty list adds
// nothing to the encoding. REPEATED(5, int32, ids) gives ids_size(), ids(), ids(0), add_ids(7) and
// clear_ids(). The plain x() hands out the list itself for changes. Null messages may be added and
// count in x_size(), but the writer and the printer pass over them. Since x names three functions,
// Engine::Overload picks by signature the one to register. The macro takes three arguments, so a
// list can't be marked Secret.
#define REPEATED(number, type, name)                                                                                   \
  public:                                                                                                              \
    int name##_size() const { return static_cast<int>(name##_.size()); }                                               \
    ::Proto::Type<type>::List& name() { return name##_; }                                                              \
    const ::Proto::Type<type>::List& name() const { return name##_; }                                                  \
    ::Proto::Type<type>::Read name(std::size_t index) const { return name##_.at(index); }                              \
    void add_##name(::Proto::Type<type>::Value value) { name##_.push_back(std::move(value)); }                         \
    void clear_##name() { name##_.clear(); }                                                                           \
    template <class Reader>                                                                                            \
    static void DescribeField(Reader& d, ::Proto::Number<number>) {                                                    \
        constexpr ::Proto::Wire wire{number, ::Proto::Type<type>::kind, ::Proto::Label::Repeated};                     \
        if constexpr (std::is_same_v<Reader, ::Proto::Layout>) {                                                       \
            d.Member(#name, &DescribedClass::name##_, wire);                                                           \
        } else {                                                                                                       \
            d.Member(#name "_size", &DescribedClass::name##_size);                                                     \
            d.Member(#name, ::Engine::Overload<::Proto::Type<type>::List&()>(&DescribedClass::name), wire);            \
            d.Member(#name, ::Engine::Overload<::Proto::Type<type>::Read(std::size_t) const>(&DescribedClass::name));  \
            d.Member("add_" #name, &DescribedClass::add_##name);                                                       \
            d.Member("clear_" #name, &DescribedClass::clear_##name);                                                   \
        }                                                                                                              \
    }                                                                                                                  \
                                                                                                                       \
  private:                                                                                                             \
    ::Proto::Type<type>::List name##_;                                                                                 \
                                                                                                                       \
  public:
