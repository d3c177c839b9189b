#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/io/Bytes.h"
#include "engine/reflect/Describe.h"
#include "engine/routine/Callback.h"
#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace gsproto {
struct FormationInfo;
struct FormationInfoUpdateNtf;
struct ItemInfo;
struct ItemNtf;
struct ItemUpdateNtf;
struct PlayerNtf;
} // namespace gsproto

namespace Game {
class BaseItem;
class CardGroup;
class CharacterCard;
class EquipSolution;
class OriginalItem;
class RuneItem;
class WeaponItem;

// All that the logged-in player owns, by the guids that the game server gives, and his formations. The server fills it
// at the login and keeps it current; the client changes nothing by itself. Static methods work on Instance().
//
//     local cards = Game.EquipManager.NewItemList()
//     Game.EquipManager.GetAllCard(cards)
class EquipManager {
  public:
    using Guid = std::uint32_t;
    using Part = std::uint32_t; // one of the four parts of a template id
    using ItemList = std::vector<std::shared_ptr<BaseItem>>;
    using Solution = std::shared_ptr<EquipSolution>;

    static EquipManager& Instance();

    // Loading and updates (EquipManager.cpp).

    // Empties the inventory and puts the player's formations aside until all items have come.
    void Init(const gsproto::PlayerNtf& player);
    // Takes one page of the login's items; the page that completes their number also builds the formations.
    void InitItem(const gsproto::ItemNtf& message);
    static void OnUpdateItem(std::uint16_t code, const gsproto::ItemUpdateNtf& message);
    static void UpdateFormationNtf(std::uint16_t code, const gsproto::FormationInfoUpdateNtf& message);

    // Add or change the record's item, or remove it if the count is 0. A record whose template is unknown or of another
    // kind is skipped. AddItem takes runes and plain items.
    void AddCharacterCard(const gsproto::ItemInfo& record, bool notify);
    void AddWeapon(const gsproto::ItemInfo& record, bool notify);
    void AddOriginal(const gsproto::ItemInfo& record, bool notify);
    void AddItem(const gsproto::ItemInfo& record, bool notify);

    // Hands the expired items that are to be deleted to the scripts.
    void DealLimitedItem() const;

    static void RefreshTemplates() {} // scripts call it

    // Record and forget what the readers below return.
    void SetKey(Guid guid, int level, int breakLevel);
    void SetSyncRefitKey(Guid guid, int syncRate, int refits);
    void RemoveKey(Guid guid);
    void RemoveSyncRefitKey(Guid guid);

    // What the server last said of an item, whatever previews have done to the item since. For an unknown guid the
    // level and the sync rate are 1, the others 0.
    static int GetLevel(Guid guid);
    static int GetBreakLevel(Guid guid);
    static int GetSyncRate(Guid guid);
    static int GetRefit(Guid guid);
    // Returns a weapon part's attack, crit rate, attack speed and break.
    static std::optional<std::array<int, 4>> GetPartData(Guid guid);

    // Queries (EquipManagerQueries.cpp). Those by guid return null if the player has no such item.

    static std::shared_ptr<BaseItem> GetItem(Guid guid);
    static std::shared_ptr<CharacterCard> GetCharacterCard(Guid guid);
    static std::shared_ptr<WeaponItem> GetWeapon(Guid guid);
    static std::shared_ptr<OriginalItem> GetOriginal(Guid guid);
    std::shared_ptr<RuneItem> GetRune(Guid guid) const;
    // Returns the first plain item of a template that has not expired.
    static std::shared_ptr<BaseItem> GetItemByGDPL(Part g, Part d, Part p, Part l);

    static int GetCardCount();
    static int GetWeaponCount();
    static int GetRuneCount();
    // Returns how much of a template the player has. Weapon parts are not counted.
    static std::uint32_t GetItemCount(Part g, Part d, Part p, Part l);
    // Returns the number of card templates that the server has sent since the login.
    static int GetAllUniqueCardCount();
    // Return how many records of a card template it has sent, updates included.
    static int GetUniqueCardCount(std::uint64_t templateId);
    static int GetUniqueCardCount(Part g, Part d, Part p, Part l);

    // Returns an empty list that a script can have filled by the methods below.
    static ItemList NewItemList() { return {}; }

    // These replace the list's content. During the girl test they list its cards and weapons.
    static void GetAllCard(ItemList& list);
    static void GetAllEquip(ItemList& list);
    static void GetAllEquipByType(ItemList& list, int weaponType);
    // With `bUnUsed` 1, fitted runes are left out. An `equipType` of 0 stands for all.
    static void GetAllRunes(ItemList& list, int bUnUsed);
    static void GetRuneListByDetail(ItemList& list, int equipType, int bUnUsed);
    // These list plain items that have not expired.
    static void GetAllItems(ItemList& list);
    static void GetItemListByGenre(ItemList& list, Part genre);
    static void GetItemListByGenreDetail(ItemList& list, Part genre, Part detail);
    static void GetItemListByGenreAndDetails(ItemList& list, Part genre, const std::vector<Part>& details);
    static void GetAllItemByShowType(ItemList& list, int showType);
    static void GetAllITemByShowTypes(ItemList& list, const std::vector<int>& showTypes);
    static void GetAllItemHasPrice(ItemList& list);
    // These append weapon parts: all, those for one slot, and the others for the slot of a part.
    static void GetAllOriginal(ItemList& list);
    static void GetOriginalByType(ItemList& list, int type);
    static void GetOtherOriginal(ItemList& list, Guid guid);

