/*
 * Takes the fighting camera away from its normal follow for skill animations, scripted moves,
 * shakes, the last kill and the end of the level, and darkens the scene. A skill animation hangs
 * the camera from an animated rig and, if a smooth time is set, hands it to a scripted move that
 * brings it back. Moves and shakes exclude each other: a new move cancels the shake, and a shake
 * asked for during a move is refused. Moves, fades and the last flight keep their progress in
 * members and advance one step per update call, while shakes and end views run as tweens.
 */
#include "core/Logger.h"
#include "core/events/GameEvent.h"
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/camera/CameraEffects.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SkillRecords.h"
#include "game/config/GameConfig.h"
#include "game/config/GlobalLevelArgConfig.h"
#include "game/config/settings/GSetting.h"
#include "game/effects/EffectPool.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/hud/overlay/HUD.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;

constexpr std::string_view CameraSocket = "root_middle/root_Camera";

constexpr float LastKillDistance = 15; // metres from the kill at which the flight ends
constexpr float LastKillEffectSeconds = 2;
// A key above this value counts as arrival, so a curve need not touch 1 exactly.
constexpr float ArrivedCurveValue = 0.95f;

constexpr float EndViewSeconds = 1.5f;
constexpr float LookAtSquadSeconds = 0.4f;

// A pose of the camera at the end of a level, relative to the squad.
struct EndView {
    // In metres. The new style turns it by the camera's yaw; the other views take it along the
    // axes of the camera's parent.
    Vec3 offset;
    Vec3 angles;
};

constexpr EndView PassView{{3.45f, 5.1f, -5.16f}, {36.81f, -34.4f, 0}};
constexpr EndView FailView{{4.33f, 6.9f, -4.9f}, {43, -43, 0}};
constexpr EndView NewStyleView{{0, 6.26f, -5.2f}, {51.62f, 0, 0}};

// Skill animations

Ref<Animator> FightingCamera::LoadSkillAnimation(const std::string& path) {
    // A rig that has since been destroyed leaves a dead reference under its path, which counts as
    // a miss and is loaded again.
    if (const auto* known = skillCamAnims.Find(path); known && *known) return *known;

    const ObjectPtr rig = Panels::Instantiate(path);
    if (!rig) return {};

    const auto rigAnimator = rig->Get<Animator>();
    // PlayCameraAnimator hangs the camera from this child without another check, so a rig lacking
    // it must never reach the cache.
    if (!rigAnimator || !rig->Child(CameraSocket)) {
        Logger::Error("The camera animation {0} needs an Animator and a child {1}", path, CameraSocket);
        Scene::Destroy(rig);
        return {};
    }

    Utils::SetParent(cameraParentTrans, rig, /*bReset=*/true, /*bNotScale=*/false);
    skillCamAnims.Add(path, rigAnimator);
    return rigAnimator;
}

// Loads the rig before touching anything else, so a path that fails leaves the HUD, the clipping
// planes and the running animation as they were.
void FightingCamera::PlayCameraAnimator(const std::string& path) {
    const auto next = path.empty() || !cameraParentTrans ? nullptr : LoadSkillAnimation(path);
    if (!next) return;

    HUD::HideContent();
    UI_FightProxy::HideContent();
    notMoveCamera = true;
    SetDefaultClippingPlanes();

    Utils::SetParent(next->Object()->Child(CameraSocket), cameraTrans, /*bReset=*/true, /*bNotScale=*/false);
    // The camera looks against the socket's forward axis, so it needs a half turn after the reset
    // of its local pose.
    cameraTrans->SetLocalAngles({0, 180, 0});
    if (animator) animator->Object()->SetActive(false); // so that it starts over, if it is the same
    animator = next;
    animator->Object()->SetActive(true);

    // One routine serves overlapping animations: it reads the animator member anew each frame, so
    // a second animation started meanwhile simply prolongs the wait.
    if (!std::exchange(isAnimating, true)) Start(EndSkillAnimationWhenOver());
}

// Waits at least one frame before asking for progress, as the animator has only just been switched
// on. An animator that is gone or not ready also ends the wait, so the HUD comes back in that case
// too.
Routine FightingCamera::EndSkillAnimationWhenOver() {
    do {
        co_await EndOfFrame();
    } while (animator && animator->IsReady() && animator->Current().share < 1);

    // Cleared before ResetCamera, because UpdateMoveCamera stands still while this is set and the
    // way back is a scripted move.
    isAnimating = false;
    RecoverClippingPlanes();
    ResetCamera();
}

