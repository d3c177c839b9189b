#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <string>

namespace Game {
// The whole paths of the scenes, by name.
class ScenePath {
  public:
    static constexpr std::string_view PathBundleScene = "Assets/_Game/Setting/Map/ScenePath.txt";

    Engine::OrderedMap<std::string, std::string> sceneToPaths;
    DESCRIBE(ScenePath, (), sceneToPaths)

    std::string GetSceneFullPath(std::string_view sceneName) const { return sceneToPaths.Get(sceneName); }

    // Returns an empty table when the file is missing.
    static ScenePath Load();
    // Returns the shipped table, which is loaded when first asked for.
    static const ScenePath& Instance();
    // Lets the next call of Instance load the table again.
    static void Forget();
    // For the build: writes the table as indented JSON.
    void Save(const std::string& file = std::string(PathBundleScene)) const;
};
} // namespace Game
