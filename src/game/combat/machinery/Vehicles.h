#pragma once
#include "game/combat/machinery/VehicleBase.h"

// A walking mech. It turns its upper body to its aim and has active skills, whose damage comes from animation events.
// Its animator also has the floats "valX" and "speed", a trigger "tSkill_N" for each of the template's Skills, and a
// second layer for firing while it walks.
class VehicleMech : public VehicleBase {
  public:
    float sprintSpeed = 5; // metres a second

    VehicleMech();

    // Plays the skill's animation, facing `dir` unless that is zero. Returns false while another skill runs, and for a
    // skill that the template does not list.
    bool StartSkill(int skillID, Vec3 dir);

    bool CheckCanSkill() const { return !isSkill; }

    bool IsCanRotate() const { return !isSkill; }

    bool IsCanMove() const override { return !isSkill; }

    float MoveSpeed() const override { return 3; }

    void SetMoveDirection(Vec3 dir) override;
    void SetAttackEnd(Vec3 dir) override;
    void NotifyApplyUseVehicleSkill(const Arguments& arguments) override;
    bool CheckNormalAttackCanFire() const override;

    // Animation events. Without an id, the running skill is cast.
    void NotifyAnimatorCastSkill(const std::string& skillId) override;

    void NotifyStartSprint() { isSprint = true; }

    void NotifyEndSprint() { isSprint = false; }

    void Frame() override;
    void LateFrame() override;

  private:
    void InitSocket() override;
    void StartAttackUpdateTarget(const ObjectRef& target, Vec3 dir) override;
    void UpdateMove();
    Engine::Routine WaitForSkillEnd();

    ObjectRef waistTransform;
    ObjectRef fireTrans;           // the gun hand
    Rotation attackTargetRotation; // where the upper body aims now
    bool isSkill = false;
    int currSkillId = 0;
    bool isSprint = false;

    DESCRIBE(VehicleMech, (VehicleBase), sprintSpeed, StartSkill, CheckCanSkill, IsCanRotate, NotifyStartSprint,
             NotifyEndSprint)
};

// A fixed turret, which only turns its gun mount.
class VehicleJQT : public VehicleBase {
  public:
    std::string waistTransformName; // the gun mount's bone
    float angleOffest = 0;          // degrees added to its turn

    VehicleJQT();

    bool SetAttackStart(Vec3 dir) override;
    void LateFrame() override;

  private:
    void InitSocket() override;

    void StartAttackUpdateTarget(const ObjectRef& target, Vec3 dir) override { AimAt(target, dir); }

    void AmmoOver() override;
    void OnShotFired() override;
    void ShowNoBullet();

    ObjectRef waistTransform;
    Vec3 eulerAngles;              // the mount's authored local angles
    Rotation attackTargetRotation; // where it aims now
    bool bBulletHave10 = false;    // the player has been told that ammunition is low
    float NOBulletElapesTime = 0;  // when the player was last told that there is none

    DESCRIBE(VehicleJQT, (VehicleBase), waistTransformName, angleOffest)
};
