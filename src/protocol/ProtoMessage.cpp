#include "protocol/ProtoMessage.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "protocol/ProtoLayout.h"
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
// What the messages and list entries inside a received one may take in memory. One needs two bytes on the wire, but up
// to hundreds here.
constexpr std::size_t MaxDecodedBytes = 64 << 20;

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

constexpr unsigned WidthOf(Kind kind) { return kind < Kind::Int64 ? 4 : 8; }

constexpr std::uint64_t Zigzag(std::int64_t value) {
    return (static_cast<std::uint64_t>(value) << 1) ^ static_cast<std::uint64_t>(value >> 63);
}

constexpr std::uint64_t Unzigzag(std::uint64_t value) { return (value >> 1) ^ (0 - (value & 1)); }

template <class T>
T& At(char* place) {
    return *reinterpret_cast<T*>(place);
}

template <class T>
const T& At(const char* place) {
    return *reinterpret_cast<const T*>(place);
}

// The readers return the place behind what they read, or null when it doesn't end before `end`.
[[gnu::noinline]] const Byte* ReadLongVarint(const Byte* p, const Byte* end, std::uint64_t& value) {
    value = 0;
    for (int shift = 0; shift < 70; shift += 7) {
        if (p == end) return nullptr;
        const Byte byte = *p++;
        value |= std::uint64_t{byte & 0x7Fu} << std::min(shift, 63);
        if (byte < 0x80) return p;
    }
    value = 0; // no end after ten bytes
    return p;
}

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

// The length of a string or message, which must fit into what is left.
inline const Byte* ReadLength(const Byte* p, const Byte* end, std::size_t& length) {
    std::uint64_t value;
    p = ReadVarint(p, end, value);
    length = value;
    return p && value <= static_cast<std::size_t>(end - p) ? p : nullptr;
}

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

bool IsAscii(const Byte* p, std::size_t length) {
    std::uint64_t all = 0, eight;
    for (; length >= 8; p += 8, length -= 8) {
        std::memcpy(&eight, p, 8);
        all |= eight;
    }
    for (; length; --length) all |= *p++;
    return !(all & 0x8080808080808080u);
}

void AssignText(std::string& text, const Byte* p, std::size_t length) {
    std::string_view rest(reinterpret_cast<const char*>(p), length);
    if (IsAscii(p, length)) {
        text = rest;
        return;
    }
    text.clear();
    while (!rest.empty()) Engine::Text::AppendCharacter(text, Engine::Text::TakeCharacter(rest)); // mends bad ones
}

// Messages are written from the last byte to the first, so that each length is known when its turn comes: one pass, and
// no sizes to keep. The writers take the place before which they write, and return the new one.
class BackBuffer {
  public:
    // Enough for all numbers of a message (32 fields with tags of 2 bytes and values of 10), and then for its own tag
    // and length.
    static constexpr std::size_t Numbers = 32 * 12 + 32;

    BackBuffer() : begin(first), end(first + sizeof first) {}

    BackBuffer(const BackBuffer&) = delete;

    Byte* End() { return end; }

    std::size_t Behind(const Byte* p) const { return static_cast<std::size_t>(end - p); }

    // Makes room for so many bytes, and for the numbers of the message they belong to.
    Byte* Need(Byte* p, std::size_t length) {
        return static_cast<std::size_t>(p - begin) < length + Numbers ? Grow(p, length + Numbers) : p;
    }

  private:
    [[gnu::noinline]] Byte* Grow(const Byte* p, std::size_t length) {
        const std::size_t used = Behind(p);
        const std::size_t size = Behind(begin) * 2 + length;
        std::unique_ptr<Byte[]> larger(new Byte[size]);
        Byte* const newEnd = larger.get() + size;
        std::memcpy(newEnd - used, p, used);
        more = std::move(larger);
        begin = more.get();
        end = newEnd;
        return end - used;
    }

    Byte *begin, *end;
    std::unique_ptr<Byte[]> more;
    Byte first[6000];
};

[[gnu::noinline]] Byte* WriteLongVarint(std::uint64_t value, Byte* p) {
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
    if (value < 1u << 28) {
        auto low = static_cast<std::uint32_t>(value);
        low = (low & 0x00003FFF) | (low & 0x0FFFC000) << 2;
        low = (low & 0x007F007F) | (low & 0x3F803F80) << 1;
        low = (low | (0x80808080 & ((1u << (bits - 8)) - 1))) << (32 - bits);
        std::memcpy(p - 4, &low, 4);
        return p - bits / 8;
    }
    if (value >> 56) return WriteLongVarint(value, p);
    value = (value & 0x000000000FFFFFFF) | (value & 0x00FFFFFFF0000000) << 4;
    value = (value & 0x00003FFF00003FFF) | (value & 0x0FFFC0000FFFC000) << 2;
    value = (value & 0x007F007F007F007F) | (value & 0x3F803F803F803F80) << 1;
    value = (value | (0x8080808080808080 & ((1ull << (bits - 8)) - 1))) << (64 - bits);
    std::memcpy(p - 8, &value, 8);
    return p - bits / 8;
}

