#pragma once
#include "engine/scene/SceneObject.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/fight/monsters/AIData.h"
#include "game/fight/monsters/EliteSkills.h"

namespace Engine {
class Action;
class MachineState;
class NavigationAgent;
class NavigationObstacle;
class StateMachine;
} // namespace Engine

namespace Game {
struct MonsterTemplateInfo;
}

class SchoolAICharacter_Shield;
class SchoolAIController;

// The visible body of a monster, NPC or destructible: its model, state machine and navigation, and how it reacts to
// hits and dies. The object is pooled: Init begins a life, and Clear leaves nothing of it behind.
class SchoolAICharacter : public SchoolCharacterBase {
  public:
    // From the prefab
    Engine::Ref<Engine::StateMachine> mainPms;
    bool isCanStartAI = true;
    std::string Layer;                       // empty for "Monster", or "Destructible" with a static model
    std::vector<std::string> bulletSpawnPos; // bones, by spawn point index
    std::vector<emDamageAnim> ignoredDamageAnims;
    bool bDamageFaceToCauser = true;
    float feignHealthUpLimit = 0; // health fraction at which the static model gives way to the skeletal one
    bool isBoomMonster = false;   // always dies with its death effect
    std::vector<std::string> DeathHideObjName;
    int StateIndex = 0; // stance: 0 idles in "stand", 1 in "stand_F"

    std::string rotateBoomName; // the bone of a turret, which then turns in place of the body
    int rotateAxis = 2;         // the turret's local axis: 1 x, 2 y, 3 z
    float offsetRotate = 0;     // degrees added to the turret's angle
    bool stillStatic = false;   // never turns towards points
    float lerpTime = 5;         // turns a second
    float rotateSpeedScale = 1;

    // Set by the spawner before Init
    AIData::EEnemyBirthWay BitrhWay = AIData::EEnemyBirthWay::EEBW_Normal;
    AIData::FBirthMoveVelocity BirthMovements;
    Engine::Vec3 BirthPosition;
    float birthEffectDelay = 0; // seconds until the elite birth effect shows
    bool IsInitDisableCollision = false;
    bool IsBornedStartAi = true;
    std::string randomSkillId; // elite skill ids, comma separated

    // The present life
    std::shared_ptr<Game::MonsterTemplateInfo> templateInfo;
    ObjectRef skeletalModel;
    ObjectRef staticModel;
    Engine::Ref<Engine::NavigationAgent> navAgent; // null on online clients
    Engine::Ref<Engine::NavigationObstacle> navObstacle;
    bool isInited = false;
    bool isBirthComplete = false;
    bool IsInSpawnState = false; // it is crossing a navigation link and refuses status effects
    float BornTime = 0;
    Engine::Vec3 patrolHomeLoc; // zero for none

    bool IsFrozen = false;
    bool IsParalysis = false;
    bool IsStun = false;
    bool IsStiff = false;
    bool IsChaos = false;
    bool IsBreak = false;
    bool IsParry = false; // the last hit went to its weapon shield
    bool IsInHurt = false;
    std::string HurtAnimName;
    std::string HurtLastStateName;

    bool isHadDead = false;
    bool IsSuicide = false;
    bool hasDropHE = false;               // it has dropped its health pack
    std::string monsterSuicidePrefabPath; // effect shown when it is removed at once

    bool bRotating = false; // a smooth turn is under way

    // Life and model (SchoolAICharacter.cpp)
    void Init() override;
    void Clear() override;
    void DestroySelf() override;
    // Removes the health bar and the shadow, for a pooled monster that is hidden instead of switched off.
    void End();

    void Created() override;
    void Started() override;
    void Frame() override;
    void LateFrame() override;
    void Disabled() override;

    const Engine::Ref<SchoolAIController>& Controller() const;

    // Loads the models of the template row and starts the state machine; done when it returns.
    void AsyncLoadMesh();
    // Returns the direct children whose names contain this text to the pool.
    void FreeChildren(std::string_view namePart);
    // Takes a new skeletal model in the middle of a life.
    void ReplaceSkeletalModel(const ObjectRef& model);
    virtual void StartAILogic();

    // Logs an error and returns false if the animator lacks a state that the monster would wait for.
    bool CheckAnimationState(std::string_view state) const;
    // Shows or hides a part of the body until the end of this life.
    void ShowPart(const ObjectRef& part, bool isShown);
    void NotifyShowMesh(bool bShow);
    void NotifyShowWeapon(std::string_view weaponSocketName);
    void NotifyHidenWeapon(std::string_view weaponSocketName);

    void NotifyMoveTo(const Engine::Value& go) {}

