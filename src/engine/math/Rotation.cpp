/*
 * Makes rotations from angles, axes and directions, reads angles back and blends. Most of the
 * geometry runs in double on Direction, and most results end in the free function Unit, which
 * scales to length 1 and rounds to float. A vector without a usable direction becomes the zero
 * Direction, which Along and Between answer with Identity.
 */
#include "engine/math/Rotation.h"
#include "engine/reflect/Register.h"
#include <cmath>

namespace Engine {
namespace {
// Directions come off the wire: in double, no finite one is too short or too long to square.
struct Direction {
    double x = 0, y = 0, z = 0;
    Direction() = default;

    Direction(double i, double j, double k) : x(i), y(j), z(k) {}

    explicit Direction(Vec3 v) : x(v.x), y(v.y), z(v.z) {}

    double Length() const { return std::sqrt(x * x + y * y + z * z); }

    Direction Unit() const {
        double length = Length();
        // A length that is zero, infinite or not-a-number gives the zero Direction.
        return length > 0 && std::isfinite(length) ? Direction{x / length, y / length, z / length} : Direction{};
    }
};

double Dot(const Direction& a, const Direction& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

Direction Cross(const Direction& a, const Direction& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

Rotation Unit(double x, double y, double z, double w) {
    double length = std::sqrt(x * x + y * y + z * z + w * w);
    // Written with ! so that not-a-number ends here as well as zero.
    if (!(length > 0)) return Rotation::Identity;
    return {static_cast<float>(x / length), static_cast<float>(y / length), static_cast<float>(z / length),
            static_cast<float>(w / length)};
}

Rotation FromAxes(const Direction& right, const Direction& up, const Direction& forward) {
    double trace = right.x + up.y + forward.z;
    // A quarter turn about y has right (0, 0, -1), up (0, 1, 0) and forward (1, 0, 0): trace is 1
    // and zx is 2, so Unit(0, 2, 0, 2) gives y = w = 0.707.
    double yz = up.z - forward.y, zx = forward.x - right.z, xy = right.y - up.x;
    // Each line is the quaternion times four times one of its parts; the one with the largest part is exact.
    if (trace > 0) return Unit(yz, zx, xy, 1 + trace);
    if (right.x >= up.y && right.x >= forward.z)
        return Unit(1 + right.x - up.y - forward.z, up.x + right.y, forward.x + right.z, yz);
    if (up.y >= forward.z) return Unit(up.x + right.y, 1 + up.y - right.x - forward.z, forward.y + up.z, zx);
    return Unit(forward.x + right.z, forward.y + up.z, 1 + forward.z - right.x - up.y, xy);
}

float ReadableAngle(double radians) {
    double degrees = radians * 57.295779513082320877;
    if (degrees < 0) degrees += 360;
    double whole = std::nearbyint(degrees);
    // Hides rounding noise: 89.9996 reads as 90.
    float angle = static_cast<float>(std::fabs(degrees - whole) <= 0.001 ? whole : degrees);
    // 359.9995 has just been rounded to 360, which must read as 0.
    return angle < 360 ? angle : 0;
}
} // namespace

Rotation Rotation::FromAngles(Vec3 angles) {
    Vec3 half = angles * Degree * 0.5f;
    float sx = Sin(half.x), cx = Cos(half.x), sy = Sin(half.y), cy = Cos(half.y), sz = Sin(half.z), cz = Cos(half.z);
    // This is the product of the turns about y, x and z, so a vector turns about z first, then x,
    // then y.
    return {cy * sx * cz + sy * cx * sz, sy * cx * cz - cy * sx * sz, cy * cx * sz - sy * sx * cz,
            cy * cx * cz + sy * sx * sz};
}

Rotation Rotation::About(Vec3 axis, float degrees) {
    Direction unit = Direction(axis).Unit();
    float half = degrees * Degree * 0.5f;
    double sine = Sin(half);
    // A zero axis leaves nothing but w, which means no turn.
    return Unit(unit.x * sine, unit.y * sine, unit.z * sine, Cos(half));
}

Rotation Rotation::Along(Vec3 direction, Vec3 up) {
    Direction forward = Direction(direction).Unit();
    if (forward.Length() == 0) return Identity;
    Direction right = Cross(Direction(up).Unit(), forward);
    // The length is the sine of the angle between `up` and `forward`; when tiny, its direction is
    // mostly rounding error. A zero `up` also ends here.
    if (right.Length() < 1e-6) return Between(Vec3::Forward, direction); // straight up or down
    right = right.Unit();
    // The second product replaces the given `up` with one at right angles to both others.
    return FromAxes(right, Cross(forward, right), forward);
}

Rotation Rotation::Between(Vec3 from, Vec3 to) {
    Direction a = Direction(from).Unit(), b = Direction(to).Unit();
    if (a.Length() == 0 || b.Length() == 0) return Identity;
    Direction axis = Cross(a, b);
    // The axis is as long as the angle's sine and w is 1 plus its cosine, which is in proportion
    // to the half angle's sine and cosine. At 90 degrees both are 1, and Unit makes them 0.707.
    double w = 1 + Dot(a, b);
    // Close to opposite, axis and w both vanish and leave nothing to scale up.
    if (w > 1e-14) return Unit(axis.x, axis.y, axis.z, w);
    // Opposite: half a turn about any axis across.
    axis = Cross(a, std::fabs(a.x) < 0.9 ? Direction(1, 0, 0) : Direction(0, 1, 0));
    // Choosing y when `a` lies near x keeps the cross product well away from zero.
    return Unit(axis.x, axis.y, axis.z, 0);
}

Vec3 Rotation::Angles() const {
    Rotation r = OrIdentity();
    // The length need not be 1, since `size` is divided out below.
    double i = r.x, j = r.y, k = r.z, l = r.w, size = i * i + j * j + k * k + l * l;
    // Parts of the rotation matrix, times the squared length.
    double forwardX = 2 * (i * k + l * j), forwardY = 2 * (j * k - l * i), forwardZ = l * l - i * i - j * j + k * k;
    // Never negative, so pitch stays within 90 degrees of level; 30 degrees upwards reads as 330.
    double level = std::sqrt(forwardX * forwardX + forwardZ * forwardZ);
    auto arctangent = [size](double sine, double cosine) {
        return Atan2(static_cast<float>(sine / size), static_cast<float>(cosine / size));
    };
    float pitch = ReadableAngle(arctangent(-forwardY, level));
    if (level < 1e-5 * size) // straight up or down: turns about y and z are the same, so all goes to y
        return {pitch, ReadableAngle(arctangent(2 * (l * j - i * k), l * l + i * i - j * j - k * k)), 0};
    return {pitch, ReadableAngle(arctangent(forwardX, forwardZ)),
            ReadableAngle(arctangent(2 * (i * j + l * k), l * l - i * i + j * j - k * k))};
}

Rotation Rotation::Normalized() const { return Unit(x, y, z, w); }

float Angle(Rotation a, Rotation b) {
    Rotation turn = a.Inverse() * b;
    // A quaternion and its negative are the same rotation, so dropping the sign of w measures the
    // shorter way, 0 to 180 degrees. Atan2 stays accurate at small angles, where an arc cosine
    // would not.
    return 2 * Atan2(Vec3{turn.x, turn.y, turn.z}.Length(), __builtin_fabsf(turn.w)) * DegreesPerRadian;
}

Rotation Lerp(Rotation a, Rotation b, float t) {
    t = Clamp01(t);
    a = a.OrIdentity();
    b = b.OrIdentity();
    // Flipping b's sign keeps its rotation but takes the shorter way round.
    float from = 1 - t, to = Dot(a, b) < 0 ? -t : t;
    return Unit(a.x * from + b.x * to, a.y * from + b.y * to, a.z * from + b.z * to, a.w * from + b.w * to);
}

Rotation Slerp(Rotation a, Rotation b, float t) {
    t = Clamp01(t);
    a = a.OrIdentity();
    b = b.OrIdentity();
    float cosine = Dot(a, b);
    // 0.9995 is about 1.8 degrees between the quaternions. The ! sends not-a-number to Lerp too.
    if (!(__builtin_fabsf(cosine) < 0.9995f)) return Lerp(a, b, t); // too close for the sines below
    float angle = Acos(__builtin_fabsf(cosine));
    // The usual division by the sine of `angle` is left out, because Unit rescales the sum anyway.
    float from = Sin((1 - t) * angle), to = Sin(t * angle);
    if (cosine < 0) to = -to;
    return Unit(a.x * from + b.x * to, a.y * from + b.y * to, a.z * from + b.z * to, a.w * from + b.w * to);
}

REGISTER(Rotation)
} // namespace Engine
