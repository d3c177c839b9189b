#include "engine/physics/CharacterMover.h"
#include "engine/physics/World.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include <algorithm>
#include <cmath>

namespace Engine {
REGISTER(CharacterMover)

namespace {
constexpr float Skin = 0.002f;   // metres that a move keeps from what blocks it
constexpr float Walkable = 0.7f; // the upward part of a slope's normal: up to 45 degrees

struct Obstacle {
    Solid solid;
    Box bounds;
    Vec3 facing; // of a triangle, which blocks on one side only
};

// One move: the capsule and what stands in its way.
class Mover {
  public:
    Mover(const Solid& start, const std::vector<Obstacle>& all, float highestEdge)
        : body(start), obstacles(&all), highest(highestEdge) {}

    Solid body;
    bool touchedSide = false;
    float slope = 0; // of the surface that blocked it last: the upward part of its normal

    // Leaves what it overlaps, the deepest first. Where there isn't room enough, it stays where it overlaps least.
    void Recover() {
        float least = -INFINITY;
        Vec3 best = body.center;
        for (int i = 0; i < 8; ++i) {
            Gap deepest = Deepest();
            if (deepest.distance > least) {
                least = deepest.distance;
                best = body.center;
            }
            if (least >= -Skin * 0.5f) return;
            body.center += deepest.normal * (Skin - deepest.distance);
        }
        body.center = best;
    }

    // Goes straight until something blocks it.
    bool Go(Vec3 motion, Impact& first) {
        float length = motion.Length();
        if (length < 1e-6f) return false;
        Vec3 direction = motion / length;
        bool blocked = false;
        first.distance = length + Skin;
        Box start = body.Bounds(), way = start.Including({start.center + direction * first.distance, start.size});
        for (const Obstacle& obstacle : *obstacles) {
            Impact impact;
            if (!way.Overlaps(obstacle.bounds) || !Faces(obstacle) ||
                !Sweep(body, direction, first.distance, obstacle.solid, impact))
                continue;
            if (impact.inside && !BlocksFromInside(obstacle.solid, direction, impact)) continue;
            if (impact.distance > first.distance || (blocked && impact.distance == first.distance)) continue;
            first = impact;
            blocked = true;
            slope = Slope(obstacle, impact);
        }
        float free = blocked ? first.distance + Skin / std::min(Dot(direction, first.normal), -0.05f) : length;
        body.center += direction * Clamp(free, 0.0f, length);
        return blocked;
    }

    // Goes along what blocks it.
    void Slide(Vec3 motion) {
        Vec3 wanted = motion, lastNormal;
        for (int i = 0; i < 5; ++i) {
            Vec3 before = body.center;
            Impact hit;
            if (!Go(motion, hit)) return;
            Vec3 normal = hit.normal;
            // A round foot would roll over edges that are too high to climb.
            bool tooHigh = hit.point.y > highest && normal.y < slope - 0.01f;
            if (normal.y < Walkable || tooHigh) {
                touchedSide = true;
                // A wall, however it leans, turns the motion but doesn't lift it.
                if (Vec3 flat = Vec3{normal.x, 0, normal.z}.Normalized(); flat != Vec3{}) normal = flat;
            }
            motion = motion - (body.center - before);
            motion -= normal * std::min(Dot(motion, normal), 0.0f);
            if (i > 0 && Dot(motion, lastNormal) < 0) { // into a corner: along its edge
                Vec3 edge = Cross(normal, lastNormal).Normalized();
                motion = edge * Dot(motion, edge);
            }
            if (Dot(motion, wanted) <= 0) return;
            lastNormal = normal;
        }
    }

    float HighestEdge() const { return highest; }

  private:
    Gap Deepest() const {
        Gap deepest{INFINITY};
        Box bounds = body.Bounds();
        for (const Obstacle& obstacle : *obstacles) {
            if (!bounds.Overlaps(obstacle.bounds) || !Faces(obstacle)) continue;
            Gap gap = Measure(body, obstacle.solid, true);
            if (gap.distance < deepest.distance) deepest = gap;
        }
        return deepest;
    }

    bool Faces(const Obstacle& obstacle) const {
        return obstacle.facing == Vec3{} || Dot(body.center - obstacle.solid.center, obstacle.facing) > 0;
    }

    // What it overlaps a little, by rounding or because recovery is off, still blocks the way further in. It may leave.
    bool BlocksFromInside(const Solid& solid, Vec3 direction, Impact& impact) const {
        Gap gap = Measure(body, solid, true);
        impact = {0, gap.normal, gap.point, true};
        return gap.distance > -body.radius && Dot(direction, gap.normal) < -1e-4f;
    }

