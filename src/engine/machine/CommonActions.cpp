// Actions that every graph can use. Data names them by their classes.
#include "engine/Error.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

namespace Engine {
// {"type": "WaitSeconds", "seconds": 2, "event": "Wake"}: finishes, and sends the event if there is one.
struct WaitSeconds final : Action {
    Bindable<float> seconds = 1.0f;
    MachineEvent event;

    void OnEnter() override { begin = Time::PreciseNow(); }

    void OnUpdate() override {
        if (Time::PreciseNow() < begin + seconds.Get()) return;
        Finish();
        Send(event);
    }

  private:
    double begin = 0;
    DESCRIBE(WaitSeconds, (Action), seconds, event)
};

// {"type": "RaiseEvent", "event": "Wake", "delay": 0.5, "target": {"kind": "Object", "object": "../Boss"}}
struct RaiseEvent final : Action {
    Bindable<MachineEvent> event;
    EventTarget target;
    Bindable<float> delay;
    bool everyFrame = false;

    void OnEnter() override {
        later = delay.Get() > 0 ? SendLater(event.Get(), delay.Get(), target) : nullptr;
        if (later) return;
        if (!everyFrame) Finish();
        Send(target, event.Get());
    }

    void OnUpdate() override {
        if (later && later->pending) return;
        if (everyFrame)
            Send(target, event.Get());
        else
            Finish();
    }

  private:
    std::shared_ptr<const DelayedEvent> later;
    DESCRIBE(RaiseEvent, (Action), event, target, delay, everyFrame)
};

// {"type": "SetVariable", "variable": "count", "value": 3}
struct SetVariable final : Action {
    std::string variable;
    Bindable<Value> value;

    void OnEnter() override {
        Finish();
        if (Machine()) Machine()->Set(variable, value.Get());
    }
    DESCRIBE(SetVariable, (Action), variable, value)
};

// {"type": "CallMethod", "method": "Follow", "argument": {"variable": "girl"}}: on every component of the object
// that has it, or on the one of a class, whose answer can go to a variable.
struct CallMethod final : Action {
    Bindable<Ref<SceneObject>> object; // its own unless set
    std::string component, method;
    Bindable<Value> argument;
    std::string result;

    void OnEnter() override {
        Finish();
        const Ref<SceneObject> target = ObjectOr(object);
        const Value given = argument.Get();
        if (component.empty()) return target->Send(method, given);
        const Ref<Component> part = target->Get(component);
        if (!part) throw Error(target->Describe() + " has no " + component + ".");
        const Value answer = Invoke(*part, method, {&given, argument.IsSet() ? 1u : 0u});
        if (!result.empty()) Machine()->Set(result, answer);
    }
    DESCRIBE(CallMethod, (Action), object, component, method, argument, result)
};

// {"type": "CheckDistance", "target": {"variable": "girl"}, "distance": 1.5, "nearEvent": "Bite"}: waits until one of
// its events is due. Heights don't count.
struct CheckDistance final : Action {
    Bindable<Ref<SceneObject>> object, target; // from its own object unless set
    Bindable<float> distance = 1.0f;
    MachineEvent nearEvent, farEvent;

    void OnEnter() override { Check(); }

    void OnUpdate() override { Check(); }

  private:
    void Check() {
        const Ref<SceneObject> from = ObjectOr(object), to = target.Get();
        if (!from || !to) return;
        const Vec3 way = to->Position() - from->Position();
        const float limit = distance.Get();
        const MachineEvent& event = way.x * way.x + way.z * way.z <= limit * limit ? nearEvent : farEvent;
        if (!event) return;
        Finish();
        Send(event);
    }
    DESCRIBE(CheckDistance, (Action), object, target, distance, nearEvent, farEvent)
};

REGISTER(WaitSeconds, RaiseEvent, SetVariable, CallMethod, CheckDistance)
} // namespace Engine
