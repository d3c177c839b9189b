/*
 * Encodes and decodes Protocol Buffers messages by means of tables. A Layout lists the fields of a
 * class by number, with their offsets, kinds and bits, and ProtoCodec follows it to read, write,
 * clear or print a message through raw pointers. Reading goes forward and takes the memory for
 * nested messages out of one budget. Writing goes from the last field to the first, into a buffer
 * of the thread that BackWriter fills from its end. The methods of ProtoMessage start the codec
 * with the layout of their own class.
 */
#include "net/ProtoMessage.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "net/ProtoLayout.h"
#include <algorithm>
#include <bit>
#include <charconv>
#include <cstdio>
#include <cstring>

using Proto::Field;
using Proto::Kind;
using Proto::Layout;
using Byte = std::uint8_t;

namespace {
// What the messages inside a received one may take in memory. An element needs two bytes on the wire, but hundreds
// here.
constexpr std::size_t MostMemory = 64 << 20;

// The low three bits of a tag; the field's number stands above them. A text in field 5 has the tag
// 5 << 3 | 2 = 42.
enum WireType { Varint = 0, Eight = 1, Length = 2, Four = 5 };

constexpr WireType WireTypeOf(Kind kind) {
    switch (kind) {
    case Kind::Fixed32:
    case Kind::SFixed32:
    case Kind::Float:
        return Four;
    case Kind::Fixed64:
    case Kind::SFixed64:
    case Kind::Double:
        return Eight;
    case Kind::String:
    case Kind::Bytes:
    case Kind::Message:
        return Length;
    default:
        return Varint;
    }
}
// Relies on the order of Kind: the numbers of four bytes must stand before Int64. In the same way,
// the tests for `kind < Kind::String` below need all numbers to stand before String.
constexpr unsigned WidthOf(Kind kind) { return kind < Kind::Int64 ? 4 : 8; }

// Gives numbers near zero a short form whatever their sign: 0, -1, 1, -2 become 0, 1, 2, 3. The
// right shift yields all ones for a negative value, which flips the bits.
constexpr std::uint64_t Zigzag(std::int64_t value) {
    return (static_cast<std::uint64_t>(value) << 1) ^ static_cast<std::uint64_t>(value >> 63);
}
// For 3, the half is 1 and the low bit makes a mask of all ones, which gives -2.
constexpr std::uint64_t Unzigzag(std::uint64_t value) { return (value >> 1) ^ (0 - (value & 1)); }

template <class T>
T& At(char* place) {
    // Nothing checks the type here: T has to match the kind of the field and whether it is
    // repeated.
    return *reinterpret_cast<T*>(place);
}
template <class T>
const T& At(const char* place) {
    return *reinterpret_cast<const T*>(place);
}

// The readers answer the place behind what they read, or none when it doesn't end before `end`.
[[gnu::noinline]] const Byte* ReadLongVarint(const Byte* p, const Byte* end, std::uint64_t& value) {
    value = 0;
    for (int shift = 0; shift < 70; shift += 7) {
        // The bytes ran out in the middle of a number, which makes the message broken. Ten bytes
        // without an end are no such failure: they count as 0, and reading goes on behind them.
        if (p == end) return nullptr;
        const Byte byte = *p++;
        value |= std::uint64_t{byte & 0x7Fu} << std::min(shift, 63);
        if (byte < 0x80) return p;
    }
    value = 0; // no end after ten bytes
    return p;
}
// Numbers of one or two bytes are read here, longer or cut ones in ReadLongVarint. 300 arrives as
// AC 02: 0x2C is 44, and 2 << 7 adds 256.
inline const Byte* ReadVarint(const Byte* p, const Byte* end, std::uint64_t& value) {
    if (p != end && *p < 0x80) {
        value = *p;
        return p + 1;
    }
    if (end - p >= 2 && p[1] < 0x80) {
        value = (*p & 0x7Fu) | (std::uint64_t{p[1]} << 7);
        return p + 2;
    }
    return ReadLongVarint(p, end, value);
}
// The length of a text or message, which must fit into what is left.
inline const Byte* ReadLength(const Byte* p, const Byte* end, std::size_t& length) {
    std::uint64_t value;
    p = ReadVarint(p, end, value);
    // The check below compares the full 64-bit value, since length may be narrower and lose its
    // upper bits.
    length = value;
    return p && value <= static_cast<std::size_t>(end - p) ? p : nullptr;
}
// Steps over a field that the layout doesn't know. Its content is dropped, so it won't be there
// when the message is written again.
const Byte* SkipValue(const Byte* p, const Byte* end, unsigned wireType) {
    std::uint64_t value;
    std::size_t length;
    switch (wireType) {
    case Varint:
        return ReadVarint(p, end, value);
    case Eight:
        return end - p >= 8 ? p + 8 : nullptr;
    case Four:
        return end - p >= 4 ? p + 4 : nullptr;
    case Length:
        return (p = ReadLength(p, end, length)) ? p + length : nullptr;
    default:
        return nullptr; // groups are not spoken here
    }
}

// Gathers all bytes with OR, eight at a time, since one set top bit is enough to show a byte
// outside ASCII. memcpy is used because p may lie at any address.
bool IsAscii(const Byte* p, std::size_t length) {
    std::uint64_t all = 0, eight;
    for (; length >= 8; p += 8, length -= 8) {
        std::memcpy(&eight, p, 8);
        all |= eight;
    }
    for (; length; --length) all |= *p++;
    return !(all & 0x8080808080808080u);
}
// How many bytes the character at p has, 0 for an invalid piece.
int CharacterLength(const Byte* p, const Byte* end) {
    // Needs at least one byte before end; the callers make sure of it.
    if (*p < 0x80) return 1;
    const int length = *p >= 0xF0 ? 4 : *p >= 0xE0 ? 3 : 2;
    // Bytes below C2 are continuation bytes without a start, or C0 and C1, which begin only
    // overlong forms. Those above F4 would begin characters beyond the last one. A character cut
    // off by the end is invalid too.
    if (*p < 0xC2 || *p > 0xF4 || end - p < length) return 0;
    for (int i = 1; i < length; ++i)
        if ((p[i] & 0xC0) != 0x80) return 0;
    // Overlong forms, surrogates, and what lies above U+10FFFF.
    if ((*p == 0xE0 && p[1] < 0xA0) || (*p == 0xED && p[1] > 0x9F) || (*p == 0xF0 && p[1] < 0x90) ||
        (*p == 0xF4 && p[1] > 0x8F))
        return 0;
    return length;
}
// Each invalid byte of a text becomes U+FFFD.
void MendText(std::string& text) {
    const Byte* p = reinterpret_cast<const Byte*>(text.data());
    const Byte* const end = p + text.size();
    // Start of the run of valid bytes not yet copied. From 61 FF 62, the run 61 is copied, FF
    // becomes EF BF BD, and the run starts anew at 62.
    const Byte* good = p;
    std::string mended;
    while (p != end) {
        if (const int length = CharacterLength(p, end)) {
            p += length;
            continue;
        }
        mended.append(good, p).append("\xEF\xBF\xBD");
        good = ++p;
    }
    // Each mended byte adds three bytes, so an empty result means that the text was valid and can
    // stay as it is.
    if (mended.empty()) return;
    mended.append(good, end);
    text = std::move(mended);
}
void AssignText(std::string& text, const Byte* p, std::size_t length) {
    text.assign(reinterpret_cast<const char*>(p), length);
    if (!IsAscii(p, length)) MendText(text);
}

// Bytes written from the last to the first, so that each length is known when its turn comes: one pass, and no sizes to
// keep.
class BackWriter {
  public:
    // What is written lies between p and the end of room. All writers of a thread share the room,
    // so a second one must not start before the bytes of the first have been copied out.
    BackWriter() : p(room.data() + room.size()) {}
    std::span<const Byte> Written() const { return {p, room.data() + room.size()}; }
    std::size_t Size() const { return static_cast<std::size_t>(room.data() + room.size() - p); }

