/*
 * Finds the references and smart pointers inside a value by walking its Type. ForEachLink goes
 * down through lists, maps and records and calls `visit` at each link. MayLink first tells, from
 * the type alone, whether a branch can hold any, so that a long list of plain numbers isn't
 * walked. ForEachReference filters the same walk.
 */
#include "engine/reflect/References.h"
#include <unordered_map>

namespace Engine {
static bool MayLink(const Type& type) {
    static std::unordered_map<const Type*, bool> known;
    if (auto found = known.find(&type); found != known.end()) return found->second;
    known[&type] = true; // for classes that hold themselves: their values are looked into
    bool links = false;
    switch (type.kind) {
    case Kind::Reference:
    case Kind::Shared:
    case Kind::Weak:
    case Kind::Any:
        links = true;
        break;
    case Kind::List:
    case Kind::Optional:
        links = MayLink(type.list->element());
        break;
    case Kind::Map:
        // A map's keys are looked into neither here nor in ForEachLink.
        links = MayLink(type.map->value());
        break;
    case Kind::Record:
        // A shared field belongs to the class and not to this object, so it is skipped.
        for (const Field* field : type.AllFields()) links |= !field->shared && MayLink(field->type());
        break;
    default:
        break;
    }
    return known[&type] = links;
}

void ForEachLink(const Type& type, void* at, const std::function<void(const Type&, void*)>& visit) {
    if (!MayLink(type)) return;
    switch (type.kind) {
    case Kind::Reference:
    case Kind::Shared:
    case Kind::Weak:
        visit(type, at);
        break;
    // Value::Hold turns each Ref and Object pointer into a Ref<Object>, so one check finds them.
    case Kind::Any:
        if (auto* ref = static_cast<Value*>(at)->Get<Ref<Object>>())
            visit(TypeOf<Ref<Object>>(), const_cast<Ref<Object>*>(ref));
        break;
    case Kind::List:
    case Kind::Optional:
        for (std::size_t i = 0; i < type.list->size(at); ++i)
            ForEachLink(type.list->element(), type.list->at(at, i), visit);
        break;
    case Kind::Map: {
        struct Context {
            const Type& value;
            const std::function<void(const Type&, void*)>& visit;
        } context{type.map->value(), visit};

        type.map->walk(
            at,
            [](void* c, const void*, void* value) {
                auto& it = *static_cast<Context*>(c);
                ForEachLink(it.value, value, it.visit);
                return true;
            },
            &context);
        break;
    }
    case Kind::Record:
        // An inherited field belongs to a base, its owner, so `at` is first moved to that part of
        // the object.
        for (const Field* field : type.AllFields())
            if (!field->shared) ForEachLink(field->type(), field->At(type.As(at, *field->owner)), visit);
        break;
    default:
        break;
    }
}

void ForEachReference(const Type& type, void* at, const std::function<void(Ref<Object>&)>& visit) {
    ForEachLink(type, at, [&](const Type& link, void* place) {
        if (link.kind == Kind::Reference) visit(*static_cast<Ref<Object>*>(place));
    });
}
} // namespace Engine
