#pragma once
#include "engine/render/Mesh.h"

namespace Game {
// Builds the mesh of a route: a flat ribbon of quads, along which the texture runs. Quads that are not set stay empty.
class Ribbon {
  public:
    explicit Ribbon(std::size_t quadCount);

    // `side` leads from the middle of the ribbon to its edge; the texture runs from `startU` to `endU`.
    void SetQuad(std::size_t index, Engine::Vec3 start, Engine::Vec3 end, Engine::Vec3 side, float startU, float endU);

    // Replaces the content of a mesh. The ribbon is empty then.
    void MoveInto(Engine::Mesh& mesh);

  private:
    std::vector<Engine::Vec3> corners;
    std::vector<Engine::Vec2> uv;
    std::vector<int> triangles;
};
} // namespace Game
