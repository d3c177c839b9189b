#pragma once
#include "engine/bundle/Bundle.h"
#include "engine/math/Vec.h"
#include "engine/routine/Routine.h"
#include "game/assets/Cache.h"
#include "game/assets/bundles/IVersionControl.h"
#include <memory>
#include <unordered_map>

namespace Engine {
class Sprite;
}

namespace Game {
// The way to everything that is content:
//
//     auto girl = Assets::Load<SceneObject>("Character/Girl01.prefab", Cache::Unload::WithScene);
//
// A path names an asset by itself ("Assets/…") or within the folder of its class. The manifest tells its bundle, which
// is opened with all that it needs, from the downloaded ones or else from the package. What no bundle holds comes from
// the app's built-in resources. Whatever fails gives null and a line in the log.
//
// The sources: Assets.cpp loads at once, bundles/AsyncLoads.cpp over several frames, and bundles/Bundles.cpp opens and
// closes the bundles for both.
class Assets : public Engine::Component {
  public:
    using Way = Cache::Unload;
    using Names = IVersionControl::Names;
    template <class T>
    using Then = Engine::Callback<void(Engine::Ref<T>)>;

    static Engine::Ref<Assets> ins;
    static bool bDebugShowLoadTime;
    static Engine::Event<void(std::string path, Engine::Ref<Engine::SceneObject>)> EventAssetLoad;
    // A folder whose tables replace those of the bundles, on room servers with developer commands. Off when empty.
    static std::string LocalTables;

    // Without a manifest there are no bundles. With `moment` set, the base bundles are not opened first.
    static void Initialize(std::shared_ptr<IVersionControl> manifest, const Engine::Callback<void()>& then = {},
                           bool moment = false);
    // Leaves the bundles open.
    static void Destroy();
    static bool IsInit();

    // ---- Loading at once

    template <class T>
    static Engine::Ref<T> Load(std::string_view path, Way way, bool showError = true) {
        return static_cast<T*>(Load(path, Engine::TypeOf<T>(), way, showError).Get()); // it is one, or null
    }

    static Engine::Ref<Engine::Object> Load(std::string_view path, const Engine::Type& type, Way way, bool showError);

    // Despite its name, this calls back before it returns.
    template <class T>
    static void LoadAsync(std::string_view path, const Then<T>& then, Way way) {
        then(Load<T>(path, way));
    }

    // Also finds the sprites of atlases.
    static Engine::Ref<Engine::Sprite> LoadSprite(std::string_view path);
    // Returns a table's text; an empty one if there is no such table.
    static std::string LoadText(std::string_view path);
    static std::string LoadFile(const std::string& path);
    // Loads prefabs for the scene, and warms them up.
    static void Preload(const std::vector<std::string>& templates);

    // ---- Loading over several frames. Each calls back in any case, with null after a failure.

    Engine::Routine LoadBundleAsync(std::string name, std::string path, Way way);

    template <class T>
    Engine::Routine LoadAssetAsync(std::string path, Then<T> then, Way way) {
        return LoadAnyAsync(
            std::move(path), Engine::TypeOf<T>(),
            [then](const Engine::Ref<Engine::Object>& asset) { then(asset.As<T>()); }, way);
    }

    static Engine::Routine LoadPackedSpriteAsnc(std::string path, Then<Engine::Sprite> then, Way way);
    // `loaded` gets the names of the bundles that had to be opened. It must last as long as the routine.
    static Engine::Routine LoadSceneBundleSync(std::string name, std::string path, Then<Engine::Bundle> then,
                                               Engine::Callback<void(float)> progress, std::vector<std::string>* loaded,
                                               Way way);

    // ---- Questions

    static bool Exists(std::string_view path);
    static bool ExistsBundle(std::string_view name);
    static bool IsBundleFileExists(std::string_view path);
    // Returns the path of an asset in its bundle.
    static std::string BundlePath(std::string_view path, const Engine::Type& type);
    static std::string GetBundleNameByAssetPath(std::string_view path);

    template <class T>
    static std::string GetAssetBundleName(std::string_view path) {
        return GetBundleNameByAssetPath(BundlePath(path, Engine::TypeOf<T>()));
    }

    static std::vector<std::string> GetBundleDependList(std::string_view name);
    // Returns the folder of the downloaded bundles.
    static std::string Storage();
    static Engine::Ref<Cache> GetBundles();
    static Engine::Ref<Cache> GetAssets();

    // ---- What a bundle is needed for: other open bundles, and live instances of its prefabs. While there is any, it
    // isn't closed by time.

    // Records which bundle a loaded asset comes from.
    static void AddObjectCache(const Engine::Ref<Engine::Object>& asset, std::string_view name);
    // Records that `instance` was made from the asset `source`.
    static void AddObjectRef(const Engine::Ref<Engine::Object>& source, const Engine::Ref<Engine::Object>& instance);
    static void DecObjectRef(const Engine::Ref<Engine::Object>& instance);
    static bool CheckBundleRef(std::string_view name);
    static std::string GetBundleRefInfo();

    // ---- Unloading

