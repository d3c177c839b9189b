// How a girl picks her targets.
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/Tags.h"
#include "game/combat/units/UnitMath.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/monsters/Destructibles.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/units/DamageStatus.h"
#include "game/utils/Layers.h"

using namespace Engine;
using namespace Game;
using Online::FightConfig;
using UnitRef = SchoolBaseController::UnitRef;

namespace {
// Within this time AutoFindTarget returns the last target without searching again.
constexpr float TargetHoldSeconds = 0.2f;
// A radius of 10 becomes 8 for a robot player.
constexpr float BotRadiusRate = 0.8f; // in team fights
// Scores are squared distances, so this corresponds to about 316 units. Only a candidate with a
// lower score can become the best target.
constexpr float WorstScore = 100000;
// Used for the start of the line of sight and, for the second target, for its end too.
constexpr float EyeHeight = 0.5f;

// The entries of a weapon's AutoAttackRadius.
enum WeaponReach : std::size_t { AttackRadius, FollowDistance, KeepsTarget };

bool MayAimAt(const SchoolPlayerController& girl, const UnitRef& candidate) {
    const DamageCompent* com = SchoolBaseController::GetDamageCom(candidate);
    if (!com || !candidate->CanAutoAim || com->IgnoreMoveBullet || candidate == &girl) return false;
    // Invincibility rules out only units without a base character; the others can still be aimed
    // at.
    if (!candidate->baseCharacter() && com->Invincible()) return false;
    if (!FightConfig::isTeamFight()) return true;
    // In a team fight only units of another team count, and destructible objects don't.
    return com->TeamId() != girl.DamageCom()->TeamId() && !candidate.As<SchoolDestructibleController>();
}

// Returns what blocks the girl's view of a point `height` above the candidate's feet, or null.
Ref<SceneObject> ObstacleBefore(const SchoolPlayerController& girl, const SchoolBaseController& candidate,
                                float height) {
    const auto walls = static_cast<std::uint32_t>(LayerMasks::Default | LayerMasks::DiyWall);
    const Hit hit = Physics::Line(girl.Object()->Position() + Vec3::Up * EyeHeight,
                                  candidate.Object()->Position() + Vec3::Up * height, walls, Triggers::Skip);
    // An obstacle with this tag lets bullets through, so it doesn't block the view.
    if (!hit || hit.collider->Object()->Tag() == Tags::TAG_BULLETTHROUGH) return nullptr;
    return hit.collider->Object();
}

bool IsInPlainSight(const SchoolPlayerController& girl, const SchoolBaseController& candidate) {
    const auto obstacle = ObstacleBefore(girl, candidate, candidate.CollideHeigh * 0.5f);
    // The line may hit the candidate's own collider, which doesn't count as an obstacle.
    return !obstacle || obstacle == candidate.Object();
}

// Returns true while the player holds the attack button without dragging it.
bool HoldsAttackStill(const SchoolPlayerController& girl) {
    const auto player = girl.RoomPlayer();
    return player && player->playerStatus && player->playerStatus->PlayerStillAutoAttackAim().open;
}

// The distance is measured along the ground, so a difference in height doesn't matter.
bool IsAliveWithin(const SchoolPlayerController& girl, const UnitRef& target, float radius) {
    return target && target->IsAlive() &&
           OnGround(target->Object()->Position() - girl.Object()->Position()).Length() <= radius;
}

void MarkTargets(const SchoolPlayerController& girl, const UnitRef& first, const UnitRef& second) {
    if (const auto weapon = girl.CurrentWeapon()) weapon->ShowTargetEffect(first, second, /*isShow=*/true);
}

// An index of 0 stands for no target.
std::uint16_t IndexOf(const UnitRef& unit) { return unit ? unit->Index() : 0; }
} // namespace

void SchoolPlayerController::SetAutoAttackRadius(float radius) {
    _autoAttackRadius = radius;
    if (member && member->autoController) member->autoController->SetSqrDis(radius);
}

// A value in the girl's data goes before the weapon's entry, and where both are missing the old
// value stays. The data must not be null. The weapon must already be the new one, so CallFriend
// calls this after the change.
void SchoolPlayerController::UpdateAttackRadius(const std::shared_ptr<PlayerFightingData>& data) {
    const auto item = CurrWeapon();
    const std::vector<int> reach = item ? item->TemplateInfo()->AutoAttackRadius : std::vector<int>();

    if (data->AutoAttackRadius)
        SetAutoAttackRadius(*data->AutoAttackRadius);
    else if (reach.size() > AttackRadius)
        _autoAttackRadius = static_cast<float>(reach[AttackRadius]);
    if (const auto player = RoomPlayer(); player && player->isRobot && FightConfig::isTeamFight())
        _autoAttackRadius *= BotRadiusRate;

    if (data->AutoAttackRadiusDist)
        AutoAttackRadiusDist = *data->AutoAttackRadiusDist;
    else if (reach.size() > FollowDistance)
        AutoAttackRadiusDist = static_cast<float>(reach[FollowDistance]);
    // Only an entry of 1 makes the weapon hold on to its target.
    attackUntilTargetInvalid = EntryOr(reach, KeepsTarget) == 1;
}

