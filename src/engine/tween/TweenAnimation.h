#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "engine/tween/AuthoredCall.h"
#include "engine/tween/Tween.h"
#include <optional>

namespace Engine {
// What an authored tween moves. `Member` is any number, vector or colour of a component of the object.
DEFINE_ENUM(TweenKind, int, Move, MoveLocal, Scale, Turn, Spin, LookAt, Follow, FollowLocal, Shake, Punch, Member, Text)

// A tween that data describes. It starts, and starts over, whenever its object becomes active.
class TweenAnimation : public Component {
  public:
    TweenKind kind = TweenKind::MoveLocal;
    Vec4 end;                 // point, scale, angles, strength, colour …; data has all four numbers
    std::optional<Vec4> from; // else what the object shows at the start
    std::string text;
    std::string component, member; // "Image", "color.a"
    std::vector<Vec3> points;
    Ref<SceneObject> target; // else its own object
    float seconds = 1, delay = 0;
    Engine::Ease ease = Engine::Ease::Default;
    std::optional<Curve> curve; // for Ease::OwnCurve
    int loops = 1;
    LoopKind loopKind = LoopKind::Restart;
    bool relative = false, snap = false, realTime = false;
    bool playsByItself = true;
    int vibrations = 10;
    float randomness = 90, elasticity = 1;
    std::vector<AuthoredCall> onPlay, onComplete, onRewind;

    void Play();
    void PlayBackwards();
    void Pause();
    void Complete();
    void Kill(bool complete = false);
    void Restart(); // from its own start, delay included
    void Rewind();
    void Rebuild(); // after changes to the fields; takes the present value as the start

    bool IsComplete() const { return tween.IsComplete(); }

    bool IsPlaying() const { return tween.IsPlaying(); }

    // While it exists, the running tween follows.
    void SetEnd(Vec4 value, bool fromPresent = false);
    Tween Built(); // for a sequence, say

    bool IsBuilt() const { return tween.IsAlive(); }

    void Started() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

  private:
    Tween Build();
    Tween tween;
    bool startsOver = false; // its object was switched off since it started

    DESCRIBE_CLASS(TweenAnimation, (Component)) {
        MEMBERS(TweenAnimation, kind, end, from, text, component, member, points, target, seconds, delay, ease, curve,
                loops, loopKind, relative, snap, realTime, playsByItself, vibrations, randomness, elasticity, onPlay,
                onComplete, onRewind, Play, PlayBackwards, Pause, Complete, Restart, Rewind, Rebuild, IsComplete,
                IsPlaying, Built)
        d.Member("Kill", &TweenAnimation::Kill, Defaults(false));
        d.Member("SetEnd", &TweenAnimation::SetEnd, Defaults(false));
    }
};
} // namespace Engine
