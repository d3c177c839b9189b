#pragma once
#include "engine/reflect/Describe.h"
#include "game/config/records/Types.h"
#include <string>
#include <vector>

class SchoolAIController;

namespace Game {
// Npc/MonsterTemplate.txt
struct MonsterTemplateInfo {
    int ID = 0, StrengthID = 0;
    ECharacterCamp CampType{};
    bool NotNeedCollision = false;
    emMonsterType Type{};
    int AttributeType = 0;
    EPawnMeshMaterialType MeshMaterialType{};
    int MoveSpeed = 0;
    float ModelScale = 0;
    std::vector<int> PassiveSkill;
    std::string PrefabPath, skeletalPath, staticPath, DesSoundID, ComName, Icon;
    std::vector<int> BloodLayers;
    std::string BloodForeName, BloodForeIcon;
    float BloodHeightOffset = 0, sight = 0, activeAIAtk = 0, atkRange = 0;
    std::vector<int> Break;
    float BreakPauseTime = 0, BreakRecoverTime = 0, BreakSafeTime = 0, absoluteSafe = 0, relativeSafe = 0;
    float dangerRange = 0, PropsPickupRange = 0;
    bool CanRolled = false;
    int UiderType = 0, OnlineSpawnType = 0;
    std::vector<float> AimHeightOffset;
    int BirthEff = 0;
    float StateEffectScale = 0;

    float EffectScale() const { return ModelScale; }

    bool IsDestructible() const { return CampType == ECharacterCamp::ECP_Destructible; }

    // Returns the localised name; empty for a monster whose name is "None".
    std::string Name() const;
    std::string Intro() const;
    // Returns the badge of an elite or a boss; empty for other monsters.
    std::string szTypeIcon() const;

    DESCRIBE_CLASS(MonsterTemplateInfo, ()) {
        MEMBERS(MonsterTemplateInfo, ID, StrengthID, CampType, NotNeedCollision, Type, AttributeType, MeshMaterialType,
                MoveSpeed, ModelScale, PassiveSkill, PrefabPath, skeletalPath, staticPath, DesSoundID, ComName, Icon,
                BloodLayers, BloodForeName, BloodForeIcon, BloodHeightOffset, sight, activeAIAtk, atkRange, Break,
                BreakPauseTime, BreakRecoverTime, BreakSafeTime, absoluteSafe, relativeSafe, dangerRange,
                PropsPickupRange, CanRolled, UiderType, OnlineSpawnType, AimHeightOffset, BirthEff, StateEffectScale)
        d.Property("EffectScale", &MonsterTemplateInfo::EffectScale);
        d.Property("IsDestructible", &MonsterTemplateInfo::IsDestructible);
        d.Property("Name", &MonsterTemplateInfo::Name);
        d.Property("Intro", &MonsterTemplateInfo::Intro);
        d.Property("szTypeIcon", &MonsterTemplateInfo::szTypeIcon);
    }
};

// Skill/NpcDeathEff.txt by Id
struct NpcDeathEff {
    int Id = 0;
    std::vector<int> NpcTemplateIds;
    int DamageType = 0;
    std::string Effect, Audio;
    DESCRIBE(NpcDeathEff, (), Id, NpcTemplateIds, DamageType, Effect, Audio)
};

// Skill/NpcDeathFly.txt by WeaponType
struct NpcDeathFly {
    int WeaponType = 0, Random = 0;
    float Distance = 0;
    DESCRIBE(NpcDeathFly, (), WeaponType, Random, Distance)
};

// Skill/EliteSummon.txt by SummonId
struct EliteSummon {
    int SummonId = 0;
    std::vector<int> NpcTemplateIds;
    std::string SummonEff;
    DESCRIBE(EliteSummon, (), SummonId, NpcTemplateIds, SummonEff)
};

// Skill/DestructibleDamage.txt by Type
struct DestructibleDamage {
    emWeaponType Type{};
    int Damage = 0;
    DESCRIBE(DestructibleDamage, (), Type, Damage)
};
} // namespace Game

