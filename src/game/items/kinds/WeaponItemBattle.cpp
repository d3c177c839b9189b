/*
 * Applies a weapon's stats and skills to the fighter who holds it, and runs its magazine during a
 * fight. SubAmmo takes shots out, and at zero SetOverAmmo begins a reload. BegFire and EndFire
 * decide whether a slower recovery follows a pause in firing. FixedUpdateReduceHeat then advances
 * the reload or the recovery, but only while the owner is a SchoolPlayerController whose
 * isChangeBullet is set. Seals are counted separately and switch the passive skills off and on.
 */
#include "core/events/GameEvent.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/tables/TableNumbers.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/items/kinds/WeaponItem.h"

namespace Game {
using namespace Engine;

namespace {
constexpr int NormalSpeedPercent = 100;
// EndFire tests for a time above 0, so a second EndFire without a BegFire does not arm the
// recovery again.
constexpr float NotFiring = -1; // as a unit's BeginFireTime

// Gives null both for a missing owner and for one without a combat component, so callers need a
// single test.
std::shared_ptr<DamageCompent> CombatOf(const WeaponItem::Unit& owner) { return owner ? owner->DamageCom() : nullptr; }

void FireAutoSkills(const WeaponItem::Unit& owner, emAutoSKillType type) {
    if (const auto unit = CombatOf(owner)) unit->DoAutoCast(type, unit.get(), /*nSourceSkillId=*/-1, unit.get());
}
} // namespace

void WeaponItem::OnPutOn(const Unit& owner, bool bReflash) {
    const auto unit = CombatOf(owner);
    if (!unit) return;

    AddWeaponAttribute(owner);
    OnPutOnWeapon(owner, /*bTemp=*/false, bReflash);
    unit->weaponMainSkill = MainSkill();
    unit->weaponDeputySkill = DeputySkill();
}

void WeaponItem::AddWeaponAttribute(const Unit& owner) {
    if (!CombatOf(owner)) return;

    RefreshLevelInfo();
    // The loop runs over a copy, so it stays valid even if adding an attribute changes AllSkills.
    for (const SkillInfo& skill : std::vector(AllSkills)) owner->AddWeaponAttribute(skill.Id, skill.Level);
}

void WeaponItem::OnPutOnWeapon(const Unit& owner, bool bTemp, bool bReflash) {
    const auto unit = CombatOf(owner);
    if (!unit) return;

    unit->currWeaponType = WeaponType();
    EquipItem::OnPutOn(owner, bReflash);
    owner->UseWeaponCritInfo(CritRate(), CritDamage(), /*takeOff=*/false);
    owner->SetWeaponInfo(power, WeaponType(), Guid);
    // A temporary change stops here: move speed and magazine size stay as they are, and the owner
    // gets no OnChangeWeapon.
    if (bTemp) return;

    FireSetSpeed(owner, /*bFire=*/false);
    SetAmmoRate(unit->maxAmmoRate);
    owner->OnChangeWeapon(WeaponType());
}

void WeaponItem::OnTakeOff(const Unit& owner) { OnTakeOffWeapon(owner, /*bTemp=*/false); }

void WeaponItem::OnTakeOffWeapon(const Unit& owner, bool bTemp) {
    const auto unit = CombatOf(owner);
    // The crit values are subtracted below, so a weapon that is not the unit's current one must
    // not get that far.
    if (!unit || unit->currWeaponGuid != Guid) return;

    EquipItem::OnTakeOff(owner);
    owner->UseWeaponCritInfo(-CritRate(), -CritDamage(), /*takeOff=*/true);
    owner->SetWeaponInfo(0, emWeaponType::Null, 0);
    if (!bTemp) owner->SetMoveSpeedPercent(NormalSpeedPercent, /*isFire=*/false);
}

// Only the first seal removes the passives; further ones just raise the count, and each needs its
// own Unseal.
void WeaponItem::Seal(const Unit& owner) {
    if (!owner) return;
    if (!bSealed()) SwitchPassives(owner, /*on=*/false);
    ++nSealed;
}

void WeaponItem::Unseal(const Unit& owner) {
    if (!owner || !bSealed()) return;
    --nSealed;
    if (!bSealed()) SwitchPassives(owner, /*on=*/true);
}

void WeaponItem::SwitchPassives(const Unit& owner, bool on) {
    // A weapon that is not in use has no passives in force, so for it only the count and the event
    // matter.
    if (owner->CurrWeaponGuid() == Guid) {
        for (const SkillInfo& skill : PassiveSkills()) {
            if (on)
                owner->AddItemAttribute(skill.Id, skill.Level);
            else
                owner->RemoveItemAttribute(skill.Id, skill.Level);
        }

        for (const auto& [enchantId, enchantLevel] : EnchantMap(Enchants)) {
            // Enchants outside PassiveSkillEnchants stay in force under a seal; without that list
            // none is switched.
            if (!PassiveSkillEnchants || std::ranges::count(*PassiveSkillEnchants, enchantId) == 0) continue;
            if (on)
                owner->AddSkillEnchant(enchantId, enchantLevel);
            else
                owner->RemoveSkillEnchant(enchantId);
        }
    }

    if (!owner->IsMyself()) return;
    const auto self = std::static_pointer_cast<WeaponItem>(shared_from_this());
    // Seal gets here before it raises nSealed, so the new state travels with the event.
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyEquipSkillSealed, {self, !on});
}

