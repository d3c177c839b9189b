#pragma once
#include "core/Random.h"
#include "engine/containers/OrderedMap.h"
#include "game/combat/casts/ShotOrigin.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/combat/damage/UnitStats.h"
#include "game/fight/monsters/KillingSkill.h"
#include <map>
#include <span>
#include <string>

class SchoolPlayerController;

namespace Engine {
class SceneObject;
}

namespace Online {
class DamageOnline;
class DamageStatus;
class NpcAISync;
class RoomPlayer;
} // namespace Online

namespace Game {
class AutoCast;
class BreakState;
class FightSkillMagic;
class PlayerFightingData;
class SchoolBulletBase;
class SkillEnergyInfo;
class TeamFighting;
class WeaponItem;
struct ChangeDamageBySelfBuffInfo;
struct UnitParts;

// The combat component of one unit: its hit points, what its hits do, and everything that skills put on it. The
// controller makes it with std::make_shared, calls one Init…, and steps it. docs/combat.md has the rules.
//
//     girl->CastSkill(shot, level, monster.get());   // bullets, ranges, summons …
//     girl->CastDamageSkill(shot, level, monster.get()); // what a bullet does when it arrives
//     monster->AddSkillState(poison, level, girl.get());
//
// Any of these may kill units and add or remove buffs, so hold a std::shared_ptr across the call. Pointer arguments
// may be null.
class DamageCompent : public UnitStats, public std::enable_shared_from_this<DamageCompent> {
  public:
    using Vec3 = Engine::Vec3;
    using Relation = std::optional<emCharacterRelation>;

    static constexpr int DashSkillId = 20068;

    // While set, no unit is stepped, loses hit points or takes break damage.
    static inline bool PauseInvincible = false;

    DamageCompent();
    ~DamageCompent();

    // ---- Set-up (UnitSetup.cpp)

    // The girl's `team` must be set before.
    void InitGirl(SchoolBaseController* controller, int templateId, int Level, PlayerFightingData* fightData);
    // Puts her own skills, the captain skills and the challenge's buffs on her. Calling it again adds no stacks.
    void InitGirlSkill(TeamFighting* squad, PlayerFightingData* fightData);
    void InitMonster(SchoolBaseController* controller, int templateId, int Level);
    void InitMonsterSkill();
    // Template 0 gives a unit without hit points, which can still cast.
    void InitVehicle(SchoolBaseController* controller, int templateId, int Level);
    // A health below 1 takes the shield away.
    void InitWeaponShieldHealth(int health, int angle, int index, int defence, emAttributeType attribute,
                                EPawnMeshMaterialType material);

    // ---- Identity

    std::uint16_t Index = 0; // in DamageCompentList; 0 while it isn't listed
    int TemplateID = 0;
    int strengthLevel = 0; // the level that it was set up at
    ECharacterCamp CharacterCamp = ECharacterCamp::ECP_Neutrally;
    emMonsterType MonsterType{};
    emAttributeType myAttributeType{};
    EPawnMeshMaterialType MeshMaterialType{};
    bool IsVehicle = false;
    bool IsShowLog = false; // log every hit that it takes

    Engine::Ref<SchoolBaseController> Controller;
    Engine::Ref<SchoolPlayerController> PlayerController; // null unless it is a girl
    std::weak_ptr<TeamFighting> team;
    std::weak_ptr<Online::RoomPlayer> roomPlayer;
    Online::Random random; // the unit's draws, the same on every peer

    int MonsterTemplateId() const { return TemplateID; }

    bool IsMonster() const { return isMonster; }

    bool IsDestructible() const { return CharacterCamp == ECharacterCamp::ECP_Destructible; }

    // Returns 0 without a squad.
    int TeamId() const;
    bool CanAutoAim() const;
    float CollideRadius() const;
    // On an online client these return what the server has last sent.
    Vec3 CurrPostion() const;
    Vec3 CurrForward() const;
    // Returns the controller's object, or null.
    Engine::Ref<Engine::SceneObject> TransController() const;

    // ---- Hit points (DamageCompent.cpp)

    int MaxHitPoint() const;

    int currHitPoint() const { return hitPoint; }

    // Clamps the value. It starts no death, and an online client ignores it once the unit has spawned.
    void SetCurrHitPoint(int value);
    void ServerHpSync(int val);
    int currHpRate() const; // thousandths
    float currHpRateF() const;
    // An assist girl only counts as alive while she assists.
    bool IsAlive() const;

    bool IsDead() const { return !IsAlive(); }

    // Changes the hit points and tells the controller. It starts no death; offline it also raises a fallen girl.
    void AddHP(int nAdd, int skillId = 0);
    void AddHPByPer(int nAddPer, int skillId = 0);
    // Revives the unit with 1 to 100 percent of its hit points and ammunition.
    void Resurrection(int nHpPer);
    bool Invincible() const;

