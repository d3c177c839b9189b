#include "game/online/bigmap/BigWorldLoader.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/text/Json.h"
#include "game/assets/AssetCache.h"
#include "game/utils/ParentObjectId.h"

namespace Game {
using namespace Engine;
using CellId = BigWorldLoader::CellId;
REGISTER(BigWorldLoader, BigWorldLoader::vector3, BigWorldLoader::quaternion, BigWorldLoader::PrefabsInfo,
         BigWorldLoader::OriginPrefabs, BigWorldLoader::SaveInfo)

namespace {
constexpr CellId StepAlongX = 65'536;
constexpr float KeptMetres = 40; // between the origins of a loaded cell and of the current one

CellId Moved(CellId from, int alongX, int alongZ) {
    return from + static_cast<CellId>(alongZ) + static_cast<CellId>(alongX) * StepAlongX;
}

int CellsAlongX(Vec3 pos, const BigWorldLoader::OriginPrefabs& from) {
    return Floor((pos.x - from.originX) / BigWorldLoader::MeshWidth);
}

int CellsAlongZ(Vec3 pos, const BigWorldLoader::OriginPrefabs& from) {
    return Floor((pos.z - from.originZ) / BigWorldLoader::MeshLength);
}

void Place(SceneObject& object, const BigWorldLoader::PrefabsInfo& info) {
    object.SetPosition({info.position.x, info.position.y, info.position.z});
    object.SetRotation({info.rotation.x, info.rotation.y, info.rotation.z, info.rotation.w});
    object.SetLocalScale({info.scale.x, info.scale.y, info.scale.z});

    if (const auto* anchor = ParentObjectId::table.Find(info.parentId); anchor && *anchor)
        object.SetParent((*anchor)->Object());

    if (const auto renderer = object.Get<MeshRenderer>()) {
        renderer->lightmap = info.LightmapIndex;
        renderer->lightmapPlace = {info.OffsetX, info.OffsetY, info.OffsetZ, info.OffsetW};
    }
}
} // namespace

// ---- The file and its grid

std::string BigWorldLoader::GetSavePath(const std::string& sceneName) {
    const std::string map = Text::Replace(Text::Replace(sceneName, "_Client", ""), "_Server", "");
    return Text::Format("Assets/_Game/Setting/Pvp/BigScenes/{0}.json", map);
}

BigWorldLoader::SaveInfo BigWorldLoader::SaveInfo::Load() {
    const std::string path = GetSavePath(Scene::Active()->Name());
    SaveInfo file;
    Log::Guard(path, [&] { file = Json::Read<SaveInfo>(Assets::LoadText(path)).value_or(SaveInfo()); });
    return file;
}

void BigWorldLoader::GetScenceInfo(const std::string& infoPath) {
    infos = SaveInfo::Load();
    if (infos.meshInfo.empty()) Logger::Error("{0}配置为空或错误！！", infoPath);
}

bool BigWorldLoader::inMesh(Vec3 pos, const OriginPrefabs& one) {
    const float dx = pos.x - one.originX;
    const float dz = pos.z - one.originZ;
    return dx >= 0 && dx < MeshWidth && dz >= 0 && dz < MeshLength;
}

CellId BigWorldLoader::getMoveMeshId(CellId originPos, int direction, int instance) {
    const auto cells = static_cast<CellId>(instance);
    switch (direction) {
    case PlusZ:
        return originPos + cells;
    case MinusZ:
        return originPos - cells;
    case PlusX:
        return originPos + cells * StepAlongX;
    case MinusX:
        return originPos - cells * StepAlongX;
    default:
        return 0;
    }
}

std::array<CellId, 9> BigWorldLoader::BlockAround(CellId center) {
    const auto at = [&](int alongX, int alongZ) { return Moved(center, alongX, alongZ); };
    return {center, at(0, 1), at(1, 1), at(0, -1), at(-1, -1), at(1, 0), at(1, -1), at(-1, 0), at(-1, 1)};
}

CellId BigWorldLoader::CellAt(Vec3 pos, const OriginPrefabs& cellZero) {
    return Moved(0, CellsAlongX(pos, cellZero), CellsAlongZ(pos, cellZero));
}

CellId BigWorldLoader::posGetMeshId(Vec3 pos) const { return CellAt(pos, infos.meshInfo.at(CellId{0})); }

CellId BigWorldLoader::posGetMeshId(float x, float z) const { return posGetMeshId({x, 0, z}); }

// ---- Following the squad

void BigWorldLoader::Created() {
    GetScenceInfo({});
    MoveTo(Object()->Position());
}

void BigWorldLoader::Frame() {
    if (CheckAndLoad()) CheckAndUnload();
}

void BigWorldLoader::MoveTo(Vec3 position) {
    setPos(position);
    LoadMesh();
    CheckAndUnload();
}

const BigWorldLoader::OriginPrefabs* BigWorldLoader::CurrentCell() const {
    return hasCurrentCell ? infos.meshInfo.Find(curPos) : nullptr;
}

// Outside all cells, the current one stays.
void BigWorldLoader::setPos(Vec3 position) {
    for (const auto& [id, cell] : infos.meshInfo) {
        if (!inMesh(position, cell)) continue;

        curPos = id;
        hasCurrentCell = true;
        return;
    }
}

// Returns true if the object has entered another cell.
bool BigWorldLoader::CheckAndLoad() {
    const Vec3 position = Object()->Position();
    const OriginPrefabs* cell = CurrentCell();
    if (cell && inMesh(position, *cell)) return false;

    if (cell)
        MoveMesh(CellsAlongX(position, *cell), CellsAlongZ(position, *cell));
    else
        setPos(position);
    if (!CurrentCell()) return false;

    LoadMesh();
    return true;
}

// Beyond the map, empty cells continue the grid.
void BigWorldLoader::MoveMesh(int alongX, int alongZ) {
    const OriginPrefabs& from = *CurrentCell();
    const OriginPrefabs empty{.originX = from.originX + MeshWidth * static_cast<float>(alongX),
                              .originZ = from.originZ + MeshLength * static_cast<float>(alongZ)};
    curPos = Moved(curPos, alongX, alongZ);
    infos.meshInfo.try_emplace(curPos, empty);
}

// ---- Loading and releasing

void BigWorldLoader::LoadMesh() {
    for (const CellId id : BlockAround(curPos)) LoadCell(id);
}

void BigWorldLoader::LoadCell(CellId id) {
    const OriginPrefabs* cell = infos.meshInfo.Find(id);
    if (!cell || curMesh.contains(id)) return;

    std::vector<int>& held = curMesh[id];
    for (const int objectId : cell->prefabsInfo)
        if (Acquire(objectId)) held.push_back(objectId);
}

// Counts one more user of an object, and makes it for the first. Returns false if it can't be made.
bool BigWorldLoader::Acquire(int objectId) {
    if (const auto shown = reference.find(objectId); shown != reference.end()) {
        ++shown->second.reference;
        return true;
    }

    const PrefabsInfo* info = infos.prefabTable.Find(objectId);
    if (!info) {
        Logger::Error("A cell of the map lists object {0}, which is not in its \"prefabTable\".", objectId);
        return false;
    }

    const auto object = AssetCache::Alloc(info->path, AssetType::Prefab);
    if (!object) {
        Logger::Error("找不到prefab:{0}", info->path);
        return false;
    }

    Place(*object, *info);
    reference[objectId] = {.reference = 1, .obj = object};
    return true;
}

void BigWorldLoader::Release(int objectId) {
    PrefabReference& shown = reference.at(objectId);
    if (--shown.reference > 0) return;

    AssetCache::Free(shown.obj);
    reference.erase(objectId);
}

void BigWorldLoader::CheckAndUnload() {
    const OriginPrefabs* current = CurrentCell();
    if (!current) return;

    const auto isFar = [&](CellId id) {
        const OriginPrefabs* cell = infos.meshInfo.Find(id);
        return cell && (std::abs(cell->originX - current->originX) > KeptMetres ||
                        std::abs(cell->originZ - current->originZ) > KeptMetres);
    };

    for (const auto& [id, held] : curMesh) {
        if (!isFar(id)) continue;
        for (const int objectId : held) Release(objectId);
    }
    std::erase_if(curMesh, [&](const auto& loaded) { return isFar(loaded.first); });
}
} // namespace Game