bool WeaponItem::IsNotSealSkill(int skillId) const {
    return !bSealed() || (skillId != Info().PassiveSkill1 && skillId != Info().PassiveSkill2);
}

void WeaponItem::ResetCurrAmmo() {
    CurrentAmmo = MaxAmmo;
    carriedAmmo = 0;
    overElapsTime = 0;
    delayReduceAmmoElapseTime = 0;
    isOverAmmo = false;
}

void WeaponItem::SetAmmoRate(int nRate) {
    // Must be read before MaxAmmo changes. A magazine at 30 of 30 that grows to 36 becomes 36, one
    // at 20 stays at 20, and a new size of 15 cuts both to 15.
    const bool wasFull = CurrentAmmo == MaxAmmo;
    MaxAmmo = Cut(TableNumbers::Int2Rate(nRate) * static_cast<float>(BaseMaxAmmo) * ammoRate);
    if (wasFull || CurrentAmmo > MaxAmmo) CurrentAmmo = MaxAmmo;
}

void WeaponItem::AddAmmo(float rate) {
    // Fractions of a shot are kept between calls: with MaxAmmo 10 and a rate of 0.25, the first
    // call adds 2 shots and keeps 0.5, and the next reaches 3.0 and adds 3.
    carriedAmmo += static_cast<float>(MaxAmmo) * rate;
    if (carriedAmmo <= 1) return;

    const int shots = Cut(carriedAmmo);
    // Subtracted before the call, because AddAmmo(int) clears the remainder when the magazine is
    // full.
    carriedAmmo -= static_cast<float>(shots);
    AddAmmo(shots);
}

void WeaponItem::AddAmmo(int nAdd) {
    // Comparing with the room left, not with a sum, keeps a huge nAdd from overflowing.
    if (nAdd < MaxAmmo - CurrentAmmo) {
        CurrentAmmo += nAdd;
        return;
    }
    CurrentAmmo = MaxAmmo;
    carriedAmmo = 0;
}

void WeaponItem::Walk(float metres) {
    if (needMove <= 0) return;
    moveDis += metres;
    if (moveDis < needMove) return;

    // The surplus counts towards the next bonus: with needMove 10, a distance of 12 leaves 2.
    moveDis = std::fmod(moveDis, needMove);
    AddAmmo(moveAddAmmo);
}

void WeaponItem::SubAmmo(float n, const Unit& owner) {
    if (!owner) return;
    CurrentAmmo -= Ceil(n);
    if (CurrentAmmo > 0) return;

    CurrentAmmo = 0;
    SetOverAmmo(owner);
    FireAutoSkills(owner, emAutoSKillType::emKAUTOSKILL_TYPE_CHANGEbULLET);
}

void WeaponItem::SetOverAmmo(const Unit& owner) {
    if (!owner) return;

    const float seconds = ChangeBulletTime(owner);
    const auto capacity = static_cast<float>(MaxAmmo);
    // 30 shots in 2 seconds make 15 per second. At 0 seconds StepReload finishes in its first step
    // anyway, and a negative time gets rate 0, so the magazine stays empty.
    if (seconds > 0)
        reloadShotsPerSecond = capacity / seconds;
    else
        reloadShotsPerSecond = seconds == 0 ? capacity : 0;
    overElapsTime = 0;
    isOverAmmo = true;
    isReloadDue = true;
}

// Reloads on request, even with shots left; these are lost, as StepReload counts up from zero.
void WeaponItem::ChangeBullet(const Unit& owner) {
    if (const auto girl = owner.As<SchoolPlayerController>()) girl->isChangeBullet = true;
    SetOverAmmo(owner);
}

// Tells whether shooting is allowed at all; the number of shots left plays no part. An owner
// without a PlayerController is not held back by one.
bool WeaponItem::CheckHaveAmmo(const Unit& owner) const {
    if (!TeamFighting::IsOpen || !owner) return false;
    for (const emSpecialState state : {emSpecialState::ForbiddenSkill, emSpecialState::ForbiddenWeapon})
        if (owner->HasSpecialState(state)) return false;
    return !owner->PlayerController || !owner->PlayerController->ForbiddenShot;
}

