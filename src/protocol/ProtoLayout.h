#pragma once
#include "protocol/ProtoMessage.h"
#include <bit>

// For the source files of message classes: DEFINE_MESSAGES(gsproto, LoginReq, LoginRsp) makes them known to the codec.
namespace Proto {
struct Field {
    const char* name = nullptr;
    const Layout* nested = nullptr; // of a message's class
    std::uint32_t offset = 0;
    std::uint32_t bit = 0; // in ProtoMessage::present; 0 where there is no field of this number
    std::uint16_t tag = 0;
    std::uint16_t tagEnd = 0; // its bytes, the last one highest
    std::uint8_t tagSize = 0;
    Kind kind{};
    bool repeated = false;
    bool secret = false;
};

// What the codec knows of a class, read once from its description. Nothing else is made for each class: compiling
// hundreds of them must stay cheap.
class Layout {
  public:
    Layout(const char* className, std::uint32_t classSize, void (*constructor)(void* at), void (*fill)(Layout&));

    template <class Class, class Value>
    void Member(const char* fieldName, Value Class::*member, const Wire& wire) {
        // A pointer to a data member is its distance from the start of the object.
        Add(fieldName, static_cast<std::uint32_t>(std::bit_cast<std::ptrdiff_t>(member)), wire,
            NestedOf(static_cast<Value*>(nullptr)));
    }

    std::string name; // "gsproto.LoginReq"
    std::uint32_t size;
    std::uint32_t required = 0; // fields that must be there, by their bits
    std::uint32_t lists = 0;
    void (*construct)(void* at);
    std::vector<Field> fields; // by number; the first one is empty

  private:
    void Add(const char* fieldName, std::uint32_t offset, const Wire& wire, const Layout* nested);

    static const Layout* NestedOf(const void*) { return nullptr; }

    template <class T>
    static const Layout* NestedOf(const std::shared_ptr<T>*) {
        return &T::StaticLayout();
    }

    template <class T>
    static const Layout* NestedOf(const std::vector<std::shared_ptr<T>>*) {
        return &T::StaticLayout();
    }
};

std::shared_ptr<ProtoMessage> Make(const Layout& layout);

// The layouts of all message classes of the program.
std::vector<const Layout& (*)()>& AllLayouts();

struct KnownMessage {
    explicit KnownMessage(const Layout& (*layout)()) { AllLayouts().push_back(layout); }
};
} // namespace Proto

#define DEFINE_MESSAGES(family, ...) ENGINE_FOR_EACH(PROTO_DEFINE, family, __VA_ARGS__)
#define PROTO_DEFINE(family, Class)                                                                                    \
    const ::Proto::Layout& family::Class::StaticLayout() {                                                             \
        static const ::Proto::Layout layout(                                                                           \
            #family "." #Class, sizeof(Class), [](void* at) { ::new (at) Class; },                                     \
            [](::Proto::Layout& d) { ::Engine::DescriptionAccess::Read<Class>(d); });                                  \
        return layout;                                                                                                 \
    }                                                                                                                  \
    static const ::Proto::KnownMessage PROTO_UNIQUE(known, __COUNTER__)(&family::Class::StaticLayout);
#define PROTO_UNIQUE(a, b) PROTO_JOIN(a, b)
#define PROTO_JOIN(a, b) a##b
