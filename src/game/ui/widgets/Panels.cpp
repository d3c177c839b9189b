/*
 * Copies panel prefabs into the scene, finds their parts and converts between the screen and the
 * space of a UI object. The conversions ask CameraOf for the camera, so callers needn't know
 * whether a canvas has one. A missing part or component ends in an Error that names the panel and
 * the path.
 */
#include "game/ui/widgets/Panels.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "game/assets/Assets.h"

using namespace Engine;

namespace Game::Panels {
ObjectPtr Instantiate(std::string_view path, const ObjectPtr& parent) {
    const ObjectPtr prefab = Assets::Load<SceneObject>(path, Cache::Unload::Temp10);
    return prefab ? Scene::Copy(prefab, {.parent = parent}) : nullptr;
}

ObjectPtr Part(const ObjectPtr& root, std::string_view path) {
    const ObjectPtr part = root->Child(path);
    if (!part) throw Error(Text::Format("The panel \"{0}\" has no part \"{1}\".", root->Name(), path));
    return part;
}

void ThrowMissingComponent(const ObjectPtr& root, std::string_view path, const Type& type) {
    throw Error(Text::Format("The part \"{0}\" of the panel \"{1}\" has no {2}.", path, root->Name(), type.FullName()));
}

void SetAlpha(Graphic& graphic, float alpha) { graphic.SetColor(graphic.Color().WithAlpha(alpha)); }

Ref<Camera> CameraOf(const ObjectPtr& object) {
    const Ref<Canvas> canvas = Canvas::Of(object);
    return canvas ? canvas->EventCamera() : nullptr;
}

Vec2 ScreenPoint(const ObjectPtr& object) {
    const Ref<Camera> camera = CameraOf(object);
    // Without a camera the world position is taken as pixels already.
    return (camera ? camera->WorldToScreen(object->Position()) : object->Position()).XY();
}

Vec2 LocalPoint(const ObjectPtr& object, Vec2 screenPoint) {
    Vec2 point;
    // An object without a UiRect gains one here, so asking for a point can change the object.
    object->GetOrAdd<UiRect>()->ScreenToLocal(screenPoint, CameraOf(object), point);
    return point;
}

bool Contains(const ObjectPtr& object, Vec2 screenPoint) {
    return object->GetOrAdd<UiRect>()->Contains(screenPoint, CameraOf(object));
}
} // namespace Game::Panels
