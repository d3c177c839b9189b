#pragma once
#include "engine/math/Vec.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"

namespace Engine {
class Image;
class Slider;
class UiText;
} // namespace Engine

namespace Game {
class UISlider;

// Fills an experience bar across level-ups, and counts the level up each time the bar wraps.
class UISliderExp : public Engine::Component {
  public:
    Engine::Ref<UISlider> slider;
    Engine::Ref<Engine::SceneObject> objBorder; // shows while the bar isn't empty
    Engine::Ref<Engine::UiText> txtLevel;
    Engine::Ref<Engine::SceneObject> eff; // shows from the first level-up on
    float time = 1;                       // seconds for the whole way
    float delayTime = 0;                  // seconds before the component's first animation

    // `start` and `end` count in levels from `level`: their fractions are the bar.
    void SetSliderValue(float start, float end, int level);
    // Jumps to the end.
    void Finish();

    void Frame() override;

    void Disabled() override { Finish(); }

  private:
    void Show(bool showsLevel) const;

    bool isChange = false;
    float startValue = 0;
    float endValue = 0;
    float currValue = 0;
    float elapesTime = 0; // of the delay
    int lastLevel = 0;

    DESCRIBE(UISliderExp, (Engine::Component), slider, objBorder, txtLevel, eff, time, delayTime, SetSliderValue,
             Finish)
};

// A level with its experience, drawn in one call. Its bars are pictures that slide in from the left.
class CustomExpSlider : public Engine::Component {
  public:
    Engine::Ref<Engine::Image> imgBg;     // its width is the full bar
    Engine::Ref<Engine::Image> imgNormal; // the bar within a level; an authored tween on it makes it glide
    Engine::Ref<Engine::Image> imgAdd;    // the bar after a level-up
    Engine::Ref<Engine::UiText> txtExp;
    Engine::Ref<Engine::UiText> txtLevel;
    Engine::Ref<Engine::UiText> txtSecLevel; // takes the highest level, if there is one

    // An empty colour and a font size below 1 mean the usual ones.
    void Set(int srcLv, int destLv, int maxLv, int srcExp, int destExp, int maxExp, const std::string& preFix,
             const std::string& color, int fontSize);

  private:
    void ShowProgress(float x, bool glides) const;
    void ShowLevelUp(float x);
    void ShowLevel(int level, int maxLv, const std::string& preFix, const std::string& color, int fontSize) const;

    Engine::Ref<Engine::Image> imgSlider; // that last showed a level-up

    DESCRIBE_CLASS(CustomExpSlider, (Engine::Component)) {
        MEMBERS(CustomExpSlider, imgBg, imgNormal, imgAdd, txtExp, txtLevel, txtSecLevel)
        d.Member("Set", &CustomExpSlider::Set, Engine::Defaults(std::string(), std::string(), 0));
    }
};
} // namespace Game

// A text "3/20" and a slider that count up or down together.
class GradualText : public Engine::Component {
  public:
    Engine::Ref<Engine::UiText> text;
    Engine::Ref<Engine::Slider> slider;

    // On an inactive object the end shows at once.
    void FadePercent(int beginNumerator, int endNumerator, int denominators, float durTime);

    void Disabled() override { StopRoutines(); }

  private:
    Engine::Routine Count(int begin, int end, int denominator, float seconds);
    void UpdateData(int numerator, int denominator) const;

    DESCRIBE(GradualText, (Engine::Component), text, slider, FadePercent)
};
