/*
 * Controls cameras during a cut-scene: field of view, a smooth move to a target and back,
 * following, motion blur and the switching of the fight cameras. Events that last set up in
 * OnFire, work from the time since the firing in OnProcess and clean up in Revert.
 * ZvSeamlessCGEvent also runs through states, from Idle by GoesIn to OnTarget, then by GoesOut
 * back to Idle; StartMoving, PutOnTarget and PutBack make the changes. The begin and end events
 * form a pair that turns the fight cameras off and on.
 */
#include "game/fight/cutscenes/CameraEvents.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/camera/FightingCamera.h"
#include "game/effects/screen/FakeMotionBlur.h"
#include "game/fight/cutscenes/PlayCG.h"
#include "game/fight/level/GameMode.h"
#include "game/utils/Utils.h"

using namespace Engine;
using Game::FightingCamera;
using Game::Logger;

REGISTER(ZvChangeCameraFovEvent, ZvSeamlessCGEvent, ZvCameraOrPlayerFollowToEvent, ZvMainCamera, ZvBeginSequenceEvent,
         ZvEndSequenceEvent, ZvMotionBlue, ZvPlayCameraPathEvent)

static const Rotation aboutFace = Rotation::FromAngles({0, 180, 0});

void ZvChangeCameraFovEvent::OnFire() {
    if (!zvcamera) zvcamera = Camera::Main();
    if (!zvcamera) return;
    preFov = zvcamera->fieldOfView;
    SetPending();
}

void ZvChangeCameraFovEvent::OnProcess(float sinceFire) {
    // The curve is read at the time since the firing, not at a share of the length, and values
    // below zero count as zero.
    if (zvcamera) zvcamera->fieldOfView = std::max(0.0f, fovCurve.At(sinceFire));
}

void ZvChangeCameraFovEvent::Revert() {
    if (zvcamera && isRecoverFovToBegin) zvcamera->fieldOfView = preFov;
}

// ZvSeamlessCGEvent

void ZvSeamlessCGEvent::OnFire() {
    if (!target || !Object()->IsActive()) return;
    // The two moves must fit into the length, or the way back would be due before the camera has
    // arrived.
    if (fadeIn + fadeOut > length) {
        Logger::Error("[CG][Exception] Seamless camera fadeIn({0}) + fadeOut({1}) > Duration({2})", fadeIn, fadeOut,
                      length);
        return;
    }
    if (!camera) camera = Camera::Main();
    if (!camera) return;

    HoldFightCamera(true);
    SetPending();
    const ObjectPtr object = camera->Object();
    // From here on these two describe where the camera goes back to. If only `newParent` is given,
    // the camera's present local pose is applied below that new parent.
    lastParent = newParent ? newParent : object->Parent();
    lastLocal = useNewLocal ? Pose{newLocalPosition, Rotation::FromAngles(newLocalRotation)}
                            : Pose{object->LocalPosition(), object->LocalRotation()};
    if (fadeIn > 0)
        StartMoving(State::GoesIn);
    else
        PutOnTarget();
}

void ZvSeamlessCGEvent::StartMoving(State next) {
    const ObjectPtr object = camera->Object();
    source = {object->Position(), object->Rotation()};
    // Below the event's own object the camera no longer moves with its former parent, so only
    // MoveTowards shifts it during the move.
    object->SetParent(Object(), Keep::World);
    state = next;
}

ZvSeamlessCGEvent::Pose ZvSeamlessCGEvent::TargetPose() const {
    return {target->Position(), target->Rotation() * yawOffset};
}

// Worked out anew at each update, so the way back also ends right when the parent moves meanwhile.
// Without a parent the local pose is already the world pose.
ZvSeamlessCGEvent::Pose ZvSeamlessCGEvent::PoseBefore() const {
    if (!lastParent) return lastLocal;
    return {lastParent->ToWorld(lastLocal.position), lastParent->Rotation() * lastLocal.rotation};
}

void ZvSeamlessCGEvent::MoveTowards(const Pose& goal, float share) {
    const ObjectPtr object = camera->Object();
    // A linear move measures the share from the fixed start, the other from wherever the camera is
    // now. Shares of 0.25 and then 0.5 towards a goal at rest bring the first to 0.5 of the way,
    // the second to 0.25 + 0.5 * 0.75 = 0.625.
    const Pose from = linear ? source : Pose{object->Position(), object->Rotation()};
    object->SetPosition(Slerp(from.position, goal.position, share));
    object->SetRotation(Slerp(from.rotation, goal.rotation, share));
}

void ZvSeamlessCGEvent::PutOnTarget() {
    const ObjectPtr object = camera->Object();
    const Pose pose = TargetPose();
    object->SetParent(target, Keep::World);
    object->SetPosition(pose.position);
    object->SetRotation(pose.rotation);
    state = State::OnTarget;
}

void ZvSeamlessCGEvent::PutBack() {
    const ObjectPtr object = camera->Object();
    object->SetParent(lastParent, Keep::World);
    // The local pose must be set after the parent: Keep::World holds the world pose and so changes
    // the local one.
    object->SetLocalPosition(lastLocal.position);
    object->SetLocalRotation(lastLocal.rotation);
    state = State::Idle;
}

