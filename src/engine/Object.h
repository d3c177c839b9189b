#pragma once
#include "engine/reflect/Describe.h"
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace Engine {
class Type;

// What scene objects, components and assets have in common: the engine makes and destroys them, everyone else holds a
// Ref, which knows when its target is gone. They belong to the main thread, and so do references to them.
class Object {
  public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    int InstanceId() const; // never 0, never given out twice in a run
    // The description of the most derived class; throws when that class isn't registered.
    const Type& DynamicType() const;
    virtual std::string Describe() const; // for messages: the class, and the name where it has one
    static void ForEachLive(const std::function<void(Object&)>& visit); // in order of creation
    static Object* FindLive(int instanceId);                            // or null

    // What the developer tools and editors of scenes note down. Nothing else follows from it.
    enum class ToolMark : std::uint8_t { Static = 1, HiddenInLists = 2, NotSaved = 4, KeptWhenUnused = 8 };

    bool IsMarked(ToolMark mark) const { return HeadOf(this)->marks & static_cast<std::uint8_t>(mark); }

    void SetMark(ToolMark mark, bool value = true);

    // Every object is allocated behind a control block, which is freed when the last Ref is released.
    static void* operator new(std::size_t size);
    static void operator delete(void* memory);

  protected:
    Object(); // throws when the object wasn't made with `new`
    virtual ~Object() = default;

    int References() const { return HeadOf(this)->references - 1; }

    bool IsPinned() const { return HeadOf(this)->pins; }

    // From here on all references test as null. The destructor may run later.
    void InvalidateRefs();

  private:
    template <class T>
    friend class Ref;
    friend class RefBase;
    friend class Pin;
    friend class Scene; // destroys objects

    struct Head {
        std::int32_t id;
        std::int32_t references; // the living object counts as one
        bool alive;
        std::uint8_t marks;
        std::uint16_t pins; // at its highest value it stays there
        std::uint32_t size;
        Head *before, *after; // of the living ones
    };

    static Head* youngest;

    static Head* HeadOf(const void* object) { return static_cast<Head*>(const_cast<void*>(object)) - 1; }

    static void Free(Head* head);
    static void UnlinkFromLiveList(Head* head);
    mutable const Type* type = nullptr;
    DESCRIBE(Object, (), InstanceId)
};

// What is the same for references to every class.
class RefBase {
  public:
    int Id() const { return target ? Object::HeadOf(target)->id : 0; } // a dead reference still tells it

    explicit operator bool() const { return target && Object::HeadOf(target)->alive; }

    std::size_t Hash() const { return std::hash<const void*>()(target); }

    // The target is destroyed and nobody else knows it any more: its memory waits for this reference alone.
    bool IsLastRefToDestroyed() const {
        return target && !Object::HeadOf(target)->alive && Object::HeadOf(target)->references == 1;
    }

    // By identity, which outlives the target. Use operator bool to test for null.
    friend bool operator==(const RefBase& a, const RefBase& b) { return a.target == b.target; }

  protected:
    RefBase() = default;

    explicit RefBase(const void* object) : target(const_cast<void*>(object)) { Hold(); }

    RefBase(const RefBase& other) : target(other.target) { Hold(); }

    RefBase(RefBase&& other) noexcept : target(other.target) { other.target = nullptr; }

    ~RefBase() { Release(); }

    RefBase& operator=(const RefBase& other) {
        other.Hold();
        Release();
        target = other.target;
        return *this;
    }

    RefBase& operator=(RefBase&& other) noexcept {
        std::swap(target, other.target);
        return *this;
    }

    void Hold() const {
        if (target) ++Object::HeadOf(target)->references;
    }

    void Release() const {
        if (target && --Object::HeadOf(target)->references == 0) Object::Free(Object::HeadOf(target));
    }

    [[noreturn]] static void ThrowMissing(const void* target, std::string_view function);

    void* target = nullptr; // the Object within it is at the same address
};

// Keeps the memory of an object beyond its destruction, for work of its own that still goes on there. References test
// as null all the same.
class Pin : RefBase {
  public:
    Pin() = default;
    explicit Pin(const Object& object);
    Pin(const Pin&) = delete;
    Pin& operator=(const Pin&) = delete;
    ~Pin();
};

// A reference to something that others destroy. It tests as null once its target is destroyed; using it then throws
// MissingReference.
template <class T>
class Ref : public RefBase {
  public:
    Ref() = default;

    Ref(std::nullptr_t) {}

    Ref(T* object) : RefBase(object) {}

    Ref(T& object) : RefBase(&object) {}

    template <std::derived_from<T> U>
        requires(!std::same_as<T, U>)
    Ref(const Ref<U>& other) : RefBase(other) {}

    // A Ref equals null when it tests as false, and equals a pointer to its living target.
    friend bool operator==(const Ref& ref, std::nullptr_t) { return !ref; }

    template <std::derived_from<Object> U>
    friend bool operator==(const Ref& ref, const U* object) {
        return (ref ? ref.target : nullptr) == static_cast<const Object*>(object);
    }

    T* operator->() const {
        static_assert(std::derived_from<T, Object>);
        if (!*this) [[unlikely]]
            ThrowMissing(target, __PRETTY_FUNCTION__);
        return static_cast<T*>(target);
    }

    T& operator*() const { return *operator->(); }

    T* Get() const { return *this ? static_cast<T*>(target) : nullptr; } // for the length of a call

    // The same target as another class, or null when it isn't one.
    template <class U>
    Ref<U> As() const {
        return dynamic_cast<U*>(Get());
    }
};
} // namespace Engine

template <class T>
struct std::hash<Engine::Ref<T>> {
    std::size_t operator()(const Engine::Ref<T>& ref) const { return ref.Hash(); }
};
