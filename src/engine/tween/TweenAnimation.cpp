/*
 * Turns authored fields into a tween and drives it through the life of its component. Build makes
 * a paused tween that is kept at its end, and Built does so lazily, whenever the present handle is
 * dead. Play, PlayBackwards and Restart go through Built, while Pause, Complete, Kill and Rewind
 * touch only a tween that is already there. Started and Enabled share the work of playing by
 * itself: the first start comes from Started, a later one from the flag that Disabled leaves.
 */
#include "engine/tween/TweenAnimation.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(TweenAnimation)

static Tween Shaped(const TweenAnimation& a, const Ref<SceneObject>& object) {
    const Vec3 end = a.end.XYZ();
    switch (a.kind) {
    case TweenKind::Move:
        return Tween::Move(object, end, a.seconds);
    case TweenKind::MoveLocal:
        return Tween::MoveLocal(object, end, a.seconds);
    case TweenKind::Scale:
        return Tween::Scale(object, end, a.seconds);
    case TweenKind::Turn:
        return Tween::TurnLocal(object, Rotation::FromAngles(end), a.seconds);
    case TweenKind::Spin:
        return Tween::Spin(object, end, a.seconds);
    case TweenKind::LookAt:
        return Tween::LookAt(object, end, a.seconds);
    case TweenKind::Follow:
        return Tween::Follow(object, a.points, a.seconds);
    case TweenKind::FollowLocal:
        return Tween::FollowLocal(object, a.points, a.seconds);
    case TweenKind::Shake:
        return Tween::ShakeLocal(object, a.seconds, end, a.vibrations, a.randomness);
    case TweenKind::Punch:
        return Tween::PunchScale(object, end, a.seconds, a.vibrations, a.elasticity);
    case TweenKind::Member:
    case TweenKind::Text:
        break;
    }
    // With no component named, the member is looked for on the object itself.
    Ref<Object> part = object;
    if (!a.component.empty()) part = object->Get(a.component);
    if (!part) throw Error(object->Name() + " has no component \"" + a.component + "\" for its tween.");
    return a.kind == TweenKind::Text ? Tween::Text(part, a.member, a.text, a.seconds)
                                     : Tween::Member(part, a.member, a.end, a.seconds);
}

Tween TweenAnimation::Build() {
    Tween built = Shaped(*this, target ? target : Object());
    const bool shaken = kind == TweenKind::Shake || kind == TweenKind::Punch;
    // Shake and Punch come with a linear ease that suits their swings, so the authored ease
    // mustn't replace it.
    if (!shaken) built.Ease(ease);
    if (curve && ease == Ease::OwnCurve) built.Ease(*curve);
    if (relative && !shaken) built.Relative();
    if (snap) built.Snap();
    // A turn glides between rotations, so its authored angles are converted here just as the end
    // is in Shaped.
    if (from) built.From(kind == TweenKind::Turn ? TweenValue(Rotation::FromAngles(from->XYZ())) : TweenValue(*from));
    // The callbacks read the call lists when they run, so changes to those lists need no Rebuild.
    Ref<TweenAnimation> self = this;
    return built.Delay(delay)
        .Loops(loops, loopKind)
        .RealTime(realTime)
        .Keep()
        .Paused()
        .OnPlay({self, [=] { RunCalls(self->onPlay); }})
        .OnComplete({self, [=] { RunCalls(self->onComplete); }})
        .OnRewind({self, [=] { RunCalls(self->onRewind); }});
}

Tween TweenAnimation::Built() {
    // If Build throws, the assignment doesn't happen and the old handle stays.
    if (!tween.IsAlive()) Log::Guard(Describe(), [&] { tween = Build(); });
    return tween;
}

void TweenAnimation::Play() { Built().Play(); }

void TweenAnimation::PlayBackwards() { Built().PlayBackwards(); }

void TweenAnimation::Pause() { tween.Pause(); }

void TweenAnimation::Complete() { tween.Complete(); }

void TweenAnimation::Kill(bool complete) { tween.Kill(complete); }

void TweenAnimation::Restart() { Built().Restart(); }

void TweenAnimation::Rewind() { tween.Rewind(); }

void TweenAnimation::Rebuild() {
    // Must be read before Kill, which leaves nothing playing.
    const bool played = tween.IsPlaying();
    tween.Kill();
    if (played)
        Play();
    else
        Built();
}

void TweenAnimation::SetEnd(Vec4 value, bool fromPresent) {
    // Stored as well, so that a later Build starts from the same end.
    end = value;
    tween.SetEnd(kind == TweenKind::Turn ? TweenValue(Rotation::FromAngles(value.XYZ())) : TweenValue(value),
                 fromPresent);
}

void TweenAnimation::Started() {
    if (playsByItself && !tween.IsPlaying()) Play();
}

void TweenAnimation::Enabled() {
    // The flag is cleared even if the tween doesn't play by itself, so it can't cause a restart
    // later.
    if (std::exchange(startsOver, false) && playsByItself) Restart();
}

// Switching off just this component while its object stays active doesn't count as a reason to
// start over.
void TweenAnimation::Disabled() { startsOver = IsBuilt() && !Object()->IsActive(); }

void TweenAnimation::Destroyed() { tween.Kill(); }
} // namespace Engine
