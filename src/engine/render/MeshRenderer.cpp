/*
 * Shows meshes, either as they are held or posed by bones. For a held mesh, the renderer looks up
 * the MeshHolder on its object at each call and lets the painter place the vertices. A skinned
 * mesh gets its vertices from PosedVertices, which serves both painting and baking and differs
 * only in the space asked for. Both kinds end in PaintMesh, which paints part after part with the
 * surface of the slot of the same number.
 */
#include "engine/render/MeshRenderer.h"
#include "engine/math/Bounds.h"
#include "engine/paint/Painter.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"

namespace Engine {
REGISTER(MeshHolder, HeldMeshRenderer, MeshRenderer, SkeletonRenderer, SkinnedMeshRenderer)

MeshHolder::~MeshHolder() {
    // Both members may hold the same mesh. This one lets go first, so that the question below
    // isn't answered by the holder's own second hold.
    mesh = nullptr;
    if (own && !own->IsHeld(1)) Scene::DestroyNow(own); // a copied object may show it, too
}

const Ref<Mesh>& MeshHolder::OwnMesh() {
    // The copy counts only while it is the mesh shown. After SetSharedMesh with another mesh, or
    // in a copied holder, which takes over mesh but not own, the next call makes a new copy.
    if (own && own == mesh) return own;
    return mesh = own = mesh ? mesh->Copy() : Ref<Mesh>(new Mesh);
}

static void PaintMesh(Painter& painter, const Renderer& renderer, const Mesh& mesh, std::span<const Vec3> vertices) {
    auto corners = Painter::CornersOf(mesh, vertices);
    for (int part = 0; part < mesh.PartCount(); ++part) {
        const Painter::Surface surface = painter.SurfaceOf(renderer, part);
        if (surface.fadesByUv2) {
            // The fading goes into a copy, because the remaining parts still need the corners with
            // their full alpha.
            auto faded = corners;
            for (std::size_t i = 0; i < std::min(faded.size(), mesh.data.uv2.size()); ++i)
                faded[i].color.a *= Clamp01(mesh.data.uv2[i].x);
            painter.Triangles(faded, mesh.Triangles(part), surface);
        } else {
            painter.Triangles(corners, mesh.Triangles(part), surface);
        }
    }
}

Box SkinnedMeshRenderer::LocalBounds() const {
    if (!mesh) return bounds.value_or(Box());
    // Without following the pose, a box that was set goes before the mesh's own. The same choice
    // is made at the end if no bone has a box to offer.
    if (!updatesWhileUnseen || bones.empty()) return bounds.value_or(mesh->Bounds());

    // Around the box of each bone's vertices, where the bone is now.
    const Matrix fromWorld = Object()->LocalToWorld().Inverse();
    std::optional<Box> posed;
    const std::vector<std::optional<Box>>& boxes = mesh->BoneBounds();
    for (std::size_t i = 0; i < std::min(bones.size(), boxes.size()); ++i) {
        if (!bones[i] || !boxes[i]) continue;
        // The box is in the bone's space, so it goes through the world into the space of this
        // object.
        const Box box = BoundsIn(*boxes[i], fromWorld * bones[i]->LocalToWorld());
        posed = posed ? posed->Including(box) : box;
    }
    return posed ? *posed : bounds.value_or(mesh->Bounds());
}

Box HeldMeshRenderer::LocalBounds() const {
    auto holder = Object()->Get<MeshHolder>();
    return holder && holder->SharedMesh() ? holder->SharedMesh()->Bounds() : Box();
}

void HeldMeshRenderer::Paint(Painter& painter) const {
    auto holder = Object()->Get<MeshHolder>();
    if (!holder || !holder->SharedMesh()) return;
    const Mesh& mesh = *holder->SharedMesh();
    painter.SetSpace(Object()->LocalToWorld());
    PaintMesh(painter, *this, mesh, mesh.Vertices());
}

float SkinnedMeshRenderer::BlendShapeWeight(int index) const {
    return index >= 0 && std::size_t(index) < weights.size() ? weights[std::size_t(index)] : 0;
}

void SkinnedMeshRenderer::SetBlendShapeWeight(int index, float percent) {
    if (index < 0 || !mesh || std::size_t(index) >= mesh->data.blendShapes.size()) return;
    // The list stays empty until the first weight is set, then has one entry for each shape, the
    // new ones 0. The mesh must be there first, or the call does nothing.
    weights.resize(mesh->data.blendShapes.size());
    weights[std::size_t(index)] = percent;
}

// Needs a mesh. Blend shapes move the vertices first, still in the mesh's space, and the bones
// then carry the result into the space that fromWorld leads to.
std::vector<Vec3> SkinnedMeshRenderer::PosedVertices(const Matrix& fromWorld) const {
    const Mesh::Data& data = mesh->data;
    std::vector<Vec3> posed = mesh->Vertices();
    for (std::size_t i = 0; i < std::min(weights.size(), data.blendShapes.size()); ++i) {
        const auto& shifts = data.blendShapes[i].shifts;
        for (std::size_t v = 0; weights[i] != 0 && v < std::min(posed.size(), shifts.size()); ++v)
            posed[v] += shifts[v] * (weights[i] / 100);
    }
    Matrix unbound = fromWorld * Object()->LocalToWorld();
    std::vector<Matrix> poses;
    for (std::size_t i = 0; i < bones.size(); ++i) {
        Matrix bind = i < data.bindPoses.size() ? data.bindPoses[i] : Matrix::Identity;
        // Read from right to left: from the mesh into the bone's space at rest, with the bone to
        // where it is now, then into the wanted space. A missing bone moves its vertices along
        // with the object.
        poses.push_back(bones[i] ? fromWorld * bones[i]->LocalToWorld() * bind : unbound);
    }
    for (std::size_t v = 0; v < posed.size(); ++v) {
        Vec3 sum;
        float total = 0;
        for (std::size_t i = 0; v < data.boneWeights.size() && i < 4; ++i) {
            float weight = data.boneWeights[v].weights[i];
            auto bone = static_cast<std::size_t>(data.boneWeights[v].bones[i]);
            if (weight <= 0 || bone >= poses.size()) continue;
            sum += poses[bone].Point(posed[v]) * weight;
            total += weight;
        }
        // Dividing by the weights that counted keeps the vertex from being pulled toward the
        // origin. With 0.5 on a present bone and 0.25 on one that isn't there, the sum is divided
        // by 0.5 and the vertex follows the first bone fully. A vertex without weights moves with
        // the object.
        posed[v] = total > 0 ? sum / total : unbound.Point(posed[v]);
    }
    return posed;
}

void SkinnedMeshRenderer::Bake(const Ref<Engine::Mesh>& into) const {
    into->Clear();
    if (!mesh) return;
    // The inverse holds position and rotation but no scale, so the object's scale ends up in the
    // vertices. They come before the triangles, whose corners are checked against them.
    into->SetVertices(PosedVertices(Matrix::Pose(Object()->Position(), Object()->Rotation()).Inverse()));
    into->data.uv = mesh->data.uv;
    into->data.uv2 = mesh->data.uv2;
    into->data.colors = mesh->data.colors;
    into->SetPartCount(mesh->PartCount());
    for (int part = 0; part < mesh->PartCount(); ++part) {
        auto triangles = mesh->Triangles(part);
        into->SetTriangles({triangles.begin(), triangles.end()}, part);
    }
    // The old normals belong to the mesh at rest, so they are made anew from the posed triangles.
    into->ComputeNormals();
}

void SkinnedMeshRenderer::Paint(Painter& painter) const {
    if (mesh) PaintMesh(painter, *this, *mesh, PosedVertices(Matrix::Identity));
}
} // namespace Engine
