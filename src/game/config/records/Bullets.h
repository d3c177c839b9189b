#pragma once
#include "engine/reflect/Describe.h"
#include "game/config/records/Types.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Game {
class DamageCompent;

// Skill/Bombing.txt by Id
struct BombingBaseInfo {
    int Id = 0;
    bool IsMelee = false;
    float Range = 0, Range2 = 0; // metres around the impact
    int BombRule = 0;
    std::vector<int> BombSkill;
    Game::CastType CastType{};
    int MinBombNum = 0, MaxBombNum = 0;
    std::vector<std::string> CustomPos; // files below Skill/Bombing/
    int TimeInterval = 0;               // between two bombs, in ticks
    bool TargetOnly = false, AddTargetPos = false;
    int CheckSpecialState = 0, SpecialStateID = 0;
    std::vector<int> BuffID;
    std::string CustomCoordinate;
    DESCRIBE(BombingBaseInfo, (), Id, IsMelee, Range, Range2, BombRule, BombSkill, CastType, MinBombNum, MaxBombNum,
             CustomPos, TimeInterval, TargetOnly, AddTargetPos, CheckSpecialState, SpecialStateID, BuffID,
             CustomCoordinate, CanBombing, GetCustomCoordinate)

    // Whether the target's states and buffs let it be struck.
    bool CanBombing(const DamageCompent& com) const;
    // Fixed targets: pairs of x and z.
    const std::vector<std::vector<float>>& GetCustomCoordinate();

  private:
    std::vector<std::vector<float>> coordinates;
};

// One bomb of a pattern, off the impact point.
struct BombingCustomPosInfo {
    float nX = 0, nY = 0;    // in units of the bombing's range
    float relativeangle = 0; // -1 leaves the offset as it is; otherwise it turns with the caster
    float relativeforward = 0;
    DESCRIBE(BombingCustomPosInfo, (), nX, nY, relativeangle, relativeforward)
};

// A point of a bullet's own track: Skill/BulletTrack/NAME.txt
struct CustomBulletMove {
    float nX = 0, nY = 0;
    DESCRIBE(CustomBulletMove, (), nX, nY)
};

// Skill/BulletEff.txt by Id
struct BulletEffectInfo {
    int Id = 0;
    std::string BulletPath, BulletStaticMeshPath, BulletSmokePath;
    float DelayDestroyTime = 0;
    bool EffTrack = false;
    std::string Effect0, Effect1, Effect2, Effect3, Effect4, Audio0, Audio1, Audio2, Audio3, Audio4, CreateSound;
    std::string SceneTriggerAudio, SceneTriggerEffect;
    DESCRIBE(BulletEffectInfo, (), Id, BulletPath, BulletStaticMeshPath, BulletSmokePath, DelayDestroyTime, EffTrack,
             Effect0, Effect1, Effect2, Effect3, Effect4, Audio0, Audio1, Audio2, Audio3, Audio4, CreateSound,
             SceneTriggerAudio, SceneTriggerEffect, GetEffect, GetAudio)

    // By the surface that was hit.
    const std::string& GetEffect(EPawnMeshMaterialType type) const;
    const std::string& GetAudio(EPawnMeshMaterialType type) const;
};

// Skill/Bullet.txt by Id
struct BulletBaseInfo {
    int Id = 0;
    float LifeTime = 0, AngleOffset = 0;
    int SpawnPointIndex = 0;
    emBulletMoveType MoveType = emBulletMoveType::Line;
    std::vector<float> MoveParams, HomingParams;
    std::vector<int> BindStorm, CarrySkill, DestroySkill;
    bool NeedHitSomethings = false;
    int BulletEffIndex = 0;
    float Scale = 0;
    bool UseSocketRot = false, IgnoreY = false, UseParentRot = false, UseBombingPos = false, DestroyByDie = false;
    int NotSetLandingPos = 0, AmountLimit = 0;
    std::string CustomTrack;

    DESCRIBE_CLASS(BulletBaseInfo, ()) {
        MEMBERS(BulletBaseInfo, Id, LifeTime, AngleOffset, SpawnPointIndex, MoveType, MoveParams, HomingParams,
                BindStorm, CarrySkill, DestroySkill, NeedHitSomethings, BulletEffIndex, Scale, UseSocketRot, IgnoreY,
                UseParentRot, UseBombingPos, DestroyByDie, NotSetLandingPos, AmountLimit, CustomTrack, IsEffectTrack,
                GEtHitEffectName, GEtHitAudioName)
        d.Property("effInfo", &BulletBaseInfo::effInfo);
        d.Property("BulletPath", &BulletBaseInfo::BulletPath);
        d.Property("BulletStaticMeshPath", &BulletBaseInfo::BulletStaticMeshPath);
        d.Property("BulletSmokePath", &BulletBaseInfo::BulletSmokePath);
        d.Property("DelayDestroyTime", &BulletBaseInfo::DelayDestroyTime);
    }

    // The row BulletEffIndex. Without one, what follows returns empty texts, false and 0.
    std::shared_ptr<BulletEffectInfo> effInfo();
    // Template paths.
    const std::string& BulletPath();
    const std::string& BulletStaticMeshPath();
    const std::string& BulletSmokePath();
    const std::string& GEtHitEffectName(EPawnMeshMaterialType type);
    const std::string& GEtHitAudioName(EPawnMeshMaterialType type);
    bool IsEffectTrack();
    float DelayDestroyTime(); // seconds

  private:
    // Returns the effect row with full prefab paths, or an empty row. It is kept, since every shot and hit asks.
    const BulletEffectInfo& Resolved();

    std::shared_ptr<BulletEffectInfo> effect; // once found
    std::optional<BulletEffectInfo> resolved;
};
} // namespace Game
