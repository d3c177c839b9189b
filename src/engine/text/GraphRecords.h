#pragma once
#include <cstdint>
#include <string_view>

// The numbers of the published record format that its reader and its writer share.
namespace Engine::Graph {
enum class Record : std::uint8_t {
    Header,
    ClassAgain, // with the members of an earlier one
    UntypedSystemClass,
    UntypedClass,
    SystemClass,
    Class,
    Text,
    Array,
    Primitive,
    Reference,
    Null,
    End,
    Library,
    FewNulls,
    ManyNulls,
    PrimitiveArray,
    ObjectArray,
    TextArray
};
enum class Member : std::uint8_t {
    Primitive,
    Text,
    Object,
    SystemClass,
    Class,
    ObjectArray,
    TextArray,
    PrimitiveArray
};
enum class Primitive : std::uint8_t {
    None,
    Bool,
    Byte,
    Char,
    Decimal = 5,
    Double,
    Int16,
    Int32,
    Int64,
    SByte,
    Single,
    TimeSpan,
    DateTime,
    UInt16,
    UInt32,
    UInt64,
    Null,
    Text
};
} // namespace Engine::Graph
