/*
 * Turns bytes into numbers and texts and back, with the same code for memory and files. The reads
 * of ByteSource check how much is left and then call Fetch, which each source implements for
 * itself and which relies on that check. Reads of several steps run inside AllOrNothing, so that a
 * failure in the middle puts the position back. The writes of ByteStream mirror these reads and
 * must keep to the same format.
 */
#include "engine/io/ByteStream.h"
#include "engine/io/File.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <bit>
#include <cstring>

namespace Engine {
// Numbers are copied as they lie in memory, so the format is little-endian only on a machine that
// is.
static_assert(std::endian::native == std::endian::little);

namespace {
// The end itself is a valid position, with nothing left to read there.
void CheckSeek(std::size_t to, std::size_t length) {
    if (to > length) throw EndOfData(Text::Format("position {0} lies behind the end, {1}", to, length));
}

// Puts the position back when a read of several steps fails.
template <class Function>
auto AllOrNothing(ByteSource& source, Function&& read) {
    // These calls nest: ReadText calls ReadGroups, which goes back to its own start first, and
    // then the outer one goes back to the start of the text.
    const std::size_t start = source.Position();
    try {
        return read();
    } catch (...) {
        source.Seek(start);
        throw;
    }
}
} // namespace

void ByteSource::RaiseEnd(std::size_t wanted) const {
    throw EndOfData(Text::Format("{0} bytes wanted at {1}, but only {2} are left", wanted, Position(), Left()));
}

Engine::Bytes ByteSource::ReadBytes(std::size_t count) {
    // The check comes before the allocation, so a wrong count from broken data doesn't ask for
    // gigabytes of memory.
    if (count > Left()) RaiseEnd(count);
    Engine::Bytes bytes(count);
    Fetch(bytes.data(), count);
    return bytes;
}

std::uint32_t ByteSource::ReadGroups() {
    return AllOrNothing(*this, [&] {
        std::uint32_t value = 0;
        // Five groups of 7 bits cover 32 bits. A byte from 0x80 up says that another follows: 0xCB
        // 0x01 is 75 + (1 << 7) = 203.
        for (int shift = 0; shift < 35; shift += 7) {
            const auto byte = Read<std::uint8_t>();
            value |= static_cast<std::uint32_t>(byte & 0x7F) << shift;
            if (byte < 0x80) return value;
        }
        throw Error("a number of more than five groups");
    });
}

std::string ByteSource::ReadText() {
    return AllOrNothing(*this, [&] {
        const std::uint32_t length = ReadGroups();
        // Checked before the string is made, because the length comes from the data and may be up
        // to 4 GB.
        if (length > Left()) RaiseEnd(length);
        std::string bytes(length, '\0');
        Fetch(bytes.data(), length);
        return Text::FromBytes(bytes);
    });
}

std::string ByteSource::ReadUnitsText() {
    return AllOrNothing(*this, [&] {
        const auto units = Read<std::int32_t>();
        // A 16-bit unit takes at least one byte in UTF-8, so more units than bytes left can't be
        // right. This also bounds the loop below.
        if (units < 0 || static_cast<std::size_t>(units) > Left()) RaiseEnd(static_cast<std::uint32_t>(units));
        std::string text;
        for (std::int64_t left = units; left > 0;) {
            const auto lead = Read<std::uint8_t>();
            char character[4] = {static_cast<char>(lead)};
            // The lead byte tells the length of the character. Four bytes stand for a surrogate
            // pair, hence two units; all shorter ones are one unit.
            const std::size_t size = lead < 0xC0 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
            ReadInto(character + 1, size - 1);
            text.append(character, size);
            // An odd count that ends inside a pair takes this to -1, so it must be signed and the
            // loop must ask for more than 0.
            left -= size == 4 ? 2 : 1;
        }
        return Text::FromBytes(text);
    });
}

void ByteReader::Seek(std::size_t to) {
    CheckSeek(to, bytes.size());
    position = to;
}

void ByteReader::Fetch(void* to, std::size_t count) {
    if (count) std::memcpy(to, bytes.data() + position, count);
    position += count;
}

std::size_t FileReader::Length() const { return static_cast<std::size_t>(file.Length()); }

std::size_t FileReader::Position() const { return static_cast<std::size_t>(file.Position()); }

void FileReader::Seek(std::size_t to) {
    CheckSeek(to, Length());
    file.Seek(static_cast<std::int64_t>(to));
}

void FileReader::Fetch(void* to, std::size_t count) {
    // The position is noted before the read moves it, since a short read has to return to it.
    const std::size_t start = Position(), got = file.Read({static_cast<std::uint8_t*>(to), count});
    if (got == count) return;
    file.Seek(static_cast<std::int64_t>(start)); // others have cut the file meanwhile
    RaiseEnd(count);
}

void ByteStream::Seek(std::size_t to) {
    CheckSeek(to, bytes.size());
    position = to;
}

void ByteStream::Fetch(void* to, std::size_t count) {
    if (count) std::memcpy(to, bytes.data() + position, count);
    position += count;
}

void ByteStream::Resize(std::size_t length) {
    bytes.resize(length);
    // The position never lies behind the end; Left and the writes rely on that.
    position = std::min(position, length);
}

Engine::Bytes ByteStream::Take() {
    position = 0;
    return std::exchange(bytes, {});
}

void ByteStream::WriteFrom(const void* from, std::size_t count) {
    if (!count) return;
    // Only the part that reaches over the end makes the stream grow. Growing may move the bytes,
    // so the source must not lie in this stream.
    if (position + count > bytes.size()) bytes.resize(position + count);
    std::memcpy(bytes.data() + position, from, count);
    position += count;
}

void ByteStream::WriteGroups(std::uint32_t value) {
    // The cast keeps the low 8 bits, of which the highest marks that more follows: 203 becomes
    // 0xCB and then 0x01. A zero still takes one byte.
    for (; value >= 0x80; value >>= 7) Write<std::uint8_t>(static_cast<std::uint8_t>(value | 0x80));
    Write<std::uint8_t>(static_cast<std::uint8_t>(value));
}

void ByteStream::WriteText(std::string_view text) {
    WriteGroups(static_cast<std::uint32_t>(text.size()));
    WriteFrom(text.data(), text.size());
}

void ByteStream::WriteUnitsText(std::string_view text) {
    // The count is in 16-bit units though the text follows in UTF-8, so it can be smaller than the
    // number of bytes.
    Write<std::int32_t>(static_cast<std::int32_t>(Text::Length(text)));
    WriteFrom(text.data(), text.size());
}
} // namespace Engine
