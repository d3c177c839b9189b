#pragma once
#include <cstdint>
#include <memory>
#include <vector>

namespace Game {
struct OfflineTeam;

// The squad that every player of the local servers begins with: the rows of "team.txt", of which there is at least one.
std::vector<std::shared_ptr<OfflineTeam>> StartingTeam();
constexpr std::uint32_t StartingLevel = 10; // of its cards and weapons
} // namespace Game
