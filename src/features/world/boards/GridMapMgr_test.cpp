/*
 * Drives a board through script calls and frames on a small map, then checks the path search
 * against a plain one. SetUp builds a row of six walkable cells with the token at (0, 0), and Lua
 * stubs for GridActLogic and RemakeActivity log what they hear. A test typically chooses a cell,
 * grants a move, lets time pass and compares the log, which is emptied by reading it. The order of
 * script calls is therefore part of what is checked.
 */
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "features/world/boards/GridMapMgr.h"
#include "game/assets/AssetCache.h"
#include "testing/GameTest.h"
#include <queue>
#include <random>

using namespace Engine;
using namespace Game;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
// A row of cells from (0, 0) to (5, 0), whose ids are 10 to 15, in a board of 6 × 6.
struct GridMapTest : Testing::GameTest {
    void SetUp() override {
        // The third marker lies off the row and stretches the board to x = 10, which makes it 6
        // cells wide.
        AddFile("Resources/Prefabs/Board/Row.prefab", R"({"components": [{"type": "Game.AutoGrid", "road": "Road"}],
            "children": [{"name": "Road", "children": [
                {"template": "Prefabs/Board/Marker", "position": [0, 0, 0]},
                {"template": "Prefabs/Board/Marker", "position": [2, 0, 0]},
                {"template": "Prefabs/Board/Marker", "position": [10, 0, 6]}]}]})");
        StartServices();
        AssetCache::Init();
        // Hear makes a function that logs its name and arguments. A fight counts as won unless its
        // event is in the table fights. The ids given to Move are indexed from 0.
        RunLua(R"(
            heard = {}
            local function Hear(name)
                return function(...)
                    local parts = {name}
                    for i = 1, select('#', ...) do parts[i + 1] = tostring((select(i, ...))) end
                    heard[#heard + 1] = table.concat(parts, ' ')
                end
            end
            function Heard() local text = table.concat(heard, '; '); heard = {}; return text end
            fights = {}
            GridActLogic = {
                LoadCurMapInfo = function() end, UpdateDiscoveryProcess = function() end,
                CheckHasUI = function() return false end,
                CheckFightPass = function(event) return not fights[event] end,
                IsFightGrid = function(event) return fights[event] == true end,
                UpdateConsumeInfo = Hear('cost'), ShowGridInfo = Hear('show'), InSitu = Hear('here'),
                GetReward = Hear('reward'),
                Move = function(ids)
                    local parts = {}
                    for i = 0, #ids - 1 do parts[i + 1] = ids[i] end
                    Hear('move')(table.unpack(parts))
                end,
            }
            RemakeActivity = {IsInAuto = function() return false end, TeamTouchItem = Hear('touch')})");
        const auto eye = Scene::New("Camera");
        eye->SetTag("MainCamera");
        eye->Add<Camera>();
        eye->SetPosition({0, 9, 0});
        eye->SetAngles({46.7f, -45, 0});
        board = Scene::New("Board")->Add<GridMapMgr>();
        // One frame has to pass before InitMap: it runs Enabled and Started, which set Ins and
        // replace curMapInfo. That is also why info is fetched after it.
        StepFrames(1);
        RunLua("isLoaded = Game.GridMapMgr.InitMap({Prefab = 'Board/Row.prefab'})");
        for (int x = 0; x < 6; ++x) GridMapMgr::SetWalkable(x, 0, 0, 10 + x, x == 0);
        GridMapMgr::InitPlayer(0, 0);
        info = board->curMapInfo;
        Heard();
    }

    std::string Heard() { return Eval("Heard()"); }

    void MoveTo(int x, int y) {
        GridMapMgr::DoBeginMove(x, y);
        StepSeconds(6);
    }

    Ref<GridMapMgr> board;
    std::shared_ptr<GridMapInfo> info;
};

