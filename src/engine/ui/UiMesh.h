#pragma once
#include "engine/math/Color32.h"
#include "engine/math/Rect.h"
#include <span>
#include <vector>

namespace Engine {
struct UiVertex {
    Vec3 position, normal{0, 0, -1};
    Vec4 tangent{1, 0, 0, -1};
    Color32 color;
    Vec2 uv0, uv1, uv2, uv3;
    DESCRIBE(UiVertex, (), position, normal, tangent, color, uv0, uv1, uv2, uv3)
};

// What a graphic draws, in the space of its object. Mesh modifiers change the vertices by index, or take the triangles
// as a stream, three vertices each, and put another stream in their place.
struct UiMesh {
    std::vector<UiVertex> vertices;
    std::vector<int> triangles; // three indices each

    void Clear();
    // Corners in the order bottom left, top left, top right, bottom right. `lean` shifts the upper edge.
    void AddQuad(const Rect& place, const Rect& uv, Color32 color, float lean = 0);
    void ReadStream(std::vector<UiVertex>& into) const;
    void SetStream(std::span<const UiVertex> stream);

    DESCRIBE(UiMesh, (), vertices, triangles, Clear)
};
} // namespace Engine