void FightingCamera::ResetCamera() {
    HUD::ShowContent();
    UI_FightProxy::ShowContent();
    // The camera has to leave the rig before the rig is switched off, since it hangs from it.
    cameraTrans->SetParent(cameraParentTrans);
    if (animator) animator->Object()->SetActive(false);

    if (cameraSmoothTime > 0) {
        // The curve rises from 0 to 1 in cameraSmoothTime seconds. Passing the present field of
        // view lets the zoom start where the animation left it. notMoveCamera stays set until this
        // move is over.
        MoveBackCamera({{{0, 0}, {cameraSmoothTime, 1}}}, mainCamera->fieldOfView);
        return;
    }

    PlaceCameraAtRest();
    SetCameraFOV(mainCameraFov);
}

// Scripted moves

void FightingCamera::MoveToCamera(const ObjectPtr& tPos, const Curve& moveTime, float _fov) {
    if (tPos) MoveToCamera(tPos->Position(), tPos->Rotation(), moveTime, _fov);
}

void FightingCamera::MoveToCamera(Vec3 Pos, Rotation rot, const Curve& moveTime, float _fov) {
    BeginMove({.time = moveTime, .toPosition = Pos, .toRotation = rot, .fov = _fov});
}

// Here the field of view is the one to start from, while in MoveToCamera it is the one to reach.
void FightingCamera::MoveBackCamera(const Curve& moveTime, float _fov) {
    BeginMove({.time = moveTime, .fov = _fov, .isBack = true});
}

// Replaces a running move and starts from wherever the camera is now, so moves can be chained
// without a jump. A field of view of zero or less stands for the normal one.
void FightingCamera::BeginMove(ScriptedMove next) {
    if (!cameraTrans) return;

    CancelShakeCamera();
    next.fromPosition = cameraTrans->Position();
    next.fromRotation = cameraTrans->Rotation();
    if (next.fov <= SmallestFloat) next.fov = mainCameraFov;
    move = std::move(next);
}

void FightingCamera::UpdateMoveCamera(float deltaTime) {
    if (!move || isAnimating) return;

    // The resting pose can travel with the squad during the move, so the target is read again each
    // frame.
    if (move->isBack) {
        move->toPosition = cameraRealTrans->Position();
        move->toRotation = cameraRealTrans->Rotation();
    }

    move->elapsed += deltaTime;
    // The curve maps seconds to the share of the way. It has to reach 1 at some time, since only
    // that ends the move and clears notMoveCamera.
    const float share = move->time.At(move->elapsed);
    cameraTrans->SetPosition(Lerp(move->fromPosition, move->toPosition, share));
    cameraTrans->SetRotation(Lerp(move->fromRotation, move->toRotation, share));
    // With a normal view of 60 and a given one of 30, half way is 45 in both directions; going
    // there runs from 60 to 30, coming back from 30 to 60.
    SetCameraFOV(move->isBack ? Lerp(move->fov, mainCameraFov, share) : Lerp(mainCameraFov, move->fov, share));
    if (share < 1) return;

    if (move->isBack) {
        PlaceCameraAtRest();
        SetCameraFOV(mainCameraFov);
    }
    move.reset();
    notMoveCamera = false;
}

// Darkening

void FightingCamera::DarkenCamera(const Curve& curve) {
    // The length of the fade is the time of the last key, so a curve without keys has none.
    if (curve.keys.empty()) return;

    curveCameraDarken = curve;
    BeginFade({.followsCurve = true, .seconds = curve.LastTime()});
}

void FightingCamera::DarkenCamera(float duration, float darken) { FadeCamera(duration, darken); }

void FightingCamera::RecoverCamera(float duration) { FadeCamera(duration, 1); }

// Starts from the factor reached so far, so a fade that interrupts another doesn't jump. A factor
// of 1 is the undarkened scene.
void FightingCamera::FadeCamera(float duration, float darken) {
    BeginFade({.from = curFade, .to = darken, .seconds = duration});
}

