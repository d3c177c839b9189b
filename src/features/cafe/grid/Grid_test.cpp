/*
 * Checks the cell grid, the turning of pieces, the overlap of ranges and the path finder on small
 * fields whose results can be worked out by hand. Surfaces are real scene objects with a mesh, so
 * drawing and finding cells are tested together. Each path case gets a finder of its own, so that
 * blocked nodes don't carry over.
 */
#include "engine/scene/Scene.h"
#include "features/cafe/grid/AStarPathFinding.h"
#include "features/cafe/grid/CellGrid.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "testing/GameTest.h"
#include "testing/Near.h"

namespace {
using namespace Game;
using AStarPath::AStarPathFinding, AStarPath::EAStarPathState;
using Engine::Rect, Engine::Vec2, Engine::Vec3;
using Points = AStarPathFinding::Points;

CellMesh::Holder NewSurface(float yaw = 0) {
    const auto object = Engine::Scene::New("surface");
    // Away from the origin, so that a conversion that forgets the object's position fails.
    object->SetPosition({5, 1, -2});
    object->SetAngles({0, yaw, 0});
    return object->Add<Engine::MeshHolder>();
}

TEST(CellGridTest, DrawsEachCellButTheBlockedOnes) {
    const auto surface = NewSurface();
    const CellGrid grid = CellMesh::Draw(surface, {.size = {3, 2}, .cell = {1, 1}, .height = 0.5f});
    EXPECT_EQ(grid.Start, (Vec3{-1.5f, 0, -1}));
    EXPECT_EQ(grid.GridLocalPos(0, 0), (Vec3{-1, 0.5f, -0.5f}));
    const std::vector<Vec3> first(surface->OwnMesh()->Vertices().begin(), surface->OwnMesh()->Vertices().begin() + 4);
    EXPECT_EQ(first, (std::vector<Vec3>{{-1.5f, 0.5f, -1}, {-1.5f, 0.5f, 0}, {-0.5f, 0.5f, -1}, {-0.5f, 0.5f, 0}}));

    const std::vector<CellMesh::Block> blocks{{1, 0, 2, 1}};
    CellMesh::Draw(surface, {.size = {4, 3}, .cell = {1, 1}}, blocks);
    // The block includes both its ends, so it takes columns 1 to 2 and rows 0 to 1. Drawing on the
    // same surface again also shows that the 6 cells from before are gone.
    EXPECT_EQ(surface->OwnMesh()->Vertices().size(), 8 * 4u) << "of 12 cells, 4 are blocked";
    EXPECT_EQ(surface->OwnMesh()->Triangles().size(), 8 * 6u);
}

TEST(CellGridTest, FindsTheCellOfAPointHoweverItIsTurned) {
    for (const float yaw : {0.0f, 30.0f, 90.0f, 200.0f, 359.95f}) {
        const CellGrid grid = CellMesh::Draw(NewSurface(yaw), {.size = {6, 4}, .cell = {0.3f, 0.3f}});
        // Goes from a cell to its centre and back. The centre is half a cell from each edge, so
        // small rounding errors can't change the result.
        EXPECT_EQ(grid.GetGridIndex(grid.GetGridPos(4, 1)), (Vec2{4, 1})) << yaw;
        EXPECT_EQ(grid.GetGridIndex(grid.GetGridPos(-2, 9)), (Vec2{-2, 9})) << "beside the surface, at " << yaw;
    }

    struct Case {
        float yaw;
        Vec3 fromCenter;
        float column;
    };

    // On a wall of 4 columns, a point just beside its centre.
    for (const Case& c : {Case{0, {0.1f, 0, 0}, 2}, Case{180, {0.1f, 0, 0}, 1}, Case{179.95f, {0.1f, 0, 0}, 1},
                          Case{90, {0, 0, 0.1f}, 1}, Case{270, {0, 0, 0.1f}, 2}, Case{359.95f, {0.1f, 0, 0}, 2}}) {
        const CellGrid wall = CellMesh::Draw(NewSurface(c.yaw), {.size = {4, 2}, .cell = {1, 1}, .isVertical = true});
        // The offset is in the world's axes, so the same one can hit different columns. It lies
        // 2.1 cells from the lower end, in column 2; at 90 and 180 degrees this is mirrored to 4 -
        // 1 - 2 = 1.
        EXPECT_EQ(wall.GetGridIndex(wall.GridWorldPos() + c.fromCenter).x, c.column) << c.yaw;
    }
}

TEST(CellGridTest, KnowsWhatFits) {
    const CellGrid grid = CellMesh::Draw(NewSurface(), {.size = {3.7f, 2}, .cell = {1, 1}});
    EXPECT_FALSE(grid.CheckOutOfRange({0, 0, 2, 1})) << "the whole surface: fractions of cells don't count";
    // Begins at column 1 and reaches 2 further, to column 3, while the last one is 2.
    EXPECT_TRUE(grid.CheckOutOfRange({1, 0, 2, 1}));
    EXPECT_TRUE(grid.CheckOutOfRange({-1, 0, 0, 0}));

    const Vec3 corner = grid.GridWorldPos() + grid.Start;
    // Half a cell is added and the fraction cut: 2.4 becomes 2.9 and then 2, while 1.6 becomes 2.1
    // and then 2.
    EXPECT_EQ(grid.GetNearestGridIndex(corner + Vec3{2.4f, 0, 1.6f}), (Vec2{2, 2}));
    EXPECT_EQ(grid.GetNearestGridIndex(corner + Vec3{-1.2f, 0, 0}), (Vec2{0, 0}));
}

TEST(TurnedFootprintTest, KeepsAPieceInPlace) {
    const TurnedFootprint quarter({3, 2}, {2, 1}, 0, 90);
    // The piece covers (3, 2) to (5, 3), so its centre is (4, 2.5). Turned about it, 2 by 1
    // becomes 1 by 2 and reaches from (3.5, 1.5) to (4.5, 3.5).
    EXPECT_EQ(quarter.low, (Vec2{3.5f, 1.5f}));
    EXPECT_EQ(quarter.Extent(), SVector2(0, 1));

    // Without the rounding to half cells, a long piece would creep with every turn.
    const TurnedFootprint longPiece({7, 4}, {1, 7}, 270, 90);
    EXPECT_EQ(longPiece.low.x, 10) << "7 cells long, centred on 10.5";
}

TEST(RoomDiyToolsTest, CountsInWholeCells) {
    // Widths are lengths less one, so these ranges hold the cells 0 to 2 and 2 to 3. A height of 0
    // is one row.
    EXPECT_TRUE(RoomDiyTools::RectOverlaps(Rect{0, 0, 2, 0}, Rect{2, 0, 1, 0})) << "they share the cell 2";
    EXPECT_FALSE(RoomDiyTools::RectOverlaps(Rect{0, 0, 2, 0}, Rect{3, 0, 1, 0}));
    EXPECT_TRUE(RoomDiyTools::RectOverlaps(Rect{3, 3, 0, 0}, 0, 3, 3, 9));
    EXPECT_EQ(RoomDiyTools::GetRotatedPoint(SVector2(1, 0), {}, 90), SVector2(0, 1));
    EXPECT_EQ(RoomDiyTools::GetRotatedPoint(SVector2(1, 0), {}, -90), SVector2(0, -1));
}

TEST(AStarPathFindingTest, FindsItsWay) {
    struct Case {
        const char* name;
        Points blocked;
        Vec2 from, to;
        Points path;
    };

    // In "round a corner" both first steps cost 10 + 30 = 40. Neighbours are gathered column by
    // column, so (1, 2) is found before (2, 1) and wins the tie. In "walled in" the wall leaves
    // only edge nodes free, which can't be entered.
    const Case cases[] = {
        {"straight", {}, {1, 1}, {4, 4}, {{2, 2}, {3, 3}, {4, 4}}},
        {"diagonal first", {}, {1, 1}, {4, 2}, {{2, 2}, {3, 2}, {4, 2}}},
        {"round a corner", {{2, 2}}, {1, 1}, {3, 3}, {{1, 2}, {1, 3}, {2, 3}, {3, 3}}},
        {"not across a corner", {{2, 1}}, {1, 1}, {2, 2}, {{1, 2}, {2, 2}}},
        {"to itself", {}, {2, 2}, {2, 2}, {}},
        {"to the edge", {}, {2, 2}, {5, 2}, {}},
        {"from the edge", {}, {0, 2}, {2, 2}, {{1, 2}, {2, 2}}},
        {"from outside", {}, {6, 1}, {1, 1}, {}},
        {"walled in", {{3, 1}, {3, 2}, {3, 3}, {3, 4}}, {1, 3}, {4, 3}, {}},
    };
    for (const Case& c : cases) {
        AStarPathFinding finder(6, 6);
        for (const Vec2 node : c.blocked)
            finder.SetNodeWalkState(static_cast<int>(node.x), static_cast<int>(node.y), EAStarPathState::NoWalkable);
        const auto x = [](Vec2 v) { return static_cast<int>(v.x); };
        const auto y = [](Vec2 v) { return static_cast<int>(v.y); };
        Points path;
        EXPECT_EQ(finder.FindPath(x(c.from), y(c.from), x(c.to), y(c.to), path), c.path) << c.name;
        // Searches again on the used finder, so it also shows that a search clears what the last
        // one left.
        EXPECT_EQ(finder.IsReachable(x(c.from), y(c.from), x(c.to), y(c.to)), !c.path.empty()) << c.name;
    }
}

TEST(AStarPathFindingTest, MarksTheCornersOfCells) {
    AStarPathFinding finder(6, 6);
    finder.UpdateNodeWalkState(1, 1, 2, 1, EAStarPathState::NoWalkable);
    Points nodes;
    finder.GetNodesByState(EAStarPathState::NoWalkable, nodes);
    // Cells 1 to 2 by 1 to 1 have their corners at nodes 1 to 3 by 1 to 2.
    EXPECT_EQ(nodes, (Points{{1, 1}, {1, 2}, {2, 1}, {2, 2}, {3, 1}, {3, 2}}));
    finder.GetNodesByExcludeState(EAStarPathState::NoWalkable, nodes);
    EXPECT_EQ(nodes.size(), 4 * 4 - 6u) << "the edge is left out";

    // The start is raised to 0 and the ends are lowered to 5; adding 1 to the ends first would
    // come closer to overflowing an int.
    finder.UpdateNodeWalkState(-5, 4, 2'000'000'000, 2'000'000'000, EAStarPathState::Other);
    finder.SetNodeWalkState(6, 0, EAStarPathState::Other);
    Testing::ExpectError("[a star]\tSetGridWalkable failed. the params out of range.");
}
} // namespace
