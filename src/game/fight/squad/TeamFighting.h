#pragma once
#include "engine/math/Vec.h"
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include "game/combat/units/SchoolBaseController.h"
#include <array>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace Online {
class RoomPlayer;
}

namespace Game {
class BigWorldLoader;
class CardGroup;
class FightKill;
class GameTrigger;
class GirlSkill;
struct MoveBaseInfo;
class PlayerCenter;
class PlayerFightingData;
class TeamMember;

// Returns false for the direction that means "stop" or "no aim".
inline bool IsNonZero(Engine::Vec3 direction) { return direction.SquaredLength() > Engine::SmallestFloat; }

// The girls whom one room player steers: they move in formation, fire together, and share a shield and a move skill.
// The room player owns the squad and steps it, offline, on clients and on the room server alike.
class TeamFighting : public std::enable_shared_from_this<TeamFighting> {
  public:
    using Vec3 = Engine::Vec3;
    using Member = Engine::Ref<TeamMember>;
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    static constexpr int MoveSkillId = 20068;
    static constexpr float DelayMoveTime = 0.15f; // seconds for which one girl walks ahead when a drag starts
    static constexpr float TimeCell = 1.5f;

    // Life and steps (TeamFighting.cpp).
    void Begin();
    // Makes a girl for each entry that isn't null. `idx` is the room player's place in the room from 0, or negative
    // for the lone local player. Returns the centre.
    Engine::Ref<PlayerCenter> SpawnPlayer(const std::vector<std::shared_ptr<PlayerFightingData>>& list,
                                          const ObjectRef& bronPlace, int idx);
    // Destroys the girls. The squad can be spawned again.
    void End();
    void Update(float deltaTime);
    void FixedUpdate(float deltaTime);
    void LateUpdate();

    static std::shared_ptr<TeamFighting> GetLocalTeam();
    bool IsLocalTeam() const;

    int memberCount() const { return static_cast<int>(members.size()); }

    // Returns the member at this place, or null.
    Member GetMember(int idx) const;
    std::shared_ptr<CardGroup> GetMemberCardGroup(int idx) const;
    std::vector<Member> GetAliveMemberList() const;

    void SetAutoController(bool value);
    static void SetAutoController(bool value, const std::shared_ptr<TeamFighting>& team);
    void IgnoreGirlsCollision(bool ignore);
    // Counts AliveGirlCount anew.
    void CountAliveGirls();
    void SetServerSpeed(float speed);
    // Moves the centre there and the girls around it.
    void TelePortation(Vec3 targetPosition);
    // Streams the battle royale's map around that object from now on.
    void SetBattleBornPlace(const ObjectRef& centerObject);

    // Movement and targets (TeamFightingMove.cpp). A zero direction stops the squad.
    void SetMoveDirection(Vec3 tmpDirection);
    void ResetVector();
    void ResetFirstMove();
    Vec3 CenterPosition() const;
    void UpdateCenterPosition();
    void UpdateTeamTarget();
    void UpdateCameraTarget();
    // Switches the local squad's tank formation. Returns false in the frame in which a standing squad leaves it.
    static bool FormationOpenAndClose();
    ObjectRef GetNearestTarget() const;
    Member FindNearestMember(Vec3 position) const;
    Vec3 GetAliveGirlForward() const;

    // Attacks and skills (TeamFightingAttack.cpp). A zero direction lets each girl find her own target.
    void SetAttackStart(Vec3 tmpDirection);
    void SetAttackEnd(Vec3 tmpDirection);
    // Returns the position of the monster in range that lies closest to the aim, if one is close enough.
    std::optional<Vec3> DragingConverge(Vec3 tmpDirection) const;
    // Returns true if no girl may shoot.
    bool ForbiddenShot() const;
    // Reloads girl `any` after a delay in seconds; with -1 for either, the squad chooses both.
    void ChangeBullet(float NextReloadTime, int any);
    // Casts a skill as its button would. Returns false if it is not ready.
    bool FireSkill(const std::shared_ptr<GirlSkill>& skill, bool bDraging, bool isKeybord,
                   std::optional<Engine::Vec2> dir = {});
    void NotifyBeginUseSkill(int skillid);
    // A girl has begun the move skill's dash.
    void MoveSkill();
    bool IsSkillMoving() const;
    // Gives all girls one new, full record of the move skill's charges.
    void ShareMoveSkillCharges();
    // Rescales the move skill's cool-down after MinusEvadeRecoverRate has changed.
    void ChangeMoveSkillCDRate();
    // Returns true if the level's combat power lies at least `overVal` above the leader's.
    bool GetSuppressStatus(int overVal) const;
    // Return true if every living girl has the state, or one of the states. A null team means the local one.
    static bool TeamHaveState(emSpecialState state, const std::shared_ptr<TeamFighting>& team = {});
    static bool TeamHaveState(std::span<const emSpecialState> slst, const std::shared_ptr<TeamFighting>& team = {});
    float GetEnergyRecoverySpeed() const;

