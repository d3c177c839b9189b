#pragma once
#include "core/events/GameEvent.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/fight/monsters/AIData.h"
#include <optional>

namespace Engine {
class Collider;
class MachineState;
} // namespace Engine

namespace Game {
class DropObject;
}

class SchoolAICharacter;

// A number that a monster's state machine stores for itself.
DEFINE_ENUM(eFsmState, int, FSM_State_1, FSM_State_2, FSM_State_3, FSM_State_4, FSM_State_5, FSM_State_6, FSM_State_7,
            FSM_State_8, FSM_State_9, FSM_State_10)

// The logic half of a monster, NPC or destructible; SchoolAICharacter on the same object is its body. The monster's
// state machine decides what it does; this class holds its targets and executes its skills. On an online client both
// targets come from the server, and whatever would choose one does nothing.
class SchoolAIController : public SchoolBaseController {
  public:
    using FoundDrops = Engine::OrderedMap<Engine::Ref<Game::DropObject>, float>; // with their distances

    // Set by the spawner before Init
    std::string BatchId; // monsters of one batch wake together, and level scripts address them by it
    AIData::EAICharType charType = AIData::EAICharType::EACT_Normal;
    bool IsActiveAttack = true; // a passive monster waits until it is woken
    std::vector<ECharacterCamp> priorityAttackCamp;
    std::string priorityAttackBatchId;    // if set, priority targets must be of this batch
    bool bLockPriorityAttackCamp = false; // keeps the priority when it is hurt
    bool IsDropItem = false;              // drops the level's items
    bool bDontDropHE = false;             // never drops health and energy packs
    int DropID = 0;
    int DropCount = 0;
    std::vector<Vec3> CustomPath; // for AI_MoveByCurve
    std::optional<AIData::FSpawnEnemyPlayerModelParam> PlayerModel;

    // From the template row; ranges are in metres
    bool CanRolled = false;
    float SightRange = 0;
    float ActiveAIAtkRange = 0; // a passive monster wakes when the local leader comes this near
    float AtkRange = 0;

    // From the prefab
    int deathCastSkill = 0; // cast by a two-model monster that a girl has killed

    // Kept for the state machine's actions
    bool isInited = false;
    float MoveSpeedRate = 1;
    eFsmState fsmState = eFsmState::FSM_State_1;
    float LastHealthRatio = 0;
    float InvincibleTime = 0; // seconds until InvincibleSkillId is removed
    int InvincibleSkillId = 0;
    int customPathIdx = 1; // the next point of CustomPath
    int isCanMove = 1;     // 0 while the game is paused
    bool isCanCastSkill = true;
    bool bFirstLookTarget = false;     // turn to the cached target when a skill's animation starts
    bool IsCanChangeDirection = false; // lets SetFaceTarget through

    // Life (SchoolAIController.cpp)
    void Init(int Tid);
    void InitExtParams(const std::vector<AIData::FSpawnEnemyExtParam>& extParams);
    void Clear() override;
    // Stops listening to the game's events, for a pooled monster that is hidden instead of switched off.
    void End();

    void Enabled() override;
    void Started() override;
    void Frame() override;
    void Disabled() override;
    void Destroyed() override;

    const Engine::Ref<SchoolAICharacter>& character() const;
    // Returns the monster's own level or, if it has none, the level's monster level.
    int monLevel() const;

    void SetMonLevel(int level) { _monLevel = level; }

    // Returns metres a second.
    float MoveVelocity() const;
    // Lets the monster pass through all units that are alive now, or collide with them again.
    void IgnoreOtherUnits(bool ignores);

    void NotifyGameStart(const Game::EventArguments& parm);
    void NotifyGirlDeath(const Game::EventArguments& parm);
    void OnGamePause(const Game::EventArguments& parm);
    void OnGameGoOn(const Game::EventArguments& parm);

    // On the room server these publish a state entry, or a correction within the state, to the clients.
    void OnEnterAIState(const Engine::Ref<Engine::MachineState>& state);
    void FixAIState(const Engine::Ref<Engine::MachineState>& state);

    // What the combat side tells and asks (SchoolAIController.cpp)
    void OnTakeDamage(OnTakeDamageInfo& info) override;
    void OnWeaponShieldTakeDamage(const OnTakeDamageInfo& info, float HpRate) override;
    void OnAddHP(int nAdd, int overflow, int skillId) override;
    void OnHurt(emAtcResult res) override;
    bool Frozen() override;
    bool Paralysis() override;
    bool Stun() override;
    bool Chaos() override;
    bool Stiff() override;
    void RemoveFrozen() override;
    void RemoveParalysis() override;
    void RemoveStun() override;
    void RemoveChaos() override;
    void RemoveStiff() override;
    void OnBreakDown() override;
    void OnBreadDownOver() override;
    void OnBreakRecover() override;
    void OnBreakReduce() override;
    bool CanDeathAttack() const override;
    bool IsInSpawnState() const override;
    std::vector<int> GetEliteSkills() const override;

    // Targets (SchoolAIControllerTargets.cpp)
    const ObjectRef& currentTarget() const { return _currentTarget; }

    const UnitRef& currentTargetBC() const { return _currentTargetBC; }

    // Returns the object that the current skill is aimed at.
    const ObjectRef& cachedTarget() const { return _cachedTarget; }

    // Takes the nearest unit of the priority camps or, without one, the nearest of this camp within sight.
    void SelectBestTarget(ECharacterCamp champ);
    // The same for the camp that this monster fights against.
    void SelectHostileTarget();
    // Replaces the list's contents by the living units of the last priority camp that applies.
    void FindPriorityAttackObject(Units& targets);

