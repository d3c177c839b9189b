#pragma once
#include "game/online/bigmap/RegionManager.h"
#include "game/online/status/PlayerStatus.h"

namespace Online {
// The world objects around one player of a battle royale. Each body is a whole snapshot; her client makes the scene
// match it, with scene objects from a pool for each type.
class PlayerStatusRegion : public Status {
  public:
    using Region = RegionManager::Region;
    using ObjectRef = RegionManager::ObjectRef;

    static constexpr auto Slot = PlayerStatusType::Region;

    // Replaces the snapshot. Of objects with the same id, the first counts.
    void Update(const std::vector<std::shared_ptr<Region>>& regionList);

    void Write(MemWrite& write) override;
    // Drops a body that is cut off.
    void Read(MemReader& reader) override;

    bool isOnlyOwner() const override { return true; }

    // Gives each row of the loot pool a pool of scene objects, and ends the pools of rows that are gone.
    static void Init();
    // Forgets the pools; their objects end with the scene.
    static void Destroy();

    Engine::OrderedMap<int, std::shared_ptr<Region>> regions; // by id

  private:
    void Apply(const std::vector<Region>& snapshot);
    void Show(const Region& received);

    bool isInited = false;
};
} // namespace Online
