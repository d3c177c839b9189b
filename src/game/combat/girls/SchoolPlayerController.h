#pragma once
#include "engine/math/Curve.h"
#include "game/combat/units/SchoolBaseController.h"
#include <array>
#include <map>

namespace Engine {
class Animator;
struct StateInfo;
} // namespace Engine

namespace Game {
class CharacterCard;
class GirlSkill;
class HPComponent;
class TeamMember;
class WeaponItem;
struct DeadSave;
struct FightSkillBaseInfo;
struct GirlSkillExpression;
struct MoveBaseInfo;
enum class emGameEndType : int;
} // namespace Game

namespace Online {
struct ChickenCommandData;
struct DropItemData;
struct DropItemPoolConfig;
class RoomPlayer;
} // namespace Online

class EvadeController;
class MoveController;
class SchoolPlayerCharacter;
class SchoolWeaponBase;
class VehicleBase;
struct SkillAimCfg;
enum class emPlayerAudioState : int;

// The logic half of a girl of a squad. Her TeamMember feeds her movement and attack input; she turns it into animator
// parameters, and the animation's events make her weapon fire. Each topic below has a source file of its own.
class SchoolPlayerController : public SchoolBaseController {
  public:
    using Vec2 = Engine::Vec2;
    using GirlRef = Engine::Ref<SchoolPlayerController>;
    using Arguments = std::vector<Engine::Value>;
    using AimConfig = std::shared_ptr<SkillAimCfg>;
    using Vetoes = Engine::Event<bool()>; // one listener that returns false forbids

    static constexpr int InvincibleSkillId = 71003; // the buff of a skill that makes her invincible
    static constexpr int JumpSkillId = 5431;        // the buff of a jump

    // ---- Life, and who may control her

    Engine::Ref<SchoolPlayerCharacter> character;
    Engine::Ref<Game::TeamMember> member;
    std::shared_ptr<Game::PlayerFightingData> fightingData;
    Engine::Ref<EvadeController> evadeController;
    Engine::Ref<MoveController> moveController;
    Engine::Ref<Game::HPComponent> hpComponent;
    Vetoes callCanMoves;
    Vetoes callCanRotate;
    Vetoes callCanEvades;
    std::vector<Engine::Callback<void()>> DealyPool; // run in order once no tactical skill is being cast
    bool isEndGame = false;
    bool isCanMove = true; // as far as skills and animation events are concerned
    bool isGJCanMove = true;
    bool isCanRotate = true;
    bool ForbiddenTacticalSkill = false;
    bool ForbiddenShot = false;
    bool ForbiddenReload = false;

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void PhysicsStep() override;
    void Disabled() override;
    void Destroyed() override;

    // Builds her model, weapon and combat component; the squad calls it once.
    void InitMemberData(const Engine::Ref<Game::TeamMember>& squadMember,
                        const std::shared_ptr<Game::PlayerFightingData>& data);
    void DoInitGirlSkill(const std::shared_ptr<Game::TeamFighting>& team,
                         const std::shared_ptr<Game::PlayerFightingData>& data);
    // Returns her to neutral control: ends skill, evade, fire, hurt and ride, and shows body and weapon.
    void ResetState();

    // Returns true if she takes input now. Each flag leaves one obstacle out of account.
    bool CanControllerPlayer(bool ignoreEvade = false, bool ignoreSkill = false,
                             bool ignoreTacticalSkill = false) const;
    bool IsCanMove() const override;
    bool IsCanRotate() const;
    bool IsCanEvade() const;

    bool IsGameOver() const { return isEndGame; }

    bool IsMoveUpdate() const { return !IsOnline(); }

    bool IsMyself() const override { return true; }

    // Null while she belongs to no squad.
    std::shared_ptr<Game::TeamFighting> Team() const;
    std::shared_ptr<Online::RoomPlayer> RoomPlayer() const;
    // Also returns true while she belongs to no squad.
    bool InLocalTeam() const;
    // Null until her model is built.
    Engine::Ref<Engine::Animator> animator() const;
    Engine::Ref<Engine::Animator> hairAinmator() const;
    // Returns her rune bonuses by name, for the developer panel.
    std::map<std::string, float> GetRuneAttrDic() const;

