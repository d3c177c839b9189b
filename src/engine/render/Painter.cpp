/*
 * Paints triangles into a picture in memory, pixel by pixel. Shapes are split into triangles;
 * Triangle brings the corners into clip space, lights them and cuts them at the near plane, and
 * Fill paints what is left. The space set by SetSpace and the area set by SetClip apply to
 * whatever is painted afterwards. SurfaceOf turns a renderer's material and overrides into the
 * Surface that decides on texture, mask, depth and blending.
 */
#include "engine/render/Painter.h"
#include "engine/render/Camera.h"
#include "engine/render/Font.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneLight.h"
#include "engine/text/Text.h"
#include <algorithm>

namespace Engine {
// A corner on its way from Triangle to Fill. It is kept undivided because a cut at the near plane
// can then mix two corners in a straight line.
struct Painter::Clipped {
    Vec4 position;  // before the division by w
    Vec2 uv, place; // … in the stencil
    Color color;
};

Painter::Painter(RenderTexture& picture, const Camera& view)
    : canvas(picture.ToPaint()), camera(&view), worldToClip(view.Projection() * view.WorldToCamera()),
      toClip(worldToClip) {
    ResetClip();
}

Painter::Painter(RenderTexture& picture)
    : canvas(picture.ToPaint()),
      worldToClip(Matrix::Orthographic(0, float(canvas.width), 0, float(canvas.height), -1e6f, 1e6f)),
      toClip(worldToClip) {
    // Without depth values, Fill neither tests nor writes any, so later shapes cover earlier ones.
    // One unit is one pixel here.
    canvas.depth = {};
    ResetClip();
}

// Fills the whole picture, whatever the clip area is.
void Painter::Clear(Color color) { std::ranges::fill(canvas.pixels, Color32(color)); }

void Painter::ClearDepth() { std::ranges::fill(canvas.depth, 1.0f); }

void Painter::SetSpace(const Matrix& matrix) {
    toWorld = matrix;
    toClip = worldToClip * matrix;
    // A negative result means that the matrix mirrors, as a scale of (-1, 1, 1) does. Clockwise
    // corners then turn the other way, and Fill has to allow for that when it looks for the front.
    isMirrored = Dot(Cross(matrix.Column(0).XYZ(), matrix.Column(1).XYZ()), matrix.Column(2).XYZ()) < 0;
}

void Painter::ResetClip() { SetClip(Rect{0, 0, float(canvas.width), float(canvas.height)}); }

void Painter::SetClip(ClipArea pixels) {
    clip = std::move(pixels);
    const Rect& bounds = clip.Bounds();
    // The limits are whole pixels inside the picture, which keeps Fill from writing beyond its
    // edges. The exact shape of the area is asked for each pixel there.
    left = Clamp(Round(bounds.xMin), 0, canvas.width), right = Clamp(Round(bounds.XMax()), 0, canvas.width);
    bottom = Clamp(Round(bounds.yMin), 0, canvas.height), top = Clamp(Round(bounds.YMax()), 0, canvas.height);
}

void Painter::Triangle(const Corner& a, const Corner& b, const Corner& c, const Surface& surface) {
    // The place in the mask is measured in the shape's own space, before any matrix. Without a
    // mask, the unit square keeps the division below harmless.
    const Rect cut = surface.stencil ? surface.stencil->place : Rect{0, 0, 1, 1};
    auto clipped = [&](const Corner& corner) {
        Vec3 p = corner.position;
        return Clipped{toClip * Vec4{p.x, p.y, p.z, 1},
                       corner.uv * surface.scale + surface.offset,
                       {(p.x - cut.xMin) / cut.width, (p.y - cut.yMin) / cut.height},
                       corner.color * surface.color};
    };
    Color light = Color::White;
    if (surface.isLit) {
        Vec3 corners[] = {toWorld.Point(a.position), toWorld.Point(b.position), toWorld.Point(c.position)};
        // The whole triangle gets one light, by the direction of its face in the world.
        light = SceneLight::On(Cross(corners[1] - corners[0], corners[2] - corners[0]).Normalized());
    }
    // What lies before the near plane is cut off, which leaves up to four corners.
    Clipped in[] = {clipped(a), clipped(b), clipped(c)}, out[4];
    int count = 0;
    for (int i = 0; i < 3; ++i) {
        const Clipped &from = in[i], &to = in[(i + 1) % 3];
        // Positive in front of the near plane, where z > -w. Done before the division by w, which
        // could be zero or negative for points behind the camera.
        float near = from.position.z + from.position.w, next = to.position.z + to.position.w;
        if (near > 0) out[count++] = from;
        if ((near > 0) == (next > 0)) continue;
        // The share of the way at which the edge meets the plane: from 3 to -1 it is 3 / 4. The
        // divisor can't be zero, as just one of the two values is above zero.
        float t = near / (near - next);
        out[count++] = {Lerp(from.position, to.position, t), Lerp(from.uv, to.uv, t), Lerp(from.place, to.place, t),
                        Lerp(from.color, to.color, t)};
    }
    // A fan around the first corner: three corners give one triangle, four give two, and none give
    // nothing. The order of the corners is kept, so front stays front.
    for (int i = 2; i < count; ++i) Fill(out[0], out[i - 1], out[i], surface, light);
}

namespace {
struct Sampler {
    explicit Sampler(const Texture& texture)
        : pixels(texture.Pixels()), width(texture.Width()), height(texture.Height()),
          repeats(texture.wrap == TextureWrap::Repeat), smooth(texture.filter != TextureFilter::Point) {}

