#pragma once
#include "engine/ui/RecyclingList.h"
#include "game/ui/widgets/AuthoredEvent.h"
#include "game/ui/widgets/input/Pointers.h"

namespace Game {
// On an item of a list: tells holding it (a push) from a click and from a drag, which still scrolls the list. Without
// `Scroll` or `LoopScroll` at its creation it does nothing.
class ScrollItemPushEvent : public Engine::Component {
  public:
    Engine::Ref<Engine::ScrollView> Scroll;
    Engine::Ref<Engine::ScrollView> Scroll2;
    Engine::Ref<Engine::RecyclingList> LoopScroll;
    float PushEventTime = 0.08f; // seconds of holding still before a push starts
    float ClickTime = 0.1f;      // the longest hold that is a click
    float DistanceToBeDrag = 10; // pixels
    AuthoredEvent<bool> onPush;  // true when it starts, false when it ends
    AuthoredEvent<> onClick;

    void Created() override;
    void Frame() override;
    void Disabled() override;

  private:
    void OnPress(PointerPtr data);
    void OnRelease(PointerPtr data);
    void OnDrag(PointerPtr data);
    void EndPush();

    HeldPointer pointer;
    ScrollRelay relay;
    bool bIsPushed = false;
    bool bIsDrag = false;
    float downTime = 0; // seconds held near the place of the press

    DESCRIBE(ScrollItemPushEvent, (Engine::Component), Scroll, Scroll2, LoopScroll, PushEventTime, ClickTime,
             DistanceToBeDrag, onPush, onClick)
};

// Slants a list: shifts the child "Content" of every item sideways, by the item's height in the list.
class ScrollItemLean : public Engine::Component {
  public:
    Engine::Ref<Engine::UiRect> ScrollGrid;
    float XOffset = 0; // the shift for each `YItemDelta` of height
    float YItemDelta = 0;
    float YFirstItem = 0;     // the height without a shift
    float SelectOffset = -10; // the selected item's extra shift

    void SetSelect(const Engine::Ref<Engine::UiRect>& item) { selectRt = item; }

    void LateFrame() override;

  private:
    Engine::Ref<Engine::UiRect> selectRt;

    DESCRIBE(ScrollItemLean, (Engine::Component), ScrollGrid, XOffset, YItemDelta, YFirstItem, SelectOffset, SetSelect)
};
} // namespace Game

// On the cell of a recycling list: hands the list's messages on to callbacks.
class LoopScrollCallback : public Engine::Component {
  public:
    using IndexCallback = Engine::Callback<void(int index, Engine::Ref<Engine::SceneObject> cell)>;

    IndexCallback OnItemUpdateIndex;
    IndexCallback OnItemBeforeUpdate;
    IndexCallback OnItemAfterUpdate;
    Engine::Callback<void(Engine::Ref<Engine::SceneObject> cell, Engine::Value data)> OnItemUpdateData;

    // Names the cell as DelayShowNew expects it.
    void ChangeName(int index) const { Object()->SetName("Item" + std::to_string(index)); }

  private:
    void ScrollCellBeforeContent(int index) const { OnItemBeforeUpdate(index, Object()); }

    void ScrollCellIndex(int index) const { OnItemUpdateIndex(index, Object()); }

    void ScrollCellContent(const Engine::Value& data) const { OnItemUpdateData(Object(), data); }

    void ScrollCellAfterContent(int index) const { OnItemAfterUpdate(index, Object()); }

    DESCRIBE(LoopScrollCallback, (Engine::Component), OnItemUpdateIndex, OnItemBeforeUpdate, OnItemAfterUpdate,
             OnItemUpdateData, ChangeName, ScrollCellBeforeContent, ScrollCellIndex, ScrollCellContent,
             ScrollCellAfterContent)
};
