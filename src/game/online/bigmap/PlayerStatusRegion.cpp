/*
 * Sends the objects near a player as one binary snapshot and rebuilds them as scene objects on the
 * receiving side. The sender calls Update and then Write; Read parses the whole body before it
 * changes anything, prepares the pools on the first complete one and passes the result to Apply.
 * Apply frees what has gone, refreshes what stays and leaves newcomers to Show. The pools are
 * shared by every instance in the process, while regions belongs to one instance.
 */
#include "game/online/bigmap/PlayerStatusRegion.h"
#include "core/Logger.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/online/link/MemStream.h"
#include "game/online/link/Plausible.h"
#include "game/online/royale/ChickenDropManager.h"
#include <set>

namespace Online {
using namespace Engine;
using namespace Game;
using Region = RegionManager::Region;
using ObjectRef = RegionManager::ObjectRef;

namespace {
// ---- The body

constexpr int ShortBytes = 2;
constexpr int FlagBytes = 1;
constexpr int Vec3Bytes = 12;
constexpr int RotationBytes = 16;

// Only values from 0 to 65,535 survive the trip: 65,537 would arrive as 1, and -1 as 65,535.
void WriteLow16(MemWrite& write, auto value) { write.WriteUShort(static_cast<std::uint16_t>(value)); }

// ReadRegion must follow the same order and sizes. An entry without scale or rotation and with one
// parameter takes 22 bytes: 4 for id and type, 12 for the position, 2 for the flags, 2 for the
// count and 2 for the parameter.
void WriteRegion(MemWrite& write, const Region& region) {
    WriteLow16(write, region.id);
    WriteLow16(write, region.type);
    write.WriteVec3(region.pos);

    write.WriteBool(region.scale.has_value());
    if (region.scale) write.WriteVec3(*region.scale);
    write.WriteBool(region.rotate.has_value());
    if (region.rotate) write.WriteQuaternion(*region.rotate);

    WriteLow16(write, region.param.size());
    for (const int value : region.param) WriteLow16(write, value);
}

// Returns nothing if the entry is cut off.
std::optional<Region> ReadRegion(MemReader& reader) {
    const auto lacks = [&](int bytes) { return reader.GetRemainderLength() < bytes; };
    // Each test reaches up to the next flag or count, here 17 bytes, so that no read runs past the
    // end.
    if (lacks(2 * ShortBytes + Vec3Bytes + FlagBytes)) return {};

    Region region;
    region.id = reader.ReadUShort();
    region.type = reader.ReadUShort();
    region.pos = Plausible(reader.ReadVec3());

    const bool hasScale = reader.ReadBool();
    if (lacks((hasScale ? Vec3Bytes : 0) + FlagBytes)) return {};
    if (hasScale) region.scale = Plausible(reader.ReadVec3());

    const bool hasRotation = reader.ReadBool();
    if (lacks((hasRotation ? RotationBytes : 0) + ShortBytes)) return {};
    if (hasRotation) region.rotate = Plausible(reader.ReadQuaternion());

    const int count = reader.ReadUShort();
    if (lacks(count * ShortBytes)) return {};
    for (int i = 0; i < count; ++i) region.param.push_back(reader.ReadUShort());
    // Handlers thus find at least one parameter, as RegionManager::Add ensures on the server.
    if (count == 0) region.param = {0};
    return region;
}

std::optional<std::vector<Region>> ReadSnapshot(MemReader& reader) {
    if (reader.GetRemainderLength() < ShortBytes) return {};

    std::vector<Region> snapshot;
    for (int left = reader.ReadUShort(); left > 0; --left) {
        auto region = ReadRegion(reader);
        // A partial list would make Apply remove the objects that it lacks.
        if (!region) return {};
        snapshot.push_back(std::move(*region));
    }
    return snapshot;
}

// ---- The pools

struct ObjPoolNode {
    ObjectRef templateObj;
    std::deque<ObjectRef> pool; // idle copies
};

std::map<int, ObjPoolNode> ObjPool; // by row of the loot pool

// Gives a used copy and its children the template's scales. Returns false if its children have changed.
bool setObjInitScale(const SceneObject& templateObj, SceneObject& obj) {
    obj.SetLocalScale(templateObj.LocalScale());
    if (obj.ChildCount() != templateObj.ChildCount()) return false;

    for (int i = 0; i < obj.ChildCount(); ++i) obj.Child(i)->SetLocalScale(templateObj.Child(i)->LocalScale());
    return true;
}

// Returns an object that shows the row, or null if its prefab can't be loaded.
ObjectRef Alloc(const DropItemPoolConfig& row) {
    ObjPoolNode& node = ObjPool[row.ID];
    if (!node.templateObj) {
        const auto prefab = Assets::Load<SceneObject>(row.Path, Cache::Unload::Temp10);
        return prefab ? Scene::Copy(prefab) : nullptr;
    }

    if (!node.pool.empty()) {
        const ObjectRef idle = node.pool.front();
        node.pool.pop_front();
        if (idle && setObjInitScale(*node.templateObj, *idle)) return idle;
        Scene::Destroy(idle);
    }
    return Scene::Copy(node.templateObj);
}

void Free(Region& region) {
    // Taking the reference out first makes a second call for the same region do nothing.
    const ObjectRef obj = std::exchange(region.obj, nullptr);
    if (!obj) return;

    obj->SetActive(false);
    ObjPool[region.type].pool.push_back(obj);
}

void Place(const Region& region, const DropItemPoolConfig& row) {
    SceneObject& obj = *region.obj;
    obj.SetLayerBelow(Layers::Default);
    // Init and Free switch templates and idle objects off, so a reused one must be switched on.
    obj.SetActive(true);
    obj.SetPosition(region.pos);
    obj.SetParent(Scene::Active()->Roots().front());
    obj.SetName(std::to_string(region.id));

    const std::vector<int>& usual = row.DefaultScale;
    if (region.scale)
        obj.SetLocalScale(*region.scale);
    else if (usual.size() >= 3)
        obj.SetLocalScale({static_cast<float>(usual[0]), static_cast<float>(usual[1]), static_cast<float>(usual[2])});
    else
        Logger::Error("物件{0}缩放配置错误！！", region.type);

    if (region.rotate) obj.SetRotation(*region.rotate);
}

// Returns false if the type has no handler.
bool ApplyParameters(const Region& region) {
    const auto handler = RegionManager::changeHandles.find(region.type);
    if (handler == RegionManager::changeHandles.end()) return false;

    handler->second(region.obj, region.param);
    return true;
}
} // namespace

void PlayerStatusRegion::Init() {
    const auto& rows = ChickenDropManager::ins().dicDropItemPoolConfig;
    for (const auto& [id, row] : rows) {
        ObjPoolNode& node = ObjPool[id];
        // Init runs again for each instance that reads its first complete body; a template that
        // exists keeps its idle copies.
        if (node.templateObj) continue;

        node = {.templateObj = AssetCache::Alloc(row->Path, AssetType::Prefab)};
        if (node.templateObj) node.templateObj->SetActive(false);
    }

    for (const auto& [id, node] : ObjPool) {
        if (rows.contains(id)) continue;

        Scene::Destroy(node.templateObj);
        for (const ObjectRef& idle : node.pool) Scene::Destroy(idle);
    }
    std::erase_if(ObjPool, [&](const auto& entry) { return !rows.contains(entry.first); });
}

void PlayerStatusRegion::Destroy() { ObjPool.clear(); }

void PlayerStatusRegion::Update(const std::vector<std::shared_ptr<Region>>& regionList) {
    regions.clear();
    // The regions are shared with the caller, so a later change to one shows in the next Write.
    for (const auto& region : regionList) regions.try_emplace(region->id, region);
    UpdateVersion();
}

void PlayerStatusRegion::Write(MemWrite& write) {
    WriteLow16(write, regions.size());
    for (const auto& [id, region] : regions) WriteRegion(write, *region);
}

void PlayerStatusRegion::Read(MemReader& reader) {
    const auto snapshot = ReadSnapshot(reader);
    if (!snapshot) {
        Logger::Error("The room server's list of world objects is cut off.");
        return;
    }

    if (!std::exchange(isInited, true)) Init();
    Apply(*snapshot);
}

void PlayerStatusRegion::Apply(const std::vector<Region>& snapshot) {
    // Ids are used again, so one with another type or place is another object.
    std::set<int> gone;
    // Starts with all known ids and strikes out those that match in type and place. If id 7 was
    // type 3 and now arrives as type 5, it stays in the set, is freed and is then shown anew.
    for (const auto& [id, region] : regions) gone.insert(id);
    for (const Region& received : snapshot) {
        const auto known = regions.Get(received.id);
        if (known && known->type == received.type && known->pos == received.pos) gone.erase(received.id);
    }

    // This must come before the next loop, which would otherwise take the old object for the new
    // one with its id.
    for (const int id : gone) {
        Free(*regions.at(id));
        regions.erase(id);
    }

    for (const Region& received : snapshot) {
        if (const auto known = regions.Get(received.id)) {
            // Only the parameters are taken over; scale and rotation stay as first shown.
            known->param = received.param;
            ApplyParameters(*known);
        } else {
            Show(received);
        }
    }
}

void PlayerStatusRegion::Show(const Region& received) {
    const auto row = ChickenDropManager::ins().GetDropPoolConfigByID(received.type);
    if (!row) {
        Logger::Error("不存在类型ID为 {0} 的资源记录！", received.type);
        return;
    }

    const auto region = std::make_shared<Region>(received);
    region->obj = Alloc(*row);
    // Nothing is recorded on failure, so the next snapshot that lists the object tries again.
    if (!region->obj) return;

    Place(*region, *row);
    // Recording the region even if its type has no handler keeps later snapshots from allocating
    // it again.
    regions[region->id] = region;
    if (ApplyParameters(*region)) return;

    Logger::Error("没有handle！！！！！！类型为{0}", region->type);
    Free(*region);
}
} // namespace Online
