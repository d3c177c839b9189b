#include "engine/animation/AnimationPlayer.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/AuthoredCall.h"
#include "engine/tween/FrameLength.h"

namespace Engine {
REGISTER(AnimationPlayer)

namespace {
std::vector<AnimationPlayer*> players; // those that run, in order of enabling, with gaps
bool gaps = false;
} // namespace

static App::Stage stage(App::Phase::Animation, &AnimationPlayer::AdvanceAll);

void AnimationPlayer::Enabled() {
    if (slot >= 0) return;
    slot = static_cast<std::int32_t>(players.size());
    players.push_back(this);
}

void AnimationPlayer::Disabled() {
    if (slot < 0) return;
    players[static_cast<std::size_t>(std::exchange(slot, -1))] = nullptr;
    gaps = true;
}

void AnimationPlayer::AdvanceAll() {
    static FrameLength length;
    length.Next();
    for (std::size_t i = 0, end = players.size(); i < end; ++i)
        if (players[i]) Log::Guard("animation", [&] { players[i]->Advance(length.scaled); });
    if (!std::exchange(gaps, false)) return;
    std::erase(players, nullptr);
    for (std::size_t i = 0; i < players.size(); ++i) players[i]->slot = static_cast<std::int32_t>(i);
}

void AnimationPlayer::Collect(const std::shared_ptr<const AnimationClip>& clip, double from, double to,
                              std::vector<DueCall>& due) {
    if (clip->calls.empty() || from == to || !std::isfinite(from) || !std::isfinite(to)) return;
    // Forwards from a moment up to before the next one, backwards down to before it: each moment belongs to one step.
    const bool forward = to > from;
    const double low = forward ? from : to, high = forward ? to : from;
    // A call at the very end of a pass also stands at the beginning of the next one.
    const double first = clip->loops ? std::floor(low) - 1 : 0;
    const int passes = clip->loops ? Clamp(Cut(std::floor(high) - first), 0, 1000) : 0;
    const std::size_t count = clip->calls.size();
    for (int p = 0; p <= passes; ++p)
        for (std::size_t n = 0; n < count; ++n) {
            const std::size_t i = forward ? n : count - 1 - n;
            const double at = first + (forward ? p : passes - p) +
                              static_cast<double>(clip->calls[i].time) / static_cast<double>(clip->length);
            if (forward ? at >= low && at < high : at > low && at <= high) due.push_back({clip, i});
        }
}

void AnimationPlayer::RunCalls(std::vector<DueCall> due) {
    const Ref<SceneObject> object = Object();
    for (const DueCall& one : due) {
        const AnimationClip::Call& call = one.clip->calls[one.index];
        if (!object) return;
        AuthoredCall{object, call.method, call.object.empty() ? call.argument : Value(object->Child(call.object))}();
    }
}

} // namespace Engine
