// Copies of templates and live objects.
#include "engine/Error.h"
#include "engine/reflect/References.h"
#include "engine/scene/Scene.h"
#include <unordered_map>

namespace Engine {
namespace {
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
                ForEachReference(part, field->At(to), [this](Ref<Object>& ref) { // those within the tree
                    if (auto found = copies.find(ref.Get()); ref && found != copies.end()) ref = found->second;
                });
            }
        }
    }

  private:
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
