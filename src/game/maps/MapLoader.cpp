/*
 * Loads the scene of a map, or a scene beside the present ones, in coroutines that run on one
 * surviving component. Both sequences open the bundles first, then load the scene, then set the
 * opened bundles to be unloaded with it, and call back last. LoadSequence also moves the loading
 * bar, and creates the map object from a prefab if the scene brought none. The list of allowed
 * scenes is apart from this: it is read at the first check with a player and kept until Destroy.
 */
#include "game/maps/MapLoader.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/account/Player.h"
#include "game/assets/AssetCache.h"
#include "game/assets/Assets.h"
#include "game/assets/bundles/BundleScene.h"
#include "game/config/records/Levels.h"
#include "game/maps/Map.h"
#include "game/package/PackageInfo.h"
#include "game/ui/dialogs/Loading.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(MapLoader, MapLoader::BundleSceneCfg)

namespace {
constexpr float MinProgress = 0.1f;

// The parts of the loading bar that belong to the bundles and to the scene. What is left belongs to the map itself.
struct BarShares {
    float bundles;
    float scene;
};

// For a fight the bundles end at 0.2 and the scene at 0.3, which leaves 0.7 to the map. The last
// case adds up to 1 and leaves it nothing.
BarShares SharesOf(const MapInfo& info) {
    if (info.isFight()) return {0.2f, 0.1f};
    if (info.isNCafe()) return {0.15f, 0.15f};
    if (info.isClub()) return {0.6f, 0.25f};
    return {0.75f, 0.25f};
}

// Returns an empty name for a scene that is built into the app.
std::string BundleOf(const std::string& scene, const std::string& path) {
    if (!Assets::ins) return {};
    if (RunState::useBundle && File::Exists(Path::AppFolder() + "/Scenes/" + scene + ".scene")) return {};

    std::string bundle = Assets::GetBundleNameByAssetPath(path);
    if (bundle.empty()) bundle = BundleScene::GetBundleName(scene);
    if (PackageInfo::IsOpenUpdaterWhilePlaying()) Logger::Info("scenePath is : {0} - {1} - {2}", scene, path, bundle);

    // The last resort after the name by path and the name by scene. If this bundle doesn't exist
    // either, the empty name makes LoadBundles end without opening anything.
    if (!Assets::ExistsBundle(bundle)) bundle = BundleScene::GetDontUpdateBundleName(scene);
    return Assets::ExistsBundle(bundle) ? bundle : "";
}

// Without a share, the loading bar stays as it is.
Routine LoadBundles(std::string scene, float share, std::vector<std::string>* opened) {
    const std::string path = BundleScene::GetScenePath(scene);
    const std::string bundle = BundleOf(scene, path);
    if (bundle.empty()) co_return;

    Logger::Warn("begin load scene: {0}", bundle);
    const auto report = [scene, start = Time::Real()](const Ref<Bundle>& loaded) {
        if (!loaded) return;
        Logger::Warn("www: load scene {0} success. time = {1}", scene, Time::Real() - start);
        Logger::Info("ab is: {0}", loaded);
    };
    const auto moveBar = [share](float progress) {
        // With a share of 0.2, a progress of 0.25 would give 0.05 and pull the bar back, so it
        // stays at 0.1.
        if (share > 0) Loading::SetProgress(std::max(MinProgress, progress * share));
    };
    co_await Assets::LoadSceneBundleSync(bundle, path, report, moveBar, opened, Assets::Way::WithScene);
}

// The battle royale's scenes have a lighter twin for the room server.
std::string SceneToActivate(const std::string& scene) {
    // Only the activated name changes; LoadBundles still gets the name from the map's row.
    if (RunState::IsServer() && scene.starts_with("Level102_")) return Text::Replace(scene, "_Client", "_Server");
    return scene;
}

void CreateMapObject(const MapInfo& info) {
    const auto prefab = Assets::Load<SceneObject>("Map/" + info.prefab, Assets::Way::Temp10);
    if (prefab) Scene::Copy(prefab)->SetName(Path::StemOf(info.prefab));
    // Looks at the current map and not at the prefab, since a prefab without a Map component can
    // be copied and still leaves no map.
    if (!Map::current)
        Logger::Error("Map {0} cannot start: neither the scene \"{1}\" nor the prefab \"Map/{2}\" has a Map component.",
                      info.id, info.scene, info.prefab);
}

OrderedMap<std::string, int> ReadAllowedScenes() {
    OrderedMap<std::string, int> scenes;
    // The packer makes the list, so content that is read from its folder needs none.
    if (!RunState::useBundle && !File::Exists(Path::AppFolder() + "/Setting/BundleScene.txt")) return scenes;

    Log::Guard("BundleScene.txt", [&] {
        const auto list = Utils::LoadJson<MapLoader::BundleSceneCfg>("Assets/_Game/SettingGen/BundleScene.txt");
        // The empty result then allows every scene.
        if (!list) return;
        for (const auto& [path, value] : list->dicBundleScene) scenes[Path::StemOf(path)] = value;
        // Comes second, so a scene in both lists ends with 0. The check looks only at the names.
        for (const std::string& path : list->buildinPkgScenes) scenes[Path::StemOf(path)] = 0;
    });
    return scenes;
}
} // namespace

