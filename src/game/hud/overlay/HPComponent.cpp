/*
 * Spins, sizes, tints and shakes a ring, and attaches a guide to the centre of a squad. Started
 * fetches the renderer and the original scale; without a renderer, UpdateRot and UpdateHp do
 * nothing. Both write the same tint into one shared block of shader values, so the later call
 * decides the colour. SetColor only stores a colour, which shows at the next UpdateRot.
 */
#include "game/hud/overlay/HPComponent.h"
#include "engine/reflect/Register.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/tween/Tween.h"
#include "game/assets/Assets.h"
#include "game/fight/level/LevelGuider.h"
#include "game/hud/modes/UI_FightPvp.h"
#include "game/hud/screen/HudTools.h"
#include "game/online/FightConfig.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;
REGISTER(HPComponent)
REGISTER(PlayerCenter)

constexpr Color FirstTeamColor{0.4f, 0.78039217f, 1, 1};
constexpr Color OtherTeamColor{1, 0.5529412f, 0.5529412f, 1};
constexpr float OnlineAlpha = 0.8f;

// How the ring looks when the squad is spread over so many metres; in between, it is interpolated.
struct RingLook {
    float spread;
    float degreesPerSecond;
    float scale;
    float alpha;
};

constexpr RingLook Gathered{.spread = 1.5f, .degreesPerSecond = 36, .scale = 0.995f, .alpha = 0.1f};
constexpr RingLook Scattered{.spread = 5, .degreesPerSecond = 351, .scale = 1.59f, .alpha = 0.38f};

constexpr float MinShakeRate = 0.05f;
constexpr float MaxShakeRate = 0.2f;
constexpr float ShakeSeconds = 0.5f;
constexpr Vec3 FullShake{10, 0, 10};

void HPComponent::Started() {
    render = Object()->Get<Renderer>();
    if (render) render->ReadOverrides(materialPropertyBlock);
    orgScale = Object()->LocalScale();
    IsOnline = FightConfig::IsOnlineClient();
}

void HPComponent::SetColor(int team, int idx) {
    const auto& playerColors = UI_FightPvp::NameColors;
    // A team fight ignores `idx`. Otherwise the index wraps around, so players beyond the number
    // of colours reuse them: with 4 colours, index 5 takes colour 1.
    if (FightConfig::isTeamFight())
        PreColor = team == 1 ? FirstTeamColor : OtherTeamColor;
    else if (idx >= 0)
        PreColor = playerColors[idx % playerColors.size()];
    else
        PreColor = defColor;
}

void HPComponent::UpdateRot(float dis) {
    if (!render) return;

    // A spread of 3.25 m lies halfway between 1.5 and 5, so the share is 0.5 and the ring turns at
    // 193.5 degrees per second. Clamping holds the look steady outside that range.
    const float share = Clamp01((dis - Gathered.spread) / (Scattered.spread - Gathered.spread));
    const float turn = Lerp(Gathered.degreesPerSecond, Scattered.degreesPerSecond, share) * Time::Delta();
    Object()->SetRotation(Rotation::FromAngles({0, Object()->Rotation().Angles().y + turn, 0}));
    // Starts from the original scale, or the factor would build up from frame to frame.
    Object()->SetLocalScale(orgScale * Lerp(Gathered.scale, Scattered.scale, share));

    Color color = FightConfig::IsOnline() ? Pulsed() : PreColor;
    // Set last, because Pulsed scales the colour it returns.
    color.a = IsOnline ? OnlineAlpha : Lerp(Gathered.alpha, Scattered.alpha, share);
    materialPropertyBlock.SetColor("_TintColor1", color);
    render->SetOverrides(materialPropertyBlock);
}

Color HPComponent::Pulsed() {
    t += Time::Delta();
    if (t >= CurveTime) t = 0;
    return PreColor * (CurveEnhance * OnlineCircleCurve.At(Hud::Share(t, CurveTime)));
}

void HPComponent::UpdateHp(float rate) {
    if (!render) return;

    materialPropertyBlock.SetFloat("_FillAmount", rate);
    materialPropertyBlock.SetColor("_TintColor1", Hud::HpColor(rate, /*fullRate=*/1));
    render->SetOverrides(materialPropertyBlock);
}

void HPComponent::DoShake(float rate) {
    // Small losses do not shake the ring, and large ones are capped: a rate of 0.5 counts as 0.2
    // and gives a strength of 2 along x and z.
    if (rate < MinShakeRate) return;

    Tween::CompleteAll(Object()); // else the ring would come to rest where the last shake had taken it
    Tween::ShakeLocal(Object(), ShakeSeconds, FullShake * std::min(rate, MaxShakeRate));
}

void PlayerCenter::InitLevelGuider() {
    if (LevelGuider::Instance) return;

    // Without the prefab, the squad goes without a guide and no error is shown.
    const auto prefab = Assets::Load<SceneObject>("Player/Guider.prefab", Cache::Unload::Temp10, /*showError=*/false);
    if (prefab) Hud::Attach(Scene::Copy(prefab), Object());
}
} // namespace Game
