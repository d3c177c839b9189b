/*
 * Draws Live2D models into textures and shows these as images on a canvas. Each slot has a camera
 * that sees one layer, a texture and an image; a model that takes a slot is moved to its layer, so
 * the cameras keep the models apart. Render takes or refreshes a slot, Remove gives it back, and a
 * slot without a model is free. When Open is false, Render puts the model on its ordinary layer
 * instead. Initialize must have made the shared instance before slots can be used; until then
 * lookups return null.
 */
#include "features/live2d/Live2DRTRenderer.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/model/Comics.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/touch/Live2DEvent.h"
#include "game/effects/GameQualityManager.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/layout/UIDepth.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
constexpr float WideScreen = 1920; // pixels

template <class Reader>
void Live2DRTRenderer::DescribeMembers(Reader& d) {
    using Self = Live2DRTRenderer;
    MEMBERS(Self, Slots, SlotLayer, ins, CartoonMode, Open, Initialize, Render, Remove, UpdateRenderTarget,
            VerticalRender, GetRenderTexture, GetRenderCamera, HideL2dTexture, ClearAlpha, ClearScanline, UpdateSlot,
            FreeSlot, FixCartoonSize)
    d.Member("SetL2dAlphaTween", &Self::SetL2dAlphaTween, Defaults(nullptr, nullptr));
    d.Member("SetTransImgAlphaTween", &Self::SetTransImgAlphaTween, Defaults(nullptr, nullptr));
    // A second name for GetRenderCamera.
    d.Member("GetModelCamera", &Self::GetRenderCamera);
    d.Member(
        "GetSlot", +[](const Girl& model) {
            const SlotInfo* slot = GetSlot(model);
            // Callers get a copy of the slot's data, so writing to its fields doesn't alter the
            // slot itself.
            return slot ? std::make_shared<SlotInfo>(*slot) : nullptr;
        });
}

REGISTER(Live2DRTRenderer, Live2DRTRenderer::SlotInfo)

void Live2DRTRenderer::Initialize() {
    // Repeated calls do nothing once the instance exists. If the prefab can't be made, ins stays
    // empty and a later call tries again.
    if (ins) return;
    const ObjectPtr object = Panels::Instantiate("Camera/L2dRenderer.prefab");
    if (!object) return;
    object->SetName("L2dRenderer");
    object->SetPosition({});
    if (const auto canvas = object->Get<Canvas>()) {
        canvas->SetMode(CanvasMode::Camera);
        canvas->SetCamera(CanvasCamera::Camera());
    }
    Scene::Survive(object);
    ins = object->Get<Live2DRTRenderer>();
}

void Live2DRTRenderer::Created() {
    for (std::size_t i = 0; i < Slots.size(); ++i) {
        const ObjectPtr& root = Slots[i];
        SlotInfo& slot = slotinfos.emplace_back();
        slot.Root = root;
        // The parts are looked up with inactive objects included, since a slot that isn't in use
        // is switched off.
        slot.Camera = root->Below<Engine::Camera>(Include::Inactive);
        slot.Image = root->Below<RawImage>(Include::Inactive);
        slot.Depth = root->Below<UIDepth>(Include::Inactive);
        slot.ImageRT = Panels::Part<UiRect>(root, "RawImage");
        slot.Layer = Engine::Layers::Number(i < SlotLayer.size() ? SlotLayer[i] : "");
        if (!slot.Camera || !slot.Image || slot.Layer < 0)
            throw Error("slot " + std::to_string(i) + " needs a camera, an image and a layer");
        // The mask has one bit for each layer: layer 10 gives 1 << 10 = 1024, so this camera sees
        // nothing but that layer.
        slot.Camera->layers = 1 << slot.Layer;
    }
}

void Live2DRTRenderer::SetLayer(const Girl& model, int layer) {
    const auto& object = model->Model()->Object();
    // Render may be called again and again for the same model, so the layer is written only when
    // it differs.
    if (object->Layer() != layer) Utils::setLayer(object, layer);
}

void Live2DRTRenderer::Render(const Girl& model) {
    if (!model || !model->Model()) return;
    // Without slots the model goes to the layer it asks for, or to UI if it has none. With slots
    // but no instance, nothing happens.
    if (!Open)
        SetLayer(model, model->layer.value_or(Game::Layers::UI));
    else if (ins)
        ins->UpdateSlot(model);
}

void Live2DRTRenderer::Remove(const Girl& model) {
    if (ins) ins->FreeSlot(model);
}

Live2DRTRenderer::SlotInfo* Live2DRTRenderer::FindSlot(const Girl& model) {
    // Free slots hold a null model, so a search for null finds the first free one. The pointer
    // refers into slotinfos and stays good because slots are added in Created alone.
    const auto found = std::ranges::find(slotinfos, model, &SlotInfo::Model);
    return found == slotinfos.end() ? nullptr : &*found;
}

Live2DRTRenderer::SlotInfo* Live2DRTRenderer::GetSlot(const Girl& model) {
    return ins && model ? ins->FindSlot(model) : nullptr;
}

