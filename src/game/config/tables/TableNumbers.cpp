/*
 * Rounds floats to whole numbers with a tolerance for small float errors, and reads level curves
 * by straight lines between points. Both curve overloads share ReadCurve and bring its double to
 * their own type last.
 */
#include "game/config/tables/TableNumbers.h"
#include "engine/math/Arithmetic.h"
#include <limits>

namespace Game {
using namespace Engine;

namespace {
constexpr float SnapLimit = 0.999f;

// Returns the curve's value in double precision; the caller rounds it.
template <class Number>
double ReadCurve(std::span<const Number> curve, Number level) {
    if (curve.empty() || level <= 0) return 0;
    if (curve.size() == 1) return curve[0];

    double lastLevel = 0;
    double lastValue = 0;
    std::size_t at = 0;
    // Stops at the last pair at the latest. For 1,10,5,50 and level 3 it ends between (1, 10) and
    // (5, 50), giving 10 + 40 * 2 / 4 = 30; level 7 uses the same line and gives 70.
    for (; at + 3 < curve.size() && curve[at] < level; at += 2) {
        lastLevel = curve[at];
        lastValue = curve[at + 1];
    }

    const double nextLevel = curve[at];
    const double nextValue = curve[at + 1];
    // Two pairs of the same level would otherwise divide by zero.
    if (nextLevel == level || nextLevel == lastLevel) return nextValue;
    return lastValue + (nextValue - lastValue) * (level - lastLevel) / (nextLevel - lastLevel);
}
} // namespace

int TableNumbers::Time2Int(float nTime) { return FloorToInt(nTime * 20.0f); }

int TableNumbers::FloorToInt(float val) {
    const int whole = Floor(val);
    // 2.9995 gives 3, while 2.5 gives 2. The limit check keeps whole + 1 from overflowing.
    return val - static_cast<float>(whole) > SnapLimit && whole < std::numeric_limits<int>::max() ? whole + 1 : whole;
}

int TableNumbers::CeilToInt(float val) {
    const int whole = Ceil(val);
    return static_cast<float>(whole) - val > SnapLimit && whole > std::numeric_limits<int>::min() ? whole - 1 : whole;
}

int TableNumbers::ArrValue2IntbyLevel(std::span<const int> ArrValue, int Level) {
    return Cut(ReadCurve(ArrValue, Level));
}

float TableNumbers::ArrValue2IntbyLevel(std::span<const float> ArrValue, float Level) {
    return static_cast<float>(ReadCurve(ArrValue, Level));
}
} // namespace Game
