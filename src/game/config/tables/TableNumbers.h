#pragma once
#include <span>

namespace Game {
// How tables store numbers.
struct TableNumbers {
    static constexpr float magicTimeScal = 0.05f;
    static constexpr float weaponTimeScal = 0.005f;
    static constexpr float magicRateScal = 0.001f;
    static constexpr float magicRateScal_W = 0.0001f;
    static constexpr float magicDisScal = 0.01f;

    // Ticks, weapon ticks, thousandths, ten-thousandths, centimetres and hundredths as seconds, fractions and metres.
    // clang-format off
    static constexpr float Int2Time(int val) { return static_cast<float>(val) * magicTimeScal; }
    static constexpr float Int2TimeWeapon(int val) { return static_cast<float>(val) * weaponTimeScal; }
    static constexpr float Int2Rate(int val) { return static_cast<float>(val) * magicRateScal; }
    static constexpr float Int2Rate_W(int val) { return static_cast<float>(val) * magicRateScal_W; }
    static constexpr float Int2Distance(int val) { return static_cast<float>(val) * magicDisScal; }
    static constexpr float Int2Float(int val) { return static_cast<float>(val) / 100.0f; }

    // clang-format on

    static int Time2Int(float nTime);
    // A value within 0.001 of a whole number counts as that number.
    static int FloorToInt(float val);
    static int CeilToInt(float val);

    // Reads a curve of (level, value) pairs, or of one value for all levels. It starts at (0, 0) and goes on straight
    // past its last pair. Returns 0 below level 1.
    static int ArrValue2IntbyLevel(std::span<const int> ArrValue, int Level);
    static float ArrValue2IntbyLevel(std::span<const float> ArrValue, float Level);
};
} // namespace Game
