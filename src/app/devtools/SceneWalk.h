#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Scene.h"
#include <array>
#include <functional>
#include <string>

namespace Engine {
class UiRect;
}

// How the developers' tools find their way through the scenes.
namespace Game {
// Returns the names from the top of the tree down to the object, "UI/UI_Player/Panel/BtnBack", or "" without one.
std::string ScenePath(const Engine::Ref<Engine::SceneObject>& object);

struct SceneNode {
    std::string path;
    Engine::Ref<Engine::SceneObject> object;
};

using SceneVisit = std::function<void(const SceneNode& node)>;

// Visits all objects below `parent`, inactive ones too, level by level. Their paths begin with `path`.
void WalkBelow(const Engine::Ref<Engine::SceneObject>& parent, const std::string& path, const SceneVisit& visit);

// The same below each root of all loaded scenes, with "/" in front of the paths. An error ends the walk below its root.
void WalkScenes(const SceneVisit& visit);

// Returns where a rectangle shows on the screen, in pixels: bottom left, top left, top right, bottom right. What the
// main camera shows stays in world units.
std::array<Engine::Vec3, 4> ScreenCorners(const Engine::UiRect& rect);
Engine::Vec3 ScreenCenter(const Engine::UiRect& rect);
} // namespace Game