    // ---- Movement

    DEFINE_NESTED_ENUM(CheckFallMode, int, Normal, ForPoint)

    static inline CheckFallMode checkFallMode = CheckFallMode::Normal;
    static inline Vec3 FallBackPoint;       // where ForPoint puts back a girl who has fallen below it
    static inline bool CheckedFall = false; // in this level

    float moveSeepRate = 1;
    float teamAdditionSpeed = 1; // lets her catch up with her squad
    float serverSpeed = 1;
    bool isServerMove = false; // she walks along serverMoveDir
    Vec3 serverMoveDir;
    bool returnToRank = true;
    bool isJump = false;

    float MoveSpeed() const override;
    // Makes her walk that way from now on; zero stops her.
    void SetMoveDirection(Vec3 direction);
    // Moves her straight there, as far as walls allow.
    void MoveTo(Vec3 position);
    void SetRotation(Rotation rotation);
    // Jumps to `endPos` in `seconds`; `gravity` is negative.
    void BeginJump(Vec3 endPos, float seconds, float gravity);
    // Sets the speed of body and hair.
    void SetAnimatorSpeed(float speed);
    // Returns true if the animator has a controller that knows how to walk.
    bool IsSpeedAnimator() const;
    void NavMeshOb(bool isEnable);
    // At a level's end, warns its designer if it had no fall-off check.
    static void CheckFallOffSetting();

    // Starts a skill's dash, unless one is running.
    void MoveSkill(const std::shared_ptr<Game::MoveBaseInfo>& info, const UnitRef& target);
    void EndMoveController();
    // Starts an evade; returns false if she can't.
    bool EvadeHandler();
    bool GetIsInEvadeState() const override;
    // Returns true if an evade swallows this move input. An evade that may end is ended by it.
    bool GetIsInEvade();

    // ---- Targets

    float AutoAttackAngle = 0;      // of the cone in which an aimed search looks
    float AutoAttackRadiusDist = 3; // how near automatic movement comes to a target
    UnitRef lastFindTargetTrans;
    std::array<UnitRef, 2> findTargets; // the best and the second best
    int grassId = 0;
    bool IsInGrass = false;
    bool IsGrassMat = false;
    bool IsMeshShow = true;

    float AutoAttackRadius() const { return _autoAttackRadius; }

    void SetAutoAttackRadius(float radius);
    // Takes radius and follow distance from the fight data, or else from her weapon.
    void UpdateAttackRadius(const std::shared_ptr<Game::PlayerFightingData>& data);
    // Returns the best enemy in sight, or else the squad's target; a result holds for 0.2 s. Without `bAutoAmin` only
    // enemies in the cone around `direction` count.
    UnitRef AutoFindTarget(Vec3 direction, float radius, float angle, bool bAutoAmin, bool isMelee = false);
    // Fills findTargets from the candidates, and returns the best.
    UnitRef AutoFindTarget(const Units& candidates, Vec3 direction, float angle, bool bAutoAmin);
    // Takes over the targets that the room server chose.
    void SetTargets(const UnitRef& first, const UnitRef& second);

    bool HasTarget() const { return static_cast<bool>(findTargets[0]); }

    // Returns false if the other girl hides in another patch of grass and is not attacking.
    bool CanSee(const GirlRef& other) const;

    // ---- Firing

    Engine::Event<void(const std::string& state)> callWeaponAnimator; // the weapon models listen
    bool isChangeBullet = false;                                      // a reload was asked for and is not over

    // The attack input is held; a short `direction` leaves the aim to her.
    void SetAttackStart(Vec3 direction);
    void SetAttackEnd(Vec3 direction = {});
    void StopFiring();
    // Starts the reload, unless she can't be controlled or may not reload.
    void ChangeBullet();
    void SetHaveBullet(bool hasBullets);

    void SetFullBullet(bool isFull) { SetHaveBullet(isFull); }

    void NotifyPlayWeaponAnimator(const std::string& state) { callWeaponAnimator(state); }

