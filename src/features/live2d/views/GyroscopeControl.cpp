/*
 * Adds up the device's rotation into a tilt and moves layers by it. Enabling turns the sensor on
 * and, if wanted, starts the search for the Live2D object; each frame then runs Move, which either
 * adds rotation or lets a tween bring the tilt back to zero. Layers approach their target
 * gradually, while the Live2D object is put there at once.
 */
#include "features/live2d/views/GyroscopeControl.h"
#include "engine/input/Input.h"
#include "engine/io/Log.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

using namespace Engine;

REGISTER(GyroscopeControl, GyroscopeControl::ObjMove)

constexpr float SearchSeconds = 0.5f;
constexpr float RestingRate = 0.04f; // below it, the device rests

void GyroscopeControl::OnInitGyro() {
    haveGyroscope = Input::HasGyroscope();
    // Without a sensor CanUse stays false, so updating and leaving do nothing either.
    if (!haveGyroscope) return;
    Input::SetGyroscopeOn(true);
    moveState = MoveState::Stop;
    allPian = {};
    FindLive2DInvoke();
}

void GyroscopeControl::FindLive2DInvoke() {
    // Repeated because the object may not exist yet; FindLive2D cancels the calls once it
    // succeeds.
    if (haveLive2D) CallLater("FindLive2D", SearchSeconds, SearchSeconds);
}

void GyroscopeControl::FindLive2DCancel() {
    if (haveLive2D) CancelCalls("FindLive2D");
}

void GyroscopeControl::FindLive2D() {
    Live2D = Scene::Find("Live2D");
    if (!Live2D) return;
    Log::Info("成功捕获 Live2D！");
    FindLive2DCancel();
}

void GyroscopeControl::OnUpdate() {
    if (CanUse()) Move();
}

void GyroscopeControl::Move() {
    const Vec3 rate = Input::RotationRate();
    if (rate.XY().Length() > RestingRate) {
        // The returning tween writes allPian too and would fight with the rotation added here.
        tween.Kill();
        moveState = MoveState::Moving;
        allPian += rate;
    } else if (moveState == MoveState::Moving) {
        // Started only from Moving, so a resting device begins one tween and not a new one each
        // frame.
        BackToCenter();
    }
    // Turning about y shifts sideways and turning about x shifts up or down. With the default
    // settings, a tilt of (4, -20) becomes (18, 4) after the clamp and (54, 12) after the scope.
    const Vec3 Pian =
        Vec3{Clamp(-allPian.y, -maxDev, maxDev), Clamp(allPian.x, -maxDev, maxDev), 0} * isDirSame * scope;
    DoLayerMove(Pian);
    if (Live2D) Live2D->SetLocalPosition(Pian * Live2DMoveScale * Object()->LocalScale().x);
}

void GyroscopeControl::BackToCenter() {
    moveState = MoveState::BackCenter;
    tween = Tween::To(Callback<Vec3()>(this, [this] { return allPian; }),
                      Callback<void(Vec3)>(this, [this](Vec3 value) { allPian = value; }), Vec3(), resetTime)
                .Ease(Ease::InCubic)
                .For(Ref(this))
                .OnComplete({this, [this] { moveState = MoveState::Stop; }});
}

void GyroscopeControl::Follow(const ObjectPtr& object, Vec3 to) const {
    if (!object) return;
    const Vec3 from = object->LocalPosition();
    // Covers a share of the remaining way: a tenth in a frame of 0.02 seconds at the default 5.
    // The clamp keeps a long frame from overshooting.
    object->SetLocalPosition(from + (to - from) * Clamp01(Time::Delta() * moveSmooth));
}

void GyroscopeControl::DoLayerMove(Vec3 Pian) {
    for (const ObjMove& layer : LayerMove)
        for (const ObjectPtr& object : layer.groupMove) Follow(object, Pian * layer.scale);
}

void GyroscopeControl::OnLeave() {
    if (!CanUse()) return;
    FindLive2DCancel();
    tween.Kill();
    allPian = {};
    Move();
}