void FightingCamera::BeginFade(Fade next) {
    if (!mainCamera || !highlightCamera) return;

    // The darkening component is added on first use and then kept, merely being switched on and
    // off.
    if (!cdr) {
        cdr = cameraTrans->Add<CameraDarkenRender>();
        cdr->LoadMaterial();
    }

    fade = next;
    cdr->SetEnabled(true);
    highlightCamera->SetEnabled(true);
    GlobalEvent::dispatch(eEventName::OnHighlightCameraEnable);
}

void FightingCamera::UpdateFade() {
    if (!fade) return;

    fade->elapsed += Time::Delta();
    // Tested before the division below, so a fade of zero seconds takes its final value at once
    // instead of dividing by zero.
    const bool isOver = fade->elapsed >= fade->seconds;
    if (fade->followsCurve)
        curFade = std::min(curveCameraDarken.At(fade->elapsed), 1.0f);
    else
        curFade = isOver ? fade->to : Lerp(fade->from, fade->to, fade->elapsed / fade->seconds);

    cdr->SetDarkenFactor(curFade);
    if (isOver) FadeCameraComplete();
}

void FightingCamera::FadeCameraComplete() {
    fade.reset();
    // A fade that ends below 1 leaves the darkening and the highlight camera on, until a later
    // fade brings the factor back to 1.
    if (curFade < 1 || !cdr) return;

    cdr->SetEnabled(false);
    highlightCamera->SetEnabled(false);
    GlobalEvent::dispatch(eEventName::OnHighlightCameraDisable);
}

// Shakes

void FightingCamera::ShakeCamera(float strength, float time, int vibrato, float randomness, bool fadeout,
                                 bool IsInDependentOfTime) {
    ShakeCameraByDirection({strength, strength, 0}, time, vibrato, randomness, fadeout, IsInDependentOfTime);
}

void FightingCamera::ShakeCameraByDirection(Vec3 direction, float time, int vibrato, float randomness, bool fadeout,
                                            bool IsInDependentOfTime) {
    // A shake must outlast what remains of the running one. With 1 second left, a request for 0.5
    // or for exactly 1 second is dropped.
    if (!cameraTrans || move || time <= ShakeRemainTime) return;

    CancelShakeCamera();
    ShakeRemainTime = time;
    // The tween writes only the offset, not the camera's position. Its start and end are the same
    // value, so the shaking swings around that.
    const Callback<void(Vec3)> setOffset(this, [this](Vec3 offset) { catchShakePos = offset; });
    tweenCameraShake = Tween::Run(catchShakePos, catchShakePos, time, setOffset)
                           .Shaking(direction, vibrato, randomness, fadeout)
                           .RealTime(IsInDependentOfTime);
}

void FightingCamera::CancelShakeCamera() { tweenCameraShake.Kill(); }

// The last kill

static const Curve* LastKillCurve() {
    // Null without a config or without keys. The callers then keep their earlier timing and leave
    // out the flight.
    const auto& tuning = GlobalLevelArgConfig::Ins;
    return tuning && !tuning->LastMonsterKill.keys.empty() ? &tuning->LastMonsterKill : nullptr;
}

void FightingCamera::ReadLastKillTuning() {
    const Curve* curve = LastKillCurve();
    if (!curve) return;

    AllMoveTime = GlobalLevelArgConfig::Ins->LastMonsterKillTime;
    FakeId = GlobalLevelArgConfig::Ins->LastMonsterKillFakeId;
    // Half the curve is the fallback when no key counts as arrived. Otherwise the last such key
    // wins: with keys (0, 0), (0.6, 1), (1, 0) and a total of 2 seconds, ChangeKey is 0.6,
    // MoveToTime 1.2 and ReturnTime 0.8.
    ChangeKey = 0.5f;
    for (const Curve::Key& key : curve->keys)
        if (key.value > ArrivedCurveValue) ChangeKey = key.time;
    MoveToTime = ChangeKey * AllMoveTime;
    ReturnTime = AllMoveTime - MoveToTime;
}

static void PlayFakeMotion(int id) {
    const auto team = Fight::GetLocalTeam();
    const auto motion = id > 0 && team ? GameConfig::get<FakeMotionInfo>(id) : nullptr;
    if (!motion) return;

    const auto living = team->GetAliveMemberList();
    if (!living.empty()) living.front()->playerController->FakeMotion(motion);
}

