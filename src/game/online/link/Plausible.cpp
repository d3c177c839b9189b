/*
 * Clamps received numbers to fixed ranges and replaces what can't be clamped, without logging or
 * throwing.
 */
#include "game/online/link/Plausible.h"
#include <algorithm>
#include <cmath>

namespace Online {
using namespace Engine;

namespace {
constexpr int MaxAmount = 100'000'000;
constexpr float MaxMetres = 100'000;
constexpr float MaxSquaredRotationLength = 2;
constexpr int MaxLevel = 1000;

// Not-a-number needs its own case, as std::clamp would return it unchanged.
float Limit(float value, float max) { return std::isnan(value) ? 0 : std::clamp(value, -max, max); }
} // namespace

// Up to 21 such values add up without overflowing an int.
int Plausible(int value) { return std::clamp(value, -MaxAmount, MaxAmount); }

float Plausible(float value) { return Limit(value, MaxAmount); }

Vec2 Plausible(Vec2 value) { return {PlausibleLength(value.x), PlausibleLength(value.y)}; }

Vec3 Plausible(Vec3 value) { return {PlausibleLength(value.x), PlausibleLength(value.y), PlausibleLength(value.z)}; }

Rotation Plausible(Rotation value) {
    // The comparison is also false for not-a-number, which thus becomes the identity. All zeros
    // pass.
    return Dot(value, value) <= MaxSquaredRotationLength ? value : Rotation::Identity;
}

float PlausibleLength(float metres) { return Limit(metres, MaxMetres); }

int PlausibleLevel(int level) { return std::clamp(level, 0, MaxLevel); }
} // namespace Online
