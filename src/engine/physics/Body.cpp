/*
 * Sets a body's velocity and hands its changes to the solver of its world, flat or spatial. Pushes
 * and explosions end in SetVelocity, so its limits hold for them too. Changes of mass and fixing
 * reach the solver through ResetMass, and only while the body is active.
 */
#include "engine/physics/Body.h"
#include "engine/physics/Bodies.h"
#include "engine/reflect/Register.h"

namespace Engine {
REGISTER(Body, FlatBody)

static BodySolver& SolverOf(const Body& body) {
    return (body.IsFlat() ? PhysicsWorld::Flat() : PhysicsWorld::Space()).Bodies();
}

void Body::Enabled() {
    SolverOf(*this).Add(*this);
    woken = true;
}

void Body::Disabled() { SolverOf(*this).Remove(*this); }

void Body::SetMass(float value) {
    mass = value;
    ResetMass();
}

void Body::SetFixed(bool value) {
    if (fixed == value) return;
    fixed = value;
    velocity = {};
    woken = true;
    ResetMass();
}

void Body::SetVelocity(Vec3 value) {
    // The negated comparison refuses NaN as well as speeds from 1e6 up.
    if (fixed || !(value.SquaredLength() < 1e12f)) return;
    velocity = value;
    woken = true;
}

void Body::Push(Vec3 impulse) { SetVelocity(velocity + impulse / std::max(mass, 1e-4f)); }

void Body::Explode(float strength, Vec3 point, float radius, float upwardShift) {
    Vec3 position = Object()->Position();
    float distance = Distance(position, point);
    if (radius > 0 && distance >= radius) return;
    Vec3 direction = (position - point + Vec3::Up * upwardShift).Normalized();
    if (direction == Vec3{}) direction = Vec3::Up;
    // With strength 10 and radius 4, a distance of 2 gives an impulse of 5; a radius of 0 means
    // full strength anywhere.
    Push(direction * (radius > 0 ? strength * (1 - distance / radius) : strength));
}

void Body::ResetMass() {
    if (place >= 0) SolverOf(*this).ShapeChanged(*this);
}
} // namespace Engine