    // Call before writing; it leaves room for a few numbers as well.
    void Need(std::size_t length) {
        // The 64 spare bytes cover what follows without another call: a number or length of at
        // most ten bytes and a tag of at most three.
        if (static_cast<std::size_t>(p - room.data()) < length + 64) [[unlikely]]
            Grow(length + 64);
    }
    void PutVarint(std::uint64_t value) {
        if (value < 0x80) {
            *--p = static_cast<Byte>(value);
            return;
        }
        // Each byte carries seven bits: 300 has nine, and (9 + 6) / 7 = 2 bytes. Having stepped
        // back by that much, it writes the bytes forward, so a number has its usual order.
        p -= (std::bit_width(value) + 6) / 7;
        Byte* to = p;
        for (; value >= 0x80; value >>= 7) *to++ = static_cast<Byte>(value | 0x80);
        *to = static_cast<Byte>(value);
    }
    // Doesn't check the room; Need has to come first. An empty vector may have a null pointer,
    // which memcpy must not get even for no bytes.
    void PutBytes(const void* bytes, std::size_t length) {
        p -= length;
        if (length) std::memcpy(p, bytes, length);
    }

  private:
    [[gnu::noinline]] void Grow(std::size_t length) {
        // Takes the size while p still points into the old room. The bytes move to the end of the
        // larger one and p is set anew. With 4000 of 4096 bytes used, Need(1000) makes a room of 2
        // * 4096 + 1064 = 9256.
        const std::size_t used = Size();
        std::vector<Byte> larger(room.size() * 2 + length);
        std::memcpy(larger.data() + larger.size() - used, p, used);
        room = std::move(larger);
        p = room.data() + room.size() - used;
    }

