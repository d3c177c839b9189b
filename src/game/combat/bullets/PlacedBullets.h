#pragma once
#include "game/combat/bullets/SchoolBulletBase.h"

// The bullets that are put somewhere instead of being shot, and deal no damage themselves.
namespace Game {
// A dome on the ground that absorbs the damage of the friendly units in it.
class SchoolEnergyShieldBullet : public SchoolBulletBase {
  public:
    int EnergyShieldHP = 0;
    ECharacterCamp camp = ECharacterCamp::None;

    void Init() override;
    void OnStart(const ShotOrigin& origin) override;
    void ContactBegan(Engine::Collider& other) override;
    void ContactEnded(Engine::Collider& other) override;

    // Absorbs a hit on a protected unit and returns the damage that is left. A shield that is used up ends.
    int TakeDamage(int Damage);

  private:
    // Returns the combat component of the collider's unit if the shield protects it, else null.
    std::shared_ptr<DamageCompent> ProtectedUnit(const Engine::Collider& other) const;

    DESCRIBE(SchoolEnergyShieldBullet, (SchoolBulletBase), EnergyShieldHP, camp, TakeDamage)
};

// Appears somewhere above the launcher, waits, turns, and falls on the target position just as its life ends. Its
// child "ArrowEff" is the visible arrow.
//
// HomingParams: radius around the launcher, least and greatest height above it, first pitch.
// MoveParams: longest time hidden, time waiting, time turning.
class SchoolFixedArrowBullet : public SchoolBulletBase {
  public:
    enum class emMoveStep { hide, wait, rotate, move };

    void Init() override;
    void OnStart(const ShotOrigin& origin) override;

    void DoSetLandingPos(std::optional<Vec3> TargetPos) override { LandingPos = TargetPos; }

    void CustomFixedUpdate() override;

  private:
    void Rotate(float now);

    ObjectRef effTra;
    emMoveStep eStep = emMoveStep::hide;
    std::optional<Vec3> LandingPos;
    float nHideEndTime = 0;
    float nWaitEndTime = 0;
    float nRotateEndTime = 0;
    Vec3 vStartForward;
    Vec3 vFinalForward;
    float MoveSpeed = 0;

    DESCRIBE(SchoolFixedArrowBullet, (SchoolBulletBase))
};

// Summons a decoy, which the monsters that enter the bullet's area attack. MoveParams: the decoy's monster template.
class SchoolTauntBullet : public SchoolBulletBase {
  public:
    ObjectRef npcObj; // the decoy
    int summonNpcHp = 0;

    int NpcTid() const { return Engine::Cut(MoveParam(0)); }

    void Init() override;
    void OnStart(const ShotOrigin& origin) override;
    void _Destroy() override;
    void ContactBegan(Engine::Collider& other) override;

    void onBornEnemyHandle(const ObjectRef& bornNpc);

  private:
    UnitRef Decoy() const;

    DESCRIBE(SchoolTauntBullet, (SchoolBulletBase), npcObj, summonNpcHp)
};
} // namespace Game
