#pragma once
#include <cstdint>

namespace gsproto {
struct TeamFightRepoUpdateNtf;
} // namespace gsproto

namespace Online {
// Who defeated whom in a team fight.
class KillData {
  public:
    // Handlers of messages.
    static void OnChickenHisUpdate(std::uint16_t code, const gsproto::TeamFightRepoUpdateNtf& message);
};
} // namespace Online
