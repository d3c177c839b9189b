/*
 * Encodes messages through their Layout into a buffer that fills downwards. Each public method
 * makes a BackBuffer, lets ProtoWriter::Write start at End(), and copies or counts what lies
 * between the returned place and End(). Write goes from the highest field number to the lowest, so
 * the finished bytes have the fields in ascending order, and it comes back to itself through
 * WriteMessage for messages inside. Need may move everything to a larger block, so after a call
 * that takes the buffer only the returned place may be used.
 */
#include "engine/io/Log.h"
#include "protocol/ProtoFields.h"
#include <algorithm>
#include <bit>
#include <cstring>

using namespace Proto;

namespace {
// Moves the sign into the lowest bit, so that small negative numbers stay short: 0, -1, 1, -2
// become 0, 1, 2, 3. The right shift gives all ones for a negative value and 0 otherwise.
constexpr std::uint64_t Zigzag(std::int64_t value) {
    return (static_cast<std::uint64_t>(value) << 1) ^ static_cast<std::uint64_t>(value >> 63);
}

// Messages are written from the last byte to the first, so that each length is known when its turn comes: one pass, and
// no sizes to keep. The writers take the place before which they write, and return the new one.
class BackBuffer {
  public:
    // Enough for all numbers of a message (32 fields with tags of 2 bytes and values of 10), and then for its own tag
    // and length.
    static constexpr std::size_t Numbers = 32 * 12 + 32;

    BackBuffer() : begin(first), end(first + sizeof first) {}

    // Until the first growth, begin and end point into the object's own array, and a copy would
    // still point into the other object.
    BackBuffer(const BackBuffer&) = delete;

    Byte* End() { return end; }

    // A distance from the end stays the same when the buffer grows, which a pointer does not.
    std::size_t Behind(const Byte* p) const { return static_cast<std::size_t>(end - p); }

    // Makes room for so many bytes, and for the numbers of the message they belong to.
    Byte* Need(Byte* p, std::size_t length) {
        // p - begin is the room left below p. Numbers is 416, so in a fresh buffer a text of 5584
        // bytes still fits into the 6000, and one more byte makes it grow.
        return static_cast<std::size_t>(p - begin) < length + Numbers ? Grow(p, length + Numbers) : p;
    }

  private:
    [[gnu::noinline]] Byte* Grow(const Byte* p, std::size_t length) {
        const std::size_t used = Behind(p);
        // With the first 6000 bytes in use and 10416 asked for, this gives 22416. Doubling keeps
        // the number of copies low for long messages.
        const std::size_t size = Behind(begin) * 2 + length;
        std::unique_ptr<Byte[]> larger(new Byte[size]);
        Byte* const newEnd = larger.get() + size;
        // The bytes go to the end of the new block, so the free room is again below them. This
        // must come before the assignment to more, which frees the block that p may point into.
        std::memcpy(newEnd - used, p, used);
        more = std::move(larger);
        begin = more.get();
        end = newEnd;
        return end - used;
    }

