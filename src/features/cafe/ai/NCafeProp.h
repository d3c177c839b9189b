#pragma once
#include "engine/scene/SceneObject.h"
#include <string>

namespace Game {
// A thing that the cafe puts somewhere: a row of NCafe/NCafeRes.txt with its prefab and its place below the parent.
struct NCafeProp {
    Engine::Ref<Engine::SceneObject> prefab; // null if it is missing; the log says so
    Engine::Vec3 position;
    Engine::Rotation rotation = Engine::Rotation::Identity;
    Engine::Vec3 scale = {1, 1, 1};

    static NCafeProp Load(const std::string& name);

    // Makes a copy below the parent. The decoration of the cafe hides it.
    Engine::Ref<Engine::SceneObject> Create(const Engine::Ref<Engine::SceneObject>& parent) const;
    void PutBelow(const Engine::Ref<Engine::SceneObject>& object, const Engine::Ref<Engine::SceneObject>& parent) const;
};
} // namespace Game