    // The shield (TeamFightingShield.cpp).
    float currShield() const { return shield; }

    // An online client ignores this once the squad has spawned: there, only the server sets the shield.
    void SetCurrShield(float value);

    void ServerShieldSync(float val) { shield = val; }

    void ShieldWork(float deltaTime);
    void CheckShieldBreak();
    // Pauses the regeneration. Call it whenever the shield absorbs a hit.
    void ChangeShieldRateByDamage();
    // Takes a dying girl's share out of the shield and its capacity.
    void DeathShield(const Engine::Ref<SchoolPlayerController>& girl);
    void AddShieldAuto(float value, int skillId);   // regeneration
    void AddShieldEcAuto(float value, int skillId); // skills and pick-ups
    void AddShield(float preShield);                // in per cent of the capacity
    float GetTotalLiveActualShield() const;
    // Returns the share of the living girls who may gain shield.
    float GetForbiddenHPArgment() const;

    // Deaths, the lead, and girls who come and go (TeamFightingMembers.cpp).
    void OnGirlDeath(const Member& member);
    void OnGirlRevive(const Member& member);
    // A script has destroyed her: the squad goes on as after a death. Does nothing for a girl whom the squad itself has
    // taken out before.
    void OnGirlDestroyed(const Member& member);
    // Hands the lead to the first living squad girl who passes the check. Returns false if there is none.
    bool ChangeLeader(const Engine::Callback<bool(const Member&)>& check = {});
    // Returns the seconds for which a dead squad can be rescued.
    static float MaxTeamRemainTime();
    // Switches a girl in or out; with `die`, going out is her death. The leader can't be switched out.
    void SetMemberEnabled(const Member& member, bool enabled, bool die);
    // Gives a girl (the leader, if null) a new body for her fight data, or with `clear` takes her out of the squad.
    void ChangeModel(Member cGirl, bool clear, bool isAssist);
    // Appends a girl to the spawned squad, beside the leader.
    Member AddMember(const std::shared_ptr<PlayerFightingData>& data);
    // Heals the living girls who may be healed, by a percentage of their maximum.
    void TakeHealthPack(int percent);
    void HidenSelf(bool bHiden, bool bInfluencesGuide, bool isAllRender, int paramHideSelfWeight);
    void HidenWeapon(bool bHiden, bool isKeepHide);
    void OnEnterTeamTrigger(const Engine::Ref<GameTrigger>& entered);
    void OnDealTeamTriggerEvent(const Engine::Ref<GameTrigger>& handled);

    static inline bool IsOpen = true;                  // girls fight as a squad
    static inline bool isPause = false;                // no squad takes physics steps
    static inline bool isOpenExpressionChange = false; // girls make a face when they are hit
    static inline float MemberRescueRange = 2.5f;
    static inline float TeamRescueRange = 2.5f;
    static constexpr float ShieldTickSeconds = 0.1f; // between two steps of its regeneration

    std::weak_ptr<Online::RoomPlayer> roomPlayer;
    int TeamId = 0;
    std::vector<Member> members; // a girl's place here is her index for skills and the screen
    Member leader;
    Engine::Ref<PlayerCenter> center;
    Engine::Ref<BigWorldLoader> bigWorldLoader;
    Vec3 bornPos;
    bool InitComplete = false;
    int AliveGirlCount = 0; // alive and on the field
    int maxTeamHp = 0;
    int currTeamHp = 0;
    Engine::Ref<GameTrigger> trigger; // the last one entered
    std::shared_ptr<FightKill> fightKill;
    std::vector<float> damageRank;

    // Control.
    bool bAutoController = false;
    std::uint32_t bAutoSkill = 7; // a bit for each girl whose skill is cast automatically
    bool outControFire = false;   // the player holds the fire stick
    bool outControMove = false;   // the player holds the move stick
    bool isFiring = false;
    bool isMoving = false;
    bool moveSeepLimit = false; // girls who reload while the squad fires walk slowly

