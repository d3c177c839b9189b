#pragma once
#include "core/SVector2.h"
#include "engine/routine/Callback.h"
#include "features/cafe/room/config/RoomDiyConfig.h"
#include "features/cafe/room/pieces/DiyObjData.h"

namespace gsproto {
struct HouseCache;
}

namespace Game {
class DiyRoomController;
class DiyRoomEditor;
class RoomDiyCameraController;
class RoomDiyGirlController;
class RoomDiyGridController;
class RoomDiyHintGridController;
class RoomDiyPathController;
class RoomDiyPool;
class RoomDiySubScene;
class RoomDiyTask;
struct RoomThemeData;

DEFINE_ENUM(RoomDiyStatus, int, NormalMode, EditorMode, ObjPreviewMode, PathFindingMode, CameraMoveMode)
DEFINE_ENUM(RoomDiyCameraStatus, int, Normal = 1, Up, Window, Door)

// The girls' rooms and their decoration, as the scripts drive it. It shows one room at a time:
//
//     GirlsRooms().Init(roleId, false, true, [] { … EnterMyFirstRoom(…) … });
//
// The parts live as long as the program. They are set up with the rooms' scene, and end with it.
class RoomDiyManager {
  public:
    using Id = std::uint32_t;
    using Done = Engine::Callback<void()>;
    static constexpr int CompetitionRoom = 7;

    static RoomDiyManager& Instance();
    static void ForgetRole(); // another player has logged in
    ~RoomDiyManager();

    // Takes in a role's house, and with `initScene` sets up the scene. If the house is not there, `done` has to wait
    // for the next call, after the scripts have fetched it.
    void Init(std::uint64_t roleId, bool force, bool initScene, const Done& done);
    bool EnterMyFirstRoom(const Done& done);       // false without an own room
    bool ChangeRoom(int roomId, const Done& done); // below 1 for none; false if it is shown already
    void ClearRoomData();
    void UpdateRoomData();
    void ReloadDiyCfg(); // for the camera alone
    void NotifySubSceneLoadSuccess(const std::string& name);
    void OnDestroy(); // the scene ends

    int GetRoomIdByGirlId(int girlId) const;
    std::vector<Id> GetGirlIdByRoomId(int roomId) const;

    bool IsCompetitionRoom(Id roomId) const { return roomId == CompetitionRoom; }

    int GetThemeId(int roomId = -1) const; // of the current room by default; 0 for none
    bool IsMe() const;                     // the house is the player's own

    // Kinds of pieces, and pieces. What is unknown gives null.
    std::shared_ptr<DiyObjCfg> GetObjCfg(int index) const { return tables.objects.Get(index); }

    std::vector<std::shared_ptr<DiyObjCfg>> GetObjTemplates() const;
    std::vector<int> GetObjIdsByType(int type) const;
    DiyObjData::Ptr GetObjInfo(Id objId) const;
    bool HasGotObj(int objIndex) const;
    int GetObjSize(Id objId) const;     // the cells that it offers
    int GetObjUsedSize(Id objId) const; // … and those that are taken
    Engine::Vec2 GetFloorSize() const;
    bool IsWall(int type) const;
    bool IsInWall(Id objId) const;

    bool SetRoomStatus(RoomDiyStatus status);

    // Editing
    bool OnDiyObjSelected(Id objId); // 0 for none; true if it can be moved now
    Id GetSelectedObjId() const;
    DiyObjData::Ptr GetSelectedObjInfo() const;
    bool IsAddObj() const; // the selected piece has just been added
    bool IsSelectedObjPosValid() const;
    void ShowObjGridList(Id objId);
    void SetHintGrid(Id objId);
    bool AddDiyObj(Id objId, Id parentId, int x, int y, const Engine::Callback<void(bool)>& done);
    bool RotateDiyObj(Id objId, int delta); // the selected piece, whatever the id
    bool RemoveDiyObj(Id objId);
    void OnMoveObj(Id objId, Id gridId, int gridX, int gridY);
    void OnDiyGridSelected(Id gridId, Engine::Vec3 position, bool isAdd);
    bool OnDiyGridTouchMove(Id gridId, Engine::Vec3 position);
    bool OnDiyObjTouchMove(float deltaX, float deltaY);
    void DOPunchObj(Id objId);
    void SetIsDraging(bool isDraging);

    bool GetIsDraging() const { return _isDraging; }

    void SetPathGridShow();

    void ChangeCameraStatus(RoomDiyCameraStatus status, const Done& done);

    // Themes: stored arrangements of a room's furniture.
    std::vector<std::shared_ptr<RoomThemeData>> GetAllThemes() const;
    std::shared_ptr<RoomThemeData> GetThemeData(Id themeId) const; // an empty one if there is none
    int GetThemeTemplateID(Id themeId) const;
    bool HasTheme(int templateThemeId) const;
    bool IsThemeUsed(int themeId) const;
    bool IsThemeDirty() const; // the room differs from its theme
    void ApplyTheme(int themeId);
    void RevertThemeId(); // to what the server has

    void ResetThemeId() { _themeId = 0; }

    bool RequestChangeTheme(); // the current theme becomes what the room is now
    bool RequestAddTheme(const std::string& name);
    bool RequestDeleteTheme(int themeId);

    // Returns false if there is nothing to save, or the house is another player's.
    bool RequestSaveRoomChange();

    const std::vector<Id>& GirlId() const { return _girlId; }

    int RoomId() const { return _roomId; } // below 1 for none

    int ThemeID() const { return _themeId; }

    bool IsValid() const { return _isValid; }

    RoomDiyStatus RoomStatus() const { return _RoomStatus; }

    std::uint64_t RoleId() const;

    bool bCompetitionRoom() const { return _roomId == CompetitionRoom; }

    RoomDiyTables tables;
    std::shared_ptr<RoomDiyConfig> diyCfg;
    const std::shared_ptr<RoomDiyTask> diyTask;
    const std::shared_ptr<DiyRoomEditor> roomEditor;
    const std::shared_ptr<RoomDiyPool> diyPool;
    const std::shared_ptr<RoomDiyCameraController> cameraController;
    const std::shared_ptr<DiyRoomController> roomController;
    const std::shared_ptr<RoomDiyGirlController> girlController;
    const std::shared_ptr<RoomDiyGridController> gridController;
    const std::shared_ptr<RoomDiyHintGridController> hintGridController;
    const std::shared_ptr<RoomDiyPathController> pathController;
    const std::shared_ptr<RoomDiySubScene> subScene;

  private:
    RoomDiyManager();
    void LoadTables();
    void SetUpScene();
    void TakeHouse(std::uint64_t roleId, const gsproto::HouseCache& house);
    void AfterEdit(bool showsHint); // the room's cells have changed

    std::vector<Id> _girlId; // of the current room
    int _roomId = 1;
    int _themeId = 0;
    bool _isValid = false; // the scene is set up
    bool _isDraging = false;
    bool _isInitRoom = false;
    RoomDiyStatus _PreRoomStatus = RoomDiyStatus::NormalMode;
    RoomDiyStatus _RoomStatus = RoomDiyStatus::NormalMode;

    DESCRIBE_CLASS(RoomDiyManager, ()); // in the source
};

inline RoomDiyManager& GirlsRooms() { return RoomDiyManager::Instance(); }
} // namespace Game
