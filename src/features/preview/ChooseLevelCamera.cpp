/*
 * Runs a level map in 3D: it loads a level model, fills its numbered slots with items and tinted
 * effects, moves the camera between the whole map and one slot, and turns touches into script
 * calls. Created has to run first, as it finds the camera and the places for models.
 * LoadLevelPrefab then rebuilds the list of slots that the other methods look their index up in.
 * Indexes count from 1 throughout, and a wrong one is logged and ignored.
 */
#include "features/preview/ChooseLevelCamera.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/UiRect.h"
#include "game/assets/Assets.h"
#include "game/ui/animation/UIMultipleAnimation.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using ObjectPtr = ChooseLevelCamera::ObjectPtr;

template <class Reader>
void ChooseLevelCamera::DescribeMembers(Reader& d) {
    using Self = ChooseLevelCamera;
    // An empty action as the default lets scripts leave the callback out, and SetCameraParent then
    // keeps the present one.
    const auto noAction = Action();
    MEMBERS(Self, selectEffect, grayColor, maxCount, tweens, animations, mainCamera, uiCamera, curLevelObj, camera_root,
            levels, childItems, selectEffectTran, mapPoses, levelMap, levelItemCache)
    MEMBERS(Self, LoadLevelPrefab, InitPrefab, InitChildItem, UpdateSelectEffectColor, DisableChildItem,
            UpdateChildItemState, SetCameraParent, KillTweens, OnTweenComplete, InitAnimations, PlayAnimations,
            ClickModel, GetScreenPosition, GetOffsetPosition, GetScale, UpdateLine, SetFOV, SetFogParm)
    d.Member("updatePos", &Self::updatePos, NotSaved);
    d.Property("ins", &Self::ins);
    // Both overloads share one script name, so the cast tells which function is meant.
    d.Member("InitChildParticle", Overload<void(int)>(&Self::InitChildParticle));
    d.Member("InitChildParticle", Overload<void(const std::string&, int, Color)>(&Self::InitChildParticle));
    d.Member("FocusOnChild", &Self::FocusOnChild, Defaults(noAction, true));
    d.Member("UnFocusChild", &Self::UnFocusChild, Defaults(noAction));
}

REGISTER(ChooseLevelCamera)

namespace {
constexpr float TouchDistance = 1000;
// InitChildItem gives items this name and ClickModel tests hits for it, so both must use the same
// one.
constexpr std::string_view LevelObjectName = "childItem";

void ResetPlace(const ObjectPtr& object) {
    object->SetLocalPosition({});
    object->SetLocalRotation(Rotation::Identity);
    object->SetLocalScale(Vec3::One);
}

// The copy stands at the origin of its parent with scale 1, and is active even if the source
// isn't.
ObjectPtr AddCopy(const ObjectPtr& source, const ObjectPtr& parent) {
    const ObjectPtr copy = Scene::Copy(source, {.parent = parent});
    ResetPlace(copy);
    copy->SetActive(true);
    return copy;
}

void TintMeshes(const ObjectPtr& object, Color color) {
    for (const auto& renderer : object->AllBelow<MeshRenderer>(Include::Inactive)) {
        const auto material = renderer->OwnMaterial();
        if (!material) continue;
        for (const char* name : {"_Color", "_TintColor"}) {
            if (!material->Has(name)) continue;
            // Only the hue changes: opaque red on a material with alpha 0.5 gives red with alpha
            // 0.5. The first property found is the only one set.
            material->SetColor(name, color.WithAlpha(material->GetColor(name).a));
            break;
        }
    }
}

void TintEffect(const ObjectPtr& object, Color color) {
    for (const auto& particles : object->AllBelow<ParticleSystem>(Include::Inactive))
        particles->startColor = color.WithAlpha(particles->startColor.a);
    TintMeshes(object, color);
}
} // namespace

