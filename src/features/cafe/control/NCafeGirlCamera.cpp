/*
 * Moves the camera that follows a girl while the player steers her, and hands the view back to the
 * cafe camera afterwards. Input changes only the wished angles and distance; LateFrame eases the
 * camera towards them and then lets it follow her steps. Enabled glides to the start first, and
 * input has no effect until that ends. Walls between her and the camera are faded, which takes a
 * component off their objects, so GiveBack has to restore those before it switches cameras.
 */
#include "features/cafe/control/NCafeGirlCamera.h"
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "features/cafe/control/GirlJoystick.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/scene/NCafeItemEditorMode.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeCamera.h"
#include "features/cafe/view/NCafeCameraController.h"
#include "game/config/records/Cafe.h"

using namespace Engine;
using namespace Game;

REGISTER(NCafeGirlCamera)

namespace {
constexpr float SpeedUnit = 0.02f; // of the turning speeds
}

// Only the wishes are set here, kept within the limits. Enabled reads them, so they have to be set
// before it for the glide to end in the right place.
void NCafeGirlCamera::SetInit(float x, float y, float dis) {
    xDeg = x;
    yDeg = std::clamp(y, static_cast<float>(yMinLimit), static_cast<float>(yMaxLimit));
    desiredDistance = std::clamp(dis, minDistance, maxDistance);
}

Vec3 NCafeGirlCamera::PlaceFor(const Rotation& rotation, float distance) const {
    return target->Position() - rotation * Vec3::Forward * distance + OffSet;
}

// The rotation snaps to its start, the position glides.
void NCafeGirlCamera::Enabled() {
    if (!target) return;
    InitMoving = true;
    // Follow measures her movement from here. An old value would make it drag the camera across
    // everything she did in between.
    LastFramePosition = target->Position();
    currentDistance = Distance(Object()->Position(), target->Position());
    const Rotation rotation = Rotation::FromAngles(yDeg, xDeg, 0);
    Object()->SetRotation(rotation);
    flight = Tween::Move(Object(), PlaceFor(rotation, desiredDistance), CameraChangeTime)
                 .Ease(CameraChangeType)
                 .OnComplete({this, [this] {
                                  InitMoving = false;
                                  // Easing goes on from the distance at which the glide ended, so
                                  // the camera doesn't jump when control begins.
                                  currentDistance = desiredDistance;
                              }});
}

void NCafeGirlCamera::Disabled() {
    // Both tweens could otherwise go on changing this camera's place and pitch after it was
    // switched off.
    flight.Kill();
    spring.Kill();
}

void NCafeGirlCamera::GiveBack(NCafeAreaType area, float seconds) {
    AddColliderController();
    SetEnabled(false);
    const auto& camera = NCafeManager::Camera->CafeCamera;
    if (!camera) return;
    constexpr float YawAgainstOrbit = 270; // the orbit counts from another direction, and the other way round
    const Vec3 angles = Object()->Angles();
    const auto setting = camera->GetCameraSetting(area);
    // The yaw is mirrored for the orbit camera: 90 becomes 180, and 270 becomes 0. An area without
    // a setting uses the distance that the camera already has.
    camera->SetInitPosition(YawAgainstOrbit - angles.y, angles.x, seconds,
                            setting ? setting->Distance : camera->Distance);
    camera->SetEnabled(true);
    camera->UpdateRoomWall(/*refresh=*/false);
}

// She has been sent away while she was steered. Her state machine has ended with her, so nobody else tidies up.
void NCafeGirlCamera::OnGirlGone() {
    constexpr std::uint32_t NoPiece = 0;
    GiveBack(NCafeManager::Scene->Area(), CameraChangeTime);
    NCafeManager::Scene->ShowItemOutLine(NoPiece, /*IsShow=*/false); // also takes the last one back
    Game::Lua::Call("UI.Call", "UI_NCafeGirlControl", "Face2InteractiveItem", nullptr);
}

void NCafeGirlCamera::LateFrame() {
    if (!NCafeManager::InScene) return;
    // This comes before everything else in the frame, since the steps below read her position
    // unchecked.
    if (!target) {
        OnGirlGone();
        return;
    }

    if (!InitMoving && Control()) {
        CheckSpring();
        // This is the share of the remaining way covered in one frame: 0.02 seconds at a speed of
        // 5 closes a tenth of it.
        const float share = Time::Delta() * SpeedRorate;
        const Rotation rotation = Lerp(Object()->Rotation(), Rotation::FromAngles(yDeg, xDeg, 0), share);
        currentDistance = Lerp(currentDistance, desiredDistance, share);
        Object()->SetRotation(rotation);
        Object()->SetPosition(PlaceFor(rotation, currentDistance));
    }
    Follow();
    if (NCafeManager::Camera->MainCamera) FadeWalls();
    if (Input::PointerUp()) OnMouseUp();
}

void NCafeGirlCamera::Turn(Vec2 movement) {
    // A movement of 2 at a speed of 100 turns by 2 * 100 * 0.02 = 4 degrees. The pitch below takes
    // the opposite sign.
    xDeg += movement.x * Speedx * SpeedUnit;
    yDeg -= movement.y * Speedy * SpeedUnit;
    yDeg = std::clamp(yDeg, static_cast<float>(yMinLimit), static_cast<float>(yMaxLimit));
}

