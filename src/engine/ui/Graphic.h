#pragma once
#include "engine/math/Color.h"
#include "engine/render/Material.h"
#include "engine/routine/Event.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiMesh.h"
#include "engine/ui/UiPart.h"

namespace Engine {
class Painter;

// Whatever is drawn on a canvas. Its mesh is made anew before the next drawing once it is marked dirty.
class Graphic : public UiPart {
  public:
    const Engine::Color& Color() const { return color; }

    void SetColor(const Engine::Color& value);
    bool takesHits = true;         // else pointers reach what lies behind
    Event<void()> onVerticesDirty; // runs inside the change

    const Ref<Engine::Material>& Material() const { return material; } // its own; null means the default one

    void SetMaterial(const Ref<Engine::Material>& value);
    // What it is drawn with. Below a mask that is a hidden copy, which can be written to.
    Ref<Engine::Material> DrawnMaterial();

    virtual Ref<Texture> MainTexture() const { return {}; }

    void MarkVertices();

    void MarkMaterial() { isMaterialDirty = true; }

    const UiMesh& Mesh(); // brought up to date

    // Its own test, after that of its rectangle. Where it says no, what lies behind is hit.
    virtual bool IsHit(Vec2 screenPoint, const Ref<Camera>& camera) { return true; }

    virtual void Paint(Painter& painter, Engine::Color tint);

    void Changed() override;
    void Destroyed() override;

  protected:
    virtual void Fill(UiMesh& mesh) = 0;

    virtual std::uint32_t Version() const { return 0; } // another one makes the mesh dirty

  private:
    bool IsMasked() const;
    Engine::Color color = Engine::Color::White;
    Ref<Engine::Material> material;
    Ref<Engine::Material> copy, copied;
    UiMesh mesh;
    Vec2 filledSize;
    std::uint32_t filledVersion = 0;
    bool isDirty = true, isMaterialDirty = false;

    DESCRIBE_CLASS(Graphic, (UiPart)) {
        DESCRIBE_SETTING(Graphic, Color, color)
        d.Member("material", &Graphic::material, Hidden);
        d.Property("material", &Graphic::Material, &Graphic::SetMaterial);
        d.Member("onVerticesDirty", &Graphic::onVerticesDirty, NotSaved);
        MEMBERS(Graphic, takesHits, DrawnMaterial, MainTexture, MarkVertices, MarkMaterial)
    }
};

// Takes hits and draws nothing.
class HitArea final : public Graphic {
  protected:
    void Fill(UiMesh& mesh) override {}
    DESCRIBE(HitArea, (Graphic))
};

// Cuts off what lies below its object and outside its rectangle.
class Mask final : public UiPart {
  public:
    void ApplyBelow(UiScope& scope) const override;
    DESCRIBE(Mask, (UiPart))
};

// Changes the mesh of the graphic on its object, at each rebuild and also while it is disabled: it decides by itself.
class MeshModifier : public UiPart {
  public:
    virtual void ModifyMesh(UiMesh& mesh) = 0;

    Ref<Graphic> Target() const { return Object()->Get<Graphic>(); }

    void Changed() override;

  private:
    DESCRIBE(MeshModifier, (UiPart), Target)
};

// A copy of the graphic behind it.
class Shadow : public MeshModifier {
  public:
    void ModifyMesh(UiMesh& mesh) override;

    UI_SETTING(Engine::Color, Color, color, 0, 0, 0, 0.5f)
    UI_SETTING(Vec2, Offset, offset, 1, -1)

  protected:
    void AddCopies(UiMesh& mesh, std::span<const Vec2> offsets) const;

  private:
    DESCRIBE_CLASS(Shadow, (MeshModifier)) {
        DESCRIBE_SETTING(Shadow, Color, color)
        DESCRIBE_SETTING(Shadow, Offset, offset)
    }
};

// A copy towards each corner.
class Outline final : public Shadow {
  public:
    void ModifyMesh(UiMesh& mesh) override;

  private:
    DESCRIBE(Outline, (Shadow))
};
} // namespace Engine
