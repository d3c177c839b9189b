/*
 * Turns the public casts into probes for the spatial world, and what that finds back into hits.
 * The forms with one hit go through Nearest and those with many through Every; spheres are passed
 * on as capsules whose ends coincide. Directions are made unit length when a probe is built, so
 * lengths and distances are in world units. Step, hooked into the app's phases, advances both the
 * spatial and the flat world, while the casts here only ask the spatial one.
 */
#include "engine/physics/Physics.h"
#include "engine/physics/World.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/time/Time.h"
#include <algorithm>

namespace Engine {
REGISTER(Physics, Hit)

using Probe = PhysicsWorld::Probe;

static Hit Nearest(const Probe& probe) {
    // A zero direction stays zero through Unit, and such a cast finds nothing, not even what it
    // would overlap.
    if (probe.direction == Vec3{}) return {};
    auto found = PhysicsWorld::Space().Cast(probe, true);
    return found.empty() ? Hit{} : found[0].AsHit();
}

static int Every(const Probe& probe, std::span<Hit> hits) {
    if (probe.direction == Vec3{}) return 0;
    auto found = PhysicsWorld::Space().Cast(probe, false);
    // What was found is sorted, so cutting it off keeps the nearest: five found and room for two
    // gives 2.
    std::size_t count = std::min(found.size(), hits.size());
    for (std::size_t i = 0; i < count; ++i) hits[i] = found[i].AsHit();
    return static_cast<int>(count);
}

static int Every(const Probe& probe, std::vector<Hit>& hits) {
    // Cleared first, so that a zero direction also leaves no old hits behind.
    hits.clear();
    if (probe.direction != Vec3{})
        for (auto& one : PhysicsWorld::Space().Cast(probe, false)) hits.push_back(one.AsHit());
    return static_cast<int>(hits.size());
}

Hit Physics::Ray(Vec3 from, Vec3 direction, float length, std::uint32_t mask, Triggers triggers) {
    return Nearest({from, Unit(direction), length, mask, triggers});
}

int Physics::RayAll(Vec3 from, Vec3 direction, float length, std::span<Hit> hits, std::uint32_t mask,
                    Triggers triggers) {
    return Every({from, Unit(direction), length, mask, triggers}, hits);
}

int Physics::RayAll(Vec3 from, Vec3 direction, float length, std::vector<Hit>& hits, std::uint32_t mask,
                    Triggers triggers) {
    return Every({from, Unit(direction), length, mask, triggers}, hits);
}

Hit Physics::Line(Vec3 from, Vec3 to, std::uint32_t mask, Triggers triggers) {
    // The difference need not have unit length, as Ray sees to that; equal points give a zero
    // direction and so no hit.
    return Ray(from, to - from, Distance(from, to), mask, triggers);
}

Hit Physics::Sphere(Vec3 from, float radius, Vec3 direction, float length, std::uint32_t mask, Triggers triggers) {
    return Capsule(from, from, radius, direction, length, mask, triggers);
}

int Physics::SphereAll(Vec3 from, float radius, Vec3 direction, float length, std::span<Hit> hits, std::uint32_t mask,
                       Triggers triggers) {
    return CapsuleAll(from, from, radius, direction, length, hits, mask, triggers);
}

int Physics::SphereAll(Vec3 from, float radius, Vec3 direction, float length, std::vector<Hit>& hits,
                       std::uint32_t mask, Triggers triggers) {
    return CapsuleAll(from, from, radius, direction, length, hits, mask, triggers);
}

Hit Physics::Capsule(Vec3 a, Vec3 b, float radius, Vec3 direction, float length, std::uint32_t mask,
                     Triggers triggers) {
    Solid solid = Solid::Capsule(a, b, radius);
    // The probe only points to the solid, which must therefore live until the cast is done.
    return Nearest({solid.center, Unit(direction), length, mask, triggers, &solid});
}

int Physics::CapsuleAll(Vec3 a, Vec3 b, float radius, Vec3 direction, float length, std::span<Hit> hits,
                        std::uint32_t mask, Triggers triggers) {
    Solid solid = Solid::Capsule(a, b, radius);
    return Every({solid.center, Unit(direction), length, mask, triggers, &solid}, hits);
}

int Physics::CapsuleAll(Vec3 a, Vec3 b, float radius, Vec3 direction, float length, std::vector<Hit>& hits,
                        std::uint32_t mask, Triggers triggers) {
    Solid solid = Solid::Capsule(a, b, radius);
    return Every({solid.center, Unit(direction), length, mask, triggers, &solid}, hits);
}

bool Physics::Overlap(const Ref<Collider>& a, const Ref<Collider>& b) { return PhysicsWorld::Overlap(*a, *b); }

void Physics::Ignore(const Ref<Collider>& a, const Ref<Collider>& b, bool ignore) {
    PhysicsWorld::Ignore(*a, *b, ignore);
}

// One layer for each bit of the 32-bit masks.
static bool IsLayer(int number) { return number >= 0 && number < 32; }

// Numbers that are no layer change nothing here, and IgnoresLayers answers false for them.
void Physics::IgnoreLayers(int a, int b, bool ignore) {
    if (IsLayer(a) && IsLayer(b)) PhysicsWorld::IgnoreLayers(a, b, ignore);
}

bool Physics::IgnoresLayers(int a, int b) { return IsLayer(a) && IsLayer(b) && PhysicsWorld::IgnoresLayers(a, b); }

// Its construction at startup registers Step; the phase puts the contacts behind the components'
// PhysicsStep hooks of the same step.
static App::Stage step(App::Phase::AfterStep, &Physics::Step);

void Physics::Step() {
    PhysicsWorld::Space().Step(Time::StepLength());
    PhysicsWorld::Flat().Step(Time::StepLength());
}
} // namespace Engine