    Color At(double u, double v) const {
        if (pixels.empty()) return Color::Black;
        u *= width, v *= height;
        if (!smooth) return Texel(Floor(u), Floor(v));
        // Texels have their centres at halves. At u = 0.5 in a width of 4, 2 becomes 1.5, so
        // texels 1 and 2 count half each.
        u -= 0.5, v -= 0.5;
        int x = Floor(u), y = Floor(v);
        float right = float(u - x), up = float(v - y);
        return Lerp(Lerp(Texel(x, y), Texel(x + 1, y), right), Lerp(Texel(x, y + 1), Texel(x + 1, y + 1), right), up);
    }

  private:
    Color Texel(int x, int y) const {
        return pixels[std::size_t(Place(y, height)) * std::size_t(width) + std::size_t(Place(x, width))];
    }

    // The remainder of a negative number is negative, hence the second step: for -1 in a size of
    // 4, -1 + 4 gives 3. Without repeating, -1 becomes 0.
    int Place(int i, int size) const { return repeats ? (i % size + size) % size : Clamp(i, 0, size - 1); }

    std::span<const Color32> pixels;
    int width, height;
    bool repeats, smooth;
};

// The codes are floats because they come out of a material's values. A code that isn't listed
// counts as one minus alpha.
float Factor(float code, float over, float under, float alpha) {
    return code == BlendFactor::Zero          ? 0
           : code == BlendFactor::One         ? 1
           : code == BlendFactor::TargetColor ? under
           : code == BlendFactor::SourceAlpha ? alpha
                                              : 1 - alpha;
}

Color32 Blend(Color32 under, Color over, const Painter::Surface& surface) {
    float alpha = Clamp01(over.a);
    Color below = under;
    // The usual mixing also builds up the picture's alpha: 0.5 over 0.5 gives 0.75. The other ways
    // below leave it as it was.
    if (surface.target == BlendFactor::OneMinusSourceAlpha && surface.source == BlendFactor::SourceAlpha)
        return (over * alpha + below * (1 - alpha)).WithAlpha(alpha + below.a * (1 - alpha));
    auto part = [&](float o, float u) {
        // One with One adds the colours; TargetColor with Zero multiplies them.
        return o * Factor(surface.source, o, u, alpha) + u * Factor(surface.target, o, u, alpha);
    };
    return Color{part(over.r, below.r), part(over.g, below.g), part(over.b, below.b), below.a};
}

// Several shapes make one mask, so the strongest counts.
void PutChannel(Color32& pixel, int channel, float alpha) {
    std::uint8_t* parts[] = {&pixel.r, &pixel.g, &pixel.b, &pixel.a};
    std::uint8_t& part = *parts[channel & 3];
    // Goes through Color32 to get the alpha as a byte in the same way as other colours.
    part = std::max(part, Color32(Color{0, 0, 0, alpha}).a);
}

float ShareIn(const Painter::Stencil& stencil, const Sampler& sampler, Vec2 place) {
    // Outside the mask nothing shows. Put as a negation, the test also turns away coordinates that
    // aren't numbers.
    if (!(place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1)) return 0;
    Vec2 uv = stencil.part.Min() + stencil.part.Size() * place;
    Color color = sampler.At(uv.x, uv.y);
    const float parts[] = {color.r, color.g, color.b, color.a};
    return parts[stencil.channel & 3];
}
} // namespace

// Goes through the pixels around the triangle and tests each centre against the three edges. The
// same edge values then serve as the corners' shares in depth, colour and texture.
void Painter::Fill(const Clipped& a, const Clipped& b, const Clipped& c, const Surface& surface, Color light) {
    struct Point {
        double x, y, z, w; // in pixels; w is 1 by that of the corner
        const Clipped* corner;
    };

    auto place = [&](const Clipped& corner) {
        double w = 1.0 / corner.position.w;
        return Point{(corner.position.x * w + 1) / 2 * canvas.width, (corner.position.y * w + 1) / 2 * canvas.height,
                     corner.position.z * w, w, &corner};
    };
    Point p[] = {place(a), place(b), place(c)};
    auto area = [](const Point& s, const Point& e, double x, double y) {
        // Twice the signed area of s, e and the point, positive if the point lies to the left of
        // the way from s to e, with y going up.
        return (e.x - s.x) * (y - s.y) - (e.y - s.y) * (x - s.x);
    };
    double whole = area(p[0], p[1], p[2].x, p[2].y);
    // A triangle without area covers no pixel, and whole is a divisor further down.
    if (!(whole != 0)) return;
    // With y going up, a negative area means clockwise. A mirroring space and inverted culling
    // each turn the answer round, and together they cancel out.
    bool isFront = (whole < 0) != (isMirrored != Camera::invertsCulling); // clockwise
    if (!isFront && !surface.hasBackSide) return;
    // From here on the corners run counterclockwise, so inside means positive at all three edges.
    // The front had to be decided before this swap.
    if (whole < 0) std::swap(p[1], p[2]), whole = -whole;

    auto [minX, maxX] = std::minmax({p[0].x, p[1].x, p[2].x});
    auto [minY, maxY] = std::minmax({p[0].y, p[1].y, p[2].y});
    int x0 = std::max(left, Floor(minX)), x1 = std::min(right, Ceil(maxX));
    int y0 = std::max(bottom, Floor(minY)), y1 = std::min(top, Ceil(maxY));
    std::optional<Sampler> sampler, stencil;
    if (surface.texture) sampler.emplace(*surface.texture);
    if (surface.stencil && surface.stencil->texture) stencil.emplace(*surface.stencil->texture);
    // A pixel in the middle of an edge belongs to one of its two triangles only.
    auto isIn = [](double side, const Point& s, const Point& e) {
        // Two neighbours run along their common edge in opposite directions, and this accepts a
        // centre on the edge for just one direction. Otherwise see-through shapes would show a
        // seam, painted twice or not at all.
        return side > 0 || (side == 0 && (e.y < s.y || (e.y == s.y && e.x < s.x)));
    };
    for (int y = y0; y < y1; ++y)
        for (int x = x0; x < x1; ++x) {
            double side[3];
            bool inside = true;
            for (int i = 0; i < 3 && inside; ++i) {
                // The edge opposite corner i, so side[i] / whole is that corner's share: 1 at the
                // corner and 0 on the edge.
                const Point &s = p[(i + 1) % 3], &e = p[(i + 2) % 3];
                side[i] = area(s, e, x + 0.5, y + 0.5);
                inside = isIn(side[i], s, e);
            }
            if (!inside || !clip.IsInside({float(x) + 0.5f, float(y) + 0.5f})) continue;
            std::size_t at = std::size_t(y) * std::size_t(canvas.width) + std::size_t(x);
            // After the division by w, depth changes evenly across the picture, so the plain
            // shares will do.
            auto depth = float((p[0].z * side[0] + p[1].z * side[1] + p[2].z * side[2]) / whole);
            if (depth > 1) continue;
            bool hasDepth = surface.testsDepth && !canvas.depth.empty();
            // Equal depth passes, so a second layer on the same triangles is still painted.
            if (hasDepth && depth > canvas.depth[at]) continue;

            double share[3], w = 0;
            // Colour and uv don't change evenly across the picture, so the shares are weighted by
            // 1 / w. Halfway between corners with w of 1 and 3, the shares are 0.5 and 0.167,
            // which makes 3/4 for the nearer corner and 1/4 for the other.
            for (int i = 0; i < 3; ++i) w += share[i] = side[i] * p[i].w;
            Color color;
            double u = 0, v = 0;
            Vec2 inStencil;
            for (int i = 0; i < 3; ++i) {
                double part = share[i] / w;
                color = color + p[i].corner->color * float(part);
                u += p[i].corner->uv.x * part, v += p[i].corner->uv.y * part;
                if (stencil) inStencil += p[i].corner->place * float(part);
            }
            if (sampler) color = color * sampler->At(u, v);
            // Leaves before any depth is written, so that what lies behind the hole can still be
            // painted.
            if (surface.isCutOut && color.a < 0.5f) continue;
            if (stencil) {
                color.a *= ShareIn(*surface.stencil, *stencil, inStencil);
                if (color.a <= 0) continue;
            }
            if (surface.onlyChannel >= 0) {
                PutChannel(canvas.pixels[at], surface.onlyChannel, color.a);
                // A mask takes the alpha alone, without light, blending or depth.
                continue;
            }
            color = color * light;
            if (surface.isTransparent) {
                canvas.pixels[at] = Blend(canvas.pixels[at], color, surface);
                // Depth stays as it was, so a see-through shape doesn't hide what is painted
                // behind it later.
                continue;
            }
            canvas.pixels[at] = color.WithAlpha(1);
            if (hasDepth) canvas.depth[at] = depth;
        }
}

// The numbers aren't checked against the corners here, so the caller must pass ones that fit.
void Painter::Triangles(std::span<const Corner> corners, std::span<const int> triangles, const Surface& surface) {
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
        Triangle(corners[std::size_t(triangles[i])], corners[std::size_t(triangles[i + 1])],
                 corners[std::size_t(triangles[i + 2])], surface);
}

std::vector<Painter::Corner> Painter::CornersOf(const Mesh& mesh, std::span<const Vec3> vertices) {
    std::vector<Corner> corners(vertices.size());
    for (std::size_t i = 0; i < corners.size(); ++i) {
        // Places come from the vertices passed in, which may be posed, while uv and colours come
        // from the mesh. Corners beyond the end of those arrays keep the defaults.
        corners[i].position = vertices[i];
        if (i < mesh.data.uv.size()) corners[i].uv = mesh.data.uv[i];
        if (i < mesh.data.colors.size()) corners[i].color = mesh.data.colors[i];
    }
    return corners;
}

void Painter::Quad(const std::array<Corner, 4>& corners, const Surface& surface) {
    // The corners must go around the shape in order, as the two triangles meet along the line from
    // 0 to 2.
    Triangles(corners, std::array{0, 1, 2, 0, 2, 3}, surface);
}

void Painter::Rectangle(const Rect& place, const Surface& surface, const Rect& uv) {
    // Goes from the lower left corner up and around clockwise, which is the front.
    Quad({{{{place.xMin, place.yMin, 0}, {uv.xMin, uv.yMin}},
           {{place.xMin, place.YMax(), 0}, {uv.xMin, uv.YMax()}},
           {{place.XMax(), place.YMax(), 0}, {uv.XMax(), uv.YMax()}},
           {{place.XMax(), place.yMin, 0}, {uv.XMax(), uv.yMin}}}},
         surface);
}

Vec2 Painter::Text(Font& font, int size, std::string_view text, Vec2 start, Color color) {
    while (!text.empty()) {
        const Font::Glyph& glyph = font.GlyphOf(Engine::Text::TakeCharacter(text), size);
        // A glyph without a picture still moves the pen on. The returned place is where further
        // text would continue.
        if (glyph.picture)
            Rectangle({start.x + float(glyph.offset.x), start.y + float(glyph.offset.y), float(glyph.picture->Width()),
                       float(glyph.picture->Height())},
                      color, glyph.picture);
        start.x += float(glyph.advance);
    }
    return start;
}

Painter::Surface Painter::SurfaceOf(const Renderer& renderer, int slot) const {
    const auto& materials = renderer.SharedMaterials();
    Ref<Material> material = std::size_t(slot) < materials.size() ? materials[std::size_t(slot)] : nullptr;
    if (!material) material = Material::Default();
    // Works on a copy, so the overrides never reach the shared material. Those for the whole
    // renderer go on first and those for the slot second, so that the slot's are laid on last.
    ShaderValues values = *material, over;
    renderer.ReadOverrides(over);
    values.Put(over);
    renderer.ReadOverrides(over, slot);
    values.Put(over);

    Surface surface;
    surface.texture = values.GetTexture("_MainTex");
    if (surface.texture) surface.offset = values.GetOffset("_MainTex"), surface.scale = values.GetScale("_MainTex");
    for (const char* name : {"_Color", "_TintColor"})
        if (values.IsSet(name)) surface.color = surface.color * values.GetColor(name);
    if (values.IsSet("_SrcColor")) surface.source = values.GetFloat("_SrcColor");
    if (values.IsSet("_DstColor")) surface.target = values.GetFloat("_DstColor");
    if (Ref<Texture> mask = values.GetTexture("_MaskTexture")) {
        Vec4 tile = values.GetVector("_MaskTile"), place = values.GetVector("_MaskPlace");
        surface.stencil = Stencil{mask,
                                  Cut(tile.x),
                                  {tile.y * tile.w, tile.z * tile.w, tile.w, tile.w},
                                  {place.x, place.y, place.z, place.w}};
    }
    // The queue alone decides the kind. Above CutOut, surfaces are blended, unlit and seen from
    // both sides; those at CutOut or below are lit and seen from the front.
    surface.isTransparent = material->Queue() > Material::CutOut;
    surface.isCutOut = material->Queue() == Material::CutOut;
    surface.isLit = !surface.isTransparent;
    surface.hasBackSide = surface.isTransparent;
    return surface;
}
} // namespace Engine
