/*
 * Checks casts, overlaps and flat colliders against distances worked out by hand. Put makes an
 * object at a place with one collider of default measures: radius 0.5, height 2, boxes of size 1.
 * Where a test changes the scene, it asks again at once with no physics step between, since
 * queries must see the scene as it stands.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "testing/Log.h"
#include "testing/TestMesh.h"
#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;

namespace {
template <class T>
Ref<T> Put(Vec3 position, std::string_view name = "thing") {
    auto object = Scene::New(name);
    object->SetPosition(position);
    return object->Add<T>();
}
} // namespace

TEST(Casts, MeetEachKindOfCollider) {
    auto sphere = Put<SphereCollider>({0, 0, 10});
    auto capsule = Put<CapsuleCollider>({10, 0, 10});
    auto box = Put<BoxCollider>({20, 0, 10});
    box->Object()->SetAngles({0, 45, 0});
    auto lying = Put<CapsuleCollider>({30, 0, 10});
    lying->SetAxis(2);

    // For the sphere, 0.4 off centre: the root of 0.25 - 0.16 is 0.3, so the ray meets it at 9.7.
    // The upright capsule's round end has its centre at 0.5, so a height of 0.9 gives the same.
    // The turned box shows an edge at 10 - 0.7071, and 0.1 beside it the ray goes 0.1 further. The
    // lying capsule reaches 1 towards the ray. The last three pass just outside.
    struct {
        Vec3 from;
        Ref<Collider> hit;
        float distance;
        Vec3 normal;
    } cases[] = {{{0, 0, 0}, sphere, 9.5f, {0, 0, -1}},
                 {{0.4f, 0, 0}, sphere, 9.7f, {0.8f, 0, -0.6f}},
                 {{10, 0.4f, 0}, capsule, 9.5f, {0, 0, -1}},
                 {{10, 0.9f, 0}, capsule, 9.7f, {0, 0.8f, -0.6f}},
                 {{20.1f, 0, 0}, box, 9.392893f, {0.7071068f, 0, -0.7071068f}},
                 {{30, 0, 0}, lying, 9, {0, 0, -1}},
                 {{0.51f, 0, 0}, {}, 0, {}},
                 {{10, 1.01f, 0}, {}, 0, {}},
                 {{20.71f, 0, 0}, {}, 0, {}}};

    for (auto& [from, hit, distance, normal] : cases) {
        SCOPED_TRACE(testing::Message() << "from " << from.x << ", " << from.y);
        // The same path three times: with a tiny direction that must be made unit length, as a
        // line with an end, and from 3000 further back, where precision is easily lost.
        for (Hit got : {Physics::Ray(from, {0, 0, 1e-7f}), Physics::Line(from, from + Vec3{0, 0, 20}),
                        Physics::Ray(from + Vec3{0, 0, -3000}, {0, 0, 1})}) {
            if (got.distance > 3000) got.distance -= 3000;
            EXPECT_EQ(got.collider, hit);
            EXPECT_NEAR(got.distance, distance, 0.001f);
            EXPECT_LT(Distance(got.normal, normal), 0.01f);
        }
    }
    EXPECT_FALSE(Physics::Ray({0, 0, 0}, {0, 0, 1}, 9.4f));
    EXPECT_FALSE(Physics::Ray({0, 0, 0}, {}));
    EXPECT_FALSE(Physics::Ray({0, 0, 0}, {0, 0, -1}));
    EXPECT_TRUE(sphere->Ray({0, 0, 0}, {0, 0, 3}, 20));
    // A cast in the world would meet the capsule here; this asks the sphere alone.
    EXPECT_FALSE(sphere->Ray({10, 0, 0}, {0, 0, 3}, 20));
}

TEST(Casts, SweepRoundShapes) {
    auto wall = Put<BoxCollider>({0, 0, 5});
    Hit flat = Physics::Sphere({0, 0, 0}, 1, {0, 0, 2});
    EXPECT_EQ(flat.collider, wall);
    // The wall's front is at 4.5, less the radius of 1.
    EXPECT_NEAR(flat.distance, 3.5f, 0.001f);
    EXPECT_LT(Distance(flat.point, {0, 0, 4.5f}), 0.01f);
    Hit edge = Physics::Sphere({1.3f, 0, 0}, 1, {0, 0, 1}); // 0.8 beside the edge, so 0.6 before it
    EXPECT_NEAR(edge.distance, 3.9f, 0.001f);
    EXPECT_FALSE(Physics::Sphere({1.51f, 0, 0}, 1, {0, 0, 1}));
    // Both ends pass beside the wall, and only the part between them meets it, at 4.5 - 0.5.
    EXPECT_NEAR(Physics::Capsule({0, -3, 0}, {0, 3, 0}, 0.5f, {0, 0, 1}).distance, 4, 0.001f);
    EXPECT_FALSE(Physics::Capsule({0, 2, 0}, {0, 3, 0}, 0.5f, {0, 0, 1}));
}

TEST(Casts, StartingInside) {
    auto own = Put<CapsuleCollider>({});
    auto wall = Put<BoxCollider>({0, 0, 3});
    EXPECT_EQ(Physics::Ray({0, 0, 0}, {0, 0, 1}).collider, wall);
    EXPECT_EQ(Physics::Sphere({0, 0, 0}, 0.2f, {0, 0, 1}).collider, wall);
    std::vector<Hit> hits;
    // A ray leaves out the collider it starts in even when all hits are wanted, whereas the swept
    // sphere below reports it first, at distance 0.
    EXPECT_EQ(Physics::RayAll({0, 0, 0}, {0, 0, 1}, 9, hits), 1);
    ASSERT_EQ(Physics::SphereAll({0, 0, 0.1f}, 0.2f, {0, 0, 1}, 9, hits), 2);
    EXPECT_EQ(hits[0].collider, own);
    EXPECT_EQ(hits[0].distance, 0);
    EXPECT_EQ(hits[0].point, Vec3{});
    EXPECT_EQ(hits[1].collider, wall);
}

TEST(Casts, ComeNearestFirstAndABufferKeepsTheNearest) {
    std::vector<Ref<Collider>> boxes;
    // z is 8, 2, 6, 4 and 4, so the order by index is 1, 3, 4, 2, 0; the two at 4 tie and come in
    // the order they were made.
    for (int i : {4, 1, 3, 2, 2}) boxes.push_back(Put<BoxCollider>({0, 0, i * 2.0f}));
    auto order = [&](std::span<const Hit> hits) {
        std::vector<int> indexes;
        for (auto& hit : hits)
            indexes.push_back(static_cast<int>(std::ranges::find(boxes, hit.collider) - boxes.begin()));
        return indexes;
    };
    // A vector picks the list form, which must replace these nine empty hits; the span below picks
    // the buffer form, which keeps two.
    std::vector<Hit> all(9);
    EXPECT_EQ(Physics::RayAll({}, {0, 0, 1}, 100, all), 5);
    EXPECT_THAT(order(all), ElementsAre(1, 3, 4, 2, 0));
    Hit two[2];
    EXPECT_EQ(Physics::RayAll({}, {0, 0, 1}, 100, std::span<Hit>(two)), 2);
    EXPECT_THAT(order(two), ElementsAre(1, 3));
}

TEST(Casts, SeeTheSceneAsItStands) {
    Testing::ExpectError("not a finite number");
    auto box = Put<BoxCollider>({0, 0, 5});
    auto seen = [] { return static_cast<bool>(Physics::Ray({}, {0, 0, 1})); };
    EXPECT_TRUE(seen());
    auto object = box->Object();
    object->SetPosition({9, 0, 5});
    EXPECT_FALSE(seen());
    EXPECT_EQ(box->Bounds().center, (Vec3{9, 0, 5}));
    // Now 20 wide around x = 9, it spans -1 to 19 and is back in the ray's way.
    box->SetSize({20, 1, 1});
    EXPECT_TRUE(seen());
    object->SetLayer(2); // "Ignore Raycast"
    EXPECT_FALSE(seen());
    EXPECT_TRUE(Physics::Ray({}, {0, 0, 1}, 9, 1u << 2));
    object->SetLayer(0);
    box->SetEnabled(false);
    EXPECT_FALSE(seen());
    box->SetEnabled(true);
    EXPECT_TRUE(seen());
    box->SetTrigger(true);
    EXPECT_TRUE(seen());
    EXPECT_FALSE(Physics::Ray({}, {0, 0, 1}, 9, Physics::Usual, Triggers::Skip));
    auto parent = Scene::New("parent");
    object->SetParent(parent);
    EXPECT_TRUE(seen());
    parent->SetPosition({0, 50, 0});
    EXPECT_FALSE(seen());
    // The collider can't be met after this, but a finite position brings it back.
    parent->SetPosition({0, NAN, 0});
    EXPECT_FALSE(seen());
    parent->SetPosition({});
    EXPECT_TRUE(seen());
    Scene::DestroyNow(object);
    EXPECT_FALSE(seen());
}

TEST(Casts, MeetAMeshFromItsFrontAsItIsNow) {
    auto floor = Put<MeshCollider>({0, 1, 0});
    Ref<TestMesh> mesh = new TestMesh;
    floor->SetMesh(mesh);
    EXPECT_FALSE(Physics::Ray({1, 10, 2}, {0, -1, 0}));
    // Filled after it was assigned, as the mesh is read at the cast.
    mesh->Floor(0);
    Hit hit = Physics::Ray({1, 10, 2}, {0, -1, 0});
    EXPECT_EQ(hit.collider, floor);
    EXPECT_NEAR(hit.distance, 9, 0.001f);
    EXPECT_LT(Distance(hit.normal, Vec3::Up), 0.001f);
    EXPECT_FALSE(Physics::Ray({1, -10, 2}, {0, 1, 0}));
    EXPECT_NEAR(Physics::Sphere({1, 10, 2}, 0.5f, {0, -1, 0}).distance, 8.5f, 0.001f);
    EXPECT_FALSE(Physics::Sphere({1, -10, 2}, 0.5f, {0, 1, 0}));
    mesh->Floor(3);
    // The object at 1 and the floor at 3 add up to 4, which is 6 below the start. Scaled by 2
    // further down, it is at 1 + 2 * 3 = 7, which leaves 3.
    EXPECT_NEAR(Physics::Ray({1, 10, 2}, {0, -1, 0}).distance, 6, 0.001f);
    floor->Object()->SetLocalScale({1, 2, -1}); // mirrored, it still faces up
    EXPECT_NEAR(Physics::Ray({1, 10, 2}, {0, -1, 0}).distance, 3, 0.001f);
    mesh->triangles = {0, 1, 7};
    mesh->Floor(0);
    mesh->triangles = {0, 1, 7}; // no such corner
    floor->SetMesh(mesh);
    floor->Object()->SetLocalScale({1, 1, 1});
    EXPECT_FALSE(Physics::Ray({1, 10, 2}, {0, -1, 0}));
}

TEST(Colliders, AreCopiedWithTheirMeasures) {
    auto source = Put<CapsuleCollider>({0, 0, 5});
    source->SetRadius(2);
    source->SetCenter({0, 0, 1});
    source->SetTrigger(true);
    auto copy = Scene::Copy(source, {.position = Vec3{50, 0, 5}});
    EXPECT_TRUE(copy->IsTrigger());
    // The centre is at 5 + 1 and the radius is 2, so the ray meets it at 4. With height 2 this
    // capsule has no straight part.
    EXPECT_NEAR(Physics::Ray({50, 0, 0}, {0, 0, 1}).distance, 4, 0.001f);
}

TEST(Overlap, OfEveryPairOfKinds) {
    auto make = [](int kind, Vec3 at) -> Ref<Collider> { // each reaches 0.5 along x
        if (kind == 0) return Put<SphereCollider>(at);
        if (kind == 1) return Put<CapsuleCollider>(at);
        return Put<BoxCollider>(at);
    };
    for (int a = 0; a < 3; ++a)
        for (int b = 0; b < 3; ++b) {
            SCOPED_TRACE(testing::Message() << a << " and " << b);
            // Two halves of 0.5 touch up to a distance of 1, so 0.99 overlaps and 1.01 doesn't.
            auto first = make(a, {100, 0, 0}), second = make(b, {100.99f, 0, 0});
            EXPECT_TRUE(Physics::Overlap(first, second));
            second->Object()->SetPosition({101.01f, 0, 0});
            EXPECT_FALSE(Physics::Overlap(first, second));
            second->Object()->SetPosition({100, 0, 0});
            EXPECT_TRUE(Physics::Overlap(first, second));
            second->SetEnabled(false);
            EXPECT_FALSE(Physics::Overlap(first, second));
        }
}

TEST(FlatColliders, CoverPointsAndAreCast) {
    auto button = Put<FlatCollider>({100, 50, 7});
    auto other = Put<FlatCollider>({130, 50, -90});
    button->SetSize({20, 10});
    other->SetSize({20, 10});
    // The button spans 90 to 110 by 45 to 55.
    EXPECT_TRUE(button->Covers({109, 46}));
    EXPECT_FALSE(button->Covers({111, 46}));
    Hit hits[5];
    // A gap of 10 lies between the two, so distance 0 finds nothing and 15 finds the other one.
    // Later the right edge is at 122 after the move, and at 121 with scale 2.1; both pass the
    // other's left edge at 120.
    EXPECT_EQ(button->Cast({-1, 0}, 0, hits), 0);
    EXPECT_EQ(button->Cast({1, 0}, 15, hits), 1);
    button->Object()->SetPosition({112, 50, 7});
    EXPECT_EQ(button->Cast({-1, 0}, 0, hits), 1);
    EXPECT_EQ(hits[0].collider, other);
    button->Object()->SetPosition({100, 50, 7});
    button->Object()->SetLocalScale({2.1f, 1, 1});
    EXPECT_EQ(button->Cast({-1, 0}, 0, hits), 1);
    // The ray goes straight through the button's place, but Physics only asks the spatial world.
    EXPECT_FALSE(Physics::Ray({100, 50, -100}, {0, 0, 1})); // a world of their own
}
