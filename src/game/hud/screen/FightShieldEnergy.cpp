/*
 * Turns the local squad's shield into a bar, a number and a marker. _FixedUpdate reads the squad
 * and passes its values to ShieldProgress, which steps `currRate` and hands each change to a
 * FightHp. `currRate` and `lastEnergy` carry the bar's state from one call to the next. Created
 * finds the parts, and Started records the resting place that ShieldShake needs. ShieldBreak and
 * OnPickShield add effects and text on top, and don't touch that state.
 */
#include "game/hud/screen/FightShieldEnergy.h"
#include "engine/reflect/Register.h"
#include "engine/ui/UiTweens.h"
#include "game/audio/Audio.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/settings/GSetting.h"
#include "game/effects/EffectPool.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HUD.h"
#include "game/hud/screen/FightHp.h"
#include "game/hud/screen/HudTools.h"
#include "game/ui/widgets/layout/UIDepth.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(FightShieldEnergy)

constexpr float MarkerTravel = 435; // canvas units
constexpr float MaxGainPerFrame = 0.008f;
constexpr float ArrivedRate = 0.0001f;

constexpr float PickTextTravel = 438;
constexpr Vec2 PickTextStart{44, 25};

constexpr float MinShieldShakeRate = 0.01f;
constexpr float MaxShakeRate = 0.2f;
constexpr Vec3 FullShieldShake{180, 45, 0};
constexpr float FullShakeSeconds = 2;
constexpr int ShieldShakeVibrations = 100;
constexpr float ShakeRandomness = 180;

constexpr float EffectSeconds = 2;
constexpr float BarEffectScale = 0.015f;
constexpr float ScreenEffectScale = 0.02f;
constexpr Vec3 ScreenEffectPosition{0, 0, 20};
constexpr int ScreenEffectOrder = 999;
constexpr int BreakCameraShakeId = 41;

std::string FightShieldEnergy::shieldBreakEffPath1() { return Def::GetPath(Def::ShieldBreak1); }

std::string FightShieldEnergy::shieldBreakEffPath2() { return Def::GetPath(Def::ShieldBreak2); }

std::string FightShieldEnergy::shieldResetEffPath() { return Def::GetPath(Def::ShieldRestart); }

// Returns null if the pool has no effect to give. The effect goes back to the pool after
// EffectSeconds, so a caller should set it up at once and not hold on to it.
static Ref<SceneObject> PlayEffect(const std::string& path, Vec3 position, float scale) {
    const auto effect = EffectPool::Spawn(path, position, Rotation::Identity);
    if (!effect) return {};

    effect->SetLocalScale(Vec3::One * scale);
    Utils::setLayer(effect, Layers::UI);
    EffectPool::Free(effect, EffectSeconds);
    return effect;
}

void FightShieldEnergy::Created() {
    if (const auto withMarker = Object()->Child("Region/Life/Shield")) {
        shieldRoot = withMarker;
        shieldEff = Part<UiRect>(shieldRoot, "Eff");
        // This must be read before OnResurrection below moves the marker, or it would no longer be
        // the empty end.
        orgX2 = shieldEff->AnchoredPosition().x;
    } else if (const auto plain = Object()->Child("Region/Life/WP")) {
        shieldRoot = plain;
    }

    objRed = Part(shieldRoot, "Mask/Red");
    shield = Part<FightHp>(shieldRoot, "Mask/Hp");
    ShieldText = Part<UiText>(shieldRoot, "Txt");
    floatAnchor = Part<UiRect>(shieldRoot, "FloatMsg");
    OnResurrection();
}

void FightShieldEnergy::Started() {
    orgPos = shieldRoot->Get<UiRect>()->AnchoredPosition();
    const auto team = Fight::GetLocalTeam();
    if (!team) return;

    lastEnergy = team->currShield();
    ShowNumber(lastEnergy);
}

void FightShieldEnergy::_FixedUpdate() {
    const auto team = Fight::GetLocalTeam();
    if (!team) return;

    const bool isEmpty = team->currShield() < 1;
    // The bar changes state only once the amount and the squad's own flag agree. While the flag
    // still says broken, a shield that has risen to 50 leaves the bar red. The last test keeps the
    // effect from playing again in every call.
    if (isEmpty == team->ShieldBreak && isEmpty != objRed->IsSwitchedOn()) ShowBroken(isEmpty);
    // A maximum of 0 is passed as 1, so that an empty shield is still shown and not skipped.
    ShieldProgress(team->currShield(), std::max(team->maxShield, 1));
}

