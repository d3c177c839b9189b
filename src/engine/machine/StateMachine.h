#pragma once
#include "engine/machine/MachineGraph.h"
#include "engine/scene/Component.h"
#include <vector>

namespace Engine {
struct MachineTransition {
    std::string event;
    Ref<MachineState> target; // or null
};

class MachineState final : public Object {
  public:
    const std::string& Name() const { return name; }

    int Index() const { return index; } // its place in the machine, the same on every peer

    const std::vector<Ref<Action>>& Actions() const { return actions; }

    const std::vector<MachineTransition>& Transitions() const { return transitions; }

    std::vector<Ref<Action>> ActiveActions() const; // entered and not finished
    Ref<Action> ActiveAction() const;               // the first of them, or null

    const Ref<StateMachine>& Machine() const { return machine; }

    std::string Describe() const override { return "state \"" + name + "\""; }

  private:
    friend class StateMachine;
    friend class MachineBuilder;
    std::string name;
    int index = 0;
    std::vector<Ref<Action>> actions;
    std::vector<MachineTransition> transitions;
    Ref<StateMachine> machine;
    DESCRIBE(MachineState, (Object), Name, Index, Actions, ActiveActions, ActiveAction)
};

// Runs a graph on a scene object. The start state is active from the creation on; its actions are entered before the
// first frame, event or switch. A disabled machine runs nothing and takes no events.
//
// From outside, events and switches have run all their exit and entry hooks when the call returns. Within a hook of the
// same machine they wait until that hook has returned, then act in order. Events that an exit hook sends to its own
// machine are dropped.
class StateMachine : public Component {
  public:
    ~StateMachine() override { Discard(); }

    static constexpr std::string_view Finished = "finished"; // raised in the frame after all actions have finished

    const Ref<MachineGraph>& Graph() const { return graph; }

    void SetGraph(const Ref<MachineGraph>& value);

    std::string Name() const { return graph ? graph->Name() : ""; }

    const std::vector<Ref<MachineState>>& States();
    Ref<MachineState> State(std::string_view name); // the first of that name, or null
    Ref<MachineState> State(int index);             // throws outside the list
    Ref<MachineState> ActiveState();                // or null
    std::string ActiveName();
    const std::vector<MachineTransition>& Transitions(); // those for the whole machine

    void Send(std::string_view event);
    void Send(const EventTarget& target, std::string_view event);
    // Delivered by this machine's update after the delay, whatever the sender does meanwhile.
    std::shared_ptr<const DelayedEvent> SendLater(std::string_view event, float seconds,
                                                  const EventTarget& target = {});
    void Switch(const Ref<MachineState>& state); // throws when the state isn't this machine's
    void Restart();                              // back to the start state; forgets what was sent and not delivered

    Value Get(std::string_view variable); // both throw when there is none
    void Set(std::string_view variable, const Value& value);
    std::shared_ptr<MachineVariable> Variable(std::string_view name); // or null
    void ResetVariables();                                            // to the graph's values

    static std::vector<Ref<StateMachine>> All(); // that live, disabled ones too, in order of creation
    static void SendAll(std::string_view event);
    static void RunGui(); // for the immediate GUI pass

    void Created() override;
    void Destroyed() override;
    void PhysicsStep() override;
    void LateFrame() override;

    void ContactBegan(Collider& other) override { Touch(Contact::Began, other); }

    void ContactLasts(Collider& other) override { Touch(Contact::Lasts, other); }

    void ContactEnded(Collider& other) override { Touch(Contact::Ended, other); }

  private:
    struct Order {
        enum Kind : std::uint8_t { Event, Switch, Restart } kind;

        std::string event;
        int state = -1;
    };
    friend struct MachineStage;

    void Build(); // states, actions and variables, as soon as somebody asks
    void Discard();
    void Prepare(); // … and the actions' creation hooks
    bool Runs() const;
    void Give(Order order);
    void Settle();
    void ReportCircle();
    bool Act(const Order& order);
    int TargetOf(std::string_view event) const;
    void Leave();
    void EnterNext();
    bool IsOver() const;
    void Update();
    template <class Hook>
    void Run(Action& action, Hook hook);
    template <class Hook>
    void RunAll(Hook hook);
    void Touch(Contact phase, Collider& other);
    std::vector<Ref<StateMachine>> Find(const EventTarget& target);

    Ref<MachineGraph> graph;
    Ref<MachineGraph> known; // the graph that the states were built from
    std::vector<Ref<MachineState>> states;
    std::vector<MachineTransition> transitions;
    std::vector<std::shared_ptr<MachineVariable>> variables;
    std::vector<std::shared_ptr<DelayedEvent>> delayed;

    int active = -1;
    std::uint32_t entry = 0;    // counts the entries of states
    std::size_t next = 0;       // the action of the active state that is entered next
    bool prepared = false;      // the actions' creation hooks have run
    bool begun = false;         // the start state may be entered
    bool leaving = false;       // exit hooks run
    bool told = false;          // that this entry has finished
    int running = 0;            // hooks
    std::vector<Order> waiting; // what is to be done next comes first
    std::size_t ordered = 0;    // by the hook that runs or ran last; these don't wait for the entry of further actions

    DESCRIBE_CLASS(StateMachine, (Component)) {
        MEMBERS(StateMachine, graph, Name, States, ActiveState, ActiveName, Switch, Restart, Get, Set, All, SendAll)
        d.Member("State", Overload<Ref<MachineState>(std::string_view)>(&StateMachine::State));
        d.Member("Send", Overload<void(std::string_view)>(&StateMachine::Send));
    }
};
} // namespace Engine
