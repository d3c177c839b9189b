/*
 * Moves or darkens the picture for short effects. ShakeCamera tweens its own object, while
 * ShakeItem looks up a table row and hands its values to GameMode. The darkening is a factor in a
 * material through which Apply draws the picture. The kill push remembers where the camera stood
 * and adds a curve's depth to that place in each frame; its IsEnd flag is static, so it holds for
 * all instances at once.
 */
#include "game/camera/CameraEffects.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawing.h"
#include "engine/time/Time.h"
#include "game/combat/skills/SkillRecords.h"
#include "game/config/GameConfig.h"
#include "game/config/GlobalLevelArgConfig.h"
#include "game/fight/level/GameMode.h"
#include "game/online/FightConfig.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(ShakeCamera, ShakeItem, CameraDarkenRender, KillMonsterAnimation)

constexpr std::string_view DarkenFactor = "_DakenFactor";
constexpr float MinTimeScale = 0.015f; // below it, the push slows down with the game

void ShakeCamera::Shake() {
    // Without this, two tweens would move the same object at once.
    tweenCameraShake.Kill();
    tweenCameraShake = Tween::ShakeLocal(Object(), shakeCameraTime, {shakeStrength, shakeStrength, 0}, shakeVibrato,
                                         shakeRandomness, fadeout);
}

void ShakeItem::CameraShake(std::string_view id) {
    const auto number = Text::Try<int>(id);
    const auto row = number ? GameConfig::get<CameraShakeInfo>("CameraShakeInfo", *number) : nullptr;
    if (!row) return;

    GameMode::ShakeCamera(row->Strength, row->ShakeTime, row->Vibrato, static_cast<float>(row->Randomness),
                          !row->CloseFadeOut, /*IsInDependentOfTime=*/false);
}

void CameraDarkenRender::LoadMaterial() {
    if (!mat.Load(matPath)) Log::Error("************************************");
}

void CameraDarkenRender::SetDarkenFactor(float f) {
    if (mat) mat->SetFloat(DarkenFactor, f);
}

float CameraDarkenRender::GetDarkenFactor() const { return mat ? mat->GetFloat(DarkenFactor) : 1; }

void CameraDarkenRender::Apply(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target) {
    Drawing::Blit(picture, target, mat.Get());
}

void KillMonsterAnimation::Play(float playtime, float strength) {
    const auto camera = Camera::Main();
    if (Online::FightConfig::IsServer() || !GlobalLevelArgConfig::Ins || !camera) return;

    const auto push = Utils::CheckandBindComponent<KillMonsterAnimation>(camera->Object(), true);
    push->SetMaxPlayTimeAndStrengh(playtime, strength);
    push->beginPlay();
}

void KillMonsterAnimation::SetMaxPlayTimeAndStrengh(float playtime, float strength) {
    maxPlayTime = playtime;
    strength_ = strength;
    IsTimeSet = true;
}

void KillMonsterAnimation::beginPlay() {
    playTime = 0;
    cameraPosition = Object()->Position();
    // A time from SetMaxPlayTimeAndStrengh also holds for later plays, since nothing resets
    // IsTimeSet.
    if (!IsTimeSet && GlobalLevelArgConfig::Ins) maxPlayTime = GlobalLevelArgConfig::Ins->KillMonsterAnimationTime;
    IsEnd = false;
}

void KillMonsterAnimation::Frame() {
    if (!GlobalLevelArgConfig::Ins || IsEnd) return;

    // Dividing by the scale turns game time back into real time: at scale 0.2, a delta of 0.004 s
    // counts as 0.02 s. At scale 0 the delta is 0 and the floor prevents a division by zero, so
    // the push stands still.
    playTime += Time::Delta() / std::max(Time::Scale(), MinTimeScale);
    // A length of 0 counts as finished, and the push ends in its first frame.
    const float share = maxPlayTime > 0 ? playTime / maxPlayTime : 1;
    const float depth = strength_ * GlobalLevelArgConfig::Ins->KillMonster.At(share);
    Object()->SetPosition(cameraPosition + Object()->Forward() * depth);
    if (playTime >= maxPlayTime) SetEnabled(false);
}
} // namespace Game
