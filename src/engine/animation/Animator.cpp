/*
 * Plays the layers of a controller's graph and mixes them into one pose. Play and Fade only leave
 * an order in a layer; Advance carries it out or looks for a transition, moves the shares of the
 * playing states, ends finished fades, poses the rig and runs the passed calls last. Layers and
 * parameter values are caches built from the graph, so whatever reads them goes through Ready
 * first. When the controller or the object's switch count has changed, Ready rebuilds them, which
 * drops orders, fades and set parameters.
 */
#include "engine/animation/Animator.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(StateInfo, Animator)

constexpr double Tolerance = 1e-6; // seconds, so that sums of frame lengths don't cost a frame

// The layers

bool Animator::Ready() const {
    // The switch count is noted only in Advance, so it isn't compared while atStart holds: before
    // the first evaluation, each call could otherwise start over and lose the orders and
    // parameters just set.
    if (known != controller || static_cast<bool>(graph) != static_cast<bool>(controller)) {
        known = controller;
        graph = controller ? controller->Graph() : nullptr;
        ToStart();
    } else if (!atStart && switches != Object()->Switches())
        ToStart();
    return static_cast<bool>(graph);
}

void Animator::ToStart() const {
    atStart = true;
    layers.clear();
    values.clear();
    if (!graph) return;
    for (const auto& parameter : graph->parameters) values.push_back(parameter.value);
    for (const auto& layer : graph->layers) {
        Layer& one = layers.emplace_back();
        one.current.state = layer.states.empty() ? -1 : layer.start;
        one.weight = layer.weight;
    }
}

void Animator::Disabled() {
    AnimationPlayer::Disabled();
    // With only the component off, the layers keep their place and go on from there.
    if (!Object()->IsActive()) ToStart();
}

void Animator::Rebind() {
    // ToStart builds from the graph, which Ready must fetch first if the controller was changed by
    // other means than SetController.
    Ready();
    ToStart();
    rig.Reset();
    rig.Forget();
}

void Animator::SetController(const Ref<AnimatorController>& value) {
    if (controller == value) return;
    controller = value;
    known = nullptr; // the same one after none starts anew
    graph = nullptr;
    Ready();
}

void Animator::SetAvatar(std::shared_ptr<Engine::Avatar> value) {
    avatar = std::move(value);
    rig.Forget();
}

bool Animator::IsReady() const { return Ready() && !layers.empty() && Object()->IsActive(); }

// Asking for a state

void Animator::Play(StateKey state, int layer, float start) {
    Ask(state, layer, {.kind = Order::Jump, .start = start});
}

void Animator::PlaySeconds(StateKey state, int layer, float start) {
    Ask(state, layer, {.kind = Order::Jump, .startInSeconds = true, .start = start});
}

void Animator::Fade(StateKey state, float share, int layer, float start) {
    Ask(state, layer, {.kind = Order::Fade, .fade = share, .start = start});
}

void Animator::FadeSeconds(StateKey state, float seconds, int layer, float start) {
    Ask(state, layer,
        {.kind = Order::Fade, .inSeconds = true, .startInSeconds = true, .fade = seconds, .start = start});
}

void Animator::Ask(StateKey state, int layer, Order order) {
    if (!Ready()) return Warn("no controller to play", state);
    const int first = layer < 0 ? 0 : layer, end = layer < 0 ? LayerCount() : layer + 1;
    for (int i = first; i < end && i < LayerCount(); ++i) {
        order.state = GraphOf(i).Find(state.hash);
        if (order.state < 0) continue;
        // There is one order for each layer, so a second request before the next evaluation
        // replaces the first.
        layers[static_cast<std::size_t>(i)].order = order;
        return;
    }
    Warn("no state", state);
}

void Animator::Warn(std::string_view what, StateKey key) const {
    if (!warns) return;
    const std::string name = key.name.empty() ? std::to_string(key.hash) : "\"" + std::string(key.name) + "\"";
    Log::Warning(Describe() + " has " + std::string(what) + " " + name + ".");
}

// Evaluation

