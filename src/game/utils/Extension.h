#pragma once
#include "engine/scene/SceneObject.h"
#include <string_view>

namespace Game {
// The object itself or the first one below it of this exact name, depth first; null when there is none.
Engine::Ref<Engine::SceneObject> FindBone(const Engine::Ref<Engine::SceneObject>& node, std::string_view name);

// Sets the layer of the object and of everything below it.
inline void ApplyLayer(const Engine::Ref<Engine::SceneObject>& node, int layer) { node->SetLayerBelow(layer); }

// Adds a component to the object that `component` sits on.
template <class T>
Engine::Ref<T> AddComponent(const Engine::Component& component) {
    return component.Object()->Add<T>();
}

// Returns the T beside `component`, which is added when there is none.
template <class T>
Engine::Ref<T> GetOrAdd(const Engine::Component& component) {
    return component.Object()->GetOrAdd<T>();
}
} // namespace Game
