/*
 * Hands events to the components of scene objects through a table with one function for each kind.
 * That function finds by a cast whether a component handles the kind, and calls it only if given
 * data. Handles and HandlerOf use it just to ask, Send to call, and SendUp asks first and then
 * sends.
 */
#include "engine/ui/UiEvents.h"
#include "engine/Error.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/ui/Graphic.h"
#include <exception>

namespace Engine {
REGISTER(UiEventData, AxisEventData, UiHit, PointerData, UiEvents)

namespace {
// Calls the component when it handles the kind; without `data`, it only answers that.
using Deliver = bool (*)(Component&, const std::shared_ptr<UiEventData>* data);

template <class Handler, class Data, void (Handler::*function)(const std::shared_ptr<Data>&)>
bool DeliverTo(Component& component, const std::shared_ptr<UiEventData>* data) {
    auto* handler = dynamic_cast<Handler*>(&component);
    // Send passes the address of its pointer, so even an empty record leads to a call. The handler
    // gets null if the record is empty or of another type.
    if (handler && data) (handler->*function)(std::dynamic_pointer_cast<Data>(*data));
    return handler;
}

// The kind's number is the index here, so ENGINE_UI_EVENTS must keep the order of UiEventKind.
constexpr Deliver Kinds[] = {
#define ENGINE_UI_DELIVER(Kind, function, Data) &DeliverTo<Handles##Kind, Data, &Handles##Kind::function>,
    ENGINE_UI_EVENTS(ENGINE_UI_DELIVER)
#undef ENGINE_UI_DELIVER
};

Deliver DeliverOf(UiEventKind kind) {
    // A negative kind becomes a huge number and is refused too.
    auto number = static_cast<std::size_t>(kind);
    if (number >= std::size(Kinds)) throw Error("There is no event of kind " + std::to_string(number) + ".");
    return Kinds[number];
}
} // namespace

bool UiEvents::Handles(Component& component, UiEventKind kind) { return DeliverOf(kind)(component, nullptr); }

bool UiEvents::Send(const Ref<SceneObject>& object, UiEventKind kind, const std::shared_ptr<UiEventData>& data) {
    Deliver deliver = DeliverOf(kind);
    bool isHandled = false;
    std::exception_ptr first;
    for (auto& component : object->Components()) {
        if (!component || !component->IsActive()) continue; // those before it may have changed it
        try {
            isHandled |= deliver(*component, &data);
        } catch (...) {
            isHandled = true;
            if (!first) first = std::current_exception();
        }
    }
    if (first) std::rethrow_exception(first);
    return isHandled;
}

Ref<SceneObject> UiEvents::HandlerOf(const Ref<SceneObject>& from, UiEventKind kind) {
    Deliver deliver = DeliverOf(kind);
    // The search starts with the object itself and passes over inactive components.
    for (Ref<SceneObject> object = from; object; object = object->Parent())
        for (auto& component : object->Components())
            if (component->IsActive() && deliver(*component, nullptr)) return object;
    return {};
}

Ref<SceneObject> UiEvents::SendUp(const Ref<SceneObject>& object, UiEventKind kind,
                                  const std::shared_ptr<UiEventData>& data) {
    if (!object) throw MissingReference("An event was sent to no object.");
    // The receiver is settled before any handler runs.
    auto handler = HandlerOf(object, kind);
    if (handler) Send(handler, kind, data);
    return handler;
}
} // namespace Engine
