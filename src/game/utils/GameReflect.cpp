/*
 * Finds described members by name and reads, writes or calls them on an object held in a `Value`.
 * Each call first builds a `Target`, which pairs the object's type with its address and climbs
 * `parentIndex` classes. The member is looked up from there, and `As` gives the address of the
 * part that declares it. Setters run their write inside `Try`, which turns exceptions into a log
 * entry and false; the other calls let them through.
 */
#include "game/utils/GameReflect.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"

REGISTER(GameReflect)

using namespace Engine;

namespace {
// An object as the class where the search begins.
struct Target {
    // `type` and `at` must change together: `at` points to the part of the object that is of class
    // `type`.
    const Type* type;
    void* at;

    Target(const Value& object, int parentIndex) {
        if (const auto* ref = object.Get<Ref<Object>>()) {
            type = &(*ref)->DynamicType();
            at = type->fromObject(ref->Get());
        } else if (const auto* shared = object.Get<SharedObject>()) {
            type = shared->type;
            at = shared->object.get();
        } else {
            type = object.HeldType();
            // The value holds the object itself here, so a write goes into the storage of the
            // caller's `Value`, although it was passed as const.
            at = const_cast<void*>(object.Address());
        }
        if (!type) throw MissingReference("no object");
        // Each step follows the first base only and shifts the address by its offset. An index of
        // 2 reaches the grandparent; zero or less stays at the object's own class.
        for (; parentIndex > 0; --parentIndex) {
            if (type->bases.empty()) throw Error("no class above " + type->FullName());
            at = static_cast<char*>(at) + type->bases[0].offset;
            type = &type->bases[0].type();
        }
    }

    void* As(const Type& owner) const { return type->As(at, owner); }
};

bool Try(std::string_view failure, auto&& set) {
    try {
        set();
        return true;
    } catch (const std::exception& error) {
        Log::Error(std::string(failure) + DemangledName(typeid(error)) + ": " + error.what());
        return false;
    }
}

const Method* FindOnly(const Type& type, std::string_view name) {
    const Method* found = nullptr;
    for (const Method& method : type.methods) {
        if (method.name != name) continue;
        // Only methods of the same class clash. One found here hides those of the bases, and among
        // the bases the first match wins.
        if (found) throw Error("several methods are called " + std::string(name));
        found = &method;
    }
    for (const Base& base : type.bases)
        if (!found) found = FindOnly(base.type(), name);
    return found;
}
} // namespace

Value GameReflect::GetField(const Value& object, std::string_view name, int parentIndex) {
    const Target target(object, parentIndex);
    const Field* field = target.type->FindField(name);
    return field ? ReadField(*field, target.As(*field->owner)) : Value();
}

bool GameReflect::SetField(const Value& object, std::string_view name, const Value& value, int parentIndex) {
    // Built outside `Try`, so a missing object or too high a `parentIndex` throws instead of
    // returning false.
    const Target target(object, parentIndex);
    const Field* field = target.type->FindField(name);
    return field && Try("设置字段的值出错：", [&] { WriteField(*field, target.As(*field->owner), value); });
}

Value GameReflect::GetProperty(const Value& object, std::string_view name, int parentIndex) {
    const Target target(object, parentIndex);
    const Property* property = target.type->FindProperty(name);
    if (!property) return {};
    if (!property->get) throw Error("can't read " + std::string(name));
    return Invoke(*property->get, target.As(*property->owner), {});
}

bool GameReflect::SetProperty(const Value& object, std::string_view name, const Value& value, int parentIndex) {
    const Target target(object, parentIndex);
    const Property* property = target.type->FindProperty(name);
    return property && Try("设置属性的值出错：", [&] {
               // Thrown inside `Try`, so a property without a setter is logged and gives false,
               // whereas one without a getter throws in `GetProperty`.
               if (!property->set) throw Error("can't write " + std::string(name));
               Invoke(*property->set, target.As(*property->owner), {&value, 1});
           });
}

Value GameReflect::CallMethod(const Value& object, std::string_view name, const std::vector<Value>& arguments,
                              int parentIndex) {
    // Must precede `Target`, which throws for an empty value.
    if (!object) return {};
    const Target target(object, parentIndex);
    const Method* method = FindOnly(*target.type, name);
    return method ? Invoke(*method, target.As(*method->owner), arguments) : Value();
}
