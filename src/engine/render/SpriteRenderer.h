/*
 * Describes a renderer that shows one sprite, with a colour, mirroring and a size that can be set
 * apart from the sprite's own.
 */
#pragma once
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"

namespace Engine {
class SpriteRenderer final : public Renderer {
  public:
    Ref<Engine::Sprite> sprite;
    Color color = Color::White;
    bool flipsX = false, flipsY = false;

    Vec2 Size() const; // as drawn, in the object's units: the sprite's own unless set

    void SetSize(Vec2 value) { size = value; }

    Box LocalBounds() const override;

    int DefaultQueue() const override { return Material::Transparent; }

    void Paint(Painter& painter) const override;

  private:
    // The size as it was set; read Size() for the one that is drawn.
    Vec2 size;

    DESCRIBE_CLASS(SpriteRenderer, (Renderer)) {
        MEMBERS(SpriteRenderer, sprite, color, flipsX, flipsY)
        d.Member("size", &SpriteRenderer::size, Hidden);
        // Shares its name with the raw field above, but goes through Size() and so reads the drawn
        // size.
        d.Property("size", &SpriteRenderer::Size, &SpriteRenderer::SetSize);
    }
};
} // namespace Engine
