/*
 * Turns a name of the resource table into a prefab with a local place, and makes copies of it
 * below a parent.
 */
#include "features/cafe/ai/NCafeProp.h"
#include "engine/scene/Scene.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/scene/NCafeItemEditorMode.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "game/assets/Assets.h"

using namespace Engine;

namespace Game {
NCafeProp NCafeProp::Load(const std::string& name) {
    NCafeProp prop;
    // The call fills in the position, rotation and scale through its arguments. An empty path
    // leaves the prefab null.
    const std::string path = NCafeManager::Settings->ResPathWithPosRot(name, prop.position, prop.rotation, prop.scale);
    if (!path.empty()) prop.prefab = Assets::Load<SceneObject>(path, Cache::Unload::WithScene);
    return prop;
}

// Needs a prefab, so callers check it after Load.
Ref<SceneObject> NCafeProp::Create(const Ref<SceneObject>& parent) const {
    const auto object = Scene::Copy(prefab, {.parent = parent});
    object->GetOrAdd<NCafeItemEditorMode>();
    PutBelow(object, parent);
    return object;
}

void NCafeProp::PutBelow(const Ref<SceneObject>& object, const Ref<SceneObject>& parent) const {
    // The parent comes first, because the three local values that follow are relative to it.
    object->SetParent(parent, Keep::Local);
    object->SetLocalPosition(position);
    object->SetLocalRotation(rotation);
    object->SetLocalScale(scale);
}
} // namespace Game
