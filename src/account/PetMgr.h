#pragma once
#include <cstdint>

namespace gsproto {
struct PetUpdateNtf;
} // namespace gsproto

namespace Game {
// The player's pets.
class PetMgr {
  public:
    // Handlers of messages.
    static void PetDataUpdateNtf(std::uint16_t code, const gsproto::PetUpdateNtf& message);
};
} // namespace Game
