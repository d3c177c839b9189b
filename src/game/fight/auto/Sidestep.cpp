/*
 * Chooses, at intervals, a nearby spot for a girl to step to during an attack. Try adds up physics
 * time, takes a random heading towards or away from the target and has IsFree sweep a capsule
 * along it. Blocked headings shorten the wait and are counted, and the sixth brings in a list of
 * fixed fallback directions.
 */
#include "game/fight/auto/Sidestep.h"
#include "engine/physics/Physics.h"
#include "engine/random/Random.h"
#include "engine/time/Time.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/auto/AutoMove.h"
#include "game/fight/monsters/Headings.h"

namespace Game {
using namespace Engine;

namespace {
constexpr float PeriodSeconds = 0.2f;
constexpr float RetrySeconds = 0.1f;
constexpr float MaxTurnDegrees = 75;
constexpr float StepsPerMove = 15; // physics steps
constexpr int MaxBlockedTries = 6;
constexpr float ProbeRadius = 0.2f;

bool IsFree(Vec3 feet, Vec3 direction, float length) {
    // A zero direction counts as blocked, so a heading without length never becomes a step.
    return direction != Vec3{} && !Physics::Capsule(feet + Vec3::Up * ProbeRadius, feet + Vec3::Up, ProbeRadius,
                                                    direction, length, AutoMove::mask(), Triggers::Skip);
}
} // namespace

std::optional<Vec3> Sidestep::Try(const SchoolPlayerController& girl, const Ref<SceneObject>& target,
                                  float squaredSafeDistance) {
    avoidElapseTime += Time::StepLength();
    if (avoidElapseTime < PeriodSeconds) return std::nullopt;
    avoidElapseTime = 0;
    if (!target) return std::nullopt;

    const Vec3 feet = girl.Object()->Position();
    const Vec3 toTarget = Headings::Flat(target->Position() - feet);
    // Both sides are squared: at 3 m, 9 is below the usual 12.25, so she heads away.
    const Vec3 ahead = toTarget.SquaredLength() < squaredSafeDistance ? -toTarget : toTarget;
    const Vec3 way = Headings::Turned(ahead, Random::Float(-MaxTurnDegrees, MaxTurnDegrees)).Normalized();
    const float length = girl.MoveSpeed() * Time::StepLength() * StepsPerMove;
    if (IsFree(feet, way, length)) return feet + way * length;

    // Leaves 0.1 s of the 0.2 s period to wait, so a blocked try is repeated sooner.
    avoidElapseTime = PeriodSeconds - RetrySeconds;
    if (++notAvoidMoveCount < MaxBlockedTries) return std::nullopt;
    notAvoidMoveCount = 0;

    // Cornered: slide along the world's axes, or back off.
    const Vec3 alongX = Vec3{way.x, 0, 0}.Normalized();
    const Vec3 alongZ = Vec3{0, 0, way.z}.Normalized();
    for (const Vec3 direction : {alongX, alongZ, -way, -alongX, -alongZ})
        if (IsFree(feet, direction, length)) return feet + direction * length;
    return std::nullopt;
}
} // namespace Game
