#pragma once
#include "engine/Asset.h"
#include "engine/math/Box.h"
#include "engine/math/Color32.h"
#include "engine/math/Matrix.h"
#include "engine/physics/TriangleSource.h"
#include <optional>
#include <span>
#include <vector>

namespace Engine {
// Corners and the triangles between them, in one or more parts, each drawn with a material of its own. A triangle faces
// the side from which its corners run clockwise. Arrays that nobody set are empty.
class Mesh final : public Asset, public TriangleSource {
  public:
    explicit Mesh(std::string name = {}) : Asset(std::move(name)) {}

    Ref<Mesh> Copy() const;

    struct BoneWeights { // of one vertex; unused ones have weight 0
        std::array<int, 4> bones{};
        std::array<float, 4> weights{};
        DESCRIBE(BoneWeights, (), bones, weights)
    };

    struct BlendShape {
        std::string name;
        std::vector<Vec3> shifts; // of each vertex at 100 percent
        DESCRIBE(BlendShape, (), name, shifts)
    };

    // One for each vertex.
    struct Data {
        std::vector<Vec3> normals;
        std::vector<Vec4> tangents;
        std::vector<Color32> colors;
        std::vector<Vec2> uv, uv2;
        std::vector<BoneWeights> boneWeights;
        std::vector<Matrix> bindPoses; // one for each bone: from the mesh's space into the bone's
        std::vector<BlendShape> blendShapes;
        DESCRIBE(Data, (), normals, tangents, colors, uv, uv2, boneWeights, bindPoses, blendShapes)
    };

    Data data;
    bool isReadable = true;

    const std::vector<Vec3>& Vertices() const { return vertices; }

    void SetVertices(std::vector<Vec3> value); // triangles that lose a corner go

    // For moving vertices in place; the bounds follow.
    std::span<Vec3> EditVertices() {
        ComputeBounds();
        return vertices;
    }

    std::span<const Vec3> Corners() const override { return vertices; }

    std::span<const int> Triangles() const override { return triangles; } // part after part

    std::span<const int> Triangles(int part) const;
    void SetTriangles(std::vector<int> value, int part = 0); // throws when a vertex isn't there

    int PartCount() const { return static_cast<int>(ends.size()); }

    void SetPartCount(int count);
    void Clear();

    std::size_t PayloadSize() const override { return vertices.size() * sizeof(Vec3) + triangles.size() * sizeof(int); }

    void ComputeNormals();
    Box Bounds() const; // of the vertices, unless set
    // For each bone, around the vertices that follow it, in the bone's space; null if none do.
    const std::vector<std::optional<Box>>& BoneBounds() const;

    void SetBounds(const Box& value) { bounds = value, boundsKnown = true; }

    void ComputeBounds() {
        boundsKnown = false;
        boneBounds.clear();
    }

    // Joins parts of skinned meshes: one part for each entry, in their order. Vertices stay where they are. The joined
    // bones are the entries' bones one after the other.
    struct Entry {
        Ref<Mesh> mesh;
        int part = 0;
    };

    static Ref<Mesh> Combine(std::span<const Entry> entries);

  private:
    const std::vector<int>& AllTriangles() const { return triangles; }

    void SetOnlyPart(std::vector<int> value) {
        SetPartCount(1);
        SetTriangles(std::move(value));
    }

    std::vector<Vec3> vertices;
    std::vector<int> triangles;
    std::vector<std::size_t> ends{0}; // of each part's triangles
    mutable Box bounds;
    mutable bool boundsKnown = false;
    mutable std::vector<std::optional<Box>> boneBounds; // empty until somebody asks

    DESCRIBE_CLASS(Mesh, (Asset)) {
        MEMBERS(Mesh, data, isReadable, PartCount, SetPartCount, Clear, ComputeNormals, ComputeBounds, Copy)
        d.Property("vertices", &Mesh::Vertices, &Mesh::SetVertices);
        d.Property("triangles", &Mesh::AllTriangles, &Mesh::SetOnlyPart);
        d.Property("bounds", &Mesh::Bounds, &Mesh::SetBounds);
        d.Member("SetTriangles", &Mesh::SetTriangles, Defaults(0));
    }
};
} // namespace Engine
