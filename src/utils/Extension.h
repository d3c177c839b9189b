#pragma once
#include "engine/scene/SceneObject.h"
#include <string_view>

namespace Game {
// The object itself or the first one below it of this exact name, depth first; none when there is none.
Engine::Ref<Engine::SceneObject> FindBone(const Engine::Ref<Engine::SceneObject>& node, std::string_view name);
} // namespace Game