    int ServerHitPoint = 0; // as the room server last reported them

    // ---- The step (DamageCompent.cpp)

    void OnFixedUpdate();
    // The unit enters or leaves DamageCompentList. While it is away, none of its lasting attributes acts.
    void OnAdd();
    void OnRemove();
    // The step of a unit that is dead or switched off: its buffs still end at their time.
    void StepAtRest();

    // Returns metres a second.
    float MoveSpeed() const { return CostomSpeedReduce(baseSpeed); }

    // Returns `speed` after the unit's speed rates and special states.
    float CostomSpeedReduce(float speed) const;

    float standTime = 0;      // seconds for which it hasn't moved
    float beginFireTime = -1; // on the game clock; -1 while it isn't firing
    float lastFireTime = 0;
    float lastStiffTime = 0;
    bool bAniSuperArmor = false; // its skill animation can't be interrupted
    bool bInSkillAnim = false;
    bool canPick = false; // a monster that is after drops

    // ---- Relations and searches (Relations.cpp). Searches empty the list first.

    emCharacterRelation GetRelation(const DamageCompent* Target) const;
    // Returns true if the skill may affect the target, or if there is none.
    bool CheckRelation(int SkillId, const DamageCompent* Target) const;
    void FindPawnBySphere(DamageComs& coms, Vec3 Center, float Range, Relation relation = {}) const;
    void FindPawnBySphere(DamageComs& coms, Vec3 Center, float Range, int SkillID) const;
    void FindPawnByRect(DamageComs& coms, Vec3 Center, Vec3 Forward3, float Length, float Wide,
                        Relation relation = {}) const;

    // ---- Skills and the weapon (SkillBook.cpp)

    // Returns the skill at that level with the unit's enchantments; null for an unknown skill.
    std::shared_ptr<FightSkillMagic> GetSkillMagic(int SkillId, int Level);
    void AddSkillEnchant(int EnchantId, int Level);
    void RemoveSkillEnchant(int EnchantId);
    // Returns true for the weapon's two skills, their replacements, and skills whose source is the main weapon.
    // `realSource` receives the weapon's own skill for a replacement, else `skillID`.
    bool IsSourceWeaponSkill(int skillID, int& realSource) const;
    bool IsSourceWeaponSkill(int skillID) const;
    float GetSkillCdRate(std::span<const int> lstGroupId) const;
    float GetBulletLifeTime(float nBaseLifeTime, std::span<const int> lstGroupId) const;
    // Returns the factor on the ammunition that a shot costs. It may draw a random number.
    float GetSkillCostAmmo(int skillId, int Level);
    // Shortens a girl's running cool-downs by seconds, or by a share of their length.
    void ReduceSkillCD(float value, bool isRate, bool ignoreMoveSkill);
    void AddSkillEnergy(int nEnergy, float energyRate);
    float GetSkillEnergyPre();
    void OnUseAmmo();

    std::map<int, int> SkillEnchants; // levels by enchantment; change it through AddSkillEnchant
    std::shared_ptr<WeaponItem> weapon;
    std::uint32_t currWeaponGuid = 0;
    emWeaponType currWeaponType{};
    emWeaponType OriWeaponT{}; // before the last weapon change
    float currWeaponPower = 0;
    int currChangeWeaponFra = 0;
    float checkChangeWeaponT = 0;
    int weaponMainSkill = 0;
    int weaponDeputySkill = 0;
    std::array<int, 2> weaponSkill{};     // what replaces those two; 0 for nothing
    bool bExtendSourceSkillLevel = false; // the weapon casts at extendWpSkillLevel
    int extendWpSkillLevel = 1;
    bool bCanUseWeaponSpecialSkill = true;
    bool bHasWpSkillLimit = false;
    int tacticalSkill1Id = 0;
    std::unique_ptr<SkillEnergyInfo> skillEnergyInfo; // girls only

    // ---- Casting (SkillCaster.cpp, BulletCast.cpp)

    // A dead unit may cast. An online client drops synchronised skills unless it replays the server's record.
    void CastSkill(int SkillId, int Level, DamageCompent* Target = nullptr, std::optional<Vec3> TargetPos = {},
                   bool IgnoreCD = false, const ShotOrigin& origin = {});
    // The form that scripts know.
    void CastSkill(int SkillId, int Level, DamageCompent* Target, std::optional<Vec3> TargetPos, bool IgnoreCD,
                   std::optional<Engine::Rotation> ParentBulletRot);
    void CastBulletStorm(int SkillId, int Level, DamageCompent* Target, std::optional<Vec3> TargetPos);
    // Replays a summon of the server on a client.
    void CallSummon(int SkillId, int Level, std::uint16_t TargetIdx, std::uint16_t summonIdx, Vec3 DamagePoint);
    void AutoRemoveSubSKillOnChangeWeapon();
    void AutoRemoveSubSKillOnDeath();
    // Sets the bonus of a mine that has lain for `nTime` seconds, for what the unit casts next.
    void AddMineExplodeDamByTime(float nTime);
    bool RequestRemoveBullet(int skillId);