// Comics have images of a fixed size in the centre; all others cover the canvas.
void Live2DRTRenderer::LayOut(UiRect& image) {
    // With both anchors in the centre, the size is the full size of the image. With anchors at 0
    // and 1 the image is stretched with its parent, and a size of zero means no margin.
    image.SetAnchorMin(CartoonMode ? Vec2{0.5f, 0.5f} : Vec2{});
    image.SetAnchorMax(CartoonMode ? Vec2{0.5f, 0.5f} : Vec2{1, 1});
    image.SetAnchoredPosition({});
    image.SetSize(CartoonMode ? Utils::CartoonStandardScreen() : Vec2{});
}

void Live2DRTRenderer::UpdateSlot(const Girl& model) {
    if (!model || !model->Model()) return;
    // A model keeps the slot it has, which makes repeated calls a refresh; a new one takes the
    // first free slot. With none free, an error is logged and the model stays as it was.
    SlotInfo* slot = FindSlot(model);
    const bool isNew = !slot;
    if (isNew) slot = FindSlot(nullptr);
    if (!slot) {
        Logger::Error("Live2DRTRenderer: only 3 L2D can be render at most.");
        return;
    }

    UpdateRenderTexture(*slot);
    // The depth is marked for an update only when the order has changed, which spares the work on
    // an ordinary refresh.
    if (slot->Depth && slot->Depth->order != model->orderInLayer()) {
        slot->Depth->order = model->orderInLayer();
        slot->Depth->NeedUpdate = true;
    }
    SetLayer(model, slot->Layer);
    LayOut(*slot->ImageRT);
    model->renderCamera = slot->Camera;
    slot->Camera->Object()->SetPosition({}); // in front of the models, wherever the canvas stands
    slot->Camera->SetEnabled(true);
    slot->Image->SetTexture(slot->Texture);
    slot->Image->SetEnabled(!model->live2dCard);       // a card shows the texture itself
    // Done for a new model only: on a refresh it would undo HideL2dTexture for the model that is
    // hidden on purpose.
    if (isNew) slot->Image->Object()->SetActive(true); // an earlier model may have hidden it
    Color color = model->color();
    // The alpha comes from the opacity, not from the colour, and replaces what the image had. A
    // Render during a fade therefore overwrites the alpha until the next step.
    color.a = model->opacity();
    slot->Image->SetColor(color);
    slot->Model = model;
    slot->Root->SetActive(true);
}

void Live2DRTRenderer::FreeSlot(const Girl& model) {
    // The test for null matters: FindSlot(nullptr) would return a free slot, and the model is used
    // below.
    SlotInfo* slot = model ? FindSlot(model) : nullptr;
    if (!slot) return;
    model->renderCamera = nullptr;
    slot->Model = nullptr;
    DropTexture(*slot); // before the camera ends, which would paint into it once more
    slot->Camera->SetEnabled(false);
    slot->Image->SetEnabled(false);
    slot->Image->SetTexture(nullptr);
    slot->ImageRT->Object()->SetLocalRotation(Rotation::Identity); // it may have been mirrored
    slot->Root->SetActive(false);
}

// On low quality, 1920 by 1080 becomes 1440 by 810.
Vec2 Live2DRTRenderer::FixCartoonSize(Vec2 size) { return GameQualityManager::IsLowQuality() ? size * 0.75f : size; }

Vec2 Live2DRTRenderer::TextureSize() {
    const Vec2 screen = Screen::Size();
    // The cases go by rank: vertical mode first, then cartoon mode, then a playing comic. In
    // vertical mode a screen 1920 wide gets the fixed size, while one of 2560 falls through to the
    // cases below.
    if (Live2DEvent::VerticalScreenMode && screen.x <= WideScreen) return Utils::CommonStandardScreenHight();
    if (CartoonMode) {
        // A width of 1280 counts as small and 1281 doesn't, unless the quality is low.
        const bool isSmall = screen.x < 1281 || GameQualityManager::IsLowQuality();
        return isSmall ? Utils::CartoonStandardScreen() : Utils::CartoonStandardScreenHight();
    }
    return Comics::IsPlaying() ? FixCartoonSize(screen) : screen;
}

void Live2DRTRenderer::MakeTexture(SlotInfo& slot, Vec2 size, TextureFormat format) {
    const int width = Cut(size.x);
    const int height = Cut(size.y);
    slot.Texture = new Engine::RenderTexture(width, height, /*depthBits=*/0, format, /*samples=*/1,
                                             Text::Format("live2d rt {0}*{1}", width, height));
    slot.Texture->Create();
    // Ties only the camera to the new texture. The image still has to be given it, which each
    // caller does after this.
    slot.Camera->target = slot.Texture;
}

void Live2DRTRenderer::DropTexture(SlotInfo& slot) {
    // The camera lets go first, so that it never points to a destroyed texture. The image isn't
    // touched here: callers must give it a new texture or null.
    slot.Camera->target = nullptr;
    if (slot.Texture) Scene::DestroyNow(slot.Texture);
    slot.Texture = nullptr;
}