    // Returns the seconds that her weapon charges; 0 if it doesn't.
    float GetWeaponStorageTime() const;
    void OnChangeAtkSpeed() override;
    // Returns the seconds that a state lasts at speed 1.
    float GetAnimationLength(Engine::StateInfo state) const;

    // ---- Weapon and squad

    std::array<ObjectRef, 2> Weapons;          // the right and the left model
    std::vector<std::uint32_t> lastWeaponGDPL; // the weapon before a skill changed it
    std::vector<std::uint32_t> soonWeaponGDPL; // the weapon that a skill is about to give her
    float fireMoveSpeedPunishReduceRate = 1;

    // The component that fires, and the item that it fires; both may be null.
    Engine::Ref<SchoolWeaponBase> CurrentWeapon() const;
    std::shared_ptr<Game::WeaponItem> CurrWeapon() const;
    std::string CurrWeaponPowerStr() const override;
    int GetCurrentAmmo() const override;
    int GetMaxAmmo() const override;
    void SetAmmoRate(int rate) override;
    void AddAmmo(float rate) override;
    void AddCurrWeaponAmmo(int count, float rate) override;
    void SealWeaponSkill(int type) override;
    void UnsealWeaponSkill() override;
    void AddSkillEnergy(int energy, float rate);
    std::string CastSpecialSkillErrMsg() const;
    // Returns her weapon's G, D, P, L, level and breakthrough level; empty without a weapon.
    std::vector<std::uint32_t> GetCurrentWeaponGDPL() const;
    // Return true if that weapon is about to be hers, or is in her hands.
    bool CheckRepeatChangeWeapon(int genre, int detail, int particular, int grade, int level) const;
    bool ChangeHasWeapon(int genre, int detail, int particular, int grade, int level) const;
    // Returns true if the squad meets all values. A positive one asks for a girl of her own who has it; a negative one
    // for any main or deputy card with its amount; those from -1000 down are optional.
    bool CheckTeamAtt(CastLimit_TeamCheckType type, const std::vector<int>& checkVals) const override;
    // Switches the controller to the squad's girl at `index`.
    void CallFriend(int index, const std::shared_ptr<Game::PlayerFightingData>& data);

    // ---- Tactical skills

    static inline bool IsIgnoreEffect = false; // showing and hiding the body leaves the effects alone

    std::vector<Engine::Curve> cameraDarkenTime; // by the darken type of a big skill
    int tacticsSkillId = 0;                      // that is being cast, or was last
    int tacticsSkillLevel = 0;
    std::optional<Vec3> tacticsSkillPos;
    bool SkillSuperArmor = false;
    bool Invincible = false; // by the playing skill

    // Returns true while an animated tactical skill plays.
    bool IsSkill() const { return isTacticalSkill; }

    // Returns true if a skill with that aim configuration may start now.
    bool CheckTacticsSkill(const AimConfig& aimCfg);
    // Casts, and returns whether that went through. `dir` is the aim input and `range` its length in the world;
    // `moveDir` is the move input. Both are screen directions, or with `notDealDir` the world's x and z.
    bool RealCastSkill(int skillId, int level, Vec2 dir, float range, const AimConfig& aimCfg, Vec2 moveDir,
                       int girlIndex, bool isLocalCast, bool notDealDir);
    // Checks, then casts locally with screen directions.
    bool StartTacticsSkill(int skillId, int level, Vec2 dir, float range, const AimConfig& aimCfg, Vec2 moveDir,
                           int girlIndex);
    void OpenCutIn(const std::shared_ptr<Game::GirlSkillExpression>& expression);
    void OpenCutIn(const std::shared_ptr<Game::CharacterCard>& from, const std::shared_ptr<Game::CharacterCard>& to);

    // Reports the result of a cast to the skill buttons.
    void EnterCD(bool success, int skillId, int girlIndex, bool isLocal, bool isMoveSkill);
    // Reports the result of a cast that was not predicted locally.
    void OnNotifyUseSkillRet(bool success, int skillId, int girlIndex);
    // Advances the cool-down of the squad's move skill by one physics step.
    void TeamUpdateSkillCD();
    void ReduceSkillCD(float seconds);

    // ---- Hurt, death and revival

