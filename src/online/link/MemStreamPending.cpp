/*
 * Holds placeholder bodies for the writing and reading halves of a byte stream. Each one passes
 * its name to NOT_BUILT; no byte is stored and no position moves. The readers then return a
 * value-initialised result, which looks the same as real data of that value.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/link/MemStream.h"

auto Online::MemWrite::WriteByte(unsigned char) -> void { NOT_BUILT("WriteByte"); }

auto Online::MemWrite::WriteBool(bool) -> void { NOT_BUILT("WriteBool"); }

// An int argument narrows silently at the call: 40000 arrives here as -25536, so pick the signed
// or unsigned variant by the value's range.
auto Online::MemWrite::WriteShort(short) -> void { NOT_BUILT("WriteShort"); }

// Values above 65535 wrap before the body runs: 70000 arrives as 4464.
auto Online::MemWrite::WriteUShort(unsigned short) -> void { NOT_BUILT("WriteUShort"); }

auto Online::MemWrite::WriteInt(int) -> void { NOT_BUILT("WriteInt"); }

auto Online::MemWrite::WriteUInt(unsigned int) -> void { NOT_BUILT("WriteUInt"); }

auto Online::MemWrite::WriteFloat(float) -> void { NOT_BUILT("WriteFloat"); }

auto Online::MemWrite::WriteVec2(Engine::Vec2) -> void { NOT_BUILT("WriteVec2"); }

auto Online::MemWrite::WriteVec3(Engine::Vec3) -> void { NOT_BUILT("WriteVec3"); }

auto Online::MemWrite::WriteQuaternion(Engine::Rotation) -> void { NOT_BUILT("WriteQuaternion"); }

// The text is only borrowed for the call, and the body keeps no view of it.
auto Online::MemWrite::WriteString(std::basic_string_view<char>) -> void { NOT_BUILT("WriteString"); }

auto Online::MemWrite::WriteBytes(std::span<const unsigned char>) -> void { NOT_BUILT("WriteBytes"); }

auto Online::MemWrite::InsertByte(int, unsigned char) -> void { NOT_BUILT("InsertByte"); }

auto Online::MemWrite::InsertUShort(int, unsigned short) -> void { NOT_BUILT("InsertUShort"); }

// Both parameters are int, so swapped arguments compile without complaint.
auto Online::MemWrite::InsertInt(int, int) -> void { NOT_BUILT("InsertInt"); }

auto Online::MemReader::SeekCurrent(int) -> void { NOT_BUILT("SeekCurrent"); }

// Gives 0 if NOT_BUILT returns, which a caller can't tell from a zero byte in the data.
auto Online::MemReader::ReadByte() -> unsigned char {
    NOT_BUILT("ReadByte");
    return {};
}

// The fallback is false.
auto Online::MemReader::ReadBool() -> bool {
    NOT_BUILT("ReadBool");
    return {};
}

auto Online::MemReader::ReadShort() -> short {
    NOT_BUILT("ReadShort");
    return {};
}

auto Online::MemReader::ReadUShort() -> unsigned short {
    NOT_BUILT("ReadUShort");
    return {};
}

auto Online::MemReader::ReadInt() -> int {
    NOT_BUILT("ReadInt");
    return {};
}

auto Online::MemReader::ReadUInt() -> unsigned int {
    NOT_BUILT("ReadUInt");
    return {};
}

auto Online::MemReader::ReadFloat() -> float {
    NOT_BUILT("ReadFloat");
    return {};
}

auto Online::MemReader::ReadVec2() -> Engine::Vec2 {
    NOT_BUILT("ReadVec2");
    return {};
}

auto Online::MemReader::ReadVec3() -> Engine::Vec3 {
    NOT_BUILT("ReadVec3");
    return {};
}

auto Online::MemReader::ReadQuaternion() -> Engine::Rotation {
    NOT_BUILT("ReadQuaternion");
    return {};
}

// Returns the string by value, so the result doesn't depend on the reader's lifetime; here it is
// empty.
auto Online::MemReader::ReadString() -> std::basic_string<char> {
    NOT_BUILT("ReadString");
    return {};
}
