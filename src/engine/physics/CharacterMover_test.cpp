/*
 * Moves an upright capsule through scenes made of blocks and checks where it stops and which sides
 * it reports as touched. The fixture gives each test a floor with its top at 0 and a girl just
 * above it; tests add walls, steps and slopes and mostly move her with Walk. Expected places
 * follow from the faces of the blocks and her radius of 0.3, with a tolerance that covers the
 * small gap a move keeps.
 */
#include "engine/physics/CharacterMover.h"
#include "engine/physics/Physics.h"
#include "engine/random/Random.h"
#include "engine/scene/Scene.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace Engine;

namespace {
struct CharacterMovers : testing::Test {
    static Ref<BoxCollider> Block(Vec3 center, Vec3 size, Vec3 angles = {}) {
        auto object = Scene::New("block");
        object->SetPosition(center);
        object->SetAngles(angles);
        auto box = object->Add<BoxCollider>();
        box->SetSize(size);
        return box;
    }

    static Ref<CharacterMover> Girl(Vec3 feet) {
        auto mover = Scene::New("girl")->Add<CharacterMover>();
        mover->SetRadius(0.3f);
        mover->SetHeight(1.6f);
        // Half the height, so that the object's position is at her feet.
        mover->SetCenter({0, 0.8f, 0});
        mover->Object()->SetPosition(feet);
        return mover;
    }

    // As units move: pressed down in every move.
    static Touched Walk(const Ref<CharacterMover>& mover, Vec3 way, int moves) {
        // Gathers the bits of all moves, so one touch of a wall on the way shows in the result.
        Touched all = Touched::Nothing;
        for (int i = 0; i < moves; ++i) all = all | mover->Move(way / float(moves) + Vec3{0, -0.5f, 0});
        return all;
    }

    Ref<BoxCollider> floor = Block({0, -0.5f, 0}, {100, 1, 100});
    Ref<CharacterMover> girl = Girl({0, 0.01f, 0});

    Vec3 Place() const { return girl->Object()->Position(); }
};
} // namespace

static std::string Shown(Vec3 v) {
    return std::to_string(v.x) + ", " + std::to_string(v.y) + ", " + std::to_string(v.z);
}

// Variadic because the preprocessor would otherwise split the coordinates at their commas.
#define EXPECT_PLACE(...) EXPECT_LT(Distance(Place(), Vec3{__VA_ARGS__}), 0.02f) << Shown(Place())

TEST_F(CharacterMovers, WalkOnTheGroundAndFall) {
    EXPECT_EQ(Walk(girl, {3, 0, 4}, 50), Touched::Bottom);
    EXPECT_PLACE(3, 0, 4);
    EXPECT_TRUE(girl->Grounded());
    girl->Object()->SetPosition({0, 5, 0});
    EXPECT_EQ(girl->Move({0, -1, 0}), Touched::Nothing);
    EXPECT_PLACE(0, 4, 0);
    EXPECT_FALSE(girl->Grounded());
    Block({0, 6.5f, 0}, {2, 1, 2});
    EXPECT_EQ(girl->Move({0, 3, 0}), Touched::Top);
    // The block's underside is at 6 and she is 1.6 high, so her feet stop at 4.4.
    EXPECT_PLACE(0, 4.4f, 0);
}

TEST_F(CharacterMovers, SlideAlongWalls) {
    Block({2, 1, 0}, {1, 4, 50});
    EXPECT_EQ(Walk(girl, {3, 0, 3}, 30), Touched::Side | Touched::Bottom);
    // The wall's face is at 2 - 0.5 = 1.5, less the radius 1.2. The motion along z is kept in
    // full.
    EXPECT_PLACE(1.2f, 0, 3);
    Block({0, 1, 5}, {50, 4, 1});
    Walk(girl, {3, 0, 3}, 30); // into the corner
    // The second wall's face is at 4.5, which stops her at 4.2.
    EXPECT_PLACE(1.2f, 0, 4.2f);
    Walk(girl, {-1, 0, 1}, 30);
    EXPECT_PLACE(0.2f, 0, 4.2f);
    girl->Move({50, 0, 0}); // one long move doesn't jump over the wall
    EXPECT_PLACE(1.2f, 0, 4.2f);
}

