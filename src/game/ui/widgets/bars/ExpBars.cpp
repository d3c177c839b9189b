/*
 * Animates three kinds of progress display: an experience bar that wraps at each level, a level
 * panel drawn in one call, and a counter with a slider. The first is stepped by Frame from the
 * state that SetSliderValue leaves, the third by a routine, and the second hands its movement to
 * an authored tween if there is one. Most labels and pictures are optional and are skipped when
 * null. When the object is disabled, the experience bar jumps to its end, while the counter just
 * stops.
 */
#include "game/ui/widgets/bars/ExpBars.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/bars/UISlider.h"
#include "game/utils/Utils.h"

REGISTER(Game::UISliderExp, Game::CustomExpSlider, GradualText)

using namespace Engine;

static void SetText(const Ref<UiText>& label, const std::string& text) {
    if (label) label->SetText(text);
}

namespace Game {
void UISliderExp::SetSliderValue(float start, float end, int level) {
    currValue = startValue = start;
    endValue = end;
    lastLevel = level;
    // Frame divides by the time, so zero or less becomes one second.
    if (time <= 0) time = 1;
    isChange = true;
}

void UISliderExp::Frame() {
    if (!isChange) return;
    // This sum isn't set back by a new animation, so the delay is waited out once in the
    // component's life.
    elapesTime += Time::Delta();
    if (elapesTime < delayTime) return;

    // From 0.5 to 2.25 in one second, a frame of 0.1 seconds adds 0.175.
    currValue += (endValue - startValue) / time * Time::Delta();
    if (currValue >= endValue) {
        Finish();
        return;
    }

    // Until the first whole level is passed, the level text keeps what it showed before.
    const bool hasLevelledUp = currValue >= 1;
    Show(/*showsLevel=*/hasLevelledUp);
    if (hasLevelledUp) Panels::Show(eff, true);
}

void UISliderExp::Finish() {
    // Clearing the flag first makes a second call harmless, such as that of Disabled after the bar
    // has arrived. A way that doesn't rise is dropped without being drawn.
    if (!std::exchange(isChange, false) || startValue >= endValue) return;
    currValue = endValue;
    Show(/*showsLevel=*/true);
}

void UISliderExp::Show(bool showsLevel) const {
    // With a last level of 10, a value of 2.25 gives "LV.12" and a quarter of the bar. A value of
    // exactly 2 gives an empty bar without its border.
    const int levels = Floor(currValue);
    const float fraction = currValue - static_cast<float>(levels);
    if (slider) slider->SetValue(fraction);
    Panels::Show(objBorder, fraction > 0);
    if (showsLevel) SetText(txtLevel, Text::Format("LV.{0}", lastLevel + levels));
}

void CustomExpSlider::Set(int srcLv, int destLv, int maxLv, int srcExp, int destExp, int maxExp,
                          const std::string& preFix, const std::string& color, int fontSize) {
    // This is how far the bar is pushed to the left: 25 of 100 on a width of 200 gives -150, and a
    // full bar gives 0. imgBg must be set, as it is read unchecked.
    const float x =
        (Panels::Share(static_cast<float>(destExp), static_cast<float>(maxExp)) - 1) * imgBg->Rect().Width();
    const bool isSameLevel = srcLv == destLv;
    Panels::Show(imgNormal, isSameLevel);
    Panels::Show(imgAdd, !isSameLevel);
    if (isSameLevel)
        ShowProgress(x, /*glides=*/srcExp != destExp);
    else
        ShowLevelUp(x);

    const std::string usualColor = isSameLevel ? "#0096ff" : "#37e4f8";
    ShowLevel(destLv, maxLv, preFix, color.empty() ? usualColor : color, fontSize);

    if (destLv != maxLv) {
        SetText(txtExp, Utils::FormatString(Text::Of(destExp)) + "/" + Utils::FormatString(Text::Of(maxExp)));
        return;
    }
    // At the highest level there is nothing left to fill, so both bars are hidden again, whichever
    // was shown above.
    Panels::Show(imgNormal, false);
    Panels::Show(imgAdd, false);
    SetText(txtExp, "MAX");
}

void CustomExpSlider::ShowProgress(float x, bool glides) const {
    if (!imgNormal) return;
    const Vec2 place{x, imgNormal->Rect().AnchoredPosition().y};
    const Ref<TweenAnimation> glide = imgNormal->Object()->Get<TweenAnimation>();
    // A bar that is to glide must not be moved here, since the tween has to start from the present
    // place. If the experience is unchanged, the bar is placed at once and the tween has no way
    // left to go.
    if (!glide || !glides) imgNormal->Rect().SetAnchoredPosition(place);
    if (!glide) return;

    // Whatever it was authored to move, it keeps only its timing.
    glide->kind = TweenKind::Member;
    glide->component = "UiRect";
    glide->member = "anchoredPosition";
    glide->from.reset();
    glide->end = {place.x, place.y};
    glide->Rebuild();
    glide->Play();
}

void CustomExpSlider::ShowLevelUp(float x) {
    if (!imgAdd) return;
    imgAdd->Rect().SetAnchoredPosition({});

    // The child used last is kept while it is active. Otherwise the first active child with an
    // Image takes over; one without leaves the field null, so the search goes on.
    if (!imgSlider || !imgSlider->Object()->IsActive()) {
        imgSlider = nullptr;
        for (const Ref<SceneObject>& child : imgAdd->Object()->Children())
            if (!imgSlider && child->IsActive()) imgSlider = child->Get<Image>();
    }
    if (imgSlider) imgSlider->Rect().SetAnchoredPosition({x, 0});
}

void CustomExpSlider::ShowLevel(int level, int maxLv, const std::string& preFix, const std::string& color,
                                int fontSize) const {
    // With a second label the prefix and the font size aren't used. Without it, level 3 of 9 with
    // the prefix "Lv" reads "Lv3/9", with only the "Lv3" coloured.
    if (txtSecLevel) {
        SetText(txtLevel, Text::Format("<color={1}>LV.{0}</color>", level, color));
        SetText(txtSecLevel, Text::Format("/{0}", maxLv));
    } else if (fontSize < 1) {
        SetText(txtLevel, Text::Format("<color={2}>{3}{0}</color>/{1}", level, maxLv, color, preFix));
    } else {
        SetText(txtLevel,
                Text::Format("<color={2}><size={3}>{4}{0}</size></color>/{1}", level, maxLv, color, fontSize, preFix));
    }
}
} // namespace Game