void Live2DRTRenderer::UpdateRenderTexture(SlotInfo& slot) {
    // An existing texture is kept whatever its size, so a change of screen or mode has no effect
    // until UpdateRenderTarget drops the old one.
    if (slot.Texture) return;
    slot.Size = TextureSize();
    MakeTexture(slot, slot.Size, Live2DMgr::renderTextureFormat());
}

void Live2DRTRenderer::UpdateRenderTarget(const Girl& model) {
    SlotInfo* slot = GetSlot(model);
    if (!slot) return;
    DropTexture(*slot);
    ins->UpdateRenderTexture(*slot);
    slot->Image->SetTexture(slot->Texture);
}

void Live2DRTRenderer::VerticalRender(const Girl& model) {
    SlotInfo* slot = GetSlot(model);
    if (!slot) return;
    DropTexture(*slot);
    // Width and height are swapped: a screen of 1920 by 1080 gets a texture of 1080 by 1920. It
    // stays through later Render calls, until UpdateRenderTarget or the freeing of the slot ends
    // it.
    MakeTexture(*slot, {Screen::Size().y, Screen::Size().x}, TextureFormat::Argb32);
    slot->Image->SetTexture(slot->Texture);
}

Live2DRTRenderer::TexturePtr Live2DRTRenderer::GetRenderTexture(const Girl& model) {
    const SlotInfo* slot = GetSlot(model);
    return slot ? slot->Texture : nullptr;
}

Live2DRTRenderer::CameraPtr Live2DRTRenderer::GetRenderCamera(const Girl& model) {
    const SlotInfo* slot = GetSlot(model);
    return slot ? slot->Camera : nullptr;
}

void Live2DRTRenderer::HideL2dTexture(const Girl& model) {
    if (const SlotInfo* slot = GetSlot(model)) slot->Image->Object()->SetActive(false);
}

// Runs a value from one end to the other and hands it over at each step.
static void Fade(float time, float from, float to, int ease, const Callback<void(float)>& set,
                 const Callback<void()>& pEnd) {
    // Sets the exact end value before pEnd runs, so the callback finds the fade complete.
    const auto finish = [=] {
        set(to);
        pEnd();
    };
    Tween::Run(from, to, time, set).Ease(std::to_string(ease)).OnComplete(finish);
}

void Live2DRTRenderer::SetL2dAlphaTween(const Girl& model, float time, float BeginValue, float EndValue, int ease,
                                        const Action& pEnd, const Action& pBegin) {
    if (!model || !model->Model()) return;
    // A fade needs a slot even if models are otherwise drawn without one, so Open is true just for
    // this Render and then gets its old value back.
    const bool wasOpen = std::exchange(Open, true);
    Render(model);
    Open = wasOpen;
    // No slot also means that the instance may be missing. pEnd is still called, so whoever waits
    // for the fade can go on, but pBegin isn't.
    if (!GetSlot(model)) { // all are taken
        pEnd();
        return;
    }

    const auto set = [=](float alpha) {
        // Runs at every step and once more at the end, not just at the start. The slot is looked
        // up each time, as it may have been freed since the last step.
        pBegin();
        if (const SlotInfo* slot = GetSlot(model)) Panels::SetAlpha(*slot->Image, alpha);
    };
    const auto finish = [=] {
        pEnd();
        // The fade gives up the slot even if the model had it before. The model then returns to
        // its ordinary layer, because no slot camera shows it any more; its Model is tested again,
        // as it may be gone by now.
        Remove(model);
        if (model->Model()) SetLayer(model, model->layer.value_or(Game::Layers::UI));
    };
    Fade(time, BeginValue, EndValue, ease, set, finish);
}

void Live2DRTRenderer::SetTransImgAlphaTween(const ObjectPtr& trans, float time, float BeginValue, float EndValue,
                                             int ease, const Action& pEnd, const Action& pBegin) {
    if (!trans) return;
    // The images are collected once, at the start: those added later don't fade, and those
    // destroyed meanwhile are skipped. If the object is null, neither callback is called.
    const auto images = trans->AllBelow<RawImage>();
    const auto set = [=](float alpha) {
        for (const auto& image : images)
            if (image) Panels::SetAlpha(*image, alpha);
        pBegin();
    };
    Fade(time, BeginValue, EndValue, ease, set, pEnd);
}

void Live2DRTRenderer::ClearAlpha() {
    if (!ins) return;
    // Goes through free slots as well. For a slot in use it lasts until the next Render, which
    // writes the model's opacity again.
    for (const SlotInfo& slot : ins->slotinfos) Panels::SetAlpha(*slot.Image, 1);
}

void Live2DRTRenderer::ClearScanline() {
    if (!ins) return;
    // The component is looked up by name on each slot's camera, and slots without it are passed
    // over.
    for (const SlotInfo& slot : ins->slotinfos)
        if (const auto lines = slot.Camera->Object()->Get("Game.Cartoon.CartoonScanline")) Scene::Destroy(lines);
}
} // namespace Game
