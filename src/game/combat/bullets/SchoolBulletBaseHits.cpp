/*
 * Decides what a flying bullet may hit, deals its damage and shows the effect. A hit on a unit
 * runs through DealDamage: the tests come first, then CastDamage, the knock-back and the effect
 * for the material that was struck. A hit on scenery goes to OnHitObstruct, which shows an effect
 * and ends the bullet. Damage is cast while the launcher wears the weapon saved by
 * SaveDamageAttribute; WeaponOfShot borrows that weapon and gives it back, and saveGuidTimes
 * counts nested borrowers.
 */
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "game/audio/SoundManager.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/MagicDefine.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/machinery/SceneTrigger.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/skills/Tags.h"
#include "game/config/records/Bullets.h"
#include "game/config/records/Units.h"
#include "game/effects/EffectPool.h"
#include "game/online/FightConfig.h"

using Engine::Collider;
using Engine::Ref;
using Engine::Vec3;
using Online::FightConfig;

namespace Game {
namespace {
constexpr std::string_view IgnoredTags[] = {Tags::TAG_TRIGGER, Tags::TAG_DROPITEM, Tags::TAG_BULLETTHROUGH};
constexpr float GiantHeightMetres = 4; // taller units show a hit at the bullet's height
constexpr float MaxObstructionMetres = 5;

// Returns where a hit shows on the side of a unit that faces the bullet.
Vec3 HitPointOn(const SchoolBaseController& target, const Engine::SceneObject& bullet) {
    const Vec3 feet = target.Object()->Position();
    // With the feet at z 5, a radius of 0.5 and a bullet flying along +z, the point lies at z 4.5,
    // on the near side.
    Vec3 point = feet - bullet.Forward() * target.CollideRadius;
    point.y = target.CollideHeigh < GiantHeightMetres ? feet.y + target.CollideHeigh / 2 : bullet.Position().y;
    return point;
}
} // namespace

SchoolBulletBase::UnitRef SchoolBulletBase::UnitOf(const Collider& collider) {
    return collider.Object()->Get<SchoolBaseController>();
}

SchoolBulletBase::BulletRef SchoolBulletBase::LiveBulletOf(const Collider& collider) {
    const BulletRef bullet = collider.Object()->Get<SchoolBulletBase>();
    return bullet && !bullet->bIsDstroy && !bullet->hasEnded ? bullet : nullptr;
}

// True means that the bullet ignores the collider. Triggers and the listed tags are ignored
// whoever fired; a player's collider is ignored only for a player's shot, in modes where girls
// don't fight each other.
bool SchoolBulletBase::CheckColliderTag(const UnitRef& Launcher, const Collider& collider) {
    const std::string& tag = collider.Object()->Tag();
    if (collider.IsTrigger() || std::ranges::count(IgnoredTags, tag) > 0) return true;

    return tag == Tags::TAG_PLAYER && !FightConfig::GirlsFightGirls() && Launcher.As<SchoolPlayerController>();
}

bool SchoolBulletBase::CanHit(const UnitRef& target) const {
    // DealDamage relies on this test when it uses the target's and the launcher's DamageCompent
    // without checking them again.
    return frozenTime <= 0 && !bIsDstroy && target && target->DamageCom() && LauncherCombat();
}

bool SchoolBulletBase::DealDamage(const Collider& other, bool forceShowEff) {
    return DealDamage(UnitOf(other), forceShowEff);
}

// Returns true once the damage has been cast, whatever its result, even if no effect is shown.
bool SchoolBulletBase::DealDamage(const UnitRef& sbcTarget, bool forceShowEff) {
    if (!CanHit(sbcTarget) || !DealDamageCheck(sbcTarget)) return false;
    const auto target = sbcTarget->DamageCom();
    if (!LauncherCombat()->CheckRelation(SkillID, target.get())) return false;

    const emAtcResult result = CastDamage(*target, DamageDirection());
    if (IsRepelBullet) DoRepel(*target);

    if (sbcTarget && (forceShowEff || SchoolTools::CheckActRes(result))) {
        ShowEff(HitWeaponShield(result) ? sbcTarget->WeaponShieldMeshMaterialType() : sbcTarget->PawnMeshMaterialType(),
                sbcTarget);
    }
    return true;
}

emAtcResult SchoolBulletBase::CastDamage(DamageCompent& target, std::optional<Vec3> direction) {
    // Lives until the return value has been computed, so the launcher gets its own weapon back
    // after the cast.
    const WeaponOfShot weapon(*this);
    return LauncherCombat()->CastDamageSkill(SkillID, Level, &target, damageRate, critRate, direction);
}

bool SchoolBulletBase::HitWeaponShield(emAtcResult result) {
    return result == emAtcResult::Shield_Hit || result == emAtcResult::Shield_Dot || result == emAtcResult::Shield_Crit;
}

void SchoolBulletBase::OnHitObstruct(const Ref<Collider>& col) {
    // With this magic, walls and an empty collider don't stop the bullet, but a collider that
    // belongs to a unit still does.
    if (Magic(magic_BulletThroughWall) && !(col && UnitOf(*col))) return;

    ShowHitObstructEff(col);
    _Destroy();
}

std::pair<std::string_view, std::string_view> SchoolBulletBase::SceneryHitEffect(const Ref<Collider>& col) const {
    const auto row = baseInfo->effInfo();
    // One filled name is enough for the bullet's own row to win; the scenery's material is then
    // not consulted, even for the empty name.
    if (row && !(row->SceneTriggerEffect.empty() && row->SceneTriggerAudio.empty()))
        return {row->SceneTriggerEffect, row->SceneTriggerAudio};

    if (!col || !Launcher || Launcher->CharacterCamp() != ECharacterCamp::ECP_Player) return {};
    const auto material = SceneTrigger::GetTriggerInfo(col->Object().Id());
    if (!material) return {};
    return {material->bulleteffect, material->bulletaudio};
}

void SchoolBulletBase::ShowHitObstructEff(const Ref<Collider>& col) {
    const auto [effect, sound] = SceneryHitEffect(col);
    if (effect.empty() && sound.empty()) return;

    // The ray starts half a radius below the bullet and the point found is raised by the same
    // amount. If the ray misses, the point stays empty and ShowEff falls back to the bullet's
    // position.
    const Vec3 lift = Vec3::Up * (CollideRadius / 2);
    std::optional<Vec3> point;
    if (col) {
        const Engine::Hit hit = col->Ray(Object()->Position() - lift, Object()->Forward(), MaxObstructionMetres);
        if (hit) point = hit.point + lift;
    }
    ShowEff(effect, sound, nullptr, point);
}

void SchoolBulletBase::ShowEff(EPawnMeshMaterialType type, const UnitRef& target) {
    const std::string& effect = baseInfo->GEtHitEffectName(type);
    // Without an effect name the sound is skipped too.
    if (!effect.empty()) ShowEff(effect, baseInfo->GEtHitAudioName(type), target, std::nullopt);
}

void SchoolBulletBase::ShowEff(std::string_view effectName, std::string_view audioName, const UnitRef& target,
                               std::optional<Vec3> point) {
    const Engine::SceneObject& bullet = *Object();
    if (!effectName.empty()) {
        if (!point) point = target ? HitPointOn(*target, bullet) : bullet.Position();
        EffectPool::AddHitEffQueue(effectName, *point, bullet.Rotation(), bullet.Forward(), baseInfo.get(), target);
    }
    if (!audioName.empty()) SoundManager::PostEvent(audioName, bullet.Position());
}

void SchoolBulletBase::SaveDamageAttribute() {
    const auto launcher = LauncherCombat();
    castWeaponGuid = launcher ? launcher->currWeaponGuid : 0;
    nowWeaponGuid = 0;
    saveGuidTimes = 0;
}

void SchoolBulletBase::DelayUseDamageAttribute() {
    const auto launcher = LauncherCombat();
    // Only the outermost borrower notes the current weapon; an inner one would note the borrowed
    // weapon as the one to return. The count rises even without a launcher, to match the decrement
    // in RecoverDamageAttribute.
    if (saveGuidTimes++ == 0 && launcher) nowWeaponGuid = launcher->currWeaponGuid;
}

void SchoolBulletBase::UseDamageAttribute() {
    DelayUseDamageAttribute();

    const auto launcher = LauncherCombat();
    // A nested call ends here, because the shot's weapon is already on.
    if (!launcher || launcher->currWeaponGuid == castWeaponGuid) return;
    Launcher->TakeOffWeapon(nowWeaponGuid);
    Launcher->PutOnWeapon(castWeaponGuid);
}

void SchoolBulletBase::RecoverDamageAttribute() {
    // Inner borrowers stop here: after two uses the first call lowers the count to 1 and the
    // second, at 0, restores the weapon.
    if (--saveGuidTimes > 0) return;

    const auto launcher = LauncherCombat();
    if (!launcher || launcher->currWeaponGuid == nowWeaponGuid) return;
    Launcher->TakeOffWeapon(castWeaponGuid);
    Launcher->PutOnWeapon(nowWeaponGuid);
}

// Without Swap::Now the weapon stays as it is and is merely noted, so that a swap made later is
// undone at the end of the scope.
SchoolBulletBase::WeaponOfShot::WeaponOfShot(SchoolBulletBase& shot, Swap swap) : bullet(shot) {
    if (swap == Swap::Now)
        shot.UseDamageAttribute();
    else
        shot.DelayUseDamageAttribute();
}

SchoolBulletBase::WeaponOfShot::~WeaponOfShot() {
    // The bullet is tested because the cast in between may have ended it, and guarded because an
    // exception that leaves a destructor terminates the program.
    if (bullet) Engine::Log::Guard("weapon of a shot", [this] { bullet->RecoverDamageAttribute(); });
}
} // namespace Game
