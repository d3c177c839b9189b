#pragma once
#include "engine/scene/SceneObject.h"

class CharacterCustomization {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    // One skinned mesh on the root from those of the parts, any of which may be none. Their own meshes go.
    static void ComineMeshs(const ObjectPtr& root, const ObjectPtr& head, const ObjectPtr& body,
                            const ObjectPtr& mouth = {}, const ObjectPtr& hair = {});
};
