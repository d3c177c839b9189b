/*
 * Tests navigation from single questions up to whole crowds, mostly in one small hall whose
 * measures give the expected numbers. The fixture places the hall for each of its tests, and those
 * that need other ground remove it first. Agents, obstacles and links live in the scene and take
 * effect as frames are stepped, so many tests change something, step and then ask. The last tests
 * use no fixture: they check how mistakes in a description are handled and whether surfaces find
 * meshes as assets.
 */
#include "engine/Error.h"
#include "engine/bundle/Bundle.h"
#include "engine/io/File.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"
#include "engine/render/ReadyMade.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
// A hall of 20 by 20 metres with a wall across it that leaves a door at each end, an island, and a cafe behind the
// wall.
constexpr std::string_view Hall = R"({
  "settings": {"radius": 0.4},
  "areas": {"Garden": 12},
  "boxes": [
    {"center": [0, -0.5, -5], "size": [20, 1, 10]},
    {"center": [0, -0.5, 5], "size": [20, 1, 10], "area": "Cafe"},
    {"center": [0, 1, 0], "size": [16, 2, 1], "area": "Blocked"},
    {"center": [30, -0.5, 0], "size": [8, 1, 8], "area": "Garden"}
  ]
})";
// Masks have one bit for each area number: Cafe is area 7 and Garden is area 12, as the hall's
// description says. Ground is area 0, which boxes get that name no area.
constexpr std::uint32_t Ground = 1, Cafe = 1 << 7, Garden = 1 << 12;

void ExpectNear(Vec3 a, Vec3 b, float within = 0.05f) {
    EXPECT_LE(Distance(a, b), within) << a.x << " " << a.y << " " << a.z << " instead of " << b.x << " " << b.y << " "
                                      << b.z;
}

struct NavigationTest : testing::Test {
    Ref<NavigationMesh> mesh = NavigationMesh::Read(Hall, "hall.json");
    PlacedMesh placed = Navigation::AddMesh(mesh);

    Ref<NavigationAgent> Agent(Vec3 at) {
        auto object = Scene::New("walker");
        object->SetPosition(at);
        return object->Add<NavigationAgent>();
    }

    // Steps in frames of 0.05 seconds, so Run(2) is about 40 frames.
    static void Run(float seconds) { Testing::StepSeconds(seconds, 0.05); }

    static float Length(const NavigationPath& path) {
        float length = 0;
        for (std::size_t i = 1; i < path.corners.size(); ++i) length += Distance(path.corners[i - 1], path.corners[i]);
        return length;
    }
};

