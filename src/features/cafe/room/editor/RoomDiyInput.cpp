#include "features/cafe/room/editor/RoomDiyInput.h"
#include "core/events/GameEvent.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "features/cafe/room/editor/DiyRoomController.h"
#include "features/cafe/room/editor/RoomDiyCameraController.h"
#include "features/cafe/room/girls/RoomDiyGirlController.h"
#include "features/cafe/room/girls/RoomDiyPathController.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "game/utils/Utils.h"

REGISTER(Game::RoomDiyInput)

namespace Game {
Engine::Ref<RoomDiyInput> RoomDiyInput::Instance;

void RoomDiyInput::Created() {
    Instance = this;
    GirlsRooms().cameraController->SetCamera(Object()->Get<Engine::Camera>());
    GlobalEvent::AddLuaEvent(eEventName::OnCafeDiyRoomStatusChanged, {this, &RoomDiyInput::OnStatusChanged});
}

void RoomDiyInput::Destroyed() {
    GlobalEvent::RemoveLuaEvent(eEventName::OnCafeDiyRoomStatusChanged, {this, &RoomDiyInput::OnStatusChanged});
    if (Instance != this) return;
    GirlsRooms().OnDestroy();
    RoomDiyTools::isDebugging = false;
    Instance = nullptr;
}

void RoomDiyInput::OnStatusChanged(const std::vector<Engine::Value>&) {
    bIsTouching = false;
    GirlsRooms().pathController->SetPathClick(GirlsRooms().RoomStatus() == RoomDiyStatus::PathFindingMode);
}

RoomDiyInput::Id RoomDiyInput::IdIn(const Engine::Ref<Engine::SceneObject>& object, std::string_view prefix) {
    const std::string_view name = object ? std::string_view(object->Name()) : std::string_view();
    if (!name.starts_with(prefix)) return 0;
    return Engine::Text::Try<Id>(name.substr(prefix.size())).value_or(0);
}

void RoomDiyInput::SetPointerDownObjId(Id objId) {
    pointerDownObjId = objId;
    bIsDraging = objId != 0;
}

void RoomDiyInput::Frame() {
    RoomDiyTools::isDebugging = Debug;
    if (!GirlsRooms().IsValid() || !Engine::Camera::Main()) return;
    if (Engine::Input::Touches().size() == 1) {
        const bool isOverUi = Utils::IsPointerOverUIObject();
        switch (Engine::Input::Touches().front().phase) {
        case Engine::TouchPhase::Began:
            touchMoveDelta = 0; // a second finger may have swallowed the end of the last touch
            onPointerUI = isOverUi;
            if (!isOverUi) BeginTouch();
            break;
        case Engine::TouchPhase::Moved:
            if (!isOverUi) MoveTouch();
            break;
        case Engine::TouchPhase::Ended:
        case Engine::TouchPhase::Cancelled:
            EndTouch(isOverUi);
            break;
        case Engine::TouchPhase::Stationary:
            break;
        }
    }
    GirlsRooms().pathController->SetPathShow(ShowPath);
    if (GirlsRooms().RoomStatus() == RoomDiyStatus::NormalMode) GirlsRooms().girlController->Update();
}

void RoomDiyInput::BeginTouch() {
    pointerDownObjId = GetSelectedObjId();
    bIsDraging = pointerDownObjId != 0 && pointerDownObjId == GirlsRooms().GetSelectedObjId();
    if (pointerDownObjId != 0) GirlsRooms().roomController->UpdateSelectedObjMeshCollider(pointerDownObjId);
}

void RoomDiyInput::MoveTouch() {
    touchMoveDelta += std::abs(Engine::Input::Axis("Mouse X")) + std::abs(Engine::Input::Axis("Mouse Y"));
    if (bIsDraging) {
        if (bIsTouching && touchMoveDelta > 0) OnTouchMove();
    } else if (!onPointerUI) {
        UpdateCameraRotateInfo();
    }
}

void RoomDiyInput::EndTouch(bool isOverUi) {
    if (GirlsRooms().RoomStatus() == RoomDiyStatus::EditorMode) {
        GirlsRooms().roomController->SetObjectesMeshColliderEnabled(true);
        if (touchMoveDelta == 0 && !isOverUi && !onPointerUI) {
            bIsTouching = GirlsRooms().OnDiyObjSelected(GetSelectedObjId());
            if (bIsTouching) GirlsRooms().roomController->SetObjectesMeshColliderEnabled(true);
        }
    }
    touchMoveDelta = 0;
    bIsDraging = false;
    onPointerUI = false;
}

Engine::Hit RoomDiyInput::Raycast() {
    constexpr float Reach = 1000;
    const auto camera = Engine::Camera::Main();
    if (!camera) return {};
    const Engine::Ray ray = camera->ScreenToRay(Engine::Input::Pointer());
    const Engine::Hit hit = Engine::Physics::Ray(ray.origin, ray.direction, Reach);
    return hit && hit.collider->Object()->Tag() == "CoffeeDiyRoom" ? hit : Engine::Hit();
}

RoomDiyInput::Id RoomDiyInput::GetSelectedObjId() const {
    if (GirlsRooms().RoomStatus() != RoomDiyStatus::EditorMode || !GirlsRooms().IsMe()) return 0;
    const Engine::Hit hit = Raycast();
    return hit ? IdIn(hit.collider->Object(), "object_") : 0;
}

bool RoomDiyInput::OnTouchMove() {
    const Engine::Hit hit = Raycast();
    const Id surface = hit ? IdIn(hit.collider->Object(), "grid_") : 0;
    if (surface == 0 || pointerDownObjId != GirlsRooms().GetSelectedObjId()) return false;
    return GirlsRooms().OnDiyGridTouchMove(surface, hit.point);
}

void RoomDiyInput::UpdateCameraRotateInfo() {
    if (!CanMoveCamera) return;
    const float h = Engine::Input::Axis("Mouse X") * sensitivity, v = Engine::Input::Axis("Mouse Y") * sensitivity;
    if (std::abs(h) > std::abs(v))
        GirlsRooms().cameraController->RotateCamera(-h * speedX, 0);
    else if (v != 0)
        GirlsRooms().cameraController->RotateCamera(0, v * speedY);
}
} // namespace Game
