/*
 * Fills a charge bar over the controlled girl. SetPrepareTime starts a charge on the current
 * instance, and Frame then advances it, shows or hides the bar and moves it along with her. The
 * two times are the whole state: a maximum below the current time means that there is no charge.
 */
#include "game/hud/screen/FightBar.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "game/hud/screen/HudTools.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/ui/widgets/bars/UISlider.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(FightBar)

void FightBar::Created() {
    rectParent = Object()->Get<UiRect>();
    rectStorate = Part<UiRect>(Object(), "Storage");
    imgStorage = Part<Image>(Object(), "Storage/Blood/Fill");
    uisliderStorage = Part<UISlider>(Object(), "Storage/Blood/Add");
    rectLine = Part<UiRect>(Object(), "Storage/Blood/Line");
    objLaunch = Part(rectLine->Object(), "ImgLaunch");
    objFull = Part(rectLine->Object(), "ImgFull");
    ins = this;
}

void FightBar::Started() {
    Hud::Show(rectStorate, false);
    Hud::Show(Object()->Child("Ammo/Slider"), false);
}

void FightBar::SetPrepareTime(float time, float preTime) {
    // Without a bar on the screen the charge is dropped.
    if (!ins) return;

    ins->curPrepareTime = 0;
    ins->maxPrepareTime = time;
    ins->SetLine(preTime);
}

void FightBar::SetLine(float preTime) {
    if (maxPrepareTime <= 0) return;

    // A preTime of 0.5 in a charge of 2 seconds puts the line at 0.25 of the width.
    prepareTime = preTime / maxPrepareTime;
    rectLine->SetAnchoredPosition({prepareTime * imgStorage->Rect().Width(), rectLine->AnchoredPosition().y});
}

Vec2 FightBar::GetAnchor(const Ref<UiRect>& anchor, Vec3 world, Vec3 up) {
    return Hud::Projection(anchor).OverWorld(world + up);
}

void FightBar::Frame() {
    if (!UIFightInterface::Current) return;

    const bool hasCharge = maxPrepareTime >= curPrepareTime;
    Hud::Show(rectStorate, hasCharge);
    if (!hasCharge) return;

    Charge();
    if (const auto& girl = UIFightInterface::Current->GetPlayer())
        rectStorate->SetAnchoredPosition(GetAnchor(rectParent, girl->Position(), offsetUp));
}

void FightBar::Charge() {
    // Stopping at the maximum keeps the full bar visible until the next SetPrepareTime.
    curPrepareTime = std::min(curPrepareTime + Time::Delta(), maxPrepareTime);
    const bool isFull = curPrepareTime >= maxPrepareTime;
    // A charge of 0 seconds is full at once and never divides.
    const float share = isFull ? 1 : curPrepareTime / maxPrepareTime;

    uisliderStorage->SetValue(share);
    // This part stops at the line while the slider goes on.
    imgStorage->SetFillShare(std::min(share, prepareTime));
    objLaunch->SetActive(!isFull);
    objFull->SetActive(isFull);
}
} // namespace Game