TEST_F(NavigationTest, AnswersQuestions) {
    auto below = Navigation::Nearest({3, 1, -3}, 2);
    ExpectNear(below.point, {3, 0, -3}, 0.01f);
    EXPECT_EQ(below.area, Ground);
    // The point hangs 1 metre above the floor: a reach of 2 finds the ground, 0.9 doesn't.
    EXPECT_FALSE(Navigation::Nearest({3, 1, -3}, 0.9f));
    EXPECT_EQ(Navigation::Nearest({3, 0, 5}, 1).area, Cafe);
    // The nearest Ground is at z 0, 5 metres away, so with the Cafe masked out nothing is within
    // reach.
    EXPECT_FALSE(Navigation::Nearest({3, 0, 5}, 1, Ground));
    EXPECT_FALSE(Navigation::Nearest({0, 2, 0}, 0.5f)) << "nobody walks on or inside the wall";
    EXPECT_FALSE(Navigation::Nearest({0, 0.5f, 0}, 0.4f));

    // The floor ends at x 10 and agents have a radius of 0.4, so the mesh ends at 9.6. The second
    // point lies outside and must find the same edge.
    ExpectNear(Navigation::NearestEdge({8, 0, -5}).point, {9.6f, 0, -5}, 0.25f);
    ExpectNear(Navigation::NearestEdge({12, 0, -5}).point, {9.6f, 0, -5}, 0.25f);

    auto free = Navigation::Straight({-5, 0, -5}, {5, 0, -3});
    EXPECT_FALSE(free.blocked);
    ExpectNear(free.end, {5, 0, -3});
    auto blocked = Navigation::Straight({2, 0, -5}, {2, 0, 5});
    EXPECT_TRUE(blocked.blocked);
    // The wall's near side is at z -0.5; less the radius of 0.4, the line stops at -0.9.
    ExpectNear(blocked.end, {2, 0, -0.9f}, 0.25f);

    EXPECT_EQ(Navigation::AreaOf("Cafe"), 7);
    EXPECT_EQ(Navigation::AreaOf("Garden"), 12);
    EXPECT_EQ(Navigation::AreaOf("Moon"), -1);
    auto triangles = Navigation::Triangles();
    ASSERT_EQ(triangles.indices.size(), 3 * triangles.areas.size());
    float garden = 0;
    for (std::size_t i = 0; i < triangles.areas.size(); ++i) {
        auto corner = [&](std::size_t k) { return triangles.corners[std::size_t(triangles.indices[3 * i + k])]; };
        // The cross product is as long as twice the triangle's area, and on flat ground all of it
        // is in y. A positive y also shows that the corners run the right way round.
        float twice = Cross(corner(1) - corner(0), corner(2) - corner(0)).y;
        EXPECT_GT(twice, 0) << "it faces up";
        if (triangles.areas[i] == 12) garden += twice / 2;
    }
    // The island is 8 by 8 metres. Without 0.4 at each side, 7.2 by 7.2 is left, about 51.8, which
    // is within the 3 allowed around 49.
    EXPECT_NEAR(garden, 7 * 7, 3);
}

TEST_F(NavigationTest, AreasMeetAtTheirBorder) {
    // The wall reaches from x -8 to 8 and the floor to 10, so 9 is the middle of a door. The two
    // floor boxes meet at z 0, and points 0.3 to either side must already belong to different
    // areas.
    for (const float x : {-9.0f, 9.0f}) { // in the doors
        EXPECT_EQ(Navigation::Nearest({x, 0, -0.3f}, 0.1f).area, Ground);
        EXPECT_EQ(Navigation::Nearest({x, 0, 0.3f}, 0.1f).area, Cafe);
    }
}

TEST_F(NavigationTest, FindsPaths) {
    NavigationPath path;
    EXPECT_EQ(Navigation::FindPath({2, 0, -5}, {2, 0, 5}, ~0u, path), PathState::Complete);
    ExpectNear(path.corners.front(), {2, 0, -5});
    ExpectNear(path.corners.back(), {2, 0, 5});
    EXPECT_GE(path.corners.size(), 4u);
    // Round the wall's corners at about x 8.4, z -0.9 and 0.9, the way is 7.6 + 1.8 + 7.6 = 17. By
    // the other door it would be about 24.
    EXPECT_NEAR(Length(path), 17.2f, 0.5f) << "by the nearer door";

    EXPECT_EQ(Navigation::FindPath({2, 0, -5}, {2, 0, 5}, Ground, path), PathState::None) << "no such point";
    EXPECT_TRUE(path.corners.empty());
    // The island begins at x 26 and no link leads there, so the path ends at the hall's edge, at
    // 9.6.
    EXPECT_EQ(Navigation::FindPath({2, 0, -5}, {30, 0, 0}, ~0u, path), PathState::Partial);
    ExpectNear(path.corners.back(), {9.6f, 0, 0}, 1);
    // The middle of the wall is 0.9 metres from the nearest ground, too far for the end of a path.
    EXPECT_EQ(Navigation::FindPath({2, 0, -5}, {0, 0, 0}, ~0u, path), PathState::None) << "inside the wall";

    placed.Remove();
    // Removing a second time must do no harm.
    placed.Remove();
    EXPECT_FALSE(placed);
    EXPECT_EQ(Navigation::FindPath({2, 0, -5}, {2, 0, 5}, ~0u, path), PathState::None);
}

