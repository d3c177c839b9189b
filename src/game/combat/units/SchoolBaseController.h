#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Event.h"
#include "engine/scene/Component.h"
#include "game/combat/casts/ShotOrigin.h"
#include "game/config/records/Types.h"
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Engine {
class CharacterMover;
class NavigationAgent;
class NavigationObstacle;
} // namespace Engine

namespace Game {
class DamageCompent;
class PlayerFightingData;
class SchoolBulletBase;
class SchoolRayBullet;
class SchoolTauntBullet;
class TeamFighting;
struct BlinkBaseInfo;
struct BulletBaseInfo;
struct KUIBuffNode;
struct MonsterTemplateInfo;
} // namespace Game

class BulletStorm;
class SchoolCharacterBase;
class SchoolPlayerController;
struct CameraShakeInfo;
struct CastMulSKillInfo;
struct FakeMotionInfo;
struct OnTakeDamageInfo;
enum class emAtcResult : int;
enum class emCharacterRelation : int;
enum class emSpecialState : int;

// What a skill's cast limit asks of the squad's composition.
DEFINE_ENUM(CastLimit_TeamCheckType, int, Class, Attribute, Weapon, Girl)

// The logic half of every battle unit: girls, monsters, vehicles, machines and gears. The visible half is the
// SchoolCharacterBase on the same object. The controller owns the unit's combat component and keeps it in the list of
// live units; without one, queries return neutral values and commands do nothing.
//
// Times are seconds of game time, distances metres, angles degrees. Each topic below has a source file of its own.
class SchoolBaseController : public Engine::Component {
  public:
    using Vec3 = Engine::Vec3;
    using Rotation = Engine::Rotation;
    using ObjectRef = Engine::Ref<Engine::SceneObject>;
    using UnitRef = Engine::Ref<SchoolBaseController>;
    using Units = std::vector<UnitRef>;

    static constexpr int MoveSkillId = 20068; // the squad's dash

    // ---- Life and identity

    DEFINE_NESTED_ENUM(OnlineStatus, int, IsOnline = 1, IsMyself = 2, IsIgonreHPCastSkill = 4, IsPlayer = 8,
                       IsMonster = 16, IsVehicle = 32, All = 65535)

    int TemplateId = 0;
    int UniqueId = 0;
    int UiderType = 0;                   // how the level guide shows the unit
    std::uint16_t serverDamageIndex = 0; // the index that the room server gave the unit; 0 for none
    bool InitComplete = false;           // set by the spawner
    bool IsShowBlood = false;            // has a hit-point bar
    bool IsHide = false;                 // is not on the field
    bool isHideRender = false;
    bool CanAutoAim = true;          // automatic aiming may pick the unit
    bool IsCanHitPointToZero = true; // false keeps the last hit point
    bool AnimByOnlineClient = false; // an online client animates this monster itself
    bool AnimatorMagicVal1 = false;
    bool AnimatorMagicVal2 = false;
    bool AnimatorMagicVal3 = false;
    bool isIgnoreCol = false; // passes through other units
    bool isDestroyDamageComInDisable = true;
    bool isTheLastMos = false; // was the last monster when it was disabled; for the end-of-level camera
    float CollideRadius = 0;
    float CollideHeigh = 0;
    Engine::Ref<SchoolPlayerController> PlayerController; // the unit itself, if it is a girl
    Engine::Ref<Engine::NavigationAgent> navAgent;
    Engine::Ref<Engine::NavigationObstacle> navObstacle;

    void Created() override;
    void Frame() override;
    void Disabled() override;
    void Destroyed() override;
    // The unit's physics step, called by the list of live units.
    virtual void OnFixedUpdate();
    // Prepares a pooled unit for its next life: clears body and controller, and restores the collider.
    virtual void Reset();
    virtual void Clear();
    // Releases what all units of a level share.
    static void OnGameModeDestroy();

    // Replaces the combat component with a fresh one in the list of live units.
    void DamageCompentInit();
    void InitMonster(int templateId, int level);
    void InitMonsterSkill();
    void InitVehicle(int templateId, int level);
    // Adds a girl's combat component under `index` and makes it current. ChangeGirl registers it.
    void InitGirl(int index, int templateId, int level, const std::shared_ptr<Game::PlayerFightingData>& fightData,
                  const std::shared_ptr<Game::TeamFighting>& team);
    // Registers the girl at `index` in place of the current one. An unknown index leaves no combat component.
    void ChangeGirl(int index);
    // Makes the girl at `index` current without registering her, and restarts her auras.
    void RefreshAuraTime(int index);

