/*
 * Moves the club map's camera and ball, either under the player's fingers or by itself.
 * HandleTouches, Tap and Zoom turn touches into ball angles and a zoom share, and they share
 * isMove, isClickUI and changeX/changeY, which the start of a one-finger touch resets. Tweens
 * drive the opening and the inertia, while MoveToCenter and MoveBack advance by one frame per call
 * through AdvanceMotion. All four of these set isAutoMoving while they run and clear it at their
 * end. A selected cell, curSelectGrid other than 0, blocks dragging and zooming.
 */
#include "core/Lua.h"
#include "engine/time/Time.h"
#include "features/world/club/ClubWorld.h"
#include "game/ui/CanvasCamera.h"
#include <cmath>

namespace Game {
using namespace Engine;

namespace {
// At a speed of 100, a movement of 10 pixels turns the ball by 10 * 100 * 0.002 = 2 degrees.
constexpr float DegreesPerPixel = 0.002f; // times the speed
constexpr float DragPixels = 5;           // in a frame: what moves less is a tap
// With a ZoomSpeed of 1, a change of 100 pixels in the finger distance covers the whole zoom
// range.
constexpr float PixelsPerZoom = 100;
constexpr float InertiaSeconds = 0.5f;
constexpr float EffectHeight = 0.05f;
// Leaves room for an angle that was clamped to the maximum and reads back slightly above it. With
// a maximum of 60, 60.5 stays as it is, while 350 becomes -10.
constexpr float WrapMargin = 1;

// Brings an angle from 0 to 360 into a range around 0.
float Unwrapped(float angle, float max) { return angle > max + WrapMargin ? angle - 360 : angle; }
} // namespace

// The camera

ClubWorld::Pose ClubWorld::PoseOf(const ObjectPtr& object) {
    // A missing marker object gives a default pose, so callers can blend without checking for
    // null.
    return object ? Pose{object->Position(), object->Rotation()} : Pose{};
}

ClubWorld::Pose ClubWorld::Blend(const Pose& from, const Pose& to, float share) {
    return {from.position + (to.position - from.position) * share, Lerp(from.rotation, to.rotation, share)};
}

void ClubWorld::PlaceCamera(const Pose& pose) {
    if (!cameraTrans) return;
    cameraTrans->SetPosition(pose.position);
    cameraTrans->SetRotation(pose.rotation);
}

// A startLerpPoint of 0 is the pose of minCameraPos, 1 that of maxCameraPos.
ClubWorld::Pose ClubWorld::ZoomPose() const {
    return Blend(PoseOf(minCameraPos), PoseOf(maxCameraPos), startLerpPoint);
}

void ClubWorld::PlayOpening() {
    // The earlier sequence has to stop first, or two tweens would move the same camera.
    startSequence.Kill();
    PlaceCamera(PoseOf(startCameraPos));
    // Without a camera no tween runs, so nothing later would clear the flag.
    if (!cameraTrans) {
        isAutoMoving = false;
        return;
    }
    isAutoMoving = true;
    // Read once: a later change of startLerpPoint doesn't bend the opening that is under way.
    const Pose end = ZoomPose();
    startSequence = Tween::Sequence()
                        .Then(Tween::Move(cameraTrans, end.position, startMoveTime))
                        .Join(Tween::Turn(cameraTrans, end.rotation, startMoveTime))
                        .For(this)
                        .OnComplete([this] { isAutoMoving = false; });
}

// Touches

void ClubWorld::HandleTouches() {
    const auto& touches = Input::Touches();
    if (touches.size() == 1 && touches.front().phase == TouchPhase::Began) {
        // Remembered for the whole gesture, so a drag that starts on the UI and slides off it
        // still leaves the ball alone.
        isClickUI = CanvasCamera::IsPointerOverUI();
        isMove = false;
        changeX = changeY = 0;
        // The ball's z goes with rotAngleX and its x with rotAngleY, the same pairing that
        // TurnBall writes back.
        const Vec3 angles = ball ? ball->Angles() : Vec3();
        rotAngleX = Unwrapped(angles.z, maxAngleX);
        rotAngleY = Unwrapped(angles.x, maxAngleY);
    } else if (touches.size() == 1 && touches.front().phase == TouchPhase::Moved) {
        if (isClickUI || CanvasCamera::IsPointerOverUI()) return;
        const Vec2 movement = touches.front().movement;
        // Once set, it stays set until the next touch begins, so a drag that slows down before the
        // finger lifts doesn't become a tap. The ball follows smaller movements too.
        isMove = isMove || std::abs(movement.x) > DragPixels || std::abs(movement.y) > DragPixels;
        Drag(-movement.x * moveSpeedx * DegreesPerPixel, movement.y * moveSpeedy * DegreesPerPixel);
    }
    Zoom();
}

void ClubWorld::Drag(float x, float y) {
    // changeX and changeY then keep the zeros from the start of the touch, which makes
    // StartInertia return at once.
    if (curSelectGrid != 0) return;
    changeX = x;
    changeY = y;
    TurnBall(x, y);
}

void ClubWorld::TurnBall(float x, float y) {
    // The sum is kept in the clamped fields and not read back from the ball, whose angles run from
    // 0 to 360. At 28 with a maximum of 30, a turn of 5 stops at 30.
    rotAngleX = Clamp(rotAngleX + x, minAngleX, maxAngleX);
    rotAngleY = Clamp(rotAngleY + y, minAngleY, maxAngleY);
    if (ball) ball->SetAngles({rotAngleY, 0, rotAngleX});
}

void ClubWorld::Zoom() {
    const auto& touches = Input::Touches();
    if (touches.size() != 2 || isClickUI || CanvasCamera::IsPointerOverUI()) return;
    // Comes before the check for a selected cell, so that lifting the fingers after a pinch is
    // never taken for a tap.
    isMove = true;
    if (curSelectGrid != 0) return;
    // In the frame where the second finger lands there is no earlier distance to compare with; the
    // positions are just stored.
    if (touches[1].phase != TouchPhase::Began) {
        const float before = Distance(oldTouch1.position, oldTouch2.position);
        const float now = Distance(touches[0].position, touches[1].position);
        // Fingers that close from 200 to 150 pixels add 0.5 at a ZoomSpeed of 1; spreading them
        // moves towards minCameraPos.
        startLerpPoint = Clamp01(startLerpPoint + (before - now) / PixelsPerZoom * ZoomSpeed);
        PlaceCamera(ZoomPose());
    }
    oldTouch1 = touches[0];
    oldTouch2 = touches[1];
}

void ClubWorld::Tap() {
    const auto& touches = Input::Touches();
    if (touches.size() != 1) return;
    const Touch& touch = touches.front();
    if (touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Cancelled) return;
    if (isMove)
        StartInertia();
    else if (!isClickUI && !CanvasCamera::IsPointerOverUI())
        OnClickGrid(CellAt(touch.position));
}

void ClubWorld::StartInertia() {
    // No drag reached the ball in this gesture, so there is no speed to fade.
    if (changeX == 0 && changeY == 0) return;
    isAutoMoving = true;
    // The parameter is itself a reference, so the inner captures refer to changeX or changeY and
    // stay valid after this lambda returns.
    const auto fade = [](float& value) {
        return Tween::To([&value] { return value; }, [&value](float now) { value = now; }, 0.0f, InertiaSeconds);
    };
    startSequence = Tween::Sequence()
                        .Then(fade(changeX))
                        .Join(fade(changeY))
                        .Ease(Ease::OutCubic)
                        .For(this)
                        .OnUpdate([this] { TurnBall(changeX, changeY); })
                        .OnComplete([this] { isAutoMoving = false; });
}

// The flight to a cell and back

float ClubWorld::AdvanceMotion(const Curve& curve) {
    // One frame of a flight. The result is the eased share, and both callers finish when it
    // reaches 1.
    isAutoMoving = true;
    ShowSelection(false);
    lerpTime += Time::Delta();
    const float share = moveToCenterTime > 0 ? Clamp01(lerpTime / moveToCenterTime) : 1;
    // The end of the time gives exactly 1 whatever the curve says; a curve ending at 0.98 would
    // otherwise never let the flight finish. A curve that reaches 1 early ends it early.
    return share == 1 || curve.keys.empty() ? share : Clamp01(curve.At(share));
}

void ClubWorld::MoveToCenter() {
    const float share = AdvanceMotion(moveToCenterCurve);
    PlaceCamera(Blend(cameraFrom, PoseOf(centerCameraPos), share));
    if (ball) ball->SetRotation(Lerp(curBallRot, centerBallRot, share));
    // The ring fades in when no cell was selected before. On a change of cells the previous one is
    // deselected instead.
    if (!lastGrid)
        FadeRing(share);
    else if (lastGrid->gridScript)
        lastGrid->gridScript->SelectGrid(/*show=*/false, share);
    if (curGrid && curGrid->gridScript) curGrid->gridScript->SelectGrid(/*show=*/true, share);
    // With an effectScaleY of 0.2, half the way gives 1 - 0.8 * 0.5 = 0.6.
    ScaleEffects(1 + (effectScaleY - 1) * share);
    for (const auto& [id, info] : GridParents)
        if (info->gridScript) info->gridScript->ShowOrHideBlood(false);
    if (share < 1) return;

    ShowSelection(true);
    lastGrid = nullptr;
    // AdvanceMotion just adds to this clock, so a flight has to start it at 0; from -1 its first
    // second would have a share of 0.
    lerpTime = -1;
    isAutoMoving = false;
    // Called last, when the flight's state is already cleared, so that whatever Lua starts isn't
    // overwritten here.
    Lua::Call("ClubCommon.OnClickGrid", curSelectGrid, 1);
}

void ClubWorld::MoveBack() {
    const float share = AdvanceMotion(moveBackCurve);
    PlaceCamera(Blend(PoseOf(centerCameraPos), cameraFrom, share));
    if (ball) ball->SetRotation(Lerp(centerBallRot, orgBallRot, share));
    FadeRing(1 - share);
    if (lastGrid && lastGrid->gridScript) lastGrid->gridScript->SelectGrid(/*show=*/false, share);
    ScaleEffects(effectScaleY + (1 - effectScaleY) * share);
    if (share < 1) return;

    // The blood displays return only on arrival, and not at all while isHideBlood is set.
    for (const auto& [id, info] : GridParents)
        if (!isHideBlood && info->gridScript) info->gridScript->ShowOrHideBlood(true);
    lastGrid = nullptr;
    lerpTime = -1;
    isAutoMoving = false;
    Lua::Call("UI.Call", "UI_ClubBossMap", "OnClickGridCanle");
}

void ClubWorld::FadeRing(float share) {
    for (const auto& renderer : ballBoundaryRender) {
        if (!renderer || !renderer->HasOverrides()) continue;
        // One block serves all renderers. It is emptied and refilled from each, so that the other
        // overrides survive and only the tint changes.
        ring.Clear();
        renderer->ReadOverrides(ring);
        // Based on the stored colour, not the current one, so repeated calls don't add up: an
        // alpha of 0.8 at a share of 0.5 gives 0.4.
        ring.SetColor("_TintColor", ballBoundaryColor.WithAlpha(ballBoundaryColor.a * share));
        renderer->SetOverrides(ring);
    }
}

void ClubWorld::ScaleEffects(float height) {
    for (const auto& [id, info] : GridParents)
        if (info->gridScript) info->gridScript->SetNormalEffectScale(1, height, 1);
}

void ClubWorld::ShowSelection(bool isShown) {
    if (!objSelectEff) return;
    // Asking to show it without a current cell hides the effect.
    const bool hasPlace = isShown && curGrid && curGrid->grid;
    objSelectEff->SetActive(hasPlace);
    if (hasPlace)
        objSelectEff->SetPosition(SurfacePoint(curGrid->grid, curGrid->isPosUp) + curGrid->grid->Up() * EffectHeight);
}
} // namespace Game
