#pragma once
#include "engine/render/Material.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include "features/world/boards/AutoGrid.h"
#include "features/world/boards/GridSearch.h"
#include <optional>
#include <string>
#include <vector>

namespace Game {
// A cell of the activity's board.
struct GridInfo {
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    static constexpr int NoRoad = 999; // as itemId
    static constexpr int MaxItemOnRoad = 990;
    static constexpr int FirstBlockingType = 100; // as EventType
    static constexpr int FirstBarrierType = 101;

    Engine::Int2 coordinate;
    Engine::Vec3 pos; // of the centre
    int ID = 0;       // by which the scripts know the cell
    int itemId = 0;   // 0 is plain road
    bool IsCanMove = true;
    ObjectPtr obj; // of the event
    int EventID = 0;
    int EventType = 0;
    bool CanPass = false;
    bool Passed = false; // visited, or its event is over
    std::string Path;    // of the event's prefab
    Engine::Vec3 PrefabOffset;
    ObjectPtr road;                          // the marker, which changes its look when the cell is passed
    Engine::Ref<Engine::Material> freshRoad; // its look before that

    bool HasEvent() const { return EventID > 0; }

    DESCRIBE(GridInfo, (), coordinate, pos, ID, itemId, IsCanMove, obj, EventID, EventType, CanPass, Passed, Path,
             PrefabOffset, road)
};

// The map that a board shows, and what happens on it.
struct GridMapInfo : GridSearch {
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Action = Engine::Callback<void()>;
    using Cell = std::shared_ptr<GridInfo>;

    ObjectPtr map;
    Engine::Ref<AutoGrid> autoGrid;
    std::vector<std::vector<Cell>> GridArr; // [x][y]
    float GridX = 0;                        // the size of a cell
    float GridY = 0;

    ObjectPtr airship; // the player's token
    ObjectPtr Arrow;   // both mark the chosen cell
    ObjectPtr Ring;
    Engine::Int2 TeamPos; // the token's cell

    std::vector<Cell> movePath; // from the cell where the way ends back to the token's own
    int nowMoveId = 0;          // the cell of it that the token heads for
    bool IsInMove = false;
    Engine::Vec3 MoveDir;
    Action moveEndCall;        // set from the moment when scripts grant a move until it ends
    Action resetCameraEndCall; // at the end of the camera's glide

    std::optional<Engine::Int2> lastClickPoint; // the chosen cell
    int lastClickPointConsume = 0;              // what the way costs
    bool lastClickPointCanArrive = false;       // in one go
    int levelCallEventID = 0;
    Action levelCall; // of whoever asked for the move, once the token stands on that event

    DESCRIBE_CLASS(GridMapInfo, (GridSearch)) {
        using Self = GridMapInfo;
        d.Member("auto", &Self::autoGrid);
        d.Member("GridArr", &Self::GridArr, Engine::ReadOnly);
        d.Member("movePath", &Self::movePath, Engine::ReadOnly);
        MEMBERS(Self, map, GridX, GridY, airship, Arrow, Ring, TeamPos, nowMoveId, IsInMove, MoveDir, moveEndCall,
                resetCameraEndCall, lastClickPoint, lastClickPointConsume, lastClickPointCanArrive, levelCallEventID,
                levelCall)
    }
};
} // namespace Game
