// Copies of prefabs and live objects.
#include "engine/Error.h"
#include "engine/reflect/PartOf.h"
#include "engine/reflect/References.h"
#include "engine/scene/Scene.h"
#include "engine/text/TypedValue.h"
#include <unordered_map>

namespace Engine {
namespace {
class Copier {
  public:
    explicit Copier(SceneObject& source) : fromPrefab(source.IsPrefab()) {}

    Ref<SceneObject> Tree(SceneObject& source, const Ref<SceneObject>& parent, std::string_view name) {
        const auto children = source.Children(); // before there is a copy, which may be to stand below its source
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
        for (auto& child : children)
            if (!copies.contains(child.Get())) Tree(*child, copy, child->Name());
        return copy;
    }

    void Values() {
        for (auto& [source, copy] : pairs)
            for (const Field* field : source->DynamicType().AllFields()) {
                const Type& type = field->type();
                // Listeners belong to the one object that they were added to.
                if (field->shared || !field->flags.saved || !type.assign || type.kind == Kind::Event ||
                    type.kind == Kind::Callback)
                    continue;
                void* to = field->At(PartOf(*copy, *field->owner));
                const void* from = field->At(PartOf(*source, *field->owner));
                if (type.kind == Kind::Shared && !fromPrefab)
                    Share(type, *static_cast<Shared*>(to), *static_cast<const Shared*>(from));
                else {
                    type.assign(to, from);
                    Own(type, to);
                }
            }
    }

    Ref<Component> CopyOf(const Ref<Component>& component) const { return copies.at(component.Get()).As<Component>(); }

  private:
    using Shared = std::shared_ptr<void>; // every shared pointer has the same layout

    // A live object shares its records with others (the player whom a girl belongs to), except for those that the
    // constructor makes for each one.
    void Share(const Type& type, Shared& to, const Shared& from) {
        const bool ownOne = to && from && to != from;
        Shared copy = ownOne ? RecordOf(type, from) : from;
        if (!ownOne || copy != from) to = std::move(copy);
    }

    // References within the tree point into the copy. All that a prefab holds is authored, so each copy has its own.
    void Own(const Type& type, void* value) {
        ForEachLink(type, value, [this](const Type& link, void* at) {
            if (link.kind == Kind::Reference) {
                auto& ref = *static_cast<Ref<Object>*>(at);
                if (auto found = copies.find(ref.Get()); ref && found != copies.end()) ref = found->second;
            } else if (!fromPrefab)
                return;
            else if (link.kind == Kind::Shared)
                *static_cast<Shared*>(at) = RecordOf(link, *static_cast<Shared*>(at));
            else if (auto found = records.find(static_cast<std::weak_ptr<void>*>(at)->lock()); found != records.end())
                *static_cast<std::weak_ptr<void>*>(at) = found->second;
        });
    }

    // The copy of a record; the record itself when its class isn't described.
    Shared RecordOf(const Type& link, const Shared& record) {
        if (!record) return {};
        if (auto found = records.find(record); found != records.end()) return found->second;
        const Type& type = DerivedType(link.part(), record.get());
        if (type.kind != Kind::Record || !type.assign || (!type.makeShared && !type.construct)) return record;
        Shared copy = records[record] = MakeShared(type);
        type.assign(copy.get(), record.get());
        Own(type, copy.get());
        return copy;
    }

    const bool fromPrefab;
    std::unordered_map<const Object*, Ref<Object>> copies;
    std::unordered_map<Shared, Shared> records;
    std::vector<std::pair<Ref<Component>, Ref<Component>>> pairs;
};
} // namespace

Ref<SceneObject> Scene::Copy(const Ref<SceneObject>& source, const Placement& placement) {
    return Copy(source, placement, nullptr);
}

Ref<Component> Scene::CopyWithObject(const Ref<Component>& component, const Placement& placement) {
    if (!component || component->removed) throw MissingReference("There is nothing to copy.");
    Ref<Component> part = component;
    Copy(component->Object(), placement, &part);
    return part;
}

// Turns the part of the source into that of the copy.
Ref<SceneObject> Scene::Copy(const Ref<SceneObject>& source, const Placement& placement, Ref<Component>* part) {
    if (!source) throw MissingReference("There is nothing to copy.");
    Assembly whole;
    Copier copier(*source);
    Ref<SceneObject> copy = copier.Tree(*source, placement.parent, source->Name() + "(Clone)");
    copier.Values();
    if (part) *part = copier.CopyOf(*part);
    if (!placement.parent && !source->IsPrefab() && source->Parent()) {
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
