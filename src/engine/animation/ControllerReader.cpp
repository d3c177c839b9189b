// Reads animator controllers from their files.
#include "engine/animation/AnimatorController.h"
#include "engine/io/File.h"
#include "engine/text/JsonFile.h"
#include "engine/text/Text.h"
#include <algorithm>

namespace Engine {
using Json::Node;

// Fills one controller from one parsed text, either a whole graph or clips that replace others.
// Fail does not return. It gives up the entry being read, and the Each or Within around it reports
// the place and lets the rest go on, so what an entry should keep after a mistake has to be read
// in a Within of its own.
class ControllerReader : Json::JsonFile {
  public:
    ControllerReader(std::string_view file, AnimatorController& c) : JsonFile(file), controller(c) {}

    // The order matters, since names become indices while reading: states look up clips and
    // parameters, and transitions look up parameters, so both lists must be filled before the
    // layers.
    void ReadGraph(const Node& root) {
        auto read = std::make_shared<AnimatorGraph>();
        graph = read.get();
        Known(root, "", {"parameters", "clips", "layers"});
        for (const auto& [name, node] : root["parameters"].Fields())
            Within("parameters." + name, [&] { ReadParameter(name, node); });
        ReadClips(root["clips"]);
        Each(root["layers"], "layers", [&](const Node& node, const std::string& place) { ReadLayer(node, place); });
        // The controller gets the graph when it is complete. `graph` still points to it, but it is
        // now the controller that keeps it alive.
        controller.graph = std::move(read);
    }

    // A clip that cannot be read is never linked, so a state that names it later gets an error of
    // its own.
    void ReadClips(const Node& list) {
        Each(list, "clips", [&](const Node& node, const std::string& place) {
            controller.Link(std::make_shared<AnimationClip>(ReadClip(node, place)));
        });
    }

    // `graph` stays null on this path, so nothing called from here may look up parameters, states
    // or layers; ReadClip does not.
    void ReadOverrides(const Node& root) {
        Known(root, "", {"overrides", "clips"});
        Each(root["clips"], "clips", [&](const Node& node, const std::string& place) {
            auto clip = std::make_shared<AnimationClip>(ReadClip(node, place));
            // An override can replace clips but add none: a name that the original lacks is an
            // error, and the clip is dropped.
            if (!controller.ReplaceClip(clip->name, clip)) Fail("there is no clip \"" + clip->name + "\" to replace");
        });
    }

  private:
    // The way the first value is written decides the kind: 0 makes an Int, 1.0 a Float, false a
    // Bool and "trigger" a Trigger. A Float meant to start at a whole number therefore needs its
    // fraction, as in "Pace": 1.0.
    void ReadParameter(const std::string& name, const Node& node) {
        using enum AnimatorGraph::Kind;
        // Float and 0 are the defaults, so the branch for fractions sets just the value and the
        // one for triggers just the kind.
        AnimatorGraph::Parameter parameter{name, Animation::Hash(name), Float, 0};
        if (node.Is(Json::Kind::Bool)) {
            parameter.kind = Bool;
            // Values of each kind are kept as one number; false is 0 and true is 1.
            parameter.value = node.As<bool>();
        } else if (node.Is(Json::Kind::Integer)) {
            parameter.kind = Int;
            parameter.value = node.As<float>();
        } else if (node.Is(Json::Kind::Text) && node.As<std::string>() == "trigger")
            parameter.kind = Trigger;
        else if (node.Is(Json::Kind::Fraction))
            parameter.value = node.As<float>();
        else
            Fail("a parameter starts with a number, true, false or \"trigger\"");
        graph->parameters.push_back(std::move(parameter));
    }

    // Turns a name into an index into the graph's parameters. Since it fails for an unknown one,
    // callers can store the result unchecked.
    int Parameter(const std::string& name) {
        const int found = graph->FindParameter(Animation::Hash(name));
        if (found < 0) Fail("there is no parameter \"" + name + "\"");
        return found;
    }

    // Keys of a time and `width` values, as one curve for each value.
    std::vector<Curve> ReadKeys(const Node& list, std::size_t width, float& last) {
        // There are always `width` curves, if need be without keys. ReadClip takes the first one
        // unasked, and the Rig sees from missing keys that a clip leaves a part alone.
        std::vector<Curve> curves(width);
        // One key with slopes of its own turns smoothing off for the whole list, as smoothing
        // would replace the slopes given.
        bool smooth = true;
        for (const Node& key : list.Items()) {
            const std::size_t size = key.Size();
            // With one value, [0.5, 3] is a time and a value, and [0.5, 3, 0, 1] also has the
            // slopes into and out of the key. With three values, four numbers are the plain form.
            if (size != width + 1 && !(width == 1 && size == 4)) Fail("a key has a time and its values");
            const float time = key[0].As<float>();
            // Shared by the lists of a clip, so in the end it holds the latest time of them all.
            last = std::max(last, time);
            for (std::size_t i = 0; i < width; ++i) curves[i].keys.push_back({time, key[i + 1].As<float>()});
            if (size == width + 1) continue;
            smooth = false;
            curves[0].keys.back().in = key[2].As<float>();
            curves[0].keys.back().out = key[3].As<float>();
        }
        for (Curve& curve : curves) {
            if (smooth) curve = Curve::Smooth(std::move(curve.keys));
            std::ranges::stable_sort(curve.keys, {}, &Curve::Key::time);
        }
        return curves;
    }

