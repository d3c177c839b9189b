#pragma once
#include <cstdint>

namespace gsproto {
struct LvFirstSnapRsp;
} // namespace gsproto

namespace Game {
// With what others passed a level first.
class LvPassEquipManager {
  public:
    // Handlers of messages.
    static void UpdateLvFirstSnap(std::uint16_t code, const gsproto::LvFirstSnapRsp& message);
};
} // namespace Game
