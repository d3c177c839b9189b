/*
 * Steps the physics with small scenes and compares where bodies end up with values that follow
 * from gravity, sizes and masses. Loot and Floor build the usual pieces: a box that can fall and a
 * ground whose top is at height 0. The last test repeats a whole scene and demands exactly equal
 * results, while the others allow a tolerance wherever bodies fall or rest.
 */
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "testing/TestMesh.h"
#include <gtest/gtest.h>

using namespace Engine;

static Ref<Body> Loot(Vec3 position) {
    auto object = Scene::New("box");
    object->SetPosition(position);
    object->Add<BoxCollider>()->SetSize({0.4f, 0.4f, 0.4f});
    return object->Add<Body>();
}

static Ref<SceneObject> Floor() {
    auto floor = Scene::New("floor");
    floor->SetPosition({0, -0.5f, 0});
    floor->Add<BoxCollider>()->SetSize({50, 1, 50});
    return floor;
}

TEST(Bodies, AreThrownAndComeToRest) {
    auto floor = Floor();
    auto box = Loot({0, 1, 0});
    box->SetVelocity({1, 6, 0});
    float top = 0;
    for (int i = 0; i < 100; ++i) {
        Physics::Step();
        top = std::max(top, box->Object()->Position().y);
    }
    // Thrown up at 6 from height 1, it rises by v² / 2g = 36 / 19.62, to about 2.83.
    EXPECT_NEAR(top, 1 + 36 / (2 * 9.81f), 0.2f);
    EXPECT_GT(box->Object()->Position().x, 1);
    // Half of the box's 0.4 above the floor's top.
    EXPECT_NEAR(box->Object()->Position().y, 0.2f, 0.05f);
    EXPECT_LT(box->Velocity().Length(), 0.1f);
    Scene::DestroyNow(floor);
    for (int i = 0; i < 20; ++i) Physics::Step();
    EXPECT_LT(box->Object()->Position().y, -2); // nothing holds it any more
    box->Object()->SetPosition({0, 100, 0});
    Physics::Step();
    EXPECT_GT(box->Object()->Position().y, 98);
}

TEST(Bodies, AreMadeOfTheCollidersBelowThem) {
    auto ground = Scene::New("ground");
    Ref<TestMesh> mesh = new TestMesh;
    mesh->Floor(0);
    ground->Add<MeshCollider>()->SetMesh(mesh);
    auto body = Scene::New("chest")->Add<Body>();
    body->Object()->SetPosition({0, 3, 0});
    auto foot = Scene::New("foot", body->Object());
    foot->SetLocalPosition({0, -1, 0});
    foot->Add<BoxCollider>();
    // The foot is at 3 - 1 = 2, the height of the ray; its collider belongs to the body of the
    // parent.
    EXPECT_EQ(Physics::Ray({-5, 2, 0}, {1, 0, 0}).collider->InBody(), body);
    for (int i = 0; i < 60; ++i) Physics::Step();
    // The foot rests with its centre at 0.5, and the body is 1 above that.
    EXPECT_NEAR(body->Object()->Position().y, 1.5f, 0.06f);
    foot->Get<BoxCollider>()->SetSize({1, 2, 1});
    for (int i = 0; i < 60; ++i) Physics::Step();
    // Now 2 high, the foot has its centre at 1. The body must notice the new size without
    // ResetMass being called here.
    EXPECT_NEAR(body->Object()->Position().y, 2, 0.06f);
    // Ends only the component. The foot stays in the scene without a body, so the next step must
    // not move it.
    Scene::DestroyNow(body);
    Scene::FreeDestroyed();
    Vec3 place = foot->Position();
    Physics::Step();
    EXPECT_EQ(foot->Position(), place);
}

TEST(Bodies, FlyFromAnExplosion) {
    auto box = Loot({1, 2, 3});
    box->SetMass(2);
    box->Explode(10, {1, 2, 3}, 5);
    // At distance 0 there is no direction, so it goes up with full strength: 10 / mass 2 = 5.
    EXPECT_EQ(box->Velocity(), (Vec3{0, 5, 0}));
    box->SetVelocity({});
    box->Explode(10, {-1, 2, 3}, 4);
    // Distance 2 of radius 4 halves the strength: 5 / mass 2 = 2.5, away from the point. At
    // distance 10, below, nothing is added.
    EXPECT_EQ(box->Velocity(), (Vec3{2.5f, 0, 0}));
    box->Explode(10, {-9, 2, 3}, 4);
    EXPECT_EQ(box->Velocity(), (Vec3{2.5f, 0, 0}));
}

TEST(Bodies, FlatOnesStandOrFall) {
    auto object = Scene::New("image");
    object->Add<FlatCollider>();
    auto body = object->Add<FlatBody>();
    body->SetFixed(true);
    for (int i = 0; i < 10; ++i) Physics::Step();
    EXPECT_EQ(object->Position(), Vec3{});
    body->SetFixed(false);
    body->SetGravity(0);
    for (int i = 0; i < 10; ++i) Physics::Step();
    EXPECT_EQ(object->Position(), Vec3{});
    body->SetGravity(2);
    for (int i = 0; i < 10; ++i) Physics::Step();
    // About half a second of falling at twice the usual gravity: 0.5 * 19.62 * 0.25 = 2.45.
    EXPECT_NEAR(object->Position().y, -2.5f, 0.2f);
}

// Boxes that tumble over each other, each time at other addresses.
TEST(Bodies, MoveTheSameInEveryRun) {
    auto run = [](int waste) {
        std::vector<std::unique_ptr<char[]>> between;
        auto floor = Floor();
        std::vector<Ref<Body>> boxes;
        for (int i = 0; i < 25; ++i) {
            // The boxes are 0.4 high and start 0.45 apart, so none overlap at first; the uneven
            // offsets make the pile topple.
            boxes.push_back(Loot({0.13f * float(i % 5), 0.5f + 0.45f * float(i), 0.07f * float(i % 3)}));
            // Blocks of 64 to 1168 bytes, kept until the run ends, shift the addresses of what is
            // allocated after them.
            for (int k = 0; k < waste; ++k)
                between.push_back(std::make_unique<char[]>(std::size_t(64 + 16 * (i * k % 70))));
        }
        for (int i = 0; i < 80; ++i) Physics::Step();
        std::vector<Vec3> places;
        for (auto& box : boxes) {
            places.push_back(box->Object()->Position());
            Scene::DestroyNow(box->Object());
        }
        // The next run must start without anything left from this one.
        Scene::DestroyNow(floor);
        Scene::FreeDestroyed();
        return places;
    };
    auto first = run(0);
    // Compares floats exactly: even a different order of contacts could show up here.
    EXPECT_TRUE(first == run(7));
    EXPECT_TRUE(first == run(30));
}
