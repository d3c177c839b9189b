#pragma once
#include "engine/math/Vec.h"
#include "engine/reflect/Value.h"
#include "engine/routine/Routine.h"
#include "game/fight/drops/DropItem.h"

class SchoolAICharacter;
class SchoolAIController;

namespace Game {
class DamageCompent;
struct ItemBaseInfo;

// The drops beside the monsters' own: the level's list of rewards, spread over its deaths by a schedule; health and
// energy packs; and the loot of thieves.
//
// Before the level, scripts call ClearData, SetItemCount and SetSpecialThiefDrop. The preload then calls
// ResetStaticDropMo, which has "LevelManager.LoadDropOthers" fill the list through AddItem.
class DropOthers {
  public:
    // Genre, detail, particular, level, count and way of something picked.
    using Report = std::vector<std::vector<int>>;

    struct SpecialThiefDrop {
        int monId = 0;
        std::vector<int> dropIds;
        std::vector<int> counts;
        int bDeath = 0;
        int monIndex = 0; // the unit index of the spawned thief
        std::vector<std::shared_ptr<DropItem>> items;
        std::shared_ptr<DropItem> coin; // in the first record: all thief coins picked

        DESCRIBE(SpecialThiefDrop, (), monId, dropIds, counts, bDeath, monIndex, items, coin)
    };

    // The schedule.
    static inline int whendrop = 1;          // only 1 allows that every monster drops
    static inline int monstercount = 1;      // monsters that count
    static inline int droptimes = 0;         // drops from the list
    static inline bool isBoss = false;       // every monster drops
    static inline int EachDrop = 0;          // … this many times
    static inline std::vector<int> droptime; // otherwise: the deaths that drop, counted from 0
    static inline int haddrop = 0;           // drops so far

    // The list.
    static inline int itemcount = 0;
    static inline int moneybatch = 0;    // as set by scripts
    static inline int MoneyBatch = 0;    // as used by this level
    static inline int MoneyCount = 0;    // coin entries over all batches
    static inline int nowMoneyBatch = 0; // that AddItem fills next

    // The chances of packs, in draws out of 99.
    static inline int drophprd = 0;
    static inline float drophprate = 0; // a bonus to drophprd
    static inline int dropenrd = 0;

    // Loads how many monsters of each map drop items.
    static Engine::Routine Initialize();
    // Logs an error and returns 0 for an unknown map.
    static int GetMapMonstersCount(std::uint32_t id);

    static void ClearData();
    static void SetItemCount(int Item_count, int Money_batch);
    static void SettbOthersCount(int count);
    // Sets the counts for a level of so many monsters, has the list filled, and computes the schedule.
    static void ResetStaticDropMo(int count);
    static void SetMonsterAndItemCount(int Monster_count);
    static void Getwhendrop();
    // Adds `n` of an item, from source `i`, to the list; coins fill the next batch. Returns the number of new entries.
    static int AddItem(int g, int d, int p, int l, int n, int i);
    // Shuffles the list; online it is sorted by rarity instead.
    static void ReSortOthers();
    static std::uint32_t GetRarity(const ItemBaseInfo& info);
    // Puts one instance of each entry's model into the pool.
    static void preLoadEffect();
    static void OnMonsterDeath(SchoolAICharacter& monster);
    // Drops the list's next entry at the monster.
    static void DropOne(SchoolAICharacter& monster);

    static int Drophprd() { return static_cast<int>(static_cast<float>(drophprd) + drophprate); }

    static void Setdrophprd(int rate) { drophprd = rate; }

    static void Setdropenrd(int rate) { dropenrd = rate; }

    // Take the chances from the combat tables.
    static void InitDrop();
    static void initdrophprd();
    static void initdropenrd();
    // Draw whether a pack drops, with its chance multiplied by `upRate`.
    static bool RanHP(float upRate);
    static bool RanEn(float upRate);
    // Returns a number from 0 to below `a`.
    static int Getrand(int a);
    // Draws for both packs. `killer` may be null.
    static void OnMonsterDeathHE(SchoolAICharacter& monster, const DamageCompent* killer);
    // Drops health once when an elite, tank or boss has fallen low enough.
    static void CheckHealth(SchoolAICharacter& monster);
    static Engine::Vec3 GetLeaderPosForDrop();

    static void SetSpecialThiefDrop(int monId, const std::vector<int>& dropIds, const std::vector<int>& counts);
    static const std::vector<std::shared_ptr<SpecialThiefDrop>>& GetSpecialThiefDrop();
    static void OnSpecialThiefMonsterDeath(SchoolAIController& monster);
    static void PickSpecialThiefCoin(const DropItem& coin);

    static Report GetPicked();
    static Report GetSpecialThiefPicked();
    // Returns the monster id of each thief, and 1 if it has died.
    static std::vector<std::vector<int>> GetSpecialThiefDeath();

    static void PrintInfo() {} // scripts call it; it prints nothing

    DESCRIBE_CLASS(DropOthers, ()) {
        MEMBERS(DropOthers, whendrop, monstercount, droptimes, isBoss, EachDrop, droptime, haddrop, itemcount,
                moneybatch, MoneyBatch, MoneyCount, nowMoneyBatch, drophprd, drophprate, dropenrd)
        d.Property("Drophprd", &DropOthers::Drophprd);
        MEMBERS(DropOthers, Initialize, GetMapMonstersCount, ClearData, SetItemCount, SettbOthersCount,
                ResetStaticDropMo, SetMonsterAndItemCount, Getwhendrop, AddItem, ReSortOthers, GetRarity, preLoadEffect,
                OnMonsterDeath, DropOne)
        MEMBERS(DropOthers, Setdrophprd, Setdropenrd, InitDrop, initdrophprd, initdropenrd, RanHP, RanEn, Getrand,
                OnMonsterDeathHE, CheckHealth, GetLeaderPosForDrop, SetSpecialThiefDrop, GetSpecialThiefDrop,
                OnSpecialThiefMonsterDeath, PickSpecialThiefCoin, GetPicked, GetSpecialThiefPicked,
                GetSpecialThiefDeath, PrintInfo)
    }
};
} // namespace Game