    const std::shared_ptr<Game::DamageCompent>& DamageCom() const { return damageCom; }

    bool HasDamageCom() const { return damageCom != nullptr; }

    // Returns the unit's combat component for the length of a call; null without a unit.
    static Game::DamageCompent* GetDamageCom(const UnitRef& controller);

    const std::shared_ptr<Game::MonsterTemplateInfo>& GetMonsterTemplate() const { return baseInfo; }

    std::uint16_t Index() const;
    const Engine::Ref<SchoolCharacterBase>& baseCharacter() const;
    const Engine::Ref<Engine::CharacterMover>& characterController() const;
    // Reads CollideRadius and CollideHeigh from the object's collider.
    void SetCollideRadius();

    void SetOnlineStatus(OnlineStatus eOnline, bool isEnable);
    // Returns true if all flags of `eOnline` are set.
    bool GetOnlineStatus(OnlineStatus eOnline) const;

    // The unit's own flag, which only scripts raise. Online::FightConfig tells whether the fight is online.
    bool IsOnline() const { return GetOnlineStatus(OnlineStatus::IsOnline); }

    bool IsSelf() const { return GetOnlineStatus(OnlineStatus::IsMyself); }

    // ---- What kinds of units do in their own way

    virtual bool IsMyself() const { return false; }

    virtual bool IsInSpawnState() const { return false; }

    virtual bool CanDeathAttack() const { return false; } // may be attacked while dead

    virtual bool IsCanMove() const { return true; }

    virtual bool GetIsInEvadeState() const { return false; }

    virtual bool IsInPvpRoom() const { return false; }

    virtual bool IsSchoolBattle() const { return false; }

    virtual std::vector<int> GetEliteSkills() const { return {}; }

    virtual bool CheckTeamAtt(CastLimit_TeamCheckType type, const std::vector<int>& checkVals) const { return false; }

    virtual void GirlTransformers(int id, float seconds) {}

    virtual void NotifyEnemyKilled(const UnitRef& enemy, emWeaponType weaponType, int skillId) {}

    virtual std::string CurrWeaponPowerStr() const { return "N"; }

    virtual int GetCurrentAmmo() const { return -1; }

    virtual int GetMaxAmmo() const { return -1; }

    virtual void SetAmmoRate(int rate) {}

    virtual void AddAmmo(float rate) {}

    virtual void AddCurrWeaponAmmo(int count, float rate) {}

    virtual void SealWeaponSkill(int type) {}

    virtual void UnsealWeaponSkill() {}

    virtual void PutOnWeapon(std::uint32_t weaponGuid) {}

    virtual void TakeOffWeapon(std::uint32_t weaponGuid) {}

    virtual void OnChangeAtkSpeed() {}

    virtual void OnHurt(emAtcResult result) {}

    virtual void OnBreakDown() {}

    virtual void OnBreadDownOver() {}

    virtual void OnBreakRecover() {}

    virtual void OnBreakReduce() {}

    // ---- Damage, death and control states

    Engine::Event<void(const OnTakeDamageInfo&)> OnTakeDamageEvent;

    // Reacts to a hit that the combat component has resolved. A summoned launcher is replaced by its summoner in
    // `info`.
    virtual void OnTakeDamage(OnTakeDamageInfo& info);
    virtual void OnWeaponShieldTakeDamage(const OnTakeDamageInfo& info, float hpRate);
    // Reacts to hit points gained or lost outside a hit; `overflow` is the part beyond the maximum.
    virtual void OnAddHP(int amount, int overflow, int skillId);
    // A death without a hit passes an empty record.
    virtual void OnDeath(const OnTakeDamageInfo& info);
    // Applies a death that the room server has reported.
    virtual void NotifyDeath(const OnTakeDamageInfo& info);
    virtual void OnResurrection();

    void AddHp(int amount);
    void AddHPByPer(int percent);
    void SetCurrHitPoint(int hitPoints);
    void Resurrection(int hpPercent);

    // Each returns whether the state may be applied. Frozen beats paralysis, which beats stun, which beats chaos.
    virtual bool Frozen();
    virtual bool Paralysis();
    virtual bool Stun();
    virtual bool Chaos();

