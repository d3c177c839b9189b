/*
 * Hands out a level's reward list over its monsters' deaths, drops health and energy packs and the
 * loot of thieves, and reports what was picked. ClearData and SetItemCount come first;
 * ResetStaticDropMo then works out the number of drops, lets the scripts load the list and
 * schedules the deaths. OnMonsterDeath drops the next entry of OthersList when a scheduled death
 * comes. Entries carry their own `drop` and `pick` flags: DropEntry sets the first, DropMgr the
 * second, and the reports read them.
 */
#include "game/fight/drops/DropOthers.h"
#include "core/Capped.h"
#include "core/Lua.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "game/assets/AssetCache.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/config/records/Items.h"
#include "game/config/records/Levels.h"
#include "game/config/records/Units.h"
#include "game/config/tables/CsvFile.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/preload/AssetPreloadScheme.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/maps/MapList.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/DropCommands.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;
using ItemPtr = DropMgr::ItemPtr;
REGISTER(DropOthers, DropOthers::SpecialThiefDrop)

namespace {
// A pack's rows in the two drop tables.
struct Pack {
    int item;
    int effect;
};

constexpr Pack HealthPack{.item = 3, .effect = 3};
constexpr Pack EnergyPack{.item = 4, .effect = 2};
constexpr int CoinEffect = 1;
constexpr int ListEffect = 4;
constexpr int ThiefWay = 100;
constexpr int ChanceDraws = 99;
// Also bounds the loops here, so that a huge count from the scripts cannot fill the memory or
// stall a death.
constexpr int MaxDrops = 10000;   // of a level
constexpr int MinCoinEntries = 5; // when the items leave no drop for coins
constexpr float EliteHealthThreshold = 0.5f;
constexpr float BossHealthThreshold = 0.6f;
constexpr float FarOffset = 1; // metres added to the spread
constexpr DropMgr::CoinSize GiftCoinSizes[] = {{720, 2000, 5}, {220, 410, 4}, {60, 100, 3}, {1, 15, 1}};

// The order of the list is the order in which entries drop.
std::vector<ItemPtr> OthersList;
std::vector<int> DropMoneyMgr; // the number of entries of each coin batch
int nTotalDeath = 0;           // deaths so far; when every monster drops, the extra drops so far
OrderedMap<std::uint32_t, int> monsters;
std::vector<std::shared_ptr<DropOthers::SpecialThiefDrop>> specialThiefDrop;

// Splits a sum into equal parts; the last one takes the remainder.
std::vector<int> Split(int sum, int parts) {
    if (parts <= 0) return {};
    parts = std::min(parts, MaxDrops);
    std::vector<int> shares(parts, sum / parts);
    shares.back() += sum % parts;
    return shares;
}

ItemPtr NewItem(DropType type, int effId, std::vector<int> gdpl, int count, int way) {
    return std::make_shared<DropItem>(
        DropItem{.type = type, .effId = effId, .attachment = {.gdpl = std::move(gdpl), .count = count, .way = way}});
}

// Drops a whole entry, with coins cut into pieces. The flag is set first, so an entry counts as
// dropped even if its pieces cannot be shown.
void DropEntry(const ItemPtr& entry, Vec3 position) {
    DropItem::Attachment& gift = entry->attachment;
    gift.drop = true;

    // Without the coin effect's row, the sum falls as one piece with the entry's own effect.
    const auto coinEffect = gift.IsCoin() ? DropEffect::Find(CoinEffect) : nullptr;
    if (!coinEffect) {
        DropMgr::SpwanDropObject(position, entry, entry->effect(), gift.count);
        return;
    }
    DropMgr::SplitCoins(gift.count, *coinEffect, GiftCoinSizes, [&](int coins, const auto& look, bool isMini) {
        // Each piece gets an item of its own with its share of the coins. The entry itself is
        // therefore never marked as picked, and the reports use sums instead.
        const ItemPtr piece = NewItem(entry->type, CoinEffect, gift.gdpl, coins, gift.way);
        DropMgr::SpwanDropObject(position, piece, look, coins, /*useOffset=*/true, isMini, 0, FarOffset);
    });
}

void DropPack(Pack pack, Vec3 position, float extraDistance) {
    // Either Find may come back empty; SpwanDropObject deals with both cases.
    DropMgr::SpwanDropObject(position, DropItem::Find(pack.item), DropEffect::Find(pack.effect), 1, /*useOffset=*/true,
                             /*bMiniGold=*/false, 0, extraDistance);
}

void DropHealth(Vec3 position, float extraDistance) {
    DropPack(HealthPack, position, extraDistance);
    // Clients do not roll for packs themselves, so the server has to tell them about this one.
    if (FightConfig::IsServer()) Online::MessageNotifyDropHE::SendToAllPlayer(position, HealthPack.item);
}

bool DropsAtHalfHealth(emMonsterType type) {
    // Relies on the elite types standing next to each other in the enum.
    return (type >= emMonsterType::EliteBlue && type <= emMonsterType::Elite4) || type == emMonsterType::Tank;
}

// A line of the report has six numbers: four for the item, then the count and the way. A shorter
// gdpl is filled up with zeros.
void AddToReport(DropOthers::Report& report, const DropItem::Attachment& gift) {
    std::vector<int>& entry = report.emplace_back(gift.gdpl);
    entry.resize(4);
    entry.push_back(gift.count);
    entry.push_back(gift.way);
}

bool IsPicked(const ItemPtr& item) { return item && item->attachment.pick && !item->attachment.gdpl.empty(); }
} // namespace

