/*
 * Turns a single touch into selecting and moving furniture while the cafe is in its Editor state.
 * Frame picks a handler by the touch's phase: the begin casts a ray and keeps the piece it met in
 * selectGUID, moves add up the distance and ask the scene to shift the piece, and the end counts
 * as a tap if no distance was added. Which piece is selected is known to NCafeManager::Scene
 * alone, so the handlers compare selectGUID with it before they drag.
 */
#include "features/cafe/scene/NCafeInput.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/text/Text.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "game/utils/Utils.h"

REGISTER(Game::NCafeInput)

namespace Game {
using Engine::Input, Engine::Physics;

Engine::Ref<NCafeInput> NCafeInput::Ins;

namespace {
constexpr std::string_view Piece = "object_", Grid = "grid_";
}

void NCafeInput::Created() { Ins = this; }

// A newer instance may have taken over Ins already, and it must not be cleared then.
void NCafeInput::Destroyed() {
    if (Ins == this) Ins = nullptr;
}

// "object_42" with the prefix "object_" gives 42. A null object, another prefix or a rest that is
// no number gives 0, which callers read as "nothing".
std::uint32_t NCafeInput::GuidIn(const ObjectPtr& object, std::string_view prefix) {
    const std::string_view name = object ? std::string_view(object->Name()) : std::string_view();
    if (!name.starts_with(prefix)) return 0;
    return Engine::Text::Try<std::uint32_t>(name.substr(prefix.size())).value_or(0);
}

void NCafeInput::SetClickObj(const ObjectPtr& value) {
    clickObj = value;
    // Without an object or a box collider this becomes null, and the size measured last is kept.
    clickBoxColider = clickObj ? clickObj->Get<Engine::BoxCollider>() : nullptr;
    UpdateBoundSize();
}

void NCafeInput::UpdateBoundSize() {
    if (!clickBoxColider) return;
    const bool isOn = clickBoxColider->IsEnabled(); // bounds are known only then
    clickBoxColider->SetEnabled(true);
    ClickBox_bound_Size = clickBoxColider->Bounds().size;
    clickBoxColider->SetEnabled(isOn);
}

void NCafeInput::Frame() {
    if (!NCafeManager::Inited() || NCafeManager::Ins->State() != NCafeState::Editor) return;
    if (!Engine::Camera::Main() || Input::Touches().size() != 1) return;
    const bool isOverUi = Utils::IsPointerOverUIObject();
    switch (Input::Touches().front().phase) {
    case Engine::TouchPhase::Began:
        return BeginTouch(isOverUi);
    case Engine::TouchPhase::Moved:
        return MoveTouch(isOverUi);
    case Engine::TouchPhase::Ended:
    case Engine::TouchPhase::Cancelled:
        return EndTouch(isOverUi);
    case Engine::TouchPhase::Stationary:
        return;
    }
}

void NCafeInput::BeginTouch(bool isOverUi) {
    touchMoveDelta = 0; // a second finger may have swallowed the end of the last touch
    oldTouchMoveDelta = 0;
    touchingInUI = isOverUi;
    // Has to come before the ray, or pieces whose colliders were switched off could not be hit.
    if (!isOverUi) NCafeManager::Scene->SetAllItemsColliderEnabled(true);
    selectGUID = GetMouseRayHitItem();
    // Over the UI the flag is left alone, since a pressed list entry sets it as well. In the
    // scene, with 42 selected, a touch on 42 starts a drag and one on 43 does not.
    if (!isOverUi) IsDragingItem = selectGUID != 0 && selectGUID == NCafeManager::Scene->SelectItemGuid();
    if (selectGUID != 0) NCafeManager::Scene->UpdateSelectedItemCollider(selectGUID);
}

void NCafeInput::MoveTouch(bool isOverUi) {
    touchingInUI = isOverUi;
    if (isOverUi) return;
    // Absolute values keep a movement back and forth from cancelling out: 2 and then -2 make 4, so
    // the touch is no tap any more.
    touchMoveDelta += std::abs(Input::Axis("Mouse X")) + std::abs(Input::Axis("Mouse Y"));
    if (touchMoveDelta == oldTouchMoveDelta) return;
    OnTouchMove();
    oldTouchMoveDelta = touchMoveDelta;
}

void NCafeInput::EndTouch(bool isOverUi) {
    NCafeManager::Scene->SetAllItemsColliderEnabled(true);
    // Both flags are needed: one tells where the finger was lifted, the other where it began or
    // last moved.
    const bool isTap = touchMoveDelta == 0 && !isOverUi && !touchingInUI;
    if (isTap) NCafeManager::Scene->OnDiyObjSelected(selectGUID);
    touchMoveDelta = 0;
    oldTouchMoveDelta = 0;
    IsDragingItem = false;
}

Engine::Hit NCafeInput::Raycast(int layerMask) {
    constexpr float Reach = 1000;
    const auto camera = Engine::Camera::Main();
    if (!camera) return {};
    const Engine::Ray ray = camera->ScreenToRay(Input::Pointer());
    // A mask below 1, such as the -1 from GetMouseRayHitItem, stands for the usual layers.
    const std::uint32_t mask = layerMask < 1 ? Physics::Usual : static_cast<std::uint32_t>(layerMask);
    // The customers are hidden, but still there.
    const Engine::Hit hit = Physics::Ray(ray.origin, ray.direction, Reach, mask, Engine::Triggers::Skip);
    if (!hit) return {};
    const std::string& name = hit.collider->Object()->Name();
    return name.starts_with(Piece) || name.starts_with(Grid) ? hit : Engine::Hit();
}

// A miss keeps the object touched before. A grid is remembered as the touched object too, but
// gives 0 because its name has the other prefix.
std::uint32_t NCafeInput::GetMouseRayHitItem() {
    const Engine::Hit hit = Raycast(-1);
    if (!hit) return 0;
    SetClickObj(hit.collider->Object());
    return GuidIn(clickObj, Piece);
}

// The pieces themselves lie on another layer than the grids.
bool NCafeInput::OnTouchMove() {
    const Engine::Hit hit = Raycast(static_cast<int>(Engine::Layers::MaskOf(Engine::Layers::Default)));
    const std::uint32_t surface = hit ? GuidIn(hit.collider->Object(), Grid) : 0;
    // A drag that began on an unselected piece moves nothing. A piece dropped from the list
    // passes, because SetSelectItem has replaced the guid.
    if (surface == 0 || selectGUID != NCafeManager::Scene->SelectItemGuid()) return false;
    return NCafeManager::Scene->OnDiyGridTouchMove(surface, hit.point);
}
} // namespace Game
