#pragma once
#include "engine/math/Vec.h"
#include "game/config/records/Types.h"
#include "game/fight/monsters/AIData.h"
#include <string>
#include <vector>

namespace AIData {
DEFINE_ENUM(emSpawnType, int, Monster, Npc, Destructible)

// What to spawn; see GameMode::SpawnEnemy.
struct FSpawnEnemyParam {
    std::vector<Engine::Vec3> moveCurve; // the monster's custom path
    int Level = 0;
    emSpawnType spawnType = emSpawnType::Monster; // chooses the object's tag
    int enemyID = 1;                              // the monster template
    EEnemyBirthWay birthWay = EEnemyBirthWay::EEBW_Normal;
    FBirthMoveVelocity birthVelocity;
    EAICharType charType = EAICharType::EACT_Normal;
    bool DontDropHE = false; // drops no health or energy packs
    std::string randomSkillIds = "-1";
    int skillTemplateType = 1;
    ECharacterCamp CharacterCamp = ECharacterCamp::None; // None keeps the template's camp
    ECharacterCamp PriorityAttackCamp = ECharacterCamp::ECP_Player;
    std::string priorityAttackBatchId;
    bool bLockPriorityAttackCamp = false;
    bool IsBornedStartAi = true;
    bool IsActiveAttack = true;
    bool IsInitDisableCollision = false;
    bool canConveyor = true;
    bool isAutoAim = true;
    int UiderType = -1; // how the level's guide marks it; below 0 keeps the controller's own
    bool bDropItem = true;
    int dropId = 0;
    int dropCount = 0;
    std::vector<FSpawnEnemyExtParam> extParams;
    float birthEffectDelay = 0; // seconds; the spawn action fills it in

    DESCRIBE(FSpawnEnemyParam, (), moveCurve, Level, spawnType, enemyID, birthWay, birthVelocity, charType, DontDropHE,
             randomSkillIds, skillTemplateType, CharacterCamp, PriorityAttackCamp, priorityAttackBatchId,
             bLockPriorityAttackCamp, IsBornedStartAi, IsActiveAttack, IsInitDisableCollision, canConveyor, isAutoAim,
             UiderType, bDropItem, dropId, dropCount, extParams)
};
} // namespace AIData
