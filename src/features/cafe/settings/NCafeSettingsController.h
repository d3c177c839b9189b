#pragma once
#include "engine/math/Rotation.h"
#include "engine/scene/SceneObject.h"
#include "features/cafe/frame/NCafeController.h"
#include "features/cafe/settings/NCafeJsonConfigure.h"
#include "game/config/records/Cafe.h"
#include "game/effects/props/NCafeAreaType.h"
#include <memory>

namespace Game {
// What the cafe's configuration and tables say. It is read at the program's start. Unless said otherwise, a missing row
// is logged and gives null.
class NCafeSettingsController : public NCafeController {
  public:
    using Configure = NCafeJsonConfigure;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    template <class Key, class Row>
    using Table = Engine::OrderedMap<Key, std::shared_ptr<Row>>;
    template <class Row>
    using Visitor = Engine::Callback<void(const std::shared_ptr<Row>&)>;
    using NCafeResPath = NCafeSettingsControllerNCafeResPath;

    void OnInit() override;
    void OnEnter() override;
    void OnLeave() override;

    // Of the configuration
    const Configure::Ids& SystemItems() const { return configure.SystemItems; }

    const Configure::Ids& DefaultItems() const { return configure.DefaultItems; }

    const Configure::Ids& NoRoomItems() const { return configure.NoRoomItems; }

    const Configure::Ids& FloorTypeIds() const { return configure.FloorTypeId; }

    const Configure::Ids& WallTypeIds() const { return configure.WallTypeIds; }

    const Configure::Types& FirstWallType() const { return configure.FirstWallType; }

    const Configure::Map<Configure::Types>& WallTypes() const { return configure.WallTypes; }

    const Configure::Types& DoorWindow() const { return configure.DoorWindow; }

    const Configure::Types& TrainItems() const { return configure.TrainItems; }

    const Configure::Types& ItemBothSide() const { return configure.ItemBothSide; }

    const std::vector<int>& UnlockBossChapter() const { return configure.UnlockBossChapter; }

    const auto& GridMaterial() const { return configure.GridMaterial; }

    std::uint32_t MinNormalItemID() const { return configure.MinNormalItemId; }

    std::uint32_t CarpetTypeId() const { return configure.CarpetTypeId; }

    std::uint32_t CafeBatai() const { return configure.CafeBatai; }

    std::uint32_t CafeBataiqiang() const { return configure.CafeBataiqiang; }

    int OutDoorScene() const { return configure.OutDoorScene; }

    int OutDoorLight() const { return configure.OutDoorLight; }

    int GirlItemEventProb() const { return configure.GirlEventProb; }

    int MaxCafeLevel() const { return static_cast<int>(cafeLevels.size()); }

    float CellWidth() const { return configure.CellWidth; }

    float CellHeight() const { return configure.CellHeight; }

    Engine::Vec2 CellSize() const { return {CellWidth(), CellHeight()}; }

    float GridOffsetCarpetY() const { return configure.GridOffsetCarpetY; }

    float GridOffsetFloorY() const { return configure.GridOffsetFloorY; }

    float GirlScale() const { return configure.GirlScale; }

    const std::string& ThemeDefaultIcon() const { return configure.ThemeDefaultIcon; }

    // Ranges of cells of an item's grid; none if the configuration has nothing for it.
    Configure::CellRanges GetBlocks(std::uint32_t guid) const { return configure.DicBlocks.Get(guid); }

    Configure::CellRanges GetPathBlocks(std::uint32_t guid) const { return configure.DicPathBlocks.Get(guid); }

    std::uint32_t AreaFloor(NCafeAreaType area) const; // its guid
    Engine::Vec2 FloorSize(NCafeAreaType area) const;  // in cells

    // Furniture and themes
    std::shared_ptr<NCafeItemTemplate> ItemTemplate(std::uint32_t id) const;

    bool HasItemTemplate(std::uint32_t id) const { return itemTemplates.Find(id); }

    std::shared_ptr<NCafeThemeTemplate> ThemeTemplate(std::uint32_t id) const;
    std::shared_ptr<NCafeItemSuit> SuitTemplate(std::uint32_t id) const;
    std::shared_ptr<NCafeItemSuit> GetSuitByItemId(int id) const; // null if no suit has the item
    std::shared_ptr<NCafeItemTypeInfo> ItemTypeInfo(int id) const;
    std::vector<std::shared_ptr<NCafeItemTypeInfo>> GetItemTypeInfo(int type) const;
    std::shared_ptr<NCafeItemTypeInfo> GetItemTypeInfo(NCafeAreaType Area, int type) const; // null if there is none
    void ForeachNCafeItemTemplate(const Visitor<NCafeItemTemplate>& action) const;

    const Table<std::uint32_t, NCafeThemeTemplate>& GetThemeSettingData() const { return themeTemplates; }

