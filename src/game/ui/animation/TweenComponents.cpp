/*
 * Builds small UI motions on the engine's tweens. In the PlayAndRewind family, Play and Rewind
 * call the virtual Build, which picks the ends and the delay, and then add ease and callback. The
 * slider, time scale and character components keep handles to their tweens, through which later
 * calls finish, stop or resume them. The character's bob and hop move the same rectangle, so the
 * bob pauses when a hop starts.
 */
#include "game/ui/animation/TweenComponents.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiTweens.h"

REGISTER(Game::PlayAndRewind, Game::Fade, Game::Rotater, Game::Scaler, Game::Translator, Game::SliderAnimation,
         Game::UI_OpenTimeScaleAnimation, Game::WeaponGirlAnimation, UICardMainEffect)

using namespace Engine;

namespace Game {
// Returns the start and the end of a way.
template <class T>
static std::pair<T, T> Ends(bool isForward, T from, T to) {
    return isForward ? std::pair(from, to) : std::pair(to, from);
}

Tween PlayAndRewind::Play(const Action& onFinish) { return Build(Way::Forward).Ease(mode).OnComplete(onFinish); }

Tween PlayAndRewind::Rewind(const Action& onFinish) { return Build(Way::Backward).Ease(mode).OnComplete(onFinish); }

void PlayAndRewind::Enabled() {
    if (autoPlay) Play();
}

Tween Fade::Build(Way way) {
    const auto [start, end] = Ends(way == Way::Forward, from, to);
    // The graphics are gathered once, at the build, and may be destroyed while the tween runs,
    // hence the test of each reference.
    const auto paint = [graphics = Object()->AllBelow<Graphic>()](Color color) {
        for (const Ref<Graphic>& graphic : graphics)
            if (graphic) graphic->SetColor(color);
    };
    return Tween::Run(start, end, duration, paint).From(start).For(Object()).Delay(way == Way::Forward ? delay : 0);
}

Tween Rotater::Build(Way way) {
    const auto [start, end] = Ends(way == Way::Forward, Rotation::FromAngles(from), Rotation::FromAngles(to));
    return Tween::Turn(Object(), end, duration).From(start).Delay(way == Way::Forward ? delay : 0);
}

Tween Scaler::Build(Way way) {
    const auto [start, end] = Ends(way == Way::Forward, from, to);
    const bool isRealTime = way == Way::Forward && TimeScaleIndependent;
    return Tween::Scale(Object(), end, duration).From(start).Delay(delay).RealTime(isRealTime);
}

Tween Translator::Build(Way way) {
    const auto [start, end] = Ends(way == Way::Forward, from, to);
    if (isUI) return UiTween::Move(Object()->GetOrAdd<UiRect>(), end.XY(), duration).From(start.XY()).Delay(delay);
    return Tween::Move(Object(), end, duration).From(start).Delay(delay);
}

// One float carries two numbers: the whole part counts laps and the rest is the slider's value.
// DoAnim(0.5, 0.25, 2) runs from 0.5 to 2.25, so the slider fills twice and stops at 0.25, with
// onFull(1) and onFull(2) on the way. A negative `times` counts as 0.
void SliderAnimation::DoAnim(float start, float end, int times) {
    start = Clamp01(start);
    const auto show = [self = Ref(this), slider = Object()->Get<Slider>(),
                       shownLaps = Cut(start)](float value) mutable {
        const int laps = Cut(value);
        slider->SetValue(value - static_cast<float>(laps));
        // Fires when the count changes, not once per lap: a long frame from 0.9 to 2.1 raises just
        // onFull(2).
        if (std::exchange(shownLaps, laps) != laps) self->onFull(laps);
    };
    tweener = Tween::Run(start, Clamp01(end) + static_cast<float>(std::max(times, 0)), Duration, show)
                  .For(this)
                  .Delay(Delay)
                  .OnComplete({this, [this] { onCompleted(); }});
}

void UI_OpenTimeScaleAnimation::ShowCanvasFadeAnimation(float time, const Action& OnComplete) {
    const Ref<SceneObject> panel = Object()->Child("Panel");
    // Without the panel or its canvas group the tween still runs, so the callback comes all the
    // same. `alpha` keeps the value reached, from which the next call starts.
    const auto show = [self = Ref(this), group = panel ? panel->Get<CanvasGroup>() : nullptr](float value) {
        if (self) self->alpha = value;
        if (group) group->alpha = value;
    };
    Tween::Run(alpha, 0, time, show).RealTime().OnComplete(OnComplete);
}

void UI_OpenTimeScaleAnimation::ShowTimeScaleAnimation(float time, float from, float to, const Action& OnComplete,
                                                       std::string_view type, float delayTime) {
    const Ease ease = type == "linear" ? Ease::Linear : type == "outcirc" ? Ease::OutCirc : Ease::OutCubic;
    // The old change has to end first, or two tweens would write the scale and the handle to the
    // first would be lost.
    StopTimeScaleAnimation();
    // Real time is needed because this tween sets the very scale that would slow it: starting from
    // 0, a scaled tween would never advance.
    timeScaleTween = Tween::Run(from, to, time, &Time::SetScale)
                         .From(from)
                         .Ease(ease)
                         .Delay(delayTime)
                         .RealTime()
                         .OnComplete(OnComplete);
}

void UI_OpenTimeScaleAnimation::StopTimeScaleAnimation() { timeScaleTween.Kill(/*complete=*/true); }

Tween WeaponGirlAnimation::OutAndBack(const Tween& out, const Tween& back) {
    return Tween::Sequence().For(this).Then(out.Ease(inEase)).Then(back.Ease(outEase));
}

Tween WeaponGirlAnimation::Bob(Vec2 top, float seconds) {
    const Ref<UiRect> rect = Object()->GetOrAdd<UiRect>();
    // The way back ends at zero, so the picture comes to rest at anchored position (0, 0),
    // wherever it was before.
    return OutAndBack(UiTween::Move(rect, top, seconds), UiTween::Move(rect, {}, seconds));
}

void WeaponGirlAnimation::StartBreathing() {
    constexpr int endless = -1;
    const Ref<SceneObject>& picture = Object();
    seqScale = OutAndBack(Tween::Scale(picture, Vec3::One * scale, scaleDuration),
                          Tween::Scale(picture, Vec3::One, scaleDuration));
    seqMove = Bob(endValue, anchorPosDuration);
    seqRotate = OutAndBack(Tween::TurnLocal(picture, Rotation::FromAngles(rotate), rotateDuration),
                           Tween::TurnLocal(picture, Rotation::Identity, rotateDuration));
    for (const Tween& motion : {seqScale, seqMove, seqRotate}) motion.Loops(endless).Delay(DelayTime);
}

void WeaponGirlAnimation::SetActive(bool active) {
    // `seqScale` answers for all three motions, as they are built together. If they exist, they go
    // on from where they were paused.
    if (active && !seqScale.IsAlive()) StartBreathing();
    for (const Tween& motion : {seqScale, seqMove, seqRotate}) {
        if (active)
            motion.Play();
        else
            motion.Pause();
    }
}

void WeaponGirlAnimation::OnTouch(bool active) {
    if (!active) {
        seqTouchMove.Pause();
        return;
    }

    seqMove.Pause();
    if (seqTouchMove.IsPlaying()) return;
    seqTouchMove.Kill();
    seqTouchMove = Bob(touchEndValue, touchAnchorPosDuration);
    // The hop ends at rest, so a fresh bob starts there instead of the old one resuming halfway.
    // If the breathing was paused during the hop, `seqScale` shows it, and the new bob waits too.
    seqTouchMove.OnComplete({this, [this] {
                                 seqMove.Kill();
                                 seqMove = Bob(endValue, anchorPosDuration).Loops(-1);
                                 if (!seqScale.IsPlaying()) seqMove.Pause();
                             }});
}
} // namespace Game

void UICardMainEffect::SetTweenStart() {
    const Ref<TweenAnimation> animation = Object()->Get<TweenAnimation>();
    animation->SetEnabled(true);
    animation->Play();
}

void UICardMainEffect::SetTweenStop() {
    const Ref<TweenAnimation> animation = Object()->Get<TweenAnimation>();
    animation->SetEnabled(false);
    animation->Pause();
}
