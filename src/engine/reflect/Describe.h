#pragma once
#include "engine/reflect/ForEach.h"
#include <cstdint>
#include <span>
#include <string_view>
#include <type_traits>

// What data files, tables, messages, scripts and tools know of a class, said once, at the end of its declaration:
//
//     struct Girl : Engine::Component {
//         float speed = 3;
//         void Jump(float height);
//         static int Count();
//         DESCRIBE(Girl, (Engine::Component), speed, Jump, Count)
//     };
//
// and once in its source file: REGISTER(Girl) (engine/reflect/Register.h). A template or scene can then name the
// class, a script can call it. Members may be private. Where a name alone doesn't say enough, the long form does:
//
//         DESCRIBE_CLASS(Girl, (Engine::Component)) {
//             MEMBERS(Girl, speed, Count)
//             d.Member("hp", &Girl::hp, Engine::ReadOnly);
//             d.Member("Jump", Engine::Overload<void(float)>(&Girl::Jump), Engine::Defaults(1.5f));
//             d.Property("enabled", &Girl::Enabled, &Girl::SetEnabled); // the setter may be left out
//             d.Constant("Most", 5);
//             d.Constructor(Engine::Takes<int, float>{});
//         }
//
// An enumeration is defined and described at once; its entries may have values:
//
//     DEFINE_ENUM(eColour, int, Red, Green = 5, Blue)
//
// Inside a class it is DEFINE_NESTED_ENUM. It is an `enum class`; DESCRIBE_ENUM describes one that stands already.
//
// The body is a template over the reader `d`, so a header that only declares costs next to nothing, and whoever needs
// more than the types do (field numbers of messages, say) reads the same body with a reader of its own.

#define DESCRIBE_CLASS(Class, bases)                                                                                   \
    friend struct ::Engine::DescriptionAccess;                                                                         \
    using DescribedClass = Class;                                                                                      \
    using DescribedBases = ::Engine::Takes<ENGINE_UNWRAP bases>;                                                       \
    template <class Reader>                                                                                            \
    static void DescribeMembers([[maybe_unused]] Reader& d)
#define MEMBERS(Class, ...) ENGINE_FOR_EACH(ENGINE_DESCRIBE_MEMBER, Class, __VA_ARGS__)
#define DESCRIBE(Class, bases, ...)                                                                                    \
    DESCRIBE_CLASS(Class, bases) { MEMBERS(Class, __VA_ARGS__) }

#define DEFINE_ENUM(Enum, Number, ...)                                                                                 \
    enum class Enum : Number { __VA_ARGS__ };                                                                          \
    DESCRIBE_ENUM(Enum, __VA_ARGS__)
#define DEFINE_NESTED_ENUM(Enum, Number, ...)                                                                          \
    enum class Enum : Number { __VA_ARGS__ };                                                                          \
    friend DESCRIBE_ENUM(Enum, __VA_ARGS__)
#define DESCRIBE_ENUM(Enum, ...)                                                                                       \
    inline std::span<const ::Engine::Enumerator> DescribeEnumerators(Enum*) {                                          \
        using enum Enum;                                                                                               \
        static constexpr ::Engine::Enumerator list[] = {                                                               \
            ENGINE_FOR_EACH(ENGINE_DESCRIBE_ENUMERATOR, Enum, __VA_ARGS__)};                                           \
        return list;                                                                                                   \
    }

#define ENGINE_UNWRAP(...) __VA_ARGS__
#define ENGINE_DESCRIBE_MEMBER(Class, name) d.Member(#name, &Class::name);
// The cast binds tighter than the "=" of an entry with a value, which then assigns to a copy and changes nothing.
#define ENGINE_DESCRIBE_ENUMERATOR(Enum, entry) {#entry, (::Engine::EnumeratorValue<Enum>)Enum::entry},

namespace Engine {
template <class... T>
struct Takes {};

template <class Enum>
struct EnumeratorValue {
    Enum value;

    constexpr explicit EnumeratorValue(Enum v) : value(v) {}

    constexpr const EnumeratorValue& operator=(auto) const { return *this; }
};

// One name of an enumeration with its value.
struct Enumerator {
    std::string_view name;
    std::int64_t value;

    template <class Enum>
    constexpr Enumerator(std::string_view entry, EnumeratorValue<Enum> v)
        : name(entry.substr(0, entry.find_first_of(" ="))), value(static_cast<std::int64_t>(v.value)) {}
};

struct ReadOnlyMark {};

struct WriteOnlyMark {};

struct HiddenMark {};

struct NotSavedMark {};

struct PrivateMark {};

inline constexpr ReadOnlyMark ReadOnly;   // scripts and data can't set the member
inline constexpr WriteOnlyMark WriteOnly; // ... can't read it
inline constexpr HiddenMark Hidden;       // scripts don't see it
inline constexpr NotSavedMark NotSaved;   // JSON and copies leave it out
inline constexpr PrivateMark Private;     // its name is unknown to derived classes

template <class... T>
struct DefaultValues {
    void ForEach(auto&&) const {}
};

template <class First, class... Rest>
struct DefaultValues<First, Rest...> {
    First first;
    DefaultValues<Rest...> rest;

    constexpr DefaultValues(First f, Rest... r) : first(static_cast<First&&>(f)), rest{static_cast<Rest&&>(r)...} {}

    void ForEach(auto&& visit) const {
        visit(first);
        rest.ForEach(visit);
    }
};

// The values of a method's last parameters when a caller leaves them out.
template <class... T>
constexpr DefaultValues<T...> Defaults(T... values) {
    return {static_cast<T&&>(values)...};
}

template <class Signature>
struct OverloadPicker;

template <class Result, class... Arguments>
struct OverloadPicker<Result(Arguments...)> {
    template <class Class>
    constexpr auto operator()(Result (Class::*f)(Arguments...)) const {
        return f;
    }

    constexpr auto operator()(Result (*f)(Arguments...)) const { return f; }
};

template <class Result, class... Arguments>
struct OverloadPicker<Result(Arguments...) const> {
    template <class Class>
    constexpr auto operator()(Result (Class::*f)(Arguments...) const) const {
        return f;
    }
};
// Picks one of several methods of one name by its signature: Overload<void(int)>(&Girl::Jump).
template <class Signature>
inline constexpr OverloadPicker<Signature> Overload{};

// The only way to a class's description, private members included.
struct DescriptionAccess {
    template <class T>
    static constexpr bool Has() {
        if constexpr (requires { typename T::DescribedClass; })
            return std::is_same_v<typename T::DescribedClass, T>; // a derived class doesn't inherit its base's
        else
            return false;
    }

    template <class T>
    static auto Bases() {
        return typename T::DescribedBases();
    }

    template <class T, class Reader>
    static void Read(Reader& reader) {
        T::DescribeMembers(reader);
    }
};
template <class T>
concept Described = DescriptionAccess::Has<T>();
template <class T>
concept DescribedEnum = std::is_enum_v<T> && requires { DescribeEnumerators(static_cast<T*>(nullptr)); };
} // namespace Engine
