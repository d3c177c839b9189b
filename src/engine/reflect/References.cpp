#include "engine/reflect/References.h"
#include <unordered_map>

namespace Engine {
bool MayRefer(const Type& type) {
    static std::unordered_map<const Type*, bool> known;
    if (auto found = known.find(&type); found != known.end()) return found->second;
    known[&type] = false; // for classes that hold themselves
    bool refers = false;
    switch (type.kind) {
    case Kind::Reference:
    case Kind::Any:
        refers = true;
        break;
    case Kind::List:
    case Kind::Optional:
        refers = MayRefer(type.list->element());
        break;
    case Kind::Map:
        refers = MayRefer(type.map->value());
        break;
    case Kind::Record:
        for (const Field* field : type.AllFields()) refers |= !field->shared && MayRefer(field->type());
        break;
    default:
        break;
    }
    return known[&type] = refers;
}

void ForEachReference(const Type& type, void* at, const std::function<void(Ref<Object>&)>& visit) {
    if (!MayRefer(type)) return;
    switch (type.kind) {
    case Kind::Reference:
        visit(*static_cast<Ref<Object>*>(at));
        break;
    case Kind::Any:
        if (auto* ref = static_cast<Value*>(at)->Get<Ref<Object>>()) visit(*const_cast<Ref<Object>*>(ref));
        break;
    case Kind::List:
    case Kind::Optional:
        for (std::size_t i = 0; i < type.list->size(at); ++i)
            ForEachReference(type.list->element(), type.list->at(at, i), visit);
        break;
    case Kind::Map: {
        struct Context {
            const Type& value;
            const std::function<void(Ref<Object>&)>& visit;
        } context{type.map->value(), visit};
        type.map->walk(
            at,
            [](void* c, const void*, void* value) {
                auto& it = *static_cast<Context*>(c);
                ForEachReference(it.value, value, it.visit);
                return true;
            },
            &context);
        break;
    }
    case Kind::Record:
        for (const Field* field : type.AllFields())
            if (!field->shared) ForEachReference(field->type(), field->At(type.As(at, *field->owner)), visit);
        break;
    default:
        break;
    }
}
} // namespace Engine
