/*
 * Writes a list of quads into one mesh, four vertices for each, in the order given. The triangles
 * depend only on the number of quads and their parts, so they are rebuilt when those change, while
 * corners and texture coordinates are written at each call.
 */
#include "game/effects/shadows/QuadMesh.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"

using namespace Engine;

QuadMesh::~QuadMesh() { Scene::DestroyNow(mesh); }

void QuadMesh::Show(SceneObject& object, std::span<const Ref<Material>> materials, std::span<const Entry> quads) {
    if (!mesh) {
        mesh = new Mesh(std::string(name));
        mesh->SetMark(Object::ToolMark::KeptWhenUnused);
        // The materials count only in the call that creates the mesh; each later Entry::part must
        // stay below their number.
        mesh->SetPartCount(static_cast<int>(materials.size()));
        object.GetOrAdd<MeshHolder>()->SetSharedMesh(mesh);
        object.GetOrAdd<MeshRenderer>()->SetSharedMaterials({materials.begin(), materials.end()});
    }
    if (!std::ranges::equal(parts, quads, {}, {}, &Entry::part)) SetTriangles(quads);

    // Taken after SetTriangles, which gives the mesh its four vertices per quad. The third quad
    // starts at vertex 8.
    const std::span<Vec3> vertices = mesh->EditVertices();
    mesh->data.uv.clear();
    for (std::size_t i = 0; i < quads.size(); ++i) {
        std::ranges::copy(quads[i].corners, &vertices[4 * i]);
        const Rect& uv = quads[i].uv;
        const float endX = uv.xMin + uv.width;
        const float endY = uv.yMin + uv.height;
        mesh->data.uv.insert(mesh->data.uv.end(), {{uv.xMin, uv.yMin}, {endX, uv.yMin}, {endX, endY}, {uv.xMin, endY}});
    }
}

void QuadMesh::SetTriangles(std::span<const Entry> quads) {
    std::vector<std::vector<int>> triangles(mesh->PartCount());
    parts.clear();
    for (const Entry& quad : quads) {
        const int first = 4 * static_cast<int>(parts.size());
        // Two triangles share the diagonal from corner 0 to corner 2: the second quad gets 4, 5, 6
        // and 6, 7, 4.
        for (int corner : {0, 1, 2, 2, 3, 0}) triangles[quad.part].push_back(first + corner);
        parts.push_back(quad.part);
    }

    mesh->SetVertices(std::vector<Vec3>(4 * quads.size()));
    for (int part = 0; part < mesh->PartCount(); ++part) mesh->SetTriangles(std::move(triangles[part]), part);
}
