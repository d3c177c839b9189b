#pragma once
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include <cstdint>

namespace Engine {
struct BlurEffect;
class CanvasGroup;
class Graphic;
class Material;
class TweenAnimation;
class UiRect;
} // namespace Engine

namespace Game {
// One-call tweens, mostly for scripts. Each puts its target at the start value at once and returns the running tween.
// Durations are seconds of game time. `pEnd` runs on completion, also when Kill completes the tween.
class DoTweenHelpter {
  public:
    template <class T>
    using Target = const Engine::Ref<T>&;
    using Tween = Engine::Tween;
    using Ease = Engine::Ease;
    using Action = Engine::Callback<void()>;

    static Tween DoFade(Target<Engine::Graphic> g, float from, float to, float duration, Ease ease,
                        const Action& pEnd = {});
    static Tween DoFade(Target<Engine::CanvasGroup> g, float from, float to, float duration, Ease ease,
                        const Action& pEnd = {});
    static Tween DoScale(Target<Engine::SceneObject> t, float from, float to, float duration, Ease ease,
                         const Action& pEnd = {});

    // Despite its name, moves the height in the world, from where it is, and never snaps.
    static Tween DOAnchorPosY(Target<Engine::UiRect> g, float to, float duration, Ease ease, const Action& pEnd = {},
                              bool snapping = false);
    static Tween DoAnchoredPosition(Target<Engine::UiRect> rect, Engine::Vec2 start, Engine::Vec2 end, float duration,
                                    Ease ease, const Action& pEnd = {});
    // A negative `loop` never ends.
    static Tween DoAnchoredPosition(Target<Engine::UiRect> rect, Engine::Vec2 start, Engine::Vec2 end, float duration,
                                    Ease ease, bool bAutoKill, int loop, const Action& pEnd = {});
    static Tween DoPosition(Target<Engine::SceneObject> trans, Engine::Vec3 start, Engine::Vec3 end, float duration,
                            Ease ease, bool bAutoKill, int loop, const Action& pEnd = {});
    static void DoUIShake(Target<Engine::SceneObject> tran, float duration, float strength, int vibrato);

    static Tween DoBlur(Target<Engine::BlurEffect> blur, float startBlur, float endBlur, float duration, Ease ease);
    // Both tween a float of a material. The first puts it back to `start` at the end.
    static Tween DoMaterial(Target<Engine::Material> mat, const std::string& pram, float start, float end,
                            float duration, Ease ease, const Action& pEnd = {});
    static Tween DoMaterial2(Target<Engine::Material> mat, const std::string& pram, float start, float end,
                             float duration, Ease ease, const Action& pEnd = {});

    // Kills a playing tween and returns true; leaves any other alone.
    static bool Kill(const Tween& t, bool complete);

    DESCRIBE_CLASS(DoTweenHelpter, ()); // in the source
};

// Restarts authored tweens and reports to a script after a delay.
class DoTweenUIToLua : public Engine::Component {
  public:
    std::vector<Engine::Ref<Engine::TweenAnimation>> tween;
    float delayCompleteTime = 0; // seconds until StartDOTween calls back
    float DelayTime = 0;         // seconds until DOTweenDelayEnd calls

    void StartDOTween(const Engine::Callback<void()>& action);
    // Calls the script function of this dotted path. Only the latest request stays pending.
    void DOTweenDelayEnd(const std::string& luaString);

    void Destroyed() override;

  private:
    std::uint32_t nTimeId = 0;

    DESCRIBE_CLASS(DoTweenUIToLua, (Engine::Component)) {
        MEMBERS(DoTweenUIToLua, tween, delayCompleteTime, DelayTime, DOTweenDelayEnd)
        d.Member("StartDOTween", &DoTweenUIToLua::StartDOTween, Engine::Defaults(nullptr));
    }
};

class UIFinishDoTween : public Engine::Component {
  public:
    // Completes every playing authored tween on the object and below.
    void DoFinish();

    DESCRIBE(UIFinishDoTween, (Engine::Component), DoFinish)
};
} // namespace Game
