#pragma once
#include <string_view>
#include <vector>

namespace Game {
// The route that a player edits: a chain of neighbouring cells, which begins where the club may fight.
class ClubWayPoints {
  public:
    std::vector<int> cells;

    // Removes the cell if it is the last one, else appends it. Returns the text key of the reason if it can't be done,
    // or an empty string. A `maxCount` of 0 or less is no limit.
    std::string_view Edit(int cell, int maxCount);
};
} // namespace Game
