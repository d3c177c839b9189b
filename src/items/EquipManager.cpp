#include "items/EquipManager.h"
#include "engine/NotBuilt.h"

namespace Game {
void EquipManager::OnUpdateItem(std::uint16_t, const gsproto::ItemUpdateNtf&) {
    NOT_BUILT("adds, changes and removes items");
}

void EquipManager::UpdateFormationNtf(std::uint16_t, const gsproto::FormationInfoUpdateNtf&) {
    NOT_BUILT("changes a formation");
}
} // namespace Game
