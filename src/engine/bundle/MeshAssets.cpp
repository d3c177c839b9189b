// Meshes from files: {"shape": "Cube"}, or Capsule or Sphere, or
// {"vertices": [[0, 0, 0], …], "triangles": [0, 1, 2, …], "uv": [[0, 0], …]}
// With "rigid": true, all of it follows the one bone of its skinned renderer.
#include "engine/Error.h"
#include "engine/bundle/AssetKind.h"
#include "engine/render/Mesh.h"
#include "engine/render/ReadyMade.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"

namespace Engine {
// What the file leaves out gives T{}: an empty list for uv, false for rigid.
template <class T>
static T Part(const Json::Node& node) {
    T value{};
    if (node) Json::ReadInto(node, TypeOf<T>(), &value);
    return value;
}

static Ref<Mesh> ReadMesh(const Json::Node& node, const std::string& name) {
    // A named shape wins, and vertices beside it are not read.
    if (const auto& shape = node["shape"]) return MeshOf(Part<ReadyMade>(shape));
    auto vertices = Part<std::vector<Vec3>>(node["vertices"]);
    auto triangles = Part<std::vector<int>>(node["triangles"]);
    // Done before the mesh is made, so a bad file leaves none behind. With 3 vertices, corners 0
    // to 2 pass, while -1 and 3 don't.
    for (int corner : triangles)
        if (corner < 0 || corner >= std::ssize(vertices)) throw Error("a triangle names a vertex that isn't there");
    Ref<Mesh> mesh = new Mesh(name);
    mesh->data.uv = Part<std::vector<Vec2>>(node["uv"]);
    mesh->SetVertices(std::move(vertices));
    mesh->SetTriangles(std::move(triangles));
    mesh->ComputeNormals();
    return mesh;
}

// Changes a copy, so the mesh passed in stays as it is for whoever else holds it. Each vertex gets
// weight 1 in its first slot and 0 in the other three, with one bind pose.
static Ref<Mesh> BoundToOneBone(const Mesh& shape) {
    const Ref<Mesh> mesh = shape.Copy();
    mesh->data.boneWeights.assign(mesh->Vertices().size(), {.weights = {1, 0, 0, 0}});
    mesh->data.bindPoses = {Matrix::Identity};
    return mesh;
}

static const AssetKind meshes({".mesh"}, &TypeOf<Mesh>, [](AssetFile& file) -> Ref<Object> {
    const auto node = Json::Parse(Text::FromBytes(file.bytes));
    const Ref<Mesh> mesh = ReadMesh(node, file.name);
    return Part<bool>(node["rigid"]) ? BoundToOneBone(*mesh) : mesh;
});
} // namespace Engine
