/*
 * Throws a box up and then hurries its fall. Enabled resets the flight and draws the first
 * velocity, and PhysicsStep compares heights until the box first sinks, when it sets the falling
 * speed once. Without a body all of this is skipped.
 */
#include "game/fight/triggers/GoldBoxCollider.h"
#include "engine/physics/Body.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

using Engine::Random;
using Engine::Vec3;

REGISTER(GoldBoxCollider)

namespace {
constexpr float OffsetImpulsePerMetre = 20;
constexpr float FallSpeedUp = 1.1f; // of the horizontal speed
} // namespace

void GoldBoxCollider::Enabled() {
    topPos = 0;
    bDrop = false;
    dbody = Object()->Get<Engine::Body>();
    if (!dbody) return;

    dbody->ResetMass();
    dbody->SetVelocity({Random::Float(-RandX, RandX), Random::Float(MinY, MaxY), Random::Float(-RandZ, RandZ)});
    dbody->Explode(Random::Float(BoomForceMin, BoomForceMax), Object()->Position(), BoomRadius, BoomDiss);
}

void GoldBoxCollider::PhysicsStep() {
    if (bDrop || !dbody) return;

    const float height = Object()->Position().y;
    if (height < topPos) {
        const Vec3 velocity = dbody->Velocity();
        // A sideways velocity of 2 becomes 2.2, while the vertical one is replaced whatever it
        // was. `bDrop` then keeps later steps from speeding the box up again.
        dbody->SetVelocity({velocity.x * FallSpeedUp, DownY, velocity.z * FallSpeedUp});
        dbody->Push(Vec3::Up * Random::Float(DownMinY, DownMaxY));
        bDrop = true;
    }
    topPos = height;
}

void GoldBoxCollider::DoOffsetPosition(Vec3 offset) {
    if (dbody) dbody->Push(offset * OffsetImpulsePerMetre);
}
