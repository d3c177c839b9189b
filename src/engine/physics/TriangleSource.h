#pragma once
#include "engine/math/Vec.h"
#include <cstdint>
#include <span>

namespace Engine {
// What a mesh collider reads its shape from. Meshes derive from it and call TrianglesChanged after every change.
class TriangleSource {
  public:
    virtual ~TriangleSource() = default;
    virtual std::span<const Vec3> Corners() const = 0;
    // Three corners for each triangle. It faces the side from which they run clockwise: Cross(b - a, c - a).
    virtual std::span<const int> Triangles() const = 0;

    std::uint32_t TrianglesStamp() const { return stamp; }

    static std::uint32_t AllChanges() { return changes; } // the same over all sources

  protected:
    void TrianglesChanged() { stamp = ++changes; }

  private:
    std::uint32_t stamp = 0;
    inline static std::uint32_t changes = 0;
};
} // namespace Engine
