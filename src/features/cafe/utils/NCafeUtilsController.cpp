/*
 * Answers the cafe's recurring questions: what kind an item is, where it may stand, what a level
 * opens, which items a theme needs, and where seats and points lie. It holds hardly any state; the
 * methods read the controllers of NCafeManager on each call, so those must be set up first. Larger
 * queries rest on small ones: type tests share one list search, level tests one row lookup, and
 * seat queries turn the seat into its item and go on with that item's points. Unknown ids and null
 * arguments mostly end in false, zero, null or an empty list.
 */
#include "features/cafe/utils/NCafeUtilsController.h"
#include "core/Logger.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "features/cafe/ai/NCafeGuest.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/items/NCafeTheme.h"
#include "features/cafe/path/NCafePathController.h"
#include "features/cafe/scene/NCafeItemEditorMode.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/view/NCafeCameraController.h"
#include "game/config/settings/Localization.h"
#include "game/utils/Utils.h"

REGISTER(Game::NCafeUtilsController)

namespace Game {
using Engine::Vec3, Engine::Text::Format;

namespace {
// A linear search. The list may be a temporary, since only the answer leaves this function.
bool Has(const auto& list, auto value) { return std::ranges::find(list, value) != std::end(list); }

// Callers must expect null for an unknown guid, and the ones here test for it.
NCafeItemPtr ItemOf(std::uint32_t guid) { return NCafeManager::Data->GetItem(guid); }
} // namespace

// Kinds are told by the item's type, looked up in a configured list, whereas IsCustomItem goes by
// its id. With a null item these tests give false.
bool NCafeUtilsController::IsSystemItem(const NCafeItemPtr& item) const {
    return item && Has(NCafeManager::Settings->SystemItems(), static_cast<std::uint32_t>(item->Type()));
}

bool NCafeUtilsController::IsDefaultItem(const NCafeItemPtr& item) const {
    return item && Has(NCafeManager::Settings->DefaultItems(), static_cast<std::uint32_t>(item->Type()));
}

bool NCafeUtilsController::IsCustomItem(const NCafeItemPtr& item) const { return item && IsCustomItemId(item->Id()); }

bool NCafeUtilsController::IsCustomItemId(std::uint32_t id) const {
    // The threshold itself counts as custom.
    return id >= NCafeManager::Settings->MinNormalItemID();
}

bool NCafeUtilsController::IsNormalItem(const NCafeItemPtr& item) const {
    // All three tests are needed, as the first goes by id and the others by type: an item with a
    // high id can still be of a system or default type.
    return IsCustomItem(item) && !IsSystemItem(item) && !IsDefaultItem(item);
}

bool NCafeUtilsController::IsWall(const NCafeItemPtr& item) const {
    return item && Has(NCafeManager::Settings->WallTypeIds(), static_cast<std::uint32_t>(item->Type()));
}

bool NCafeUtilsController::IsFloor(const NCafeItemPtr& item) const {
    return item && Has(NCafeManager::Settings->FloorTypeIds(), static_cast<std::uint32_t>(item->Type()));
}

bool NCafeUtilsController::IsCarptet(const NCafeItemPtr& item) const {
    return item && item->Type() == static_cast<int>(NCafeManager::Settings->CarpetTypeId());
}

bool NCafeUtilsController::IsFirstWall(const NCafeItemPtr& item) const {
    return item && Has(NCafeManager::Settings->FirstWallType(), item->Type());
}

bool NCafeUtilsController::IsWallPaper(const NCafeItemPtr& item) const {
    // The list depends on the room the item is in, so the same type can be wallpaper in one room
    // and not in another.
    return item && Has(NCafeManager::Settings->WallTypes().Get(item->Room), item->Type());
}

bool NCafeUtilsController::IsDoorWindow(const NCafeItemPtr& item) const {
    return item && Has(NCafeManager::Settings->DoorWindow(), item->Type());
}

bool NCafeUtilsController::CanPlaceInArea(const NCafeItemPtr& item, NCafeAreaType area) const {
    if (!item || !item->Template) return false;
    const std::vector<int>& places = item->Template->DicPlace;
    // No entries, or a single 0, means that the item may stand anywhere. Otherwise the area's
    // number has to be listed: {1, 3} allows areas 1 and 3 only.
    return places.empty() || places == std::vector{0} || Has(places, static_cast<int>(area));
}

// Judges by the root of the tree the item hangs in, so something fixed to a wall, or to a thing on
// that wall, counts as well. An item without a node is judged by itself.
bool NCafeUtilsController::IsInWall(Guid guid) const {
    const NCafeItemPtr item = ItemOf(guid);
    const NCafeTreeNode::Ptr node = item ? item->Node.lock() : nullptr;
    return IsWall(node ? node->GetRootData() : item);
}

bool NCafeUtilsController::IsInScene(const NCafeItemPtr& item) const {
    // The node is held weakly, so an expired one means the item is no longer in a tree. The pool
    // entry and its object must exist too.
    return item && !item->Node.expired() && item->Pool && item->Pool->Obj;
}

bool NCafeUtilsController::IsInSceneAndActive(const NCafeItemPtr& item) const {
    // IsInScene comes first because it proves Pool and Obj are there to be followed.
    return IsInScene(item) && item->Pool->Obj->IsSwitchedOn();
}

std::uint32_t NCafeUtilsController::GetRoomDefaultObjId(Guid defaultId) const {
    // Takes the first match in the order of Items() and returns the item's template id, not its
    // guid. Items in room 0 don't count.
    for (const auto& [guid, item] : NCafeManager::Data->Items())
        if (item->Room != 0 && item->Template && item->Template->DefaultShow == defaultId) return item->Id();
    return 0;
}

std::vector<NCafeItemPtr> NCafeUtilsController::GetAvailableParents(Guid guid, NCafeAreaType area) const {
    std::vector<NCafeItemPtr> found;
    const NCafeItemPtr item = ItemOf(guid);
    if (!item || !item->Template) return found;
    // DicArea lists the types this item can be put on, so the result is the items of the area that
    // have one of those types.
    for (const NCafeItemPtr& other : NCafeManager::Data->GetAreaItems(area))
        if (Has(item->Template->DicArea, other->Type())) found.push_back(other);
    return found;
}

std::vector<NCafeTreeNode::Ptr> NCafeUtilsController::GetChildNodes(Guid guid) const {
    const NCafeItemPtr item = ItemOf(guid);
    // The list is returned by value: changing it leaves the tree alone, but the nodes in it are
    // the tree's own.
    if (const NCafeTreeNode::Ptr node = item ? item->Node.lock() : nullptr) return node->Children;
    Logger::Error("NCafe: GetChildNodes failed {0}.", guid);
    return {};
}

int NCafeUtilsController::MaxAreaItemCount(int level, NCafeAreaType type) const {
    const auto row = Level(level);
    if (!row) return 0;
    // Only these three areas have a limit in the table. Any other one, the editor variants
    // included, gives 0 and so has no room for items.
    switch (type) {
    case NCafeAreaType::Cafe:
        return row->MaxCafeItem;
    case NCafeAreaType::Rest:
        return row->MaxRestItem;
    case NCafeAreaType::Dorm:
        return row->MaxDormItem;
    default:
        return 0;
    }
}

std::shared_ptr<NCafeLevel> NCafeUtilsController::Level(int level) const {
    // One default row stands in for levels the table lacks, so the one-line tests below can follow
    // the pointer unchecked. It is shared by all such calls, and writing to it would change the
    // answer for each unknown level.
    static const auto nothingOpen = std::make_shared<NCafeLevel>();
    const auto row = NCafeManager::Settings->CafeLevelConfig(level);
    return row ? row : nothingOpen;
}

bool NCafeUtilsController::IsOpenRest(int level) const { return Level(level)->OpenRest > 0; }

bool NCafeUtilsController::IsOpenDrom(int level) const { return Level(level)->OpenDorm > 0; }

bool NCafeUtilsController::IsOpenShop(int level) const { return Level(level)->OpenShop > 0; }

bool NCafeUtilsController::IsOpenGirlMission(int level) const { return Level(level)->OpenGirlMission > 0; }

bool NCafeUtilsController::IsOpenRandomMission(int level) const { return Level(level)->OpenRandomMission > 0; }

int NCafeUtilsController::OpenTrainCount(int level) const { return Level(level)->OpenTrain; }

bool NCafeUtilsController::IsCustomTheme(const std::shared_ptr<NCafeTheme>& theme) const {
    // Id 0 marks a theme that doesn't come from the table.
    return theme && theme->Id == 0;
}

// An area must both name the theme and still hold at least one of its items exactly as the theme
// puts it. If the player has moved or turned all of them, the theme no longer counts as used,
// though the area still refers to it.
bool NCafeUtilsController::IsUsedTheme(const std::shared_ptr<NCafeTheme>& theme) const {
    if (!theme) return false;
    const auto isPlaced = [&](std::uint32_t room) {
        const auto stands = [&](const NCafeItem& item, const NCafeThemeItem& wanted) {
            // Id, parent, cell and rotation must all agree: a chair wanted at 3, 4 with rotation
            // 90 doesn't match the same chair at 3, 4 with rotation 0.
            return item.Id() == wanted.Id && item.Parent == wanted.ParentGuid && item.X == wanted.X &&
                   item.Y == wanted.Y && item.Rotate == wanted.Rotate;
        };
        for (const NCafeItemPtr& item : NCafeManager::Data->GetAreaItems(static_cast<NCafeAreaType>(room)))
            for (const auto& wanted : theme->Items)
                if (wanted && stands(*item, *wanted)) return true;
        return false;
    };
    for (const auto& [room, area] : NCafeManager::Data->Areas())
        if (area->ThemeGuid == theme->Guid && isPlaced(area->Id)) return true;
    return false;
}

int NCafeUtilsController::GetThemeScore(Guid guid) const {
    const auto theme = NCafeManager::Data->GetTheme(guid);
    if (!theme) return 0;
    int score = 0;
    for (const auto& item : theme->Items)
        if (const auto row = item ? NCafeManager::Settings->ItemTemplate(item->Id) : nullptr) score += row->AddScore;
    return score;
}

// Collects owned items for a theme in two passes and returns true only if the first, over items in
// this area or in room 0, is enough. If two chairs are needed and one of them stands in another
// area, the first pass takes one and the second the other; the list is complete, yet the result is
// false. Owning too few gives false as well, with a shorter list.
bool NCafeUtilsController::CalcThemeItems(NCafeAreaType area, Guid themeGuid, std::vector<NCafeItemPtr>& items) const {
    items.clear();
    const auto theme = NCafeManager::Data->GetTheme(themeGuid);
    if (!theme) return false;

    std::map<std::uint32_t, int> needed; // number by template
    for (const auto& item : theme->Items)
        if (item) ++needed[item->Id];
    const auto take = [&](const auto& isWanted) {
        for (const auto& [guid, item] : NCafeManager::Data->Items()) {
            const auto need = needed.find(item->Id());
            // Once a kind has been erased as satisfied it is no longer found here, so no more
            // items are taken than the theme asks for.
            if (need == needed.end() || !isWanted(*item)) continue;
            items.push_back(item);
            if (--need->second == 0) needed.erase(need);
        }
    };
    const auto isNear = [area](const NCafeItem& item) {
        return item.Room == 0 || item.Room == static_cast<std::uint32_t>(area);
    };

    take(isNear);
    if (needed.empty()) return true;
    // The opposite test, so no item of the first pass can be taken twice.
    take(std::not_fn(isNear));
    return false;
}

// A seat's guid is its item's guid times ten plus the seat's index: 1234 is seat 4 of item 123.
// That leaves room for indices 0 to 9. A null seat gives 0 here and in GetSeatIndex, where 0 can
// also be a real seat.
std::uint32_t NCafeUtilsController::GetSeatItem(const SeatPtr& seat) const { return seat ? seat->Guid / 10 : 0; }

int NCafeUtilsController::GetSeatIndex(const SeatPtr& seat) const {
    return seat ? static_cast<int>(seat->Guid % 10) : 0;
}

std::vector<std::string> NCafeUtilsController::GetSeatPoints(const SeatPtr& seat, const std::string& type) const {
    // The index of the seat plays no part: all seats of an item give the same names.
    return GetItemPoints(GetSeatItem(seat), type);
}

std::vector<std::string> NCafeUtilsController::GetSeatGirlPoints(const SeatPtr& seat) const {
    return GetSeatPoints(seat, "girl_");
}

std::vector<std::string> NCafeUtilsController::GetItemPoints(Guid guid, const std::string& type) const {
    Names found;
    const NCafeItemPtr item = ItemOf(guid);
    if (!item || !item->Template) return found;
    for (const std::string& name : item->Template->Points)
        if (name.starts_with(type)) found.push_back(name);
    return found;
}

// Finds a point only while the item's object is switched on. An unknown guid gives null quietly,
// whereas a known item without the point, or one that is hidden, is also logged.
Engine::Ref<Engine::SceneObject> NCafeUtilsController::GetItemPoint(Guid guid, const std::string& name) const {
    const NCafeItemPtr item = ItemOf(guid);
    if (!item) return nullptr;
    const ObjectPtr point = IsInSceneAndActive(item) ? item->Pool->Obj->Child(name) : nullptr;
    if (!point) {
        const std::string kind = item->Template ? item->Template->Name : "";
        Logger::Error("不能取得{2}物件 {0} 的配置点 {1}", kind, name, guid);
    }
    return point;
}

Vec3 NCafeUtilsController::GetItemPointGrid(Guid guid, const std::string& name, Vec3& position,
                                            Engine::Rotation& rotation) const {
    const ObjectPtr point = GetItemPoint(guid, name);
    // Position and rotation are written in either case, so the caller's old values don't survive a
    // missing point. The position is also the return value.
    position = point ? point->Position() : Vec3();
    rotation = point ? point->Rotation() : Engine::Rotation::Identity;
    return position;
}

Vec3 NCafeUtilsController::GetItemPointNearestGrid(Guid guid, const std::string& name, Vec3& position,
                                                   Engine::Rotation& rotation) const {
    GetItemPointGrid(guid, name, position, rotation);
    const NCafeItemPtr item = ItemOf(guid);
    // Moves the point to the nearest position on the grid of the item's own room; the rotation
    // stays as read.
    if (item) position = NCafeManager::Path->WorldPos2NearestWorldPos(static_cast<NCafeAreaType>(item->Room), position);
    return position;
}

Vec3 NCafeUtilsController::PointPosition(const std::string& scenePoint) const {
    const ObjectPtr point = NCafeManager::Settings->ScenePoint(scenePoint, 0);
    return point ? point->Position() : Vec3();
}

SVector2 NCafeUtilsController::PointCell(const std::string& scenePoint) const {
    // Uses the cafe's grid, so it suits only points that lie in the cafe.
    return SVector2(NCafeManager::Path->WorldPos2NearestGridPos(NCafeAreaType::Cafe, PointPosition(scenePoint)).XY());
}

Vec3 NCafeUtilsController::BataiPos() const { return PointPosition("Batai"); }

Vec3 NCafeUtilsController::EnterDoorPos() const { return PointPosition("EnterDoor"); }

Vec3 NCafeUtilsController::MakeCoffeePos() const { return PointPosition("MakeCoffee"); }

SVector2 NCafeUtilsController::BataiGridPos() const { return PointCell("Batai"); }

SVector2 NCafeUtilsController::EnterDoorGridPos() const { return PointCell("EnterDoor"); }

SVector2 NCafeUtilsController::MakeCoffeeGridPos() const { return PointCell("MakeCoffee"); }

bool NCafeUtilsController::IsEditorMode() const {
    // Inited is tested before Ins is followed, so this may be asked while the cafe isn't running.
    // IsYulanMode and IsOperatingCamera have no such test and need the cafe to be up.
    return NCafeManager::Inited() && NCafeManager::Ins->State() == NCafeState::Editor;
}

bool NCafeUtilsController::IsYulanMode() const { return NCafeManager::Scene->IsYuanlan(); }

bool NCafeUtilsController::IsOperatingCamera() const {
    return NCafeManager::Camera->CafeCamera && NCafeManager::Camera->CafeCamera->IsOperating();
}

// Maps the three furnished areas to their editor variants and everything else to Player. An editor
// variant passed in also becomes Player, so this must not be applied twice.
NCafeAreaType NCafeUtilsController::GetAreaTypeEditor(NCafeAreaType type) const {
    switch (type) {
    case NCafeAreaType::Cafe:
        return NCafeAreaType::CafeEditor;
    case NCafeAreaType::Rest:
        return NCafeAreaType::RestEditor;
    case NCafeAreaType::Dorm:
        return NCafeAreaType::DormEditor;
    default:
        return NCafeAreaType::Player;
    }
}

void NCafeUtilsController::SetActive(const ObjectPtr& obj, bool active) const {
    // Skips the call if the object is already in the wanted state, which makes this cheap to call
    // repeatedly.
    if (obj && obj->IsSwitchedOn() != active) obj->SetActive(active);
}

void NCafeUtilsController::ResetTransform(const ObjectPtr& trans, const ObjectPtr& other) const {
    if (!trans) return;
    // With another object, its world position and rotation are taken over, whatever the parents
    // are. Without one, the object returns to the origin of its own parent. The local scale
    // becomes one in both cases.
    if (other) {
        trans->SetPosition(other->Position());
        trans->SetRotation(other->Rotation());
    } else {
        trans->SetLocalPosition({});
        trans->SetLocalRotation(Engine::Rotation::Identity);
    }
    trans->SetLocalScale(Vec3::One);
}

Engine::Ref<Engine::Material> NCafeUtilsController::FindWallMaterial(const ObjectPtr& obj) const {
    const auto renderer = obj ? obj->Get<Engine::MeshRenderer>() : nullptr;
    if (!renderer) return nullptr;
    for (const MaterialPtr& material : renderer->OwnMaterials())
        if (material && material->Name().find("wall", 1) != std::string::npos) return material;
    return nullptr;
}

std::string NCafeUtilsController::GetLanguageByArea(NCafeAreaType area) const {
    switch (area) {
    case NCafeAreaType::Dorm:
        return Localization::Get("ui.UI_dorm");
    case NCafeAreaType::Rest:
        return Localization::Get("ui.UI_rest");
    case NCafeAreaType::Cafe:
        return Localization::Get("ui.UI_cafer");
    case NCafeAreaType::Outdoor:
        return Localization::Get("ui.UI_NCafeShop.waijing");
    default:
        return Localization::Get("ui.UI_noarea");
    }
}

int NCafeUtilsController::RandomPick(const std::vector<int>& list) const {
    // The upper bound is excluded, so three entries give an index from 0 to 2. The 0 for an empty
    // list can't be told from a picked 0.
    return list.empty() ? 0 : list[Engine::Random::Int(0, static_cast<int>(list.size()))];
}

std::string NCafeUtilsController::StringReverse(const std::string& s) const { return Utils::ReverseString(s); }

// Gives degrees from -180 to 180, positive if the turn follows the axis. From (1,0,0) to (0,1,0)
// around (0,0,1) the cross product is (0,0,1), so Atan2(1, 0) gives 90; with both swapped it is
// -90. The lengths of from and to cancel out, but the axis must have length one and be
// perpendicular to both for the angle to be exact.
float NCafeUtilsController::AngleSigned(Vec3 from, Vec3 to, Vec3 axis) {
    return Engine::Atan2(Dot(axis, Cross(from, to)), Dot(from, to)) * Engine::DegreesPerRadian;
}

int NCafeUtilsController::DrawByWeight(const std::vector<int>& weights) {
    // Without a positive weight there is nothing to draw, so {0, 0} gives -1 and the draw itself
    // isn't reached. Callers must test for -1 before using the result as an index.
    const bool isAny = std::ranges::any_of(weights, [](int weight) { return weight > 0; });
    return isAny ? Utils::RandomOneResultByWeight(weights) : -1;
}

// Lists the methods for the reflection system. Overloaded ones are entered one by one with their
// full signature, since the bare name doesn't say which function is meant; a new overload needs an
// entry of its own.
template <class Reader>
void NCafeUtilsController::DescribeMembers(Reader& d) {
    using Engine::Overload;
    MEMBERS(NCafeUtilsController, IsSystemItem, IsDefaultItem, IsCustomItem, IsCustomItemId, IsNormalItem, IsWall,
            IsFloor, IsCarptet, IsFirstWall, IsWallPaper, IsDoorWindow, CanPlaceInArea, IsInWall, IsInScene,
            IsInSceneAndActive, GetRoomDefaultObjId, GetAvailableParents, GetChildNodes, MaxAreaItemCount)
    MEMBERS(NCafeUtilsController, IsOpenRest, IsOpenDrom, IsOpenShop, IsOpenGirlMission, IsOpenRandomMission,
            OpenTrainCount, CheckAppyTheme, IsCustomTheme, IsUsedTheme, GetThemeScore, GetSeatItem, GetSeatIndex,
            GetSeatPoints, GetSeatGirlPoints, GetItemPoints, GetItemPoint, GetItemPointGrid, GetItemPointNearestGrid)
    MEMBERS(NCafeUtilsController, BataiPos, EnterDoorPos, MakeCoffeePos, BataiGridPos, EnterDoorGridPos,
            MakeCoffeeGridPos, GetBaTaiPos, UpdateBossPosition, IsEditorMode, IsYulanMode, IsOperatingCamera,
            GetAreaTypeEditor, SetActive, ResetTransform, FindWallMaterial, GetItemObjectShow, ClickNamesIsContainx)
    MEMBERS(NCafeUtilsController, GetAreaByNavmeshAgentMask, AddNavMeshAgent, UpdateNavMeshObstacle,
            GetAroundHaveCollider, DrawPlaneGird, IsGuest2SeatReachable, IsDoor2BaitaiReachable, IsGirl2TableReachable,
            CheckEventCD, UpdateCharacterEventPos, GetGirlTrainPos, IsGirlTraining, RandomHUDAction, GetGuestSeatType)
    MEMBERS(NCafeUtilsController, GetGirlUpCoffeeType, CalcGuestProb, IsObjectHUDShow, GetAreaLightItem,
            GetLanguageByArea, RandomPick, StringReverse, AngleSigned)
    d.Member("Shuffle", &NCafeUtilsController::Shuffle<Engine::Value>);
    // A template has no address until its type is fixed, so Shuffle is entered for Engine::Value.
    d.Member("AllowAreaMask",
             Overload<void(const ObjectPtr&, const std::string&, bool) const>(&NCafeUtilsController::AllowAreaMask));
    // The same name as above with another first parameter, so only the argument types tell the two
    // entries apart.
    d.Member("AllowAreaMask",
             Overload<void(const AgentPtr&, const std::string&, bool) const>(&NCafeUtilsController::AllowAreaMask));
    d.Member("CheckPointWalkable",
             Overload<bool(NCafeAreaType, Guid, const Names&) const>(&NCafeUtilsController::CheckPointWalkable));
    d.Member("CheckPointWalkable",
             Overload<bool(const NCafeItemPtr&) const>(&NCafeUtilsController::CheckPointWalkable));
    d.Member("CanInteractive",
             Overload<bool(const std::shared_ptr<NCafeItemTemplate>&) const>(&NCafeUtilsController::CanInteractive));
    d.Member("CanInteractive", Overload<bool(const NCafeItemPtr&) const>(&NCafeUtilsController::CanInteractive));
    MEMBERS(NCafeUtilsController, CalcThemeItems, RandomAreaItemCanInteraction, GirlControlItemInteraction)
}
} // namespace Game
