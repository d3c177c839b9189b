#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/render/Material.h"
#include "features/cafe/grid/CellGrid.h"
#include "features/cafe/room/pieces/DiyObjData.h"

namespace Game {
// The grid of a piece of a room.
class RoomDiyGridInfo : public CellGrid {
  public:
    RoomDiyGridInfo() = default;

    explicit RoomDiyGridInfo(const CellGrid& cells) : CellGrid(cells) {}

    // For the floor: places the grid so that it shows for the selected piece, just below it or below a carpet.
    void UpdatePosition(const DiyObjData::Ptr& selected, const DiyObjData::Ptr& owner) const;
};

// A loaded model with its grid, or a scene that stands in for one.
struct RoomDiyPoolInfo {
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    bool bUse = false;    // a piece has it
    std::uint32_t id = 0; // that one
    ObjectPtr obj;
    std::shared_ptr<RoomDiyGridInfo> gridInfo;
    std::string sceneName; // empty for a model
};

// Turns the pieces of a room into scene objects. Models that a piece no longer needs wait for the next one of its kind,
// so that editing and room changes load nothing again.
class RoomDiyPool {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Loaded = std::function<void(const ObjectPtr&)>;

    void Init();
    void OnDestroy();

    // Gives a piece its model. Always calls back, with null if there is no model; for a scene that happens later.
    void LoadObject(int objIndex, std::uint32_t objId, const ObjectPtr& parent, const Loaded& pOnLoadEnd);
    // Takes the model of a piece back. Returns false if it has none.
    bool ReleaseObject(int objIndex, std::uint32_t objId);

    ObjectPtr GetMeshTemplate() const { return ObjMeshTemplate; }

    // The prefab of an effect, or null.
    ObjectPtr GetActionParticle(const std::string& path) const { return dicParticles.Get(path); }

  private:
    using InfoPtr = std::shared_ptr<RoomDiyPoolInfo>;

    void LoadParticles();
    void BindFixedObjects();
    void BindFixedObject(int objId);
    void LoadDefaultObjects();
    InfoPtr LoadModel(const DiyObjCfg& row, std::uint32_t objId);
    static void Give(const InfoPtr& entry, std::uint32_t objId, const ObjectPtr& parent);
    Engine::Ref<Engine::MeshHolder> NewGridMesh(const ObjectPtr& parent, std::uint32_t objId, Engine::Vec3 offset,
                                                const std::string& style) const;

    ObjectPtr TransParent; // of the free models
    ObjectPtr ObjMeshTemplate;
    Engine::OrderedMap<int, std::vector<InfoPtr>> DicPools; // by template
    Engine::OrderedMap<std::string, ObjectPtr> dicParticles;
};
} // namespace Game
