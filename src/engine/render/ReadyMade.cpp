/*
 * Makes the basic shapes in code. NewReadyMade puts together an object with a mesh, the default
 * material and the collider that fits; its mesh comes from MeshOf, which builds each kind at the
 * first request and hands out the same one afterwards. NewCube builds the cube, and NewRound both
 * the sphere and the capsule.
 */
#include "engine/render/ReadyMade.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {
// Indexed by the value of ReadyMade, so the order must match that enum.
constexpr std::string_view names[] = {"Cube", "Capsule", "Sphere"};

void AddQuad(std::vector<int>& triangles, int a, int b, int c, int d) {
    // Two triangles that share the edge from a to c and run the same way round.
    triangles.insert(triangles.end(), {a, b, c, a, c, d});
}

Ref<Mesh> NewCube() {
    Ref<Mesh> mesh = new Mesh("Cube");
    std::vector<Vec3> vertices;
    std::vector<int> triangles;
    constexpr Vec3 sides[] = {Vec3::Right, Vec3::Up, Vec3::Forward, Vec3{-1, 0, 0}, Vec3{0, -1, 0}, Vec3{0, 0, -1}};
    for (Vec3 side : sides) {
        // On the top and bottom sides Vec3::Up would be parallel to the side, and the cross
        // product would be zero.
        Vec3 up = side.y != 0 ? Vec3::Forward : Vec3::Up, right = Cross(up, side * -1.0f);
        int first = static_cast<int>(vertices.size());
        for (Vec2 corner : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, 1}, Vec2{1, -1}}) {
            // Each side has four vertices of its own, 24 in all, so that its uv can run from 0 to
            // 1. Halving puts the corners at -0.5 and 0.5.
            vertices.push_back((side + right * corner.x + up * corner.y) * 0.5f);
            mesh->data.uv.push_back((corner + Vec2{1, 1}) * 0.5f);
        }
        AddQuad(triangles, first, first + 1, first + 2, first + 3);
    }
    mesh->SetVertices(std::move(vertices));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

// A ball whose halves stand apart by `middle`.
Ref<Mesh> NewRound(std::string_view name, float middle) {
    constexpr int Around = 12, Rings = 8; // an even number of rings: the widest one stands twice
    Ref<Mesh> mesh = new Mesh(std::string(name));
    std::vector<Vec3> vertices;
    std::vector<int> triangles;
    for (int ring = 0; ring <= Rings + 1; ++ring) {
        // Rings 4 and 5 both get height 0.5, the widest place; one belongs to the lower half and
        // one to the upper. For the capsule, with middle 1, they lie at -0.5 and 0.5 and the poles
        // at -1 and 1. For the sphere they coincide.
        bool isUpper = ring > Rings / 2;
        float height = float(ring - isUpper) / Rings, angle = (height - 0.5f) * Pi;
        // The last vertex of a ring lies on the first one again, because there u has to be 1 and
        // not 0.
        for (int i = 0; i <= Around; ++i) {
            float turn = float(i) / Around * 2 * Pi;
            vertices.push_back({Cos(angle) * Sin(turn) / 2, Sin(angle) / 2 + (isUpper ? middle : -middle) / 2,
                                Cos(angle) * Cos(turn) / 2});
            mesh->data.uv.push_back({float(i) / Around, height});
            // The first ring has nothing below it and the first vertex nothing before it to join
            // to.
            if (ring == 0 || i == 0) continue;
            int here = static_cast<int>(vertices.size()) - 1, below = here - Around - 1;
            AddQuad(triangles, below - 1, below, here, here - 1);
        }
    }
    mesh->SetVertices(std::move(vertices));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}
} // namespace

Ref<Mesh> MeshOf(ReadyMade kind) {
    // Never deleted, so no destructor lets go of the meshes while the program exits.
    static auto& known = *new std::array<Ref<Mesh>, std::size(names)>;
    Ref<Mesh>& mesh = known[std::size_t(kind)];
    if (!mesh) {
        // The comparison becomes the middle: 1 for the capsule, 0 for the sphere.
        mesh = kind == ReadyMade::Cube ? NewCube() : NewRound(names[std::size_t(kind)], kind == ReadyMade::Capsule);
        mesh->ComputeNormals();
    }
    return mesh;
}

Ref<SceneObject> NewReadyMade(ReadyMade kind) {
    auto object = Scene::New(names[std::size_t(kind)]);
    object->Add<MeshHolder>()->SetSharedMesh(MeshOf(kind));
    object->Add<MeshRenderer>()->SetSharedMaterial(Material::Default());
    if (kind == ReadyMade::Cube) object->Add<BoxCollider>();
    if (kind == ReadyMade::Capsule) object->Add<CapsuleCollider>();
    if (kind == ReadyMade::Sphere) object->Add<SphereCollider>();
    return object;
}
} // namespace Engine