    virtual bool Stiff() { return IsAlive(); }

    virtual bool Voodoo() { return IsAlive(); }

    virtual void RemoveFrozen() {}

    virtual void RemoveParalysis() {}

    virtual void RemoveStun() {}

    virtual void RemoveChaos() {}

    virtual void RemoveStiff() {}

    virtual void RemoveVoodoo() {}

    bool HasSpecialState(emSpecialState state) const;
    void DoVoodoo(bool isVoodoo, int time);

    // ---- Numbers of the combat component

    bool IsAlive() const;

    bool IsDead() const { return !IsAlive(); }

    bool IsDestructible() const; // also without a combat component
    ECharacterCamp CharacterCamp() const;
    void SetCharacterCamp(ECharacterCamp camp);
    int MaxHitPoint() const;
    int CurrHitPoint() const;
    int BaseHitPoint() const;
    int AddUltHitPoint() const;
    float HitPointRate() const;
    int CurrHpRate() const;                 // thousandths
    virtual float GetHealthPercent() const; // 0 to 1
    virtual float MoveSpeed() const;
    float BeginFireTime() const; // -1 without a combat component
    void SetBeginFireTime(float time);
    void SetStandTime(float seconds);
    EPawnMeshMaterialType PawnMeshMaterialType() const;
    EPawnMeshMaterialType WeaponShieldMeshMaterialType() const;
    std::uint32_t CurrWeaponGuid() const;
    emWeaponType CurrWeaponType() const;
    int CurrWeaponAllDamage() const;
    int CurrAtkAddVal() const;
    int DefenceValue() const;
    int StrengthLevel() const;
    float AtkSpeedRate() const;
    float AmmoPackageRate() const;
    float HpPackageRate() const;
    float DropHpPro() const;
    bool IsSpiritLink() const;
    bool IgnoreTaunt() const;
    bool bUnlimitAmmo() const;
    bool NoEvade() const;
    float EvadeRecoverRate() const;
    float currBreak() const;
    float maxBreak() const;
    float addBreakRate() const;
    bool isBreak() const;
    // Returns the share of damage that a break gauge above 0 takes away.
    float GetBreakDamageReduce() const;
    float GetSkillEnergyRate() const;
    void UseSkillEnergy(int energy);

    // About the girl that InitGirl added under `index`; false or 0 for an unknown index.
    bool CheckGirlDead(int index) const;
    bool AliveGirl(int index) const;
    int GetMaxHp(int index) const;
    int GetCurrHp(int index) const;
    float GetGirlHpPer(int index) const;
    float GetGirlSkillEnergyPer(int index) const;

    // For the HUD and the developer panels.
    std::vector<Game::KUIBuffNode> GetBuffLst() const;
    std::string GetSpstUiInfo(int stateIndex) const;
    // Returns the level of each enchantment as text, by its id.
    std::map<int, std::string> GetUIEnchantLst() const;
    // Returns a line for each automatic skill: its id, its level and the kind of its trigger.
    std::vector<std::string> GetUIAutoSkillLst() const;
    // Returns the combat component's field of that name as text, or "Err".
    std::string GetDamageFieldInfo(std::string_view fieldName) const;

    // ---- Equipment. Attributes and enchantments sent to a dead unit are dropped.

    // Taking a weapon off passes its values negated.
    void UseWeaponCritInfo(int critRate, float critDamage, bool takeOff);
    void SetWeaponInfo(float power, emWeaponType weaponType, std::uint32_t weaponGuid);
    void SetMoveSpeedPercent(int percent, bool isFire);
    void AddWeaponAttribute(int skillId, int level);
    void AddItemAttribute(int skillId, int level);
    void RemoveItemAttribute(int skillId, int level);
    void AddSkillEnchant(int enchantId, int level);
    void RemoveSkillEnchant(int enchantId);

    // ---- Casting

    Engine::Event<void(int skillId)> OnCastSkill;