    int BulletIndex = 0;                                      // bullets cast so far
    int BulletStormVersion = 0;                               // synchronised patterns started so far
    std::vector<Engine::Ref<SchoolBulletBase>> lstStxBullets; // placed bullets that count towards a limit
    std::vector<KillingSkill> KillingSkills;

    // ---- Hits (Hit.cpp, TakeDamage.cpp)

    // Resolves one hit of this unit's skill: rolls, damage, effects, splash.
    emAtcResult CastDamageSkill(int SkillId, int Level, DamageCompent* Target, float DamageRate = 1,
                                int addCritRate = 0, std::optional<Vec3> damageDir = {});
    // Takes a finished number off this unit's shields and hit points. Without an attribute or animation, those of the
    // launcher and the skill are reported.
    void DoTakeDamage(DamageCompent* Launcher, int SkillId, emAtcResult Result, int Damage,
                      std::optional<emAttributeType> attributeType = {}, bool serverCall = false,
                      std::optional<emDamageAnim> DamageAnim = {}, std::optional<Vec3> DamageDir = {},
                      float breakDamage = 0, int SkillLevel = 1);
    // Credits this unit's death to the killer.
    void OnDeathMoment(DamageCompent* killer, int skillId);
    // Returns true if this unit's skill may hit `HitIndex`: at most `NumLimit` different ones in a second.
    bool CheckDamageNumLimit(int SkillId, int HitIndex, int NumLimit);
    // An energy shield, by its key among the bullets, covers the unit or stops doing so.
    void AddEnergyShieldIndex(int nShieldIdx);
    void RemoveEnergyShieldIndex(int nShieldIdx);

    // By skill and target index, the game time from which the skill may hit that target again.
    Engine::OrderedMap<int, Engine::OrderedMap<int, float>> DicDamageTimeLimit;
    std::vector<int> LisEnergyShieldIndex;
    std::optional<WeaponShieldInfo> weaponShieldInfo;
    std::unique_ptr<BreakState> breakState; // null without a gauge

    // ---- Buffs and item skills (Buffs.cpp, ItemSkills.cpp)

    // `isInit` never adds a stack and shows no text.
    void AddSkillState(int SkillId, int Level, DamageCompent* Launcher, bool isInit = false);
    void RemoveStateSkillEffect(int SkillId, bool isFloating);
    void RemoveAllSkillState(const DamageCompent* Launcher);
    // Removes the buff from every girl of the squad that the skill's team rule reaches.
    void RemoveTeamBuff(int SkillId);
    void AutoRemoveBuffByChangeWeapon();
    // Suspends the buffs whose cast limits no longer hold, and resumes those whose limits do again.
    void CheckAllStateNode();
    bool HasStateSkill(int skillId) const;

    bool HasBuff(int buffId) const { return HasStateSkill(buffId); }

    int GetStateSkillLayer(int skillId) const;
    // Both return seconds; 0 without the buff, or if it lasts for ever.
    float GetStateTime(int skillId) const;
    float GetStateTotalTime(int skillId) const;
    // Returns true if one of its buffs is among the level's tactical skills.
    bool CheckExistActiveBuff() const;
    std::vector<KUIBuffNode> GetBuffLst() const;

    void AddWeaponAttribute(int SkillId, int Level, bool bWeaponOnly);
    void UseItemAttribute(int SkillId, int Level, bool IsEnd);

    ChangeDamageBySelfBuffInfo& GetChangeDamageBySelfBuffInfo(int skillId, int buffId);
    float GetAddATKBySelfBuff() const;
    float GetDamageBySelfBuff() const;

    // Restarts the timers of its auras.
    void RefreshAura();
    void LeaveSpiritLink();

    int SpiritLinkSkillId = -1;

    // ---- Special states (SpecialStates.cpp). Times are in seconds; an index that names no state reads as absent.

    bool HasSpecialState(int stateType) const;

    bool HasSpecialState(emSpecialState stateType) const { return HasSpecialState(static_cast<int>(stateType)); }

    const KNpcSpecialState& GetSpecialState(emSpecialState stateType) const;
    float GetSpstTime(int index) const;
    float GetLastSpstTotalTime(int index) const;
    // Rolls `rate`, in thousandths, and respects the unit's immunities.
    void AddSpecialState(emSpecialState stateType, int rate, float time, DamageCompent* Launcher, int skillId);
    // An online client does these two only with `serverCall`.
    void DoAddSpecialState(emSpecialState stateType, float time, DamageCompent* Launcher, int skillId, bool serverCall);
    void RemoveSpecialState(emSpecialState stateType, bool serverCall);
    void DoVoodoo(int ticks);
    void RemoveVoodoo();