Routine DropOthers::Initialize() {
    monsters.clear();
    for (const auto& row : CsvFile::Load<ChapterDropItemMonster>("Map/ChapterDropItemMonster.txt", 2)) {
        if (row->Chapter == 0 || row->DropItemMonsters.empty()) continue;

        // The list holds a monster and its count in turn.
        int sum = 0;
        // A list of 101, 3, 205, 2 gives 3 + 2 = 5.
        for (std::size_t i = 1; i < row->DropItemMonsters.size(); i += 2) sum += row->DropItemMonsters[i];
        // A later row for the same map replaces the earlier sum.
        monsters[MapList::GetMapId(row->Chapter, row->Index, row->Difficult)] = sum;
    }
    co_await NextFrame();
}

int DropOthers::GetMapMonstersCount(std::uint32_t id) {
    if (!monsters.contains(id)) Logger::Error("这一关卡怪物没配！@相关策划");
    return monsters.Get(id);
}

// ---- The level's list

void DropOthers::ClearData() {
    specialThiefDrop.clear();
    OthersList.clear();
    nTotalDeath = 0;
    moneybatch = 0;
    itemcount = 0;
}

void DropOthers::SetItemCount(int Item_count, int Money_batch) {
    itemcount = Item_count;
    moneybatch = Money_batch;
}

// Keeps at least one drop, since Getwhendrop schedules nothing for 0. SetMonsterAndItemCount
// overwrites the value, so it has to be set after that and before Getwhendrop.
void DropOthers::SettbOthersCount(int count) { droptimes = count == 0 ? 1 : count; }

// The order matters: the first call sets the counts and loads the list, and the second plans the
// deaths from those counts.
void DropOthers::ResetStaticDropMo(int count) {
    SetMonsterAndItemCount(count);
    Getwhendrop();
}

// Every second monster stands for a drop, and coins fill the drops that the items leave. 40
// monsters give 20 drops; with 12 items, 8 coin entries remain, which 3 batches share as 2, 2 and
// 4.
void DropOthers::SetMonsterAndItemCount(int Monster_count) {
    nowMoneyBatch = 0;
    monstercount = Monster_count;
    droptimes = Monster_count / 2;
    MoneyCount = itemcount < droptimes ? Capped(std::int64_t{droptimes} - itemcount) : MinCoinEntries;
    MoneyBatch = moneybatch;
    DropMoneyMgr = Split(MoneyCount, moneybatch);
    // Comes last, because AddItem needs DropMoneyMgr and the batch counter ready when the list is
    // filled.
    Lua::Call("LevelManager.LoadDropOthers");
}

