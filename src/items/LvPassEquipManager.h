#pragma once
#include <cstdint>
#include <memory>

namespace gsproto {
struct LvFirstSnapRsp;
} // namespace gsproto

namespace Game {
class EquipSolution;

// With what others passed a level first.
class LvPassEquipManager {
  public:
    // Returns the formation of this id, which is created empty on first use.
    static std::shared_ptr<EquipSolution> GetEquipSolution(int id);

    // Handlers of messages.
    static void UpdateLvFirstSnap(std::uint16_t code, const gsproto::LvFirstSnapRsp& message);
};
} // namespace Game