    static thread_local std::vector<Byte> room;
    Byte* p;
};
// Keeps the size it has grown to, so later messages of this thread seldom need to grow it.
thread_local std::vector<Byte> BackWriter::room(4096);

// Memory for several messages of one class behind the counters of one std::shared_ptr.
struct BlockStart {
    // Lies over the start of the first message. It gives std::allocate_shared a type to make room
    // for, and the messages its alignment.
    std::uint64_t first;
};
template <class T>
struct BlockAllocator {
    using value_type = T;
    // std::allocate_shared turns the allocator into one for its own inner type, so the constructor
    // from another BlockAllocator must carry both values over.
    std::uint32_t count, size;

    BlockAllocator(std::uint32_t c, std::uint32_t s) : count(c), size(s) {}
    template <class Other>
    BlockAllocator(const BlockAllocator<Other>& other) : count(other.count), size(other.size) {}

    T* allocate(std::size_t) {
        // T is the counters together with a BlockStart, whose bytes the first message reuses. For
        // three messages of 40 bytes, this asks for sizeof(T) + 120 - 8.
        return static_cast<T*>(::operator new(sizeof(T) + std::size_t{count} * size - sizeof(BlockStart)));
    }
    void deallocate(T* at, std::size_t) { ::operator delete(at); }
    void construct(BlockStart*) {} // MakeBlock does it
    // Runs when the last pointer to the block or to one of its messages goes. It knows only the
    // base class, so the destructor has to be virtual for the members of the real class to end as
    // well.
    void destroy(BlockStart* start) {
        char* at = reinterpret_cast<char*>(start);
        for (std::uint32_t i = 0; i < count; ++i, at += size) reinterpret_cast<ProtoMessage*>(at)->~ProtoMessage();
    }
    template <class Other>
    bool operator==(const BlockAllocator<Other>&) const {
        // Any of them can free the memory of another, since deallocate uses nothing but the
        // address.
        return true;
    }
};
// Message i starts i * layout.size bytes behind the block. Pointers to single messages share the
// block's counters, so one that is kept holds all its neighbours in memory.
std::shared_ptr<BlockStart> MakeBlock(const Layout& layout, std::size_t count) {
    auto block =
        std::allocate_shared<BlockStart>(BlockAllocator<BlockStart>(static_cast<std::uint32_t>(count), layout.size));
    char* at = reinterpret_cast<char*>(block.get());
    for (std::size_t i = 0; i < count; ++i, at += layout.size) layout.construct(at);
    return block;
}

// Every message class begins with its ProtoMessage, so pointers to it, and lists of them, all have one form.
using OneMessage = std::shared_ptr<ProtoMessage>;
using MessageList = std::vector<OneMessage>;
} // namespace

class ProtoCodec {
  public:
    struct Progress {
        // One Progress goes through all levels of a received message, so the limit holds for their
        // sum and not for each level.
        std::size_t memory = MostMemory;
        const Layout* lacking = nullptr; // the first class that lacks a required field
    };

    // Field n has bit n - 1. With fields 1 and 3 required the mask is 5, and a message with only
    // field 1 present fails. Nested messages aren't looked at; Read judges each of them when it
    // ends.
    static bool Initialized(const ProtoMessage& message, const Layout& layout) {
        return (message.present & layout.required) == layout.required;
    }