    void ChangeAttackTarget(const UnitRef& attackTarget) { SetCurrentTarget(attackTarget); }

    // Sets the attack target and publishes it on the room server.
    void SetCurrentTarget(const UnitRef& target);
    // Sets the attack target to any object, without publishing it.
    void SetCurrentTargetTrans(const ObjectRef& target);
    // Sets the cached target and publishes it on the room server.
    void AimSkillAt(const ObjectRef& target);
    // These two take over what the server has published.
    void SetCurrentTargetServer(const UnitRef& controller);

    void SetCachedTarget(const ObjectRef& target) { _cachedTarget = target; }

    // Returns false for no target, the monster itself, a neutral unit or a dead one. A dead one is also dropped.
    bool IsTargetValid();
    // Returns the seconds since the last selection.
    float GetLastFindTargetTime() const;
    // Returns the horizontal distance to the target's edge; 0 without a target.
    float GetDistance(const ObjectRef& target) const;
    float GetTargetCollideRadius(const ObjectRef& target) const;

    bool IsInRagne(const ObjectRef& target) const { return GetDistance(target) <= SightRange; }

    // Returns whether a skill, or the attack range for -1, reaches its target, and aims the skill at that target.
    bool IsInRange(int skillid, AIData::EAISkillAtkObjType atkObjType);
    float GetStopDistance() const;
    // Replaces the map's contents by the drops of this row, or for 0 by those meant for monsters.
    void FindDropItem(FoundDrops& result, float findRadius, int searchID);

    // Waking (SchoolAIControllerTargets.cpp)
    void UpdateActiveAttack();
    void NotifyStartActiveAttack(const ObjectRef& target);
    void SetActiveAttackState(const ObjectRef& target, bool isInit);

    // Skills and animation events (SchoolAIControllerSkills.cpp)
    // Starts the skill's animation, whose events then cast it; a skill without animation is cast at once.
    void Execute(const std::string& animStateName, int skillID, Vec3 castPosition, bool bUseDefaultTar);
    // Casts at the target's unit if `castPos` is exactly zero, and otherwise towards `castPos`.
    void CastDamage(int skillIndex, std::optional<Vec3> castPos, const ObjectRef& target);
    // Casts at the monster's level.
    void CastAt(int skillId, const UnitRef& target, std::optional<Vec3> position = {});
    // Returns true if the skill's relations let it act on the monster itself.
    bool CanActOnSelf(int skillId);

    Vec3 relesedPosition() const { return _relesedPosition; }

    bool isFaceTarget() const { return _isFaceTarget; }

    // Does nothing unless IsCanChangeDirection is set.
    void SetFaceTarget(bool value);

    // Casts the current skill. "more" keeps a killing skill queued for further events.
    void NotifyAttackEnemy(std::string_view szParam);
    // "101,102" or "101,102;Altar": casts these skills, towards the named object if there is one.
    void NotifyAttackEnemyAtSkill(std::string_view szParams);
    // Casts the current skill every 0.1 s for as long as this animation state plays.
    void NotifyAttackEnemyEachFrameStart(std::string_view attackName);
    // Hides the weapons for an empty string, and shows them for any other.
    void NotifyEnemyHideOrShowWeapon(std::string_view szParam);
    // "Flame" hides that descendant, "Flame:1" shows it.
    void NotifyEffectHideOrShow(std::string_view szParam);
    void NotifyGameModeFsmEvent(std::string_view EventName);

  private:
    void ListenToGame(bool listens);
    void WakeBatch(const ObjectRef& attacker);
    void UpdateInvincible();
    void UpdatePacedAttack();
    void CastListedSkill(int skillId, std::optional<Vec3> castPoint);
    bool PrefersPriorityCamps();
    UnitRef NearestCandidate(bool needsSight);

    mutable Engine::Ref<SchoolAICharacter> _character;
    int _monLevel = 0;
    std::vector<Engine::Ref<Engine::Collider>> ignoredColliders;

    ObjectRef _currentTarget;
    UnitRef _currentTargetBC;
    ObjectRef _cachedTarget;
    float lastFindTargetTime = 0;
    Units potionalTargets; // reused by every selection

    int currentSkillID = 0;
    Vec3 _relesedPosition;
    bool _isFaceTarget = false;
    std::string EachFrameCheckAtackName; // empty while the paced attack is off
    float eachFrameElapsTime = 0;

    DESCRIBE_CLASS(SchoolAIController, (SchoolBaseController)) {
        using Unit = SchoolAIController;
        MEMBERS(Unit, BatchId, charType, IsActiveAttack, priorityAttackCamp, priorityAttackBatchId,
                bLockPriorityAttackCamp, IsDropItem, bDontDropHE, DropID, DropCount, CustomPath, CanRolled, SightRange,
                ActiveAIAtkRange, AtkRange, deathCastSkill, MoveSpeedRate, fsmState, LastHealthRatio)
        MEMBERS(Unit, Init, SelectBestTarget, SetCurrentTarget, IsTargetValid, NotifyStartActiveAttack,
                NotifyAttackEnemy, NotifyAttackEnemyAtSkill, NotifyAttackEnemyEachFrameStart,
                NotifyEnemyHideOrShowWeapon, NotifyEffectHideOrShow, NotifyGameModeFsmEvent)
        d.Property("monLevel", &Unit::monLevel, &Unit::SetMonLevel);
        d.Property("currentTarget", &Unit::currentTarget, &Unit::SetCurrentTargetTrans);
        d.Property("MoveVelocity", &Unit::MoveVelocity);
    }
};
