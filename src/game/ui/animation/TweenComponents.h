#pragma once
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include "game/ui/widgets/AuthoredEvent.h"

namespace Game {
// Tweens one property of its object from `from` to `to`, or back. Both put the property at its start at once and return
// the tween, which goes on when the component is disabled.
class PlayAndRewind : public Engine::Component {
  public:
    using Action = Engine::Callback<void()>;

    bool autoPlay = false; // at each activation
    float duration = 1;    // seconds
    Engine::Ease mode = Engine::Ease::Linear;
    float delay = 0; // seconds

    Engine::Tween Play(const Action& onFinish = {});
    Engine::Tween Rewind(const Action& onFinish = {});

    void Enabled() override;

  protected:
    enum class Way : bool { Forward, Backward };

    // Returns the bare tween, with its start value and its delay.
    virtual Engine::Tween Build(Way way) = 0;

    DESCRIBE_CLASS(PlayAndRewind, (Engine::Component)) {
        MEMBERS(PlayAndRewind, autoPlay, duration, mode, delay)
        d.Member("Play", &PlayAndRewind::Play, Engine::Defaults(nullptr));
        d.Member("Rewind", &PlayAndRewind::Rewind, Engine::Defaults(nullptr));
    }
};

// The colour of every graphic that is active on and below the object at the call. Rewinding has no delay.
class Fade : public PlayAndRewind {
  public:
    Engine::Color from = Engine::Color::White;
    Engine::Color to = Engine::Color::White;

  private:
    Engine::Tween Build(Way way) override;

    DESCRIBE(Fade, (PlayAndRewind), from, to)
};

// The world rotation, given as angles, by the shortest way. Rewinding has no delay.
class Rotater : public PlayAndRewind {
  public:
    Engine::Vec3 from;
    Engine::Vec3 to;

  private:
    Engine::Tween Build(Way way) override;

    DESCRIBE(Rotater, (PlayAndRewind), from, to)
};

// The local scale.
class Scaler : public PlayAndRewind {
  public:
    Engine::Vec3 from;
    Engine::Vec3 to = Engine::Vec3::One;
    bool TimeScaleIndependent = false; // playing forward takes real time

  private:
    Engine::Tween Build(Way way) override;

    DESCRIBE(Scaler, (PlayAndRewind), from, to, TimeScaleIndependent)
};

// The world position.
class Translator : public PlayAndRewind {
  public:
    Engine::Vec3 from;
    Engine::Vec3 to;
    bool isUI = false; // the anchored position instead, without z

  private:
    Engine::Tween Build(Way way) override;

    DESCRIBE(Translator, (PlayAndRewind), from, to, isUI)
};

// Runs the slider of its object through several laps: experience across level-ups.
class SliderAnimation : public Engine::Component {
  public:
    float Duration = 1;        // seconds
    float Delay = 0;           // seconds
    AuthoredEvent<int> onFull; // with the number of laps so far
    AuthoredEvent<> onCompleted;

    void DoAnim(float start, float end, int times);

    void DoComplete() { tweener.Complete(); }

    bool IsComplete() const { return !tweener.IsPlaying(); }

  private:
    Engine::Tween tweener;

    DESCRIBE(SliderAnimation, (Engine::Component), Duration, Delay, onFull, onCompleted, DoAnim, DoComplete, IsComplete)
};

// Changes the speed of the whole game, and fades its child "Panel" out, both in real time.
class UI_OpenTimeScaleAnimation : public Engine::Component {
  public:
    using Action = Engine::Callback<void()>;

    void ShowCanvasFadeAnimation(float time, const Action& OnComplete);
    // `type` is "linear" or "outcirc"; anything else eases out cubically. The tween outlives the component, so that
    // the game always reaches the speed `to`.
    void ShowTimeScaleAnimation(float time, float from, float to, const Action& OnComplete, std::string_view type,
                                float delayTime);
    // Jumps to the end of a running change of speed.
    void StopTimeScaleAnimation();

  private:
    float alpha = 1;
    Engine::Tween timeScaleTween;

    DESCRIBE_CLASS(UI_OpenTimeScaleAnimation, (Engine::Component)) {
        using Self = UI_OpenTimeScaleAnimation;
        MEMBERS(Self, StopTimeScaleAnimation)
        d.Member("ShowCanvasFadeAnimation", &Self::ShowCanvasFadeAnimation, Engine::Defaults(nullptr));
        d.Member("ShowTimeScaleAnimation", &Self::ShowTimeScaleAnimation,
                 Engine::Defaults(nullptr, std::string(), 0.0f));
    }
};

// Lets a character's picture breathe: it pulses, bobs and sways without end, and hops when it is touched.
class WeaponGirlAnimation : public Engine::Component {
  public:
    // Each duration is in seconds, for one half of its motion.
    float scaleDuration = 2;
    float scale = 1.01f;
    float rotateDuration = 4;
    Engine::Vec3 rotate{0, 10, 0};
    float anchorPosDuration = 2;
    Engine::Vec2 endValue{0, 8};
    float touchAnchorPosDuration = 0.25f;
    Engine::Vec2 touchEndValue{0, 24};
    Engine::Ease inEase = Engine::Ease::InOutSine;  // of the way out
    Engine::Ease outEase = Engine::Ease::InOutSine; // of the way back
    float DelayTime = 0;                            // seconds before it first breathes
    int loop = -1; // how often a motion runs before it begins anew, which nobody can see

    // Resumes or pauses the breathing.
    void SetActive(bool active);
    // Plays the hop in place of the bob, or pauses the hop.
    void OnTouch(bool active);

    void Enabled() override { SetActive(true); }

    void Disabled() override { SetActive(false); }

  private:
    Engine::Tween OutAndBack(const Engine::Tween& out, const Engine::Tween& back);
    Engine::Tween Bob(Engine::Vec2 top, float seconds);
    void StartBreathing();

    Engine::Tween seqScale;
    Engine::Tween seqRotate;
    Engine::Tween seqMove;
    Engine::Tween seqTouchMove;

    DESCRIBE_CLASS(WeaponGirlAnimation, (Engine::Component)) {
        MEMBERS(WeaponGirlAnimation, scaleDuration, scale, rotateDuration, rotate, anchorPosDuration, endValue,
                touchAnchorPosDuration, touchEndValue, inEase, outEase, DelayTime, SetActive, OnTouch)
        d.Member("loop", &WeaponGirlAnimation::loop, Engine::Hidden);
    }
};
} // namespace Game

// Lets scripts switch the authored tween of its object, which is off at first.
class UICardMainEffect : public Engine::Component {
  public:
    void SetTweenStart();
    void SetTweenStop();

    void Created() override { SetTweenStop(); }

    DESCRIBE(UICardMainEffect, (Engine::Component), SetTweenStart, SetTweenStop)
};