    // Casts unless the skill is dispelled, unknown or cooling down; refusals are silent.
    void CastSkill(int skillId, int level, const UnitRef& target = {}, std::optional<Vec3> targetPos = {},
                   const Game::ShotOrigin& origin = {});
    // The form that scripts know. `isFirstStep` has no effect.
    void CastSkill(int skillId, int level, const UnitRef& target, std::optional<Vec3> targetPos, bool isFirstStep,
                   std::optional<Rotation> parentRotation);
    // Casts without the controller's checks, for developers.
    void TestSkill(int skillId, int level, std::optional<Vec3> position);
    // Queues the further shots of a skill that attacks several times.
    void StartCastMulSKill(std::shared_ptr<CastMulSKillInfo> plan);
    void CastWeaponSpecialSkill(int skillId, int level);
    // Returns the text to show when the special-skill button is refused.
    std::string CastWeaponSpecialSkillErrMsg(int skillId) const;
    float GetSkillCostAmmo(int skillId, int level);
    // Returns true if the skill may hit the target with index `hitIndex` again now.
    bool CheckDamageTimeLimit(int skillId, int level, int hitIndex) const;
    bool CheckSkillValidType(emSkillValidType validType) const;

    void AddSkillState(int skillId, int level);
    void RemoveStateSkillEffect(int skillId);
    bool HasStateSkill(int skillId) const;
    float GetStateTime(int skillId) const;

    // With a chance in thousandths, dispels one random elite skill, unless `maxCount` are dispelled already.
    void DispelSkill(int rate, int maxCount);
    void DispelOneSkill(int rate, int skillId);
    void DoDispelSkill(int skillId);

    // Occasions that set off automatic skills.
    void OnChangeWeapon(emWeaponType weaponType);
    void OnGetHpPackage();
    void OnGetAmmoPackage();
    void OnGetOnVehicle(const UnitRef& vehicle);
    void OnGetOffVehicle(const UnitRef& vehicle);
    void OnUseAmmo();
    void OnStartEvade(int evadeNumber);
    void OnEvade(int evadeNumber);

    // ---- Cool-downs and use counts

    // The uses of a skill that recharges one use at a time.
    struct cUseCount {
        int count = 0;             // uses left
        std::vector<float> cdTime; // recharge durations of the spent uses, oldest first
        float time = 0;            // when the oldest recharge began
        float nextTime = -1;       // the earliest time of the next cast

        // Takes back the uses that have recharged by now, and returns how many are left.
        int Refresh(int maxCount);
    };

    void SkillCountdown(int skillId, float seconds);
    // Returns the seconds left of a cool-down that SkillCountdown began.
    float GetSkillCD(int skillId) const;

    bool CheckSkillCD(int skillId) const { return GetSkillCD(skillId) <= 0; }

    // Forgets the skill's cool-down and its use count.
    void RemoveSkillCD(int skillId);
    // Forgets all use counts; cool-downs go on.
    void ClearCD();

    // Spends one use, which recharges in `seconds`.
    void RecordSkillUseCount(int skillId, float seconds);

    bool CheckSkillUseCount(int skillId) { return GetSkillUseCount(skillId) > 0; }

    int GetSkillUseCount(int skillId);
    // Like GetSkillUseCount, but starts keeping a record of the skill.
    int UpdateCurrUseCount(int skillId);
    // Returns the seconds until the next use comes back.
    float GetCurrCD(int skillId) const;
    // Returns -1 when the unit keeps no such time.
    float GetNextCanCastTime(int skillId);
    // Lengthens the latest recharge; negative seconds shorten it.
    void ChangeSkillUseCountCDTime(int skillId, float seconds);
    // Take over the server's values for a girl's first and second tactical skill. A negative count is ignored.
    void SetSkillInfo(float seconds, int count);
    void SetMoveSkillCD(int count, float seconds);
    // Shares the squad's record of the move skill.
    void SetMoveSkill(std::shared_ptr<cUseCount> moveSkill);

    // ---- Searches. All return the unit's one result list, which holds until its next search.

    // Appends to the last result unless `bClear` is set.
    const Units& FindPawnBySphere(Vec3 center, float range, ECharacterCamp camp, bool bClear = true);
    // A dead unit finds nobody unless `deathCanFind` is set; `ignoreIsInView` also finds girls hidden in grass.
    const Units& FindPawnBySphere(Vec3 center, float range, std::optional<emCharacterRelation> relation,
                                  bool deathCanFind = false, bool ignoreIsInView = false);
    // Finds the units that the skill may affect.
    const Units& FindPawnBySkillId(int skillId, Vec3 center, float range, bool deathCanFind = false,
                                   bool ignoreIsInView = false);
    // The rectangle starts at `center` and runs along `forward`.
    const Units& FindPawnByRect(Vec3 center, Vec3 forward, float length, float width,
                                std::optional<emCharacterRelation> relation = {});

