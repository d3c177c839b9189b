/*
 * Joins a unit's weapon item to its models: it fires skills, spends ammunition, and switches
 * muzzle effects, beams, aim lines and target markers. Animation events start a shot, which passes
 * the checks for arms, distance and ammunition before DoUseAmmo pays for it and has the owner cast
 * the skill. Skill numbers come from the weapon unless the owner's damage component replaces them.
 * The models have to be set before InitLighting and ResetBulletSocket, which search them for
 * beams, aim lines and muzzles.
 */
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/SchoolLightning.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SkillData.h"
#include "game/combat/weapons/SQAimLine.h"
#include "game/combat/weapons/WeaponController.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/AimLines.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/team/GrowUpData.h"
#include "game/utils/Utils.h"

using Engine::Ref;
using Engine::Time;
using Engine::Vec3;
using Game::Utils;
using Online::FightConfig;

REGISTER(SchoolWeaponBase)

namespace {
// The numbers of a girl's bullet spawn points.
constexpr int RightMuzzle = 0;
constexpr int LeftMuzzle = 1;
constexpr int SkyPoint = 4;
constexpr int FirstBodyPoint = 20;
constexpr int BodyPoints = 4;
constexpr int FirstForeignPoint = 1000; // effects add these

// Returns null without a model or a line on it. Distances to targets are measured from the body,
// not from the model in the hand.
Ref<Game::SQAimLine> BindAimLine(const Ref<Engine::SceneObject>& model, const Ref<Engine::SceneObject>& body) {
    const auto line = model ? model->Below<Game::SQAimLine>() : nullptr;
    if (line) line->Init(body);
    return line;
}
} // namespace

// ---- Set-up

void SchoolWeaponBase::InitWeapon(const std::shared_ptr<Game::WeaponItem>& paramWeapon) {
    if (!paramWeapon) return;
    currWeapon = paramWeapon;
    weaponControllerType = currWeapon->WeaponControllerType();
    weaponType = currWeapon->WeaponType();
}

void SchoolWeaponBase::SetWeaponR(const ObjectRef& model) {
    _weaponR = model;
    if (model) weaponController[Right] = model->Below<Game::WeaponController>();
}

void SchoolWeaponBase::SetWeaponL(const ObjectRef& model) {
    _weaponL = model;
    if (model) weaponController[Left] = model->Below<Game::WeaponController>();
}

void SchoolWeaponBase::InitLighting() {
    if (_weaponR) {
        // Clears what the character shows before `lightning` changes to the new model's beam.
        if (Owner) Owner->character->ClearLighting();
        lightning = _weaponR->Below<Game::SchoolLightning>();
    }
    BindAimLines();
}

void SchoolWeaponBase::BindAimLines() {
    const bool firesBursts = weaponType == emWeaponType::JJQ;
    // Searched for once and then kept; other weapon types only switch it off.
    if (firesBursts && !aimJJQ) aimJJQ = Object()->Below<Game::AimLines>();
    if (aimJJQ) aimJJQ->SetEnabled(firesBursts);

    const bool drawsShots = currWeapon && currWeapon->AutoSetTarget();
    // Weapons that don't set their target automatically get null here, so later calls for shots
    // draw nothing.
    aimLeft = drawsShots ? BindAimLine(_weaponL, Object()) : nullptr;
    aimRight = drawsShots ? BindAimLine(_weaponR, Object()) : nullptr;
}

void SchoolWeaponBase::ResetBulletSocket() {
    if (!Owner) return;

    auto& points = Owner->DicSpawnBulletPoint;
    // Keys are gathered first because erasing during the loop would disturb the iteration.
    // Removing them all also drops the old muzzle of a hand that no longer has a model.
    std::vector<int> ownKeys;
    for (const auto& [key, point] : points) {
        if (key < FirstForeignPoint) ownKeys.push_back(key);
    }
    for (const int key : ownKeys) points.erase(key);

    if (_weaponR) points[RightMuzzle] = Utils::SearchHierarchyForBone(_weaponR, bulletSocketName);
    if (_weaponL) points[LeftMuzzle] = Utils::SearchHierarchyForBone(_weaponL, bulletSocketName);
    points[SkyPoint] = Utils::SearchHierarchyForBone(Object(), "FX_body_sky");
    // Points 20 to 23 take the bones whose names are the socket name followed by 1 to 4.
    for (int i = 0; i < BodyPoints; ++i)
        points[FirstBodyPoint + i] = Utils::SearchHierarchyForBone(Object(), bulletSocketName + std::to_string(i + 1));
}

