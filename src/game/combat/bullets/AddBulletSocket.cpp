/*
 * Lends a unit an extra bullet spawn point while an effect is attached to it. The static entry
 * points search the effect's tree for sockets. DoAdd enters the socket in the unit's table under
 * its number and subscribes to the unit's bullet event, and DoRemove undoes both. While
 * subscribed, a shot from that number plays the muzzle effect from the pool.
 */
#include "game/combat/bullets/AddBulletSocket.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/effects/EffectPool.h"
#include "game/ui/widgets/followers/TrackTransform.h"

using Engine::Time;
using Engine::Vec3;
using Game::EffectPool;

REGISTER(AddBulletSocket)

namespace {
constexpr float FireEffectSeconds = 2;
constexpr float SearchIntervalSeconds = 0.2f;
} // namespace

void AddBulletSocket::OnAddEffect(const UnitRef& ctr, const ObjectRef& effObj) {
    if (!ctr || !effObj) return;
    for (const auto& socket : effObj->AllBelow<AddBulletSocket>()) socket->DoAdd(ctr);
}

void AddBulletSocket::OnRemoveEff(const UnitRef& ctr, const ObjectRef& effObj) {
    if (!ctr || !effObj) return;
    // Inactive sockets count here, because one that was switched off after it was added would
    // otherwise stay in the unit's table and on its event.
    for (const auto& socket : effObj->AllBelow<AddBulletSocket>(Engine::Include::Inactive)) socket->DoRemove();
}

void AddBulletSocket::DoAdd(const UnitRef& ctr) {
    // A repeated add is skipped only while the table still holds this socket. If another one has
    // taken the number since, the add goes through and takes it back.
    if (!ctr || (ctr == mCtr && IsSpawnPoint())) return;

    // Lets go of the previous unit, and keeps the handler from being subscribed twice when the
    // same unit is added again.
    DoRemove();
    mCtr = ctr;
    mCtr->DicSpawnBulletPoint[Idex] = Socket;
    mCtr->OnSpawnBullet.Add(this, &AddBulletSocket::OnSpawnBullet);
}

void AddBulletSocket::DoRemove() {
    if (!mCtr) return;

    // Another socket may have replaced this one under the same number, and its entry has to stay.
    if (IsSpawnPoint()) mCtr->DicSpawnBulletPoint.erase(Idex);
    mCtr->OnSpawnBullet.Remove(this, &AddBulletSocket::OnSpawnBullet);
    mCtr = nullptr;
}

bool AddBulletSocket::IsSpawnPoint() const {
    // Dereferences the unit, so callers check first that there is one.
    const auto point = mCtr->DicSpawnBulletPoint.find(Idex);
    return point != mCtr->DicSpawnBulletPoint.end() && point->second == Socket;
}

void AddBulletSocket::OnSpawnBullet(int nSocketId) {
    if (nSocketId != Idex || !mCtr || !Socket || FireEffPath.empty()) return;

    const Engine::Rotation rotation = EffUseCtrRotation ? mCtr->Object()->Rotation() : Socket->Rotation();
    const auto effect = EffectPool::Spawn(FireEffPath, Socket->Position(), rotation);
    if (!effect) return;

    if (EffBindSocet) {
        TrackTransform::SetParticleTrack(effect, Socket, /*offsetVect=*/{}, PoolType::Effect, /*parentHiden=*/{},
                                         /*forward=*/{}, /*isLockRotate=*/true);
    }
    EffectPool::Free(effect, FireEffectSeconds);
}

void AddBulletSocket::Frame() {
    if (Face2TargetRadius <= 0 || Time::Now() - lastFindTime < SearchIntervalSeconds) return;

    lastFindTime = Time::Now();
    if (mCtr) Object()->SetForward(NearestEnemyPosition() - Object()->Position());
}

Vec3 AddBulletSocket::NearestEnemyPosition() const {
    const Vec3 own = mCtr->Object()->Position();
    const auto& enemies = mCtr->FindPawnBySphere(Object()->Position(), Face2TargetRadius, emCharacterRelation::Enemy,
                                                 /*deathCanFind=*/true);
    // The search is centred on this object, but the ranking goes by the distance from the unit.
    const auto distance = [&](const UnitRef& enemy) { return Distance(own, enemy->Object()->Position()); };
    const auto nearest = std::ranges::min_element(enemies, {}, distance);
    return nearest == enemies.end() ? own : (*nearest)->Object()->Position();
}