void Animator::Advance(double seconds) {
    if (!Ready()) return;
    atStart = false;
    switches = Object()->Switches();
    const double moved = seconds * speed;
    std::vector<DueCall> due;
    for (std::size_t i = 0; i < layers.size(); ++i) {
        Layer& layer = layers[i];
        if (layer.current.state < 0) continue;
        const auto& states = graph->layers[i];
        // Noted before Obey, which empties the order. An ordered layer takes no transition in the
        // same evaluation, even if the order left its state as it was.
        const bool ordered = layer.order.kind != Order::None;
        if (ordered) Obey(layer, states);
        Move(layer.current, states, moved, due);
        if (layer.next.state >= 0) {
            Move(layer.next, states, moved, due);
            const std::size_t heard = due.size(); // nobody waits for the calls of an abandoned state
            if (layer.stray.state >= 0) Move(layer.stray, states, moved, due);
            due.resize(heard);
            // The size of the step counts, so a fade also ends when time runs backwards. It
            // includes the animator's speed: at speed 2, a fade of 0.2 seconds is over after 0.1.
            layer.faded += std::abs(moved);
        } else if (!ordered)
            TakeTransition(layer, states);
        if (layer.next.state >= 0 && layer.faded >= layer.fadeLength - Tolerance) {
            layer.current = layer.next;
            layer.next = layer.stray = {};
        }
    }
    Pose();
    // Run after the loop and the pose, when no reference into the layers is held any more: a call
    // may restart the animator or change its controller, which clears them.
    if (!due.empty()) RunCalls(std::move(due));
}

void Animator::Update(float seconds) {
    if (Object()->IsActive()) Advance(seconds);
}

void Animator::Obey(Layer& layer, const AnimatorGraph::Layer& states) {
    const Order order = std::exchange(layer.order, {});
    const AnimatorGraph::State& state = states.states[static_cast<std::size_t>(order.state)];
    double start = std::clamp<double>(order.start, -1e6, 1e6);
    if (order.startInSeconds) start /= LengthOf(state);
    // The order's own value is tested, as the clamp has turned an infinite start into a finite
    // one.
    if (!std::isfinite(order.start)) {
        // What plays already goes on. A state that is being faded in counts before the one that is left.
        if (layer.next.state == order.state) {
            // A jump ends the fade in favour of the incoming state at its present share; a fade
            // lets the running one finish.
            if (order.kind == Order::Jump) layer.current = std::exchange(layer.next, {});
            return;
        }
        if (layer.current.state == order.state) {
            if (order.kind == Order::Jump || layer.next.state < 0) {
                layer.next = {};
                return;
            }
            // Fading back to the state that is being left: it comes in again at the share it has
            // now, so its movement doesn't leap.
            start = layer.current.share;
        } else
            start = 0;
    }
    // A clip of 4 seconds at state speed 2 has a pass of 2 seconds, so a fade share of 0.25
    // becomes 0.5 seconds.
    const double fade = order.inSeconds ? order.fade : order.fade * PassOf(states, layer.current);
    Begin(layer, states, order.state, start, fade);
}

// Leaves out the animator's speed, since fades are counted in seconds already multiplied by it.
// For a state at speed 0 the clip's length is used, as the division has no result.
double Animator::PassOf(const AnimatorGraph::Layer& states, const Playing& playing) const {
    const AnimatorGraph::State& state = states.states[static_cast<std::size_t>(playing.state)];
    const double pace = std::abs(SpeedOf(state));
    return pace > 0 ? LengthOf(state) / pace : LengthOf(state);
}

void Animator::Begin(Layer& layer, const AnimatorGraph::Layer& states, int state, double start, double seconds) {
    Playing playing{state, start, speed * SpeedOf(states.states[static_cast<std::size_t>(state)])};
    // Taken before the old fade's numbers are overwritten: broken off after 0.3 of 0.5 seconds,
    // the incoming state keeps a stray share of 0.6. Next is only set with a positive fade length,
    // so this doesn't divide by zero.
    layer.strayShare = layer.next.state >= 0 ? static_cast<float>(layer.faded / layer.fadeLength) : 0;
    // Only one stray is kept, so a third fade drops the former one. Without a fade length there is
    // none, and the new state takes over at once.
    layer.stray = seconds > 0 ? layer.next : Playing();
    layer.next = {};
    layer.faded = 0;
    layer.fadeLength = seconds;
    (seconds > 0 ? layer.next : layer.current) = playing;
}

