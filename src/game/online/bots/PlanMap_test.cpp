/*
 * Checks the planner and its graph on small scenes of markers and cubes: which points are joined,
 * which route wins, what scripts see, how regions relate and in which order the heap gives its
 * entries. Plan builds the markers, hands them to BigWorldPoints and then initialises the planner,
 * so obstacles that should count must stand before it is called, or RefreshMap must follow.
 */
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "game/online/bigmap/BigWorldPoints.h"
#include "game/online/bots/PlanMap.h"
#include "game/utils/Layers.h"
#include "testing/GameTest.h"

namespace Game {
namespace {
using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

class PlanMapTest : public Testing::GameTest {
  protected:
    // The places get the ids 0, 1, 2 …
    void Plan(std::initializer_list<Vec3> places) {
        const auto group = Scene::New("Paths");
        for (const Vec3 place : places) Scene::New("Point", group)->SetPosition(place);

        const auto world = Scene::New("World");
        // Inactive while the component is added, so that its points are set by the time it becomes
        // active.
        world->SetActive(false);
        world->Add<BigWorldPoints>()->PathFindPoints = group;
        world->SetActive(true);
        map.Init();
    }

    static Ref<SceneObject> AddCube(Vec3 position, int layer) {
        const auto cube = Scene::New("Cube");
        cube->SetPosition(position);
        cube->SetLayer(layer);
        cube->Add<BoxCollider>();
        return cube;
    }

    PlanMap map;
};

TEST_F(PlanMapTest, JoinsPointsInRangeAndInSight) {
    // Stands between points 0 and 3. Point 1 lies exactly at the range of 20 and is joined, point
    // 2 lies just beyond it.
    const auto wall = AddCube({0, 0, 5}, Game::Layers::Road);
    Plan({{0, 0, 0}, {20, 0, 0}, {-20.01f, 0, 0}, {0, 0, 10}});
    const auto edges = map.Maps();
    EXPECT_THAT(edges->at(0u), ElementsAre(1));
    EXPECT_THAT(edges->at(2u), IsEmpty());

    wall->SetActive(false);
    map.RefreshMap();
    // The ids are unchanged, so the pointer taken before the refresh shows the new edges.
    EXPECT_THAT(edges->at(0u), ElementsAre(1, 3)) << "the same table, refilled and not doubled";
}

TEST_F(PlanMapTest, PrefersShortStepsAndSnapsToPointsInSight) {
    EXPECT_THAT(map.FindPath({}, {1, 0, 0}), IsEmpty()) << "before Init";
    // Hides point 0 from (0, 0, -2), the start of a later search.
    AddCube({0, 0, -1}, Game::Layers::Default);
    // Points 0 and 3 are 24 apart and not joined, while 1 to 3 and 3 to 4 are 18 each. Point 5 is
    // 58 from its nearest neighbour and stays alone.
    Plan({{0, 0, 0}, {6, 0, 0}, {3, 0, 1}, {24, 0, 0}, {42, 0, 0}, {100, 0, 0}});

    EXPECT_THAT(map.FindPath({0, 0, 0}, {6, 0, 0}), ElementsAre(0, 2, 1)) << "10 + 10 is less than 36";
    EXPECT_THAT(map.FindPath({6, 0, 0}, {42, 0, 0}), ElementsAre(1, 3, 4));
    EXPECT_THAT(map.FindPath({33, 0, 0}, {42, 0, 0}), ElementsAre(3, 4)) << "of two equally near points the first";
    EXPECT_THAT(map.FindPath({0, 0, -2}, {6, 0, 0}), testing::Not(testing::Contains(0)))
        << "point 0 is behind the cube";
    EXPECT_THAT(map.FindPath({6, 0, 0}, {7, 0, 0}), IsEmpty()) << "the same point";
    EXPECT_THAT(map.FindPath({6, 0, 0}, {100, 0, 0}), IsEmpty()) << "out of reach";

    // The old entry shows that the result is replaced and not appended to.
    std::vector<Vec3> places{{9, 9, 9}};
    map.FindPosPath({24, 0, 0}, {42, 0, 0}, places);
    EXPECT_THAT(places, ElementsAre(Vec3{24, 0, 0}, Vec3{42, 0, 0}));
    EXPECT_FALSE(map.GetPointPosById(6));
}

TEST_F(PlanMapTest, AnswersScripts) {
    Plan({{0, 0, 0}, {6, 0, 0}, {3, 0, 1}});
    // Scripts get the planner that the bots share, so Init has to load this scene's points into
    // it.
    RunLua("plan, from, to = Game.ECBotController.plan, Engine.Vec3(0, 0, 0), Engine.Vec3(6, 0, 0); plan:Init()");
    RunLua("places = Engine.NavigationPath().corners; plan:FindPosPath(from, to, places)");
    // Indices count from 0: the route is 0, 2, 1, so places[1] is point 2, with z = 1.
    for (const char* claim : {
             "#plan:FindPath(from, to) == 3 and #plan:FindPath(from, from) == 0",
             "#places == 3 and places[1].z == 1",
             "plan:GetPointPosById(1).x == 6 and plan:GetPointPosById(3) == nil",
             "Game.PointsHandler.SensorDistance == 20",
         })
        EXPECT_TRUE(Eval<bool>(claim)) << claim;
}

TEST_F(PlanMapTest, RegionsWithoutCornersAllMeetAtTheOrigin) {
    const auto root = Scene::New("Map");
    // Inactive objects count too, so root and part make two regions.
    Scene::New("Part", root)->SetActive(false);
    Plan({{0, 5, 0}, {1, 0, 0}});

    // Height is ignored, so point 0 lies in both regions and the later one wins. Point 1 lies in
    // neither and keeps 0.
    EXPECT_EQ(map.Points().at(0u).regionID, 1u);
    EXPECT_EQ(map.Points().at(1u).regionID, 0u);
    EXPECT_THAT(PointsHandler::GetNeighbors(PointsHandler::GetAllRegions(root)).at(0u), ElementsAre(1));
}

TEST(Heap, GivesTheCheapestFirstButOfOnePointTheNewest) {
    Heap<PointK> heap;
    for (const PointK entry : {PointK{5, 1, 0}, {9, 1, 1}}) heap.Add(entry);
    EXPECT_EQ(heap.GetMin()->k, 9);

    // The entry with cost 5 is still in the heap from above and comes out between 3 and 7.
    for (const PointK entry : {PointK{7, 2, 2}, {1, 3, 3}, {8, 4, 4}, {3, 5, 5}}) heap.Add(entry);
    std::vector<float> costs;
    while (const auto entry = heap.GetMin()) costs.push_back(entry->k);
    EXPECT_THAT(costs, ElementsAre(1, 3, 5, 7, 8));
}
} // namespace
} // namespace Game
