/*
 * Changes the transparency of images over time, in three independent components. The one-shot fade
 * restarts at each activation and counts its time down in Frame. Flashing is a routine: StartFlash
 * builds the list, Flash walks round it and awaits FadeInAndOut at each turn, and both loops watch
 * isFlash. The curve-driven one keeps a clock that goes back to 0.
 */
#include "game/ui/animation/AlphaEffects.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "game/ui/widgets/Panels.h"

REGISTER(Game::FadeImage, Game::Alternate, ImgAlphaChange)

using namespace Engine;
using Game::Panels::SetAlpha;

namespace Game {
void FadeImage::Enabled() {
    leftTime = duration;
    if (img && duration >= 0) SetAlpha(*img, 0);
}

void FadeImage::Frame() {
    if (!img || duration <= 0 || leftTime <= 0) {
        Object()->SetActive(false);
        return;
    }

    const float fadeTime = duration / 2;
    leftTime -= Time::Delta();
    // With a duration of 2, the alpha rises while more than 1 second is left, then falls at the
    // same rate.
    const float direction = leftTime > fadeTime ? 1 : -1;
    SetAlpha(*img, Clamp01(img->Color().a + direction * Time::Delta() / fadeTime));
}

void Alternate::StartFlash(const std::optional<std::vector<int>>& pArr) {
    routine.Stop();
    // Must come before the list is refilled, or images left out of the new one would stay shown.
    HideFlashing();

    isFlash = true;
    if (!pArr) flashing = Images;
    for (const int index : pArr.value_or(std::vector<int>()))
        if (index >= 0 && index < std::ssize(Images)) flashing.push_back(Images[index]);
    std::erase(flashing, nullptr);
    // Flash takes its turns modulo the size of the list, so an empty list must not start it.
    if (!flashing.empty()) routine = Start(Flash(/*hidesEach=*/!pArr));
}

Routine Alternate::Flash(bool hidesEach) {
    for (std::size_t turn = 0; isFlash; turn = (turn + 1) % flashing.size()) {
        const Ref<Image> image = flashing[turn];
        co_await FadeInAndOut(image);
        if (!hidesEach) continue;
        image->Object()->SetActive(false);
        SetAlpha(*image, 1);
    }
    HideFlashing();
}

Routine Alternate::FadeInAndOut(Ref<Image> image) {
    const int steps = std::max(frameNum, 1);
    image->Object()->SetActive(true);
    for (int step = 1; step <= 2 * steps && isFlash; ++step) {
        // With 2 steps the alpha runs 0.5, 1, 0.5, 0.
        SetAlpha(*image, PingPong(static_cast<float>(step) / static_cast<float>(steps)));
        co_await Seconds(DAOT / static_cast<float>(2 * steps));
    }
}

void Alternate::HideFlashing() {
    for (const Ref<Image>& image : std::exchange(flashing, {})) {
        Panels::Show(image, false);
        if (image) SetAlpha(*image, 1);
    }
}
} // namespace Game

void ImgAlphaChange::Frame() {
    if (!Img) return;
    NowTime += Time::Delta();
    if (NowTime > AllTime) NowTime = 0;
    SetAlpha(*Img, AlphaChange.At(Game::Panels::Share(NowTime, AllTime)));
}
