#pragma once
#include "engine/scene/Component.h"
#include "game/fight/auto/AutoMove.h"
#include "game/fight/auto/Sidestep.h"
#include <memory>

class SchoolPlayerController;

namespace Game {
class FightSkillAim;
class FightSkillMagic;
class GirlSkill;

// The automatic fighter of one girl, on the object of her TeamMember. While her squad is under automatic control it
// moves her, fires her tactical skill when that is worth it, and attacks while circling the target. It also swaps her
// tactical skill for its replacement and back. It does nothing on an online client.
class AutoController : public Engine::Component {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;
    using SkillPtr = std::shared_ptr<GirlSkill>;

    static constexpr float DefaultSafeDis = Sidestep::UsualSafeDistance * Sidestep::UsualSafeDistance;
    static inline float SafeDis = DefaultSafeDis; // squared; she backs away from a target that is nearer

    bool isFollow = false; // she follows the object given to SetFollow
    bool Debug = false;    // the navigator logs its decisions

    // Undoes what level scripts have set for all girls.
    static void Clear() { SafeDis = DefaultSafeDis; }

    void Created() override;
    // The squad calls these in each physics step and after each frame.
    void OnFixedUpdate();
    void OnLateUpdate();

    const Engine::Ref<TeamMember>& Member() const { return member; }

    Engine::Ref<SchoolPlayerController> controller() const;

    Engine::Ref<Engine::NavigationAgent> agent() const { return autoMove->Agent(); }

    // Moving
    // Appends way points to her route; assist girls take no such orders.
    void SetNextMovePoint(const std::vector<ObjectRef>& points, bool bForceGo);
    // Sets or clears a single destination, which she gives up at the first obstacle.
    void SetNextMovePoint(std::optional<Engine::Vec3> point);
    void SetFollow(const ObjectRef& aim, float maxDis, float minDis, bool bForceGo);
    // Drops her route and keeps her within this circle.
    void SetInCircle(Engine::Vec3 center, float range, bool isDraw);
    void CancleSetInCircle();

    // Drops her route.
    void ClearOld();

    void SetAutoMoveDirty() { autoMove->dirty = true; }

    // Returns false while the player steers the squad.
    bool CanMove() const;
    // Only logs that automatic control can't drive vehicles.
    void NotifyOnVehicle(bool isOn, const Engine::Ref<Engine::Component>& vehicle);

    // Attacking
    // Returns the square of the attack distance.
    float sqrDis() const { return _sqrDis; }

    // Takes the distance itself.
    void SetSqrDis(float distance) { _sqrDis = distance * distance; }

    void UpdateAttack();
    // Returns true if a target at this offset is within range and, in a capture-point room, not behind cover.
    bool CanHitTarget(Engine::Vec3 dir) const;
    // Now and then picks a short move round the target.
    void GetAvoidPoint();

    // The tactical skill
    // Finds her button on the fight screen.
    void SetSkill();
    // Returns the replacement while that is active, or else her own tactical skill.
    SkillPtr girlSkill() const;
    bool FireSkill(const SkillPtr& girlSkill);
    // Fires the skill if it is due. Returns true if the squad could then afford it again.
    bool CheckSkill();
    // Returns true if the skill is worth casting now.
    bool CheckSkillType(int skillId) const;

    // Swaps in the replacement that the skill's aim row names, or swaps back.
    void SkillReplace();

    bool IsReplaceSkill() const { return bReplaceSkill; }

    // The record also exists while it is not active.
    const SkillPtr& GetReplaceSkill() const { return replaceSkill; }

    // Returns the game time before which the squad won't fire the replacement automatically.
    float NextAutoCastTime() const { return nextAutoCastTime; }

  private:
    bool IsInCharge() const;
    void UpdateMove();
    void Approach();
    void SeekHiddenEnemy();
    bool HasEnemyWithin(float radius) const;
    bool NeedsHealing(const FightSkillMagic& magic) const;
    void BeginReplacement(const SkillPtr& baseSkill);
    void EndReplacement();
    void OnReplacementTimeUp();

    Engine::Ref<TeamMember> member;
    std::optional<AutoMove> autoMove; // made in Created
    bool isMoveTarget = false;        // she is walking a scripted route

    bool isSetInCircleRange = false;
    bool isDrawCircle = false;
    Engine::Vec3 circleCenterPoint;
    float circleRange = 0;

    float _sqrDis = 100;
    ObjectRef currTarget;
    Sidestep sidestep;

    float checkSkillElapseTime = 0;
    Engine::Ref<FightSkillAim> skill; // her button; null on the server
    SkillPtr replaceSkill;
    bool bReplaceSkill = false;
    std::uint32_t replaceTimer = 0;
    float nextAutoCastTime = 0;

    DESCRIBE_CLASS(AutoController, (Engine::Component)) {
        MEMBERS(AutoController, SafeDis, isFollow, Debug, SetFollow, SetInCircle, CancleSetInCircle, ClearOld, CanMove,
                SetSkill, SkillReplace, CheckSkillType)
        d.Member("isDrawCircle", &AutoController::isDrawCircle, Engine::ReadOnly);
        d.Property("IsReplaceSkill", &AutoController::IsReplaceSkill);
        d.Property("sqrDis", &AutoController::sqrDis, &AutoController::SetSqrDis);
    }
};
} // namespace Game
