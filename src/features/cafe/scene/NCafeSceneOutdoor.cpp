/*
 * Fits the scene to the view outside and keeps track of the numbered points. When the outdoor
 * piece is loaded, UpdateScenePoint reads the layout for its id and moves rooms, training spots
 * and camera centres, then changes wall material and nav mesh. If the rooms aren't there yet,
 * their part is put off by storing the id. Points are registered by type and number, chosen by
 * fewest uses and counted when marked. The rest turns the sun and tests whether garbage would
 * overlap an object.
 */
#include "engine/bundle/Resources.h"
#include "engine/physics/Collider.h"
#include "engine/random/Random.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/pets/NCafePetController.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeCameraController.h"
#include "game/assets/Assets.h"
#include "game/online/bots/PointGraph.h"
#include "game/ui/widgets/followers/Followers.h"

// What depends on the view outside, the numbered points, and the sun.
namespace Game {
using Engine::Include, Engine::Scene, Engine::Text::Format;

// Old bindings are removed even if the new view has no layout, so training points don't go on
// following items of the former view.
void NCafeSceneController::UpdateScenePoint(int outdoorID) {
    for (const auto& [number, spot] : trainRoot) {
        if (!spot) continue;
        // Destroyed at once, because LayOut may call GetOrAdd on the same points right afterwards
        // and must not be given a component that is about to go.
        for (const auto& bound : spot->AllBelow<BindTransform>(Include::Inactive)) Scene::DestroyNow(bound);
    }
    if (const auto places = NCafeManager::Settings->GetNCafePointPos(outdoorID)) {
        // An empty areaRoot means there is nothing to move yet, so the id is kept for later.
        // Camera centres and nav mesh don't depend on it and are updated right away.
        if (areaRoot.empty())
            layoutOnEnter = outdoorID;
        else
            LayOut(*places);
        const std::pair<NCafeAreaType, const std::vector<float>&> centers[] = {
            {NCafeAreaType::Cafe, places->CafeCenter},
            {NCafeAreaType::Outdoor, places->WaijingCenter},
            {NCafeAreaType::Rest, places->RestCenter},
            {NCafeAreaType::Dorm, places->DormCenter}};
        for (const auto& [room, center] : centers)
            UpdatePointPos(NCafeManager::Camera->GetCameraCenter(room), NCafePointPos::Decode(center));
        ReplaceNavMesh(places->NavMeshPath);
    }
    NCafeManager::Pet->nowPetFoodPos = NCafeManager::Settings->GetNCafeFoodPos(outdoorID);
}

// Needs areaRoot to be filled, which the caller checks. Positions come as lists of floats and are
// decoded one by one.
void NCafeSceneController::LayOut(const NCafePointPos& places) {
    UpdatePointPos(areaRoot[NCafeAreaType::Cafe], NCafePointPos::Decode(places.Cafe));
    UpdatePointPos(areaRoot[NCafeAreaType::Rest], NCafePointPos::Decode(places.Rest));
    UpdatePointPos(areaRoot[NCafeAreaType::Dorm], NCafePointPos::Decode(places.Dorm));

    const std::vector<float>* const spots[] = {&places.Train1, &places.Train2, &places.Train3, &places.Train4};
    const std::vector<std::string>* const paths[] = {&places.BindTranPath1, &places.BindTranPath2,
                                                     &places.BindTranPath3, &places.BindTranPath4};
    for (int i = 0; i < 4; ++i) {
        // The spots are numbered from 1 and the arrays from 0, so i = 0 pairs trainRoot[1] with
        // Train1 and BindTranPath1. A missing spot is skipped without shifting the others.
        const ObjectPtr spot = trainRoot[i + 1];
        if (!spot) continue;
        UpdatePointPos(spot, NCafePointPos::Decode(*spots[i]));
        BindTrainingPoints(spot, *paths[i]);
    }
    UpdateWallMaterial(places.WallMaterialPath);
}

// Girls on a moving training item go along with it.
void NCafeSceneController::BindTrainingPoints(const ObjectPtr& spot, const std::vector<std::string>& paths) const {
    for (std::size_t i = 0; i < paths.size(); ++i) {
        // An empty path leaves that girl unbound but still uses up her number: with {"", "a/b"},
        // girl_1 is skipped and girl_2 follows a/b, under every child of the spot that has such a
        // point.
        if (paths[i].empty()) continue;
        for (const ObjectPtr& child : spot->Children())
            if (const ObjectPtr point = child->Child(Format("girl_{0}", i + 1)))
                point->GetOrAdd<BindTransform>()->SetBindPath(paths[i]);
    }
}

// Position and rotation are relative to the parent, so moving a room's root takes along everything
// below it.
void NCafeSceneController::UpdatePointPos(const ObjectPtr& tran, const PointPosData& data) {
    if (!tran) return;
    tran->SetLocalPosition(data.position);
    tran->SetLocalRotation(data.rotation);
}

// Swaps the wall material in all rooms. With an empty path or a failed load, the walls keep the
// material they have.
void NCafeSceneController::UpdateWallMaterial(const std::string& path) {
    const auto loaded = path.empty() ? nullptr : Assets::Load<Engine::Material>(path, Assets::Way::WithScene);
    if (!loaded) return;
    constexpr std::string_view Placeholder = "Never"; // in the names of the materials that are replaced
    const auto material = loaded->Copy();
    // The placeholder must stay in the name, or the next call wouldn't find these slots: "Brick"
    // becomes "Brick (Never)". The name is given to a copy, so the loaded material keeps its own.
    material->SetName(Format("{0} ({1})", loaded->Name(), Placeholder)); // the next view outside has another one
    Engine::Resources::Adopt(material);
    for (const auto& [room, root] : areaRoot) {
        if (!root) continue;
        for (const auto& renderer : root->AllBelow<Engine::Renderer>(Include::Inactive)) { // a room may open later
            // The list is changed and written back as a whole, so slots with other materials keep
            // both their content and their place.
            auto materials = renderer->SharedMaterials();
            for (auto& slot : materials)
                if (slot && slot->Name().find(Placeholder) != std::string::npos) slot = material;
            renderer->SetSharedMaterials(materials);
        }
    }
}

// Gives a fresh copy at the origin, or null if the path is empty or the load fails. The caller
// takes charge of the copy and has to destroy it.
Engine::Ref<Engine::SceneObject> NCafeSceneController::LoadNavMeshObject(const std::string& path) {
    const auto prefab = path.empty() ? nullptr : Assets::Load<Engine::SceneObject>(path, Assets::Way::Temp10);
    if (!prefab) return nullptr;
    const ObjectPtr object = Scene::Copy(prefab);
    object->SetLocalPosition({});
    object->SetLocalRotation(Engine::Rotation::Identity);
    return object;
}

void NCafeSceneController::ReplaceNavMesh(const std::string& path) {
    const ObjectPtr next = LoadNavMeshObject(path);
    if (!next) return; // the old one is better than none
    if (curNavMeshObj) Scene::DestroyNow(curNavMeshObj);
    curNavMeshObj = next;
}

// Numbers run from 1 without a gap, on which GetUseablePoint relies. ("seat", 3) makes seat_1 to
// seat_3. Registering a type again sets its counts back to 0.
void NCafeSceneController::RegisterPoint(const std::string& type, int count) {
    constexpr int MaxPoints = 1000; // of one type
    for (int i = 1; i <= std::min(count, MaxPoints); ++i) scenePoints[Format("{0}_{1}", type, i)] = 0;
}

// Finds the number of the least used point and stops at the first number that isn't registered.
// Uses of 2, 1, 1 give 2, since a tie goes to the lower number. An unknown type gives 1. The
// choice isn't counted here; that is up to MarkPoint.
int NCafeSceneController::GetUseablePoint(const std::string& type) const {
    int best = 1, fewestUses = std::numeric_limits<int>::max();
    for (int i = 1;; ++i) {
        const int* uses = scenePoints.Find(Format("{0}_{1}", type, i));
        if (!uses) return best;
        if (*uses >= fewestUses) continue;
        fewestUses = *uses;
        best = i;
    }
}

// An unregistered name is ignored rather than added, so the numbering can't gain stray entries.
void NCafeSceneController::MarkPoint(const std::string& name) {
    if (int* uses = scenePoints.Find(name)) ++*uses;
}

// Meant to be called often, but turns the sun at most once a second. At 1/60 degree a step, a full
// circle takes 360 * 60 = 21600 seconds, or six hours. A longer pause isn't made up for: after
// five seconds there is still one step.
void NCafeSceneController::UpdateSunLight() {
    constexpr float DegreesPerSecond = 1 / 60.0f;
    if (Engine::Time::Real() - lastSunMoveTime < 1) return;
    lastSunMoveTime = Engine::Time::Real();
    const NCafeItemPtr sun = NCafeManager::Utils->GetAreaLightItem();
    if (sun && sun->Pool && sun->Pool->Obj) sun->Pool->Obj->Turn({0, DegreesPerSecond, 0}, Engine::Space::World);
}

void NCafeSceneController::RandomSun() {
    const NCafeItemPtr sun = NCafeManager::Utils->GetAreaLightItem();
    if (!sun || !sun->Pool || !sun->Pool->Obj) return;
    // Sets all three angles, so any tilt the light had is replaced by 0 and just the direction
    // around the vertical axis is random.
    sun->Pool->Obj->SetAngles({0, static_cast<float>(Engine::Random::Int(0, 360)), 0});
}

// True means that the place is free. That is also the answer without a parent, or if the garbage
// has no box collider, as there is nothing to compare.
bool NCafeSceneController::CheckGarbagePosCanSet(const ObjectPtr& parent, const ObjectPtr& Garbage) const {
    const auto box = Garbage ? Garbage->Get<Engine::BoxCollider>() : nullptr;
    if (!box || !parent) return true;
    return std::ranges::none_of(parent->Children(), [&](const ObjectPtr& child) {
        // Children count if their name starts with "object_" and they have a box collider. The
        // garbage may itself be one of them, so its own box is left out; it would otherwise always
        // collide with itself.
        const auto other = child->Name().starts_with("object_") ? child->Get<Engine::BoxCollider>() : nullptr;
        return other && other != box && other->Bounds().Overlaps(box->Bounds());
    });
}
} // namespace Game
