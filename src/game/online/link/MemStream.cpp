/*
 * Encodes values by appending their memory to a byte vector, and decodes them by copying from a
 * span while a position moves on. Fixed-size values share one path in each direction. A fixed-size
 * read that finds too few bytes complains and yields a fallback, whereas a string with an
 * impossible length throws. Reads must follow the order and types of the writes, since nothing in
 * the data tells them apart.
 */
#include "game/online/link/MemStream.h"
#include "engine/Error.h"
#include "game/online/link/Complaints.h"
#include <bit>
#include <cstring>

namespace Online {
using namespace Engine;

namespace {
static_assert(std::endian::native == std::endian::little, "values are copied as they lie in memory");

// A string's length takes 7 bits of each byte; the eighth says that another byte follows.
constexpr int LengthBitsPerByte = 7;
constexpr std::uint8_t MoreLengthBytes = 0x80;
constexpr int MaxLengthBytes = 5;

// The span points at the argument itself, so it has to be used before that goes away.
template <class T>
ByteSpan BytesOf(const T& value) {
    return {reinterpret_cast<const std::uint8_t*>(&value), sizeof value};
}

void Overwrite(std::vector<std::uint8_t>& bytes, int pos, ByteSpan value) {
    // The sign needs its own test: the sum is unsigned, so a `pos` of -1 with 4 bytes would come
    // out as 3 and pass.
    if (pos < 0 || pos + value.size() > bytes.size()) throw Error("insert outside the written bytes");
    std::ranges::copy(value, bytes.begin() + pos);
}
} // namespace

void MemWrite::WriteByte(std::uint8_t value) { bytes.push_back(value); }

void MemWrite::WriteBool(bool value) { WriteByte(value ? 1 : 0); }

void MemWrite::WriteShort(std::int16_t value) { WriteBytes(BytesOf(value)); }

void MemWrite::WriteUShort(std::uint16_t value) { WriteBytes(BytesOf(value)); }

void MemWrite::WriteInt(std::int32_t value) { WriteBytes(BytesOf(value)); }

void MemWrite::WriteUInt(std::uint32_t value) { WriteBytes(BytesOf(value)); }

void MemWrite::WriteFloat(float value) { WriteBytes(BytesOf(value)); }

void MemWrite::WriteVec2(Vec2 value) { WriteBytes(BytesOf(value)); }

void MemWrite::WriteVec3(Vec3 value) { WriteBytes(BytesOf(value)); }

void MemWrite::WriteQuaternion(Rotation value) { WriteBytes(BytesOf(value)); }

// A length of 300 is written as AC 02: the low 7 bits, 2C, with the continuation bit, then 300 >>
// 7 = 2. Lengths up to 127 take a single byte, and an empty string is just a zero.
void MemWrite::WriteString(std::string_view value) {
    std::size_t length = value.size();
    for (; length >= MoreLengthBytes; length >>= LengthBitsPerByte)
        WriteByte(static_cast<std::uint8_t>(length | MoreLengthBytes));
    WriteByte(static_cast<std::uint8_t>(length));
    bytes.insert(bytes.end(), value.begin(), value.end());
}

void MemWrite::WriteBytes(ByteSpan value) { bytes.insert(bytes.end(), value.begin(), value.end()); }

void MemWrite::InsertByte(int pos, std::uint8_t value) { Overwrite(bytes, pos, BytesOf(value)); }

void MemWrite::InsertUShort(int pos, std::uint16_t value) { Overwrite(bytes, pos, BytesOf(value)); }

void MemWrite::InsertInt(int pos, std::int32_t value) { Overwrite(bytes, pos, BytesOf(value)); }

void MemReader::SeekCurrent(int offset) {
    // Compares without adding first, so that a huge offset can't overflow the position.
    if (offset < -position || offset > GetRemainderLength()) {
        Complain("seek current out of range. current:{0} offset:{1} length:{2}", position, offset, bytes.size());
        return;
    }
    position += offset;
}

template <class T>
T MemReader::Read(std::string_view kind, T otherwise) {
    if (std::cmp_less(GetRemainderLength(), sizeof(T))) {
        Complain("read {0} out of range.", kind);
        return otherwise;
    }

    T value;
    // Copied rather than cast, because a value may start at any address, aligned or not.
    std::memcpy(&value, bytes.data() + position, sizeof value);
    position += sizeof value;
    return value;
}

std::uint8_t MemReader::ReadByte() { return Read<std::uint8_t>("byte"); }

bool MemReader::ReadBool() { return Read<std::uint8_t>("bool") != 0; }

std::int16_t MemReader::ReadShort() { return Read<std::int16_t>("short"); }

std::uint16_t MemReader::ReadUShort() { return Read<std::uint16_t>("ushort"); }

std::int32_t MemReader::ReadInt() { return Read<std::int32_t>("int"); }

std::uint32_t MemReader::ReadUInt() { return Read<std::uint32_t>("uint"); }

float MemReader::ReadFloat() { return Read<float>("float"); }

Vec2 MemReader::ReadVec2() { return Read<Vec2>("vec2"); }

Vec3 MemReader::ReadVec3() { return Read<Vec3>("vec3"); }

// Here a failed read yields the identity instead of zeros.
Rotation MemReader::ReadQuaternion() { return Read("quaternion", Rotation::Identity); }

ByteSpan MemReader::ReadBytes(int count) {
    if (count < 0 || count > GetRemainderLength()) {
        Complain("read bytes out of range.");
        return {};
    }

    position += count;
    return bytes.subspan(position - count, count);
}

// Reverses WriteString: AC 02 gives 2C + (2 << 7) = 44 + 256 = 300. With no data left, the first
// read complains and returns 0, so the result is an empty string. When it throws, the position has
// already moved past the length bytes that were read.
std::string MemReader::ReadString() {
    std::uint8_t group = Read<std::uint8_t>("string");
    std::uint64_t length = group & ~MoreLengthBytes;
    for (int count = 1; group & MoreLengthBytes; ++count) {
        // A fifth byte that still announces another is refused. Five groups make 35 bits, which is
        // why the length is kept in 64.
        if (count == MaxLengthBytes || GetRemainderLength() == 0) throw Error("a string's length doesn't end");
        group = ReadByte();
        length |= static_cast<std::uint64_t>(group & ~MoreLengthBytes) << count * LengthBitsPerByte;
    }
    // Must come before the cast to int below, which a larger length wouldn't survive.
    if (std::cmp_greater(length, GetRemainderLength())) throw Error("a string is longer than the data");

    const ByteSpan text = bytes.subspan(position, length);
    position += static_cast<int>(length);
    return Text::FromBytes(std::string(text.begin(), text.end()));
}
} // namespace Online
