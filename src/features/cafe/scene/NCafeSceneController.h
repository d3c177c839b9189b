#pragma once
#include "core/events/GameEvent.h"
#include "engine/math/Color.h"
#include "engine/routine/Event.h"
#include "features/cafe/frame/NCafeController.h"
#include "features/cafe/items/NCafeTree.h"
#include "features/cafe/scene/ThemePreview.h"
#include "features/cafe/scene/WallFader.h"
#include <map>

namespace Game {
struct PointPosData;

// The loaded scene of the cafe: its rooms, the furniture in them, and what the player does with that.
class NCafeSceneController : public NCafeController {
  public:
    using Guid = std::uint32_t;
    using Vec3 = Engine::Vec3;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Done = Engine::Callback<void()>;
    using AreaListener = Engine::Callback<void(NCafeAreaType)>;

    void OnEnter() override;
    void OnLeave() override;

    // ---- Rooms (NCafeSceneController.cpp)
    NCafeAreaType Area() const { return area; } // the shown one

    void SetArea(NCafeAreaType value) { area = value; }

    int IntArea() const { return static_cast<int>(area); }

    void ChangeArea(NCafeAreaType area, bool NotChangeCameraPos, bool forceUpdate);

    void SetNCafeArea(NCafeAreaType value) { ChangeArea(value, /*NotChangeCameraPos=*/true, /*forceUpdate=*/false); }

    void ChangeMask(NCafeAreaType nCafeArea); // the obstacles that keep the other rooms' walls from being touched
    void RegisiterSceneChange(const AreaListener& func);
    void UnRegisiterSceneChange(const AreaListener& func);
    void UpdateAreaShow();
    void SetRestShow(bool show);
    void SetDormShow(bool show);
    void CafeLevelUp(const EventArguments& args);

    void OnOpenFullscreenUi() {}

    void OnCloseFullscreenUi() {}

    ObjectPtr AreaRoot(NCafeAreaType room) const;

    // ---- Loading furniture (NCafeSceneLoading.cpp). All of it ends within the call.
    void InitObjects(const Done& onCompleted); // of the whole house
    void ResetAreaItems(NCafeAreaType type, const Done& onCompleted);
    void LoadSceneTreeItems(NCafeAreaType type, const Done& onCompleted); // Player stands for all rooms
    void OnObjectLoad(const NCafeItemPtr& item, bool initPos);
    void HandleDefaultItem(const NCafeItemPtr& item);
    void HandleLightItem(const NCafeItemPtr& item);
    void HandleAddObjectOnLoad(const NCafeItemPtr& item);
    void HandleWallTexOnLoaded(const NCafeItemPtr& item);
    void HandleAiItem(const NCafeItemPtr& item);
    void HandleItemClick(const NCafeItemPtr& item);
    void HandleItemPet(const NCafeItemPtr& item);

    // ---- Decorating (NCafeSceneEditing.cpp)
    bool OnDiyObjSelected(Guid guid); // false if there is no such piece that can be moved: then none is selected

    Guid SelectItemGuid() const { return nCurrGuid; }

    bool IsAddObj() const { return nAddGuid != 0 && nAddGuid == nCurrGuid; } // the selected piece has just been added

    void UpdateSelectedItemCollider(Guid guid);
    void SetAllItemsColliderEnabled(bool enabled);
    void SetItemAreaColliderEnabled(Guid guid, bool enabled); // of what the piece can stand on
    void HideGridAndHitGrid();
    void ShowObjGridList(Guid guid);

    void OnDiyGridSelected(Guid guid, Vec3 pos, bool isAdd); // a touch, or a drop from the list, on a piece's grid
    bool OnDiyGridTouchMove(Guid guid, Vec3 pos);
    bool GetObjIsValidGirdPos(Guid guid, Guid parentGuid, int x, int y) const;
    Engine::Vec2 GetObjValidGirdPos(Guid guid, Guid parentGuid, int x,
                                    int y) const; // where it starts, if centred there
    void MoveItem(Guid guid, Guid gridGuid, int x, int y);
    bool OnUpdateObjPosition(Guid guid, Guid parentGuid, Engine::Vec2 startPos);
    void TouchMoveItem(float x, float y);
    bool OnObjDeltaMove(Guid guid, float deltaX, float deltaY);
    bool RotateSelectedItem(int delta);
    bool RotateItem(Guid guid, int delta);

    using Added = Engine::Callback<void(bool)>;
    bool AddDiyObj(Guid guid, Guid parentGuid, int x, int y, const Added& pOnAddComplete);
    bool OnAddDiyObj(Guid guid, Guid parentGuid, int x, int y, const Added& onComplete);
    void OnRemoveObject(Guid guid); // with all that stands on it
    void RemoveAreaItems(NCafeAreaType room);
    void HandelDefaultShow(const NCafeItemPtr& item); // brings back what the piece had replaced
    void UpdateDefaultObjShow();

