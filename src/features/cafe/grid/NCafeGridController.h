#pragma once
#include "engine/math/Vec.h"
#include "features/cafe/frame/NCafeController.h"

namespace Game {
class NCafeGrid;

// Shows the grids on which the selected item can stand, and knows the cell that was touched last.
class NCafeGridController : public NCafeController {
  public:
    // Shows the grids of all that can carry an item; 0 only hides the present ones.
    void OnObjectSelected(std::uint32_t guid);
    void HideAllGrid();

    void SetLastTouchGridInfo(std::uint32_t guid, int x, int y);
    bool CheckIsLastTouchGrid(std::uint32_t guid, int x, int y) const;

    // The next touch counts as a new one, wherever it is.
    void ForgetLastTouchGrid() { SetLastTouchGridInfo(0, 0, 0); }

    // On the grid of an item; zero if there is none.
    Engine::Vec2 GetGridIndex(std::uint32_t guid, Engine::Vec3 pos) const;
    Engine::Vec3 GetGridPosByIndex(std::uint32_t guid, int x, int y) const;

  private:
    static const NCafeGrid* GridOf(std::uint32_t guid);

    bool bShow = false; // some grids are shown
    std::uint32_t lastGridGuid = 0;
    int lastGridX = 0;
    int lastGridY = 0;

    DESCRIBE(NCafeGridController, (NCafeController), OnObjectSelected, HideAllGrid, SetLastTouchGridInfo,
             CheckIsLastTouchGrid, GetGridIndex, GetGridPosByIndex)
};
} // namespace Game
