#pragma once
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include "engine/scene/SceneObject.h"
#include "game/fight/drops/DropItem.h"
#include <span>

class SchoolAICharacter;

namespace Game {
class DamageCompent;
class TeamMember;

// The loot of a level: spawns pieces, applies them when they are picked, and counts what was picked. Scripts fill the
// monsters' pools before a level, clear them with ClearMonsterDrop, and read the counts afterwards.
class DropMgr {
  public:
    using ItemPtr = std::shared_ptr<DropItem>;
    using EffectPtr = std::shared_ptr<DropEffect>;

    static constexpr int CoinId = 1; // the drop whose picked count is the level's coins

    // A size of coin piece: it is used while at least `from` coins are left, and holds fewer than `below`.
    struct CoinSize {
        int from;
        int below;
        int crystal; // the number of its model; 1 is the mini coin, which is not thrown
    };

    // Loads the tables.
    static Engine::Routine Initialize();

    // Drops `count` of a row; coins are split into pieces. `useOffset` spreads them around the position, a `pickRange`
    // above 0 replaces the effect's, and with `maybeChangePos` what falls off the walkable area goes to the squad.
    static void Drop(Engine::Vec3 position, int dropId, int count, bool useOffset = true, float pickRange = 0,
                     bool maybeChangePos = true, Engine::Vec3 killerPos = {});
    // Spawns one piece. Does nothing without a local squad. The pick-up range is the effect's, whatever `pickRange` is.
    static void SpwanDropObject(Engine::Vec3 position, const ItemPtr& item, const EffectPtr& effect, int count,
                                bool useOffset = true, bool bMiniGold = false, float pickRange = 0,
                                float offsetValue = 0, bool maybeChangePos = true, Engine::Vec3 killerPos = {},
                                int OnlineEnId = 0);
    // Splits coins by `sizes`, the largest first, and calls `spawn` with a copy of the effect that shows each piece.
    static void SplitCoins(int count, const DropEffect& effect, std::span<const CoinSize> sizes,
                           const std::function<void(int count, const EffectPtr& look, bool isMini)>& spawn);

    // Applies a piece that a girl has picked. Without a picker, scripts hear of it and nothing else happens.
    static void Pickup(const ItemPtr& item, const EffectPtr& effect, int count, const Engine::Ref<TeamMember>& picker,
                       int OnlineEnid = 0, const Engine::Callback<void()>& callback = {});
    // Applies a piece that a monster has picked.
    static void PickupByMonster(const DropItem& item, DamageCompent& picker);

    static int GetAllPickedCoin();
    static int GetAllPickedOtherCoin();
    // Returns the coins picked from the list of DropOthers, one record for each `way`.
    static std::vector<ItemPtr> GetAllPickedOtherCoinItem();
    // Returns [{"dropId":1,"count":20},…] for the picked items and coins.
    static std::string SerializePicked();

    // Empties the pools and the counts.
    static void ClearMonsterDrop();
    // Sets how many deaths of a monster type drop from its pool.
    static void SetMonsterDropLimit(int monsterType, int maxDropTimes);
    // A fixed entry drops at each of these deaths, another one at death number `randomIndex`, counted from 1.
    static void AddMonsterDrop(int monsterType, int dropId, int count, bool isFixDrop, int randomIndex);
    static void OnMonsterDeath(SchoolAICharacter& monster, Engine::Vec3 killerPos);

    static bool IsWalkArea(Engine::Vec3 position);

    DESCRIBE_CLASS(DropMgr, ()) {
        d.Constant("CoinId", CoinId);
        d.Member("Drop", &DropMgr::Drop, Engine::Defaults(true, 0.0f, true, Engine::Vec3()));
        d.Member("SpwanDropObject", &DropMgr::SpwanDropObject,
                 Engine::Defaults(true, false, 0.0f, 0.0f, true, Engine::Vec3(), 0));
        d.Member("Pickup", &DropMgr::Pickup, Engine::Defaults(nullptr, 0, nullptr));
        d.Member("AddMonsterDrop", &DropMgr::AddMonsterDrop, Engine::Defaults(0));
        MEMBERS(DropMgr, Initialize, GetAllPickedCoin, GetAllPickedOtherCoin, GetAllPickedOtherCoinItem,
                SerializePicked, ClearMonsterDrop, SetMonsterDropLimit, OnMonsterDeath, IsWalkArea)
    }
};
} // namespace Game
