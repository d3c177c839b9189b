/*
 * Lends out effect instances and takes them back, at once or when a due time is reached. A spawn
 * turns the name into a full path, looks for an idle instance in the pool's own store and
 * otherwise asks the AssetCache; Release sends it back to one of the two. Frame releases what is
 * due, and LateFrame shows the hits that were queued during the frame. Records of stored instances
 * are shared through the global pool, while idle lists and delayed frees belong to each pool.
 */
#include "game/effects/EffectPool.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/combat/bullets/BulletVisuals.h"
#include "game/combat/skills/SkillEffectFilter.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/records/Bullets.h"
#include "game/effects/GameQualityManager.h"
#include "game/effects/props/ParticleLOD.h"
#include "game/fight/preload/AssetPreload.h"
#include "game/fight/preload/AssetPreloadScheme.h"
#include "game/ui/widgets/followers/TrackTransform.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(EffectPool)

constexpr std::string_view PrefabEnding = ".prefab";
constexpr float MaxAutoFreeSeconds = 2;
constexpr float HitEffectSeconds = 1;
constexpr std::size_t MaxQueuedHits = 20;
constexpr std::size_t CrowdedCount = 10; // idle instances of one effect that the statistics report

Ref<EffectPool> EffectPool::instance;
Event<void(const std::string&, const Ref<SceneObject>&)> EffectPool::EventEffectPoolSpawn;
SimpleDictionary<emBulletMoveType, Ref<EffectPool>> EffectPool::bulletPools;

// The components are collected once, when the record is made, so a restart searches no hierarchy.
// Single ones may be destroyed later, hence the null checks in Rest and Restart.
struct EffectPool::CacheObj {
    explicit CacheObj(const ObjectPtr& instance)
        : obj(instance), particleSystems(obj->AllBelow<ParticleSystem>()), particleLODs(obj->AllBelow<ParticleLOD>()),
          bulletFeatures(obj->AllBelow<SimpleBulletFeature>()), animators(obj->AllBelow<Animator>()) {}

    void Rest();
    void Restart();

    ObjectPtr obj;
    bool isIdle = false;
    ParticleSystems particleSystems;
    std::vector<Ref<ParticleLOD>> particleLODs;
    std::vector<Ref<SimpleBulletFeature>> bulletFeatures;
    std::vector<Ref<Animator>> animators;
};

void EffectPool::CacheObj::Rest() {
    isIdle = true;
    for (const auto& system : particleSystems) {
        if (!system) continue;
        // Trails go inactive here, before Release moves the object to resetPos.
        if (system->hasTrails) system->Object()->SetActive(false);
        system->Stop(/*withChildren=*/true, /*clears=*/true);
    }

    if (const auto tracker = obj->Get<TrackTransform>()) tracker->SetEnabled(false);
}

// The object stays active while it is idle, so what an activation would set off is called by hand
// here. Alloc moves the object first, so that the effect starts at its new place.
void EffectPool::CacheObj::Restart() {
    isIdle = false;
    for (const auto& system : particleSystems) {
        if (!system) continue;
        if (system->hasTrails) system->Object()->SetActive(true);
        system->Play();
    }

    for (const auto& detail : particleLODs)
        if (detail) detail->Enabled();
    for (const auto& feature : bulletFeatures)
        if (feature) feature->Show();

    for (const auto& animator : animators) {
        if (!animator) continue;
        animator->Rebind();
        animator->SetEnabled(false);
        animator->SetEnabled(true);
    }
}

// Returns the value of a key, which is added if it is new.
template <class Value>
static Value& EntryOf(SimpleDictionary<std::string, Value>& dictionary, std::string_view key) {
    if (!dictionary.Find(key)) dictionary.Add(std::string(key), {});
    return *dictionary.Find(key);
}

// The pools

void EffectPool::InitEffectPool() {
    if (instance) return;

    instance = Scene::New("EffectPool")->Add<EffectPool>();
    instance->isGlobalPool = true;
}

// An entry whose pool has been destroyed counts as absent. The global pool must exist first, since
// a new pool becomes its child, such as pool_Line.
EffectPool& EffectPool::BulletPool(emBulletMoveType moveType) {
    if (const auto* known = bulletPools.Find(moveType); known && *known) return **known;

    InitEffectPool();
    const auto made = Scene::New(Text::Format("pool_{0}", moveType), instance->Object())->Add<EffectPool>();
    bulletPools.Add(moveType, made);
    return *made;
}

void EffectPool::DestroyAll() { bulletPools.Clear(); }

