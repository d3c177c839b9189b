#pragma once
#include "engine/math/Vec.h"
#include <gmock/gmock.h>

namespace Engine {
inline void PrintTo(const Vec3& v, std::ostream* out) { *out << "(" << v.x << ", " << v.y << ", " << v.z << ")"; }
} // namespace Engine

namespace Testing {
// Matches a point within `metres` of the expected one:
//
//     EXPECT_THAT(bullet->Position(), IsNear({0, 1, 10}, 0.1f));
inline testing::Matcher<Engine::Vec3> IsNear(Engine::Vec3 expected, float metres = 0.001f) {
    const auto distance = [expected](Engine::Vec3 point) { return Distance(point, expected); };
    return testing::ResultOf("distance from " + testing::PrintToString(expected), distance, testing::Le(metres));
}
} // namespace Testing
