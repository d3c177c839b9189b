// Copies of templates and live objects.
#include "engine/Error.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include <unordered_map>

namespace Engine {
namespace {
// Can a value of this type hold references into the tree that is copied?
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

class Copier {
  public:
    Ref<SceneObject> Tree(SceneObject& source, const Ref<SceneObject>& parent, std::string_view name) {
        Ref<SceneObject> copy = Scene::New(name, parent);
        copies[&source] = copy;
        copy->SetTag(source.Tag());
        copy->SetLayer(source.Layer());
        copy->SetLocalPosition(source.LocalPosition());
        copy->SetLocalRotation(source.LocalRotation());
        copy->SetLocalScale(source.LocalScale());
        copy->SetActive(source.IsSwitchedOn());
        for (auto& component : source.Components()) {
            Ref<Component> part = copy->Add(component->DynamicType());
            part->SetEnabled(component->IsEnabled());
            copies[component.Get()] = part;
            pairs.emplace_back(component, part);
        }
        for (int i = 0; i < source.ChildCount(); ++i) {
            auto child = source.Child(i);
            Tree(*child, copy, child->Name());
        }
        return copy;
    }

    void Values() {
        for (auto& [source, copy] : pairs) {
            const Type& type = source->DynamicType();
            for (const Field* field : type.AllFields()) {
                if (field->shared || !field->flags.saved) continue;
                const Type& part = field->type();
                if (!part.assign) continue;
                void* from = field->owner->fromObject(source.Get());
                void* to = field->owner->fromObject(copy.Get());
                part.assign(field->At(to), field->At(from));
                if (MayRefer(part)) PointInside(part, field->At(to));
            }
        }
    }

  private:
    void PointInside(const Type& type, void* at) {
        switch (type.kind) {
        case Kind::Reference: {
            auto& ref = *static_cast<Ref<Object>*>(at);
            if (auto found = copies.find(ref.Get()); ref && found != copies.end()) ref = found->second;
            break;
        }
        case Kind::Any: {
            auto& value = *static_cast<Value*>(at);
            if (auto* ref = value.Get<Ref<Object>>()) PointInside(TypeOf<Ref<Object>>(), const_cast<Ref<Object>*>(ref));
            break;
        }
        case Kind::List:
        case Kind::Optional:
            for (std::size_t i = 0; i < type.list->size(at); ++i)
                PointInside(type.list->element(), type.list->at(at, i));
            break;
        case Kind::Map: {
            struct Context {
                Copier* self;
                const Type* value;
            } context{this, &type.map->value()};
            type.map->walk(
                at,
                [](void* c, const void*, void* value) {
                    auto& it = *static_cast<Context*>(c);
                    it.self->PointInside(*it.value, value);
                    return true;
                },
                &context);
            break;
        }
        case Kind::Record:
            for (const Field* field : type.AllFields())
                if (!field->shared && MayRefer(field->type()))
                    PointInside(field->type(), field->At(type.As(at, *field->owner)));
            break;
        default:
            break;
        }
    }

    std::unordered_map<const Object*, Ref<Object>> copies;
    std::vector<std::pair<Ref<Component>, Ref<Component>>> pairs;
};
} // namespace

Ref<SceneObject> Scene::Copy(const Ref<SceneObject>& source, const Placement& placement) {
    if (!source) throw MissingReference("There is nothing to copy.");
    Assembly whole;
    Copier copier;
    Ref<SceneObject> copy = copier.Tree(*source, placement.parent, source->Name() + "(Clone)");
    copier.Values();
    if (!placement.parent && !source->IsTemplate() && source->Parent()) {
        copy->SetLocalScale(source->Scale());
        copy->SetRotation(source->Rotation());
        copy->SetPosition(source->Position());
    }
    if (placement.rotation) copy->SetRotation(*placement.rotation);
    if (placement.position) copy->SetPosition(*placement.position);
    whole.Finish();
    return copy;
}
} // namespace Engine