void EffectPool::OpenStatisticsMode() {
    if (instance) instance->StatisticsMode = true;
}

void EffectPool::Destroyed() {
    for (const auto& [path, idle] : pool)
        if (StatisticsMode && idle.size() >= CrowdedCount) Logger::Error("{0},{1}", path, idle.size());

    // A bullet pool that ends alone must leave the shared state as it is. When the global one
    // goes, the null instance lets InitEffectPool make another.
    if (!isGlobalPool) return;
    instance = nullptr;
    bulletPools.Clear();
}

// Spawning

Ref<SceneObject> EffectPool::Spawn(std::string_view name, Vec3 position, Rotation rotation, bool isOptimize,
                                   float loopDesTime) {
    InitEffectPool();
    // SpawnPool takes the last two arguments in the opposite order to Spawn. A float and a bool
    // convert to each other, so a mix-up would compile.
    return instance->SpawnPool(name, position, rotation, loopDesTime, isOptimize);
}

Ref<SceneObject> EffectPool::SpawnBullet(emBulletMoveType moveType, std::string_view name, Vec3 position,
                                         Rotation rotation, bool isOptimize, float loopDesTime) {
    return BulletPool(moveType).SpawnPool(name, position, rotation, loopDesTime, isOptimize);
}

static bool IsEffectLayer(int layer) {
    return layer == Layers::Effect || layer == Layers::Highlight || layer == Layers::UI || layer == Layers::UIEffect;
}

Ref<SceneObject> EffectPool::SpawnPool(std::string_view name, Vec3 position, Rotation rotation, float loopDesTime,
                                       bool isOptimize) {
    if (name.empty()) return {};

    const auto path = PathsOf(name);
    if (isOptimize && !SkillEffectFilter::ShowEffHandle(path->withEnding)) return {};

    const ObjectPtr effect = Alloc(path->full, position, rotation);
    if (!effect) return {};

    DropPendingFrees(effect);
    // Listeners see the new position, but perhaps still the layer and parent from before the next
    // two lines.
    EventEffectPoolSpawn(path->withEnding, effect);
    if (!IsEffectLayer(effect->Layer())) Utils::setLayer(effect, Layers::Effect);
    if (effect->Parent() != Object()) effect->SetParent(Object());
    // Only the sign of the time counts here. The loops end when FreePool gets a loop time without
    // a delay.
    if (loopDesTime > 0) loopPs(true, effect);
    return effect;
}

std::shared_ptr<const EffectPool::Paths> EffectPool::PathsOf(std::string_view name) {
    // "Particle/Spark" and "Particle/Spark.prefab" are separate keys that lead to equal paths, and
    // so to the same idle instances. The result is shared, so that a caller's paths stay valid
    // even if the dictionary changes while listeners run.
    auto& known = EntryOf(paths, name);
    if (known) return known;

    const std::string withEnding = std::string(name).append(name.ends_with(PrefabEnding) ? "" : PrefabEnding);
    known = std::make_shared<Paths>(Paths{withEnding, AssetPreloadScheme::FixPrefabPath(withEnding)});
    return known;
}

bool EffectPool::KeepsInOwnStore(const std::string& fullPath) const {
    return StatisticsMode || SkillEffPreload::IsPreloadAsset(fullPath);
}

Ref<SceneObject> EffectPool::Alloc(const std::string& fullPath, Vec3 position, Rotation rotation) {
    auto* idle = pool.Find(fullPath);
    while (idle && !idle->empty()) {
        // The record is moved out before its slot is erased, and lives on in this variable. If the
        // first of three objects has been destroyed, its record is dropped, the second object is
        // returned and the third stays idle.
        const std::shared_ptr<CacheObj> oldest = std::move(idle->front());
        idle->erase(idle->begin());
        if (!oldest->obj) continue;

        oldest->obj->SetPosition(position);
        oldest->obj->SetRotation(rotation);
        oldest->Restart();
        return oldest->obj;
    }

    const ObjectPtr effect = AssetCache::Alloc(fullPath, AssetType::Effect, position, rotation);
    // The record goes to the global pool even if a bullet pool allocates, because Release looks
    // for it there.
    if (effect && instance && KeepsInOwnStore(fullPath))
        instance->loadedObj.Add(effect.Id(), std::make_shared<CacheObj>(effect));
    return effect;
}

bool EffectPool::IsSpawned(const ObjectPtr& obj) { return AssetCache::Has(obj); }

// Freeing

void EffectPool::Free(const ObjectPtr& obj, float delayTime, float loopDesTime) {
    if (instance) instance->FreePool(obj, delayTime, loopDesTime);
}

