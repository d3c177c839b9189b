/*
 * Loads the item tables into maps private to this source and answers lookups from them by template
 * id, level, rarity or type. InitCsvFiles must run before InitItems, because InitItems counts
 * runes into the suit rows and sums over the experience rows that InitCsvFiles loads. Making an
 * item goes from the id to its template, from the template's item type to a class, and then
 * through Init with the id's four parts. Lookups return shared pointers to the stored rows, so a
 * caller that writes to a row changes what later lookups see.
 */
#include "game/items/catalogue/ItemMgr.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/config/tables/TableNumbers.h"
#include "game/config/tables/TableReaders.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"

namespace Game {
using namespace Engine;

namespace {
constexpr ItemMgr::Part CardGenre = 1;
constexpr ItemMgr::Part WeaponGenre = 2;
constexpr ItemMgr::Part FurnitureGenre = 11;
// Valid break numbers run from 0 to 4. ReadRuneSkill also derives the ten numbers it wants in a
// column from this.
constexpr int RuneBreakLevels = 5;

// The lines above the column names.
constexpr int ExpTableHeader = 1;
constexpr int ItemTableHeader = 2;

template <class Row>
using Table = OrderedMap<int, std::shared_ptr<Row>>;
using RuneSkillRows = std::array<std::shared_ptr<RuneSkillInfo>, RuneBreakLevels>;

// Keyed by the packed id, so 2-3-1-1 is found under 0x0002'0003'0001'0001.
ItemMgr::Templates templates;
Table<ItemExpInfo> itemExpInfo;
Table<ItemRarityExpInfo> itemRarityExpInfo;
Table<RuneSuitInfo> runeSuitInfo;
Table<CardBreakEffect> cardBreakEffect;
// Has the row type of cardBreakEffect, but is loaded by InitItems instead of InitCsvFiles.
Table<CardBreakEffect> runeBreakEffectInfo;
Table<WeaponPartsAffix> weaponPartsAffix;
OrderedMap<int, RuneSkillRows> runeSkillInfo;
OrderedMap<std::uint64_t, std::shared_ptr<CardRefit>> cardRefitInfo; // by template id
// Indexed by experience type minus one. 0 means that no level without a need was found.
std::array<int, ItemExpInfo::TypeCount> itemExpMaxLevel{};

// The key type is deduced from the table alone; type_identity_t keeps the argument out of it, so
// an int can be passed where the table has 64-bit keys. The result shares ownership, so a row
// stays alive for its holder after a reload drops it from the table.
template <class Key, class Row>
std::shared_ptr<Row> RowOf(const OrderedMap<Key, std::shared_ptr<Row>>& table, std::type_identity_t<Key> key) {
    const auto* row = table.Find(key);
    return row ? *row : nullptr;
}

// Adds the templates of a table, and returns its rows.
template <class Reader>
auto LoadTemplates() {
    auto rows = Reader::LoadFile();
    // The templates are stored as base pointers, while the returned rows keep their own type.
    // InitItems needs that to read the suit of a rune.
    ItemMgr::AddItemTemplates({rows.begin(), rows.end()}, Reader::FilePath);
    return rows;
}

// Fills the SumExp columns, and finds the level at which each type of experience ends.
void SumUpExperience() {
    // Pointers to members let the loop choose the column by index. A new experience type needs its
    // entry here too.
    constexpr std::array sumColumns{&ItemExpInfo::SumExp1, &ItemExpInfo::SumExp2, &ItemExpInfo::SumExp3,
                                    &ItemExpInfo::SumExp4, &ItemExpInfo::SumExp5};
    // The search below takes 0 as "not found yet", so results of an earlier load have to go first.
    itemExpMaxLevel = {};
    for (int i = 0; i < ItemExpInfo::TypeCount; ++i) {
        // A row gets the sum of the levels before it, without its own need. With needs of 100 and
        // 150 at levels 1 and 2, the sums at levels 1, 2 and 3 are 0, 100 and 250. This relies on
        // the rows coming in ascending order of level.
        int sum = 0;
        for (const auto& [level, row] : itemExpInfo) {
            // Experience types count from 1, columns from 0.
            const int needed = row->GetNeedExp(i + 1);
            if (needed == 0 && itemExpMaxLevel[i] == 0) itemExpMaxLevel[i] = level;
            (*row).*sumColumns[i] = sum;
            sum += needed;
        }
    }
}

// Each column holds a pair for each break level, of which the second number counts. Throws if one is too short.
RuneSkillRows ReadRuneSkill(const CsvFile& table, int index) {
    constexpr std::pair<std::string_view, int RuneSkillInfo::*> columns[] = {
        {"CritRate", &RuneSkillInfo::CritRate},       {"CritDamageRate", &RuneSkillInfo::CritDamageRate},
        {"HitRate", &RuneSkillInfo::HitRate},         {"RestrainRate", &RuneSkillInfo::RestrainRate},
        {"RecoverRate", &RuneSkillInfo::RecoverRate}, {"DodgeRate", &RuneSkillInfo::DodgeRate}};
    constexpr int NumbersPerColumn = 2 * RuneBreakLevels;

    RuneSkillRows rows;
    // The array starts out with null pointers, and each break level needs a row of its own to
    // write to.
    for (auto& row : rows) row = std::make_shared<RuneSkillInfo>();
    for (const auto& [name, field] : columns) {
        // The default is ten zeros, which passes the length check, so a column without a value
        // leaves its field at 0 instead of failing the row.
        const auto pairs = table.Get(index, name, std::vector<int>(NumbersPerColumn));
        if (pairs.size() < NumbersPerColumn)
            throw Error(Text::Format("{0} line {1}: {2} needs {3} numbers", table.Name(), table.Line(index), name,
                                     NumbersPerColumn));
        // The first number of each pair is skipped. From 0,1,1,2,2,3,3,4,4,5 level 0 takes index
        // 1, which is 1, and level 4 takes index 9, which is 5. Numbers beyond the tenth are
        // ignored.
        for (int level = 0; level < RuneBreakLevels; ++level) (*rows[level]).*field = pairs[2 * level + 1];
    }
    return rows;
}

// Returns a list of its own, so callers no longer depend on the template map while they walk it.
std::vector<std::shared_ptr<CharacterCardItemBaseInfo>> CardsOfGirl(int girlId) {
    std::vector<std::shared_ptr<CharacterCardItemBaseInfo>> cards;
    for (const auto& [id, info] : templates) {
        // cmp_not_equal compares by value across signed and unsigned types, so a negative girlId
        // can't wrap round into a large Detail.
        if (info->Genre != CardGenre || std::cmp_not_equal(info->Detail, girlId)) continue;
        if (auto card = std::dynamic_pointer_cast<CharacterCardItemBaseInfo>(info)) cards.push_back(std::move(card));
    }
    return cards;
}

// Returns the id and level of the enchant that a skill carries.
std::optional<std::pair<int, int>> EnchantOf(int skillId, int level) {
    // The result is empty both when the skill has no data at this level and when its data has no
    // enchant. Value 0 of the attribute is the enchant id, value 1 the enchant level.
    const auto magic = DamageConfig::Instance->GetSkillMagic(skillId, level);
    if (!magic || !magic->Has(magic_Enchant)) return std::nullopt;
    return std::pair(magic->Value(magic_Enchant, 0), magic->Value(magic_Enchant, 1));
}

void ReportSecondEnchant(int enchantId) {
    Log::Error(Text::Format("Item Enchant {0} already exist ！！！", enchantId));
}

// Picks the class by item type but leaves the item without its id parts; CreateItem calls Init
// afterwards. The info must not be null.
std::shared_ptr<BaseItem> NewItem(const std::shared_ptr<ItemBaseInfo>& info) {
    switch (info->GetItemType()) {
    case emItemType::NormalItem:
        return std::make_shared<BaseItem>(info);
    case emItemType::Equip:
        return std::make_shared<EquipItem>(info);
    case emItemType::Weapon:
        return std::make_shared<WeaponItem>(info);
    case emItemType::CharacterCard:
        return std::make_shared<CharacterCard>(info);
    case emItemType::Rune:
        return std::make_shared<RuneItem>(info);
    case emItemType::Original:
        return std::make_shared<OriginalItem>(info);
    }
    // Reached by an item type without a case above. CreateItem passes the null on to its caller.
    return nullptr;
}
} // namespace

// Lists the members that reflection offers by name, which is how Lua reaches them. Overloaded
// names are given one at a time with their signature, because the bare name doesn't tell which
// function is meant.
template <class Reader>
void ItemMgr::DescribeMembers(Reader& d) {
    MEMBERS(ItemMgr, Initialize, InitCsvFiles, InitItems, RuneSkillInfoInit, AddItemTemplates, RefreashItems,
            RemoveTemplate, GetTemplateId, IsItemExist, GetEquipBaseInfo, getItemConfig, ForeachGrilCardBaseInfo,
            GetItemTmpListByGenre, FindCharacterCardByGirlModel, FindCharacterCardByGDPL,
            GetCharacterCardCollectCardCount, GetItemBaseInfoByNCafeItemId)
    MEMBERS(ItemMgr, GetExpInfo, GetItemExp, GetItemSumExp, GetItemExpMaxLevel, GetItemRarityExpInfo, GetItemRarityExp,
            GetCardBreakEffect, GetCardBreakEffectByType, GetRuneBreakEffect, GetRuneBreakEffectByType, GetAffix,
            GetRuneSuitInfo, GetRuneSkillInfo, GetCardRefitInfo, AddItemEnchant, AddEnchantKey, AddSkillEquipAttribute,
            GetEquipAttribute)
    d.Member("GetItemInfo", Overload<std::shared_ptr<ItemBaseInfo>(std::uint64_t)>(&GetItemInfo));
    d.Member("GetItemInfo", Overload<std::shared_ptr<ItemBaseInfo>(Part, Part, Part, Part)>(&GetItemInfo));
    d.Member("CreateItem", Overload<std::shared_ptr<BaseItem>(std::uint64_t)>(&CreateItem));
    d.Member("CreateItem", Overload<std::shared_ptr<BaseItem>(Part, Part, Part, Part)>(&CreateItem));
}

REGISTER(ItemMgr)
SCRIPT_LIMITS(ItemMgr).Unused("AddItemTemplates", {2}).Unused("RefreashItems", {2});

void ItemMgr::Initialize() {
    InitCsvFiles();
    InitItems();
}

// Replaces the tables with fresh rows. Their suit counts and experience sums are filled in by
// InitItems, so after calling this alone, call that as well.
void ItemMgr::InitCsvFiles() {
    itemExpInfo = CsvFile::Load<int, ItemExpInfo>("Item/ItemExp.txt", "Lv", ExpTableHeader);
    itemRarityExpInfo = CsvFile::Load<int, ItemRarityExpInfo>("Item/ItemRarityExp.txt", "Rarity", ExpTableHeader);
    runeSuitInfo = CsvFile::Load<int, RuneSuitInfo>("Item/RuneSuit.txt", "suit", ItemTableHeader);
    cardBreakEffect = CsvFile::Load<int, CardBreakEffect>("Item/CardBreakEffect.txt", "Rarity", ItemTableHeader);
    weaponPartsAffix = CsvFile::Load<int, WeaponPartsAffix>("Item/PartsAffix.txt", "Type", ItemTableHeader);

    cardRefitInfo.clear();
    // Of two refit rows for the same card the later one stays, the reverse of what
    // AddItemTemplates does with templates.
    for (const auto& row : CsvFile::Load<CardRefit>("Item/CardRefit.txt", ItemTableHeader))
        cardRefitInfo.insert_or_assign(GetTemplateId(row->G(), row->D(), row->P(), row->L()), row);
}

void ItemMgr::InitItems() {
    // AddItemTemplates keeps what is already there, so without this a reload would hold on to the
    // old templates and log the new ones as duplicates.
    templates.clear();
    // The order of the files matters: if two of them contain the same id, the template from the
    // earlier file stays.
    LoadTemplates<FileItemBaseInfoReader>();
    LoadTemplates<FileCharacterCardItemBaseInfoReader>();
    LoadTemplates<FileWeaponItemBaseInfoReader>();
    LoadTemplates<FileOriginalItemBaseInfoReader>();

    runeBreakEffectInfo = CsvFile::Load<int, CardBreakEffect>("Item/RuneBreakEffect.txt", "Rarity", ItemTableHeader);
    RuneSkillInfoInit();
    // InitItems can run again on the same suit rows, and the counts would then grow with each run.
    for (const auto& [id, suit] : runeSuitInfo) suit->memberCount = 0;
    // Runes are loaded here, as the last of the template files. A rune whose suit has no row is
    // still added as a template but counted nowhere.
    for (const auto& rune : LoadTemplates<FileRuneTemplateInfoReader>())
        if (const auto suit = GetRuneSuitInfo(rune->suit)) ++suit->memberCount;

    // Touches just the experience table, so it doesn't depend on the template loading above.
    SumUpExperience();
}

void ItemMgr::RuneSkillInfoInit() {
    runeSkillInfo.clear();
    const CsvFile table = CsvFile::Load("Item/RuneSkillList.txt", ItemTableHeader);
    for (int i = 0; i < table.Count(); ++i) {
        // The try stands inside the loop so that a bad row costs only itself and the rows after it
        // are still read.
        try {
            // ReadRuneSkill throws before the insertion, so a row is stored whole or not at all.
            // Of two good rows with the same id the later one stays, and a row without an id goes
            // under 0.
            runeSkillInfo.insert_or_assign(table.Get(i, "Id", 0), ReadRuneSkill(table, i));
        } catch (const Error& error) {
            Logger::Error("{0}", error.what());
        }
    }
}

void ItemMgr::AddItemTemplates(const std::vector<std::shared_ptr<ItemBaseInfo>>& records, std::string_view table) {
    for (const auto& info : records) {
        // try_emplace leaves an existing entry alone and reports false in second, which is what
        // triggers the log. Null records are skipped silently; the table name serves just the
        // message.
        if (info && !templates.try_emplace(info->TemplateId(), info).second)
            Logger::Error("道具Id重复:{0}-{1}-{2}-{3} : {4}", info->G(), info->D(), info->P(), info->L(), table);
    }
}

void ItemMgr::RefreashItems(const std::vector<std::shared_ptr<ItemBaseInfo>>& records, std::string_view table) {
    for (const auto& info : records) {
        // insert_or_assign reports true in second for a new id only, so additions are logged and
        // replacements are silent.
        if (info && templates.insert_or_assign(info->TemplateId(), info).second)
            Logger::Info("配置下发——新增道具: {0}-{1}-{2}-{3} : {4}", info->G(), info->D(), info->P(), info->L(),
                         table);
    }
}

// Suit member counts are taken while loading, so removing a rune here doesn't lower them.
void ItemMgr::RemoveTemplate(Part g, Part d, Part p, Part l) { templates.erase(GetTemplateId(g, d, p, l)); }

std::shared_ptr<ItemBaseInfo> ItemMgr::GetItemInfo(std::uint64_t templateId) {
    auto info = RowOf(templates, templateId);
    if (!info) {
        // Undoes the packing of GetTemplateId. 0x0007'0008'0009'000A is logged as 7 8 9 10; the
        // top part needs no mask because nothing lies above it.
        Logger::Error("报告！道具不见了：{0} {1} {2} {3}， 请策划大爷及时修复！！！（或者需要建个新号！）",
                      templateId >> 48, templateId >> 32 & 0xFFFF, templateId >> 16 & 0xFFFF, templateId & 0xFFFF);
    }
    return info;
}

std::shared_ptr<ItemBaseInfo> ItemMgr::GetItemInfo(Part g, Part d, Part p, Part l) {
    return GetItemInfo(GetTemplateId(g, d, p, l));
}

// Never logs, which makes it the way to probe for an id that may be absent.
bool ItemMgr::IsItemExist(Part g, Part d, Part p, Part l) { return templates.contains(GetTemplateId(g, d, p, l)); }

std::shared_ptr<EquipItemBaseInfo> ItemMgr::GetEquipBaseInfo(Part g, Part d, Part p, Part l) {
    // Checked before the lookup, so another genre gives null without a log entry. An unknown
    // weapon is still logged by GetItemInfo.
    if (g != WeaponGenre) return nullptr;
    return std::dynamic_pointer_cast<EquipItemBaseInfo>(GetItemInfo(g, d, p, l));
}

// Hands out the live map, not a copy. Changes to it take effect at once and skip the duplicate
// check, and a reload empties and refills this same map.
ItemMgr::Templates& ItemMgr::getItemConfig() { return templates; }

void ItemMgr::ForeachGrilCardBaseInfo(int girlId,
                                      const Callback<void(std::shared_ptr<CharacterCardItemBaseInfo>)>& handler) {
    // Walks the copied list, so the handler may add or remove templates without disturbing the
    // loop.
    for (const auto& card : CardsOfGirl(girlId)) handler(card);
}

// Appends to the list without clearing it, so the caller decides what happens to earlier entries.
void ItemMgr::GetItemTmpListByGenre(std::vector<std::shared_ptr<ItemBaseInfo>>& items, Part genre) {
    for (const auto& [id, info] : templates)
        if (info->Genre == genre) items.push_back(info);
}

std::shared_ptr<CharacterCardItemBaseInfo> ItemMgr::FindCharacterCardByGirlModel(int girlId, int modelId) {
    for (const auto& card : CardsOfGirl(girlId))
        if (card->ModelId == modelId) return card;
    return nullptr;
}

std::shared_ptr<CharacterCardItemBaseInfo> ItemMgr::FindCharacterCardByGDPL(int g, int d, int p, int l) {
    // Goes straight to the table instead of through GetItemInfo, so an unknown id gives null
    // without a log entry, as does a template that isn't a card.
    return std::dynamic_pointer_cast<CharacterCardItemBaseInfo>(RowOf(templates, GetTemplateId(g, d, p, l)));
}

int ItemMgr::GetCharacterCardCollectCardCount() {
    int count = 0;
    for (const auto& [id, info] : templates) {
        // Judges by class and not by genre, unlike CardsOfGirl. The raw pointer is enough here
        // because the map keeps the template alive during the loop.
        const auto* card = dynamic_cast<const CharacterCardItemBaseInfo*>(info.get());
        if (card && card->CollectFlag == 1) ++count;
    }
    return count;
}

std::shared_ptr<ItemBaseInfo> ItemMgr::GetItemBaseInfoByNCafeItemId(int cafeItemId) {
    // The parameter is stored as text and compared exactly, so 7 matches "7" but not "07".
    const std::string wanted = std::to_string(cafeItemId);
    for (const auto& [id, info] : templates)
        if (info->Genre == FurnitureGenre && info->ExtParam1 == wanted) return info;
    return nullptr;
}

std::shared_ptr<ItemExpInfo> ItemMgr::GetExpInfo(int level) { return RowOf(itemExpInfo, level); }

int ItemMgr::GetItemExp(int level, int expType) {
    const auto row = GetExpInfo(level);
    // -1 sets a missing level apart from a level that needs 0.
    return row ? row->GetNeedExp(expType) : -1;
}

int ItemMgr::GetItemSumExp(int level, int expType) {
    const auto row = GetExpInfo(level);
    return row ? row->GetSumExp(expType) : -1;
}

int ItemMgr::GetItemExpMaxLevel(int expType) {
    // The range check protects the array: types from 1 up to TypeCount map to indices from 0, and
    // others give 0, the same answer as for a type without an end.
    return expType >= 1 && expType <= ItemExpInfo::TypeCount ? itemExpMaxLevel[expType - 1] : 0;
}

std::shared_ptr<ItemRarityExpInfo> ItemMgr::GetItemRarityExpInfo(int rarity) {
    return RowOf(itemRarityExpInfo, rarity);
}

int ItemMgr::GetItemRarityExp(int rarity, int expType) {
    const auto row = GetItemRarityExpInfo(rarity);
    return row ? row->GetNeedExp(expType) : -1;
}

std::shared_ptr<CardBreakEffect> ItemMgr::GetCardBreakEffect(int rarity) { return RowOf(cardBreakEffect, rarity); }

int ItemMgr::GetCardBreakEffectByType(int rarity, int breakLevel, int type) {
    const auto row = GetCardBreakEffect(rarity);
    return row ? row->GetEffect(breakLevel, type) : 0;
}

std::shared_ptr<CardBreakEffect> ItemMgr::GetRuneBreakEffect(int rarity) { return RowOf(runeBreakEffectInfo, rarity); }

int ItemMgr::GetRuneBreakEffectByType(int rarity, int breakLevel, int type) {
    const auto row = GetRuneBreakEffect(rarity);
    return row ? row->GetEffect(breakLevel, type) : 0;
}

std::shared_ptr<WeaponPartsAffix> ItemMgr::GetAffix(int type) { return RowOf(weaponPartsAffix, type); }

std::shared_ptr<RuneSuitInfo> ItemMgr::GetRuneSuitInfo(int suit) { return RowOf(runeSuitInfo, suit); }

std::shared_ptr<RuneSkillInfo> ItemMgr::GetRuneSkillInfo(int id, int breakNum) {
    const RuneSkillRows* rows = runeSkillInfo.Find(id);
    // The id has to be found before the array is read. A break number outside 0 to 4 gives null
    // like an unknown id.
    return rows && breakNum >= 0 && breakNum < RuneBreakLevels ? (*rows)[breakNum] : nullptr;
}

std::shared_ptr<CardRefit> ItemMgr::GetCardRefitInfo(Part g, Part d, Part p, Part l) {
    return RowOf(cardRefitInfo, GetTemplateId(g, d, p, l));
}

void ItemMgr::AddItemEnchant(Enchants& enchants, int skillId, int level) {
    const auto enchant = EnchantOf(skillId, level);
    // The insertion changes nothing if the id is present, so the earlier enchant level stays even
    // when the new one is higher.
    if (enchant && !enchants.insert(*enchant).second) ReportSecondEnchant(enchant->first);
}

void ItemMgr::AddEnchantKey(std::vector<int>& enchantIds, int skillId) {
    // Only the id is kept, so the skill is looked up at level 1 whatever level it really has.
    const auto enchant = EnchantOf(skillId, 1);
    if (!enchant) return;

    if (std::ranges::count(enchantIds, enchant->first) > 0)
        ReportSecondEnchant(enchant->first);
    else
        enchantIds.push_back(enchant->first);
}

void ItemMgr::AddSkillEquipAttribute(EquipAttribute* atts, int skillId, int level, const Enchants& enchants) {
    if (!atts) return;
    const auto magic = DamageConfig::Instance->GetSkillMagic(skillId, level, enchants);
    if (!magic) return;

    // The whole set is passed on, since ModifyAttrib itself ignores attributes that the screens
    // don't show.
    for (const auto& [type, attribute] : magic->WholeMagic) ModifyAttrib(*atts, attribute);
}

void ItemMgr::ModifyAttrib(EquipAttribute& atts, const KMagicAttrib& magic) {
    // Several attributes can feed one rate: the plain and the weapon form of the anti-crit rate
    // both add to AntiCritRate. An attribute that isn't listed changes nothing.
    constexpr std::pair<int, float EquipAttribute::*> shownRates[] = {
        {magic_AddAntiCritRate, &EquipAttribute::AntiCritRate},
        {magic_Weapon_AddAntiCritRate, &EquipAttribute::AntiCritRate},
        {magic_AntiCritDamage, &EquipAttribute::AntiCritDamage},
        {magic_Weapon_AntiCritDamage, &EquipAttribute::AntiCritDamage},
        {magic_AddCritRate, &EquipAttribute::CritRate},
        {magic_AddCritDamage, &EquipAttribute::CritDamage},
        {magic_AddDodgeRate, &EquipAttribute::DodgeRate},
        {magic_Weapon_AddDodgeRate, &EquipAttribute::DodgeRate},
        {magic_AddTreatment, &EquipAttribute::Treatment},
    };
    // Adds to the rate instead of setting it, so repeated calls pile up. Just the first value of
    // the attribute counts, turned from an integer into a rate.
    for (const auto& [type, rate] : shownRates)
        if (type == magic.AttribType) atts.*rate += TableNumbers::Int2Rate(magic.At(0));
}

std::shared_ptr<BaseItem> ItemMgr::CreateItem(std::uint64_t templateId) {
    const auto info = GetItemInfo(templateId);
    auto item = info ? NewItem(info) : nullptr;
    // An item exists only if info does, so info can be read here without another check.
    if (item) item->Init(info->G(), info->D(), info->P(), info->L());
    return item;
}

std::shared_ptr<BaseItem> ItemMgr::CreateItem(Part g, Part d, Part p, Part l) {
    return CreateItem(GetTemplateId(g, d, p, l));
}

EquipAttribute ItemMgr::GetEquipAttribute(Part g, Part d, Part p, Part l, const EquipLevelInfo& levelInfo) {
    const auto item = CreateItemAs<EquipItem>(g, d, p, l);
    // Covers an unknown template, which CreateItem has logged, as well as an item that isn't
    // equipment, which isn't logged.
    if (!item) return {};

    // The attributes are asked for after this so that they reflect the given level. The item is
    // temporary and goes when the function returns.
    item->SetLevelInfo(levelInfo);
    return item->GetEquipAttribute();
}
} // namespace Game
