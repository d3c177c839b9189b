#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "features/cafe/frame/NCafeTypes.h"

namespace Game {
struct NCafeCameraSetting;

// Circles the centre of the shown area. One finger turns it, two zoom. Near the centre it may look up further than from
// afar; the limits come from NCafe/NCafeCameraSettings.txt. Angles are in degrees, distances in metres.
class NCafeCamera : public Engine::Component {
  public:
    using Node = Engine::Ref<Engine::SceneObject>;
    using Done = Engine::Callback<void()>;

    float Distance = 100;
    float MaxDis = 100;
    float MinDis = 50;
    float DisSpeed = 1; // of the zoom

    // Limits of the pitch at the largest and at the smallest distance. The latter are set in the scene.
    float MaxAngle = 60;
    float MinAngle = 45;
    float MaxAngleMinDis = 50;
    float MinAngleMinDis = 10;

    float SpeedHorizontal = 1; // degrees a pixel
    float SpeedVertical = 1;

    // A pitch close to its limits springs back when the finger is lifted.
    float SpringRangeWidth = 5;
    float BackTime = 0.1f; // seconds
    Engine::Ease BackEase = Engine::Ease::OutCubic;

    float cameraChangeTime = 1; // seconds of the flights back to the centre
    float angleX = 0;           // yaw
    float angleY = 0;           // pitch above the horizontal
    Node LookAt;

    bool IsOperating() const { return isDrag; } // the player is turning it

    // For the flight back after a girl was steered: enable the camera next.
    void SetInitPosition(float x, float y, float cameraChangetime, float dis);
    // Returns null, with an error, for an area without a camera.
    std::shared_ptr<NCafeCameraSetting> GetCameraSetting(NCafeAreaType Areatype) const;
    void ChangeBySetting(NCafeAreaType Areatype, bool changeAngle);
    void OnChangeCenter(NCafeAreaType Areatype, const Node& center, const Done& onFinish);
    void OnEnterEditor(NCafeAreaType area);
    void OnExitEditor(NCafeAreaType area);

    // Looks at something else, and comes back. Touches do nothing meanwhile.
    void EnterLookAtMode(const Node& center, float angley, float duration, float dis, const Done& onFinish);
    void ExitLookAtMode(const Done& onFinish);
    void TweenMove(const Node& center, float anglex, float angley, float duration, const Done& onFinish, float dis);

    void UpdateTransform(Engine::Vec3 center);
    void UpdateRoomWall(bool refresh) const; // fades the walls in front of the centre
    static Engine::Vec3 CalcPosition(Engine::Vec3 center, float dis, float anglex, float angley);
    void OnMouseUp();

    void Enabled() override;
    void Disabled() override;
    void Frame() override;

    DESCRIBE_CLASS(NCafeCamera, (Engine::Component)); // in the source

  private:
    struct PitchLimits {
        float min;
        float max;
    };

    struct Pinch {
        float distance; // of the camera when it began
        float spread;   // of the fingers, in pixels
    };

    PitchLimits Limits() const; // at the present distance
    bool Turn();                // with one finger; returns true if the camera has to move
    bool Zoom();                // with two
    void CheckSpring();
    void ZoomTo(float distance);

    bool IsMoving2pos = false; // a scripted flight
    bool isDrag = false;
    std::optional<int> lastFinger;
    std::optional<Engine::Vec2> lastMouse;
    Engine::Vec2 startMouse;
    std::optional<Pinch> lastDis;
    bool hasPinched = false; // the finger that stays doesn't turn the camera
    std::optional<float> springTarget;
    Engine::Tween editorTween;
    Engine::Tween flight; // to a new place; the latest ends those before
};

// Lets a path animation show the cafe before the orbiting camera takes over.
class NCafeCameraInit : public Engine::Component {
  public:
    // Angles that are held during the flight.
    bool LockX = false;
    bool LockY = false;
    bool LockZ = false;
    Engine::Vec3 LockRorateValue;

    void OnMoveCompelete(); // the path's end event

    void Started() override;
    void LateFrame() override;

    DESCRIBE(NCafeCameraInit, (Engine::Component), LockX, LockY, LockZ, LockRorateValue, OnMoveCompelete)
};

// A flight for developers, which scripts switch on instead of the orbiting camera.
class NCafeCameraTest : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> TargetPos;
    Engine::Ref<Engine::SceneObject> LookAtFrom;
    Engine::Ref<Engine::SceneObject> LookAtTo;
    float SpendTime = 1; // seconds
    Engine::Vec3 V;      // where it looks at present

    void Enabled() override;
    void Frame() override;

    DESCRIBE(NCafeCameraTest, (Engine::Component), TargetPos, LookAtFrom, LookAtTo, SpendTime, V)
};
} // namespace Game
