#pragma once
#include "engine/ui/Graphic.h"

namespace Game {
// Prepares a graphic's triangles for the outline shader: each grows by the outline's thickness, and carries its glyph's
// texture rectangle (uv1, uv2), the thickness (uv3) and the colour (tangent). While disabled, the thickness is zero.
class TextOutline : public Engine::MeshModifier {
  public:
    Engine::Color OutlineColor = Engine::Color::Black;
    Engine::Vec2 OutlineDistance{1, 1};

    void ModifyMesh(Engine::UiMesh& mesh) override;
    // Makes the canvas carry the vertex channels that the shader reads.
    void AddShaderChannels();

    void Started() override { AddShaderChannels(); }

    DESCRIBE(TextOutline, (Engine::MeshModifier), OutlineColor, OutlineDistance, AddShaderChannels)
};
} // namespace Game

// Prepares a graphic's triangles for the glow shader: each grows by the glow's size, and carries its texture extension
// (uv1), its glyph's texture rectangle (tangent) and the colour (normal, with the alpha in z).
class MeshModifyTextGlow : public Engine::MeshModifier {
  public:
    float m_size = 3;
    Engine::Color m_glowColor;

    void ModifyMesh(Engine::UiMesh& mesh) override;

    DESCRIBE(MeshModifyTextGlow, (Engine::MeshModifier), m_size, m_glowColor)
};
