/*
 * Checks rotations, vectors and matrices against results worked out by hand. The tests build their
 * own values and share no state, so they can run in any order. Most comparisons allow a small
 * distance; exact ones stand where a result is snapped to whole degrees or the arithmetic loses
 * nothing. One test goes through the reflection data instead of calling the types directly.
 */
#include "engine/math/Matrix.h"
#include "engine/reflect/Call.h"
#include <gtest/gtest.h>
#include <ostream>

namespace Engine {
// GoogleTest finds this by argument-dependent lookup, so it has to stand in the namespace of Vec3,
// outside the unnamed one below.
void PrintTo(const Vec3& v, std::ostream* out) { *out << v.x << ", " << v.y << ", " << v.z; }

namespace {
constexpr float Endless = std::numeric_limits<float>::infinity();
// A NaN distance is not below the limit, so it fails as well. A braced vector passed in needs
// parentheses, or the macro splits it at its commas.
#define EXPECT_CLOSE(a, b) EXPECT_LT(Distance(a, b), 1e-5f) << ::testing::PrintToString(a)

TEST(Rotation, TurnsTheLeftHandedWay) {
    EXPECT_CLOSE(Rotation::FromAngles(0, 90, 0) * Vec3::Forward, Vec3::Right);
    EXPECT_CLOSE(Rotation::FromAngles(0, 90, 0) * Vec3::Right, -Vec3::Forward);
    EXPECT_CLOSE(Rotation::FromAngles(90, 0, 0) * Vec3::Forward, -Vec3::Up);
    // Products apply from right to left: 40 about z, then 30 about x, then 20 about y.
    Rotation inOrder =
        Rotation::About(Vec3::Up, 20) * Rotation::About(Vec3::Right, 30) * Rotation::About(Vec3::Forward, 40);
    EXPECT_TRUE(Near(Rotation::FromAngles(30, 20, 40), inOrder));
    EXPECT_CLOSE(inOrder.Inverse() * (inOrder * Vec3{1, 2, 3}), (Vec3{1, 2, 3}));
}

TEST(Rotation, ReadsAnglesBack) {
    // With pitch at 90 or 270 the turns about y and z share an axis, so many pairs give the same
    // rotation; the expected one has z at 0.
    for (Vec3 angles : {Vec3{0, 0, 0}, Vec3{0, 270, 0}, Vec3{0, 90, 0}, Vec3{0, 180, 0}, Vec3{0, 359, 0},
                        Vec3{30, 20, 40}, Vec3{330, 200, 300}, Vec3{90, 30, 0}, Vec3{270, 30, 0}, Vec3{0, 0, 90}})
        EXPECT_EQ(Rotation::FromAngles(angles).Angles(), angles) << ::testing::PrintToString(angles);
    EXPECT_EQ(Rotation::FromAngles(0, -90, 0).Angles(), (Vec3{0, 270, 0}));
    // This would read as 359.9995, which is within 0.001 of 360, and 360 has to come back as 0.
    EXPECT_EQ(Rotation::FromAngles(0, -0.0005f, 0).Angles(), Vec3{});
    EXPECT_NEAR(Rotation::FromAngles(12.34f, 56.78f, 300.12f).Angles().y, 56.78f, 1e-4f);
}

TEST(Rotation, LooksAlongAnyDirection) {
    // The squares of 1e-30 and 1e30 don't fit a float, and two directions are almost but not quite
    // straight up or backward.
    for (Vec3 direction : {Vec3{0, 0, 1}, Vec3{0, 0, -1}, Vec3{0, 1, 0}, Vec3{0, -1, 0}, Vec3{3, -4, 5},
                           Vec3{1e-30f, 0, 0}, Vec3{-1e30f, 1e30f, 0}, Vec3{1e-8f, 1, 0}, Vec3{-1, 0, 1e-8f}}) {
        Rotation look = Rotation::Along(direction);
        // Dividing by the largest part first brings the length near 1; Normalized alone would turn
        // 1e-30 into zero.
        Vec3 unit = direction / std::max({std::abs(direction.x), std::abs(direction.y), std::abs(direction.z)});
        EXPECT_CLOSE(look * Vec3::Forward, unit.Normalized());
        EXPECT_GE((look * Vec3::Up).y, -1e-6f);
        EXPECT_NEAR(Dot(look, look), 1, 1e-6f);
    }
    // Endless - Endless is a NaN, so this covers zero, infinite and undefined directions.
    for (Vec3 none : {Vec3{}, Vec3{Endless, 0, 0}, Vec3{0, Endless - Endless, 0}})
        EXPECT_EQ(Rotation::Along(none), Rotation::Identity);
    EXPECT_CLOSE(Rotation::Along(Vec3::Forward, Vec3::Right) * Vec3::Up, Vec3::Right);
}

TEST(Rotation, TakesTheShortestTurn) {
    // Holds exact opposites and, with the last one, a near opposite, where the axis of the turn is
    // hardest to find.
    Vec3 directions[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0.6f, 0, 0.8f}, {-0.6f, 0, -0.8f}, {-1, 0, 0.0001f}};
    for (Vec3 a : directions)
        for (Vec3 b : directions) {
            EXPECT_CLOSE(Rotation::Between(a, b * 9) * a, b.Normalized());
            EXPECT_NEAR(Angle(Rotation::Identity, Rotation::Between(a, b)), Angle(a, b), 0.05f);
        }
    // The short way from 350 to 20 is 30 degrees through 0, so a third of it ends at 0 and half of
    // it at 5.
    Rotation from = Rotation::FromAngles(0, 350, 0), to = Rotation::FromAngles(0, 20, 0);
    EXPECT_NEAR(Angle(from, to), 30, 1e-4f);
    EXPECT_NEAR(Slerp(from, to, 1 / 3.f).Angles().y, 0, 1e-4f);
    EXPECT_NEAR(Lerp(from, to, 0.5f).Angles().y, 5, 1e-4f);
    EXPECT_NEAR(Angle(Slerp(from, to, 7), to), 0, 1e-4f);
    // Halfway from length 2 to length 4 is 3, and halfway from x to z is the diagonal.
    EXPECT_CLOSE(Slerp(Vec3{2, 0, 0}, Vec3{0, 0, 4}, 0.5f), (Vec3{1, 0, 1}.Normalized() * 3));
}

TEST(Rotation, AllZerosIsNoRotation) {
    Rotation none, some = Rotation::FromAngles(10, 20, 30);
    EXPECT_EQ(none * Vec3::Up, Vec3::Up);
    EXPECT_EQ(none * some, some);
    // The inverse holds negative zeros, which compare equal to zero, so it still counts as no
    // rotation.
    EXPECT_EQ(some * none.Inverse(), some);
    EXPECT_EQ(none.Angles(), Vec3{});
    EXPECT_TRUE(Near(none, Rotation::Identity) && Near(none, none) && !Near(none, some));
    EXPECT_FLOAT_EQ(Angle(none, Rotation::FromAngles(0, 40, 0)), 40);
    EXPECT_TRUE(Near(Slerp(none, some, 1), some));
}

TEST(Vec, LengthsAndAngles) {
    EXPECT_EQ((Vec3{0.000009f, 0, 0}.Normalized()), Vec3{});
    EXPECT_EQ((Vec3{0, 0, -0.001f}.Normalized()), -Vec3::Forward);
    EXPECT_FLOAT_EQ(Angle(Vec2{1, 0}, Vec2{-2, 2}), 135);
    EXPECT_EQ(Angle(Vec3{}, Vec3::Up), 0);
    // Near compares squares with 1e-10: 0.000009 gives about 8e-11 and passes, 0.00002 gives 4e-10
    // and doesn't.
    EXPECT_TRUE(Near(Vec3{1, 2, 3}, Vec3{1, 2, 3.000009f}));
    EXPECT_FALSE(Near(Vec2{1, 2}, Vec2{1, 2.00002f}));
}

TEST(Vec, IsKnownAtRunTime) {
    const Type* type = Type::Find("Engine.Vec3");
    ASSERT_TRUE(type);
    Vec3 point{1, 2, 3};
    WriteField(*type->FindField("y"), &point, Value(7.0f));
    EXPECT_EQ(point, (Vec3{1, 7, 3}));
    Value arguments[] = {Value(Vec3{1, 7, 0}), Value(point)};
    // A static method is invoked with no object. The points differ by 3 in z alone.
    EXPECT_EQ(Invoke(*type->FindMethod("Distance"), nullptr, arguments).As<float>(), 3);
    Value angles[] = {Value(0.0f), Value(90.0f), Value(0.0f)};
    Value turn = Invoke(*TypeOf<Rotation>().FindMethod("FromAngles"), nullptr, angles);
    EXPECT_EQ(turn.As<Rotation>(), Rotation::FromAngles(0, 90, 0));
}

TEST(Matrix, PosesAndViews) {
    Matrix pose = Matrix::Pose({1, 2, 3}, Rotation::FromAngles(0, 90, 0), {2, 1, 4});
    EXPECT_EQ(pose.elements[12], 1);
    // Scale comes first, then turn, then move: (0, 0, 1) becomes (0, 0, 4), then (4, 0, 0), then
    // (5, 2, 3).
    EXPECT_CLOSE(pose.Point({0, 0, 1}), (Vec3{5, 2, 3}));
    EXPECT_CLOSE(pose.Direction({0, 0, 1}), (Vec3{4, 0, 0}));
    EXPECT_CLOSE((pose.Inverse() * pose).Point({7, 8, 9}), (Vec3{7, 8, 9}));
    // A scale of 0 on one axis can't be undone, and Inverse answers with the default matrix.
    EXPECT_EQ(Matrix::Pose({}, {}, {1, 0, 1}).Inverse(), Matrix{});

    Matrix view = Matrix::Perspective(90, 2, 1, 10);
    // At 90 degrees and depth 1 the view reaches 1 up and, being twice as wide, 2 sideways. Depth
    // maps from -1 at the near plane to 1 at the far one.
    EXPECT_CLOSE(view.ProjectedPoint({2, 1, 1}), (Vec3{1, 1, -1}));
    EXPECT_CLOSE(view.ProjectedPoint({0, -10, 10}), (Vec3{0, -1, 1}));
    EXPECT_CLOSE(Matrix::Orthographic(0, 4, 0, 2, 1, 3).ProjectedPoint({4, 1, 3}), (Vec3{1, 0, 1}));
}
} // namespace
} // namespace Engine
