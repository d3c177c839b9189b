/*
 * Measures the gap between two convex solids and builds rays and sweeps on top of it. Measure
 * works on the bare cores, with short formulas for points, lines and a point beside a block and
 * with Bullet's solver for the other pairs, and then takes both radii off. Ray solves an equation
 * for the hit but asks Measure whether it starts inside. Sweep calls Measure again and again and
 * moves on by what the gap allows.
 */
#include "engine/physics/Solid.h"
#include "engine/physics/BulletVector.h"
#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <algorithm>
#include <cmath>
#include <utility>

namespace Engine {
namespace {
constexpr float Touching = 4e-4f; // metres; sweeps end about half as far from what they hit: Bullet needs 0.0001

Vec3 Clamped(Vec3 v, Vec3 half) {
    return {Clamp(v.x, -half.x, half.x), Clamp(v.y, -half.y, half.y), Clamp(v.z, -half.z, half.z)};
}

// Calls `use` with the core as a Bullet shape and its pose as seen from `origin`.
template <class Use>
auto WithShape(const Solid& solid, Vec3 origin, Use use) {
    if (solid.core == Solid::Triangle) {
        btTriangleShape shape(Bt(solid.corners[0] - origin), Bt(solid.corners[1] - origin),
                              Bt(solid.corners[2] - origin));
        return use(shape, btTransform::getIdentity());
    }
    // Points and lines pass as boxes too: a line has only half.y and a point has no extent. The
    // margin is 0 because Measure accounts for roundness through `radius`.
    btBoxShape shape(Bt(solid.half));
    shape.setMargin(0);
    return use(shape, btTransform({solid.turn.x, solid.turn.y, solid.turn.z, solid.turn.w}, Bt(solid.center - origin)));
}

// How far a core reaches along a direction, seen from `origin`.
float Reach(const Solid& solid, Vec3 origin, Vec3 way) {
    if (solid.core == Solid::Triangle) {
        auto& [a, b, c] = solid.corners;
        return std::max({Dot(a - origin, way), Dot(b - origin, way), Dot(c - origin, way)});
    }
    // In the box's own frame, absolute values pick the farthest corner without trying all eight.
    Vec3 own = solid.turn.Inverse() * way;
    return Dot(solid.center - origin, way) + std::abs(own.x) * solid.half.x + std::abs(own.y) * solid.half.y +
           std::abs(own.z) * solid.half.z;
}

// The gap between two cores of any kind.
Gap MeasureCores(const Solid& a, const Solid& b, bool depth) {
    return WithShape(a, a.center, [&](const btConvexShape& first, const btTransform& firstPose) {
        return WithShape(b, a.center, [&](const btConvexShape& second, const btTransform& secondPose) -> Gap {
            btGjkEpaSolver2::sResults result;
            Gap best{INFINITY};
            // Bullet's search sometimes ends early, above all with thin shapes. The room between two planes across the
            // result tells whether it did; then another start helps.
            for (Vec3 start : {From(-secondPose.getOrigin()), Vec3::Up, Vec3::Right, Vec3::Forward}) {
                btVector3 guess = Bt(start) * firstPose.getBasis(); // as the first one is turned
                if (!btGjkEpaSolver2::Distance(&first, firstPose, &second, secondPose, guess, result) ||
                    result.distance <= 0) {
                    // Also discards a positive gap from an earlier start: a single start that
                    // finds contact decides.
                    best.distance = -Touching;
                    break;
                }
                Vec3 normal = From(result.witnesses[0] - result.witnesses[1]) / result.distance;
                if (result.distance < best.distance)
                    best = {result.distance, normal, a.center + From(result.witnesses[1])};
                // The room along the normal can't exceed the true distance, and the result can't
                // be below it, so the two together bound the error. At a distance of 2 they may
                // differ by 0.0022 before another start is tried. If none passes, the shortest
                // result stays.
                float room = -Reach(a, a.center, -normal) - Reach(b, a.center, normal);
                if (result.distance - room < 0.0002f + 0.001f * result.distance) break;
            }
            if (best.distance > 0) return best;
            // Without `depth`, or when Bullet finds no way out, the distance is only a mark for
            // "overlapping" and the normal is a placeholder.
            if (!depth || !btGjkEpaSolver2::Penetration(&first, firstPose, &second, secondPose, -secondPose.getOrigin(),
                                                        result, false))
                return {-Touching, Vec3::Up, a.center};
            // Subtracted the other way round than above: in an overlap, b's witness lies ahead of
            // a's on the way out, so the normal still points where a has to go.
            Vec3 out = From(result.witnesses[1] - result.witnesses[0]);
            return {-out.Length(), out.Normalized(), a.center + From(result.witnesses[1])};
        });
    });
}

// The nearest points of two lines, each given by its centre and half of itself.
std::pair<Vec3, Vec3> Nearest(Vec3 a, Vec3 halfA, Vec3 b, Vec3 halfB) {
    // Minimises the distance over s and t, which run from -1 to 1 along each line. Parallel lines
    // start with s = 0. With halves {0, 1, 0} and centres {1, 0, 0} and {0, 3, 0}, t becomes -1
    // and the last step moves s to 1, which gives {1, 1, 0} and {0, 2, 0}.
    Vec3 between = a - b;
    float aa = halfA.SquaredLength(), bb = halfB.SquaredLength(), ab = Dot(halfA, halfB);
    float ca = Dot(halfA, between), cb = Dot(halfB, between), s = 0, t = 0;
    float cross = aa * bb - ab * ab;
    if (aa > 0 && cross > 1e-6f * aa * bb) s = Clamp((ab * cb - ca * bb) / cross, -1.0f, 1.0f);
    if (bb > 0) t = Clamp((ab * s + cb) / bb, -1.0f, 1.0f);
    // t may have been clamped, so s has to be fitted to it once more.
    if (aa > 0) s = Clamp((ab * t - ca) / aa, -1.0f, 1.0f);
    return {a + halfA * s, b + halfB * t};
}

// Covers points as well, since their axis is zero. If the nearest points coincide, any normal will
// do; Measure then turns the distance 0 into minus the sum of the radii.
Gap MeasureLines(const Solid& a, const Solid& b) {
    auto [onA, onB] = Nearest(a.center, a.Axis(), b.center, b.Axis());
    Vec3 between = onA - onB;
    float distance = between.Length();
    return {distance, distance > 0 ? between / distance : Vec3::Right, onB};
}

Gap MeasurePointToBlock(Vec3 point, const Solid& block) {
    Vec3 local = block.turn.Inverse() * (point - block.center), nearest = Clamped(local, block.half);
    Vec3 between = local - nearest;
    if (float distance = between.Length(); distance > 0)
        return {distance, block.turn * (between / distance), block.center + block.turn * nearest};
    // Inside: the way out through the nearest side.
    Vec3 inside{block.half.x - std::abs(local.x), block.half.y - std::abs(local.y), block.half.z - std::abs(local.z)};
    // A point exactly on the surface comes here too, with depth 0, and still gets a normal. For
    // half {1, 1, 1} and local {0.5, 0.9, 0} the sides are 0.5, 0.1 and 1 away, so the way out is
    // up by 0.1.
    float depth = std::min({inside.x, inside.y, inside.z});
    Vec3 out = depth == inside.y   ? Vec3{0, std::copysign(1.0f, local.y), 0}
               : depth == inside.x ? Vec3{std::copysign(1.0f, local.x), 0, 0}
                                   : Vec3{0, 0, std::copysign(1.0f, local.z)};
    return {-depth, block.turn * out, block.center + block.turn * (local + out * depth)};
}

// Swaps the roles of a and b. The point moves along the normal from one surface to the other,
// which holds for negative distances too.
Gap Reversed(Gap gap) { return {gap.distance, -gap.normal, gap.point + gap.normal * gap.distance}; }

bool RayToSphere(Vec3 center, float radius, Vec3 from, Vec3 direction, float& distance) {
    Vec3 between = from - center;
    float b = Dot(between, direction), rest = b * b - between.SquaredLength() + radius * radius;
    if (rest < 0) return false;
    distance = -b - Sqrt(rest);
    return true;
}

// Solves for the endless cylinder first, with all terms multiplied by the squared half length to
// save divisions. A ray that misses the cylinder misses the capsule; one nearly parallel to the
// axis goes straight to an end's sphere.
bool RayToCapsule(const Solid& capsule, Vec3 from, Vec3 direction, float& distance) {
    Vec3 half = capsule.Axis(), between = from - capsule.center;
    float length = half.SquaredLength(), along = Dot(half, direction), offset = Dot(half, between);
    float a = length - along * along, b = length * Dot(direction, between) - offset * along;
    float c = length * (between.SquaredLength() - capsule.radius * capsule.radius) - offset * offset;
    float end = along > 0 ? -1.0f : 1.0f; // a ray along the axis meets the end that faces it
    if (a > 1e-6f * length) {
        if (b * b < a * c) return false;
        distance = (-b - Sqrt(b * b - a * c)) / a;
        // The hit's place along the axis, also scaled by the squared half length: with a half of 2
        // the limit is 4, so a hit 1.5 up gives 3 and is on the side, while 2.5 gives 5 and goes
        // to the upper end.
        float place = offset + distance * along;
        if (std::abs(place) <= length) return true;
        end = std::copysign(1.0f, place);
    }
    return RayToSphere(capsule.center + half * end, capsule.radius, from, direction, distance);
}

bool RayToBlock(const Solid& block, Vec3 from, Vec3 direction, Impact& impact) {
    Vec3 start = block.turn.Inverse() * (from - block.center), way = block.turn.Inverse() * direction;
    const float starts[] = {start.x, start.y, start.z}, ways[] = {way.x, way.y, way.z},
                halves[] = {block.half.x, block.half.y, block.half.z};
    float enter = -INFINITY, leave = INFINITY, side[3] = {};
    int face = 0;
    for (int i = 0; i < 3; ++i) {
        if (ways[i] == 0) {
            if (std::abs(starts[i]) > halves[i]) return false;
            continue;
        }
        float toward = std::copysign(halves[i], ways[i]);
        // Where the ray enters and leaves this pair of sides. Starting at -3 with way 1 and half
        // 1, it enters at 2 and leaves at 4. The block is hit if the last entry comes before the
        // first exit, and the last side entered gives the normal.
        float in = (-toward - starts[i]) / ways[i], out = (toward - starts[i]) / ways[i];
        if (in > enter) {
            enter = in;
            face = i;
        }
        leave = std::min(leave, out);
    }
    if (enter > leave) return false;
    side[face] = -std::copysign(1.0f, ways[face]);
    impact.distance = enter;
    impact.normal = block.turn * Vec3{side[0], side[1], side[2]};
    return true;
}
} // namespace

Solid Solid::Capsule(Vec3 a, Vec3 b, float radius) {
    float length = Distance(a, b);
    if (length == 0) return Sphere(a, radius);
    return {Line, (a + b) * 0.5f, Rotation::Between(Vec3::Up, b - a), {0, length * 0.5f, 0}, radius};
}

Box Solid::Bounds() const {
    if (core == Triangle) {
        auto [a, b, c] = corners;
        return Box::Between({std::min({a.x, b.x, c.x}), std::min({a.y, b.y, c.y}), std::min({a.z, b.z, c.z})},
                            {std::max({a.x, b.x, c.x}), std::max({a.y, b.y, c.y}), std::max({a.z, b.z, c.z})});
    }
    Vec3 x = turn * Vec3{half.x, 0, 0}, y = turn * Vec3{0, half.y, 0}, z = turn * Vec3{0, 0, half.z};
    return {center, Vec3{std::abs(x.x) + std::abs(y.x) + std::abs(z.x) + radius,
                         std::abs(x.y) + std::abs(y.y) + std::abs(z.y) + radius,
                         std::abs(x.z) + std::abs(y.z) + std::abs(z.z) + radius} *
                        2};
}

Gap Measure(const Solid& a, const Solid& b, bool depth) {
    Gap gap;
    if (a.core <= Solid::Line && b.core <= Solid::Line)
        gap = MeasureLines(a, b);
    else if (a.core == Solid::Point && b.core == Solid::Block)
        gap = MeasurePointToBlock(a.center, b);
    else if (a.core == Solid::Block && b.core == Solid::Point)
        gap = Reversed(MeasurePointToBlock(b.center, a));
    else
        gap = MeasureCores(a, b, depth);
    // Spheres of radius 1 and 2 whose centres are 5 apart have a gap of 2. The point moves out
    // from b's core to its surface.
    gap.distance -= a.radius + b.radius;
    gap.point += gap.normal * b.radius;
    return gap;
}

Vec3 Unit(Vec3 v) {
    // Scaling by the largest part first keeps the squares from overflowing or vanishing.
    float largest = std::max({std::abs(v.x), std::abs(v.y), std::abs(v.z)});
    return largest > 0 && largest < INFINITY ? (v / largest).Normalized() : Vec3{};
}

bool Ray(const Solid& solid, Vec3 from, Vec3 direction, float length, Impact& impact) {
    if (Measure(Solid::Sphere(from, 0), solid, false).distance < 0) return false;
    // From near by, since squares of long ways lose the small digits.
    float skipped = std::max(0.0f, Dot(solid.center - from, direction) - solid.half.Length() - solid.radius);
    // `skipped` stops short of the solid, because half.Length() + radius reaches around all of it
    // from the centre. It is added back to the distance below.
    Vec3 start = from + direction * skipped;
    if (solid.core == Solid::Block) {
        if (!RayToBlock(solid, start, direction, impact)) return false;
    } else if (!(solid.core == Solid::Line
                     ? RayToCapsule(solid, start, direction, impact.distance)
                     : RayToSphere(solid.center, solid.radius, start, direction, impact.distance)))
        return false;
    impact.distance += skipped;
    // Written so that a distance that isn't a number fails as well.
    if (!(impact.distance >= 0 && impact.distance <= length)) return false;
    impact.point = from + direction * impact.distance;
    if (solid.core != Solid::Block) impact.normal = Measure(Solid::Sphere(impact.point, 0), solid, false).normal;
    impact.inside = false;
    return true;
}

bool Sweep(const Solid& moving, Vec3 direction, float length, const Solid& target, Impact& impact) {
    Gap gap = Measure(moving, target, false);
    // Set before the outcome is known, so `impact` is overwritten even when the result is false.
    impact = {0, -direction, {}, true};
    if (gap.distance < 0) return true;
    // Distances between convex solids only grow once they grow, so going as far as the gap allows never jumps over one.
    Solid at = moving;
    float way = 0;
    for (int i = 0; i < 40; ++i) {
        float approach = -Dot(direction, gap.normal);
        if (!(approach > 0)) return false;
        if (gap.distance < Touching) break;
        // `approach` is how much of the gap closes per metre. A gap of 1 at approach 0.5 allows a
        // step of 1.9996.
        way += (gap.distance - Touching * 0.5f) / approach; // leaves a little, which tells where they touch
        if (!(way <= length)) return false;
        at.center = moving.center + direction * way;
        Gap next = Measure(at, target, false);
        // Rounding may carry it into contact. The last gap from outside is kept then, since an
        // overlap has no dependable normal here. Running out of steps also counts as a hit, at the
        // way reached so far.
        if (next.distance <= 0) break;
        gap = next;
    }
    impact = {way, gap.normal, gap.point, false};
    return true;
}
} // namespace Engine
