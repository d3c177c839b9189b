#pragma once
#include "core/SimpleDictionary.h"
#include "engine/containers/OrderedSet.h"
#include "engine/scene/Component.h"
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class Texture;
}

namespace Game {
// Frees the old scene's bundles when the player moves to another map, and single ones on request.
class AssetsUnload {
  public:
    using TexturePtr = Engine::Ref<Engine::Texture>;

    // Bundles whose names begin like this survive every unload.
    static std::vector<std::string> dontUnloadList;
    static Engine::OrderedSet<std::string> dontUnloadBundles;        // that the last UnloadAll has spared
    static SimpleDictionary<std::string, TexturePtr> loadedTextures; // of the current scene, by path

    // Whether the assets of an unloaded bundle go with it.
    static bool UnloadAllLoadedObjects() { return true; }

    static bool IsDontUnload(std::string_view name);
    static void UnloadAll();
    // Unloads the bundle of a screen, in old packages only.
    static void UnloadUI(std::string_view name);

    static void AddTextures(std::string_view path, const TexturePtr& texture) { loadedTextures.Add(path, texture); }

    static void RemoveTexture2D(std::string_view path);
    static void RemoveTexture2D(const TexturePtr& texture);
    static void RemoveSprite(std::string_view path);
    static void DebugPrintAllBundles();
    static bool DebugHasBundle(std::string_view name);

    DESCRIBE_CLASS(AssetsUnload, ()) {
        MEMBERS(AssetsUnload, dontUnloadList, IsDontUnload, UnloadAll, UnloadUI, AddTextures, RemoveSprite,
                DebugPrintAllBundles, DebugHasBundle)
        d.Property("UnloadAllLoadedObjects", &AssetsUnload::UnloadAllLoadedObjects);
        d.Member("RemoveTexture2D", Engine::Overload<void(std::string_view)>(&AssetsUnload::RemoveTexture2D));
        d.Member("RemoveTexture2D", Engine::Overload<void(const TexturePtr&)>(&AssetsUnload::RemoveTexture2D));
    }
};
} // namespace Game

// Destroys the heavy objects of a scene on request.
class MapAssetsManualUnload : public Engine::Component {
  public:
    static Engine::Ref<MapAssetsManualUnload> instance; // the newest
    std::vector<Engine::Ref<Engine::SceneObject>> needUnloadRoots;

    void Created() override { instance = this; }

    void Unload();

    DESCRIBE(MapAssetsManualUnload, (Engine::Component), instance, needUnloadRoots, Unload)
};

// Unloads a prefab's bundle when the object made from it is destroyed.
class UnloadBundleInDestroy : public Engine::Component {
  public:
    std::string assetPath;
    bool unloadAllLoadedObjects = false;

    void SetUnloadBundle(std::string paramAssetPath, bool paramUnloadAllLoadedObjecgs);
    void Destroyed() override;

    DESCRIBE(UnloadBundleInDestroy, (Engine::Component), assetPath, unloadAllLoadedObjects, SetUnloadBundle)
};