TEST_F(NavigationTest, MasksOfAllAreasWorkTogether) {
    for (std::uint32_t more = 0; more < 40; ++more) {
        // Adds bits from area 13 upwards, which the hall doesn't have, so no answer may change
        // with them. The point is in the Cafe and must be found with its bit and not with
        // Garden's, whatever else is in the mask.
        std::uint32_t mask = more << 13;
        EXPECT_FALSE(Navigation::Nearest({3, 0, 5}, 1, mask | Garden));
        EXPECT_TRUE(Navigation::Nearest({3, 0, 5}, 1, mask | Cafe));
    }
}

TEST_F(NavigationTest, MeshesAreSavedAndPlacedAnywhere) {
    Ref<NavigationMesh> loaded = NavigationMesh::Load(mesh->Save());
    EXPECT_EQ(loaded->Save(), mesh->Save());
    Bytes cut = mesh->Save();
    // Data that end too early must give an error, not half a mesh.
    cut.resize(cut.size() - 10);
    EXPECT_THROW(NavigationMesh::Load(cut), Error);
    placed.Remove();
    // The mesh stays placed although the returned handle is dropped.
    Navigation::AddMesh(loaded, {100, 5, 0}, Rotation::FromAngles(0, 90, 0));
    auto point = Navigation::Nearest({105, 6, 3}, 2);
    ExpectNear(point.point, {105, 5, 3}, 0.02f);
    // The point is 5 along x and 3 along z from the mesh's place. Turned back by 90 degrees, its 5
    // lies along the hall's z, which is in the Cafe. A turn the wrong way would end up at z -5 on
    // Ground.
    EXPECT_EQ(point.area, Cafe);
}

TEST_F(NavigationTest, AgentWalksRoundTheWall) {
    auto agent = Agent({2, 0.1f, -5});
    EXPECT_EQ(agent->Path(), PathState::None);
    EXPECT_TRUE(agent->SetDestination({2, 1, 5}));
    EXPECT_EQ(agent->Path(), PathState::Complete);
    // The height of 1 asked for is brought down to the mesh.
    ExpectNear(agent->Destination(), {2, 0, 5});
    EXPECT_EQ(agent->AreaAhead(1), Ground);
    EXPECT_EQ(agent->AreaAhead(100), Cafe);
    ExpectNear(agent->Corners().front(), agent->Object()->Position());
    Run(2);
    EXPECT_NEAR(agent->Velocity().Length(), 3.5f, 0.01f);
    EXPECT_GT(Dot(agent->Object()->Forward(), agent->Velocity().Normalized()), 0.99f);
    agent->SetSpeed(1);
    Run(0.05f);
    EXPECT_NEAR(agent->Velocity().Length(), 1, 0.01f) << "a new speed counts at once";
    agent->SetSpeed(3.5f);
    // About 17 metres at 3.5 metres a second take 5 seconds. With the 2 seconds before, 6 more
    // leave time to arrive and stop.
    Run(6);
    ExpectNear(agent->Object()->Position(), {2, 0, 5}, 0.01f);
    EXPECT_EQ(agent->Velocity(), Vec3());
    agent->ClearPath();
    ExpectNear(agent->Destination(), {2, 0, 5});
}

TEST_F(NavigationTest, AgentLeavesAStoppedObjectAlone) {
    auto agent = Agent({-5, 0, -5});
    agent->SetDestination({5, 0, -5});
    Run(0.5f);
    agent->SetStopped(true);
    // A height of 3 is far off the mesh, so an agent that still wrote its position would show at
    // once. The comparison is exact for the same reason.
    Vec3 moved{0, 3, -8};
    agent->Object()->SetPosition(moved);
    Run(1);
    EXPECT_EQ(agent->Object()->Position(), moved);
    agent->Object()->SetPosition({0, 0, -8});
    agent->SetStoppingDistance(1);
    agent->SetStopped(false);
    Run(4);
    // It goes on from the new place to the old destination and halts at the stopping distance of
    // 1. The way is 5.8 metres, so 4 seconds are enough.
    EXPECT_NEAR(Distance(agent->Object()->Position(), {5, 0, -5}), 1, 0.05f);

    agent->SetDestination(agent->Object()->Position());
    agent->SetEnabled(false);
    EXPECT_FALSE(agent->SetDestination({0, 0, -5}));
    EXPECT_FALSE(agent->IsOnMesh());
    EXPECT_EQ(agent->Path(), PathState::None);
}

