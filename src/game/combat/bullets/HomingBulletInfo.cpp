/*
 * Chooses what a bullet homes on and how sharply it turns. FromRow fills the settings, FindTarget
 * proposes a unit, SetTarget stores it, and Steer turns the bullet towards an aim point such as
 * the one CurrTargetPosition gives. The unit is held weakly, so homing does not keep it alive.
 */
#include "game/combat/bullets/HomingBulletInfo.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/utils/Utils.h"

using Engine::Time;
using Engine::Vec3;

namespace Game {
namespace {
constexpr std::size_t RequiredParams = 4;
constexpr float WeightGainPerSecond = 8;
constexpr float SnapTurnMetres = 1; // nearer than this, a bullet faces its aim point at once

Vec3 BodyCentre(const DamageCompent& unit) {
    // A missing or inactive collider has no usable bounds, so the unit's position stands in.
    const auto body = unit.Controller ? unit.Controller->Object()->Get<Engine::Collider>() : nullptr;
    return body && body->IsActive() ? body->Bounds().center : unit.CurrPostion();
}
} // namespace

std::optional<HomingBulletInfo> HomingBulletInfo::FromRow(std::span<const float> params) {
    if (params.size() < RequiredParams) return std::nullopt;

    const auto optional = [&](std::size_t index) { return index < params.size() ? params[index] : 0; };
    // The delay counts from this call. The row 0,20,-1,0,0,1 homes at once within 20 m, turns
    // instantly, keeps the bullet's own speed and fixes its aim point.
    return HomingBulletInfo{.homingTime = Time::Now() + params[0],
                            .homingRange = params[1],
                            .homingWeight = params[2],
                            .homingSpeed = optional(4) > 0 ? optional(4) : -1,
                            .homingRandom = params[3] >= 1,
                            .prefersCastTarget = params[3] == 2,
                            .isHomingPosition = optional(5) > 0,
                            .isKeepMove = optional(5) == 2,
                            .randomRange = optional(6)};
}

bool HomingBulletInfo::HasBegun() const { return homingTime <= Time::Now(); }

bool HomingBulletInfo::HasLivingTarget() const {
    const auto target = homingTarget.lock();
    return target && target->Controller && target->IsAlive();
}

void HomingBulletInfo::SetTarget(const std::shared_ptr<DamageCompent>& target) {
    homingTarget = target;
    // Null drops the target but keeps the old aim point and arrival state.
    if (!target) return;

    isArrive = false;
    if (!isHomingPosition) return;
    homingPosition = BodyCentre(*target);
    if (randomRange > 0) homingPosition += Utils::GetRandomCirclePos(randomRange);
}

Vec3 HomingBulletInfo::CurrTargetPosition() const {
    const auto target = homingTarget.lock();
    return isHomingPosition || !target ? homingPosition : BodyCentre(*target);
}

Vec3 HomingBulletInfo::Steer(Vec3 forward, Vec3 toAim, float deltaTime) {
    // A gradual turn this close could carry the bullet past its aim point or around it.
    if (homingWeight < 0 || toAim.Length() <= SnapTurnMetres) return toAim.Normalized();

    // At weight 4 and 0.02 s the bullet turns by 0.08 of the angle, and the weight grows to 4.16.
    const Vec3 facing = Slerp(forward, toAim.Normalized(), homingWeight * deltaTime);
    homingWeight += WeightGainPerSecond * deltaTime;
    return facing;
}

std::shared_ptr<DamageCompent> HomingBulletInfo::FindTarget(DamageCompent& launcher, Vec3 position, int skillId,
                                                            Pick pick, const Filter& accepts) const {
    ScratchComs found;
    DamageComs& units = *found;
    launcher.FindPawnBySphere(units, position, homingRange, skillId);
    std::erase_if(units, [&](const auto& unit) {
        const bool isWanted = pick == Pick::Any || unit->IsAlive();
        // An empty filter accepts every unit; calling it would throw.
        return !isWanted || unit->IsDestructible() || !unit->CanAutoAim() || (accepts && !accepts(*unit));
    });
    if (units.empty()) return nullptr;

    // Drawing from the launcher's generator makes the choice repeatable for one seed.
    if (pick == Pick::Any) return units[launcher.random.Range(0, static_cast<int>(units.size()))];
    // Of equally near units the first found wins.
    return *std::ranges::min_element(units, {},
                                     [&](const auto& unit) { return Distance(position, unit->CurrPostion()); });
}
} // namespace Game
