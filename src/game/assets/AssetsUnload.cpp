/*
 * Closes asset bundles in bulk when the scene changes, and releases single prefabs, textures and
 * sprites on request. UnloadAll gathers the names to spare in a shared set, hands it to Assets,
 * then goes over the bundles that are still open and closes those without a protected prefix.
 * Registered textures come last, released through the same path as a single request. The two
 * components at the end do the like for scene objects: one destroys heavy roots when called, the
 * other closes a prefab's bundle on its own destruction.
 */
#include "game/assets/AssetsUnload.h"
#include "core/Logger.h"
#include "engine/bundle/Resources.h"
#include "engine/reflect/Register.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/assets/Assets.h"
#include "game/package/PackageInfo.h"
#include "game/ui/dialogs/Loading.h"
#include <algorithm>

namespace Game {
using namespace Engine;

REGISTER(Game::AssetsUnload)

std::vector<std::string> AssetsUnload::dontUnloadList{"setting", "lua",      "dontdestroy", "font",
                                                      "shaders", "synclist", "wwisedata"};
OrderedSet<std::string> AssetsUnload::dontUnloadBundles;
SimpleDictionary<std::string, Ref<Texture>> AssetsUnload::loadedTextures;

bool AssetsUnload::IsDontUnload(std::string_view name) {
    // Compares prefixes, case included: "font" spares font.u and would spare fonts_big.u as well.
    // An empty list spares nothing.
    return std::ranges::any_of(dontUnloadList, [&](const std::string& start) { return name.starts_with(start); });
}

void AssetsUnload::UnloadAll() {
    const bool logs = PackageInfo::Instance && PackageInfo::Instance->openQtray;
    // Starts afresh, so that the set describes this run alone.
    dontUnloadBundles.clear();
    for (const Ref<Bundle>& bundle : Bundle::AllOpen())
        if (IsDontUnload(bundle->Name())) dontUnloadBundles.Add(bundle->Name());
    if (!Loading::lastBundleName.empty()) dontUnloadBundles.Add(Loading::lastBundleName);
    Logger::Info("last bundle name: {0}", Loading::lastBundleName);
    Assets::UnloadAll(dontUnloadBundles);

    // Others have opened bundles, too.
    for (const Ref<Bundle>& bundle : Bundle::AllOpen()) {
        if (IsDontUnload(bundle->Name())) {
            dontUnloadBundles.Add(bundle->Name());
            continue;
        }
        if (logs) Logger::Warn("切换场景时强行卸载Bundle: {0}", bundle->Name());
        Assets::UnloadBundle(bundle, UnloadAllLoadedObjects());
    }

    // The background last shown by the loading screen keeps its entry, and the next run looks at
    // it again.
    for (const std::string& path : loadedTextures.Keys()) {
        if (path == Loading::lastBgPath)
            Logger::Warn("find last bg path: {0}", path);
        else
            RemoveTexture2D(path);
    }
}

void AssetsUnload::UnloadUI(std::string_view name) {
    if (PackageInfo::Instance && PackageInfo::Instance->isNewPack) return;
    // The name comes without folder or ending: "Hall" becomes UI/Hall.prefab.
    Assets::UnloadBundle<SceneObject>("UI/" + std::string(name) + ".prefab", UnloadAllLoadedObjects());
}

void AssetsUnload::RemoveTexture2D(std::string_view path) {
    const std::string kept(path); // it may be the entry's own
    loadedTextures.Remove(kept);
    Assets::UnloadBundle<Texture>(kept, UnloadAllLoadedObjects());
}

// Searches by value, since the caller has no path. It must return right after the removal, which
// changes the dictionary being walked; a texture stored under two paths loses only the first one
// found.
void AssetsUnload::RemoveTexture2D(const Ref<Texture>& texture) {
    for (const auto& [path, loaded] : loadedTextures) {
        if (loaded != texture) continue;
        RemoveTexture2D(path);
        return;
    }
}

void AssetsUnload::RemoveSprite(std::string_view path) {
    if (!path.empty()) Assets::UnloadBundle<Sprite>(path, UnloadAllLoadedObjects());
}

void AssetsUnload::DebugPrintAllBundles() {
    int count = 0;
    for (const Ref<Bundle>& bundle : Bundle::AllOpen())
        Logger::Error("DebugPrintAllBundles: {0} {1}", ++count, bundle->Name());
}

bool AssetsUnload::DebugHasBundle(std::string_view name) {
    // Wants the whole name, ending included, where IsDontUnload is content with a prefix.
    return std::ranges::any_of(Bundle::AllOpen(), [&](const auto& bundle) { return bundle->Name() == name; });
}
} // namespace Game

using namespace Engine;
REGISTER(MapAssetsManualUnload, UnloadBundleInDestroy)

Ref<MapAssetsManualUnload> MapAssetsManualUnload::instance;

void MapAssetsManualUnload::Unload() {
    for (const auto& root : needUnloadRoots) Scene::Destroy(root);
    for (const char* name : {"EffectPool", "AnimatorEffects"}) Scene::Destroy(Scene::Find(name));
    // Comes last, because assets count as unused only when the objects above no longer hold them.
    Resources::UnloadUnused();
}

// Only notes what to do; the bundle is closed in Destroyed.
void UnloadBundleInDestroy::SetUnloadBundle(std::string paramAssetPath, bool paramUnloadAllLoadedObjecgs) {
    assetPath = std::move(paramAssetPath);
    unloadAllLoadedObjects = paramUnloadAllLoadedObjecgs;
}

void UnloadBundleInDestroy::Destroyed() {
    // An empty path means that no bundle was ever set.
    if (!assetPath.empty()) Game::Assets::UnloadBundle<SceneObject>(assetPath, unloadAllLoadedObjects);
}
