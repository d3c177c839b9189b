/*
 * Checks meshes by small examples whose numbers can be worked out by hand. A triangle with two
 * bones and one blend shape serves both for posing and for joining; a ready-made cube stands for a
 * mesh without bones. The last test covers how holders come to have copies of their own.
 */
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ReadyMade.h"
#include "engine/scene/Scene.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
using Numbers = std::vector<int>;

// A span has no comparison of its own, so the part is copied into a vector.
Numbers Of(const Mesh& mesh, int part) {
    auto triangles = mesh.Triangles(part);
    return {triangles.begin(), triangles.end()};
}

Ref<Mesh> Triangle() { // with two bones; its second corner follows the second one
    Ref<Mesh> mesh = new Mesh;
    mesh->SetVertices({{0, 0, 0}, {0, 2, 0}, {1, 0, 0}});
    mesh->SetTriangles({0, 1, 2});
    mesh->data.bindPoses = {Matrix::Identity, Matrix::Identity};
    mesh->data.boneWeights = {{{0}, {1}}, {{1}, {1}}, {{0}, {1}}};
    mesh->data.blendShapes = {{"wide", {{}, {}, {1, 0, 0}}}};
    return mesh;
}

TEST(Mesh, IsRefilledPartByPart) {
    Ref<Mesh> mesh = new Mesh;
    EXPECT_EQ(mesh->Bounds(), Box());
    mesh->SetVertices({{0, 0, 0}, {0, 2, 0}, {1, 0, 0}, {1, 2, 0}});
    mesh->SetPartCount(2);
    mesh->SetTriangles({1, 3, 2}, 1);
    // Part 0 is filled after part 1 and has to push it back in the common list. The triangle {0,
    // 0, 0} has no area and so adds nothing to the normals.
    mesh->SetTriangles({0, 1, 2, 0, 0, 0}, 0);
    EXPECT_EQ(Of(*mesh, 0), (Numbers{0, 1, 2, 0, 0, 0}));
    EXPECT_EQ(Of(*mesh, 1), (Numbers{1, 3, 2}));
    EXPECT_EQ(mesh->Bounds(), (Box{{0.5f, 1, 0}, {1, 2, 0}}));
    mesh->ComputeNormals();
    // Vertex 3 belongs to {1, 3, 2} alone. Its edges (1, 0, 0) and (1, -2, 0) have the cross
    // product (0, 0, -2), which becomes length 1.
    EXPECT_EQ(mesh->data.normals[3], (Vec3{0, 0, -1}));
    EXPECT_THROW(mesh->SetTriangles({0, 1, 4}), std::exception);
    EXPECT_THROW(mesh->Triangles(2), std::exception);
    mesh->SetVertices({{0, 0, 0}, {0, 2, 0}, {1, 0, 0}});
    EXPECT_EQ(Of(*mesh, 0).size(), 6u);
    EXPECT_EQ(Of(*mesh, 1).size(), 0u); // its corner went
    mesh->Clear();
    EXPECT_EQ(mesh->PartCount(), 1);
}

TEST(Mesh, FollowsBones) {
    auto renderer = Scene::New("girl")->Add<SkinnedMeshRenderer>();
    renderer->Object()->SetPosition({5, 0, 0});
    auto foot = Scene::New("foot", renderer->Object()), head = Scene::New("head", renderer->Object());
    head->SetLocalPosition({0, 3, 0});
    renderer->mesh = Triangle();
    renderer->bones = {foot, head};
    // Comes after the mesh is set, since a weight for a shape that the mesh doesn't have is
    // ignored.
    renderer->SetBlendShapeWeight(0, 50);
    Ref<Mesh> pose = new Mesh;
    renderer->Bake(pose);
    // The object's place at x = 5 is left out. The second corner goes up from 2 to 5 with the
    // head, and half of the shape moves the third from 1 to 1.5.
    EXPECT_EQ(pose->Vertices(), (std::vector<Vec3>{{0, 0, 0}, {0, 5, 0}, {1.5f, 0, 0}}));
    // The bounds don't follow the pose here: the resting mesh reaches from 0 to 1, so its middle
    // lies at 5 + 0.5.
    EXPECT_EQ(renderer->Bounds().center.x, 5.5f);
}

TEST(Mesh, PartsOfSkinnedMeshesAreJoined) {
    Mesh::Entry entries[] = {{Triangle()}, {MeshOf(ReadyMade::Cube)}, {Triangle()}};
    auto whole = Mesh::Combine(entries);
    EXPECT_EQ(whole->PartCount(), 3);
    // Three vertices of the first triangle and 24 of the cube come before.
    EXPECT_EQ(Of(*whole, 2), (Numbers{27, 28, 29}));
    EXPECT_EQ(whole->Vertices()[28], (Vec3{0, 2, 0}));
    // Bone 1 of the last triangle moves up by the two bones of the first; the cube brings none.
    EXPECT_EQ(whole->data.boneWeights[28].bones[0], 3);
    // The triangles have no uv, but the cube does, so theirs are filled in.
    EXPECT_EQ(whole->data.uv.size(), 30u);

    const Mesh::Entry again[] = {{whole, 0}, {whole, 1}, {whole, 2}};
    EXPECT_EQ(Mesh::Combine(again)->Vertices(), whole->Vertices()) << "each part brings only its own vertices";
}

TEST(Mesh, EachCopyDrawsIntoItsOwn) {
    auto cube = NewReadyMade(ReadyMade::Cube);
    auto holder = cube->Get<MeshHolder>();
    auto own = holder->OwnMesh();
    EXPECT_NE(own, MeshOf(ReadyMade::Cube));
    EXPECT_EQ(holder->OwnMesh(), own);
    auto copy = Scene::Copy(holder);
    // A copied holder at first shows the same mesh as the one it came from, and parts from it when
    // it asks for its own.
    EXPECT_EQ(copy->SharedMesh(), own);
    EXPECT_NE(copy->OwnMesh(), own);
}
} // namespace