TEST_F(GridMapTest, TheBoardCoversTheRoad) {
    EXPECT_TRUE(Eval<bool>("isLoaded"));
    EXPECT_EQ(board->GridCount, (Int2{6, 6}));
    EXPECT_EQ(board->LeftDown, (Vec3{-1, 0, -1}));
    EXPECT_EQ(board->RightUp, (Vec3{11, 0, 11}));
    EXPECT_NEAR(Distance(board->GetGridInfo(0, 0)->pos, {}), 0, 1e-5f);
    EXPECT_TRUE(board->GetGridInfo(1, 0)->road);
    EXPECT_FALSE(board->GetGridInfo(2, 0)->road);

    int x = 0;
    int y = 0;
    // (4.5 + 1) / 2 = 2.75 and (3.5 + 1) / 2 = 2.25 both give 2. For x = -1.5 the quotient is
    // -0.25, which has to be rounded down to -1; cutting towards zero would give cell 0.
    GridMapMgr::GetGridInfo({4.5f, 0, 3.5f}, x, y);
    EXPECT_EQ((Int2{x, y}), (Int2{2, 2}));
    GridMapMgr::GetGridInfo({-1.5f, 0, 0}, x, y);
    EXPECT_EQ(x, -1) << "off the board, not mirrored into it";
}

TEST_F(GridMapTest, AMoveCostsEachNewCell) {
    // Cells 1 to 3 are new and cost 1 each; the start is passed already.
    board->Check(3, 0);
    EXPECT_EQ(Heard(), "cost 3");
    // False, as the script has yet to grant the move. The ids run from the target back to the
    // start.
    EXPECT_FALSE(GridMapMgr::BeginMove2Target(0, {}));
    EXPECT_EQ(Heard(), "move 13 12 11 10");

    GridMapMgr::DoBeginMove(3, 0);
    StepFrames(3);
    EXPECT_TRUE(GridMapMgr::CheckIsInMove());
    // After a second the token has gone about 5 of its 6 units. Choices made now are ignored, so
    // they add no cost to the log.
    StepSeconds(1);
    EXPECT_TRUE(GridMapMgr::CheckIsInMove());
    board->Check(1, 0);
    GridMapMgr::GoToItem(2, 1);
    StepSeconds(0.3f);
    EXPECT_FALSE(GridMapMgr::CheckIsInMove());
    EXPECT_EQ(Heard(), "cost 2; cost 1; cost 0");
    EXPECT_EQ(info->TeamPos, (Int2{3, 0}));
}

TEST_F(GridMapTest, AChestOnTheWayIsAStop) {
    GridMapMgr::SetWalkable(2, 0, 7, 12, false);
    // Event 7 ends the way at cell 2, two new cells away. On arrival the rest is planned to the
    // chosen cell 4, which costs 2 again.
    board->Check(4, 0);
    EXPECT_FALSE(info->lastClickPointCanArrive);
    EXPECT_EQ(info->movePath.front()->ID, 12);
    MoveTo(2, 0);
    EXPECT_EQ(Heard(), "cost 2; cost 1; cost 0; reward 7; cost 2") << "and the rest is planned anew";
    EXPECT_TRUE(info->lastClickPointCanArrive);
    MoveTo(4, 0);
    EXPECT_EQ(Heard(), "cost 1; cost 0");
}

TEST_F(GridMapTest, ABarrierIsOpenedFromTheCellBesideIt) {
    GridMapMgr::SetWalkable(2, 0, 7, 12, false);
    RunLua("Game.GridMapMgr.InitEvent(2, 0, {EventType = 101, Prefab = 'Board/Gate.prefab', PrefabOffset = {y = 1}})");
    EXPECT_EQ(board->GetGridInfo(2, 0)->obj->Position().y, 1);
    // The way ends before the barrier, in cell 1. The second "cost 0" comes from the new plan on
    // arrival, which gets no further; then the barrier is shown.
    board->Check(4, 0);
    EXPECT_EQ(info->movePath.front()->ID, 11);
    MoveTo(1, 0);
    EXPECT_EQ(Heard(), "cost 1; cost 0; cost 0; show 7 false false nil 2 0");
    EXPECT_EQ(GridMapMgr::GetHinderEventID(), 7);

    EXPECT_FALSE(GridMapMgr::ClearHinderAndMove(0, 0));
    EXPECT_TRUE(GridMapMgr::ClearHinderAndMove(2, 0));
    EXPECT_EQ(Heard(), "move 12 11");
    MoveTo(2, 0);
    EXPECT_EQ(info->TeamPos, (Int2{2, 0}));
}

