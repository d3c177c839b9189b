#pragma once
#include "engine/Object.h"
#include "engine/math/Curve.h"
#include "engine/reflect/Value.h"
#include "engine/text/Json.h"
#include <array>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace Engine {
struct Animation {
    // One function for names and full paths of states and for parameters: CRC-32. Stored files are keyed by it.
    static int Hash(std::string_view text);
    DESCRIBE(Animation, (), Hash)
};

// A recorded movement. Times are in seconds.
struct AnimationClip {
    struct Bone {
        std::string name; // of the object below the animated one, or its path; empty for that itself
        std::array<Curve, 3> position, angles, scale;
    };

    struct Member {
        std::string object, component, member; // "Muzzle", "Light", "color.a"; without a component the object's own
        Curve curve;
    };

    struct Call { // of a method on the components of the animated object, once in each pass
        float time = 0;
        std::string method;
        Value argument;
        std::string object; // below the animated one, as the argument
    };

    std::string name;
    float length = 1, frameRate = 30;
    bool loops = false;
    std::vector<Bone> bones;
    std::vector<Member> members;
    std::vector<Call> calls; // by time
};

// What an animator plays, in the form that the reader makes of a file. States and parameters go by their index.
struct AnimatorGraph {
    enum class Kind : std::uint8_t { Float, Int, Bool, Trigger };

    struct Parameter {
        std::string name;
        int hash;
        Kind kind;
        float value;
    };

    struct State {
        std::string name;
        int nameHash, pathHash;
        int clip;        // -1 for none: it then lasts a second
        float speed = 1; // … times the parameter's value, where there is one
        int speedBy = -1;
    };

    struct Condition {
        int parameter;

        enum Test : std::uint8_t { Set, Unset, Above, Below, Equal, Unequal } test;

        float value;
    };

    struct Transition {
        int from, to; // from -1: from every state
        std::vector<Condition> conditions;
        float after; // the play share from which on it is taken; below 0 at any time
        float fade;  // share of the length of the state that is left
    };

    struct Layer {
        std::string name;
        float weight;
        int start;
        std::vector<State> states;
        std::vector<Transition> transitions;
        std::unordered_map<int, int> byHash; // names and full paths

        int Find(int hash) const {
            auto found = byHash.find(hash);
            return found == byHash.end() ? -1 : found->second;
        }
    };

    std::vector<Parameter> parameters;
    std::vector<Layer> layers;
    int FindParameter(int hash) const;
};

// The asset. A mistake in its file is logged with file, place and reason, and the rest still loads:
//
//     {
//       "parameters": {"Speed": 1.0, "Count": 0, "Controling": false, "fire": "trigger"},
//       "clips": [
//         {"name": "stand", "length": 2, "loop": true, "frameRate": 30,
//          "bones": [{"name": "Hip", "position": [[0, 0, 1, 0], [1, 0, 1.1, 0]], "angles": [[0, 0, 90, 0]]}],
//          "members": [{"object": "Muzzle", "component": "Light", "member": "color.a", "keys": [[0, 0], [0.1, 1]]}],
//          "calls": [{"time": 0.5, "method": "PlaySound", "argument": "step"}]},
//         {"name": "attack", "length": 0.6}
//       ],
//       "layers": [
//         {"name": "Base Layer", "start": "stand", "weight": 1,
//          "states": [{"name": "stand", "clip": "stand"},
//                     {"name": "attack", "clip": "attack", "speed": 1, "speedBy": "Speed"}],
//          "transitions": [{"from": "stand", "to": "attack", "when": ["fire", "!Controling", "Count > 2"]},
//                          {"from": "attack", "to": "stand", "after": 0.9, "fade": 0.1}]}
//       ]
//     }
//
// Keys are [time, value], with slopes if wanted: [time, value, in, out]; those of bones [time, x, y, z]. A transition
// without "from" leaves every state. Without a length, a clip lasts until its last key or call. An override controller
// names another one and the clips that replace the other's:
//
//     {"overrides": "Player_Body", "clips": [{"name": "stand", "length": 3}]}
class AnimatorController final : public Object {
  public:
    using Find = std::function<Ref<AnimatorController>(std::string_view name)>;
    // Null when the text is no JSON at all, or when the controller that it overrides isn't found.
    static Ref<AnimatorController> Read(std::string_view json, std::string_view file, const Find& find = {});

    const std::string& Name() const { return name; } // the file's without folder and ending

    void SetName(std::string value) { name = std::move(value); }

    std::string Describe() const override { return "animator controller \"" + name + "\""; }

    // A copy in which single clips can be replaced; the original stays as it is.
    Ref<AnimatorController> Override(std::string copyName) const;
    // Every clip of that name, wherever it is played. The state keeps its name and gets the new length.
    bool ReplaceClip(std::string_view clipName, std::shared_ptr<const AnimationClip> clip);

    int ClipCount() const { return static_cast<int>(clips.size()); }

    const AnimationClip& Clip(int index) const { return *clips.at(static_cast<std::size_t>(index)).clip; }

    std::shared_ptr<const AnimationClip> FindClip(std::string_view clipName) const;

    std::string ClipName(int index) const { return Clip(index).name; }

    float ClipLength(int index) const { return Clip(index).length; }

    float ClipFrameRate(int index) const { return Clip(index).frameRate; }

    const std::shared_ptr<const AnimatorGraph>& Graph() const { return graph; }

    // For the poses: everything that the clips move, each once, and where a clip's curves stand in these lists.
    struct Linked {
        std::shared_ptr<const AnimationClip> clip;
        std::string name; // the original's, by which it is replaced
        std::vector<int> bones, members;
    };

    const std::vector<Linked>& Clips() const { return clips; }

    const std::vector<std::string>& Bones() const { return bones; }

    const std::vector<AnimationClip::Member>& Members() const { return members; } // without their curves

    int Version() const { return version; } // grows with each replaced clip

  private:
    friend class ControllerReader;
    void Link(std::shared_ptr<const AnimationClip> clip);
    void LinkCurves(Linked& linked);
    std::string name;
    std::shared_ptr<const AnimatorGraph> graph = std::make_shared<AnimatorGraph>();
    std::vector<Linked> clips;
    std::vector<std::string> bones;
    std::vector<AnimationClip::Member> members;
    int version = 0;

    DESCRIBE_CLASS(AnimatorController, (Object)) {
        d.Property("name", &AnimatorController::Name, &AnimatorController::SetName);
        MEMBERS(AnimatorController, Override, ClipCount, ClipName, ClipLength, ClipFrameRate)
    }
};
} // namespace Engine
