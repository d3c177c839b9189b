#pragma once
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/ui/Graphic.h"
#include "game/ui/widgets/OwnedAsset.h"

namespace Engine {
class MeshHolder;
class MeshRenderer;
class Sprite;
} // namespace Engine

namespace Game {
// A mask with soft edges in the shape of a sprite, for each AlphaMaskableGraphic below it.
class AlphaMask : public Engine::UiPart {
  public:
    Engine::Ref<Engine::Sprite> SpriteMask;

    const Engine::Ref<Engine::Material>& AlphaMaskMaterial() const { return material.Get(); }

    void UpdateMaterialTexture() const;
    // Claims the graphics below it, except those of an inner mask.
    void UpdateChildrenMaterial(bool enable);

    void Created() override;

    void Enabled() override { UpdateChildrenMaterial(true); }

    void LateFrame() override { UpdateMaterialTexture(); }

    void Disabled() override { UpdateChildrenMaterial(false); }

  private:
    void ClaimBelow(const Engine::SceneObject& object, bool enable);

    OwnedAsset<Engine::Material> material;

    DESCRIBE_CLASS(AlphaMask, (Engine::UiPart)) {
        MEMBERS(AlphaMask, SpriteMask, UpdateMaterialTexture, UpdateChildrenMaterial)
        d.Property("AlphaMaskMaterial", &AlphaMask::AlphaMaskMaterial);
    }
};

// Lets an image be cut by the AlphaMask above it: each corner carries its place in the mask's texture (uv1) and the
// mask sprite's rectangle (uv2, uv3).
class AlphaMaskableGraphic : public Engine::MeshModifier {
  public:
    Engine::Ref<AlphaMask> alphaMask;

    void FindAlphaMask();
    void UpdateMaterial(bool enable) const;
    void ModifyMesh(Engine::UiMesh& mesh) override;

    void Created() override;
    void Enabled() override;
    void LateFrame() override;
    void Disabled() override;

  private:
    struct Pose {
        Engine::Vec2 position;
        Engine::Vec3 scale;
        Engine::Rotation rotation;

        bool operator==(const Pose&) const = default;
    };

    bool IsMasked() const { return alphaMask && alphaMask->IsEnabled(); }

    Pose oldPose;

    DESCRIBE_CLASS(AlphaMaskableGraphic, (Engine::MeshModifier)) {
        MEMBERS(AlphaMaskableGraphic, FindAlphaMask, UpdateMaterial)
        d.Member("alphaMask", &AlphaMaskableGraphic::alphaMask, Engine::NotSaved);
    }
};

// A polygon through the places of its children, which masks a cut-in.
class CutInMask : public Engine::Component {
  public:
    Engine::Ref<Engine::Material> maskMat;

    // Takes the present children as the corners.
    void SetVert();
    void SetMat() const;
    void CreatMesh() const;

    void Started() override;

    void Frame() override { CreatMesh(); }

    void Destroyed() override;

  private:
    OwnedAsset<Engine::Mesh> mesh;
    Engine::Ref<Engine::MeshHolder> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRender;
    std::vector<Engine::Ref<Engine::UiRect>> meshPoint;

    DESCRIBE(CutInMask, (Engine::Component), maskMat, SetVert, SetMat, CreatMesh)
};
} // namespace Game

// Gives each vertex of an image its place within the sprite, from 0 to 1 (uv1), also when that lies in an atlas.
class MaskImage : public Engine::MeshModifier {
  public:
    void ModifyMesh(Engine::UiMesh& mesh) override;

    DESCRIBE(MaskImage, (Engine::MeshModifier))
};
