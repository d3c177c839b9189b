/*
 * Declares the graphics that show a picture: Image takes a sprite, which an override can cover,
 * and RawImage takes a texture with a chosen part of it. Both supply MainTexture and Fill to
 * Graphic, which calls them when it rebuilds and paints.
 */
#pragma once
#include "engine/render/Sprite.h"
#include "engine/ui/Graphic.h"

namespace Engine {
// Simple ignores the share, the way and the end of the fill; they matter only for Filled.
DEFINE_ENUM(ImageKind, int, Simple, Filled)
DEFINE_ENUM(FillWay, int, Horizontal, Vertical, Radial) // radial: clockwise from the top

// A sprite, or a plain rectangle in its colour.
class Image : public Graphic {
  public:
    const Ref<Engine::Sprite>& Sprite() const { return sprite; }

    void SetSprite(const Ref<Engine::Sprite>& value) { Show(sprite, value); } // also fetches the same one anew

    // Covers the sprite until it is cleared.
    const Ref<Engine::Sprite>& OverrideSprite() const { return overrideSprite; }

    void SetOverrideSprite(const Ref<Engine::Sprite>& value) { Show(overrideSprite, value); }

    // Null when neither is set; the image is then a plain rectangle unless the material brings a
    // texture.
    const Ref<Engine::Sprite>& ShownSprite() const { return overrideSprite ? overrideSprite : sprite; }

    Ref<Texture> MainTexture() const override;

    float FillShare() const { return fillShare; }

    void SetFillShare(float value);
    void TakeSpriteSize(); // a canvas unit is a texel
    // Empty without a sprite; otherwise axis 0 asks for its width and any other for its height.
    std::optional<LayoutWish> Wish(int axis) const override;

    UI_SETTING(ImageKind, Kind, kind, ImageKind::Simple)
    UI_SETTING(Engine::FillWay, FillWay, fillWay, Engine::FillWay::Horizontal)
    UI_SETTING(bool, FillsFromEnd, fillsFromEnd, false) // from the right or the top; radial: counter-clockwise
    UI_SETTING(bool, KeepsAspect, keepsAspect, false)

  protected:
    void Fill(UiMesh& mesh) override;

  private:
    // `place` is the member to set, so both setters take the same path.
    void Show(Ref<Engine::Sprite>& place, const Ref<Engine::Sprite>& value);
    void FillRadial(UiMesh& mesh, const Engine::Rect& place, const Engine::Rect& uv) const;
    Ref<Engine::Sprite> sprite, overrideSprite;
    // From 0 to 1, as SetFillShare clamps it. At 0 a Filled image has no mesh at all.
    float fillShare = 1;

    DESCRIBE_CLASS(Image, (Graphic)) {
        DESCRIBE_SETTING(Image, Sprite, sprite)
        DESCRIBE_SETTING(Image, OverrideSprite, overrideSprite)
        DESCRIBE_SETTING(Image, FillShare, fillShare)
        DESCRIBE_SETTING(Image, Kind, kind)
        DESCRIBE_SETTING(Image, FillWay, fillWay)
        DESCRIBE_SETTING(Image, FillsFromEnd, fillsFromEnd)
        DESCRIBE_SETTING(Image, KeepsAspect, keepsAspect)
        MEMBERS(Image, ShownSprite, TakeSpriteSize)
    }
};

// Any texture, or null.
class RawImage : public Graphic {
  public:
    const Ref<Engine::Texture>& Texture() const { return texture; }

    void SetTexture(const Ref<Engine::Texture>& value);

    // On null, Paint falls back to the texture of the material.
    Ref<Engine::Texture> MainTexture() const override { return texture; }

    void TakeTextureSize();

    // It goes into the quad unchanged as texture coordinates: 0, 0, 0.5, 1 shows the left half.
    UI_SETTING(Engine::Rect, Part, part, 0, 0, 1, 1) // of the texture

  protected:
    void Fill(UiMesh& mesh) override { mesh.AddQuad(Rect().Area(), part, Color()); }

  private:
    Ref<Engine::Texture> texture;

    DESCRIBE_CLASS(RawImage, (Graphic)) {
        DESCRIBE_SETTING(RawImage, Texture, texture)
        DESCRIBE_SETTING(RawImage, Part, part)
        MEMBERS(RawImage, TakeTextureSize)
    }
};
} // namespace Engine
