/*
 * Shows the time left in a fight as minutes and seconds, on a plain clock and on one that blinks
 * near the end. SetTime drives it: it drops repeated values, makes sure the parts are bound, then
 * writes to one of the two clocks. The switch to the blinking one is made once per component. The
 * skill bubble at the end is independent of the clock.
 */
#include "game/hud/notices/FightTimeAni.h"
#include "engine/reflect/Register.h"
#include "engine/ui/UiTweens.h"
#include "game/combat/skills/SkillData.h"
#include "game/fight/level/Fight.h"
#include "game/hud/screen/HudTools.h"
#include "game/online/room/StageMgr.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(FightTimeAni, FightSkillTip)

constexpr int WarningSeconds = 30;
constexpr int SecondsPerMinute = 60;
constexpr float HalfWarningSeconds = 0.3f;

static bool StageAllowsWarning() {
    const auto& stages = Fight::Ins->stageMgr;
    // A fight without stages or without a current stage still gets the warning; only a stage can
    // refuse it.
    return !stages || !stages->curStage || stages->curStage->ShowTimeWarning();
}

void FightTimeAni::FindPartsOnce() {
    if (objTime) return;

    objTime = Part(Object(), "Time");
    txtTime = Part<UiText>(objTime, "Text");
    objTime10 = Part(Object(), "Time10");
    txtTime10 = Part<UiText>(objTime10, "Text");

    txtTime->SetText("00:00");
    objTime->SetActive(false);
    objTime10->SetActive(false);
}

void FightTimeAni::SetTime(int second) {
    if (second == shownSecond) return;
    if (second < 0) {
        Object()->SetActive(false);
        return;
    }

    FindPartsOnce(); // the time may come before the clock has ever been shown
    shownSecond = second;
    // 95 seconds give "01:35". Minutes don't roll over into hours, so 3600 give "60:00".
    const std::string text = Text::Format("{0:D2}:{1:D2}", second / SecondsPerMinute, second % SecondsPerMinute);
    if (second > WarningSeconds || !StageAllowsWarning()) {
        objTime->SetActive(true);
        txtTime->SetText(text);
        return;
    }

    // The exchange returns the old flag, so the endless fades start once and aren't stacked every
    // second.
    if (!std::exchange(isShowRemaining, true)) StartWarning();
    txtTime10->SetText(text);
}

void FightTimeAni::StartWarning() {
    objTime->SetActive(false);
    objTime10->SetActive(true);
    for (const auto& graphic : objTime10->AllBelow<Graphic>(Include::Inactive))
        UiTween::Fade(graphic, 0, HalfWarningSeconds).Loops(-1, LoopKind::ToAndFro);
}

void FightSkillTip::SetSkillInfo(int id, int level) {
    SetActive(true);
    Part<UiText>(Object(), "Region/Text")->SetText(SkillData::GetSkillDescription(id, level));
}
} // namespace Game
