/*
 * Puts loot on the ground of the room server and takes it away again. OnStart refreshes each kind
 * at once and then by timers: a refresh takes a free point, draws a row by weight and passes both
 * to DropControl, which creates the world object, lists it in dicDropList under that object's id
 * and gives it a ChickenDropItem. DeleteDropItem undoes this and lets the item free its point.
 * Clients use the same tables, but enter through ReduceItemClientCallBack and only dress up the
 * objects they receive.
 */
#include "game/online/royale/ChickenDropManager.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/random/Random.h"
#include "game/combat/girls/ChickenData.h"
#include "game/config/settings/Configure.h"
#include "game/config/tables/CsvFile.h"
#include "game/fight/level/Fight.h"
#include "game/online/FightConfig.h"
#include "game/online/royale/ChickenDropItem.h"
#include "game/online/royale/RoyaleStages.h"
#include "game/utils/Utils.h"

namespace Online {
using Engine::Vec3;
using Game::BigWorldPoints, Game::CsvFile, Game::Logger, Game::Timer;
using PointType = BigWorldPoints::PointType;
using Row = ChickenDropManager::Row;

namespace {
constexpr float DisappearEffectSeconds = 2;
constexpr float ScatterMetres = 3; // of a dead girl's belongings

// Ties a kind of loot to the points that RefreshFixed fills and to those that RefreshRandom draws
// from.
struct LootKind {
    DropType kind;
    PointType fixedPoints;
    PointType randomPoints;
};

constexpr LootKind LootKinds[] = {{DropType::Weapon, PointType::FixedWeapon, PointType::RandomWeapon},
                                  {DropType::Skill, PointType::FixedSkill, PointType::RandomSkill},
                                  {DropType::Bullet, PointType::FixedBullet, PointType::RandomBullet}};

std::unique_ptr<ChickenDropManager> instance;
// Items share these points by pointer, so an item can still free its point after Clear has emptied
// the map.
std::map<PointType, ChickenDropPointManager::Points> dicDropPointDatas;

RegionManager& World() { return *Game::Fight::Ins->regionManager; }

// The item id serves as the object's id in the tables and as its one parameter;
// ReduceItemClientCallBack accepts exactly one and reads the item id from it.
std::shared_ptr<RegionManager::Region> DropInNet(Vec3 position, int itemID) {
    return World().AddObject(position, itemID, {itemID});
}

// Returns the last count for circles beyond the list.
int CountForThisCircle(const std::vector<int>& counts) {
    if (counts.empty()) return 0;

    // Circles count from 1. With counts {5, 3, 2}, circle 1 gives counts[0] = 5, and circle 7
    // gives counts[min(6, 2)] = 2.
    const auto circle = static_cast<std::size_t>(BattleGroundChangeStage::GetGroundTimeIndex() - 1);
    return counts[std::min(circle, counts.size() - 1)];
}
} // namespace

// ---- The drop points

const ChickenDropPointManager::Points& ChickenDropPointManager::GetOneTypePointList(PointType type) {
    // The entry is made even if the map has no such group, so a missing type is looked up once and
    // then stays empty until Clear.
    const auto [entry, isNew] = dicDropPointDatas.try_emplace(type);
    if (const auto group = isNew ? BigWorldPoints::GetPointTypeTransform(type) : nullptr)
        for (const auto& marker : group->Children())
            entry->second.push_back(std::make_shared<DropPointData>(DropPointData{type, marker->Position()}));
    return entry->second;
}

ChickenDropPointManager::Points ChickenDropPointManager::GetEmptyPointList(PointType type) {
    // This copies the list but not the points, so the erasing leaves the full list whole, while a
    // mark set on a point is seen through both.
    Points points = GetOneTypePointList(type);
    std::erase_if(points, [](const auto& point) { return point->isUsed; });
    return points;
}

std::shared_ptr<DropPointData> ChickenDropPointManager::MallocOnePoint(PointType type) {
    const Points free = GetEmptyPointList(type);
    if (free.empty()) return nullptr;

    // The upper bound is exclusive: with 3 free points the index is 0, 1 or 2.
    const auto& point = free[Engine::Random::Int(0, static_cast<int>(free.size()))];
    point->isUsed = true;
    return point;
}

void ChickenDropPointManager::FreeOnePoint(DropPointData& point) { point.isUsed = false; }

void ChickenDropPointManager::SetAllDropBack() {
    for (const auto& [type, points] : dicDropPointDatas)
        for (const auto& point : points) FreeOnePoint(*point);
}

void ChickenDropPointManager::Clear() { dicDropPointDatas.clear(); }

// ---- The tables

ChickenDropManager& ChickenDropManager::ins() {
    if (!instance) {
        instance = std::make_unique<ChickenDropManager>();
        instance->LoadConfigAll();
    }
    return *instance;
}

void ChickenDropManager::Reset() {
    ChickenDropPointManager::Clear();
    if (!instance) return;

    // Only the timers and the records go. World objects are not removed here, and the tables stay
    // loaded for the next fight.
    instance->OnClose();
    instance->dicDropList.clear();
}

void ChickenDropManager::LoadConfigAll() {
    dicDropItemRefreshConfig = CsvFile::Load<int, DropItemRefreshConfig>("EatingChicken/ItemDropConfig.txt", "Type", 2);
    dicDropItemPoolConfig = CsvFile::Load<int, DropItemPoolConfig>("EatingChicken/ItemDropPool.txt", "ID", 2);

    // Without this, loading again would list each row twice and so skew the draws.
    dicDropTypePool.clear();
    for (const auto& [id, row] : dicDropItemPoolConfig)
        dicDropTypePool[static_cast<DropType>(row->Type)].push_back(row);
}

Row ChickenDropManager::GetDropPoolConfigByID(int id) const { return dicDropItemPoolConfig.Get(id); }

Row ChickenDropManager::GetDropPoolConfigByGDPL(const std::vector<int>& gdpl) const {
    // The whole list must match, so {7} does not find a row with {7, 1}. GetSkillConfig compares
    // the first number only and would find it.
    for (const auto& [id, row] : dicDropItemPoolConfig)
        if (row->GDPL == gdpl) return row;
    return nullptr;
}

Row ChickenDropManager::GetSkillConfig(int skillId) const {
    for (const Row& row : GetDropPoolConfigByType(DropType::Skill))
        if (!row->GDPL.empty() && row->GDPL[0] == skillId) return row;
    return nullptr;
}

const std::vector<Row>& ChickenDropManager::GetDropPoolConfigByType(DropType type) const {
    // A shared empty list lets the method return a reference for a kind without rows too.
    static const std::vector<Row> none;
    const auto pool = dicDropTypePool.find(type);
    return pool == dicDropTypePool.end() ? none : pool->second;
}

std::shared_ptr<DropItemRefreshConfig> ChickenDropManager::GetDropRefreshConfig(DropType type) const {
    return dicDropItemRefreshConfig.Get(static_cast<int>(type));
}

std::string ChickenDropManager::GetEffectPath(DropType type) const {
    const auto& rows = GetDropPoolConfigByType(type);
    return rows.empty() ? "" : rows.front()->Path;
}

std::vector<int> ChickenDropManager::GetDropItemDefaultScale(int itemID) const {
    const Row row = GetDropPoolConfigByID(itemID);
    return row ? row->DefaultScale : std::vector{1, 1, 1};
}

int ChickenDropManager::RandomOneItemFromPool(DropType type) const {
    const auto& rows = GetDropPoolConfigByType(type);
    int total = 0;
    for (const Row& row : rows) total += row->Weight;

    int left = Engine::Random::Int(1, total); // never the total itself, so the last row has one chance less
    // Each row owns as many draws as its weight. With weights 2, 3 and 5, a draw of 4 leaves 2
    // after the first row and -1 after the second, which wins. A row of weight 0 is never chosen,
    // since what is left before it is above 0.
    for (const Row& row : rows) {
        left -= row->Weight;
        if (left <= 0) return row->ID;
    }
    return -1;
}

// ---- The refreshes

void ChickenDropManager::OnStart() {
    // A second start would otherwise leave the old timers running beside the new ones.
    OnClose();
    for (const LootKind& loot : LootKinds) {
        const auto rules = GetDropRefreshConfig(loot.kind);
        // This check also protects RefreshRandom, which uses the kind's rules without testing
        // them.
        if (!rules) continue;

        const auto refreshFixed = [loot] { ins().RefreshFixed(loot.fixedPoints, loot.kind); };
        const auto refreshRandom = [loot] { ins().RefreshRandom(loot.randomPoints, loot.kind); };
        // The fixed refresh has to come first: for weapons it clears every weapon off the ground,
        // and would take the random ones with it.
        refreshFixed();
        refreshRandom();
        Repeat(rules->FixedIntervalTime, refreshFixed);
        Repeat(rules->RandomIntervalTime, refreshRandom);
    }

    const int clearSeconds = Game::Configure::Get("Online", "ec_drop_destroy_intervaltime", 0);
    Repeat(static_cast<float>(clearSeconds), [] { ins().ClearDropItems(); });
}

// An interval of 0 means never.
void ChickenDropManager::Repeat(float seconds, const Engine::Callback<void()>& call) {
    // The interval is also the first delay, which is why OnStart makes the first refresh itself.
    if (seconds > 0) timers.push_back(Timer::Add(seconds, seconds, call));
}

void ChickenDropManager::OnClose() {
    for (const std::uint32_t timer : std::exchange(timers, {})) Timer::Delete(timer);
}

void ChickenDropManager::RefreshFixed(PointType points, DropType kind) {
    // Old weapons go wherever they lie, also those at random points or dropped by girls. The loop
    // walks a copy because DeleteDropItem takes entries out of dicDropList.
    if (kind == DropType::Weapon)
        for (const auto& [guid, item] : std::map(dicDropList))
            if (item.Type() == DropType::Weapon) DeleteDropItem(guid);

    // The count is taken once. DropControl frees the point again when it fails, so a loop that ran
    // until no point was free might never end.
    for (auto left = ChickenDropPointManager::GetEmptyPointList(points).size(); left > 0; --left)
        DropControl(ChickenDropPointManager::MallocOnePoint(points), RandomOneItemFromPool(kind));
}

void ChickenDropManager::RefreshRandom(PointType points, DropType kind) {
    // This adds to what still lies there, so the count is that of new items and not a total.
    for (int left = CountForThisCircle(GetDropRefreshConfig(kind)->RoundRandomNum); left > 0; --left) {
        if (const auto point = ChickenDropPointManager::MallocOnePoint(points))
            DropControl(point, RandomOneItemFromPool(kind));
        else
            Logger::Error("点位为空！");
    }
}

// Starts from the first entry each time, since DeleteDropItem removes the entry it is given and an
// iterator to it would be lost.
void ChickenDropManager::ClearDropItems() {
    while (!dicDropList.empty()) DeleteDropItem(dicDropList.begin()->first);
    // The items have freed their own points by now; this also frees points that are marked as used
    // but have no listed item.
    ChickenDropPointManager::SetAllDropBack();
}

// ---- Items on the ground

// Its rows are null where the tables lack them.
DropItemData ChickenDropManager::MakeItem(int itemID, const ObjectRef& obj) const {
    DropItemData item{.itemID = itemID, .objDrop = obj, .dropItemPoolConfig = GetDropPoolConfigByID(itemID)};
    // Type() reads the pool row, so the rules can only be looked up once that row is found.
    if (item.dropItemPoolConfig) item.dropItemRefreshConfig = GetDropRefreshConfig(item.Type());
    return item;
}

void ChickenDropManager::DropControl(const std::shared_ptr<DropPointData>& point, int itemID) {
    DropItemData item = MakeItem(itemID, nullptr);
    // An id without a row, such as the -1 of a draw from an empty pool, ends here without a world
    // object, and its point becomes free again.
    const auto region = item.dropItemRefreshConfig ? DropInNet(point->pos, itemID) : nullptr;
    if (!region || !region->obj) {
        if (region) World().RemoveObject(region->id); // clients would see what nobody can pick
        ChickenDropPointManager::FreeOnePoint(*point);
        return;
    }

    item.GUID = region->id;
    item.objDrop = region->obj;
    // The item is listed before its component starts, because a pickup ends in DeleteDropItem,
    // which ignores ids that are not listed.
    dicDropList[item.GUID] = item;
    item.objDrop->Add<ChickenDropItem>()->OnInitByServer(point, item);
}

void ChickenDropManager::DropItem(Vec3 position, int itemID) {
    // This point belongs to the item alone. It is in no list of the map, so no refresh can draw it
    // later.
    DropControl(std::make_shared<DropPointData>(DropPointData{.pos = position}), itemID);
}

void ChickenDropManager::DeleteDropItem(int guid) {
    // Taking the entry out first keeps its data alive for this call, and makes a repeated call for
    // the same id return at once.
    const auto entry = dicDropList.extract(guid);
    if (entry.empty()) return;

    const DropItemData& item = entry.mapped();
    if (item.objDrop) {
        // The effect needs the object's position and OnRemoved needs its component, so both come
        // before RemoveObject.
        ShowDisappearing(item);
        if (const auto pickUp = item.objDrop->Get<ChickenDropItem>()) pickUp->OnRemoved();
    }
    World().RemoveObject(guid);
}

void ChickenDropManager::ShowDisappearing(const DropItemData& item) const {
    // The row is not null here: DropControl lists an item only if it has rules, and MakeItem finds
    // rules only through the row.
    const int effectId = item.dropItemPoolConfig->DisappearEffectID;
    if (!GetDropPoolConfigByID(effectId)) return;

    // The effect is a world object of its own that never enters dicDropList, so only this timer
    // takes it away.
    const int effect = World().AddObject_NonAlloc(item.objDrop->Position(), effectId, {effectId});
    Timer::Add(DisappearEffectSeconds, [effect] { World().RemoveObject(effect); });
}

void ChickenDropManager::ThrowAndPickOneWeapon(Vec3 throwPosition, int throwItemID, int pickGUID) {
    DropItem(throwPosition, throwItemID);
    DeleteDropItem(pickGUID);
}

void ChickenDropManager::PlayerDieDrop(const SchoolPlayerController& dier) {
    const auto& loadout = *dier.chickenItemData;
    const auto somewhere = [&] { return dier.Object()->Position() + Game::Utils::GetRandomCirclePos(ScatterMetres); };

    // The first weapon is not dropped: of {a, b, c}, only b and c fall. Each call of somewhere()
    // draws a new place.
    for (std::size_t i = 1; i < loadout.listWeaponsPick.size(); ++i)
        DropItem(somewhere() + Vec3::Up, loadout.listWeaponsPick[i]);

    for (const int skillId : loadout.listSkillsPick)
        if (const Row row = skillId != loadout.NoSkill ? GetDropPoolConfigByGDPL({skillId}) : nullptr)
            DropItem(somewhere(), row->ID);

    const auto& bullets = GetDropPoolConfigByType(DropType::Bullet);
    // One item of the first bullet row falls, whether she had 1 bullet or 90.
    if (loadout.bulletNumber >= 1 && !bullets.empty()) DropItem(somewhere(), bullets.front()->ID);
}

// Nobody sees the room server's objects, and DropControl gives them their component.
void ChickenDropManager::ReduceItemClientCallBack(const ObjectRef& obj, const std::vector<int>& param) {
    // The last test keeps a repeated call from adding a second component to the object.
    if (FightConfig::IsServer() || !obj || param.size() != 1 || obj->Get<ChickenDropItem>()) return;

    const DropItemData item = ins().MakeItem(param[0], obj);
    // Clients need only the pool row; the rules may be null, as OnInitByClient does not read them.
    if (item.dropItemPoolConfig) obj->Add<ChickenDropItem>()->OnInitByClient(item);
}
} // namespace Online
