#pragma once
#include "engine/physics/Hit.h"
#include "engine/render/MeshRenderer.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include "features/world/boards/GridBoard.h"
#include "features/world/boards/GridSearch.h"
#include "game/config/records/Levels.h"
#include "game/config/tables/CsvFile.h"

class SchoolPlayerController;

namespace Game {
class CardGroup;
class PlayerFightingData;
class TeamFighting;
class TeamMember;

// A cell of the checkerboard.
struct GridSceneInfo {
    Engine::Int2 coordinate;
    Engine::Vec3 pos; // of the centre
    int itemId = 0;   // 0 without an item; nobody can go to a cell whose id is above 990
    bool IsCanMove = true;
    Engine::Ref<Engine::SceneObject> obj; // the item
    int teamId = 0;                       // for scripts

    DESCRIBE(GridSceneInfo, (), coordinate, pos, itemId, IsCanMove, obj, teamId)
};

// A checkerboard on which two girls, each a team of her own, walk to items. The rules are the script RemakeActivity's:
// it hears of each chosen cell as ChangeGirlPos(team, x, y), grants the move with DoBeginMove, and hears of an item
// that was reached as TeamTouchItem(x, y). Cells count from 0 here and from 1 in those calls and in GoToItem.
//
//     Game.GridSceneMgr.InitGirlInfo(nil, nil)   -- from the second frame on; their cells may be given
//     Game.GridSceneMgr.UpdateItemInfo(3, 2, 1)  -- places the item 1 of Activities/RemakeActivity/ItemPrefabPath.txt
//     Game.GridSceneMgr.SetCurrTeam(2)
//
// Static methods work on the active board. Without one, and for cells off the board, they do nothing and return false.
class GridSceneMgr : public GridBoard, public GridSearch {
  public:
    using Int2 = Engine::Int2;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Action = Engine::Callback<void()>;
    using Cell = std::shared_ptr<GridSceneInfo>;
    using Girl = Engine::Ref<SchoolPlayerController>;
    using Group = std::shared_ptr<CardGroup>;
    using FightData = std::shared_ptr<PlayerFightingData>;
    using Path = std::vector<Engine::Vec3>;
    DEFINE_NESTED_ENUM(GridItemType, int, None, Girl, Boss, Npc, Buff, Block)

    static inline Engine::Ref<GridSceneMgr> Ins;

    std::vector<std::vector<Cell>> GridArr; // [x][y]
    float GridX = 0;                        // the size of a cell
    float GridY = 0;
    bool IsTest = false; // searches a way in every frame

    int CurrTeamId = 1; // 1 or 2
    Girl CurrPlayerController;
    Girl playerController1;
    Girl playerController2;
    Engine::Vec3 MoveDir1;
    Engine::Vec3 MoveDir2;
    std::shared_ptr<TeamFighting> team1;
    std::shared_ptr<TeamFighting> team2;
    Engine::Ref<TeamMember> member1;
    Engine::Ref<TeamMember> member2;
    FightData data1;
    FightData data2;
    Int2 Team1Pos;
    Int2 Team2Pos;

    bool IsInMove = false;
    Path movePath; // from the end back to the girl's own cell
    int nowMoveId = 0;
    Action moveEndCall;

    ObjectPtr SelectedEff; // below the current girl
    ObjectPtr TargetEff;   // above the chosen cell
    ObjectPtr PathLine;
    Engine::Ref<Engine::MeshRenderer> lineRender;
    bool HasLine = false;

    // Make the girls anew. Those of InitGirlInfo come from the formations 4201 and 4202.
    void Init(const Group& group1, const Group& group2);
    static void InitGirlInfo(const Cell& cell1, const Cell& cell2);
    bool SetCardData(const FightData& data, const Group& group);
    static Cell CreateOneGridInfo();

    static void UpdateGirlPos(Int2 cell1, Int2 cell2);
    static void UpdateItemInfo(int x, int y, int itemId); // 0 takes the item away
    static void SetCurrTeam(int teamId);
    void UpdateCurrControl();

    // Choosing a cell
    void ClickPos(Engine::Vec3 position);
    void GetPlayerInput();
    bool CheckCanAndMoveTo(int x, int y);
    static void GoToItem(int x, int y);
    bool CheckHasPath(Int2 begin, Int2 end);
    static bool CheckPath(int id, Int2 end);
    void TouchItem(int x, int y);
    void ChangeGirlPos(int x, int y);
    bool CheckHasUI();

    // Moves
    static void DoBeginMove(int x, int y);
    void BeginMove();
    void UpdateMove();
    static bool CheckIsInMove();
    static void Clear(); // nobody hears of the end of the move

    // Draws the rest of the way, from the current girl to `path[index]` and on to the end.
    void CreateLineMesh(const ObjectPtr& object, const Path& path, int index);

    void Enabled() override;
    void Started() override;
    void Frame() override;
    void Disabled() override;

    DESCRIBE_CLASS(GridSceneMgr, (GridBoard, GridSearch));

  private:
    Cell CellAt(Int2 cell) const; // null off the board

    Int2& TeamPos() { return CurrTeamId == 1 ? Team1Pos : Team2Pos; }

    Engine::Vec3& MoveDir() { return CurrTeamId == 1 ? MoveDir1 : MoveDir2; }

    PathFindGrid::Ptr Search(Int2 begin, Int2 end);
    void HeadFor(Engine::Vec3 point);
    bool IsStuck(float distance); // to that point
    void RemoveGirls();
    Girl NewGirl(const std::string& name, const FightData& data, const std::shared_ptr<TeamFighting>& team, Int2 cell);
    void PlaceItem(const Cell& cell, int itemId);
    void TakeItem(const Cell& cell);
    void UpdateMarks();

    std::vector<Engine::Hit> hits; // of the last tap
    Engine::Vec3 nowTarget;
    float nearestDistance = 0; // from which the girl has been to it
    float stuckSeconds = 0;    // since she was last getting nearer
    Engine::Ref<Engine::Mesh> line;
    Engine::OrderedMap<int, std::shared_ptr<GridSceneMgrItemPrefabInfo>> prefabInfoList;
    Engine::OrderedMap<int, ObjectPtr> prefabTmpList;
};
} // namespace Game
