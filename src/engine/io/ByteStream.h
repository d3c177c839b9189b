#pragma once
#include "engine/Error.h"
#include "engine/io/Bytes.h"
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

namespace Engine::File {
class Stream;
}

namespace Engine {
struct EndOfData : Error {
    using Error::Error;
};

// Reads of binary data: little-endian numbers, a bool as one byte. A read past the end throws EndOfData and leaves the
// position where it was. Memory, foreign bytes and files share these reads.
class ByteSource {
  public:
    virtual ~ByteSource() = default;
    virtual std::size_t Length() const = 0;
    virtual std::size_t Position() const = 0;
    virtual void Seek(std::size_t position) = 0; // throws EndOfData beyond the length

    std::size_t Left() const { return Length() - Position(); }

    template <class T>
        requires std::is_arithmetic_v<T>
    T Read() {
        if constexpr (std::is_same_v<T, bool>)
            return Read<std::uint8_t>() != 0;
        else {
            T value;
            ReadInto(&value, sizeof value);
            return value;
        }
    }

    void ReadInto(void* to, std::size_t count) {
        if (count > Left()) RaiseEnd(count);
        Fetch(to, count);
    }

    Engine::Bytes ReadBytes(std::size_t count);
    std::uint32_t ReadGroups();  // a number in groups of 7 bits, lowest first
    std::string ReadText();      // its length in bytes as groups of 7 bits, then UTF-8
    std::string ReadUnitsText(); // its length in 16-bit units as 4 bytes, then so many characters in UTF-8

  protected:
    ByteSource() = default;
    ByteSource(const ByteSource&) = default;
    ByteSource& operator=(const ByteSource&) = default;
    [[noreturn]] void RaiseEnd(std::size_t wanted) const;
    virtual void Fetch(void* to, std::size_t count) = 0; // so many are left
};

// Bytes that someone else holds.
class ByteReader final : public ByteSource {
  public:
    explicit ByteReader(BytesView data, std::size_t from = 0) : bytes(data) { Seek(from); }

    std::size_t Length() const override { return bytes.size(); }

    std::size_t Position() const override { return position; }

    void Seek(std::size_t to) override;

  private:
    void Fetch(void* to, std::size_t count) override;
    BytesView bytes;
    std::size_t position = 0;
};

// An open file, which must outlive this.
class FileReader final : public ByteSource {
  public:
    explicit FileReader(File::Stream& stream) : file(stream) {}

    std::size_t Length() const override;
    std::size_t Position() const override;
    void Seek(std::size_t to) override;

  private:
    void Fetch(void* to, std::size_t count) override;
    File::Stream& file;
};

// Bytes in memory that grow by themselves. Writing in the middle overwrites.
class ByteStream final : public ByteSource {
  public:
    ByteStream() = default;

    explicit ByteStream(Engine::Bytes data) : bytes(std::move(data)) {}

    std::size_t Length() const override { return bytes.size(); }

    std::size_t Position() const override { return position; }

    void Seek(std::size_t to) override;

    void Clear() { Resize(0); } // keeps the room

    void Resize(std::size_t length);

    BytesView Bytes() const { return bytes; } // until the next write

    Engine::Bytes Take(); // the bytes themselves; the stream is empty then

    // Write<std::int16_t>(value) cuts a whole number to its low bits.
    template <class T>
        requires std::is_arithmetic_v<T>
    void Write(std::type_identity_t<T> value) {
        WriteFrom(&value, sizeof value);
    }

    void WriteBytes(BytesView data) { WriteFrom(data.data(), data.size()); }

    void WriteFrom(const void* from, std::size_t count);
    void WriteGroups(std::uint32_t value);
    void WriteText(std::string_view text);
    void WriteUnitsText(std::string_view text);

  private:
    void Fetch(void* to, std::size_t count) override;
    Engine::Bytes bytes;
    std::size_t position = 0;
};
} // namespace Engine