TEST_F(NavigationTest, AgentKeepsStandingOnItsOwnPosition) {
    // This is 0.9 metres beside the mesh and 0.3 above it. Being sent to where it already stands
    // must not draw the agent onto the mesh, not even by a little in each frame.
    auto agent = Agent({10.5f, 0.3f, -5});
    for (int i = 0; i < 10; ++i) {
        EXPECT_TRUE(agent->SetDestination(agent->Object()->Position()));
        App::Step(0.05);
        EXPECT_EQ(agent->Object()->Position(), (Vec3{10.5f, 0.3f, -5}));
    }
}

TEST_F(NavigationTest, AgentBesideTheMeshComesBack) {
    // 1.4 metres beside the edge at 9.6 still counts as on the mesh, whereas x 15 further down,
    // 5.4 metres away, doesn't.
    auto agent = Agent({11, 0, -5});
    EXPECT_TRUE(agent->IsOnMesh());
    EXPECT_TRUE(agent->SetDestination({5, 0, -5}));
    App::Step(0.05);
    // One frame at 3.5 metres a second is 0.175 metres, so x must still be well above 10.5.
    EXPECT_GT(agent->Object()->Position().x, 10.5f) << "without a jump";
    Run(4);
    ExpectNear(agent->Object()->Position(), {5, 0, -5}, 0.01f);
    agent->Object()->SetPosition({15, 0, -5});
    EXPECT_FALSE(agent->IsOnMesh());
    EXPECT_FALSE(agent->SetDestination({5, 0, -5}));
}

TEST_F(NavigationTest, CarvingObstaclesCutTheMeshFromTheNextFrameOn) {
    auto door = Scene::New("door");
    door->SetPosition({9, 0, 0});
    auto obstacle = door->Add<NavigationObstacle>();
    // Around x 9 this covers 7.75 to 10.25 and so closes the whole door from 8 to 10.
    obstacle->size = {2.5f, 2, 1};
    obstacle->carving = true;
    NavigationPath path;
    auto length = [&] {
        Navigation::FindPath({8, 0, -5}, {8, 0, 5}, ~0u, path);
        return Length(path);
    };
    // Measured before the first step, while the obstacle is enabled but hasn't cut yet. The way is
    // about 10 metres; by the other door it is about 25 more.
    float open = length();
    App::Step(0.05);
    EXPECT_GT(length(), open + 10);

    auto walker = Agent({8, 0, -5});
    walker->SetDestination({8, 0, 5});
    Run(0.5f);
    EXPECT_LT(walker->Object()->Position().x, 7.5f) << "towards the other door";
    obstacle->SetEnabled(false);
    // Disabling also counts only from the next frame on, so the path still leads round.
    EXPECT_GT(length(), open + 10);
    App::Step(0.05);
    // Compared exactly: once the cut is gone, the mesh must be just as it was before.
    EXPECT_EQ(length(), open);

    obstacle->SetEnabled(true);
    // Without a limit on its size, such a box would have more cells than can be counted. It is cut
    // down to 100000 metres, which still covers the hall.
    door->SetLocalScale(Vec3::One * 1e30f);
    App::Step(0.05);
    EXPECT_FALSE(Navigation::Nearest({-8, 0, -5}, 1)) << "it covers everything";
}

