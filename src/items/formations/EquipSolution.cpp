/*
 * Builds a formation whose three slots each hold a card group of their own, and hands these out by
 * index.
 */
#include "items/formations/EquipSolution.h"
#include "engine/NotBuilt.h"
#include "items/formations/CardGroup.h"

namespace Game {
EquipSolution::EquipSolution() {
    for (auto& group : groups) group = std::make_shared<CardGroup>();
}

std::shared_ptr<CardGroup> EquipSolution::GetGroup(int index) const {
    // std::ssize is signed, so -1 and 3 both fail the test and give null.
    return index >= 0 && index < std::ssize(groups) ? groups[index] : nullptr;
}

std::shared_ptr<EquipSolution> EquipManagerFixedFormation::GetSolution(int) {
    return NOT_BUILT("builds a formation of the table of fixed ones");
}
} // namespace Game
