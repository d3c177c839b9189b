/*
 * Tests how a checkerboard chooses cells, handles items, ends moves and draws its line. The
 * fixture makes a fresh board for each test and a small Lua table as its script, which records the
 * calls it gets in the global heard. Init makes no girls here, so the test that moves one adds her
 * itself.
 */
#include "engine/scene/Scene.h"
#include "features/world/boards/GridSceneMgr.h"
#include "game/assets/AssetCache.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "testing/GameTest.h"

using namespace Engine;
using namespace Game;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
// A board of 8 × 6 cells, each 2 wide, without girls.
struct GridSceneTest : Testing::GameTest {
    void SetUp() override {
        StartServices();
        AssetCache::Init();
        RunLua(R"(
            heard = ''
            local function Hear(name)
                return function(...) heard = heard .. name .. ' ' .. table.concat({...}, ' ') .. '; ' end
            end
            RemakeActivity = {
                IsInAuto = function() return false end, CheckHasUI = function() return false end,
                ChangeGirlPos = Hear('go'), TeamTouchItem = Hear('touch'),
            })");
        board = Scene::New("Board")->Add<GridSceneMgr>();
        board->LeftDown = {-1, 0, -1};
        board->LeftUp = {-1, 0, 11};
        board->RightUp = {15, 0, 11};
        board->RightDown = {15, 0, -1};
        board->GridCount = {8, 6};
        // Lets Started make the cells from the corners and the count set above. They span -1 to 15
        // and -1 to 11, so the centre of (x, y) is (2x, 0, 2y).
        StepFrames(1);
        // Init, which would set this cell, doesn't run here.
        board->Team2Pos = {1, 0};
    }

    // Empties the record, so each check sees only the calls since the last one.
    std::string Heard() {
        const auto text = Eval("heard");
        RunLua("heard = ''");
        return text;
    }

    Ref<GridSceneMgr> board;
};

TEST_F(GridSceneTest, ATapTellsTheScriptWhoGoesWhere) {
    // x = 4.5 lies in the cell from 3 to 5 and z = 6.5 in the one from 5 to 7: cell (2, 3), which
    // the script hears as 3 4.
    board->ClickPos({4.5f, 0, 6.5f});
    EXPECT_EQ(Heard(), "go 1 3 4; ");
    // 2 steps along x, 3 along z and the girl's own cell.
    EXPECT_EQ(board->movePath.size(), 6u);
    EXPECT_EQ(board->movePath.back(), Vec3());
    GridSceneMgr::GoToItem(1, 1);
    GridSceneMgr::GoToItem(2, 1);
    EXPECT_EQ(Heard(), "") << "the girls stand there";
}

TEST_F(GridSceneTest, AnItemMayBlockTheWay) {
    // Closes the column x = 3 from edge to edge, so there is no way around it to x = 5.
    for (int y = 0; y < 6; ++y) GridSceneMgr::UpdateItemInfo(3, y, 2);
    EXPECT_TRUE(board->GridArr[3][2]->obj);
    EXPECT_FALSE(GridSceneMgr::CheckPath(1, {5, 2}));
    EXPECT_TRUE(GridSceneMgr::CheckPath(2, {3, 2})) << "but it can be reached";

    GridSceneMgr::UpdateItemInfo(3, 2, 999);
    EXPECT_EQ(board->GridArr[3][2]->itemId, 2);
    GridSceneMgr::UpdateItemInfo(3, 2, 0);
    EXPECT_TRUE(GridSceneMgr::CheckPath(1, {5, 2}));

    // The cell was emptied above; the id over 990 is what makes it refuse.
    GridSceneMgr::UpdateItemInfo(3, 2, 991);
    EXPECT_FALSE(board->CheckCanAndMoveTo(3, 2));
}

TEST_F(GridSceneTest, AMoveEndsWhateverStandsInTheWay) {
    const auto girl = Scene::New("Girl"); // who can't walk at all
    board->CurrPlayerController = girl->Add<SchoolPlayerController>();
    board->CheckCanAndMoveTo(0, 2);
    // Overwrites the path to (0, 2), so DoBeginMove has to search for it again.
    board->CheckCanAndMoveTo(3, 3); // before the script has granted the first move
    GridSceneMgr::DoBeginMove(0, 2);
    EXPECT_TRUE(GridSceneMgr::CheckIsInMove());
    // Two points lie ahead, and she is put on each after a little more than one second without
    // progress.
    StepSeconds(3);
    EXPECT_FALSE(GridSceneMgr::CheckIsInMove());
    EXPECT_EQ(board->Team1Pos, (Int2{0, 2}));
    EXPECT_EQ(girl->Position(), board->GridArr[0][2]->pos);
}

TEST_F(GridSceneTest, TheLineFollowsThePath) {
    const auto object = Scene::New("Line");
    // Index 1 draws the stretch from (2, 0, 0) to (4, 0, 0) as quad 1, whose vertices start at 4.
    board->CreateLineMesh(object, {{4, 0, 0}, {2, 0, 0}, {0, 0, 0}}, 1);
    const auto mesh = object->Get<MeshHolder>()->SharedMesh();
    ASSERT_EQ(mesh->Vertices().size(), 12u);
    EXPECT_EQ(mesh->Vertices()[4], (Vec3{2, 0.3f, 0.25f}));
    EXPECT_EQ(mesh->Vertices()[5], (Vec3{4, 0.3f, 0.25f}));
    EXPECT_EQ(mesh->Vertices()[0], Vec3()) << "nobody walks";
    board->CreateLineMesh(object, {{4, 0, 0}}, 0);
    EXPECT_EQ(object->Get<MeshHolder>()->SharedMesh(), mesh);
}

TEST_F(GridSceneTest, OddArgumentsAreHarmless) {
    Testing::ExpectError("needs a girl");
    // Comes from SetCurrTeam(7), which still refreshes control although there are no girls.
    Testing::ExpectError("playerController为空");
    RunLua(R"(
        local Board = Game.GridSceneMgr
        Board.InitGirlInfo(nil, nil)
        Board.SetCurrTeam(7)
        for _, cell in ipairs {{-1, 0}, {8, 0}, {99, -99}} do
            local x, y = cell[1], cell[2]
            Board.UpdateItemInfo(x, y, 1)
            Board.UpdateGirlPos(Engine.Int2(x, y), Engine.Int2(x, y))
            Board.GoToItem(x, y)
            Board.DoBeginMove(x, y)
            assert(not Board.CheckPath(1, Engine.Int2(x, y)))
            assert(not Board.Ins:CheckHasPath(Engine.Int2(x, y), Engine.Int2(0, 0)))
        end
        Board.DoBeginMove(2, 2)
        Board.Ins:BeginMove()
        local size = Board.Ins.GridCount
        Board.Ins.GridCount = Engine.Int2(50, 50)
        assert(not Board.Ins:CheckHasPath(Engine.Int2(0, 0), Engine.Int2(40, 40)))
        assert(Board.Ins:CheckHasPath(Engine.Int2(0, 0), Engine.Int2(7, 0)))
        Board.Ins.GridCount = size
        assert(not Board.CheckIsInMove())
        Board.Ins:CreateLineMesh(nil, {}, 0)
        assert(not Board.Ins:SetCardData(nil, nil)))");
    board->SetEnabled(false);
    GridSceneMgr::UpdateItemInfo(1, 1, 1);
    GridSceneMgr::Clear();
    EXPECT_FALSE(GridSceneMgr::CheckIsInMove());
}
} // namespace
