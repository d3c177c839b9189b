#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "features/cafe/frame/NCafeController.h"
#include "features/cafe/grid/NCafeGrid.h"
#include "features/cafe/items/NCafeItem.h"
#include "game/effects/props/NCafeAreaType.h"
#include <map>

namespace Game {
// The scene object of an item, with the grid on which others can stand.
struct NCafePoolItem {
    std::uint32_t Guid = 0; // of the item
    Engine::Ref<Engine::SceneObject> Obj;
    std::shared_ptr<NCafeGrid> Grid;
    bool Used = false;             // it was given to an item
    std::weak_ptr<NCafeItem> Item; // that one

    DESCRIBE(NCafePoolItem, (), Guid, Obj, Grid, Used)
};

// Kinds and colours of grids, as materials are found by.
DEFINE_ENUM(NCafeGridKind, int, Floor = 1, Wall)
DEFINE_ENUM(NCafeGridColor, int, White = 1, Green, Red)

// Turns items into scene objects: loads their models, draws the grids on them, and gives the fixed items the objects
// that the scene has for them. It also knows each room's wallpaper. Everything loads within the call.
class NCafePoolController : public NCafeController {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using MaterialPtr = Engine::Ref<Engine::Material>;
    using Materials = std::vector<MaterialPtr>;
    using Loaded = Engine::Callback<void(ObjectPtr)>;

    void OnEnter() override;
    void OnLeave() override;

    // Loads the model of a template for an item, and calls back before it returns, with null after a failure.
    void LoadItem(std::uint32_t id, std::uint32_t guid, const ObjectPtr& parent, const Loaded& onCompleted);
    // Gives a loaded model to an item. Returns null if there is no such model or item.
    ObjectPtr UsePoolItem(std::uint32_t id, std::uint32_t guid, int index, const ObjectPtr& parent);
    // Destroys an item's model. Returns false if it has none that was loaded here.
    bool UnloadItem(std::uint32_t id, std::uint32_t guid);

    Materials GridMaterial(int kind, int colour) const;

    // Returns the mesh of a new grid object, which is hidden until someone shows it.
    Engine::Ref<Engine::MeshHolder> NewMeshFilter(const ObjectPtr& parent, std::uint32_t guid, Engine::Vec3 offset,
                                                  const Materials& materials);

    // The wallpaper of a room, which its other walls, doors and windows take over.
    MaterialPtr WallMat(NCafeAreaType area) const;
    void OnChangeWallMat(NCafeAreaType area, const MaterialPtr& material);
    void UpdateWallTex(NCafeAreaType area);
    // Gives one material the picture and colour of another.
    static void CopyWallLook(const MaterialPtr& from, const MaterialPtr& to);

    // All that the cafe makes in its scene hangs below it, but for the furniture. Null outside the scene.
    const ObjectPtr& Root() const { return root; }

    void SetRoot(const ObjectPtr& value) { root = value; }

  private:
    using PoolItemPtr = std::shared_ptr<NCafePoolItem>;

    void LoadGridMaterils();
    void HandleFixedItemPool();
    void BindFixedItem(std::uint32_t id);
    ObjectPtr LoadModel(const NCafeItemTemplate& row, std::uint32_t guid, const ObjectPtr& parent);
    std::shared_ptr<NCafeGrid> NewGrid(const NCafeItemTemplate& row, const ObjectPtr& object, std::uint32_t guid);

    ObjectPtr root;
    ObjectPtr MeshTemplate;                                               // every grid object is a copy of it
    Engine::OrderedMap<std::uint32_t, std::vector<PoolItemPtr>> DicPools; // the loaded models, by template
    std::vector<PoolItemPtr> fixedItems;                                  // their objects belong to the scene
    std::map<std::pair<int, int>, Materials> gridMateril;                 // by kind and colour
    std::map<NCafeAreaType, MaterialPtr> wallMats;

    DESCRIBE_CLASS(NCafePoolController, (NCafeController)) {
        MEMBERS(NCafePoolController, LoadItem, UsePoolItem, UnloadItem, GridMaterial, NewMeshFilter, WallMat,
                OnChangeWallMat, UpdateWallTex)
        d.Property("Root", &NCafePoolController::Root, &NCafePoolController::SetRoot);
    }
};
} // namespace Game