TEST_F(NavigationTest, ObstaclesBlockOthersOnly) {
    auto agent = Agent({-5, 0, -5});
    // The agent carries an obstacle itself, which must not hold it up.
    agent->Object()->Add<NavigationObstacle>();
    auto box = Scene::New("box");
    box->SetPosition({0, 0, -5});
    // This one doesn't carve, so the path runs straight through it and the agent has to swerve as
    // it walks.
    box->Add<NavigationObstacle>()->size = {2, 2, 2};
    agent->SetDestination({5, 0, -5});
    for (int i = 0; i < 160; ++i) {
        App::Step(0.05);
        Vec3 at = agent->Object()->Position();
        // The box reaches 1 metre from its middle and the agent has to keep its own radius off
        // that. At each step it must be more than 1.4 away along x or z.
        EXPECT_TRUE(std::abs(at.x) > 1.4f || std::abs(at.z + 5) > 1.4f) << at.x << " " << at.z;
    }
    ExpectNear(agent->Object()->Position(), {5, 0, -5}, 0.01f);

    // The middle of the box can't be reached. Coming from x 5, the agent has to end up pressed
    // against the near side, at 1.5.
    agent->SetDestination(box->Position());
    Run(5);
    ExpectNear(agent->Object()->Position(), {1.5f, 0, -5}, 0.1f);
}

TEST_F(NavigationTest, MovingObstaclesCutWhereTheyRest) {
    auto box = Scene::New("box");
    auto obstacle = box->Add<NavigationObstacle>();
    obstacle->carving = true;
    auto isFree = [&](float x) { return bool(Navigation::Nearest({x, 0, -5}, 0.3f)); };
    auto moveTo = [&](float x) {
        box->SetPosition({x, 0, -5});
        App::Step(0.05);
    };
    // A single move from where it was enabled counts as put there, so it cuts in the same frame.
    moveTo(0);
    EXPECT_FALSE(isFree(0)) << "put there";
    // Now it moves in frame after frame, so it cuts nowhere: the old place is free again and the
    // new one still is.
    for (float x : {1, 2, 3}) moveTo(x);
    EXPECT_TRUE(isFree(0) && isFree(3));
    // The first frame without a move brings the cut back, where the box rests.
    App::Step(0.05);
    EXPECT_FALSE(isFree(3));
}

TEST_F(NavigationTest, LinksAreCrossed) {
    auto bridge = Scene::New("bridge");
    auto link = bridge->Add<NavigationLink>();
    link->from = {9, 0, -3}, link->to = {27, 0, 0};
    // First the agent crosses by itself, then the test carries it over and reports the end with
    // CompleteLink.
    for (bool byItself : {true, false}) {
        auto agent = Agent({5, 0, -3});
        agent->crossesLinks = byItself;
        // The link counts only from the next frame on; without this step there would be no way to
        // the island yet.
        App::Step(0.05);
        ASSERT_TRUE(agent->SetDestination({30, 0, 2}));
        ASSERT_EQ(agent->Path(), PathState::Complete);
        // The link begins 4 metres away, a little over a second at 3.5 metres a second, so after 2
        // seconds the agent is on it.
        Run(2);
        EXPECT_TRUE(agent->IsOnLink());
        ExpectNear(agent->LinkEnd(), {27, 0, 0}, 0.1f);
        if (!byItself) {
            ExpectNear(agent->Object()->Position(), {9, 0, -3}, 0.1f);
            // Stopped, so that the agent leaves the position to the test while it is moved by
            // hand, even high above the ground.
            agent->SetStopped(true);
            agent->Object()->SetPosition({20, 4, 0});
            Run(1);
            EXPECT_EQ(agent->Object()->Position(), (Vec3{20, 4, 0}));
            agent->CompleteLink();
            agent->SetStopped(false);
        }
        Run(8);
        ExpectNear(agent->Object()->Position(), {30, 0, 2}, 0.01f);
        Scene::DestroyNow(agent->Object());
    }
}

