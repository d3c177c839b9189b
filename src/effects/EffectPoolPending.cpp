/*
 * Gives bodies to the functions of the effect pool: spawning, freeing, hit effects, bullets and
 * the pool's own store. Each calls NOT_BUILT with its own name, without the class, and neither
 * reads its arguments nor changes the pool. Those with a result then return an empty value of its
 * type, except BulletPool, which throws. No function here calls another, so they can be replaced
 * one at a time.
 */
#include "effects/EffectPool.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::EffectPool::InitEffectPool() -> void { NOT_BUILT("InitEffectPool"); }

auto Game::EffectPool::DestroyAll() -> void { NOT_BUILT("DestroyAll"); }

auto Game::EffectPool::Spawn(std::basic_string_view<char>, Engine::Vec3, Engine::Rotation, bool, float)
    -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("Spawn");
    // An empty reference, so a caller has to test the result before using the object.
    return {};
}

auto Game::EffectPool::SpawnBullet(emBulletMoveType, std::basic_string_view<char>, Engine::Vec3, Engine::Rotation, bool,
                                   float) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("SpawnBullet");
    // Empty like the result of Spawn, whatever kind of movement is asked for.
    return {};
}

auto Game::EffectPool::Free(const Engine::Ref<Engine::SceneObject>&, float, float) -> void { NOT_BUILT("Free"); }

auto Game::EffectPool::FreeBullet(const Engine::Ref<Engine::SceneObject>&, emBulletMoveType, float, float) -> void {
    NOT_BUILT("FreeBullet");
}

auto Game::EffectPool::AutoFree(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("AutoFree"); }

auto Game::EffectPool::PutAndDelayFree(const Engine::Ref<Engine::SceneObject>&, float) -> void {
    NOT_BUILT("PutAndDelayFree");
}

auto Game::EffectPool::CancelFree(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("CancelFree"); }

auto Game::EffectPool::RemoveParticles(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("RemoveParticles");
}

auto Game::EffectPool::IsSpawned(const Engine::Ref<Engine::SceneObject>&) -> bool {
    NOT_BUILT("IsSpawned");
    // The empty value is false: no object counts as spawned, whichever one is passed.
    return {};
}

auto Game::EffectPool::OpenStatisticsMode() -> void { NOT_BUILT("OpenStatisticsMode"); }

auto Game::EffectPool::AddHitEffQueue(std::basic_string_view<char>, Engine::Vec3, Engine::Rotation, Engine::Vec3,
                                      const Game::BulletBaseInfo*, const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("AddHitEffQueue");
}

auto Game::EffectPool::SpawnHitEff(std::basic_string_view<char>, Engine::Vec3, Engine::Rotation, bool, float)
    -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("SpawnHitEff");
    // The same empty reference as from Spawn; a hit effect needs the same test by its caller.
    return {};
}

auto Game::EffectPool::HitEffFree(std::basic_string_view<char>, const Engine::Ref<Engine::SceneObject>&, float)
    -> void {
    NOT_BUILT("HitEffFree");
}

auto Game::EffectPool::GetCurrHitEffCount() -> int {
    NOT_BUILT("GetCurrHitEffCount");
    // The empty value is 0, so a comparison with a limit above 0 finds room for more.
    return {};
}

auto Game::EffectPool::SpawnPool(std::basic_string_view<char>, Engine::Vec3, Engine::Rotation, float, bool)
    -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("SpawnPool");
    // Empty as well, although the parameters differ from those of Spawn: here the number comes
    // before the flag.
    return {};
}

auto Game::EffectPool::FreePool(const Engine::Ref<Engine::SceneObject>&, float, float) -> void {
    NOT_BUILT("FreePool");
}

auto Game::EffectPool::HitEffReplay(std::basic_string_view<char>) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("HitEffReplay");
    // An empty reference means that there is no effect to play again.
    return {};
}

auto Game::EffectPool::RemoveFromDic(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("RemoveFromDic"); }

auto Game::EffectPool::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::EffectPool::LateFrame() -> void { NOT_BUILT("LateFrame"); }

auto Game::EffectPool::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::EffectPool::BulletPool(emBulletMoveType) -> Game::EffectPool& {
    NOT_BUILT("BulletPool");
    // The function returns a reference, and there is no empty value for one, so it leaves by an
    // exception instead. A caller never gets a pool from it.
    throw std::logic_error("Game::EffectPool::BulletPool is not built");
}

auto Game::EffectPool::ShowHit(std::basic_string_view<char>, Engine::Vec3, Engine::Rotation, Engine::Vec3,
                               const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("ShowHit");
}

auto Game::EffectPool::DropPendingFrees(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("DropPendingFrees");
}

auto Game::EffectPool::PathsOf(std::basic_string_view<char>) -> std::shared_ptr<const Game::EffectPool::Paths> {
    NOT_BUILT("PathsOf");
    // A null pointer, not an empty set of paths: it must be tested before it is dereferenced.
    return {};
}

auto Game::EffectPool::KeepsInOwnStore(const std::string&) const -> bool {
    NOT_BUILT("KeepsInOwnStore");
    // The empty value is false for every name.
    return {};
}

auto Game::EffectPool::Alloc(const std::string&, Engine::Vec3, Engine::Rotation) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("Alloc");
    // Another empty reference; code that places or shows the new object must test it first.
    return {};
}

auto Game::EffectPool::Release(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("Release"); }

auto Game::EffectPool::PutInOwnStore(const Engine::Ref<Engine::SceneObject>&, const std::string&) -> void {
    NOT_BUILT("PutInOwnStore");
}

auto Game::EffectPool::loopPs(bool, const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("loopPs"); }