    static bool Read(ProtoMessage& message, const Layout& layout, const Byte* p, const Byte* end, Progress& progress) {
        char* const base = reinterpret_cast<char*>(&message);
        const Field* const fields = layout.fields.data();
        // A layout has at least its unused entry 0, so this can't wrap below zero.
        const std::size_t last = layout.fields.size() - 1;
        std::uint32_t present = message.present;
        while (p != end) {
            std::uint64_t value;
            p = ReadVarint(p, end, value);
            if (!p) break;
            const auto tag = static_cast<std::uint32_t>(value);
            const std::uint32_t number = tag >> 3; // 0 is none
            // For number 0, the subtraction wraps to the largest value, so one comparison refuses
            // both 0 and numbers that are too high. The second test catches gaps in the numbering
            // and a known field sent in another wire type; both are skipped like unknown fields.
            if (number - 1 >= last || fields[number].tag != tag) {
                p = SkipValue(p, end, tag & 7);
                if (!p) break;
                continue;
            }
            const Field& field = fields[number];
            char* const place = base + field.offset;
            if (field.repeated) {
                // Lists get no bit in `present`; Write finds them through layout.lists.
                p = ReadRepeated(field, place, p, end, progress);
                if (!p) break;
                continue;
            }
            p = ReadOne(field, place, p, end, progress);
            // A message that broke off is there as far as it was read.
            if (p || (field.kind == Kind::Message && At<OneMessage>(place))) present |= 1u << (number - 1);
            if (!p) break;
        }
        // Stored after a failure as well, so that the fields read so far count as present.
        message.present = present;
        if (p != end) return false;
        // A missing field doesn't stop the reading. Nested messages end before the one around
        // them, so the innermost class is the one noted.
        if (!Initialized(message, layout) && !progress.lacking) progress.lacking = &layout;
        return true;
    }

    static void Write(const ProtoMessage& message, const Layout& layout, BackWriter& out) {
        const char* const base = reinterpret_cast<const char*>(&message);
        // From the last field to the first.
        for (std::uint32_t left = message.present | layout.lists; left;) {
            // Takes the highest bit first: 0b1010 gives field 4, then field 2. As the writer works
            // backwards, the fields stand in rising order in the result.
            const int bit = std::bit_width(left) - 1;
            left ^= 1u << bit;
            const Field& field = layout.fields[bit + 1];
            const char* const place = base + field.offset;
            if (field.repeated)
                WriteRepeated(field, place, out);
            else
                WriteOne(field, place, out);
        }
    }

    static void Clear(ProtoMessage& message, const Layout& layout) {
        message.present = 0;
        for (const Field& field : layout.fields) {
            // Skips entry 0 and the gaps between the numbers, which have no tag.
            if (!field.tag) continue;
            char* const place = reinterpret_cast<char*>(&message) + field.offset;
            switch (field.kind) {
            case Kind::String:
                field.repeated ? At<std::vector<std::string>>(place).clear() : At<std::string>(place).clear();
                break;
            case Kind::Bytes:
                field.repeated ? At<std::vector<std::vector<Byte>>>(place).clear()
                               : At<std::vector<Byte>>(place).clear();
                break;
            case Kind::Message:
                // Only lets go of the nested message: whoever else holds a pointer to it still
                // sees its content.
                field.repeated ? At<MessageList>(place).clear() : At<OneMessage>(place).reset();
                break;
            case Kind::Bool:
                At<bool>(place) = false;
                break;
            default:
                if (field.repeated)
                    At<RawNumberList>(place).clear();
                else
                    std::memset(place, 0, WidthOf(field.kind));
            }
        }
    }

    // Every field's name is printed, even when it has no value. A single field that is absent or
    // secret adds neither a value nor a line break, so the next name follows on the same line.
    static void Print(const ProtoMessage& message, const Layout& layout, std::string& text) {
        for (std::size_t number = 1; number < layout.fields.size(); ++number) {
            const Field& field = layout.fields[number];
            if (!field.tag) continue;
            text.append(field.name).append(": ");
            const char* const place = reinterpret_cast<const char*>(&message) + field.offset;
            if (field.repeated) {
                PrintList(field, place, text);
                text += '\n';
            } else if (message.Has(static_cast<int>(number)) && !field.secret) {
                if (field.kind == Kind::Message) {
                    Print(*At<OneMessage>(place), *field.nested, text);
                } else {
                    PrintValue(field.kind, place, text);
                    text += '\n';
                }
            }
        }
    }

