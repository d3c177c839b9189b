/*
 * Builds the camera rig, turns stick input into world directions and makes the camera follow the
 * squad. Created takes over the main camera, and InitCamera must run after it, since it hangs that
 * camera below a new pivot. In each frame the fade comes first, then either the last-kill flight,
 * or the follow with a scripted move after it. Offline, Follow picks the view; online, the current
 * state of fsmMgr does. Physics steps record the squad's positions, from which GetDelayPos reads a
 * delayed one.
 */
#include "game/camera/FightingCamera.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/camera/CameraEffects.h"
#include "game/camera/LookCenterControl.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/AimArea.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;
REGISTER(FightingCamera)

constexpr float StepSeconds = 0.05f;
constexpr float FollowRate = 4.1f;     // share of the remaining way in a second
constexpr float TargetViewRate = 2.1f; // likewise
constexpr float AimLeadMetres = 0.7f;
constexpr float MaxTargetPullMetres = 10; // farther targets draw the focus no farther

static void MoveTowards(const Ref<SceneObject>& object, Vec3 point, float rate) {
    // At 50 frames a second and a rate of 4.1, a frame covers 8.2% of what is left, so the motion
    // slows as it nears the point.
    object->SetPosition(Lerp(object->Position(), point, Time::Delta() * rate));
}

// The rig

void FightingCamera::Created() {
    mainCamera = Camera::Main();
    if (!mainCamera) return;

    cameraTrans = mainCamera->Object();
    mainCameraFov = mainCamera->fieldOfView;
    SetDefaultClippingPlanes();
    for (const int layer : {Layers::UI, Layers::MP4, Layers::Live2DLayer, Layers::Live2DLayer2, Layers::Live2DLayer3,
                            Layers::IgnoreRaycast})
        mainCamera->layers &= ~(1 << layer);

    highlightCamera = Scene::New("Highlight Camera", cameraTrans)->Add<Camera>();
    // The copy overwrites the settings, so those that differ must follow it. Clearing depth alone
    // and drawing after the main camera puts the highlighted units over the finished picture.
    highlightCamera->CopyFrom(*mainCamera);
    highlightCamera->layers = LayerMasks::Highlight;
    highlightCamera->clearing = Clearing::Depth;
    highlightCamera->depth = mainCamera->depth + 1;
    highlightCamera->SetEnabled(false);
}

static Ref<SceneObject> LoadRigPrefab() {
    const auto load = [](std::string_view name) {
        return Assets::Load<SceneObject>(Text::Format("Player/{0}.prefab", name), Assets::Way::Temp10);
    };

    const auto own = GameMode::instance ? load(GameMode::instance->cameraPosName) : nullptr;
    return own ? own : load("CameraPosition");
}

void FightingCamera::InitCamera() {
    const auto prefab = cameraTrans ? LoadRigPrefab() : nullptr;
    if (!prefab) return;

    cameraParentTrans = Scene::Copy(prefab);
    Utils::SetParent(Object(), cameraParentTrans, /*bReset=*/true, /*bNotScale=*/false);
    cameraRealTrans = cameraParentTrans->Child("realCamera");
    // This must come after the pivot is placed under this object, as moving the pivot would carry
    // realCamera away from the pose. The pose is used once.
    if (defaultTrans) {
        cameraRealTrans->SetPosition(defaultTrans->Position());
        cameraRealTrans->SetRotation(defaultTrans->Rotation());
        defaultTrans = nullptr;
    }

    Utils::SetParent(cameraParentTrans, cameraTrans, /*bReset=*/true, /*bNotScale=*/false);
    PlaceCameraAtRest();
    InitFsm();
}

void FightingCamera::InitFsm() {
    const Value host = Ref(*this);
    fsmMgr.AddState(std::make_shared<Sp3cCameraState>(), host, static_cast<int>(CameraAction::Sp3cCameraState));
    fsmMgr.AddState(std::make_shared<Sp9cCameraState>(), host, static_cast<int>(CameraAction::Sp9cCameraState));
}

void FightingCamera::PlaceCameraAtRest() {
    cameraTrans->SetPosition(cameraRealTrans->Position());
    cameraTrans->SetRotation(cameraRealTrans->Rotation());
}

void FightingCamera::SetCameraFOV(float fov) {
    if (mainCamera) mainCamera->fieldOfView = fov;
    if (highlightCamera) highlightCamera->fieldOfView = fov;
}

void FightingCamera::SetClippingPlanes(float near, float far) {
    // The planes can only narrow the default range: (0.1, 500) becomes 0.3 and 500. They are
    // saved, so RecoverClippingPlanes can bring them back after SetDefaultClippingPlanes.
    saveNearClipPlane = std::max(near, DefaultNearPlane);
    saveFarClipPlane = std::min(far, DefaultFarPlane);
    RecoverClippingPlanes();
}

