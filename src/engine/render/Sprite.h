#pragma once
#include "engine/render/Texture.h"

namespace Engine {
// A rectangle of a texture, in its pixels, with the point that it is held by.
class Sprite final : public Asset {
  public:
    Sprite() = default;
    // The pivot's parts run from 0 to 1 over the rectangle; (0.5, 0.5) is the middle.
    Sprite(const Ref<Engine::Texture>& texture, const Rect& area, Vec2 pivot = {0.5f, 0.5f}, float texelsToUnit = 100,
           std::string name = {});

    const Ref<Engine::Texture>& Texture() const { return texture; }

    const Rect& Area() const { return area; }

    Vec2 Pivot() const { return pivot; }

    float TexelsToUnit() const { return texelsToUnit; }

    Vec2 Size() const { return area.Size() / texelsToUnit; } // in world units

    Rect Uv() const;                   // the area as texture coordinates, 0 to 1
    std::vector<Vec2> Corners() const; // texture coordinates: bottom left, top left, top right, bottom right

  private:
    Ref<Engine::Texture> texture;
    Rect area;
    Vec2 pivot{0.5f, 0.5f};
    float texelsToUnit = 100;

    DESCRIBE_CLASS(Sprite, (Asset)) {
        MEMBERS(Sprite, Size, Uv, Corners)
        d.Property("texture", &Sprite::Texture);
        d.Property("area", &Sprite::Area);
        d.Property("pivot", &Sprite::Pivot);
        d.Property("texelsToUnit", &Sprite::TexelsToUnit);
    }
};
} // namespace Engine
