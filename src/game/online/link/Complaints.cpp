/*
 * Limits log lines by an allowance that starts full at 100, regains two per second of real time
 * and pays one for each permitted line.
 */
#include "game/online/link/Complaints.h"
#include "engine/time/Time.h"

namespace Online {
bool MayComplain() {
    constexpr float MaxLines = 100;
    constexpr float LinesPerSecond = 2;
    static float lines = MaxLines;
    static float lastTime = 0;

    const float now = Engine::Time::Real();
    lines = std::min(lines + std::abs(now - std::exchange(lastTime, now)) * LinesPerSecond, MaxLines);
    if (lines < 1) return false;

    --lines;
    return true;
}
} // namespace Online
