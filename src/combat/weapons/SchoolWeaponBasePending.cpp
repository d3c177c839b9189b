/*
 * Defines the SchoolWeaponBase methods that consist of a NOT_BUILT call with the method's name.
 * Those with a result follow it with an empty value: 0 for numbers, false for flags, nothing for
 * the optional point. No body reads its arguments or the weapon's fields, so the order of calls
 * makes no difference here.
 */
#include "combat/girls/SchoolPlayerController.h"
#include "combat/weapons/SchoolWeaponBase.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto SchoolWeaponBase::InitWeapon(const std::shared_ptr<Game::WeaponItem>&) -> void { NOT_BUILT("InitWeapon"); }

auto SchoolWeaponBase::SetWeaponR(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("SetWeaponR"); }

auto SchoolWeaponBase::SetWeaponL(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("SetWeaponL"); }

auto SchoolWeaponBase::InitLighting() -> void { NOT_BUILT("InitLighting"); }

auto SchoolWeaponBase::ResetBulletSocket() -> void { NOT_BUILT("ResetBulletSocket"); }

// The empty braces give 0 for an int. The return has to stay, since running off the end of a
// function with a result is undefined behaviour in C++.
auto SchoolWeaponBase::MainSkill() const -> int {
    NOT_BUILT("MainSkill");
    return {};
}

auto SchoolWeaponBase::DeputySkill() const -> int {
    NOT_BUILT("DeputySkill");
    return {};
}

auto SchoolWeaponBase::isChangeWeaponSkill() const -> bool {
    NOT_BUILT("isChangeWeaponSkill");
    return {};
}

// Gives 0.0f, as do the three other time getters below. Code that divides by one of these times
// has to allow for zero.
auto SchoolWeaponBase::PrepareFireTime() const -> float {
    NOT_BUILT("PrepareFireTime");
    return {};
}

auto SchoolWeaponBase::BetweenFireTime() const -> float {
    NOT_BUILT("BetweenFireTime");
    return {};
}

auto SchoolWeaponBase::FrozeFireTime() const -> float {
    NOT_BUILT("FrozeFireTime");
    return {};
}

auto SchoolWeaponBase::StorageTime() const -> float {
    NOT_BUILT("StorageTime");
    return {};
}

auto SchoolWeaponBase::AnimatorNotifyFiring(int) -> void { NOT_BUILT("AnimatorNotifyFiring"); }

auto SchoolWeaponBase::AnimatorNotifyFiringAtSkill(int) -> void { NOT_BUILT("AnimatorNotifyFiringAtSkill"); }

auto SchoolWeaponBase::UseAmmo() -> void { NOT_BUILT("UseAmmo"); }

auto SchoolWeaponBase::DoUseAmmo(int, const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("DoUseAmmo"); }

auto SchoolWeaponBase::IsIgnore() const -> bool {
    NOT_BUILT("IsIgnore");
    return {};
}

auto SchoolWeaponBase::NotifyPlayerWeaponEffect(bool, bool) -> void { NOT_BUILT("NotifyPlayerWeaponEffect"); }

auto SchoolWeaponBase::NotifyPlayWeaponAnimator() -> void { NOT_BUILT("NotifyPlayWeaponAnimator"); }

auto SchoolWeaponBase::SetWeaponAnimatorEventWwiseEnable(bool) -> void {
    NOT_BUILT("SetWeaponAnimatorEventWwiseEnable");
}

auto SchoolWeaponBase::SetLightning(bool) -> void { NOT_BUILT("SetLightning"); }

auto SchoolWeaponBase::ShowLighting(bool) -> void { NOT_BUILT("ShowLighting"); }

// Empty braces here mean an optional that holds nothing, not a point at the origin. Callers must
// test it before reading the vector.
auto SchoolWeaponBase::GetLightningEnd() const -> std::optional<Engine::Vec3> {
    NOT_BUILT("GetLightningEnd");
    return {};
}

auto SchoolWeaponBase::NotifyBeginAim(float) -> void { NOT_BUILT("NotifyBeginAim"); }

auto SchoolWeaponBase::NotifyEndAim() -> void { NOT_BUILT("NotifyEndAim"); }

// The middle argument is a reference to a Ref, while the point is an optional passed by value, so
// a caller with no point can pass std::nullopt.
auto SchoolWeaponBase::OnCastRaycastBullet(int, const Engine::Ref<Engine::SceneObject>&, std::optional<Engine::Vec3>)
    -> void {
    NOT_BUILT("OnCastRaycastBullet");
}

auto SchoolWeaponBase::ShowTargetEffect(const Engine::Ref<SchoolBaseController>&,
                                        const Engine::Ref<SchoolBaseController>&, bool) -> void {
    NOT_BUILT("ShowTargetEffect");
}

auto SchoolWeaponBase::SetAttackStatus(bool) -> void { NOT_BUILT("SetAttackStatus"); }

auto SchoolWeaponBase::ResetStatus() -> void { NOT_BUILT("ResetStatus"); }

auto SchoolWeaponBase::RemoveStorageAllEffect() -> void { NOT_BUILT("RemoveStorageAllEffect"); }

auto SchoolWeaponBase::Frame() -> void { NOT_BUILT("Frame"); }

auto SchoolWeaponBase::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto SchoolWeaponBase::ReplacedSkill(SchoolWeaponBase::Hand) const -> int {
    NOT_BUILT("ReplacedSkill");
    return {};
}

// Answers false, as do PayGrowthAmmo and _TryShowTargetEffect. Unlike PayGrowthAmmo it isn't
// const, so it can't be called through a const weapon.
auto SchoolWeaponBase::MayShoot() -> bool {
    NOT_BUILT("MayShoot");
    return {};
}

auto SchoolWeaponBase::PayGrowthAmmo() const -> bool {
    NOT_BUILT("PayGrowthAmmo");
    return {};
}

auto SchoolWeaponBase::BindAimLines() -> void { NOT_BUILT("BindAimLines"); }

auto SchoolWeaponBase::_TryShowTargetEffect(const Engine::Ref<SchoolBaseController>&) -> bool {
    NOT_BUILT("_TryShowTargetEffect");
    return {};
}
