#pragma once
#include "game/combat/bullets/HomingBulletInfo.h"
#include "game/combat/bullets/SchoolBulletBase.h"

namespace Game {
// The base of every bullet that flies. A kind supplies its speed and its own flight; homing, rebounds and erasure
// override that flight. Contacts, piercing and reflection are the same for all kinds.
class SchoolMoveBullet : public SchoolBulletBase {
  public:
    // Piercing, set by the caster before the start.
    int maxPiercing = 0;    // pierces left; negative for no limit
    int piercingRate = 0;   // chance that the shot pierces at all, in thousandths
    float pieAddDamage = 0; // added to damageRate after each pierce
    float pieAddDamMax = 1; // where that stops
    int pieAddCrit = 0;     // added to critRate after each pierce
    int pieAddCritMax = 0;

    void Init() override;
    void OnStart(const ShotOrigin& origin) override;
    void _Destroy() override;
    void CustomFixedUpdate() override;
    void SetHomingTarget(const std::shared_ptr<DamageCompent>& target) override;
    void BeErase(Vec3 lanPos) override;
    bool DealDamageCheck(const UnitRef& sbcTarget) override;
    void OnHitNPC(const ObjectRef& NpcObj) override;
    void OnHitObstruct(const Engine::Ref<Engine::Collider>& col) override;
    void ContactBegan(Engine::Collider& other) override;
    void ContactLasts(Engine::Collider& other) override;

    virtual float MoveSpeed() const { return 0; } // metres a second

    // The kind's own flight for one frame.
    virtual void BaseMove() {}

    // Applies one frame of the wander of a homing bullet without a target.
    virtual void DoHomingRandom(Engine::Rotation rotation);

    bool IsHoming() const { return homingInfo && homingInfo->HasBegun(); }

    bool IsErased() const { return bBeErase; }

    void FindHomingTarget();
    // Returns the speed factor that the skill gives a bullet of this age.
    float CustomSpeedRate() const;
    // Returns the launcher's speed factor for bullets of its weapon type; 1 for skills that are not the weapon's.
    float GetWeaponTypeMagicSpeedRate() const;
    // Mirrors a direction at a surface, in the horizontal plane.
    static Vec3 LevelReflect(Vec3 inDirection, Vec3 inNormal);

  protected:
    void RunInto(Engine::Collider& obstruction);

  private:
    friend class SchoolMoveBulletObsCollider;

    struct UnitHits {
        int unitIndex;
        int count;
    };

    std::optional<Vec3> DamageDirection() const override;
    void Wander();
    void FlyToHomingTarget();
    void doTrigger(Engine::Collider& other);
    void ExplodeBlackBullet(const Engine::Collider& other);
    void Rebound(const UnitRef& unit);
    bool TryReflect();
    int HitsDealtTo(int unitIndex) const;

    std::optional<HomingBulletInfo> homingInfo;
    std::vector<UnitHits> HitIndexs; // few, and the list keeps its memory from shot to shot
    bool bHitSomethings = false;
    bool bPiercing = false;      // the piercing roll succeeded
    bool HasObsCollider = false; // a child's collider looks for obstructions instead of the bullet's own
    bool bBeRebound = false;
    bool bBeErase = false;
    float nEraseSpeed = 0;                     // metres a second
    int reflectNum = 0;                        // reflections left
    float nextReflect = 0;                     // until then, obstructions are ignored
    std::span<const int> customSpeedRateMagic; // pairs of tick and rate, within skillMagics

    DESCRIBE_CLASS(SchoolMoveBullet, (SchoolBulletBase)) {
        MEMBERS(SchoolMoveBullet, maxPiercing, piercingRate, pieAddDamage, pieAddDamMax, pieAddCrit, pieAddCritMax)
        d.Property("MoveSpeed", &SchoolMoveBullet::MoveSpeed);
        d.Property("IsHoming", &SchoolMoveBullet::IsHoming);
    }
};

// Sits on a bullet's child "ObsCollider", so that obstructions are met with another shape than units.
class SchoolMoveBulletObsCollider : public Engine::Component {
  public:
    Engine::Ref<SchoolMoveBullet> bullet;

    void ContactBegan(Engine::Collider& other) override;

    DESCRIBE(SchoolMoveBulletObsCollider, (Engine::Component), bullet)
};
} // namespace Game
