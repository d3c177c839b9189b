/*
 * Implements the handle by which a tween is made, set up and steered. Make and Sequence create a
 * run, enlist it and wrap it; the other calls check the shared run, then change its fields or hand
 * the work to it. Options such as Ease, Delay and Loops count until the run's first update, and
 * callbacks can be set until it ends. Play, Pause and their like go through Steered, which yields
 * nothing for a run that has ended or belongs to a sequence. Calls that don't apply are passed
 * over silently.
 */
#include "engine/tween/Tween.h"
#include "engine/Error.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/TweenRun.h"

namespace Engine {
REGISTER(Tween)

namespace {
// Null for a sequence and for an ended run as well, so options that need a start and an end value
// pass over those.
GlideRun* GlideOf(const std::shared_ptr<TweenRun>& run) {
    return run && !run->ended ? dynamic_cast<GlideRun*>(run.get()) : nullptr;
}

// Components answer to calls for their scene object, too.
bool Belongs(const TweenRun& run, const Ref<Object>& target) {
    if (!run.target) return false;
    if (run.target == target) return true;
    // This works one way only: a call for a scene object reaches the tweens of its components, but
    // a call for a component doesn't reach those of its scene object.
    auto* component = dynamic_cast<Component*>(run.target.Get());
    return component && component->Object() == target;
}

template <class Work>
void ForAll(const Ref<Object>& target, Work work) {
    if (!target) return;
    std::vector<std::shared_ptr<TweenRun>> found; // the calls may start others
    // The shared pointers collected here also keep each run in memory while an earlier one's
    // callbacks drop handles or end tweens.
    for (const auto& run : TweenRun::All())
        if (run && !run->ended && Belongs(*run, target)) found.push_back(run);
    for (auto& run : found) work(run);
}
} // namespace

void TweenChannel::RaiseGone() { throw TweenTargetGone("A tween's target has ended."); }

Tween Tween::Make(std::unique_ptr<TweenChannel> channel, const TweenValue& end, float seconds) {
    auto run = std::make_shared<GlideRun>();
    run->channel = std::move(channel);
    run->end = end;
    // A negative length and NaN both become 0.
    run->length = seconds > 0 ? seconds : 0;
    // Enlisted before any option is set. Those chained on afterwards still count, as they are
    // tested against `updated` and not against the start.
    run->Enlist();
    return Tween(std::move(run));
}

Tween Tween::Sequence() {
    auto run = std::make_shared<SequenceRun>();
    run->Enlist();
    return Tween(std::move(run));
}

// The place is the present length of the sequence, so the tween begins when all that was added
// before is over. A sequence can't be added to itself, and an ended tween is ignored.
Tween Tween::Then(const Tween& tween) const {
    if (auto* sequence = dynamic_cast<SequenceRun*>(run.get()); sequence && tween.IsAlive() && tween.run != run)
        sequence->Add(tween.run, sequence->length);
    return *this;
}

// Takes the place of the part added last. After Then(a), which lasts 2 seconds, and Then(b),
// Join(c) puts c at 2, beside b. In an empty sequence the place is 0.
Tween Tween::Join(const Tween& tween) const {
    if (auto* sequence = dynamic_cast<SequenceRun*>(run.get()); sequence && tween.IsAlive() && tween.run != run)
        sequence->Add(tween.run, sequence->parts.empty() ? 0 : sequence->parts.back().place);
    return *this;
}

// Options
Tween Tween::Ease(Engine::Ease ease) const {
    if (run && !run->updated) run->ease = ease;
    return *this;
}

Tween Tween::Ease(std::string_view name) const { return Ease(EaseNamed(name)); }

Tween Tween::Ease(Curve curve) const {
    if (run && !run->updated) run->curve = std::move(curve);
    return *this;
}

Tween Tween::Delay(float seconds) const {
    // `delay` keeps the full value for a later restart, while `wait` is what still lies ahead.
    // Rewind, GoTo and Complete set only `wait` to 0.
    if (run && !run->updated) run->delay = run->wait = seconds > 0 ? seconds : 0;
    return *this;
}

Tween Tween::Loops(int count, LoopKind kind) const {
    if (run && !run->updated) {
        run->loops = count ? count : 1;
        run->loopKind = kind;
    }
    return *this;
}

Tween Tween::RealTime(bool isReal) const {
    if (run && !run->updated) run->real = isReal;
    return *this;
}

Tween Tween::Relative() const {
    if (auto* glide = GlideOf(run); glide && !glide->updated) glide->relative = true;
    return *this;
}

Tween Tween::Snap() const {
    if (auto* glide = GlideOf(run)) glide->snaps = true;
    return *this;
}

Tween Tween::Paused() const {
    if (run && !run->updated) run->playing = false;
    return *this;
}

Tween Tween::For(const Ref<Object>& target) const {
    if (run) run->target = target;
    return *this;
}

Tween Tween::Keep(bool isKept) const {
    if (run) run->keep = isKept;
    return *this;
}

Tween Tween::From(const TweenValue& start) const {
    if (auto* glide = GlideOf(run)) {
        glide->StartFrom(start);
    }
    return *this;
}

Tween Tween::SetEnd(const TweenValue& end, bool fromPresent) const {
    if (auto* glide = GlideOf(run)) {
        glide->end = end;
        if (fromPresent) glide->StartFromPresent();
    }
    return *this;
}

// Callbacks
static Tween With(const Tween& tween, TweenRun* run, TweenRun::Moment moment, Callback<void()> call) {
    // There is one callback for each moment, so setting another of the same kind replaces the
    // first.
    if (run && !run->ended) run->calls[moment] = std::move(call);
    return tween;
}

Tween Tween::OnPlay(Callback<void()> call) const { return With(*this, run.get(), TweenRun::Played, std::move(call)); }

Tween Tween::OnUpdate(Callback<void()> call) const {
    return With(*this, run.get(), TweenRun::Updated, std::move(call));
}

Tween Tween::OnComplete(Callback<void()> call) const {
    return With(*this, run.get(), TweenRun::Completed, std::move(call));
}

Tween Tween::OnRewind(Callback<void()> call) const {
    return With(*this, run.get(), TweenRun::Rewound, std::move(call));
}

Tween Tween::OnKill(Callback<void()> call) const { return With(*this, run.get(), TweenRun::Killed, std::move(call)); }

// Steering. Members of a sequence are steered by that alone.
std::shared_ptr<TweenRun> Tween::Steered() const { return run && !run->ended && !run->member ? run : nullptr; }

void Tween::Play() const {
    // Goes on in the direction it had. One that has run backwards to its start turns forward, as
    // nothing is left for it in the other direction.
    if (auto held = Steered()) held->Play(!held->backwards || held->rest == TweenRun::Rest::Start);
}

void Tween::PlayForward() const {
    if (auto held = Steered()) held->Play(true);
}

void Tween::PlayBackwards() const {
    if (auto held = Steered()) held->Play(false);
}

void Tween::Pause() const {
    if (auto held = Steered()) held->playing = false;
}

void Tween::Restart(bool withDelay) const {
    if (auto held = Steered()) held->Restart(withDelay);
}

void Tween::Rewind() const {
    auto held = Steered();
    if (!held) return;
    held->wait = 0;
    // At position 0 there is no way to go back, so the jump and its callbacks are left out.
    if (held->position > 0) held->GoTo(0, false, true);
    // Cleared after the jump, so that the tween stands still even if a callback has set it going
    // again.
    held->playing = held->backwards = false;
}

void Tween::GoTo(float seconds, bool andPlay) const {
    auto held = Steered();
    if (!held) return;
    held->wait = 0;
    // Set before the jump, unlike in Rewind, so that a callback may still pause or resume the
    // tween and have its choice last.
    held->playing = andPlay;
    // The direction follows from the present position: from 3, a jump to 1 runs backwards and one
    // to 5 forwards. A jump to the same position counts as forwards.
    held->GoTo(seconds, seconds >= held->position, true);
}

void Tween::Complete(bool withCallbacks) const {
    auto held = Steered();
    // One that already rests at its end is left alone, so its callbacks aren't raised again.
    if (!held || held->loops < 0 || held->rest == TweenRun::Rest::End) return;
    held->wait = 0;
    held->GoTo(held->Total(), true, withCallbacks);
}

void Tween::Kill(bool complete) const {
    // A copy, since a callback may overwrite or destroy this very handle while the run is still
    // needed for End.
    auto held = run;
    if (!held) return;
    // Complete does nothing for an endless tween or a member of a sequence. End follows in any
    // case, and the value then stays where it is.
    if (complete) Tween(held).Complete();
    held->End(true);
}

bool Tween::IsPlaying() const { return run && run->playing; }

bool Tween::IsComplete() const { return run && run->completed; }

bool Tween::IsBackwards() const { return run && run->backwards; }

bool Tween::IsAlive() const { return run && !run->ended; }

// An empty handle counts as done. A tween paused halfway doesn't, because its `rest` is None, and
// so a routine that waits for it goes on waiting.
bool Tween::Done() const { return !IsAlive() || (!run->playing && run->rest != TweenRun::Rest::None); }

float Tween::Share() const {
    if (!run || run->loops < 0) return 0;
    const double total = run->Total();
    // The total covers all loops: 3 seconds into two loops of 2 seconds is 0.75. With a total of 0
    // there is nothing to divide by, and the share is 1 once completed and 0 before.
    return total > 0 ? static_cast<float>(run->position / total) : run->completed;
}

TweenValue Tween::StartValue() const { return run ? run->StartValue() : TweenValue(); }

TweenValue Tween::EndValue() const { return run ? run->EndValue() : TweenValue(); }

void Tween::CompleteAll(const Ref<Object>& target) {
    ForAll(target, [](auto& run) { Tween(run).Complete(); });
}

void Tween::KillAll(const Ref<Object>& target, bool complete) {
    ForAll(target, [=](auto& run) { Tween(run).Kill(complete); });
}

void Tween::RestartAll(const Ref<Object>& target) {
    ForAll(target, [](auto& run) { run->Restart(true); });
}
} // namespace Engine