void ChooseLevelCamera::Created() {
    instance = this;
    // A negative count would turn into a huge size in the cast, hence the lower bound of 0.
    childItems.assign(static_cast<std::size_t>(std::max(maxCount, 0)), nullptr);
    mainCamera = Scene::Find("MainCamera");
    const ObjectPtr ui = Scene::Find("CanvasCamera");
    uiCamera = ui ? ui->Get<Engine::Camera>() : nullptr;

    if (const ObjectPtr root = Scene::Find("MapRoot"))
        for (int number = 1; number <= root->ChildCount(); ++number)
            mapPoses.push_back(root->Child("map" + std::to_string(number)));

    if (selectEffect) {
        // One copy serves all slots. It stays hidden until FocusOnChild moves it to a slot.
        selectEffectTran = AddCopy(selectEffect, nullptr);
        selectEffectTran->SetActive(false);
    } else {
        Logger::Error("ChooseLevelCamera selectEffect is null.");
    }
    tweens = Object()->All<TweenAnimation>();
}

void ChooseLevelCamera::Frame() { updatePos(); }

ObjectPtr ChooseLevelCamera::Slot(int index) const {
    const bool isKnown = index >= 1 && index <= static_cast<int>(levels.size());
    const ObjectPtr slot = isKnown ? levels[static_cast<std::size_t>(index - 1)] : nullptr;
    if (!slot) Logger::Error("The level map has no slot {0}.", index);
    return slot;
}

// Grows the list up to the index. The index must be at least 1, which callers make sure of through
// Slot. The reference holds only until the list grows again.
ObjectPtr& ChooseLevelCamera::Item(int index) {
    const auto count = static_cast<std::size_t>(index);
    if (childItems.size() < count) childItems.resize(count);
    return childItems[count - 1];
}

ObjectPtr ChooseLevelCamera::Template(const std::string& path) {
    ObjectPtr& known = levelItemCache[path];
    // A load that failed leaves null in the cache, so the next call tries again.
    if (!known) known = Assets::Load<SceneObject>(path, Assets::Way::Temp10);
    return known;
}

// Level models

void ChooseLevelCamera::LoadLevelPrefab(const std::string& path, int Index) {
    const bool isKnownPlace = Index >= 1 && Index <= static_cast<int>(mapPoses.size());
    const ObjectPtr place = isKnownPlace ? mapPoses[static_cast<std::size_t>(Index - 1)] : nullptr;
    if (!place) {
        Logger::Error("The level map has no place {0}.", Index);
        return;
    }

    // Each path has one model, which is hidden and not destroyed when another level is shown, and
    // is used again later.
    ObjectPtr model = levelMap.Get(path);
    if (!model) {
        const auto source = Assets::Load<SceneObject>(path, Assets::Way::Temp10);
        if (!source) return;
        model = AddCopy(source, place);
        levelMap[path] = model;
    }
    // Hiding has to come before showing: when the same level is loaded again, both are one object,
    // and the other order would leave it hidden.
    if (curLevelObj) curLevelObj->SetActive(false);
    curLevelObj = model;
    // A model from the cache may have stood at another place, so it is moved here each time.
    model->SetParent(place, Keep::Local);
    model->SetActive(true);
    InitPrefab();
}

void ChooseLevelCamera::InitPrefab() {
    if (!curLevelObj) return;

    camera_root = curLevelObj->Child("Camera_root");
    levels.clear();
    // Counting stops at the first gap: with Level1, Level2 and Level4 there are two slots.
    while (const ObjectPtr slot = curLevelObj->Child("LevelRoot/Level" + std::to_string(levels.size() + 1)))
        levels.push_back(slot);
    maxCount = static_cast<int>(levels.size());
    // Running tweens are stopped before the camera is placed anew.
    KillTweens(/*isRewind=*/false);
    if (!mainCamera) return;
    mainCamera->SetParent(camera_root, Keep::Local);
    mainCamera->SetLocalPosition({});
    mainCamera->SetLocalRotation(Rotation::Identity);
}

// Slots

