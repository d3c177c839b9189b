#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <memory>
#include <optional>
#include <vector>

class SchoolBaseController;
class SchoolPlayerController;

namespace Game {
class AutoController;
class IFightBot;
class PlayerFightingData;
class TeamFighting;

// One girl of a squad. It sits beside her controller and turns the squad's orders into her own movement and attack.
class TeamMember : public Engine::Component {
  public:
    using Vec3 = Engine::Vec3;

    static constexpr float standardVectorStrength = 1.6f; // metres between two girls

    // Sets the girl on this object up from her fight data. `footing` is the marker under her feet, if she gets one.
    Engine::Ref<TeamMember> Init(const std::shared_ptr<TeamFighting>& fighting,
                                 const std::shared_ptr<PlayerFightingData>& fightData,
                                 const Engine::Ref<Engine::SceneObject>& footing);

    void Destroyed() override;

    bool IsAlive() const;
    bool IsDead() const;
    // Returns true if she is alive, and neither switched out nor hidden with the squad.
    bool IsOnField() const;
    // Returns true if she is alive and takes the squad's orders.
    bool FollowsSquad() const;
    // Returns true if she is also on the field, and so counts for the centre, the spacing and the targets.
    bool IsInFormation() const;
    bool IsLeader() const;
    bool IsPet() const;
    bool CanControllerPlayer() const;
    // Returns her place in the squad's members, or 0 if she is not among them.
    int GetIdInTeam() const;
    // Returns true if no squad girl who can act has a higher index.
    bool IsSurvivorIndexMax() const;
    void SetAutoController(bool value);
    // Takes her bit from the player's mask of automatic skills.
    void ReflashAutoSkill(std::uint32_t mask);
    void RefreshUnderfooting();
    // Makes the girl with the most hit points the tank, while the tank formation is active.
    static void SetTank(TeamFighting& team);

    // Movement.
    Vec3 Position() const;
    // Returns the distance to `dest`, or to the squad's centre.
    float GetDistance(std::optional<Vec3> dest = {}, bool isIgnoreY = false) const;
    // Returns the direction to `dest` on the ground.
    Vec3 GetMoveDir(Vec3 dest) const;
    float GetSpeed() const;
    // Places her there at once.
    void MoveTo(Vec3 target);
    void SetMoveDirection(Vec3 tmpDirection);
    // Computes addMoveDir, the push that keeps her at the right distance from the others.
    void UpdateTeamMemberVector();
    // Adds a pull towards the squad's target, if she is firing and it is out of her reach.
    void CheckMoveToTarget(const Engine::Ref<SchoolBaseController>& target);
    void AutoMove(float deltaTime);
    // Steers her controller along the direction plus addMoveDir, or with `force` along the direction alone.
    void DoMove(Vec3 tmpDirection, bool force);
    // Returns true if she is meant to move but is stuck.
    bool IsLockState() const;
    // Blinks to a girl who is not stuck. Returns false if there is none.
    bool MoveToCenterPositionImmediate(bool showEffect);

    bool returnToRank() const { return isInRank; }

    void SetReturnToRank(bool value);

    bool MoveFirst() const { return movesFirst; }

    // Only one girl of a squad moves first.
    void SetMoveFirst(bool value);

    // Attack.
    void SetAttackStart(Vec3 tmpDirection);
    void SetAttackEnd(Vec3 tmpDirection);
    // On an online client, follows the attack state that the server sends.
    void UpdateAttack();

    // The counters of predicted casts: her own, which is never negative, and the squad's, which never goes down.
    int main_syncVersion() const { return castVersion; }

    void SetMainSyncVersion(int value);
    int move_syncVersion() const;
    void SetMoveSyncVersion(int value);
    // Reopens main_sync when it has been shut for too long.
    void RepairSkill();

    // Her part in the squad's shield, and her revival (TeamMemberRevive.cpp).
    void ShieldBreak();
    // Counts down the time without a hit that a broken shield waits for.
    void UpdateSafeState(float deltaTime);
    // Heals her by half of her maximum hit points.
    void Revive();
    // Revives her where she lies, or with `IsTeam` at her revive point.
    void OnlineRevive(bool IsTeam);
    // Drops the delayed steps of the last OnlineRevive. Call it when she falls again.
    void CancelReviveSteps();
    Vec3 GetRevivePosById() const;
    void CheckReviveOver();
    void ReviveClear();
    // Returns the seconds that a rescue takes.
    static float NeedRescueTime();

    std::shared_ptr<TeamFighting> teamFighting;
    std::shared_ptr<PlayerFightingData> data;
    Engine::Ref<SchoolPlayerController> playerController;
    Engine::Ref<AutoController> autoController;
    Engine::Ref<IFightBot> ECBotControl;
    Engine::Ref<Engine::SceneObject> underfooting;

    bool IsMaster = false; // she carries a merged squad
    bool IsTank = false;
    bool isAssisting = false;     // an assist girl on the field
    float LeftAssistTimeRate = 0; // the share of her stay that is left
    bool JumpHide = false;
    bool bAutoSkill = false;
    bool main_sync = true; // the gate of predicted casts: shut until the server has settled the last one

    Engine::Ref<Engine::SceneObject> curTarget;
    bool isFire = false;

    Vec3 moveDir;
    Vec3 addMoveDir;
    Vec3 lastPosition; // at the last AutoMove
    bool isMove = false;
    bool keepFormation = false;   // she has strayed and must close up
    float pursueSpeedRate = 1;    // the highest factor on her speed
    float ParaVectorStrength = 1; // factor on the spacing
    bool isChangedVector = false;
    bool FirstMove = false; // she leads the current drag

    // What the last UpdateTeamMemberVector found: the errors of the spacing, and the distances to the others.
    float vectorStrength = 0;
    float minVectorStrength = 0;
    float maxVectorStrength = 0;
    float minMemberDistance = 0;
    float maxMemberDistance = 0;

    // In seconds.
    float outControllerTime = 0;
    float stopTime = 0;         // standing while free to move
    float continueStopTime = 0; // standing while meant to move
    float runTime = 0;

    int ActualShield = 0;    // her share of the shield's capacity
    float AddShieldPick = 0; // extra rate on picked-up shield
    bool IsSafe = false;     // unhurt for long enough since the shield broke

    // The rescue in online fights.
    std::optional<Vec3> DeathPos;
    float GirlRescueTime = 0;
    float NextSendRescueTime = 0;
    Engine::Ref<TeamMember> RescueOne; // whom she is rescuing
    Engine::Ref<TeamMember> RescuedByWho;
    int BeRescuedTimes = 0;
    bool IsInRevive = false; // she is getting up

    DESCRIBE_CLASS(TeamMember, (Engine::Component));

  private:
    struct RepairWait {
        int hitPoints; // when the wait began
        float secondsLeft;
    };

    void KeepDistanceFrom(const TeamMember& other, int otherIndex);
    bool TryUnstick();
    void StartRepairWait();
    void AnnounceTeamFightRevive();
    void ReviveAtRevivePoint();
    void ReviveStepLater(float seconds, void (TeamMember::*step)());
    void Reappear();
    void CastAfterReviveSkill();

    bool isInRank = false;
    bool movesFirst = false;
    bool wasAttacking = true; // at the last UpdateAttack
    int castVersion = 0;
    float lockSyncTime = 0; // seconds for which main_sync has been shut
    std::optional<RepairWait> ShieldRepair;
    float beginReviveTime = 0; // real time
    std::uint32_t reviveTimer = 0;
};
} // namespace Game