void SchoolWeaponBase::Frame() {
    // Checked in each frame because a replaced skill can come or go while the beam is on; the beam
    // is shown only while the weapon has its own skills.
    if (isLightning) ShowLighting(!isChangeWeaponSkill());

    // A squad reloads its girls on its own timers.
    if (!Game::TeamFighting::IsOpen && currWeapon) currWeapon->FixedUpdateReduceHeat(Time::Delta(), Owner);
}

void SchoolWeaponBase::Destroyed() {
    if (currWeapon) currWeapon->EndFire(Owner);
}

// ---- Numbers

int SchoolWeaponBase::ReplacedSkill(Hand hand) const {
    // 0 means no replacement; a missing owner or damage component and negative numbers all end up
    // as 0.
    return Owner && Owner->DamageCom() ? std::max(Owner->DamageCom()->weaponSkill[hand], 0) : 0;
}

int SchoolWeaponBase::MainSkill() const {
    if (const int replacement = ReplacedSkill(Right)) return replacement;
    return currWeapon ? currWeapon->MainSkill() : 0;
}

int SchoolWeaponBase::DeputySkill() const {
    if (const int replacement = ReplacedSkill(Left)) return replacement;
    return currWeapon ? currWeapon->DeputySkill() : 0;
}

bool SchoolWeaponBase::isChangeWeaponSkill() const { return ReplacedSkill(Right) > 0 || ReplacedSkill(Left) > 0; }

float SchoolWeaponBase::PrepareFireTime() const { return currWeapon ? currWeapon->AttackPrepareTime : 0; }

// Returns the seconds between shots, shortened by speed: 0.5 seconds at a rate of 1 with a melee
// bonus of 0.25 become 0.4. A speed of 0 or less leaves the weapon's own time unchanged.
float SchoolWeaponBase::BetweenFireTime() const {
    if (!currWeapon) return 0;
    const bool isMelee = currWeapon->WeaponControllerType() == emWeaponControllerType::MeleeStyle;
    const float speed = (Owner ? Owner->AtkSpeedRate() : 1) + (isMelee ? currWeapon->AddMeleeSpeed : 0);
    return speed > 0 ? currWeapon->TimeBetweenShots / speed : currWeapon->TimeBetweenShots;
}

float SchoolWeaponBase::FrozeFireTime() const { return currWeapon ? currWeapon->AttackFrozeTime : 0; }

float SchoolWeaponBase::StorageTime() const { return currWeapon ? currWeapon->StorageTime() : 0; }

// ---- Firing

void SchoolWeaponBase::AnimatorNotifyFiring(int type) {
    // Other numbers from the animation are ignored and leave the current hand as it was.
    if (type != Right && type != Left) return;
    bRight = type == Right;
    UseAmmo();
}

void SchoolWeaponBase::AnimatorNotifyFiringAtSkill(int skillid) {
    // IsArmed has to come before MayShoot, which uses `currWeapon` without a check.
    if (skillid == 0 || !IsArmed() || !MayShoot()) return;

    DoUseAmmo(skillid, nullptr);
    NotifyPlayerWeaponEffect(/*bShowR=*/true, /*bShowL=*/false);
    NotifyPlayWeaponAnimator();
}

