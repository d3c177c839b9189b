#pragma once
#include "engine/live2d/Live2DBody.h"

namespace Engine {
// How a drawable is shown.
class Live2DRenderer final : public Component {
  public:
    Live2DBlend blend = Live2DBlend::Normal;
    Ref<Texture> defaultTexture; // the one of the model's set that belongs to it
    bool usesSharedMesh = true;  // else a copy of its own, for code that draws into it

    Ref<MeshRenderer> Shown() const { return Object()->Get<MeshRenderer>(); }

    bool IsMasked() const { return blend >= Live2DBlend::NormalMasked; }

    Ref<Texture> MainTexture() const;
    void SetMainTexture(const Ref<Texture>& value);
    Ref<Engine::Material> Material() const;
    void SetMaterial(const Ref<Engine::Material>& value);
    void ResetMaterial(); // to the one it was made with

  private:
    Ref<Engine::Material> made;

    DESCRIBE_CLASS(Live2DRenderer, (Component)) {
        MEMBERS(Live2DRenderer, blend, defaultTexture, usesSharedMesh, Shown, ResetMaterial)
        d.Property("mainTexture", &Live2DRenderer::MainTexture, &Live2DRenderer::SetMainTexture);
        d.Property("material", &Live2DRenderer::Material, &Live2DRenderer::SetMaterial);
    }
};

class Live2DRenderController final : public Live2DController {
  public:
    float opacity = 1;
    Color color = {1, 1, 1, 1};
    int sortingOrder = 0;

    std::vector<std::string> TextureNames() const;       // the drawables' texture indices count these
    const std::vector<Ref<Live2DRenderer>>& Renderers(); // one for each drawable, in the same order

    void EnableStep() { Show(true); }

    void DisableStep() { Show(false); }

    void LateStep();

  private:
    void Show(bool isShown);
    std::vector<Ref<Live2DRenderer>> renderers;
    DESCRIBE(Live2DRenderController, (Live2DController), opacity, color, sortingOrder, TextureNames, Renderers)
};

// A square picture in which each group of masks has a tile: a part of one of its four colour channels.
class Live2DMaskTexture final : public Asset {
  public:
    explicit Live2DMaskTexture(int pixels = 1024, int subdivisions = 4);
    ~Live2DMaskTexture() override;

    struct Tile {
        int channel = 0, column = 0, row = 0;
        float size = 1; // share of the texture's width
        bool operator==(const Tile&) const = default;
    };

    int Subdivisions() const { return subdivisions; }

    const Ref<RenderTexture>& Picture() const { return picture; }

    int Claim(); // the number of a free tile; when all are taken, models share the last one
    void GiveBack(int tile);
    Tile TileAt(int number) const;

    static Ref<Live2DMaskTexture> Shared(); // made when first needed
    static void FreeShared();

  private:
    int subdivisions;
    std::vector<int> users; // of each tile
    Ref<RenderTexture> picture;
    DESCRIBE(Live2DMaskTexture, (Asset), Subdivisions, Picture)
};

class Live2DMaskController final : public Live2DController {
  public:
    const Ref<Live2DMaskTexture>& Texture(); // the model's own or the shared one; null before masks are needed
    void EnableStep();
    void DisableStep(); // gives the tiles back
    void LateStep();
    void Free(); // the tiles, and the model's own texture

    void Destroyed() override { Free(); }

  private:
    struct Group { // drawables with the same masks
        std::vector<Ref<Live2DDrawable>> masks, masked;
        int tile;
        Rect Place() const; // around the masks, as they are now
    };

    void Collect();
    Ref<Live2DMaskTexture> texture;
    std::vector<Group> groups;
    bool isOwn = false, isCollected = false;
    DESCRIBE(Live2DMaskController, (Live2DController), EnableStep, DisableStep)
};

// What the mask controllers have asked to be drawn into the mask textures in this frame. There is one from the first
// mask on.
class Live2DMaskBuffer {
  public:
    struct Drawing {
        Ref<Live2DMaskTexture> texture;
        Live2DMaskTexture::Tile tile;
        Rect place; // what the tile covers, in the model's space
        Ref<Live2DDrawable> mask;
    };

    static Live2DMaskBuffer* Instance(); // null until then
    void LateStep();                     // once, after all models

    const std::vector<Drawing>& Drawn() const { return drawn; } // what the textures show

  private:
    friend class Live2DMaskController;
    friend class Live2DMaskTexture;
    static Live2DMaskBuffer& Made();
    static void Paint(const Drawing& drawing, RenderTexture& picture);
    std::vector<Drawing> asked, drawn;
};
} // namespace Engine