// Decides at which deaths something falls. 40 monsters and 20 drops give windows of 2 deaths,
// which start at deaths 0, 2, 4 and so on. If there are no more monsters than drops, isBoss is set
// and each monster drops EachDrop entries.
void DropOthers::Getwhendrop() {
    droptime.clear();
    haddrop = 0;
    EachDrop = 0;
    isBoss = droptimes > 0 && monstercount <= droptimes;
    if (droptimes <= 0) return;

    nowMoneyBatch = 0;
    if (monstercount <= 0) return;
    EachDrop = droptimes / monstercount;

    // One drop falls at a random place in each window of so many deaths.
    const int window = isBoss ? 1 : monstercount / droptimes;
    for (int k = 0; k < std::min(droptimes, MaxDrops); ++k) droptime.push_back(k * window + Getrand(window));
}

// An item becomes one entry. Each call with coins uses up the next batch and spreads the sum over
// that batch's entries: 100 coins over 4 entries make 4 times 25. Once the batches are used up,
// coins add nothing and the result is 0.
int DropOthers::AddItem(int g, int d, int p, int l, int n, int i) {
    const std::vector gdpl{g, d, p, l};
    if (!std::ranges::equal(gdpl, DropItem::CoinTemplate)) {
        OthersList.push_back(NewItem(DropType::Item, ListEffect, gdpl, n, i));
        return 1;
    }

    const int batch = nowMoneyBatch++;
    const int entries = batch >= 0 && batch < std::ssize(DropMoneyMgr) ? DropMoneyMgr[batch] : 0;
    for (const int coins : Split(n, entries)) {
        OthersList.push_back(NewItem(DropType::OtherItem, ListEffect, gdpl, coins, i));
        // The id is the position at the time of adding. ReSortOthers moves entries later but
        // leaves their ids alone.
        OthersList.back()->id = static_cast<int>(OthersList.size()) - 1;
    }
    return entries;
}

// Offline the list is shuffled. Online it is ordered without chance, from the lowest rarity up,
// and entries of equal rarity keep their order.
void DropOthers::ReSortOthers() {
    if (!FightConfig::IsOnline()) {
        const int count = static_cast<int>(OthersList.size());
        for (int i = 0; i < count; ++i) std::swap(OthersList[i], OthersList[Getrand(count - 1)]);
        return;
    }

    for (const ItemPtr& entry : OthersList) {
        // AddItem writes four numbers into each entry, which the lookup below depends on.
        const std::vector<int>& gdpl = entry->attachment.gdpl;
        if (const auto info = ItemMgr::GetItemInfo(gdpl[0], gdpl[1], gdpl[2], gdpl[3]))
            entry->Rarity = GetRarity(*info);
    }
    std::ranges::stable_sort(OthersList, {}, &DropItem::Rarity);
}

// Coins rank lowest with 0, as do kinds that have no rarity of their own.
std::uint32_t DropOthers::GetRarity(const ItemBaseInfo& info) {
    if (std::ranges::equal(std::array{info.Genre, info.Detail, info.Particular, info.Level}, DropItem::CoinTemplate,
                           [](std::uint32_t a, int b) { return std::cmp_equal(a, b); }))
        return 0;

    if (const auto* equipment = dynamic_cast<const EquipItemBaseInfo*>(&info)) return equipment->Rarity;
    if (const auto* rune = dynamic_cast<const RuneTemplateInfo*>(&info)) return rune->Rarity;
    return info.GetItemType() == emItemType::NormalItem ? info.RarityColor : 0;
}

void DropOthers::preLoadEffect() {
    for (const ItemPtr& entry : OthersList)
        if (const auto effect = entry->effect())
            AssetCache::Cache(AssetPreloadScheme::FixPrefabPath(effect->prefab), AssetType::DropItem, 1);
}

