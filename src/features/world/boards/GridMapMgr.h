#pragma once
#include "engine/physics/Hit.h"
#include "engine/script/Lua.h"
#include "features/world/boards/GridBoard.h"
#include "features/world/boards/GridMapInfo.h"

namespace Game {
// An activity's map: a board of cells on which the player's token travels. The rules are the script GridActLogic's. It
// builds the board when the component starts, hears of every choice, and grants the moves:
//
//     function GridActLogic.LoadCurMapInfo()
//         Game.GridMapMgr.InitMap({Prefab = 'Board/Island.prefab'})
//         Game.GridMapMgr.SetWalkable(2, 3, 0, 17, false) -- for each cell of the road
//         Game.GridMapMgr.InitEvent(2, 3, {EventType = 1, Prefab = 'Board/Box.prefab'})
//         Game.GridMapMgr.InitPlayer(2, 2)
//     end
//     function GridActLogic.Move(ids) Game.GridMapMgr.DoBeginMove(2, 3) end -- after BeginMove2Target
//
// Static methods work on the active board. Without one, and for cells off the board, they do nothing and return false.
class GridMapMgr : public GridBoard {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Action = Engine::Callback<void()>;
    using Cell = GridMapInfo::Cell;
    using Table = std::optional<Engine::LuaTable>; // nil is allowed
    DEFINE_NESTED_ENUM(GridItemType, int, None, Girl, Boss, Npc, Buff, Block)

    static inline Engine::Ref<GridMapMgr> Ins;

    int ConsumeVal = 1;    // what a new cell costs
    float moveSpeedx = 10; // of dragging
    float moveSpeedy = 10;
    bool isEditor = false; // shows an empty floor for trying things out, and asks no script
    ObjectPtr FloorTpl;
    float AirShipHeight = 2;
    float FloorTplScale = 1;
    float BOUNDARY_MAX_X = 0; // of the road
    float BOUNDARY_MIN_X = 0;
    float BOUNDARY_MAX_Z = 0;
    float BOUNDARY_MIN_Z = 0;
    bool resetCamera = true;              // the camera rests
    std::optional<Engine::Vec3> resetPos; // where it glides; without one, to the token
    float cameraMoveSpeed = 20;
    ObjectPtr ChooseArrow; // templates
    ObjectPtr ChooseRing;
    Engine::Vec3 effpos;        // of the chosen cell's marks
    std::vector<int> pathIDLst; // the way that scripts were asked for last
    Engine::Vec3 NowTargetPos;
    std::shared_ptr<GridMapInfo> curMapInfo = std::make_shared<GridMapInfo>();

    // Building the board. Returns false if there is no such map, and then leaves the board as it is.
    static bool InitMap(const Table& tab);
    static void SetWalkable(int x, int y, int nEvent, int id, bool passed);
    static void InitEvent(int x, int y, const Table& tab); // nil: the event is over
    static void InitPlayer(int startPointX, int startPointY);
    static void UpdateItemInfo(int x, int y, int itemId);
    static Cell CreateOneGridInfo();
    static void Clear(); // forgets the chosen cell

    Cell GetGridInfo(int x, int y) const; // null off the board
    static void GetGridInfo(Engine::Vec3 pos, int& x, int& y);

    // Ways. CheckHasPath makes the way that the token will go, up to the first event, and reports its cost.
    bool CheckHasPath(Engine::Int2 begin, Engine::Int2 end);
    static bool CheckPath(int id, Engine::Int2 end);
    void UpdateConsume();

    // Moves. A move is asked for, granted by DoBeginMove and begins once the camera is back at the token.
    static bool BeginMove2Target(int nEvent, const Action& action);
    static bool ClearHinderAndMove(int PosX, int PosY);
    static void DoBeginMove(int x, int y);
    void BeginMove();
    void Passed(const Cell& grid);
    static bool CheckIsInMove();

    // Choosing a cell
    void Check(int PosX, int PosY);
    bool CheckCanAndMoveTo(int x, int y);
    bool CheckFight(const Cell& grid);
    static void GoToItem(int x, int y); // they count from 1
    void TouchItem(int x, int y);
    static int GetHinderEventID(); // of a barrier beside the token; 0 without one
    static bool CheckIsRoundGrid(int x, int y);

    // The camera
    void MoveCamera(float x, float z);
    void ResetCamera();
    void CameraFollow();
    bool CheckHasUI();

    void Enabled() override;
    void Started() override;
    void Frame() override;
    void LateFrame() override;
    void Disabled() override;

    DESCRIBE_CLASS(GridMapMgr, (GridBoard));

  private:
    static Cell CellOfActive(int x, int y);

    // Building
    void Build(const ObjectPtr& map, const Engine::Ref<AutoGrid>& autoGrid);
    void Locate();
    void CreateGridInfo();
    void InitEditorMap();
    void InitAirship();
    void CreatePrefab(const Cell& cell);
    static void SetRoadPassed(const Cell& cell);
    static void SetPassHinder(const Cell& cell, bool isOpenAlready);
    static void SetOpenBox(const Cell& cell, bool isOpenAlready);
    Cell GetFaceGrid(int x, int y) const;

    // Ways
    PathFindGrid::Ptr Search(Engine::Int2 begin, Engine::Int2 end);
    void AddToWay(const Cell& cell);
    static bool CheckGridFightPass(const Cell& cell);
    bool IsMoveGranted() const; // from DoBeginMove until the arrival

    // Moves
    void UpdateMove();
    void EndMove();
    void Arrive(Engine::Int2 cell);
    void UpdateTargetEff();

    // Choosing a cell
    void GetPlayerInput();
    void ClickMonster(const ObjectPtr& monster);
    void ClickPos(Engine::Vec3 position);
    void CheckHinder();
    Cell GetRoundHinderGrid(Engine::Int2 around) const;
    Cell GetRoundFightEventGrid(Engine::Int2 around) const; // that cell itself comes first
    std::vector<Cell> Neighbours(Engine::Int2 around) const;
    void ShowBeside(const Cell& cell, bool isOwnCell);

    // The camera
    void UpdateCameraMove();
    void GlideTo(const Cell& cell, const Action& then);

    std::vector<Engine::Hit> hits; // of the last tap
};
} // namespace Game