void GradualText::FadePercent(int beginNumerator, int endNumerator, int denominators, float durTime) {
    // Two counts at once would overwrite each other's text, so the earlier one is stopped.
    StopRoutines();
    if (Object()->IsActive())
        Start(Count(beginNumerator, endNumerator, denominators, durTime));
    else
        UpdateData(endNumerator, denominators);
}

Routine GradualText::Count(int begin, int end, int denominator, float seconds) {
    const float start = Time::Now();
    // A duration of zero or less skips the loop, and with it the division by `seconds`.
    while (Time::Now() - start < seconds) {
        const double share = (Time::Now() - start) / seconds;
        // The difference is taken in double, so that far apart ends can't overflow an int.
        UpdateData(Cut(begin + (static_cast<double>(end) - begin) * share), denominator);
        co_await NextFrame();
    }
    // The loop stops short of the full share, so the exact end is written here.
    UpdateData(end, denominator);
}

void GradualText::UpdateData(int numerator, int denominator) const {
    SetText(text, Text::Format("{0}/{1}", numerator, denominator));
    // A denominator of zero is replaced by 1: "0/0" then leaves the slider empty, and "5/0" fills
    // it.
    const auto whole = static_cast<float>(denominator != 0 ? denominator : 1);
    if (slider) slider->SetValue(Clamp01(static_cast<float>(numerator) / whole));
}
