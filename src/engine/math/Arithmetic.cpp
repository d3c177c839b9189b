/*
 * Computes sines, arcs, exponentials and powers from short series instead of calling the library's
 * versions. Reduce splits an angle into quarter turns and a small rest, from which SineOf serves
 * Sin, Cos and Tan; Arctangent serves Asin, Acos and Atan2; Pow joins Logarithm and Exponential.
 * The helpers at the end, for wrapping and easing, work in float themselves.
 */
#include "engine/math/Arithmetic.h"
#include <bit>
#include <cmath>
#include <cstdint>

// Everything is computed in double with plain methods and rounded to float once, at the end.
namespace Engine {
namespace {
constexpr double HalfPi = 1.57079632679489661923;
constexpr double Ln2 = 0.693147180559945309417;
constexpr double Infinity = std::numeric_limits<double>::infinity();

// An angle as quarter turns, 0 to 3, and a rest within an eighth of a turn either way.
struct Turn {
    unsigned quarters;
    double rest;
};

// The angle must be finite. 3 is 1.91 quarter turns, so it gives 2 quarters and a rest of -0.1416.
// The early return also keeps tiny angles away from the table, where `first` would become
// negative.
Turn Reduce(float angle) {
    if (std::fabs(angle) < 0.75f) return {0, angle};
    // The binary digits of 2 / pi behind 32 zeros.
    static constexpr std::uint64_t digits[] = {0x00000000a2f9836e, 0x4e441529fc2757d1, 0xf534ddc0db629599,
                                               0x3c439041fe5163ab, 0xdebbc561b7246e3a};
    // angle = mantissa * 2^exponent. The product with the 128 digits that matter, whole turns cut off, has the
    // quarters in its top two bits.
    auto bits = std::bit_cast<std::uint32_t>(angle);
    std::uint32_t mantissa = (bits & 0x7fffff) | 0x800000;
    int exponent = static_cast<int>(bits >> 23 & 0xff) - 150;
    int first = 30 + exponent, word = first / 64, shift = first % 64;
    // A shift of 0 is a case of its own, because shifting a 64-bit value by 64 is undefined.
    auto part = [&](int i) { return shift ? digits[i] << shift | digits[i + 1] >> (64 - shift) : digits[i]; };
    __extension__ using Wide = unsigned __int128;
    Wide product = ((static_cast<Wide>(part(word)) << 64) | part(word + 1)) * mantissa;
    auto top = static_cast<std::uint64_t>(product >> 64);
    // Adding half a quarter rounds to the nearest one. Past 3.5 quarters the sum wraps round to 0,
    // and the signed difference below then gives a negative rest.
    unsigned quarters = static_cast<unsigned>((top + (1ull << 61)) >> 62);
    double rest =
        static_cast<double>(static_cast<std::int64_t>(top - (std::uint64_t{quarters} << 62))) * 0x1p-62 * HalfPi;
    // Mirrored for negative angles: -3 gives 2 quarters and +0.1416.
    return angle < 0 ? Turn{(4 - quarters) & 3, -rest} : Turn{quarters & 3, rest};
}

double SineOf(Turn turn) {
    double x = turn.rest, xx = x * x, result;
    // Odd quarters take the cosine series, and the second bit flips the sign. Higher bits are
    // ignored.
    if (turn.quarters & 1)
        result = 1 - xx / 2 * (1 - xx / 12 * (1 - xx / 30 * (1 - xx / 56 * (1 - xx / 90 * (1 - xx / 132)))));
    else
        result = x * (1 - xx / 6 * (1 - xx / 20 * (1 - xx / 42 * (1 - xx / 72 * (1 - xx / 110)))));
    return turn.quarters & 2 ? -result : result;
}

double Arctangent(double y, double x) {
    if (y != y || x != x) return y + x;
    double a = std::fabs(y), b = std::fabs(x);
    if (a == 0 && b == 0) return 0;
    bool steep = a > b;
    // Equal sizes are caught first, since infinity / infinity would be NaN.
    double t = a == b ? 1 : steep ? b / a : a / b;
    // Above 15 degrees, 30 are taken off first, so that the series is short.
    constexpr double root3 = 1.73205080756887729353, tangentOf15 = 0.267949192431122706473;
    bool turned = t > tangentOf15;
    // For t = 1 this gives 0.268, the tangent of 15 degrees, and the 30 added back below make 45.
    if (turned) t = (t * root3 - 1) / (root3 + t);
    double tt = t * t, series = 0;
    for (int n = 17; n >= 1; n -= 2) series = 1.0 / n - tt * series;
    double angle = t * series + (turned ? HalfPi / 3 : 0);
    if (steep) angle = HalfPi - angle;
    if (x < 0) angle = 2 * HalfPi - angle;
    return y < 0 ? -angle : angle;
}

double Exponential(double x) {
    // Written with a negation so that NaN lands here too and is passed on. The limits of 700 keep
    // `twos` within 1010 either way, so the exponent bits built below stay valid.
    if (!(x > -700)) return x == x ? 0 : x;
    if (x > 700) return Infinity;
    int twos = Round(x / Ln2);
    double rest = x - twos * Ln2, series = 1;
    for (int n = 11; n >= 1; --n) series = 1 + rest / n * series;
    return series * std::bit_cast<double>(static_cast<std::uint64_t>(1023 + twos) << 52);
}

double Logarithm(double x) {
    if (!(x > 0)) return x == 0 ? -Infinity : std::numeric_limits<double>::quiet_NaN();
    if (x == Infinity) return x;
    auto bits = std::bit_cast<std::uint64_t>(x); // never subnormal: it was a float
    int twos = static_cast<int>(bits >> 52) - 1023;
    double mantissa = std::bit_cast<double>((bits & 0xfffffffffffff) | 0x3ff0000000000000);
    // Keeps the mantissa between about 0.71 and 1.41, where t is small: 6 = 1.5 * 4 becomes 0.75 *
    // 8.
    if (mantissa > 1.41421356237309504880) mantissa /= 2, ++twos;
    double t = (mantissa - 1) / (mantissa + 1), tt = t * t, series = 0;
    for (int n = 19; n >= 1; n -= 2) series = 1.0 / n + tt * series;
    return 2 * t * series + twos * Ln2;
}

float ToFloat(double value) { return static_cast<float>(value); }
} // namespace

float Sin(float angle) {
    if (!std::isfinite(angle)) return std::numeric_limits<float>::quiet_NaN();
    return ToFloat(SineOf(Reduce(angle)));
}

float Cos(float angle) {
    if (!std::isfinite(angle)) return std::numeric_limits<float>::quiet_NaN();
    Turn turn = Reduce(angle);
    // 3 + 1 = 4 is fine, as SineOf reads only the lowest two bits.
    return ToFloat(SineOf({turn.quarters + 1, turn.rest}));
}

float Tan(float angle) {
    if (!std::isfinite(angle)) return std::numeric_limits<float>::quiet_NaN();
    Turn turn = Reduce(angle);
    return ToFloat(SineOf(turn) / SineOf({turn.quarters + 1, turn.rest}));
}

float Asin(float sine) {
    double s = sine;
    // Beyond -1 to 1 the root is NaN, and Arctangent hands it on.
    return ToFloat(Arctangent(s, std::sqrt((1 - s) * (1 + s))));
}

float Acos(float cosine) {
    double c = cosine;
    return ToFloat(Arctangent(std::sqrt((1 - c) * (1 + c)), c));
}

float Atan2(float y, float x) { return ToFloat(Arctangent(y, x)); }

float Exp(float power) { return ToFloat(Exponential(power)); }

float Pow(float base, float power) {
    // Comes first, so that these give 1 even if the other argument is NaN.
    if (power == 0 || base == 1) return 1;
    double size = Exponential(power * Logarithm(std::fabs(base)));
    if (base >= 0 || base != base) return ToFloat(size);
    if (std::isfinite(power) && std::trunc(power) != power) return std::numeric_limits<float>::quiet_NaN();
    // An odd power keeps the minus: -2 to the 3rd is -8. For an infinite power fmod gives NaN,
    // which counts as not odd.
    return ToFloat(std::fabs(std::fmod(power, 2.0f)) == 1 ? -size : size);
}

float Wrap(float value, float length) {
    // Floor, unlike truncation, brings negative values into the range: -1 with length 3 gives 2. A
    // length of 0 makes the rest NaN, and the result is 0.
    float rest = value - std::floor(value / length) * length;
    return rest >= 0 && rest < length ? rest : 0; // rounding can carry it just over either end
}

// Rises from 0 to 1 and falls back with a period of 2: 0.5 and 1.5 both give 0.5.
float PingPong(float value) { return 1 - std::fabs(Wrap(value, 2) - 1); }

float Approach(float current, float target, float time, float step) {
    float k = 2 * step / time;
    // A time of 0 makes k infinite or NaN, and the negated test catches both. For step == time, k
    // is 2 and about 41% of the way is left.
    if (!(k < 100)) return target; // no time to take, or long past
    return target + (current - target) * (1 + k) * Exp(-k);
}
} // namespace Engine