void ChooseLevelCamera::InitChildItem(const std::string& path, int index) {
    const ObjectPtr slot = Slot(index);
    if (!slot) return;

    // An item that is already in the slot is kept, even if the path now differs.
    ObjectPtr item = slot->Child(LevelObjectName);
    if (!item) {
        const ObjectPtr source = Template(path);
        if (!source) return;
        item = AddCopy(source, slot);
        item->SetName(std::string(LevelObjectName));
    }
    // Also done for an item that was found, so that after a change of level the list points at the
    // items of the present one.
    Item(index) = item;
}

ObjectPtr ChooseLevelCamera::EffectRoot(const ObjectPtr& slot) {
    const ObjectPtr root = slot->Child("EffectRoot");
    return root ? root : Scene::New("EffectRoot", slot);
}

// Hides the effects of a slot but keeps them, so that the other overload can show them again.
void ChooseLevelCamera::InitChildParticle(int index) {
    if (const ObjectPtr slot = Slot(index))
        for (const ObjectPtr& effect : EffectRoot(slot)->Children()) effect->SetActive(false);
}

void ChooseLevelCamera::InitChildParticle(const std::string& path, int index, Color color) {
    const ObjectPtr slot = path.empty() ? nullptr : Slot(index);
    if (!slot) return;

    const ObjectPtr root = EffectRoot(slot);
    // The hash gives one copy for each path and slot. The path itself wouldn't do as a name,
    // because Child reads its slashes as steps down the tree.
    const std::string name = Utils::CalcMD5(Text::BytesOf(path));
    ObjectPtr effect = root->Child(name);
    if (!effect) {
        const ObjectPtr source = Template(path);
        if (!source) return;
        effect = AddCopy(source, root);
        effect->SetName(name);
    }
    effect->SetActive(true);
    // Tinted on each call, as an effect that is used again may carry an earlier colour.
    TintEffect(effect, color);
}

void ChooseLevelCamera::UpdateSelectEffectColor(Color color, float scale) {
    if (!selectEffectTran) return;
    TintEffect(selectEffectTran, color);
    // The height stays at 1: a scale of 2 gives 2, 1, 2.
    selectEffectTran->SetLocalScale({scale, 1, scale});
}

void ChooseLevelCamera::DisableChildItem(int index) { UpdateChildItemState(index, grayColor); }

void ChooseLevelCamera::UpdateChildItemState(int index, Color color) {
    // The slot is checked before Item is called, so a wrong index can't reach the list or make it
    // grow.
    if (!Slot(index)) return;
    if (const ObjectPtr& item = Item(index)) TintMeshes(item, color);
}

// The camera

void ChooseLevelCamera::FocusOnChild(int childIndex, const Action& func, bool isTween) {
    const ObjectPtr slot = Slot(childIndex);
    if (!slot) return;

    SetCameraParent(slot->Child("Camera_root"), func, isTween, /*isRewind=*/false);
    if (selectEffectTran) {
        selectEffectTran->SetPosition(slot->Position());
        selectEffectTran->SetRotation(slot->Rotation());
        selectEffectTran->SetActive(true);
    }
    // The animations are started with 1 for a focused slot, and with 0 in UnFocusChild.
    PlayAnimations(1);
}

void ChooseLevelCamera::UnFocusChild(const Action& func) {
    SetCameraParent(camera_root, func, /*isTween=*/true, /*isRewind=*/true);
    PlayAnimations(0);
}

// Going forward, the camera takes its new parent and the tweens are rebuilt and played. With
// isRewind the parent isn't used: the camera stays where it hangs, and the tweens run back.
void ChooseLevelCamera::SetCameraParent(const ObjectPtr& parent, const Action& func, bool isTween, bool isRewind) {
    // For a rewind, tweens still running are first brought to their end, so that they play back
    // from there. Otherwise they are dropped where they are.
    KillTweens(isRewind);
    // Keeping the world position avoids a jump when the parent changes. The tweens are rebuilt
    // after this, with the camera already below its new parent.
    if (!isRewind && mainCamera) mainCamera->SetParent(parent, Keep::World);
    for (const auto& tween : tweens) {
        if (isRewind) {
            tween->PlayBackwards();
        } else {
            tween->Rebuild();
            tween->Play();
        }
        // Without a tween the end is reached at once, through the same steps.
        if (!isTween) tween->Complete();
    }
    // Frame calls this from now on. An empty action leaves the earlier one running.
    if (func) updatePos = func;
}

