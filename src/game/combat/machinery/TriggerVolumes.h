#pragma once
#include "engine/math/Vec.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"

namespace Game {
class SchoolAttackGearBase;

// Who may touch a trigger volume.
DEFINE_ENUM(ETouchPawnType, int, ETPT_Player, ETPT_NPC, ETPT_Enemy, ETPT_Destructible, ETPT_Audio, ETPT_Team, ETPT_MAX)

// Returns the tag of the objects of that kind; empty for ETPT_MAX.
std::string_view TouchTag(ETouchPawnType type);

// The base of trigger volumes that disarm themselves when touched. It decides which contacts count.
class SchoolTriggerBase : public Engine::Component {
  public:
    ETouchPawnType touchBy = ETouchPawnType::ETPT_Player;
    int maxTriggerTimes = 0;        // touches after which exits no longer count; 0 or less for no limit
    float reTriggerDelay = 0.1f;    // seconds from EnableTrigger until it is armed
    bool bNeverBeTriggered = false; // it accepts nothing
    int triggerCount = 0;
    bool bEnabled = true; // armed

    virtual bool CanDealEnterEvent(const Engine::Collider& other) const;
    // Exits count only while the volume is disarmed.
    virtual bool CanDealExitEvent(const Engine::Collider& other) const;

    virtual void PostDealEnterEvent(Engine::Collider& other) {}

    void EnableTrigger();

    void RealEnableTrigger() { bEnabled = true; }

    // Sets both the object's active flag and `bNeverBeTriggered` to `bInValue`.
    void DisableTrigger(bool bInValue);

    bool IsTouched() const { return triggerCount > 0; }

    void SetMaxTrigger(int inValue) { maxTriggerTimes = inValue; }

    void ResetTriggerCount() { triggerCount = 0; }

    void Started() override { bEnabled = true; }

    DESCRIBE(SchoolTriggerBase, (Engine::Component), touchBy, maxTriggerTimes, reTriggerDelay, bNeverBeTriggered,
             triggerCount, bEnabled, CanDealEnterEvent, CanDealExitEvent, EnableTrigger, RealEnableTrigger,
             DisableTrigger, IsTouched, SetMaxTrigger, ResetTriggerCount)
};

// A volume that accepts nobody.
class SchoolTriggerInvalidArea : public SchoolTriggerBase {
  public:
    bool CanDealEnterEvent(const Engine::Collider& other) const override { return false; }

    DESCRIBE(SchoolTriggerInvalidArea, (SchoolTriggerBase))
};

// A spinning saw that runs to and fro, and hurts the girls in its volume through the attack gear on the same object.
class SchoolTriggerIntrigueChainsaw : public Engine::Component {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    ObjectRef Chainsaw; // the blade
    ObjectRef StartPoint;
    ObjectRef EndPoint;
    bool bFirstMoveStartPoint = true;
    float stopTime = 0;      // seconds of waiting at each end
    float MoveTime = 1;      // seconds from end to end
    float RotationSpeed = 0; // degrees a frame
    ObjectRef effectLeft;    // sparks beside the blade
    ObjectRef effectRight;

    void Started() override;
    void Frame() override;
    void ContactLasts(Engine::Collider& other) override;
    void Destroyed() override;

  private:
    Engine::Routine Move();
    // Moves the blade for one frame. Returns true if it has reached its target.
    bool Travel();

    Engine::Vec3 sparkOffset;     // from the blade
    bool bMoveStartPoint = false; // the blade's target is the start point
    float roate = 0;              // the blade's angle in degrees
    Engine::Ref<SchoolAttackGearBase> attackController;
    float lastAttackTime = 0;

    DESCRIBE(SchoolTriggerIntrigueChainsaw, (Engine::Component), Chainsaw, StartPoint, EndPoint, bFirstMoveStartPoint,
             stopTime, MoveTime, RotationSpeed, effectLeft, effectRight)
};
} // namespace Game