    bool CheckSkillHitRange(const UnitRef& target, int skillId, int level) const;
    // Measures on the ground, to the target's edge.
    bool CheckDistance(const UnitRef& target, float distance) const;
    // Returns true if the target lies inside a cone of `angle` around the unit's facing.
    bool CheckAngle(const UnitRef& target, float angle) const;
    // Returns true if an intact weapon shield faces that point.
    bool HasWeaponShield(Vec3 hitFrom) const;
    bool IsCanAttack(const ObjectRef& target) const;
    bool IsCanAttack(const UnitRef& target) const;
    // Returns what automatic aiming subtracts from the unit's squared distance.
    float PriorityDistence() const;
    // Returns false for units that a battle-royale client may neglect, since they are far from its player.
    bool IsAroundLocalPlayer() const;
    // Returns false where the room server drives the object's monster.
    static bool CanRunAI(const ObjectRef& object);

    // ---- Bullets

    Engine::Event<void(int socketIndex)> OnSpawnBullet;
    Engine::OrderedMap<int, ObjectRef> DicSpawnBulletPoint; // sockets by index
    Engine::Ref<Game::SchoolTauntBullet> auntBullet;
    Engine::Ref<Game::SchoolRayBullet> m_RayBullet;

    const Engine::Ref<Game::SchoolRayBullet>& FindRayBullet() const { return m_RayBullet; }

    // Returns true if the unit can't own bullets.
    bool HaveBulletLimit() const { return !damageCom; }

    // Returns where the next bullet of that row starts: at the origin's pose, else at its socket, which moves on by one
    // shot. Rows with UseBombingPos start at `targetPos` instead of the socket.
    Game::ShotPose TakeShotPose(const Game::BulletBaseInfo& row, const Game::ShotOrigin& origin,
                                std::optional<Vec3> targetPos);
    // Takes a bullet from its pool and turns it by `extraAngle` degrees; returns null if there is no such prefab.
    // The caller starts it, and then calls ShowSpawnedBullet.
    Engine::Ref<Game::SchoolBulletBase> SpawnBullet(const std::shared_ptr<Game::BulletBaseInfo>& bulletInfo,
                                                    const Game::ShotPose& pose, float extraAngle) const;
    // Gives a started bullet its trail, and tells the listeners.
    void ShowSpawnedBullet(Game::SchoolBulletBase& bullet);
    Vec3 GetSpawnBulletPoint(int socketIndex) const;
    Rotation GetSpawnBulletRotation(bool useSocketRot, int socketIndex) const;
    Vec3 GetSpawnBulletForward(bool useSocketRot, int socketIndex) const;
    // Returns the socket, or the unit's own object when there is none.
    ObjectRef GetSpawnBulletTransform(int socketIndex) const;
    virtual Vec3 GetAtkForward() const;
    // Moves a sweeping socket on by one shot.
    void Fire(bool useSocketRot, int socketIndex);
    float GetBulletLifeTime(float baseSeconds, std::span<const int> groupIds) const;
    // Returns the seconds that the weapon in hand adds to the life of its own bullets.
    float ChangeBulletLifeTime(float baseSeconds, int skillId) const;
    // Returns how far a range attack reaches from `damagePoint` before something blocks it.
    float RangeDamageRayTest(Vec3 damagePoint, Vec3 damageForward, float distance, int skillId) const;

    // ---- Summons

    bool IsEliteSummon = false;
    int SummonSkillId = 0; // with SummonFrom, what a summoned unit's hits are credited to
    UnitRef SummonFrom;

    // Spawns a monster on the navigation mesh near `position`; the handler gets its object.
    void Summon(int templateId, int level, Vec3 position, Rotation rotation,
                const Engine::Callback<void(const ObjectRef&)>& onSummonHandle, std::uint16_t summonIndex = 0);
    // Sets off the automatic skills that answer a summon.
    void BaseOnSummonHandle(const ObjectRef& bornNpc);

    // ---- Moves other than walking

    Vec3 moveDirection;
    bool isBeRepeled = true;  // may be pushed back
    float BeRepeledTime = -1; // seconds of push left; below 0 there is none
    Vec3 BeRepeledSpeed;