    std::shared_ptr<Game::DeadSave> DeadSave; // her rescue marker in the HUD
    ObjectRef DeadEffect;
    ObjectRef DeadEffect1;
    ObjectRef IsInRescue;
    bool isDieing = false;   // the death animation plays
    bool isDealDead = false; // her death has been handled

    void OnAddHP(int amount, int overflow, int skillId) override;
    void OnTakeDamage(OnTakeDamageInfo& info) override;
    void NotifyDeath(const OnTakeDamageInfo& info) override;
    void OnResurrection() override;
    void OnPlayerHurt();
    void OnPlayerHurtFly();
    void PlayHitEffect();
    // Plays her death, and tells her squad, the statistics and the level.
    void DealDie();
    // Switches her off after the tombstone delay of the combat tables.
    Engine::Routine ShowTombstone();
    // On an online client, attaches an effect to her and returns it; with `isFree` it goes after `seconds`.
    ObjectRef PlayOnlineEffect(const std::string& path, float seconds, bool isFree);

    // Online only: restores her hit points, skills and shield, after a rescue or with her whole squad.
    void Revive(bool isTeam = false);
    void AfterRevive();

    void InRevive() { isRevive = true; }

    bool IsRevive() const { return isRevive; }

    void ReviveEnd();

    void DealRevive() { isDealDead = false; }

    // Returns the share of her hit points with which a rescued girl stands up in this kind of room.
    static float ReviveHp();

    // ---- Control states

    bool isHurt = false; // knocked flying
    bool isFrozen = false;
    bool isParalysis = false;
    bool isStun = false;
    bool isChaos = false;
    bool isRevive = false;
    bool isMerge = false;
    bool isTransformers = false;
    bool bQTE = false; // plays an interaction

    bool Frozen() override;
    bool Paralysis() override;
    bool Stun() override;
    bool Chaos() override;

    bool Voodoo() override { return true; }

    void RemoveFrozen() override;
    void RemoveParalysis() override;
    void RemoveStun() override;
    void RemoveChaos() override;
    void RemoveControlStates();
    bool isHardControl() const;

    bool InitiativeImmutable() const { return isHardControl() || isTacticalSkill; }

    bool GetIsInControlState() const { return isFrozen || isParalysis; }

    // Gives her a transformer's look for `seconds`, or with 0 until GirlTransformersOver.
    void GirlTransformers(int id, float seconds) override;
    void GirlTransformersOver();
    // Hides her while she is merged with another girl.
    void OnMerge(bool merge);
    void OpenTransparency();
    // Waits until she stands or runs again, then ends what a skill, a hurt or an interaction began.
    Engine::Routine RecoveryNormalState();
    // Starts RecoveryNormalState so that ResetState can stop it.
    void OnlineRecoveryNormalState();
    // Ends the move skill's invincibility and the squad's move.
    void ResetMoveSkillState();

    // ---- Vehicles and interactions

    Engine::Ref<VehicleBase> vehicleBase;
    bool bGetOnVehicle = false;
    ECharacterCamp lastCharacterCamp{}; // before the ride, during which she is neutral

    bool IsOnVehicle() const { return bGetOnVehicle; }

    // Return false if she can't.
    bool GetOnVehicle(const Engine::Ref<VehicleBase>& vehicle);
    bool GetOffVehicle();
    // Every way off a vehicle ends here, usually with her animation.
    void NotifyGetOffAnimatorEnd();
    bool NotifyPlayQTEStart();
    void NotifyPlayQTEEnd();

    // ---- Animation events

    // Casts the pending tactical skill: at its target, or at her own position when there is a text.
    void NotifyAnimtorCastTacticsSkill(const std::string& position);
    // "1" switches these on, any other text off.
    void NotifyLockMove(const std::string& text);
    void NotifyFollowTarget(const std::string& text);
    void NotifyAnimtorHitSelf(bool hide);

    void NotifyMoveSkillEnd() { EndMoveController(); }

    void AnimPlayAudioChangeBullet() { NotifyPlayWeaponAnimator("ChangeBullet"); }

    void NotifyPlayWeaponFocusAnimator() { NotifyPlayWeaponAnimator("focus"); }

