#pragma once
#include "engine/scene/Component.h"
#include "game/ui/widgets/AuthoredEvent.h"
#include "game/ui/widgets/input/Pointers.h"
#include <unordered_map>

namespace Engine {
class RecyclingList;
class UiRect;
} // namespace Engine

// The components from which scripts build drag and drop.
namespace Game {
// Gets the widget's object and the pointer's record, which is null when a drag is cut short.
using PointerCallback = Engine::Callback<void(Engine::Ref<Engine::SceneObject>, PointerPtr)>;

// On a draggable element. Inside a scroll view, the first movement decides whether a drag moves the element or scrolls
// the view. Every drag that it reports as begun gets exactly one end.
class DragEvent : public Engine::Component,
                  public Engine::HandlesDown,
                  public Engine::HandlesUp,
                  public Engine::HandlesBeginDrag,
                  public Engine::HandlesDrag,
                  public Engine::HandlesEndDrag {
  public:
    PointerCallback onPointerDown;
    PointerCallback onPointerUp;
    PointerCallback onClick;
    PointerCallback onBeginDrag;
    PointerCallback onDrag;
    PointerCallback onEndDrag;
    AuthoredEvent<> onClick_Audio;
    AuthoredEvent<> onBeginDrag_Audio;
    AuthoredEvent<> onDrag_Audio;
    AuthoredEvent<> onEndDrag_Audio;

    float distance = 10;           // pixels before the direction is decided
    Engine::Vec2 targetDir{-1, 0}; // the element's own axis, both ways
    float angle = 45;              // degrees off that axis that still count

    void OnPointerDown(const PointerPtr& data) override;
    void OnPointerUp(const PointerPtr& data) override;
    void OnBeginDrag(const PointerPtr& data) override;
    void OnDrag(const PointerPtr& data) override;
    void OnEndDrag(const PointerPtr& data) override;

    void Started() override;
    void FocusChanged(bool hasFocus) override;

    void Disabled() override { OnEndDrag(nullptr); }

  private:
    enum class Moves { Undecided, Element, View };

    void Decide(const PointerPtr& data);
    void BeginOwnDrag(const PointerPtr& data);

    Engine::Ref<Engine::ScrollView> scrollRect; // the nearest one above
    ScrollRelay relay;
    Engine::Vec2 beginPos;
    Moves moves = Moves::Undecided;
    bool canDrag = false; // between a drag's begin and its end

    DESCRIBE_CLASS(DragEvent, (Engine::Component)) {
        MEMBERS(DragEvent, onPointerDown, onPointerUp, onClick, onBeginDrag, onDrag, onEndDrag, onClick_Audio,
                onBeginDrag_Audio, onDrag_Audio, onEndDrag_Audio, distance, targetDir, angle, OnPointerDown,
                OnPointerUp, OnBeginDrag, OnDrag, OnEndDrag)
    }
};

// On a drop target.
class DropEvent : public Engine::Component,
                  public Engine::HandlesDrop,
                  public Engine::HandlesUp,
                  public Engine::HandlesEnter,
                  public Engine::HandlesExit {
  public:
    PointerCallback onDrop;
    PointerCallback onPointerUp;
    PointerCallback onPointerEnter;
    PointerCallback onPointerExit;

    void OnDrop(const PointerPtr& data) override { onDrop(Object(), data); }

    void OnPointerUp(const PointerPtr& data) override { onPointerUp(Object(), data); }

    void OnPointerEnter(const PointerPtr& data) override { onPointerEnter(Object(), data); }

    void OnPointerExit(const PointerPtr& data) override { onPointerExit(Object(), data); }

    DESCRIBE(DropEvent, (Engine::Component), onDrop, onPointerUp, onPointerEnter, onPointerExit, OnDrop, OnPointerUp,
             OnPointerEnter, OnPointerExit)
};

// On a list screen, for any number of its items. Ordinary drags scroll the list; one that goes on across the list moves
// a proxy picture, which can be dropped on a target. It also reports long presses.
class Dragger : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using ObjectCallback = Engine::Callback<void(ObjectPtr)>;
    using Action = Engine::Callback<void()>;

    float MinPointerTime = 0.75f; // seconds of a long press
    int MinDragCount = 10;        // drag events across the list that start an item's drag
    bool bHorizontal = true;      // the direction of items' drags

    // Hides the proxy. `pBeginDrag` gets the dragged item, `pEndDrag` the target that it was dropped on.
    void SetDragCallback(const Engine::Ref<Engine::UiRect>& drag, const ObjectCallback& pBeginDrag,
                         const ObjectCallback& pEndDrag);
    void SetLoopScrollRect(const Engine::Ref<Engine::RecyclingList>& list);

    // Of overlapping targets the first one added wins.
    void AddDragTarget(const Engine::Ref<Engine::UiRect>& target) { targets.push_back(target); }

    void ClearDragTarget() { targets.clear(); }

    // Shifts the proxy from the pointer, in pixels, until the drag ends.
    void SetDragPositionOffset(Engine::Vec2 offset) { DragRectOffset = offset; }

    void RegisterPointerEvent(const ObjectCallback& pDown, const ObjectCallback& pUp);
    void RegisterPointerEventLong(const ObjectCallback& pDown, const ObjectCallback& pUp);
    // `pEndDrag` isn't called for a drop on a target.
    void RegisterAllDragEvent(const Action& pBeginDrag, const Action& pEndDrag);
    // Attaches the dragger to an item; once, however often it is called.
    void RegisterDragEvent(const ObjectPtr& obj);

    void Frame() override;
    void Disabled() override;

  private:
    struct Press {
        ObjectPtr item;
        float seconds = 0;
        int dragCount = 0;
        bool isHeld = false;
        bool hasMoved = false;
        bool isLong = false;
        bool dragsItem = false;
    };

    void OnPointerDown(const ObjectPtr& item);
    void OnPointerUp(PointerPtr data);
    void OnBeginDrag(PointerPtr data);
    void OnDrag(PointerPtr data);
    void OnEndDrag(PointerPtr data);
    void CountDrag(Engine::Vec2 movement);
    bool IsProxyShown() const;

    std::vector<Engine::Ref<Engine::UiRect>> targets;
    Engine::Ref<Engine::UiRect> dragRect; // the proxy
    Engine::Vec2 DragRectOffset;
    Engine::Ref<Engine::ScrollView> scrollRect;
    ScrollRelay relay;
    Press press;
    std::unordered_map<ObjectPtr, Engine::Callback<void(PointerPtr)>> pressListeners; // by item

    ObjectCallback pHorizontalBeginDrag;
    ObjectCallback pHorizontalEndDrag;
    ObjectCallback pPointerDown;
    ObjectCallback pPointerUp;
    ObjectCallback pPointerDownLong;
    ObjectCallback pPointerUpLong;
    Action pAllBeginDrag;
    Action pAllEndDrag;

    DESCRIBE(Dragger, (Engine::Component), MinPointerTime, MinDragCount, bHorizontal, SetDragCallback,
             SetLoopScrollRect, AddDragTarget, ClearDragTarget, SetDragPositionOffset, RegisterPointerEvent,
             RegisterPointerEventLong, RegisterAllDragEvent, RegisterDragEvent)
};
} // namespace Game
