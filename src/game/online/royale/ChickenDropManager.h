#pragma once
#include "game/config/records/Online.h"
#include "game/online/bigmap/BigWorldPoints.h"
#include "game/online/bigmap/RegionManager.h"

class SchoolPlayerController;

namespace Online {
// The kinds of rows in the loot pool: three of loot, and their effects. Box is the effect of an item that appears.
DEFINE_ENUM(DropType, int, Weapon = 1, Skill, Bullet, Box, Empty, WeaponHaloEffect, DisappearEffect)

// A place for one item.
struct DropPointData {
    Game::BigWorldPoints::PointType pointType = Game::BigWorldPoints::PointType::PlayerDrop;
    Engine::Vec3 pos;
    bool isUsed = false;
};

// One item on the ground.
struct DropItemData {
    int GUID = 0;   // of its world object; 0 on clients
    int itemID = 0; // of the loot pool
    Engine::Ref<Engine::SceneObject> objDrop;
    std::shared_ptr<DropItemRefreshConfig> dropItemRefreshConfig;
    std::shared_ptr<DropItemPoolConfig> dropItemPoolConfig;

    DropType Type() const { return static_cast<DropType>(dropItemPoolConfig->Type); }
};

// The drop points of the map, which are read on first use, and which of them are taken.
class ChickenDropPointManager {
  public:
    using PointType = Game::BigWorldPoints::PointType;
    using Points = std::vector<std::shared_ptr<DropPointData>>;

    static const Points& GetOneTypePointList(PointType type);
    static Points GetEmptyPointList(PointType type);
    // Takes a free point at random; returns null if there is none.
    static std::shared_ptr<DropPointData> MallocOnePoint(PointType type);
    static void FreeOnePoint(DropPointData& point);
    static void SetAllDropBack();
    // Forgets the map.
    static void Clear();
};

// The loot of a battle royale. All peers read its tables; the room server puts it out and takes it away.
class ChickenDropManager {
  public:
    using Row = std::shared_ptr<DropItemPoolConfig>;
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    // Loads the tables on first use.
    static ChickenDropManager& ins();
    // Ends the loot of a fight, if there was any, so that the next one starts clean.
    static void Reset();

    void LoadConfigAll();

    // These return null, or nothing, if the tables have no such row.
    Row GetDropPoolConfigByID(int id) const;
    Row GetDropPoolConfigByGDPL(const std::vector<int>& gdpl) const;
    Row GetSkillConfig(int skillId) const;
    const std::vector<Row>& GetDropPoolConfigByType(DropType type) const;
    std::shared_ptr<DropItemRefreshConfig> GetDropRefreshConfig(DropType type) const;
    // Returns the path of the kind's first row.
    std::string GetEffectPath(DropType type) const;

    std::vector<int> GetDropItemDefaultScale(int itemID) const;

    // Start and stop the refreshes.
    void OnStart();
    void OnClose();

    void DropItem(Engine::Vec3 position, int itemID);
    // Scatters what a dead girl has picked up around her.
    void PlayerDieDrop(const SchoolPlayerController& dier);
    void ThrowAndPickOneWeapon(Engine::Vec3 throwPosition, int throwItemID, int pickGUID);
    // Takes an item off the ground, frees its point, and tells the girls who stand at it. Ignores an unknown id.
    void DeleteDropItem(int guid);
    void ClearDropItems();

    // Draws a row of the kind by weight; returns -1 if there is none.
    int RandomOneItemFromPool(DropType type) const;

    // The change handlers of world objects: weapons turn and shine, the rest just lies there.
    static void ReduceItemClientCallBack(const ObjectRef& obj, const std::vector<int>& param);

    static void EmptyCallBack(const ObjectRef&, const std::vector<int>&) {}

    Engine::OrderedMap<int, std::shared_ptr<DropItemRefreshConfig>> dicDropItemRefreshConfig; // by kind
    Engine::OrderedMap<int, Row> dicDropItemPoolConfig;
    std::map<DropType, std::vector<Row>> dicDropTypePool;
    std::map<int, DropItemData> dicDropList; // the items on the ground, by GUID

  private:
    using PointType = Game::BigWorldPoints::PointType;

    DropItemData MakeItem(int itemID, const ObjectRef& obj) const;
    void Repeat(float seconds, const Engine::Callback<void()>& call);
    void RefreshFixed(PointType points, DropType kind);
    void RefreshRandom(PointType points, DropType kind);
    void DropControl(const std::shared_ptr<DropPointData>& point, int itemID);
    void ShowDisappearing(const DropItemData& item) const;

    std::vector<std::uint32_t> timers;
};
} // namespace Online