    // The three curves come from the same keys and so have equally many; whoever uses them may ask
    // just the first whether there are any.
    std::array<Curve, 3> ReadVectors(const Node& list, float& last) {
        auto curves = ReadKeys(list, 3, last);
        return {std::move(curves[0]), std::move(curves[1]), std::move(curves[2])};
    }

    // Bones, members and calls are read before the length, because without "length" the clip lasts
    // until the latest key or call. A mistake in one of their entries drops that entry, one in the
    // clip's own values drops the clip.
    AnimationClip ReadClip(const Node& node, const std::string& place) {
        Known(node, place, {"name", "length", "loop", "frameRate", "bones", "members", "calls"});
        AnimationClip clip;
        float last = 0;
        clip.name = Get(node, "name", std::string());
        clip.loops = Get(node, "loop", false);
        clip.frameRate = Get(node, "frameRate", 30.0f);
        // Written so that anything not above 0 is refused, since 1 / frameRate may become the
        // length below.
        if (!(clip.frameRate > 0)) Fail("\"frameRate\" must be above 0");
        Each(node["bones"], place + ".bones", [&](const Node& bone, const std::string& here) {
            Known(bone, here, {"name", "position", "angles", "scale"});
            clip.bones.push_back({Get(bone, "name", std::string()), ReadVectors(bone["position"], last),
                                  ReadVectors(bone["angles"], last), ReadVectors(bone["scale"], last)});
        });
        Each(node["members"], place + ".members", [&](const Node& member, const std::string& here) {
            Known(member, here, {"object", "component", "member", "keys"});
            clip.members.push_back({Get(member, "object", std::string()), Get(member, "component", std::string()),
                                    member["member"].As<std::string>(), ReadKeys(member["keys"], 1, last)[0]});
        });
        Each(node["calls"], place + ".calls", [&](const Node& call, const std::string& here) {
            Known(call, here, {"time", "method", "argument", "object"});
            clip.calls.push_back({Get(call, "time", 0.0f), call["method"].As<std::string>(), Argument(call["argument"]),
                                  Get(call, "object", std::string())});
            // A call after the last key makes the clip longer, or it would lie behind the end.
            last = std::max(last, clip.calls.back().time);
        });
        // Stable, so calls at the same time keep their order in the text.
        std::ranges::stable_sort(clip.calls, {}, &AnimationClip::Call::time);
        // Keys up to 0.5 and a call at 0.8 give 0.8. If there is nothing after time 0, the length
        // is 1.
        clip.length = Get(node, "length", last > 0 ? last : 1.0f);
        // Reached when the text itself gives a length of 0 or less; at 30 frames per second it
        // becomes about 0.033.
        if (!(clip.length > 0)) clip.length = 1 / clip.frameRate; // a single pose
        // Also catches very high frame rates, so that a share, which divides by the length, stays
        // finite.
        clip.length = std::max(clip.length, 0.001f);
        return clip;
    }

    // Keeps the type as written: 3 is passed as an int and 3.0 as a float. Without an argument the
    // value is empty.
    static Value Argument(const Node& node) {
        if (!node) return {};
        if (auto flag = node.TryBool()) return *flag;
        if (auto text = node.TryText()) return *text;
        if (node.Is(Json::Kind::Integer)) return node.As<int>();
        return node.As<float>();
    }

    // States come first because "start" and the transitions refer to them by name.
    void ReadLayer(const Node& node, const std::string& place) {
        Known(node, place, {"name", "weight", "start", "states", "transitions"});
        AnimatorGraph::Layer layer{Get(node, "name", std::string("Base Layer")), Get(node, "weight", 1.0f), 0};
        Each(node["states"], place + ".states",
             [&](const Node& state, const std::string& here) { ReadState(layer, state, here); });
        // A start that is not found is reported and leaves 0, the first state, as does a layer
        // that names none.
        if (node["start"]) Within(place + ".start", [&] { layer.start = State(layer, node["start"]); });
        Each(node["transitions"], place + ".transitions",
             [&](const Node& transition, const std::string& here) { ReadTransition(layer, transition, here); });
        graph->layers.push_back(std::move(layer));
    }