// Tells LateFrame whether to ease towards the wished view in this frame. Lack of input still gives
// true, or the camera would stop halfway through a turn.
bool NCafeGirlCamera::Control() {
    const auto& touches = Input::Touches();
    const auto steering = GirlJoystick::Finger();
    if (touches.size() < 2) {
        const Vec2 movement(Input::Axis("Mouse X"), Input::Axis("Mouse Y"));
        if (!Input::PointerHeld() || movement == Vec2()) return true;
        // The only pointer is busy with the joystick, so its movement must not turn the view as
        // well.
        if (steering) return false;
        Turn(movement);
        return true;
    }

    const Touch& first = touches[0];
    const Touch& second = touches[1];
    // An empty steering differs from both fingers, so two fingers zoom unless one of them is on
    // the joystick.
    if (steering != first.finger && steering != second.finger) {
        Pinch(first, second);
        return second.phase != TouchPhase::Began;
    }

    constexpr float PixelsToAxis = 0.1f;
    const Touch& turning = steering == first.finger ? second : first; // whichever came first
    // A finger that has just landed doesn't turn the view until the next frame.
    if (turning.phase == TouchPhase::Began) return false;
    Turn(turning.movement * PixelsToAxis);
    return true;
}

void NCafeGirlCamera::Pinch(const Touch& first, const Touch& second) {
    if (second.phase == TouchPhase::Began) return;
    const Vec2 spread = first.position - second.position;
    // The former spread comes from undoing both movements. Fingers at 10 and 0 that moved by 2 and
    // -1 were 7 apart before, so the growth is 3 and the camera comes nearer.
    const float growth = spread.Length() - (spread - first.movement + second.movement).Length();
    desiredDistance -= growth * TouchScale * Time::Delta() * static_cast<float>(SpeedZoom);
    desiredDistance = std::clamp(desiredDistance, minDistance, maxDistance);
}

// With limits of 0 and 80 and a range of 10, a pitch of 75 gets the target 70. The target is
// worked out anew each time, so a pitch that has returned to the middle isn't pulled; OnMouseUp
// starts the motion.
void NCafeGirlCamera::CheckSpring() {
    springTarget.reset();
    const auto low = static_cast<float>(yMinLimit + SpringRangeWidth);
    const auto high = static_cast<float>(yMaxLimit - SpringRangeWidth);
    if (yDeg > high) springTarget = high;
    if (yDeg < low) springTarget = low;
}

void NCafeGirlCamera::OnMouseUp() {
    if (springTarget)
        spring = Tween::Run(yDeg, *springTarget, BackTime,
                            Callback<void(float)>(this, [this](float pitch) { yDeg = pitch; }))
                     .Ease(BackEase);
}

void NCafeGirlCamera::Follow() {
    const Vec3 way = target->Position() - LastFramePosition;
    // The step is limited, so the camera trails a sudden move and catches up in later frames.
    // LastFramePosition advances by the step alone, which keeps the rest of the way for them.
    const Vec3 step = way.Normalized() * std::min(way.Length(), Time::Delta() * SpeedRorate);
    LastFramePosition += step;
    Object()->SetPosition(Object()->Position() + step);
}

std::vector<std::uint32_t> NCafeGirlCamera::WallsBetween() {
    constexpr std::string_view Prefix = "object_";
    const Vec3 from = target->Position();
    const Vec3 way = NCafeManager::Camera->MainCamera->Object()->Position() - from;
    std::vector<std::uint32_t> walls;
    std::vector<Hit> hits;
    // Two further rays, 30 degrees to either side, also catch walls beside the direct line. All
    // start at the girl and are as long as her distance from the camera.
    for (const float angle : {-30.0f, 0.0f, 30.0f}) {
        Physics::RayAll(from, Rotation::About(Vec3::Up, angle) * way, way.Length(), hits,
                        Layers::MaskOf(Layers::DiyFloor));
        for (const Hit& hit : hits) {
            const auto object = hit.collider->Object();
            const std::string& name = object->Name();
            const auto guid = name.starts_with(Prefix) ? Text::Try<std::uint32_t>(name.substr(Prefix.size()))
                                                       : std::optional<std::uint32_t>();
            // The name leads to the wall: "object_42" is item 42, and its parent is the wall if
            // IsWall agrees. Other names give no number and are skipped.
            const auto item = guid ? NCafeManager::Data->GetItem(*guid) : nullptr;
            const auto wall = item ? NCafeManager::Data->GetItem(item->Parent) : nullptr;
            if (!NCafeManager::Utils->IsWall(wall)) continue;

            // Its collider has to stay, so that the ray goes on finding it.
            if (const auto gate = object->Get<NCafeItemObjectCollider>()) {
                // It goes at once, so a later ray that hits the same object doesn't note it a
                // second time. The list lets AddColliderController put it back.
                Scene::DestroyNow(gate);
                objDestroyCollider.push_back(object);
            }
            walls.push_back(wall->Guid);
        }
    }
    return walls;
}

void NCafeGirlCamera::FadeWalls() {
    const auto hidden = WallsBetween();
    for (const std::uint32_t wall : NCafeManager::Settings->WallTypeIds()) {
        const bool isShown = std::ranges::find(hidden, wall) == hidden.end();
        // An animation starts only when the wall's state differs from the wanted one, not anew in
        // every frame.
        if (isShown != NCafeManager::Scene->GetWallInfo(wall))
            NCafeManager::Scene->DoWallVisualAnimation(wall, isShown);
    }
}

void NCafeGirlCamera::AddColliderController() {
    // The list is emptied as it is taken, so a second call adds nothing. Objects that are gone or
    // have the component again are passed over.
    for (const auto& object : std::exchange(objDestroyCollider, {})) {
        if (!object || object->Get<NCafeItemObjectCollider>()) continue;
        const auto gate = object->Add<NCafeItemObjectCollider>();
        // The component comes back hidden and switched off.
        gate->SetShow(false);
        gate->SetEnabled(false);
    }
}
