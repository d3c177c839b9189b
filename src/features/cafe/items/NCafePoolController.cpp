/*
 * Gives the pieces of the cafe their scene objects and grids, and takes them away again. OnEnter
 * has to run first: it finds the template from which grids are copied, loads the grid materials,
 * and binds the fixed items to objects that the scene already holds. Other pieces come through
 * LoadItem, which copies a model, draws its grid and files an entry under the template's id;
 * UsePoolItem then ties entry and item together, and UnloadItem undoes this. The item holds its
 * entry strongly, the entry its item only weakly, so the two don't keep each other alive.
 */
#include "features/cafe/items/NCafePoolController.h"
#include "core/Logger.h"
#include "engine/bundle/Resources.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/scene/NCafeHitGridController.h"
#include "features/cafe/scene/NCafeItemEditorMode.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeItemClick.h"
#include "game/assets/Assets.h"

REGISTER(Game::NCafePoolItem, Game::NCafePoolController)

namespace Game {
using Engine::Include, Engine::Ref, Engine::Scene, Engine::SceneObject, Engine::Text::Format;

void NCafePoolController::OnEnter() {
    DicPools.clear();
    wallMats.clear();
    const ObjectPtr program = Scene::Find("Program", Include::Inactive);
    root = Scene::New("NCafePool", program);
    // A missing Program ends in the same error as a missing template, since both leave this null.
    MeshTemplate = program ? program->Child("GridTemplate") : nullptr;
    if (!MeshTemplate) throw Engine::Error("The cafe's scene lacks the object Program/GridTemplate.");
    MeshTemplate->SetActive(false);
    // The order counts: binding the fixed items draws grids, which takes both the template and
    // these materials.
    LoadGridMaterils();
    HandleFixedItemPool();
}

void NCafePoolController::OnLeave() {
    const auto forget = [](const PoolItemPtr& entry) {
        // An item may have been given another entry in the meantime. That one isn't this entry's
        // to clear.
        if (const NCafeItemPtr item = entry->Item.lock(); item && item->Pool == entry) item->Pool.reset();
    };
    // Pieces that were loaded and fixed ones are kept in separate lists, so both have to be gone
    // through before they are emptied.
    for (const auto& [id, models] : DicPools) std::ranges::for_each(models, forget);
    std::ranges::for_each(fixedItems, forget);
    DicPools.clear();
    fixedItems.clear();
    wallMats.clear();
    gridMateril.clear();
    MeshTemplate = nullptr;
    root = nullptr;
}

void NCafePoolController::LoadGridMaterils() {
    gridMateril.clear();
    const auto& paths = NCafeManager::Settings->GridMaterial();
    const std::pair<NCafeGridKind, const char*> kinds[] = {{NCafeGridKind::Floor, "Normal"},
                                                           {NCafeGridKind::Wall, "Wall"}};
    const std::pair<NCafeGridColor, const char*> colors[] = {
        {NCafeGridColor::White, "White"}, {NCafeGridColor::Green, "Green"}, {NCafeGridColor::Red, "Red"}};
    // Two kinds in three colours make six lists of materials, each under the pair of its numbers.
    // The names must match the keys in the settings.
    for (const auto& [kind, kindName] : kinds)
        for (const auto& [color, colorName] : colors)
            gridMateril[{static_cast<int>(kind), static_cast<int>(color)}] =
                CellMesh::LoadMaterials(paths.Get(kindName).Get(colorName));
}

// An unknown pair gives an empty list, not an error.
NCafePoolController::Materials NCafePoolController::GridMaterial(int kind, int colour) const {
    const auto found = gridMateril.find({kind, colour});
    return found == gridMateril.end() ? Materials() : found->second;
}

void NCafePoolController::HandleFixedItemPool() {
    for (const std::uint32_t id : NCafeManager::Settings->SystemItems())
        Engine::Log::Guard(Format("NCafe: fixed item {0}", id), [&] { BindFixedItem(id); });
}

// A fixed item has the same number as id and as guid. Its object isn't loaded but looked up in the
// scene by the template's Res, even if it is inactive. If there is none, the item stays without a
// pool entry, and so without a grid.
void NCafePoolController::BindFixedItem(std::uint32_t id) {
    const NCafeItemPtr item = NCafeManager::Data->GetItem(id);
    if (!item || !item->Template) return;
    const NCafeItemTemplate& row = *item->Template;
    const ObjectPtr object = Scene::Find(row.Res, Include::Inactive);
    if (!object) {
        Logger::Error("NCafe: the scene lacks the object {0} of the fixed item {1}", row.Res, id);
        return;
    }

    const bool isWall = NCafeManager::Utils->IsWall(item);
    const auto kind = static_cast<int>(isWall ? NCafeGridKind::Wall : NCafeGridKind::Floor);
    const auto mesh = NewMeshFilter(object, row.Id, row.InnerOffset, GridMaterial(kind, 1));
    const CellMesh::Layout layout{.size = row.InnerSize,
                                  .cell = NCafeManager::Settings->CellSize(),
                                  .height = isWall ? -0.01f : 0, // in front of the wall
                                  .isVertical = isWall};
    // Blocks from the settings are passed on for floors only; a wall gets an empty list.
    const auto grid = std::make_shared<NCafeGrid>(
        CellMesh::Draw(mesh, layout, isWall ? std::vector<CellMesh::Block>() : NCafeManager::Settings->GetBlocks(id)));
    // A wall's grid drops the turn that it has copied from the template object.
    if (isWall) mesh->Object()->SetLocalRotation(Engine::Rotation::Identity);

    for (const std::string& name : row.GridObjs) {
        Engine::Vec3 position, scale;
        Engine::Rotation rotation;
        const std::string path = NCafeManager::Settings->ResPathWithPosRot(name, position, rotation, scale);
        const auto model = path.empty() ? nullptr : Assets::Load<SceneObject>(path, Assets::Way::Temp10);
        if (!model) continue;
        // Decorations hang below the grid's object, so they move along when UpdatePosition shifts
        // it. One whose path or model is missing is left out without stopping the rest.
        const ObjectPtr decoration = Scene::Copy(model, {.parent = mesh->Object()});
        decoration->SetLocalPosition(position);
        decoration->SetLocalRotation(rotation);
        decoration->SetLocalScale(scale);
    }

    item->Pool = std::make_shared<NCafePoolItem>(NCafePoolItem{id, object, grid, /*Used=*/true, item});
    // Kept apart from DicPools, where UnloadItem searches, so a fixed item can't be unloaded and
    // its scene object stays.
    fixedItems.push_back(item->Pool);
}

// The callback runs before this returns. It gets null if the template is unknown or the model
// can't be had, so it must be ready for that.
void NCafePoolController::LoadItem(std::uint32_t id, std::uint32_t guid, const ObjectPtr& parent,
                                   const Loaded& onCompleted) {
    ObjectPtr object;
    if (const auto row = NCafeManager::Settings->ItemTemplate(id)) object = LoadModel(*row, guid, parent);
    onCompleted(object);
}

NCafePoolController::ObjectPtr NCafePoolController::LoadModel(const NCafeItemTemplate& row, std::uint32_t guid,
                                                              const ObjectPtr& parent) {
    if (!row.Res.ends_with(".prefab")) {
        Engine::Log::Error("[NcafePool.LoadItem] 物件路径不合法, path=" + row.Res);
        return nullptr;
    }
    const auto model = Assets::Load<SceneObject>(row.Res, Assets::Way::Temp10);
    if (!model) {
        Logger::Error("NCafeItem id[{0}] load failed, please check res path", row.Id);
        return nullptr;
    }

    const ObjectPtr object = Scene::Copy(model);
    const auto grid = NewGrid(row, object, guid);
    // A model with a box collider of its own gets the component for item colliders. One without
    // gets a plain box if its template asks for it, or else none.
    if (object->Get<Engine::BoxCollider>())
        object->GetOrAdd<NCafeItemObjectCollider>();
    else if (row.AutoAddBoxCollider == 1)
        object->Add<Engine::BoxCollider>();
    object->SetLayer(Engine::Layers::DiyFloor);

    std::vector<PoolItemPtr>& models = DicPools[row.Id];
    models.push_back(std::make_shared<NCafePoolItem>(NCafePoolItem{guid, object, grid}));
    // The new entry is the last one, so with three entries the index is 2. Null comes back if the
    // data holds no item with this guid.
    const ObjectPtr given = UsePoolItem(row.Id, guid, static_cast<int>(models.size()) - 1, parent);
    if (given && row.Type == NCafeManager::Settings->OutDoorScene()) {
        const auto music = given->GetOrAdd<NCafeIC::OutDoorItemPlaySound>();
        music->itemid = row.Id;
        music->SetEnabled(false);
        music->SetEnabled(true); // it starts with that id
    }
    return given;
}

std::shared_ptr<NCafeGrid> NCafePoolController::NewGrid(const NCafeItemTemplate& row, const ObjectPtr& object,
                                                        std::uint32_t guid) {
    const auto mesh = NewMeshFilter(object, guid, row.InnerOffset, GridMaterial(1, 1));
    const CellMesh::Layout layout{.size = row.InnerSize, .cell = NCafeManager::Settings->CellSize()};
    return std::make_shared<NCafeGrid>(CellMesh::Draw(mesh, layout));
}

// Ties an entry to a piece: the entry takes the guid, its object the name and parent, and finally
// both point at each other. An index outside the list gives null and changes nothing.
NCafePoolController::ObjectPtr NCafePoolController::UsePoolItem(std::uint32_t id, std::uint32_t guid, int index,
                                                                const ObjectPtr& parent) {
    const std::vector<PoolItemPtr>* models = DicPools.Find(id);
    if (!models || index < 0 || index >= static_cast<int>(models->size())) return nullptr;
    const PoolItemPtr entry = (*models)[index];
    entry->Guid = guid;
    entry->Used = true;
    const NCafeItemPtr item = NCafeManager::Data->GetItem(guid);
    // The entry already bears the guid here, so UnloadItem can still find it although the caller
    // gets null.
    if (!item) return nullptr;

    if (entry->Obj) {
        const std::string name = Format("object_{0}", guid);
        // Must come before the renaming, which would lose the model's name. A copy named "Table"
        // for guid 57 becomes "object_57" with an empty child "Table"; a second call with the same
        // guid finds the name unchanged and adds no other child.
        if (entry->Obj->Name() != name) Scene::New(entry->Obj->Name(), entry->Obj); // tells which model it is
        entry->Obj->SetName(name);
        entry->Obj->SetParent(parent);
        entry->Obj->SetLocalScale(Engine::Vec3::One);
        entry->Obj->SetActive(true);
    }
    if (entry->Grid && entry->Grid->Mesh) {
        const ObjectPtr& grid = entry->Grid->Mesh->Object();
        grid->SetName(Format("grid_{0}", guid));
        grid->SetLocalScale(Engine::Vec3::One);
    }
    entry->Item = item;
    item->Pool = entry;
    return entry->Obj;
}

// The id picks the template's list and the guid the entry in it. Returns false if either isn't
// found, which also holds for a second call for the same piece.
bool NCafePoolController::UnloadItem(std::uint32_t id, std::uint32_t guid) {
    std::vector<PoolItemPtr>* models = DicPools.Find(id);
    if (!models) return false;
    const auto found = std::ranges::find(*models, guid, &NCafePoolItem::Guid);
    if (found == models->end()) return false;

    // Held by value, because erasing ends the iterator and may drop the list's share in the entry,
    // which is still needed below.
    const PoolItemPtr entry = *found;
    models->erase(found);
    if (entry->Obj) {
        // Pooled markers and lines may hang on it, and must outlive it.
        NCafeManager::HitGrid->TakeAllBack();
        Scene::DestroyNow(entry->Obj);
    }
    // If the item has been given another entry since, it keeps that one.
    if (const NCafeItemPtr item = NCafeManager::Data->GetItem(guid); item && item->Pool == entry) item->Pool.reset();
    return true;
}

Ref<Engine::MeshHolder> NCafePoolController::NewMeshFilter(const ObjectPtr& parent, std::uint32_t guid,
                                                           Engine::Vec3 offset, const Materials& materials) {
    // The template is there only between OnEnter and OnLeave.
    if (!MeshTemplate) throw Engine::Error("Grids can only be drawn in the cafe's scene.");
    const ObjectPtr object = Scene::Copy(MeshTemplate, {.parent = parent});
    object->SetName(Format("grid_{0}", guid));
    object->SetLocalPosition(offset);
    const auto mesh = object->GetOrAdd<Engine::MeshHolder>();
    // The collider gets the very mesh that the holder owns, so touches are tested against the
    // grid's own shape.
    if (const auto collider = object->Get<Engine::MeshCollider>()) collider->SetMesh(mesh->OwnMesh());
    Engine::Resources::Adopt(mesh->OwnMesh()); // the collider may hold it longer than its holder
    if (const auto renderer = object->Get<Engine::MeshRenderer>())
        renderer->SetSharedMaterials(materials);
    else
        Logger::Error("NCafe: Program/GridTemplate has no MeshRenderer");
    return mesh;
}

// Null until OnChangeWallMat has been called for the area, in which case CopyWallLook leaves the
// walls as they are.
NCafePoolController::MaterialPtr NCafePoolController::WallMat(NCafeAreaType area) const {
    const auto found = wallMats.find(area);
    return found == wallMats.end() ? nullptr : found->second;
}

void NCafePoolController::OnChangeWallMat(NCafeAreaType area, const MaterialPtr& material) {
    // Stored first, because UpdateWallTex reads the material back through WallMat.
    wallMats[area] = material;
    UpdateWallTex(area);
}

void NCafePoolController::UpdateWallTex(NCafeAreaType area) {
    const std::vector<int> types = NCafeManager::Settings->WallTypes().Get(static_cast<int>(area));
    for (const NCafeItemPtr& item : NCafeManager::Data->GetItems(types, area)) {
        // Walls without a scene object are passed over. They take on the look only when
        // UpdateWallTex runs again after loading.
        if (!item->Pool || !item->Pool->Obj) continue;
        const MaterialPtr own = NCafeManager::Utils->FindWallMaterial(item->Pool->Obj);
        if (own)
            CopyWallLook(WallMat(area), own);
        else
            Logger::Error("NCafe: Cannot find material of wall {0}", item->Guid);
    }
}

void NCafePoolController::CopyWallLook(const MaterialPtr& from, const MaterialPtr& to) {
    // The stored material may be the wall's own, and then there is nothing to copy.
    if (!from || !to || from == to) return;
    // Only the main texture and colour are taken over; the wall keeps its own material with its
    // other properties.
    to->SetMainTexture(from->MainTexture());
    to->SetMainColor(from->MainColor());
}
} // namespace Game
