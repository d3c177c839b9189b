#pragma once
#include <cstdint>

namespace gsproto {
struct GachaUpdateNtf;
} // namespace gsproto

namespace Game {
// What the player drew.
class GachaInfoMgr {
  public:
    // Handlers of messages.
    static void GachaDataUpdateNtf(std::uint16_t code, const gsproto::GachaUpdateNtf& message);
};
} // namespace Game