// Tries the cheap answers first: the target of the last 0.2 seconds, then one held by the attack
// button, and only then a search. If that finds nothing, the squad's target is the answer.
UnitRef SchoolPlayerController::AutoFindTarget(Vec3 direction, float radius, float angle, bool bAutoAmin, bool) {
    if (radius == 0) return nullptr;
    if (lastFindTargetTrans && Time::Now() - lastAutoFindTargetTime < TargetHoldSeconds) return lastFindTargetTrans;
    lastAutoFindTargetTime = Time::Now();

    // While the button is held still, a living target within reach is kept even if a better one
    // turns up.
    if (attackUntilTargetInvalid && HoldsAttackStill(*this) &&
        IsAliveWithin(*this, lastFindTargetTrans, AutoAttackRadius())) {
        MarkTargets(*this, lastFindTargetTrans, nullptr);
        return lastFindTargetTrans;
    }

    // A client only shows what the server has chosen.
    if (!FightConfig::IsOnlineClient()) SearchTargets(direction, radius, angle, bAutoAmin);
    // The second target is always searched for, but marked only when she can have several.
    MarkTargets(*this, findTargets[0], isMultiTarget ? findTargets[1] : nullptr);

    if (lastFindTargetTrans) return lastFindTargetTrans;
    const auto team = Team();
    return team ? team->target : nullptr;
}

void SchoolPlayerController::SearchTargets(Vec3 direction, float radius, float angle, bool bAutoAmin) {
    const ECharacterCamp camp = FightConfig::GirlsFightGirls() ? ECharacterCamp::ECP_Player : ECharacterCamp::ECP_Enemy;
    // The search also fills findTargets, which the server then sends on as indices, so it must
    // come first.
    lastFindTargetTrans =
        AutoFindTarget(FindPawnBySphere(Object()->Position(), radius, camp), direction, angle, bAutoAmin);

    if (FightConfig::IsServer() && DamageCom())
        DamageCom()->damageStatus->GetStatusTarget().Update(IndexOf(findTargets[0]), IndexOf(findTargets[1]));
}

UnitRef SchoolPlayerController::AutoFindTarget(const Units& candidates, Vec3 direction, float angle, bool bAutoAmin) {
    auto& [best, second] = findTargets;
    // Old targets are dropped before anything else, so an early return leaves none behind.
    best = second = nullptr;
    if (!DamageCom()) return nullptr;

    float bestScore = WorstScore;
    float secondScore = WorstScore;
    for (const UnitRef& candidate : candidates) {
        if (!MayAimAt(*this, candidate)) continue;
        const Vec3 way = candidate->Object()->Position() - Object()->Position();
        // The angle is the full width of the cone: with 90, a candidate must be less than 45
        // degrees off the direction. With bAutoAmin the direction isn't used at all.
        if (!bAutoAmin && Angle(Rotation::Along(direction), Rotation::Along(way)) >= angle * 0.5f) continue;

        // Sight is the dear test, so only those who would get a place take it.
        const float score = way.SquaredLength() - candidate->PriorityDistence();
        // The score is the squared distance less the candidate's priority, so at 5 units with a
        // priority of 20 it is 5. With visible candidates scoring 25, 9 and 16 in turn, 25 becomes
        // the best, then 9 replaces it and 25 becomes second, then 16 takes second place.
        if (score < bestScore) {
            if (!IsInPlainSight(*this, *candidate)) continue;
            // The old best moves down to second place. For the first find both scores still have
            // their starting value, so second stays null.
            if (bestScore < secondScore) second = best;
            secondScore = std::min(secondScore, bestScore);
            best = candidate;
            bestScore = score;
        } else if (score <= secondScore && !ObstacleBefore(*this, *candidate, EyeHeight)) {
            second = candidate;
            secondScore = score;
        }
    }
    return best;
}

// Keeps the markers up to date while she isn't firing.
void SchoolPlayerController::TargetEffect() {
    // The empty direction does no harm, because bAutoAmin skips the test of the angle.
    if (isIdle) AutoFindTarget({}, AutoAttackRadius(), AutoAttackAngle, /*bAutoAmin=*/true);
}

// Sets both records together, since AutoFindTarget marks the one and returns the other. On an
// online client it doesn't search, so it shows what was set here.
void SchoolPlayerController::SetTargets(const UnitRef& first, const UnitRef& second) {
    findTargets = {first, second};
    lastFindTargetTrans = first;
}

bool SchoolPlayerController::CanSee(const GirlRef& other) const {
    const auto& com = other->DamageCom();
    const bool isAttacking = com && com->damageStatus && com->damageStatus->GetAttackDir().isAttack;
    // Attacking gives a girl away even in grass. Otherwise grass hides her from everyone who isn't
    // in the same patch.
    return isAttacking || !other->IsInGrass || other->grassId == grassId;
}
