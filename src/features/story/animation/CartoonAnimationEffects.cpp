/*
 * Runs the effects that cover the whole screen, the shaking of objects and the films of a comic.
 * Those that take an id either leave a record in anims or report at once when a part they need is
 * absent, so a waiting script goes on. Black, blur and scanline effects take no id and leave no
 * record. Layer effects move objects to the front or back layer; EffectAllEnd ends the effects of
 * both layers, hides the masks and undoes the shaking.
 */
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/Error.h"
#include "engine/scene/Scene.h"
#include "features/live2d/Live2DInterface.h"
#include "features/story/CartoonMgr.h"
#include "features/story/animation/CartoonAnimation.h"
#include "features/story/effects/CartoonEffects.h"
#include "features/story/effects/EffectLayers.h"
#include "features/story/stage/StageObject.h"
#include "features/story/video/PlayVideo.h"
#include "game/account/channel/Attribution.h"
#include "game/assets/Assets.h"
#include "game/package/Hardware.h"
#include "game/ui/animation/TweenComponents.h"
#include "game/ui/widgets/layout/UIDepth.h"

using namespace Engine;

namespace Game::Cartoon {
namespace {
constexpr std::string_view OpeningFilm = "video01_opening";

// A part of the comic's screen; null without one.
ObjectPtr PartOf(std::string_view path) { return CartoonMgr::Ins ? CartoonMgr::Ins->Object()->Child(path) : nullptr; }

void Hide(std::string_view path) {
    if (const ObjectPtr part = PartOf(path)) part->SetActive(false);
}

void ShowAnew(const ObjectPtr& object) {
    object->SetActive(false);
    object->SetActive(true);
}

// The camera of the front layer; null unless the scripts have opened it.
ObjectPtr FrontCamera() {
    const auto& layer = UI_CartoonEffect::Ins;
    return layer && layer->effectCamera ? layer->effectCamera->Object() : nullptr;
}

// Needs UI_CartoonEffect::Ins; the callers make sure of it by testing FrontCamera first.
void BringToFront(const Objects& objects) {
    for (const ObjectPtr& object : objects) UI_CartoonEffect::Ins->AttachObject(object);
}

// Objects that shake, with the parents that they return to.
struct Shaken {
    ObjectPtr object;
    ObjectPtr parent;
};

// Each object has its own record, since the objects of one group may come from different parents.
Engine::OrderedMap<int, Shaken> shaken; // by the object's id
} // namespace

void CartoonAnimation::PlayLensAnimation(int id, float duration, Lens lens) {
    const char* path = lens == Lens::Cut ? "Mask/Cut" : lens == Lens::Blur ? "Mask/Blur" : "Mask/Speedline";
    const ObjectPtr overlay = PartOf(path);
    const auto mover = overlay ? overlay->Get<Translator>() : nullptr;
    if (!mover) {
        Report(id);
        return;
    }
    mover->duration = duration;
    ShowAnew(overlay);
    // As the clean-up, the hiding also happens on Clear, when no report is made.
    Start(id, mover->Play(), {overlay, [overlay] { overlay->SetActive(false); }});
}

void CartoonAnimation::PlayDiss(int id, const Objects& upper, const Objects& lower, float duration) {
    const ObjectPtr camera = FrontCamera();
    const auto back = UI_CartoonEffectBack::Ins;
    if (!camera || !back) {
        Report(id);
        return;
    }
    // Upper objects go to the front layer, whose camera gets the dissolve; lower ones go to the
    // back layer.
    BringToFront(upper);
    for (const ObjectPtr& object : lower) back->AttachObject(object);
    const auto dissolve = camera->Add<CartoonDiss>();
    dissolve->TotalTime = duration;
    back->SetRenderMode(UI_CartoonEffectBack::RenderMode::Normal);
    UI_CartoonEffect::Ins->EnableCamera(true);
    back->EnableCamera(true);

    // The layers are looked up anew at the end, because they or the comic may have gone during the
    // dissolve. In that case no object is moved back.
    StartTimer(id, duration, [dissolve] {
        const auto& front = UI_CartoonEffect::Ins;
        const auto& behind = UI_CartoonEffectBack::Ins;
        if (dissolve) Scene::Destroy(dissolve);
        if (!front || !behind || !CartoonMgr::Ins) return;
        front->EnableCamera(false);
        behind->EnableCamera(false);
        front->BackObjects(CartoonMgr::Ins->root);
        behind->ShowObjects(false);
        behind->BackObjects(CartoonMgr::Ins->root);
    });
}

void CartoonAnimation::EffectBlack(const Objects& objects, float duration) {
    const ObjectPtr camera = FrontCamera();
    if (!camera) return;
    BringToFront(objects);
    // A repeated call reuses the component and sets its time anew, whereas PlayDiss adds one and
    // destroys it at its end.
    camera->GetOrAdd<CartoonBlack>()->TotalTime = duration;
    UI_CartoonEffect::Ins->EnableCamera(true);
}

void CartoonAnimation::AddEffectObjs(const Objects& objects) {
    if (FrontCamera()) BringToFront(objects);
}

void CartoonAnimation::EffectBlur(const Objects& objects, float duration, float from, float to, int depth) {
    const ObjectPtr camera = FrontCamera();
    if (!camera) return;
    BringToFront(objects);
    UI_CartoonEffect::Ins->effectCamera->depth = static_cast<float>(depth);
    camera->GetOrAdd<CartoonBlur>()->StartBlur(duration, from, to);
    UI_CartoonEffect::Ins->EnableCamera(true);
}

// The effect sits on a girl's render camera, so objects without one are passed over.
void CartoonAnimation::EffectScanline(const Objects& objects) {
    for (const ObjectPtr& object : objects)
        if (const StageObject view(object); view.girl && view.girl->renderCamera)
            view.girl->renderCamera->Object()->GetOrAdd<CartoonScanline>()->SetEnabled(true);
}

void CartoonAnimation::EndScanline(const Objects& objects) {
    for (const ObjectPtr& object : objects)
        if (const StageObject view(object); view.girl && view.girl->renderCamera)
            Scene::Destroy(view.girl->renderCamera->Object()->Get<CartoonScanline>());
}

void CartoonAnimation::EffectMask(int id, Mask mask, int order, float duration, bool back) {
    const ObjectPtr cover = PartOf(mask == Mask::Black ? "Mask/BlackMask" : "Mask/WhiteMask");
    const auto fade = cover ? cover->Get<Fade>() : nullptr;
    if (!fade) {
        Report(id);
        return;
    }
    fade->duration = duration;
    if (const auto depth = cover->Get<UIDepth>()) depth->SetOrder(order);
    ShowAnew(cover);
    // There is no clean-up, so the mask isn't hidden when its tween ends; EffectAllEnd does that.
    Start(id, back ? fade->Rewind() : fade->Play());
}

void CartoonAnimation::EffectAllEnd() {
    if (!CartoonMgr::Ins) return;
    if (const auto& front = UI_CartoonEffect::Ins) front->EffectEnd(CartoonMgr::Ins->root);
    if (const auto& back = UI_CartoonEffectBack::Ins) back->EffectEnd(CartoonMgr::Ins->root);
    Hide("Mask/WhiteMask");
    Hide("Mask/BlackMask");
    // Goes over a copy, since StopShake erases from shaken. Objects that are gone are skipped, and
    // the clear drops their records.
    for (const auto& [id, one] : OrderedMap(shaken))
        if (one.object) StopShake(one.object);
    shaken.clear();
}

void CartoonAnimation::Shake(const Objects& objects, Vec2 strength, int vibrations, float duration) {
    // Both checks come before anything is moved, so a throw leaves the objects where they were.
    if (objects.empty()) throw Error("there is nothing to shake");
    for (const ObjectPtr& object : objects)
        if (shaken.contains(object.Id())) throw Error("it shakes already");

    const ObjectPtr group = Scene::New("EmptyTempShake_" + std::to_string(objects[0].Id()), objects[0]->Parent());
    group->SetLocalScale(Vec3::One);
    for (const ObjectPtr& object : objects) {
        // The parent is noted before the move; afterwards it would be the group.
        shaken[object.Id()] = {object, object->Parent()};
        object->SetParent(group, Keep::World);
    }
    // The group shakes, not the objects, so their own local positions stay free for other moves.
    // With a z strength of 0 it shakes only across x and y.
    Tween::ShakeLocal(group, duration, {strength.x, strength.y, 0}, vibrations, /*randomness=*/0, /*fadesOut=*/false);
}

void CartoonAnimation::StopShake(const ObjectPtr& object) {
    const Shaken* known = shaken.Find(object.Id());
    if (!known) throw Error("it doesn't shake");
    // Read before the object leaves, as its parent is the group only until then. With three
    // objects in a group, the first two calls leave two and then one behind, and the third
    // destroys the group.
    const ObjectPtr group = object->Parent();
    object->SetParent(known->parent, Keep::World);
    shaken.erase(object.Id());
    if (group && group->ChildCount() == 0) Scene::DestroyNow(group);
}

void CartoonAnimation::PlayMovie(int id, const std::string& path, bool canSkip, const Done& preparedCall) {
    if (!Hardware::IsSupport(path)) {
        Logger::Info("check hardware false: {0}", path);
        Report(id);
        return;
    }
    const auto prefab = Assets::Load<SceneObject>("Player/LaunchMovie.prefab", Cache::Unload::Temp10);
    const ObjectPtr movie = prefab ? Scene::Copy(prefab) : nullptr;
    const ObjectPtr child = movie ? movie->Child("LaunchMovie") : nullptr;
    const auto player = child ? child->Get<PlayVideo>() : nullptr;
    if (!player) {
        Logger::Error("Player/LaunchMovie.prefab can't play {0}", path);
        Scene::Destroy(movie);
        Report(id);
        return;
    }

    movie->SetName("LaunchMovie");
    // Recorded before the child is shown, so that a report from the player finds the clean-up that
    // destroys the movie. Complete does nothing to a film, so skipping is left to the player,
    // which gets canSkip below.
    anims[id] = {AnimationType::Movie, 0, canSkip, [movie] { Scene::Destroy(movie); }};
    player->videoPath = path;
    player->canskip = canSkip;
    player->bRightSkipBtn = canSkip;
    player->preparedCall = preparedCall;
    player->callback = Reporter(id);
    child->SetActive(true);

    // The reports below are for the opening film alone, matched by its exact path.
    if (path != OpeningFilm) return;
    Attribution::ReportKR("gameevent_71", "gameevent_71");
    Attribution::ReportKR("af_login", "af_login");
}
} // namespace Game::Cartoon