// When every monster drops, the remainder goes to the first deaths: 10 drops on 4 monsters give 2
// each and one more to the first two, so 3, 3, 2, 2. Otherwise deaths are counted and compared
// with the next scheduled one.
void DropOthers::OnMonsterDeath(SchoolAICharacter& monster) {
    if (whendrop == 1 && isBoss && monstercount > 0) {
        for (int i = 0; i < std::min(EachDrop, MaxDrops); ++i) DropOne(monster);
        // In this mode nTotalDeath counts the extra drops already given, not the deaths.
        if (nTotalDeath >= droptimes % monstercount) return;
        DropOne(monster);
        ++nTotalDeath;
    } else if (haddrop >= 0 && haddrop < std::ssize(droptime)) {
        // The comparison uses the count before this death, so the first death is number 0.
        if (nTotalDeath++ == droptime[haddrop]) DropOne(monster);
    }
}

// Takes the first entry that has not dropped yet. When all have dropped, haddrop stays as it is.
void DropOthers::DropOne(SchoolAICharacter& monster) {
    const auto next = std::ranges::find_if(OthersList, [](const ItemPtr& entry) { return !entry->attachment.drop; });
    if (next == OthersList.end()) return;

    // The copied pointer keeps the entry alive even if the list changes during the drop.
    DropEntry(ItemPtr(*next), monster.Object()->Position());
    ++haddrop;
}

// ---- Health and energy

void DropOthers::InitDrop() {
    initdrophprd();
    initdropenrd();
}

// Without the configuration the chance is 0, and the strict comparison in RanHP then never
// succeeds.
void DropOthers::initdrophprd() { drophprd = DamageConfig::Instance ? DamageConfig::Instance->RanddropHp : 0; }

void DropOthers::initdropenrd() { dropenrd = DamageConfig::Instance ? DamageConfig::Instance->RanddropEn : 0; }

int DropOthers::Getrand(int a) { return Random::Int(0, a); }

bool DropOthers::RanHP(float upRate) {
    // The rate scales the chance before the draw: 30 with a rate of 1.5 is compared as 45.
    return static_cast<float>(Drophprd()) * upRate > static_cast<float>(Getrand(ChanceDraws));
}

bool DropOthers::RanEn(float upRate) {
    return static_cast<float>(dropenrd) * upRate > static_cast<float>(Getrand(ChanceDraws));
}

// Health and energy are drawn separately, so one death can give both, one or neither. Only the
// health chance depends on the killer: a killMonsterRanSr of 1 and a dropHpPro of 0.5 raise it by
// half.
void DropOthers::OnMonsterDeathHE(SchoolAICharacter& monster, const DamageCompent* killer) {
    if (FightConfig::IsOnlineClient()) return;

    const Vec3 position = monster.Object()->Position();
    if (RanHP(killer ? killer->killMonsterRanSr * (1 + killer->dropHpPro) : 1)) DropHealth(position, 0);
    if (RanEn(1)) DropPack(EnergyPack, position, 0);
}

// Gives a strong monster's health pack while it is still alive. hasDropHE makes this happen once
// per monster, however often its health is checked.
void DropOthers::CheckHealth(SchoolAICharacter& monster) {
    const auto& controller = monster.Controller();
    if (FightConfig::IsOnlineClient() || monster.hasDropHE || controller->bDontDropHE || !monster.templateInfo) return;

    const auto type = static_cast<emMonsterType>(monster.templateInfo->Type);
    const float health = controller->GetHealthPercent();
    if (DropsAtHalfHealth(type) && health <= EliteHealthThreshold) {
        monster.hasDropHE = true;
        DropHealth(monster.Object()->Position(), FarOffset);
    } else if (type == emMonsterType::Boss && health <= BossHealthThreshold) {
        // Set even if no leader is alive to receive a pack. A boss's packs fall beside the
        // leaders, one for each team, not beside the boss.
        monster.hasDropHE = true;
        Fight::Ins->ForeachTeam([](TeamFighting& team) {
            if (team.leader && team.leader->IsAlive()) DropHealth(team.leader->Position(), FarOffset);
        });
    }
}

