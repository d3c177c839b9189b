#pragma once
#include "engine/scene/Component.h"
#include "game/ui/widgets/AuthoredEvent.h"
#include "game/ui/widgets/input/Pointers.h"

namespace Engine {
class Image;
class RecyclingList;
class UiRect;
} // namespace Engine

// List cells whose content can be pulled out with a finger, while a short tap is still a click.
namespace Game {
// A character card, of which a copy follows the finger. Only one card is dragged at a time.
class RoleCardDrag : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    float ClickTime = 0.1f;       // seconds
    float ClickRange = 200;       // pixels
    Engine::Vec2 offset{0, -100}; // of the copy from the finger
    Engine::Ref<Engine::UiRect> CloneParent;
    ObjectPtr OriginObj; // is copied; normally the card itself
    bool HideOriginWhenDrag = true;
    bool allowDrag = true;

    AuthoredEvent<ObjectPtr> onInitDragObj; // gets the copy, at the press
    AuthoredEvent<> onClick;                // a quick, short drag is a click as well
    AuthoredEvent<int, int> onDragItem;     // gets where it was released, in the space of `CloneParent`
    AuthoredEvent<ObjectPtr, bool> onSetShow;

    static bool Draging() { return static_cast<bool>(pressedCard); }

    // Ends the drag of any card.
    static void Reset();

    void Created() override;
    void Frame() override;
    void Disabled() override;

  private:
    void OnPointerDown(PointerPtr data);
    void OnPointerUp(PointerPtr data);
    void InitDragObj();
    void WhenDragObj();
    void OverDargObj();

    static inline Engine::Ref<RoleCardDrag> pressedCard;
    HeldPointer pointer;
    float downTime = 0;     // seconds held
    bool isDragged = false; // the copy follows the finger
    bool isStill = false;   // the finger has stayed where it went down
    ObjectPtr DragObj;      // the copy

    DESCRIBE_CLASS(RoleCardDrag, (Engine::Component)) {
        MEMBERS(RoleCardDrag, ClickTime, ClickRange, offset, CloneParent, OriginObj, HideOriginWhenDrag, allowDrag,
                onInitDragObj, onClick, onDragItem, onSetShow, Reset)
        d.Property("Draging", &RoleCardDrag::Draging);
    }
};

// An item of a vertical list: a mostly vertical movement scrolls the list, any other drags the item's icon.
class GirlGiftDragItem : public Engine::Component {
  public:
    float HalfAngleDragUp = 30; // degrees off the vertical that still scroll
    float ClickTime = 0.1f;     // seconds
    Engine::Ref<Engine::Image> DragIcon;
    Engine::Ref<Engine::Image> LoopItemIcon; // the cell's own, whose sprite `DragIcon` takes
    Engine::Ref<Engine::UiRect> Container;   // the list's area
    Engine::Ref<Engine::RecyclingList> Looper;
    float IconZ = 0;

    AuthoredEvent<> onClick;
    AuthoredEvent<> onDragItem; // it was released outside the list
    AuthoredEvent<> onBeginDrag;
    AuthoredEvent<> onEndDrag;

    void Created() override;
    void Frame() override;
    void Disabled() override;

  private:
    enum class State { None, DragUp, DragItem };

    void OnPointerDown(PointerPtr data);
    void OnPointerUp(PointerPtr data);
    void OnBeginDrag(PointerPtr data);
    void OnDrag(PointerPtr data);
    void OnEndDrag(PointerPtr data);

    HeldPointer pointer;
    ScrollRelay relay;
    State state = State::None;
    float downTime = 0; // seconds held

    DESCRIBE(GirlGiftDragItem, (Engine::Component), HalfAngleDragUp, ClickTime, DragIcon, LoopItemIcon, Container,
             Looper, IconZ, onClick, onDragItem, onBeginDrag, onEndDrag)
};
} // namespace Game