    static void ForeachCard(const Engine::Callback<void(std::shared_ptr<CharacterCard>)>& handler);
    static void ForeachEquip(const Engine::Callback<void(std::shared_ptr<WeaponItem>)>& handler);

    // Returns the weapon that stands in where a girl has none, reset to level 1; all callers share it. Returns null
    // for a type that has no default.
    static std::shared_ptr<WeaponItem> GetDefaultWeapon(int weaponType);
    static bool IsDefaultWeapon(const std::shared_ptr<WeaponItem>& weapon);

    // Formations (EquipManagerFormations.cpp).

    // Sets the slots that the record names; the others keep their items.
    void AddEquipSolution(const gsproto::FormationInfo& record);
    // Recomputes `bSolution` of every item.
    void UpdateItemSolutionStatus();

    // Returns the formation, which is created empty on first use. During the girl test every id gives that level's.
    static Solution GetEquipSolution(int id);
    static bool CheckEquipSolutionExist(int id);
    static std::shared_ptr<CardGroup> GetCardGroup(int solutionId, int groupId);
    // Returns true if a formation that marks its items as used holds this one.
    static bool CheckInEquipSoulution(Guid guid);
    // Takes a card, weapon or rune (by its genre) out of the formations. Always returns false.
    static bool ClearEquipSoulution(Guid guid, std::uint32_t nType);
    static bool IsEquipSolutionEqual(const Solution& a, const Solution& b);

    // Overwrites the one working copy with a formation and returns it.
    static Solution CopyEquipSolution(int id);
    // Returns a working copy that is kept for this id, and overwritten only with `bReset`.
    static Solution CopyEquipSolutionMercenary(int id, bool bReset);
    // Empties the working copies, which outlive a reconnection but not a change of account.
    static void ClearWorkingCopies();
    // Gives the formation `pvpId` the captain of `CurrId`, or else of formation 1. Returns null if it has one already.
    static Solution GetSingleSolution(int pvpId, int CurrId, bool noRune);
    // Returns a new battle-royale formation of one card, which is stored nowhere.
    static Solution GetChickenSolution(const std::shared_ptr<CharacterCard>& card, int id);

    // Snapshots (EquipManagerSnapshots.cpp): a card or weapon as one line of text, for links in the chat. It is the
    // item's record in hexadecimal digits, and empty where there is no such card or weapon.

    static std::string GetByteArrayByGuid(Guid guid);
    static std::string GetByteArrayByGDPL(Part g, Part d, Part p, Part l);
    static gsproto::ItemInfo GetProtoItemInfo(const std::shared_ptr<WeaponItem>& weapon);
    static gsproto::ItemInfo GetProtoItemInfo(const std::shared_ptr<CharacterCard>& card);
    // Return a new item that the player doesn't own, or null if the text is no snapshot of that kind.
    static std::shared_ptr<CharacterCard> GetCharacterCardByByteArray(std::string_view text);
    static std::shared_ptr<WeaponItem> GetWeaponByByteArray(std::string_view text);
    // Decodes pairs of upper-case hexadecimal digits. Returns no bytes if a pair holds another character.
    static Engine::Bytes GetBytes(std::string_view text);

    DESCRIBE_CLASS(EquipManager, ());

  private:
    template <class Item>
    using Items = Engine::OrderedMap<Guid, std::shared_ptr<Item>>;

    struct ServerLevels {
        int level = 1;
        int breakLevel = 0;
    };

    struct ServerRefit {
        int syncRate = 1;
        int refits = 0;
    };

    void Apply(const gsproto::ItemInfo& record, bool notify);
    void AddRune(const gsproto::ItemInfo& record, bool notify);
    void RefreshPartsOf(Guid weaponGuid) const;
    Solution FindOrAddSolution(int id);

    Engine::OrderedMap<int, Solution> _solutions;
    Items<CharacterCard> _characterCards;
    Items<WeaponItem> _weapons;
    Items<BaseItem> _items;
    Items<RuneItem> _runes;
    Items<OriginalItem> _originals;
    Engine::OrderedMap<std::uint64_t, int> _characterUniqueCount; // by template id

    int InitItemNum = 0; // records received since Init
    Engine::OrderedMap<int, std::shared_ptr<gsproto::FormationInfo>> tmpFormationList;

    Engine::OrderedMap<Guid, ServerLevels> _key;
    Engine::OrderedMap<Guid, ServerRefit> _syncRefitKey;
    Engine::OrderedMap<Guid, std::array<int, 4>> _part;
};
} // namespace Game