// Npc/VehicleTemplate.txt by ID
struct VehicleTemplateInfo {
    int ID = 0, StrengthID = 0;
    EPawnMeshMaterialType MeshMaterialType{};
    emWeaponType WeaponType{};
    std::string PrefabPath;
    int AttributeType = 0;
    float SpeedForwad = 0, SpeedBack = 0;
    int Acceleration = 0, Deceleration = 0;
    float RotaSpeed = 0;
    int Weapon1RotaSpeed = 0, Weapon2RotaSpeed = 0, Weapon3RotaSpeed = 0;
    std::vector<int> MaxAmmo, StopFireTime, ChangeBulletTime, RecoverBulletRate;
    float TimeBetweenShots = 0;
    std::vector<int> WeaponSkill;
    float GuiderRadius = 0;
    std::vector<int> Skills, PassiveSkill;
    DESCRIBE(VehicleTemplateInfo, (), ID, StrengthID, MeshMaterialType, WeaponType, PrefabPath, AttributeType,
             SpeedForwad, SpeedBack, Acceleration, Deceleration, RotaSpeed, Weapon1RotaSpeed, Weapon2RotaSpeed,
             Weapon3RotaSpeed, MaxAmmo, StopFireTime, ChangeBulletTime, RecoverBulletRate, TimeBetweenShots,
             WeaponSkill, GuiderRadius, Skills, PassiveSkill)
};

// Npc/VehicleStrength.txt by ID
struct VehicleStrength {
    int ID = 0;
    std::vector<int> BaseHitPoint, Attack, Defence;
    DESCRIBE(VehicleStrength, (), ID, BaseHitPoint, Attack, Defence)
};

// Language/ignore/MonsterFieldGuide.txt by Id
struct MonsterFieldGuideInfo {
    int Id = 0, TaskId = 0;
    std::string Name;
    int Type = 0;
    std::string Traits, Strategy;

    // These return the texts in the player's language.
    std::string GetName() const;
    std::string GetTraits() const;
    std::string GetStrategy() const;

    bool IsMonster() const { return Type == 1; } // else it is a skill

    DESCRIBE(MonsterFieldGuideInfo, (), Id, TaskId, Name, Type, Traits, Strategy, GetName, GetTraits, GetStrategy,
             IsMonster)
};

// Map/SceneTrigger.txt by id
struct SceneTriggerInfo {
    int id = 0;
    std::string bulletaudio, bulleteffect;
    DESCRIBE(SceneTriggerInfo, (), id, bulletaudio, bulleteffect)
};

// NPet/BuffList.txt by Id
struct PetBuffCfg {
    int Id = 0, Param1 = 0;
    std::vector<int> MemberAtt, MemberPro;
    int IsCast = 0;
    IntList LevelType;
    DESCRIBE(PetBuffCfg, (), Id, Param1, MemberAtt, MemberPro, IsCast, LevelType)
};

namespace AIData {
struct EliteSkillTemplateInfo {
    int Id = 0, TemplateType = 0, SkillId1 = 0, SkillId2 = 0, SkillId3 = 0, SkillId4 = 0;
    DESCRIBE(EliteSkillTemplateInfo, (), Id, TemplateType, SkillId1, SkillId2, SkillId3, SkillId4)
};

// Skill/EliteSkillAllConfig.txt by SkillId
struct EliteSkillInfo {
    int SkillId = 0;
    EliteSkillType SkillType{};
    std::vector<int> AdditionalSkillIds;
    float AdditionalSkillWaitTime = 0, DelayTime = 0;
    std::vector<float> HpLimit;
    int ExtParam1 = 0, BreakCanCast = 0;

    // Whether the monster's health and break gauge allow the skill (fight/monsters/EliteSkills.cpp).
    bool CanCast(const SchoolAIController& monster) const;
    bool IsHpLimitOK(const SchoolAIController& monster) const;
    bool IsBreakOK(const SchoolAIController& monster) const;
    bool IsNotBreakCanCast(const SchoolAIController& monster) const;

    DESCRIBE(EliteSkillInfo, (), SkillId, SkillType, AdditionalSkillIds, AdditionalSkillWaitTime, DelayTime, HpLimit,
             ExtParam1, BreakCanCast)
};
} // namespace AIData

namespace Game {
// Skill/EliteSkillConfig.txt
struct EliteSkillConfigInfo {
    int Id = 0, TemplateType = 0, SkillId1 = 0, SkillId2 = 0, SkillId3 = 0, SkillId4 = 0;
    DESCRIBE(EliteSkillConfigInfo, (), Id, TemplateType, SkillId1, SkillId2, SkillId3, SkillId4)
};
} // namespace Game
