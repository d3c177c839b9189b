#include "account/PetMgr.h"
#include "engine/NotBuilt.h"

namespace Game {
void PetMgr::PetDataUpdateNtf(std::uint16_t, const gsproto::PetUpdateNtf&) { NOT_BUILT("adds and changes pets"); }
} // namespace Game
