/*
 * Runs a camera's picture through one material, and changes floats of that material at once or
 * over time. Frame keeps the material ready for Apply, and the setters below do nothing until it
 * exists.
 */
#include "game/effects/screen/CameraInverseRender.h"
#include "engine/reflect/Register.h"
#include "engine/render/Drawing.h"
#include "engine/tween/Tween.h"

REGISTER(CameraMaterialRender, CameraInverseRender, CameraLightenRender)

using namespace Engine;

void CameraMaterialRender::Frame() {
    // The flag is cleared as it is read, so one request causes one reload.
    if (std::exchange(updateMat, false))
        mat.Load(matPath);
    else
        mat.LoadOnce(matPath);
}

void CameraMaterialRender::Apply(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target) {
    Drawing::Blit(picture, target, mat.Get());
}

void CameraInverseRender::DoGradual(const std::string& paramName, float from, float to, float duration, float ease) {
    // `mat` is looked up at each step, so a tween that is still running after a reload writes to
    // the new material.
    const Callback<void(float)> write(this, [this, name = ValueName(paramName)](float value) {
        if (mat) mat->SetFloat(name, value);
    });
    Tween::To([from] { return from; }, write, to, duration).Ease(static_cast<Ease>(Cut(ease)));
}

void CameraLightenRender::SetLightenFactor(float f) {
    if (mat) mat->SetFloat("_Lighten", f);
}

float CameraLightenRender::GetLightenFactor() const { return mat ? mat->GetFloat("_Lighten") : 0; }