    void AnimatorEventCastSpecialSkill();
    // Takes "name;min;max" or "name;min;max;percent", and sets that sound parameter at random.
    void AnimEventSetRTPC(const std::string& text);

    // ---- Voice and the end of the game

    // Plays her voice for a situation, and returns the playing id.
    std::uint64_t PlayAudioFormPlayer(emPlayerAudioState state, const ObjectRef& target);
    void GameEndPlayAudio(Game::emGameEndType reason);
    void PlayWinnerOrLoserAnimation(bool hasWon);
    // Handles the event OnNotifyGameEnd, whose first argument is the emGameEndType.
    void NotifyGameEnd(const Arguments& arguments);

    // ---- Battle royale

    struct ChickenRecordData;
    struct PlayerChickenItemData;
    struct PlayerChickenReplaceWeaponData;

    std::shared_ptr<ChickenRecordData> chickenRecordData;
    std::shared_ptr<PlayerChickenItemData> chickenItemData;
    std::shared_ptr<PlayerChickenReplaceWeaponData> chickenReplaceWeaponData;
    Engine::Event<void(int itemId)> eventNewItemData;
    Engine::Event<void()> eventEnterWeapon;
    Engine::Event<void()> eventExitWeapon;
    Engine::Event<void()> eventChangeWeapon;
    Engine::Event<void()> eventWeaponShot;
    Engine::Event<void()> eventCastSkill;
    Engine::Event<void(int kills)> eventNewKilledCount;
    Engine::Event<void(const UnitRef& killer, const GirlRef& victim)> eventPlayerKilledOtherPeople;

    // Gives her the default loadout, and lets her listen to the battle royale's commands until ChickenOnDestroy.
    void InitChickenData();
    void ChickenOnDestroy();
    // Returns the weapon of a row of the loot pool, or null.
    static std::shared_ptr<Game::WeaponItem> CreateOneWeapon(int itemID);
    bool CheckIsSelf(int roomPlayerIndex) const;

    // Her loadout. Outside a battle royale it is empty.
    std::vector<std::shared_ptr<Game::WeaponItem>> GetWeapons() const;
    std::shared_ptr<Game::WeaponItem> GetMainWeapon() const;
    int GetMainWeaponItemID() const;
    int GetWeaponIndexNow() const;
    bool GetIsUseDefaultWeapon() const;
    std::array<std::shared_ptr<Game::GirlSkill>, 2> GetChickenSkill() const;
    int GetBulletNumber() const;
    int GetBulletMaxNumber() const;
    // Returns true while she stands at a weapon for which she has no room.
    bool IsPlayerEnterWeaponRange() const;

    // Adds a row of the loot pool to her loadout. Returns false if it doesn't fit.
    bool OnPickItem(int itemID);

    // On a client, these ask the room server.
    void ClickChangeWeapon() const;
    void ClickCastSkill(int skillIndex) const;
    void ClickReplaceWeapon() const;

    // On the room server; each tells the clients what has changed. The first returns true if she takes the item.
    bool ServerEnterDropItem(const Online::DropItemData& dropItemData);
    void ServerExitDropItem(const Online::DropItemData& dropItemData);
    // Swaps the weapon in hand for the one at which she stands, if that is the one with this id.
    void ServerReplaceWeapon(int weaponGUID);
    void ECChangeWeapon();
    // Lets a client switch her weapon: once in a step, while she lives.
    void ServerChangeWeapon();
    // Tells the client of a player who has come back what her girl carries.
    void ServerSendLoadout() const;
    // Spends the ammunition of one bullet; returns false if there is too little.
    bool ServerWeaponShot(int skillId);
    // Empties the slot of a picked skill that she has cast.
    void ServerUseUpSkill(int skillId);

    // Her kills and her result, on the room server.
    enum class SurvivalType { Died = 1, LastSurvivor };
    void RecordAddTotalDamage(int damage);
    void KilledPlayer(const GirlRef& victim);
    void OnDieadByPoison(const Engine::Ref<SchoolPoisonController>& poison);
    void OnServerExitChickenLogic(SurvivalType survivalType);

    // On a client, plays her arrival while the fight screen is hidden.
    void OnEnterBattleGround();

