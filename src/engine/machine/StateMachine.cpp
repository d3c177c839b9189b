/*
 * Runs state machines: a StateMachine builds its own states, actions and variables from the shared
 * graph and steps through them frame by frame. Events and switches become orders in one queue, and
 * Settle works it off, one order or one action's entry at a time. Hooks of actions go through Run,
 * which counts them; while one is running Settle does nothing, so what a hook orders is done only
 * after it returns. MachineStage calls Update on the live machines, and Build has to come before
 * anything indexes the states.
 */
#include "engine/machine/StateMachine.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/text/TypedValue.h"
#include "engine/time/Time.h"

namespace Engine {
REGISTER(MachineState, StateMachine)

std::vector<Ref<Action>> MachineState::ActiveActions() const {
    std::vector<Ref<Action>> running;
    for (const auto& action : actions)
        if (action->IsActive()) running.push_back(action);
    return running;
}

Ref<Action> MachineState::ActiveAction() const {
    for (const auto& action : actions)
        if (action->IsActive()) return action;
    return {};
}

// Makes the states and variables of one machine after its graph.
class MachineBuilder {
  public:
    MachineBuilder(MachineGraph& g, StateMachine& m) : graph(g), machine(m) {}

    // Begins with the value stored in the graph. A late one is read into a temporary first, so an
    // error on the way leaves the stored value in place.
    std::shared_ptr<MachineVariable> Variable(const MachineGraph::VariablePlan& plan) const {
        auto variable = std::make_shared<MachineVariable>(plan.variable);
        if (const Json::Node* data = plan.late.data)
            Read(plan.late.place, [&] {
                if (plan.object) {
                    variable->value = Find(data->As<std::string>(), *plan.object);
                    return;
                }
                Temporary value(*variable->type);
                Json::ReadInto(*data, *variable->type, value.At());
                variable->value = Value::Copy(*variable->type, value.At());
            });
        return variable;
    }

    Ref<Action> MakeAction(const MachineGraph::ActionPlan& plan) const {
        const Type& type = plan.model->DynamicType();
        Ref<Action> action = Ref<Object>(type.make()).As<Action>();
        action->Reset();
        // Fields that aren't saved keep what Reset gave them. The late members follow after this
        // loop, since copying the model would put its null references back over them.
        for (const Field* field : type.AllFields())
            if (!field->shared && field->flags.saved && field->type().assign)
                field->type().assign(field->At(field->owner->fromObject(action.Get())),
                                     field->At(field->owner->fromObject(plan.model.Get())));
        for (const auto& late : plan.late) Read(late.place, [&] { Json::ReadMember(*late.data, *action, late.field); });
        action->SetEnabled(plan.enabled);
        return action;
    }

  private:
    template <class Work>
    void Read(const std::string& place, Work&& work) const {
        // Unlike the scopes in MachineReader, these give the real thing: objects found from this
        // machine, and its own variable, which actions bound to the same name then share.
        const Json::References references(
            [&](std::string_view path, const Type& wanted) { return Find(path, wanted); });
        const BindingScope scope([&](const std::string& name) { return machine.Variable(name); });
        graph.file.Within(place + " (" + machine.Object()->Describe() + ")", work);
    }

    Ref<Object> Find(std::string_view path, const Type& wanted) const {
        const bool isComponent = wanted.Is(TypeOf<Component>());
        if (isComponent || &wanted == &TypeOf<SceneObject>()) {
            if (const Ref<SceneObject> object = Walk(path)) {
                if (!isComponent) return object;
                if (auto component = object->Get(wanted)) return component;
                throw Error(object->Describe() + " has no " + wanted.FullName());
            }
            // A component needs an object at the path, so it fails here. A SceneObject that wasn't
            // found may still be an asset.
            if (isComponent) throw Error("there is no object \"" + std::string(path) + "\"");
        }
        if (auto asset = graph.assets ? graph.assets(path, wanted) : nullptr) return asset; // a prefab, for example
        throw Error("there is no object or asset \"" + std::string(path) + "\"");
    }

