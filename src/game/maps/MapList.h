#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>

namespace Game {
// The ids of level maps: 16 bits of chapter, 8 of index and 8 of difficulty.
class MapList {
  public:
    static constexpr std::uint32_t GetMapId(int chapter, int index, int diff) {
        return static_cast<std::uint32_t>(chapter) << 16 | static_cast<std::uint32_t>(index) << 8 |
               static_cast<std::uint32_t>(diff);
    }

    static void GetChapterLevelInfoByMapId(std::uint32_t mapId, int& chapter, int& index, int& diff);
    // Returns the player's stars for a map; -1 without a player or an entry.
    static int GetLevel(std::uint32_t mapId);
    // Stores the player's stars; does nothing without a player.
    static void ReflashLevelList(std::uint32_t mapId, int star);

    DESCRIBE(MapList, (), GetMapId, GetChapterLevelInfoByMapId, GetLevel, ReflashLevelList)
};
} // namespace Game
