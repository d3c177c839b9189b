#pragma once
#include <cstdint>
#include <span>
#include <type_traits>

namespace Game {
// Reads little-endian numbers out of bytes that somebody else holds. Past their end it gives 0 and logs that.
class Reader {
  public:
    Reader() = default;

    explicit Reader(std::span<const std::uint8_t> buffer) { Reset(buffer); }

    void Reset(std::span<const std::uint8_t> buffer) {
        Buff = buffer;
        Index = 0;
    }

    int Index = 0; // of the next byte

    std::uint8_t ReadByte() { return Read<std::uint8_t>(); }

    bool ReadBool() { return Read<std::uint8_t>() != 0; }

    std::int16_t ReadShort() { return Read<std::int16_t>(); }

    std::int32_t ReadInt32() { return Read<std::int32_t>(); }

    std::uint32_t ReadUInt32() { return Read<std::uint32_t>(); }

  private:
    template <class T>
    T Read() {
        if (!Has(sizeof(T))) return 0;
        std::make_unsigned_t<T> value = 0;
        for (std::size_t i = 0; i < sizeof(T); ++i)
            value = static_cast<std::make_unsigned_t<T>>(value | Buff[Index++] << 8 * i);
        return static_cast<T>(value);
    }

    bool Has(int count) const;

    std::span<const std::uint8_t> Buff;
};
} // namespace Game