    // Enters the state under two hashes, that of its name and that of its path, so that both
    // "stand" and "Base Layer.stand" lead to the same index.
    void ReadState(AnimatorGraph::Layer& layer, const Node& node, const std::string& place) {
        Known(node, place, {"name", "clip", "speed", "speedBy"});
        const auto name = node["name"].As<std::string>();
        AnimatorGraph::State state{name, Animation::Hash(name), Animation::Hash(layer.name + "." + name), -1};
        // Names must be unique within a layer, as emplace below would silently keep the older
        // index. Other layers may use the same name.
        if (layer.Find(state.nameHash) >= 0) Fail("there is another state \"" + name + "\"");
        state.speed = Get(node, "speed", 1.0f);
        // A state without its clip or parameter is still one.
        if (node["clip"]) Within(place + ".clip", [&] { state.clip = Clip(node["clip"].As<std::string>()); });
        if (node["speedBy"])
            Within(place + ".speedBy", [&] { state.speedBy = Parameter(node["speedBy"].As<std::string>()); });
        // Taken before push_back, so it is the place the new state is about to get.
        const int index = static_cast<int>(layer.states.size());
        layer.byHash.emplace(state.nameHash, index);
        layer.byHash.emplace(state.pathHash, index);
        layer.states.push_back(std::move(state));
    }

    // Searches the controller's clips, which ReadClips has linked by now, and gives the index. The
    // end is not reached without one, because Fail does not return.
    int Clip(const std::string& name) {
        for (std::size_t i = 0; i < controller.clips.size(); ++i)
            if (controller.clips[i].name == name) return static_cast<int>(i);
        Fail("there is no clip \"" + name + "\"");
    }

    static int State(const AnimatorGraph::Layer& layer, const Node& node) {
        const auto name = node.As<std::string>();
        const int found = layer.Find(Animation::Hash(name));
        if (found < 0) Fail("there is no state \"" + name + "\"");
        return found;
    }

    // An unknown state or parameter drops the whole transition; with just the bad condition left
    // out, it would be taken too easily. Without "from" the index is -1.
    void ReadTransition(AnimatorGraph::Layer& layer, const Node& node, const std::string& place) {
        Known(node, place, {"from", "to", "when", "after", "fade"});
        AnimatorGraph::Transition transition{node["from"] ? State(layer, node["from"]) : -1, State(layer, node["to"])};
        for (const Node& condition : node["when"].Items())
            transition.conditions.push_back(ReadCondition(condition.As<std::string>()));
        // Without conditions a transition waits for one full pass, as it would otherwise leave the
        // state at once. With conditions the default of -1 sets no time to wait for.
        transition.after = Get(node, "after", transition.conditions.empty() ? 1.0f : -1.0f);
        transition.fade = Get(node, "fade", 0.0f);
        layer.transitions.push_back(std::move(transition));
    }

    // "fire", "!Controling", "Count > 2"
    AnimatorGraph::Condition ReadCondition(const std::string& text) {
        using enum AnimatorGraph::Condition::Test;
        // Has to come before the search for signs, because the rest is a plain name: "!Controling"
        // becomes the parameter "Controling" with the test Unset.
        if (text.starts_with('!')) return {Parameter(Text::Trim(text.substr(1))), Unset, 0};
        // The text is split at the sign: "Count > 2" gives the name "Count ", trimmed for the
        // lookup, the test Above and the number 2.
        static constexpr std::pair<std::string_view, AnimatorGraph::Condition::Test> tests[] = {
            {"==", Equal}, {"!=", Unequal}, {">", Above}, {"<", Below}};
        for (const auto& [sign, test] : tests)
            if (const auto at = text.find(sign); at != text.npos)
                return {Parameter(Text::Trim(text.substr(0, at))), test,
                        Text::To<float>(text.substr(at + sign.size()))};
        // No sign at all, as in "fire": the parameter just has to be set.
        return {Parameter(text), Set, 0};
    }

    AnimatorController& controller;
    // Not owned; points to the graph that ReadGraph is building.
    AnimatorGraph* graph = nullptr;
};

// Returns null when the text cannot be parsed, is no object or overrides a controller that is not
// found. Smaller mistakes are reported and leave a controller with the rest.
Ref<AnimatorController> AnimatorController::Read(std::string_view json, std::string_view fileName, const Find& find) {
    Ref<AnimatorController> controller;
    const std::string name = Path::StemOf(fileName);
    // Used here for its error handling; the outer Within catches failures that belong to no single
    // entry.
    const Json::JsonFile file(fileName);
    file.Within("", [&] {
        const Node root = Json::Parse(json);
        if (!root.Is(Json::Kind::Object)) file.Fail("this is no animator controller");
        if (const Node& base = root["overrides"]) {
            const auto baseName = base.As<std::string>();
            // `find` may be empty, and then each override fails with the error below.
            const Ref<AnimatorController> original = find ? find(baseName) : nullptr;
            if (!original) file.Fail("overrides: there is no controller \"" + baseName + "\"");
            // Replaces clips in a controller of its own, so animators that use the original keep
            // theirs.
            controller = original->Override(name);
            ControllerReader(fileName, *controller).ReadOverrides(root);
        } else {
            controller = new AnimatorController;
            controller->name = name;
            ControllerReader(fileName, *controller).ReadGraph(root);
        }
    });
    return controller;
}
} // namespace Engine