    // The state machine; without one these do nothing (SchoolAICharacter.cpp)
    Engine::Ref<Engine::MachineState> FindFsmStateByName(std::string_view state) const;
    void SwitchFsmState(std::string_view events);
    // Finishes the actions of the active state. Without `bFinish`, a hurt starts over and a confusion goes on.
    // `FromDiedToFinish` also stops the monster's other machines.
    void FinishFsmAction(bool bFinish, bool FromDiedToFinish);
    bool InBirth() const;
    void NotifyDoJump();

    // Returns all machines on the monster's object, in their order.
    const std::vector<Engine::Ref<Engine::StateMachine>>& Machines() const { return machines; }

    // Navigation and collision (SchoolAICharacter.cpp)
    void DisableAllNav();
    // Readies the monster to walk: agent on, obstacle off. The argument is ignored.
    void DisableNavObstacle(bool bDisable = true);
    void DisableCollision(bool bDisable) override;
    bool IsEmptNpc() const;

    void OnNotifyEndVehicleDown(const Arguments& args) { DisableCollision(false); }

    // Returns true if the monster can't walk straight to all four sides of this point.
    bool RaycastWithAround(Engine::Vec3 dest) const;

    // Hits and status effects (SchoolAICharacterHurt.cpp)
    void OnTakeDamage(const OnTakeDamageInfo& info) override;
    void OnWeaponShieldTakeDamage(const OnTakeDamageInfo& info, float HpRate);
    void Frozen() override;
    void Paralysis() override;
    void Stun() override;
    void Stiff() override;
    void Chaos() override;
    void RemoveFrozen() override;
    void RemoveParalysis() override;
    void RemoveStun() override;
    void RemoveStiff() override;
    void RemoveChaos() override;
    void OnBreakDown();
    void OnBreadDownOver();
    void OnBreakReduce();
    void OnBreakRecover();

    static std::string_view GetHurtAnimName(emDamageAnim anim, bool bSaveit = false);
    // Sends the machine into "Hurt", or restarts the hurt. A break refuses it, and so does a birth with `bIgnoreBirth`.
    void GotoHurtState(emDamageAnim type, bool bForceHurt, bool bIgnoreBirth);
    void GotoBreakState();

    bool CanPlayAnimation() const { return !IsParry && !IsFrozen && !IsParalysis; }

    // Shows the skeletal model in place of the static one.
    void FeignDeath();
    void PlayDestructibleChangeSound();

    // Elite skills (SchoolAICharacterHurt.cpp)
    void OnHit(const OnTakeDamageInfo& info) override;
    void OnSkillHit(const OnTakeDamageInfo& info) override;
    void OnCrit(const OnTakeDamageInfo& info) override;
    void InitEliteSkill();

    void RemoveEliteIcone(const std::vector<int>& dispelSkills) { eliteSkills.Dispel(dispelSkills); }

    const std::vector<int>& GetEliteSkills() const { return eliteSkills.Ids(); }

    // Death (SchoolAICharacterDeath.cpp)
    void OnDeath(const OnTakeDamageInfo& info) override;
    // Dies without a killer. `isDestoryImmediately` skips drops and the death animation; `forceDestroy` returns the
    // object to the pool without any dying.
    void NotifySuicide(bool inSuicide, bool isDestoryImmediately, bool forceDestroy);
    void PrepareDied(emAtcResult Result, emAttributeType attributeType, const OnTakeDamageInfo& info,
                     bool isDestoryImmediately) override;
    void Died(bool isDestoryImmediately) override;
    // Sends the machine into "DeathFly" if the killing hit throws the monster; returns whether it did.
    bool DeathFly(const OnTakeDamageInfo& info);
    void DeathFlyComplete(bool isDestoryImmediately);
    // Lets a monster that has died over a flying area fall; returns whether it does.
    bool CheckFall();

    // Flash and dissolve (SchoolAICharacterLooks.cpp)
    void BuildCharacterMaterials() override;
    void SetEmissiveColor() override;
    void ResetColor() override;
    void SetMatDissloveOn() override;
    void SetMatDissloveOff() override;
    // Id 1 fades the model in; there is no other.
    void BeginBirthEff(int id);
    // Moves renderers from the layer "Monster" to "DiyWall", or back.
    void SetTmpLayer(bool isTmp);
    static void SetTmpLayer(const ObjectRef& setObj, bool isTmp);

    // Facing; `bMoment` turns at once (SchoolAICharacterFacing.cpp)
    void LookAtPawn(const ObjectRef& trans, bool bMoment);
    void LookAtPosition(Engine::Vec3 pos, bool bMoment);
    void LookAtRotation(Engine::Rotation rotation, bool bMoment);
    // Returns the turret's bone, or null.
    const ObjectRef& rotateBoomTransfrom();

  protected:
    // Returns true for a destructible on a battle-royale client, where only the server may break it.
    bool IsLeftToServer() const;
    // Ends a running flash early.
    void EndFlash();

