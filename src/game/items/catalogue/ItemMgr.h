#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include "engine/routine/Callback.h"
#include <cstdint>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

namespace Game {
class BaseItem;
struct CardBreakEffect;
struct CardRefit;
struct CharacterCardItemBaseInfo;
struct EquipAttribute;
struct EquipItemBaseInfo;
struct EquipLevelInfo;
struct ItemBaseInfo;
struct ItemExpInfo;
struct ItemRarityExpInfo;
struct KMagicAttrib;
struct RuneSkillInfo;
struct RuneSuitInfo;
struct WeaponPartsAffix;

// The catalogue of item templates and their side tables, and the only place where items are made.
// A template is named by genre, detail, particular and level (g, d, p, l).
//
//     auto rifle = ItemMgr::CreateItemAs<WeaponItem>(2, 2, 2, 1);
class ItemMgr {
  public:
    using Part = std::uint32_t; // one of the four parts of a template id
    using Templates = Engine::OrderedMap<std::uint64_t, std::shared_ptr<ItemBaseInfo>>;
    using Enchants = std::map<int, int>; // enchant id to enchant level

    // Loads all tables, anew each time. Existing items keep their old templates.
    static void Initialize();
    static void InitCsvFiles();
    static void InitItems();
    static void RuneSkillInfoInit();

    // Adds templates. Of two with the same id the first stays, and the other is logged.
    static void AddItemTemplates(const std::vector<std::shared_ptr<ItemBaseInfo>>& records, std::string_view table);
    // Replaces or adds templates.
    static void RefreashItems(const std::vector<std::shared_ptr<ItemBaseInfo>>& records, std::string_view table);
    static void RemoveTemplate(Part g, Part d, Part p, Part l);

    // The parts aren't masked: one of more than 16 bits spills into its neighbour.
    static constexpr std::uint64_t GetTemplateId(std::uint64_t g, std::uint64_t d, std::uint64_t p, std::uint64_t l) {
        return g << 48 | d << 32 | p << 16 | l;
    }

    // Returns the template, or logs an error and returns null.
    static std::shared_ptr<ItemBaseInfo> GetItemInfo(std::uint64_t templateId);
    static std::shared_ptr<ItemBaseInfo> GetItemInfo(Part g, Part d, Part p, Part l);
    static bool IsItemExist(Part g, Part d, Part p, Part l);
    // Returns null for every genre but weapons.
    static std::shared_ptr<EquipItemBaseInfo> GetEquipBaseInfo(Part g, Part d, Part p, Part l);
    static Templates& getItemConfig();

    // These walk all templates in the order of loading. They are meant for screens and set-up.
    static void
    ForeachGrilCardBaseInfo(int girlId,
                            const Engine::Callback<void(std::shared_ptr<CharacterCardItemBaseInfo>)>& handler);
    static void GetItemTmpListByGenre(std::vector<std::shared_ptr<ItemBaseInfo>>& items, Part genre);
    static std::shared_ptr<CharacterCardItemBaseInfo> FindCharacterCardByGirlModel(int girlId, int modelId);
    static std::shared_ptr<CharacterCardItemBaseInfo> FindCharacterCardByGDPL(int g, int d, int p, int l);
    static int GetCharacterCardCollectCardCount();
    static std::shared_ptr<ItemBaseInfo> GetItemBaseInfoByNCafeItemId(int cafeItemId);

    // Experience. A missing row or an unknown type gives null or -1.
    static std::shared_ptr<ItemExpInfo> GetExpInfo(int level);
    static int GetItemExp(int level, int expType);
    static int GetItemSumExp(int level, int expType);
    // Returns the first level that needs no more experience, or 0 if there is none.
    static int GetItemExpMaxLevel(int expType);
    static std::shared_ptr<ItemRarityExpInfo> GetItemRarityExpInfo(int rarity);
    static int GetItemRarityExp(int rarity, int expType);

    // Side tables. A missing row gives null or 0.
    static std::shared_ptr<CardBreakEffect> GetCardBreakEffect(int rarity);
    static int GetCardBreakEffectByType(int rarity, int breakLevel, int type);
    static std::shared_ptr<CardBreakEffect> GetRuneBreakEffect(int rarity);
    static int GetRuneBreakEffectByType(int rarity, int breakLevel, int type);
    static std::shared_ptr<WeaponPartsAffix> GetAffix(int type);
    static std::shared_ptr<RuneSuitInfo> GetRuneSuitInfo(int suit);
    static std::shared_ptr<RuneSkillInfo> GetRuneSkillInfo(int id, int breakNum);
    static std::shared_ptr<CardRefit> GetCardRefitInfo(Part g, Part d, Part p, Part l);

    // Add the enchant that a skill carries, if any. One that is there already stays and is logged.
    static void AddItemEnchant(Enchants& enchants, int skillId, int level);
    static void AddEnchantKey(std::vector<int>& enchantIds, int skillId);

    // Add what a skill, or one of its magic attributes, gives to the rates that the item screens show.
    static void AddSkillEquipAttribute(EquipAttribute* atts, int skillId, int level, const Enchants& enchants);
    static void ModifyAttrib(EquipAttribute& atts, const KMagicAttrib& magic);

    // Makes an item of the template's class, with guid and count 0. Logs an unknown template and returns null.
    static std::shared_ptr<BaseItem> CreateItem(std::uint64_t templateId);
    static std::shared_ptr<BaseItem> CreateItem(Part g, Part d, Part p, Part l);

    // Like CreateItem, but also returns null if the item is of another class.
    template <class Item>
    static std::shared_ptr<Item> CreateItemAs(Part g, Part d, Part p, Part l) {
        return std::dynamic_pointer_cast<Item>(CreateItem(g, d, p, l));
    }

    // Returns what the screens would show for this template at a level; the defaults if it can't be equipped.
    static EquipAttribute GetEquipAttribute(Part g, Part d, Part p, Part l, const EquipLevelInfo& levelInfo);

    DESCRIBE_CLASS(ItemMgr, ());
};
} // namespace Game