    // Returns the farthest free point up to `distance` along `forward`.
    Vec3 GetForwardPosition(Vec3 start, Vec3 forward, float distance) const;
    // Blinks along a direction, and keeps the row's least distance from `target`.
    void Blink(const Game::BlinkBaseInfo& info, Vec3 baseForward, const UnitRef& target = {});
    void BlinkTo(const Game::BlinkBaseInfo& info, Vec3 targetPos);
    void Blink2Target(const Game::BlinkBaseInfo& info, const UnitRef& target);
    // Pushes the unit `distance` along `direction` over `seconds`, unless the navigation mesh ends before.
    void BeRepeled(float distance, float seconds, Rotation direction, bool isNoExecuteOnline = false);

    void CancelBeRepeated() { BeRepeledTime = -1; }

    // Pulls the unit one level step towards a point.
    void DoMove(float distance, Vec3 targetPoint);
    // Takes millimetres a second along the world's x and z.
    void SetConveyorSpeed(int speedX, int speedZ);
    bool IsOnConveyor() const;

    // ---- Effects

    float EffectScale = 0;
    float StateEffectScale = 0; // of buff effects; -1 keeps all shown effects inactive
    bool hideAllEffect = false; // new buffs show no effect
    bool isHideAim = false;     // the target marker stays hidden
    std::string szHeadImage;

    // Shows a looping effect that follows a socket, `effPos` unit heights above it, or adds a holder to one that is
    // shown already. `replay` spawns it anew instead; `dontHide` keeps it while the unit is hidden.
    void AddShowEffect(const std::string& name, float effPos = 0, const std::string& socket = {},
                       bool isLockRotate = false, float delayDestroyTime = 0, int dontHide = 0, bool stateEff = false,
                       bool replay = false, std::optional<Rotation> rotate = {});
    // Drops one holder, or all. An effect without holders is freed in the next physics step.
    void RemoveShowEffect(const std::string& name, bool bForce = false);
    bool ContainShowEffect(const std::string& name) const;
    void HideAllEffect();
    // Shows the effects of the unit's buffs again after HideAllEffect.
    void ShowAllEffect();
    // Frees all effects, and shows those of the unit's buffs anew.
    void RefreshAllEffect();
    // Frees all effects and ends the taunt bullet.
    void RemoveAllEffect();
    // Frees the effects that follow something below `equipment`.
    void RemoveEquipEff(const ObjectRef& equipment);
    // Returns the bone of that name, or else the unit's own object.
    ObjectRef GetEffParentSoceket(std::string_view socket) const;

    // Shows an effect for `duration`; a `scale` of 0 means the unit's EffectScale.
    void ShowShortEff(const std::string& name, std::optional<Vec3> position = {}, float scale = 0,
                      const std::string& socket = {}, float posOffset = 0, std::optional<Rotation> rotate = {},
                      float duration = 2, const ObjectRef& lookAtTarget = {});
    // Shows an effect for `duration`, at most once in `interval`.
    void ShowIntervalEff(const std::string& name, float effPos, const std::string& socket, float interval,
                         float duration);
    void ShowUIEff(const std::string& name, std::optional<Vec3> position, float duration);
    // Shows the props of the skill's expression row, each at its time.
    void AllSkillLoadProps(int skillId);
    // Shows one prop at a bone, or for "self" at the unit. A bone that the unit lacks shows nothing.
    void ShowSkillProp(const std::string& name, const std::string& socket, bool follows, float duration);
    void AddHeadImage(const std::string& image);
    void RemoveHeadImage(const std::string& image);
    void SetTargetEffectShow(bool show);
    void ClearTargetEffect();

    void CameraShake(int shakeId) { CameraShakeById(shakeId); }

    void CameraShakeById(int shakeId);
    // Shakes the fight camera, the less the farther `position` is from the local leader.
    void CameraShakeByInfo(const std::shared_ptr<CameraShakeInfo>& info, std::optional<Vec3> position = {});
    // Blurs the fight camera's picture for a while.
    void FakeMotion(const std::shared_ptr<FakeMotionInfo>& info);
    // Takes "name;state", and plays the state on the animators registered under the name.
    void NotifyPlayRelevantAnimator(const std::string& args);

    // ---- Floating texts

