#include "items/LvPassEquipManager.h"
#include "engine/NotBuilt.h"

namespace Game {
void LvPassEquipManager::UpdateLvFirstSnap(std::uint16_t, const gsproto::LvFirstSnapRsp&) {
    NOT_BUILT("takes the snapshots of a level over");
}
} // namespace Game
