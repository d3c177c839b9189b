/*
 * Shows a long list with a few cell objects that are given new items as the content moves. Refill
 * sizes the content for the full count, makes enough cells for the view and scrolls to an item;
 * after that each movement comes in through Moved and ShowCells. FillCells works out the first
 * visible line and gives new items just to cells whose item has changed. Hooks and messages run in
 * the middle of this and may scroll or refill the list, which the stale and showing flags take
 * care of.
 */
#include "engine/ui/RecyclingList.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"

namespace Engine {
REGISTER(RecyclingList)

Vec2 RecyclingList::Pitch() const {
    // The step from one cell to the next, spacing included.
    Vec2 size = cellSize;
    if (size == Vec2() && cell)
        if (auto rect = cell->Get<UiRect>()) size = rect->PresentSize();
    return size + spacing;
}

void RecyclingList::FitContent() {
    Vec2 pitch = Pitch();
    auto lines = static_cast<float>(Lines());
    // No spacing follows the last line: 10 lines with pitch 55 and spacing 5 take 545. An empty
    // list would come out negative without the limit.
    if (vertical)
        content->SetHeight(std::max(lines * pitch.y - spacing.y, 0.0f));
    else
        content->SetWidth(std::max(lines * pitch.x - spacing.x, 0.0f));
}

// As many as can be seen at once, and one line more.
void RecyclingList::MakeCells() {
    Vec2 pitch = Pitch(), view = View().LaidOutSize();
    float step = vertical ? pitch.y : pitch.x;
    // A view of 300 with a step of 100 gets 4 lines, as a partly scrolled one shows at both ends.
    // Whole lines are made, so the number of cells stays a multiple of `across`.
    int lines = step > 0 ? Ceil((vertical ? view.y : view.x) / step) + 1 : 0;
    auto wanted = static_cast<std::size_t>(Clamp(lines, 0, Lines()) * across);
    while (cells.size() > wanted) {
        if (cells.back().object) Scene::DestroyNow(cells.back().object);
        cells.pop_back();
    }
    while (cells.size() < wanted) cells.push_back({Scene::Copy(cell, {.parent = content->Object()})});
}

void RecyclingList::Refill(int firstItem) {
    // Comes first because Lines() divides by `across`.
    across = std::max(across, 1);
    count = std::max(count, 0);
    StopMovement();
    if (!content || !cell) return;
    // The content needs its new size before ShowItem, which scrolls by a share of it. Refresh
    // follows since cells that are kept may still show old data, even where nothing moved.
    FitContent();
    MakeCells();
    ShowItem(firstItem);
    Refresh();
}

void RecyclingList::Refresh() {
    // No item has the number -1, so FillCells takes every cell for changed.
    for (Cell& one : cells) one.item = -1;
    ShowCells();
}

void RecyclingList::ShowItem(int item) {
    if (!content || count == 0) return;
    Vec2 pitch = Pitch(), hidden = ContentArea().Size() - View().LaidOutSize();
    auto line = static_cast<float>(Clamp(item, 0, count - 1) / across);
    if (vertical)
        SetVerticalPosition(hidden.y > 0 ? 1 - line * pitch.y / hidden.y : 1);
    else
        SetHorizontalPosition(hidden.x > 0 ? line * pitch.x / hidden.x : 0);
}

Ref<SceneObject> RecyclingList::CellOf(int item) const {
    for (const Cell& one : cells)
        if (one.item == item && item >= 0) return one.object;
    return {};
}

void RecyclingList::ShowCells() {
    // A call from within a hook just leaves this mark. FillCells then breaks off and the loop
    // below starts it again, at most five times in all, so a hook that scrolls each time can't
    // hold the program here.
    isStale = true;
    if (isShowing) return; // the game's hooks scroll or refill the list
    isShowing = true;
    for (int i = 0; i < 5 && std::exchange(isStale, false); ++i) FillCells();
    isShowing = false;
}

void RecyclingList::FillCells() {
    if (cells.empty() || !content) return;
    Engine::Rect area = ContentArea();
    // How far the content's start lies beyond the view's start, from the top or from the left.
    float scrolled = vertical ? area.YMax() - View().LaidOutSize().y : -area.xMin;
    Vec2 pitch = Pitch();
    int lines = static_cast<int>(cells.size()) / across;
    int first = Clamp(Floor(scrolled / (vertical ? pitch.y : pitch.x)), 0, std::max(Lines() - lines, 0)) * across;
    for (std::size_t i = 0; i < cells.size() && !isStale; ++i) {
        int item = first + static_cast<int>(i);
        // An item keeps its cell while it is in view. With 4 cells, items 2 to 5 are in cells 2,
        // 3, 0 and 1; one line further just cell 2 changes, from item 2 to 6.
        Cell& one = cells[static_cast<std::size_t>(item) % cells.size()];
        if (!one.object || one.item == item) continue;
        // Set before the hooks run, so that CellOf finds the cell in them.
        one.item = item;
        one.object->SetActive(item < count);
        if (item < count) Fill(one, item);
    }
}

void RecyclingList::Fill(Cell& one, int item) {
    Place(one);
    // A hook may refill the list and remove this cell, so `one` isn't touched after this copy, and
    // the object is tested before each message.
    Ref<SceneObject> object = one.object;
    auto tell = [&](std::string_view message, const Value& value) {
        if (object) object->Send(message, value);
    };
    Log::Guard("list cell", [&] { beforeItem(object, item); });
    tell("ScrollCellBeforeContent", item);
    tell("ScrollCellIndex", item);
    if (static_cast<std::size_t>(item) < data.size()) tell("ScrollCellContent", data[static_cast<std::size_t>(item)]);
    tell("ScrollCellAfterContent", item);
    Log::Guard("list cell", [&] { afterItem(object, item); });
}

void RecyclingList::Place(const Cell& one) const {
    auto rect = one.object->GetOrAdd<UiRect>();
    Vec2 pitch = Pitch(), size = pitch - spacing;
    auto line = static_cast<float>(one.item / across), beside = static_cast<float>(one.item % across);
    Vec2 start = vertical ? Vec2{beside * pitch.x, -line * pitch.y} : Vec2{line * pitch.x, -beside * pitch.y};
    rect->SetAnchorMin({0, 1});
    rect->SetAnchorMax({0, 1});
    rect->SetSize(size);
    // The start is the cell's top left corner, while the position is that of its pivot.
    rect->SetAnchoredPosition(start + Vec2{size.x * rect->Pivot().x, -size.y * (1 - rect->Pivot().y)});
}
} // namespace Engine
