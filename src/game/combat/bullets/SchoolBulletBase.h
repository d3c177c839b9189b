#pragma once
#include "engine/math/Rotation.h"
#include "engine/scene/Component.h"
#include "game/config/records/Types.h"
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

class BulletStorm;
class SchoolBaseController;
enum class emAtcResult : int;

namespace Game {
class DamageCompent;
class FightSkillMagic;
struct BulletBaseInfo;
struct KMagicAttrib;
struct ShotOrigin;
enum MagicAttributeType : int;

// A skill that a bullet casts periodically from where it is.
struct SubBullet {
    int ID = 0;         // the skill; 0 or less casts nothing
    int Angle = 0;      // degrees; below 1 draws an angle for each cast
    float Dealy = 0;    // seconds between two casts
    float Count = 0;    // seconds gathered towards the next cast
    int CastCount = -1; // casts left; negative for no limit

    DESCRIBE(SubBullet, (), ID, Angle, Dealy, Count, CastCount)
};

// The base of every projectile, area and shield that a skill spawns. Bullet objects are pooled, so one component
// serves many shots. The spawner and the caster start a shot in this order:
//
//     Ref<SchoolBulletBase> bullet = SchoolBulletBase::GetOrAdd(*object, row->MoveType);
//     bullet->Init();
//     bullet->baseInfo = row;
//     bullet->Launcher = unit; // also SkillID, Level and Index
//     bullet->SetLandingPos(targetPosition);
//     bullet->OnStart(origin);
//     bullet->SetHomingTarget(target);
//
// From then on it moves, hits and ends by itself. Movement and contacts belong to the subclasses, one for each
// emBulletMoveType.
class SchoolBulletBase : public Engine::Component {
  public:
    using Vec3 = Engine::Vec3;
    using UnitRef = Engine::Ref<SchoolBaseController>;
    using BulletRef = Engine::Ref<SchoolBulletBase>;
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    // ---- The shot, as the spawner and the caster fill it in

    std::shared_ptr<BulletBaseInfo> baseInfo;
    UnitRef Launcher;
    int SkillID = 0;
    int Level = 0;
    int Index = -1;                  // the launcher's shot number; not the registry key
    float damageRate = 1;            // factor on the damage of each hit
    int critRate = 0;                // added to the critical rate of each hit
    bool CanCastDestroySkill = true; // the row's destroy skills may be cast at the end
    bool bIsStx = false;             // listed in the launcher's lstStxBullets
    ObjectRef smoke;                 // the trail, which outlives the bullet

    // ---- Registry of live bullets (SchoolBulletBaseRegistry.cpp)

    // Returns the bullet component of `object`. A prefab without one gets the class that serves `moveType`.
    static BulletRef GetOrAdd(Engine::SceneObject& object, emBulletMoveType moveType);

    // Registers the bullet under a new key. Returns false for null.
    static bool AddToBulletList(const BulletRef& bullet);
    static void RemoveFromBulletList(const BulletRef& bullet);
    static int BulletCount();

    // Returns the bullet with that registry key; null if there is none or it is ending.
    static BulletRef FindInBulletList(int paramIndex);
    // Returns the first bullet of that launcher and skill, or null.
    static BulletRef FindBullet(const UnitRef& bController, int skillId);
    // Ends every bullet of that launcher and skill. Returns true if there was one.
    static bool RequestRemoveBullet(const UnitRef& bController, int skillId);

    // Both return one shared list, valid until the next query, and ignore heights. The sector reaches 0.5 m beyond
    // `Range` and leaves ending bullets out; the rectangle starts at `Center`.
    static const std::vector<BulletRef>& OverlapSector(Vec3 Center, Vec3 Forward, float Range, float Angle);
    static const std::vector<BulletRef>& OverlapRect(Vec3 Center, Vec3 Forward3, float Length, float Wide);

    int BulletIndex() const { return bulletIndex; } // the registry key

    // ---- Life of a shot (SchoolBulletBase.cpp)

    // Forgets the last shot. It runs before `baseInfo` is assigned, so overrides must not read the row.
    virtual void Init();
    virtual void OnStart(const ShotOrigin& origin);
    // Ends the bullet now: casts its destroy skills and returns the object to its pool.
    virtual void _Destroy();
    // Lets the life time run out, so that the bullet ends in the next frame.
    virtual void EndBullet();

    // Hands over the target position of the cast, before the start.
    virtual void SetLandingPos(std::optional<Vec3> TargetPos);
    virtual void DoSetLandingPos(std::optional<Vec3> TargetPos);

    // Hands over the target of the cast, after the start. It may be null.
    virtual void SetHomingTarget(const std::shared_ptr<DamageCompent>& target) {}

    // An erasing effect at `lanPos` has caught the bullet.
    virtual void BeErase(Vec3 lanPos) {}

    // The kind's own work, once a frame.
    virtual void CustomFixedUpdate() {}

