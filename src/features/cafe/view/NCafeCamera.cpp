/*
 * Keeps the camera on a sphere around LookAt, described by angleX, angleY and Distance. Frame
 * turns touches into changes of these three values, and UpdateTransform derives position and
 * rotation from them. Scripted flights move the object directly, and IsMoving2pos keeps touches
 * out until they end. Two tweens are remembered so that they can be stopped: flight for the
 * position and editorTween for the distance. Two smaller components use the same object, one for
 * an opening path and one for a trial flight.
 */
#include "features/cafe/view/NCafeCamera.h"
#include "core/Logger.h"
#include "engine/input/Input.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/tween/TweenAnimation.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/scene/NCafeInput.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/view/NCafeCameraController.h"
#include "game/config/records/Cafe.h"
#include "game/utils/Utils.h"
#include <algorithm>

using namespace Engine;

namespace Game {
template <class Reader>
void NCafeCamera::DescribeMembers(Reader& d) {
    MEMBERS(NCafeCamera, Distance, MaxDis, MinDis, DisSpeed, MaxAngle, MinAngle, MaxAngleMinDis, MinAngleMinDis,
            SpeedHorizontal, SpeedVertical, SpringRangeWidth, BackTime, BackEase, cameraChangeTime, angleX, angleY,
            LookAt)
    MEMBERS(NCafeCamera, SetInitPosition, GetCameraSetting, ChangeBySetting, OnChangeCenter, OnEnterEditor,
            OnExitEditor, EnterLookAtMode, ExitLookAtMode, TweenMove, UpdateTransform, UpdateRoomWall, CalcPosition,
            OnMouseUp)
    d.Property("IsOperating", &NCafeCamera::IsOperating);
}

REGISTER(NCafeCamera, NCafeCameraInit, NCafeCameraTest)

namespace {
constexpr float EditorZoomSeconds = 0.5f;
constexpr int EditorRows = 100; // an area's row for the decoration has its number plus this

// The number that the camera table has for an area; 0 for none.
int CameraArea(NCafeAreaType area) {
    switch (area) {
    case NCafeAreaType::Cafe:
        return 1;
    case NCafeAreaType::Rest:
        return 2;
    case NCafeAreaType::Outdoor:
        return 3;
    case NCafeAreaType::Dorm:
        return 6;
    default:
        return 0;
    }
}
} // namespace

// Nothing moves yet. Enabled reads these values and the flag, so they must be set before the
// component is switched on.
void NCafeCamera::SetInitPosition(float x, float y, float cameraChangetime, float dis) {
    angleX = x;
    angleY = y;
    cameraChangeTime = cameraChangetime;
    Distance = dis;
    IsMoving2pos = true;
}

std::shared_ptr<NCafeCameraSetting> NCafeCamera::GetCameraSetting(NCafeAreaType Areatype) const {
    const int id = CameraArea(Areatype);
    if (id != 0) return NCafeManager::Settings->NCafeSetting(id);
    Logger::Error("咖啡馆相机区域定位失败，无该区域");
    return nullptr;
}

void NCafeCamera::ChangeBySetting(NCafeAreaType Areatype, bool changeAngle) {
    // A running zoom would go on writing Distance over the value loaded below.
    editorTween.Kill();
    const auto setting = GetCameraSetting(Areatype);
    if (!setting) return;

    MaxDis = setting->MaxDis;
    MinDis = setting->MinDis;
    DisSpeed = setting->DisSpeed;
    MaxAngle = setting->MaxAngle;
    MinAngle = setting->MinAngle;
    SpeedHorizontal = setting->SpeedH;
    SpeedVertical = setting->SpeedV;
    Distance = setting->Distance;
    // The flight back passes false, because it has already ended at the angles given to
    // SetInitPosition.
    if (changeAngle) {
        angleX = setting->angleX;
        angleY = setting->angleY;
    }
}

// A cut, not a flight. The settings are loaded first because UpdateTransform needs the new
// distance and angles, and the walls come last because they depend on the camera's new position.
// With a null centre the camera stays where it is and onFinish isn't called.
void NCafeCamera::OnChangeCenter(NCafeAreaType Areatype, const Node& center, const Done& onFinish) {
    flight.Kill(); // it led to the old centre
    IsMoving2pos = false;
    ChangeBySetting(Areatype, /*changeAngle=*/true);
    LookAt = center;
    if (center) {
        UpdateTransform(center->Position());
        if (onFinish) onFinish();
    }
    UpdateRoomWall(/*refresh=*/Areatype == NCafeAreaType::Cafe);
}

// Spherical coordinates with y up: yaw 0 lies along x and yaw 90 along z. For a distance of 100,
// yaw 0 and pitch 60 the offset is about (50, 86.6, 0).
Vec3 NCafeCamera::CalcPosition(Vec3 center, float dis, float anglex, float angley) {
    const float yaw = anglex * Degree;
    const float pitch = angley * Degree;
    return center + Vec3(Cos(pitch) * dis * Cos(yaw), Sin(pitch) * dis, Cos(pitch) * dis * Sin(yaw));
}

void NCafeCamera::UpdateTransform(Vec3 center) {
    Object()->SetPosition(CalcPosition(center, Distance, angleX, angleY));
    Object()->LookAt(center);
}

void NCafeCamera::UpdateRoomWall(bool refresh) const {
    if (NCafeManager::InScene && LookAt)
        NCafeManager::Scene->UpdateWallVisualByCamera(Object()->Position(), LookAt->Position(), refresh);
}

// Blends the near limits into the far ones by distance. With the default values a Distance of 75
// is halfway between 50 and 100, so the pitch may go from 27.5 to 55. If MinDis and MaxDis are
// equal, the far limits hold and nothing is divided by zero.
NCafeCamera::PitchLimits NCafeCamera::Limits() const {
    const float range = MaxDis - MinDis;
    const float share = range > 0 ? (Distance - MinDis) / range : 1;
    return {.min = Lerp(MinAngleMinDis, MinAngle, share), .max = Lerp(MaxAngleMinDis, MaxAngle, share)};
}

void NCafeCamera::Frame() {
    // The mark of a pinch lasts until every finger is up, so the finger that leaves last can't
    // jerk the camera round.
    if (Input::Touches().empty()) hasPinched = false;
    // Forgetting the touches here makes the next one start afresh, without a jump by the distance
    // covered in the meantime.
    if (NCafeInput::IsDraging() || Utils::IsPointerOverUIObject()) {
        lastFinger.reset();
        lastMouse.reset();
        lastDis.reset();
        return;
    }
    if (IsMoving2pos) return;

    bool hasChanged = false;
    switch (Input::Touches().size()) {
    case 1:
        hasChanged = Turn();
        break;
    case 2:
        hasChanged = Zoom();
        break;
    default:
        lastFinger.reset();
        lastMouse.reset();
        lastDis.reset();
        CheckSpring();
    }
    // The walls are judged from the camera's position, so the transform is updated before them.
    if (hasChanged && LookAt) {
        UpdateTransform(LookAt->Position());
        UpdateRoomWall(/*refresh=*/false);
        CheckSpring();
    }
    if (Input::PointerUp()) OnMouseUp();
}

// Turns by the movement since the last frame. The first frame of a touch just records where it is,
// so the camera doesn't jump to a new finger.
bool NCafeCamera::Turn() {
    lastDis.reset(); // the next pinch goes on from this distance
    if (hasPinched) return false;
    const Touch touch = Input::Touches().front();
    if (!lastFinger) {
        lastFinger = touch.finger;
        lastMouse.reset();
    }
    if (touch.finger != *lastFinger) return false; // another one doesn't take over
    if (!lastMouse) {
        lastMouse = startMouse = touch.position;
        isDrag = false;
        return false;
    }

    constexpr float TapPixels = 1;
    // Measured from the start of the touch, so a slow drag counts too. The mark stays after the
    // finger is lifted and is cleared when the next touch begins.
    if ((touch.position - startMouse).Length() > TapPixels) isDrag = true;
    const Vec2 movement = touch.position - *lastMouse;
    lastMouse = touch.position;
    const PitchLimits limits = Limits();
    angleX += movement.x * SpeedHorizontal;
    // std::clamp requires that the lower bound isn't above the upper one, which std::max ensures
    // even for crossed limits.
    angleY = std::clamp(angleY + movement.y * SpeedVertical, limits.min, std::max(limits.min, limits.max));
    return true;
}

// Works from the start of the pinch, not from the last frame, so rounding doesn't add up and the
// same spread gives the same distance again.
bool NCafeCamera::Zoom() {
    const Touch first = Input::Touches()[0];
    const Touch second = Input::Touches()[1];
    lastFinger.reset();
    hasPinched = true;
    if (first.phase == TouchPhase::Stationary && second.phase == TouchPhase::Stationary) return false;

    isDrag = true;
    const float spread = (first.position - second.position).Length();
    if (!lastDis) {
        lastDis = Pinch{Distance, spread};
        return false;
    }
    // The spread is a divisor below, and two fingers can report the same point.
    if (spread <= 0 || lastDis->spread <= 0) return false;

    // The pitch keeps its place between the limits.
    const PitchLimits before = Limits();
    // Spreading the fingers brings the camera closer: a pinch begun at distance 80 with 200 pixels
    // gives 64 at 250 pixels, if DisSpeed is 1.
    Distance = std::clamp(DisSpeed * lastDis->distance * lastDis->spread / spread, MinDis, std::max(MinDis, MaxDis));
    const PitchLimits after = Limits();
    // With the default limits, going from distance 100 to 75 changes the range from 45..60 to
    // 27.5..55. A pitch of 54 was 0.6 of the way up and becomes 44. An empty range has no such
    // share, so the pitch is then left alone.
    if (before.max > before.min)
        angleY = after.min + (angleY - before.min) / (before.max - before.min) * (after.max - after.min);
    return true;
}

// With limits of 45 and 60 and a width of 5, a pitch of 58 gets the target 55 and one of 46 gets
// 50. From 50 to 55 there is no target, and OnMouseUp does nothing.
void NCafeCamera::CheckSpring() {
    springTarget.reset();
    if (angleY > MaxAngle - SpringRangeWidth) springTarget = MaxAngle - SpringRangeWidth;
    if (angleY < MinAngle + SpringRangeWidth) springTarget = MinAngle + SpringRangeWidth;
}

void NCafeCamera::OnMouseUp() {
    if (!springTarget) return;
    const auto turn = [this](float pitch) {
        angleY = pitch;
        if (LookAt) UpdateTransform(LookAt->Position());
    };
    Tween::Run(angleY, *springTarget, BackTime, Callback<void(float)>(this, turn)).Ease(BackEase);
}

// Only the position moves: the girl's camera has left the right rotation.
void NCafeCamera::Enabled() {
    // Without the flag from SetInitPosition, switching the component on starts no flight.
    if (!IsMoving2pos || !NCafeManager::Scene) return;
    const NCafeAreaType area = NCafeManager::Scene->Area();
    LookAt = NCafeManager::Camera->GetCameraCenter(area);
    const auto arrive = [this, area] {
        IsMoving2pos = false;
        ChangeBySetting(area, /*changeAngle=*/false);
        UpdateRoomWall(/*refresh=*/false);
    };
    // Without a centre there is nowhere to fly, but the flag must still be cleared, or Frame would
    // go on ignoring touches.
    if (!LookAt) {
        arrive();
        return;
    }
    flight = Tween::Move(Object(), CalcPosition(LookAt->Position(), Distance, angleX, angleY), cameraChangeTime)
                 .Ease(Ease::InSine)
                 .OnComplete({this, arrive});
}

// IsMoving2pos is not touched here; if it is still set, the next Enabled starts the flight again.
void NCafeCamera::Disabled() { flight.Kill(); }

// OutBack overshoots its goal, so Distance briefly passes the wanted value before it settles. The
// distance is not clamped here.
void NCafeCamera::ZoomTo(float distance) {
    const auto zoom = [this](float value) {
        Distance = value;
        if (LookAt) UpdateTransform(LookAt->Position());
    };
    editorTween =
        Tween::Run(Distance, distance, EditorZoomSeconds, Callback<void(float)>(this, zoom)).Ease(Ease::OutBack);
}

void NCafeCamera::OnEnterEditor(NCafeAreaType area) {
    if (area == NCafeAreaType::Outdoor || editorTween.IsAlive()) return;
    // The flight has to end before the zoom begins: its arrival loads the area's settings, which
    // would stop the zoom and replace MaxDis.
    flight.Complete();
    if (const auto setting = NCafeManager::Settings->NCafeSetting(static_cast<int>(area) + EditorRows))
        MaxDis = setting->MaxDis;
    ZoomTo(MaxDis);
}

// Puts back the area's normal MaxDis and zooms to it, not to the distance from before the
// decorating.
void NCafeCamera::OnExitEditor(NCafeAreaType area) {
    if (area == NCafeAreaType::Outdoor || editorTween.IsAlive()) return;
    const auto setting = NCafeManager::Settings->NCafeSetting(static_cast<int>(area));
    if (!setting) {
        Logger::Error("相机的配置无此区域：{0}", static_cast<int>(area));
        return;
    }
    MaxDis = setting->MaxDis;
    ZoomTo(MaxDis);
}

// LookAt, the angles and Distance keep their values, and ExitLookAtMode uses them to find the way
// back.
void NCafeCamera::EnterLookAtMode(const Node& center, float angley, float duration, float dis, const Done& onFinish) {
    if (!center) return;
    IsMoving2pos = true;
    TweenMove(center, center->Angles().x - 90, angley, duration, onFinish, dis);
}

void NCafeCamera::ExitLookAtMode(const Done& onFinish) {
    // Touches count again only after the camera is back, otherwise a drag would pull it away from
    // the flight.
    const auto resume = [this, onFinish] {
        IsMoving2pos = false;
        if (onFinish) onFinish();
    };
    TweenMove(LookAt, angleX, angleY, cameraChangeTime, {this, resume}, Distance);
}

// Moves the object without changing the orbit's own values. An earlier flight is stopped first,
// since two would both write the position.
void NCafeCamera::TweenMove(const Node& center, float anglex, float angley, float duration, const Done& onFinish,
                            float dis) {
    if (!center) return;
    const auto look = [this, center] {
        // The centre may disappear during the flight, so it is checked at each step.
        if (center) Object()->LookAt(center->Position());
    };
    flight.Kill();
    flight = Tween::Move(Object(), CalcPosition(center->Position(), dis, anglex, angley), duration)
                 .OnUpdate({this, look})
                 .OnComplete(onFinish);
}

void NCafeCameraInit::Started() {
    // The orbiting camera shares this object, so it is off while the path animation moves it.
    if (const auto camera = Object()->Get<NCafeCamera>()) camera->SetEnabled(false);
    if (const auto path = Object()->Get<TweenAnimation>()) path->Play();
}

// Overwrites just the locked axes; the others keep the angle that the object has at this point of
// the frame.
void NCafeCameraInit::LateFrame() {
    Vec3 angles = Object()->Angles();
    if (LockX) angles.x = LockRorateValue.x;
    if (LockY) angles.y = LockRorateValue.y;
    if (LockZ) angles.z = LockRorateValue.z;
    Object()->SetAngles(angles);
}

void NCafeCameraInit::OnMoveCompelete() {
    if (const auto camera = Object()->Get<NCafeCamera>()) camera->SetEnabled(true);
    // Once this component is off, its locked angles no longer override the orbiting camera.
    SetEnabled(false);
}

void NCafeCameraTest::Enabled() {
    LookAtFrom = NCafeManager::Camera->GetCameraCenter(NCafeManager::Scene->Area());
    if (!TargetPos || !LookAtFrom || !LookAtTo) return;

    const Vec3 from = LookAtFrom->Position();
    const auto look = [this, from, start = Time::Now()] {
        if (!LookAtTo) return;
        // The point slides evenly from one object to the other: with a SpendTime of 2 it has
        // covered a quarter after 0.5 seconds. LookAtTo is read at each step, so it may move.
        V = from + (LookAtTo->Position() - from) * ((Time::Now() - start) / SpendTime);
        Object()->LookAt(V);
    };
    Tween::Move(Object(), TargetPos->Position(), SpendTime).Ease(Ease::InSine).OnUpdate({this, look});
}

void NCafeCameraTest::Frame() {
    if (LookAtTo) Object()->LookAt(LookAtTo->Position());
}
} // namespace Game
