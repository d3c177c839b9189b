/*
 * Lays particle effects over the models in one canvas and keeps them in place from frame to frame.
 * The static Show makes the single instance when needed and passes the request to ShowModelEffect,
 * which pairs a particle object from AssetCache with a holder from the pool and records both in
 * effs. LateFrame moves the recorded holders after their models. HideModel marks entries as
 * leaving, and Free takes them out of effs and gives both objects back, at once or after the
 * holder has shrunk.
 */
#include "features/live2d/effects/UILive2DEffect.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/live2d/Live2DBody.h"
#include "engine/reflect/Register.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/UiText.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/model/Comics.h"
#include "features/live2d/model/Live2DAnimation.h"
#include "features/live2d/model/Live2DModel.h"
#include "game/assets/AssetCache.h"
#include "game/assets/Pool.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::UILive2DEffect)

namespace Game {
void UILive2DEffect::ShowEffect(const std::shared_ptr<Live2DInterface>& model, int id) {
    ShowTextEffect(model, id, "", /*destroy=*/true);
}

void UILive2DEffect::ShowTextEffect(const std::shared_ptr<Live2DInterface>& model, int id, const std::string& text,
                                    bool) {
    // A missing model or an id without a record shows nothing.
    const Effect record = model && model->Model() ? Live2DConfig::GetEffets(id) : nullptr;
    if (record) Show(model->Model(), record, text, /*destroy=*/true);
}

void UILive2DEffect::Show(const ModelPtr& model, const Effect& record, const std::string& text, bool destroy) {
    if (!model || !record) return;
    if (!Ins) {
        const ObjectPtr object = Panels::Instantiate("UI/UI_Live2DEffect.prefab");
        // Ins stays null when the prefab can't be made, so the next effect tries again.
        if (!object) return;
        object->SetName("UI_Live2DEffect");
        object->SetParent(CanvasCamera::Root());
        Ins = object->GetOrAdd<UILive2DEffect>();
    }
    Ins->Object()->SetActive(true);
    Ins->ShowModelEffect(model, record, text, destroy);
}

// The null record stands for all effects of the girl in that suit.
void UILive2DEffect::Hide(const ModelPtr& model) {
    if (Ins && model) Ins->HideModel(*model, nullptr);
}

void UILive2DEffect::Hide(const ModelPtr& model, const Effect& record) {
    // A null record is turned away here, since HideModel would take it as a wish to hide them all.
    if (Ins && model && record) Ins->HideModel(*model, record.get());
}

void UILive2DEffect::SetLayer(int n) {
    // Kept in a static, so a value that is set before the first effect still reaches the canvas in
    // Created.
    layer = n;
    if (Ins && Ins->canvas) Ins->canvas->sortingOrder = n;
}

void UILive2DEffect::Created() {
    Ins = this;
    root = Panels::Part<UiRect>(Object(), "Root");
    canvas = Object()->Get<Canvas>();
    canvas->SetMode(CanvasMode::Camera);
    canvas->SetCamera(CanvasCamera::Camera());
    canvas->sortingOrder = layer;
    pool = Pool::Create("live2d_effect", Panels::Part(Object(), "Root/Item"));
}

void UILive2DEffect::Destroyed() {
    // Ins may name another instance by now, which must stay registered.
    if (Ins == Ref(this)) Ins = nullptr;
    // textRenderer is static and isn't put under this object, so it is destroyed by hand, and
    // nulled so that WriteText makes a new one.
    if (textRenderer) Scene::Destroy(std::exchange(textRenderer, nullptr));
    AssetCache::Destroy();
}

// Records are compared by Id, not by address; a null record fits each effect of the girl and suit.
bool UILive2DEffect::Info::IsOf(const Live2DModel& other, const Live2D::Effets* record) const {
    return girlId == other.girl && suitId == other.suit && (!record || effect->Id == record->Id);
}

void UILive2DEffect::WriteText(const std::string& text) {
    // Effects without a text leave the shared label alone, so they don't wipe a text that is still
    // on show.
    if (text.empty()) return;
    if (!textRenderer) textRenderer = Panels::Instantiate("Particle/other/G4_UI/ui_girl/TextTexture.prefab");
    const ObjectPtr label = textRenderer ? textRenderer->Child("Canvas/Text") : nullptr;
    if (const auto shown = label ? label->Get<UiText>() : nullptr) shown->SetText(text);
}

void UILive2DEffect::ShowModelEffect(const ModelPtr& model, const Effect& record, const std::string& text,
                                     bool destroy) {
    // Mood effects are known by their path and are left out while a comic plays.
    const bool isMood = record->Path.find("e_ui_add_mood") != std::string::npos;
    if (record->Path.empty() || (isMood && Comics::IsPlaying())) return;

    // One without an end is shown once; it then plays anew.
    const auto shown = std::ranges::find_if(
        effs, [&](const Info& info) { return !info.isLeaving && info.IsOf(*model, record.get()); });
    if (record->EndTime < 0 && shown != effs.end() && shown->item) {
        shown->item->Object()->SetActive(false);
        shown->item->Object()->SetActive(true);
        return;
    }

    const ObjectPtr instance = AssetCache::Alloc(record->Path, AssetType::Effect);
    if (!instance) return;
    WriteText(text);

    const ObjectPtr item = pool->Spawn();
    // This refers into effs, so nothing may add to or erase from the vector until the last use of
    // info below.
    Info& info =
        effs.emplace_back(Info{.girlId = model->girl, .suitId = model->suit, .model = model, .effect = record});
    info.instance = instance;
    info.item = item->GetOrAdd<UiRect>();
    // With destroy, the timer below has already waited DisappearTime, so HideModel then frees the
    // effect without shrinking it.
    info.disappear = destroy ? 0 : record->DisappearTime;
    instance->SetParent(item);
    instance->SetLocalPosition({});
    instance->SetLocalRotation(Rotation::Identity);
    const Vec3 ownScale = record->ResetScale > 0 ? Vec3::One : instance->LocalScale();
    instance->SetLocalScale(ownScale * Lua::Call<float>("GirlCommon.SetModelEffScale", model));
    const float aspect = Screen::Size().x / Screen::Size().y;
    // Scales against the 16:9 shape: a 4:3 screen gives 1.78 / 1.33, about 1.33, and a 2:1 screen
    // about 0.89. A screen without a usable size counts as 1.
    item->SetLocalScale(Vec3::One * (aspect > 0 ? 16.0f / 9 / aspect : 1));
    item->SetLocalRotation(Rotation::Identity);
    // The anchor has to be known before the first Follow. That call places the holder now, as one
    // from the pool may still lie where its last effect was.
    FindAnchor(info);
    Follow(info);
    if (instance->Layer() != Game::Layers::UI) Utils::setLayer(instance, Game::Layers::UI);
    UpdateLayer(instance, layer + record->Layer);

    if (!destroy) return;
    // Holds model and record rather than info, whose place in the vector may have changed when the
    // timer fires.
    const auto hide = [model, record] { Hide(model, record); };
    Timer::Add(record->DisappearTime, {model, hide});
}

// What the record's socket names: a drawable of a Live2D body, or a bone of a flat skeleton.
void UILive2DEffect::FindAnchor(Info& info) const {
    const std::string& socket = info.effect->Socket;
    if (socket.empty()) return;
    if (const auto drawable = info.model->body ? info.model->body->Drawable(socket) : nullptr)
        info.renderer = drawable->Object()->Get<MeshRenderer>();
    // The bone is tried when no drawable gave a renderer. A bonePath "root" and a socket "head"
    // look for "root/head". If both fail, Follow uses the record's Position.
    const auto& figure = info.model->live2dAnimaton;
    if (!info.renderer && figure && figure->skeleton)
        info.Bone = figure->skeleton->Object()->Child(figure->skeleton->bonePath + "/" + socket);
}

// The prefabs' own sorting orders count within the canvas.
void UILive2DEffect::UpdateLayer(const ObjectPtr& instance, int baseOrder) {
    for (const auto& renderer : instance->AllBelow<ParticleRenderer>(Include::Inactive)) {
        // Keeps the order seen first, since instances are reused with their changed order. A
        // prefab order of 2 over base 10 gives 12; adding to the current value would make it 22
        // the next time.
        const auto own = rendererLayers.try_emplace(renderer.Id(), renderer->sortingOrder).first;
        renderer->sortingOrder = baseOrder + own->second;
    }
}

void UILive2DEffect::HideModel(const Live2DModel& model, const Live2D::Effets* record) {
    constexpr float MinShrinkSeconds = 0.01f;
    // Free erases from effs, which would upset the loop over it, so these are collected and freed
    // afterwards.
    std::vector<ObjectPtr> gone;
    for (Info& info : effs) {
        if (info.isLeaving || !info.IsOf(model, record)) continue;
        // Stops a second Hide from starting another shrink, and lets ShowModelEffect show the same
        // effect anew meanwhile.
        info.isLeaving = true;
        if (info.disappear <= MinShrinkSeconds || !info.item) {
            gone.push_back(info.instance);
            continue;
        }
        // Captures the instance, not info: entries shift in the vector while the tween runs, and
        // Free looks the instance up again.
        const auto free = [this, instance = info.instance] { Free(instance); };
        Tween::Member(info.item->Object(), "localScale.x", 0.0f, info.disappear).OnComplete({this, free});
    }
    for (const ObjectPtr& instance : gone) Free(instance);
}

void UILive2DEffect::Free(const ObjectPtr& instance) {
    const auto found = std::ranges::find(effs, instance, &Info::instance);
    if (found == effs.end()) return;
    // Copied because the erase ends the life of the entry.
    const Info info = *found;
    effs.erase(found);
    if (instance) AssetCache::Free(instance);
    if (!info.item) return;
    // Shrinking has left the x scale at 0, and the pool hands the same holder out again.
    info.item->Object()->SetLocalScale(Vec3::One);
    pool->Free(info.item->Object());
}

void UILive2DEffect::LateFrame() {
    for (const Info& info : effs)
        if (info.model && info.item) Follow(info);
}

void UILive2DEffect::Follow(const Info& info) const {
    if (info.renderer) {
        info.item->Object()->SetRotation(info.renderer->Object()->Rotation());
        Place(info, info.renderer->Bounds().center);
    } else if (info.Bone) {
        info.item->Object()->SetRotation(info.Bone->Rotation());
        Place(info, info.Bone->Position());
    } else {
        // The offset grows with the model and everything above it. A scale of 0.5 under parents of
        // 2 and 3 gives 3, so an offset of 10 becomes 30. The x scale stands for all axes.
        float scale = info.model->scale;
        for (ObjectPtr above = info.model->Object()->Parent(); above; above = above->Parent())
            scale *= above->LocalScale().x;
        Place(info, info.model->Object()->Position() + info.effect->Position * scale);
    }
}

void UILive2DEffect::Place(const Info& info, Vec3 worldPoint) const {
    const auto& camera = CanvasCamera::Camera();
    if (!camera) return;
    Vec2 local;
    // When the screen point has no counterpart in root, the holder stays where it was.
    if (root->ScreenToLocal(camera->WorldToScreen(worldPoint).XY(), camera, local))
        info.item->SetAnchoredPosition(local);
}
} // namespace Game
