#pragma once
#include "engine/render/Renderer.h"

namespace Engine {
// A line of text in the world; its object is at the start of the base line.
class TextMesh final : public Renderer {
  public:
    std::string text;
    Color color = Color::White;
    float height = 1; // of the line, in the object's units

    Box LocalBounds() const override;

    int DefaultQueue() const override { return Material::Transparent; }

    void Paint(Painter& painter) const override;

  private:
    DESCRIBE(TextMesh, (Renderer), text, color, height)
};
} // namespace Engine
