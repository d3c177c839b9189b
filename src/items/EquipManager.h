#pragma once
#include <cstdint>

namespace gsproto {
struct ItemUpdateNtf;
struct FormationInfoUpdateNtf;
} // namespace gsproto

namespace Game {
// The player's items and formations.
class EquipManager {
  public:
    // Handlers of messages.
    static void OnUpdateItem(std::uint16_t code, const gsproto::ItemUpdateNtf& message);
    static void UpdateFormationNtf(std::uint16_t code, const gsproto::FormationInfoUpdateNtf& message);
};
} // namespace Game
