#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "features/cafe/frame/NCafeTypes.h"
#include <vector>

namespace Engine {
struct Touch;
}

// Follows a girl whom the player steers. A finger beside the joystick turns it, two fingers zoom; the walls between her
// and the camera fade. Angles are in degrees, distances in metres.
class NCafeGirlCamera : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> target;
    Engine::Vec3 OffSet; // of the camera
    float maxDistance = 15;
    float minDistance = 5;
    int yMinLimit = 15; // of the pitch
    int yMaxLimit = 50;
    float Speedx = 200;
    float Speedy = 100;
    int SpeedZoom = 30;
    float SpeedRorate = 2; // of the smoothing, and the most metres a second that it follows her
    float TouchScale = 0.01f;

    // A pitch close to its limits springs back when the finger is lifted.
    int SpringRangeWidth = 10;
    float BackTime = 0.1f; // seconds
    Engine::Ease BackEase = Engine::Ease::OutCubic;

    // The flight to her.
    Engine::Ease CameraChangeType = Engine::Ease::Linear;
    float CameraChangeTime = 1; // seconds

    void SetInit(float x, float y, float dis); // where it begins; enable it next

    Engine::Rotation GetCameraDir() const { return Object()->Rotation(); }

    // Ends it, and lets the cafe's camera fly back to an area.
    void GiveBack(Game::NCafeAreaType area, float seconds);
    void AddColliderController(); // gives the furniture back what the fading of walls took

    void OnMouseUp();

    void Enabled() override;
    void Disabled() override;
    void LateFrame() override;

    DESCRIBE(NCafeGirlCamera, (Engine::Component), target, OffSet, maxDistance, minDistance, yMinLimit, yMaxLimit,
             Speedx, Speedy, SpeedZoom, SpeedRorate, TouchScale, SpringRangeWidth, BackTime, BackEase, CameraChangeType,
             CameraChangeTime, SetInit, GetCameraDir, AddColliderController, OnMouseUp)

  private:
    Engine::Vec3 PlaceFor(const Engine::Rotation& rotation, float distance) const;
    bool Control(); // returns false if the camera isn't to be placed in this frame
    void Pinch(const Engine::Touch& first, const Engine::Touch& second);
    void Turn(Engine::Vec2 movement); // of the mouse's axes
    void CheckSpring();
    void OnGirlGone();
    void Follow();
    void FadeWalls();
    std::vector<std::uint32_t> WallsBetween(); // guids

    float xDeg = 0;
    float yDeg = 0;
    float currentDistance = 0; // smoothed
    float desiredDistance = 0;
    bool InitMoving = false; // it flies to her
    std::optional<float> springTarget;
    Engine::Tween flight;
    Engine::Tween spring;
    Engine::Vec3 LastFramePosition; // which it follows
    std::vector<Engine::Ref<Engine::SceneObject>> objDestroyCollider;
};
