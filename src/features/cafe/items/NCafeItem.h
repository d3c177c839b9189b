#pragma once
#include "core/SVector2.h"
#include "engine/math/Rect.h"
#include "features/cafe/grid/CellDrag.h"
#include "game/config/records/Cafe.h"
#include <memory>
#include <optional>

namespace gsproto {
struct furniture;
}

namespace Game {
class NCafeTreeNode;
struct NCafePoolItem;

// A piece of a cafe: a floor, a wall, furniture. It stands on another piece, on a range of cells of that one's grid.
class NCafeItem {
  public:
    NCafeItem() = default;
    explicit NCafeItem(const gsproto::furniture& data);

    // Takes over what the server says, except the guid.
    void UpdateInfo(const gsproto::furniture& data);

    // For the editor's snapshots. A clone knows nothing of the server's record. Copy takes over what the piece is and
    // how it stands, but neither its scene object nor ForYuLan.
    std::shared_ptr<NCafeItem> Clone() const;
    void Copy(const NCafeItem& o);
    // Takes the piece out of its room.
    void Clear();
    // Returns true if both stand in the same way, or if there is no other piece to compare with.
    bool IsEqual(const std::shared_ptr<NCafeItem>& o) const;

    // Returns true if the piece isn't as the server has it. That lasts until Confirm is called with what was saved.
    bool IsChanged() const;
    void Confirm(const gsproto::furniture& saved);

    // Turns the piece in place, and computes the cells that it covers anew; 0 only does the latter. Nothing happens
    // while it has no scene object.
    void OnRotate(int delta);
    // Puts the first of its cells there, or as near as the surface allows. It may end one cell beyond the edge.
    void SetPos(int x, int y);
    // Returns where its scene object belongs on that of the surface.
    Engine::Vec3 CalcLocalPosition() const;
    bool IsInitRegion() const;

    // Collects a drag, in cells. Returns true if that has moved the piece, by one cell at most.
    bool AddDeltaMove(float deltaX, float deltaY);
    void ResetDeltaMove();

    std::uint32_t Id() const { return Template ? Template->Id : 0; }

    int Type() const { return Template ? Template->Type : 0; }

    std::uint32_t Guid = 0;
    std::uint32_t Parent = 0; // guid of what it stands on; 0 while it is stored
    std::uint32_t Room = 0;   // an NCafeAreaType
    std::uint32_t X = 0;      // the first cell on the surface
    std::uint32_t Y = 0;
    std::uint32_t Rotate = 0; // degrees, below 360
    int State = 0;
    bool IsNew = false;
    Engine::Rect Region;   // the cells that it covers; the maxima are the last ones
    SVector2 RegionSize;   // their number on both axes, less one
    bool ForYuLan = false; // it exists for a preview only

    std::shared_ptr<NCafePoolItem> Pool; // its scene object; null until that is loaded
    std::weak_ptr<NCafeTreeNode> Node;   // its place in the scene's tree
    std::shared_ptr<NCafeItemTemplate> Template;

  private:
    // What the server keeps of a piece, and a player can change.
    struct Placement {
        std::uint32_t parent, room, x, y, rotate;
        int state;
        bool operator==(const Placement&) const = default;
    };

    static Placement PlacementOf(const gsproto::furniture& data);

    Placement Present() const { return {Parent, Room, X, Y, Rotate, State}; }

    std::shared_ptr<NCafeItem> Surface() const; // what it stands on, or null

    CellDrag drag;
    std::optional<Placement> netdata; // as the server has it; absent while that doesn't know the piece

    DESCRIBE_CLASS(NCafeItem, ()); // in the source
};

using NCafeItemPtr = std::shared_ptr<NCafeItem>;
} // namespace Game
