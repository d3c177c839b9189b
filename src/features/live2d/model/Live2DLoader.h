#pragma once
#include "engine/bundle/Resources.h"
#include "engine/render/Material.h"
#include "engine/routine/Routine.h"
#include "features/live2d/Live2DMgr.h"
#include "game/assets/Assets.h"
#include "game/maps/Map.h"

namespace Game {
// Loads what the models are made of, and puts them together.
class Live2DLoader {
  public:
    using MaterialPtr = Engine::Ref<Engine::Material>;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using ModelPtr = Engine::Ref<Live2DModel>;

    // Returns an asset, or null with a line in the log.
    template <class T>
    static Engine::Ref<T> Load(std::string_view path) {
        return Live2DMgr::CustomLoader ? LoadBuiltIn(path, Engine::TypeOf<T>()).template As<T>()
                                       : Assets::Load<T>(path, Assets::Way::Temp10);
    }

    template <class T>
    static void Load(std::string_view path, const Engine::Callback<void(Engine::Ref<T>)>& callback) {
        callback(Load<T>(path));
    }

    // Loads one after the other, and hands over all results. Stops, and calls nobody, when the map changes meanwhile.
    template <class T>
    static void LoadAsync(const std::vector<std::string>& paths,
                          const Engine::Callback<void(std::vector<Engine::Ref<T>>)>& callback) {
        const int map = Map::id();
        std::vector<Engine::Ref<T>> results;
        for (const std::string& path : paths) {
            results.push_back(Load<T>(path));
            if (Map::id() != map) return;
        }
        callback(std::move(results));
    }

    static std::string GetSubPath(const std::string& path); // of a prefab among the built-in resources
    static Engine::Routine Wait(int frame);

    static bool CanLoad(int, int) { return true; } // kept for the scripts

    // Makes a model of a prefab; null of none. It has only the parts that the prefab brings, and stands in the scene.
    static ModelPtr InitSingleModel(const ObjectPtr& prefab, int girlId, int suitId, const std::string& name);
    // Adds the game's own components, and hides it.
    static void InitLive2DModel(const ModelPtr& model, int girlId, int suitId);

    // Materials. These return null when they can't be loaded, and try again at the next call.
    static MaterialPtr LoadUnlitMaterial(const std::string& name); // the asset itself
    static MaterialPtr LoadMask();
    static MaterialPtr LoadBlendOff(); // for cards with HDR
    // Returns a copy for one way of blending: "unlit", "mask_additive"….
    static MaterialPtr LoadMaterial(const std::string& path, const std::string& mat_type);
    static void DestroyMaterials();
    static void UnloadAll();

    DESCRIBE(Live2DLoader, (), GetSubPath, Wait, CanLoad, LoadUnlitMaterial, LoadMask, LoadBlendOff, LoadMaterial,
             DestroyMaterials, UnloadAll)

  private:
    static Engine::Ref<Engine::Object> LoadBuiltIn(std::string_view path, const Engine::Type& type);

    static inline Engine::OrderedMap<std::string, MaterialPtr> materials; // copies, by path and way of blending
    static inline MaterialPtr mask;
    static inline MaterialPtr blendOff;
};
} // namespace Game
