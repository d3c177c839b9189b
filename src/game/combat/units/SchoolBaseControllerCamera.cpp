// What a unit plays on the fight camera: shakes and motion blur.
#include "core/events/Timer.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SkillRecords.h"
#include "game/config/GameConfig.h"
#include "game/effects/screen/FakeMotionBlur.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"

using namespace Engine;
using namespace Game;

namespace {
// Plays shakes and motion blur on the fight camera from config records. A shake is scaled by where
// it happens relative to the local team's leader, then handed to GameMode. A blur copies its
// record into a single component on the camera and sets timers to fade it and switch it off. Those
// timers are cancelled when another blur starts and when the game mode is destroyed.
constexpr float MinWorldShakeScale = 0.3f;
constexpr int DefaultVibrato = 10;
constexpr int DefaultRandomness = 90; // degrees
constexpr int MaxRandomness = 180;

// All units share the camera's one blur, and the latest motion owns these timers.
std::uint32_t blurFadeOutTimer = 0;
std::uint32_t blurEndTimer = 0;

// The ids are zeroed as they are handed over, so a second call does not delete the same timer
// again.
void StopBlurTimers() {
    Timer::Delete(std::exchange(blurFadeOutTimer, 0));
    Timer::Delete(std::exchange(blurEndTimer, 0));
}
} // namespace

void SchoolBaseController::OnGameModeDestroy() { StopBlurTimers(); }

void SchoolBaseController::CameraShakeById(int shakeId) {
    CameraShakeByInfo(GameConfig::get<CameraShakeInfo>(shakeId), Object()->Position());
}

void SchoolBaseController::CameraShakeByInfo(const std::shared_ptr<CameraShakeInfo>& info,
                                             std::optional<Vec3> position) {
    const auto team = Fight::GetLocalTeam();
    if (!info || !team || !team->leader) return;
    // On an online client, players outside the local team don't shake this camera; units without a
    // PlayerController still do.
    if (Online::FightConfig::IsOnlineClient() && PlayerController && !PlayerController->InLocalTeam()) return;

    float scale = DamageConfig::Instance->GetCameraShakeScale(team->leader->Position(), position);
    // Distance can weaken a world shake but not silence it: scales of 0.1 and 0 both become 0.3.
    if (info->WorldShake) scale = std::max(scale, MinWorldShakeScale);
    if (scale <= 0) return;

    // The correction is written into the record itself, so it holds for later shakes too. Values
    // of 0 or 200 become 90.
    if (info->Randomness < 1 || info->Randomness > MaxRandomness) info->Randomness = DefaultRandomness;
    // At scale 0.5, a shake of strength 2 and 0.4 seconds plays at strength 1 for 0.2 seconds; a
    // world shake keeps its full 0.4 seconds.
    const float seconds = info->WorldShake ? info->ShakeTime : scale * info->ShakeTime;
    const int vibrato = info->Vibrato != 0 ? info->Vibrato : DefaultVibrato;
    GameMode::ShakeCamera(scale * info->Strength, seconds, vibrato, static_cast<float>(info->Randomness),
                          /*fadeout=*/!info->CloseFadeOut, /*IsInDependentOfTime=*/false);
}

void SchoolBaseController::FakeMotion(const std::shared_ptr<FakeMotionInfo>& info) {
    const auto camera = GameMode::instance ? GameMode::instance->fightCamera : nullptr;
    if (!info || !camera || !camera->cameraTrans) return;

    const auto blur = camera->cameraTrans->GetOrAdd<FakeMotionBlur>();
    blur->sampleNum = info->sampleNum;
    blur->offset = info->offset;
    blur->disScale = info->disScale;
    blur->centerX = info->centerX;
    blur->centerY = info->centerY;
    blur->SetFadeIn(info->fadeInTime);
    blur->SetEnabled(true);

    // Without this, the end timer of an earlier motion would switch the new blur off too soon.
    StopBlurTimers();
    // A ShowTime of 2 with a fade-out of 0.5 starts fading at 1.5 seconds, and the blur goes off
    // at 2.
    if (const float fadeOut = info->fadeOutTime; fadeOut > 0)
        blurFadeOutTimer = Timer::Add(info->ShowTime - fadeOut, {blur, [blur, fadeOut] { blur->SetTime(fadeOut); }});
    blurEndTimer = Timer::Add(info->ShowTime, {blur, [blur] { blur->SetEnabled(false); }});
}
