/*
 * Defines the two lookups with bodies that name themselves to NOT_BUILT and then return null,
 * whatever the argument.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "items/formations/EquipSolution.h"

auto Game::EquipSolution::GetGroup(int) const -> std::shared_ptr<Game::CardGroup> {
    NOT_BUILT("GetGroup");
    return {};
}

auto Game::EquipManagerFixedFormation::GetSolution(int) -> std::shared_ptr<Game::EquipSolution> {
    NOT_BUILT("GetSolution");
    return {};
}