    // Turns the bullet about its own up axis, by degrees.
    void AddMoveDirOffsetAngle(float angle);
    // Holds the bullet for `time` seconds; it lives that much longer.
    void Frozen(float time);
    void PutOnRoad();
    // Returns the point just above the road below `pos`, or `pos` if there is no road or no main camera.
    static Vec3 FindRoadPosition(Vec3 pos);
    void ReflashScale(bool bUseScale);
    void SetCollideRadius();

    // Returns the seconds to advance in this frame: in the first one, all that have passed since the start.
    float DeltaTime() const;

    bool IsDstroy() const { return bIsDstroy; }

    bool IsBlackBullet() const { return isBlackBullet; }

    float startTime = 0;        // on the game clock
    float delTime = 0;          // when the bullet ends
    float frozenTime = 0;       // seconds of freeze left
    float delayDestoryTime = 0; // seconds for which the ended object lingers
    float CollideRadius = 0;    // metres
    float CollideHeigh = 0;

    // ---- Hits (SchoolBulletBaseHits.cpp)

    // Returns true if a bullet of `Launcher`, which may be null, must ignore the collider.
    static bool CheckColliderTag(const UnitRef& Launcher, const Engine::Collider& collider);

    // Deals one hit. Returns false if the bullet or the skill refuses the target; a miss counts as dealt.
    bool DealDamage(const UnitRef& sbcTarget, bool forceShowEff);
    bool DealDamage(const Engine::Collider& other, bool forceShowEff);

    // The kind's veto on a hit.
    virtual bool DealDamageCheck(const UnitRef& sbcTarget) { return true; }

    // Called by the kinds after a hit was dealt.
    virtual void OnHitNPC(const ObjectRef& NpcObj) {}

    virtual void OnHitObstruct(const Engine::Ref<Engine::Collider>& col);

    void ShowHitObstructEff(const Engine::Ref<Engine::Collider>& col);
    // Shows the row's hit effect for that surface.
    void ShowEff(EPawnMeshMaterialType type, const UnitRef& target);
    // Shows an effect at `point`, else at the target, else at the bullet, and plays a sound. Either may be empty.
    void ShowEff(std::string_view effectName, std::string_view audioName, const UnitRef& target,
                 std::optional<Vec3> point);

    // A bullet hits with the weapon that fired it, even if the launcher has switched weapons since. Each Use… must be
    // paired with a Recover…; nested pairs swap only once. DelayUse… opens a pair without swapping yet.
    void SaveDamageAttribute();
    void UseDamageAttribute();
    void DelayUseDamageAttribute();
    void RecoverDamageAttribute();

    // ---- Modifiers from the skill's magic attributes (SchoolBulletBaseMagic.cpp)

    // Returns the values of an attribute of the skill; empty if it has none.
    std::span<const int> TryGetMagicValues(MagicAttributeType magicIdx) const;
    // Rolls for the knock-back and pushes the target away.
    void DoRepel(DamageCompent& Target);

    std::shared_ptr<const FightSkillMagic> skillMagics; // null if the launcher has none for the skill
    int maxHitCount = 1;                                // hits that a moving bullet may deal to one unit
    float bulletScale = 1;
    float changeSpeed = 0;         // metres a second, added by line bullets
    float DesSkillAngelOffset = 0; // degrees by which destroy skills are turned

    // ---- Bullet patterns (SchoolBulletBase.cpp)

    // Returns false while the patterns of the row's BindStorm must not start.
    virtual bool isCanBindStorm() const { return true; }

    // Advances at once by `deltaTime` seconds: the pattern that cast the bullet runs behind the game clock.
    virtual void ChasingFrame(float deltaTime) {}

    // Returns the speed that the parent pattern gives its line bullets, if any.
    std::optional<float> bindParentBsSpeed() const;

    std::weak_ptr<BulletStorm> bindParentStorm; // the pattern that cast the bullet; expires when that ends

    void Created() override;
    void Frame() override;
    void Destroyed() override;

  protected:
    // Values of a row's NotSetLandingPos. With 0, every kind but the line bullet takes the cast's target position.
    static constexpr int NeverSetLandingPos = 1;
    static constexpr int AlwaysSetLandingPos = 2;

    // Keeps the weapon of the shot on for its own lifetime.
    class WeaponOfShot {
      public:
        enum class Swap : bool { Now, WhenUsed };
        explicit WeaponOfShot(SchoolBulletBase& bullet, Swap swap = Swap::Now);
        WeaponOfShot(const WeaponOfShot&) = delete;
        ~WeaponOfShot();

      private:
        BulletRef bullet;
    };