    // Customers, pets, levels, visits
    std::shared_ptr<NCafeGuestTemplate> GuestTemplate(std::uint32_t id) const;
    std::shared_ptr<NCoffeeItemTemplate> CoffeeItem(int id) const;
    std::shared_ptr<NCafeLevel> CafeLevelConfig(int level) const;
    std::shared_ptr<NCafePetTemplate> PetTemplate(int id) const;
    std::shared_ptr<NCafePetTmpInfo> GetPetModel(int petId) const;    // a miss isn't logged
    std::shared_ptr<NCafeVisitAward> GetVisitAward(int id) const;     // nor here
    std::shared_ptr<NCafeVisitMission> GetVisitMission(int id) const; // nor here

    int GuestTypeCount() const { return static_cast<int>(guestTemplates.size()); }

    void ForeachGuest(const Visitor<NCafeGuestTemplate>& action) const;

    // What is shown
    std::string ResPath(const std::string& name) const; // empty if there is no such resource
    // Also gives the place that the table has for it. A row without a scale has scale 0.
    std::string ResPathWithPosRot(const std::string& name, Engine::Vec3& position, Engine::Rotation& rotation,
                                  Engine::Vec3& scale) const;
    std::shared_ptr<NCafeHUDAction> Action(const std::string& name) const;
    std::shared_ptr<NCafeHUDTemplate> HUDItem(const std::string& type) const;
    void ForeachHUDTemplate(const Visitor<NCafeHUDTemplate>& action) const;
    std::shared_ptr<NCafeRenderSetting> RenderSetting(int id) const;
    // Of an area in the present view outside, or in another one.
    std::shared_ptr<NCafeCameraSetting> NCafeSetting(int Areaid) const;
    std::shared_ptr<NCafeCameraSetting> NCafeSetting(int outdoorID, int Areaid) const;

    // Places in the scene. A fixed one is an object of the scene, the others are points of the best item of a type. Of
    // several numbered points the least used one is taken; a `flag` above 0 counts that as a use.
    ObjectPtr ScenePoint(const std::string& name, int flag) const;
    std::shared_ptr<NCafeScenePoint> ScenePointConfig(const std::string& name) const; // by the item's point
    void ForeachScenePointConfig(const Visitor<NCafeScenePoint>& action) const;
    // By the view outside; null if there is none.
    std::shared_ptr<NCafePointPos> GetNCafePointPos(int outdoorID) const;
    std::shared_ptr<PetFoodPos> GetNCafeFoodPos(int outdoorID) const;

    // Girls. For those of other players both are 0.
    int GirlEventCd(std::uint64_t ownerId, int id) const; // seconds
    int GirlEventProb(const std::string& eventType, std::uint64_t ownerId, int id) const;
    // What a girl trains on at a place, in a view outside.
    std::shared_ptr<NCafeTrainGirl> GetNCafeOutdoorItem(int id, int trainpos) const;
    int GetNCafeOutdoorItems(int id, int trainpos) const; // the item's template id

  private:
    // NCafeSettingsTables.cpp
    void LoadConfigure();
    void LoadItems();
    void LoadThemes();
    void LoadGirlEvents();
    void LoadTrainings();
    void FindScenePoint();

    Configure configure;
    Table<std::uint32_t, NCafeItemTemplate> itemTemplates;
    Table<std::uint32_t, NCafeThemeTemplate> themeTemplates;
    Table<std::uint32_t, NCafeGuestTemplate> guestTemplates;
    Table<std::string, NCafeScenePoint> points;
    Engine::OrderedMap<std::string, ObjectPtr> scenePoints; // the fixed ones of the present scene
    Table<std::uint32_t, NCafeItemSuit> suits;
    Table<int, NCafeLevel> cafeLevels;
    Table<std::string, NCafeResPath> resPaths;
    Table<std::string, NCafeHUDAction> actions;
    Table<int, NCafeItemTypeInfo> itemTypeInfos;
    Table<std::string, NCafeHUDTemplate> hudTemplates;
    Table<int, NCoffeeItemTemplate> coffeeTemplates;
    Table<std::string, NCafeGirlEventProb> girlEventProbs;
    Table<int, NCafePetTemplate> petInfos;
    Table<int, NCafeRenderSetting> renderSettings;
    std::vector<std::shared_ptr<NCafeCameraSetting>> ncafeCameraSettings;
    Table<int, NCafePointPos> ncafePointPos;
    Engine::OrderedMap<int, std::vector<std::shared_ptr<NCafeTrainGirl>>> ncafeOutdoorItems; // by view outside
    Table<int, NCafeVisitAward> visitAwardDic;
    Table<int, NCafeVisitMission> visitMissionDic;
    Table<int, PetFoodPos> petFoodPos;
    Table<int, NCafePetTmpInfo> petModels;

    DESCRIBE_CLASS(NCafeSettingsController, (NCafeController)); // in the source
};
} // namespace Game
