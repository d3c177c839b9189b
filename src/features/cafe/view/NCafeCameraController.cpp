/*
 * Finds the main camera and the components on its object when the cafe is entered, and passes
 * requests on to them. OnEnter must run before the other calls have an effect, and OnLeave drops
 * the references again. Changing the area also goes through here: the centre is looked up by name
 * and handed to the orbiting camera, which then reports back.
 */
#include "features/cafe/view/NCafeCameraController.h"
#include "engine/reflect/Register.h"
#include "features/cafe/control/NCafeGirlCamera.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "game/effects/screen/CameraRealtimeReflection.h"
#include "game/effects/screen/SecondViews.h"

using namespace Engine;

namespace Game {
REGISTER(NCafeCameraController)

void NCafeCameraController::OnEnter() {
    // Clears the references first, so none from an earlier visit remain if there is no main camera
    // now.
    OnLeave();
    MainCamera = Camera::Main();
    if (!MainCamera) return;
    const auto object = MainCamera->Object();
    CafeCamera = object->Get<NCafeCamera>();
    CafeGirlCamera = object->Get<NCafeGirlCamera>();
    cafeCameraTest = object->Get<NCafeCameraTest>();
    // Taken while the camera still draws its normal layers; EnableMainCamera restores this value.
    oldCameraMask = MainCamera->layers;
}

void NCafeCameraController::OnLeave() {
    MainCamera = nullptr;
    CafeCamera = nullptr;
    CafeGirlCamera = nullptr;
    cafeCameraTest = nullptr;
}

NCafeCameraController::Node NCafeCameraController::GetCameraCenter(NCafeAreaType areaType) const {
    const auto center = [](const char* name) { return NCafeManager::Settings->ScenePoint(name, /*flag=*/0); };
    switch (areaType) {
    case NCafeAreaType::Outdoor:
        return center("WaijingCenter");
    case NCafeAreaType::Dorm:
        return center("DormCenter");
    case NCafeAreaType::Rest:
        return center("RestCenter");
    // The cafe itself and areas without a case of their own share this centre.
    default:
        return center("CafeCenter");
    }
}

void NCafeCameraController::ChangeCameraPos(NCafeAreaType area) {
    // The callback runs after the camera has moved and before its walls are updated. It is skipped
    // if the area has no centre.
    if (CafeCamera)
        CafeCamera->OnChangeCenter(area, GetCameraCenter(area), [] { NCafeManager::Scene->UpdateAreaShow(); });
}

void NCafeCameraController::MainCameraReflection(NCafeAreaType area) {
    if (!MainCamera) return;
    // Looked up at the first use and kept for later calls.
    if (!reflection) reflection = MainCamera->Object()->Get<CameraRealtimeReflection>();
    if (reflection) reflection->SetsurfaceOffset(area);
}

void NCafeCameraController::EnableMainCameraOutLine(bool isShow) {
    if (!MainCamera) return;
    if (!outline) outline = MainCamera->Object()->Get<OutlineRendererTexture>();
    if (outline) outline->SetUseOutline(isShow);
}

void NCafeCameraController::EnableMainCamera(bool enable) {
    if (!MainCamera) return;
    // An empty mask stops the drawing but leaves the camera and the other components on its object
    // running.
    MainCamera->layers = enable ? oldCameraMask : 0;
    if (reflection) reflection->SetEnabled(enable);
}

void NCafeCameraController::EnterLookAtMode(const Node& obj, float angley, float duration, float dis,
                                            const Done& onFinish) {
    if (CafeCamera) CafeCamera->EnterLookAtMode(obj, angley, duration, dis, onFinish);
}

void NCafeCameraController::ExitLookAtMode(const Done& onFinish) {
    if (CafeCamera) CafeCamera->ExitLookAtMode(onFinish);
}

// Both components move the same object, so one is switched off whenever the other is switched on.
void NCafeCameraController::Test(bool show) {
    if (CafeCamera) CafeCamera->SetEnabled(!show);
    if (cafeCameraTest) cafeCameraTest->SetEnabled(show);
}

void NCafeCameraController::UpdateRoomWall(bool refresh) const {
    if (CafeCamera) CafeCamera->UpdateRoomWall(refresh);
}

void NCafeCameraController::OnEnterEditor(NCafeAreaType area) const {
    if (CafeCamera) CafeCamera->OnEnterEditor(area);
}

void NCafeCameraController::OnExitEditor(NCafeAreaType area) const {
    if (CafeCamera) CafeCamera->OnExitEditor(area);
}
} // namespace Game