  private:
    static const Byte* ReadNumber(Kind kind, char* place, const Byte* p, const Byte* end) {
        std::uint64_t value;
        if (kind == Kind::Float || kind == Kind::Fixed32 || kind == Kind::SFixed32) {
            if (end - p < 4) return nullptr;
            // Copies the bytes as they come. The wire has the lowest byte first, so this fits
            // machines that store numbers the same way.
            std::memcpy(place, p, 4);
            return p + 4;
        }
        if (kind == Kind::Double || kind == Kind::Fixed64 || kind == Kind::SFixed64) {
            if (end - p < 8) return nullptr;
            std::memcpy(place, p, 8);
            return p + 8;
        }
        p = ReadVarint(p, end, value);
        if (!p) return nullptr;
        switch (kind) {
        case Kind::SInt32:
            // Cut to 32 bits before decoding, and then stored by the case below.
            value = Unzigzag(static_cast<std::uint32_t>(value));
            [[fallthrough]];
        case Kind::Int32:
        case Kind::UInt32:
            // A negative Int32 arrives as 64 bits, and the low half is the number itself: for -1,
            // FFFFFFFF.
            At<std::uint32_t>(place) = static_cast<std::uint32_t>(value);
            break;
        case Kind::SInt64:
            value = Unzigzag(value);
            [[fallthrough]];
        case Kind::Int64:
        case Kind::UInt64:
            At<std::uint64_t>(place) = value;
            break;
        default:
            // Only 1 in the low 32 bits is true; 2 reads as false.
            At<bool>(place) = static_cast<std::uint32_t>(value) == 1;
            break;
        }
        return p;
    }

    // When a single field comes twice, the later value replaces the earlier one. A nested message
    // is made anew, not merged.
    static const Byte* ReadOne(const Field& field, char* place, const Byte* p, const Byte* end, Progress& progress) {
        if (field.kind < Kind::String) return ReadNumber(field.kind, place, p, end);
        std::size_t length;
        p = ReadLength(p, end, length);
        if (!p) return nullptr;
        switch (field.kind) {
        case Kind::String:
            AssignText(At<std::string>(place), p, length);
            break;
        case Kind::Bytes:
            At<std::vector<Byte>>(place).assign(p, p + length);
            break;
        default:
            // Paid for before the message is made, so that the limit is kept at any depth.
            if (!Take(progress, field.nested->size, 1)) return nullptr;
            // Stored before it is read; Read relies on this to mark a message that broke off as
            // present.
            At<OneMessage>(place) = Proto::Make(*field.nested);
            // A message of no length is there, and nobody asks for its required fields.
            if (length && !Read(*At<OneMessage>(place), *field.nested, p, p + length, progress)) return nullptr;
        }
        return p + length;
    }

    // Reads this element and those of the same field that follow at once.
    static const Byte* ReadRepeated(const Field& field, char* place, const Byte* p, const Byte* end,
                                    Progress& progress) {
        if (field.kind == Kind::Message) return ReadMessages(field, place, p, end, progress);
        // Elements of one list mostly follow each other, so the next tag is tried here before
        // going back to the loop of Read. If an element fails, those before it stay in the list.
        do {
            if (field.kind < Kind::String) {
                std::uint64_t value = 0;
                p = ReadNumber(field.kind, reinterpret_cast<char*>(&value), p, end);
                if (!p) return nullptr;
                const unsigned width = WidthOf(field.kind);
                // The number lies at the start of `value` whatever its width, so its first 4 or 8
                // bytes are the element.
                std::memcpy(At<RawNumberList>(place).Add(width), &value, width);
            } else {
                std::size_t length;
                p = ReadLength(p, end, length);
                if (!p) return nullptr;
                if (field.kind == Kind::String)
                    AssignText(At<std::vector<std::string>>(place).emplace_back(), p, length);
                else
                    At<std::vector<std::vector<Byte>>>(place).emplace_back(p, p + length);
                p += length;
            }
        } while (TakeTag(field.tag, p, end));
        return p;
    }