void EffectPool::FreeBullet(const ObjectPtr& obj, emBulletMoveType moveType, float delayTime, float loopDesTime) {
    BulletPool(moveType).FreePool(obj, delayTime, loopDesTime);
}

void EffectPool::PutAndDelayFree(const ObjectPtr& obj, float delayFreeTime) {
    if (!instance || !obj) return;

    obj->SetParent(instance->Object());
    instance->FreePool(obj, delayFreeTime, /*loopDesTime=*/0);
}

// Takes the longest start delay plus duration among the systems: 0.2 + 0.3 and 0 + 1.2 give 1.2,
// while a duration of 4 is cut to 2.
static float PlayOutSeconds(const Ref<SceneObject>& effect) {
    const auto systems = effect->AllBelow<ParticleSystem>();
    if (systems.empty()) return MaxAutoFreeSeconds;

    float longest = 0;
    for (const auto& system : systems) longest = std::max(longest, system->startDelay + system->duration);
    return std::min(longest, MaxAutoFreeSeconds);
}

void EffectPool::AutoFree(const ObjectPtr& obj) {
    if (!instance || !obj) return;

    auto& delays = instance->psInfoCache;
    // The first instance of a name sets the delay for later ones of that name, which saves
    // searching their hierarchies.
    if (!delays.ContainsKey(obj->Name())) delays.Add(obj->Name(), PlayOutSeconds(obj));
    instance->FreePool(obj, *delays.Find(obj->Name()), /*loopDesTime=*/0);
}

// A delay wins over a loop time. With 0 and 3 the loops end now and the effect goes in 3 seconds;
// with 1 and 3 it goes in 1 second and its loops are left alone; with 0 and 0 it goes at once. An
// effect that is already waiting keeps its first due time, unless it is released at once.
void EffectPool::FreePool(const ObjectPtr& ins, float delayTime, float loopDesTime) {
    if (!ins) return;

    if (delayTime <= 0 && loopDesTime > 0) {
        loopPs(false, ins);
        delayTime = loopDesTime;
    }

    if (delayTime <= 0)
        Release(ins);
    else if (!delayFree.ContainsKey(ins))
        delayFree.Add(ins, Time::Now() + delayTime);
}

void EffectPool::CancelFree(const ObjectPtr& obj) {
    if (instance) instance->RemoveFromDic(obj);
}

void EffectPool::RemoveFromDic(const ObjectPtr& ins) { delayFree.Remove(ins); }

void EffectPool::DropPendingFrees(const ObjectPtr& ins) {
    if (!instance) return;

    instance->RemoveFromDic(ins);
    for (const auto& [moveType, bulletPool] : bulletPools)
        if (bulletPool) bulletPool->RemoveFromDic(ins);
    for (auto& [name, live] : instance->hitEffs) std::erase_if(live, [&](const HitEff& hit) { return hit.obj == ins; });
}

void EffectPool::Release(const ObjectPtr& ins) {
    // The next call does nothing without a global pool, and it misses a bullet pool that
    // DestroyAll has forgotten, so this pool clears its own entry first.
    RemoveFromDic(ins);
    DropPendingFrees(ins);
    const std::string* fullPath = ins && AssetCache::Ins ? AssetCache::Ins->objectPath.Find(ins.Id()) : nullptr;
    // Foreign and destroyed objects end here: their due times are dropped, and nothing else is
    // done to them.
    if (!fullPath) return;

    const bool isInOwnStore = instance && (instance->loadedObj.ContainsKey(ins.Id()) || KeepsInOwnStore(*fullPath));
    if (isInOwnStore)
        PutInOwnStore(ins, *fullPath);
    else
        AssetCache::Free(ins);

    if (ins) ins->SetPosition(resetPos);
}

void EffectPool::PutInOwnStore(const ObjectPtr& ins, const std::string& fullPath) {
    auto& records = instance->loadedObj;
    if (!records.ContainsKey(ins.Id())) records.Add(ins.Id(), std::make_shared<CacheObj>(ins));

    const std::shared_ptr<CacheObj> record = *records.Find(ins.Id());
    // Listed twice, one instance would be handed to two users.
    if (record->isIdle) return;

    // It waits in the pool that frees it, which need not be the one that spawned it.
    EntryOf(pool, fullPath).push_back(record);
    record->Rest();
    if (ins->Parent() != Object()) ins->SetParent(Object());
}

void EffectPool::loopPs(bool bLoop, const ObjectPtr& obj) {
    if (!particles.ContainsKey(obj.Id())) particles.Add(obj.Id(), obj->AllBelow<ParticleSystem>());

    for (const auto& system : *particles.Find(obj.Id()))
        if (system) system->loops = bLoop;
}

