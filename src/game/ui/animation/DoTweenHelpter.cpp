/*
 * Builds tweens from plain arguments, so that a script can start one with a single call, and
 * registers these calls by name. The helper keeps no state: the caller holds the returned tween
 * and may hand it to Kill. The two components deal with tweens authored on objects instead. One
 * restarts its list and calls back through timers, and the other completes whatever is playing
 * below its object.
 */
#include "game/ui/animation/DoTweenHelpter.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/render/ImageEffect.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/UiTweens.h"

using namespace Engine;

namespace Game {
REGISTER(DoTweenHelpter, DoTweenUIToLua, UIFinishDoTween)

template <class Reader>
void DoTweenHelpter::DescribeMembers(Reader& d) {
    using Self = DoTweenHelpter;
    using End = const Action&;
    // Scripts don't see the default arguments of C++, so the optional last callback has to be
    // registered with a default of its own.
    const auto noEnd = Defaults(nullptr);

    // These two take no final callback and so need no default.
    MEMBERS(Self, DoUIShake, DoBlur)
    d.Member("DoFade", Overload<Tween(Target<Graphic>, float, float, float, Ease, End)>(&Self::DoFade), noEnd);
    // The same name is registered twice. Overload picks the function by its signature, and here
    // the type of the target tells the two apart.
    d.Member("DoFade", Overload<Tween(Target<CanvasGroup>, float, float, float, Ease, End)>(&Self::DoFade), noEnd);
    d.Member("DoAnchoredPosition",
             Overload<Tween(Target<UiRect>, Vec2, Vec2, float, Ease, End)>(&Self::DoAnchoredPosition), noEnd);
    d.Member("DoAnchoredPosition",
             Overload<Tween(Target<UiRect>, Vec2, Vec2, float, Ease, bool, int, End)>(&Self::DoAnchoredPosition),
             noEnd);
    d.Member("DoPosition", &Self::DoPosition, noEnd);
    d.Member("DoScale", &Self::DoScale, noEnd);
    d.Member("DoMaterial", &Self::DoMaterial, noEnd);
    d.Member("DoMaterial2", &Self::DoMaterial2, noEnd);
    // The optional lets a script pass nil for a tween it never started. The result is then false,
    // as for one that has ended.
    d.Member(
        "Kill", +[](std::optional<Tween> t, bool complete) { return t && Kill(*t, complete); }, Defaults(false));
}

Tween DoTweenHelpter::DoFade(Target<Graphic> g, float from, float to, float duration, Ease ease, const Action& pEnd) {
    // Without From the fade would begin at the alpha which the image has now.
    return UiTween::Fade(g, to, duration).From(from).Ease(ease).OnComplete(pEnd);
}

Tween DoTweenHelpter::DoFade(Target<CanvasGroup> g, float from, float to, float duration, Ease ease,
                             const Action& pEnd) {
    return UiTween::Fade(g, to, duration).From(from).Ease(ease).OnComplete(pEnd);
}

Tween DoTweenHelpter::DoScale(Target<SceneObject> t, float from, float to, float duration, Ease ease,
                              const Action& pEnd) {
    // One factor serves the three axes: 0.5 gives a scale of (0.5, 0.5, 0.5), and uneven
    // proportions are not kept.
    return Tween::Scale(t, Vec3::One * to, duration).From(Vec3::One * from).Ease(ease).OnComplete(pEnd);
}

Tween DoTweenHelpter::DOAnchorPosY(Target<UiRect> g, float to, float duration, Ease ease, const Action& pEnd,
                                   bool /*snapping*/) {
    return Tween::Member(g->Object(), "position.y", to, duration).Ease(ease).OnComplete(pEnd);
}

Tween DoTweenHelpter::DoAnchoredPosition(Target<UiRect> rect, Vec2 start, Vec2 end, float duration, Ease ease,
                                         const Action& pEnd) {
    return UiTween::Move(rect, end, duration).From(start).Ease(ease).OnComplete(pEnd);
}

Tween DoTweenHelpter::DoAnchoredPosition(Target<UiRect> rect, Vec2 start, Vec2 end, float duration, Ease ease,
                                         bool bAutoKill, int loop, const Action& pEnd) {
    // The flag is turned round: Keep(true) holds on to the finished tween, which is what a false
    // bAutoKill asks for.
    return DoAnchoredPosition(rect, start, end, duration, ease, pEnd).Keep(!bAutoKill).Loops(loop);
}

Tween DoTweenHelpter::DoPosition(Target<SceneObject> trans, Vec3 start, Vec3 end, float duration, Ease ease,
                                 bool bAutoKill, int loop, const Action& pEnd) {
    return Tween::Move(trans, end, duration).From(start).Ease(ease).Keep(!bAutoKill).Loops(loop).OnComplete(pEnd);
}

void DoTweenHelpter::DoUIShake(Target<SceneObject> tran, float duration, float strength, int vibrato) {
    // The tween isn't returned, so a caller has no handle to pass to Kill.
    Tween::ShakeLocal(tran, duration, Vec3::One * strength, vibrato);
}

Tween DoTweenHelpter::DoBlur(Target<BlurEffect> blur, float startBlur, float endBlur, float duration, Ease ease) {
    return Tween::Member(blur, "size", endBlur, duration).From(startBlur).Ease(ease);
}

Tween DoTweenHelpter::DoMaterial(Target<Material> mat, const std::string& pram, float start, float end, float duration,
                                 Ease ease, const Action& pEnd) {
    // The lambda copies its values because it runs after this call has returned, when the
    // references may be gone. The material is put back before pEnd, so pEnd already finds the
    // start value and can set another.
    return DoMaterial2(mat, pram, start, end, duration, ease, [mat, pram, start, pEnd] {
        mat->SetFloat(pram, start);
        pEnd();
    });
}

Tween DoTweenHelpter::DoMaterial2(Target<Material> mat, const std::string& pram, float start, float end, float duration,
                                  Ease ease, const Action& pEnd) {
    // The name is converted once here, not at each write of the running tween.
    const auto write = [mat, name = ValueName(pram)](float value) { mat->SetFloat(name, value); };
    return Tween::Run(start, end, duration, write).From(start).For(mat).Ease(ease).OnComplete(pEnd);
}

bool DoTweenHelpter::Kill(const Tween& t, bool complete) {
    if (!t.IsPlaying()) return false;
    t.Kill(complete);
    return true;
}

void DoTweenUIToLua::StartDOTween(const Callback<void()>& action) {
    for (const Ref<TweenAnimation>& authored : tween)
        if (authored) authored->Restart();
    // The delay comes from delayCompleteTime alone. It isn't tied to the tweens, so it has to be
    // set to suit their length.
    if (action) Timer::Add(delayCompleteTime, action);
}

void DoTweenUIToLua::DOTweenDelayEnd(const std::string& luaString) {
    // Must come before the id is overwritten, or the former request could no longer be cancelled
    // and both would call the script.
    Timer::Delete(nTimeId);
    // The path is captured by value, since the timer fires long after the argument's lifetime.
    nTimeId = Timer::Add(DelayTime, [luaString] { Lua::Call(luaString); });
}

// Drops the script call that is still pending, which would otherwise outlive the component.
void DoTweenUIToLua::Destroyed() { Timer::Delete(nTimeId); }

void UIFinishDoTween::DoFinish() {
    // Idle tweens are passed over, so they don't jump to an end they were never sent to.
    for (const Ref<TweenAnimation>& authored : Object()->AllBelow<TweenAnimation>())
        if (authored && authored->IsPlaying()) authored->Complete();
}
} // namespace Game
