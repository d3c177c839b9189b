/*
 * Swings a breath parameter between 0 and 1, and gives the look controller its target. That target
 * is a held pointer while she is touchable or forceLookAt is set, and otherwise the place in
 * lookPos. Points of the screen pass through the canvas camera first; without a camera they become
 * the origin.
 */
#include "features/live2d/model/Live2DLookAt.h"
#include "engine/input/Input.h"
#include "engine/live2d/Live2DControllers.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "features/live2d/model/Live2DBreath.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/touch/Live2DEvent.h"
#include "game/ui/CanvasCamera.h"

using namespace Engine;

REGISTER(Game::Live2DBreath, Game::Live2DLookAt)

namespace Game {
void Live2DBreath::Created() {
    if (const auto body = Object()->Get<Live2DBody>()) paramBreath = body->Parameter("PARAM_BREATH");
}

void Live2DBreath::CustomLateUpdate() {
    if (!paramBreath) return;
    // A step may overshoot: 0.98 rising by 0.05 gives 1.03, so the sign turns to -1 and the clamp
    // returns the value to 1, from where it falls.
    breathValue += Time::Delta() * static_cast<float>(breathSign) * breathMult;
    if (breathValue >= 1) breathSign = -1;
    if (breathValue <= 0) breathSign = 1;
    breathValue = Clamp01(breathValue);
    paramBreath->Mix(Live2DMix::Override, breathValue);
}

void Live2DLookAt::Created() {
    lookController = Object()->Get<Live2DLookController>();
    model = Object()->Above<Live2DModel>();
}

static Vec3 WorldPoint(Vec3 screenPoint) {
    const auto& camera = CanvasCamera::Camera();
    return camera ? camera->ScreenToWorld(screenPoint) : Vec3();
}

void Live2DLookAt::SetLookPos(std::optional<Vec3> pos) {
    lookPos = pos ? std::optional(WorldPoint(*pos)) : std::nullopt;
}

void Live2DLookAt::SetLookToPos(std::optional<Vec3> pos) {
    lookToPos.reset();
    if (!pos)
        lookPos.reset();
    else if (model)
        lookToPos = WorldPoint(*pos) - model->Object()->Position();
}

bool Live2DLookAt::IsPointerDown() {
    constexpr float tapSeconds = 0.15f;
    if (Input::PointerDown()) pointerTimer = 0;
    if (!Input::PointerHeld()) return false;
    pointerTimer += Time::Delta();
    return pointerTimer >= tapSeconds;
}

void Live2DLookAt::CustomUpdate() {
    isLookAt = false;
    if (!lookController || !model || !model->l2dEvent) return;
    if (model->isTouchable || model->forceLookAt) {
        LookAtPointer();
        return;
    }
    // Adds her position anew at each update, so the target moves along with her.
    if (lookToPos) lookPos = *lookToPos + model->Object()->Position();
    lookController->SetTarget(lookPos, model->scale);
}

void Live2DLookAt::LookAtPointer() {
    // IsPointerDown stands first because it counts time only when called; this way its timer runs
    // even during a touch.
    isLookAt = IsPointerDown() && !model->l2dEvent->IsTouching() && model->IsStand();
    if (!isLookAt) {
        lookController->SetTarget(std::nullopt, model->scale);
        return;
    }
    const Vec2 pointer = Input::Pointer();
    Vec3 point{pointer.x, pointer.y, 0};
    if (Live2DEvent::VerticalScreenMode) point = Live2DEvent::VerticalScreenPoint(point);
    lookController->SetTarget(WorldPoint(point), model->scale);
}
} // namespace Game
