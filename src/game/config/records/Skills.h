#pragma once
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include "game/config/records/TextMap.h"
#include "game/config/records/Types.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
// Skill/FightSkill.txt
struct FightSkillBaseInfo {
    int SkillId = 0;
    emSkillValidType ValidType{};
    std::string BuffIcon, Icon, ClassName;
    int StateEffID = 0;
    emSkillGenre SkillGenre{};
    emSkillType SkillType{};
    std::vector<int> EelemtType;
    emSkillShowType SkillShowType{};
    emDamageAnim DamageAnim{};
    emSkillSourceType SourceType{};
    std::string AnimStateName;
    int ChildID = 0;
    std::string Relation;
    int SkillEnergy = 0;
    std::vector<int> CD;
    int UseCount = 1;
    std::vector<int> CastDistance;
    int CameraShakeId = 0, FakeMotionID = 0;
    std::string CastSound, HeadImage, CastFloatingMsg, HitFloatingMsg, CutInImg, RemoveFloating;
    HUDFloatType FloatType{};
    int IsSkillFloat = 0;
    std::string ExtParam;
    DESCRIBE(FightSkillBaseInfo, (), SkillId, ValidType, BuffIcon, Icon, ClassName, StateEffID, SkillGenre, SkillType,
             EelemtType, SkillShowType, DamageAnim, SourceType, AnimStateName, ChildID, Relation, SkillEnergy, CD,
             UseCount, CastDistance, CameraShakeId, FakeMotionID, CastSound, HeadImage, CastFloatingMsg, HitFloatingMsg,
             CutInImg, RemoveFloating, FloatType, IsSkillFloat, ExtParam)

    // Made from the columns Relation and ExtParam, and from the groups that name the skill.
    std::vector<bool> RelationList;
    TextMap DicExtParam;
    std::vector<int> EnhanceGroup;

    // Returns the row that StateEffID names; null if it names none.
    std::shared_ptr<struct StateEffect> stateEffectInf();
    // Both return the path of the skill's effect, the second for a number of stacks; empty if there is none.
    std::string StateEff();
    std::string GetStateEffLevel(int level);

  private:
    std::shared_ptr<StateEffect> stateEffect; // once found
};

// Skill/Group.txt by Id
struct FightSkillGroupInfo {
    int Id = 0;
    std::vector<int> Skills;
    DESCRIBE(FightSkillGroupInfo, (), Id, Skills)
};

// Skill/AutoSkill.txt
struct AutoSkillBaseInfo {
    int AutoId = 0;
    emAutoSKillType AutoType{};
    int CastSkillId = 0;
    std::vector<int> CastPercent, MinPerCastTime, MaxCastCount, RefreshCountTime, SourceSkillId, NotSourceSkillId;
    bool SourceWeaponPassiveSkill = false, SourceWeaponMainSkill = false, SourceTacticalSkll = false;
    bool SourcePassiveSkill = false, GlobalCD = false;
    emSkillGenre SourceSkillGenre{};
    std::vector<int> ExtParam1, ExtParam2, ExtParam3;
    DESCRIBE(AutoSkillBaseInfo, (), AutoId, AutoType, CastSkillId, CastPercent, MinPerCastTime, MaxCastCount,
             RefreshCountTime, SourceSkillId, NotSourceSkillId, SourceWeaponPassiveSkill, SourceWeaponMainSkill,
             SourceTacticalSkll, SourcePassiveSkill, GlobalCD, SourceSkillGenre, ExtParam1, ExtParam2, ExtParam3)
};

// Skill/Blink.txt by Id
struct BlinkBaseInfo {
    int Id = 0, Angle = 0;
    float Distance = 0, MinDis = 0;
    bool IsHoming = false;
    std::vector<int> HomingAngles;
    std::string StartEff;
    std::vector<int> StartSkill;
    std::string EndEff;
    DESCRIBE(BlinkBaseInfo, (), Id, Angle, Distance, MinDis, IsHoming, HomingAngles, StartEff, StartSkill, EndEff)
};

