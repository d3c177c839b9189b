/*
 * Holds one value of a type known at run time, in a small buffer inside the Value or else on the
 * heap. Room() drops the old content and picks the place, the caller constructs into it, and
 * Clear() undoes both with the functions of the held Type. To() and CanBe() share Convert(), which
 * picks a conversion by the wanted and the held type. Copy() stores references as Ref<Object> and
 * shared pointers as SharedObject, so that one branch serves them whatever class they point at.
 */
#include "engine/reflect/Value.h"
#include "engine/Error.h"
#include "engine/math/Vec.h"
#include "engine/reflect/Type.h"
#include "engine/routine/Callback.h"
#include "engine/text/Text.h"
#include "engine/time/Date.h"
#include <cmath>
#include <cstring>
#include <limits>

namespace Engine {
Value::Value(std::string text) { ::new (Room(TypeOf<std::string>())) std::string(std::move(text)); }

// Gives raw memory and already marks it as holding `held`. The caller must construct the value
// there at once, since Clear() will destroy whatever the type says is there.
void* Value::Room(const Type& held) {
    Clear();
    // A type without `move` goes to the heap even when it is small: moving a Value then passes on
    // the pointer and leaves the object where it is.
    if (held.size <= sizeof inline_ && held.alignment <= alignof(std::max_align_t) && held.move) {
        type = &held;
        return inline_;
    }
    // `heap` and `type` are set after the allocation, so that the Value stays empty if this
    // throws.
    heap_ = ::operator new(held.size, std::align_val_t(held.alignment));
    heap = true;
    type = &held;
    return heap_;
}

void Value::Clear() noexcept {
    if (!type) return;
    if (!type->trivial) type->destroy(Address());
    // The alignment must be the one given to operator new in Room(), so `type` may be reset only
    // after this.
    if (heap) ::operator delete(heap_, std::align_val_t(type->alignment));
    type = nullptr;
    heap = false;
}

// `from` must point at a value of `type`. A Value is copied as what it holds, so one doesn't end
// up inside another, and void gives an empty one.
Value Value::Copy(const Type& type, const void* from) {
    Value value;
    if (type.kind == Kind::Any) return *static_cast<const Value*>(from);
    if (type.kind == Kind::None) return value;
    if (!type.copy) throw Error(type.FullName() + " can't be copied.");
    if (type.kind == Kind::Reference) // every reference has the same layout
        ::new (value.Room(TypeOf<Ref<Object>>())) Ref<Object>(*static_cast<const Ref<Object>*>(from));
    else if (type.kind == Kind::Shared) {
        auto& shared = *static_cast<const std::shared_ptr<void>*>(from); // so has every shared pointer
        // A null pointer becomes an empty Value, so the line below has an object whose real class
        // it can ask for.
        if (!shared) return value;
        ::new (value.Room(TypeOf<SharedObject>())) SharedObject{shared, &type.part().Actual(shared.get())};
    } else
        type.copy(value.Room(type), from);
    return value;
}

Value Value::New(const Type& type) {
    Value value;
    if (!type.construct) throw Error("No new " + type.FullName() + " can be made.");
    type.construct(value.Room(type));
    return value;
}

Value::Value(const Value& other) {
    if (!other.type) return;
    // Bytes on the heap can't be shared between two owners, so a trivial value there takes the
    // other branch and gets memory of its own.
    if (other.type->trivial && !other.heap) {
        std::memcpy(inline_, other.inline_, sizeof inline_);
        type = other.type;
    } else
        other.type->copy(Room(*other.type), other.Address());
}

Value::Value(Value&& other) noexcept {
    if (!other.type) return;
    // Takes over the memory without touching the object. `other` must lose both its type and its
    // flag, or the memory would be freed twice.
    if (other.heap) {
        heap_ = other.heap_;
        heap = true;
        type = std::exchange(other.type, nullptr);
        other.heap = false;
    } else if (other.type->trivial) {
        std::memcpy(inline_, other.inline_, sizeof inline_);
        type = std::exchange(other.type, nullptr);
    } else {
        // `move` is present here, as Room() puts nothing without it in the buffer. The source
        // still holds a moved-from object, which Clear() destroys; it also resets the type, so
        // that is read first.
        other.type->move(inline_, other.inline_);
        type = other.type;
        other.Clear();
    }
}

Value& Value::operator=(const Value& other) {
    // The copy is complete before the old value goes, so this one keeps its content if copying
    // throws.
    if (this != &other) *this = Value(other);
    return *this;
}

Value& Value::operator=(Value&& other) noexcept {
    if (this != &other) {
        // The constructor below sets up a fresh object and frees nothing, so the old value has to
        // go first.
        Clear();
        ::new (this) Value(std::move(other));
    }
    return *this;
}

// A reference whose target is gone counts as none, too, although a type is still held.
bool Value::IsNone() const {
    if (!type) return true;
    if (auto* ref = Get<Ref<Object>>()) return !*ref;
    return false;
}

static double ReadFloat(const Type& type, const void* at) {
    return type.size == 4 ? double(*static_cast<const float*>(at)) : *static_cast<const double*>(at);
}

bool Value::operator==(const Value& other) const {
    // Values of different types are unequal even when they look alike, such as an int 5 and a
    // 64-bit 5. Two that are both none are equal, so a dead reference equals an empty Value.
    if (type != other.type) return IsNone() && other.IsNone();
    if (!type) return true;
    if (type->kind == Kind::Float) {
        double x = ReadFloat(*type, Address()), y = ReadFloat(*type, other.Address());
        // Unlike in C++, NaN equals NaN here; Hash() gives every NaN the same number to match.
        return x == y || (std::isnan(x) && std::isnan(y));
    }
    // Without `equal`, a value is equal to itself alone.
    return type->equal ? type->equal(Address(), other.Address()) : Address() == other.Address();
}

std::size_t Value::Hash() const {
    if (!type) return 0;
    if (type->kind == Kind::Float) {
        double x = ReadFloat(*type, Address());
        return std::isnan(x) ? 1 : std::hash<double>()(x); // +0 and −0 have one hash
    }
    if (auto* shared = Get<SharedObject>()) return std::hash<void*>()(shared->object.get());
    return type->hash ? type->hash(Address()) : 0;
}

namespace {
bool IsNumber(const Type& type) {
    return type.kind == Kind::Integer || type.kind == Kind::Float || type.kind == Kind::Bool || type.kind == Kind::Enum;
}

// One unit of a string, not a small number.
bool IsCharacter(const Type& type) { return &type == &TypeOf<char16_t>() || &type == &TypeOf<char>(); }

// `unsigned64` tells that `value` carries the bits of an unsigned 64-bit number, so a negative one
// then means 2^63 or more.
bool Fits(const Type& type, std::int64_t value, bool unsigned64) {
    const bool isEnum = type.kind == Kind::Enum;
    // A shift by 64 bits isn't possible, so this size is decided by sign. -1 fits a signed type
    // alone, and the bits of 2^64 - 1 an unsigned one alone.
    if (type.size == 8) return isEnum || value >= 0 || type.isSigned != unsigned64;
    if (unsigned64 && value < 0) return false;
    std::int64_t span = std::int64_t(1) << (type.size * 8);
    // For one byte the span is 256, so an enumeration takes -128 to 255: 200 fits without having a
    // name, 300 doesn't.
    if (isEnum) return value >= -span / 2 && value < span; // flags are written with and without a sign
    return type.isSigned ? value >= -span / 2 && value < span / 2 : value >= 0 && value < span;
}

bool IsUnsigned64(const Type& type) { return type.kind == Kind::Integer && type.size == 8 && !type.isSigned; }

double ReadAsDouble(const Type& type, const void* at) {
    if (type.kind == Kind::Float) return ReadFloat(type, at);

    const std::int64_t whole = type.ReadInteger(at);
    return IsUnsigned64(type) ? double(std::uint64_t(whole)) : double(whole);
}

// Writes a number of type `from` as one of type `to`. Returns false if it doesn't fit.
bool ConvertNumber(const Type& from, const void* at, const Type& to, void* into) {
    if (to.kind == Kind::Float) {
        const double value = ReadAsDouble(from, at);
        if (to.size == 4)
            *static_cast<float*>(into) = float(value);
        else
            *static_cast<double*>(into) = value;
        return true;
    }

    std::int64_t whole;
    bool isUnsigned64 = IsUnsigned64(from);
    if (from.kind == Kind::Float) {
        constexpr double TwoTo63 = 0x1p63;
        // Rounds to a whole number in the current rounding mode, by default with halves to even.
        const double value = std::nearbyint(ReadFloat(from, at));
        // Written as a negation so that NaN, for which each comparison is false, is refused as
        // well. The range covers signed and unsigned 64 bits together.
        if (!(value >= -TwoTo63 && value < 2 * TwoTo63)) return false; // not a number, or too large
        isUnsigned64 = value >= TwoTo63;
        // From 2^63 on a direct cast to a signed number would be undefined, so it goes through the
        // unsigned type and keeps the bits.
        whole = isUnsigned64 ? std::int64_t(std::uint64_t(value)) : std::int64_t(value);
    } else {
        whole = from.ReadInteger(at);
    }

    // Asks the float itself and not `whole`, since 0.4 rounds to 0 but is still true.
    if (to.kind == Kind::Bool) {
        *static_cast<bool*>(into) = from.kind == Kind::Float ? ReadFloat(from, at) != 0 : whole != 0;
        return true;
    }
    if (!Fits(to, whole, isUnsigned64)) return false;
    to.WriteInteger(into, whole);
    return true;
}

bool ConvertText(std::string_view text, const Type& to, void* into) {
    // Takes an optional or a pointer, and gives false when it is empty. Parsed numbers pass
    // through ConvertNumber() as well, so the text "300" is refused for an enumeration of one
    // byte.
    auto put = [&](const auto& value) {
        return value && ConvertNumber(TypeOf<std::remove_cvref_t<decltype(*value)>>(), &*value, to, into);
    };
    switch (to.kind) {
    case Kind::Enum:
        return put(to.EnumValue(Text::TrimmedPart(text)));
    case Kind::Bool:
        return put(Text::ReadBool(text));
    case Kind::Float:
        return to.size == 4 ? put(Text::ReadFloat(text)) : put(Text::ReadDouble(text));
    default:
        // Comes before the integers, as characters are integers too: "5" is meant as a sign, and
        // "ab" has one unit too many.
        if (IsCharacter(to)) {
            const std::u16string units = Text::Units(text);
            return put(units.size() == 1 ? &units[0] : nullptr);
        }
        return to.isSigned ? put(Text::ReadSigned(text, int(to.size) * 8))
                           : put(Text::ReadUnsigned(text, int(to.size) * 8));
    }
}

// The conversions. Each returns nothing if the value can't be read as the wanted type.

std::optional<Value> ToNumber(const Value& value, const Type& wanted) {
    // `wanted` must be a number, as Convert() makes sure. The result is made first to have an
    // address to write to, and is dropped when the conversion fails.
    Value result = Value::New(wanted);
    const std::string* text = value.Get<std::string>();
    const bool isConverted = text ? ConvertText(*text, wanted, result.Address())
                                  : IsNumber(*value.HeldType()) &&
                                        ConvertNumber(*value.HeldType(), value.Address(), wanted, result.Address());
    return isConverted ? std::optional(std::move(result)) : std::nullopt;
}

std::optional<Value> ToReference(const Value& value, const Type& wanted) {
    const auto* reference = value.Get<Ref<Object>>();
    if (!reference) return {};
    const Type& part = wanted.part();
    // The class is checked on a living target alone. An empty or dead reference has no object to
    // ask, and can be read as a reference to any class.
    if (*reference && part.fromObject && !part.fromObject(reference->Get())) return {};

    Value result = Value::New(wanted);
    wanted.assign(result.Address(), reference); // every reference has the same layout
    return result;
}

std::optional<Value> ToShared(const Value& value, const Type& wanted) {
    const auto* shared = value.Get<SharedObject>();
    // As() moves the address to the wanted base, and gives null when the object isn't of that
    // class.
    void* object = shared ? shared->type->As(shared->object.get(), wanted.part()) : nullptr;
    if (!object) return {};

    Value result = Value::New(wanted);
    *static_cast<std::shared_ptr<void>*>(result.Address()) = {shared->object, object}; // so has every shared pointer
    return result;
}

// A script's function fits every callback.
std::optional<Value> ToCallback(const Value& value, const Type& wanted) {
    // A callback with no script function behind it gives nothing here and can be read as its own
    // type alone, which To() settles earlier.
    auto function = value.HeldType()->callback->script(value.Address());
    if (!function) return {};

    Value result = Value::New(wanted);
    wanted.callback->make(result.Address(), std::move(function));
    return result;
}

std::optional<Value> ToDate(const Value& value) {
    const std::string* text = value.Get<std::string>();
    const auto date = text ? Text::TryReadDate(*text) : std::nullopt;
    return date ? std::optional<Value>(*date) : std::nullopt;
}

// Whether a script's nil can stand for it.
bool CanBeEmpty(const Type& type) {
    constexpr Kind Kinds[] = {Kind::Reference, Kind::Shared, Kind::Weak, Kind::List, Kind::Map, Kind::Callback};
    return std::ranges::count(Kinds, type.kind) > 0;
}

std::optional<Value> Convert(const Value& value, const Type& wanted) {
    if (wanted.kind == Kind::Optional) {
        Value result = Value::New(wanted);
        // To() throws when the content doesn't fit, instead of returning nothing; CanBe() catches
        // that. A none leaves the optional empty.
        if (!value.IsNone()) wanted.list->add(result.Address(), value.To(wanted.part()).Address());
        return result;
    }

    const Type* held = value.HeldType();
    // Has to come before the branches below, which look into `held`.
    if (!held) return CanBeEmpty(wanted) ? std::optional(Value::New(wanted)) : std::nullopt;
    if (wanted.kind == Kind::Reference) return ToReference(value, wanted);
    if (wanted.kind == Kind::Shared) return ToShared(value, wanted);
    if (wanted.kind == Kind::Callback && held->kind == Kind::Callback) return ToCallback(value, wanted);

    // An object held by a shared pointer can be read as its class or a base by value: the result
    // is a copy of that part, separate from the shared object.
    if (const auto* shared = value.Get<SharedObject>(); shared && shared->type->Is(wanted))
        return Value::Copy(wanted, shared->type->As(shared->object.get(), wanted));
    // Only numbers and dates turn into text by themselves. Text() has words for other values, too,
    // but those serve for display and messages.
    if (wanted.kind == Kind::Text && (IsNumber(*held) || value.Is<Date>())) return Value(value.Text());
    if (&wanted == &TypeOf<Date>()) return ToDate(value);
    return IsNumber(wanted) ? ToNumber(value, wanted) : std::nullopt;
}
} // namespace

Value Value::To(const Type& wanted) const {
    if (type == &wanted || wanted.kind == Kind::Any) return *this;
    if (std::optional<Value> converted = Convert(*this, wanted)) return *std::move(converted);

    const std::string held = type ? "\"" + Text() + "\" (" + type->FullName() + ")" : "none";
    throw Error(held + " can't be read as " + wanted.FullName() + ".");
}

// Carries out the whole conversion and drops the result, so it costs as much as To().
bool Value::CanBe(const Type& wanted) const noexcept {
    try {
        return type == &wanted || wanted.kind == Kind::Any || Convert(*this, wanted);
    } catch (const Error&) {
        return false;
    }
}

std::string Value::Text() const {
    namespace Text = ::Engine::Text;
    // Also covers dead references, so that Describe() below has a living target.
    if (IsNone()) return "";
    switch (type->kind) {
    case Kind::Text:
        return *Get<std::string>();
    case Kind::Bool:
        return *Get<bool>() ? "True" : "False";
    case Kind::Enum:
        return type->EnumName(type->ReadInteger(Address()));
    case Kind::Integer:
        if (auto* unit = Get<char16_t>()) return Text::FromUnits({unit, 1});
        if (auto* byte = Get<char>()) return std::string(1, *byte);
        // ReadInteger() gives signed 64 bits. The largest unsigned number would print as -1
        // without the cast back.
        return type->isSigned ? std::to_string(type->ReadInteger(Address()))
                              : std::to_string(std::uint64_t(type->ReadInteger(Address())));
    case Kind::Float:
        // A float is written as a float: widened to double first, 0.1f would show the digits of
        // its rounding error.
        return type->size == 4 ? Text::Of(As<float>()) : Text::Of(As<double>());
    default:
        if (auto* ref = Get<Ref<Object>>()) return (*ref)->Describe();
        if (auto* shared = Get<SharedObject>()) return shared->type->FullName();
        if (auto* date = Get<Date>()) return ToText(*date);
        if (auto* point = Get<Vec2>()) return ToText(*point);
        if (auto* point = Get<Vec3>()) return ToText(*point);
        if (auto* point = Get<Vec4>()) return ToText(*point);
        return type->FullName();
    }
}
} // namespace Engine