void FightingCamera::SetMainCameraPos(Vec3 mospos, Rotation roa) {
    if (!cameraTrans || !playerTrans) return;

    KillMonsterAnimation::EndPlay();
    Timer::DontUpdateScale = true;
    ReadLastKillTuning();
    PlayFakeMotion(FakeId);
    EffectPool::Free(EffectPool::Spawn(Def::GetPath(Def::LastKill), mospos, roa), LastKillEffectSeconds);

    isEnd = true;
    notUpdateCameraPos = true;
    EndMove = true;
    MoveToBeginPos = cameraTrans->Position();
    // Takes the kill at the player's height and backs off along the present view. For a kill at
    // (3, 0, 3), a player at height 0 and a view along +z, the flight ends at (3, 0, -12).
    MoveToPos = Vec3{mospos.x, playerTrans->Position().y, mospos.z} - cameraTrans->Forward() * LastKillDistance;

    isSlowMotion = true;
    Timer::SetTimeScale(TimeScaleRate);
    // Counted in real time, as the slowed clock would stretch the wait. UpdateLastKill counts real
    // time as well, so the flight and the slow motion end together.
    Timer::Add(MoveToTime, {this, &FightingCamera::EndSlowMotion}, /*bUseRealtime=*/true);
}

void FightingCamera::EndSlowMotion() {
    // The flag lets the scale be restored once per slow motion, so a later call can't overwrite a
    // scale set by others.
    if (std::exchange(isSlowMotion, false)) Timer::SetTimeScale(1);
}

// A map load drops the timer that would end the slow motion.
void FightingCamera::Destroyed() { EndSlowMotion(); }

void FightingCamera::UpdateLastKill() {
    nowEndMoveTime += Time::RealDelta();
    // Checked first, which also keeps a MoveToTime of zero out of the division below.
    if (nowEndMoveTime >= MoveToTime) {
        isEnd = false;
        EndMove = false;
        notUpdateCameraPos = false;
    } else if (const Curve* curve = LastKillCurve()) {
        // Plays only the part of the curve up to ChangeKey. With a ChangeKey of 0.6 and a
        // MoveToTime of 1.2, the curve is read at 0.3 after 0.6 seconds.
        cameraTrans->SetPosition(Lerp(MoveToBeginPos, MoveToPos, curve->At(nowEndMoveTime / MoveToTime * ChangeKey)));
    }
}

// The end of the level

static void FaceTowards(const TeamFighting& team, Vec3 point) {
    for (const auto& member : team.members) {
        if (!member) continue;

        // The height is dropped so that the girls turn on the spot without tilting.
        const Vec3 way = point - member->Object()->Position();
        member->Object()->SetForward({way.x, 0, way.z});
    }
}

void FightingCamera::LookAtCamera(bool isPass) {
    if (!cameraParentTrans || !playerTrans) return;

    const Vec3 squadOffset = playerTrans->Position() - cameraParentTrans->Position();
    // Advances a running scripted move by the whole length of the end view in one step, before the
    // tweens take over.
    UpdateMoveCamera(EndViewSeconds);
    const auto team = Fight::GetLocalTeam();
    if (!team || !team->center) return;

    const bool isNewStyle = Object()->Name().find("New") != std::string::npos;
    const EndView& view = isNewStyle ? NewStyleView : isPass ? PassView : FailView;
    if (isNewStyle) {
        // Only the yaw counts, so the viewpoint lies behind and above the squad however steeply
        // the camera looks. At a yaw of 90 the offset (0, 6.26, -5.2) becomes (-5.2, 6.26, 0).
        const Rotation yaw = Rotation::FromAngles(0, cameraTrans->Angles().y, 0);
        const Vec3 viewpoint = team->center->Object()->Position() + yaw * view.offset;
        FaceTowards(*team, viewpoint);
        Tween::Move(cameraTrans, viewpoint, EndViewSeconds);
    } else {
        FaceTowards(*team, cameraTrans->Position());
        // MoveLocal works from the camera's parent, so the player's offset from it is added. A
        // player 1 metre above the parent raises the 5.1 of PassView to 6.1.
        Tween::MoveLocal(cameraTrans, view.offset + squadOffset, EndViewSeconds);
    }

    Tween::TurnLocal(cameraTrans, Rotation::FromAngles(view.angles), EndViewSeconds);
    isEnd = true;
}

void FightingCamera::changeRoa() {
    const auto team = Fight::GetLocalTeam();
    if (team && team->center) Tween::LookAt(cameraTrans, team->center->Object()->Position(), LookAtSquadSeconds);
}
} // namespace Game