    DESCRIBE_CLASS(SchoolPlayerController, (SchoolBaseController));

  private:
    class FireLoop;
    class TacticalCast;

    struct Jump {
        Vec3 velocity;
        float gravity = 0;
        float elapsed = 0;
        float duration = 0;
    };

    void RunDeferredActions();
    bool IsDashing() const;
    void EndEvadeAndDash();

    void UpdateMove();
    void UpdateRotation();
    void UpdateAnimation();
    void UpdateJump();
    void EndJump();
    void UpdateChaos();
    void DealChaos();
    void DoCheckFallOff();
    void SetLayerWeight(bool upperLayersOn);
    void Face(Rotation rotation);

    void TargetEffect();
    void SearchTargets(Vec3 direction, float radius, float angle, bool bAutoAmin);

    Engine::Routine ConfigPrepareFire();
    void ConfigFireControllerStart();
    void startAttackUpdateTarget();
    Vec3 AimAtTargets();
    void TryChangeBetweenFireTime();

    Engine::Routine SkillLoadProps(int skillId, AimConfig aimCfg);
    Engine::Routine SetGoldenLight(bool isActive);
    void BeginSkillAnimation(const SkillAimCfg& aimCfg);
    bool AdmitOnServer(const Game::FightSkillBaseInfo& skill);
    void ReportCast(int skillId);
    void UpdateSkillCDs();

    void DealTakeDamage(const OnTakeDamageInfo& info);
    void CheckDeathAnimation();
    void StandUpIfRaised();
    void onPlayerDie();

    void HoldPose(bool& stateFlag);
    void ReleasePose(bool& stateFlag);
    void EndSkillState();
    // Ends what a cast keeps up: its protections, and the timers of its locks.
    void EndCast();

    using ChickenCommand = Online::ChickenCommandData;
    void ListenToChickenCommands(bool listens);
    bool IsAboutMe(const ChickenCommand& command) const;
    bool OnPickWeapon(const Online::DropItemPoolConfig& row);
    bool OnPickSkill(const Online::DropItemPoolConfig& row);
    bool OnPickBullets();
    void ChangeNextWeapon(const ChickenCommand& command);
    void OnChickenCastSkill(const ChickenCommand& command);
    void OnReplaceWeapon(const ChickenCommand& command);
    void ClientOnPickItem(const ChickenCommand& command);
    void ClientOnEnterWeapon(const ChickenCommand& command);
    void ClientOnExitWeapon(const ChickenCommand& command);
    void ClientOnWeaponShot(const ChickenCommand& command);
    void ClientOnKilledOther(const ChickenCommand& command);
    void ClientOnPlayerDie(const ChickenCommand& command);

    void RecordKillPeople();
    void OnPlayerDead(const Arguments& objs);
    void OnDeadShow();
    void OnClientExitChickenLogic(Game::emGameEndType endType);

    Rotation moveRotateToDirection;
    Rotation attackRotateToDirection;
    float fireRotateSpeed = 1;
    bool isFireRotate = false; // the aim owns her rotation
    bool isFollowTarget = false;
    bool clickEvadeBtn = false; // the press that began an evade is not consumed yet
    Jump jump;
    Vec3 lastChaosPosition;
    float chaosTime = 0; // seconds that she has been stuck
    float checkTime = 0; // real time of the last fall-off check

    float _autoAttackRadius = 8;
    float lastAutoFindTargetTime = 0;
    bool attackUntilTargetInvalid = false;
    bool isMultiTarget = false; // twin guns aim between two targets
    bool isIdle = false;
    std::uint32_t updateTargetTimer = 0;

    bool isTouchFire = false;
    bool ChangeBulletAnimateStart = false;
    bool hasAtkSpeedChanged = false; // and a playing attack is not re-timed yet
    Vec3 cacheFireDir;
    ObjectRef cacheFireTarget;

    bool isSkill = false; // a big skill plays
    bool isTacticalSkill = false;
    bool isTacticalKeepAutoTarget = false;
    std::vector<std::uint32_t> castTimers; // of a cast's locks
    ObjectRef hitEeffectGameObject;
};
