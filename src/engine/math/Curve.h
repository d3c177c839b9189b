#pragma once
#include "engine/math/Color.h"
#include <vector>

namespace Engine {
// Cubic between its keys, which stand in order of time; outside them the end value holds.
struct Curve {
    struct Key {
        float time = 0, value = 0, in = 0, out = 0; // the last two are slopes before and behind the key
        constexpr bool operator==(const Key&) const = default;

        DESCRIBE_CLASS(Key, ()) {
            MEMBERS(Key, time, value, in, out)
            d.Constructor(Takes<float, float>{});
            d.Constructor(Takes<float, float, float, float>{});
        }
    };

    std::vector<Key> keys;

    static Curve Smooth(std::vector<Key> keys); // sets the slopes itself

    static Curve Ease() { return {{{0, 0}, {1, 1}}}; }

    static Curve Straight() { return {{{0, 0, 1, 1}, {1, 1, 1, 1}}}; }

    float At(float time) const; // 0 without keys; of two keys at one time the later one's value

    float LastTime() const { return keys.empty() ? 0 : keys.back().time; }

    bool operator==(const Curve&) const = default;

    DESCRIBE(Curve, (), keys, Smooth, Ease, Straight, At, LastTime)
};

// Blends from key to key, which stand in order of time from 0 to 1.
struct Gradient {
    struct Key {
        float time = 0;
        Color color;
        constexpr bool operator==(const Key&) const = default;
        DESCRIBE(Key, (), time, color)
    };

    std::vector<Key> keys;

    Color At(float time) const; // white without keys
    bool operator==(const Gradient&) const = default;

    DESCRIBE(Gradient, (), keys, At)
};
} // namespace Engine