// Skill/Move.txt by Id
struct MoveBaseInfo {
    int Id = 0, Type = 0;
    float Speed = 0, Time = 0;
    int SpeedType = 0;
    bool IgnoreMonsterCollider = false;
    float CheckRange = 0;
    std::vector<int> ExtParam1;
    DESCRIBE(MoveBaseInfo, (), Id, Type, Speed, Time, SpeedType, IgnoreMonsterCollider, CheckRange, ExtParam1)

    // Returns the row without ExtParam1.
    MoveBaseInfo Copy() const { return {Id, Type, Speed, Time, SpeedType, IgnoreMonsterCollider, CheckRange, {}}; }
};

// Skill/RangeDamage.txt
struct RangeDamageBaseInfo {
    int Id = 0;
    bool IsMelee = false, NotPiercing = false;
    emRangeDamageType Type{};
    std::vector<int> Distance, Range;
    std::string PositionEff, HitEff, HitAudio;
    int SpawnPointIndex = 0;
    bool UseSocketRot = false, UseParentRot = false;
    std::vector<float> EffectOffset;
    float Duration = 0;
    DESCRIBE(RangeDamageBaseInfo, (), Id, IsMelee, NotPiercing, Type, Distance, Range, PositionEff, HitEff, HitAudio,
             SpawnPointIndex, UseSocketRot, UseParentRot, EffectOffset, Duration)
};

// Skill/StateEff.txt
struct StateEffect {
    int StateEffID = 0;
    std::string StateEff;
    float EffPos = 0;
    std::string EffSocket;
    bool LockRotation = false;
    float DelayDestroyTime = 0;
    std::vector<float> EffRotation;
    int DontHide = 0, Replay = 0;
    std::string Audio0, Audio1, Audio2, Audio3, Audio4, SceneTriggerAudio, StateEffList;
    DESCRIBE(StateEffect, (), StateEffID, StateEff, EffPos, EffSocket, LockRotation, DelayDestroyTime, EffRotation,
             DontHide, Replay, Audio0, Audio1, Audio2, Audio3, Audio4, SceneTriggerAudio, StateEffList)

    struct Effect {
        int Level = 0;
        std::string Path;
    };

    // Returns the hit sound for a body of that material.
    const std::string& GetAudio(EPawnMeshMaterialType type) const;
    // Returns the effects of StateEffList, which reads "level,path;level,path".
    const std::vector<Effect>& GetEffectList();
    // Returns the path of the last effect whose level is reached; empty if there is none.
    std::string GetEffectByLevel(int level);

  private:
    std::vector<Effect> effects;
};

// Skill/FloatingSizeByWeaponType.txt by WeaponType
struct FloatingSize {
    int WeaponType = 0;
    float SizeScale = 1;
    DESCRIBE(FloatingSize, (), WeaponType, SizeScale)
};

// Skill/SkillEnchant.txt by ID
struct SkillEnchantConfigInfo {
    int ID = 0;
    std::string ClassName;
    DESCRIBE(SkillEnchantConfigInfo, (), ID, ClassName)
};
} // namespace Game

// Skill/FightSkillAim.txt by SkillId
struct SkillAimCfg {
    int SkillId = 0;
    ESkillAimType AimType{};
    std::vector<float> AimArgs;
    bool NotShowRange = false;
    int AutoTarget = 0, AutoTargetRule = 0;
    float moveSeepRate = 1;
    std::vector<float> LockMove = {0};
    int LockRotate = 0;
    float RotateSpeed = 0;
    std::vector<float> ShowWeapon = {0};
    int StartSkillId = 0;
    bool CanNotBeBreak = false, CanBreak = false, Invincible = false, SuperArmor = false;
    std::string AnimtorName;
    int ReplaceSkill = 0;
    std::vector<int> ReplaceTime;
    bool OverCast = false;
    DESCRIBE(SkillAimCfg, (), SkillId, AimType, AimArgs, NotShowRange, AutoTarget, AutoTargetRule, moveSeepRate,
             LockMove, LockRotate, RotateSpeed, ShowWeapon, StartSkillId, CanNotBeBreak, CanBreak, Invincible,
             SuperArmor, AnimtorName, ReplaceSkill, ReplaceTime, OverCast)

    // Returns true if the player aims the skill by dragging its button.
    bool CanDrag() const;
    // Returns the metres to the farthest point of the aim.
    float Radius() const;
    // Returns the reach that automatic control trusts.
    float AutoRadius() const;
    // Returns the ticks for which ReplaceSkill stands in; the last entry serves levels without one.
    int GetReplaceTime(int level) const;
};

