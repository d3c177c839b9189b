#pragma once
#include "engine/routine/Callback.h"
#include "game/online/bigmap/BigWorldLoader.h"
#include <memory>
#include <optional>

namespace Online {
class RoomPlayer;

// Keeps the loose objects of a battle royale's map by cell, on the room server, and puts those in the 3 x 3 cells
// around each player into that player's PlayerStatusRegion.
class RegionManager {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;
    using Parameters = std::vector<int>;
    // Applies an object's parameters to the scene object that shows it.
    using ChangeHandle = Engine::Callback<void(const ObjectRef& obj, const Parameters& param)>;

    static constexpr int MaxId = 65'535; // ids travel in 16 bits

    // One world object.
    struct Region {
        int type = 0; // its row of the loot pool
        int id = 0;
        Engine::Vec3 pos;
        std::optional<Engine::Vec3> scale;
        std::optional<Engine::Rotation> rotate;
        Parameters param;
        ObjectRef obj; // what shows it in this process, if anything
    };

    // By row of the loot pool. Clients show only objects whose type has a handler.
    static inline std::map<int, ChangeHandle> changeHandles;

    // Reads the map's cells, unless it has them, and gives each player with a squad a new view.
    void init();
    // Forgets the map, its objects and the players.
    void Clear();
    // Refreshes the views of players who have changed cell, or in whose cells something has changed.
    void Update();

    // Adds an object and makes its scene object. Returns null outside the map.
    std::shared_ptr<Region> AddObject(Engine::Vec3 pos, int typeId, const Parameters& param);
    // These add an object that only clients show, and return its id; 0 outside the map.
    int AddObject_NonAlloc(Engine::Vec3 pos, int typeId, const Parameters& param);
    int AddObject_NonAlloc(Engine::Vec3 pos, Engine::Vec3 scale, int typeId, const Parameters& param);
    int AddObject_NonAlloc(Engine::Vec3 pos, Engine::Rotation rotate, int typeId, const Parameters& param);
    int AddObject_NonAlloc(Engine::Vec3 pos, Engine::Vec3 scale, Engine::Rotation rotate, int typeId,
                           const Parameters& param);

    // These ignore an unknown id.
    void ChangeObject(int guid, const Parameters& param);
    void RemoveObject(int id);

  private:
    using CellId = Game::BigWorldLoader::CellId;
    using Regions = std::vector<std::shared_ptr<Region>>;

    struct PlayerRegion {
        std::weak_ptr<RoomPlayer> player;
        CellId curmesh = 0;
        bool isStale = true; // the player's record lacks a change
    };

    static inline int idPool = 0; // the last id that was handed out

    static void changeHandle_Register();

    bool LoadCells();
    CellId posGetMeshId(Engine::Vec3 pos) const;
    int getId() const;
    std::shared_ptr<Region> Add(Region region);
    int AddForClients(Region region);
    std::shared_ptr<Region> Find(int id) const;
    void MarkChanged(CellId cell);
    void Synchronize(RoomPlayer& player, CellId center);

    std::optional<Game::BigWorldLoader::OriginPrefabs> originZero; // empty until the map is read
    std::map<CellId, Regions> regions;                             // has every cell of the map
    std::map<int, CellId> id_regionId;
    std::vector<PlayerRegion> playerView;
    Regions SynchronizeBuff;
};
} // namespace Online
