#pragma once
#include "engine/Error.h"
#include "engine/reflect/Type.h"
#include <cstdlib>

// Help for code that reads and writes values of any type by their descriptions.
namespace Engine {
// A new value of a type for the length of a scope.
class Temporary {
  public:
    explicit Temporary(const Type& t) : type(t) {
        if (!type.construct) throw Error("A value of type " + type.FullName() + " can't be made.");
        if (type.size > sizeof near)
            far =
                std::aligned_alloc(type.alignment, (type.size + type.alignment - 1) / type.alignment * type.alignment);
        try {
            type.construct(At());
        } catch (...) {
            std::free(far);
            throw;
        }
    }

    ~Temporary() {
        type.destroy(At());
        std::free(far);
    }

    Temporary(const Temporary&) = delete;
    Temporary& operator=(const Temporary&) = delete;

    void* At() { return far ? far : near; }

  private:
    const Type& type;
    void* far = nullptr;
    alignas(std::max_align_t) std::byte near[64];
};

inline void SetNew(const Type& type, void* value) {
    Temporary made(type);
    type.assign(value, made.At());
}

inline std::shared_ptr<void> MakeShared(const Type& type) {
    if (type.makeShared) return type.makeShared();
    auto made = std::make_shared<Temporary>(type);
    return {made, made->At()};
}

// The most derived class of an object, as far as it is registered. Its address is the same.
inline const Type& DerivedType(const Type& type, const void* object) {
    const Type* derived = type.dynamic ? Type::Find(type.dynamic(object)) : nullptr;
    return derived && derived->As(const_cast<void*>(object), type) == object ? *derived : type;
}

// Calls the function with the address of each key and value.
template <class Function>
void ForEachEntry(const MapAccess& access, const void* map, Function&& function) {
    access.walk(
        const_cast<void*>(map),
        [](void* context, const void* key, void* value) {
            (*static_cast<std::remove_reference_t<Function>*>(context))(key, value);
            return true;
        },
        &function);
}

// Fields that belong to an object's lasting state.
inline bool IsStored(const Field& field) {
    return field.flags.saved && !field.shared && field.type().kind != Kind::Callback &&
           field.type().kind != Kind::Other;
}
} // namespace Engine
