#pragma once
#include "engine/animation/AnimationPlayer.h"
#include "engine/animation/Rig.h"
#include <limits>

namespace Engine {
DEFINE_ENUM(CullingMode, int, AlwaysAnimate, CullUpdateTransforms, CullCompletely)

// What a layer tells of one of its states, at the last evaluation.
struct StateInfo {
    int nameHash = 0, pathHash = 0; // "Evade1", "Base Layer.Evade1"
    bool loops = false;
    float share = 0;  // 1 for each pass; it goes on growing past 1, also without a loop, and below 0 backwards
    float length = 0; // seconds of one pass at the speed of the last evaluation

    bool Is(std::string_view name) const {
        const int hash = Animation::Hash(name);
        return *this && (hash == nameHash || hash == pathHash);
    }

    explicit operator bool() const { return pathHash != 0; }
    DESCRIBE(StateInfo, (), nameHash, pathHash, loops, share, length, Is)
};

// A state by its name, the hash of that, or the hash of its full path.
struct StateKey {
    int hash;
    std::string_view name; // for the warning

    StateKey(int h) : hash(h) {}

    StateKey(std::string_view n) : hash(n.empty() ? 0 : Animation::Hash(n)), name(n) {}

    StateKey(const char* n) : StateKey(std::string_view(n)) {}

    StateKey(const std::string& n) : StateKey(std::string_view(n)) {}
};

// Plays the states of a controller. What is asked of it between two evaluations shows in its layers at the next one:
// until then they describe the old state. Without a display it runs in full.
class Animator final : public AnimationPlayer {
  public:
    static constexpr int AnyLayer = -1; // the first one that has the state
    static constexpr float NoStart = -std::numeric_limits<float>::infinity();

    // Jumps. Without a start, a state that is playing already goes on, and another begins at its beginning.
    void Play(StateKey state, int layer = AnyLayer, float start = NoStart);
    void PlaySeconds(StateKey state, int layer, float startSecond);
    // Blends over, in a share of the length of the state that is left; 0 switches directly.
    void Fade(StateKey state, float share, int layer = AnyLayer, float start = NoStart);
    void FadeSeconds(StateKey state, float seconds, int layer = AnyLayer, float startSecond = NoStart);
    void Update(float seconds); // evaluates at once, also while the component is off

    StateInfo Current(int layer = 0) const;
    StateInfo Next(int layer = 0) const; // empty unless a transition runs

    bool IsFading(int layer = 0) const { return static_cast<bool>(Next(layer)); }

    std::vector<std::string> CurrentClips(int layer = 0) const; // names
    int LayerCount() const;
    std::string LayerName(int layer) const;
    float LayerWeight(int layer) const;
    void SetLayerWeight(int layer, float weight);
    bool HasState(int layer, int hash) const;

    // Parameters. Unknown ones are ignored.
    void SetBool(std::string_view name, bool value) { Set(name, Kind::Bool, value); }

    void SetInt(std::string_view name, int value) { Set(name, Kind::Int, static_cast<float>(value)); }

    void SetFloat(std::string_view name, float value) { Set(name, Kind::Float, value); }

    void SetTrigger(StateKey parameter);

    bool Bool(std::string_view name) const { return Get(name, Kind::Bool) != 0; }

    int Int(std::string_view name) const { return Round(Get(name, Kind::Int)); }

    float Float(std::string_view name) const { return Get(name, Kind::Float); }

    float Speed() const { return speed; }

    void SetSpeed(float value) { speed = value; }

    const Ref<AnimatorController>& Controller() const { return controller; }

    void SetController(const Ref<AnimatorController>& value); // a new one starts in its default state

    const std::shared_ptr<Engine::Avatar>& Avatar() const { return avatar; }

    void SetAvatar(std::shared_ptr<Engine::Avatar> value);
    bool IsReady() const; // has a controller with layers, and its object is active
    void Rebind();        // default state, present skeleton, start pose

    void SetWarnings(bool value) { warns = value; }

    // Kept for those who ask; every animator counts as seen.
    CullingMode cullingMode = CullingMode::AlwaysAnimate;
    bool rootMotion = false, optimizable = false;

    void Disabled() override;

  private:
    using Kind = AnimatorGraph::Kind;

