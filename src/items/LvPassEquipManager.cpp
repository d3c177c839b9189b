/*
 * Gives each caller a new formation whatever the id is, so two calls never share one, and reads
 * nothing from the snapshot message.
 */
#include "items/LvPassEquipManager.h"
#include "engine/NotBuilt.h"
#include "items/formations/EquipSolution.h"

namespace Game {
std::shared_ptr<EquipSolution> LvPassEquipManager::GetEquipSolution(int) {
    NOT_BUILT("keeps the formations by id");
    return std::make_shared<EquipSolution>();
}

void LvPassEquipManager::UpdateLvFirstSnap(std::uint16_t, const gsproto::LvFirstSnapRsp&) {
    NOT_BUILT("takes the snapshots of a level over");
}
} // namespace Game
