#pragma once
#include "engine/render/Camera.h"
#include "engine/routine/Callback.h"
#include "engine/tween/Tween.h"
#include "features/cafe/room/house/RoomDiyManager.h"

namespace Game {
// Moves the camera on an ellipse around a room, whose middle it looks at, and hides the walls in front of it.
class RoomDiyCameraController {
  public:
    void Init();
    void OnDestroy();

    void SetCamera(const Engine::Ref<Engine::Camera>& value) { camera = value; }

    void SetConfig(const std::shared_ptr<RoomDiyConfig>& config) { diyCfg = config; }

    float GetCameraAngle() const { return CameraAngle; }

    // Turns by so many degrees, and looks so much higher.
    void RotateCamera(float dAngle, float dLook);
    // Glides to another status. Nothing happens if that is the present one, or has no settings.
    void SwitchToMode(RoomDiyCameraStatus status, const Engine::Callback<void()>& onComplete);

  private:
    using Settings = std::shared_ptr<RoomDiyCameraPosCfg>;

    void SetCameraMode(RoomDiyCameraStatus status);
    void SetLookY(float y);
    void UpdatePosition();
    void HideWalls() const;
    Settings GetCfg(RoomDiyCameraStatus status) const; // null for a status without settings
    static float GetStandY(const RoomDiyCameraPosCfg& settings, float lookY);
    float PitchOf(float standY, float lookY) const;

    RoomDiyCameraStatus cameraStatus = RoomDiyCameraStatus::Normal;
    Engine::Ref<Engine::Camera> camera;
    std::shared_ptr<RoomDiyConfig> diyCfg;
    Engine::Tween glide;
    float CameraAngle = 0; // on the ellipse, in degrees
    float RotateX = 0;     // pitch
    float StandY = 0;
    float LookY = 0;
};
} // namespace Game
