/*
 * Turns the JSON text of a state machine into a MachineGraph, the shared plan from which a
 * StateMachine builds its own states. Read parses the text, then MachineReader fills in variables,
 * states with their actions, transitions and the start. Mistakes are mostly caught close to where
 * they occur, so a bad entry costs little more than itself. Values that name scene objects or
 * variables can't be settled without a machine; they are kept as Late entries that point into the
 * parsed tree, which therefore has to stay unchanged as long as the graph lives.
 */
#include "engine/machine/MachineGraph.h"
#include "engine/bundle/AssetKind.h"
#include "engine/bundle/Bundle.h"
#include "engine/io/File.h"
#include "engine/machine/StateMachine.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/text/TypedValue.h"
#include <set>

namespace Engine {
REGISTER(MachineGraph)

using Json::Node;

namespace {
struct VariableKind {
    std::string_view name;
    TypeOfPart one, list;
};

template <class T>
constexpr VariableKind KindOf(std::string_view name) {
    return {name, &TypeOf<T>, &TypeOf<std::vector<T>>};
}

constexpr VariableKind kinds[] = {KindOf<int>("int"),
                                  KindOf<float>("float"),
                                  KindOf<bool>("bool"),
                                  KindOf<std::string>("text"),
                                  KindOf<Vec2>("Vec2"),
                                  KindOf<Vec3>("Vec3"),
                                  KindOf<Color>("Color"),
                                  KindOf<MachineEvent>("MachineEvent"),
                                  KindOf<EventTarget>("EventTarget"),
                                  KindOf<Ref<SceneObject>>("SceneObject")};

bool IsInScene(const Type& type) { return type.Is(TypeOf<Component>()) || &type == &TypeOf<SceneObject>(); }
} // namespace

class MachineReader {
  public:
    explicit MachineReader(MachineGraph& g) : graph(g), file(g.file), root(g.root) {}

    void Read() {
        file.Known(root, "", {"start", "variables", "states", "on"});
        for (const auto& [name, node] : root["variables"].Fields())
            file.Within("variables." + name, [&, &n = name, &v = node] { ReadVariable(n, v); });
        // All names first, since transitions lead anywhere. What can't be read still takes its place.
        const Node& states = root["states"];
        if (states && !states.Is(Json::Kind::List)) file.Report("states", "a list belongs here");
        for (const Node& state : states.Items()) {
            const auto name = state["name"].TryText().value_or("");
            // A second state of the same name is reported but still takes its index. Find returns
            // the first match, so transitions by that name lead to the first one.
            if (!name.empty() && Find(name) >= 0) file.Report("states", "there is another state \"" + name + "\"");
            graph.states.push_back({name});
        }
        file.Each(states, "states", [&](const Node& node, const std::string& place) {
            // The index comes from the node's address within the list, so it agrees with the names
            // stored above. This holds only while the callback gets the list's own elements and
            // not copies.
            auto& state = graph.states[static_cast<std::size_t>(&node - states.Items().data())];
            file.Known(node, place, {"name", "actions", "on"});
            if (state.name.empty()) file.Report(place, "the state has no name");
            file.Each(node["actions"], place + ".actions", [&](const Node& action, const std::string& here) {
                state.actions.push_back(ReadAction(action, here));
            });
            state.transitions = ReadTransitions(node["on"], place + ".on");
        });
        graph.transitions = ReadTransitions(root["on"], "on");
        // The first state is set before the name is looked up: State throws for an unknown name,
        // the assignment is then skipped and the machine still has a start. Without states it is
        // -1.
        graph.start = graph.states.empty() ? -1 : 0;
        if (root["start"]) file.Within("start", [&] { graph.start = State(root["start"]); });
        for (const auto& state : graph.states)
            for (const auto& action : state.actions) HintAtUnheardEvents(*action.model, state.name);
    }