    // The formation.
    float MoveTimeCount = 0; // seconds since the drag began
    bool isChangedVector = true;
    float TimeCount = 0;
    bool IsOpenTeamVec = true;    // the girls keep their spacing
    int CloseTeamVecTime = 0;     // member updates during which a displaced girl doesn't switch the spacing on
    bool bTankMode = false;       // the player's setting
    bool ChangeFormation = false; // the tank formation is active
    bool Merge = false;           // the girls are merged into one body
    Engine::Ref<SchoolBaseController> target;
    std::vector<ObjectRef> TargetList; // the girls' targets, each once

    // The move skill, the reload rhythm and the skill energy.
    std::shared_ptr<GirlSkill> TeamMoveSkill;
    bool IsCastMovingSkill = false;
    bool IsCastMovingSkillSuccess = false;
    int moveCount = 0;               // girls whose cast of the move skill has failed
    float MinusEvadeRecoverRate = 1; // factor on its cool-down
    bool move_sync = true;           // the gate of predicted casts, as TeamMember::main_sync
    int move_syncVersion = 0;
    int Move_Girl = 0;         // fight-data index of the girl who cast it last
    bool PrepareReload = true; // the next attack schedules a reload
    float MagicEnergyCache = 0;
    int CurEnergy = 0;
    float hitEnergy = 0;
    float EnergyCount = 0;

    // The shield. Times are in seconds; "Pre" values are shares of maxShield for each tick of 0.1 s.
    int initMaxShield = 0; // without changes by skills
    int maxShield = 0;
    float ShieldRate = 1; // how full it was at the last regeneration
    float ShieldPre = 0;  // the one in use of the next two
    float StableShieldPre = 0.002f;
    float InjuredShieldPre = 0;
    float _ShieldPre = 0;        // of the last tick, with all modifiers
    bool ShieldChillDown = true; // no hit for ShieldChillDownTime
    float ShieldChillDownTime = 5;
    float WaitChillDownTime = 0;
    bool ShieldBreak = false;
    bool ShieldReset = false;  // it has come back; an automatic skill clears this
    float resetShieldTime = 8; // without a hit, before a broken shield comes back
    float resetRate = 0.05f;   // the share that it comes back with
    float runeRecoverRate = 0;
    float shieldRecoverRate_Ex = 0;
    float shieldRecoverRate = 0;

    // The rescue of a dead squad, in online fights.
    bool IsTeamDead = false;
    bool IsBeRescued = false;
    bool NeedMoneyForLive = false;
    float TeamRemainTime = MaxTeamRemainTime();
    float NextSendRemainTime = 15;

    DESCRIBE_CLASS(TeamFighting, ());

  private:
    static constexpr float CenterHeight = 0.15f;

    ObjectRef NewGirlObject(const ObjectRef& parent, int player, int slot) const;
    ObjectRef NewUnderfooting(const ObjectRef& girl) const;
    void SpawnMember(const std::shared_ptr<PlayerFightingData>& data, const ObjectRef& bronPlace, int player, int slot);
    void Equip(TeamMember& member);
    void InitLocalTeam();
    void InitAutoController();
    void InitLocalInfo();
    void UpdateHpRings();
    void StepMember(TeamMember& member, float deltaTime);

    bool DecidesMovement() const;
    void MoveMembers(float deltaTime, bool settled);
    void SteerAsOne(Vec3 direction);
    void ChooseFirstMover(Vec3 direction);
    ObjectRef FarthestFrom(Vec3 point) const;

    bool KeepsAutomaticAim() const;
    void FinishReload(float delay, int girl);

    bool TryResetShield();
    void EndChillDown();
    void RegenerateShield(float deltaTime);
    int GainShield(float value);

    bool PassLeadOn();
    void SetLeader(const Member& member);
    void ShowLeaderMoveSkill();
    void DestroyBody(TeamMember& member);
    void RemoveMember(const Member& member);
    void ReplaceBody(const Member& old, bool isAssist);

    std::shared_ptr<SchoolBaseController::cUseCount> moveSkillCharges; // all girls spend the same ones
    float shield = 0;
    float frameShieldGain = 0; // by skills and pick-ups, not shown yet
    float nextShieldTick = 0;
    std::vector<float> TimeLimitList; // the delays of the last reloads
};
} // namespace Game
