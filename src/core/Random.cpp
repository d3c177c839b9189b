/*
 * Fills a table of 512 fractions from a seed and draws from it by cursor. A draw changes nothing
 * but the caller's cursor, so equal seeds and cursors give equal numbers once Init has run.
 */
#include "core/Random.h"
#include "engine/reflect/Register.h"

REGISTER(Online::RandomGlobal, Online::Random)

namespace Online {
constinit RandomGlobal RandomGlobal::Ins;

using Words = std::array<std::uint32_t, 8>;

// The mixing step of the ISAAC generator's initialisation.
static void Mix(Words& t) {
    auto& [a, b, c, d, e, f, g, h] = t;
    a ^= b << 11, d += a, b += c;
    b ^= c >> 2, e += b, c += d;
    c ^= d << 8, f += c, d += e;
    d ^= e >> 16, g += d, e += f;
    e ^= f << 10, h += e, f += g;
    f ^= g >> 4, a += f, g += h;
    g ^= h << 8, b += g, h += a;
    h ^= a >> 9, c += h, a += b;
}

void RandomGlobal::Init(std::uint32_t seed) {
    Words mixed;
    mixed.fill(0x9E3779B9);
    for (int i = 0; i < 4; ++i) Mix(mixed);

    std::array<Words, 64> state;
    for (Words& block : state) {
        for (std::uint32_t& word : mixed) word += seed;
        Mix(mixed);
        block = mixed;
    }
    float* value = _m.data();
    // The second pass feeds the state back in, so the last blocks affect the first values too. 64
    // blocks of 8 words fill the table exactly.
    for (Words& block : state) {
        for (int i = 0; i < 8; ++i) mixed[i] += block[i];
        Mix(mixed);
        for (std::uint32_t word : mixed) *value++ = static_cast<float>(word) * 0x1p-32f; // the highest ones give 1
    }
}

float RandomGlobal::Rand(int& cursor) const {
    // Unsigned, so the cursor may pass 2147483647 without overflow; 512 divides 2^32, so place 511
    // is still followed by 0.
    const auto position = static_cast<std::uint32_t>(cursor);
    cursor = static_cast<int>(position + 1);
    return _m[position % _m.size()];
}

float RandomGlobal::Range(int& cursor, float min, float max) const { return (max - min) * Rand(cursor) + min; }

int RandomGlobal::Range(int& cursor, int min, int max) const {
    if (min == max) return max;
    const auto width = static_cast<float>(std::int64_t{max} - min);
    // From 5 to 10, a draw of 0.5 gives 2.501, cut to 2, hence 7; a draw of 1 gives 10, lowered to
    // 9.
    const auto drawn = min + static_cast<std::int64_t>(Rand(cursor) * width + 0.001f);
    return drawn >= max ? max - 1 : static_cast<int>(drawn);
}

Engine::Vec2 RandomGlobal::InsideUnitCircle(int& cursor) const {
    // Peers must draw the angle before the radius to get the same point.
    const float angle = Range(cursor, 0.0f, 6.2831855f);
    const float radius = Range(cursor, 0.0f, 1.0f);
    return {Engine::Cos(angle) * radius, Engine::Sin(angle) * radius};
}
} // namespace Online
