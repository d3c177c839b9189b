#pragma once
#include "engine/math/Box.h"
#include "engine/render/InstanceList.h"
#include "engine/render/Material.h"

namespace Engine {
class Painter;

DEFINE_ENUM(ShadowCasting, int, Off, On, TwoSided, ShadowsOnly)

// Whatever a camera can see. Switched off, its object goes on acting unseen.
class Renderer : public Component, public InstanceList<Renderer> {
  public:
    Renderer() = default;
    ~Renderer() override;

    int sortingOrder = 0; // higher ones are drawn later
    ShadowCasting castsShadows = ShadowCasting::On;
    bool receivesShadows = true, usesLightProbes = true;
    int lightmap = -1;              // index; -1 for none
    Vec4 lightmapPlace{1, 1, 0, 0}; // scale and offset

    // The shared materials, by slot, are the assets themselves. A slot may be empty.
    using Materials = std::vector<Ref<Material>>;

    const Materials& SharedMaterials() const { return materials; }

    void SetSharedMaterials(Materials value) { materials = std::move(value); }

    Ref<Material> SharedMaterial() const { return materials.empty() ? nullptr : materials.front(); }

    void SetSharedMaterial(const Ref<Material>& value);
    // Copies for this renderer alone, made at the first reading; the same objects from then on.
    const Materials& OwnMaterials();
    Ref<Material> OwnMaterial(int slot = 0); // null for an empty or missing slot

    // Values that lie over those of the materials: of all slots, or of one.
    void ReadOverrides(ShaderValues& into, int slot = -1) const;
    void SetOverrides(const ShaderValues& values, int slot = -1);

    bool HasOverrides() const { return !overrides.empty(); }

    Box Bounds() const; // in the world

    bool IsVisible() const { return seenIn == lastPass; } // to any camera in the last pass

    void Destroyed() override { EndOwnMaterials(); }

    virtual Box LocalBounds() const { return {}; }

    virtual bool IsInWorldSpace() const { return false; } // its local bounds are the world's

    virtual int DefaultQueue() const { return Material::Solid; } // without a material

    virtual void Paint(Painter& painter) const {}

  private:
    friend class Drawing;
    static std::uint32_t lastPass;
    void EndOwnMaterials();

    Materials materials, copies;
    std::map<int, ShaderValues> overrides;
    std::uint32_t seenIn = UINT32_MAX;

    DESCRIBE_CLASS(Renderer, (Component)) {
        MEMBERS(Renderer, sortingOrder, castsShadows, receivesShadows, usesLightProbes, lightmap, lightmapPlace,
                IsVisible, HasOverrides)
        d.Member("materials", &Renderer::materials, Hidden);
        d.Property("materials", &Renderer::OwnMaterials, &Renderer::SetSharedMaterials);
        d.Property("sharedMaterials", &Renderer::SharedMaterials, &Renderer::SetSharedMaterials);
        d.Property("sharedMaterial", &Renderer::SharedMaterial, &Renderer::SetSharedMaterial);
        d.Member("OwnMaterial", &Renderer::OwnMaterial, Defaults(0));
        d.Property("bounds", &Renderer::Bounds);
    }
};
} // namespace Engine
