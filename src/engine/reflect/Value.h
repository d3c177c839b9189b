#pragma once
#include "engine/Object.h"
#include <cstddef>
#include <memory>
#include <new>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace Engine {
class Type;
template <class T>
const Type& TypeOf();

// An object in a std::shared_ptr with its most derived class.
struct SharedObject {
    std::shared_ptr<void> object;
    const Type* type = nullptr;

    friend bool operator==(const SharedObject& a, const SharedObject& b) { return a.object == b.object; }
};

// A thing that a script's function may use while it runs: its address, which is null afterwards.
struct LentThing {
    std::shared_ptr<void*> place;
    const Type* type = nullptr;
};

// A value of any kind: an event's argument, a script's, a state machine's variable. It is null, or holds a value of a
// type that TypeOf knows. References to scene objects test as null here, too, once their target is destroyed.
//
//     Value v = 5;
//     v.Is<int>(); v.As<float>();          // As converts (see Convert) and throws when it can't
//     if (auto* number = v.Get<int>()) …   // exactly this type, or null
class Value {
  public:
    Value() = default;

    Value(std::nullptr_t) {}

    Value(const char* text) : Value(std::string(text)) {}

    Value(std::string_view text) : Value(std::string(text)) {}

    template <class T>
        requires(!std::is_same_v<std::decay_t<T>, Value> && !std::is_convertible_v<T, std::string_view> &&
                 std::is_constructible_v<std::decay_t<T>, T>)
    Value(T&& value) {
        Hold(std::forward<T>(value));
    }

    Value(std::string text);
    Value(const Value& other);
    Value(Value&& other) noexcept;

    ~Value() {
        if (type) Clear();
    }

    Value& operator=(const Value& other);
    Value& operator=(Value&& other) noexcept;

    bool IsNone() const; // also a reference whose target is destroyed

    explicit operator bool() const { return !IsNone(); }

    const Type* HeldType() const { return type; } // null for a null value; references and shared objects: see below

    template <class T>
    bool Is() const {
        return type == &TypeOf<T>();
    }

    template <class T>
    const T* Get() const {
        return Is<T>() ? static_cast<const T*>(Address()) : nullptr;
    }
    template <class T>
    T As() const;

    // The value as another type: numbers, bool, text, enumerations, dates among each other; references and shared
    // objects to their own classes and bases. Float to whole number rounds halves to the even neighbour; what doesn't
    // fit throws.
    Value To(const Type& wanted) const;
    bool CanBe(const Type& wanted) const noexcept;

    // Equal when type and content are: a 32-bit 5 is neither the text "5" nor an enumeration's 5. As a key, NaN equals
    // NaN. Objects compare by identity unless they define their own.
    bool operator==(const Value& other) const;
    std::size_t Hash() const;
    std::string Text() const; // the default text

    // For code that works by type: a value of any type, copied from an address, and the address of the held one.
    static Value Copy(const Type& type, const void* from);
    static Value New(const Type& type);

    const void* Address() const { return type ? (heap ? heap_ : inline_) : nullptr; }

    void* Address() { return const_cast<void*>(std::as_const(*this).Address()); }

  private:
    template <class T>
    void Hold(T&& value);
    void* Room(const Type& held); // for a new value
    void Clear() noexcept;

    const Type* type = nullptr;
    bool heap = false;

    union {
        void* heap_;
        alignas(std::max_align_t) std::byte inline_[32];
    };
};
} // namespace Engine

template <>
struct std::hash<Engine::Value> {
    std::size_t operator()(const Engine::Value& value) const { return value.Hash(); }
};