TEST_F(NavigationTest, SurfacesAreMadeFromColliders) {
    placed.Remove();
    auto room = Scene::New("room");
    auto add = [&](Vec3 center, Vec3 size) {
        auto object = Scene::New("part", room);
        object->SetPosition(center);
        object->Add<BoxCollider>()->SetSize(size);
        return object;
    };
    add({0, -0.5f, 0}, {10, 1, 10});
    add({0, 1, 0}, {1, 2, 6})->Add<NavigationArea>()->area = "Blocked";
    // The surface builds its mesh as soon as it is added, so the colliders have to be there
    // before.
    room->Add<NavigationSurface>();
    NavigationPath path;
    EXPECT_EQ(Navigation::FindPath({-2, 0, 0}, {2, 0, 0}, ~0u, path), PathState::Complete);
    // Straight through the blocked box it would be 4 metres. Round its end at z 3 it is at least
    // 3.35 + 1 + 3.35 = 7.7, even without the agent's radius.
    EXPECT_GT(Length(path), 7);
    room->SetActive(false);
    EXPECT_FALSE(Navigation::Nearest({-2, 0, 0}, 1));

    const auto hill = Scene::New("hill");
    // A mesh collider goes in as triangles instead of a box. At this scale the cube's top is a
    // floor of 10 by 10 metres at a height of 0.5. The room is inactive by now, so the answer must
    // come from the hill.
    hill->SetLocalScale({10, 1, 10});
    hill->Add<MeshCollider>()->SetMesh(MeshOf(ReadyMade::Cube));
    hill->Add<NavigationSurface>();
    ExpectNear(Navigation::Nearest({3, 0.5f, 3}, 1).point, {3, 0.5f, 3}, 0.1f);
}

TEST_F(NavigationTest, AgentOnAChildIsPutBack) {
    struct Squad : Component {
        Ref<SceneObject> nav;

        void LateFrame() override {
            // Moves the parent by what the child has walked and puts the child back onto it. If
            // the child is 0.1 ahead, the parent's move carries it to 0.2 and the reset brings it
            // back to 0.1, so in the world it stands where the agent left it.
            Vec3 step = nav->Position() - Object()->Position();
            Object()->SetPosition(Object()->Position() + step);
            nav->SetLocalPosition({});
        }
    };

    auto girl = Scene::New("girl");
    girl->SetPosition({2, 0, -5});
    auto nav = Scene::New("nav", girl);
    nav->SetLocalPosition({});
    girl->Add<Squad>()->nav = nav;
    auto agent = nav->Add<NavigationAgent>();
    agent->SetDestination({2, 0, 5});
    Run(8);
    ExpectNear(girl->Position(), {2, 0, 5}, 0.02f);
}

TEST_F(NavigationTest, AgentsClimbRamps) {
    placed.Remove();
    auto ramps = NavigationMesh::Read(R"({"boxes": [
        {"center": [0, -0.5, 0], "size": [20, 1, 8]},
        {"center": [0, 0, 0], "size": [8, 0.2, 4], "angles": [0, 0, 30]},
        {"center": [6.4, 1.05, 0], "size": [6, 2, 4]}]})",
                                      "ramp.json");
    Navigation::AddMesh(ramps);
    auto agent = Agent({-6, 0, 0});
    ASSERT_TRUE(agent->SetDestination({8, 2, 0}));
    EXPECT_EQ(agent->Path(), PathState::Complete);
    float highest = 0;
    for (int i = 0; i < 100; ++i) {
        App::Step(0.05);
        Vec3 at = agent->Object()->Position();
        // The slope of 30 degrees rises by tan 30 = 0.57735 a metre. Half the ramp's thickness,
        // 0.1, is 0.1 / cos 30 = 0.11547 when measured straight up.
        float slope = at.x * 0.57735f + 0.11547f; // the ramp's surface
        if (at.x > 0.5f && at.x < 3) EXPECT_NEAR(at.y, slope, 0.16f) << at.x;
        highest = std::max(highest, at.y);
    }
    // The platform's top is at 1.05 + 1 = 2.05, and nothing may lift the agent above it.
    EXPECT_NEAR(highest, 2.05f, 0.05f);
    ExpectNear(agent->Object()->Position(), {8, 2.05f, 0}, 0.03f);
}