inline Byte* WriteBytes(const void* bytes, std::size_t length, Byte* p) {
    p -= length;
    if (length) std::memcpy(p, bytes, length);
    return p;
}

// Received messages lie right behind the counters of their std::shared_ptr, those of a list all in one piece. One
// non-template function makes them for every class, so the allocator is told how much is wanted beyond the start.
thread_local constinit std::size_t messageBytes = 0;

template <class T>
struct MessageAllocator {
    using value_type = T;
    MessageAllocator() = default;

    template <class Other>
    MessageAllocator(const MessageAllocator<Other>&) {}

    T* allocate(std::size_t) { return static_cast<T*>(::operator new(sizeof(T) + messageBytes)); }

    void deallocate(T* at, std::size_t) { ::operator delete(at); }

    template <class Other>
    bool operator==(const MessageAllocator<Other>&) const {
        return true;
    }
};

struct OneStart {
    std::uint64_t first; // the message's own

    ~OneStart() { reinterpret_cast<ProtoMessage*>(this)->~ProtoMessage(); }
};

struct ListStart {
    std::uint32_t count, size;

    char* Element(std::size_t i) { return reinterpret_cast<char*>(this + 1) + i * size; }

    ~ListStart() {
        for (std::uint32_t i = 0; i < count; ++i) reinterpret_cast<ProtoMessage*>(Element(i))->~ProtoMessage();
    }
};

std::shared_ptr<ListStart> MakeMessages(const Layout& layout, std::size_t count) {
    messageBytes = count * layout.size;
    auto list = std::allocate_shared<ListStart>(MessageAllocator<ListStart>());
    list->count = static_cast<std::uint32_t>(count);
    list->size = layout.size;
    for (std::size_t i = 0; i < count; ++i) layout.construct(list->Element(i));
    return list;
}

// Every message class begins with its ProtoMessage, so pointers to it, and lists of them, all have one form.
using OneMessage = std::shared_ptr<ProtoMessage>;
using MessageList = std::vector<OneMessage>;
} // namespace

// Hidden, so that its calls to itself don't go through the table of a shared library.
class [[gnu::visibility("hidden")]] ProtoCodec {
  public:
    struct Progress {
        std::size_t memory = MaxDecodedBytes;
        const Layout* lacking = nullptr; // the first class that lacks a required field
    };

    static bool Initialized(const ProtoMessage& message, const Layout& layout) {
        return (message.present & layout.required) == layout.required;
    }

    static bool Read(ProtoMessage& message, const Layout& layout, const Byte* p, const Byte* end, Progress& progress) {
        char* const base = reinterpret_cast<char*>(&message);
        const Field* const fields = layout.fields.data();
        const std::size_t last = layout.fields.size() - 1;
        std::uint32_t present = message.present;
        while (p != end) {
            std::uint64_t value;
            p = ReadVarint(p, end, value);
            if (!p) break;
            const auto tag = static_cast<std::uint32_t>(value);
            const std::uint32_t number = tag >> 3; // 0 is none
            if (number - 1 >= last || fields[number].tag != tag) {
                p = SkipValue(p, end, tag & 7);
                if (!p) break;
                continue;
            }
            const Field& field = fields[number];
            char* const place = base + field.offset;
            p = field.repeated ? ReadRepeated(field, place, p, end, progress) : ReadOne(field, place, p, end, progress);
            // A message that broke off is there as far as it was read.
            if (p || (field.kind == Kind::Message && !field.repeated && At<OneMessage>(place))) present |= field.bit;
            if (!p) break;
        }
        message.present = present;
        if (p != end) return false;
        if (!Initialized(message, layout) && !progress.lacking) progress.lacking = &layout;
        return true;
    }

