#include "features/cafe/room/editor/RoomDiyCameraController.h"
#include "core/Logger.h"
#include "engine/scene/SceneObject.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "features/cafe/room/editor/RoomDiyAnimations.h"
#include "features/cafe/room/pieces/RoomDiyPool.h"

namespace Game {
using Engine::Rotation, Engine::Vec3;

namespace {
// Walls by their ids, and the camera's angles at which they are in its way.
struct HiddenWall {
    std::uint32_t id;
    float from, to; // degrees; the first one doesn't belong to it
};

constexpr std::uint32_t Walls[] = {4, 5, 6, 7};
constexpr HiddenWall Hidden[] = {{5, -1, 60}, {6, 30, 150}, {7, 210, 330}, {5, 310, 360}};

bool HasRange(const std::vector<float>& range) { return range.size() >= 2; }
} // namespace

void RoomDiyCameraController::Init() {
    diyCfg = GirlsRooms().diyCfg;
    CameraAngle = diyCfg->DefaultCameraAngle;
    SetCameraMode(RoomDiyCameraStatus::Normal);
}

void RoomDiyCameraController::OnDestroy() {
    glide.Kill();
    camera = nullptr;
}

RoomDiyCameraController::Settings RoomDiyCameraController::GetCfg(RoomDiyCameraStatus status) const {
    if (!diyCfg) return nullptr;
    const Settings settings = status == RoomDiyCameraStatus::Up       ? diyCfg->DicCameraCfg.Get("up")
                              : status == RoomDiyCameraStatus::Normal ? diyCfg->DicCameraCfg.Get("normal")
                                                                      : nullptr;
    return settings && HasRange(settings->LookRangeY) && HasRange(settings->StandRangeY) ? settings : nullptr;
}

float RoomDiyCameraController::GetStandY(const RoomDiyCameraPosCfg& settings, float lookY) {
    const auto &look = settings.LookRangeY, &stand = settings.StandRangeY;
    const float share = look[1] == look[0] ? 0 : (lookY - look[0]) / (look[1] - look[0]);
    return stand[0] + (stand[1] - stand[0]) * (1 - share);
}

float RoomDiyCameraController::PitchOf(float standY, float lookY) const {
    const float distance = diyCfg->CameraEllipseParams.empty() ? 0 : diyCfg->CameraEllipseParams[0];
    return Rotation::Along({-distance, lookY - standY, 0}).Angles().x;
}

void RoomDiyCameraController::SetLookY(float y) {
    const Settings settings = GetCfg(cameraStatus);
    if (!settings) return;
    LookY = std::clamp(y, settings->LookRangeY[0], std::max(settings->LookRangeY[0], settings->LookRangeY[1]));
    StandY = GetStandY(*settings, LookY);
    RotateX = PitchOf(StandY, LookY);
}

void RoomDiyCameraController::RotateCamera(float dAngle, float dLook) {
    if (!camera) return;
    CameraAngle += dAngle;
    if (CameraAngle < 0)
        CameraAngle += 360;
    else if (CameraAngle >= 360)
        CameraAngle -= 360;
    if (dLook != 0) SetLookY(LookY + dLook);
    UpdatePosition();
}

void RoomDiyCameraController::UpdatePosition() {
    if (!camera || !HasRange(diyCfg->CameraEllipseParams)) return;
    const auto& axes = diyCfg->CameraEllipseParams;
    const Engine::Vec2 place = RoomDiyTools::GetEllipsePos(axes[0], axes[1], CameraAngle);
    const Vec3 position{place.x, StandY, place.y};
    const float yaw = Rotation::Along(Vec3{0, LookY, 0} - position).Angles().y;
    camera->Object()->SetPosition(position);
    camera->Object()->SetAngles({RotateX, yaw, 0});
    HideWalls();

    if (!DiyParticle::Instance) return;
    const bool isInWay = CameraAngle > 160 && CameraAngle < 200;
    DiyParticle::Instance->Object()->SetActive(!isInWay);
}

void RoomDiyCameraController::HideWalls() const {
    for (const std::uint32_t id : Walls) {
        const auto wall = GirlsRooms().GetObjInfo(id);
        if (!wall || !wall->Object()) continue;

        const bool isHidden = std::ranges::any_of(
            Hidden, [&](const HiddenWall& h) { return h.id == id && CameraAngle > h.from && CameraAngle <= h.to; });
        wall->Object()->SetActive(!isHidden);
    }
}

void RoomDiyCameraController::SetCameraMode(RoomDiyCameraStatus status) {
    cameraStatus = status;
    const Settings settings = GetCfg(status);
    if (!settings) {
        Logger::Error("Get {0} status config is NULL", Engine::Text::Of(status));
        return;
    }
    SetLookY(settings->LookY);
    UpdatePosition();
}

void RoomDiyCameraController::SwitchToMode(RoomDiyCameraStatus status, const Engine::Callback<void()>& onComplete) {
    constexpr float Seconds = 0.5f;
    const Settings settings = GetCfg(status);
    if ((status == cameraStatus && !glide.IsPlaying()) || !settings || !camera) return;

    const auto object = camera->Object();
    const float standY = GetStandY(*settings, settings->LookY);
    const Vec3 position{object->Position().x, standY, object->Position().z};
    const float yaw = Rotation::Along(Vec3{0, LookY, 0} - position).Angles().y;
    const Rotation rotation = Rotation::FromAngles(PitchOf(standY, settings->LookY), yaw, 0);
    glide.Kill();
    glide = Engine::Tween::Sequence()
                .Then(Engine::Tween::Move(object, position, Seconds))
                .Join(Engine::Tween::Turn(object, rotation, Seconds));
    glide.OnComplete([this, status, onComplete] {
        SetCameraMode(status);
        onComplete();
    });
}
} // namespace Game
