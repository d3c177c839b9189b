#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include <memory>
#include <optional>
#include <vector>

namespace Engine {
class Scene;
}

namespace Game {
struct MapInfo;

// Turns a row of the map table into a loaded scene with a map object, and moves the loading bar meanwhile. It lives on
// an object that survives the scene change.
class MapLoader : public Engine::Component {
  public:
    // BundleScene.txt: the scenes that may be loaded, by path.
    struct BundleSceneCfg {
        Engine::OrderedMap<std::string, int> dicBundleScene;
        std::vector<std::string> buildinPkgScenes;

        DESCRIBE(BundleSceneCfg, (), dicBundleScene, buildinPkgScenes)
    };

    static void Initialize();
    // Forgets the allowed scenes, so that they are read again.
    static void Destroy();
    // `onComplete` is called in any case, also when the scene or its prefab is missing; the log then says so.
    static void Load(std::shared_ptr<MapInfo> info, Engine::Callback<void()> onComplete);
    // Loads a scene beside those that are there. `onComplete` gets null if there is none of that name.
    static void LoadBeside(std::string scene, Engine::Callback<void(Engine::Ref<Engine::Scene>)> onComplete);
    // Returns true if the scene is listed. Before the login, and when there is no list, every scene is allowed.
    static bool CheckInBundleScenes(const std::string& name);

    DESCRIBE(MapLoader, (Engine::Component))

  private:
    static Engine::Routine LoadSequence(std::shared_ptr<MapInfo> info, Engine::Callback<void()> onComplete);
    static Engine::Routine BesideSequence(std::string scene,
                                          Engine::Callback<void(Engine::Ref<Engine::Scene>)> onComplete);

    static inline Engine::Ref<MapLoader> ins;
    static inline std::optional<Engine::OrderedMap<std::string, int>> bundleScenes; // by scene name
};
} // namespace Game
