/*
 * Animates the losses and gains of a bar. PlayEffect sets both images and starts the clock;
 * PhysicsStep then derives the trail's length and alpha from the time elapsed, until both flags
 * are down.
 */
#include "game/hud/screen/FightHp.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "game/hud/screen/HudTools.h"

namespace Game {
using namespace Engine;
REGISTER(FightHp)

constexpr float FullRate = 0.999f;
constexpr Color GainColor = Color::White.WithAlpha(0.5f);

// PlayEffect may have come first, and its trail must then stay visible.
void FightHp::Created() {
    if (!needFill) Hud::Show(imageEffect, false);
}

void FightHp::PlayEffect(float rateNomal, float rateEffect, bool checkColor, bool isUp) {
    imageHp->SetFillShare(rateNomal);
    if (checkColor) UpdateHpColor(imageHp, rateNomal);

    imageEffect->SetFillShare(rateEffect);
    // This resets the alpha too, which an earlier fade leaves at 0.
    imageEffect->SetColor(isUp ? GainColor : Color::Red);
    Hud::Show(imageEffect, true);

    startShowTime = Time::Now();
    startFillValue = rateEffect;
    needFade = !isUp;
    needFill = true;
}

void FightHp::UpdateHpColor(const Ref<Image>& img, float rate) { img->SetColor(Hud::HpColor(rate, FullRate)); }

void FightHp::PhysicsStep() {
    const float elapsed = Time::Now() - startShowTime;
    // With the defaults, 0.6 s in, the slide is at 0.6 / 0.8 = 0.75 and the fade at (0.6 - 0.2) /
    // 0.8 = 0.5. A `fadeTime` of 0 ends both at once.
    const auto shareAfter = [&](float delay) { return fadeTime > 0 ? Clamp01((elapsed - delay) / fadeTime) : 1; };

    if (needFade) {
        imageEffect->SetColor(imageEffect->Color().WithAlpha(1 - shareAfter(delayTime)));
        needFade = shareAfter(delayTime) < 1;
    }
    if (needFill) {
        imageEffect->SetFillShare(Lerp(startFillValue, imageHp->FillShare(), shareAfter(0)));
        needFill = shareAfter(0) < 1;
    }
}
} // namespace Game
