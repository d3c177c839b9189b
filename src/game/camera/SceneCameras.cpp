/*
 * Drives two cameras for scenes. One trails behind the turns of whatever carries it, shakes on
 * contact and blurs by the distance it covers; it compares each frame with the pose stored at the
 * end of the one before. The other is turned by dragging a finger, within limits around a central
 * direction.
 */
#include "game/camera/SceneCameras.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/effects/screen/FakeMotionBlur.h"

using namespace Engine;
REGISTER(GuoShanCheCamera, InputControlCamera)

constexpr int LagsInPitchAndYaw = 2;
constexpr int LagsSmoothly = 4;
constexpr float FullLagDegrees = 36; // of turning in one frame, at a DelayScale of 1
constexpr float MaxLagDegrees = 5;
constexpr float LagSmoothing = 0.4f;
constexpr float BlurPerMetre = 0.2f;
constexpr float ShakeRest = 0.5f;

void GuoShanCheCamera::Enabled() {
    // Without an earlier rotation the first frame skips the lag, so a turn made while the camera
    // was off causes no swing.
    preQua.reset();
    blur = Object()->Get<FakeMotionBlur>();
}

void GuoShanCheCamera::InitBlur() {
    if (blur) blur->SetEnabled(true);
}

void GuoShanCheCamera::ContactBegan(Collider&) {
    // A contact during a shake doesn't start it over.
    if (!NowShakeTime) NowShakeTime = 0;
}

Vec3 GuoShanCheCamera::NextShakeOffset() {
    if (!NowShakeTime) return {};

    // A shake without length reads the end of the curves instead of dividing by zero.
    const float share = ShakeTime > 0 ? *NowShakeTime / ShakeTime : 1;
    *NowShakeTime += Time::Delta();
    if (*NowShakeTime > ShakeTime) NowShakeTime.reset();
    // The curves rest at 0.5: a value of 0.7 at a ShakeScale of 2 gives an offset of 0.4.
    return Vec3{ShakeCurveX.At(share) - ShakeRest, ShakeCurveY.At(share) - ShakeRest, 0} * ShakeScale;
}

void GuoShanCheCamera::Frame() {
    InitBlur();
    Object()->SetLocalPosition(PosOffset + NextShakeOffset());
    UpdateRotate();
    if (blur && prePos) blur->disScale = Distance(Object()->Position(), *prePos) * BlurScale * BlurPerMetre;

    // Stored last, after the shake and the lag, so the next frame measures from the pose really
    // shown.
    preQua = Object()->Rotation();
    prePos = Object()->Position();
}

void GuoShanCheCamera::UpdateRotate() {
    if (!preQua || CameraChangeMode < LagsInPitchAndYaw) return;

    // The faster the turn, the larger the share of it that is held back. At a DelayScale of 1, a
    // yaw of 6 degrees in a frame gives a weight of 1/6 and a lag of 1 degree; 18 degrees would
    // give 9, which is cut to 5.
    const float weight = std::min(Angle(Object()->Rotation(), *preQua) / FullLagDegrees * DelayScale, 1.0f);
    const Vec3 lag = (preQua->Angles() - Object()->Angles()) * weight;
    const float pitch = CameraChangeMode == LagsInPitchAndYaw ? Clamp(lag.x, -MaxLagDegrees, MaxLagDegrees) : 0;
    const Rotation wanted = Rotation::FromAngles(pitch, Clamp(lag.y, -MaxLagDegrees, MaxLagDegrees), 0);

    const bool isSmoothed = CameraChangeMode >= LagsSmoothly;
    Object()->SetLocalRotation(isSmoothed ? Lerp(Object()->LocalRotation(), wanted, LagSmoothing) : wanted);
}

void InputControlCamera::Enabled() {
    cam = Object()->Get<Camera>();
    LookDir = CenterRotate;
    Object()->SetLocalAngles(LookDir);
}

bool InputControlCamera::IsTouchMoved() const {
    return !Input::Touches().empty() && Input::Touches().front().phase == TouchPhase::Moved;
}

void InputControlCamera::Frame() {
    if (!cam) return;
    if (!IsTouchMoved()) {
        // Forgets the point once the finger rests or lifts, so the next drag begins with a frame
        // that only records and the view doesn't jump.
        LastTouchPos.reset();
        return;
    }

    if (LastTouchPos) OnTouch(Input::Pointer().x - LastTouchPos->x, Input::Pointer().y - LastTouchPos->y);
    LastTouchPos = Input::Pointer();
}

void InputControlCamera::OnTouch(float x, float y) {
    // Dragging sideways changes the yaw and dragging up lowers the pitch. At a Speed of 0.1, 20
    // units to the right add 2 degrees of yaw.
    LookDir.x = GetXValid(LookDir.x - Speed * y);
    LookDir.y = GetYValid(LookDir.y + Speed * x);
    Object()->SetLocalAngles(LookDir);
}

// With a centre of 30 and a scaleX of 10, the pitch stays between 20 and 40.
float InputControlCamera::GetXValid(float value) const {
    return Clamp(value, CenterRotate.x - scaleX, CenterRotate.x + scaleX);
}

float InputControlCamera::GetYValid(float value) const {
    return Clamp(value, CenterRotate.y - scaleY, CenterRotate.y + scaleY);
}
