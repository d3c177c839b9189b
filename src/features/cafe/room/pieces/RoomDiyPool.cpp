/*
 * Hands out scene objects for the pieces of a room and keeps released models for reuse, grouped by
 * template index. Init first needs Program/GridTemplate, because each grid mesh is a copy of it,
 * then binds objects that are already in the scene and loads the default pieces last, as they may
 * hang on those. LoadObject takes a free entry, loads a new model or asks for a sub-scene; on
 * success each way ends in Give, which links entry and piece. ReleaseObject cuts that link, and
 * parks a model under TransParent or drops the entry of a scene.
 */
#include "features/cafe/room/pieces/RoomDiyPool.h"
#include "core/Logger.h"
#include "engine/bundle/Resources.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "features/cafe/room/editor/DiyRoomController.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "features/cafe/room/house/RoomDiyTask.h"
#include "features/cafe/room/pieces/RoomDiySubScene.h"
#include "game/assets/Assets.h"

namespace Game {
using Engine::Include, Engine::Scene, Engine::Text::Format;

namespace {
constexpr const char* TouchTag = "CoffeeDiyRoom";

// A negative layer number becomes 0, so callers can pass the result on without a check.
int LayerOf(const std::string& name) { return std::max(Engine::Layers::Number(name), 0); }

bool IsModel(const DiyObjCfg& row) { return row.Prefab.ends_with(".prefab"); }
} // namespace

// Acts only if the owner is a floor; otherwise, or with nothing selected, the grid stays where it
// was. With a GridOffsetFloorY of 0.02, a piece other than a carpet puts the grid at a height of
// 0.019.
void RoomDiyGridInfo::UpdatePosition(const DiyObjData::Ptr& selected, const DiyObjData::Ptr& owner) const {
    const RoomDiyConfig& settings = *GirlsRooms().diyCfg;
    const auto row = owner ? owner->GetTemplate() : nullptr;
    if (!selected || !row || !Mesh || row->Type != static_cast<int>(settings.FloorId)) return;
    const bool isCarpet = selected->Type() == settings.CarpetType;
    Mesh->Object()->SetLocalPosition(isCarpet ? row->InnerOffset
                                              : Engine::Vec3{0, settings.GridOffsetFloorY - 0.001f, 0});
}

void RoomDiyPool::Init() {
    DicPools.clear();
    const ObjectPtr program = Scene::Find("Program", Include::Inactive);
    ObjMeshTemplate = program ? program->Child("GridTemplate") : nullptr;
    if (!ObjMeshTemplate) throw Engine::Error("The rooms' scene lacks the object Program/GridTemplate.");
    // Has to exist before LoadDefaultObjects runs, since LoadModel places its copies under it.
    TransParent = Scene::New("DiyPool", program);
    ObjMeshTemplate->SetActive(false);
    LoadParticles();
    BindFixedObjects();
    LoadDefaultObjects();
}

void RoomDiyPool::OnDestroy() {
    TransParent = nullptr;
    ObjMeshTemplate = nullptr;
    DicPools.clear();
}

void RoomDiyPool::LoadParticles() {
    // Rows may share a path, which is then loaded once. Neither Init nor OnDestroy empties
    // dicParticles, so a later Init skips the paths it already has.
    for (const auto& [index, row] : GirlsRooms().tables.particles)
        if (!dicParticles.contains(row->Path))
            dicParticles[row->Path] = Assets::Load<Engine::SceneObject>(row->Path, Assets::Way::Temp10);
}

void RoomDiyPool::BindFixedObjects() {
    for (const int id : GirlsRooms().diyCfg->DiyTree)
        Engine::Log::Guard(Format("part {0} of the room", id), [&] { BindFixedObject(id); });
}

// For a fixed part, Prefab names an object in the scene and not an asset to load. Its entry goes
// to the piece alone and never into DicPools, so ReleaseObject can't find it and no other piece
// can get it.
void RoomDiyPool::BindFixedObject(int objId) {
    const auto id = static_cast<std::uint32_t>(objId);
    const DiyObjData::Ptr piece = GirlsRooms().GetObjInfo(id);
    const auto row = piece ? piece->GetTemplate() : nullptr;
    const ObjectPtr object = row ? Scene::Find(row->Prefab, Include::Inactive) : nullptr;
    if (!object) throw Engine::Error("The rooms' scene lacks its object.");
    object->SetTag(TouchTag);
    object->SetLayer(LayerOf(RoomDiyTask::GetObjLayerByIndex(objId)));

    const bool isWall = GirlsRooms().IsWall(row->Type);
    const RoomDiyConfig& settings = *GirlsRooms().diyCfg;
    const auto mesh = NewGridMesh(object, id, row->GridOffset, isWall ? "wall" : "normal");
    const CellMesh::Layout layout{.size = row->InnerSize,
                                  .cell = isWall ? settings.GetWallStep() : settings.GetGridStep(),
                                  .height = isWall ? -0.01f : 0, // in front of the wall
                                  .isVertical = isWall};
    const auto grid = std::make_shared<RoomDiyGridInfo>(CellMesh::Draw(mesh, layout));
    // The cells of a wall are drawn upright already; a rotation left over from the template would
    // tilt them.
    if (isWall) mesh->Object()->SetLocalRotation(Engine::Rotation::Identity);
    piece->Pool = std::make_shared<RoomDiyPoolInfo>(RoomDiyPoolInfo{/*bUse=*/true, id, object, grid});
}

void RoomDiyPool::LoadDefaultObjects() {
    const ObjectPtr root = Scene::Find("ObjRoot", Include::Inactive);
    for (const int id : GirlsRooms().diyCfg->DefaultObjList) {
        const DiyObjData::Ptr piece = GirlsRooms().GetObjInfo(static_cast<std::uint32_t>(id));
        if (!piece) continue;
        // For a prefab the callback runs before LoadObject returns. For a scene it runs later and
        // with null, so it holds the piece itself and has nothing to place.
        LoadObject(piece->ObjIndex, piece->ObjId, root, [piece](const ObjectPtr& object) {
            if (!object) return;
            const auto surface = GirlsRooms().GetObjInfo(piece->ParentId);
            // A surface without an object counts as none, and the piece then stays at the origin
            // of ObjRoot. A surface that is itself a default piece must therefore come earlier in
            // DefaultObjList.
            if (piece->ParentId < 1 || !surface || !surface->Object()) {
                object->SetLocalPosition({});
                return;
            }
            object->SetParent(surface->Object());
            // This is the position in the world, not the one below the surface: with an unturned,
            // unscaled surface at (2, 0, 1), the local position becomes (-2, 0, -1).
            object->SetPosition({});
            object->SetRotation(Engine::Rotation::Identity);
        });
    }
    GirlsRooms().roomController->UpdateDefaultObjShow();
}

void RoomDiyPool::LoadObject(int objIndex, std::uint32_t objId, const ObjectPtr& parent, const Loaded& pOnLoadEnd) {
    const auto row = GirlsRooms().GetObjCfg(objIndex);
    if (!row) {
        Engine::Log::Error(Format("find obj failed. index = {0}", objIndex));
        pOnLoadEnd(nullptr);
        return;
    }
    if (!IsModel(*row)) {
        // The pool entry is made only once the scene is there, so a failed load leaves nothing
        // behind to release.
        GirlsRooms().subScene->AddSubScene(row->Prefab, [this, objIndex, objId, row, pOnLoadEnd](bool hasLoaded) {
            if (hasLoaded) {
                const auto entry = std::make_shared<RoomDiyPoolInfo>(RoomDiyPoolInfo{.sceneName = row->Prefab});
                DicPools[objIndex].push_back(entry);
                Give(entry, objId, nullptr);
            }
            // Null after a success too, as a scene has no single object to hand over.
            pOnLoadEnd(nullptr);
        });
        return;
    }

    std::vector<InfoPtr>& models = DicPools[objIndex];
    const auto free = std::ranges::find(models, false, &RoomDiyPoolInfo::bUse);
    // LoadModel may append to this same vector and so invalidate the iterator; it is read only
    // when LoadModel isn't called. Entries of scenes never turn up as free, because ReleaseObject
    // erases them.
    const InfoPtr entry = free == models.end() ? LoadModel(*row, objId) : *free;
    if (entry) Give(entry, objId, parent);
    pOnLoadEnd(entry ? entry->obj : nullptr);
}

// Adds an entry that isn't in use yet; Give marks it. Tag and layer are set here once, while Give
// renews just the names, the parent and the scale at each reuse.
RoomDiyPool::InfoPtr RoomDiyPool::LoadModel(const DiyObjCfg& row, std::uint32_t objId) {
    RoomDiyTools::Warning("LoadObject", row.Index, objId);
    const auto model = Assets::Load<Engine::SceneObject>(row.Prefab, Assets::Way::Temp10);
    if (!model || !ObjMeshTemplate) return nullptr;

    const ObjectPtr object = Scene::Copy(model, {.parent = TransParent});
    const auto mesh = NewGridMesh(object, objId, row.InnerOffset, "normal");
    object->SetTag(TouchTag);
    RoomDiyTools::SetChildTag(object, TouchTag);
    RoomDiyTools::SetChildLayer(object, LayerOf(GirlsRooms().diyTask->GetObjLayers(objId)));
    const CellMesh::Layout layout{.size = row.InnerSize, .cell = GirlsRooms().diyCfg->GetGridStep()};
    const auto grid = std::make_shared<RoomDiyGridInfo>(CellMesh::Draw(mesh, layout));
    return DicPools[row.Index].emplace_back(
        std::make_shared<RoomDiyPoolInfo>(RoomDiyPoolInfo{.obj = object, .gridInfo = grid}));
}

void RoomDiyPool::Give(const InfoPtr& entry, std::uint32_t objId, const ObjectPtr& parent) {
    entry->id = objId;
    entry->bUse = true;
    const DiyObjData::Ptr piece = GirlsRooms().GetObjInfo(objId);
    if (entry->obj) {
        const std::string name = Format("object_{0}", objId);
        entry->obj->SetActive(true);
        entry->obj->SetName(name);
        if (piece && !piece->IsFixedObj()) RoomDiyTools::SetChildName(entry->obj, name);
        if (entry->gridInfo && entry->gridInfo->Mesh)
            entry->gridInfo->Mesh->Object()->SetName(Format("grid_{0}", objId));
        entry->obj->SetParent(parent);
        // Follows SetParent, so that the scale of one is relative to the new parent.
        entry->obj->SetLocalScale(Engine::Vec3::One);
    }
    if (piece) piece->Pool = entry;
}

bool RoomDiyPool::ReleaseObject(int objIndex, std::uint32_t objId) {
    std::vector<InfoPtr>* entries = DicPools.Find(objIndex);
    if (!entries) return false;
    const auto found = std::ranges::find(*entries, objId, &RoomDiyPoolInfo::id);
    if (found == entries->end()) return false;

    // This copy keeps the entry alive when the vector and the piece let go of it below.
    const InfoPtr entry = *found;
    // Without the reset, a later search for this piece could stop at the free entry instead of the
    // one the piece then has.
    entry->id = 0;
    entry->bUse = false;
    if (!entry->sceneName.empty()) {
        // A scene has no object to park. Whether it stays loaded for the next request is up to the
        // sub-scene loader.
        entries->erase(found);
        GirlsRooms().subScene->Remove(entry->sceneName);
    } else if (entry->obj) {
        entry->obj->SetParent(TransParent);
        entry->obj->SetActive(false);
    }
    if (const DiyObjData::Ptr piece = GirlsRooms().GetObjInfo(objId)) piece->Pool.reset();
    return true;
}

Engine::Ref<Engine::MeshHolder> RoomDiyPool::NewGridMesh(const ObjectPtr& parent, std::uint32_t objId,
                                                         Engine::Vec3 offset, const std::string& style) const {
    const ObjectPtr object = Scene::Copy(ObjMeshTemplate, {.parent = parent});
    object->SetTag(TouchTag);
    object->SetLayer(LayerOf(GirlsRooms().diyTask->GetObjLayers(objId)));
    object->SetLocalPosition(offset);
    object->SetActive(false);
    object->SetName(Format("grid_{0}", objId));
    const auto mesh = object->GetOrAdd<Engine::MeshHolder>();
    if (const auto collider = object->Get<Engine::MeshCollider>()) collider->SetMesh(mesh->OwnMesh());
    Engine::Resources::Adopt(mesh->OwnMesh()); // the collider may hold it longer than its holder

    const auto materials = CellMesh::LoadMaterials(GirlsRooms().diyCfg->GridMat(style).WhitePath, /*later=*/1);
    if (const auto renderer = object->Get<Engine::MeshRenderer>())
        renderer->SetSharedMaterials(materials);
    else
        RoomDiyTools::Error("[GetNewMeshFilter] set sharedMaterials failed. obj id:", objId);
    return mesh;
}
} // namespace Game
