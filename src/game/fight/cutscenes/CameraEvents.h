#pragma once
#include "engine/math/Curve.h"
#include "engine/math/Rotation.h"
#include "game/fight/cutscenes/ZvEvent.h"

class FakeMotionBlur;

// A camera's field of view over the seconds since the event fired.
class ZvChangeCameraFovEvent : public ZvEvent {
  public:
    Engine::Ref<Engine::Camera> zvcamera; // else the main one
    Engine::Curve fovCurve{{{0, 68}, {1, 68}}};
    float preFov = 68;
    bool isRecoverFovToBegin = true;

    ZvChangeCameraFovEvent() : ZvEvent(Reverts::AtFinish) {}

    void OnFire() override;
    void OnProcess(float sinceFire) override;

  private:
    void Revert() override;

    DESCRIBE(ZvChangeCameraFovEvent, (ZvEvent), zvcamera, fovCurve, preFov, isRecoverFovToBegin)
};

// Glides a camera onto a target, keeps it there, and glides back.
class ZvSeamlessCGEvent : public ZvEvent {
  public:
    Engine::Rotation yawOffset = Engine::Rotation::FromAngles({0, 180, 0});
    ObjectPtr target;
    float fadeIn = 2; // seconds
    float fadeOut = 2;
    bool linear = true;        // else it slows down near the target
    bool reset = true;         // gives the camera back
    bool rebindCamera = false; // only kept
    ObjectPtr newParent;       // where the camera goes in place of its old parent
    bool useNewLocal = false;
    Engine::Vec3 newLocalPosition;
    Engine::Vec3 newLocalRotation;      // angles
    Engine::Ref<Engine::Camera> camera; // else the main one

    ZvSeamlessCGEvent() : ZvEvent(Reverts::AtBoth) {}

    void OnFire() override;
    void OnProcess(float sinceFire) override;

  private:
    enum class State { Idle, GoesIn, OnTarget, GoesOut };

    struct Pose {
        Engine::Vec3 position;
        Engine::Rotation rotation;
    };

    void Revert() override;
    void StartMoving(State next);
    void MoveTowards(const Pose& goal, float share);
    void PutOnTarget();
    void PutBack();
    Pose TargetPose() const;
    Pose PoseBefore() const;
    void HoldFightCamera(bool hold) const;

    State state = State::Idle;
    ObjectPtr lastParent; // may be null
    Pose lastLocal;
    Pose source; // where the present way began

    DESCRIBE(ZvSeamlessCGEvent, (ZvEvent), yawOffset, target, fadeIn, fadeOut, linear, reset, rebindCamera, newParent,
             useNewLocal, newLocalPosition, newLocalRotation, camera)
};

// Lets a camera or the player follow an object, with the back to where that looks.
class ZvCameraOrPlayerFollowToEvent : public ZvEvent {
  public:
    DEFINE_NESTED_ENUM(enuCAPType, int, CAMERA_FOLLOW, PLAYER_FOLLOW)

    ObjectPtr destObject;
    enuCAPType sourType = enuCAPType::CAMERA_FOLLOW;
    bool isBindObject = true; // hangs it below the object meanwhile
    float speed = 10;         // only kept

    ZvCameraOrPlayerFollowToEvent() : ZvEvent(Reverts::AtEnd) {}

    void OnFire() override;
    void OnProcess(float sinceFire) override;

  private:
    void Revert() override;

    ObjectPtr sourObject;
    ObjectPtr srcParent;

    DESCRIBE(ZvCameraOrPlayerFollowToEvent, (ZvEvent), destObject, sourType, isBindObject, speed)
};

// Shows the main camera again while the cut-scene goes on.
class ZvMainCamera : public ZvEvent {
  public:
    bool isActive = true; // only kept

    void OnFire() override;

    DESCRIBE(ZvMainCamera, (ZvEvent), isActive)
};

// These two switch the fight's camera off, and on again.
class ZvBeginSequenceEvent : public ZvEvent {
  public:
    void OnFire() override;

    DESCRIBE(ZvBeginSequenceEvent, (ZvEvent))
};

class ZvEndSequenceEvent : public ZvEvent {
  public:
    bool isResetTransform = false; // of the main camera

    void OnFire() override;

    DESCRIBE(ZvEndSequenceEvent, (ZvEvent), isResetTransform)
};

// Smears the picture of a camera.
class ZvMotionBlue : public ZvEvent {
  public:
    float fadeInTime = 0; // seconds
    float fadeOutTime = 0;
    // As in FakeMotionBlur
    int sampleNum = 3;
    float offset = 0.05f;
    float disScale = 1.5f;
    float centerX = 0.6f;
    float centerY = 0.6f;
    ObjectPtr target; // the camera; else the affected object

    ZvMotionBlue() : ZvEvent(Reverts::AtBoth) {}

    void OnFire() override;
    void OnProcess(float sinceFire) override;

  private:
    void Revert() override;

    Engine::Ref<FakeMotionBlur> motionBlur;
    bool isHandleFadeOut = false;

    DESCRIBE(ZvMotionBlue, (ZvEvent), fadeInTime, fadeOutTime, sampleNum, offset, disScale, centerX, centerY, target)
};

// Is only authored, and does nothing.
class ZvPlayCameraPathEvent : public ZvEvent {
    DESCRIBE(ZvPlayCameraPathEvent, (ZvEvent))
};
