#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/scene/SceneObject.h"
#include <array>
#include <map>
#include <string>
#include <vector>

namespace Game {
// Streams the decoration of the battle royale's map around its object, which is the local squad's centre. The map's
// file divides the ground into square cells ("meshes"). The 3 x 3 cells around the object are loaded, and a cell is
// released when it is three cells away.
//
//     {"prefabTable": {"7": {"path": "Prefabs/Rock", "position": {"x": 3, "z": 4}, "scale": {"x": 1, "y": 1, "z": 1}}},
//      "meshInfo": {"0": {"originX": 0, "originZ": 0, "prefabsInfo": [7]}}}
class BigWorldLoader : public Engine::Component {
  public:
    // The cell's index along z plus 65,536 times its index along x, counted from cell 0. It wraps around.
    using CellId = std::uint32_t;

    static constexpr float MeshWidth = 20;  // metres along x
    static constexpr float MeshLength = 20; // metres along z

    enum Direction { PlusZ = 1, MinusZ, PlusX, MinusX };

    struct vector3 {
        float x = 0, y = 0, z = 0;
        DESCRIBE(vector3, (), x, y, z)
    };

    struct quaternion {
        float x = 0, y = 0, z = 0, w = 0;
        DESCRIBE(quaternion, (), x, y, z, w)
    };

    // One placed object.
    struct PrefabsInfo {
        int parentId = 0; // of a ParentObjectId
        std::string path;
        vector3 position;
        quaternion rotation;
        vector3 scale;
        int LightmapIndex = 0;
        float OffsetX = 0, OffsetY = 0, OffsetZ = 0, OffsetW = 0; // the lightmap's scale and offset

        DESCRIBE(PrefabsInfo, (), parentId, path, position, rotation, scale, LightmapIndex, OffsetX, OffsetY, OffsetZ,
                 OffsetW)
    };

    // One cell: its lower corner, and the objects that reach into it.
    struct OriginPrefabs {
        float originX = 0;
        float originZ = 0;
        std::vector<int> prefabsInfo;

        DESCRIBE(OriginPrefabs, (), originX, originZ, prefabsInfo)
    };

    // The map's file.
    struct SaveInfo {
        Engine::OrderedMap<int, PrefabsInfo> prefabTable;
        Engine::OrderedMap<CellId, OriginPrefabs> meshInfo;

        // Reads the file of the active scene; a missing one is empty.
        static SaveInfo Load();

        DESCRIBE(SaveInfo, (), prefabTable, meshInfo)
    };

    // Returns the path of a scene's file, which its "_Client" and "_Server" twins share.
    static std::string GetSavePath(const std::string& sceneName);
    // A cell's lower edges belong to it, its upper ones to the next.
    static bool inMesh(Engine::Vec3 pos, const OriginPrefabs& one);
    // Returns the cell that lies `instance` cells away, or 0 for an unknown direction.
    static CellId getMoveMeshId(CellId originPos, int direction, int instance);
    // Returns a cell and the eight around it.
    static std::array<CellId, 9> BlockAround(CellId center);
    // Returns the cell under a position, in the grid that cell 0 anchors.
    static CellId CellAt(Engine::Vec3 pos, const OriginPrefabs& cellZero);

    // These throw if the file has no cell 0.
    CellId posGetMeshId(Engine::Vec3 pos) const;
    CellId posGetMeshId(float x, float z) const;

    // Reads the file of the active scene. `infoPath` only appears in the message of a failure.
    void GetScenceInfo(const std::string& infoPath);
    // Loads the cells around a place that the squad has been teleported to, and releases those left behind.
    void MoveTo(Engine::Vec3 position);

    void Created() override;
    void Frame() override;

    DESCRIBE(BigWorldLoader, (Engine::Component), GetSavePath, getMoveMeshId, GetScenceInfo, MoveTo)

  private:
    struct PrefabReference {
        int reference = 0; // loaded cells that list the object
        Engine::Ref<Engine::SceneObject> obj;
    };

    const OriginPrefabs* CurrentCell() const;
    void setPos(Engine::Vec3 position);
    bool CheckAndLoad();
    void MoveMesh(int alongX, int alongZ);
    void LoadMesh();
    void LoadCell(CellId id);
    bool Acquire(int objectId);
    void Release(int objectId);
    void CheckAndUnload();

    SaveInfo infos; // cells that the squad enters outside the map are added
    std::map<int, PrefabReference> reference;
    std::map<CellId, std::vector<int>> curMesh; // the loaded cells, with the objects that each holds on to
    CellId curPos = 0;
    bool hasCurrentCell = false;
};
} // namespace Game
