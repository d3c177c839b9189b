#include "engine/io/Log.h"
#include "engine/text/Text.h"
#include "protocol/ProtoFields.h"
#include <algorithm>
#include <cstring>

using namespace Proto;

namespace {
// What the messages and list entries inside a received one may take in memory. One needs two bytes on the wire, but up
// to hundreds here.
constexpr std::size_t MaxDecodedBytes = 64 << 20;

constexpr std::uint64_t Unzigzag(std::uint64_t value) { return (value >> 1) ^ (0 - (value & 1)); }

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
    case EightBytes:
        return end - p >= 8 ? p + 8 : nullptr;
    case FourBytes:
        return end - p >= 4 ? p + 4 : nullptr;
    case LengthAndBytes:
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

class ProtoReader {
  public:
    struct Progress {
        std::size_t memory = MaxDecodedBytes;
        const Layout* lacking = nullptr; // the first class that lacks a required field
    };

    // Returns false if the message is broken; it then holds what stood before.
    static bool Read(ProtoMessage& message, const Layout& layout, const Byte* p, const Byte* end, Progress& progress) {
        char* const base = reinterpret_cast<char*>(&message);
        const Field* const fields = layout.fields.data();
        const std::size_t last = layout.fields.size() - 1;
        std::uint32_t present = ProtoCodec::Present(message);
        while (p != end) {
            std::uint64_t value;
            p = ReadVarint(p, end, value);
            if (!p) break;
            const auto tag = static_cast<std::uint32_t>(value);
            const std::uint32_t number = tag >> 3;
            // A field that the class lacks, or has with another type. Number 0 wraps around and is skipped, too.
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
        ProtoCodec::Present(message) = present;
        if (p != end) return false;
        if (!HasRequired(present, layout) && !progress.lacking) progress.lacking = &layout;
        return true;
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
                std::memcpy(ProtoCodec::AddNumber(At<RawNumberList>(place), width), &value, width);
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

    // Counts the messages that follow each other first, so that they can be made together.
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
        AppendNew(layout, count, list);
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

    // Counts memory that is about to be used; false if that is too much.
    static bool Take(Progress& progress, std::size_t size) {
        if (size > progress.memory) return false;
        progress.memory -= size;
        return true;
    }

    // Steps over this tag if it comes next.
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
};
} // namespace

ProtoMessage::eReading ProtoMessage::Read(Engine::BytesView encoded) {
    const Layout& layout = GetLayout();
    Clear();
    ProtoReader::Progress progress;
    if (!ProtoReader::Read(*this, layout, encoded.data(), encoded.data() + encoded.size(), progress))
        return eReading::Broken;
    if (!progress.lacking) return eReading::Complete;
    Engine::Log::Warning(progress.lacking->name + " parse error, miss required field");
    return eReading::FieldMissing;
}

bool ProtoMessage::ParsePart(const Engine::Bytes& buffer, int index, int size) {
    if (index < 0 || size < 0 || static_cast<std::size_t>(index) + static_cast<std::size_t>(size) > buffer.size())
        throw std::out_of_range("message outside the buffer");
    return Parse({buffer.data() + index, static_cast<std::size_t>(size)});
}