void Animator::Move(Playing& playing, const AnimatorGraph::Layer& states, double seconds, std::vector<DueCall>& due) {
    const AnimatorGraph::State& state = states.states[static_cast<std::size_t>(playing.state)];
    const float own = SpeedOf(state);
    const double before = playing.share;
    playing.speed = speed * own;
    // The seconds already include the animator's speed. 0.1 of them at a state speed of 2 in a
    // clip of 4 seconds add 0.05. The share isn't wrapped, so passes add up.
    playing.share += seconds * own / LengthOf(state);
    if (const auto& clip = ClipOf(state)) Collect(clip, before, playing.share, due);
}

// Tries the transitions in the graph's order and takes the first that holds, at most one in an
// evaluation.
void Animator::TakeTransition(Layer& layer, const AnimatorGraph::Layer& states) {
    for (const auto& transition : states.transitions) {
        if (transition.from >= 0 && transition.from != layer.current.state) continue;
        if (!Holds(transition, layer.current)) continue;
        bool triggered = false;
        for (const auto& condition : transition.conditions) {
            const auto parameter = static_cast<std::size_t>(condition.parameter);
            if (graph->parameters[parameter].kind != Kind::Trigger) continue;
            triggered = true;
            // Used up only once all conditions hold, so a trigger waits through fades and failed
            // tries. The layers share the parameters, so later ones no longer see it.
            values[parameter] = 0;
        }
        // Only a trigger leads from a state back into itself, or a flag would hold it at its beginning.
        if (transition.from < 0 && transition.to == layer.current.state && !triggered) continue;
        return Begin(layer, states, transition.to, 0, transition.fade * PassOf(states, layer.current));
    }
}

bool Animator::Holds(const AnimatorGraph::Transition& transition, const Playing& current) const {
    // Compared with the unwrapped share: a transition after 0.9 also holds in the second pass, at
    // 1.1.
    if (transition.after >= 0 && current.share < transition.after) return false;
    for (const auto& condition : transition.conditions) {
        const float value = values[static_cast<std::size_t>(condition.parameter)];
        using enum AnimatorGraph::Condition::Test;
        const bool holds = condition.test == Set     ? value != 0
                           : condition.test == Unset ? value == 0
                           : condition.test == Above ? value > condition.value
                           : condition.test == Below ? value < condition.value
                           : condition.test == Equal ? value == condition.value
                                                     : value != condition.value;
        if (!holds) return false;
    }
    return true;
}

void Animator::Pose() {
    if (controller->Bones().empty() && controller->Members().empty()) return;
    rig.Bind(*controller, Object(), avatar.get());
    for (std::size_t i = 0; i < layers.size(); ++i) {
        const Layer& layer = layers[i];
        // The first layer counts fully, whatever weight was set for it.
        const float weight = i == 0 ? 1 : Clamp01(layer.weight);
        const bool fades = layer.next.state >= 0;
        const float faded = fades ? static_cast<float>(layer.faded / layer.fadeLength) : 0;
        // The mix from before the new fade shrinks as a whole. In the first layer, with a stray
        // share of 0.6 and 0.25 faded, the stray gets 0.45, the current state 0.3 and the next one
        // 0.25.
        const float stray = fades && layer.stray.state >= 0 ? (1 - faded) * layer.strayShare : 0;
        const std::pair<const Playing*, float> parts[] = {{&layer.current, weight * (1 - faded - stray)},
                                                          {&layer.stray, weight * stray},
                                                          {&layer.next, weight * faded}};
        // Each covers a part of what was there before, so the earlier ones begin with more than their share.
        float left = 1 - parts[1].second - parts[2].second;
        // For parts of 0.3, 0.45 and 0.25, left goes through 0.3, 0.75 and 1, so the rig gets 1,
        // 0.6 and 0.25. It grows in the loop header, so that a skipped part counts too.
        for (std::size_t k = 0; k < 3; left += ++k < 3 ? parts[k].second : 0) {
            const auto& [playing, share] = parts[k];
            if (!(share > 0) || playing->state < 0) continue;
            const auto& state = graph->layers[i].states[static_cast<std::size_t>(playing->state)];
            if (const auto& clip = ClipOf(state))
                rig.Add(*controller, state.clip, SecondsAt(*clip, playing->share), share / left);
        }
    }
    rig.Show();
}

