#pragma once
#include "engine/routine/Callback.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiRect.h"
#include "game/ui/widgets/input/Pointers.h"
#include <deque>

// A long list shown with a few cells, which slide up and down along an arc. A cell that leaves the band between
// `BeginY` and `EndY` comes back at the other end with the next item.
class ArchingScroll : public Engine::Component,
                      public Engine::HandlesBeginDrag,
                      public Engine::HandlesDrag,
                      public Engine::HandlesEndDrag {
  public:
    Engine::Ref<Engine::SceneObject> PrefabSource; // the cells are copies of it, and stand beside it
    float ArchingCircleR = 1;
    float deltaChangeY = 0.3f; // for each pixel of a drag
    float BeginY = 0;
    float EndY = 0;
    Engine::Vec2 CellSize; // only its height counts
    std::vector<Engine::Value> listToFill;

    Engine::Callback<void(Engine::Ref<Engine::SceneObject> cell, Engine::Value item)> onItemUpdateData;
    Engine::Callback<void()> onRefillEnd;
    Engine::Callback<void()> onUpdate;              // in every frame of a drag, and after SetShowCellId
    Engine::Callback<void(float seconds)> UIUpdate; // in every frame

    // Makes the cells anew and shows the first items.
    void RefillCells();
    // Scrolls so that an item is in view.
    void SetShowCellId(int showID);
    // Each takes the item or the height of the first cell (`isBegin`) or of the last one; the others follow.
    void ChangeInfo(int nowId, bool isBegin);
    void ChangePos(float nowY, bool isBegin);
    float GetXByY(float y) const;

    void OnBeginDrag(const Game::PointerPtr&) override { IsInDrag = !cells.empty(); }

    void OnDrag(const Game::PointerPtr& data) override;

    void OnEndDrag(const Game::PointerPtr&) override { IsInDrag = false; }

    void Frame() override;

    void Disabled() override { IsInDrag = false; }

  private:
    void MakeCells();
    void Fill(int place) const;
    void DragUp(float step);
    void DragDown(float step);

    int CellCount() const { return static_cast<int>(cells.size()); }

    int ItemCount() const { return static_cast<int>(listToFill.size()); }

    float LastY() const { return firstY - CellSize.y * (CellCount() - 1); }

    bool ShowsLastItem() const { return firstId + CellCount() >= ItemCount(); }

    std::deque<Engine::Ref<Engine::UiRect>> cells; // from the top
    // The item and the height of the first cell.
    int firstId = 0;
    float firstY = 0;
    bool IsInDrag = false;

    DESCRIBE_CLASS(ArchingScroll, (Engine::Component)) {
        MEMBERS(ArchingScroll, PrefabSource, ArchingCircleR, deltaChangeY, BeginY, EndY, CellSize, listToFill,
                onItemUpdateData, onRefillEnd, onUpdate, UIUpdate)
        MEMBERS(ArchingScroll, RefillCells, SetShowCellId, ChangeInfo, ChangePos, GetXByY)
    }
};