void FightingCamera::SetDefaultClippingPlanes() {
    mainCamera->near = DefaultNearPlane;
    mainCamera->far = DefaultFarPlane;
}

void FightingCamera::RecoverClippingPlanes() {
    mainCamera->near = saveNearClipPlane;
    mainCamera->far = saveFarClipPlane;
}

// Input

template <class Event, class Method>
static void ListenOnce(Event& event, FightingCamera* camera, Method method) {
    // Removing first keeps a repeated BindInput from calling a handler twice.
    event.Remove(camera, method);
    event.Add(camera, method);
}

void FightingCamera::BindInput() {
    ListenOnce(FightJoystick::onMove, this, &FightingCamera::OnMove);
    ListenOnce(FightJoystick::onMoveStop, this, &FightingCamera::OnMoveStop);
    ListenOnce(FightJoystick::onFight, this, &FightingCamera::OnFight);
    ListenOnce(FightJoystick::onFightStop, this, &FightingCamera::OnFightStop);
}

void FightingCamera::OnMove(Vec2 dir) {
    const Vec3 direction = GetRealDirection(dir);
    // A zero direction is dropped here; the zero that means a stop comes from OnMoveStop.
    if (!Near(direction, Vec3())) On_JoystickMove(direction);
}

void FightingCamera::OnMoveStop() { On_JoystickMove({}); }

void FightingCamera::OnFight(Vec2 dir) { On_JoystickAttackStart(GetRealDirection(dir)); }

void FightingCamera::OnFightStop() { On_JoystickAttackEnd({}); }

Vec3 FightingCamera::GetRealDirection(Vec2 dir) const {
    const Vec3 flat{dir.x, 0, dir.y};
    if (FightConfig::IsServer() || !cameraTrans || flat.SquaredLength() <= SmallestFloat) return flat;

    // Only the camera's yaw is used, so its tilt doesn't lift the direction off the ground. At yaw
    // 90, a stick pushed up, (0, 1), becomes (1, 0, 0).
    return Rotation::FromAngles(0, cameraTrans->Angles().y, 0) * flat.Normalized();
}

Vec2 FightingCamera::GetScreenDirection(Vec3 dir) const { return ScreenDirection(cameraTrans, dir); }

Vec2 FightingCamera::ScreenDirection(const ObjectPtr& camera, Vec3 dir) {
    // The negative yaw undoes GetRealDirection: at yaw 90, (1, 0, 0) becomes (0, 1) again.
    if (camera && dir.SquaredLength() > SmallestFloat)
        dir = Rotation::FromAngles(0, -camera->Angles().y, 0) * dir.Normalized();
    return {dir.x, dir.z};
}

// Frames and steps

void FightingCamera::Frame() {
    if (!cameraTrans) return;
    UpdateFade(); // whoever moves the camera
    if (EndMove) {
        UpdateLastKill();
        return;
    }
    if (isEnd) return;

    if (FightConfig::IsOnline()) ChooseState();
    if (!fsmMgr.Current())
        Follow();
    else if (isAnimating)
        FollowWithAnimation();
    else
        fsmMgr.OnUpdate();

    // This runs after the follow, so a pose that it sets is the one that stays for the frame.
    UpdateMoveCamera(Time::Delta());
}

void FightingCamera::ChooseState() {
    // If neither case holds, the current state is kept.
    if (IsLookCenterMode())
        fsmMgr.Goto(static_cast<int>(CameraAction::Sp9cCameraState));
    else if (cameraParentTrans && playerTrans)
        fsmMgr.Goto(static_cast<int>(CameraAction::Sp3cCameraState));
}

void FightingCamera::PhysicsStep() {
    if (fsmMgr.Current())
        fsmMgr.OnFixedUpdate();
    else
        SampleDelayLine();

    // StepSeconds must match the length of a physics step; this countdown and GetDelayPos both
    // rely on it.
    ShakeRemainTime = std::max(ShakeRemainTime - StepSeconds, 0.0f);
}

// The delay line

void FightingCamera::SampleDelayLine() {
    if (!playerTrans) {
        const auto team = Fight::GetLocalTeam();
        if (team && team->center) playerTrans = team->center->Object();
    }

    if (playerTrans) SetDelayPlayerPos(playerTrans->Position());
    delayLine.sampleTime = Time::Now();
}

std::optional<Vec3> FightingCamera::delayPlayerPos() const {
    return delayLine.isFilled ? std::optional(delayLine.positions.front()) : std::nullopt;
}

void FightingCamera::SetDelayPlayerPos(Vec3 position) {
    auto& positions = delayLine.positions;
    // The first sample fills the whole line; otherwise the delayed position would start from the
    // array's initial values and not at the squad.
    if (!delayLine.isFilled) positions.fill(position);
    delayLine.isFilled = true;

    std::shift_left(positions.begin(), positions.end(), 1);
    positions.back() = position;
}