  private:
    // An event that an action sends to its own machine, and that no transition names, is most likely misspelt.
    void HintAtUnheardEvents(Action& action, const std::string& state) const {
        const auto& fields = action.DynamicType().AllFields();
        const auto isTarget = [](const Field* field) { return &field->type() == &TypeOf<EventTarget>(); };
        // With a target among its fields the action may send elsewhere, where other names are
        // heard, so this graph can't tell whether the event is misspelt.
        if (std::ranges::any_of(fields, isTarget)) return;

        for (const Field* field : fields) {
            // Only events that the file sets count; a default that the action brings along gives
            // no hint.
            if (&field->type() != &TypeOf<MachineEvent>() || !authored.contains({&action, field})) continue;
            const auto& event = *static_cast<const MachineEvent*>(field->At(field->owner->fromObject(&action)));
            if (event && !IsHeard(event))
                Log::Hint(Text::Format("{0}: state \"{1}\": no transition names the event \"{2}\" of {3}.{4}",
                                       file.Name(), state, event.name, action.DynamicType().Name(), field->name));
        }
    }

    // Looks through all states, not only the one that holds the action. A transition to null
    // counts as well, since it still has its entry in the list.
    bool IsHeard(std::string_view event) const {
        const auto names = [&](const auto& transitions) {
            return std::ranges::find(transitions, event, &MachineGraph::Transition::event) != transitions.end();
        };
        return names(graph.transitions) ||
               std::ranges::any_of(graph.states, names, &MachineGraph::StatePlan::transitions);
    }

    int Find(std::string_view name) const {
        auto found = std::ranges::find(graph.states, name, &MachineGraph::StatePlan::name);
        return found == graph.states.end() ? -1 : static_cast<int>(found - graph.states.begin());
    }

    int State(const Node& node) const {
        const auto name = node.As<std::string>();
        const int found = Find(name);
        if (found < 0) file.Fail("there is no state \"" + name + "\"");
        return found;
    }

    std::vector<MachineGraph::Transition> ReadTransitions(const Node& node, const std::string& place) const {
        std::vector<MachineGraph::Transition> transitions;
        if (node && !node.Is(Json::Kind::Object)) file.Report(place, "events with their states belong here");
        for (const auto& [event, state] : node.Fields()) {
            if (event.empty()) file.Report(place, "an event has no name");
            if (event != StateMachine::Finished && Text::Lower(event) == StateMachine::Finished)
                file.Report(place + "." + event, Text::Format("the event is called \"{0}\"", StateMachine::Finished));
            // Null becomes -1, an entry that blocks the event. An unknown state name makes State
            // throw, so no entry is added, and an event missing from a state's list can still be
            // taken by the machine-wide one.
            file.Within(place + "." + event, [&, &e = event, &s = state] {
                transitions.push_back({e, s ? State(s) : -1});
            });
        }
        return transitions;
    }

    // Runs the reading of a value and returns whether it needs the machine: what belongs to that stays null for now.
    template <class Work>
    bool NeedsMachine(Work&& work) const {
        // Both handlers below serve while work runs. A scene reference comes back null and sets
        // the flag, while an asset is looked up at once, so a wrong asset path shows when the file
        // is read.
        bool needs = false;
        const Json::References references([&](std::string_view path, const Type& wanted) -> Ref<Object> {
            if (IsInScene(wanted)) {
                needs = true;
                return {};
            }
            if (auto asset = graph.assets ? graph.assets(path, wanted) : nullptr) return asset;
            file.Fail("there is no asset \"" + std::string(path) + "\"");
        });
        // The copy serves this reading only. MachineBuilder reads the value again and binds it to
        // the machine's own variable.
        const BindingScope scope([&](const std::string& name) -> std::shared_ptr<MachineVariable> {
            needs = true;
            for (const auto& plan : graph.variables)
                if (plan.variable.name == name) return std::make_shared<MachineVariable>(plan.variable);
            return nullptr;
        });
        work();
        return needs;
    }

    void ReadVariable(const std::string& name, const Node& node) {
        MachineGraph::VariablePlan plan{{name}, nullptr, {"", "variables." + name, nullptr}};
        const bool isNamed = node.Is(Json::Kind::Object);
        if (isNamed) file.Known(node, plan.late.place, {"type", "value"});
        const Node& value = isNamed ? node["value"] : node;
        // In the short form 2.5 is a Fraction and gives a float. In the long form, {"type":
        // "SceneObject", "value": "/Girl"} names a class: plan.object is set, and the path is left
        // to MachineBuilder as late data.
        plan.variable.type = isNamed ? TypeNamed(node["type"].As<std::string>(), plan.object) : &TypeOfValue(value);
        Temporary made(*plan.variable.type);
        if (plan.object) {
            if (value) plan.late.data = &value;
        } else if (value && NeedsMachine([&] { Json::ReadInto(value, *plan.variable.type, made.At()); }))
            plan.late.data = &value;
        // Stored even when the value is late, so the variable still holds something of its type if
        // the later reading fails.
        plan.variable.value = Value::Copy(*plan.variable.type, made.At());
        graph.variables.push_back(std::move(plan));
    }

