/*
 * Lets a loot item play one of two parts, depending on which init method is called. On the room
 * server it gets a trigger box and a life timer; a girl who touches it either takes it at once or
 * is remembered until she leaves or the item goes. The end runs through
 * ChickenDropManager::DeleteDropItem, which calls OnRemoved before it removes the world object. On
 * clients dropPointData stays null, so contacts do nothing there.
 */
#include "game/online/royale/ChickenDropItem.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/combat/girls/SchoolPlayerController.h"

namespace Online {
using namespace Engine;
using Game::AssetCache, Game::AssetType, Game::Logger, Game::Timer;
REGISTER(ChickenDropItem)

constexpr Vec3 EffectOffset{0, -1, 0}; // from the item, which floats, to the ground
constexpr float AppearEffectSeconds = 2;
constexpr float DegreesPerFrame = 1;

// ---- On the room server

void ChickenDropItem::OnInitByServer(std::shared_ptr<DropPointData> point, const DropItemData& data) {
    dropPointData = std::move(point);
    dropItemData = data;
    const DropItemRefreshConfig& rules = *data.dropItemRefreshConfig;

    // An object that already has a box keeps it as it is: with a PickupDistance of 2, scaling a
    // second time would make the trigger four times its first size.
    if (!Object()->Get<BoxCollider>()) {
        const auto box = Object()->Add<BoxCollider>();
        box->SetTrigger(true);
        box->SetSize(box->Size() * rules.PickupDistance);
    }
    timerID = Timer::Add(rules.LifeTime, {this, &ChickenDropItem::DestroyItem});
}

void ChickenDropItem::ContactBegan(Collider& other) {
    const auto girl = other.Object()->Get<SchoolPlayerController>();
    if (!dropPointData || !girl || !girl->IsAlive()) return;

    if (girl->ServerEnterDropItem(dropItemData))
        DestroyItem();
    else
        playersInCollider.push_back(girl);
}

void ChickenDropItem::ContactEnded(Collider& other) {
    const auto girl = other.Object()->Get<SchoolPlayerController>();
    if (girl && std::erase(playersInCollider, girl) > 0) girl->ServerExitDropItem(dropItemData);
}

void ChickenDropItem::DestroyItem() { ChickenDropManager::ins().DeleteDropItem(dropItemData.GUID); }

void ChickenDropItem::OnRemoved() {
    Timer::Delete(std::exchange(timerID, 0));
    // Nulling the pointer frees the point just once and makes ContactBegan ignore later touches.
    if (const auto point = std::exchange(dropPointData, nullptr)) ChickenDropPointManager::FreeOnePoint(*point);

    // The list is emptied before the loop, so a ContactEnded that comes meanwhile cannot tell a
    // girl twice.
    for (const auto& girl : std::exchange(playersInCollider, {}))
        if (girl) girl->ServerExitDropItem(dropItemData);
}

// ---- On clients

void ChickenDropItem::OnInitByClient(const DropItemData& data) {
    dropItemData = data;
    canRotation = true;

    const std::string path = ChickenDropManager::ins().GetEffectPath(DropType::Box);
    const auto box = path.empty() ? nullptr : AssetCache::Alloc(path, AssetType::Prefab);
    if (box) {
        box->SetPosition(Object()->Position() + EffectOffset);
        Timer::Add(AppearEffectSeconds, {box, [box] { AssetCache::Free(box); }});
    }

    if (data.Type() == DropType::Weapon) ShowHalo();
}

void ChickenDropItem::ShowHalo() {
    const std::string path = ChickenDropManager::ins().GetEffectPath(DropType::WeaponHaloEffect);
    if (path.empty()) {
        Logger::Error("找不到武器光环路径");
        return;
    }

    halo = AssetCache::Alloc(path, AssetType::Prefab, Object()->Position() + EffectOffset);
    if (!halo) Logger::Error("实例化武器光环失败");
}

void ChickenDropItem::Frame() {
    if (canRotation) Object()->Turn({0, DegreesPerFrame, 0});
}

void ChickenDropItem::Disabled() {
    if (halo && AssetCache::IsInit()) AssetCache::Free(std::exchange(halo, nullptr));
    // If the component stayed on a pooled object, ReduceItemClientCallBack would find it at the
    // next use and set nothing up.
    Scene::Destroy(this);
}
} // namespace Online
