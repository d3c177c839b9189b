/*
 * Tests the club map in its real scene: the cells' progress, the flight to a cell and back, the
 * rules for editing a route, and odd arguments from Lua. The fixture loads the club data and the
 * scene, then replaces the Lua functions that the map calls with recorders. Tests call Enter first
 * where they need the cells, let game time pass, and compare the recorded calls through Heard.
 */
#include "engine/scene/Scene.h"
#include "features/world/club/ClubWorld.h"
#include "game/ui/CanvasCamera.h"
#include "testing/GameTest.h"

using namespace Engine;
using namespace Game;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
// Cells 12, 13 and 14 get different progress before the scene loads, so the map finds the data
// when it starts. Each Lua recorder appends its name and arguments to one string, which makes the
// order of calls testable as well as their content.
struct ClubWorldTest : Testing::GameTest {
    void SetUp() override {
        StartAllSystems();
        CanvasCamera::Initialize();
        ClubMgr::Instance()->ClubMgrLoad(1);
        ClubMgr::SetClubBossData(12, 100, 100, true);
        ClubMgr::SetClubBossData(13, 100, 40, true);
        ClubMgr::SetClubBossData(14, 100, 0, true);
        Scene::LoadNow("Club");
        Scene::DestroyNow(Scene::Find("Map")); // it would open the sample's screen
        StepFrames(1);
        world = Scene::Find("Club")->Get<ClubWorld>();
        RunLua(R"(
            heard = ''
            local function Hear(name)
                return function(...) heard = heard .. name .. ' ' .. table.concat({...}, ' ') .. '; ' end
            end
            UI = UI or {}
            UI.Call = Hear('call')
            ClubCommon = {OnClickGrid = Hear('click'), OnEditWayAdd = Hear('add'), OnEditWayRemove = Hear('remove')})");
    }

    void Enter() {
        // The callback writes to this local by reference, so it has to run within the two seconds
        // stepped here.
        bool isReady = false;
        world->OnEnter([&] { isReady = true; });
        StepSeconds(2);
        EXPECT_TRUE(isReady);
    }

    // Empties the record after reading it, so each check covers just the calls since the previous
    // one.
    std::string Heard() {
        const auto text = Eval("heard");
        RunLua("heard = ''");
        return text;
    }

    Ref<ClubWorld> world;
};

TEST_F(ClubWorldTest, CellsShowTheirProgress) {
    Enter();
    EXPECT_EQ(world->GridParents.size(), 55u) << "60 without the groves";
    EXPECT_TRUE(world->GridParents.Get(12)->isPosUp);
    // Cell 14 is raised although its progress is 0, whereas 16, which was given no data, stays
    // down.
    EXPECT_TRUE(world->GridParents.Get(14)->isPosUp);
    EXPECT_FALSE(world->GridParents.Get(16)->isPosUp);
    EXPECT_EQ(world->GridParents.Get(14)->gridPath, "Club/Fight.prefab");

    ClubMgr::SetClubBossData(14, 100, 100, true);
    world->RefreshGrid();
    EXPECT_EQ(world->GridParents.Get(14)->gridPath, "Club/Fighted.prefab");
    EXPECT_TRUE(world->GridParents.Get(14)->gridScript->outlineMask->IsActive());

    // Entering a second time must replace the cells, not add another set beside them.
    Enter();
    EXPECT_EQ(Scene::Find("root/jichu014")->ChildCount(), 1) << "the old cell is gone";
}

TEST_F(ClubWorldTest, ACellIsFlownToAndLeft) {
    Enter();
    // The world's origin projected to the screen serves as the screen centre for the flight.
    const Vec3 size = CanvasCamera::Camera()->WorldToScreen({});
    world->InitScreenCenterPos(size.XY());
    const Rotation before = world->ball->Rotation();
    world->OnClickGrid(13);
    EXPECT_EQ(Heard(), "click 13 0; ");
    // Neither click may reach Lua or divert the flight to 13.
    world->OnClickGrid(15);   // a grove
    world->OnClickGrid(9999); // nothing
    // After 0.4 seconds the flight is still under way; 0.2 more see it arrive, and only then comes
    // the second call, with 1.
    StepSeconds(0.4f);
    EXPECT_EQ(Heard(), "");
    StepSeconds(0.2f);
    EXPECT_EQ(Heard(), "click 13 1; ");
    EXPECT_FALSE(Near(world->ball->Rotation(), before));

    // The second call must change nothing: Lua hears of one return.
    world->LuaCallMoveBack();
    world->LuaCallMoveBack();
    StepSeconds(0.6f);
    EXPECT_EQ(Heard(), "call UI_ClubBossMap OnClickGridCanle; ");
    EXPECT_TRUE(Near(world->ball->Rotation(), before));
}

