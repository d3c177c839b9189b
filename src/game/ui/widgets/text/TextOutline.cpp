/*
 * Widens the triangles of a graphic so that a shader has room to draw around each glyph, and
 * stores in spare vertex channels what that shader needs. Both modifiers read the mesh as a stream
 * of separate triangles, measure each one, push its corners outwards and write the stream back.
 * The texture coordinates move by the same distance in texels, so the glyph itself keeps its size
 * and place.
 */
#include "game/ui/widgets/text/TextOutline.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Canvas.h"

REGISTER(Game::TextOutline, MeshModifyTextGlow)

using namespace Engine;

namespace {
using Triangle = std::span<UiVertex, 3>;

struct Bounds {
    Vec2 min, max;

    Vec2 Size() const { return max - min; }

    // For each axis 1 beyond the centre, else -1.
    Vec2 SideOf(Vec2 point) const {
        const Vec2 centre = (min + max) * 0.5f;
        return {point.x > centre.x ? 1.0f : -1.0f, point.y > centre.y ? 1.0f : -1.0f};
    }
};

Bounds BoundsOf(Vec2 a, Vec2 b, Vec2 c) {
    return {{std::min({a.x, b.x, c.x}), std::min({a.y, b.y, c.y})},
            {std::max({a.x, b.x, c.x}), std::max({a.y, b.y, c.y})}};
}

// A triangle that is half of an upright quad has the same bounds as the whole quad, so both halves
// grow alike and still meet.
Bounds PlaceOf(Triangle corners) {
    return BoundsOf(corners[0].position.XY(), corners[1].position.XY(), corners[2].position.XY());
}

Bounds TexelsOf(Triangle corners) { return BoundsOf(corners[0].uv0, corners[1].uv0, corners[2].uv0); }

// A glyph without a size, such as a space, has no texture to extend.
float PerUnit(float texels, float length) { return length > 0 ? texels / length : 0; }

template <class Change>
void ChangeTriangles(UiMesh& mesh, Change change) {
    static std::vector<UiVertex> stream; // kept, so that a rebuild allocates nothing
    stream.clear();
    mesh.ReadStream(stream);
    // The bound leaves out an incomplete triangle at the end of the stream, which is written back
    // unchanged.
    for (std::size_t i = 0; i + 3 <= stream.size(); i += 3) change(Triangle(&stream[i], 3));
    mesh.SetStream(stream);
}

// How the texture coordinates change for each unit to the right (axis 0) or up (axis 1), along an edge.
Vec2 TexelSlope(const UiVertex& from, const UiVertex& to, int axis) {
    const Vec2 edge = (to.position - from.position).XY();
    // The sign makes the slope independent of the edge's direction: an edge of -10 with a texture
    // change of -0.1 still gives 0.01 to the right.
    const float sign = (axis == 0 ? edge.x : edge.y) > 0 ? 1 : -1;
    return (to.uv0 - from.uv0) * PerUnit(sign, edge.Length());
}

// Is 1 for a level edge and 0 for an upright one.
float Levelness(const UiVertex& from, const UiVertex& to) {
    return std::abs((to.position - from.position).XY().Normalized().x);
}
} // namespace

void Game::TextOutline::ModifyMesh(UiMesh& mesh) {
    // A disabled outline still fills the channels, but with no growth.
    const Vec2 distance = IsEnabled() ? OutlineDistance : Vec2{};
    ChangeTriangles(mesh, [&](Triangle corners) {
        // Both bounds are taken before the loop, which moves the corners that they are measured
        // from.
        const Bounds place = PlaceOf(corners);
        const Bounds texels = TexelsOf(corners);
        const Vec2 perUnit{PerUnit(texels.Size().x, place.Size().x), PerUnit(texels.Size().y, place.Size().y)};

        for (UiVertex& vertex : corners) {
            const Vec2 growth = place.SideOf(vertex.position.XY()) * distance;
            vertex.position += Vec3{growth.x, growth.y, 0};
            // A glyph 10 wide that covers 0.1 of the texture has 0.01 for each unit, so a distance
            // of 1 moves its left side from 0.1 to 0.09.
            vertex.uv0 += texels.SideOf(vertex.uv0) * distance * perUnit;
            vertex.uv1 = texels.min;
            vertex.uv2 = texels.max;
            vertex.uv3 = distance;
            vertex.tangent = {OutlineColor.r, OutlineColor.g, OutlineColor.b, OutlineColor.a};
        }
    });
}

void Game::TextOutline::AddShaderChannels() {
    constexpr int threeUvsAndTangent = 0b10111;
    const Ref<Canvas> canvas = Target() ? Canvas::Of(Object()) : nullptr;
    // Adds to the channels, so those that others have asked for stay on.
    if (canvas) canvas->extraChannels |= threeUvsAndTangent;
}

void MeshModifyTextGlow::ModifyMesh(UiMesh& mesh) {
    ChangeTriangles(mesh, [&](Triangle corners) {
        const Bounds place = PlaceOf(corners);
        const Bounds texels = TexelsOf(corners);
        // Takes corner 1 as the right angle, so the edges 0 to 1 and 1 to 2 are the two sides and
        // the diagonal is not used. The more level side gives the slope for x, the other the slope
        // for y.
        const int level = Levelness(corners[0], corners[1]) > Levelness(corners[1], corners[2]) ? 0 : 1;
        const int upright = 1 - level;
        const Vec2 perX = TexelSlope(corners[level], corners[level + 1], 0);
        const Vec2 perY = TexelSlope(corners[upright], corners[upright + 1], 1);

        for (UiVertex& vertex : corners) {
            const Vec2 growth = place.SideOf(vertex.position.XY()) * m_size;
            // Each slope is a whole vector, so the extension is also right for a glyph that lies
            // turned in the texture.
            const Vec2 extension = perX * growth.x + perY * growth.y;
            vertex.position = {vertex.position.x + growth.x, vertex.position.y + growth.y, m_glowColor.a};
            vertex.uv0 += extension;
            vertex.uv1 = {std::abs(extension.x), std::abs(extension.y)};
            vertex.normal = {m_glowColor.r, m_glowColor.g, m_glowColor.b};
            vertex.tangent = {texels.min.x, texels.min.y, texels.max.x, texels.max.y};
        }
    });
}