    static const Byte* ReadMessages(const Field& field, char* place, const Byte* p, const Byte* end,
                                    Progress& progress) {
        std::size_t count = 0, length;
        // The first pass only hops over the elements to count them, so that one block can hold
        // them all. It ends at a bad length: the elements before that are still read, and Read
        // fails when it comes to the bad one.
        for (const Byte* next = p; (next = ReadLength(next, end, length));) {
            ++count;
            next += length;
            if (!TakeTag(field.tag, next, end)) break;
        }
        if (!count || !Take(progress, field.nested->size, count)) return nullptr;
        const Layout& layout = *field.nested;
        auto& list = At<MessageList>(place);
        // The list may already have elements, since other fields can stand between two runs of the
        // same one.
        const std::size_t before = list.size();
        const auto block = MakeBlock(layout, count);
        char* element = reinterpret_cast<char*>(block.get());
        list.reserve(before + count);
        for (std::size_t i = 0; i < count; ++i)
            list.emplace_back(block, reinterpret_cast<ProtoMessage*>(element + i * layout.size));
        for (std::size_t i = 0;; element += layout.size) {
            // Can't fail, since the first pass has been over the same bytes. The same holds for
            // TakeTag below.
            p = ReadLength(p, end, length);
            ++i;
            if (length && !Read(At<ProtoMessage>(element), layout, p, p + length, progress)) {
                // Drops the elements not yet begun but keeps the broken one: if the third of five
                // breaks, three remain.
                list.resize(before + i);
                return nullptr;
            }
            p += length;
            if (i == count) return p;
            TakeTag(field.tag, p, end);
        }
    }

    static bool Take(Progress& progress, std::size_t size, std::size_t count) {
        // Divides where multiplying could overflow. With the whole 67,108,864 bytes left and
        // messages of 400 bytes, up to 167,772 pass.
        if (count > progress.memory / size) return false;
        progress.memory -= size * count;
        return true;
    }
    // Moves p only when the tag fits. Two bytes are enough, since the bits of a layout allow
    // numbers up to 32. Field 20 with a text has the tag 162, on the wire A2 01.
    static bool TakeTag(std::uint32_t tag, const Byte*& p, const Byte* end) {
        if (tag < 0x80) {
            if (p == end || *p != tag) return false;
            ++p;
            return true;
        }
        if (end - p < 2 || p[0] != (tag & 0x7F) + 0x80 || p[1] != tag >> 7) return false;
        p += 2;
        return true;
    }

    static void WriteNumber(Kind kind, const char* place, BackWriter& out) {
        switch (kind) {
        case Kind::Int32:
            // Widened with its sign, as the format demands, so -1 takes ten bytes. As an SInt32 it
            // takes one.
            return out.PutVarint(static_cast<std::uint64_t>(std::int64_t{At<std::int32_t>(place)}));
        case Kind::UInt32:
            return out.PutVarint(At<std::uint32_t>(place));
        case Kind::SInt32:
            return out.PutVarint(static_cast<std::uint32_t>(Zigzag(At<std::int32_t>(place))));
        case Kind::Int64:
        case Kind::UInt64:
            return out.PutVarint(At<std::uint64_t>(place));
        case Kind::SInt64:
            return out.PutVarint(Zigzag(At<std::int64_t>(place)));
        case Kind::Bool:
            return out.PutVarint(At<bool>(place));
        default:
            return out.PutBytes(place, WidthOf(kind));
        }
    }
    // Backwards, the content comes first, then its length, and the caller adds the tag. "hi" in
    // field 1 puts 68 69, then 02, then 0A, which reads 0A 02 68 69.
    static void WriteText(const void* bytes, std::size_t length, BackWriter& out) {
        out.Need(length);
        out.PutBytes(bytes, length);
        out.PutVarint(length);
    }
    static void WriteMessage(const ProtoMessage& message, const Layout& layout, BackWriter& out) {
        // Size() counts from the end of the room, so the difference stays right even if the room
        // grows meanwhile. From 10 to 25 bytes, the message has 15.
        const std::size_t before = out.Size();
        Write(message, layout, out);
        // The fields inside may have used up the spare bytes that the length and the tag need.
        out.Need(0);
        out.PutVarint(out.Size() - before);
    }

    static void WriteOne(const Field& field, const char* place, BackWriter& out) {
        if (field.kind < Kind::String) {
            out.Need(0);
            WriteNumber(field.kind, place, out);
        } else if (field.kind == Kind::String) {
            WriteText(At<std::string>(place).data(), At<std::string>(place).size(), out);
        } else if (field.kind == Kind::Message) {
            // A message field marked as present must have a message, for the pointer isn't tested
            // here.
            WriteMessage(*At<OneMessage>(place), *field.nested, out);
        } else {
            WriteText(At<std::vector<Byte>>(place).data(), At<std::vector<Byte>>(place).size(), out);
        }
        out.PutVarint(field.tag);
    }

