#pragma once
#include "engine/math/Vec.h"
#include "engine/routine/Routine.h"
#include "game/combat/skills/CombatConstants.h"
#include "game/config/records/Types.h"
#include <map>
#include <memory>
#include <optional>
#include <span>

struct CameraShakeInfo;
struct CutInExpression;
struct FakeMotionInfo;

namespace Game {
class AutoSkill;
class FightSkillMagic;
struct BlinkBaseInfo;
struct BombingBaseInfo;
struct BulletBaseInfo;
struct BulletEffectInfo;
struct FightSkillBaseInfo;
struct FightSkillGroupInfo;
struct MaskAttribute;
struct MoveBaseInfo;
struct RangeDamageBaseInfo;
struct SkillEnchantBaseInfo;

using EnchantSet = std::map<int, int>; // levels by enchantment id

// Everything that combat reads from tables: the constants, skill rows and their sub-rows, and skills at a level.
//
//     auto magic = DamageConfig::Instance->GetSkillMagic(skillId, level);
//
// A lookup that finds nothing returns null, 0 or an empty string; the table logs the miss, except for skill 0.
class DamageConfig : public CombatConstants {
  public:
    template <class Row>
    using Ptr = std::shared_ptr<Row>;

    // Null until CheckAndInit has begun, and after Destroy.
    static inline Ptr<DamageConfig> Instance;

    // Loads everything over several frames, unless there is an instance. GameConfig must be loaded.
    static Engine::Routine CheckAndInit();
    static void Destroy();

    DamageConfig();
    ~DamageConfig();

    // ---- A skill's row

    Ptr<FightSkillBaseInfo> GetSkillBaseInfo(int nSkillId) const;
    bool IsValidSkill(int nSkillId) const;
    emSkillGenre GetSkillGenre(int nSkillId) const;
    emSkillType GetSkillType(int nSkillId) const;
    emDamageAnim GetSkillDamageAnim(int nSkillId) const;
    int GetSkillBulletID(int nSkillId) const;
    std::string GetClassName(int nSkillId) const;
    std::string GetSkillAnimStateName(int nSkillId) const;
    std::string GetSkillCastSound(int nSkillId) const;
    std::span<const int> GetSkillGroup(int SkillId) const;
    // Returns flags by emCharacterRelation; empty for an unknown skill.
    const std::vector<bool>& GetSkillRelation(int nSkillId) const;
    Ptr<CameraShakeInfo> GetSkillCameraShakeID(int nSkillId) const;
    Ptr<FakeMotionInfo> GetFakeMotionInfo(int nSkillId) const;

    // ---- The row that a skill's ChildID names; null for a skill of another type

    // A `ChildId` other than 0 names the bullet itself, whatever the skill.
    Ptr<BulletBaseInfo> GetBulletBaseInfo(int SkillId, int ChildId = 0) const;
    Ptr<RangeDamageBaseInfo> GetRangeDamageBaseInfo(int SkillId) const;
    Ptr<BombingBaseInfo> GetBombingBaseInfo(int SkillId) const;
    Ptr<BlinkBaseInfo> GetBlinkBaseInfo(int SkillId) const;
    Ptr<MoveBaseInfo> GetMoveBaseInfo(int SkillId) const;

    // The effect of a range skill. Its duration is 2 s unless the row says otherwise, and -1 for an unknown skill.
    std::string GetSkillPositionEff(int nSkillId) const;
    float GetSkillDuration(int nSkillId) const;
    Engine::Vec3 GetSkillPositionOffset(int nSkillId) const;
    float GetSkillEffectScale(int nSkillId) const;

    // ---- Other tables

