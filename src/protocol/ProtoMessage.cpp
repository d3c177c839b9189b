#include "protocol/ProtoMessage.h"
#include "engine/reflect/Register.h"
#include "protocol/ProtoFields.h"
#include <algorithm>
#include <cstring>

using namespace Proto;

REGISTER(ProtoMessage)

void ProtoMessage::Clear() {
    present = 0;
    for (const Field& field : GetLayout().fields) {
        if (!field.bit) continue;
        char* const place = reinterpret_cast<char*>(this) + field.offset;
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

bool ProtoMessage::IsInitialized() const { return HasRequired(present, GetLayout()); }

namespace {
constexpr WireType WireTypeOf(Kind kind) {
    switch (kind) {
    case Kind::Fixed32:
    case Kind::SFixed32:
    case Kind::Float:
        return FourBytes;
    case Kind::Fixed64:
    case Kind::SFixed64:
    case Kind::Double:
        return EightBytes;
    case Kind::String:
    case Kind::Bytes:
    case Kind::Message:
        return LengthAndBytes;
    default:
        return Varint;
    }
}

// A received message lies in one block with the counters of its std::shared_ptr, and so do all messages of a list.
// Their classes are only known by layout, so allocate_shared is given a short head (OneStart or ListStart), and the
// allocator adds these bytes for what follows it.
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

// The first 8 bytes of a single message.
struct OneStart {
    std::uint64_t first;

    ~OneStart() { reinterpret_cast<ProtoMessage*>(this)->~ProtoMessage(); }
};

// Stands before the messages of a list.
struct ListStart {
    std::uint32_t count;
    std::uint32_t size; // of one message

    char* Element(std::size_t i) { return reinterpret_cast<char*>(this + 1) + i * size; }

    ~ListStart() {
        for (std::uint32_t i = 0; i < count; ++i) reinterpret_cast<ProtoMessage*>(Element(i))->~ProtoMessage();
    }
};

} // namespace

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

void AppendNew(const Layout& layout, std::size_t count, MessageList& list) {
    messageBytes = count * layout.size;
    const auto made = std::allocate_shared<ListStart>(MessageAllocator<ListStart>());
    made->count = static_cast<std::uint32_t>(count);
    made->size = layout.size;
    for (std::size_t i = 0; i < count; ++i) layout.construct(made->Element(i));

    const std::size_t wanted = list.size() + count;
    if (wanted > list.capacity()) list.reserve(std::max(wanted, list.size() * 2));
    for (std::size_t i = 0; i < count; ++i) list.emplace_back(made, reinterpret_cast<ProtoMessage*>(made->Element(i)));
}

std::vector<const Layout& (*)()>& AllLayouts() {
    static std::vector<const Layout& (*)()> layouts;
    return layouts;
}
} // namespace Proto
