#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "game/config/records/Types.h"
#include <array>
#include <memory>
#include <optional>

class SchoolBaseController;
class SchoolPlayerController;

namespace Game {
class AimLines;
class SchoolLightning;
class SQAimLine;
class WeaponController;
class WeaponItem;
} // namespace Game

// The weapon on a girl's model. It turns the firing events of her animation into ammunition use and casts, keeps her
// bullet spawn points in step with the models in her hands, and drives their beam, aim lines and target markers.
//
// Her body adds a new one for each weapon:
//
//     weapon->Owner = girl;
//     weapon->InitWeapon(item);
//     weapon->SetWeaponR(rightModel);
//     weapon->SetWeaponL(leftModel);
//     weapon->InitLighting();
class SchoolWeaponBase : public Engine::Component {
  public:
    using UnitRef = Engine::Ref<SchoolBaseController>;
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    Engine::Ref<SchoolPlayerController> Owner;
    float StartFireTime = 0; // when the present charge began; every shot resets it to 0
    std::string bulletSocketName = "bulletSocket";

    // ---- Set-up

    // Does nothing for null.
    void InitWeapon(const std::shared_ptr<Game::WeaponItem>& paramWeapon);

    const ObjectRef& WeaponR() const { return _weaponR; }

    const ObjectRef& WeaponL() const { return _weaponL; }

    void SetWeaponR(const ObjectRef& model);
    void SetWeaponL(const ObjectRef& model);
    // Finds the beam and the aim lines in the models.
    void InitLighting();
    // Replaces the owner's spawn points below 1000 with those of this weapon and model.
    void ResetBulletSocket();

    // ---- The weapon's numbers. Times are in seconds; all are 0 without an item.

    const std::shared_ptr<Game::WeaponItem>& CurrWeapon() const { return currWeapon; }

    emWeaponType WeaponType() const { return weaponType; }

    emWeaponControllerType WeaponControllerType() const { return weaponControllerType; }

    // Return the item's skill, unless a buff has replaced it.
    int MainSkill() const;
    int DeputySkill() const;
    bool isChangeWeaponSkill() const;
    float PrepareFireTime() const;
    float BetweenFireTime() const;
    float FrozeFireTime() const;
    float StorageTime() const;

    // ---- Firing

    // The animation event of a shot: `type` 0 is the right hand, 1 the left one.
    void AnimatorNotifyFiring(int type);
    // The animation event of a shot with a skill of its own.
    void AnimatorNotifyFiringAtSkill(int skillid);
    // Fires one shot with the hand of the last event.
    void UseAmmo();
    // Spends ammunition and casts, unless this process must drop the shot.
    void DoUseAmmo(int SkillId, const UnitRef& target);
    // Returns true if the owner is too far from the local player for her shots to be run here.
    bool IsIgnore() const;
    // Chooses which of the two models play the animations that the owner asks for.
    void NotifyPlayerWeaponEffect(bool bShowR, bool bShowL);
    void NotifyPlayWeaponAnimator();
    void SetWeaponAnimatorEventWwiseEnable(bool isEnable);

    // ---- Beam, aim lines and markers

    void SetLightning(bool bStart);
    void ShowLighting(bool bStart);
    // Returns where the beam of the main skill stops, or nothing if there is no muzzle or the skill has no reach.
    std::optional<Engine::Vec3> GetLightningEnd() const;
    void NotifyBeginAim(float time);
    void NotifyEndAim();
    // Draws the aim line of a raycast shot to `target`, or over the whole reach without one.
    void OnCastRaycastBullet(int skillId, const ObjectRef& targetObject, std::optional<Engine::Vec3> target);
    // Moves the markers to these units, either of which may be null.
    void ShowTargetEffect(const UnitRef& target1, const UnitRef& target2, bool isShow);
    // Tells the squad whom the owner attacks.
    void SetAttackStatus(bool status);
    void ResetStatus();
    void RemoveStorageAllEffect();

    // No weapon has a laser sight, a special skill or charge effects of its own, so these do nothing.
    void StartLaser(bool bStart) {}

    void CastSpecialSkill() {}

    std::string CastSpecialSkillErrMsg() const { return {}; }

    void AddStorageingEffect() {}

    void AddStoragedEffect() {}

    void RemoveStorageingEffect() {}

    void Started() override { ResetBulletSocket(); }

    void Frame() override;
    void Destroyed() override;

  private:
    enum Hand { Right, Left };

    // Returns the skill that a buff puts in place of that hand's, or 0.
    int ReplacedSkill(Hand hand) const;
    // Returns false, and switches both models off, if the owner may not shoot now.
    bool MayShoot();
    bool PayGrowthAmmo() const;
    void BindAimLines();
    // Returns true if there are an item and an owner with a combat component.
    bool IsArmed() const;
    static bool _TryShowTargetEffect(const UnitRef& target);

    std::shared_ptr<Game::WeaponItem> currWeapon;
    emWeaponType weaponType = emWeaponType::BQ;
    emWeaponControllerType weaponControllerType = emWeaponControllerType::BurstStyle;
    bool bRight = false; // the hand of the last firing event

    ObjectRef _weaponR;
    ObjectRef _weaponL;
    std::array<Engine::Ref<Game::WeaponController>, 2> weaponController; // by Hand

    Engine::Ref<Game::SchoolLightning> lightning;
    bool isLightning = false; // the firing control wants the beam
    Engine::Ref<Game::AimLines> aimJJQ;
    Engine::Ref<Game::SQAimLine> aimRight;
    Engine::Ref<Game::SQAimLine> aimLeft;
    UnitRef currTarget1;
    UnitRef currTarget2;

    DESCRIBE_CLASS(SchoolWeaponBase, (Engine::Component)) {
        using W = SchoolWeaponBase;
        MEMBERS(W, Owner, StartFireTime, bulletSocketName, InitWeapon, InitLighting, ResetBulletSocket,
                AnimatorNotifyFiring, AnimatorNotifyFiringAtSkill, UseAmmo, DoUseAmmo, SetLightning, GetLightningEnd)
        MEMBERS(W, NotifyBeginAim, NotifyEndAim, ShowTargetEffect, ResetStatus, RemoveStorageAllEffect,
                SetWeaponAnimatorEventWwiseEnable, CastSpecialSkill, CastSpecialSkillErrMsg)
        d.Property("CurrWeapon", &W::CurrWeapon);
        d.Property("WeaponR", &W::WeaponR, &W::SetWeaponR);
        d.Property("WeaponL", &W::WeaponL, &W::SetWeaponL);
        d.Property("WeaponType", &W::WeaponType);
        d.Property("WeaponControllerType", &W::WeaponControllerType);
        d.Property("MainSkill", &W::MainSkill);
        d.Property("DeputySkill", &W::DeputySkill);
        d.Property("PrepareFireTime", &W::PrepareFireTime);
        d.Property("BetweenFireTime", &W::BetweenFireTime);
        d.Property("FrozeFireTime", &W::FrozeFireTime);
        d.Property("StorageTime", &W::StorageTime);
    }
};
