#pragma once
#include <cstdint>

// What every player of the local servers begins with: girl N has the card 1-N-1-1 and the weapon 2-N-1-1.
namespace Game::StartingSquad {
constexpr std::uint32_t Girls = 3;
constexpr std::uint32_t Level = 10; // of their cards and weapons
constexpr std::uint32_t TacticalSkills[Girls] = {1005, 1008, 1002};
constexpr std::uint32_t PassiveSkills[Girls] = {1010, 1012, 1015};
} // namespace Game::StartingSquad