void MapLoader::Initialize() {
    // Each load comes through here, so this keeps a second object and a second WhenLoaded handler
    // from being added.
    if (ins) return;
    ins = Scene::New("MapProxy")->Add<MapLoader>();
    Scene::Survive(ins->Object());

    // The objects of a scene may ask for instances from their first step on, before the map's own object is created.
    Scene::WhenLoaded().Add(ins, [](const Ref<Scene>&) { AssetCache::Init(); });
}

// An unset optional means "not read yet", while an empty table means "no restriction"; clearing
// the table would therefore allow everything.
void MapLoader::Destroy() { bundleScenes.reset(); }

void MapLoader::Load(std::shared_ptr<MapInfo> info, Callback<void()> onComplete) {
    Initialize();
    ins->Start(LoadSequence(std::move(info), std::move(onComplete)));
}

void MapLoader::LoadBeside(std::string scene, Callback<void(Ref<Scene>)> onComplete) {
    Initialize();
    ins->Start(BesideSequence(std::move(scene), std::move(onComplete)));
}

Routine MapLoader::BesideSequence(std::string scene, Callback<void(Ref<Scene>)> onComplete) {
    std::vector<std::string> opened;
    co_await ins->Start(LoadBundles(scene, /*share=*/0, &opened));
    const auto request = Scene::Load(scene, Scene::Mode::Beside);
    while (!request->Done()) co_await NextFrame();
    for (const std::string& bundle : opened) Assets::ModifyUnloadWay(bundle, Assets::Way::WithScene);
    onComplete(request->scene);
}

bool MapLoader::CheckInBundleScenes(const std::string& name) {
    // Returns before the list is read, so nothing is cached until there is a player.
    if (!Player::me) return true;
    if (!bundleScenes) bundleScenes = ReadAllowedScenes();
    return bundleScenes->empty() || bundleScenes->contains(name);
}

// `info` must not be null. It is held by value, because the coroutine goes on after Load has
// returned.
Routine MapLoader::LoadSequence(std::shared_ptr<MapInfo> info, Callback<void()> onComplete) {
    const BarShares shares = SharesOf(*info);
    Loading::SetProgress(MinProgress);
    co_await NextFrame();

    std::vector<std::string> opened;
    // The pointer to `opened` stays valid, as this coroutine's frame waits here until the bundles
    // are done.
    co_await ins->Start(LoadBundles(info->scene, shares.bundles, &opened));

    const auto request = Scene::Load(SceneToActivate(info->scene));
    while (!request->Done()) {
        // Half of a fight's scene shows as 0.5 * 0.1 + 0.2 = 0.25.
        Loading::SetProgress(request->progress * shares.scene + shares.bundles);
        co_await NextFrame();
    }
    // The loop skips its body once the request is done, so the full share has to be set here.
    Loading::SetProgress(shares.scene + shares.bundles);

    // A map object that fails to be created must not keep `onComplete` from being called, hence
    // the guard.
    if (request->scene && !Map::current) Log::Guard("MapLoader", [&] { CreateMapObject(*info); });
    for (const std::string& bundle : opened) Assets::ModifyUnloadWay(bundle, Assets::Way::WithScene);
    onComplete();
}
} // namespace Game
