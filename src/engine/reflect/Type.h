#pragma once
#include "engine/Object.h"
#include "engine/reflect/Describe.h"
#include "engine/reflect/Value.h"
#include <array>
#include <bit>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

// What the program knows at run time of its own types. TypeOf<T>() works for numbers, texts, enumerations, described
// classes, references, and lists and maps of these. Code that handles data of any class (JSON, tables, copies, scripts)
// is written once, against this page, and not as a template.
namespace Engine {
class Call;
class Type;
using TypeOfPart = const Type& (*)(); // the types of members are looked up when needed, since classes know each other

enum class Kind : std::uint8_t {
    None, // void
    Bool,
    Integer,   // 8 to 64 bits; see isSigned
    Float,     // 4 or 8 bytes
    Text,      // std::string
    Enum,      // stored as an integer of its size
    Record,    // a described class
    List,      // std::vector, std::array, sets: see Type::list
    Map,       // see Type::map
    Optional,  // std::optional: see Type::list, which then holds zero or one element
    Reference, // Ref<T> of type `part`
    Shared,    // std::shared_ptr<T> of type `part`
    Weak,      // std::weak_ptr<T> of type `part`
    Callback,  // Engine::Callback: see Type::callback
    Event,     // Engine::Event: see Type::event
    Any,       // Engine::Value
    Other      // can be stored and copied, nothing else
};

struct MemberFlags {
    bool readable = true, writable = true, hidden = false, saved = true;
};

struct Field {
    std::string_view name;
    TypeOfPart type;
    const Type* owner;
    std::uint32_t offset;   // within the object of class `owner`
    void* shared = nullptr; // a static field's address
    MemberFlags flags;
    bool isPrivate = false; // found only when the search starts at its class

    void* At(void* object) const { return shared ? shared : static_cast<char*>(object) + offset; }

    const void* At(const void* object) const { return At(const_cast<void*>(object)); }
};

struct Parameter {
    TypeOfPart type;

    enum Pass : std::uint8_t {
        In,     // a copy
        Itself, // the thing itself, by reference or pointer
        Out     // a number, text or other value that the method writes back
    } pass;
};

// A method, or a constructor, whose result is then the new object in a std::shared_ptr.
struct Method {
    std::string_view name;
    const Type* owner;
    TypeOfPart result;
    std::span<const Parameter> parameters;
    std::vector<Value> defaults; // of the last parameters, which may be left out
    bool isStatic = false;
    bool hidden = false;
    bool isPrivate = false;
    // Takes its arguments from the call and gives the result to it. `self` is the object as class `owner`.
    void (*invoke)(const Method&, void* self, Call&);
    alignas(void*) std::array<std::byte, 16> function;

    std::size_t MinArguments() const { return parameters.size() - defaults.size(); }
};

struct Property {
    std::string_view name;
    const Type* owner;
    TypeOfPart type;
    std::optional<Method> get, set;
    bool hidden = false;
    bool isPrivate = false;
};

// What has a name and a value on an object: a property, or else a field.
struct MemberInfo {
    const Property* property = nullptr;
    const Field* field = nullptr;

    explicit operator bool() const { return property || field; }

    std::string_view Name() const { return property ? property->name : field->name; }

    const Type& ValueType() const { return property ? property->type() : field->type(); }

    bool Readable() const { return property ? property->get.has_value() : field->flags.readable; }

    bool Writable() const { return property ? property->set.has_value() : field->flags.writable; }

    bool Hidden() const { return property ? property->hidden : field->flags.hidden; }

    bool IsPrivate() const { return property ? property->isPrivate : field->isPrivate; }
};

struct Constant {
    std::string_view name;
    Value value;
};

// A list whose elements are reached by index. `at` of a std::vector<bool> gives a copy: write through `store`.
struct ListAccess {
    TypeOfPart element;
    std::size_t (*size)(const void* list);
    void* (*at)(void* list, std::size_t index);
    void (*store)(void* list, std::size_t index, const void* element); // null for sets
    void (*add)(void* list, const void* element);                      // null for arrays of fixed length
    void (*clear)(void* list);                                         // an array's elements become new ones
    void (*removeAt)(void* list, std::size_t index);                   // null for arrays of fixed length
    bool fixed = false;
};

struct MapAccess {
    TypeOfPart key, value;
    std::size_t (*size)(const void* map);
    void* (*find)(void* map, const void* key);   // null when it isn't there
    void* (*insert)(void* map, const void* key); // the value at the key, a new one when it wasn't there
    void (*remove)(void* map, const void* key);
    void (*clear)(void* map);
    // Calls visit(context, key, value) for each entry until it returns false.
    void (*walk)(void* map, bool (*visit)(void* context, const void* key, void* value), void* context);
};

struct Base {
    TypeOfPart type;
    std::ptrdiff_t offset; // from the derived object to its base
};

class Type {
  public:
    Type() = default;
    Type(Type&&) = default; // no copies: a type is known by its address
    Type& operator=(Type&&) = default;

    Kind kind = Kind::Other;
    bool isSigned = false;
    bool trivial = false; // copied byte by byte
    std::uint32_t size = 0, alignment = 1;
    const std::type_info* info = nullptr;
    TypeOfPart part = nullptr; // what a reference, shared pointer or optional points at

