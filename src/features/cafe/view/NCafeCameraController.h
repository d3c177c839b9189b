#pragma once
#include "engine/render/Camera.h"
#include "features/cafe/frame/NCafeController.h"
#include "features/cafe/view/NCafeCamera.h"

class CameraRealtimeReflection;
class NCafeGirlCamera;
class OutlineRendererTexture;

namespace Game {
// The cafe's main camera, and the modes that sit on its object. Without one, nothing here does anything.
class NCafeCameraController : public NCafeController {
  public:
    using Node = Engine::Ref<Engine::SceneObject>;
    using Done = Engine::Callback<void()>;

    Engine::Ref<NCafeCamera> CafeCamera;         // circles the shown area
    Engine::Ref<NCafeGirlCamera> CafeGirlCamera; // follows a steered girl
    Engine::Ref<NCafeCameraTest> cafeCameraTest;
    Engine::Ref<Engine::Camera> MainCamera;

    void OnEnter() override;
    void OnLeave() override;

    Node GetCameraCenter(NCafeAreaType areaType) const; // of an area; null if the scene has none
    void ChangeCameraPos(NCafeAreaType area);
    void MainCameraReflection(NCafeAreaType area);
    void EnableMainCameraOutLine(bool isShow);
    void EnableMainCamera(bool enable); // switched off, it draws nothing
    void EnterLookAtMode(const Node& obj, float angley, float duration, float dis, const Done& onFinish);
    void ExitLookAtMode(const Done& onFinish);
    void Test(bool show); // the developers' flight

    // Of the orbiting camera.
    void UpdateRoomWall(bool refresh) const;
    void OnEnterEditor(NCafeAreaType area) const;
    void OnExitEditor(NCafeAreaType area) const;

    DESCRIBE(NCafeCameraController, (NCafeController), CafeCamera, CafeGirlCamera, cafeCameraTest, MainCamera,
             GetCameraCenter, ChangeCameraPos, MainCameraReflection, EnableMainCameraOutLine, EnableMainCamera,
             EnterLookAtMode, ExitLookAtMode, Test)

  private:
    Engine::Ref<OutlineRendererTexture> outline;
    Engine::Ref<CameraRealtimeReflection> reflection;
    int oldCameraMask = 0; // the layers that it draws
};
} // namespace Game