    Byte *begin, *end;
    std::unique_ptr<Byte[]> more;
    // Lies in the object itself, so that a small message needs no allocation.
    Byte first[6000];
};

[[gnu::noinline]] Byte* WriteLongVarint(std::uint64_t value, Byte* p) {
    // One byte for every 7 bits begun: 57 bits take 9 bytes and 64 bits take 10. The value must
    // not be 0, which would count as no bytes.
    p -= (std::bit_width(value) + 6) / 7;
    Byte* to = p;
    for (; value >= 0x80; value >>= 7) *to++ = static_cast<Byte>(value | 0x80);
    *to = static_cast<Byte>(value);
    return p;
}

inline Byte* WriteVarint(std::uint64_t value, Byte* p) {
    if (value < 0x80) {
        *--p = static_cast<Byte>(value);
        return p;
    }
    // Without a branch for each length: the groups of 7 bits move apart, and 4 or 8 bytes are stored that end where the
    // number ends. What lies below them is still to be written.
    const int bits = (std::bit_width(value) * 9 + 64) / 64 * 8;
    // Example 300, with 9 bits: bits is (81 + 64) / 64 * 8 = 16. The groups move apart to 0x022C,
    // the continuation bit makes it 0x02AC, and the shift by 16 puts it at the top. Stored with
    // the low byte first, the last two bytes are AC 02.
    if (value < 1u << 28) {
        auto low = static_cast<std::uint32_t>(value);
        low = (low & 0x00003FFF) | (low & 0x0FFFC000) << 2;
        low = (low & 0x007F007F) | (low & 0x3F803F80) << 1;
        low = (low | (0x80808080 & ((1u << (bits - 8)) - 1))) << (32 - bits);
        std::memcpy(p - 4, &low, 4);
        return p - bits / 8;
    }
    // From 57 bits on, a number needs more than the 8 bytes that the store below can hold.
    if (value >> 56) return WriteLongVarint(value, p);
    // Splits into halves of 28 bits, then 14, then 7, until each byte holds one group.
    value = (value & 0x000000000FFFFFFF) | (value & 0x00FFFFFFF0000000) << 4;
    value = (value & 0x00003FFF00003FFF) | (value & 0x0FFFC0000FFFC000) << 2;
    value = (value & 0x007F007F007F007F) | (value & 0x3F803F803F803F80) << 1;
    // Marks all bytes but the last as continued: for bits = 40 the mask covers the lower four
    // bytes.
    value = (value | (0x8080808080808080 & ((1ull << (bits - 8)) - 1))) << (64 - bits);
    std::memcpy(p - 8, &value, 8);
    return p - bits / 8;
}

inline Byte* WriteBytes(const void* bytes, std::size_t length, Byte* p) {
    p -= length;
    // An empty array may have a null pointer, which memcpy must not get even for length 0.
    if (length) std::memcpy(p, bytes, length);
    return p;
}

class ProtoWriter {
  public:
    static Byte* Write(const ProtoMessage& message, const Layout& layout, Byte* p, BackBuffer& buffer) {
        const char* const base = reinterpret_cast<const char*>(&message);
        const std::uint32_t there = ProtoCodec::Present(message) | layout.lists;
        // From here on, single numbers, tags and lengths are written without a check, relying on
        // this room.
        p = buffer.Need(p, 0);
        // Entry 0 is no field and serves as the stop.
        for (const Field *field = &layout.fields.back(), *none = &layout.fields.front(); field != none; --field) {
            if (!(there & field->bit)) continue;
            const char* const place = base + field->offset;
            if (field->repeated) {
                // A list or nested message may have used up the spare room, so it is asked for
                // again before the next field. Texts don't need this, as WriteText asks for it on
                // top of their length.
                p = buffer.Need(WriteList(*field, place, p, buffer), 0);
                continue;
            }
            switch (field->kind) {
            case Kind::Message:
                p = buffer.Need(WriteMessage(*At<OneMessage>(place), *field->nested, p, buffer), 0);
                break;
            case Kind::String:
                p = WriteText(At<std::string>(place), p, buffer);
                break;
            case Kind::Bytes:
                p = WriteText(At<Engine::Bytes>(place), p, buffer);
                break;
            default:
                p = WriteNumber(field->kind, place, p);
            }
            p = WriteTag(*field, p);
        }
        return p;
    }

  private:
    static Byte* WriteTag(const Field& field, Byte* p) {
        // Stores two bytes even if the tag has one, which saves a branch; the extra byte lies
        // below the returned place and doesn't count. Field numbers up to 15 have tags of one
        // byte.
        std::memcpy(p - 2, &field.tagEnd, 2);
        return p - field.tagSize;
    }

    [[gnu::always_inline]] static Byte* WriteNumber(Kind kind, const char* place, Byte* p) {
        std::uint64_t value;
        switch (kind) {
        case Kind::Int32:
            // Widened with its sign, as the format wants it, so a negative int32 takes ten bytes.
            value = static_cast<std::uint64_t>(std::int64_t{At<std::int32_t>(place)});
            break;
        case Kind::UInt32:
            value = At<std::uint32_t>(place);
            break;
        case Kind::SInt32:
            value = static_cast<std::uint32_t>(Zigzag(At<std::int32_t>(place)));
            break;
        case Kind::Int64:
        case Kind::UInt64:
            value = At<std::uint64_t>(place);
            break;
        case Kind::SInt64:
            value = Zigzag(At<std::int64_t>(place));
            break;
        case Kind::Bool:
            value = At<bool>(place);
            break;
        default:
            // Fixed numbers, float and double go out just as they lie in memory.
            return WriteBytes(place, WidthOf(kind), p);
        }
        return WriteVarint(value, p);
    }