std::optional<Vec3> FightingCamera::GetDelayPos() const {
    if (!delayLine.isFilled) return std::nullopt;

    // The oldest entry is nine steps older than the newest. 0.02 s after a step, this returns the
    // point 40% of the way from the oldest to the next, so the result stays about 0.45 s behind
    // and glides between steps.
    return Lerp(delayLine.positions[0], delayLine.positions[1], (Time::Now() - delayLine.sampleTime) / StepSeconds);
}

// Following

void FightingCamera::MoveTo(Vec3 pos) {
    if (cameraParentTrans) cameraParentTrans->SetPosition(pos);
}

void FightingCamera::Follow() {
    if (notUpdateCameraPos) return;

    // The order sets the priority: an animation beats the centre view, which beats a locked pose.
    if (isAnimating) {
        FollowWithAnimation();
    } else if (IsLookCenterMode()) {
        FollowLookCenter();
    } else if (lockTrans) {
        MoveTowards(cameraTrans, lockTrans->Position(), FollowRate);
        cameraTrans->SetRotation(lockTrans->Rotation());
    } else {
        FollowPlayer();
    }
}

// The animation carries the camera, and the pivot carries the animation.
void FightingCamera::FollowWithAnimation() {
    if (playerTrans) MoveTowards(cameraParentTrans, playerTrans->Position(), FollowRate);
}

void FightingCamera::FollowLookCenter() {
    LookCenterControl::UpdatePos(cameraTrans, playerTrans, GetDelayPos(), boss, LookCenterMode, CenterTrans,
                                 Dis_LookPointToTarget, Dis_CamToTarget_L, LookCenter_CamHeight, Mode3Para);
    ApplyShake();
}

void FightingCamera::FollowPlayer() {
    if (!cameraParentTrans || !playerTrans || CameraLookBoss()) return;

    if (AimArea::DirShow()) {
        MoveTowards(cameraParentTrans, playerTrans->Position() + AimArea::AimDir() * AimLeadMetres, FollowRate);
    } else if (!GameMode::Pause()) {
        MoveTowards(cameraParentTrans, playerTrans->Position(), FollowRate);
        // The pivot has moved realCamera by now, so the camera heads for its new place.
        MoveTowards(cameraTrans, cameraRealTrans->Position(), FollowRate);
    }
}

// The room server has no squad of its own, and follows that of the first player.
static Ref<SceneObject> FollowedLeader() {
    const auto players = Fight::Players();
    const auto team = FightConfig::IsServer() && !players.empty() ? players.front()->team : Fight::GetLocalTeam();
    return team && team->leader ? team->leader->Object() : nullptr;
}

bool FightingCamera::CameraLookBoss() {
    if (!boss) boss = FollowedLeader();
    if (!boss || LockCamera || !playerTrans || !cameraParentTrans) return false;

    const Vec3 player = playerTrans->Position();
    const Vec3 toTargets = Vec3{VectorSum.x, player.y, VectorSum.z} - player;
    // With the default share of 0.382, targets 6 m away put the focus 2.29 m from the squad; from
    // 10 m on it stays at 3.82 m.
    const float pull = std::min(toTargets.Length(), MaxTargetPullMetres) * CameraMovePara;
    const Vec3 focus = player + toTargets.Normalized() * pull;

    const float reach = Clamp(Distance(boss->Position(), focus), haveTarget ? ClosestDis : DisAnchor, LongtestDis);
    // With the default values, a reach of 7 m moves the camera's goal (7 - 4) * 2 / 10 * 2.5 = 1.5
    // m back, and a reach of 1 m moves it 1.5 m forward. Without targets the reach starts at
    // DisAnchor, so the goal doesn't come forward. A negative CameraPullUpPara turns this round:
    // the goal moves forward, most at a small reach and not at all at LongtestDis.
    const float excess = CameraPullUpPara < 0 ? LongtestDis - reach : reach - DisAnchor;
    const float backOff = excess * nearDis / 10 * CameraPullUpPara;

    MoveTowards(cameraTrans, cameraRealTrans->Position() - cameraRealTrans->Forward() * backOff, TargetViewRate);
    MoveTowards(cameraParentTrans, focus, TargetViewRate);
    ApplyShake();
    return true;
}

void FightingCamera::ApplyShake() {
    if (!tweenCameraShake.IsPlaying()) return;

    // Taking off the last offset before adding the new one keeps the offsets from piling up: when
    // the shake goes from 0.1 to 0.3, the camera moves 0.2.
    cameraTrans->SetLocalPosition(cameraTrans->LocalPosition() - ShakeVectorTemp + catchShakePos);
    ShakeVectorTemp = catchShakePos;
}
} // namespace Game
