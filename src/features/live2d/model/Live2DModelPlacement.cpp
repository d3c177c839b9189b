/*
 * Works out where on the screen she stands and how large, and resets or relays a few related
 * settings. A screen's place comes from the configuration through TakePlace into offsetCamera,
 * measured from the centre of a 1280 by 720 frame, and UpdatePosition turns it into a local
 * position. lastOffsetCamera remembers the offset placed last; clearing it forces the next
 * UpdatePosition to place her again.
 */
#include "engine/live2d/Live2DControllers.h"
#include "engine/live2d/Live2DRendering.h"
#include "engine/render/Screen.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"
#include "features/live2d/Live2DRTRenderer.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/effects/UILive2DEffect.h"
#include "features/live2d/model/Comics.h"
#include "features/live2d/model/Live2DAnimation.h"
#include "features/live2d/model/Live2DLookAt.h"
#include "features/live2d/model/Live2DModel.h"
#include "game/ui/CanvasCamera.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
namespace {
constexpr Vec3 designCenter{640, 360, 0}; // of the 1280 by 720 frame
constexpr float standardAspect = 1.7777778f;
constexpr int effectsAbove = 6; // sorting orders

bool IsNarrow() { return Utils::GetScreenRateType() == EScreenType::Type4_3; }

// Returns the pixel of an offset from the centre of the 1280 by 720 frame.
Vec2 PixelOf(Vec3 offset) { return Utils::GetLocalScreenPosition((offset + designCenter).XY()); }
} // namespace

void Live2DModel::UpdatePosition() {
    Object()->SetLocalScale(Vec3::One * scale);
    // In comics the offset is only scaled, with no camera involved, and is set on each call.
    if (Comics::IsPlaying()) {
        Object()->SetLocalPosition({offsetCamera.x * scale, offsetCamera.y * scale, scale});
    } else {
        const auto& camera = CanvasCamera::Camera();
        // Without a camera lastOffsetCamera stays as it was, so a later call tries again.
        if (lastOffsetCamera == offsetCamera || !camera) return;
        const Vec2 pixel = PixelOf(offsetCamera);
        const Vec3 place = camera->ScreenToWorld({pixel.x, pixel.y, 0});
        Object()->SetLocalPosition({place.x, place.y, scale});
    }
    lastOffsetCamera = offsetCamera;
}

void Live2DModel::SetScale(float _scale) {
    if (scale == _scale) return;
    scale = _scale;
    UpdatePosition();
}

void Live2DModel::SetOffsetType(const std::string& screen) {
    offsetUI = screen;
    customPos = false;
    ReloadUIPos();
}

// Takes over the place for a screen. On narrow ones she stands a little lower, in the main menu also to the right.
void Live2DModel::TakePlace(const std::string& screen) {
    offsetInfo = Live2DConfig::GetUIPos(girl, suit, screen);
    offsetCamera = offsetInfo->offset;
    // An authored 100, 50 becomes 128, 13.5 in the main menu and 100, 13.5 elsewhere.
    if (!IsNarrow()) return;
    if (screen == "ui_main") offsetCamera.x += 28;
    offsetCamera.y -= 36.5f;
}

// A custom position keeps its offset and scale; only the remembered offset is dropped.
void Live2DModel::ReloadUIPos() {
    lastOffsetCamera.reset();
    if (customPos) return;
    TakePlace(offsetUI);
    scale = offsetInfo->scale * (!Comics::IsPlaying() && IsNarrow() ? 0.9f : 1);

    // These modes take the authored scale without the narrow factor.
    if (IsModifyUI >= 1) {
        scale = offsetInfo->scale;
        const Vec3 authored = offsetInfo->offset;
        if (IsModifyUI == 3) {
            // Only screens wider than the standard lower her: an aspect a quarter above it gives
            // 0.25 and moves her down by 160.
            const float widerBy = Screen::Size().x / Screen::Size().y / standardAspect - 1;
            offsetCamera.y = authored.y - (widerBy > 0 ? widerBy * 640 : 0);
            offsetCamera.z = authored.z;
        } else {
            offsetCamera = authored;
        }
    }
    UpdatePosition();
}

// Sets offsetInfo and offsetCamera to that screen's place as well, through TakePlace. Without a
// rect or a camera the result is zero.
Vec3 Live2DModel::GetOffsetTypePos(const std::string& screen, const Ref<UiRect>& rect) {
    TakePlace(screen);
    const auto& camera = CanvasCamera::Camera();
    Vec2 local;
    if (rect && camera) rect->ScreenToLocal(PixelOf(offsetCamera), camera, local);
    return {local.x, local.y, 0};
}

// Tweens offsetCamera alone; she moves when UpdatePosition next runs. onFinished is left out if
// the interface is gone by then.
Tween Live2DModel::MoveTo(Vec3 to, float duration, const Callback<void(Live2DInterface::Ptr)>& onFinished) {
    const auto finish = [this, onFinished] {
        if (const auto facade = Interface.lock()) onFinished(facade);
    };
    return Tween::To(Callback<Vec3()>(this, [this] { return offsetCamera; }),
                     Callback<void(Vec3)>(this, [this](Vec3 value) { offsetCamera = value; }), to, duration)
        .For(Self())
        .OnComplete({this, finish});
}

void Live2DModel::Init() {
    SetVoice({});
    scale = 9.5f;
    offsetCamera = {};
    canTouchHead = onlyTouchHead = forceLookAt = customPos = disableLoop = false;
    isTouchable = true;
    MirrorTransition(false);
    // The scale and offset above are set without placing her, so the next UpdatePosition must not
    // take them for unchanged.
    lastOffsetCamera.reset();
    if (l2dLookAt) l2dLookAt->SetLookPos(std::nullopt);
    idle.Start({});
    if (standMotion) Play(standMotion->motion, 0.3f);
}

void Live2DModel::SetActive(bool active) { Object()->SetActive(active); }

void Live2DModel::SetOrderInLayer(int n) {
    if (renderController)
        renderController->sortingOrder = n;
    else if (live2dAnimaton)
        live2dAnimaton->SetOrder(n);
    // Keeps effects in front of her: order 10 puts them at 16.
    UILive2DEffect::SetLayer(n + effectsAbove);
    _layer = n;
}

void Live2DModel::MirrorTransition(bool isInMirror) {
    const auto* slot = Live2DRTRenderer::GetSlot(Interface.lock());
    // Turns the image that shows her, not the model itself.
    if (slot && slot->Image) slot->Image->Object()->SetLocalAngles({0, isInMirror ? 180.0f : 0, 0});
}

Ref<Camera> Live2DModel::renderCamera() const {
    const auto facade = Interface.lock();
    return facade && facade->renderCamera ? facade->renderCamera : CanvasCamera::Camera();
}

// Without live2dAnimaton every socket is at her own position.
Vec3 Live2DModel::GetSocketPosition(const std::string& socket) const {
    return live2dAnimaton ? live2dAnimaton->GetSocketPosition(socket) : Object()->Position();
}

void Live2DModel::Reset() {
    if (lookController) lookController->SetTarget(std::nullopt, scale);
}
} // namespace Game