    // Returns the launcher's combat component; null if the launcher is gone or has none.
    std::shared_ptr<DamageCompent> LauncherCombat() const;
    // Returns that attribute of the skill, or null.
    const KMagicAttrib* Magic(MagicAttributeType type) const;
    static UnitRef UnitOf(const Engine::Collider& collider);
    // Returns the collider's bullet; null if it has none or that is ending.
    static BulletRef LiveBulletOf(const Engine::Collider& collider);
    // Returns the bullet's rotation as skills that it sets off see it.
    Engine::Rotation RotationForSkills() const;
    // Returns an entry of the row's MoveParams, or `otherwise` if the row has fewer.
    float MoveParam(std::size_t index, float otherwise = 0) const;
    void MoveBy(Vec3 shift);
    // Turns the bullet about the world's up axis.
    void TurnAboutUp(float degrees);
    // Returns false if the bullet is frozen or ending, or one of the two units has no combat component.
    bool CanHit(const UnitRef& target) const;
    // Returns the effect and the sound for a hit on scenery: the row's, else those of the scenery's material.
    std::pair<std::string_view, std::string_view> SceneryHitEffect(const Engine::Ref<Engine::Collider>& col) const;
    // Lets the launcher resolve one hit with the weapon of the shot.
    emAtcResult CastDamage(DamageCompent& target, std::optional<Vec3> direction);

    // Returns the direction in which a hit throws its target; nothing for bullets that do not fly.
    virtual std::optional<Vec3> DamageDirection() const { return std::nullopt; }

    static bool HitWeaponShield(emAtcResult result);
    // Takes the bullet out of its launcher's list of placed bullets.
    void LeavePlacedBullets();

    bool bIsDstroy = false;      // ending; a hook still flies home in this state
    bool hasEnded = true;        // the shot is over; the object lingers or waits in its pool
    bool isDesByTimeEnd = false; // ended by its life time or by the launcher's death
    bool isFirstFrame = false;

    bool isSetBulletSizeByTime = false;
    bool bExplodeBlackBullet = false; // touching a black hole blows it up
    int nExplodeBBSkill = 0;

  private:
    void CastDestroySkills(DamageCompent& launcher);
    void ReturnToPool();
    void SetCollidersEnabled(bool enabled);

    void ForgetMagic();
    // Returns the seconds that the skill adds to the row's life time.
    float ReadMagic(DamageCompent& launcher);
    void UpdateMagic(DamageCompent& launcher);
    void ReadSize();
    void ReadSubBullets();
    void TurnByMagic(DamageCompent& launcher);
    void LookAtNearest(DamageCompent& launcher, int selector);
    void PullIntoBlackHole(DamageCompent& launcher);
    void CastSubBullets(DamageCompent& launcher);
    void UpdateLook();
    void HidePartsForDelay();
    void ShowHiddenParts();

    void Bind2ParentBs(const std::shared_ptr<BulletStorm>& bs);
    void UpdateBindParentBs();
    void BindParentBsSpawnRota(const BulletStorm& parent);
    void TryCastBindStorm();
    void ClearBindStorm();

    int bulletIndex = 0;
    std::optional<emBulletMoveType> addedFor;             // nothing if the prefab's author has chosen the class
    std::vector<Engine::Ref<Engine::Collider>> colliders; // those that the prefab has enabled
    Vec3 prefabScale = Vec3::One;

    unsigned castWeaponGuid = 0; // the launcher's weapon when it fired
    unsigned nowWeaponGuid = 0;  // its weapon before the outermost swap
    int saveGuidTimes = 0;       // open swaps

    bool isBlackBullet = false;
    float BBRange = 0;       // metres
    float BBVelocity = 0;    // metres a second
    bool BBStopMove = false; // it also slows its victims down

    bool IsRepelBullet = false;
    int repelRate = 0;       // thousandths
    float repelDistance = 0; // metres
    float repelTime = 0;     // seconds

    float growRate = 0; // added to damageRate each second
    float maxGrowRate = 0;

    float startBulletSize = 0;
    float endBulletSize = 0;
    float bulletSizeChangeTime = 0;
    float bulletSizeElapesTime = 0;

    std::vector<SubBullet> subBullets;

    std::optional<float> startEffectTime; // when the hidden parts appear
    std::vector<ObjectRef> effectDelayObjs;

    Vec3 lastParentBsPos;
    float lastParentBsRotaAngle = 0;
    bool hasCastBindStorm = false;
    std::vector<std::weak_ptr<BulletStorm>> bindStorms; // the patterns that this bullet started

    DESCRIBE_CLASS(SchoolBulletBase, (Engine::Component)) {
        MEMBERS(SchoolBulletBase, Launcher, SkillID, Level, Index, damageRate, critRate, CanCastDestroySkill, startTime,
                delTime, frozenTime, delayDestoryTime, maxHitCount, bulletScale, CollideRadius, CollideHeigh)
        MEMBERS(SchoolBulletBase, FindInBulletList, FindBullet, RequestRemoveBullet, OverlapSector, OverlapRect,
                FindRoadPosition, _Destroy, EndBullet, BeErase, Frozen, AddMoveDirOffsetAngle, PutOnRoad)
        d.Member("baseInfo", &SchoolBulletBase::baseInfo, Engine::ReadOnly);
        d.Property("BulletIndex", &SchoolBulletBase::BulletIndex);
        d.Property("IsDstroy", &SchoolBulletBase::IsDstroy);
        d.Property("IsBlackBullet", &SchoolBulletBase::IsBlackBullet);
    }
};
} // namespace Game
