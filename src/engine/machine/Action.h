#pragma once
#include "engine/machine/Bindable.h"
#include <memory>
#include <string>
#include <string_view>

namespace Engine {
class Collider;
class MachineState;
class SceneObject;
class StateMachine;

// An event as authored data names it. An empty one is unset, and sending it does nothing.
struct MachineEvent {
    std::string name;
    MachineEvent() = default;

    MachineEvent(std::string eventName) : name(std::move(eventName)) {}

    MachineEvent(const char* eventName) : name(eventName) {}

    operator std::string_view() const { return name; }

    explicit operator bool() const { return !name.empty(); }

    bool operator==(const MachineEvent&) const = default;
    DESCRIBE(MachineEvent, (), name)
};

// Self: the sender's own machine. Object: all machines of an object. ObjectMachine: that of a name on an object.
// Machine: a given one. All: every living one. Host: the nearest one on the objects above the sender's. SubMachines:
// all on the objects below it.
DEFINE_ENUM(TargetKind, int, Self, Object, ObjectMachine, Machine, All, Host, SubMachines)

struct EventTarget {
    TargetKind kind = TargetKind::Self;
    Bindable<Ref<SceneObject>> object; // the sender's own one unless set
    std::string name;
    Ref<StateMachine> machine;
    DESCRIBE(EventTarget, (), kind, object, name, machine)
};

// An event that its sender's machine delivers later.
struct DelayedEvent {
    EventTarget target;
    std::string event;
    double due; // game time
    bool pending = true;
};

enum class Contact { Began, Lasts, Ended };

// What a state does: a described class, whose fields the graph's data sets. It is made once with its machine and keeps
// its fields from one entry to the next.
//
//     struct Roar : Engine::Action {
//         Engine::Bindable<float> seconds = 1.0f;
//         void OnEnter() override { … }
//         DESCRIBE(Roar, (Engine::Action), seconds)
//     };
//     REGISTER(Roar)
//
// Every hook is optional. Without a machine they can still be called; finishing and sending then do nothing.
class Action : public Object {
  public:
    virtual void Reset() {} // to default values; called before data is read

    virtual void OnCreate() {} // once, with the machine

    virtual void OnEnter() {} // once for each entry of the state, in the order of its list

    virtual void OnUpdate() {} // these in every frame, until finished

    virtual void OnLateUpdate() {}

    virtual void OnFixedUpdate() {} // in physics steps, for actions that set `wantsSteps`

    virtual void OnGui() {} // in the immediate GUI pass

    virtual void OnContact(Contact phase, Collider&) {} // for those that set `wantsContacts`, also while disabled

    virtual void OnExit() {} // whenever the state is left, finished or not

    // Ends the frame and step hooks; the exit hook still comes. Does nothing when the action isn't running.
    void Finish();
    void Send(std::string_view event); // to its own machine
    void Send(const EventTarget& target, std::string_view event);
    std::shared_ptr<const DelayedEvent> SendLater(std::string_view event, float seconds,
                                                  const EventTarget& target = {});

    bool IsEnabled() const { return enabled; }

    void SetEnabled(bool value) { enabled = value; }

    bool IsActive() const { return progress == Progress::Running; } // entered and not finished

    bool IsFinished() const { return progress == Progress::Finished; }

    const Ref<StateMachine>& Machine() const { return machine; }

    const Ref<MachineState>& State() const { return state; }

    Ref<SceneObject> Object() const; // the machine's, or null
    // "The owner or a given object": the machine's own one unless set.
    Ref<SceneObject> ObjectOr(const Bindable<Ref<SceneObject>>& given) const;
    std::string Describe() const override;

  protected:
    bool wantsSteps = false, wantsContacts = false; // set them in the constructor or in OnCreate

  private:
    friend class StateMachine;
    enum class Progress : std::uint8_t { Idle, Running, Finished };
    Progress progress = Progress::Idle;
    bool enabled = true;
    Ref<StateMachine> machine;
    Ref<MachineState> state;

    DESCRIBE_CLASS(Action, (::Engine::Object)) {
        d.Property("enabled", &Action::IsEnabled, &Action::SetEnabled);
        d.Property("object", &Action::Object);
        MEMBERS(Action, Finish, IsActive, IsFinished)
        d.Member("Send", Overload<void(std::string_view)>(&Action::Send));
    }
};
} // namespace Engine