TEST_F(CharacterMovers, ClimbStepsUpToTheirOffset) {
    Block({5, 0.1f, 0}, {6, 0.3f, 10}); // its top is at 0.25
    // No Side here: a climb starts from the mover as it was before it slid against the step, so
    // that touch is dropped.
    EXPECT_EQ(Walk(girl, {4, 0, 0}, 80), Touched::Bottom);
    EXPECT_NEAR(Place().x, 4, 0.1f);
    EXPECT_NEAR(Place().y, 0.25f, 0.005f);
    Block({8, 0.3f, 0}, {4, 0.6f, 10}); // 0.35 higher
    EXPECT_TRUE(Walk(girl, {4, 0, 0}, 80) & Touched::Side);
    // This block begins at x = 6 and is higher than the default offset of 0.3, so she stops a
    // radius before it.
    EXPECT_PLACE(5.7f, 0.25f, 0);
    girl->SetStepOffset(0.4f);
    Walk(girl, {2, 0, 0}, 40);
    EXPECT_NEAR(Place().x, 7.7f, 0.1f);
    EXPECT_NEAR(Place().y, 0.6f, 0.005f);
}

TEST_F(CharacterMovers, WalkUpSlopesButNotUpSteepOnes) {
    // The centre is 5 * cos 30° and 5 * sin 30° from the origin, which puts the ramp's lower end
    // at her feet. Its normal has an upward part of 0.87, above the limit of 0.7.
    Block({4.33f, 2.5f, 0}, {10, 0.2f, 10}, {0, 0, 30});
    Walk(girl, {5, 0, 0}, 100);
    EXPECT_GT(Place().y, 1.8f);
    girl->Object()->SetPosition({0, 0.01f, 20});
    // At 65 degrees the upward part is only 0.42, so it counts as a wall. It stands at z = 20,
    // clear of the first ramp.
    Block({2.11f, 4.53f, 20}, {10, 0.2f, 10}, {0, 0, 65});
    Walk(girl, {5, 0, 0}, 100);
    EXPECT_LT(Place().y, 0.35f);
}

TEST_F(CharacterMovers, StayInAClosedRoom) {
    for (float side : {-1.0f, 1.0f}) {
        Block({side * 5.5f, 5, 0}, {1, 20, 12});
        Block({0, 5, side * 5.5f}, {12, 20, 1});
    }
    // A fixed seed repeats the same random sequence, so a failure can be repeated.
    Random::Seed(3);
    for (int i = 0; i < 5; ++i)
        Block({Random::Float(-4, 4), 0.2f, Random::Float(-4, 4)}, {2, Random::Float(0.3f, 2), 1},
              {Random::Float(-20, 20), Random::Float(0, 360), 0});
    Vec3 way;
    for (int i = 0; i < 1000; ++i) {
        // A new direction every ten moves, with up to 2 metres a move: longer than the walls are
        // thick.
        if (i % 10 == 0) way = Rotation::About(Vec3::Up, Random::Float(0, 360)) * Vec3{0, 0, Random::Float(0.1f, 2)};
        girl->Move(way + Vec3{0, i % 100 < 5 ? 0.3f : -0.3f, 0});
        Vec3 at = Place();
        // The walls' inner faces are at 5, so her centre may reach 4.7; the rest is tolerance.
        ASSERT_TRUE(std::abs(at.x) < 4.705f && std::abs(at.z) < 4.705f && at.y > -0.005f) << i << ": " << Shown(at);
    }
}

TEST_F(CharacterMovers, ArePlacedByWritingAndRecoverWhenTheyMove) {
    Block({0, 1, 10}, {2, 4, 2});
    girl->Object()->SetPosition({0.8f, 0.01f, 10});
    Physics::Step();
    // Neither writing the position nor a step pushes her out of the block; only a move does.
    EXPECT_EQ(Place(), (Vec3{0.8f, 0.01f, 10}));
    girl->SetRecovers(false);
    girl->Move({});
    EXPECT_EQ(Place(), (Vec3{0.8f, 0.01f, 10}));
    girl->SetRecovers(true);
    // Even a move of zero recovers. The nearest way out is the face at x = 1, plus the radius.
    girl->Move({});
    EXPECT_PLACE(1.3f, 0, 10);
}

TEST_F(CharacterMovers, BlockEachOtherUnlessToldOtherwise) {
    auto monster = Girl({2, 0, 0});
    Walk(girl, {3, 0, 0}, 30);
    // Two radii of 0.3 keep the centres 0.6 apart.
    EXPECT_PLACE(1.4f, 0, 0);
    Physics::Ignore(girl, monster);
    Walk(girl, {0.6f, 0, 0}, 10);
    EXPECT_PLACE(2, 0, 0);
    Physics::Ignore(girl, monster, false);
    girl->Object()->SetPosition({0, 0, 0});
    // The pair blocks each other again by now, so it is switching the monster off that lets her
    // pass.
    monster->SetEnabled(false);
    Walk(girl, {3, 0, 0}, 30);
    EXPECT_PLACE(3, 0, 0);
    girl->SetEnabled(false);
    EXPECT_EQ(girl->Move({1, 0, 0}), Touched::Nothing);
    EXPECT_PLACE(3, 0, 0);
}