TEST_F(GridMapTest, AFightIsShownOnceTheCameraIsThere) {
    GridMapMgr::SetWalkable(1, 0, 7, 11, false);
    RunLua("fights[7] = true");
    board->Check(1, 0);
    EXPECT_EQ(Heard(), "cost 1");
    StepSeconds(3);
    EXPECT_EQ(Heard(), "show 7 false true 1 1 0");
    MoveTo(1, 0);
    EXPECT_EQ(Heard(), "cost 0; reward 7; show 7 true");

    board->Check(1, 0);
    EXPECT_TRUE(info->movePath.empty());
    // BeginMove2Target is refused while the camera is away, so the camera needs time to come to
    // rest first.
    StepSeconds(3);
    EXPECT_TRUE(GridMapMgr::BeginMove2Target(0, {}));
    EXPECT_EQ(Heard(), "show 7 true; here");
    board->Check(3, 0);
    EXPECT_EQ(info->movePath.size(), 1u) << "there is no way past a fight that isn't won";
}

TEST_F(GridMapTest, AScriptMayAskForTheNextMoveWhenOneEnds) {
    board->Check(1, 0);
    int ends = 0;
    // Set after Check: choosing a cell with an event may send the camera off, and BeginMove2Target
    // would then be refused. The event's number has to match the callback's, or DoBeginMove drops
    // the callback.
    GridMapMgr::SetWalkable(1, 0, 7, 11, true);
    GridMapMgr::BeginMove2Target(7, [&] {
        ++ends;
        board->Check(3, 0);
        GridMapMgr::DoBeginMove(3, 0);
    });
    MoveTo(1, 0);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(info->TeamPos, (Int2{3, 0}));
}

TEST_F(GridMapTest, AMoveGoesWhereItWasGranted) {
    board->Check(3, 0);
    GridMapMgr::BeginMove2Target(0, {});
    board->Check(1, 0); // before the script's answer
    // The way now leads to cell 1, so DoBeginMove plans it anew for cell 3, whose centre is at 3 *
    // 2 = 6.
    MoveTo(3, 0);
    EXPECT_EQ(info->TeamPos, (Int2{3, 0}));
    EXPECT_NEAR(info->airship->Position().x, 6, 0.2f);
}

TEST_F(GridMapTest, TheEditorShowsAnEmptyFloor) {
    const auto floor = Scene::New("Floor");
    const auto editor = Scene::New("Editor")->Add<GridMapMgr>();
    editor->isEditor = true;
    editor->FloorTpl = floor;
    StepFrames(2);
    // There are 20 * 20 copies, and the first is at the centre of cell (0, 0), at -20 + 1 = -19.
    EXPECT_EQ(editor->Object()->ChildCount(), 400);
    EXPECT_EQ(editor->Object()->Children().front()->Position(), (Vec3{-19, 0, -19}));
}

TEST_F(GridMapTest, ClearingFreesTheCamera) {
    GridMapMgr::SetWalkable(5, 0, 7, 15, false);
    board->Check(5, 0);
    EXPECT_FALSE(board->resetCamera);
    GridMapMgr::Clear();
    EXPECT_TRUE(board->resetCamera);
    EXPECT_FALSE(info->lastClickPoint);
}

TEST_F(GridMapTest, ATapOnTheRoadChoosesItsCell) {
    // Lets the camera settle, as the point on the screen depends on where it stands.
    StepSeconds(1);
    const Vec3 point = Camera::Main()->WorldToScreen({2, 0.05f, 0});
    InputFeed::Press(0, point.XY());
    StepFrames(2);
    EXPECT_EQ(info->lastClickPoint, (Int2{1, 0}));
}

