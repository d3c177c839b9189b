/*
 * Builds the mesh of a sprite or texture that fills its rectangle. Image::Fill first fits the
 * place to the picture's aspect, then cuts place and texture coordinates alike for a partial fill,
 * or leaves a radial one to FillRadial. The setters mark what has to be rebuilt.
 */
#include "engine/ui/Image.h"
#include "engine/reflect/Register.h"

namespace Engine {
REGISTER(Image, RawImage)

void Image::Show(Ref<Engine::Sprite>& place, const Ref<Engine::Sprite>& value) {
    place = value;
    MarkMaterial();
    // There is no test for an equal value, so setting the same sprite again still rebuilds.
    Changed();
}

Ref<Texture> Image::MainTexture() const { return ShownSprite() ? ShownSprite()->Texture() : nullptr; }

void Image::SetFillShare(float value) {
    // Only NaN differs from itself; it becomes 0, as Clamp01 need not catch it.
    value = value == value ? Clamp01(value) : 0;
    if (value == fillShare) return;
    fillShare = value;
    MarkVertices();
}

void Image::TakeSpriteSize() {
    if (!ShownSprite()) return;
    UiRect& rect = Rect();
    rect.SetAnchorMax(rect.AnchorMin());
    rect.SetSize(ShownSprite()->Area().Size());
}

std::optional<LayoutWish> Image::Wish(int axis) const {
    if (!ShownSprite()) return {};
    Vec2 size = ShownSprite()->Area().Size();
    return LayoutWish{0, axis == 0 ? size.x : size.y, 0};
}

void Image::Fill(UiMesh& mesh) {
    Engine::Rect place = Rect().Area(), uv = ShownSprite() ? ShownSprite()->Uv() : Engine::Rect{0, 0, 1, 1};
    if (Vec2 picture = ShownSprite() ? ShownSprite()->Area().Size() : Vec2();
        keepsAspect && picture.x > 0 && picture.y > 0) {
        // A picture of 200 x 100 in a place of 100 x 100 is scaled by 0.5 to 100 x 50. The pivot
        // shares out the 50 left over: at 0.5 the picture starts 25 up.
        Vec2 size = picture * std::min(place.width / picture.x, place.height / picture.y);
        Vec2 start = place.Min() + (place.Size() - size) * Rect().Pivot();
        place = {start.x, start.y, size.x, size.y};
    }
    if (kind == ImageKind::Filled) {
        if (fillShare <= 0) return;
        // A full turn needs no fan and ends as the plain quad below.
        if (fillWay == Engine::FillWay::Radial && fillShare < 1) return FillRadial(mesh, place, uv);
        auto cut = [&](float& start, float& length) {
            // The start moves before the length shrinks. A share of 0.25 on a width of 100 gives
            // 75 and 25.
            if (fillsFromEnd) start += length * (1 - fillShare);
            length *= fillShare;
        };
        for (Engine::Rect* rect : {&place, &uv}) {
            if (fillWay == Engine::FillWay::Horizontal) cut(rect->xMin, rect->width);
            if (fillWay == Engine::FillWay::Vertical) cut(rect->yMin, rect->height);
        }
    }
    mesh.AddQuad(place, uv, Color());
}

// A fan from the middle to the edge: corners at every eighth of the turn, and one where the fill ends.
void Image::FillRadial(UiMesh& mesh, const Engine::Rect& place, const Engine::Rect& uv) const {
    auto add = [&](Vec2 share) {
        Vec2 at = place.Min() + place.Size() * share;
        mesh.vertices.push_back({.position = {at.x, at.y, 0}, .color = Color(), .uv0 = uv.Min() + uv.Size() * share});
    };
    // The middle must be vertex 0 for the indices below, so the mesh has to be empty here, as
    // Mesh() leaves it.
    add({0.5f, 0.5f});
    for (int i = 0;; ++i) {
        // A share of 0.3 stops at the turns 0, 0.125, 0.25 and 0.3, which makes three triangles.
        float turn = std::min(static_cast<float>(i) / 8, fillShare), angle = turn * 2 * Pi;
        Vec2 way{Sin(angle) * (fillsFromEnd ? -1.0f : 1.0f), Cos(angle)};
        float reach = std::max(__builtin_fabsf(way.x), __builtin_fabsf(way.y));
        // Dividing by the longer side pushes the point out to the edge: at an eighth of a turn
        // both parts are about 0.707, and the point lands on the corner (1, 1).
        add(Vec2{0.5f, 0.5f} + way / (2 * reach));
        if (i > 0) mesh.triangles.insert(mesh.triangles.end(), {0, i, i + 1});
        if (turn >= fillShare) break;
    }
}

void RawImage::SetTexture(const Ref<Engine::Texture>& value) {
    texture = value;
    MarkMaterial();
    Changed();
}

void RawImage::TakeTextureSize() {
    if (!texture) return;
    UiRect& rect = Rect();
    rect.SetAnchorMax(rect.AnchorMin());
    rect.SetSize({static_cast<float>(texture->Width()), static_cast<float>(texture->Height())});
}
} // namespace Engine
