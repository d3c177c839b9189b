#pragma once
#include <cstdint>

namespace gsproto {
struct ChickenHisUpdateNtf;
} // namespace gsproto

namespace Game {
// The player's earlier battle-royale fights.
class ChickenInfoMgr {
  public:
    // Handlers of messages.
    static void OnChickenHisUpdate(std::uint16_t code, const gsproto::ChickenHisUpdateNtf& message);
};
} // namespace Game
