#pragma once
#include "protocol/ProtoLayout.h"

// How the sources of ProtoMessage reach the fields of any message: by their description and address.
namespace Proto {
using Byte = std::uint8_t;

// The low three bits of a tag: how long the value behind it is.
enum WireType : unsigned { Varint = 0, EightBytes = 1, LengthAndBytes = 2, FourBytes = 5 };

// Returns how many bytes a number takes in memory.
constexpr unsigned WidthOf(Kind kind) { return kind < Kind::Int64 ? 4 : 8; }

template <class T>
T& At(char* place) {
    return *reinterpret_cast<T*>(place);
}

template <class T>
const T& At(const char* place) {
    return *reinterpret_cast<const T*>(place);
}

// Every message class begins with its ProtoMessage, so pointers to it, and lists of them, all have one form.
using OneMessage = std::shared_ptr<ProtoMessage>;
using MessageList = std::vector<OneMessage>;

// Appends new messages, which lie in one piece of memory.
void AppendNew(const Layout& layout, std::size_t count, MessageList& list);

inline bool HasRequired(std::uint32_t present, const Layout& layout) {
    return (present & layout.required) == layout.required;
}
} // namespace Proto

// Opens to these sources what messages and lists of numbers hide from everybody else.
class ProtoCodec {
  public:
    static std::uint32_t& Present(ProtoMessage& message) { return message.present; }

    static std::uint32_t Present(const ProtoMessage& message) { return message.present; }

    static const char* Numbers(const RawNumberList& list, unsigned width) { return list.Data(width); }

    static char* AddNumber(RawNumberList& list, unsigned width) { return list.Add(width); }
};
