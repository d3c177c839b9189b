#pragma once
#include "engine/math/Plane.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include <memory>

namespace Game {
// An entry of the list of stored furniture. A steep drag pulls the piece out of the list and drops it onto the first
// grid that it reaches; any other drag scrolls the list.
class NCafeItemDrag : public Engine::Component {
  public:
    using Chosen = Engine::Callback<void(std::uint32_t)>;
    using Pointer = std::shared_ptr<Engine::PointerData>;

    void Init(std::uint32_t guid, bool canDrag, const Chosen& onSelect, const Chosen& onClick);

    Engine::Ref<Engine::ScrollView> Scroll;
    Engine::Ref<Engine::Image> IconImage; // follows the finger
    Engine::Vec2 DragAngle; // the largest and the smallest angle between the drag and rightwards that pulls the piece

    void OnPointerDown(const Pointer& data);
    void OnPointerUp(const Pointer& data);
    void OnBeginDrag(const Pointer& data);
    void OnDrag(const Pointer& data);
    void OnEndDrag(const Pointer& data);
    bool OnPutObj(const Engine::Ray& ray); // returns true if the ray meets a grid
    void OnDragItemOutUi();
    static void SetShowOrHide(const Engine::Ref<Engine::Component>& component, bool show);

    void Started() override;

  private:
    bool HoldsPiece() const { return itemGuid != 0 && bCanDrag; }

    bool IsScrolling() const { return Scroll && (!HoldsPiece() || bDragScroll); }

    void MoveIcon(const Pointer& data);

    Engine::Ref<Engine::UiRect> IconTrans;
    Engine::Ref<Engine::UiRect> IconParent; // the list's area
    std::uint32_t itemGuid = 0;             // 0 for an empty entry
    bool bCanDrag = true;
    Engine::Vec2 downPos;
    float downTime = 0; // real time
    bool bDragScroll = false;
    bool bInvoked = false; // the piece was dropped already
    bool mDragging = false;
    Chosen onSelectItem;
    Chosen onClickItem;

    DESCRIBE(NCafeItemDrag, (Engine::Component), Init, Scroll, IconImage, DragAngle, OnPutObj, OnDragItemOutUi,
             SetShowOrHide)
};
} // namespace Game
