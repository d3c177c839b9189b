/*
 * Runs the tweens behind the handles. Once a frame UpdateAll walks the shared list and hands each
 * playing run its time; Frame uses up the delay, GoTo guards against lost references, and Step
 * moves the position, calls the virtual Show and tells the callbacks. A glide writes one value to
 * its channel, while a sequence steps its member runs itself, which is why they leave the list.
 * End only marks a run; RemoveEnded takes it out after the pass and releases what it holds.
 */
#include "engine/tween/TweenRun.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/scene/App.h"
#include "engine/scene/Component.h"
#include "engine/tween/FrameLength.h"
#include <cmath>

namespace Engine {
namespace {
constexpr double Tolerance = 1e-6; // so that sums of frame lengths don't cost a frame
// Starts at 1 because a run's notIn starts at 0, which must not match the first pass.
std::uint32_t pass = 1;
bool passing = false;
App::Stage stage(App::Phase::Tweens, &TweenRun::UpdateAll);
} // namespace

template <class Work>
bool TweenRun::Reach(Work work) {
    try {
        work();
        return true;
    } catch (const TweenTargetGone&) {
        return false;
    } catch (const MissingReference&) {
        if (!IsTargetGone()) Log::Exception("tween");
        return false;
    }
}

// A reference that was never set has the id 0, so a tween without a target isn't taken for one
// that lost it.
bool TweenRun::IsTargetGone() const { return !target && target.Id() != 0; }

std::vector<std::shared_ptr<TweenRun>>& TweenRun::All() {
    static auto& all = *new std::vector<std::shared_ptr<TweenRun>>; // handles may be used until the very end
    return all;
}

void TweenRun::UpdateAll() {
    static FrameLength length;
    length.Next();

    auto& all = All();
    passing = true;
    bool hasGaps = false;
    // The end is fixed beforehand and entries are reached by index, because callbacks may enlist
    // tweens and so make the vector grow.
    for (std::size_t i = 0, end = all.size(); i < end; ++i) {
        TweenRun* run = all[i].get();
        // The base check is called by its qualified name, which spares a read of the channel for
        // every glide in every frame.
        if (run && !run->ended) {
            // One at rest that nobody can reach any more goes, too.
            if (run->TweenRun::IsTargetGone() || (!run->playing && !run->target && all[i].use_count() == 1))
                run->End(false);
            else if (!run->playing && run->rest == Rest::End && !run->keep)
                run->End(true); // it was kept until now
            else if (run->playing && run->notIn != pass)
                run->Frame(run->real ? length.real : length.scaled);
        }
        hasGaps |= !all[i] || all[i]->ended;
    }
    passing = false;
    ++pass;
    if (hasGaps) RemoveEnded();
}

void TweenRun::RemoveEnded() {
    auto& all = All();
    std::vector<std::shared_ptr<TweenRun>> gone; // what they release may use tweens
    std::size_t kept = 0;
    for (auto& run : all) {
        if (run && !run->ended) {
            // A slot must always match the index, since Enlist and BecomeMember clear the entry by
            // it. From A, a gap, an ended B and C, A keeps slot 0, C gets slot 1 and B goes to the
            // released ones.
            run->slot = static_cast<std::int32_t>(kept);
            if (&all[kept] != &run) all[kept] = std::move(run);
            ++kept;
        } else if (run) {
            gone.push_back(std::move(run));
        }
    }
    all.resize(kept);
    for (auto& run : gone) run->Release();
}

void TweenRun::Enlist() {
    auto& all = All();
    auto self = shared_from_this();
    // The old entry becomes a gap instead of being erased, so the indices of a pass under way stay
    // valid.
    if (slot >= 0) all[static_cast<std::size_t>(slot)] = nullptr;
    slot = static_cast<std::int32_t>(all.size());
    all.push_back(std::move(self));
    if (passing) notIn = pass;
}

void TweenRun::BecomeMember() {
    if (slot >= 0) All()[static_cast<std::size_t>(std::exchange(slot, -1))] = nullptr;
    member = true;
    playing = false;
    position = 0;
    // At rest at its start, it is passed over by a backward sweep until it has run forward.
    rest = Rest::Start;
}

void TweenRun::Frame(double seconds) {
    if (wait > 0 && !backwards) {
        wait -= seconds;
        if (wait > Tolerance) return;
        // What the frame has left after the delay goes into the movement: with 0.05 to wait and a
        // frame of 0.08, the tween moves by 0.03.
        seconds = std::max(0.0, -wait);
        wait = 0;
    }
    GoTo(backwards ? position - seconds : position + seconds, !backwards, true);
}

void TweenRun::GoTo(double to, bool forward, bool tell) {
    if (!Reach([&] { Step(to, forward, tell); })) return End(false);
    // A callback that started the tween again has set playing, so the run survives.
    if (rest == Rest::End && !playing && !keep) End(tell);
}

void TweenRun::Step(double to, bool forward, bool tell) {
    const double total = Total();
    // The tolerance applies only to the limit that the tween is heading for; otherwise a first
    // tiny step away from the other limit would be pulled back.
    if (to >= (forward ? total - Tolerance : total)) to = total;
    if (to <= (forward ? 0 : Tolerance)) to = 0;
    const std::uint32_t order = ++orders; // a callback that steers this tween ends this step
    updated = true;
    if (tell && playDue) {
        playDue = false;
        Tell(Played);
        if (orders != order) return;
    }
    try {
        // Marked as begun before Begin runs, so a Begin that throws isn't tried again.
        if (!std::exchange(begun, true)) Begin();
        Show(std::exchange(position, to), to, forward);
    } catch (const MissingReference&) {
        // Left to Reach, which decides whether the run ends in silence. Other exceptions are
        // logged and the step goes on.
        throw;
    } catch (...) {
        Log::Exception("tween");
    }
    if (orders != order) return;
    if (tell) Tell(Updated);
    if (orders != order) return;
    // The direction decides as well: with a total of 0 both limits coincide, and forward gives
    // End, backward Start.
    rest = forward && to == total ? Rest::End : !forward && to == 0 ? Rest::Start : Rest::None;
    if (rest == Rest::None) return;
    // The state is final before the last callback, so that it can play or restart the tween.
    playing = false;
    completed = rest == Rest::End;
    if (!completed) playDue = true;
    if (tell) Tell(completed ? Completed : Rewound);
}

void TweenRun::Play(bool toTheEnd) {
    if (ended || rest == (toTheEnd ? Rest::End : Rest::Start)) return;
    if (playing && backwards == !toTheEnd) return;
    ++orders;
    backwards = !toTheEnd;
    // One that hasn't moved yet goes to the back of the list, which keeps the list in order of
    // start.
    if (!playing && !updated) Enlist();
    // When playDue is still set, Step tells Played at the first movement; telling it here too
    // would double it.
    const bool resumes = !playing && !playDue;
    playing = true;
    rest = Rest::None;
    if (passing) notIn = pass;
    if (resumes) Tell(Played);
}

void TweenRun::Restart(bool withDelay) {
    if (ended) return;
    backwards = false;
    // Shows the start at once, and tells Rewound, before the delay begins anew.
    if (begun && position > 0 && !Reach([&] { Step(0, false, true); })) return End(false);
    ++orders;
    wait = withDelay ? delay : 0;
    position = 0;
    playing = playDue = true;
    rest = Rest::None;
    if (passing) notIn = pass;
}

void TweenRun::End(bool tell) {
    // Only the first call counts, so Killed can't be told twice.
    if (std::exchange(ended, true)) return;
    ++orders;
    playing = false;
    if (tell) Tell(Killed);
}

void TweenRun::Tell(Moment moment) {
    if (calls[moment]) Log::Guard("tween callback", calls[moment]);
}

void TweenRun::Release() {
    for (auto& call : calls) call = nullptr;
}

bool TweenRun::RunsBack(double loop) const { return loopKind == LoopKind::ToAndFro && std::fmod(loop, 2) == 1; }

// With a length of 2 and three loops to and fro, 2.5 lies 0.5 into loop 1, which runs back, so the
// time is 1.5. At 6 the loop is held at 2 rather than 3, which gives the end of the last loop and
// not the start of another.
TweenRun::Spot TweenRun::At(double at) const {
    if (loops == 1) return {0, at};
    if (std::isinf(length)) return {0, at};
    Spot spot{0, 0};
    if (length > 0) spot = {std::floor(at / length), 0};
    if (loops > 0 && spot.loop >= loops) spot.loop = loops - 1;
    spot.time = Clamp(at - spot.loop * length, 0, length);
    if (RunsBack(spot.loop)) spot.time = length - spot.time;
    return spot;
}

float TweenRun::Way(double share) const {
    return curve ? curve->At(static_cast<float>(share)) : Eased(ease, static_cast<float>(share));
}

void GlideRun::Write(TweenValue value) {
    // Works on a copy, so start and end keep their fractions.
    if (snaps)
        for (double& part : value.parts) part = std::nearbyint(part);
    channel->Write(value);
}

void GlideRun::StartFrom(const TweenValue& value) {
    start = value;
    hasStart = true;
    if (!Reach([&] { Write(value); })) End(false);
}

void GlideRun::StartFromPresent() {
    if (!Reach([&] { start = channel->Read(); })) return End(false);
    hasStart = true;
}

void GlideRun::Begin() {
    // Read at the first movement, after any delay, unless a start was given before.
    if (!hasStart) start = channel->Read();
    hasStart = true;
    // From here on the end is absolute.
    if (std::exchange(relative, false)) end = start + end;
}

void GlideRun::Show(double, double to, bool forward) {
    // Without a length it is at the end of its last loop, or back at the start.
    const double share = length > 0 ? At(to).time / length : forward && !RunsBack(loops - 1);
    const float way = Way(share);
    Write(shape ? shape->At(start, end, way) : Between(start, end, way));
}

// A getter usually reads what the setter writes.
bool GlideRun::IsTargetGone() const {
    if (TweenRun::IsTargetGone()) return true;
    try {
        channel->Read();
        return false;
    } catch (const MissingReference&) {
        return true;
    }
}

void GlideRun::Release() {
    // Only for a run that has ended, since reading and writing use the channel without a check.
    TweenRun::Release();
    channel.reset();
    shape.reset();
}

void SequenceRun::Add(std::shared_ptr<TweenRun> run, double place) {
    run->BecomeMember();
    // A member at 1 with a delay of 0.5 and two loops of 1 stretches the sequence to at least 3.5.
    // An endless member makes it infinite.
    length = std::max(length, place + run->delay + run->Total());
    parts.push_back({std::move(run), place});
}

void SequenceRun::Show(double from, double to, bool forward) {
    const std::uint32_t order = orders;
    const double before = At(from).loop;
    const Spot spot = At(to);
    // With a length of 2, a step from 1.9 to 4.1 sweeps to 2, goes back to 0 without callbacks and
    // then on to 0.1. To and fro, a new loop begins where the last one ended, so nothing needs
    // resetting.
    if (before != spot.loop) {
        // The loop that it leaves runs to its end. Whatever lies between is skipped, then the new one begins.
        Sweep(forward != RunsBack(before) ? length : 0, forward != RunsBack(before), true);
        if (orders != order) return;
        const double begin = forward != RunsBack(spot.loop) ? 0 : length;
        if (begin != now) Sweep(begin, begin > now, false);
    }
    const bool eased = length > 0 && !std::isinf(length) && (curve || ease != Ease::Default);
    // An ease may overshoot, but there is nothing to show outside the loop.
    const double time = eased ? Clamp(Way(spot.time / length) * length, 0, length) : spot.time;
    Sweep(time, time == now ? forward != RunsBack(spot.loop) : time > now, true);
}

void SequenceRun::Sweep(double to, bool forward, bool tell) {
    // If a callback of a member steers the sequence, orders changes and the rest of this sweep is
    // dropped.
    const std::uint32_t order = orders;
    now = to;
    for (std::size_t i = 0, count = parts.size(); i < count && orders == order; ++i) {
        const auto& [shared, place] = parts[forward ? i : count - 1 - i];
        TweenRun* run = shared.get();
        const double time = to - place - run->delay, total = run->Total();
        if (run->ended || run->rest == (forward ? Rest::End : Rest::Start)) continue;
        // Skips members not yet reached in this direction. For a total of 2, going back to time 2
        // leaves the member alone, while a negative time goes on to Step, which brings it to its
        // start. The test for time above 0 lets a member without length be undone at its very
        // place.
        if (forward ? time < 0 : time >= total && time > 0) continue;
        // A member whose reference is missing ends alone; the others go on.
        if (!run->Reach([&] { run->Step(time, forward, tell); })) run->End(false);
    }
}

void SequenceRun::Release() {
    TweenRun::Release();
    // The parts are taken out first, so nothing released here can find them in the sequence.
    for (Part& part : std::exchange(parts, {})) {
        part.run->End(false);
        part.run->Release();
    }
}
} // namespace Engine
