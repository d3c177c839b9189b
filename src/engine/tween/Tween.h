#pragma once
#include "engine/math/Color.h"
#include "engine/math/Rotation.h"
#include "engine/routine/Callback.h"
#include "engine/tween/Ease.h"
#include "engine/tween/TweenValue.h"
#include <memory>
#include <vector>

namespace Engine {
class SceneObject;
class TweenRun;
struct Curve;

// Restart begins each time at the start value, ToAndFro comes back.
DEFINE_ENUM(LoopKind, int, Restart, ToAndFro)

// Where a tween reads and writes its value. Both throw a MissingReference when that is gone, which ends the tween.
class TweenChannel {
  public:
    virtual ~TweenChannel() = default;
    virtual TweenValue Read() = 0;
    virtual void Write(const TweenValue& value) = 0;

  protected:
    [[noreturn]] static void RaiseGone();

    template <class Function>
    static void Alive(const Function& function) {
        if constexpr (requires { function.Alive(); })
            if (!function.Alive()) RaiseGone();
    }
};

// A value that glides to an end, or a sequence of such tweens:
//
//     Tween::Move(door, point, 2).Ease(Ease::InOutSine).OnComplete({self, &Door::Opened});
//     Tween::To([] { return Time::Scale(); }, &Time::SetScale, 1, 0.5f).RealTime();
//     Tween::Sequence().Then(Tween::Scale(panel, Vec3::One, 0.2f)).Join(Tween::Move(…)).Loops(2);
//
// It starts by itself and is updated once a frame, after the frame hooks, in order of start. This is a handle: it can
// be kept for ever, and calls on a tween that has ended do nothing. A routine can wait for the end of a tween.
class Tween {
  public:
    Tween() = default;

    // Any value of one to four numbers. The type is the getter's.
    template <class Get, class Set>
    static Tween To(Get get, Set set, std::remove_cvref_t<std::invoke_result_t<Get&>> end, float seconds) {
        using T = decltype(end);
        Tween tween = Make(std::make_unique<Functions<T, Get, Set>>(std::move(get), std::move(set)), end, seconds);
        return std::is_same_v<T, Rotation> ? tween.ShortestTurn() : tween;
    }

    template <class T, class Set>
    static Tween Run(T from, std::type_identity_t<T> to, float seconds, Set onValue) {
        return To([from] { return from; }, std::move(onValue), to, seconds);
    }

    // A described member of a component or asset: "alpha", "color", "color.a", "anchoredPosition.x".
    static Tween Member(const Ref<Object>& target, std::string_view member, const TweenValue& end, float seconds);
    // Shows more and more of a string; a markup tag appears whole.
    static Tween Text(const Ref<Object>& target, std::string_view member, std::string text, float seconds);
    static Tween Text(Callback<void(std::string)> set, std::string text, float seconds);
    static Tween Make(std::unique_ptr<TweenChannel> channel, const TweenValue& end, float seconds);

    // Scene objects. Heights and other single axes are members: "position.y", "localPosition.x".
    static Tween Move(const Ref<SceneObject>& object, Vec3 point, float seconds);
    static Tween MoveLocal(const Ref<SceneObject>& object, Vec3 point, float seconds);
    static Tween Scale(const Ref<SceneObject>& object, Vec3 scale, float seconds);
    static Tween Turn(const Ref<SceneObject>& object, Rotation rotation, float seconds); // the shortest way
    static Tween TurnLocal(const Ref<SceneObject>& object, Rotation rotation, float seconds);
    static Tween Spin(const Ref<SceneObject>& object, Vec3 angles, float seconds); // local angles, also beyond 360
    static Tween LookAt(const Ref<SceneObject>& object, Vec3 point, float seconds);
    // Smoothly through all points, at an even speed.
    static Tween Follow(const Ref<SceneObject>& object, const std::vector<Vec3>& points, float seconds);
    static Tween FollowLocal(const Ref<SceneObject>& object, const std::vector<Vec3>& points, float seconds);
    static Tween ShakeLocal(const Ref<SceneObject>& object, float seconds, Vec3 strength, int vibrations = 10,
                            float randomness = 90, bool fadesOut = true);
    static Tween PunchScale(const Ref<SceneObject>& object, Vec3 amount, float seconds, int vibrations = 10,
                            float elasticity = 1);

    // Tweens one after the other, or beside the one added last. They then belong to the sequence, which is played in
    // their place; it is linear unless it gets an ease of its own.
    static Tween Sequence();
    Tween Then(const Tween& tween) const;
    Tween Join(const Tween& tween) const;

