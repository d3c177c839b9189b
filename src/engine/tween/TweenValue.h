#pragma once
#include "engine/math/Arithmetic.h"
#include <array>
#include <bit>
#include <type_traits>

namespace Engine {
// What can glide: a number, or a value of one to four floats (vectors, colours, rotations). Doubles keep whole numbers
// exact.
struct TweenValue {
    std::array<double, 4> parts{};

    TweenValue() = default;

    template <class T>
        requires(std::is_arithmetic_v<T> || (std::is_class_v<T> && std::is_trivially_copyable_v<T> && sizeof(T) <= 16))
    TweenValue(const T& value) {
        if constexpr (std::is_arithmetic_v<T>)
            parts[0] = static_cast<double>(value);
        else {
            auto floats = std::bit_cast<std::array<float, sizeof(T) / sizeof(float)>>(value);
            for (std::size_t i = 0; i < floats.size(); ++i) parts[i] = floats[i];
        }
    }

    template <class T>
    T As() const {
        if constexpr (std::is_integral_v<T>)
            return Round<T>(parts[0]);
        else if constexpr (std::is_arithmetic_v<T>)
            return static_cast<T>(parts[0]);
        else {
            std::array<float, sizeof(T) / sizeof(float)> floats;
            for (std::size_t i = 0; i < floats.size(); ++i) floats[i] = static_cast<float>(parts[i]);
            return std::bit_cast<T>(floats);
        }
    }

    bool operator==(const TweenValue&) const = default;
};

inline TweenValue operator+(TweenValue a, const TweenValue& b) {
    for (std::size_t i = 0; i < 4; ++i) a.parts[i] += b.parts[i];
    return a;
}

// The share isn't held within 0 to 1; at 1 the result is exactly b.
inline TweenValue Between(const TweenValue& a, const TweenValue& b, double share) {
    if (share == 1) return b;
    TweenValue value;
    for (std::size_t i = 0; i < 4; ++i) value.parts[i] = a.parts[i] + (b.parts[i] - a.parts[i]) * share;
    return value;
}
} // namespace Engine
