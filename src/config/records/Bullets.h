/*
 * Holds plain records for bombing, bullets and bullet effects, each with a DESCRIBE list that
 * makes its members known to reflection. Code such as ConverUtils::SetFields can then fill a
 * record by member name, with the member's type deciding how the text is read. A new member
 * therefore has to go into the DESCRIBE list too.
 */
#pragma once
#include "config/records/Types.h"
#include "engine/reflect/Describe.h"
#include <string>
#include <vector>

namespace Game {
// Skill/Bombing.txt
struct BombingBaseInfo {
    int Id = 0;
    bool IsMelee = false;
    float Range = 0, Range2 = 0;
    int BombRule = 0;
    std::vector<int> BombSkill;
    // The member has the same name as its type, so further down in this struct the plain name
    // means the member. The braces start it at the enum's zero value.
    CastType CastType{};
    int MinBombNum = 0, MaxBombNum = 0;
    // As a list of strings this is split at \"|\" by ConverUtils, while the lists of ints beside
    // it are split at commas.
    std::vector<std::string> CustomPos;
    int TimeInterval = 0;
    bool TargetOnly = false, AddTargetPos = false;
    int CheckSpecialState = 0, SpecialStateID = 0;
    std::vector<int> BuffID;
    std::string CustomCoordinate;
    DESCRIBE(BombingBaseInfo, (), Id, IsMelee, Range, Range2, BombRule, BombSkill, CastType, MinBombNum, MaxBombNum,
             CustomPos, TimeInterval, TargetOnly, AddTargetPos, CheckSpecialState, SpecialStateID, BuffID,
             CustomCoordinate)
};

// Skill/Bullet.txt
struct BulletBaseInfo {
    int Id = 0;
    float LifeTime = 0, AngleOffset = 0;
    int SpawnPointIndex = 0;
    // Starts as Line by name, so the default holds whatever number that enumerator has.
    emBulletMoveType MoveType = emBulletMoveType::Line;
    std::vector<float> MoveParams, HomingParams;
    std::vector<int> BindStorm, CarrySkill, DestroySkill;
    bool NeedHitSomethings = false;
    int BulletEffIndex = 0;
    // Starts at 0, not 1, so a record whose scale is never set doesn't have a neutral factor.
    float Scale = 0;
    bool UseSocketRot = false, IgnoreY = false, UseParentRot = false, UseBombingPos = false, DestroyByDie = false;
    int NotSetLandingPos = 0, AmountLimit = 0;
    std::string CustomTrack;
    DESCRIBE(BulletBaseInfo, (), Id, LifeTime, AngleOffset, SpawnPointIndex, MoveType, MoveParams, HomingParams,
             BindStorm, CarrySkill, DestroySkill, NeedHitSomethings, BulletEffIndex, Scale, UseSocketRot, IgnoreY,
             UseParentRot, UseBombingPos, DestroyByDie, NotSetLandingPos, AmountLimit, CustomTrack)
};

// Skill/BulletEff.txt
struct BulletEffectInfo {
    int Id = 0;
    std::string BulletPath, BulletStaticMeshPath, BulletSmokePath;
    float DelayDestroyTime = 0;
    bool EffTrack = false;
    std::string Effect0, Effect1, Effect2, Effect3, Effect4, Audio0, Audio1, Audio2, Audio3, Audio4, CreateSound;
    std::string SceneTriggerAudio, SceneTriggerEffect;
    DESCRIBE(BulletEffectInfo, (), Id, BulletPath, BulletStaticMeshPath, BulletSmokePath, DelayDestroyTime, EffTrack,
             Effect0, Effect1, Effect2, Effect3, Effect4, Audio0, Audio1, Audio2, Audio3, Audio4, CreateSound,
             SceneTriggerAudio, SceneTriggerEffect)
};
} // namespace Game
