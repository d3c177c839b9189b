#pragma once
#include "engine/Error.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class Graphic;
}

// What dialogs and widgets need to work with the objects of a panel file.
namespace Game::Panels {
using ObjectPtr = Engine::Ref<Engine::SceneObject>;

// Copies a prefab, whose bundle may be closed ten seconds later. Returns null if it can't be loaded.
ObjectPtr Instantiate(std::string_view path, const ObjectPtr& parent = {});

// Returns the object at a path below `root`. Throws if the panel lacks it.
ObjectPtr Part(const ObjectPtr& root, std::string_view path);

[[noreturn]] void ThrowMissingComponent(const ObjectPtr& root, std::string_view path, const Engine::Type& type);

// Returns a component of the object at a path below `root`. Throws if the panel lacks it.
template <class T>
Engine::Ref<T> Part(const ObjectPtr& root, std::string_view path) {
    const Engine::Ref<T> component = Part(root, path)->Get<T>();
    if (!component) ThrowMissingComponent(root, path, Engine::TypeOf<T>());
    return component;
}

// Shows or hides an object, or a component's object. Null is ignored, since most parts of a widget are optional.
template <class T>
void Show(const Engine::Ref<T>& part, bool show) {
    if (!part) return;
    if constexpr (std::is_same_v<T, Engine::SceneObject>)
        part->SetActive(show);
    else
        part->Object()->SetActive(show);
}

void SetAlpha(Engine::Graphic& graphic, float alpha);

// Returns `part` divided by `whole`. Of a whole that has no length, such as a zero duration, every part is all of it.
inline float Share(float part, float whole) { return whole != 0 ? part / whole : 1; }

// Returns the camera through which an object's canvas is seen; null on an overlay canvas.
Engine::Ref<Engine::Camera> CameraOf(const ObjectPtr& object);

// Returns where a UI object's pivot is on the screen, in pixels.
Engine::Vec2 ScreenPoint(const ObjectPtr& object);

// Returns a point of the screen in the local space of a UI object; zero if the object's plane isn't hit.
Engine::Vec2 LocalPoint(const ObjectPtr& object, Engine::Vec2 screenPoint);
bool Contains(const ObjectPtr& object, Engine::Vec2 screenPoint);
} // namespace Game::Panels
