#pragma once
#include "engine/math/Rotation.h"
#include <cstdint>
#include <span>
#include <string>
#include <vector>

// The encoding of every status record and room command: values back to back, little-endian, without tags.
// A string is its length in groups of 7 bits, lowest first, and then its UTF-8 bytes.
namespace Online {
using ByteSpan = std::span<const std::uint8_t>;

class MemWrite {
  public:
    // Empties the writer, which keeps its memory.
    void Reset() { bytes.clear(); }

    int GetSize() const { return static_cast<int>(bytes.size()); }

    // Valid until the next write.
    ByteSpan GetBuffer() const { return bytes; }

    void WriteByte(std::uint8_t value);
    void WriteBool(bool value);
    void WriteShort(std::int16_t value);
    void WriteUShort(std::uint16_t value);
    void WriteInt(std::int32_t value);
    void WriteUInt(std::uint32_t value);
    void WriteFloat(float value);
    void WriteVec2(Engine::Vec2 value);
    void WriteVec3(Engine::Vec3 value);
    void WriteQuaternion(Engine::Rotation value);
    void WriteString(std::string_view value);
    void WriteBytes(ByteSpan value);

    // Overwrite a placeholder that was written at `pos`. Throw if it lies outside what was written.
    void InsertByte(int pos, std::uint8_t value);
    void InsertUShort(int pos, std::uint16_t value);
    void InsertInt(int pos, std::int32_t value);

  private:
    std::vector<std::uint8_t> bytes;
};

// Reads from bytes that the caller keeps. A read past the end logs an error, returns zero and doesn't move.
class MemReader {
  public:
    explicit MemReader(ByteSpan data) : bytes(data) {}

    int GetPosition() const { return position; }

    int GetRemainderLength() const { return static_cast<int>(bytes.size()) - position; }

    // Logs an error and stays if the move would leave the data.
    void SeekCurrent(int offset);

    std::uint8_t ReadByte();
    bool ReadBool();
    std::int16_t ReadShort();
    std::uint16_t ReadUShort();
    std::int32_t ReadInt();
    std::uint32_t ReadUInt();
    float ReadFloat();
    Engine::Vec2 ReadVec2();
    Engine::Vec3 ReadVec3();
    Engine::Rotation ReadQuaternion();
    // Throws if the string is announced as longer than the rest.
    std::string ReadString();
    // Returns the next bytes without copying them; none if there are too few.
    ByteSpan ReadBytes(int count);

  private:
    template <class T>
    T Read(std::string_view kind, T otherwise = {});

    ByteSpan bytes;
    int position = 0;
};
} // namespace Online