    const Type& TypeOfValue(const Node& value) const {
        switch (value.Kind()) {
        case Json::Kind::Bool:
            return TypeOf<bool>();
        case Json::Kind::Integer:
            return TypeOf<int>();
        case Json::Kind::Fraction:
            return TypeOf<float>();
        case Json::Kind::Text:
            return TypeOf<std::string>();
        default:
            file.Fail("a variable starts with a number, true, false or a text, or names its type");
        }
    }

    // Sets object only for classes, whose variables are kept as Ref<Object> with the wanted class
    // beside them. "Vec3[]" loses its last two characters, is found in kinds as Vec3, and its list
    // type is returned. A list of a type outside kinds ends in the failure below.
    const Type* TypeNamed(std::string name, const Type*& object) const {
        const bool isList = name.ends_with("[]");
        if (isList) name.resize(name.size() - 2);
        const auto known = std::ranges::find(kinds, name, &VariableKind::name);
        if (isList && known != std::end(kinds)) return &known->list();
        const Type* type = isList ? nullptr : Type::Find(name);
        if (type && type->fromObject) {
            object = type;
            return &TypeOf<Ref<Object>>();
        }
        if (known != std::end(kinds)) return &known->one();
        if (!type || !type->construct || !type->copy) file.Fail("there is no type \"" + name + "\" for variables");
        return type;
    }

    MachineGraph::ActionPlan ReadAction(const Node& node, const std::string& place) {
        MachineGraph::ActionPlan plan{Json::MakeObject(node, TypeOf<Action>()).As<Action>(),
                                      file.Get(node, "enabled", true)};
        // Has to come before the fields are read, or it could overwrite what the file sets.
        plan.model->Reset();
        for (const auto& [name, value] : node.Fields()) {
            if (name == "type" || name == "enabled") continue;
            const std::string here = place + "." + name;
            file.Within(here, [&, &n = name, &v = value] {
                const auto read = [&] { authored.emplace(plan.model.Get(), &Json::ReadMember(v, *plan.model, n)); };
                // A member that needs the machine is read again in MakeAction for each machine.
                // The pointer to v stays good because the node is part of the graph's root.
                if (NeedsMachine(read)) plan.late.push_back({n, here, &v});
            });
        }
        return plan;
    }

    MachineGraph& graph;
    const Json::JsonFile& file;
    const Node& root;
    std::set<std::pair<const Action*, const Field*>> authored; // the fields that the file sets
};

// The models belong to the graph alone. Machines run the copies from MakeAction, so those don't
// depend on the models any more.
MachineGraph::~MachineGraph() {
    for (const StatePlan& state : states)
        for (const ActionPlan& action : state.actions) Scene::DestroyNow(action.model);
}

Ref<MachineGraph> MachineGraph::Read(std::string_view json, std::string_view fileName, const FindAsset& assets) {
    Ref<MachineGraph> graph = new MachineGraph;
    graph->SetName(Path::StemOf(fileName));
    graph->file = Json::JsonFile(fileName);
    graph->assets = assets;
    // The file and the asset finder are set before this, since the reader uses them. Within yields
    // false only for an error that got past the nearer Within calls, such as text that can't be
    // parsed; the half-filled graph is then destroyed and null returned.
    if (graph->file.Within("", [&] {
            graph->root = Json::Parse(json);
            MachineReader(*graph).Read();
        }))
        return graph;
    Scene::DestroyNow(graph);
    return {};
}

// Machines are made long after the file was read, so their assets come from any open bundle.
static const AssetKind graphs({".machine"}, &TypeOf<MachineGraph>, [](AssetFile& file) -> Ref<Object> {
    return MachineGraph::Read(Text::FromBytes(file.bytes), file.path, Bundle::Find);
});
} // namespace Engine
