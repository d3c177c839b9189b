/*
 * Defines the lookup of a pet and the handler for pet updates, each as a NOT_BUILT note.
 */
#include "account/PetMgr.h"
#include "engine/NotBuilt.h"

namespace Game {
std::shared_ptr<PetInfo> PetMgr::GetPet(std::uint32_t) { return NOT_BUILT("finds a pet of the player"); }

void PetMgr::PetDataUpdateNtf(std::uint16_t, const gsproto::PetUpdateNtf&) { NOT_BUILT("adds and changes pets"); }
} // namespace Game
