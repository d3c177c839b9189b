#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <string>
#include <vector>

namespace Game {
// The file NCafe/Configure.json. Items are told by their type, which for fixed and default items is also their id and
// guid. Ranges of cells are written as [xMin, yMin, xMax, yMax].
struct NCafeJsonConfigure {
    template <class Value>
    using Map = Engine::OrderedMap<std::uint32_t, Value>;
    using Types = std::vector<int>;
    using Ids = std::vector<std::uint32_t>;
    using CellRanges = std::vector<std::vector<int>>;

    Ids SystemItems;                   // that belong to the scene: the root 1, the rooms' floors and walls
    Ids DefaultItems;                  // that stand in every cafe until the player replaces them
    Ids NoRoomItems;                   // system items that are in no room
    std::uint32_t MinNormalItemId = 0; // of the items that a player can own

    float CellWidth = 0; // metres
    float CellHeight = 0;
    Engine::OrderedMap<std::string, Engine::OrderedMap<std::string, std::vector<std::string>>> GridMaterial;
    float GridOffsetCarpetY = 0;   // metres from the floor up to grids that show above the carpets
    float GridOffsetFloorY = 0;    // … below them
    Map<CellRanges> DicBlocks;     // by the guid of a fixed item: cells on which nothing can stand
    Map<CellRanges> DicPathBlocks; // by the guid of a floor: cells to which nobody is sent

    Ids FloorTypeId;
    std::uint32_t CarpetTypeId = 0;
    Ids WallTypeIds; // four for each room: the cafe, the rest room, the dormitory
    Types DoorWindow;
    Types FirstWallType;  // the wallpaper that the others take over
    Map<Types> WallTypes; // by room: all wallpapers
    int OutDoorScene = 0; // the views outside
    int OutDoorLight = 0; // the suns
    Types TrainItems;     // the n-th one serves the training positions from 10 n on
    Types ItemBothSide;   // lists show them in every room

    std::uint32_t CafeFloor = 0; // guids
    std::uint32_t RestFloor = 0;
    std::uint32_t DormFloor = 0;
    std::uint32_t CafeBatai = 0; // the bar counter, which hides along with the first wall
    std::uint32_t CafeBataiqiang = 0;

    float GirlScale = 0;
    std::vector<int> GirlEventCD; // seconds between two events of a girl
    int GirlEventProb = 0;
    std::string ThemeDefaultIcon;
    std::vector<int> UnlockBossChapter; // what Player's level query takes

    DESCRIBE_CLASS(NCafeJsonConfigure, ()) {
        MEMBERS(NCafeJsonConfigure, SystemItems, DefaultItems, NoRoomItems, MinNormalItemId, CellWidth, CellHeight,
                GridMaterial, GridOffsetCarpetY, GridOffsetFloorY, DicBlocks, DicPathBlocks, FloorTypeId, CarpetTypeId,
                WallTypeIds, DoorWindow, FirstWallType, WallTypes, OutDoorScene, OutDoorLight, TrainItems, ItemBothSide)
        MEMBERS(NCafeJsonConfigure, CafeFloor, RestFloor, DormFloor, CafeBatai, CafeBataiqiang, GirlScale, GirlEventCD,
                GirlEventProb, ThemeDefaultIcon, UnlockBossChapter)
    }
};
} // namespace Game
