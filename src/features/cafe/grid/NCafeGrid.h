#pragma once
#include "features/cafe/grid/CellGrid.h"
#include <memory>

namespace Game {
class NCafeItem;

// The grid of a piece of the cafe.
class NCafeGrid : public CellGrid {
  public:
    NCafeGrid() = default;
    explicit NCafeGrid(const CellGrid& cells); // their renderer stops receiving shadows

    // For a floor: places the grid so that it shows for the selected item, above the carpets or just below one.
    void UpdatePosition(const std::shared_ptr<NCafeItem>& item, const std::shared_ptr<NCafeItem>& my) const;

    DESCRIBE_CLASS(NCafeGrid, ()) {
        MEMBERS(NCafeGrid, Mesh, Start, Size, Cell, Height, isVertical, GridLocalPos, GetGridPos, GridWorldPos,
                GetGridIndex, GetNearestGridIndex, CheckOutOfRange, SetActive)
    }
};
} // namespace Game
