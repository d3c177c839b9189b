#pragma once
#include "engine/Object.h"
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include <memory>

namespace Engine {
class Camera;
class Component;
class Graphic;
class SceneObject;

// The kinds of events that reach UI objects. The numbers stand in data.
DEFINE_ENUM(UiEventKind, int, Enter, Exit, Down, Up, Click, Drag, Drop, Scroll, UpdateSelected, Select, Deselect, Move,
            PossibleDrag, BeginDrag, EndDrag, Submit, Cancel)

// What an event tells. Handlers are also called by hand, and then perhaps with an empty record or null.
struct UiEventData {
    virtual ~UiEventData() = default;
    DESCRIBE(UiEventData, ())
};

struct AxisEventData final : UiEventData {
    Vec2 axis;
    DESCRIBE(AxisEventData, (UiEventData), axis)
};

// What lies under a point of the screen.
struct UiHit {
    Ref<SceneObject> object;
    Ref<Engine::Graphic> graphic;
    Ref<Engine::Camera> camera; // null on an overlay canvas
    DESCRIBE(UiHit, (), object, graphic, camera)
};

// A finger or the mouse, from press to release. It is updated in place, so whoever keeps it can read it in every frame.
struct PointerData final : UiEventData {
    Vec2 position, pressPosition; // in pixels
    Vec2 movement;                // since the last event
    Vec2 scroll;
    int pointer = -1; // the finger's number; -1 is the mouse
    int button = 0;
    Ref<Camera> camera; // of the press
    Ref<SceneObject> pressed, entered, dragged;
    UiHit hit, pressHit;
    bool isDragging = false;
    float reach = 0; // how far it has been from the press

    DESCRIBE(PointerData, (UiEventData), position, pressPosition, movement, scroll, pointer, button, camera, pressed,
             entered, dragged, hit, pressHit, isDragging, reach)
};

// Each kind has a class that components derive from to get its events: "class Knob : public UiPart, public HandlesDrag"
// overrides OnDrag.
#define ENGINE_UI_EVENTS(EVENT)                                                                                        \
    EVENT(Enter, OnPointerEnter, PointerData)                                                                          \
    EVENT(Exit, OnPointerExit, PointerData)                                                                            \
    EVENT(Down, OnPointerDown, PointerData)                                                                            \
    EVENT(Up, OnPointerUp, PointerData)                                                                                \
    EVENT(Click, OnPointerClick, PointerData)                                                                          \
    EVENT(Drag, OnDrag, PointerData)                                                                                   \
    EVENT(Drop, OnDrop, PointerData)                                                                                   \
    EVENT(Scroll, OnScroll, PointerData)                                                                               \
    EVENT(UpdateSelected, OnUpdateSelected, UiEventData)                                                               \
    EVENT(Select, OnSelect, UiEventData)                                                                               \
    EVENT(Deselect, OnDeselect, UiEventData)                                                                           \
    EVENT(Move, OnMove, AxisEventData)                                                                                 \
    EVENT(PossibleDrag, OnPossibleDrag, PointerData)                                                                   \
    EVENT(BeginDrag, OnBeginDrag, PointerData)                                                                         \
    EVENT(EndDrag, OnEndDrag, PointerData)                                                                             \
    EVENT(Submit, OnSubmit, UiEventData)                                                                               \
    EVENT(Cancel, OnCancel, UiEventData)

#define ENGINE_UI_HANDLER(Kind, function, Data)                                                                        \
    struct Handles##Kind {                                                                                             \
        virtual ~Handles##Kind() = default;                                                                            \
        virtual void function(const std::shared_ptr<Data>& data) = 0;                                                  \
    };
ENGINE_UI_EVENTS(ENGINE_UI_HANDLER)
#undef ENGINE_UI_HANDLER

// Sending by code. Handlers run inside the call. All of them run, then the first error goes on to the caller.
class UiEvents {
  public:
    // To an object's own handlers; returns whether there is any. A destroyed object is an error.
    static bool Send(const Ref<SceneObject>& object, UiEventKind kind, const std::shared_ptr<UiEventData>& data = {});
    // To the nearest object that handles the kind, from this one upwards; returns which one, or null.
    static Ref<SceneObject> SendUp(const Ref<SceneObject>& object, UiEventKind kind,
                                   const std::shared_ptr<UiEventData>& data = {});
    static Ref<SceneObject> HandlerOf(const Ref<SceneObject>& object, UiEventKind kind);
    static bool Handles(Component& component, UiEventKind kind); // whether it could; it may be disabled

  private:
    DESCRIBE_CLASS(UiEvents, ()) {
        d.Member("Send", &UiEvents::Send, Defaults(std::shared_ptr<UiEventData>()));
        d.Member("SendUp", &UiEvents::SendUp, Defaults(std::shared_ptr<UiEventData>()));
        MEMBERS(UiEvents, HandlerOf)
    }
};
} // namespace Engine
