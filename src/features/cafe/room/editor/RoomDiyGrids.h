#pragma once
#include "engine/render/Material.h"
#include "features/cafe/room/pieces/RoomDiyPool.h"

namespace Game {
// Shows the grids on which the selected piece can be put, and knows which cell was touched last.
class RoomDiyGridController {
  public:
    using Id = std::uint32_t;

    void OnObjectSelected(Id objId); // 0 hides all
    void HideAllGrid();
    void SetLastTouchGridInfo(Id gridId, int x, int y);
    bool CheckIsLastTouchGrid(Id gridId, int x, int y) const;

    void ForgetLastTouchGrid() { nLastGridId = 0; }

    // Of the grid on a piece; zero if that has none.
    Engine::Vec2 GetGridIndex(Id gridId, Engine::Vec3 position) const;
    Engine::Vec3 GetGridPosByIndex(Id gridId, int x, int y) const;

    void OnDestroy() { _isShow = false; }

  private:
    bool _isShow = false;
    Id nLastGridId = 0;
    int nLastGridX = 0, nLastGridY = 0;
};

// The footprint of a piece: green where it may stand, else red.
class RoomDiyHintGridController {
  public:
    using Id = std::uint32_t;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    void Init();
    void OnDestroy();

    void SetHintGrid(Id objId); // 0 for none
    void SetHintShow(bool isShown);
    void UpdateHintGridShow();
    void HideAll();

    // Returns true if a piece may stand where it is: on the surface's cells, and not on another piece or a blocked
    // cell.
    bool CheckValid(Id checkId) const; // 0 for the one with the footprint

  private:
    bool CreateHintGrid();
    void DrawHint(const ObjectPtr& hint, const DiyObjData& piece, const CellMesh::Layout& layout);
    void Park();

    Id currentHintId = 0;
    bool _hasCreateHintObj = false; // the meshes fit the current piece
    bool hintShow = true;
    ObjectPtr hintRed, hintGreen, transParent;
};
} // namespace Game