    // Sets the way of the object's bundle, and of all that this bundle needs.
    static void ChangeBundleUnload(const Engine::Ref<Engine::Object>& object, Way way);
    static void ModifyUnloadWay(std::string_view path, Way way);
    static void RemoveKeyFromCache(std::string_view path);

    template <class T>
    static void UnloadBundle(std::string_view path, bool unloadAllLoadedObjects) {
        UnloadBundleByPath(BundlePath(path, Engine::TypeOf<T>()), unloadAllLoadedObjects);
    }

    static void UnloadBundleByPath(std::string_view path, bool unloadAllLoadedObjects);
    static void UnloadBundle(const Engine::Ref<Engine::Bundle>& bundle, bool unloadAllLoadedObjects);
    static void UnloadAll(const Names& keep);
    // Lets the manifest forget what it has remembered of earlier questions.
    static void ToSimpleDictionary();

    // ---- The check of preloading: a fight shall load only prefabs that were preloaded

    static Engine::Vec3 preloadPos; // where prefabs are warmed up, out of sight
    static int PreloadFileMissingCount;
    static std::string ResWarning; // for the level's end; empty when there is nothing to tell

    static void CheckPath(std::string_view path, const Engine::Ref<Engine::Object>& asset);
    static void TryShowResWarning();

    // ---- Helpers of scripts

    static std::string GetDirectoryName(std::string_view path);

    static bool HasSyncBundle() { return false; } // nothing makes one

    static std::string Byte2Hex(const Engine::Bytes& bytes);
    static Engine::Bytes StringToByteArray(std::string_view hex);

    DESCRIBE_CLASS(Assets, (Engine::Component));

  private:
    using AnyThen = std::function<void(const Engine::Ref<Engine::Object>&)>;
    using BundleRequest = std::shared_ptr<Engine::Request<Engine::Ref<Engine::Bundle>>>;

    // What is known of a bundle that was opened here. It counts as long as the bundle is open, however it is closed.
    struct CBundleReference {
        Engine::Ref<Engine::Bundle> bundle;
        std::vector<std::string> needs;                   // other bundles
        std::vector<Engine::Ref<Engine::Object>> objects; // instances
    };

    void Created() override;
    void Prepare(const Engine::Callback<void()>& then);
    void Finish(const Engine::Callback<void()>& then);

    Engine::Ref<Engine::Object> LoadNew(std::string_view path, const std::string& bundlePath, const Engine::Type& type,
                                        Way way, bool showError);
    Engine::Ref<Engine::Object> LoadBuiltIn(std::string_view path, const std::string& bundlePath,
                                            const Engine::Type& type, Way way, bool showError);
    Engine::Ref<Engine::SceneObject> LoadTemplate(const std::string& path);
    Engine::Routine LoadAnyAsync(std::string path, const Engine::Type& type, AnyThen then, Way way);
    static std::string ResourcePath(std::string_view path, const Engine::Type& type);
    // LoadFile for scripts, which read the writable folder only.
    static std::string LoadOwnFile(const std::string& path);

    // Returns the bundle if it is open, and renews its time.
    Engine::Ref<Engine::Bundle> Opened(std::string_view name);
    // Returns the bundles that this one needs for the asset at `path`; an empty path stands for all its assets.
    std::vector<std::string> NeedsOf(std::string_view name, std::string_view path);
    // Opens the bundle with all that it needs. `visited` are those on the way, since bundles may need each other.
    Engine::Ref<Engine::Bundle> LoadBundle(const std::string& name, std::string_view path);
    Engine::Ref<Engine::Bundle> LoadBundle(const std::string& name, std::string_view path, Names& visited);
    Engine::Routine LoadBundleAsync(std::string name, std::string path, Way way, std::shared_ptr<Names> visited);
    // Opens this bundle alone. All ways of loading end here.
    Engine::Ref<Engine::Bundle> LoadBundleOne(const std::string& name, Way way, bool isLater = false);
    // Opens it in the background. Whoever asks for the same bundle meanwhile gets the same request.
    BundleRequest LoadBundleLater(const std::string& name, Way way);
    // Returns null, and the reason, unless the file is this very bundle and may be trusted.
    Engine::Ref<Engine::Bundle> OpenFile(const std::string& folder, const std::string& name, std::string& reason);
    // Returns the folder of the downloaded bundles if this one is there, else the package's.
    static std::string FolderOf(const std::string& name);

    void AddNeeds(const std::string& name, const std::vector<std::string>& needs);
    int CountOpenDependents(std::string_view name) const;
    int CountLiveInstances(std::string_view name);
    void OnBundleReleased(std::string key, Engine::Ref<Engine::Object> data, bool withObjects);
    void ForgetClosed();

    bool isValid = false;
    std::shared_ptr<IVersionControl> version;
    Engine::Ref<Cache> bundles;                                     // by name
    Engine::Ref<Cache> cache;                                       // assets by their path in the bundle
    std::unordered_map<std::string, CBundleReference> ab2ref;       // by bundle name
    std::unordered_map<int, Engine::Ref<Engine::Bundle>> go2Bundle; // where an asset or instance comes from
    std::unordered_map<std::string, BundleRequest> opening;         // in the background, by bundle name
};
} // namespace Game
