/*
 * Finds the rooms of the loaded cafe scene, switches between them and shows or hides those that
 * are open or closed. OnEnter has to run first: it fills the maps of roots, roofs and obstacles in
 * which the other methods look up a room. ChangeArea then moves the shown area on and passes it to
 * characters, listeners and camera. OnLeave empties the maps, removes the event listener and puts
 * the ambient light back.
 */
#include "features/cafe/scene/NCafeSceneController.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/SceneLight.h"
#include "engine/scene/Scene.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeCameraController.h"
#include "game/online/bots/PointGraph.h"

REGISTER(Game::NCafeSceneController)

namespace Game {
using Engine::Include, Engine::Scene, Engine::Text::Format;

namespace {
// The names are also those of the objects directly below SceneRoot. Areas that are not listed,
// such as Outdoor and Player, have neither a root nor a roof.
constexpr std::pair<NCafeAreaType, const char*> Rooms[] = {
    {NCafeAreaType::Cafe, "Cafe"}, {NCafeAreaType::Rest, "Rest"}, {NCafeAreaType::Dorm, "Dorm"}};
} // namespace

void NCafeSceneController::OnEnter() {
    SceneTree = std::make_shared<NCafeTree>();
    // Inactive objects are included, as the root may be switched off when the scene is entered.
    sceneRoot = Scene::Find("SceneRoot", Include::Inactive);
    if (!sceneRoot) throw Engine::Error("The cafe's scene lacks the object SceneRoot.");
    areaRoot.clear();
    roomTops.clear();
    for (const auto& [room, name] : Rooms) {
        areaRoot[room] = sceneRoot->Child(name);
        roomTops[room] = sceneRoot->Child(Format("{0}/Top", name));
    }
    // Collects objects such as "Rest/Wall1/EditObstacle". Walls without one are left out, so the
    // lists may be shorter than the names given.
    const auto obstacles = [this](std::string_view room, std::initializer_list<const char*> ofWalls) {
        std::vector<ObjectPtr> found;
        for (const char* wall : ofWalls)
            if (const ObjectPtr object = sceneRoot->Child(Format("{0}/{1}/EditObstacle", room, wall)))
                found.push_back(object);
        return found;
    };
    DicEditMask[NCafeAreaType::Rest] = obstacles("Rest", {"Wall1", "Wall3", "Wall4"});
    DicEditMask[NCafeAreaType::Dorm] = obstacles("Dorm", {"Wall2", "Wall3", "Wall4"});
    for (int i = 1; i <= 4; ++i) trainRoot[i] = sceneRoot->Child(Format("Train{0}", i));

    // Points are counted anew on each visit, otherwise the use from the last one would be carried
    // over.
    scenePoints.clear();
    NCafeManager::Settings->ForeachScenePointConfig([this](const std::shared_ptr<NCafeScenePoint>& point) {
        constexpr int Numbered = 3;
        if (point->PointType == Numbered) RegisterPoint(point->ItemPointName, point->Count);
    });

    // The ambient light is shared by all scenes, so it is kept here for OnLeave to restore.
    ambientBefore = Engine::SceneLight::ambient;
    const auto self = std::static_pointer_cast<NCafeSceneController>(shared_from_this());
    // OnLeave removes the listener with the same pair of object and method, so both places must be
    // changed together.
    GlobalEvent::AddLuaEvent(eEventName::OnCafeLevelUp, {self, &NCafeSceneController::CafeLevelUp});
    UpdateAreaShow();
    // Comes last because the layout moves rooms, which have to be found first.
    if (layoutOnEnter) UpdateScenePoint(*layoutOnEnter);
}

void NCafeSceneController::OnLeave() {
    const auto self = std::static_pointer_cast<NCafeSceneController>(shared_from_this());
    GlobalEvent::RemoveLuaEvent(eEventName::OnCafeLevelUp, {self, &NCafeSceneController::CafeLevelUp});
    Engine::SceneLight::ambient = ambientBefore;
    preview.LeaveScene();
    walls.LeaveScene();
    objPunch.clear();
    SceneTree = nullptr;
    areaRoot.clear();
    roomTops.clear();
    DicEditMask.clear();
    trainRoot.clear();
    sceneRoot = nullptr;
    curNavMeshObj = nullptr;
    nCurrGuid = 0;
    nAddGuid = 0;
    lastid = 0;
    // Without this, entering again and changing to the room shown last would count as no change,
    // and ChangeArea would return at once.
    area = NCafeAreaType::Player;
}

Engine::Ref<Engine::SceneObject> NCafeSceneController::AreaRoot(NCafeAreaType room) const {
    const auto found = areaRoot.find(room);
    // Uses find, since operator[] would add an empty entry and is not allowed in a const method.
    return found == areaRoot.end() ? nullptr : found->second;
}

void NCafeSceneController::ChangeArea(NCafeAreaType next, bool NotChangeCameraPos, bool forceUpdate) {
    // Asking for Rest while Rest is shown does nothing, unless forceUpdate makes all the steps run
    // again.
    if (next == area && !forceUpdate) return;
    ChangeMask(area);
    Engine::Log::Guard("NCafeSceneController.ChangeArea", [this] { SetWallsShow(true); });
    // Set before the listeners are called, so that one that asks for Area() gets the new room.
    area = next;
    NCafeManager::Character->ShowAreaCharacters(next, true);
    senceChange(next);
    if (!NotChangeCameraPos) NCafeManager::Camera->ChangeCameraPos(next);
    NCafeManager::Camera->MainCameraReflection(next);
}

void NCafeSceneController::ChangeMask(NCafeAreaType nCafeArea) {
    // Cafe has no obstacles of its own, so for it the others stay as they are. For Rest, those of
    // Rest go on and those of Dorm go off.
    if (!DicEditMask.contains(nCafeArea)) return;
    for (const auto& [room, obstacles] : DicEditMask)
        for (const ObjectPtr& obstacle : obstacles)
            if (obstacle) obstacle->SetActive(room == nCafeArea);
}

void NCafeSceneController::RegisiterSceneChange(const AreaListener& func) { senceChange.Add(func); }

void NCafeSceneController::UnRegisiterSceneChange(const AreaListener& func) { senceChange.Remove(func); }

void NCafeSceneController::UpdateAreaShow() {
    // Roofs are hidden in all three rooms, whichever is shown.
    for (const auto& [room, name] : Rooms) SetTopsShow(room, false);
    // The light piece is handled only for areas inside.
    if (area != NCafeAreaType::Outdoor) HandleLightItem(NCafeManager::Utils->GetAreaLightItem());
    SetRestShow(NCafeManager::Data->IsRestOpen());
    SetDormShow(NCafeManager::Data->IsDormOpen());
}

// A view outside shows each house closed or open.
void NCafeSceneController::ShowPart(std::string_view closed, std::string_view open, NCafeAreaType room, bool show) {
    const NCafeItemPtr view = NCafeManager::Data->GetOutDoorItem();
    const ObjectPtr object = view && view->Pool ? view->Pool->Obj : nullptr;
    const ObjectPtr closedPart = object ? object->Child(closed) : nullptr;
    const ObjectPtr openPart = object ? object->Child(open) : nullptr;
    const ObjectPtr root = AreaRoot(room);
    // All or nothing: if one of the three is missing, none is switched, so the house outside and
    // the room itself do not contradict each other.
    if (!closedPart || !openPart || !root) return;
    closedPart->SetActive(!show);
    openPart->SetActive(show);
    root->SetActive(show);
}

// With true, part3 goes off while part4 and the root of Rest go on; with false it is the other way
// round.
void NCafeSceneController::SetRestShow(bool show) { ShowPart("part3", "part4", NCafeAreaType::Rest, show); }

void NCafeSceneController::SetDormShow(bool show) { ShowPart("part1", "part2", NCafeAreaType::Dorm, show); }

// Asks the data again instead of reading the event's arguments. Only the dorm is checked here,
// while UpdateAreaShow checks both.
void NCafeSceneController::CafeLevelUp(const EventArguments&) { SetDormShow(NCafeManager::Data->IsDormOpen()); }

void NCafeSceneController::SetTopsShow(NCafeAreaType AeraTop, bool Show) {
    const auto roof = roomTops.find(AeraTop);
    // An area without a roof entry, such as Outdoor, is ignored.
    if (roof != roomTops.end()) NCafeManager::Utils->SetActive(roof->second, Show);
}

template <class Reader>
void NCafeSceneController::DescribeMembers(Reader& d) {
    using Self = NCafeSceneController;
    // Writing this property only stores the value. SetNCafeArea goes through ChangeArea and so
    // brings walls, characters, listeners and reflection along.
    d.Property("Area", &Self::Area, &Self::SetArea);
    d.Property("IntArea", &Self::IntArea);
    d.Property("SelectItemGuid", &Self::SelectItemGuid);
    // The same getter under a second name, as a method beside the property.
    d.Member("GetSelectedObjId", &Self::SelectItemGuid);
    // The members are named one by one, so renaming a method in the class means changing it here
    // too.
    MEMBERS(Self, SceneTree, ChangeArea, SetNCafeArea, ChangeMask, RegisiterSceneChange, UnRegisiterSceneChange,
            UpdateAreaShow, SetRestShow, SetDormShow, CafeLevelUp, OnOpenFullscreenUi, OnCloseFullscreenUi, InitObjects,
            ResetAreaItems, LoadSceneTreeItems, OnObjectLoad)
    MEMBERS(Self, HandleDefaultItem, HandleLightItem, HandleAddObjectOnLoad, HandleWallTexOnLoaded, HandleAiItem,
            HandleItemClick, HandleItemPet, OnDiyObjSelected, IsAddObj, UpdateSelectedItemCollider,
            SetAllItemsColliderEnabled, SetItemAreaColliderEnabled, HideGridAndHitGrid, ShowObjGridList)
    MEMBERS(Self, OnDiyGridSelected, OnDiyGridTouchMove, GetObjIsValidGirdPos, GetObjValidGirdPos, MoveItem,
            OnUpdateObjPosition, TouchMoveItem, OnObjDeltaMove, RotateSelectedItem, RotateItem, AddDiyObj, OnAddDiyObj,
            OnRemoveObject, RemoveAreaItems, HandelDefaultShow, UpdateDefaultObjShow, ShowItemOutLine, SetOutLine)
    MEMBERS(Self, UpdateLayer, UpdateWallVisualByCamera, UpdateWallVisualInOutDoor, DoWallVisualAnimation, GetWallInfo,
            SetWallsShow, SetTopsShow, RegisterWallItem, UnRegisterWallItem, RegisterwallsTypes, UnRegisterwallsTypes)
    MEMBERS(Self, OnApplyTheme, RemoveAreaDiffItems, OnYuLanTheme, YuLanReset, IsYuanlan, GetYuLanItemByTmpId,
            AddYuLanItem, AddYuLanItems, RemoveYuLanItems, RemoveAreaYuLanItems, ChangeObjLayer)
    MEMBERS(Self, UpdateScenePoint, UpdatePointPos, UpdateWallMaterial, LoadNavMeshObject, RegisterPoint,
            GetUseablePoint, MarkPoint, UpdateSunLight, RandomSun, CheckGarbagePosCanSet)
}
} // namespace Game