void SchoolWeaponBase::UseAmmo() {
    if (!IsArmed() || IsIgnore() || !MayShoot()) return;

    // A hand without a model casts nothing, but the attack animation below still plays.
    if (bRight ? _weaponR : _weaponL) {
        // Only the aiming style can be charged: StorageTime seconds must have passed since
        // StartFireTime.
        const bool isCharged =
            weaponControllerType == emWeaponControllerType::AimingStyle && Time::Now() - StartFireTime >= StorageTime();
        // The right hand casts the main skill, or the deputy skill once charged; the left hand
        // casts the deputy skill either way.
        DoUseAmmo(bRight && !isCharged ? MainSkill() : DeputySkill(), nullptr);
        NotifyPlayerWeaponEffect(bRight, !bRight);
    }
    NotifyPlayWeaponAnimator();
}

bool SchoolWeaponBase::IsArmed() const { return currWeapon && Owner && Owner->DamageCom(); }

// Has a side effect: without ammunition it also switches off the effects of both hands. Needs a
// weapon.
bool SchoolWeaponBase::MayShoot() {
    if (currWeapon->CheckHaveAmmo(Owner)) return true;
    NotifyPlayerWeaponEffect(/*bShowR=*/false, /*bShowL=*/false);
    return false;
}

void SchoolWeaponBase::DoUseAmmo(int SkillId, const UnitRef& target) {
    // PayGrowthAmmo comes last because it may register a shot on the server, which must not happen
    // for one that is dropped here.
    if (!IsArmed() || IsIgnore() || !PayGrowthAmmo()) return;

    const auto combat = Owner->DamageCom();
    const int itemLevel = currWeapon->SkillLevel();
    // The cost depends on the skill and the item's level, even when the cast below uses an
    // extended level.
    if (!Owner->bUnlimitAmmo()) currWeapon->SubAmmo(Owner->GetSkillCostAmmo(SkillId, itemLevel), Owner);

    Owner->CastSkill(SkillId, combat->bExtendSourceSkillLevel ? combat->extendWpSkillLevel : itemLevel, target);
    StartFireTime = 0;
    Owner->OnUseAmmo();
    combat->DoAutoCast(emAutoSKillType::emKAUTOSKILL_TYPE_ATTACKCOUNT_SELF, combat.get(), SkillId, combat.get());
}

// Only the server of a team fight asks the player's growth data; everywhere else the shot is
// allowed. There, a missing player or missing data refuses it.
bool SchoolWeaponBase::PayGrowthAmmo() const {
    if (!FightConfig::isTeamFight() || !FightConfig::IsServer()) return true;
    const auto player = Owner->RoomPlayer();
    return player && player->growUpData && player->growUpData->ServerWeaponShot();
}

bool SchoolWeaponBase::IsIgnore() const { return Owner && !Owner->IsAroundLocalPlayer(); }

void SchoolWeaponBase::NotifyPlayerWeaponEffect(bool bShowR, bool bShowL) {
    // Both flags are written each time, so showing one hand's effect turns off the other's.
    if (weaponController[Right]) weaponController[Right]->isOn = bShowR;
    if (weaponController[Left]) weaponController[Left]->isOn = bShowL;
}

void SchoolWeaponBase::NotifyPlayWeaponAnimator() {
    if (Owner && weaponControllerType != emWeaponControllerType::PlaceStyle) Owner->NotifyPlayWeaponAnimator("attack");
}

void SchoolWeaponBase::SetWeaponAnimatorEventWwiseEnable(bool isEnable) {
    for (const auto& model : weaponController) {
        const auto events = model ? model->Object()->Get<AnimatorEventHandler>() : nullptr;
        if (events) events->IsDisableAnimatorWwises = !isEnable;
    }
}

// ---- Beam, aim lines and markers

void SchoolWeaponBase::SetLightning(bool bStart) {
    // Remembered even while a skill is replaced, so that Frame can bring the beam back afterwards.
    isLightning = bStart;
    if (!isChangeWeaponSkill()) ShowLighting(bStart);
}

void SchoolWeaponBase::ShowLighting(bool bStart) {
    if (!Owner || !currWeapon || weaponType != emWeaponType::BQ || !lightning) return;

    // Takes the weapon's own skill rather than MainSkill(), which may return a replacement;
    // showing and hiding thus name the same skill.
    if (bStart)
        Owner->character->ShowLighting(currWeapon->MainSkill(), /*flyTime=*/-1);
    else
        Owner->character->NotifyHideLightingBySkillID(currWeapon->MainSkill(), /*force=*/false);
}

