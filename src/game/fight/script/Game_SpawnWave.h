#pragma once
#include "game/fight/level/SpawnParams.h"
#include "game/fight/script/Game_Base.h"

// What the offline and the online spawn action share: monsters of one template come at birth points, one after another,
// and the action finishes when all are there. The wave goes on when the state is left.
class Game_SpawnWave : public Game_Base {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    // Returns the size of the wave.
    int GetSpawnEnemyCount() const;

    AIData::FSpawnEnemyParam enemyParams;
    ObjectParameter bornPostions; // its children, or itself
    int enemyCount = 0;           // 0 or below: one for each point
    float internalTime = 0.33f;   // seconds between two monsters; below 0 all come at once
    Engine::Bindable<std::string> BatchID;
    bool bRandSpawnActor = false; // draws the points, each once while enough remain
    bool lookAtPlayer = false;
    bool isDelChain = false;

    // These three count only offline.
    Engine::Bindable<int> SameExistEnemyCount = 0; // the wave halts while fewer than these have come
    Engine::Bindable<std::string> charTag;
    bool registerCharTagToCG = false; // cut-scenes find the monster under `charTag`

    // The birth effect.
    Engine::Bindable<std::string> EffectPath;
    Engine::Bindable<float> DelayShowEffTime = 0.0f;
    Engine::Bindable<float> DestoryEffTime = 2.0f; // 0 or below: it stays

    DESCRIBE(Game_SpawnWave, (Game_Base), EffectPath, DelayShowEffTime, DestoryEffTime, BatchID, bornPostions,
             enemyCount, internalTime, bRandSpawnActor, enemyParams, SameExistEnemyCount, isDelChain, lookAtPlayer,
             charTag, registerCharTagToCG, GetSpawnEnemyCount)

  protected:
    static constexpr std::uint16_t NextServerIndex = 1; // as GameMode::SpawnEnemy's `dmgIndex`

    // Returns the point for the monster after `spawnedCount` others, or null if none is left.
    ObjectRef NextBirthPoint();
    // Shows the birth effect after its delay, if there is one.
    void ScheduleBirthEffect(const ObjectRef& bornPlace, float scale);
    // Switches the new monster's chain, and turns it to a point if one is given.
    void SetUpMonster(const ObjectRef& monster, std::optional<Engine::Vec3> lookAt) const;

    int spawnedCount = 0;
    std::vector<ObjectRef> enemyLocation;

  private:
    void SpawnBronEff(const ObjectRef& bornPlace, float scale) const;
};
