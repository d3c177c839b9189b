/*
 * Answers queries on the cafe's configuration and tables, handing rows out as shared pointers.
 * Lookups by a table's key go through RowOf, which settles in one place whether a miss is logged,
 * and the visitors go through ForEachRow; searches by other fields walk the rows. Some queries
 * also depend on the running cafe: the camera settings, scene points and girls' events ask
 * NCafeManager's Data, Scene or Utils, which must exist by then. The scenePoints table follows the
 * scene, as OnEnter runs FindScenePoint and OnLeave empties it. The last part describes the
 * members for reflection.
 */
#include "features/cafe/settings/NCafeSettingsController.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/utils/NCafeUtilsController.h"

REGISTER(Game::NCafeSettingsController)
REGISTER_AS(Game::NCafeJsonConfigure, "Game.NCafeSettingsController.NCafeJsonConfigure")

namespace Game {
using Engine::Text::Format;

namespace {
// What NCafeScenePoint::PointType holds.
enum NCafeScenePointType { Fixed = 1, ItemSingle, ItemMulti };

// Returns the row of a key, or null; then it logs the message with the key, if there is one.
template <class Key, class Row, class Wanted>
std::shared_ptr<Row> RowOf(const NCafeSettingsController::Table<Key, Row>& table, const Wanted& key,
                           std::string_view message = {}) {
    // The caller shares ownership of the row, so it stays valid even if the table later drops it.
    // It is the table's own object, not a copy, and a change to it is seen by all who look it up.
    if (const std::shared_ptr<Row>* row = table.Find(key)) return *row;
    if (!message.empty()) Logger::Error(message, key);
    return nullptr;
}

// Calls a function with every row, although it may change the table.
void ForEachRow(const auto& table, const auto& action) {
    // The copy holds the same rows, so the loop and the rows survive an action that adds or erases
    // entries. Rows added meanwhile aren't visited, and rows erased meanwhile still are.
    const auto rows = table;
    for (const auto& [key, row] : rows) action(row);
}
} // namespace

void NCafeSettingsController::OnEnter() { FindScenePoint(); }

// Drops the references to objects of the scene being left, so that ScenePoint can't return them
// later. The table of points stays, as it doesn't depend on the scene.
void NCafeSettingsController::OnLeave() { scenePoints.clear(); }

// The editor shares the floor of the cafe. Any value without a case of its own gets the floor of
// the rest room, so a new area with another floor needs its own case.
std::uint32_t NCafeSettingsController::AreaFloor(NCafeAreaType area) const {
    switch (area) {
    case NCafeAreaType::Cafe:
    case NCafeAreaType::CafeEditor:
        return configure.CafeFloor;
    case NCafeAreaType::Dorm:
        return configure.DormFloor;
    default:
        return configure.RestFloor;
    }
}

// The floor's guid can serve as a template id because the two are equal for fixed items. If the
// template is missing, ItemTemplate logs it and the result is a default vector.
Engine::Vec2 NCafeSettingsController::FloorSize(NCafeAreaType area) const {
    const auto floor = ItemTemplate(AreaFloor(area));
    return floor ? floor->InnerSize : Engine::Vec2();
}

std::shared_ptr<NCafeItemTemplate> NCafeSettingsController::ItemTemplate(std::uint32_t id) const {
    return RowOf(itemTemplates, id, "NCafe: cannot find item template {0}.");
}

std::shared_ptr<NCafeThemeTemplate> NCafeSettingsController::ThemeTemplate(std::uint32_t id) const {
    return RowOf(themeTemplates, id, "NCafe: cannot find theme template {0}.");
}

std::shared_ptr<NCafeItemSuit> NCafeSettingsController::SuitTemplate(std::uint32_t id) const {
    return RowOf(suits, id, "NCafe: cannot find Suit template {0}.");
}

// Walks the suits in the table's order, so an item that is in several suits gives the first of
// them.
std::shared_ptr<NCafeItemSuit> NCafeSettingsController::GetSuitByItemId(int id) const {
    for (const auto& [key, suit] : suits)
        if (std::ranges::count(suit->Items, id)) return suit;
    return nullptr;
}

std::shared_ptr<NCafeItemTypeInfo> NCafeSettingsController::ItemTypeInfo(int id) const {
    return RowOf(itemTypeInfos, id, "NCafe: cannot find item type infos settings {0}.");
}

std::vector<std::shared_ptr<NCafeItemTypeInfo>> NCafeSettingsController::GetItemTypeInfo(int type) const {
    std::vector<std::shared_ptr<NCafeItemTypeInfo>> found;
    // Adds a row once for each time that its Types hold the type: with Types 3, 5, 3 a search for
    // 3 returns the row twice, and one for 4 leaves it out.
    for (const auto& [id, row] : itemTypeInfos)
        found.insert(found.end(), static_cast<std::size_t>(std::ranges::count(row->Types, type)), row);
    return found;
}

std::shared_ptr<NCafeItemTypeInfo> NCafeSettingsController::GetItemTypeInfo(NCafeAreaType Area, int type) const {
    // The area must match exactly. Unlike in AreaFloor, CafeEditor isn't treated as Cafe here, so
    // it finds rows only if they name that area themselves.
    for (const auto& [id, row] : itemTypeInfos)
        if (row->Area == static_cast<int>(Area) && std::ranges::count(row->Types, type)) return row;
    return nullptr;
}

void NCafeSettingsController::ForeachNCafeItemTemplate(const Visitor<NCafeItemTemplate>& action) const {
    ForEachRow(itemTemplates, action);
}

std::shared_ptr<NCafeGuestTemplate> NCafeSettingsController::GuestTemplate(std::uint32_t id) const {
    return RowOf(guestTemplates, id, "NCafe: cannot find guest template {0}.");
}

std::shared_ptr<NCoffeeItemTemplate> NCafeSettingsController::CoffeeItem(int id) const {
    return RowOf(coffeeTemplates, id, "NCafe: cannot find coffee item settings {0}.");
}

std::shared_ptr<NCafeLevel> NCafeSettingsController::CafeLevelConfig(int level) const {
    return RowOf(cafeLevels, level, "NCafe: cannot find cafe level configure {0}.");
}

std::shared_ptr<NCafePetTemplate> NCafeSettingsController::PetTemplate(int id) const {
    return RowOf(petInfos, id, "NCafe: cannot find pet template settings {0}.");
}

std::shared_ptr<NCafePetTmpInfo> NCafeSettingsController::GetPetModel(int petId) const {
    return RowOf(petModels, petId);
}

std::shared_ptr<NCafeVisitAward> NCafeSettingsController::GetVisitAward(int id) const {
    return RowOf(visitAwardDic, id);
}

std::shared_ptr<NCafeVisitMission> NCafeSettingsController::GetVisitMission(int id) const {
    return RowOf(visitMissionDic, id);
}

void NCafeSettingsController::ForeachGuest(const Visitor<NCafeGuestTemplate>& action) const {
    ForEachRow(guestTemplates, action);
}

std::string NCafeSettingsController::ResPath(const std::string& name) const {
    const auto row = RowOf(resPaths, name, "NCafe: cannot find resource settings {0}.");
    return row ? row->Res : "";
}

std::string NCafeSettingsController::ResPathWithPosRot(const std::string& name, Engine::Vec3& position,
                                                       Engine::Rotation& rotation, Engine::Vec3& scale) const {
    // The outputs are set before the lookup, so after a miss the caller has the origin, no
    // rotation and scale 1 rather than what was in its variables. A row that is found replaces all
    // three.
    position = {};
    rotation = Engine::Rotation::Identity;
    scale = Engine::Vec3::One;
    const auto row = RowOf(resPaths, name, "NCafe: cannot find resource settings {0}.");
    if (!row) return "";
    position = row->Position;
    rotation = Engine::Rotation::FromAngles(row->Rotate);
    scale = row->Scale;
    return row->Res;
}

std::shared_ptr<NCafeHUDAction> NCafeSettingsController::Action(const std::string& name) const {
    return RowOf(actions, name, "NCafe: cannot find action settings {0}.");
}

std::shared_ptr<NCafeHUDTemplate> NCafeSettingsController::HUDItem(const std::string& type) const {
    return RowOf(hudTemplates, type, "NCafe: cannot find HUD info settings {0}.");
}

void NCafeSettingsController::ForeachHUDTemplate(const Visitor<NCafeHUDTemplate>& action) const {
    ForEachRow(hudTemplates, action);
}

std::shared_ptr<NCafeRenderSetting> NCafeSettingsController::RenderSetting(int id) const {
    return RowOf(renderSettings, id, "NCafe: cannot find render settings {0}.");
}

// Without a view outside the result is null and nothing is logged; the other overload logs only
// when there is a view but no row for it.
std::shared_ptr<NCafeCameraSetting> NCafeSettingsController::NCafeSetting(int Areaid) const {
    const auto view = NCafeManager::Data->GetOutDoorItem();
    return view ? NCafeSetting(static_cast<int>(view->Id()), Areaid) : nullptr;
}

std::shared_ptr<NCafeCameraSetting> NCafeSettingsController::NCafeSetting(int outdoorID, int Areaid) const {
    // The rows are kept in a list because it takes two fields to tell them apart. If several
    // match, the first one wins.
    for (const auto& row : ncafeCameraSettings)
        if (row->OutDoorID == outdoorID && row->AreaID == Areaid) return row;
    Logger::Error("NCafe: cannot find NCafeSetting {0}.", Areaid);
    return nullptr;
}

Engine::Ref<Engine::SceneObject> NCafeSettingsController::ScenePoint(const std::string& name, int flag) const {
    const auto point = RowOf(points, name, "NCafe: cannot find scene point {0}.");
    if (!point) return nullptr;

    // A copy, since a numbered point gets its number appended below and the row in the table must
    // keep the bare name.
    std::string itemPoint = point->ItemPointName;
    switch (point->PointType) {
    case Fixed:
        // Fixed points are found by the name of the row itself; ItemPointName and ItemType play no
        // part.
        return scenePoints.Get(name);
    case ItemSingle:
        break;
    case ItemMulti:
        // The number is asked for with the bare name, while the use is marked under the full one:
        // if Scene answers 2 for "seat", the point is "seat_2". The use is counted before an item
        // is looked for, whether or not one is found.
        itemPoint = Format("{0}_{1}", itemPoint, NCafeManager::Scene->GetUseablePoint(itemPoint));
        if (flag > 0) NCafeManager::Scene->MarkPoint(itemPoint);
        break;
    default:
        return nullptr;
    }

    NCafeItemPtr best;
    // Takes the item with the highest id among those in the scene and active; of equal ids the
    // first stays. With ids 12, 40 and 31, where 40 isn't active, 12 is taken first, 40 is refused
    // and 31 replaces 12. The id is compared first, so Utils is asked only about items that could
    // win.
    for (const NCafeItemPtr& item : NCafeManager::Data->GetItemsByType(point->ItemType))
        if (item->Id() > (best ? best->Id() : 0) && NCafeManager::Utils->IsInSceneAndActive(item)) best = item;
    if (best) return NCafeManager::Utils->GetItemPoint(best->Guid, itemPoint);
    Logger::Error("NCafe: cannot find item when get scene point {0}.", name);
    return nullptr;
}

// Searches by ItemPointName, not by the key that ScenePoint takes. Several rows can share an
// item's point; the first in the table's order is returned.
std::shared_ptr<NCafeScenePoint> NCafeSettingsController::ScenePointConfig(const std::string& name) const {
    for (const auto& [key, point] : points)
        if (point->ItemPointName == name) return point;
    return nullptr;
}

void NCafeSettingsController::ForeachScenePointConfig(const Visitor<NCafeScenePoint>& action) const {
    ForEachRow(points, action);
}

std::shared_ptr<NCafePointPos> NCafeSettingsController::GetNCafePointPos(int outdoorID) const {
    // No message is passed to RowOf, so that a view without positions is logged as information and
    // not as an error.
    auto row = RowOf(ncafePointPos, outdoorID);
    if (!row) Logger::Info("NCafe: no positions for the outdoor scene {0}", outdoorID);
    return row;
}

std::shared_ptr<PetFoodPos> NCafeSettingsController::GetNCafeFoodPos(int outdoorID) const {
    return RowOf(petFoodPos, outdoorID);
}

int NCafeSettingsController::GirlEventCd(std::uint64_t ownerId, int id) const {
    constexpr int MaxFirstGirl = 200, SecondGirls = 168; // girl 201 shares the entry of girl 33
    if (ownerId != NCafeManager::Data->RoleId()) return 0;
    // The list starts with girl 1, hence the subtraction of 1: girl 200 reads index 199, while
    // girl 202 counts as 34 and reads index 33. An id of 0 gives -1, which the range check below
    // turns into a result of 0.
    const int index = (id > MaxFirstGirl ? id - SecondGirls : id) - 1;
    const std::vector<int>& seconds = configure.GirlEventCD;
    return index >= 0 && index < static_cast<int>(seconds.size()) ? seconds[index] : 0;
}

int NCafeSettingsController::GirlEventProb(const std::string& eventType, std::uint64_t ownerId, int id) const {
    if (id < 1 || ownerId != NCafeManager::Data->RoleId()) return 0;
    const auto event = RowOf(girlEventProbs, eventType);
    if (!event) return 0;
    // A girl's own value counts only if it is above 0. With 30 for girl 5 and a default of 10,
    // girl 5 gets 30 and a girl whose entry is 0 gets 10, so an entry of 0 doesn't switch the
    // event off for her.
    const int own = event->GirlProb.Get(id);
    return own > 0 ? own : event->Default;
}

std::shared_ptr<NCafeTrainGirl> NCafeSettingsController::GetNCafeOutdoorItem(int id, int trainpos) const {
    std::shared_ptr<NCafeTrainGirl> last;
    // There is no early exit: if several rows name the same position, the last one wins, so the
    // order of the rows matters.
    for (const auto& row : ncafeOutdoorItems.Get(id))
        if (row->trainpos == trainpos) last = row;
    return last;
}

// The id is that of the view outside, as in GetNCafeOutdoorItem. A result of 0 stands for no row,
// which is logged here but not there.
int NCafeSettingsController::GetNCafeOutdoorItems(int id, int trainpos) const {
    if (const auto row = GetNCafeOutdoorItem(id, trainpos)) return row->trainitem;
    Logger::Error("Can not find out door item of item {0}", id);
    return 0;
}

template <class Reader>
void NCafeSettingsController::DescribeMembers(Reader& d) {
    using Engine::Overload;
// Registers a getter as a property under the method's own name, so renaming the method also
// renames what reflection sees.
#define PROPERTY(name) d.Property(#name, &NCafeSettingsController::name);
    PROPERTY(SystemItems)
    PROPERTY(DefaultItems)
    PROPERTY(OutDoorScene)
    PROPERTY(OutDoorLight)
    PROPERTY(NoRoomItems)
    PROPERTY(CellWidth)
    PROPERTY(CellHeight)
    PROPERTY(CellSize)
    PROPERTY(MinNormalItemID)
    PROPERTY(FloorTypeIds)
    PROPERTY(CarpetTypeId)
    PROPERTY(WallTypeIds)
    PROPERTY(GridOffsetCarpetY)
    PROPERTY(GridOffsetFloorY)
    PROPERTY(MaxCafeLevel)
    PROPERTY(CafeBatai)
    PROPERTY(CafeBataiqiang)
    PROPERTY(FirstWallType)
    PROPERTY(WallTypes)
    PROPERTY(GridMaterial)
    PROPERTY(DoorWindow)
    PROPERTY(TrainItems)
    PROPERTY(GirlScale)
    PROPERTY(GirlItemEventProb)
    PROPERTY(ThemeDefaultIcon)
    PROPERTY(ItemBothSide)
    PROPERTY(UnlockBossChapter)
#undef PROPERTY
    MEMBERS(NCafeSettingsController, ItemTemplate, ThemeTemplate, SuitTemplate, GuestTemplate, CafeLevelConfig, ResPath,
            Action, RenderSetting, ItemTypeInfo, HUDItem, CoffeeItem, PetTemplate, GetNCafePointPos, GetNCafeFoodPos,
            GetPetModel, GetVisitAward, GetVisitMission, GetBlocks, GetPathBlocks, GetThemeSettingData, GetSuitByItemId)
    MEMBERS(NCafeSettingsController, ScenePoint, ForeachScenePointConfig, ScenePointConfig, ResPathWithPosRot,
            ForeachNCafeItemTemplate, ForeachHUDTemplate, GuestTypeCount, ForeachGuest, GirlEventCd, GirlEventProb,
            AreaFloor, FloorSize, GetNCafeOutdoorItem, GetNCafeOutdoorItems)
    d.Member("NCafeSetting",
             Overload<std::shared_ptr<NCafeCameraSetting>(int) const>(&NCafeSettingsController::NCafeSetting));
    // Both versions go by one name and are told apart by their parameters. The signature must be
    // spelled out, const included, because the bare name of an overloaded method doesn't say which
    // one is meant.
    d.Member("NCafeSetting",
             Overload<std::shared_ptr<NCafeCameraSetting>(int, int) const>(&NCafeSettingsController::NCafeSetting));
    d.Member("GetItemTypeInfo", Overload<std::vector<std::shared_ptr<NCafeItemTypeInfo>>(int) const>(
                                    &NCafeSettingsController::GetItemTypeInfo));
    d.Member("GetItemTypeInfo", Overload<std::shared_ptr<NCafeItemTypeInfo>(NCafeAreaType, int) const>(
                                    &NCafeSettingsController::GetItemTypeInfo));
}
} // namespace Game