// Answers

const std::shared_ptr<const AnimationClip>& Animator::ClipOf(const AnimatorGraph::State& state) const {
    static const std::shared_ptr<const AnimationClip> none;
    if (state.clip < 0 || !controller) return none;
    // Looked up afresh each time, so a replaced clip counts at once, at the share already reached.
    return controller->Clips()[static_cast<std::size_t>(state.clip)].clip;
}

double Animator::LengthOf(const AnimatorGraph::State& state) const {
    if (state.clip < 0 || !controller) return 1;
    return controller->Clips()[static_cast<std::size_t>(state.clip)].clip->length;
}

float Animator::SpeedOf(const AnimatorGraph::State& state) const {
    return state.speedBy < 0 ? state.speed : state.speed * values[static_cast<std::size_t>(state.speedBy)];
}

StateInfo Animator::InfoOf(int layer, const Playing& playing) const {
    if (playing.state < 0) return {};
    const AnimatorGraph::State& state = GraphOf(layer).states[static_cast<std::size_t>(playing.state)];
    const auto& clip = ClipOf(state);
    // Takes the speed noted at the last evaluation, so a later SetSpeed doesn't show yet. A clip
    // of 2 seconds at speed 4 is told as 0.5.
    const double length = LengthOf(state), pace = std::abs(playing.speed);
    return {state.nameHash, state.pathHash, clip && clip->loops, static_cast<float>(playing.share),
            static_cast<float>(pace > 0 ? length / pace : length)};
}

StateInfo Animator::Current(int layer) const {
    return HasLayer(layer) ? InfoOf(layer, layers[static_cast<std::size_t>(layer)].current) : StateInfo();
}

StateInfo Animator::Next(int layer) const {
    return HasLayer(layer) ? InfoOf(layer, layers[static_cast<std::size_t>(layer)].next) : StateInfo();
}

std::vector<std::string> Animator::CurrentClips(int layer) const {
    if (!HasLayer(layer)) return {};
    const int state = layers[static_cast<std::size_t>(layer)].current.state;
    const auto clip = state < 0 ? nullptr : ClipOf(GraphOf(layer).states[static_cast<std::size_t>(state)]);
    return clip ? std::vector{clip->name} : std::vector<std::string>();
}

int Animator::LayerCount() const { return Ready() ? static_cast<int>(layers.size()) : 0; }

std::string Animator::LayerName(int layer) const { return HasLayer(layer) ? GraphOf(layer).name : ""; }

float Animator::LayerWeight(int layer) const {
    return HasLayer(layer) ? layers[static_cast<std::size_t>(layer)].weight : 0;
}

void Animator::SetLayerWeight(int layer, float weight) {
    if (HasLayer(layer)) layers[static_cast<std::size_t>(layer)].weight = weight;
}

bool Animator::HasState(int layer, int hash) const { return HasLayer(layer) && GraphOf(layer).Find(hash) >= 0; }

// Parameters

int Animator::Find(StateKey parameter, Kind kind) const {
    if (!Ready()) return -1;
    const int found = graph->FindParameter(parameter.hash);
    // The kind must match too: SetInt on a Float parameter warns and changes nothing.
    if (found >= 0 && graph->parameters[static_cast<std::size_t>(found)].kind == kind) return found;
    Warn("no such parameter", parameter);
    return -1;
}

void Animator::Set(std::string_view name, Kind kind, float value) {
    if (const int found = Find(name, kind); found >= 0) values[static_cast<std::size_t>(found)] = value;
}

float Animator::Get(std::string_view name, Kind kind) const {
    const int found = Find(name, kind);
    return found < 0 ? 0 : values[static_cast<std::size_t>(found)];
}

void Animator::SetTrigger(StateKey parameter) {
    // Stays set until a transition uses it or the layers start over; two calls before that count
    // as one.
    if (const int found = Find(parameter, Kind::Trigger); found >= 0) values[static_cast<std::size_t>(found)] = 1;
}
} // namespace Engine