// Switching `objRed` is also what tells _FixedUpdate that the change has been shown. A break has
// no sound here, because ShieldBreak plays it.
void FightShieldEnergy::ShowBroken(bool broken) {
    objRed->SetActive(broken);
    Hud::Show(shieldEff, !broken);
    PlayEffect(broken ? shieldBreakEffPath1() : shieldResetEffPath(), shieldRoot->Position(), BarEffectScale);
    if (!broken) Audio::PlaySound("Play_Sound_Battle_Base_Shield_On");
}

void FightShieldEnergy::ShieldProgress(float currShield, int maxShield) {
    if (maxShield < 1 || !shieldEff) return;

    ShowNumber(currShield);
    const float target = Clamp01(Hud::Share(currShield, maxShield));
    if (std::abs(target - currRate) < ArrivedRate) return;

    // The direction is judged from the marker, not from the last amount. If the marker creeps from
    // 0.5 towards 0.8 and a hit lowers the shield to 0.7, it still goes up. A gain from 0.5 to 0.6
    // takes 13 calls: twelve steps of 0.008 reach 0.596, and the last is cut to the target.
    if (target > currRate) {
        PlaceMarker(std::min(target, currRate + MaxGainPerFrame));
        shield->PlayEffect(currRate, target, /*checkColor=*/false, /*isUp=*/true);
    } else {
        PlaceMarker(target);
        // The trail starts from the last amount, not from the marker, which may have lagged behind
        // it during a gain.
        shield->PlayEffect(target, Hud::Share(lastEnergy, maxShield), /*checkColor=*/false, /*isUp=*/false);
    }
    lastEnergy = currShield;
}

// Sets the text only when the whole number changes. `shownNumber` is empty at first, so even a
// first value of 0 is written.
void FightShieldEnergy::ShowNumber(float value) {
    if (shownNumber == Cut(value)) return;

    shownNumber = Cut(value);
    ShieldText->SetText(Utils::FormatString(std::to_string(*shownNumber)));
}

void FightShieldEnergy::PlaceMarker(float rate) {
    currRate = rate;
    if (shieldEff) shieldEff->SetAnchoredPosition({orgX2 + rate * MarkerTravel, shieldEff->AnchoredPosition().y});
}

// The bar and `currRate` must be reset together, as ShieldProgress compares the next value with
// `currRate`. If the shield isn't full by then, that call shows a loss.
void FightShieldEnergy::OnResurrection() {
    shield->Fill();
    PlaceMarker(1);
}

void FightShieldEnergy::ShieldShake(float rate) {
    if (rate < MinShieldShakeRate || !orgPos) return;

    const auto rect = shieldRoot->Get<UiRect>();
    // A hit of half the shield counts as 0.2, which gives 0.4 s and a shake of 36 by 9 units.
    const float strength = std::min(rate, MaxShakeRate);
    // A shake cut short may leave the bar off its place, so it is put back before the next one
    // starts. Otherwise the offsets could add up.
    shake.Kill();
    rect->SetAnchoredPosition(*orgPos);
    shake = UiTween::Move(rect, *orgPos, FullShakeSeconds * strength)
                .Shaking(FullShieldShake * strength, ShieldShakeVibrations, ShakeRandomness);
}

void FightShieldEnergy::ShieldBreak(std::uint32_t) {
    if (const auto effect = PlayEffect(shieldBreakEffPath2(), ScreenEffectPosition, ScreenEffectScale))
        effect->GetOrAdd<UIDepth>()->SetOrder(ScreenEffectOrder, /*ui=*/true, /*overrides=*/false);
    Audio::PlaySound("Play_Sound_Battle_Base_Shield_Off");

    const auto team = Fight::GetLocalTeam();
    if (team && team->leader) team->leader->playerController->CameraShakeById(BreakCameraShakeId);
}

void FightShieldEnergy::OnPickShield(int add) {
    const auto team = Fight::GetLocalTeam();
    if (!team || team->currShield() <= 1 || team->maxShield < 1) return;

    const float rate = Hud::Share(team->currShield(), team->maxShield);
    // The text floats at the end of the filled part: at half a shield, x is 44 + 0.5 * 438 = 263.
    floatAnchor->SetAnchoredPosition(PickTextStart + Vec2{rate * PickTextTravel, 0});
    HUD::UIFloat(floatAnchor->Object(), HUD::FloatType::ShieldRecover, Text::Format("+{0}", add));
}
} // namespace Game