    // Options. They count when set before the first update.
    Tween Ease(Engine::Ease ease) const;
    Tween Ease(std::string_view nameOrNumber) const;
    Tween Ease(Curve curve) const; // progress over the share of the time
    Tween Delay(float seconds) const;
    Tween Loops(int count, LoopKind kind = LoopKind::Restart) const; // 0 counts as 1, a negative count never ends
    Tween RealTime(bool isReal = true) const;
    Tween Relative() const; // the end is added to the start
    Tween Snap() const;     // whole units only
    Tween Paused() const;
    Tween For(const Ref<Object>& target) const; // it ends with the target, and responds to the calls by target
    // Swings around the start value and ends there, instead of gliding. A vibration count is for each second.
    Tween Shaking(Vec3 strength, int vibrations = 10, float randomness = 90, bool fadesOut = true) const;
    Tween Punching(Vec3 amount, int vibrations = 10, float elasticity = 1) const;
    Tween ShortestTurn() const;           // the value is a rotation
    Tween Keep(bool isKept = true) const; // ended tweens are removed unless kept; this can change later, too

    // Both can be changed at any time and leave the length alone. A start value is put in place at once.
    Tween From(const TweenValue& start) const;
    Tween SetEnd(const TweenValue& end, bool fromPresent = false) const;

    Tween OnPlay(Callback<void()> call) const; // at each start, after the delay, and at each resumption
    Tween OnUpdate(Callback<void()> call) const;
    Tween OnComplete(Callback<void()> call) const; // at the forward end only
    Tween OnRewind(Callback<void()> call) const;   // whenever it is back at its start
    Tween OnKill(Callback<void()> call) const;     // when it is removed, in whatever way

    void Play() const; // starts or resumes
    void PlayForward() const;
    void PlayBackwards() const;
    void Pause() const;
    void Restart(bool withDelay = true) const;            // from the first start value
    void Rewind() const;                                  // to the start at once, and stays there
    void GoTo(float seconds, bool andPlay = false) const; // not counting the delay
    void Complete(bool withCallbacks = true) const;       // jumps to the end; an endless one has none
    void Kill(bool complete = false) const;               // leaves the value where it is, unless completed first

    bool IsPlaying() const;
    bool IsComplete() const;
    bool IsBackwards() const;
    bool IsAlive() const; // neither killed nor removed
    bool Done() const;    // at rest at either end, or removed
    float Share() const;  // done, over all loops
    TweenValue StartValue() const;
    TweenValue EndValue() const;

    // Every tween of an object, those of its components included. Members of sequences belong to these.
    static void CompleteAll(const Ref<Object>& target);
    static void KillAll(const Ref<Object>& target, bool complete = false);
    static void RestartAll(const Ref<Object>& target);

    bool operator==(const Tween&) const = default;

  private:
    friend class TweenRun;

    explicit Tween(std::shared_ptr<TweenRun> r) : run(std::move(r)) {}

    std::shared_ptr<TweenRun> Steered() const; // held by the call, since callbacks may drop the handle

    template <class T, class Get, class Set>
    struct Functions final : TweenChannel {
        Get get;
        Set set;

        Functions(Get g, Set s) : get(std::move(g)), set(std::move(s)) {}

        TweenValue Read() override {
            Alive(get);
            return T(get());
        }

        void Write(const TweenValue& value) override {
            Alive(set);
            set(value.As<T>());
        }
    };

    std::shared_ptr<TweenRun> run;

    DESCRIBE_CLASS(Tween, ()) {
        d.Member("To", &Tween::Glide<float>);
        d.Member("To", &Tween::Glide<Vec3>);
        d.Member("To", &Tween::Glide<Color>);
        d.Member(
            "Member", +[](Ref<Object> target, std::string member, float end, float seconds) {
                return Member(target, member, end, seconds);
            });
        d.Member("Text", Overload<Tween(const Ref<Object>&, std::string_view, std::string, float)>(&Tween::Text));
        MEMBERS(Tween, Move, MoveLocal, Scale, Turn, TurnLocal, Spin, LookAt, Follow, FollowLocal, Sequence, Then, Join,
                Delay, RealTime, Relative, Snap, Paused, For, OnPlay, OnUpdate, OnComplete, OnRewind, OnKill, Play,
                PlayForward, PlayBackwards, Pause, Rewind, IsPlaying, IsComplete, IsBackwards, IsAlive, Done, Share,
                CompleteAll, RestartAll)
        d.Member("ShakeLocal", &Tween::ShakeLocal, Defaults(10, 90.0f, true));
        d.Member("PunchScale", &Tween::PunchScale, Defaults(10, 1.0f));
        d.Member("Ease", Overload<Tween(Engine::Ease) const>(&Tween::Ease));
        d.Member("Ease", Overload<Tween(std::string_view) const>(&Tween::Ease));
        d.Member("Ease", Overload<Tween(Curve) const>(&Tween::Ease));
        d.Member("Loops", &Tween::Loops, Defaults(LoopKind::Restart));
        d.Member("Keep", &Tween::Keep, Defaults(true));
        d.Member("Restart", &Tween::Restart, Defaults(true));
        d.Member("GoTo", &Tween::GoTo, Defaults(false));
        d.Member("Complete", &Tween::Complete, Defaults(true));
        d.Member("Kill", &Tween::Kill, Defaults(false));
        d.Member("KillAll", &Tween::KillAll, Defaults(false));
    }

    template <class T>
    static Tween Glide(Callback<T()> get, Callback<void(T)> set, T end, float seconds) {
        return To(std::move(get), std::move(set), end, seconds);
    }
};
} // namespace Engine
