/*
 * Resolves a whole shot within one frame by sweeping a sphere through the level and walking the
 * hits it returns. StopsAt decides for a collider whether the shot passes or ends there, deals
 * damage and shows effects on the way, and stores the contact in hitPos for those effects and for
 * DoRaycast. The weapon gets the outcome last, after which Frame ends the bullet, whether or not
 * it could fire.
 */
#include "game/combat/bullets/SchoolRaycastBullet.h"
#include "core/Logger.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/bullets/SchoolStandBullet.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/MagicDefine.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/config/records/Bullets.h"
#include "game/config/records/Skills.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/utils/Layers.h"

using Engine::Hit;
using Engine::Vec3;

REGISTER(Game::SchoolRaycastBullet)

namespace Game {
namespace {
constexpr float ShotRadiusMetres = 0.25f;
// Colliders that the shot passes through take up places too.
constexpr std::size_t MaxHits = 20;

int ShotMask() {
    using M = LayerMasks;
    return M::Monster | M::Destructible | M::DiyWall | M::BossColliderLayer | M::Effect | M::Default |
           M::PlayerCollider | M::Pawn;
}
} // namespace

void SchoolRaycastBullet::Frame() {
    if (hasEnded) return;

    if (const auto girl = Launcher.As<SchoolPlayerController>()) {
        const WeaponOfShot weapon(*this, WeaponOfShot::Swap::WhenUsed);
        DoRaycast(*girl);
    } else {
        Logger::Error("暂时只有玩家才能释放射线子弹。");
    }
    _Destroy();
}

void SchoolRaycastBullet::DoRaycast(SchoolPlayerController& girl) {
    const Vec3 origin = Object()->Position();
    const Vec3 direction = BulletMath::Horizontal(Object()->Forward());
    std::array<Hit, MaxHits> hits;
    const int count =
        Engine::Physics::SphereAll(origin, ShotRadiusMetres, direction, girl.AutoAttackRadius(), hits, ShotMask());

    std::optional<Vec3> end;
    ObjectRef monster;
    // The first hit that stops the shot ends the search, so this relies on the hits being in order
    // of distance.
    for (const Hit& hit : std::span(hits).first(count)) {
        if (!hit || !StopsAt(hit)) continue;

        end = hitPos == Vec3{} ? origin : hitPos;
        // The damage dealt in StopsAt may have removed the collider, hence the second test of hit.
        if (hit && UnitOf(*hit.collider).As<SchoolAIController>()) monster = hit.collider->Object();
        break;
    }

    // Told after a miss too, then with no end and no monster; a shot stopped by a wall has an end
    // but no monster.
    if (const auto weapon = girl.CurrentWeapon()) weapon->OnCastRaycastBullet(SkillID, monster, end);
}

bool SchoolRaycastBullet::StopsAt(const Hit& hit) {
    hitPos = hit.point;

    const auto wall = LiveBulletOf(*hit.collider).As<SchoolTriggerStandBullet>();
    // A defending wall stops the shot before the tag check can let it through; one that does not
    // defend is handled like other colliders.
    if (!wall || !wall->CheckDefend(*this)) {
        if (CheckColliderTag(Launcher, *hit.collider)) return false;
        // A unit that refuses the shot, such as one with IgnoreMoveBullet, lets it fly on to the
        // next hit.
        if (const UnitRef unit = UnitOf(*hit.collider)) return TakeDamage(unit);
    }
    ShowHitObstructEffect(hit.collider);
    return true;
}

bool SchoolRaycastBullet::TakeDamage(const UnitRef& sbcTarget) {
    if (!CanHit(sbcTarget) || !DealDamageCheck(sbcTarget)) return false;
    const auto target = sbcTarget->DamageCom();
    if (!LauncherCombat()->CheckRelation(SkillID, target.get()) || target->IgnoreMoveBullet) return false;

    const emAtcResult result = CastDamage(*target, std::nullopt);
    if (HitWeaponShield(result))
        ShowEff(sbcTarget->WeaponShieldMeshMaterialType(), sbcTarget);
    else if (SchoolTools::CheckActRes(result))
        ShowEffect(sbcTarget->PawnMeshMaterialType(), sbcTarget);
    return true;
}

std::shared_ptr<StateEffect> SchoolRaycastBullet::SkillEffect() const {
    const auto skill = DamageConfig::Instance->GetSkillBaseInfo(SkillID);
    return skill && !skill->StateEff().empty() ? skill->stateEffectInf() : nullptr;
}

void SchoolRaycastBullet::ShowEffect(EPawnMeshMaterialType type, const UnitRef& target) {
    const Vec3 point = hitPos == Vec3{} ? target->Object()->Position() : hitPos;
    // Skills with this attribute do not fall back on the bullet row's effects: without an effect
    // of their own, nothing is shown.
    if (Magic(magic_UserSkillEffect)) {
        if (const auto own = SkillEffect()) ShowEff(own->StateEff, own->GetAudio(type), target, point);
    } else if (const std::string& effect = baseInfo->GEtHitEffectName(type); !effect.empty()) {
        ShowEff(effect, baseInfo->GEtHitAudioName(type), target, point);
    }
}

void SchoolRaycastBullet::ShowHitObstructEffect(const Engine::Ref<Engine::Collider>& col) {
    const Vec3 point = hitPos == Vec3{} ? Object()->Position() : hitPos;
    if (Magic(magic_UserSkillEffect)) {
        if (const auto own = SkillEffect()) ShowEff(own->StateEff, own->SceneTriggerAudio, nullptr, point);
    } else {
        const auto [effect, sound] = SceneryHitEffect(col);
        ShowEff(effect, sound, nullptr, point);
    }
}
} // namespace Game