    // Shows a text over the unit, if this player is meant to see what `launcher` causes.
    void ShowFloatingMsg(const std::string& text, Game::HUDFloatType type, const UnitRef& launcher = {});
    void AddDamageFloatingInfo(const OnTakeDamageInfo& info);

    void AddQualityFloatingInfo(const OnTakeDamageInfo& info) { AddDamageFloatingInfo(info); }

    void AddMissFloatingInfo(const UnitRef& launcher);
    void AddIgnoreFloatingInfo(const UnitRef& launcher);
    void AddIgnoreSpstFloatingInfo(const UnitRef& launcher, emSpecialState state);
    // Names a state that has just taken hold.
    void AddSpstFloatingInfo(const UnitRef& launcher, emSpecialState state, int skillId);
    void ResistSpstFloatingInfo(const UnitRef& launcher, emSpecialState state, int skillId);
    void ImmuneSpstFloatingInfo(const UnitRef& launcher, emSpecialState state, int skillId);
    // `dotKind` goes from 1 (bleeding) to 5 (EMP).
    void AddDotFloatingInfo(const UnitRef& launcher, int dotKind, int skillId);
    void ResistDotFloating(const UnitRef& launcher, int dotKind, int skillId);
    void ImmuneDotFloating(const UnitRef& launcher, int dotKind, int skillId);
    void AddFloatingWithCD(const UnitRef& launcher, const std::string& key);
    void AddCastSkillFloating(const std::string& key);
    void ShowBufFloat(int buffId, bool isAdd);
    void SkillReadyFloating();
    // Return true, and start the wait, if a text with that key may be shown now.
    bool CheckFloatingMsgCD(const std::string& key, float seconds);
    bool CheckFloatingCDbySkill(int skillId, const std::string& key);
    // Lets the skill's next texts show at once.
    void RemoveFromDicFloating(int skillId);

    DESCRIBE_CLASS(SchoolBaseController, (Engine::Component));

  private:
    struct SkillEffectInfo {
        ObjectRef effObj;
        int count = 1;              // holders
        float delayDestroyTime = 0; // how long looping particles may fade
        bool dontHide = false;
    };

    struct ColliderShape {
        Vec3 center;
        float radius = 0;
        float height = 0;
    };

    void DropDamageCom();
    Game::DamageCompent* GirlAt(int index) const;
    void TryCastMulSKill();
    cUseCount* FindUseCount(int skillId) const;
    cUseCount& AddFullUseCount(int skillId);
    void AppendFoundUnits(std::optional<ECharacterCamp> camp, bool ignoreIsInView);
    void UpdateConveyor();
    void UpdatePushBack();
    void ReleaseUnheldEffects();
    void FreeShownEffects();

    std::shared_ptr<Game::DamageCompent> damageCom;
    Engine::OrderedMap<int, std::shared_ptr<Game::DamageCompent>> damageComs; // of a girl, by squad index
    std::shared_ptr<Game::MonsterTemplateInfo> baseInfo;
    mutable Engine::Ref<SchoolCharacterBase> body;
    mutable Engine::Ref<Engine::CharacterMover> mover;
    ColliderShape authoredCollider;
    int onlineStatus = 0;

    Engine::OrderedMap<int, float> DicSkillCDs; // when each ends
    Engine::OrderedMap<int, std::shared_ptr<cUseCount>> DicSkillUseCount;
    std::vector<int> DispelSkills;
    std::vector<std::shared_ptr<CastMulSKillInfo>> MulSKillLst;
    Units LstFindCtrs;
    std::vector<std::shared_ptr<Game::DamageCompent>> foundComs; // empty between searches
    Vec3 m_ConveyorSpeed;

    Engine::OrderedMap<std::string, SkillEffectInfo> DicEffects;
    bool hasUnheldEffects = false;
    Engine::OrderedMap<std::string, float> DicIntervalEffects; // when each was last shown
    bool bDelHeadImage = false;
    ObjectRef objTargetEffect;

    Engine::OrderedMap<std::string, float> DicFloatingCD; // until when each text waits
    Engine::OrderedMap<std::string, float> DicFloatingCDbySkill;
    float floatingSize = 1;
};

// The attacker behind the battle royale's poison circle.
class SchoolPoisonController : public SchoolBaseController {
    DESCRIBE(SchoolPoisonController, (SchoolBaseController))
};