void ZvSeamlessCGEvent::OnProcess(float sinceFire) {
    if (state == State::Idle || !camera || !target) return;
    if (state == State::GoesIn) {
        const float share = Clamp01(sinceFire / fadeIn);
        // GoesIn implies a `fadeIn` above zero, as OnFire goes straight to the target otherwise;
        // the division relies on that.
        if (share < 1)
            MoveTowards(TargetPose(), share);
        else
            PutOnTarget();
        return;
    }

    const float left = length - sinceFire;
    if (state == State::OnTarget) {
        if (left > fadeOut) {
            // Repeated at each update, which puts the camera right again if something else has
            // moved it.
            PutOnTarget();
            return;
        }
        // Falls through, so the way back begins in this same update.
        if (fadeOut > 0) StartMoving(State::GoesOut);
    }
    // With a length of 5 and a `fadeOut` of 1, a time of 4.25 leaves 0.75 and gives a share of
    // 0.25. Without a `fadeOut` the camera jumps back as soon as no time is left.
    const float share = fadeOut > 0 ? 1 - Clamp01(left / fadeOut) : 1;
    if (share < 1)
        MoveTowards(PoseBefore(), share);
    else
        PutBack();
}

void ZvSeamlessCGEvent::Revert() {
    if (!reset || !camera) return;
    HoldFightCamera(false);
    PutBack();
}

void ZvSeamlessCGEvent::HoldFightCamera(bool hold) const {
    const auto& mode = Game::GameMode::instance;
    const auto fight = mode ? mode->fightCamera : nullptr;
    // Touches the fight camera only if it drives the very camera that this event moves.
    if (fight && fight->GetCamera() == camera) fight->notUpdateCameraPos = hold;
}

// ZvCameraOrPlayerFollowToEvent

void ZvCameraOrPlayerFollowToEvent::OnFire() {
    if (sourType == enuCAPType::CAMERA_FOLLOW) {
        const ObjectPtr affected = AffectedObject();
        Ref<Camera> camera = affected ? affected->Below<Camera>() : nullptr;
        if (!camera) camera = Camera::Main();
        sourObject = camera ? camera->Object() : nullptr;
    } else if (const ObjectPtr player = PlayerObject()) {
        // If there is no player, `sourObject` keeps the value it had.
        sourObject = player;
    }
    if (!destObject || !sourObject) {
        Note(Describe() + ": there is nothing to follow");
        return;
    }
    srcParent = sourObject->Parent();
    // Without binding the parent stays as it is, and OnProcess follows by copying position and
    // rotation.
    if (!isBindObject) return;
    SetPending();
    sourObject->SetParent(destObject, Keep::Local);
    sourObject->SetLocalPosition({});
    sourObject->SetLocalScale(Vec3::One);
    sourObject->SetRotation(aboutFace);
}

void ZvCameraOrPlayerFollowToEvent::OnProcess(float) {
    if (!destObject || !sourObject) return;
    sourObject->SetPosition(destObject->Position());
    // The half turn makes the follower face backwards: a yaw of 30 degrees at the destination
    // becomes 210.
    sourObject->SetRotation(destObject->Rotation() * aboutFace);
}

void ZvCameraOrPlayerFollowToEvent::Revert() {
    // The object returns to its old parent but stays at the place in the world it has reached.
    if (sourObject) sourObject->SetParent(srcParent, Keep::World);
}

// The main camera

void ZvMainCamera::OnFire() {
    if (const auto info = Game::PlayCG::GetCameraInfo(Sequence())) info->Active(true);
}

static void SwitchFightCameras(bool isOn) {
    // No record is kept of which cameras were on, so the end event enables each one it finds,
    // whoever disabled it.
    for (const auto& camera : Scene::All<FightingCamera>()) camera->SetEnabled(isOn);
}

void ZvBeginSequenceEvent::OnFire() { SwitchFightCameras(false); }

void ZvEndSequenceEvent::OnFire() {
    SwitchFightCameras(true);
    if (const auto camera = Camera::Main(); camera && isResetTransform) {
        camera->Object()->SetPosition({});
        camera->Object()->SetRotation(Rotation::Identity);
    }
    const ObjectPtr player = PlayerObject();
    if (!player) return;
    for (const auto& animator : player->AllBelow<Animator>()) {
        // Enabled first, because an event such as ZvPlayAnimator can leave a player's animator
        // disabled until its Revert.
        animator->SetEnabled(true);
        animator->Play("IdlePeace");
    }
}

// ZvMotionBlue

void ZvMotionBlue::OnFire() {
    if (!target) target = AffectedObject();
    // The camera must be on the target itself; one on a child doesn't count.
    if (!target || !target->Get<Camera>()) {
        Logger::Error("Get FakeMotionBlur fail..");
        return;
    }
    motionBlur = Game::Utils::CheckandBindComponent<FakeMotionBlur>(target, /*bEnable=*/true);
    motionBlur->sampleNum = sampleNum;
    motionBlur->offset = offset;
    motionBlur->disScale = disScale;
    motionBlur->centerX = centerX;
    motionBlur->centerY = centerY;
    motionBlur->SetFadeIn(fadeInTime);
    isHandleFadeOut = false;
    SetPending();
}

void ZvMotionBlue::OnProcess(float sinceFire) {
    // With a length of 3 and a `fadeOutTime` of 0.5 this fires once, at the first update past 2.5.
    // The exchange stands last, so the flag is set only when that time has come.
    if (motionBlur && sinceFire > length - fadeOutTime && !std::exchange(isHandleFadeOut, true))
        motionBlur->SetTime(fadeOutTime);
}

void ZvMotionBlue::Revert() {
    // Giving up the pointer also stops OnProcess and makes a second call harmless; the component
    // stays on the object, disabled.
    if (const auto blur = std::exchange(motionBlur, nullptr)) blur->SetEnabled(false);
}
