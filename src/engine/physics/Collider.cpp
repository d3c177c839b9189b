/*
 * Keeps a collider's record in a physics world in step with its component, and works out the solid
 * that the world tests against. Enabling adds the collider, disabling removes it, and a setter in
 * between only marks the record as outdated. Queries of the record therefore call Refresh before
 * they read it, and answer with nothing while there is none. The outlines turn local measures,
 * scale and pose into a Solid; meshes give triangles instead.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Body.h"
#include "engine/physics/World.h"
#include "engine/reflect/Register.h"
#include <algorithm>
#include <cmath>

namespace Engine {
REGISTER(Collider, SphereCollider, CapsuleCollider, BoxCollider, MeshCollider, FlatCollider)

static Vec3 Absolute(Vec3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }

void Collider::Enabled() { PhysicsWorld::Of(*this).Add(*this); }

void Collider::Disabled() { PhysicsWorld::Of(*this).Remove(*this); }

void Collider::Destroyed() { PhysicsWorld::Forget(*this); }

void Collider::Changed() {
    if (placed) PhysicsWorld::Of(*this).Outdated(*placed);
}

Box Collider::Bounds() const {
    if (!placed) return {};
    PhysicsWorld::Of(*this).Refresh();
    return placed->bounds;
}

Ref<Body> Collider::InBody() const { return Object()->Above<Body>(); }

Hit Collider::Ray(Vec3 from, Vec3 direction, float length) const {
    direction = Unit(direction);
    if (!placed || direction == Vec3{}) return {};
    PhysicsWorld::Of(*this).Refresh();
    Impact impact;
    if (!placed->leaf || !PhysicsWorld::Meet({from, direction, length}, *placed, length, impact)) return {};
    return {impact.point, impact.normal, impact.distance, placed->collider};
}

Solid SphereCollider::Outline() const {
    Vec3 scale = Absolute(Object()->Scale());
    // A sphere can't be stretched, so the largest factor counts: radius 0.5 at scale (1, -3, 2)
    // gives 1.5.
    return Solid::Sphere(Object()->ToWorld(center), std::abs(radius) * std::max({scale.x, scale.y, scale.z}));
}

Solid CapsuleCollider::Outline() const {
    Vec3 scale = Absolute(Object()->Scale());
    float sizes[] = {scale.x, scale.y, scale.z};
    int along = Clamp(axis, 0, 2);
    float round = std::abs(radius) * std::max(sizes[(along + 1) % 3], sizes[(along + 2) % 3]);
    // Half of the straight part: height 2 and radius 0.5 at scale 1 leave 0.5. A height of at most
    // twice the radius gives 0, and the capsule becomes a sphere.
    float half = std::max(0.0f, std::abs(height) * sizes[along] * 0.5f - round);
    Rotation turn = Object()->Rotation();
    // The solid's line runs along y, so the other axes need a quarter turn.
    if (along == 0) turn = turn * Rotation::About(Vec3::Forward, 90);
    if (along == 2) turn = turn * Rotation::About(Vec3::Right, 90);
    return {half > 0 ? Solid::Line : Solid::Point, Object()->ToWorld(center), turn, {0, half, 0}, round};
}

Solid BoxCollider::Outline() const {
    return {Solid::Block, Object()->ToWorld(center), Object()->Rotation(), Absolute(size * Object()->Scale()) * 0.5f};
}

Solid MeshCollider::Outline() const { return {}; }

const TriangleSource* MeshCollider::Triangles() const { return dynamic_cast<const TriangleSource*>(mesh.Get()); }

Solid FlatCollider::Outline() const {
    Vec3 middle = Object()->ToWorld(center), right = Object()->Right(), scale = Absolute(Object()->Scale());
    // Only the turn within the plane is kept: a right vector of (0, 1, 0) gives 90 degrees.
    Rotation turn = Rotation::About(Vec3::Forward, Atan2(right.y, right.x) / Degree);
    // z is set to 0 and the half depth to 1, so flat colliders meet whatever their objects' depth.
    return {Solid::Block, {middle.x, middle.y, 0}, turn, Absolute({size.x * scale.x, size.y * scale.y, 2}) * 0.5f};
}

bool FlatCollider::Covers(Vec2 point) const {
    if (!placed) return false;
    PhysicsWorld::Flat().Refresh();
    return placed->leaf && Measure(Solid::Sphere({point.x, point.y, 0}, 0), placed->solid, false).distance <= 0;
}

int FlatCollider::Cast(Vec2 direction, float distance, std::span<Hit> hits) const {
    if (!placed) return 0;
    PhysicsWorld& world = PhysicsWorld::Flat();
    world.Refresh();
    Vec3 way = Unit({direction.x, direction.y, 0});
    // Without a direction this becomes a test of what it overlaps now.
    if (way == Vec3{}) {
        way = Vec3::Right;
        distance = 0;
    }
    const Solid solid = placed->solid;
    auto found = world.Cast({solid.center, way, distance, ~0u, Triggers::Hit, &solid, placed}, false);
    std::size_t count = std::min(found.size(), hits.size());
    for (std::size_t i = 0; i < count; ++i) hits[i] = found[i].AsHit();
    return static_cast<int>(count);
}
} // namespace Engine
