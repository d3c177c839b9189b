#pragma once
#include "core/SimpleDictionary.h"
#include "engine/routine/Event.h"
#include "engine/scene/SceneObject.h"
#include "game/config/records/Types.h"
#include <memory>
#include <string>
#include <vector>

class SchoolBaseController;

namespace Engine {
class ParticleSystem;
} // namespace Engine

namespace Game {
struct BulletBaseInfo;

// Puts short-lived visual effects into the scene and takes them out again:
//
//     auto spark = EffectPool::Spawn("Particle/Hit", position, rotation);
//     EffectPool::Free(spark, /*delayTime=*/1);
//
// Idle instances wait inactive in the AssetCache. Those that the map preloads wait in the pool's own store instead,
// active but out of sight, so that handing them out costs no activation. There is one global pool in a scene, made on
// first use, and one below it for each kind of bullet movement. All times are seconds of game time.
class EffectPool : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Vec3 = Engine::Vec3;
    using Rotation = Engine::Rotation;

    static constexpr Vec3 resetPos{-10000, -10000, -10000}; // where idle instances are parked

    static Engine::Ref<EffectPool> instance;
    static Engine::Event<void(const std::string&, const ObjectPtr&)> EventEffectPoolSpawn; // path and instance

    static void InitEffectPool();

    // Forgets the pools of the bullet kinds; their objects end with the scene.
    static void DestroyAll();

    // Returns an instance of the prefab, or null. With `isOptimize` the skill-effect filter may refuse it. A
    // `loopDesTime` above 0 makes its particle systems loop.
    static ObjectPtr Spawn(std::string_view name, Vec3 position, Rotation rotation, bool isOptimize = true,
                           float loopDesTime = 0);
    static ObjectPtr SpawnBullet(emBulletMoveType moveType, std::string_view name, Vec3 position, Rotation rotation,
                                 bool isOptimize = true, float loopDesTime = 0);

    // Takes an instance back after `delayTime`; or ends its particle loops and takes it back after `loopDesTime`; or,
    // with neither, at once. Freeing an idle instance or a foreign object does nothing.
    static void Free(const ObjectPtr& obj, float delayTime = 0, float loopDesTime = 0);
    static void FreeBullet(const ObjectPtr& obj, emBulletMoveType moveType, float delayTime = 0, float loopDesTime = 0);

    // Frees an instance when its particles have played out, after 2 seconds at the latest.
    static void AutoFree(const ObjectPtr& obj);

    // Moves an instance below the pool, where it outlives its former parent, and frees it after the delay.
    static void PutAndDelayFree(const ObjectPtr& obj, float delayFreeTime);
    static void CancelFree(const ObjectPtr& obj);

    // Forgets what is cached about an instance that is about to be destroyed.
    static void RemoveParticles(const ObjectPtr& obj);

    // Returns true if the object is a pooled instance, whether it is in use or idle.
    static bool IsSpawned(const ObjectPtr& obj);

    // Keeps every effect in the pool's own store, and reports the crowded ones when the scene ends.
    static void OpenStatisticsMode();

    // Shows the hit effect of a bullet for a second: at once, or after the frame at the low quality levels.
    static void AddHitEffQueue(std::string_view effectName, Vec3 spawnPosition, Rotation spawnRotation, Vec3 forward,
                               BulletBaseInfo* baseInfo, const Engine::Ref<SchoolBaseController>& target);

    // Like Spawn, but restarts the oldest live hit effect of the name where it stands once there are too many.
    static ObjectPtr SpawnHitEff(std::string_view name, Vec3 position, Rotation rotation, bool isOptimize = true,
                                 float loopDesTime = 0);

    // Counts an instance as a live hit effect of the name, and frees it after `time`.
    static void HitEffFree(std::string_view effectName, const ObjectPtr& eff, float time);
    static int GetCurrHitEffCount();