void ChooseLevelCamera::KillTweens(bool isRewind) {
    for (const auto& tween : tweens) {
        if (isRewind)
            tween->Complete();
        else
            tween->Kill();
    }
}

void ChooseLevelCamera::InitAnimations(const ObjectPtr& tran) {
    // Replaces the whole list; a null object empties it.
    animations =
        tran ? tran->AllBelow<UIMultipleAnimation>(Include::Inactive) : std::vector<Ref<UIMultipleAnimation>>();
}

void ChooseLevelCamera::PlayAnimations(int index) {
    Logger::Debug(std::to_string(index));
    for (const auto& animation : animations)
        if (animation) animation->Restart(index, /*isCompleteIsPlayingFromOthers=*/true);
}

void ChooseLevelCamera::ClickModel() {
    const auto camera = mainCamera ? mainCamera->Get<Engine::Camera>() : nullptr;
    // Only the first touch counts, and without a touch nothing happens.
    if (!camera || Input::Touches().empty()) return;

    const auto ray = camera->ScreenToRay(Input::Touches().front().position);
    const auto hit = Physics::Ray(ray.origin, ray.direction, TouchDistance);
    if (!hit || hit.collider->Object()->Name() != LevelObjectName) return;
    // All items share one name, so the object itself tells which was hit. The third entry, at i =
    // 2, is passed to the script as 3.
    for (std::size_t i = 0; i < childItems.size(); ++i)
        if (childItems[i] && childItems[i] == hit.collider->Object())
            Lua::Call("UI.Call", "UI_LevelMapNew", "ModelEnterFight", static_cast<int>(i + 1));
}

// Places on the screen

Vec3 ChooseLevelCamera::GetScreenPosition(int index, Vec3 offset) const {
    const ObjectPtr slot = Slot(index);
    const auto camera = mainCamera ? mainCamera->Get<Engine::Camera>() : nullptr;
    if (!slot || !camera) return {};

    const Vec3 point = camera->WorldToScreen(slot->ToWorld(offset));
    // Behind the camera the projection is mirrored, so x and y are turned round: 300, 200 at depth
    // -5 becomes -300, -200. The depth stays negative, which lets callers notice the case.
    return point.z < 0 ? Vec3{-point.x, -point.y, point.z} : point;
}

Vec3 ChooseLevelCamera::GetOffsetPosition(int index, Vec3 offset) const {
    // The depth from the main camera is passed on as the distance from the UI camera. Without a UI
    // camera the result is zero.
    return uiCamera ? uiCamera->ScreenToWorld(GetScreenPosition(index, offset)) : Vec3();
}

// Height by width: a screen of 1280 by 720 gives 0.5625.
float ChooseLevelCamera::GetScale() const { return Screen::Size().y / Screen::Size().x; }

void ChooseLevelCamera::UpdateLine(const ObjectPtr& line, Vec3 start, Vec3 end) const {
    const auto rect = line ? line->Get<UiRect>() : nullptr;
    if (!rect) return;

    // The depth is left out. From 0, 0 to 30, 40 the line gets a width of 50 and an angle of about
    // 53 degrees. It turns about its pivot, which has to be at its left end for the line to begin
    // at start.
    const Vec2 way = end.XY() - start.XY();
    line->SetLocalPosition({start.x, start.y, 0});
    rect->SetWidth(way.Length());
    line->SetLocalAngles({0, 0, Atan2(way.y, way.x) * DegreesPerRadian});
}

void ChooseLevelCamera::SetFOV(float fov) {
    if (const auto camera = mainCamera ? mainCamera->Get<Engine::Camera>() : nullptr) camera->fieldOfView = fov;
}
} // namespace Game
