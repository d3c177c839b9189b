#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <string>

namespace Game {
// The whole paths of the scenes, by name.
class ScenePath {
  public:
    Engine::OrderedMap<std::string, std::string> sceneToPaths;
    DESCRIBE(ScenePath, (), sceneToPaths)

    std::string GetSceneFullPath(std::string_view sceneName) const { return sceneToPaths.Get(sceneName); }

    static ScenePath Load(); // empty when the file is missing
};
} // namespace Game
