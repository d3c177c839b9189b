#pragma once
#include <algorithm>

namespace Online {
// Returns a time of a level's clocks that has come over the wire, limited so that calculating with it can't overflow.
template <class Number>
Number PlausibleSeconds(Number seconds) {
    constexpr Number MaxSeconds = 1'000'000;
    return seconds > -MaxSeconds ? std::min(seconds, MaxSeconds) : -MaxSeconds; // the last also for NaN
}
} // namespace Online
