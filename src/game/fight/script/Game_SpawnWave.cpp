/*
 * Holds the steps that the spawn actions share: the size of a wave, the choice of the next birth
 * point, and the birth effect. NextBirthPoint works on `enemyLocation` and `spawnedCount`, which
 * the deriving action must fill and count up, as nothing here does so. The effect runs on timers
 * of its own, apart from the monster's birth.
 */
#include "game/fight/script/Game_SpawnWave.h"
#include "core/Random.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "game/assets/AssetCache.h"
#include "game/combat/units/SchoolChain2.h"

using namespace Engine;
using namespace Game;
REGISTER(Game_SpawnWave)

int Game_SpawnWave::GetSpawnEnemyCount() const {
    if (enemyCount > 0) return enemyCount;
    // A parent with three children gives 3; one without children is itself the point and gives 1.
    return bornPostions.Get() ? std::max(bornPostions.Get()->ChildCount(), 1) : 1;
}

Ref<SceneObject> Game_SpawnWave::NextBirthPoint() {
    const int points = static_cast<int>(enemyLocation.size());
    if (points == 0) return nullptr;
    // With 3 points the first three monsters take them in order, and later ones get a random
    // point.
    const int index = spawnedCount < points ? spawnedCount : GetRandom().Range(0, points);
    // A point is drawn and removed only while the points suffice for the monsters still to come.
    // With 3 points and 5 monsters the first two go by index, and the last three draw a point
    // each.
    if (!bRandSpawnActor || points < GetSpawnEnemyCount() - spawnedCount) return enemyLocation[index];

    const auto drawn = enemyLocation.begin() + GetRandom().Range(0, points);
    const ObjectRef place = *drawn;
    enemyLocation.erase(drawn);
    return place;
}

void Game_SpawnWave::SetUpMonster(const ObjectRef& monster, std::optional<Vec3> lookAt) const {
    if (const auto chain = monster->Get<SchoolChain2>()) chain->SetEnabled(!isDelChain);
    if (lookAt) monster->LookAt({lookAt->x, monster->Position().y, lookAt->z});
}

void Game_SpawnWave::ScheduleBirthEffect(const ObjectRef& bornPlace, float scale) {
    if (EffectPath.Get().empty()) return;
    Timer::Add(DelayShowEffTime.Get(), {this, [this, bornPlace, scale] { SpawnBronEff(bornPlace, scale); }});
}

void Game_SpawnWave::SpawnBronEff(const ObjectRef& bornPlace, float scale) const {
    const auto effect =
        AssetCache::Alloc(EffectPath.Get(), AssetType::Effect, bornPlace->Position(), Rotation::Identity);
    if (!effect) return;

    effect->SetParent(bornPlace);
    if (scale != 1) effect->SetLocalScale(Vec3::One * scale);
    if (DestoryEffTime.Get() > 0) Timer::Add(DestoryEffTime.Get(), [effect] { AssetCache::Free(effect); });
}