    bool bSwitchModle = false; // it has a static model, and a skeletal one for when it is broken
    bool bIsInFeign = false;   // it shows the latter

  private:
    // What the prefab says of settings that a life may change.
    struct Authored {
        float delayDestroy = 0;
        bool stillStatic = false;
        Engine::Vec3 scale;
        Engine::Vec3 moverCenter;
        float moverRadius = 0;
        float moverHeight = 0;
        std::vector<bool> machinesEnabled;
    };

    // A part as it was before this life changed it.
    struct ChangedPart {
        ObjectRef part;
        bool wasShown;
        Engine::Vec3 scale;
    };

    // Holds a hurt animation for a skill's hurt time by replaying its middle.
    struct HurtStretch {
        std::string animation; // empty while there is none
        float secondsLeft = 0;
        float start = 0; // of the middle, as a share of the clip
        float end = 0;
        bool isFirstFrame = false;
    };

    struct Dissolve {
        bool runs = false;
        float elapsed = 0; // seconds
    };

    void RememberPrefab();
    void RestorePrefab();
    void RememberPart(const ObjectRef& part);
    void RestoreParts(const ObjectRef& root);
    void ScaleBone(std::string_view name, Engine::Vec3 scale);
    void LoadGirlModel();
    void LoadStaticModel();
    void LoadSkeletalModel();
    void CollectRenderers(const ObjectRef& root, Engine::Include include);
    void ApplyLayerAndTag();
    void FreeModels();
    void ResetLife();
    void RestartMachines();
    void EndEffects();
    Engine::Ref<Engine::Action> ActiveAction() const;
    bool IsInState(std::string_view name) const;

    void StretchHurt(const OnTakeDamageInfo& info);
    void ReactToHit(const OnTakeDamageInfo& info);
    bool RefusesHurt(bool bIgnoreBirth) const;
    void HaltAgent();
    void DoDamageAnimScale();
    void Immobilize(bool& flag);
    void EndHeldHurt();
    std::string StanceAnimation() const;
    void PlayStance();
    const Engine::Ref<SchoolAICharacter_Shield>& FindShield();
    void InitShield();

    void CastDeathSkills(const OnTakeDamageInfo& info);
    void PlayEliteKillEffect() const;
    void DropLoot(const OnTakeDamageInfo& info);
    void ShowDeath(emAtcResult result, emAttributeType attributeType, const OnTakeDamageInfo& info);
    void PlayDeathAnimation();
    void ShowEliteDeathEffect();
    void Explode(const std::string& effect, const OnTakeDamageInfo& info);
    Engine::Routine CheckDeathState(float delay);

    bool IsShieldMaterial(const Engine::Ref<Engine::Material>& material) const;
    void SetDissolve(float amount);
    void DieDissolve();
    void AliveDissolve();

    bool BeginTurn();
    void UpdateRotate();

    mutable Engine::Ref<SchoolAIController> _aiController;
    std::vector<Engine::Ref<Engine::StateMachine>> machines;
    Authored authored;
    std::vector<ChangedPart> changedParts;
    std::vector<ObjectRef> replacedModels; // former skeletal models that are still attached

    EliteSkills eliteSkills;
    HurtStretch hurtStretch;
    Engine::Ref<SchoolAICharacter_Shield> shield;

    Dissolve deathDissolve;
    Dissolve birthDissolve;
    bool _currTmpLayer = false;

    bool _bRotateBoom = true; // cleared when the turret turns out to have no bone
    ObjectRef _rotateBoomTransfrom;
    Engine::Vec3 rotateBoomEulerAngles; // the bone's rest pose
    Engine::Rotation desiredRotation;
    Engine::Rotation beginRotation; // where the body's turn began, or where the turret faces now
    float beginTime = 0;

    DESCRIBE_CLASS(SchoolAICharacter, (SchoolCharacterBase)) {
        using Body = SchoolAICharacter;
        MEMBERS(Body, mainPms, isCanStartAI, Layer, bulletSpawnPos, ignoredDamageAnims, bDamageFaceToCauser,
                feignHealthUpLimit, isBoomMonster, DeathHideObjName, StateIndex, rotateBoomName, rotateAxis,
                offsetRotate, stillStatic, lerpTime, rotateSpeedScale, _bRotateBoom)
        MEMBERS(Body, BitrhWay, BirthMovements, IsBornedStartAi, randomSkillId, isBirthComplete, isHadDead,
                monsterSuicidePrefabPath, SwitchFsmState, NotifySuicide, NotifyDoJump, NotifyShowMesh, NotifyShowWeapon,
                NotifyHidenWeapon, NotifyMoveTo, BeginBirthEff, DisableCollision)
    }
};
