#pragma once
#include "engine/Error.h"
#include "engine/math/Curve.h"
#include "engine/tween/Tween.h"
#include <limits>
#include <optional>

// What stands behind the handles; for the files of this folder only.
namespace Engine {
// Thrown by a channel whose function belongs to something that is gone.
struct TweenTargetGone : MissingReference {
    using MissingReference::MissingReference;
};

class TweenRun : public std::enable_shared_from_this<TweenRun> {
  public:
    enum Moment { Played, Updated, Completed, Rewound, Killed };
    enum class Rest : std::uint8_t { None, Start, End };

    virtual ~TweenRun() = default;

    Ref<Object> target;
    double length = 0, delay = 0; // of one loop; neither counts the other
    int loops = 1;
    LoopKind loopKind = LoopKind::Restart;
    Ease ease = Ease::Default;
    std::optional<Curve> curve;
    bool real = false, keep = false;
    Callback<void()> calls[5];

    double position = 0; // over all loops, not counting the delay
    double wait = 0;     // what is left of the delay
    Rest rest = Rest::None;
    bool playing = true, backwards = false;
    bool updated = false; // from then on, options don't count
    bool ended = false, completed = false;
    bool member = false; // of a sequence

    double Total() const { return loops < 0 ? std::numeric_limits<double>::infinity() : length * loops; }

    virtual TweenValue StartValue() const { return {}; }

    virtual TweenValue EndValue() const { return {}; }

    void Enlist();
    void Frame(double seconds);
    // What a handle asks for. The target may turn out to be gone, which ends the tween in silence.
    void Play(bool toTheEnd);
    void Restart(bool withDelay);
    void GoTo(double to, bool forward, bool tell);
    void End(bool tell);
    // Goes to a position. `tell` runs the callbacks.
    void Step(double to, bool forward, bool tell);
    void BecomeMember();
    virtual void Release(); // drops what callers gave
    // Runs what may find a reference missing, and returns whether it did not. Only the end of the tween's own target is
    // silent: any other missing reference is logged.
    template <class Work>
    bool Reach(Work work);

    static std::vector<std::shared_ptr<TweenRun>>& All(); // in order of start, with gaps
    static void UpdateAll();
    static void RemoveEnded();

  protected:
    virtual bool IsTargetGone() const;

    struct Spot {
        double loop, time; // within the loop, as it runs
    };

    Spot At(double at) const;
    bool RunsBack(double loop) const;
    float Way(double share) const;

    virtual void Begin() {} // the first time that it moves

    virtual void Show(double from, double to, bool forward) = 0;
    std::uint32_t orders = 0;

  private:
    void Tell(Moment moment);
    bool begun = false;
    bool playDue = true;
    std::uint32_t notIn = 0; // the pass in which it was started
    std::int32_t slot = -1;
};

// How a value gets from its start to its end, where that isn't straight.
struct TweenShape {
    virtual ~TweenShape() = default;
    virtual TweenValue At(const TweenValue& start, const TweenValue& end, float way) = 0;
};

class GlideRun final : public TweenRun {
  public:
    std::unique_ptr<TweenChannel> channel;
    std::unique_ptr<TweenShape> shape;
    TweenValue start, end;
    bool hasStart = false, relative = false, snaps = false;

    TweenValue StartValue() const override { return start; }

    TweenValue EndValue() const override { return end; }

    void StartFrom(const TweenValue& value); // puts it in place
    void StartFromPresent();
    void Release() override;

  protected:
    void Begin() override;
    void Show(double from, double to, bool forward) override;
    bool IsTargetGone() const override;

  private:
    void Write(TweenValue value);
};

class SequenceRun final : public TweenRun {
  public:
    struct Part {
        std::shared_ptr<TweenRun> run;
        double place; // where its delay begins
    };

    std::vector<Part> parts;
    void Add(std::shared_ptr<TweenRun> run, double place);
    void Release() override;

  protected:
    void Show(double from, double to, bool forward) override;

  private:
    void Sweep(double to, bool forward, bool tell);
    double now = 0; // within the loop
};
} // namespace Engine
