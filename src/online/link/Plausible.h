#pragma once
#include <algorithm>

namespace Online {
// Returns a time or an amount that has come over the wire, limited so that calculating with it can't overflow.
template <class Number>
Number Plausible(Number value) {
    constexpr Number Max = 500'000'000;
    return value > -Max ? std::min(value, Max) : -Max; // the last also for NaN
}
} // namespace Online