    // Life of a value at an address; null where the type can't do it. `equal` is null for things compared by identity.
    void (*construct)(void* at) = nullptr;
    void (*copy)(void* at, const void* from) = nullptr; // constructs
    void (*move)(void* at, void* from) noexcept = nullptr;
    void (*assign)(void* to, const void* from) = nullptr;
    void (*destroy)(void* at) noexcept = nullptr;
    bool (*equal)(const void* a, const void* b) = nullptr;
    std::size_t (*hash)(const void* at) = nullptr;

    const ListAccess* list = nullptr;
    const MapAccess* map = nullptr;
    const struct CallbackAccess* callback = nullptr; // engine/routine/Callback.h
    const struct EventAccess* event = nullptr;       // engine/routine/Event.h
    std::span<const Enumerator> enumerators;

    // Described classes. Own members only; the Find methods search the bases, too.
    std::vector<Base> bases;
    std::vector<Field> fields;
    std::vector<Property> properties;
    std::vector<Method> methods;
    std::vector<Method> constructors;
    std::vector<Constant> constants;
    Object* (*make)() = nullptr;                             // a new object of a class derived from Object
    void* (*fromObject)(Object*) = nullptr;                  // the object as this class, or null
    std::shared_ptr<void> (*makeShared)() = nullptr;         // a new object of any other class
    const std::type_info& (*dynamic)(const void*) = nullptr; // the most derived class of a polymorphic object
    std::shared_ptr<void> (*share)(void*) = nullptr;         // of an object that knows who shares it
    std::uint32_t hooks = 0;                                 // see engine/scene/Component.h

    // "Game.Timer", "Game.Update+Node" for a nested class.
    const std::string& FullName() const;
    std::string_view Name() const;      // "Timer"
    std::string_view Namespace() const; // "Game"

    bool Is(const Type& base) const; // this class, or one derived from it
    // The object of this class as its base; null when it isn't one.
    void* As(void* object, const Type& base) const;

    // A record of plain values alone, such as a vector or a colour. Scripts get copies of these.
    bool IsFlat() const;
    // The most derived class of an object that is at least of this one, when that class stands at the same address.
    const Type& Actual(const void* object) const;

    const Field* FindField(std::string_view name) const;
    const Property* FindProperty(std::string_view name) const;
    // The first one described of this name; scripts choose among several by their arguments.
    const Method* FindMethod(std::string_view name) const;
    const std::vector<const Field*>& AllFields() const; // the bases' first
    // A property wins over a field of the same name.
    MemberInfo FindMember(std::string_view name) const;
    std::vector<MemberInfo>
    AllMembers() const; // properties first, then fields; without hidden, private and static ones

    // Enumerations.
    std::string EnumName(std::int64_t value) const; // the number as text when it has no name
    std::optional<std::int64_t> EnumValue(std::string_view name,
                                          bool anyCase = false) const; // also "A, B", and numbers

    bool HasEnumValue(std::int64_t value) const;

    // Whole numbers and enumerations of any width.
    std::int64_t ReadInteger(const void* at) const;
    void WriteInteger(void* at, std::int64_t value) const; // cut to its low bits

    // Finds a type by its full name, or by a short name that is the engine's or belongs to one class only.
    static const Type* Find(std::string_view name);
    // Finds a type by its full name or an alias, dots between all parts.
    static const Type* FindExact(std::string_view name);
    // Finds the class derived from `base` that authored data names. A short name means the engine's class where there
    // is one, so that a new game class never breaks existing content. Throws when the name fits no class, or several.
    static const Type& Resolve(std::string_view name, const Type& base);
    static const Type* Find(const std::type_info& info);
    static const Type& Of(const std::type_info& info); // throws when the class isn't registered
    // Classes, and the enumerations that are registered or used by a described member, by full name.
    static std::span<const Type* const> All();

    // Members are described when a type is first asked for, so that loading the program stays short.
    bool IsDescribed() const { return !describe; }

    static void Complete(Type* type, const std::type_info& info); // throws when the class isn't registered

  private:
    friend Type& AddType(Type type, std::string_view name, void (*describe)(Type& stored));
    void (*describe)(Type& stored) = nullptr;    // null when that is done
    static void Explore();                       // makes the enumerations known that described members use
    mutable std::int8_t flat = -1;               // not known yet
    mutable std::vector<const Field*> allFields; // once they were asked for
    std::string rawName;                         // "Game.Update.Node"; empty for types without a description
    mutable std::string fullName;
};

// Makes a type known under its C++ name, "Game::Timer".
Type& AddType(Type type, std::string_view name, void (*describe)(Type& stored));
// Adds to the description of a class. Call it while the program loads.
void AddExtension(const std::type_info& info, void (*describe)(Type& stored));
std::string DemangledName(const std::type_info& info);

// Set by REGISTER(T) (engine/reflect/Register.h) while the program loads.
template <class T>
struct Registration {
    static inline Type* type = nullptr;
};

template <class T>
const Type& DescribedType() {
    Type* type = Registration<T>::type;
    if (!type || !type->IsDescribed()) Type::Complete(type, typeid(T));
    return *type;
}
// Numbers, texts, lists … Defined in engine/reflect/PlainType.h.
template <class T>
const Type& PlainType();

template <class T>
const Type& TypeOf() {
    if constexpr (Described<T>)
        return DescribedType<T>();
    else
        return PlainType<T>();
}
} // namespace Engine

#include "engine/reflect/PlainType.h"
