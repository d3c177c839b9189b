#pragma once

namespace Game {
// The developers' automatic test of all girls.
struct AutoTestGirl {
    static inline bool isAutoGirlTest = false; // it is running
};
} // namespace Game