// Skill/BulletStorm.txt by Id
struct BulletStormCfg {
    int Id = 0;
    std::string CommName;
    float LifeTime = 0;
    int BulletSkillId = 0;
    std::string WarningEffect, StartEffect, CastEffect;
    float GroupDelay = 0;
    int GroupNum = 0;
    float Radius = 0;
    bool AngleRandom = false;
    int AngleRange = 0, AngleOffset = 0;
    float SelfRotaAngle = 0;
    bool IsRandomRota = false;
    float SelfRotaSpeed = 0, SelfRotaAcc = 0;
    std::string EventCfg, AddArgs;
    bool isBindPosition = false, isBindRotation = false;
    float YOffset = 0;
    bool isBindChildren = false;
    float WarningEffDelay = 0, StartEffDelay = 0, CastEffDelay = 0;
    BsBindChildRotaType BindChilRotaType{};
    bool isKeepOnDeath = false, isCastEffMove = false;
    Engine::Vec2 PosOffset;
    DESCRIBE(BulletStormCfg, (), Id, CommName, LifeTime, BulletSkillId, WarningEffect, StartEffect, CastEffect,
             GroupDelay, GroupNum, Radius, AngleRandom, AngleRange, AngleOffset, SelfRotaAngle, IsRandomRota,
             SelfRotaSpeed, SelfRotaAcc, EventCfg, AddArgs, isBindPosition, isBindRotation, YOffset, isBindChildren,
             WarningEffDelay, StartEffDelay, CastEffDelay, BindChilRotaType, isKeepOnDeath, isCastEffMove, PosOffset,
             ReadAddArgs, GenAddArgs)

    // Fills the fields from isBindPosition on from AddArgs, which lists them separated by "|": isBindPosition,
    // isBindRotation, YOffset, isBindChildren, StartEffDelay, CastEffDelay, BindChilRotaType, isKeepOnDeath,
    // isCastEffMove, PosOffset x and y, WarningEffDelay. Throws Engine::Error at a number that cannot be read.
    void ReadAddArgs();
    // The inverse, for authoring tools. It also stores the result in AddArgs.
    const std::string& GenAddArgs();
};

namespace Game {
class CharacterCard;
}

// Feature/CutInExpression.txt
struct CutInExpression {
    int Genre = 0, Detail = 0, Particular = 0, Level = 0;
    Engine::Vec2 ImgPos, ImgSize;
    bool ImgOerturn = false;
    std::string FrameAnimName;

    // Returns the first row of the card's template, or null.
    static std::shared_ptr<CutInExpression> GetConfig(const Game::CharacterCard& card);

    DESCRIBE(CutInExpression, (), Genre, Detail, Particular, Level, ImgPos, ImgSize, ImgOerturn, FrameAnimName)
};

namespace Game {
struct SkillEffectFilterConfig {
    int GameQuality = 0;
    std::string NoOptimizeEffName, OnlineFilterEffName;
    int SingleEffMaxCount = 0, OnlineEffMaxCount = 0;
    DESCRIBE(SkillEffectFilterConfig, (), GameQuality, NoOptimizeEffName, OnlineFilterEffName, SingleEffMaxCount,
             OnlineEffMaxCount)
};

struct SkillEffPreloadLevelEffs {
    int MapId = 0;
    std::string EffPath;
    DESCRIBE(SkillEffPreloadLevelEffs, (), MapId, EffPath)
};

// What lessens breaks or damage for a while.
struct ResistanceInfo {
    bool BreakReduce = false, DamageReduce = false;
    float Duration = 0, Rate = 0;
    int Count = 0;
    DESCRIBE(ResistanceInfo, (), BreakReduce, DamageReduce, Duration, Rate, Count)
};

// What a unit's skill makes of each stack of a buff on it, in thousandths.
struct ChangeDamageBySelfBuffInfo {
    int skillId = 0, buffId = 0, addAtk = 0, minusDamage = 0, minusDamage_max = 0;
    DESCRIBE(ChangeDamageBySelfBuffInfo, (), skillId, buffId, addAtk, minusDamage, minusDamage_max)
};
} // namespace Game