    struct Playing {
        int state = -1;
        double share = 0;
        float speed = 1; // of the last evaluation
    };

    struct Order {
        enum : std::uint8_t { None, Jump, Fade } kind = None;

        bool inSeconds = false, startInSeconds = false;
        int state = -1;
        float fade = 0, start = 0;
    };

    struct Layer {
        Playing current, next;
        double faded = 0, fadeLength = 0; // seconds
        Playing stray;                    // was being faded in when another fade began; its share of the pose stays
        float strayShare = 0;
        float weight = 1;
        Order order;
    };

    void Advance(double seconds) override;
    bool Ready() const; // brings the layers up to date with controller and object
    void ToStart() const;
    void Ask(StateKey state, int layer, Order order);
    void Obey(Layer& layer, const AnimatorGraph::Layer& graph);
    void Begin(Layer& layer, const AnimatorGraph::Layer& graph, int state, double start, double seconds);
    void Move(Playing& playing, const AnimatorGraph::Layer& graph, double seconds, std::vector<DueCall>& due);
    void TakeTransition(Layer& layer, const AnimatorGraph::Layer& graph);
    bool Holds(const AnimatorGraph::Transition& transition, const Playing& current) const;
    void Pose();

    const AnimatorGraph::Layer& GraphOf(int layer) const { return graph->layers[static_cast<std::size_t>(layer)]; }

    const std::shared_ptr<const AnimationClip>& ClipOf(const AnimatorGraph::State& state) const;
    double LengthOf(const AnimatorGraph::State& state) const;                        // of the clip
    double PassOf(const AnimatorGraph::Layer& states, const Playing& playing) const; // seconds at animator speed 1
    float SpeedOf(const AnimatorGraph::State& state) const;
    StateInfo InfoOf(int layer, const Playing& playing) const;

    bool HasLayer(int layer) const { return Ready() && layer >= 0 && layer < static_cast<int>(layers.size()); }

    void Set(std::string_view name, Kind kind, float value);
    float Get(std::string_view name, Kind kind) const;
    int Find(StateKey parameter, Kind kind) const;
    void Warn(std::string_view what, StateKey key) const;

    Ref<AnimatorController> controller;
    std::shared_ptr<Engine::Avatar> avatar;
    float speed = 1;
    bool warns = true;

    // Follows the controller, also when data or a copy has set that.
    mutable Ref<AnimatorController> known;
    mutable std::shared_ptr<const AnimatorGraph> graph;
    mutable std::vector<Layer> layers;
    mutable std::vector<float> values; // of the parameters
    mutable bool atStart = false;
    mutable std::uint32_t switches = 0; // of the object, when it left the start
    Rig rig;

    DESCRIBE_CLASS(Animator, (AnimationPlayer)) {
        MEMBERS(Animator, controller, avatar, speed, warns, cullingMode, rootMotion, optimizable)
        d.Member("Play", &Animator::PlayNamed, Defaults(AnyLayer, NoStart));
        d.Member("Fade", &Animator::FadeNamed, Defaults(AnyLayer, NoStart));
        d.Member("FadeSeconds", &Animator::FadeSecondsNamed, Defaults(AnyLayer, NoStart));
        d.Member("SetTrigger", &Animator::SetTriggerNamed);
        d.Member("Current", &Animator::Current, Defaults(0));
        d.Member("Next", &Animator::Next, Defaults(0));
        d.Member("IsFading", &Animator::IsFading, Defaults(0));
        d.Member("CurrentClips", &Animator::CurrentClips, Defaults(0));
        MEMBERS(Animator, Update, LayerCount, LayerName, LayerWeight, SetLayerWeight, HasState, SetBool, SetInt,
                SetFloat, Bool, Int, Float, Speed, SetSpeed, Controller, SetController, IsReady, Rebind, SetWarnings)
    }

    void PlayNamed(std::string_view state, int layer, float start) { Play(state, layer, start); }

    void FadeNamed(std::string_view state, float share, int layer, float start) { Fade(state, share, layer, start); }

    void FadeSecondsNamed(std::string_view state, float seconds, int layer, float startSecond) {
        FadeSeconds(state, seconds, layer, startSecond);
    }

    void SetTriggerNamed(std::string_view name) { SetTrigger(name); }
};
} // namespace Engine
