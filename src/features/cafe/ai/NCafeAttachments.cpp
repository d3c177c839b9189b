/*
 * Keeps the things that hang on one character in a map from name to scene object, so a name can
 * hang there only once. Attaching and moving look up the bone and take the place below it from
 * NCafeProp. Removing is releasing followed by destroying, which lets a thing also be handed over
 * alive through Release and Adopt.
 */
#include "features/cafe/ai/NCafeAttachments.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "features/cafe/ai/NCafeProp.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
bool NCafeAttachments::Attach(const Node& character, const std::string& socket, const std::string& name) {
    if (Find(name)) return false;
    const Node bone = Utils::SearchHierarchyForBone(character, socket);
    // Without the bone nothing is loaded, and the empty prop fails the next check.
    const NCafeProp prop = bone ? NCafeProp::Load(name) : NCafeProp();
    if (!prop.prefab) return false;
    objects[name] = prop.Create(bone);
    return true;
}

bool NCafeAttachments::AttachAll(const Node& character, const std::string& data) {
    const auto parts = Text::Split(data, ",");
    bool isAny = false;
    // In "hand,cup,spoon" the bone is hand, and cup and spoon are tried in turn, even if one of
    // them fails. A text with a bone alone attaches nothing.
    for (std::size_t i = 1; i < parts.size(); ++i) isAny |= Attach(character, parts[0], parts[i]);
    return isAny;
}

void NCafeAttachments::Move(const Node& character, const std::string& socket, const std::string& name) const {
    const Node object = Find(name);
    const Node bone = Utils::SearchHierarchyForBone(character, socket);
    if (!object || !bone) return;
    NCafeProp prop = NCafeProp::Load(name);
    // PutBelow sets the scale too, so the table's value is replaced by the current one first.
    prop.scale = object->LocalScale();
    prop.PutBelow(object, bone);
}

NCafeAttachments::Node NCafeAttachments::Release(const std::string& name) {
    const Node object = Find(name);
    objects.erase(name);
    return object;
}

void NCafeAttachments::Adopt(const std::string& name, const Node& object) {
    const Node old = Find(name);
    // Adopting the same object again must not destroy it.
    if (old && old != object) Scene::Destroy(old);
    objects[name] = object;
}

void NCafeAttachments::Hide(const std::string& name) const {
    if (const Node object = Find(name)) object->SetActive(false);
}

void NCafeAttachments::HideAll(const std::string& data) const {
    for (const std::string& name : Text::Split(data, ",")) Hide(name);
}

void NCafeAttachments::Remove(const std::string& name) {
    if (const Node object = Release(name)) Scene::Destroy(object);
}

void NCafeAttachments::RemoveAll(const std::string& data) {
    for (const std::string& name : Text::Split(data, ",")) Remove(name);
}

void NCafeAttachments::Clear() {
    for (const auto& [name, object] : std::exchange(objects, {}))
        if (object) Scene::Destroy(object);
}
} // namespace Game
