#pragma once
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace Engine {
// Holds the mesh that the object's MeshRenderer and colliders show.
class MeshHolder final : public Component {
  public:
    ~MeshHolder() override;

    const Ref<Mesh>& SharedMesh() const { return mesh; } // the asset itself

    void SetSharedMesh(const Ref<Mesh>& value) { mesh = value; }

    // A copy for this holder alone, made at the first reading; for code that draws into it.
    const Ref<Mesh>& OwnMesh();

  private:
    Ref<Mesh> mesh, own;

    DESCRIBE_CLASS(MeshHolder, (Component)) {
        d.Member("mesh", &MeshHolder::mesh, Hidden);
        d.Property("mesh", &MeshHolder::OwnMesh, &MeshHolder::SetSharedMesh);
        d.Property("sharedMesh", &MeshHolder::SharedMesh, &MeshHolder::SetSharedMesh);
    }
};

// Shows the mesh of the object's MeshHolder.
class HeldMeshRenderer : public Renderer {
  public:
    Box LocalBounds() const override;
    void Paint(Painter& painter) const override;

  private:
    DESCRIBE(HeldMeshRenderer, (Renderer))
};

class MeshRenderer final : public HeldMeshRenderer {
  public:
    // Would join the still meshes below an object for a device; the painter gains nothing by it.
    static void BatchBelow(const Ref<SceneObject>&) {}

  private:
    DESCRIBE(MeshRenderer, (HeldMeshRenderer), BatchBelow)
};

class SkeletonRenderer final : public HeldMeshRenderer { // of a 2-D skeleton
    DESCRIBE(SkeletonRenderer, (HeldMeshRenderer))
};

// A mesh that follows bones, which are scene objects.
class SkinnedMeshRenderer final : public Renderer {
  public:
    Ref<Engine::Mesh> mesh;
    std::vector<Ref<SceneObject>> bones;
    Ref<SceneObject> rootBone;
    bool updatesWhileUnseen = false; // the bounds follow the pose; else they are the set ones, or the mesh's

    Box LocalBounds() const override;

    void SetLocalBounds(const Box& value) { bounds = value; }

    float BlendShapeWeight(int index) const; // in percent
    void SetBlendShapeWeight(int index, float percent);
    void Bake(const Ref<Engine::Mesh>& into) const; // the present pose, in the object's space without its scale
    void Paint(Painter& painter) const override;

  private:
    std::vector<Vec3> PosedVertices(const Matrix& fromWorld) const;
    std::optional<Box> bounds;
    std::vector<float> weights;

    DESCRIBE_CLASS(SkinnedMeshRenderer, (Renderer)) {
        MEMBERS(SkinnedMeshRenderer, mesh, bones, rootBone, updatesWhileUnseen, BlendShapeWeight, SetBlendShapeWeight,
                Bake)
        d.Member("localBounds", &SkinnedMeshRenderer::bounds, Hidden);
        d.Member("blendShapeWeights", &SkinnedMeshRenderer::weights, Hidden);
        d.Property("localBounds", &SkinnedMeshRenderer::LocalBounds, &SkinnedMeshRenderer::SetLocalBounds);
    }
};
} // namespace Engine
