#pragma once

namespace Online {
// The rules of team fights.
struct TeamFightConfig {
    static inline int cfg_death_wait_time = 3; // seconds from a death to the revival
};
} // namespace Online
