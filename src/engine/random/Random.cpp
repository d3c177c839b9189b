/*
 * Draws numbers, points and identifiers from one atomic counter shared by all threads. Each draw
 * advances the counter and mixes its new value into 64 bits, which the public methods then scale,
 * reject or cut into digits. Seed just sets the counter, so a sequence repeats only while no other
 * thread draws in between.
 */
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include <atomic>
#include <chrono>

namespace Engine {
namespace {
// SplitMix64: a counter with a large odd step, well mixed. The counter alone is state, so that threads can share it.
constexpr std::uint64_t Stride = 0x9e3779b97f4a7c15;
std::atomic<std::uint64_t> counter{
    static_cast<std::uint64_t>(std::chrono::system_clock::now().time_since_epoch().count())};

std::uint64_t Next() {
    std::uint64_t bits = counter.fetch_add(Stride, std::memory_order_relaxed) + Stride;
    bits = (bits ^ bits >> 30) * 0xbf58476d1ce4e5b9;
    bits = (bits ^ bits >> 27) * 0x94d049bb133111eb;
    return bits ^ bits >> 31;
}
} // namespace

void Random::Seed(std::uint64_t seed) { counter = seed; }

int Random::Int(int low, int high) {
    if (high <= low) return low;
    // The width is taken in 64 bits since INT_MIN to INT_MAX would overflow an int. For -3 and 4
    // it is 7, so the scaled draw is 0 to 6 and the result -3 to 3.
    std::uint64_t count = static_cast<std::uint64_t>(std::int64_t{high} - low);
    return static_cast<int>(low + static_cast<std::int64_t>((Next() >> 32) * count >> 32));
}

float Random::Float(float a, float b) {
    constexpr std::uint64_t most = (1 << 24) - 1; // what a float can hold exactly
    return Lerp(a, b, static_cast<float>(Next() >> 40) / static_cast<float>(most));
}

Vec2 Random::InDisc() {
    // Points of the square outside the circle are thrown away, which keeps the rest even; about
    // 79% pass.
    for (;;) {
        float x = Float(-1, 1), y = Float(-1, 1);
        if (Vec2 point{x, y}; point.SquaredLength() <= 1) return point;
    }
}

Vec3 Random::InSphere() {
    for (;;) {
        float x = Float(-1, 1), y = Float(-1, 1), z = Float(-1, 1);
        if (Vec3 point{x, y, z}; point.SquaredLength() <= 1) return point;
    }
}

std::string Random::Guid(bool dashes) {
    std::string text;
    std::uint64_t bits = 0;
    for (int i = 0; i < 32; ++i) {
        // One draw holds 16 digits of 4 bits, so two make up the text.
        if (i % 16 == 0) bits = Next();
        if (dashes && (i == 8 || i == 12 || i == 16 || i == 20)) text += '-';
        unsigned digit = bits & 15;
        if (i == 12) digit = 4; // says "random"
        if (i == 16) digit = 8 | (digit & 3);
        text += "0123456789abcdef"[digit];
        bits >>= 4;
    }
    return text;
}

REGISTER(Random)
} // namespace Engine
