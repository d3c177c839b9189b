#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/SceneObject.h"
#include <optional>

class FakeMotionBlur;

// The camera on the seat of a roller coaster. It shakes after passing a trigger, lags behind the turns, and blurs with
// the speed.
class GuoShanCheCamera : public Engine::Component {
  public:
    void InitBlur();
    void UpdateRotate();

    void Enabled() override;
    void Frame() override;
    void ContactBegan(Engine::Collider& other) override;

    int CameraChangeMode = 1; // what lags: 1 nothing, 2 pitch and yaw, 3 yaw, 4 yaw, smoothed
    float DelayScale = 5;     // how much
    Engine::Vec3 PosOffset{0, 1.5f, 0};
    Engine::Curve ShakeCurveX; // over the shake, with 0.5 at rest
    Engine::Curve ShakeCurveY;
    float ShakeTime = 3; // seconds
    float ShakeScale = 5;
    float BlurScale = 1;

    DESCRIBE(GuoShanCheCamera, (Engine::Component), InitBlur, UpdateRotate, CameraChangeMode, DelayScale, PosOffset,
             ShakeCurveX, ShakeCurveY, ShakeTime, ShakeScale, BlurScale)

  private:
    Engine::Vec3 NextShakeOffset();

    Engine::Ref<FakeMotionBlur> blur;
    std::optional<float> NowShakeTime;      // while it shakes
    std::optional<Engine::Rotation> preQua; // at the end of the last frame
    std::optional<Engine::Vec3> prePos;
};

// A camera that the player turns by dragging a finger. Angles are in degrees; x is the pitch and y the yaw.
class InputControlCamera : public Engine::Component {
  public:
    bool IsTouchMoved() const;

    // Turns by a drag of so many pixels.
    void OnTouch(float x, float y);

    // Return the nearest pitch, or yaw, that is allowed.
    float GetXValid(float value) const;
    float GetYValid(float value) const;

    void Enabled() override;
    void Frame() override;

    Engine::Vec3 CenterRotate;
    float scaleX = 30; // how far it turns to either side of the centre
    float scaleY = 30;
    float Speed = 0.05f; // degrees for a pixel

    DESCRIBE(InputControlCamera, (Engine::Component), IsTouchMoved, OnTouch, GetXValid, GetYValid, CenterRotate, scaleX,
             scaleY, Speed)

  private:
    Engine::Ref<Engine::Camera> cam;
    Engine::Vec3 LookDir;
    std::optional<Engine::Vec2> LastTouchPos; // during a drag
};
