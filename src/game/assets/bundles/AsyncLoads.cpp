// The asset loader's loads that run over several frames.
#include "core/Logger.h"
#include "engine/bundle/Resources.h"
#include "engine/io/File.h"
#include "engine/reflect/Type.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/assets/MissingAsset.h"
#include "game/assets/PreloadAsset.h"
#include "game/assets/RecordAsset.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "game/utils/RunState.h"

namespace Game {
using namespace Engine;

namespace {
// Opening a scene's bundles stops for a frame after so many seconds of work.
constexpr float MaxSecondsInFrame = 0.25f;

constexpr float WarmUpDistance = 10; // in front of the farthest point that the camera shows

// An update may replace the loader while a routine waits.
bool IsOver(const Ref<Assets>& loader) { return !loader || loader != Assets::ins; }

// Puts a short path into its folder.
std::string TemplatePath(const std::string& entry) {
    // "fx/boom" becomes "Assets/_Game/Resources/Prefabs/fx/boom.prefab"; a full path that ends in
    // ".prefab" stays as it is.
    std::string path = entry.starts_with("Assets/") ? entry : "Assets/_Game/Resources/Prefabs/" + entry;
    return path.ends_with(".prefab") ? path : path + ".prefab";
}
} // namespace

Assets::BundleRequest Assets::LoadBundleLater(const std::string& name, Way way) {
    BundleRequest& request = opening[name];
    // Callers that ask for the same bundle while it is pending share one request, and the way of
    // the first caller applies.
    if (request) return request;

    Logger::Info("-->Assets Load Bundle sync bundle : name = {0}, path = {1}, offset = {2}", name,
                 FolderOf(name) + name, version->GetBundleOffset(name));
    request = Background::Load([self = Ref<Assets>(this), name, way]() -> Ref<Bundle> {
        if (IsOver(self)) return {};
        // The entry lasts only until the work runs. After that the bundle counts as opened or, if
        // it failed, a later call may try again.
        self->opening.erase(name);
        const auto open = self->Opened(name); // by a load that didn't wait
        return open ? open : self->LoadBundleOne(name, way, /*isLater=*/true);
    });
    return request;
}

// Starts with an empty set of visited names, which the recursive form below shares among all the
// bundles it goes through.
Routine Assets::LoadBundleAsync(std::string name, std::string path, Way way) {
    co_await LoadBundleAsync(std::move(name), std::move(path), way, std::make_shared<Names>());
}

Routine Assets::LoadBundleAsync(std::string name, std::string path, Way way, std::shared_ptr<Names> visited) {
    const Ref<Assets> self(this);
    // The visited names end cycles. If A needs B and B needs A, the second visit to A returns at
    // once, B opens, and then A does.
    if (IsOver(self) || !visited->Add(name)) co_return;

    const bool listsAll = PackageInfo::Instance && PackageInfo::Instance->isNewPack;
    // Needs are opened before the bundle itself. In a new package they are opened directly;
    // otherwise each goes through this routine, which looks up its needs in turn.
    const auto needs = NeedsOf(name, path);
    for (const std::string& need : needs) {
        if (Opened(need)) continue;
        if (listsAll)
            co_await LoadBundleLater(need, way);
        else
            co_await LoadBundleAsync(need, path, way, visited);
        // Each wait may outlast this loader, so its members must not be used before this check.
        if (IsOver(self)) co_return;
    }

    if (!Opened(name)) co_await LoadBundleLater(name, way);
    // The needs are noted only for a bundle that did open.
    if (!IsOver(self) && Opened(name)) AddNeeds(name, needs);
}

// The callback is called on every path, with null if the load fails or the loader is replaced
// meanwhile.
Routine Assets::LoadAnyAsync(std::string path, const Type& type, AnyThen then, Way way) {
    if (path.empty()) co_return then({});
    if (&type == &TypeOf<Sprite>() && Dir::IsPackedSprite(path)) {
        co_await LoadPackedSpriteAsnc(path, Then<Sprite>([then](Ref<Sprite> sprite) { then(sprite); }), way);
        co_return;
    }

    const Ref<Assets> self(this);
    const std::string bundlePath = BundlePath(path, type);
    // One path can be cached as another kind, such as a texture when a sprite is wanted. Such a
    // hit is passed over and the asset is loaded as the wanted type.
    if (auto found = cache->Get(bundlePath); found && type.fromObject(found.Get())) co_return then(found);

    const std::string name = version->GetBundleNameByFileName(bundlePath);
    Ref<Engine::Object> asset;
    // A path that belongs to no bundle is looked for in the engine's Resources instead.
    if (name.empty()) {
        auto request = Background::Load([=, &type] { return Resources::Load(ResourcePath(path, type), type); });
        co_await request;
        asset = request->result;
        if (IsOver(self)) co_return then({});

        if (asset)
            cache->Add(bundlePath, asset, way);
        else
            Logger::Error("failed to load asset: {0}{1}", path, MissingAsset::Source(path));
        CheckPath(bundlePath, asset);
        co_return then(asset);
    }

    // The bundle is opened with Temp10 whatever the caller chose; the caller's way applies to the
    // asset in the cache.
    co_await LoadBundleAsync(name, bundlePath, Way::Temp10);
    if (IsOver(self)) co_return then({});
    if (const auto bundle = Opened(name)) {
        // The bundle may be closed before the background work runs, so the work checks it once
        // more.
        auto request = Background::Load([=, &type] { return bundle ? bundle->Load(bundlePath, type) : nullptr; });
        co_await request;
        asset = IsOver(self) ? nullptr : request->result;
    } else if (RunState::isShowLog) {
        Logger::Error("--> Assets.Load<T> failed to load bundle {0} for asset : {1}", name, bundlePath);
    }
    if (asset) {
        cache->Add(bundlePath, asset, way);
        AddObjectCache(asset, name);
    }
    then(asset);
}

Routine Assets::LoadSceneBundleSync(std::string name, std::string path, Then<Bundle> then,
                                    Callback<void(float)> progress, std::vector<std::string>* loaded, Way way) {
    // An unknown bundle or a missing loader ends here with null and without any progress call.
    if (!ins || !ins->version->ExistsBundle(name)) co_return then({});
    if (auto bundle = ins->Opened(name)) {
        progress(1);
        co_return then(bundle);
    }

    const Names all = ins->version->GetBundleDependAll(name, path);
    int looked = 0;
    bool isTried = false; // old packages list the scene's own bundle, too
    float secondsInFrame = 0;
    for (const std::string& need : all) {
        ++looked;
        if (ins->Opened(need)) continue;

        const float start = Time::Real();
        // Opened at once, without waiting. The time is added up, and a frame passes when it
        // reaches the limit: at 0.1 s per bundle the routine pauses after the third, and with six
        // in the list reports 0.5.
        ins->LoadBundleOne(need, Way::Never);
        isTried |= need == name;
        // Names are noted whether or not the bundle opened. The caller's vector must outlive the
        // routine, which keeps only a pointer to it.
        if (loaded) loaded->push_back(need);

        secondsInFrame += Time::Real() - start;
        if (secondsInFrame < MaxSecondsInFrame) continue;
        progress(static_cast<float>(looked) / static_cast<float>(all.size()));
        secondsInFrame = 0;
        co_await NextFrame();
        if (!ins) co_return then({});
    }

    auto bundle = ins->Opened(name);
    // If the list held the scene's own bundle and it failed there, it isn't tried a second time.
    if (!bundle && !isTried) bundle = ins->LoadBundleOne(name, way);
    if (bundle) {
        std::vector<std::string> needs(all.begin(), all.end());
        // The bundle must not be noted as a need of itself.
        std::erase(needs, name);
        ins->AddNeeds(name, needs);
    }
    progress(1);
    then(bundle);
}

// Blocks until all templates are loaded, then hands them over together with the warm-up position.
// Templates that fail are left out.
void Assets::Preload(const std::vector<std::string>& templates) {
    if (!IsInit()) return Logger::Error("--> Assets.Prepare can NOT be called before Assets.Initialize");

    // The point lies on the camera's line of sight: with a far distance of 1000 it is 990 in front
    // of it. Without a main camera the earlier position stays.
    if (const auto camera = Camera::Main())
        preloadPos = camera->Object()->ToWorld({0, 0, camera->far - WarmUpDistance});
    PreloadAsset::Templates all;
    for (const std::string& entry : templates) {
        const std::string path = TemplatePath(entry);
        if (const auto known = ins->cache->Get<SceneObject>(path)) {
            all.try_emplace(path, known);
            // A cached template isn't loaded or timed again, but it now has to last as long as the
            // scene. A path listed twice takes this branch the second time.
            ins->cache->ModifyUnload(path, Way::WithScene);
            continue;
        }

        const float start = Time::Real();
        if (const auto loaded = ins->LoadTemplate(path)) {
            ins->cache->Add(path, loaded, Way::WithScene);
            all.try_emplace(path, loaded);
        }
        // Failed loads are timed, too.
        RecordAsset::SetLoadTimeLength(path, Time::Real() - start);
    }
    PreloadAsset::CallbackCompletedLoadAsset(all, preloadPos);
}

// Returns null after logging when the template can't be found. Storing it in the cache is left to
// the caller.
Ref<SceneObject> Assets::LoadTemplate(const std::string& path) {
    const std::string name = version->GetBundleNameByFileName(path);
    if (name.empty()) {
        const std::string resource = ResourcePath(path, TypeOf<SceneObject>());
        auto found = Resources::Load<SceneObject>(resource);
        if (!found) Logger::Error("--> Assets.Preload Missing : {0} => {1}", path, resource);
        return found;
    }

    const auto bundle = LoadBundle(name, path);
    if (!bundle) {
        Logger::Error("--> Assets.Preload failed to load bundle {0} for asset : {1}", name, path);
        return {};
    }

    auto found = bundle->Load<SceneObject>(path);
    // Ties the template to the bundle it came from; one from Resources has no bundle to note.
    if (found)
        AddObjectCache(found, name);
    else
        Logger::Error("--> Assets.Preload failed to load from bundle : {0}", path);
    return found;
}
} // namespace Game
