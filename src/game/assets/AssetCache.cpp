/*
 * Keeps copies of prefabs for reuse, and answers which asset paths the bundle rules allow. Alloc
 * finds or makes the pool of a path, takes an idle instance or copies the template, and notes it
 * as in use; Free goes from the instance's id to its path, and from there back to the pool. Both
 * work on the one component in Ins, so Init has to run first; without it most calls do nothing or
 * return null. LoadOnly and LoadObject keep lists of their own beside the pools.
 */
#include "game/assets/AssetCache.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "game/config/records/System.h"
#include "game/config/tables/CsvFile.h"
#include "game/effects/EffectPool.h"
#include "game/fight/level/Fight.h"
#include "game/fight/preload/AssetPreloadScheme.h"

namespace Game {
using namespace Engine;

Ref<AssetCache> AssetCache::Ins;

void AssetCache::Init() {
    if (!Ins) Ins = Scene::New("AssetCache")->Add<AssetCache>();
}

void AssetCache::Destroyed() {
    // A newer cache may already have taken the place of this one, and its reference must survive
    // the end of the older.
    if (Ins == Ref<AssetCache>(this)) Ins = nullptr;
}

AssetCache::Pool AssetCache::Find(std::string_view path) {
    const Pool* pool = Ins ? Ins->cacheList.Find(path) : nullptr;
    return pool ? *pool : nullptr;
}

// A fight has its own way to show and hide its units.
static void Show(const Ref<SceneObject>& object, bool show) {
    if (!Fight::SetObjState(object, show)) object->SetActive(show);
}

// Returns null when there is none. Others may have destroyed some.
Ref<SceneObject> AssetCache::TakeIdle(Info& pool) {
    // Dead entries are dropped on the way: of three entries whose first was destroyed, the second
    // is returned and one stays.
    while (!pool.unuseList.empty()) {
        const ObjectPtr instance = pool.unuseList.front();
        pool.unuseList.pop_front();
        if (instance) return instance;
    }
    return {};
}

Ref<SceneObject> AssetCache::Alloc(std::string_view path, AssetType type, std::optional<Vec3> position,
                                   std::optional<Rotation> rotation) {
    if (!Ins) return {};

    ObjectPtr instance;
    Log::Guard("AssetCache.Alloc", [&] {
        const bool isWhole = path.starts_with("Assets") && path.ends_with(".prefab");
        // Must live as long as the lambda's work, since `path` becomes a view into it.
        // "Character/a" turns into "Assets/_Game/AssetBundle/Prefabs/Character/a.prefab".
        const std::string completed = isWhole ? "" : AssetPreloadScheme::FixPrefabPath(path);
        if (!isWhole) path = completed;

        Pool pool = Find(path);
        if (!pool) {
            // The single idle instance made here is the one that TakeIdle hands out just below.
            Cache(std::string(path), type, /*count=*/1);
            pool = Find(path);
        }
        // A pool without a template is one whose prefab failed to load or that Destroy has
        // emptied. It gives null without another try at loading.
        if (!pool || !pool->templ) return;

        ObjectPtr next = TakeIdle(*pool);
        if (!next) next = New(pool->templ, std::string(path), pool->root);
        pool->useList.Add(next.Id(), next);
        // Placed while still hidden, so that it doesn't show up at its former place. Without a
        // position, a new copy stands as the template does, and a reused one where Free has put
        // it.
        if (position) next->SetPosition(*position);
        if (rotation) next->SetRotation(*rotation);
        Show(next, true);
        instance = next;
    });
    return instance;
}

void AssetCache::Free(const ObjectPtr& obj) {
    if (!Ins || !obj) return;
    Log::Guard("AssetCache.Free", [&] {
        const std::string* path = Ins->objectPath.Find(obj.Id());
        if (!path) {
            Logger::Info("[asset cache] free obj error : {0}", obj);
            Scene::Destroy(obj);
            return;
        }

        const Pool pool = Find(*path);
        // An instance that isn't in use has been freed before. Adding it again would put it into
        // the idle list twice, and two callers would get the same object.
        if (!pool || !pool->useList.Remove(obj.Id())) return;
        pool->unuseList.push_back(obj);
        Show(obj, false);
        // The user may have hung it below another object; left there, it would be destroyed along
        // with that one.
        if (obj->Parent() != pool->root) obj->SetParent(pool->root);
        // Comes after the change of parent, because the position is relative to the pool's root.
        obj->SetLocalPosition({});
    });
}

void AssetCache::Cache(const std::string& path, AssetType type, int count) {
    // An emptied pool counts as present too, which is why Alloc can't revive a path after Destroy
    // without `remove`.
    if (!Ins || path.empty() || Find(path)) return;

    const auto pool = std::make_shared<Info>();
    pool->type = type;
    pool->root = Scene::New(Text::Replace(path, "Assets/_Game/AssetBundle/Prefabs/", ""), Ins->Object());
    pool->templ = Assets::Load<SceneObject>(path, Assets::Way::Temp10);
    for (int i = 0; i < count && pool->templ; ++i) pool->unuseList.push_back(New(pool->templ, path, pool->root));
    // Stored even if the template is null, so a missing prefab is looked for only once.
    Ins->cacheList.Add(path, pool);
}

bool AssetCache::Cache(const std::string& path, int n, int max) {
    const Pool pool = Find(path);
    if (!pool || !pool->templ) return false;
    // The limit is compared before adding and doesn't cap `n`: with 2 instances, n = 9 and max = 3
    // the pool grows to 11.
    if (static_cast<int>(pool->unuseList.size()) + pool->useList.Count() >= max) return false;

    for (int i = 0; i < n; ++i) pool->unuseList.push_back(New(pool->templ, path, pool->root));
    return true;
}

// Makes a hidden copy and records its path, by which Free finds the pool. The caller must put it
// into one of the pool's two lists, and Ins must be set.
Ref<SceneObject> AssetCache::New(const ObjectPtr& templ, const std::string& path, const ObjectPtr& parent) {
    const auto instance = Scene::Copy(templ);
    Ins->objectPath.Add(instance.Id(), path);
    instance->SetActive(false);
    instance->SetParent(parent);
    return instance;
}

void AssetCache::Delete(const ObjectPtr& instance, bool remove) {
    // Done before the test for null, so that instances destroyed by others don't leave their ids
    // behind.
    Ins->objectPath.Remove(instance.Id());
    if (!instance) return;
    if (remove) EffectPool::RemoveParticles(instance);
    Scene::Destroy(instance);
}

void AssetCache::Destroy(const std::string& path, bool remove) {
    const Pool pool = Find(path);
    if (!pool) return;
    Log::Guard("AssetCache.Destroy", [&] {
        for (const ObjectPtr& instance : pool->useList.Values()) Delete(instance, remove);
        // The list is emptied before its instances go, so nothing can take one from it meanwhile.
        for (const ObjectPtr& instance : std::exchange(pool->unuseList, {})) Delete(instance, remove);
        pool->useList.Clear();
        // Closes the pool for anyone who still holds it: Alloc and the growing form of Cache both
        // test the template.
        pool->templ = nullptr;
        Scene::Destroy(pool->root);
        if (remove) Ins->cacheList.Remove(path);
    });
}

void AssetCache::DestroyFromCache(const std::string& path) {
    const Pool pool = Find(path);
    if (!pool) return;
    Log::Guard("AssetCache.DestroyFromCache", [&] {
        for (const ObjectPtr& instance : std::exchange(pool->unuseList, {})) Delete(instance, /*remove=*/true);
        // References to destroyed objects don't count as handed out. One live instance is enough
        // to keep the pool and its template, so later calls to Alloc still work.
        for (const ObjectPtr& instance : pool->useList.Values())
            if (instance) return;

        Scene::Destroy(pool->root);
        Ins->cacheList.Remove(path);
    });
}

void AssetCache::Destroy() {
    if (!Ins) return;
    // With `remove` false, no pool leaves the list during the walk over its keys; the list is
    // cleared afterwards.
    for (const std::string& path : Ins->cacheList.Keys()) Destroy(path, /*remove=*/false);
    Ins->cacheList.Clear();
    Ins->objectPath.Clear();
    Ins->objectList.Clear();
    Ins->onlyList.Clear();
}

Ref<SceneObject> AssetCache::LoadOnly(const std::string& path) {
    if (!Ins) return {};
    // An entry may outlive its instance. In that case a new copy is made and entered below.
    if (const ObjectPtr* known = Ins->onlyList.Find(path); known && *known) return *known;

    const auto templ = Assets::Load<SceneObject>(path, Assets::Way::Temp10);
    // A failure isn't recorded here, unlike in the pools, so the next call tries to load again.
    if (!templ) return {};

    const auto instance = Scene::Copy(templ);
    instance->SetParent(Ins->Object());
    Ins->onlyList.Add(path, instance);
    return instance;
}

Ref<SceneObject> AssetCache::LoadOnly(const std::string& path, Vec3 position, Rotation rotation) {
    const auto instance = LoadOnly(path);
    if (!instance) return {};
    // Moves the one shared instance, also for those who got it earlier.
    instance->SetPosition(position);
    instance->SetRotation(rotation);
    instance->SetActive(true);
    return instance;
}

Ref<Engine::Object> AssetCache::LoadObject(const std::string& path, const Type& type, ObjectRef opt, bool showError) {
    if (!Ins || path.empty()) return {};
    if (const auto* held = Ins->objectList.Find(path)) {
        // Copied first, because removing the entry would leave `held` pointing at nothing.
        const auto asset = *held;
        if (opt == ObjectRef::Not) Ins->objectList.Remove(path);
        // The list is keyed by path alone, so an asset held as another type gives null here. A
        // held null is returned as well, with no new try at loading.
        return asset && type.fromObject(asset.Get()) ? asset : nullptr;
    }

    const Ref<Engine::Object> asset = &type == &TypeOf<Sprite>()
                                          ? Ref<Engine::Object>(Assets::LoadSprite(path))
                                          : Assets::Load(path, type, Assets::Way::Temp10, showError);
    if (opt == ObjectRef::Always) Ins->objectList.Add(path, asset);
    return asset;
}

// True for idle instances as well as those in use, since both stay in objectPath until they are
// deleted.
bool AssetCache::Has(const ObjectPtr& obj) { return Ins && Ins->objectPath.ContainsKey(obj.Id()); }

bool AssetCache::Has(const std::string& path) {
    return Ins && (Find(path) || Ins->objectList.ContainsKey(path) || Ins->onlyList.ContainsKey(path));
}

std::string AssetCache::GetPath(const ObjectPtr& obj) {
    const std::string* path = Ins ? Ins->objectPath.Find(obj.Id()) : nullptr;
    return path ? *path : "";
}

bool AssetBundleCheck::Check(const std::string& path) {
    static const std::string table = "Assets/_Game/Editor/BundleConfig.txt";
    const auto has = [&](std::string_view part) { return path.find(part) != path.npos; };
    if (path == table || has("_Game/Editor") || has("Assets/Runtime")) return true;

    // Read once, by the first path that gets this far, and kept for the rest of the run.
    static const auto rules = CsvFile::Load<AssetBundleCheckConfig>(table, /*header=*/2);
    for (const auto& rule : rules) {
        // The first rule whose path begins this one decides, so the order of the rows matters.
        if (rule->Path.empty() || !path.starts_with(rule->Path)) continue;
        // A SubFolder rule refuses what lies directly in its folder and accepts what lies deeper.
        if (rule->Type != "SubFolder" || Path::FolderOf(path) != rule->Path) return true;

        Logger::Error("路径不合法，因为该目录的打包方式为SubFolder: {0}", path);
        return false;
    }
    // No rule matched: the path is refused without an error in the log.
    return false;
}
} // namespace Game

