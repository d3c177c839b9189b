#pragma once
#include "game/combat/bullets/HomingBulletInfo.h"
#include "game/combat/bullets/SchoolBulletBase.h"

namespace Engine {
class ParticleSystem;
}

namespace Game {
// An area that stands or creeps forward, and hurts what is inside it in every second frame. Its radius is that of its
// collider.
class SchoolStandBullet : public SchoolBulletBase {
  public:
    bool isMine() const { return MoveParam(0) == 1; } // it ends at its first hit

    float delayTime() const { return MoveParam(1); } // seconds before it acts

    float moveSpeed() const; // the skill's speed curve, else the third of the MoveParams

    float preInvalid() const { return MoveParam(3); } // it stops acting this many seconds before its end

    bool IsHoming() const { return homingInfo && homingInfo->HasBegun(); }

    void Init() override;
    void OnStart(const ShotOrigin& origin) override;
    void _Destroy() override;
    void CustomFixedUpdate() override;
    bool DealDamageCheck(const UnitRef& sbcTarget) override;
    void Created() override;

    void ContactBegan(Engine::Collider& other) override { doTrigger(other); }

    void ContactLasts(Engine::Collider& other) override { doTrigger(other); }

    // Returns the units that this beat may hurt. The list is valid until the launcher's next search.
    virtual const std::vector<UnitRef>& GetHitPawn();

    float nRange = 0; // metres

  protected:
    bool IsActing() const;

    std::optional<HomingBulletInfo> homingInfo;
    float beginTime = 0;    // it acts from then
    float invalideTime = 0; // until then

  private:
    void CalcRange();
    void Creep(DamageCompent& launcher);
    void Beat(DamageCompent& launcher);
    void HurtUnits(DamageCompent& launcher);
    void CastCarrySkill(const UnitRef& Target);
    void loopPs(bool bLoop);
    // Detonates if `other` is a bullet or a unit that sets this one off.
    void doTrigger(const Engine::Collider& other);
    void TryDetonate(std::span<const int> group);

    float Lasttime = 0; // of the last detonation; 0 for none
    bool bCalcDamage = true;
    std::span<const int> CustomMoveSpeed; // pairs of ticks and centimetres a second, within skillMagics
    std::vector<UnitRef> beatTargets;     // a copy of a search's result, since hits start searches of their own
    std::vector<Engine::Ref<Engine::ParticleSystem>> loopParticle;

    DESCRIBE(SchoolStandBullet, (SchoolBulletBase), nRange)
};

// Hurts the enemies in a growing rectangle behind it. It reads that from its HomingParams, and so does not home.
class SchoolDragonBullet : public SchoolStandBullet {
  public:
    void OnStart(const ShotOrigin& origin) override;
    void CustomFixedUpdate() override;
    const std::vector<UnitRef>& GetHitPawn() override;

    float nHitLength = 0; // metres, at present

  private:
    float nHitWide = 0;
    float nLengthAddSpeed = 0; // metres a second
    float nMaxLength = 0;

    DESCRIBE(SchoolDragonBullet, (SchoolStandBullet), nHitLength)
};

// Hurts the enemies that its colliders touch, and may stop bullets like a wall.
class SchoolTriggerStandBullet : public SchoolStandBullet {
  public:
    void OnStart(const ShotOrigin& origin) override;
    void CustomFixedUpdate() override;

    const std::vector<UnitRef>& GetHitPawn() override { return hitBc; }

    void ContactLasts(Engine::Collider& other) override;

    // Returns true if this bullet stops the incoming one.
    bool CheckDefend(const SchoolBulletBase& bullet) const;

  private:
    // Whose bullets are stopped: the first value of the magic attribute DefendBullet.
    enum class Defend { Nothing, Girls, Monsters, All, Enemies, Friends };

    bool DefendsAgainst(const UnitRef& shooter) const;

    std::vector<UnitRef> hitBc; // enemies touched since the last frame
    Defend defendBullet_Type = Defend::Nothing;
    int ignorBulletType = -1; // an emBulletMoveType that passes all the same

    DESCRIBE(SchoolTriggerStandBullet, (SchoolStandBullet))
};
} // namespace Game
