/*
 * Evaluates curves and gradients through one shared key search, Sample, which leaves the blend
 * between two keys to its caller. Smooth prepares a curve by sorting its keys and deriving their
 * slopes.
 */
#include "engine/math/Curve.h"
#include "engine/reflect/Register.h"
#include <algorithm>

namespace Engine {
namespace {
// The value at a time: an end's own, or what `between` makes of the two keys around it and the fraction of the way.
template <class Key, class Value, class Between>
Value Sample(const std::vector<Key>& keys, float time, Value Key::*value, Between between) {
    // Finds the first key later than `time`. The key before it is therefore strictly earlier, and
    // the division below never meets a zero length.
    auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    // Callers rule out an empty list first; there this would read past the end.
    if (next == keys.begin()) return (*next).*value;
    const Key& last = next[-1];
    if (next == keys.end()) return last.*value;
    return between(last, *next, (time - last.time) / (next->time - last.time));
}
} // namespace

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    return Sample(keys, time, &Key::value, [](const Key& a, const Key& b, float t) {
        // Slopes are per unit of time while t runs from 0 to 1, so they are multiplied by the
        // length.
        float length = b.time - a.time, tt = t * t, ttt = tt * t, rise = 3 * tt - 2 * ttt;
        return a.value * (1 - rise) + b.value * rise + a.out * length * (ttt - 2 * tt + t) + b.in * length * (ttt - tt);
    });
}

Curve Curve::Smooth(std::vector<Key> keys) {
    // Stable, so keys at one time keep their given order and the last of them wins.
    std::ranges::stable_sort(keys, {}, &Key::time);
    auto slope = [&](std::size_t i) { // from key i to the next
        float length = keys[i + 1].time - keys[i].time;
        return length > 0 ? (keys[i + 1].value - keys[i].value) / length : 0;
    };
    // Without keys `last` wraps to a huge number, and the size check stops the loop. Inner keys
    // take the mean of both slopes: 2 and -7 give -2.5.
    for (std::size_t i = 0, last = keys.size() - 1; keys.size() > 1 && i <= last; ++i)
        keys[i].in = keys[i].out = i == 0 ? slope(0) : i == last ? slope(i - 1) : (slope(i - 1) + slope(i)) * 0.5f;
    return {std::move(keys)};
}

Color Gradient::At(float time) const {
    if (keys.empty()) return Color::White;
    return Sample(keys, time, &Key::color,
                  [](const Key& a, const Key& b, float t) { return Lerp(a.color, b.color, t); });
}

REGISTER(Curve::Key, Curve, Gradient::Key, Gradient)
} // namespace Engine