TEST_F(NavigationTest, AgentsLeaveThoseWhoOverlapThem) {
    // With a gap of 0 all three stand on the same point, so there is no direction in which to
    // part; the others overlap to a lesser degree.
    for (const float gap : {0.0f, 0.3f, 0.7f}) {
        const auto behind = Agent({-gap, 0, -5}), agent = Agent({0, 0, -5}), ahead = Agent({gap, 0, -5});
        agent->SetDestination({5, 0, -5});
        Run(4);
        ExpectNear(agent->Object()->Position(), {5, 0, -5});
        for (const auto& one : {behind, agent, ahead}) Scene::DestroyNow(one->Object());
    }
}

TEST_F(NavigationTest, ACrowdRepeatsExactly) {
    auto run = [&] {
        std::vector<Ref<NavigationAgent>> agents;
        for (int i = 0; i < 40; ++i) {
            // Two groups of 20 start in rows on either side of the wall, at z -8 to -6 and 6 to 4,
            // and are sent to the other side, so they meet in the doors.
            agents.push_back(Agent({float(i % 8) * 1.2f - 4, 0, i < 20 ? -8.0f + float(i / 8) : 8.0f - float(i / 8)}));
            agents.back()->SetDestination({float(i % 8) - 4, 0, i < 20 ? 6.0f : -6.0f});
        }
        Run(5);
        std::vector<Vec3> places;
        for (auto& agent : agents) {
            places.push_back(agent->Object()->Position());
            Scene::DestroyNow(agent->Object());
        }
        return places;
    };
    auto first = run();
    // Compared bit by bit. The agents are made in the same order and destroyed after each run, so
    // the second run starts from the same state.
    EXPECT_EQ(run(), first);
}

TEST(NavigationMesh, MistakesEndTheirOwnEntryOnly) {
    Testing::ExpectError("bad.json");
    testing::internal::CaptureStderr();
    // The first box has a number for its center and the second an unknown area. Both are reported
    // and left out, and only the third remains.
    auto mesh = NavigationMesh::Read(R"({"boxes": [{"center": 5, "size": [1, 1, 1]},
        {"center": [0, 0, 0], "size": [5, 1, 5], "area": "Moon"}, {"center": [0, 0, 0], "size": [5, 1, 5]}]})",
                                     "bad.json");
    EXPECT_EQ(mesh->Source().blocks.size(), 1u);
    // Wrong settings concern the whole mesh, so here reading fails altogether, as it does below
    // for a floor too large for its cells.
    EXPECT_THROW(NavigationMesh::Read(R"({"settings": {"cell": 0}})", "bad.json"), Error);
    EXPECT_THROW(NavigationMesh::Read(R"({"boxes": [{"center": [0, 0, 0], "size": [90000, 1, 90000]}]})", "big.json"),
                 Error);
    testing::internal::GetCapturedStderr();
}

TEST(NavigationMesh, SurfacesNameThemAsAssets) {
    const std::string app = Path::DataFolder() + "/app";
    Folder::Create(app + "/Resources");
    File::Write(app + "/Resources/Hall.navigation", Hall);
    File::Write(app + "/Resources/Saved.navigation", NavigationMesh::Read(Hall, "hall.json")->Save());
    Path::SetFolders({.app = app});
    // The same hall once as a description and once as saved data; both must load under their names
    // without an ending.
    for (std::string name : {"Hall", "Saved"}) {
        auto surface = Scene::New("hall")->Add<NavigationSurface>();
        // Adding the surface enabled it at once, still without a mesh. It is switched off while
        // the mesh is set, because enabling is what places it.
        surface->Object()->SetActive(false);
        surface->mesh = Bundle::Find(name, TypeOf<NavigationMesh>()).As<NavigationMesh>();
        ASSERT_TRUE(surface->mesh);
        EXPECT_EQ(surface->mesh->Name(), name);
        surface->Object()->SetActive(true);
        EXPECT_EQ(Navigation::Nearest({0, 0, 5}, 1).area, Cafe);
        Scene::DestroyNow(surface->Object());
    }
}
} // namespace
