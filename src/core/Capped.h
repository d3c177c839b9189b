#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>

namespace Game {
// Returns the nearest value that fits an int.
constexpr int Capped(std::int64_t value) {
    using Limits = std::numeric_limits<int>;
    return static_cast<int>(std::clamp<std::int64_t>(value, Limits::min(), Limits::max()));
}

// Adds to a running total, which stops at the largest int instead of overflowing.
constexpr void AddCapped(int& total, int amount) { total = Capped(std::int64_t{total} + amount); }
} // namespace Game
