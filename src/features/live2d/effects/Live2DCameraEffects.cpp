/*
 * Switches two image effects of the UI camera on and off with the rows of a motion. The base class
 * calls End for the row that acted before and then Begin for the new one. The blur keeps its
 * effect and changes the size frame by frame, while the fake blur sets its values once in Begin.
 */
#include "features/live2d/effects/Live2DCameraEffects.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/render/ImageEffect.h"
#include "engine/time/Time.h"
#include "features/live2d/model/Live2DModel.h"
#include "game/effects/screen/FakeMotionBlur.h"
#include "game/ui/CanvasCamera.h"

using namespace Engine;

REGISTER(Game::Live2DEffectBase, Game::Live2DCameraBlur, Game::Live2DCameraFake)

namespace Game {
// Returns an image effect of the UI camera, added when missing; null without that camera.
template <class Effect>
static Ref<Effect> OnUiCamera() {
    const auto& camera = CanvasCamera::Camera();
    return camera ? camera->Object()->GetOrAdd<Effect>() : nullptr;
}

void Live2DCameraBlur::Begin(const Live2D::CameraBlur& row) {
    blurCom = OnUiCamera<BlurEffect>();
    ChangeTime = 0;
    if (!blurCom) return;
    blurCom->shader = Shader::Find("Hidden/FastBlur");
    blurCom->size = row.BeginBlurSize;
    blurCom->SetEnabled(true);
}

void Live2DCameraBlur::End(const Live2D::CameraBlur&) {
    if (const auto blur = std::exchange(blurCom, nullptr)) blur->SetEnabled(false);
}

void Live2DCameraBlur::Frame() {
    // A row with next to no AllChangeTime keeps BeginBlurSize throughout, which also avoids a
    // division by zero.
    if (!blurCom || !shown || shown->AllChangeTime < SmallestFloat) return;
    ChangeTime += Time::Delta();
    // From 2 to 6 in 0.5 seconds, the size is 4 after 0.25.
    blurCom->size = Lerp(shown->BeginBlurSize, shown->EndBlurSize, ChangeTime / shown->AllChangeTime);
}

void Live2DCameraFake::Begin(const Live2D::CameraFake& row) {
    const auto blur = OnUiCamera<FakeMotionBlur>();
    if (!blur) return;
    blur->sampleNum = row.SampleNum;
    blur->offset = row.Offset;
    blur->disScale = row.DisScale;
    blur->SetEnabled(true);
    const auto model = Object()->Get<Live2DModel>();
    const Vec3 place = model ? model->offsetCamera : Vec3();
    // Turns an offset from the middle into a share of a 1280 by 720 frame: x = 320 gives (0.5 + 1)
    // * 0.5 = 0.75, and no offset gives 0.5.
    blur->centerX = (place.x / 640 + 1) * 0.5f;
    blur->centerY = (place.y / 360 + 1) * 0.5f;
}

void Live2DCameraFake::End(const Live2D::CameraFake&) {
    if (const auto blur = OnUiCamera<FakeMotionBlur>()) blur->SetEnabled(false);
}
} // namespace Game