TEST_F(GridMapTest, OddArgumentsAreHarmless) {
    Testing::ExpectError("Gone.prefab");
    Testing::ExpectError("has no road");
    // Near the end GridCount is raised to 50 for one search while the cells stay 6 by 6, so the
    // search may meet addresses without a cell.
    RunLua(R"(
        local Board = Game.GridMapMgr
        assert(not Board.InitMap(nil) and not Board.InitMap({}) and not Board.InitMap({Prefab = 'Board/Gone.prefab'}))
        assert(not Board.InitMap({Prefab = 'Board/Tree.prefab'}))
        for _, cell in ipairs {{-1, 0}, {0, 6}, {99, -99}} do
            local x, y = cell[1], cell[2]
            Board.SetWalkable(x, y, 1, 1, true)
            Board.InitEvent(x, y, nil)
            Board.InitEvent(x, y, {})
            Board.InitPlayer(x, y)
            Board.UpdateItemInfo(x, y, 3)
            Board.DoBeginMove(x, y)
            Board.GoToItem(x, y)
            Board.Ins:Check(x, y)
            Board.Ins:CheckHasPath(Engine.Int2(x, y), Engine.Int2(0, 0))
            assert(not Board.CheckPath(0, Engine.Int2(x, y)) and not Board.ClearHinderAndMove(x, y))
            assert(Board.Ins:GetGridInfo(x, y) == nil)
        end
        assert(Board.GridItemType.Block and Game.GridSceneMgr.GridItemType.Boss)
        Board.Ins:Passed(nil)
        Board.Ins:CheckFight(nil)
        Board.BeginMove2Target(3, nil)
        local size = Board.Ins.GridCount
        Board.Ins.GridCount = Engine.Int2(50, 50)
        Board.CheckPath(0, Engine.Int2(5, 5))
        Board.Ins.GridCount = size)");
    EXPECT_EQ(board->GridCount, (Int2{6, 6}));
    // Nothing is chosen here, so the way is empty and DoBeginMove doesn't plan one. The move still
    // begins and ends in place, which frees the board for the next.
    MoveTo(4, 0);
    EXPECT_EQ(info->TeamPos, Int2()) << "there was no way";
    board->Check(2, 0);
    MoveTo(2, 0);
    EXPECT_EQ(info->TeamPos, (Int2{2, 0}));

    board->SetEnabled(false);
    EXPECT_FALSE(GridMapMgr::Ins);
    GridMapMgr::DoBeginMove(1, 0);
    GridMapMgr::Clear();
    EXPECT_FALSE(GridMapMgr::CheckPath(0, {}));
}

// As long as that of a search that simply spreads.
int ShortestWay(const std::vector<bool>& isFree, int side, Int2 begin, Int2 end) {
    // -1 stands for a cell not reached yet, and is also the answer if there is no way.
    std::vector<int> steps(isFree.size(), -1);
    const auto at = [&](Int2 cell) { return static_cast<std::size_t>(cell.y * side + cell.x); };
    std::queue<Int2> next({begin});
    steps[at(begin)] = 0;
    for (; !next.empty(); next.pop()) {
        const Int2 cell = next.front();
        for (const Int2 step : {Int2{0, 1}, Int2{0, -1}, Int2{1, 0}, Int2{-1, 0}}) {
            const Int2 beside = cell + step;
            if (beside.x < 0 || beside.y < 0 || beside.x >= side || beside.y >= side || steps[at(beside)] >= 0)
                continue;
            // A closed end can still be stepped onto, as the search under test allows; other
            // closed cells can't.
            if (!isFree[at(beside)] && beside != end) continue;
            steps[at(beside)] = steps[at(cell)] + 1;
            next.push(beside);
        }
    }
    return steps[at(end)];
}

TEST(GridSearchTest, WaysAreTheShortest) {
    constexpr int Side = 9;
    std::mt19937 random(1);
    for (int round = 0; round < 300; ++round) {
        std::vector<bool> isFree(Side * Side);
        // For a vector of bool, auto is a proxy that writes to the vector itself. About two thirds
        // of the cells are free.
        for (auto cell : isFree) cell = random() % 3 != 0;
        const auto any = [&] { return Int2{static_cast<int>(random() % Side), static_cast<int>(random() % Side)}; };
        // Begin and end may coincide, which gives length 0, or be closed.
        const Int2 begin = any();
        const Int2 end = any();
        GridSearch search;
        const auto way = search.Find(begin, end, {Side, Side}, [&](Int2 cell) {
            return isFree[static_cast<std::size_t>(cell.y * Side + cell.x)];
        });
        EXPECT_EQ(way ? way->G : -1, ShortestWay(isFree, Side, begin, end));
    }
}
} // namespace
