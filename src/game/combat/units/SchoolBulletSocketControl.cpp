/*
 * Turns and slides a bullet socket a little with each shot. Fire advances three independent
 * swings, yaw, x and z, and applies their offsets to the pose noted in Created, so errors do not
 * pile up in the transform.
 */
#include "game/combat/units/SchoolBulletSocketControl.h"

using namespace Engine;

REGISTER(SchoolBulletSocketControl, SchoolBulletSocketControl::rotationParam, SchoolBulletSocketControl::moveParam)

namespace {
// Sums of steps such as 0.1 fall just short of their bound.
constexpr float BoundTolerance = 1e-4f;

float SignedStep(bool isOn, bool startsPositive, float step) {
    if (!isOn) return 0;
    return startsPositive ? step : -step;
}
} // namespace

void SchoolBulletSocketControl::Swing::Advance() {
    offset += step;
    // With a step of 4 and bounds of -8 and 8, the offset runs 4, 8, 4, 0, -4, -8, -4. A zero step
    // stays zero when negated.
    const bool hasArrived = step > 0 ? offset >= max - BoundTolerance : offset <= min + BoundTolerance;
    if (hasArrived) step = -step;
}

void SchoolBulletSocketControl::Created() {
    initPosition = Object()->LocalPosition();
    initRotation = Object()->LocalRotation();
    init();
}

void SchoolBulletSocketControl::init() {
    yaw = {0, SignedStep(r.bRotation, r.bStartRotationRight, r.rotationPerBullet), r.minRotation, r.maxRotation};
    alongX = {0, SignedStep(x.bMove, x.bStartMovePositive, x.movePerBullet), x.min, x.max};
    alongZ = {0, SignedStep(z.bMove, z.bStartMovePositive, z.movePerBullet), z.min, z.max};
}

void SchoolBulletSocketControl::resetState() {
    Object()->SetLocalPosition(initPosition);
    Object()->SetLocalRotation(initRotation);
    init();
}

void SchoolBulletSocketControl::Fire() {
    // A shot after a long pause only restores the authored pose; the next one takes the first
    // step.
    const float pause = Time::Now() - std::exchange(lastFireTime, Time::Now());
    if (pause > resetTime) {
        resetState();
        return;
    }

    yaw.Advance();
    alongX.Advance();
    alongZ.Advance();
    if (r.bRotation) Object()->SetLocalRotation(initRotation * Rotation::About(Vec3::Up, yaw.offset));
    if (x.bMove || z.bMove) Object()->SetLocalPosition(initPosition + Vec3{alongX.offset, 0, alongZ.offset});
}