// Traces one route with a limit of 3. It starts at 14, refuses 16 as no neighbour, takes 13,
// refuses to remove 14 because it isn't last, and takes 12. Now full, it refuses 11, but a second
// 12 still removes the last cell, which leaves {14, 13}. The first two refusals come with a limit
// of 0, so they are decided ahead of the limit.
TEST_F(ClubWorldTest, ARouteIsAChainOfNeighbours) {
    ClubWayPoints way;
    EXPECT_EQ(way.Edit(13, 0), "ui.ClubBoss.FirstGridUnlock");
    EXPECT_EQ(way.Edit(15, 0), "ui.ClubBoss.EmptyGridError");
    EXPECT_EQ(way.Edit(14, 3), "");
    EXPECT_EQ(way.Edit(16, 3), "ui.ClubBoss.AddAroundGrid");
    EXPECT_EQ(way.Edit(13, 3), "");
    EXPECT_EQ(way.Edit(14, 3), "ui.ClubBoss.RemoveLastGrid");
    EXPECT_EQ(way.Edit(12, 3), "");
    EXPECT_EQ(way.Edit(11, 3), "ui.ClubBoss.MaxWayPoint");
    EXPECT_EQ(way.Edit(12, 3), "");
    EXPECT_EQ(way.cells, (std::vector{14, 13}));
}

TEST_F(ClubWorldTest, TheRouteInHandMayBeGivenBack) {
    Enter();
    world->SetEditWay(true, {14, 13});
    // Cell 12 was raised by its progress and is lowered because it isn't on the route.
    EXPECT_FALSE(world->GridParents.Get(12)->isPosUp);
    // Hands the map its own list, which would come out empty if it were cleared before being
    // copied.
    world->SetEditWay(true, world->GetEditWayPoint());
    EXPECT_EQ(world->GetEditWayPoint(), (std::vector{14, 13}));

    const auto top = Scene::Find("root/jichu013/13/Top");
    // Taps the top of 13, the last cell of the route, so it is removed.
    world->OnSelectWayPoint(Camera::Main()->WorldToScreen(top->Position()).XY());
    EXPECT_EQ(Heard(), "remove 2; ");
    EXPECT_EQ(world->GetEditWayPoint(), std::vector{14});
    world->SetEditWay(false, {});
    EXPECT_TRUE(world->GridParents.Get(12)->isPosUp);
    // Cell 14 was on the route and has progress as well, so it must be raised again after its mark
    // is taken away.
    EXPECT_TRUE(world->GridParents.Get(14)->isPosUp) << "as when it was built";
}

// Runs the same calls before the map is entered and again from its ready callback, with cells that
// are zero, negative, a grove or far out of range. The ordinary click at the end shows that no
// flag was left stuck, and the exact record shows that the odd calls told Lua nothing.
TEST_F(ClubWorldTest, OddArgumentsAreHarmless) {
    RunLua(R"(
        local world = Engine.Scene.Find('Club'):Get('Game.ClubWorld')
        local function TryAll()
            for _, cell in ipairs {0, -3, 15, 5000} do
                world:OnClickGrid(cell)
                world.CurSelectGrid = cell
                world.CurSelectGrid = 0
                world:RefreshWay({cell, 12, 13})
                world:SetEditWay(true, {cell})
                world:ResetWayPoint()
                world:PreviewEditWay(true, {cell, cell})
                world:SetEditWay(false)
            end
            world:RefreshWay({})
            world:InitInfo(nil)
            world:SetLevelInfo(nil)
            world:LuaCallMoveBack()
            world:OnSelectWayPoint(Engine.Vec2(-5, 1e9))
            world:RefreshGrid()
            world:InitLines()
        end
        TryAll()
        world:OnEnter(TryAll))");
    StepSeconds(3);
    world->OnClickGrid(13);
    StepSeconds(1);
    EXPECT_EQ(Heard(), "click 13 0; click 13 1; ");
}
} // namespace
