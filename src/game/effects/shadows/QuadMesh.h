#pragma once
#include "game/effects/shadows/FastShadowComponent.h"
#include <span>

namespace Engine {
class Material;
class Mesh;
} // namespace Engine

// A mesh of loose quads that changes in most frames, with one part for each material. It allocates only when the number
// of quads changes.
class QuadMesh {
  public:
    struct Entry {
        FastShadowComponent::Quad corners;
        Engine::Rect uv; // the first corner takes its origin, the second one is `width` further
        int part = 0;
    };

    explicit QuadMesh(std::string_view meshName) : name(meshName) {}

    QuadMesh(const QuadMesh&) = delete;
    ~QuadMesh();

    // Makes `object` show these quads. The first call gives it a renderer with the materials.
    void Show(Engine::SceneObject& object, std::span<const Engine::Ref<Engine::Material>> materials,
              std::span<const Entry> quads);

  private:
    void SetTriangles(std::span<const Entry> quads);

    std::string_view name;
    Engine::Ref<Engine::Mesh> mesh;
    std::vector<int> parts; // of each quad
};