void EffectPool::RemoveParticles(const ObjectPtr& obj) {
    if (!instance) return;

    // A record that waits in an idle list stays there until Alloc finds its object destroyed and
    // skips it.
    instance->particles.Remove(obj.Id());
    instance->loadedObj.Remove(obj.Id());
}

void EffectPool::Frame() {
    const float now = Time::Now();
    // Due effects are collected first, because Release removes entries from the very containers
    // that these loops walk.
    freed.clear();
    for (const auto& [effect, dueTime] : delayFree)
        if (dueTime <= now) freed.push_back(effect);
    for (const auto& [name, live] : hitEffs)
        for (const HitEff& hit : live)
            if (hit.dueTime <= now) freed.push_back(hit.obj);

    for (const ObjectPtr& effect : freed) Release(effect);
}

// Hit effects

void EffectPool::AddHitEffQueue(std::string_view effectName, Vec3 spawnPosition, Rotation spawnRotation, Vec3 forward,
                                BulletBaseInfo* baseInfo, const Ref<SchoolBaseController>& target) {
    if (!instance) return;

    const Ref<SchoolBaseController> followed = baseInfo && baseInfo->IsEffectTrack() ? target : nullptr;
    if (!GameQualityManager::IsPerformancePriority()) {
        ShowHit(effectName, spawnPosition, spawnRotation, forward, followed);
        return;
    }

    auto& queue = instance->HitEffQueue;
    queue.resize(MaxQueuedHits);
    // In a full queue the oldest request moves to the last slot and is overwritten there: after
    // hits 1 to 25, the slots hold 6 to 25 in order.
    if (instance->queuedHits == MaxQueuedHits)
        std::ranges::rotate(queue, queue.begin() + 1); // the oldest gives way
    else
        ++instance->queuedHits;

    HitRequest& request = queue[instance->queuedHits - 1];
    request.effectName = effectName;
    request.position = spawnPosition;
    request.rotation = spawnRotation;
    request.forward = forward;
    request.followed = followed;
}

void EffectPool::LateFrame() {
    for (std::size_t i = 0; i < queuedHits; ++i) {
        const HitRequest& request = HitEffQueue[i];
        ShowHit(request.effectName, request.position, request.rotation, request.forward, request.followed);
    }
    queuedHits = 0;
}

void EffectPool::ShowHit(std::string_view effectName, Vec3 position, Rotation rotation, Vec3 forward,
                         const Ref<SchoolBaseController>& followed) {
    const ObjectPtr effect = SpawnHitEff(effectName, position, rotation);
    if (!effect) return;

    // A queued unit can be gone by the end of the frame; its hit is then shown without tracking.
    if (followed) {
        const ObjectPtr& unit = followed->Object();
        TrackTransform::SetParticleTrack(effect, unit, position - unit->Position(), PoolType::Effect, {}, forward);
    }
    HitEffFree(effectName, effect, HitEffectSeconds);
}

Ref<SceneObject> EffectPool::SpawnHitEff(std::string_view name, Vec3 position, Rotation rotation, bool isOptimize,
                                         float loopDesTime) {
    InitEffectPool();
    const auto* live = instance->hitEffs.Find(name);
    // The limit holds for each name separately. A replay ignores the position, rotation, filter
    // and loop time that were passed.
    if (live && std::ssize(*live) >= GameQualityManager::ActiveHitEffectLimit()) return instance->HitEffReplay(name);

    return instance->SpawnPool(name, position, rotation, loopDesTime, isOptimize);
}

Ref<SceneObject> EffectPool::HitEffReplay(std::string_view key) {
    auto* live = hitEffs.Find(key);
    if (!live || live->empty()) return {};

    const ObjectPtr oldest = live->front().obj;
    // The entry leaves the list, so the caller has to register the effect again with HitEffFree,
    // as ShowHit does, or it has no due time as a hit.
    live->erase(live->begin());
    if (!oldest) return {};

    oldest->SetActive(false);
    oldest->SetActive(true);
    return oldest;
}

void EffectPool::HitEffFree(std::string_view effectName, const ObjectPtr& eff, float time) {
    if (instance) EntryOf(instance->hitEffs, effectName).push_back({eff, Time::Now() + time});
}

int EffectPool::GetCurrHitEffCount() {
    if (!instance) return 0;

    int count = 0;
    for (const auto& [name, live] : instance->hitEffs) count += static_cast<int>(live.size());
    return count;
}
} // namespace Game