    // The same on one particular pool.
    ObjectPtr SpawnPool(std::string_view name, Vec3 position, Rotation rotation, float loopDesTime, bool isOptimize);
    void FreePool(const ObjectPtr& ins, float delayTime, float loopDesTime);
    ObjectPtr HitEffReplay(std::string_view key);
    void RemoveFromDic(const ObjectPtr& ins);

    void Frame() override;
    void LateFrame() override;
    void Destroyed() override;

    DESCRIBE_CLASS(EffectPool, (Engine::Component)) {
        MEMBERS(EffectPool, instance, EventEffectPoolSpawn, InitEffectPool, DestroyAll, AutoFree, PutAndDelayFree,
                CancelFree, RemoveParticles, IsSpawned, OpenStatisticsMode, AddHitEffQueue, HitEffFree,
                GetCurrHitEffCount, SpawnPool, FreePool, HitEffReplay, RemoveFromDic)
        d.Member("Spawn", &EffectPool::Spawn, Engine::Defaults(true, 0.0f));
        d.Member("SpawnBullet", &EffectPool::SpawnBullet, Engine::Defaults(true, 0.0f));
        d.Member("SpawnHitEff", &EffectPool::SpawnHitEff, Engine::Defaults(true, 0.0f));
        d.Member("Free", &EffectPool::Free, Engine::Defaults(0.0f, 0.0f));
        d.Member("FreeBullet", &EffectPool::FreeBullet, Engine::Defaults(0.0f, 0.0f));
    }

  private:
    using ParticleSystems = std::vector<Engine::Ref<Engine::ParticleSystem>>;

    // An instance of the own store, with the components that are stopped and restarted by hand.
    struct CacheObj;

    // The two long forms of an effect's name, made once.
    struct Paths {
        std::string withEnding;
        std::string full;
    };

    struct HitEff {
        ObjectPtr obj;
        float dueTime = 0;
    };

    struct HitRequest {
        std::string effectName;
        Vec3 position;
        Rotation rotation;
        Vec3 forward;
        Engine::Ref<SchoolBaseController> followed;
    };

    static EffectPool& BulletPool(emBulletMoveType moveType);
    static void ShowHit(std::string_view effectName, Vec3 position, Rotation rotation, Vec3 forward,
                        const Engine::Ref<SchoolBaseController>& followed);

    // Drops the delayed frees of an instance in every pool, so that none of them takes it from its next user.
    static void DropPendingFrees(const ObjectPtr& ins);

    std::shared_ptr<const Paths> PathsOf(std::string_view name);
    bool KeepsInOwnStore(const std::string& fullPath) const;
    ObjectPtr Alloc(const std::string& fullPath, Vec3 position, Rotation rotation);
    void Release(const ObjectPtr& ins);
    void PutInOwnStore(const ObjectPtr& ins, const std::string& fullPath);
    void loopPs(bool bLoop, const ObjectPtr& obj);

    static SimpleDictionary<emBulletMoveType, Engine::Ref<EffectPool>> bulletPools;

    bool isGlobalPool = false;
    bool StatisticsMode = false;

    SimpleDictionary<std::string, std::shared_ptr<const Paths>> paths;          // by the name that callers use
    SimpleDictionary<std::string, std::vector<std::shared_ptr<CacheObj>>> pool; // by full path, oldest first
    SimpleDictionary<int, std::shared_ptr<CacheObj>> loadedObj;                 // by instance id; the global pool's
    SimpleDictionary<int, ParticleSystems> particles;                           // by instance id
    SimpleDictionary<std::string, float> psInfoCache;                           // AutoFree's delay, by object name

    SimpleDictionary<ObjectPtr, float> delayFree;               // when each is due
    SimpleDictionary<std::string, std::vector<HitEff>> hitEffs; // by name, oldest first
    std::vector<ObjectPtr> freed;                               // due in this frame

    std::vector<HitRequest> HitEffQueue; // entries are reused, so that their names keep their memory
    std::size_t queuedHits = 0;
};
} // namespace Game
