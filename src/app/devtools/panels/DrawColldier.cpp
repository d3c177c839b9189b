/*
 * Builds boxes, circles, spheres and cylinders from short debug lines. Round shapes are drawn as
 * polygons of 20 sides whose corners come from OnCircle, and every line ends in Draw, which sets
 * colour and duration.
 */
#include "app/devtools/panels/DrawColldier.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/render/Drawing.h"

REGISTER(Game::DrawColldier)

namespace Game {
using namespace Engine;

namespace {
constexpr int StepsOfCircle = 20;
constexpr float RadiansPerDegree = 0.017453292f;

void Draw(Vec3 from, Vec3 to) {
    constexpr float Seconds = 0.05f;
    Drawing::DebugLine(from, to, Color::Blue, Seconds);
}

// Returns a point of the unit circle; step 0 lies on the x axis.
Vec2 OnCircle(int step) {
    // Goes with StepsOfCircle: 20 steps of 18 degrees make 360, so the last step closes the ring.
    // Change both together.
    constexpr int DegreesPerStep = 18;
    const float angle = static_cast<float>(step * DegreesPerStep) * RadiansPerDegree;
    return {Cos(angle), Sin(angle)};
}

// The ring spans the x axis and `up`, which must be of length 1 and at right angles to x, or the
// ring turns into an ellipse.
void DrawRing(Vec3 center, float radius, Vec3 up) {
    Vec3 last = center + Vec3{radius, 0, 0};
    for (int step = 1; step <= StepsOfCircle; ++step) {
        const Vec2 on = OnCircle(step) * radius;
        const Vec3 next = center + Vec3{on.x, 0, 0} + up * on.y;
        Draw(last, next);
        last = next;
    }
}
} // namespace

void DrawColldier::DrawBox(Vec3 center, Vec3 halfSize, Rotation q) {
    // Keeps the lines slightly outside the faces of the box.
    constexpr float Scale = 1.0001f;
    static constexpr int edges[][2] = {{0, 1}, {0, 3}, {0, 4}, {1, 2}, {1, 5}, {2, 3},
                                       {2, 6}, {3, 7}, {4, 5}, {4, 7}, {5, 6}, {6, 7}};
    // Corners 0 to 3 go round the bottom and 4 to 7 round the top in the same order, so corner 4
    // lies above 0. The pairs in `edges` rely on this order.
    const Vec3 e = halfSize * Scale;
    const Vec3 corners[] = {{-e.x, -e.y, -e.z}, {e.x, -e.y, -e.z}, {e.x, -e.y, e.z}, {-e.x, -e.y, e.z},
                            {-e.x, e.y, -e.z},  {e.x, e.y, -e.z},  {e.x, e.y, e.z},  {-e.x, e.y, e.z}};
    // Turns each corner about the box's own middle first and moves it afterwards; the other way
    // round, the box would swing about the world's origin.
    for (const auto& [from, to] : edges) Draw(q * corners[from] + center, q * corners[to] + center);
}

void DrawColldier::DrawCircle(Vec3 center, float radius) { DrawRing(center, radius, Vec3::Forward); }

void DrawColldier::DrawSphere(Vec3 center, float radius) {
    DrawRing(center, radius, Vec3::Forward);
    DrawRing(center, radius, Vec3::Up);
}

void DrawColldier::DrawCylinder(Vec3 center, float length, float radius, Rotation q) {
    constexpr float Scale = 1.001f;
    // The rims lie half the length above and below the center: a length of 2 puts them at 1.001
    // and -1.001.
    const float h = length * Scale * 0.5f;
    const float r = radius * Scale;
    const auto onRim = [&](int step, float height) {
        const Vec2 on = OnCircle(step) * r;
        return q * Vec3{on.x, height, on.y} + center;
    };

    Vec3 lastTop = onRim(0, h);
    Vec3 lastBottom = onRim(0, -h);
    for (int step = 1; step <= StepsOfCircle; ++step) {
        const Vec3 top = onRim(step, h);
        const Vec3 bottom = onRim(step, -h);
        Draw(lastTop, top);
        Draw(lastBottom, bottom);
        Draw(lastTop, lastBottom);
        Draw(top, bottom);
        lastTop = top;
        lastBottom = bottom;
    }
}
} // namespace Game