    template <class Text>
    static Byte* WriteText(const Text& text, Byte* p, BackBuffer& buffer) {
        // Runs from the inside out: room first, then the text, then its length in front of it.
        return WriteVarint(text.size(), WriteBytes(text.data(), text.size(), buffer.Need(p, text.size())));
    }

    static Byte* WriteMessage(const ProtoMessage& message, const Layout& layout, Byte* p, BackBuffer& buffer) {
        // Kept as a distance because Write may move the buffer. If 10 bytes were behind p before
        // and 35 are after, the length is 25.
        const std::size_t before = buffer.Behind(p);
        p = Write(message, layout, p, buffer);
        return WriteVarint(buffer.Behind(p) - before, p);
    }

    static Byte* WriteList(const Field& field, const char* place, Byte* p, BackBuffer& buffer) {
        if (field.kind == Kind::Message) {
            const auto& list = At<MessageList>(place);
            // Counts down because the last element has to be written first; an empty list ends at
            // once. Null elements are left out, so the receiver gets a shorter list.
            for (std::size_t i = list.size(); i--;)
                if (list[i]) p = WriteTag(field, WriteMessage(*list[i], *field.nested, p, buffer));
        } else if (field.kind == Kind::String) {
            const auto& list = At<std::vector<std::string>>(place);
            for (std::size_t i = list.size(); i--;) p = WriteTag(field, WriteText(list[i], p, buffer));
        } else if (field.kind == Kind::Bytes) {
            const auto& list = At<std::vector<Engine::Bytes>>(place);
            for (std::size_t i = list.size(); i--;) p = WriteTag(field, WriteText(list[i], p, buffer));
        } else {
            const auto& list = At<RawNumberList>(place);
            const unsigned width = WidthOf(field.kind);
            // Each number has its own tag of up to 2 bytes and a value of up to 10. Asking once
            // for the whole list lets the loop run without checks.
            p = buffer.Need(p, list.size() * 12);
            const char* const first = ProtoCodec::Numbers(list, width);
            for (const char* at = first + list.size() * width; at != first;)
                p = WriteTag(field, WriteNumber(field.kind, at -= width, p));
        }
        return p;
    }
};
} // namespace

void ProtoMessage::AppendTo(Engine::Bytes& encoded) const {
    BackBuffer buffer;
    const Byte* const start = ProtoWriter::Write(*this, GetLayout(), buffer.End(), buffer);
    // End() is asked anew, as Write may have replaced the block.
    encoded.insert(encoded.end(), start, static_cast<const Byte*>(buffer.End()));
}

Engine::Bytes ProtoMessage::Serialize() const {
    Engine::Bytes encoded;
    AppendTo(encoded);
    return encoded;
}

bool ProtoMessage::Serialize(std::span<Byte> room, std::size_t index) const {
    BackBuffer buffer;
    const Byte* const start = ProtoWriter::Write(*this, GetLayout(), buffer.End(), buffer);
    // The index is tested first, since room.size() - index would wrap around if it were larger.
    if (index > room.size() || buffer.Behind(start) > room.size() - index) {
        Engine::Log::Warning("Serialize error, byte_size > buf_size ");
        return false;
    }
    std::copy(start, static_cast<const Byte*>(buffer.End()), room.begin() + static_cast<std::ptrdiff_t>(index));
    return true;
}

bool ProtoMessage::SerializePart(Engine::Bytes& buffer, int index) const {
    if (index < 0) throw std::out_of_range("message outside the buffer");
    // The span covers the buffer's present size, so the caller must have made it large enough.
    return Serialize(buffer, static_cast<std::size_t>(index));
}

int ProtoMessage::ByteSize() const {
    BackBuffer buffer;
    return static_cast<int>(buffer.Behind(ProtoWriter::Write(*this, GetLayout(), buffer.End(), buffer)));
}
