/*
 * Plans and runs the swing of a camera to an unblocked spot near a girl. setInfo picks the end and
 * the curve's control point and stores them in static fields, from which PhysicsStep computes the
 * pose of each step until the end is near. x and z follow a quadratic Bezier curve, while height
 * and rotation are blended directly from start to end.
 */
#include "game/camera/CameraMoveMath.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/utils/Layers.h"

namespace Game {
using namespace Engine;
REGISTER(CameraMoveMath)

constexpr Vec3 GirlHead{0, 1.2f, 0};
constexpr Vec3 ViewFromAbove{4.33f, 6.9f, -4.9f};
constexpr float ViewRadius = 0.35f;
constexpr float ArrivedMetres = 0.1f;

constexpr Vec3 Directions[] = {{0, 0, 1},  {-1, 0, 1}, {-1, 0, 0}, {-1, 0, -1},
                               {0, 0, -1}, {1, 0, -1}, {1, 0, 0},  {1, 0, 1}};

static Vec2 Flat(Vec3 point) { return {point.x, point.z}; }

void CameraMoveMath::setInfo(Vec3 GirlPos_, Vec3, bool IsBegin_, float time_, const Ref<Camera>& cam) {
    target = cam ? cam->Object() : nullptr;
    if (!target) return;

    BeginPos3 = target->LocalPosition();
    BeginRoa = target->LocalRotation();
    // Obstacles are tested in the world, but the end is computed in the parent's space with the
    // same directions, so the parent must not be turned against the world.
    EndPos3 = GetCameraEndPos(GirlPos_, GirlHead, CameraDis);
    MidRoa = Rotation::Along(GirlHead - EndPos3);
    setMidPos();

    IsBegin = IsBegin_;
    time = time_;
}

Vec3 CameraMoveMath::GetCameraEndPos(Vec3 GirlPos, Vec3 GirlLocalPos, float distance) {
    for (const Vec3 direction : Directions)
        if (!IsShelteredInDir(GirlPos, direction, distance)) return ComputeEndPos(GirlLocalPos, direction, distance);
    return ViewFromAbove;
}

int CameraMoveMath::mask() { return LayerMasks::Default | LayerMasks::Destructible | LayerMasks::DiyWall; }

bool CameraMoveMath::IsShelteredInDir(Vec3 start, Vec3 dir, float distance) {
    return static_cast<bool>(Physics::Sphere(start, ViewRadius, dir, distance, mask(), Triggers::Skip));
}

Vec3 CameraMoveMath::ComputeEndPos(Vec3 start, Vec3 dir, float distance) { return start + dir.Normalized() * distance; }

// The control point lies twice as far from the girl as the straight way does, on the same side.
void CameraMoveMath::setMidPos() {
    const Vec2 end = Flat(EndPos3);
    const Vec2 way = end - Flat(BeginPos3);
    const Vec2 across = Vec2{way.y, -way.x}.Normalized();
    // From (3, -5) to (3, 5), `across` is (1, 0) and the control point (6, 0), so the curve passes
    // (4.5, 0) halfway, wider of the girl than the straight line. If start and end coincide, the
    // end serves as control point.
    MidPos = across == Vec2() ? end : across * (2 * Dot(end, across));
}

Vec2 CameraMoveMath::GetBezierPosByT(float t) {
    const float rest = 1 - t;
    return Flat(BeginPos3) * (rest * rest) + MidPos * (2 * t * rest) + Flat(EndPos3) * (t * t);
}

void CameraMoveMath::Created() {
    time = 1;
    hasBegin = 0;
}

void CameraMoveMath::PhysicsStep() {
    if (!IsBegin || time == 0 || !target) return;

    const float share = Clamp01(hasBegin / time);
    const Vec2 point = GetBezierPosByT(share);
    target->SetLocalRotation(Lerp(BeginRoa, MidRoa, share));
    target->SetLocalPosition({point.x, Lerp(BeginPos3.y, EndPos3.y, share), point.y});

    hasBegin += Time::Delta();
    // Height doesn't count here, and the move may stop up to 0.1 m short. At share 1 the point is
    // the end, so it stops by then.
    if (Distance(point, Flat(EndPos3)) <= ArrivedMetres) clear();
}

void CameraMoveMath::clear() {
    time = 1;
    hasBegin = 0;
    IsBegin = false;
}
} // namespace Game