    Ptr<FightSkillGroupInfo> GetSkillGroupInfo(int groupId) const;
    Ptr<BulletEffectInfo> GetBulletEffectInfo(int EffId) const;
    Ptr<MaskAttribute> GetMaskAttribute(int nLevel) const;
    Ptr<CameraShakeInfo> GetNorMonDeaShakeInfo() const;
    float GetFloatingSize(int WeaponType) const;
    int GetDestructibleDamage(emWeaponType type) const;
    // Returns the restraint: above 0 if `damage` beats `defence`, below 0 if it is beaten.
    float GetDamageRate(emAttributeType damage, emAttributeType defence) const;
    // Returns true if stacks leave that value of the attribute alone; `index` counts from 0.
    bool IsSuperIgnore(int magicId, int index) const;
    // Returns -1 if neither the template nor template 0 has a row.
    int GetNpcDeathEffKey(int tempID, emAttributeType type) const;
    std::string GetNpcDeathEFF(int tempID, emAttributeType type) const;
    std::string GetNpcDeathAudio(int tempID, emAttributeType type) const;
    int GetEliteSummonId(int tempID) const;
    std::string GetSummonEff(int tempID) const;

    std::vector<Ptr<::CutInExpression>> CutInExpression;

    // ---- Derived from the constants

    float CritDamageRate() const { return critDamageRate; }

    float GetCameraShakeScale(Engine::Vec3 vStart, std::optional<Engine::Vec3> vEnd) const;
    float GetReboundDamageRate(int hpRate) const;
    float GetWhiteShieldDamageRate(int shieldLevel, float weaponPower, emWeaponType emType) const;
    int GetGirlSkillBaseDamage(int weaponLevel) const;
    int GetEliteSkillBaseDamage(int nLevel) const;
    float GetDamageAnimTime(int nSkillId);
    // The part of a hurt clip that repeats while the hurt lasts.
    float GetDamageAnimPoolStart(emDamageAnim eType) const;
    float GetDamageAnimPoolEnd(emDamageAnim eType) const;
    bool IsIgnoreFloatingID(int tId) const;
    bool IsIgnoreLevelBuffs(int BuffID) const;
    bool IsUseCenterFloating(std::string_view name) const;

    // ---- Skills at a level (DamageConfigMagic.cpp). Each is built once and shared; null below level 1.

    Ptr<FightSkillMagic> GetSkillMagic(int nSkillId, int nSkillLevel);
    Ptr<FightSkillMagic> GetSkillMagic(int nSkillId, int nSkillLevel, const EnchantSet& EnchantInfo);
    // Returns true if one of the enchantments changes the skill.
    bool CheckEnchant(int nSkillId, const EnchantSet& EnchantInfo) const;
    std::string GetKeyString(int nSkillId, int nSkillLevel, const EnchantSet& EnchantInfo) const;
    const std::vector<SkillEnchantBaseInfo>* GetSkillEnchantInfo(int EnchantID) const;
    std::string GetEnchantUiInfo(int nEnchant) const;
    Ptr<AutoSkill> GetAutoSkill(int nAutoSkillId, int nLevel);
    bool IsValidAutoSkill(int nAutoSkillId) const;

    // Add the skills of a JSON file or string, and the enchantments of a file. Names lie below Setting/, without
    // ending.
    void LoadJson(std::string_view FileNameOrContent, bool isContent);
    void LoadEnchantJson(std::string_view FileName);
    void DebugShowJson() const;

    // ---- What fights note down

    bool CheckEliteSummonNum() const { return nClientEliteSummonNum < ClientEliteSummonMaxNum; }

    void AddEliteSummonNum() { ++nClientEliteSummonNum; }

    void SubEliteSummonNum() { --nClientEliteSummonNum; }

    // The summons that were still alive have gone with their level.
    void ClearEliteSummonNum() { nClientEliteSummonNum = 0; }

    void AddPieringReboundSkill(int SkillId);
    bool IsPieringReboundSkill(int SkillId) const;

  private:
    struct Tables;

    Engine::Routine Init();
    Engine::Routine LoadSkillMagic();

    const std::unique_ptr<Tables> tables;
    int nClientEliteSummonNum = 0;
    std::vector<int> pieringReboundSkills;
};
} // namespace Game
