#pragma once
#include <cstdint>

namespace Game {
// The maps of the game.
class MapList {
  public:
    static constexpr std::uint32_t GetMapId(int chapter, int index, int diff) {
        return static_cast<std::uint32_t>(chapter) << 16 | static_cast<std::uint32_t>(index) << 8 |
               static_cast<std::uint32_t>(diff);
    }
};
} // namespace Game