    static Byte* Write(const ProtoMessage& message, const Layout& layout, Byte* p, BackBuffer& buffer) {
        const char* const base = reinterpret_cast<const char*>(&message);
        const std::uint32_t there = message.present | layout.lists;
        p = buffer.Need(p, 0);
        for (const Field *field = &layout.fields.back(), *none = &layout.fields.front(); field != none; --field) {
            if (!(there & field->bit)) continue;
            const char* const place = base + field->offset;
            if (field->repeated) {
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

    static void Clear(ProtoMessage& message, const Layout& layout) {
        message.present = 0;
        for (const Field& field : layout.fields) {
            if (!field.bit) continue;
            char* const place = reinterpret_cast<char*>(&message) + field.offset;
            switch (field.kind) {
            case Kind::String:
                field.repeated ? At<std::vector<std::string>>(place).clear() : At<std::string>(place).clear();
                break;
            case Kind::Bytes:
                field.repeated ? At<std::vector<Engine::Bytes>>(place).clear() : At<Engine::Bytes>(place).clear();
                break;
            case Kind::Message:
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

    static void Print(const ProtoMessage& message, const Layout& layout, std::string& text) {
        for (std::size_t number = 1; number < layout.fields.size(); ++number) {
            const Field& field = layout.fields[number];
            if (!field.bit) continue;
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
            value = Unzigzag(static_cast<std::uint32_t>(value));
            [[fallthrough]];
        case Kind::Int32:
        case Kind::UInt32:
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
            At<bool>(place) = static_cast<std::uint32_t>(value) == 1;
            break;
        }
        return p;
    }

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
            At<Engine::Bytes>(place).assign(p, p + length);
            break;
        default:
            if (!Take(progress, field.nested->size)) return nullptr;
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
        do { // lists grow to twice their size
            if (field.kind < Kind::String) {
                std::uint64_t value = 0;
                p = ReadNumber(field.kind, reinterpret_cast<char*>(&value), p, end);
                const unsigned width = WidthOf(field.kind);
                if (!p || !Take(progress, 2 * width)) return nullptr;
                std::memcpy(At<RawNumberList>(place).Add(width), &value, width);
            } else {
                std::size_t length;
                p = ReadLength(p, end, length);
                if (!p || !Take(progress, 2 * sizeof(std::string))) return nullptr;
                if (field.kind == Kind::String)
                    AssignText(At<std::vector<std::string>>(place).emplace_back(), p, length);
                else
                    At<std::vector<Engine::Bytes>>(place).emplace_back(p, p + length);
                p += length;
            }
        } while (TakeTag(field.tag, p, end));
        return p;
    }

    static const Byte* ReadMessages(const Field& field, char* place, const Byte* p, const Byte* end,
                                    Progress& progress) {
        std::size_t count = 0, length;
        for (const Byte* next = p; (next = ReadLength(next, end, length));) {
            ++count;
            next += length;
            if (!TakeTag(field.tag, next, end)) break;
        }
        if (!count || !Take(progress, field.nested->size * count)) return nullptr;
        const Layout& layout = *field.nested;
        auto& list = At<MessageList>(place);
        const std::size_t before = list.size();
        const auto made = MakeMessages(layout, count);
        if (before + count > list.capacity()) list.reserve(std::max(before + count, before * 2));
        for (std::size_t i = 0; i < count; ++i)
            list.emplace_back(made, reinterpret_cast<ProtoMessage*>(made->Element(i)));
        for (std::size_t i = 0; i < count; ++i, p += length) {
            if (i) TakeTag(field.tag, p, end);
            p = ReadLength(p, end, length);
            if (length && !Read(*list[before + i], layout, p, p + length, progress)) {
                list.resize(before + i + 1);
                return nullptr;
            }
        }
        return p;
    }

    static bool Take(Progress& progress, std::size_t size) {
        if (size > progress.memory) return false;
        progress.memory -= size;
        return true;
    }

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

    static Byte* WriteTag(const Field& field, Byte* p) {
        std::memcpy(p - 2, &field.tagEnd, 2);
        return p - field.tagSize;
    }

    [[gnu::always_inline]] static Byte* WriteNumber(Kind kind, const char* place, Byte* p) {
        std::uint64_t value;
        switch (kind) {
        case Kind::Int32:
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
            return WriteBytes(place, WidthOf(kind), p);
        }
        return WriteVarint(value, p);
    }

    template <class Text>
    static Byte* WriteText(const Text& text, Byte* p, BackBuffer& buffer) {
        return WriteVarint(text.size(), WriteBytes(text.data(), text.size(), buffer.Need(p, text.size())));
    }

    static Byte* WriteMessage(const ProtoMessage& message, const Layout& layout, Byte* p, BackBuffer& buffer) {
        const std::size_t before = buffer.Behind(p);
        p = Write(message, layout, p, buffer);
        return WriteVarint(buffer.Behind(p) - before, p);
    }

    static Byte* WriteList(const Field& field, const char* place, Byte* p, BackBuffer& buffer) {
        if (field.kind == Kind::Message) {
            const auto& list = At<MessageList>(place);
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
            p = buffer.Need(p, list.size() * 12);
            for (const char* at = list.Data(width) + list.size() * width; at != list.Data(width);)
                p = WriteTag(field, WriteNumber(field.kind, at -= width, p));
        }
        return p;
    }

    template <class T>
    static void PrintNumber(T value, std::string& text) {
        char digits[32];
        text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
    }

    static void PrintBytes(Engine::BytesView bytes, std::string& text) {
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
            PrintBytes(At<Engine::Bytes>(place), text);
        }
    }

    static void PrintList(const Field& field, const char* place, std::string& text) {
        if (field.kind == Kind::Message) {
            for (const OneMessage& element : At<MessageList>(place))
                if (element) Print(*element, *field.nested, text);
        } else if (field.kind == Kind::String) {
            for (const std::string& value : At<std::vector<std::string>>(place)) text.append(value) += ' ';
        } else if (field.kind == Kind::Bytes) {
            for (const auto& value : At<std::vector<Engine::Bytes>>(place)) PrintBytes(value, text);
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

ProtoMessage::eReading ProtoMessage::Read(Engine::BytesView encoded) {
    const Layout& layout = GetLayout();
    ProtoCodec::Clear(*this, layout);
    ProtoCodec::Progress progress;
    if (!ProtoCodec::Read(*this, layout, encoded.data(), encoded.data() + encoded.size(), progress))
        return eReading::Broken;
    if (!progress.lacking) return eReading::Complete;
    Engine::Log::Warning(progress.lacking->name + " parse error, miss required field");
    return eReading::FieldMissing;
}

void ProtoMessage::AppendTo(Engine::Bytes& encoded) const {
    BackBuffer buffer;
    const Byte* const start = ProtoCodec::Write(*this, GetLayout(), buffer.End(), buffer);
    encoded.insert(encoded.end(), start, static_cast<const Byte*>(buffer.End()));
}

Engine::Bytes ProtoMessage::Serialize() const {
    Engine::Bytes encoded;
    AppendTo(encoded);
    return encoded;
}

bool ProtoMessage::Serialize(std::span<Byte> room, std::size_t index) const {
    BackBuffer buffer;
    const Byte* const start = ProtoCodec::Write(*this, GetLayout(), buffer.End(), buffer);
    if (index > room.size() || buffer.Behind(start) > room.size() - index) {
        Engine::Log::Warning("Serialize error, byte_size > buf_size ");
        return false;
    }
    std::copy(start, static_cast<const Byte*>(buffer.End()), room.begin() + static_cast<std::ptrdiff_t>(index));
    return true;
}

bool ProtoMessage::ParsePart(const Engine::Bytes& buffer, int index, int size) {
    if (index < 0 || size < 0 || static_cast<std::size_t>(index) + static_cast<std::size_t>(size) > buffer.size())
        throw std::out_of_range("message outside the buffer");
    return Parse({buffer.data() + index, static_cast<std::size_t>(size)});
}

bool ProtoMessage::SerializePart(Engine::Bytes& buffer, int index) const {
    if (index < 0) throw std::out_of_range("message outside the buffer");
    return Serialize(buffer, static_cast<std::size_t>(index));
}

int ProtoMessage::ByteSize() const {
    BackBuffer buffer;
    return static_cast<int>(buffer.Behind(ProtoCodec::Write(*this, GetLayout(), buffer.End(), buffer)));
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
    std::fwrite(text.data(), 1, text.size(), stdout);
}

REGISTER(ProtoMessage)

namespace Proto {
Layout::Layout(const char* className, std::uint32_t classSize, void (*constructor)(void*), void (*fill)(Layout&))
    : name(className), size(classSize), construct(constructor), fields(1) {
    for (std::size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, ".");
    fill(*this);
}

void Layout::Add(const char* fieldName, std::uint32_t offset, const Wire& wire, const Layout* nested) {
    const auto number = static_cast<std::size_t>(wire.number);
    if (fields.size() <= number) fields.resize(number + 1);
    Field& field = fields[number];
    field = {.name = fieldName, .nested = nested, .offset = offset, .bit = 1u << (number - 1), .kind = wire.kind};
    field.repeated = wire.label == Label::Repeated;
    field.secret = wire.secret;
    field.tag = static_cast<std::uint16_t>(number << 3 | WireTypeOf(wire.kind));
    field.tagSize = field.tag < 0x80 ? 1 : 2;
    field.tagEnd =
        static_cast<std::uint16_t>(field.tag < 0x80 ? field.tag << 8 : field.tag >> 7 << 8 | 0x80 | (field.tag & 0x7F));
    if (field.repeated) lists |= field.bit;
    if (wire.label == Label::Required) required |= field.bit;
}

std::shared_ptr<ProtoMessage> Make(const Layout& layout) {
    messageBytes = layout.size - sizeof(OneStart);
    const auto one = std::allocate_shared<OneStart>(MessageAllocator<OneStart>());
    layout.construct(one.get());
    return {one, reinterpret_cast<ProtoMessage*>(one.get())};
}

std::vector<const Layout& (*)()>& AllLayouts() {
    static std::vector<const Layout& (*)()> layouts;
    return layouts;
}
} // namespace Proto