// Returns the point where the beam stops, measured from the right muzzle along the object's
// forward direction. It is empty without a weapon, owner or muzzle, or when the skill has no hit
// distance. The muzzle is there only after ResetBulletSocket has found it.
std::optional<Vec3> SchoolWeaponBase::GetLightningEnd() const {
    const ObjectRef muzzle = currWeapon && Owner ? Owner->DicSpawnBulletPoint.Get(RightMuzzle) : nullptr;
    if (!muzzle) return std::nullopt;
    const float distance = SkillData::GetSkillHitDistance(MainSkill(), currWeapon->SkillLevel());
    if (distance <= 0) return std::nullopt;

    const Vec3 forward = Object()->Forward();
    return muzzle->Position() +
           forward * Owner->RangeDamageRayTest(muzzle->Position(), forward, distance, /*skillId=*/0);
}

void SchoolWeaponBase::NotifyBeginAim(float time) {
    if (aimJJQ) aimJJQ->BeginPlay(Object(), time);
}

// Ends the single lines, but tracers ignore EndPlay and run out by themselves; ResetStatus is what
// removes them at once.
void SchoolWeaponBase::NotifyEndAim() {
    if (aimJJQ) aimJJQ->EndPlay();
    if (aimLeft) aimLeft->EndPlay();
    if (aimRight) aimRight->EndPlay();
}

void SchoolWeaponBase::ResetStatus() {
    if (aimLeft) aimLeft->Clear();
    if (aimRight) aimRight->Clear();
}

void SchoolWeaponBase::OnCastRaycastBullet(int skillId, const ObjectRef& targetObject, std::optional<Vec3> target) {
    // The right hand is asked first, so its line is used when both hands have the same skill.
    const auto line = skillId == MainSkill() ? aimRight : skillId == DeputySkill() ? aimLeft : nullptr;
    if (line && line->IsActive() && Owner && !Owner->IsGameOver()) line->BeginPlay(target, Owner->AutoAttackRadius());
}

void SchoolWeaponBase::ShowTargetEffect(const UnitRef& target1, const UnitRef& target2, bool isShow) {
    // The same pair again changes nothing, which makes repeated calls cheap.
    if (target1 == currTarget1 && target2 == currTarget2) return;

    // The old markers go off before the new ones come on, so a unit that is in both pairs ends up
    // marked.
    if (currTarget1) currTarget1->SetTargetEffectShow(false);
    if (currTarget2) currTarget2->SetTargetEffectShow(false);
    currTarget1 = target1;
    currTarget2 = target2;
    if (!isShow || Game::SingleFighting::isSkillPointDown()) return;

    // A target that can't be marked yet is forgotten, so a later call with it tries again, for
    // instance once its birth is complete.
    if (!_TryShowTargetEffect(currTarget1)) currTarget1 = nullptr;
    if (!_TryShowTargetEffect(currTarget2)) currTarget2 = nullptr;
}

// Marks only a living monster that can be aimed at, is active and has finished its birth; returns
// whether it did.
bool SchoolWeaponBase::_TryShowTargetEffect(const UnitRef& target) {
    const auto monster = target.As<SchoolAIController>();
    if (!monster || monster->IsDead() || !monster->CanAutoAim || !monster->IsActiveAttack) return false;
    if (!monster->character() || !monster->character()->isBirthComplete) return false;

    monster->SetTargetEffectShow(true);
    return true;
}

void SchoolWeaponBase::SetAttackStatus(bool status) {
    // Passes on the first target kept by ShowTargetEffect, so that one has to run first; without a
    // target or with a false status the member's target is cleared.
    if (Owner && Owner->member) Owner->member->curTarget = status && currTarget1 ? currTarget1->Object() : nullptr;
}

void SchoolWeaponBase::RemoveStorageAllEffect() {
    if (Owner) Owner->RemoveShowEffect(Game::DamageConfig::Instance->FocusEffPath, /*bForce=*/true);
}
