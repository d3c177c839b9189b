#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/tween/Tween.h"
#include "features/story/script/Command.h"

namespace Game::Cartoon {
struct StageObject;

// How a command's tween moves: by a standard ease, or along the curve of a prefab.
struct Pace {
    Engine::Ease ease = Engine::Ease::Linear;
    std::optional<Engine::Curve> curve;

    // Reads the word of a script: an ease in any case, or else a prefab below "Curve/". Neither gives a linear pace.
    static Pace Named(const std::string& word);
    // Returns nullopt if there is no such prefab, or no curve on it.
    static std::optional<Engine::Curve> LoadCurve(const std::string& name);

    Engine::Tween Apply(const Engine::Tween& tween) const { return curve ? tween.Ease(*curve) : tween.Ease(ease); }
};

// The running animations of a comic. Whoever starts one passes an id of the document; its end is reported to the
// document exactly once, at once if there is nothing to run, so that a script can wait for it.
class CartoonAnimation {
  public:
    using Done = Engine::Callback<void()>;

    // Finds the ends that nobody else reports: those of voices, and of tweens whose object is gone.
    static void Update();
    // Stops and forgets everything, without reports.
    static void Clear();
    static void SetAnimationComplete(int id); // unless a tap doesn't end it
    static void SetAllAnimationComplete();    // films go on
    static void OnDestoryCartoonObj(const ObjectPtr& object);

    // One object (CartoonAnimationObjects.cpp). Lengths are in seconds; 0 shows the end at once.
    static void Move(int id, const ObjectPtr& object, float x, float y, float duration, const Pace& pace);
    static void MoveTo(int id, const ObjectPtr& object, float x, float y, float duration, const Pace& pace);

    // The way of a curved move: how far it leaves the straight line, over the share of the way.
    struct Bend {
        Engine::Curve curve;
        float distance = 0; // in rates for a girl, else in screen heights
    };

    static void MoveByCurve(int id, const ObjectPtr& object, float x, float y, float duration, const Bend& bend,
                            const Pace& pace);
    static void MoveToByCurve(int id, const ObjectPtr& object, float x, float y, float duration, const Bend& bend,
                              const Pace& pace);
    static void PlayText(int id, const ObjectPtr& object, const std::string& text, float charactersPerSecond);
    static void PlaySecond(int id, float seconds);
    static void PlayLive2DParameter(int id, const ObjectPtr& girl, const std::string& parameter, float value,
                                    float seconds);
    static void DoColor(int id, const ObjectPtr& object, Engine::Color end, float duration, const Pace& pace);
    static void DoFade(int id, const ObjectPtr& object, float end, float duration, const Pace& pace);

    struct TextFade {
        std::string text;
        float from = 0;
        float to = 1;
        bool isPlain = false; // without the text's own material
    };

    static void DoTextFade(int id, const ObjectPtr& object, const TextFade& fade, float duration, const Pace& pace);
    static void DoRect(const ObjectPtr& object, Engine::Vec4 from, Engine::Vec4 to, float duration);
    static void DoScale(int id, const ObjectPtr& object, float end, float duration, const Pace& pace);
    static void DoRotation(int id, const ObjectPtr& object, float end, float duration, const Pace& pace);
    static void DoRotation_R(int id, const ObjectPtr& object, float turn, float duration, const Pace& pace);

    // The whole screen (CartoonAnimationEffects.cpp)
    enum class Lens { Speedline = 1, Blur, Cut };
    static void PlayLensAnimation(int id, float duration, Lens lens);
    static void PlayDiss(int id, const Objects& upper, const Objects& lower, float duration);
    static void EffectBlack(const Objects& objects, float duration);
    static void AddEffectObjs(const Objects& objects);
    static void EffectBlur(const Objects& objects, float duration, float from, float to, int depth);
    static void EffectScanline(const Objects& objects);
    static void EndScanline(const Objects& objects);
    enum class Mask { White = 1, Black };
    static void EffectMask(int id, Mask mask, int order, float duration, bool back);
    static void EffectAllEnd();
    static void PlayMovie(int id, const std::string& path, bool canSkip, const Done& preparedCall);

    // Shaking (CartoonAnimationEffects.cpp): the objects of a group hang below one that shakes.
    static void Shake(const Objects& objects, Engine::Vec2 strength, int vibrations, float duration);
    static void StopShake(const ObjectPtr& object); // throws if it doesn't shake

    // Voices, and whatever reports by itself.
    static void OnPlayVoice(int id, std::uint32_t playingId);

  private:
    enum class AnimationType { Glide, Timer, Audio, Movie };

    struct AnimationInfo {
        AnimationInfo() = default;

        AnimationInfo(AnimationType kind, std::uint32_t timerOrVoice, bool endsByTap, Done atEnd = {})
            : type(kind), handle(timerOrVoice), canComplete(endsByTap), cleanUp(std::move(atEnd)) {}

        AnimationType type = AnimationType::Glide;
        Engine::Tween tween;
        std::uint32_t handle = 0; // of a timer or voice
        bool canComplete = false; // by a tap
        Done cleanUp;             // runs when it ends, in whatever way
    };

    enum class Tap { Ignored, Completes };
    static void Start(int id, const Engine::Tween& tween, const Done& cleanUp = {}, Tap tap = Tap::Ignored);
    static void StartTimer(int id, float seconds, const Done& cleanUp = {});
    static Done Reporter(int id); // does nothing after the next Clear
    static void Report(int id);
    static void Complete(const AnimationInfo& info, int id);
    static void Glide(int id, const StageObject& view, Engine::Vec3 end, float duration, const Pace& pace);
    static void GlideAside(int id, const StageObject& view, Engine::Vec3 way, float aside, float duration,
                           const Bend& bend, const Pace& pace);
    static void Turn(int id, const ObjectPtr& object, float end, float duration, const Pace& pace);

    static inline Engine::OrderedMap<int, AnimationInfo> anims;
    static inline unsigned generation = 0; // counts the Clear calls
};
} // namespace Game::Cartoon