    // A path with a leading "/" finds inactive objects too. Others go step by step from the
    // machine's object: "../Lamp" leads to its parent, then to the parent's child Lamp. The result
    // is null as soon as a step leads nowhere.
    Ref<SceneObject> Walk(std::string_view path) const {
        if (path.starts_with('/')) return Scene::Find(path, Include::Inactive);
        Ref<SceneObject> at = machine.Object();
        for (std::string_view step : Text::Pieces(path, "/")) {
            at = step == "." ? at : step == ".." ? at->Parent() : at->Child(step);
            if (!at) break;
        }
        return at;
    }

    MachineGraph& graph;
    StateMachine& machine;
};

void StateMachine::Build() {
    if (known == graph) return;
    Discard();
    // Set before anything is made: the builder asks Variable, which calls Build again, and that
    // inner call has to return at the first line.
    known = graph;
    if (!graph) return;
    const MachineBuilder builder(*graph, *this);
    // Variables come before the states because actions bind to them while they are made.
    for (const auto& plan : graph->variables) variables.push_back(builder.Variable(plan));
    for (const auto& plan : graph->states) {
        Ref<MachineState> state = new MachineState;
        state->name = plan.name;
        state->index = static_cast<int>(states.size());
        state->machine = this;
        states.push_back(state);
        for (const auto& action : plan.actions) {
            state->actions.push_back(builder.MakeAction(action));
            state->actions.back()->machine = this;
            state->actions.back()->state = state;
        }
    }
    // A second pass, since a transition may lead to a state further down. With Sleep, Chase and
    // Attack, index 1 becomes a reference to Chase, and -1 becomes null.
    const auto link = [&](const std::vector<MachineGraph::Transition>& from, std::vector<MachineTransition>& to) {
        for (const auto& [event, state] : from)
            to.push_back({event, state < 0 ? nullptr : states[static_cast<std::size_t>(state)]});
    };
    for (std::size_t i = 0; i < states.size(); ++i) link(graph->states[i].transitions, states[i]->transitions);
    link(graph->transitions, transitions);
    active = graph->start;
}

// Leaves known as it is, so Build makes nothing anew after Destroyed. Raising entry ends a RunAll
// that is still under way, and pending shows holders of a delayed event that it won't be sent.
void StateMachine::Discard() {
    for (const auto& state : states) {
        for (const auto& action : state->actions) Scene::DestroyNow(action);
        Scene::DestroyNow(state);
    }
    for (const auto& event : delayed) event->pending = false;
    states.clear();
    transitions.clear();
    variables.clear();
    delayed.clear();
    waiting.clear();
    active = -1;
    next = 0;
    ++entry;
    prepared = begun = told = false;
}

void StateMachine::SetGraph(const Ref<MachineGraph>& value) {
    // Another graph means Discard, which would destroy the action whose hook is still running.
    if (running) throw Error(Describe() + " can't get another graph from one of its own hooks.");
    graph = value;
    if (Runs()) Prepare();
}

static std::vector<Ref<StateMachine>>& LiveMachines() {
    static auto& living = *new std::vector<Ref<StateMachine>>;
    return living;
}

std::vector<Ref<StateMachine>> StateMachine::All() {
    std::erase_if(LiveMachines(), [](const auto& machine) { return !machine; });
    return LiveMachines();
}

void StateMachine::Prepare() {
    Build();
    // Marked before the hooks run, so a call from OnCreate that leads back here returns. Disabled
    // actions get OnCreate too.
    if (std::exchange(prepared, true)) return;
    if (std::ranges::find(LiveMachines(), Ref(this)) == LiveMachines().end()) LiveMachines().push_back(this);
    for (const auto& state : std::vector(states))
        for (const auto& action : std::vector(state->actions))
            if (!IsPendingDestroy()) Run(*action, &Action::OnCreate);
    // Begins the start state only if an order already waits; otherwise that is left to Update.
    Settle();
}

void StateMachine::Created() { Prepare(); }

void StateMachine::Destroyed() { Discard(); }

bool StateMachine::Runs() const { return IsActive() && !IsPendingDestroy() && !Object()->IsPrefab(); }

const std::vector<Ref<MachineState>>& StateMachine::States() {
    Build();
    return states;
}

const std::vector<MachineTransition>& StateMachine::Transitions() {
    Build();
    return transitions;
}

Ref<MachineState> StateMachine::State(std::string_view name) {
    for (const auto& state : States())
        if (state->name == name) return state;
    return {};
}

Ref<MachineState> StateMachine::State(int index) { return States().at(static_cast<std::size_t>(index)); }

Ref<MachineState> StateMachine::ActiveState() {
    Build();
    return active < 0 ? nullptr : states[static_cast<std::size_t>(active)];
}

std::string StateMachine::ActiveName() {
    const auto state = ActiveState();
    return state ? state->name : "";
}

std::shared_ptr<MachineVariable> StateMachine::Variable(std::string_view name) {
    Build();
    for (const auto& variable : variables)
        if (variable->name == name) return variable;
    return nullptr;
}

void StateMachine::ResetVariables() {
    Build();
    // Only the value is taken from the fresh variable. The old object stays, since actions are
    // bound to it. Late paths are looked up anew.
    for (std::size_t i = 0; i < variables.size(); ++i)
        variables[i]->value = MachineBuilder(*graph, *this).Variable(graph->variables[i])->value;
}

static MachineVariable& Present(const std::shared_ptr<MachineVariable>& variable, std::string_view name) {
    if (!variable) throw Error("The machine has no variable \"" + std::string(name) + "\".");
    return *variable;
}

Value StateMachine::Get(std::string_view name) { return Present(Variable(name), name).value; }

void StateMachine::Set(std::string_view name, const Value& value) { Present(Variable(name), name).Set(value); }

void StateMachine::Send(std::string_view event) {
    // An event sent to its own machine from OnExit is dropped here. Switch has no such check:
    // given from OnExit, it stays queued for the state that is entered next.
    if (!event.empty() && !leaving && Runs()) Give({Order::Event, std::string(event)});
}

void StateMachine::Switch(const Ref<MachineState>& state) {
    if (!state || state->machine.Get() != this) throw Error("The state to switch to isn't one of " + Describe() + ".");
    if (Runs()) Give({Order::Switch, "", state->index});
}

void StateMachine::Restart() {
    // Entering the start state is left to the next Update, unless an order or a contact comes
    // first, because Act clears begun for a restart.
    Build();
    for (const auto& event : delayed) event->pending = false;
    delayed.clear();
    waiting.clear();
    ordered = 0;
    if (running)
        Give({Order::Restart});
    else
        Act({Order::Restart}); // also while it is disabled, as pooled ones are
}

void StateMachine::Give(Order order) {
    // Orders from a hook go ahead of older ones but keep their own sequence: with C waiting,
    // sending A makes it A, C, and then B makes it A, B, C, with ordered at 2.
    if (running)
        waiting.insert(waiting.begin() + static_cast<std::ptrdiff_t>(ordered++), std::move(order));
    else {
        Prepare();
        waiting.push_back(std::move(order));
        Settle();
    }
}

template <class Hook>
void StateMachine::Run(Action& action, Hook hook) {
    // An outermost hook counts its orders from zero. While a state is being left the count goes
    // on, so the orders of several OnExit hooks stay in sequence.
    if (running++ == 0 && !leaving) ordered = 0;
    try {
        if constexpr (std::is_member_function_pointer_v<Hook>)
            (action.*hook)();
        else
            hook(action);
    } catch (...) {
        // The error ends with the hook that threw. The count still falls below, or Settle would
        // stay blocked.
        Log::Exception(action.Describe());
    }
    --running;
}

// Does what is due: events and switches, and the entry of the active state's actions, one hook after the other.
void StateMachine::Settle() {
    if (running || leaving) return;
    for (int switches = 0; Runs() && active >= 0;) {
        const bool entered = begun && next == states[static_cast<std::size_t>(active)]->actions.size();
        // An order from outside begins the state if need be and waits until all its actions are
        // entered. One that a hook gave goes at once, as ordered is above 0: if the first of three
        // actions sends an event that leads away, the other two aren't entered.
        if (!waiting.empty() && !begun)
            begun = true;
        else if (!waiting.empty() && (ordered > 0 || entered)) {
            if (switches == 1000) return ReportCircle();
            const Order order = std::move(waiting.front());
            waiting.erase(waiting.begin());
            if (ordered > 0) --ordered;
            switches += Act(order);
        } else if (begun && !entered)
            EnterNext();
        else
            return;
    }
}

// Only once for each file, since such a machine does so in every frame.
void StateMachine::ReportCircle() {
    if (!graph || std::exchange(graph->isCircleReported, true)) return;
    Log::Error(Text::Format("{0}: the state \"{1}\" goes round in circles: its events lead back to it at once. Let one "
                            "state on the way wait for \"finished\", which takes a frame.",
                            graph->file.Name(), ActiveName()));
}

// Returns whether the active state was left.
bool StateMachine::Act(const Order& order) {
    const int to = order.kind == Order::Event     ? TargetOf(order.event)
                   : order.kind == Order::Restart ? (graph ? graph->start : -1)
                                                  : order.state;
    // An event that leads nowhere is used up, and the state goes on undisturbed.
    if (to < 0) return false;
    Leave();
    if (IsPendingDestroy()) return true;
    active = to;
    next = 0;
    // Tells RunAll and Update that the state was left, even when the order leads back to the same
    // one and active doesn't change.
    ++entry;
    told = false;
    begun = order.kind != Order::Restart;
    ordered = 0; // the new state is entered first
    return true;
}

int StateMachine::TargetOf(std::string_view event) const {
    // The state's own list comes first, and the first match decides even when it leads to null.
    // With "Think": null in the state the result is -1, whatever the machine-wide list says about
    // Think.
    for (const auto* list : {&std::as_const(states[static_cast<std::size_t>(active)]->transitions), &transitions})
        for (const auto& [name, target] : *list)
            if (name == event) return target ? target->index : -1;
    return -1;
}

void StateMachine::Leave() {
    leaving = true;
    const Ref<MachineState> state = states[static_cast<std::size_t>(active)];
    for (std::size_t i = 0; !IsPendingDestroy() && state && i < state->actions.size(); ++i) {
        const Ref<Action> action = state->actions[i];
        // Idle actions were not entered, being disabled or placed behind the one that led away, so
        // they have nothing to exit.
        if (action->progress == Action::Progress::Idle) continue;
        Run(*action, &Action::OnExit);
        if (action) action->progress = Action::Progress::Idle;
    }
    leaving = false;
}

void StateMachine::EnterNext() {
    // The index moves on before the hook, so an action that is disabled or throws still counts as
    // passed.
    const Ref<Action> action = states[static_cast<std::size_t>(active)]->actions[next++];
    if (!action->enabled) return;
    // Set before OnEnter, or it would wipe out a finish that happens within the hook.
    action->progress = Action::Progress::Running;
    Run(*action, &Action::OnEnter);
}

bool StateMachine::IsOver() const {
    if (!begun || told || active < 0) return false;
    const auto& actions = states[static_cast<std::size_t>(active)]->actions;
    // Also true for a state without actions, which thus finishes in the update after it was begun.
    // Disabled actions don't hold it up.
    return next == actions.size() &&
           std::ranges::none_of(actions, [](const auto& action) { return action->enabled && action->IsActive(); });
}

// Runs a hook on the actions of the active state that are under way, until the state is left.
template <class Hook>
void StateMachine::RunAll(Hook hook) {
    if (active < 0) return;
    // Settle follows each hook, so an order takes effect before the next action's turn. If that
    // leaves the state, entry differs and the remaining actions are passed over.
    const auto now = entry;
    const Ref<MachineState> state = states[static_cast<std::size_t>(active)];
    for (std::size_t i = 0; Runs() && entry == now && i < state->actions.size(); ++i) {
        const Ref<Action> action = state->actions[i];
        hook(*action);
        Settle();
    }
}

void StateMachine::Update() {
    Prepare();
    // An event that was sent along with the last finish wins, and what finishes from here on waits for the next update.
    const bool over = IsOver();
    const auto before = entry;
    // Due events are moved out of the list first, since sending one can add to it or clear it.
    std::vector<std::shared_ptr<DelayedEvent>> due;
    std::erase_if(delayed, [&, now = Time::PreciseNow()](const auto& event) {
        if (event->due > now) return false;
        due.push_back(event);
        return true;
    });
    begun = true;
    Settle();
    for (const auto& event : due)
        if (std::exchange(event->pending, false)) Send(event->target, event->event);
    if (over && entry == before && Runs()) {
        // Set before sending: Send settles at once, and Act clears told for the new state. Set
        // afterwards, it would keep that state from telling its own finish.
        told = true;
        Send(Finished);
    }
    RunAll([&](Action& action) {
        if (action.enabled && action.IsActive()) Run(action, &Action::OnUpdate);
    });
}

void StateMachine::LateFrame() {
    RunAll([&](Action& action) {
        if (action.enabled && action.IsActive()) Run(action, &Action::OnLateUpdate);
    });
}

void StateMachine::PhysicsStep() {
    RunAll([&](Action& action) {
        if (action.wantsSteps && action.enabled && action.IsActive()) Run(action, &Action::OnFixedUpdate);
    });
}

void StateMachine::Touch(Contact phase, Collider& other) {
    if (!Runs()) return;
    Prepare();
    // A contact can arrive before the first Update, so the state is begun and its actions are
    // entered before they hear of it.
    begun = true;
    Settle();
    RunAll([&](Action& action) {
        if (action.wantsContacts) Run(action, [&](Action& a) { a.OnContact(phase, other); });
    });
}

void StateMachine::RunGui() {
    for (const auto& machine : All())
        if (machine && machine->Runs())
            machine->RunAll([&](Action& action) {
                if (action.enabled && action.IsActive()) machine->Run(action, &Action::OnGui);
            });
}

std::vector<Ref<StateMachine>> StateMachine::Find(const EventTarget& target) {
    // Without an object set, the machine's own one is used. The kinds Machine and Host can put a
    // null into the result, so callers test the entries.
    const Ref<SceneObject> object = target.object.IsSet() ? target.object.Get() : Object();
    switch (target.kind) {
    case TargetKind::Self:
        return {this};
    case TargetKind::Machine:
        return {target.machine};
    case TargetKind::All:
        return All();
    case TargetKind::Host:
        return {Object()->Parent() ? Object()->Parent()->Above<StateMachine>() : nullptr};
    case TargetKind::SubMachines: {
        auto below = Object()->AllBelow<StateMachine>();
        std::erase_if(below, [&](const auto& machine) { return machine->Object() == Object(); });
        return below;
    }
    case TargetKind::Object:
    case TargetKind::ObjectMachine:
        break;
    }
    auto found = object ? object->All<StateMachine>() : std::vector<Ref<StateMachine>>();
    if (target.kind == TargetKind::ObjectMachine)
        std::erase_if(found, [&](const auto& machine) { return machine->Name() != target.name; });
    return found;
}

void StateMachine::Send(const EventTarget& target, std::string_view event) {
    for (const auto& machine : Find(target))
        if (machine) machine->Send(event);
}

void StateMachine::SendAll(std::string_view event) {
    for (const auto& machine : All())
        if (machine) machine->Send(event);
}

std::shared_ptr<const DelayedEvent> StateMachine::SendLater(std::string_view event, float seconds,
                                                            const EventTarget& target) {
    if (event.empty() || !Runs() || (leaving && target.kind == TargetKind::Self)) return nullptr;
    // The event stays with the sender, whatever its target: it outlives a change of state, but the
    // sender's Restart or Discard calls it off. With 0.5 seconds at time 10 it goes out in the
    // first Update at 10.5 or later.
    delayed.push_back(std::make_shared<DelayedEvent>(target, std::string(event), Time::PreciseNow() + seconds));
    return delayed.back();
}

struct MachineStage {
    static void Run() {
        static auto& due = *new std::vector<Ref<StateMachine>>; // keeps its memory
        std::erase_if(LiveMachines(), [](const auto& machine) { return !machine; });
        due = LiveMachines(); // those made meanwhile join in the next frame
        // Tested again for each machine, since an earlier one may have destroyed or disabled it in
        // this same pass.
        for (const auto& machine : due)
            if (machine && machine->Runs()) machine->Update();
        due.clear();
    }
};

static App::Stage machines(App::Phase::Machines, &MachineStage::Run);
} // namespace Engine