    // An edge pushes sideways, too, but what counts is whether one can stand on the surface behind it.
    static float Slope(const Obstacle& obstacle, const Impact& impact) {
        if (obstacle.facing != Vec3{}) return obstacle.facing.Normalized().y;
        const Solid& solid = obstacle.solid;
        if (solid.core != Solid::Block) return impact.normal.y;
        Vec3 at = solid.turn.Inverse() * (impact.point - solid.center);
        float best = -1;
        auto face = [&](float place, float half, Vec3 axis) {
            if (std::abs(place) > half - 0.001f)
                best = std::max(best, (solid.turn * axis).y * std::copysign(1.0f, place));
        };
        face(at.x, solid.half.x, Vec3::Right);
        face(at.y, solid.half.y, Vec3::Up);
        face(at.z, solid.half.z, Vec3::Forward);
        return best;
    }

    const std::vector<Obstacle>* obstacles;
    float highest; // edge that it may climb
};

// A way over an obstacle.
struct Climb {
    Mover mover;
    bool hasLanded;
};

// Slides sideways once more, from a step higher, and goes down again. Returns nothing unless that leads further than
// `slid` has come, and ends on something to stand on.
std::optional<Climb> ClimbOver(Mover mover, const Mover& slid, Vec3 side, float stepOffset, float down) {
    const Vec3 from = mover.body.center;
    Impact hit;
    mover.Go({0, stepOffset, 0}, hit);
    const float climbed = mover.body.center.y - from.y;
    mover.Slide(side);
    const Vec3 top = mover.body.center;
    const bool hasLanded = mover.Go({0, down - climbed, 0}, hit);

    const bool stands = !hasLanded || (mover.slope >= Walkable && hit.point.y <= mover.HighestEdge()) ||
                        mover.body.center.y <= from.y + Skin;
    const bool leadsFurther = Dot(top - from, side) > Dot(slid.body.center - from, side) + 1e-5f;
    return stands && leadsFurther ? std::optional(Climb{mover, hasLanded}) : std::nullopt;
}

void Collect(PhysicsWorld& world, const PlacedCollider& self, const Box& reach, std::vector<Obstacle>& obstacles) {
    obstacles.clear();
    static std::vector<PlacedCollider*> near; // only one move runs at a time
    near.clear();
    world.Near(reach, [&](PlacedCollider& other) {
        if (&other != &self && !other.trigger && !self.object->IsOrIsAbove(other.object) && world.Touch(self, other))
            near.push_back(&other);
    });
    std::ranges::sort(near, {}, &PlacedCollider::serial);
    for (PlacedCollider* other : near) {
        if (!other->mesh)
            obstacles.push_back({other->solid, other->bounds, {}});
        else
            other->mesh->Near(reach, [&](const Solid& triangle) {
                obstacles.push_back({triangle, triangle.Bounds(), MeshShape::Facing(triangle)});
            });
    }
}
} // namespace

Solid CharacterMover::Outline() const {
    Vec3 scale = Object()->Scale();
    float round = std::abs(radius) * std::max(std::abs(scale.x), std::abs(scale.z));
    float half = std::max(0.0f, std::abs(height * scale.y) * 0.5f - round);
    return {half > 0 ? Solid::Line : Solid::Point, Object()->ToWorld(center), Rotation::Identity, {0, half, 0}, round};
}

Touched CharacterMover::Move(Vec3 motion) {
    if (!placed || !(motion.SquaredLength() < 1e12f)) return Touched::Nothing;

    PhysicsWorld& world = PhysicsWorld::Of(*this);
    world.Refresh();
    const Solid start = placed->solid;
    Box reach = start.Bounds();
    reach.size += Vec3::One * (2 * (motion.Length() + stepOffset) + 0.1f); // what blocks it may turn it anywhere
    static std::vector<Obstacle> obstacles;
    Collect(world, *placed, reach, obstacles);

    float feet = start.center.y - start.half.y - start.radius;
    Mover mover(start, obstacles, feet + stepOffset + Skin);
    if (recovers) mover.Recover();

    Touched touched = Touched::Nothing;
    Impact hit;
    if (motion.y > 0 && mover.Go({0, motion.y, 0}, hit)) touched = touched | Touched::Top;

    const Vec3 side{motion.x, 0, motion.z};
    const Mover beforeSlide = mover;
    mover.Slide(side);

    float down = std::min(motion.y, 0.0f);
    grounded = false;
    if (mover.touchedSide && stepOffset > 0 && motion.y <= 0) {
        if (const auto climb = ClimbOver(beforeSlide, mover, side, stepOffset, down)) {
            mover = climb->mover;
            grounded = climb->hasLanded;
            down = 0;
        }
    }
    if (down < 0) grounded = mover.Go({0, down, 0}, hit);

    if (mover.touchedSide) touched = touched | Touched::Side;
    if (grounded) touched = touched | Touched::Bottom;
    if (const Vec3 shift = mover.body.center - start.center; shift != Vec3{})
        Object()->SetPosition(Object()->Position() + shift);
    return touched;
}
} // namespace Engine
