/*
 * Fills vertex, texture and index arrays of a fixed size quad by quad, then moves them into a
 * mesh.
 */
#include "features/world/Ribbon.h"
#include <algorithm>
#include <array>

namespace Game {
using Engine::Vec2, Engine::Vec3;

constexpr std::size_t CornersPerQuad = 4;
constexpr std::size_t IndicesPerQuad = 6;

Ribbon::Ribbon(std::size_t quadCount)
    : corners(CornersPerQuad * quadCount), uv(CornersPerQuad * quadCount), triangles(IndicesPerQuad * quadCount) {}

// The index must be below quadCount. Quad 1 takes corners 4 to 7 and indices 6 to 11, which are 6,
// 5, 4, 4, 7, 6. The ribbon is twice as wide as `side` is long.
void Ribbon::SetQuad(std::size_t index, Vec3 start, Vec3 end, Vec3 side, float startU, float endU) {
    const std::size_t corner = CornersPerQuad * index;
    std::ranges::copy(std::array{start + side, end + side, end - side, start - side}, &corners[corner]);
    std::ranges::copy(std::array{Vec2{startU, 0}, Vec2{endU, 0}, Vec2{endU, 1}, Vec2{startU, 1}}, &uv[corner]);

    const int first = static_cast<int>(corner);
    std::ranges::copy(std::array{first + 2, first + 1, first, first, first + 3, first + 2},
                      &triangles[IndicesPerQuad * index]);
}

void Ribbon::MoveInto(Engine::Mesh& mesh) {
    mesh.Clear();
    mesh.SetVertices(std::move(corners));
    mesh.data.uv = std::move(uv);
    mesh.SetTriangles(std::move(triangles));
}
} // namespace Game
