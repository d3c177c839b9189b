#pragma once
#include "game/online/royale/ChickenDropManager.h"

namespace Online {
// An item of the battle royale's loot. On the room server it offers itself to the girls who touch it; on clients it
// turns and shines. It ends when its object is switched off, since that goes back to a pool.
class ChickenDropItem : public Engine::Component {
  public:
    void OnInitByServer(std::shared_ptr<DropPointData> point, const DropItemData& data);
    void OnInitByClient(const DropItemData& data);

    // Takes the item off the ground.
    void DestroyItem();
    // Stops its life time, frees its point, and tells the girls who stand at it that it is gone.
    void OnRemoved();

    void Frame() override;
    void ContactBegan(Engine::Collider& other) override;
    void ContactEnded(Engine::Collider& other) override;
    void Disabled() override;

    DESCRIBE(ChickenDropItem, (Engine::Component), DestroyItem)

  private:
    void ShowHalo();

    DropItemData dropItemData;

    // On clients.
    Engine::Ref<Engine::SceneObject> halo;
    bool canRotation = false;

    // On the room server.
    std::shared_ptr<DropPointData> dropPointData; // null once the item is removed
    std::uint32_t timerID = 0;
    std::vector<Engine::Ref<SchoolPlayerController>> playersInCollider;
};
} // namespace Online