template <class Reader>
void Game::AssetCache::DescribeMembers(Reader& d) {
    MEMBERS(AssetCache, Init, IsInit, GetRoot, Free, DestroyFromCache, GetPath)
    d.Member("Cache", Engine::Overload<void(const std::string&, AssetType, int)>(&AssetCache::Cache));
    d.Member("Cache", Engine::Overload<bool(const std::string&, int, int)>(&AssetCache::Cache));
    d.Member("LoadOnly", Engine::Overload<ObjectPtr(const std::string&)>(&AssetCache::LoadOnly));
    d.Member("Has", Engine::Overload<bool(const ObjectPtr&)>(&AssetCache::Has));
    d.Member("Has", Engine::Overload<bool(const std::string&)>(&AssetCache::Has));
    d.Member("Destroy", Engine::Overload<void(const std::string&, bool)>(&AssetCache::Destroy));
    d.Member("Destroy", Engine::Overload<void()>(&AssetCache::Destroy));
    d.Member("Alloc", &AssetCache::Alloc, Engine::Defaults(nullptr, nullptr));
    d.Member(
        "LoadObject",
        +[](const std::string& path, const Engine::Type& type, ObjectRef opt, bool showError) {
            return LoadObject(path, type, opt, showError);
        },
        Engine::Defaults(true));
}

REGISTER(Game::AssetCache, Game::AssetBundleCheck)
SCRIPT_LIMITS(Game::AssetCache).NilIfEmpty({"GetPath"});
