#pragma once
#include "engine/Asset.h"
#include "engine/machine/Action.h"
#include "engine/text/Json.h"
#include "engine/text/JsonFile.h"
#include <functional>
#include <vector>

namespace Engine {
class SceneObject;

// What a state machine runs: its states with their actions, in the order of the file, which is the same on every peer.
// A mistake is logged with file, place and reason, and the rest still loads; a state keeps its place in any case.
//
//     {
//       "start": "Sleep",
//       "variables": {"speed": 2.5, "count": 0, "angry": false, "word": "roar",
//                     "girl": {"type": "SceneObject", "value": "/Girl"}, "points": {"type": "Vec3[]"}},
//       "states": [
//         {"name": "Sleep", "actions": [{"type": "WaitSeconds", "seconds": 2}], "on": {"finished": "Chase"}},
//         {"name": "Chase",
//          "actions": [
//            {"type": "CallMethod", "method": "Follow", "argument": {"variable": "girl"}},
//            {"type": "CheckDistance", "target": {"variable": "girl"}, "distance": 1.5, "nearEvent": "Bite"},
//            {"type": "RaiseEvent", "event": "Tired", "delay": 10, "enabled": false}],
//          "on": {"Bite": "Attack", "Think": null}},
//         {"name": "Attack"}
//       ],
//       "on": {"Death": "Attack"}
//     }
//
// "on" leads from events to states, for one state or for the whole machine; a state's own entry comes first, and null
// makes it deaf to the event. Without "start" the first state is it. A variable's type follows from its value, or is
// named: int, float, bool, text, a described enumeration or record, an object class, and lists of the usual ones.
// Scene objects and their components are paths from the machine's object ("Hand/Lamp", "..", "."), or with a leading
// "/" from the top of the scene.
class MachineGraph final : public Asset {
  public:
    using FindAsset = std::function<Ref<Object>(std::string_view path, const Type& wanted)>;
    // Null when the text is no JSON at all.
    static Ref<MachineGraph> Read(std::string_view json, std::string_view file, const FindAsset& assets = {});

  private:
    friend class StateMachine;
    friend class MachineReader;
    friend class MachineBuilder;

    struct Late { // a value that needs the machine: a scene object, or a parameter bound to a variable
        std::string field, place;
        const Json::Node* data;
    };

    struct Transition {
        std::string event;
        int to; // -1 for none
    };

    struct ActionPlan {
        Ref<Action> model; // with the values that all machines share
        bool enabled;
        std::vector<Late> late;
    };

    struct StatePlan {
        std::string name;
        std::vector<ActionPlan> actions;
        std::vector<Transition> transitions;
    };

    struct VariablePlan {
        MachineVariable variable;
        const Type* object; // of a reference: the class wanted
        Late late;          // without data when the value is complete
    };

    MachineGraph() = default;
    ~MachineGraph() override;
    Json::Node root;
    Json::JsonFile file{""};
    FindAsset assets;
    std::vector<StatePlan> states;
    std::vector<Transition> transitions;
    std::vector<VariablePlan> variables;
    int start = -1;
    bool isCircleReported = false;

    DESCRIBE(MachineGraph, (Asset))
};
} // namespace Engine