    VoodooState voodooState;

    // ---- Automatic skills (AutoSkills.cpp)

    void AddAutoSkill(int AutoSkillId, int Level);
    void RemoveAutoSkill(int AutoSkillId);
    void ClearAutoCastCastCount(int AutoSkillId);
    // Fires the automatic skills of one kind; nothing on an online client. A source of -1 passes every source rule.
    void DoAutoCast(emAutoSKillType enType, DamageCompent* pTarget, int nSourceSkillId = -1,
                    DamageCompent* pCheckTarget = nullptr);
    float GetAutoSKillCD(int AutoSkillId, int AutoSkillLevel) const;
    const Engine::OrderedMap<int, std::unique_ptr<AutoCast>>& GetAutoCastList() const; // by kind

    // Damage since the last cast of each automatic skill that waits for some, in these places.
    enum GatheredDamage { Dealt, Taken, DealtByWeapon, DealtBySkills };

    Engine::OrderedMap<int, std::array<int, 4>> DoDamageTypeDic;
    Engine::OrderedMap<int, int> DicSubAutoSkillCD; // ticks off the cool-down, by automatic skill

    // ---- Online records (DamageCompent.cpp)

    // Writes the unit's records on the room server.
    void OnOnlineFixedUpdate();
    void SyncPosition();

    std::shared_ptr<Online::DamageStatus> damageStatus;
    std::shared_ptr<Online::DamageOnline> damageOnline; // online clients only
    Engine::Ref<Online::NpcAISync> npcAISync;           // online monsters only

    // The pieces behind the methods above (UnitParts.h), for the code of this folder.
    UnitParts& Parts() const { return *parts; }

  private:
    void InitBase(SchoolBaseController* controller, int templateId, int Level);
    void StepLiving(float seconds);
    void SetHasLeft(bool hasLeft);

    int hitPoint = 0;
    bool isMonster = false;
    const std::unique_ptr<UnitParts> parts;

    DESCRIBE_CLASS(DamageCompent, (UnitStats)) {
        MEMBERS(DamageCompent, PauseInvincible, TemplateID, strengthLevel, CharacterCamp, MonsterType, myAttributeType,
                MeshMaterialType, IsVehicle, IsShowLog, Controller, random, ServerHitPoint, standTime, bAniSuperArmor,
                bInSkillAnim, currWeaponGuid, currWeaponType, currWeaponPower, weaponMainSkill, weaponDeputySkill,
                tacticalSkill1Id, SpiritLinkSkillId)
        MEMBERS(DamageCompent, GetRelation, CheckRelation, RemoveStateSkillEffect, HasStateSkill, GetStateSkillLayer,
                GetStateTime, GetStateTotalTime, GetBuffLst, GetSpstTime, GetLastSpstTotalTime, Resurrection,
                AddSkillEnergy)
        d.Member("Index", &DamageCompent::Index, Engine::ReadOnly);
        d.Member("AddHP", &DamageCompent::AddHP, Engine::Defaults(0));
        d.Member("AddHPByPer", &DamageCompent::AddHPByPer, Engine::Defaults(0));
        d.Member("AddSkillState", &DamageCompent::AddSkillState, Engine::Defaults(false));
        d.Member("CastSkill",
                 Engine::Overload<void(int, int, DamageCompent*, std::optional<Vec3>, bool,
                                       std::optional<Engine::Rotation>)>(&DamageCompent::CastSkill),
                 Engine::Defaults(nullptr, nullptr, false, nullptr));
        d.Member("HasSpecialState", Engine::Overload<bool(int) const>(&DamageCompent::HasSpecialState));
        d.Property("currHitPoint", &DamageCompent::currHitPoint, &DamageCompent::SetCurrHitPoint);
        d.Property("MaxHitPoint", &DamageCompent::MaxHitPoint);
        d.Property("currHpRate", &DamageCompent::currHpRate);
        d.Property("currHpRateF", &DamageCompent::currHpRateF);
        d.Property("MonsterTemplateId", &DamageCompent::MonsterTemplateId);
        d.Property("IsAlive", &DamageCompent::IsAlive);
        d.Property("IsDead", &DamageCompent::IsDead);
        d.Property("IsMonster", &DamageCompent::IsMonster);
        d.Property("IsDestructible", &DamageCompent::IsDestructible);
        d.Property("Invincible", &DamageCompent::Invincible);
        d.Property("MoveSpeed", &DamageCompent::MoveSpeed);
        d.Property("TeamId", &DamageCompent::TeamId);
        d.Property("CurrPostion", &DamageCompent::CurrPostion);
        d.Property("CurrForward", &DamageCompent::CurrForward);
    }
};
} // namespace Game