    static void WriteRepeated(const Field& field, const char* place, BackWriter& out) {
        if (field.kind < Kind::String) {
            const auto& list = At<RawNumberList>(place);
            const unsigned width = WidthOf(field.kind);
            // From the last element to the first, which gives the list its own order in the
            // result. Each element gets its own tag.
            for (std::size_t i = list.size(); i--;) {
                out.Need(0);
                WriteNumber(field.kind, list.Data(width) + i * width, out);
                out.PutVarint(field.tag);
            }
        } else if (field.kind == Kind::Message) {
            const auto& list = At<MessageList>(place);
            for (std::size_t i = list.size(); i--;) {
                const ProtoMessage* const element = list[i].get();
                // An empty pointer can't be written, so the receiver gets a list that is shorter
                // by one.
                if (!element) continue;
                WriteMessage(*element, *field.nested, out);
                out.PutVarint(field.tag);
            }
        } else if (field.kind == Kind::String) {
            const auto& list = At<std::vector<std::string>>(place);
            for (std::size_t i = list.size(); i--;) {
                WriteText(list[i].data(), list[i].size(), out);
                out.PutVarint(field.tag);
            }
        } else {
            const auto& list = At<std::vector<std::vector<Byte>>>(place);
            for (std::size_t i = list.size(); i--;) {
                WriteText(list[i].data(), list[i].size(), out);
                out.PutVarint(field.tag);
            }
        }
    }

    template <class T>
    static void PrintNumber(T value, std::string& text) {
        // Enough for any number: 20 characters for 64-bit integers and 24 for the shortest exact
        // form of a double.
        char digits[32];
        text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
    }
    static void PrintBytes(std::span<const Byte> bytes, std::string& text) {
        // Two digits and a space for each byte: 0x2F becomes "2F ".
        for (Byte byte : bytes) (text += "0123456789ABCDEF"[byte >> 4]) += {"0123456789ABCDEF"[byte & 15], ' '};
    }
    static void PrintValue(Kind kind, const char* place, std::string& text) {
        switch (kind) {
        case Kind::Int32:
        case Kind::SInt32:
        case Kind::SFixed32:
            return PrintNumber(At<std::int32_t>(place), text);
        case Kind::UInt32:
        case Kind::Fixed32:
            return PrintNumber(At<std::uint32_t>(place), text);
        case Kind::Int64:
        case Kind::SInt64:
        case Kind::SFixed64:
            return PrintNumber(At<std::int64_t>(place), text);
        case Kind::UInt64:
        case Kind::Fixed64:
            return PrintNumber(At<std::uint64_t>(place), text);
        case Kind::Float:
            return PrintNumber(At<float>(place), text);
        case Kind::Double:
            return PrintNumber(At<double>(place), text);
        case Kind::Bool:
            text += At<bool>(place) ? "True" : "False";
            return;
        case Kind::String:
            text += At<std::string>(place);
            return;
        default:
            // Only Bytes can come here, since both callers deal with messages themselves.
            PrintBytes(At<std::vector<Byte>>(place), text);
        }
    }
    static void PrintList(const Field& field, const char* place, std::string& text) {
        if (field.kind == Kind::Message) {
            for (const OneMessage& element : At<MessageList>(place))
                if (element) Print(*element, *field.nested, text);
        } else if (field.kind == Kind::String) {
            for (const std::string& value : At<std::vector<std::string>>(place)) text.append(value) += ' ';
        } else if (field.kind == Kind::Bytes) {
            for (const auto& value : At<std::vector<std::vector<Byte>>>(place)) PrintBytes(value, text);
        } else {
            const auto& list = At<RawNumberList>(place);
            const unsigned width = WidthOf(field.kind);
            for (std::size_t i = 0; i < list.size(); ++i) {
                PrintValue(field.kind, list.Data(width) + i * width, text);
                text += ' ';
            }
        }
    }
};

ProtoMessage::eReading ProtoMessage::Read(std::span<const Byte> encoded) {
    // Old values must go first, or a field missing from the bytes would keep its last one.
    Clear();
    ProtoCodec::Progress progress;
    // Broken goes before FieldMissing. What was read up to the break stays in the message.
    if (!ProtoCodec::Read(*this, GetLayout(), encoded.data(), encoded.data() + encoded.size(), progress))
        return eReading::Broken;
    if (!progress.lacking) return eReading::Complete;
    Engine::Log::Warning(progress.lacking->name + " parse error, miss required field");
    return eReading::FieldMissing;
}