    void ShowItemOutLine(Guid guid, bool IsShow);
    void SetOutLine(Guid guid, bool IsShow);
    // Of all renderers below; a layer below 0 is chosen by `IsShow`.
    void UpdateLayer(const ObjectPtr& tran, bool IsShow, int layer);

    // ---- Walls and roofs (WallFader.h)
    void UpdateWallVisualByCamera(Vec3 camPos, Vec3 lookat, bool refresh) { walls.Update(camPos, lookat, refresh); }

    void UpdateWallVisualInOutDoor(float angle) { walls.UpdateOutside(angle); }

    void DoWallVisualAnimation(Guid root, bool bShow) { walls.Fade(root, bShow); }

    bool GetWallInfo(Guid root) const { return walls.IsShown(root); }

    void SetWallsShow(bool Show) { walls.FadeAll(Show); }

    void SetTopsShow(NCafeAreaType AeraTop, bool Show);

    void RegisterWallItem(Guid type, const ObjectPtr& obj) { walls.Register(type, obj); }

    void UnRegisterWallItem(Guid type, const ObjectPtr& obj) { walls.Unregister(type, obj); }

    void RegisterwallsTypes(const ObjectPtr& obj, const std::vector<Guid>& types) { walls.RegisterWalls(obj, types); }

    void UnRegisterwallsTypes(const ObjectPtr& obj, const std::vector<Guid>&) { walls.UnregisterWalls(obj); }

    // ---- Themes (NCafeSceneThemes.cpp, ThemePreview.h)
    void OnApplyTheme(NCafeAreaType type, Guid guid);
    void RemoveAreaDiffItems(NCafeAreaType room, const ThemePreview::Items& clones);

    void OnYuLanTheme(NCafeAreaType room, const ThemePreview::Items& yulan_items) { preview.Show(room, yulan_items); }

    void YuLanReset() { preview.Reset(); }

    bool IsYuanlan() const { return preview.IsShown(); }

    NCafeItemPtr GetYuLanItemByTmpId(std::uint32_t id) { return preview.NewItem(id); }

    void AddYuLanItem(const NCafeItemPtr& item) { preview.AddItem(item); }

    void AddYuLanItems(const ThemePreview::Items& items);

    int RemoveYuLanItems() { return preview.RemoveItems(); }

    void RemoveAreaYuLanItems(NCafeAreaType room) { preview.RemoveFromScene(room); }

    void ChangeObjLayer(bool IsTrans) { preview.SetSolid(IsTrans); }

    // ---- The view outside, numbered points, the sun (NCafeSceneOutdoor.cpp)
    void UpdateScenePoint(int outdoorID); // moves the rooms to where that view has them
    void UpdatePointPos(const ObjectPtr& tran, const PointPosData& data);
    void UpdateWallMaterial(const std::string& path);
    ObjectPtr LoadNavMeshObject(const std::string& path);
    void RegisterPoint(const std::string& type, int count);
    int GetUseablePoint(const std::string& type) const; // the number of the least used one; 1 if there is none
    void MarkPoint(const std::string& name);
    void UpdateSunLight(); // a degree a minute
    void RandomSun();
    bool CheckGarbagePosCanSet(const ObjectPtr& parent, const ObjectPtr& Garbage) const;

    std::shared_ptr<NCafeTree> SceneTree;

  private:
    void ShowPart(std::string_view hiddenPart, std::string_view shownPart, NCafeAreaType room, bool show);
    void PlaceObject(const NCafeItem& item) const; // where its cells are
    void TakeOut(const NCafeItemPtr& item);
    void LayOut(const NCafePointPos& places);
    void BindTrainingPoints(const ObjectPtr& spot, const std::vector<std::string>& paths) const;
    void ReplaceNavMesh(const std::string& path);

    NCafeAreaType area = NCafeAreaType::Player; // Player while there is none
    Engine::Event<void(NCafeAreaType)> senceChange;
    ObjectPtr sceneRoot;
    std::map<NCafeAreaType, ObjectPtr> areaRoot;
    std::map<NCafeAreaType, ObjectPtr> roomTops;
    std::map<NCafeAreaType, std::vector<ObjectPtr>> DicEditMask;
    std::map<int, ObjectPtr> trainRoot; // 1 to 4
    Engine::Color ambientBefore;        // of the scene that was left for the cafe

    WallFader walls;
    ThemePreview preview;

    Guid nCurrGuid = 0;                    // the selected piece
    Guid nAddGuid = 0;                     // the one added last
    Guid lastid = 0;                       // the one outlined last
    std::map<int, Engine::Tween> objPunch; // running ones, by the object's instance id

    std::optional<int> layoutOnEnter; // a view outside that came before there was a scene
    ObjectPtr curNavMeshObj;
    Engine::OrderedMap<std::string, int> scenePoints; // how often each numbered point was used
    float lastSunMoveTime = 0;                        // real time

    DESCRIBE_CLASS(NCafeSceneController, (NCafeController)); // in the source
};
} // namespace Game
