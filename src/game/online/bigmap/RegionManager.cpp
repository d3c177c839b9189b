/*
 * Tracks each loose object twice: in the list of its cell, and in a map from its id to that cell.
 * The two must change together, as they do in Add and RemoveObject. init has to succeed first,
 * because without cells each Add is refused. Changes only mark the views whose nine cells include
 * the place; Update then collects the objects of those cells into the player's status, as it does
 * when a player enters another cell.
 */
#include "game/online/bigmap/RegionManager.h"
#include "core/Logger.h"
#include "game/assets/AssetCache.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/bigmap/PlayerStatusRegion.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/ChickenDropManager.h"

namespace Online {
using namespace Engine;
using namespace Game;
using Region = RegionManager::Region;

// ---- The map and the views

void RegionManager::init() {
    // The map is read once and kept until Clear; if reading fails, the views stay as they were.
    if (!originZero && !LoadCells()) return;

    // New views start out stale, so the next Update fills each player's status even if nobody
    // moves.
    playerView.clear();
    for (const auto& player : Fight::Players())
        if (const auto girl = player->team->GetMember(0); girl && !player->isRobot)
            playerView.push_back({.player = player, .curmesh = posGetMeshId(girl->Position())});
}

bool RegionManager::LoadCells() {
    const auto cells = BigWorldLoader::SaveInfo::Load().meshInfo;
    const auto* cellZero = cells.Find(CellId{0});
    if (!cellZero) {
        Logger::Error("Level102_1.json 配置表出错!!");
        return false;
    }

    originZero = *cellZero;
    // Empty cells need an entry too, because Add takes a missing one to mean outside the map.
    for (const auto& [id, cell] : cells) regions.try_emplace(id);
    changeHandle_Register();
    return true;
}

void RegionManager::changeHandle_Register() {
    const std::pair<DropType, ChangeHandle> handlers[] = {
        {DropType::Weapon, &ChickenDropManager::ReduceItemClientCallBack},
        {DropType::Skill, &ChickenDropManager::EmptyCallBack},
        {DropType::Bullet, &ChickenDropManager::EmptyCallBack},
        {DropType::DisappearEffect, &ChickenDropManager::EmptyCallBack}};

    for (const auto& [kind, handler] : handlers)
        for (const auto& row : ChickenDropManager::ins().GetDropPoolConfigByType(kind))
            changeHandles[row->ID] = handler;
}

// The static idPool lives on, so ids continue from the last one instead of starting at 1.
void RegionManager::Clear() { *this = {}; }

RegionManager::CellId RegionManager::posGetMeshId(Vec3 pos) const {
    return originZero ? BigWorldLoader::CellAt(pos, *originZero) : 0;
}

void RegionManager::Update() {
    for (PlayerRegion& view : playerView) {
        const auto player = view.player.lock();
        const auto girl = player ? player->team->GetMember(0) : nullptr;
        // The view keeps its flag, so a stale one is refreshed once the first member is there
        // again.
        if (!girl) continue;

        const CellId cell = posGetMeshId(girl->Position());
        if (cell == view.curmesh && !view.isStale) continue;

        view.curmesh = cell;
        view.isStale = false;
        Synchronize(*player, cell);
    }
}

// The refresh waits for Update, so that many changes in one step cost one snapshot.
void RegionManager::MarkChanged(CellId cell) {
    // A view centred on cell 65,537 covers 0 to 2, 65,536 to 65,538 and 131,072 to 131,074, so a
    // change in cell 3 leaves it alone.
    for (PlayerRegion& view : playerView)
        if (std::ranges::count(BigWorldLoader::BlockAround(view.curmesh), cell) > 0) view.isStale = true;
}

void RegionManager::Synchronize(RoomPlayer& player, CellId center) {
    // Uses find because indexing would create cells off the map, and Add would then accept them.
    for (const CellId cell : BigWorldLoader::BlockAround(center))
        if (const auto objects = regions.find(cell); objects != regions.end())
            std::ranges::copy(objects->second, std::back_inserter(SynchronizeBuff));

    player.playerStatus->playerStatusRegion().Update(SynchronizeBuff);
    SynchronizeBuff.clear();
}

// ---- The objects

// Returns the next id that no object has, or 0 if all are taken.
int RegionManager::getId() const {
    // Past this test at least one id is free, so the loop below ends.
    if (std::ssize(id_regionId) >= MaxId) return 0;

    do {
        // After 65,535 comes 1, so 0 is never handed out and can stand for failure.
        idPool = idPool % MaxId + 1;
    } while (id_regionId.contains(idPool));
    return idPool;
}

std::shared_ptr<Region> RegionManager::Add(Region region) {
    const CellId cell = posGetMeshId(region.pos);
    if (!regions.contains(cell)) return nullptr;

    region.id = getId();
    if (region.id == 0) return nullptr;
    if (region.param.empty()) region.param = {0};

    id_regionId[region.id] = cell;
    MarkChanged(cell);
    return regions[cell].emplace_back(std::make_shared<Region>(std::move(region)));
}

std::shared_ptr<Region> RegionManager::AddObject(Vec3 pos, int typeId, const Parameters& param) {
    const auto region = Add({.type = typeId, .pos = pos, .param = param});
    if (!region) return nullptr;

    if (const auto row = ChickenDropManager::ins().GetDropPoolConfigByID(typeId))
        region->obj = AssetCache::Alloc(row->Path, AssetType::Prefab, pos);
    // The object stays listed without a scene object, so clients can still be told of it.
    if (!region->obj) {
        Logger::Error("{0}类型物件{1}加载失败，请检查", typeId, region->id);
        return region;
    }

    region->obj->SetName(std::to_string(region->id));
    if (changeHandles.contains(typeId)) changeHandles[typeId](region->obj, region->param);
    return region;
}

int RegionManager::AddForClients(Region region) {
    const auto added = Add(std::move(region));
    return added ? added->id : 0;
}

int RegionManager::AddObject_NonAlloc(Vec3 pos, int typeId, const Parameters& param) {
    return AddForClients({.type = typeId, .pos = pos, .param = param});
}

int RegionManager::AddObject_NonAlloc(Vec3 pos, Vec3 scale, int typeId, const Parameters& param) {
    return AddForClients({.type = typeId, .pos = pos, .scale = scale, .param = param});
}

int RegionManager::AddObject_NonAlloc(Vec3 pos, Rotation rotate, int typeId, const Parameters& param) {
    return AddForClients({.type = typeId, .pos = pos, .rotate = rotate, .param = param});
}

int RegionManager::AddObject_NonAlloc(Vec3 pos, Vec3 scale, Rotation rotate, int typeId, const Parameters& param) {
    return AddForClients({.type = typeId, .pos = pos, .scale = scale, .rotate = rotate, .param = param});
}

std::shared_ptr<Region> RegionManager::Find(int id) const {
    const auto cell = id_regionId.find(id);
    if (cell == id_regionId.end()) return nullptr;

    // There is no test for a miss, because an id in the map is also in its cell's list.
    return *std::ranges::find(regions.at(cell->second), id, &Region::id);
}

void RegionManager::ChangeObject(int guid, const Parameters& param) {
    const auto region = Find(guid);
    if (!region) return;

    MarkChanged(id_regionId[guid]);
    if (!changeHandles.contains(region->type)) return;

    region->param = param;
    // The scene object is null if the region was added for clients only, so handlers must accept
    // that.
    changeHandles[region->type](region->obj, param);
}

void RegionManager::RemoveObject(int id) {
    const auto region = Find(id);
    if (!region) return;

    const CellId cell = id_regionId[id];
    std::erase(regions[cell], region);
    id_regionId.erase(id);
    MarkChanged(cell);

    // Statuses may still share the region until their next Update, so its reference is cleared.
    if (region->obj) AssetCache::Free(std::exchange(region->obj, nullptr));
}
} // namespace Online
