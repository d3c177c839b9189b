/*
 * Gives green or red feedback for the item in currGuid. SetHitObject chooses it, and UpdateHitGrid
 * runs updateHitGird now or after a delay; that renews the markers, builds cells and lines if
 * bCreateGridObj is false, and shows the colour that CheckItemPosValid decides. Lines and markers
 * come from pools that live from OnEnter to OnLeave. While shown, cells, lines and markers hang on
 * the items' own objects, so TakeAllBack has to run before such an object is destroyed.
 */
#include "features/cafe/scene/NCafeHitGridController.h"
#include "core/events/Timer.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/items/NCafeTree.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/scene/NCafeInput.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/scene/SceneParts.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/assets/Assets.h"

REGISTER(Game::NCafeHitGridController)

namespace Game {
using Engine::Include, Engine::Scene, Engine::Vec3;

namespace {
using Type = NCafeHitGridController::AILineType;
constexpr Type Markers[] = {Type::GuestIAGreen, Type::GirlIAGreen, Type::GuestIARed, Type::GirlIARed};

std::string NameOf(Type type) { return Engine::Text::Of(type); }

// Where the guide lines of a room lie.
struct Floor {
    NCafeAreaType room;
    const char* grid;
    float shift; // of the lines along x
};

// A room that isn't listed here gets cells and markers but no guide lines.
constexpr Floor Floors[] = {{NCafeAreaType::Cafe, "Cafe/Floor/grid_2", -1.8f},
                            {NCafeAreaType::Rest, "Rest/Floor/grid_10", 0},
                            {NCafeAreaType::Dorm, "Dorm/Floor/grid_30", 0}};
} // namespace

void NCafeHitGridController::OnEnter() {
    transParent = Scene::Find("Program", Include::Inactive);
    if (!transParent) throw Engine::Error("The cafe's scene lacks the object Program.");
    CreateIAPools();
    CreateLinePools();
    TakeAllBack();
}

void NCafeHitGridController::OnLeave() {
    Timer::Delete(updateGridTimerId);
    // Runs while the pools still exist, so that objects hanging on items are given back before
    // their pool is destroyed.
    TakeAllBack();
    for (const auto& [type, pool] : pools)
        if (pool) Scene::DestroyNow(pool->Object());
    pools.clear();
    HitRed = HitRedAll = HitGreen = HitGreenAll = transParent = nullptr;
    currGuid = 0;
    bCreateGridObj = false;
}

void NCafeHitGridController::CreateIAPools() {
    for (const Type type : Markers) {
        const std::string path = NCafeManager::Settings->ResPath(NameOf(type));
        // A marker without a path or model gets no pool. Spawn then returns null for it and
        // AddMarker skips it, so the rest keeps working.
        const auto model = path.empty() ? nullptr : Assets::Load<Engine::SceneObject>(path, Assets::Way::Temp10);
        if (model) CreatePool(type, Scene::Copy(model, {.parent = NCafeManager::Pool->Root()}));
    }
}

void NCafeHitGridController::CreateLinePools() {
    HitRed = transParent->Child("HitRed");
    HitGreen = transParent->Child("HitGreen");
    const auto create = [this](const ObjectPtr& cells, Type type, NCafeGridColor color) {
        if (!cells) return;
        const auto materials =
            NCafeManager::Pool->GridMaterial(static_cast<int>(NCafeGridKind::Floor), static_cast<int>(color));
        if (const auto renderer = cells->Get<Engine::MeshRenderer>()) renderer->SetSharedMaterials(materials);
        cells->SetLayer(Engine::Layers::DiyFloor);
        // Copied after material and layer are set, so the lines take over both. The copy then gets
        // a mesh of a single cell, while the original is redrawn for each item in CreateHitGrid.
        const ObjectPtr line = Scene::Copy(cells, {.parent = NCafeManager::Pool->Root()});
        line->SetName(NameOf(type));
        CellMesh::Draw(line->GetOrAdd<Engine::MeshHolder>(),
                       {.size = {1, 1}, .cell = NCafeManager::Settings->CellSize()});
        CreatePool(type, line);
    };
    create(HitGreen, Type::GreenLine, NCafeGridColor::Green);
    create(HitRed, Type::RedLine, NCafeGridColor::Red);
}

void NCafeHitGridController::CreatePool(AILineType type, const ObjectPtr& model) {
    pools[type] = Pool::Create(NameOf(type), model);
}

void NCafeHitGridController::FreeAll(AILineType type) {
    if (const auto pool = pools.find(type); pool != pools.end() && pool->second) pool->second->FreeAll();
}

// Returns null if the type has no pool or the pool gives nothing, so callers have to check.
Engine::Ref<Engine::SceneObject> NCafeHitGridController::Spawn(AILineType type, const ObjectPtr& parent) {
    const auto pool = pools.find(type);
    const ObjectPtr object = pool != pools.end() && pool->second ? pool->second->Spawn() : nullptr;
    if (object) object->SetParent(parent);
    return object;
}

// The same guid again keeps what is drawn. A different one merely marks the cells and lines as
// outdated; they are rebuilt at the next update. Zero clears the display at once.
void NCafeHitGridController::SetHitObject(std::uint32_t guid) {
    if (guid != currGuid) {
        currGuid = guid;
        bCreateGridObj = false;
    }
    if (guid == 0) TakeAllBack();
}

void NCafeHitGridController::SetHitShow(bool bShow) {
    // Turning the display on draws nothing by itself; that takes another UpdateHitGrid.
    bHitShow = bShow;
    if (!bShow) TakeAllBack();
}

void NCafeHitGridController::TakeAllBack() {
    Hide_AllHitGrid();
    HideAllIAObject();
}

void NCafeHitGridController::Hide_AllHitGrid() {
    ResetParent();
    FreeAll(Type::GreenLine);
    FreeAll(Type::RedLine);
    bCreateGridObj = false;
}

// There is one set of cells per colour for all items. Back under Program, they outlive the item
// they were last shown on.
void NCafeHitGridController::ResetParent() {
    for (const ObjectPtr& cells : {HitRed, HitGreen}) {
        if (!cells) continue;
        cells->SetActive(false);
        cells->SetParent(transParent);
    }
}

void NCafeHitGridController::HideAllIAObject() {
    for (const Type type : Markers) FreeAll(type);
}

void NCafeHitGridController::UpdateHitGrid(bool immediate) {
    constexpr float Delay = 0.06f;
    // Each request replaces the one still waiting. Delayed requests at 0, 0.04 and 0.08 s lead to
    // a single update at 0.14 s.
    if (updateGridTimerId != 0) Timer::Delete(updateGridTimerId);
    updateGridTimerId = 0;
    if (immediate) {
        updateHitGird();
        return;
    }
    const auto self = std::static_pointer_cast<NCafeHitGridController>(shared_from_this());
    updateGridTimerId = Timer::Add(Delay, {self, &NCafeHitGridController::updateHitGird});
}

void NCafeHitGridController::updateHitGird() {
    updateGridTimerId = 0;
    if (currGuid == 0 || !bHitShow || !transParent) return;
    // Markers are renewed at each update, because a move can change which points are reachable.
    // Cells and lines are children of the item and are built once for it.
    HideAllIAObject();
    UpdateIAObject();
    if (!bCreateGridObj) {
        Hide_AllHitGrid();
        // On failure bCreateGridObj stays false, so nothing is shown and the next update tries
        // again.
        if (!CreateHitGrid()) return;
    }
    const bool isValid = CheckItemPosValid(0);
    const auto show = [](const ObjectPtr& object, bool isShown) {
        if (object) object->SetActive(isShown);
    };
    show(HitGreen, isValid);
    show(HitGreenAll, isValid);
    show(HitRed, !isValid);
    show(HitRedAll, !isValid);
}

bool NCafeHitGridController::CheckItemPosValid(std::uint32_t checkGuid) {
    const NCafeItemPtr item = NCafeManager::Data->GetItem(checkGuid == 0 ? currGuid : checkGuid);
    const NCafeItemPtr surface = item ? NCafeManager::Data->GetItem(item->Parent) : nullptr;
    if (!surface || !surface->Pool || !surface->Pool->Grid) return false;
    // The cheaper tests come first: colliders are measured only if the item lies within the grid
    // of its surface and shares no cells.
    if (surface->Pool->Grid->CheckOutOfRange(item->Region)) return false;
    return !SharesCells(*item, *surface) && !CollidesInScene(*item);
}

namespace {
// Carpets lie below everything else.
bool IsInSameLayer(const NCafeItem& a, const NCafeItem& b) {
    const int carpet = static_cast<int>(NCafeManager::Settings->CarpetTypeId());
    // Two carpets match, and so do two pieces that aren't carpets. A carpet and a chair don't,
    // which lets the chair stand on it.
    return (a.Type() == carpet) == (b.Type() == carpet);
}
} // namespace

bool NCafeHitGridController::SharesCells(const NCafeItem& item, const NCafeItem& surface) {
    for (const NCafeTreeNode::Ptr& node : NCafeManager::Utils->GetChildNodes(surface.Guid)) {
        const NCafeItemPtr other = node->Data();
        if (!other || other->Guid == item.Guid || NCafeManager::Utils->IsSystemItem(other)) continue;
        // An item whose region has a width and height of 0 never blocks another one here.
        const bool isSingleCell = other->Region.width == 0 && other->Region.height == 0;
        if (!isSingleCell && IsInSameLayer(item, *other) && RoomDiyTools::RectOverlaps(item.Region, other->Region))
            return true;
    }
    // The surface can have blocked areas of its own, each given by four numbers; shorter lists are
    // ignored.
    return std::ranges::any_of(NCafeManager::Settings->GetBlocks(surface.Guid), [&](const std::vector<int>& b) {
        return b.size() >= 4 && RoomDiyTools::RectOverlaps(item.Region, b[0], b[1], b[2], b[3]);
    });
}

// Tests real boxes in the scene, which finds overlaps that the cells of one surface can't show. An
// item without an active object or a box collider collides with nothing.
bool NCafeHitGridController::CollidesInScene(const NCafeItem& item) {
    constexpr float Share = 0.95f; // pieces may touch each other
    const auto colliderOf = [](const NCafeItem& piece) {
        const ObjectPtr object = piece.Pool ? piece.Pool->Obj : nullptr;
        return object && object->IsActive() ? object->Get<Engine::BoxCollider>() : nullptr;
    };
    // Bounds are only known while a collider is on.
    const auto measure = [](const Engine::Ref<Engine::BoxCollider>& collider) {
        collider->SetEnabled(true);
        Engine::Box box = collider->Bounds();
        collider->SetEnabled(false);
        box.size = box.size * Share;
        return box;
    };

    const auto own = colliderOf(item);
    if (!own) return false;
    Engine::Box box = measure(own);
    const Vec3 scale = own->Object()->LocalScale();
    // An enlarged item is measured as if it had its normal size. A side of 2.5 at a scale of 1.25
    // first shrinks to 2.375 by Share and then becomes 1.9. Only the x scale decides whether this
    // happens.
    if (scale.x > 1) box.size = {box.size.x / scale.x, box.size.y / scale.y, box.size.z / scale.z};
    for (const NCafeItemPtr& other : NCafeManager::Data->GetAreaItems(NCafeManager::Scene->Area())) {
        const auto collider = colliderOf(*other);
        if (!collider || collider == own || !IsInSameLayer(item, *other) || NCafeManager::Utils->IsDefaultItem(other))
            continue;
        if (measure(collider).Overlaps(box)) return true;
    }
    return false;
}

bool NCafeHitGridController::CreateHitGrid() {
    const NCafeItemPtr item = NCafeManager::Data->GetItem(currGuid);
    const NCafeItemPtr surface = item ? NCafeManager::Data->GetItem(item->Parent) : nullptr;
    if (!item || !item->Pool || !item->Pool->Obj || !surface || !surface->Pool || !surface->Pool->Grid) return false;

    const auto& utils = NCafeManager::Utils;
    const bool isVertical = utils->IsWall(surface);
    const bool isCarpet = utils->IsFloor(surface) && utils->IsCarptet(item);
    // On a wall the cells lie in its plane. On a horizontal surface, a carpet on the floor uses
    // the floor offset and everything else the carpet offset.
    const float height = isVertical ? 0
                         : isCarpet ? NCafeManager::Settings->GridOffsetFloorY()
                                    : NCafeManager::Settings->GridOffsetCarpetY();
    for (const ObjectPtr& cells : {HitRed, HitGreen}) {
        if (!cells) continue;
        // The cell size comes from the grid of the surface, so the drawn cells match those the
        // item is placed on.
        CellMesh::Draw(cells->GetOrAdd<Engine::MeshHolder>(), {.size = item->Template->Size,
                                                               .cell = surface->Pool->Grid->Cell,
                                                               .height = height,
                                                               .isVertical = isVertical});
        cells->SetActive(false);
        cells->SetParent(item->Pool->Obj);
        utils->ResetTransform(cells, nullptr);
    }
    // Both colours are built together, so a later change of validity just switches objects on and
    // off.
    HitGreenAll = _CreateHitGrid(Type::GreenLine, *item);
    HitRedAll = _CreateHitGrid(Type::RedLine, *item);
    bCreateGridObj = true;
    return true;
}

// Lines along the borders of the item's cells run across the whole floor.
Engine::Ref<Engine::SceneObject> NCafeHitGridController::_CreateHitGrid(AILineType type, const NCafeItem& item) {
    constexpr float Step = 0.3f; // metres
    const auto floor = std::ranges::find(Floors, NCafeManager::Scene->Area(), &Floor::room);
    const ObjectPtr grid = floor == std::end(Floors) ? nullptr : Scene::Find(floor->grid, Include::Inactive);
    if (!grid) return nullptr;

    const ObjectPtr& object = item.Pool->Obj;
    // The holder stays on the item's object after its lines are freed, and is found again by name
    // the next time.
    ObjectPtr holder = object->Child(NameOf(type));
    if (!holder) {
        holder = Scene::New(NameOf(type), object);
        NCafeManager::Utils->ResetTransform(holder, nullptr);
    }
    // Keeps the lines along the axes of the world however the item is turned, which is why the
    // size has to be swapped below.
    holder->SetRotation(Engine::Rotation::Identity);
    FreeAll(type);

    Engine::Vec2 size = item.Template->Size;
    // A quarter turn exchanges the sides: a size of 2 by 1 covers 1 by 2 cells. Other angles keep
    // the size as it is.
    if (const float yaw = object->LocalAngles().y; yaw == 90 || yaw == 270) std::swap(size.x, size.y);
    const Vec3 ground = grid->Position();
    const auto addLines = [&](float cells, bool followsX) {
        // There is one line more than cells, for both outer borders. A size of 2 gives three
        // lines, at 0.3, 0 and -0.3 from the middle.
        for (int i = 0; static_cast<float>(i) < cells + 1; ++i) {
            const ObjectPtr line = Spawn(type, holder);
            if (!line) return;
            const float way = (cells * 0.5f - static_cast<float>(i)) * Step;
            const Vec3 offset = followsX ? Vec3{way, 0, 0} : Vec3{0, 0, way};
            line->SetLocalPosition(offset);
            const Vec3 place = line->Position();
            // The local position served to find where the border lies in the world. Just that
            // coordinate is kept; the others come from the floor, so the line is placed relative
            // to the floor and not to the item.
            line->SetPosition(followsX ? Vec3{place.x, ground.y, ground.z}
                                       : Vec3{ground.x + floor->shift, ground.y, place.z});
            line->SetLocalRotation(Engine::Rotation::Identity);
            line->GetOrAdd<FixedScale>()->Init(followsX, object, offset, floor->room);
        }
    };
    addLines(size.x, /*followsX=*/true);
    addLines(size.y, /*followsX=*/false);
    return holder;
}

// Adds markers without freeing earlier ones; updateHitGird calls HideAllIAObject first, or they
// would pile up. The way to the door is the same for each item and is looked up once.
void NCafeHitGridController::UpdateIAObject() {
    const bool isDoorReachable = NCafeManager::Utils->IsDoor2BaitaiReachable();
    for (const NCafeItemPtr& item : NCafeManager::Data->GetAreaItems(NCafeManager::Scene->Area()))
        if (NCafeManager::Utils->IsInSceneAndActive(item)) AddMarkers(*item, isDoorReachable);
}

void NCafeHitGridController::AddMarkers(const NCafeItem& item, bool isDoorReachable) {
    const auto& utils = NCafeManager::Utils;
    const auto& path = NCafeManager::Path;
    const auto room = static_cast<NCafeAreaType>(item.Room);
    // Only the moved item is tested for its place; the others count as valid.
    const bool isValid = item.Guid != currGuid || CheckItemPosValid(item.Guid);
    const auto isWalkable = [&](const ObjectPtr& point) {
        return path->IsWalkable(room, path->WorldPos2NearestGridPos(room, point->Position()).XY());
    };
    const auto forEachPoint = [&](const char* prefix, const auto& action) {
        for (const std::string& name : utils->GetItemPoints(item.Guid, prefix))
            if (const ObjectPtr point = utils->GetItemPoint(item.Guid, name)) action(name, point);
    };

    // Set by the girl points, so these have to come before the guest points. If no girl point is
    // reached, or the item has none, its guest points are red.
    bool canServe = false;
    forEachPoint("girl_", [&](const std::string&, const ObjectPtr& point) {
        const bool isReached =
            isValid && isWalkable(point) && path->NavIsReachalbe(utils->MakeCoffeePos(), point->Position());
        canServe = canServe || isReached;
        AddMarker(isReached ? Type::GirlIAGreen : Type::GirlIARed, item, point);
    });
    // A green guest point also needs a reachable door and a walkable way from BataiPos to the
    // point.
    forEachPoint("guest_", [&](const std::string&, const ObjectPtr& point) {
        const bool isReached = isValid && canServe && isDoorReachable && isWalkable(point) &&
                               path->NavIsReachalbe(utils->BataiPos(), point->Position());
        AddMarker(isReached ? Type::GuestIAGreen : Type::GuestIARed, item, point);
    });
    forEachPoint("event_", [&](const std::string& name, const ObjectPtr& point) {
        // "event_1" gets a marker, while "event_1_2" has a second underscore and is skipped. Event
        // points need a walkable cell but no path to it.
        if (std::ranges::count(name, '_') > 1) return; // a part of another point
        AddMarker(isValid && isWalkable(point) ? Type::GuestIAGreen : Type::GuestIARed, item, point);
    });
}

void NCafeHitGridController::AddMarker(AILineType type, const NCafeItem& item, const ObjectPtr& point) {
    // Relies on the item having a pool entry with an object; UpdateIAObject passes on just the
    // items that IsInSceneAndActive accepts.
    const ObjectPtr marker = Spawn(type, item.Pool->Obj);
    if (!marker) return;
    const bool isTouched = NCafeInput::Ins && NCafeInput::Ins->ClickObj() == item.Pool->Obj;
    NCafeManager::Scene->UpdateLayer(marker, isTouched, -1);
    NCafeManager::Utils->ResetTransform(marker, point);
}
} // namespace Game