float WeaponItem::TimeFactor(const Unit& owner) const {
    const auto unit = CombatOf(owner);
    // A rate of 1 and a diff of 0.25 give 0.75, so a reload of 2 seconds takes 1.5. A diff above
    // the rate turns the times negative, which stops reload and recovery.
    return unit ? recoverBulletTimeRate - unit->recoverBulletTimeDiff : recoverBulletTimeRate;
}

float WeaponItem::ChangeBulletTime(const Unit& owner) const { return reloadSeconds * TimeFactor(owner); }

float WeaponItem::RecoverBulletTime(const Unit& owner) const { return recoverySeconds * TimeFactor(owner); }

void WeaponItem::BegFire(const Unit& owner) {
    if (!owner) return;
    owner->SetBeginFireTime(Time::Now());
    bDelayReduceAmmo = false;
    bCanReduceAmmo = false;
}

void WeaponItem::EndFire(const Unit& owner) {
    if (!owner) return;
    // Needs the begin time, so it comes before the reset below. A running reload refills the
    // magazine by itself and needs no recovery.
    if (!isOverAmmo && CurrentAmmo < MaxAmmo && owner->BeginFireTime() > 0) bDelayReduceAmmo = true;
    owner->SetBeginFireTime(NotFiring);
}

void WeaponItem::FireSetSpeed(const Unit& owner, bool bFire) const {
    if (owner) owner->SetMoveSpeedPercent(bFire ? FireSpeedPer() : MoveSpeedPer(), bFire);
}

void WeaponItem::FixedUpdateReduceHeat(float deltaTime, const Unit& owner) {
    const auto girl = owner.As<SchoolPlayerController>();
    if (!girl || !girl->isChangeBullet) return;
    _isOverAmmo = isOverAmmo;
    _bCanReduceAmmo = bCanReduceAmmo;

    if (isOverAmmo) {
        StepReload(deltaTime, owner);
    } else {
        if (bDelayReduceAmmo) StepRecoveryDelay(deltaTime);
        // Tested after the delay has been stepped, so recovery can begin in the same update in
        // which the delay ends.
        if (bCanReduceAmmo && !bDelayReduceAmmo) StepRecovery(deltaTime, owner);
    }

    // Clearing the flag here gives one ChangeBullet per start of a reload or recovery.
    if (std::exchange(isReloadDue, false)) girl->ChangeBullet();
}

// A negative reload time never ends.
void WeaponItem::StepReload(float deltaTime, const Unit& owner) {
    // Not null, as FixedUpdateReduceHeat has checked it.
    const auto girl = owner.As<SchoolPlayerController>();
    girl->SetHaveBullet(false);
    overElapsTime += deltaTime;
    // Derived from the total time and not added up step by step, so rounding does not accumulate.
    CurrentAmmo = Cut(overElapsTime * reloadShotsPerSecond);

    // Read afresh in each step, so a change of the unit's recoverBulletTimeDiff moves the end of a
    // running reload.
    const float seconds = ChangeBulletTime(owner);
    if (seconds < 0 || overElapsTime < seconds) return;

    girl->SetHaveBullet(true);
    ResetCurrAmmo();
    girl->isChangeBullet = false;
    FireAutoSkills(owner, emAutoSKillType::emKAUTOSKILL_TYPE_CHANGEBULLET_LATER);
}

void WeaponItem::StepRecoveryDelay(float deltaTime) {
    delayReduceAmmoElapseTime += deltaTime;
    if (delayReduceAmmoElapseTime <= StopFireTime) return;

    delayReduceAmmoElapseTime = 0;
    carriedAmmo = 0;
    recoveryElapsed = 0;
    bDelayReduceAmmo = false;
    bCanReduceAmmo = true;
    isReloadDue = true;
}

// A negative interval stops the recovery; one of 0 fills the magazine at once.
void WeaponItem::StepRecovery(float deltaTime, const Unit& owner) {
    recoveryElapsed += deltaTime;
    const float interval = RecoverBulletTime(owner);
    if (interval < 0 || recoveryElapsed < interval) return;

    // With an interval of 0.3, 1.0 second gives 3 shots and leaves about 0.1 for the next step. An
    // interval of 0 must not reach the division.
    const int shots = interval == 0 ? MaxAmmo : Cut(recoveryElapsed / interval);
    recoveryElapsed -= interval * static_cast<float>(shots);
    if (shots < MaxAmmo - CurrentAmmo) {
        CurrentAmmo += shots;
        return;
    }

    recoveryElapsed = 0;
    CurrentAmmo = MaxAmmo;
    FireAutoSkills(owner, emAutoSKillType::emKAUTOSKILL_TYPE_CHANGEBULLET_LATER);
}

void WeaponItem::LeavePlaying() { delayReduceAmmoElapseTime = 0; }
} // namespace Game