void ProtoMessage::AppendTo(std::vector<Byte>& buffer) const {
    BackWriter out;
    ProtoCodec::Write(*this, GetLayout(), out);
    // Copied at once, since the next writer of this thread reuses the room.
    buffer.insert(buffer.end(), out.Written().begin(), out.Written().end());
}

std::vector<Byte> ProtoMessage::Serialize() const {
    std::vector<Byte> encoded;
    AppendTo(encoded);
    return encoded;
}

bool ProtoMessage::Serialize(std::span<Byte> buffer, std::size_t index) const {
    BackWriter out;
    ProtoCodec::Write(*this, GetLayout(), out);
    // The index is tested first, so the subtraction can't wrap. With 100 bytes and index 90, a
    // message of 12 doesn't fit into the 10 left, and the buffer stays untouched.
    if (index > buffer.size() || out.Size() > buffer.size() - index) {
        Engine::Log::Warning("Serialize error, byte_size > buf_size ");
        return false;
    }
    std::copy(out.Written().begin(), out.Written().end(), buffer.begin() + static_cast<std::ptrdiff_t>(index));
    return true;
}

bool ProtoMessage::ParsePart(const std::vector<Byte>& buffer, int index, int size) {
    // Both are widened before adding, since the sum of two large ints could overflow.
    if (index < 0 || size < 0 || static_cast<std::size_t>(index) + static_cast<std::size_t>(size) > buffer.size())
        throw std::out_of_range("message outside the buffer");
    return Parse({buffer.data() + index, static_cast<std::size_t>(size)});
}

bool ProtoMessage::SerializePart(std::vector<Byte>& buffer, int index) const {
    // A negative index throws, while a buffer that is too small gives false and a warning. The
    // buffer isn't enlarged.
    if (index < 0) throw std::out_of_range("message outside the buffer");
    return Serialize(buffer, static_cast<std::size_t>(index));
}

int ProtoMessage::ByteSize() const {
    // Writes the whole message just to count its bytes, so asking costs as much as writing.
    BackWriter out;
    ProtoCodec::Write(*this, GetLayout(), out);
    return static_cast<int>(out.Size());
}

void ProtoMessage::Clear() { ProtoCodec::Clear(*this, GetLayout()); }

bool ProtoMessage::IsInitialized() const { return ProtoCodec::Initialized(*this, GetLayout()); }

std::string ProtoMessage::ToText() const {
    std::string text;
    ProtoCodec::Print(*this, GetLayout(), text);
    return text;
}

void ProtoMessage::Print() const {
    const std::string text = ToText();
    // Written by length, since texts in a message may contain zero bytes or percent signs.
    std::fwrite(text.data(), 1, text.size(), stdout);
}

REGISTER(ProtoMessage)

namespace Proto {
Layout::Layout(const char* className, std::uint32_t classSize, void (*constructor)(void*), void (*fill)(Layout&))
    : name(className), size(classSize), construct(constructor), fields(1) {
    // "pvpproto::NotifyZan" becomes "pvpproto.NotifyZan", the form that the warning in Read shows.
    for (std::size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, ".");
    fill(*this);
}

void Layout::Add(const char* fieldName, std::uint32_t offset, const Wire& wire, const Layout* nested) {
    const auto number = static_cast<std::size_t>(wire.number);
    // The number is the index, so fields may be added in any order. Numbers left out stay as
    // entries without a tag.
    if (fields.size() <= number) fields.resize(number + 1);
    const bool repeated = wire.label == Label::Repeated;
    fields[number] = {fieldName, nested,   offset,     static_cast<std::uint16_t>(number << 3 | WireTypeOf(wire.kind)),
                      wire.kind, repeated, wire.secret};
    // The number must lie between 1 and 32, as the masks have 32 bits. Field 3 gets the bit 4.
    const std::uint32_t bit = 1u << (number - 1);
    if (repeated) lists |= bit;
    if (wire.label == Label::Required) required |= bit;
}

std::shared_ptr<ProtoMessage> Make(const Layout& layout) {
    const auto block = MakeBlock(layout, 1);
    // Shares the counters of the block, so the message lives as long as this pointer or a copy of
    // it.
    return {block, reinterpret_cast<ProtoMessage*>(block.get())};
}

std::vector<const Layout& (*)()>& AllLayouts() {
    // Made on the first call, so code that runs before main can add to it, whatever the order of
    // the files.
    static std::vector<const Layout& (*)()> layouts;
    return layouts;
}
} // namespace Proto
