#pragma once
#include "engine/ui/ScrollView.h"

namespace Engine {
// A long list shown with a few cell objects, copies of `cell` below the content. The components of a cell get the
// messages "ScrollCellBeforeContent", "ScrollCellIndex" and "ScrollCellAfterContent" with the item's index, and
// "ScrollCellContent" with its data where there is any.
class RecyclingList : public ScrollView {
  public:
    Ref<SceneObject> cell;
    Vec2 cellSize; // zero takes the cell's own
    Vec2 spacing;
    int across =
        1; // cells beside each other; the list runs downwards, or to the right when it doesn't scroll vertically
    int count = 0;
    std::vector<Value> data; // by item, or empty

    // Run before and after a cell gets a new item.
    using Hook = Callback<void(Ref<SceneObject> cell, int item)>;

    void SetBeforeItem(Hook hook) { beforeItem = std::move(hook); }

    void SetAfterItem(Hook hook) { afterItem = std::move(hook); }

    void Refill(int firstItem = 0);          // after changes to the fields above; all cells get their items anew
    void Refresh();                          // the same where it stands
    void ShowItem(int item);                 // scrolls until it is the first one in view, as far as the end allows
    Ref<SceneObject> CellOf(int item) const; // null while it isn't shown

  protected:
    void Moved() override { ShowCells(); }

  private:
    struct Cell {
        Ref<SceneObject> object;
        int item = -1;
    };

    Vec2 Pitch() const;

    int Lines() const { return (count + across - 1) / across; }

    void FitContent();
    void MakeCells();
    void ShowCells();
    void FillCells();
    void Fill(Cell& one, int item);
    void Place(const Cell& one) const;

    std::vector<Cell> cells; // item i is in cell i modulo their number
    Hook beforeItem, afterItem;
    bool isShowing = false, isStale = false;

    DESCRIBE_CLASS(RecyclingList, (ScrollView)) {
        MEMBERS(RecyclingList, cell, cellSize, spacing, across, count, Refresh, ShowItem, CellOf, SetBeforeItem,
                SetAfterItem)
        d.Member("data", &RecyclingList::data, NotSaved);
        d.Member("Refill", &RecyclingList::Refill, Defaults(0));
    }
};
} // namespace Engine
