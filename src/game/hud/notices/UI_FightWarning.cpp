/*
 * Shows one of two notices on the fight screen, a danger banner or a wave counter, and hides the
 * other. The static calls reach the live instance through `ins`, which Created sets. The banner
 * runs on two tweens of the same scale: `pop` is built once and restarted for each warning, and
 * when it completes it calls Pulse, which makes a new `pulse`.
 */
#include "game/hud/notices/UI_FightWarning.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Image.h"
#include "game/config/settings/Localization.h"
#include "game/hud/screen/HudTools.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(UI_FightWarning)

constexpr float PopDelaySeconds = 0.4f;
constexpr float PopSeconds = 0.4f;
constexpr float PulseSeconds = 0.4f;
constexpr float PulseScale = 0.9f;
constexpr int PulseCount = 10;
constexpr int MaxShownNumber = 999;

// Shows a number with the three images "Num1" to "Num3" of a row.
static void ShowDigits(const Ref<SceneObject>& row, int number) {
    // Clamping keeps the text to three digits, one for each image: 7 gives "007", 1200 gives "999"
    // and a negative number "000".
    const std::string digits = Text::Format("{0:D3}", std::clamp(number, 0, MaxShownNumber));
    for (std::size_t i = 0; i < digits.size(); ++i)
        Hud::SetPicture(Hud::Part<Image>(row, Text::Format("Num{0}", i + 1)),
                        Text::Format("Num/no3_0{0}.png", digits[i] - '0'));
}

void UI_FightWarning::Created() {
    pop = Tween::Scale(warnUI, Vec3::One, PopSeconds).Delay(PopDelaySeconds).Keep().Paused();
    pop.OnComplete({this, &UI_FightWarning::Pulse});
    ins = this;
}

void UI_FightWarning::Destroyed() {
    pop.Kill();
    pulse.Kill();
}

void UI_FightWarning::ShowWarning() {
    if (ins) ins->StartWarning();
}

void UI_FightWarning::ShowWave(int nWave, int MaxWave) {
    if (ins) ins->StartWave(nWave, MaxWave);
}

void UI_FightWarning::StartWarning() {
    objWarning->SetActive(true);
    objWave->SetActive(false);
    Hud::Show(objWaveJP, false);

    for (const auto& animated : objs) Tween::RestartAll(animated);
    // The last pulse drives the same scale as the pop, so it has to end before the pop starts
    // over.
    pulse.Kill();
    pop.Restart();
}

void UI_FightWarning::Pulse() {
    pulse = Tween::Scale(warnUI, Vec3::One * PulseScale, PulseSeconds).Loops(PulseCount, LoopKind::ToAndFro);
}

void UI_FightWarning::StartWave(int nWave, int MaxWave) {
    // Without a Japanese counter on the prefab, the usual one serves Japanese too.
    const bool isJapanese = objWaveJP && Localization::GetLang() == LangType::ja_JP;
    objWarning->SetActive(false);
    objWave->SetActive(!isJapanese);
    Hud::Show(objWaveJP, isJapanese);

    const auto counter = Utils::SearchHierarchyForBone(Object(), isJapanese ? "PanelTurnJP" : "PanelTurn");
    if (!counter) return;

    ShowDigits(Hud::Part(counter, "Current"), nWave);
    ShowDigits(Hud::Part(counter, "Total"), MaxWave);
}
} // namespace Game
