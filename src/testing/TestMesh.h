#pragma once
#include "engine/Object.h"
#include "engine/physics/TriangleSource.h"
#include <vector>

namespace Engine {
// For tests: a mesh that they draw themselves.
struct TestMesh : Object, TriangleSource {
    std::vector<Vec3> corners;
    std::vector<int> triangles;

    std::span<const Vec3> Corners() const override { return corners; }

    std::span<const int> Triangles() const override { return triangles; }

    void Floor(float height) { // faces up
        corners = {{-5, height, -5}, {-5, height, 5}, {5, height, 5}, {5, height, -5}};
        triangles = {0, 1, 2, 0, 2, 3};
        TrianglesChanged();
    }
};
} // namespace Engine
