/*
 * Swaps the material or colour of an object's graphics and puts the earlier ones back when the
 * effect is disabled. `UpdateImmediately` asks Frame to assign anew: enabling sets it and runs
 * Frame at once, and Frame clears it again. Each assignment restores first, so that the swap
 * records the originals and not the effect's own values. The grey factor and mask rectangle need
 * no assignment, as they go into the material copies in each frame.
 */
#include "game/ui/widgets/materials/SubtreeEffects.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

REGISTER(Game::UIGreyEffect, Game::UIColorEffect, UISpriteMaskAlpha)

using namespace Engine;

static const ValueName GrayFactorName = "_GrayFactor";
static const ValueName MaskRectName = "_MaskRect";

static bool IsListed(const std::vector<Ref<SceneObject>>& list, const Ref<SceneObject>& object) {
    return std::ranges::find(list, object) != list.end();
}

namespace Game {
void UIGreyEffect::Enabled() {
    UpdateImmediately = true;
    Frame();
}

void UIGreyEffect::Frame() {
    // Without a `Mat` the flag stays set, so the graphics are assigned in the first frame that has
    // one.
    if (!material && !material.CopyOf(Mat)) return;
    material->SetFloat(GrayFactorName, GreyFactor);
    if (!std::exchange(UpdateImmediately, false)) return;

    ResetMaterial();
    for (const Ref<Graphic>& graphic : GraphicsOf<Image, UiText>(*Object(), IncludeChildren))
        if (!IsListed(GreyException, graphic->Object())) oldMaterial.Set(graphic, material.Get());
}

void UIColorEffect::Enabled() {
    // Disabling restored the colours while `_oldColor` may still equal `_Color`, so without the
    // flag the tint would not come back.
    UpdateImmediately = true;
    Frame();
}

void UIColorEffect::Frame() {
    if (_Color == _oldColor && !UpdateImmediately) return;
    _oldColor = _Color;
    UpdateImmediately = false;

    ResetColor();
    for (const Ref<Graphic>& graphic : GraphicsOf<Image, UiText>(*Object(), IncludeChildren))
        if (!IsListed(ColorException, graphic->Object())) oldColor.Set(graphic, _Color);
}
} // namespace Game

void UISpriteMaskAlpha::AddGray(const Ref<SceneObject>& object) {
    if (!object) return;
    if (!IsListed(GreyException, object)) GreyException.push_back(object);
    UpdateImmediately = true;
}

void UISpriteMaskAlpha::RemoveGray(const Ref<SceneObject>& object) {
    if (!object) return;
    std::erase(GreyException, object);
    UpdateImmediately = true;
}

Vec4 UISpriteMaskAlpha::CalcMaskRect() const {
    if (!MaskRect || !Canvas::Of(Object())) return {0, 0, 1, 1};

    const Ref<Camera> camera = Game::Panels::CameraOf(Object());
    const Vec3 position = MaskRect->Object()->Position();
    const Vec2 pivot = (camera ? camera->WorldToScreen(position) : position).XY();
    const Vec2 units = Game::Utils::GetScreenSize();
    // Turns layout units into pixels. On a 1920 by 1080 screen of 960 by 540 units, a 200 by 100
    // rectangle becomes 400 by 200 pixels; with a central pivot at (960, 540) its corner is (760,
    // 440).
    const Vec2 size = MaskRect->LaidOutSize() * Vec2{Screen::Size().x / units.x, Screen::Size().y / units.y};
    const Vec2 corner = pivot - size * MaskRect->Pivot();
    return {corner.x, corner.y, size.x, size.y};
}

void UISpriteMaskAlpha::Enabled() {
    UpdateImmediately = true;
    Frame();
}

void UISpriteMaskAlpha::Frame() {
    if (!material && !MakeMaterials()) return;

    const Vec4 maskRect = CalcMaskRect();
    // Both copies are written in each frame, so the mask follows a rectangle that moves.
    for (const auto* copy : {&material, &otherMat}) {
        (*copy)->SetFloat(GrayFactorName, GreyFactor);
        (*copy)->SetVector(MaskRectName, maskRect);
    }
    if (std::exchange(UpdateImmediately, false)) AssignMaterials();
}

bool UISpriteMaskAlpha::MakeMaterials() {
    if (!material.CopyOf(Mat)) return false;
    if (texMask) material->SetTexture("_MaskTex", texMask);
    // Copied from the first copy after its texture was set, so that both have it.
    otherMat.CopyOf(material.Get());
    return true;
}

void UISpriteMaskAlpha::AssignMaterials() {
    ResetMaterial();
    // `UseGrey` is read only here, so a change to it shows once `UpdateImmediately` is set.
    material->SetFloat("_UseGray", UseGrey ? 1 : 0);
    otherMat->SetFloat("_UseGray", UseGrey ? 0 : 1);
    for (const Ref<Graphic>& graphic : Game::GraphicsOf<Image, RawImage, UiText>(*Object(), IncludeChildren))
        oldMaterial.Set(graphic, IsListed(GreyException, graphic->Object()) ? otherMat.Get() : material.Get());
}
