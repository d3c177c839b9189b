/*
 * Scrolls a long list with a small set of recycled cells. The state is firstId and firstY: cell i
 * shows item firstId + i and stands i cell heights below firstY, with its x taken from the arc.
 * RefillCells must run before dragging or jumping has any effect; drags then move all cells and
 * carry those that leave the band to the other end, where they are filled anew.
 */
#include "game/ui/widgets/lists/ArchingScroll.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

REGISTER(ArchingScroll)

using namespace Engine;

constexpr int SpareCells = 2;      // beyond those that fill the band
constexpr float SlackShare = 0.2f; // of the radius: how far an end of the list can be dragged into the band

// A radius of 500 and a height of 300 give 400. Heights outside the circle give 0, which avoids
// the root of a negative number.
float ArchingScroll::GetXByY(float y) const {
    return std::abs(y) > ArchingCircleR ? 0 : std::sqrt(ArchingCircleR * ArchingCircleR - y * y);
}

void ArchingScroll::MakeCells() {
    for (const Ref<UiRect>& cell : std::exchange(cells, {}))
        if (cell) Scene::Destroy(cell->Object());
    if (!PrefabSource || CellSize.y <= 0) return;

    // A band of 600 with cells of 100 takes 6 + 2 = 8 cells, or fewer if the list is shorter.
    const float wanted = std::ceil(std::abs(BeginY - EndY) / CellSize.y) + SpareCells;
    while (CellCount() < wanted && CellCount() < ItemCount()) {
        const Ref<SceneObject> cell = Scene::Copy(PrefabSource, {.parent = PrefabSource->Parent()});
        cell->SetActive(true);
        cells.push_back(cell->GetOrAdd<UiRect>());
    }
}

void ArchingScroll::RefillCells() {
    MakeCells();
    ChangeInfo(0, /*isBegin=*/true);
    ChangePos(BeginY, /*isBegin=*/true);
    onRefillEnd();
}

void ArchingScroll::Fill(int place) const {
    const int id = firstId + place;
    // A place outside the list keeps its former content.
    if (id >= 0 && id < ItemCount()) onItemUpdateData(cells[place]->Object(), listToFill[id]);
}

void ArchingScroll::ChangeInfo(int nowId, bool isBegin) {
    // With 8 cells, ending at item 19 makes item 12 the first.
    firstId = isBegin ? nowId : nowId - (CellCount() - 1);
    for (int i = 0; i < CellCount(); ++i) Fill(isBegin ? i : CellCount() - 1 - i);
}

void ArchingScroll::ChangePos(float nowY, bool isBegin) {
    firstY = isBegin ? nowY : nowY + CellSize.y * (CellCount() - 1);
    for (int i = 0; i < CellCount(); ++i) {
        const float y = firstY - CellSize.y * i;
        cells[i]->SetAnchoredPosition({GetXByY(y), y});
    }
}

void ArchingScroll::SetShowCellId(int showID) {
    const int hidden = ItemCount() - CellCount();
    if (cells.empty() || hidden <= 0 || showID < 0 || showID >= ItemCount()) return;

    // With 20 items and 8 cells, 12 are hidden. Items from 15 on show the end of the list; item 14
    // makes item 9 the first and so stands in the sixth cell.
    if (showID > hidden + SpareCells) {
        ChangeInfo(ItemCount() - 1, /*isBegin=*/false);
        ChangePos(EndY + CellSize.y, /*isBegin=*/false);
    } else {
        const int nowId = std::max(showID - CellCount() + SpareCells + 1, 0);
        ChangeInfo(std::min(nowId, hidden - 1), /*isBegin=*/true);
        ChangePos(nowId < hidden ? BeginY : BeginY + CellSize.y, /*isBegin=*/true);
    }
    onUpdate();
}

void ArchingScroll::OnDrag(const Game::PointerPtr& data) {
    if (!data || cells.empty() || CellSize.y <= 0) return;
    const float step = data->movement.y * deltaChangeY;
    if (data->movement.y > 0)
        DragUp(step);
    else
        DragDown(step);
}

void ArchingScroll::DragUp(float step) {
    // At the end of the list, the last cell may rise above EndY by a fifth of the radius before
    // further drags are ignored.
    if (ShowsLastItem() && LastY() - EndY > SlackShare * ArchingCircleR) return;
    ChangePos(firstY + step, /*isBegin=*/true);

    // A long step can push out several cells. Raising firstId and lowering firstY together leaves
    // the other cells in place, so only the moved one needs filling.
    while (CellCount() > 1 && firstY > BeginY + CellSize.y && !ShowsLastItem()) {
        std::ranges::rotate(cells, cells.begin() + 1);
        ++firstId;
        ChangePos(firstY - CellSize.y, /*isBegin=*/true);
        Fill(CellCount() - 1);
    }
}

void ArchingScroll::DragDown(float step) {
    if (firstId <= 0 && BeginY - firstY > SlackShare * ArchingCircleR) return;
    ChangePos(firstY + step, /*isBegin=*/true);

    // The mirror of DragUp: the last cell goes to the top, until the first item is reached.
    while (CellCount() > 1 && LastY() < EndY - CellSize.y && firstId > 0) {
        std::ranges::rotate(cells, cells.end() - 1);
        --firstId;
        ChangePos(firstY + CellSize.y, /*isBegin=*/true);
        Fill(0);
    }
}

void ArchingScroll::Frame() {
    if (cells.empty()) return;
    if (IsInDrag) onUpdate();
    UIUpdate(Time::Delta());
}
