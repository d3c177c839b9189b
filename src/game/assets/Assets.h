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
class Assets : public Engine::Component {
  public:
    using Way = Cache::Unload;
    using Names = IVersionControl::Names;
    template <class T>
    using Then = Engine::Callback<void(Engine::Ref<T>)>;

    static Engine::Ref<Assets> ins;
    static bool bDebugShowLoadTime;
    static Engine::Event<void(std::string, Engine::Ref<Engine::SceneObject>)> EventAssetLoad;
    static Engine::Vec3 preloadPos; // where prefabs are warmed up, out of sight
    static int PreloadFileMissingCount;
    static std::string ResWarning;
    // A folder whose tables go before those of the bundles, on room servers with developer commands. Off when empty.
    static std::string LocalTables;

    // Loads the base bundles first, unless it is wanted at the moment. Without a manifest, there are no bundles.
    static void Initialize(std::shared_ptr<IVersionControl> manifest, const Engine::Callback<void()>& then = {},
                           bool moment = false);
    static void Destroy(); // leaves the bundles alone
    static bool IsInit();

    template <class T>
    static Engine::Ref<T> Load(std::string_view path, Way way, bool showError = true) {
        return static_cast<T*>(Load(path, Engine::TypeOf<T>(), way, showError).Get()); // it is one, or null
    }

    template <class T>
    static void LoadAsync(std::string_view path, const Then<T>& then, Way way) { // at once, in spite of its name
        then(Load<T>(path, way));
    }

    static Engine::Ref<Engine::Object> Load(std::string_view path, const Engine::Type& type, Way way, bool showError);
    static Engine::Ref<Engine::Sprite> LoadSprite(std::string_view path); // also of an atlas
    static std::string LoadText(std::string_view path);                   // a table's, or an empty one
    static std::string LoadFile(const std::string& path);

    // Over several frames. Each calls back in any case, with null after a failure.
    static void Preload(const std::vector<std::string>& templates); // and warms them up; ends within the call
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

    static bool Exists(std::string_view path);
    static bool ExistsBundle(std::string_view name);
    static bool IsBundleFileExists(std::string_view path);
    static std::string GetBundleNameByAssetPath(std::string_view path);

    template <class T>
    static std::string GetAssetBundleName(std::string_view path) {
        return GetBundleNameByAssetPath(BundlePath(path, Engine::TypeOf<T>()));
    }

    static std::vector<std::string> GetBundleDependList(std::string_view name);
    static std::string Storage(); // of the downloaded bundles
    static Engine::Ref<Cache> GetBundles();
    static Engine::Ref<Cache> GetAssets();

    // What a bundle is needed for: other open bundles, and live instances of its prefabs. It isn't closed by time as
    // long as there is any.
    static void AddObjectRef(const Engine::Ref<Engine::Object>& source, const Engine::Ref<Engine::Object>& instance);
    static void AddObjectCache(const Engine::Ref<Engine::Object>& asset, std::string_view name);
    static void DecObjectRef(const Engine::Ref<Engine::Object>& instance);
    static bool CheckBundleRef(std::string_view name);
    static std::string GetBundleRefInfo();
    static void ChangeBundleUnload(const Engine::Ref<Engine::Object>& object, Way way); // and of what it needs
    static void ModifyUnloadWay(std::string_view path, Way way);

    static void RemoveKeyFromCache(std::string_view path);

    template <class T>
    static void UnloadBundle(std::string_view path, bool unloadAllLoadedObjects) {
        UnloadBundleByPath(BundlePath(path, Engine::TypeOf<T>()), unloadAllLoadedObjects);
    }

    static void UnloadBundleByPath(std::string_view path, bool unloadAllLoadedObjects);
    static void UnloadBundle(const Engine::Ref<Engine::Bundle>& bundle, bool unloadAllLoadedObjects);
    static void UnloadAll(const Names& keep);
    static void ToSimpleDictionary();

    // Fights shall load only prefabs that were preloaded; too many others are told at the level's end.
    static void CheckPath(std::string_view path, const Engine::Ref<Engine::Object>& asset);
    static void TryShowResWarning();

    static std::string GetDirectoryName(std::string_view path);

    static bool HasSyncBundle() { return false; } // nothing makes one

    static std::string Byte2Hex(const Engine::Bytes& bytes);
    static Engine::Bytes StringToByteArray(std::string_view hex);

    // The path of an asset in its bundle.
    static std::string BundlePath(std::string_view path, const Engine::Type& type);

    DESCRIBE_CLASS(Assets, (Engine::Component));

  private:
    using AnyThen = std::function<void(const Engine::Ref<Engine::Object>&)>;

    // What is known of a bundle that was opened here. It counts as long as the bundle is open, however it is closed.
    struct CBundleReference {
        Engine::Ref<Engine::Bundle> bundle;
        std::vector<std::string> needs;                   // other bundles
        std::vector<Engine::Ref<Engine::Object>> objects; // instances
    };

    static std::string LoadOwnFile(const std::string& path); // scripts read the writable folder only
    void Created() override;
    void Prepare(const Engine::Callback<void()>& then);
    void Finish(const Engine::Callback<void()>& then);
    Engine::Ref<Engine::Object> LoadNew(std::string_view path, const std::string& bundlePath, const Engine::Type& type,
                                        Way way, bool showError);
    Engine::Ref<Engine::Object> LoadBuiltIn(std::string_view path, const std::string& bundlePath,
                                            const Engine::Type& type, Way way, bool showError);
    Engine::Ref<Engine::SceneObject> LoadTemplate(const std::string& path);
    static std::string ResourcePath(std::string_view path, const Engine::Type& type);
    Engine::Routine LoadAnyAsync(std::string path, const Engine::Type& type, AnyThen then, Way way);

    // Every bundle that the loader opens goes through these, whichever way it is loaded.
    Engine::Ref<Engine::Bundle> Opened(std::string_view name);
    std::vector<std::string> NeedsOf(std::string_view name, std::string_view path);
    Engine::Ref<Engine::Bundle> LoadBundle(const std::string& name, std::string_view path);
    Engine::Ref<Engine::Bundle> LoadBundle(const std::string& name, std::string_view path, Names& visited);
    Engine::Ref<Engine::Bundle> LoadBundleOne(const std::string& name, Way way, bool isLater = false);
    using Opening = std::shared_ptr<Engine::Request<Engine::Ref<Engine::Bundle>>>;
    Opening LoadBundleLater(const std::string& name, Way way);
    static std::string FolderOf(const std::string& name); // of the downloaded bundles, else of the package's
    Engine::Ref<Engine::Bundle> OpenFile(const std::string& folder, const std::string& name, std::string& reason);
    void Note(const std::string& name, const std::vector<std::string>& needs);
    int CountBundles(std::string_view name) const; // open ones that need it
    int CountObjects(std::string_view name);       // live instances from it
    Engine::Routine LoadBundleAsync(std::string name, std::string path, Way way, std::shared_ptr<Names> visited);
    void OnBundleReleased(std::string key, Engine::Ref<Engine::Object> data, bool withObjects);
    void ForgetClosed();

    bool isValid = false;
    std::shared_ptr<IVersionControl> version;
    Engine::Ref<Cache> bundles, cache; // by bundle name, and by asset path
    std::unordered_map<std::string, CBundleReference> ab2ref;
    std::unordered_map<int, Engine::Ref<Engine::Bundle>> go2Bundle; // where an asset or instance comes from
    std::unordered_map<std::string, Opening> opening;               // all who want a bundle wait for the same request
};
} // namespace Game