Vec3 DropOthers::GetLeaderPosForDrop() {
    const auto team = Fight::GetLocalTeam();
    // The zero vector means that there is no squad or no leader.
    return team && team->leader ? team->leader->lastPosition : Vec3();
}

// ---- Thieves

void DropOthers::SetSpecialThiefDrop(int monId, const std::vector<int>& dropIds, const std::vector<int>& counts) {
    if (counts.size() < dropIds.size()) throw Error("SetSpecialThiefDrop needs a count for each drop.");

    const auto thief = std::make_shared<SpecialThiefDrop>(SpecialThiefDrop{monId, dropIds, counts});
    for (std::size_t k = 0; k < dropIds.size(); ++k)
        if (const ItemPtr row = DropItem::Find(dropIds[k]))
            thief->items.push_back(
                NewItem(DropType::specialThiefItem, row->effId, row->attachment.gdpl, counts[k], ThiefWay));
    specialThiefDrop.push_back(thief);
}

const std::vector<std::shared_ptr<DropOthers::SpecialThiefDrop>>& DropOthers::GetSpecialThiefDrop() {
    return specialThiefDrop;
}

// The thief is found by monIndex, which SetSpecialThiefDrop does not take as an argument, so it
// has to be filled in before the death.
void DropOthers::OnSpecialThiefMonsterDeath(SchoolAIController& monster) {
    const auto found = std::ranges::find(specialThiefDrop, monster.Index(), &SpecialThiefDrop::monIndex);
    if (found == specialThiefDrop.end()) return;

    const auto thief = *found;
    thief->bDeath = 1;
    // Loot that has dropped is skipped, so a second call for the same thief drops nothing.
    for (const ItemPtr& loot : thief->items)
        if (loot && !loot->attachment.drop) DropEntry(loot, monster.Object()->Position());
}

// Coins from all thieves are added up in the record of the first one, since the reports need only
// the sum.
void DropOthers::PickSpecialThiefCoin(const DropItem& coin) {
    if (specialThiefDrop.empty()) return;

    ItemPtr& total = specialThiefDrop[0]->coin;
    if (!total) {
        total = NewItem(DropType::specialThiefItem, coin.effId, coin.attachment.gdpl, 0, coin.attachment.way);
        // The record never lies in the level itself. Its flags are set by hand so that IsPicked
        // accepts it.
        total->attachment.drop = true;
        total->attachment.pick = true;
    }
    AddCapped(total->attachment.count, coin.attachment.count);
}

// ---- Reports

DropOthers::Report DropOthers::GetPicked() {
    Report report;
    bool hasCoins = false;
    for (const ItemPtr& entry : OthersList) {
        if (entry->type == DropType::OtherItem && entry->attachment.IsCoin()) {
            if (std::exchange(hasCoins, true)) continue;
            for (const ItemPtr& total : DropMgr::GetAllPickedOtherCoinItem()) AddToReport(report, total->attachment);
        } else if (IsPicked(entry)) {
            AddToReport(report, entry->attachment);
        }
    }

    std::ranges::move(GetSpecialThiefPicked(), std::back_inserter(report));
    return report;
}

DropOthers::Report DropOthers::GetSpecialThiefPicked() {
    Report report;
    const auto add = [&](const ItemPtr& loot) {
        // The check of the count leaves out loot that was picked but holds nothing.
        if (IsPicked(loot) && loot->attachment.count > 0) AddToReport(report, loot->attachment);
    };
    for (const auto& thief : specialThiefDrop) {
        std::ranges::for_each(thief->items, add);
        add(thief->coin);
    }
    return report;
}

// Pairs each thief's monId with bDeath, which is 1 once the thief has died.
std::vector<std::vector<int>> DropOthers::GetSpecialThiefDeath() {
    std::vector<std::vector<int>> deaths;
    for (const auto& thief : specialThiefDrop) deaths.push_back({thief->monId, thief->bDeath});
    return deaths;
}
} // namespace Game
