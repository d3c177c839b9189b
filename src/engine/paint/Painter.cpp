/*
 * Turns corners, quads, rectangles and text into shapes that wait in a render texture's queue.
 * They all lead to Triangles, which offers solid surfaces to SmallTriangles first, splits what
 * lamps light unevenly, brings the corners to the screen, tries a FlatMesh and leaves the rest to
 * a Rasterizer. The space and the clip stay in force until they are set again, so they must be set
 * before the shapes they are meant for. SurfaceOf stands apart: it reads from a renderer's
 * material how its triangles should look.
 */
#include "engine/paint/Painter.h"
#include "engine/paint/FlatMesh.h"
#include "engine/paint/PixelWords.h"
#include "engine/paint/Rasterizer.h"
#include "engine/paint/SmallTriangles.h"
#include "engine/render/Camera.h"
#include "engine/render/Font.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneLight.h"
#include "engine/text/Text.h"
#include <algorithm>

namespace Engine {
namespace {
// The values of a material that the painter shows.
constexpr int MaxLampHalvings = 12; // of a large triangle that a lamp lights unevenly

// SurfaceOf keeps one static object of these, so the names are made only once.
struct SurfaceNames {
    ValueName mainTexture = "_MainTex";
    ValueName color = "_Color";
    ValueName tint = "_TintColor";
    ValueName secondTint = "_TintColor1";
    ValueName emissive = "_Emissive";
    ValueName source = "_SrcColor";
    ValueName target = "_DstColor";
    ValueName mask = "_MaskTexture";
    ValueName maskTile = "_MaskTile";
    ValueName maskPlace = "_MaskPlace";
    ValueName fadesByUv2 = "_FadeByUv2";

    // States that a player must see.
    ValueName emissiveTint = "_EmissiveTint";
    ValueName freezing = "_FreezeMix";
    ValueName dissolving = "_echoMix";
    ValueName grey = "_GrayFactor";
    std::array<ValueName, 7> aims{"_Diffice_Color", "_Emissioncolor", "_eissian_color", "_Backcolor",
                                  "_emissioncolor", "_Basecolor1",    "_Basecolor2"};
};

// Clears the depth as a shape in the queue, so that it is done in rows like the painting itself.
// Its canvas must have a depth, which ClearDepth checks.
class BlankDepth final : public ShapeQueue::Shapes {
  public:
    explicit BlankDepth(const RenderTexture::Canvas& target) : canvas(target) {
        area = {0, canvas.width, 0, canvas.height};
        // A pixel counts a quarter here, against 4 for one that a FlatMesh paints. A depth of 640
        // by 480 makes an effort of 76800.
        effort = static_cast<double>(canvas.depth.size()) / 4;
    }

    void Fill(int firstRow, int endRow) const override {
        const auto row = [this](int y) { return canvas.depth.begin() + std::ptrdiff_t(y) * canvas.width; };
        std::fill(row(firstRow), row(endRow), 1.0f);
    }

  private:
    RenderTexture::Canvas canvas;
};

constexpr Color Ice{0.6f, 0.85f, 1, 1};
constexpr float Dissolved = 1.2f; // the value at which nothing is left; 0 shows all
} // namespace

// A corner on its way to the screen. It keeps the place before the division as well, since the
// near plane can only be handled there.
struct Painter::Clipped {
    Vec4 position;             // before the division by w
    Rasterizer::Vertex vertex; // its place on the screen is valid only beyond the near plane

    // Positive for what can be seen: z = -0.5 with w = 2 gives 1.5, but z = -3 with w = 2 gives
    // -1. After the division the plane lies at a depth of -1.
    float BeyondNearPlane() const { return position.z + position.w; }

    void Project(Int2 size) {
        const float inverseW = 1 / position.w;
        // Rounding to a grid lets corners that should share a line get exactly equal values, which
        // AreUpright relies on when it compares them with ==.
        vertex.x = SmallTriangles::OnGrid(position.x * inverseW, size.x) / SmallTriangles::Subpixels;
        vertex.y = SmallTriangles::OnGrid(position.y * inverseW, size.y) / SmallTriangles::Subpixels;
        vertex.depth = position.z * inverseW;
        vertex.inverseW = inverseW;
    }

    // Returns where the edge to another corner crosses the near plane.
    Clipped CutAtNearPlane(const Clipped& to, Int2 size) const {
        // The two corners must lie on different sides, or the divisor may be 0. With 1.5 here and
        // -0.5 there, t is 1.5 / 2 = 0.75. Mixing is right only before the division by w, while
        // the values still vary linearly along the edge.
        const float t = BeyondNearPlane() / (BeyondNearPlane() - to.BeyondNearPlane());
        Clipped cut{Lerp(position, to.position, t),
                    {.uv = Lerp(vertex.uv, to.vertex.uv, t),
                     .inStencil = Lerp(vertex.inStencil, to.vertex.inStencil, t),
                     .color = Lerp(vertex.color, to.vertex.color, t)}};
        // The place on the screen is worked out anew, because that of a corner before the plane is
        // meaningless and can't be mixed.
        cut.Project(size);
        return cut;
    }
};

Painter::Painter(RenderTexture& picture, const Camera& view)
    : canvas(picture.ForShapes()), queue(picture.Shapes()), camera(&view),
      worldToClip(view.Projection() * view.WorldToCamera()), toClip(worldToClip) {
    ResetClip();
}

// Without a camera, one unit is one pixel, counted from the lower left corner. The wide range of
// depths keeps shapes from being cut off by their z.
Painter::Painter(RenderTexture& picture)
    : canvas(picture.ForShapes()), queue(picture.Shapes()),
      worldToClip(Matrix::Orthographic(0, float(canvas.width), 0, float(canvas.height), -1e6f, 1e6f)),
      toClip(worldToClip) {
    // With no depth, shapes aren't tested against what the texture holds, and ClearDepth does
    // nothing.
    canvas.depth = {};
    ResetClip();
}

void Painter::Clear(Color color) { queue.Clear(canvas, color); }

void Painter::ClearDepth() {
    if (!canvas.depth.empty()) queue.Add(std::make_unique<BlankDepth>(canvas));
}

void Painter::SetSpace(const Matrix& matrix) {
    toWorld = matrix;
    // The matrix on the right acts first: a corner goes to the world, then to the screen. Both
    // matrices must change together, since light is worked out with `toWorld` and places with
    // `toClip`.
    toClip = worldToClip * matrix;
    // A negative determinant means that the space is mirrored, which turns the order of corners
    // round. A scale of (-1, 1, 1) gives -1; flipping two axes gives 1 and mirrors nothing.
    isMirrored = Dot(Cross(matrix.Column(0).XYZ(), matrix.Column(1).XYZ()), matrix.Column(2).XYZ()) < 0;
}

void Painter::ResetClip() {
    SetClip(Rect{0, 0, float(canvas.width), float(canvas.height)});
    // Must follow SetClip, which sets it to true. PaintSmall takes shapes only while it is false.
    isClipped = false;
}

void Painter::SetClip(ClipArea pixels) {
    clip = std::move(pixels);
    isClipped = true;
}

Painter::Clipped Painter::Transform(const Corner& corner, const Surface& surface) const {
    const Vec3 p = corner.position;
    // The corner's colour is multiplied by the surface's here, so later steps need only the
    // vertex's.
    Clipped clipped{toClip * Vec4{p.x, p.y, p.z, 1},
                    {.uv = corner.uv * surface.scale + surface.offset, .color = corner.color * surface.color}};
    if (surface.stencil) {
        const Rect& place = surface.stencil->place;
        // The stencil's place is measured in the corners' own space, before any matrix. With
        // `xMin` 10 and a width of 40, x = 30 gives 0.5; values outside 0 to 1 lie beyond the
        // stencil.
        clipped.vertex.inStencil = {(p.x - place.xMin) / place.width, (p.y - place.yMin) / place.height};
    }
    clipped.Project(Size());
    return clipped;
}

bool Painter::IsSeen(const Clipped& first, const Clipped& second, const Clipped& third, const Surface& surface) const {
    const auto &a = first.vertex, &b = second.vertex, &c = third.vertex;
    // Twice the area, with a sign: as y points up, it is negative for clockwise corners. (0, 0),
    // (0, 1), (1, 0) gives -1.
    const double area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    // Drops triangles seen from the edge, and those whose corners became infinite or not a number
    // in the division by w.
    if (area == 0 || !std::isfinite(area)) return false;

    return (area < 0) == IsFrontClockwise() || surface.hasBackSide;
}

// Mirroring and inverted culling each swap the front and the back, so both together cancel out and
// clockwise is the front again.
bool Painter::IsFrontClockwise() const { return isMirrored == Camera::invertsCulling; }

const SceneLight::Lights& Painter::Lights() {
    // Fetched when first needed and then kept, so the shapes of one painter share the same lights.
    if (!lights) lights = SceneLight::Present();
    return *lights;
}

Color Painter::LightOn(const Corner& a, const Corner& b, const Corner& c) {
    // The normal follows from the order of the corners, and its length isn't 1 but grows with the
    // triangle.
    const Vec3 normal = Cross(toWorld.Direction(b.position - a.position), toWorld.Direction(c.position - a.position));
    if (Lights().lamps.empty()) return Lights().On(normal);
    // With lamps the place matters too, and the middle stands for the whole triangle.
    return Lights().On(normal, toWorld.Point((a.position + b.position + c.position) / 3));
}

// Returns true if a lamp lights the triangle, and too unevenly for a single colour.
bool Painter::IsByLamp(const Corner& a, const Corner& b, const Corner& c) {
    constexpr float MaxEvenShare = 0.17f; // of the lamp's range
    if (Lights().lamps.empty()) return false;

    const Vec3 first = toWorld.Point(a.position), second = toWorld.Point(b.position), third = toWorld.Point(c.position);
    const Vec3 middle = (first + second + third) / 3;
    const float size = std::max({Distance(first, middle), Distance(second, middle), Distance(third, middle)});
    return std::ranges::any_of(Lights().lamps, [&](const SceneLight::Lights::Lamp& lamp) {
        // Small triangles pass as even, and so do those out of the lamp's reach. For a range of
        // 10, the size must exceed 1.7; with a size of 2, the lamp must be nearer than 12 to the
        // middle.
        return size > lamp.range * MaxEvenShare && Distance(lamp.place, middle) < lamp.range + size;
    });
}

// Halves a triangle across its longest side until the light changes evenly over each part.
void Painter::PaintByLamps(std::array<Corner, 3> triangle, const Surface& surface, int halvings) {
    auto& [a, b, c] = triangle;
    const Vec3 normal = Cross(toWorld.Direction(b.position - a.position), toWorld.Direction(c.position - a.position));
    // The limit ends the recursion even beside a lamp with a tiny range. It allows up to 2^12 =
    // 4096 parts of one triangle.
    if (halvings == MaxLampHalvings || !IsByLamp(a, b, c)) {
        Surface lit = surface;
        // The light goes into the corners' colours below. Were the surface still lit, Triangles
        // would light them twice, or send them back here without end.
        lit.isLit = false;
        for (Corner& corner : triangle)
            corner.color = corner.color * Lights().On(normal, toWorld.Point(corner.position));
        Triangle(a, b, c, lit);
        return;
    }

    const auto length = [&](const Corner& one, const Corner& other) {
        return toWorld.Direction(other.position - one.position).SquaredLength();
    };
    while (length(a, b) < std::max(length(b, c), length(c, a))) std::ranges::rotate(triangle, triangle.begin() + 1);
    // The longest side now runs from a to b. Rotating keeps the corners' direction, and so do both
    // halves, which therefore face the same way as the whole.
    const Corner middle{(a.position + b.position) / 2, (a.uv + b.uv) / 2, Lerp(a.color, b.color, 0.5f)};
    PaintByLamps({a, middle, c}, surface, halvings + 1);
    PaintByLamps({middle, b, c}, surface, halvings + 1);
}

void Painter::Triangle(const Corner& a, const Corner& b, const Corner& c, const Surface& surface) {
    Triangles(std::array{a, b, c}, std::array{0, 1, 2}, surface);
}

// Returns the triangles that are left for the rasterizer.
std::span<const int> Painter::PaintSmall(std::span<const Corner> corners, std::span<const int> triangles,
                                         const Surface& surface) {
    const auto differ = [](const Corner& a, const Corner& b) { return a.color != b.color; };
    // SmallTriangles gets one colour and no clip, so corners of differing colours or a set clip
    // leave everything to the other ways.
    if (isClipped || corners.empty() || std::ranges::adjacent_find(corners, differ) != corners.end()) return triangles;

    queue.Add(std::make_unique<SmallTriangles>(
        canvas, SmallTriangles::Mesh{.corners = corners,
                                     .triangles = triangles,
                                     .toClip = toClip,
                                     .toWorld = toWorld,
                                     .color = corners[0].color * surface.color,
                                     .lights = surface.isLit ? &Lights() : nullptr,
                                     .showsClockwise = surface.hasBackSide || IsFrontClockwise(),
                                     .showsAnticlockwise = surface.hasBackSide || !IsFrontClockwise()}));
    // The queue owns the shapes by now, so the class is asked for what they left over.
    return SmallTriangles::Rest();
}

// Returns true if two triangles make a rectangle that stands upright on the screen, and so does its picture. The first
// and the third of their six corners are then opposite ones. UI mostly consists of such pairs.
bool Painter::AreUpright(std::span<const Clipped> corners, std::span<const int, 6> indexes) {
    const Clipped& a = corners[indexes[0]];
    const Clipped& b = corners[indexes[1]];
    const Clipped& c = corners[indexes[2]];
    const auto isSameX = [](const Clipped& one, const Clipped& other) {
        return one.vertex.x == other.vertex.x && one.vertex.uv.x == other.vertex.uv.x;
    };
    const auto isSameY = [](const Clipped& one, const Clipped& other) {
        return one.vertex.y == other.vertex.y && one.vertex.uv.y == other.vertex.uv.y;
    };
    // Meshes may share a corner by its index or repeat it, so an equal place in the screen and in
    // the picture counts as well.
    const auto isSame = [&](int index, const Clipped& other) {
        return &corners[index] == &other || (isSameX(corners[index], other) && isSameY(corners[index], other));
    };

    // The second triangle has the same diagonal, and begins at either end of it.
    int last = -1;
    // Quad's order 0, 1, 2, 0, 2, 3 matches here and leaves 3 as the fourth corner. The line below
    // accepts 0, 1, 2, 2, 3, 0, with the same result.
    if (isSame(indexes[3], a) && isSame(indexes[4], c)) last = indexes[5];
    if (isSame(indexes[3], c) && isSame(indexes[5], a)) last = indexes[4];
    if (last < 0) return false;

    const Clipped& d = corners[last];
    // Each side must keep both its x or y and that of the picture, so a picture that is turned by
    // a quarter isn't taken for an upright one.
    const bool startsAcross = isSameY(b, a) && isSameX(b, c) && isSameY(d, c) && isSameX(d, a);
    const bool startsUpwards = isSameX(b, a) && isSameY(b, c) && isSameX(d, c) && isSameY(d, a);
    constexpr float Tolerance = 1e-5f;
    const auto isLikeFirst = [&](const Clipped& other) {
        // The rasterizer will get only two of the corners, so the others mustn't differ in colour,
        // depth or distance.
        return other.BeyondNearPlane() > 0 && other.vertex.color == a.vertex.color &&
               std::abs(other.vertex.depth - a.vertex.depth) < Tolerance &&
               std::abs(other.vertex.inverseW / a.vertex.inverseW - 1) < Tolerance;
    };
    return (startsAcross || startsUpwards) && isLikeFirst(a) && isLikeFirst(b) && isLikeFirst(c) && isLikeFirst(d);
}

// Returns false if the mesh doesn't lie in the plane of the screen, or consists of rectangles.
bool Painter::PaintFlat(std::span<const Clipped> corners, std::span<const int> triangles, const Surface& surface) {
    // One or two triangles aren't worth a mesh. The size also guarantees the six indexes that
    // AreUpright needs below.
    if (triangles.size() <= 6 || !FlatMesh::CanPaint(canvas, clip, surface)) return false;

    constexpr float Tolerance = 1e-6f;
    const Clipped& first = corners[triangles[0]];
    const auto isLikeFirst = [&](const Clipped& corner) {
        return corner.BeyondNearPlane() > 0 && corner.vertex.color == first.vertex.color &&
               std::abs(corner.vertex.inverseW / first.vertex.inverseW - 1) < Tolerance;
    };
    // The first pair speaks for the whole mesh: if it is a rectangle, the others probably are too.
    // The test of all the corners comes last, as it takes longest.
    if (!Blocks::Tint::CanApply(first.vertex.color) || AreUpright(corners, triangles.first<6>()) ||
        !std::ranges::all_of(corners, isLikeFirst))
        return false;

    auto mesh = std::make_unique<FlatMesh>(canvas, clip, surface, first.vertex.color);
    // Corners that no triangle uses are added as well, so that the indexes stay valid.
    for (const Clipped& corner : corners) mesh->AddCorner(corner.vertex);
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const auto [a, b, c] = std::array{triangles[i], triangles[i + 1], triangles[i + 2]};
        if (IsSeen(corners[a], corners[b], corners[c], surface)) mesh->AddTriangle(a, b, c);
    }
    Enqueue(std::move(mesh), surface);
    // True even if no triangle was seen, since there is nothing left to paint in another way.
    return true;
}

// Names the textures that the shapes will read along with the shapes, as painting happens later.
// Either may be null.
template <class Shapes>
void Painter::Enqueue(std::unique_ptr<Shapes> shapes, const Surface& surface) {
    queue.Add(std::move(shapes), {surface.texture.Get(), surface.stencil ? surface.stencil->texture.Get() : nullptr});
}

void Painter::Triangles(std::span<const Corner> corners, std::span<const int> triangles, const Surface& surface) {
    // SmallTriangles takes what it can and returns the rest, so from here on `triangles` may be
    // fewer than the caller gave.
    if (Rasterizer::IsSolid(canvas, surface)) triangles = PaintSmall(corners, triangles, surface);
    if (triangles.empty()) return;

    // First, since a render texture may be painted now, with this function.
    if (surface.texture) surface.texture->PixelsToShow();
    if (surface.stencil && surface.stencil->texture) surface.stencil->texture->PixelsToShow();

    // Stands outside the block below because `triangles` will point into it until the end of the
    // function.
    std::vector<int> even;
    if (surface.isLit && !Lights().lamps.empty()) {
        std::vector<std::array<Corner, 3>> uneven;
        for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const std::array triangle{corners[triangles[i]], corners[triangles[i + 1]], corners[triangles[i + 2]]};
            // Even ones stay together in one mesh and get a single light each; the others are
            // split up, each on its own.
            if (IsByLamp(triangle[0], triangle[1], triangle[2]))
                uneven.push_back(triangle);
            else
                even.insert(even.end(), &triangles[i], &triangles[i] + 3);
        }
        triangles = even;
        for (const auto& triangle : uneven) PaintByLamps(triangle, surface);
    }

    // All calls share this memory. Calls from within, by a texture that is painted first or by
    // PaintByLamps, must therefore be over before it is filled.
    static std::vector<Clipped> clipped;
    clipped.clear();
    // Each corner is transformed once, however many triangles use it, and keeps its index.
    for (const Corner& corner : corners) clipped.push_back(Transform(corner, surface));

    if (PaintFlat(clipped, triangles, surface)) return;

    auto rasterizer = std::make_unique<Rasterizer>(canvas, clip, surface);
    // AddUpright gets two corners and no light, so surfaces that are lit or have a stencil go the
    // general way, as do turned clips.
    const bool mayBeUpright = !surface.isLit && !surface.stencil && clip.IsUpright() && !rasterizer->LacksPixels();
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const std::span indexes = triangles.subspan(i, 3);
        if (mayBeUpright && i + 5 < triangles.size() && AreUpright(clipped, triangles.subspan(i).first<6>())) {
            const Clipped& corner = clipped[indexes[0]];
            const Clipped& opposite = clipped[indexes[2]];
            // Both halves of the rectangle face the same way, so the first one decides for both.
            if (IsSeen(corner, clipped[indexes[1]], opposite, surface))
                rasterizer->AddUpright(corner.vertex, opposite.vertex);
            // Skips the second triangle of the pair; the loop itself skips the first.
            i += 3;
            continue;
        }

        const auto fill = [&](const Clipped& a, const Clipped& b, const Clipped& c) {
            if (!IsSeen(a, b, c, surface) || !rasterizer->MayCoverPixels(a.vertex, b.vertex, c.vertex)) return;
            // Light is worked out only for what will be painted. It comes from the whole
            // triangle's corners, so the parts of a cut one don't differ in brightness.
            const Color light =
                surface.isLit ? LightOn(corners[indexes[0]], corners[indexes[1]], corners[indexes[2]]) : Color::White;
            rasterizer->Add(a.vertex, b.vertex, c.vertex, light);
        };
        if (std::ranges::all_of(indexes, [](int index) { return clipped[index].BeyondNearPlane() > 0; })) {
            fill(clipped[indexes[0]], clipped[indexes[1]], clipped[indexes[2]]);
            continue;
        }

        // What lies before the near plane is cut off, which leaves up to four corners.
        Clipped kept[4];
        // With one corner before the plane, two are kept and two cuts added, which makes four.
        // With two before it there are three, and with all three before it none, so nothing is
        // filled.
        int count = 0;
        for (int k = 0; k < 3; ++k) {
            const Clipped& from = clipped[indexes[k]];
            const Clipped& to = clipped[indexes[(k + 1) % 3]];
            if (from.BeyondNearPlane() > 0) kept[count++] = from;
            if ((from.BeyondNearPlane() > 0) != (to.BeyondNearPlane() > 0))
                kept[count++] = from.CutAtNearPlane(to, Size());
        }
        // Four corners make the triangles 0, 1, 2 and 0, 2, 3, in the direction of the whole one.
        for (int k = 2; k < count; ++k) fill(kept[0], kept[k - 1], kept[k]);
    }
    Enqueue(std::move(rasterizer), surface);
}

// The positions are passed apart from the mesh, but must be in its order, since uv and colours are
// taken by the same index. Where the mesh has too few of these, a corner keeps its defaults.
std::vector<Painter::Corner> Painter::CornersOf(const Mesh& mesh, std::span<const Vec3> vertices) {
    std::vector<Corner> corners(vertices.size());
    for (std::size_t i = 0; i < corners.size(); ++i) {
        corners[i].position = vertices[i];
        if (i < mesh.data.uv.size()) corners[i].uv = mesh.data.uv[i];
        if (i < mesh.data.colors.size()) corners[i].color = mesh.data.colors[i];
    }
    return corners;
}

// The corners must follow one another around the shape, as the diagonal runs from the first to the
// third.
void Painter::Quad(const std::array<Corner, 4>& corners, const Surface& surface) {
    Triangles(corners, std::array{0, 1, 2, 0, 2, 3}, surface);
}

void Painter::Rectangle(const Rect& place, const Surface& surface, const Rect& uv) {
    // Clockwise from the lower left corner, which is the front unless the space is mirrored or
    // culling inverted.
    Quad({{{{place.xMin, place.yMin, 0}, {uv.xMin, uv.yMin}},
           {{place.xMin, place.YMax(), 0}, {uv.xMin, uv.YMax()}},
           {{place.XMax(), place.YMax(), 0}, {uv.XMax(), uv.YMax()}},
           {{place.XMax(), place.yMin, 0}, {uv.XMax(), uv.yMin}}}},
         surface);
}

Vec2 Painter::Text(Font& font, int size, std::string_view text, Vec2 start, Color color) {
    // Ends only because TakeCharacter removes what it reads from the front of `text`.
    while (!text.empty()) {
        const Font::Glyph& glyph = font.GlyphOf(Engine::Text::TakeCharacter(text), size);
        // A glyph without a picture paints nothing, but still moves on by its advance.
        if (glyph.picture)
            Rectangle({start.x + float(glyph.offset.x), start.y + float(glyph.offset.y), float(glyph.picture->Width()),
                       float(glyph.picture->Height())},
                      color, glyph.picture);
        start.x += float(glyph.advance);
    }
    // The place for the next character, so that a caller can go on from there. From x = 10,
    // advances of 7 and 5 lead to 22.
    return start;
}

Painter::Surface Painter::SurfaceOf(const Renderer& renderer, int slot) const {
    const auto& materials = renderer.SharedMaterials();
    // A negative slot turns into a huge number here, so it gets the default material, like one
    // past the end.
    Ref<Material> material = std::size_t(slot) < materials.size() ? materials[std::size_t(slot)] : nullptr;
    if (!material) material = Material::Default();
    static ShaderValues values, over; // they keep their memory
    // The order decides what wins: the material's values lie lowest, then those for the whole
    // renderer, then those for this slot.
    values = *material;
    renderer.ReadOverrides(over);
    values.Put(over);
    renderer.ReadOverrides(over, slot);
    values.Put(over);

    static const SurfaceNames names;
    Surface surface;
    surface.texture = values.GetTexture(names.mainTexture);
    if (surface.texture) {
        surface.offset = values.GetOffset(names.mainTexture);
        surface.scale = values.GetScale(names.mainTexture);
    }
    // These tints multiply, so their order doesn't matter, and one that isn't set changes nothing.
    for (const ValueName name : {names.color, names.tint, names.secondTint})
        if (values.IsSet(name)) surface.color = surface.color * values.GetColor(name);
    // These replace the colour instead, so the last one that is set wins. Only the opacity reached
    // so far is kept.
    for (const ValueName name : names.aims)
        if (values.IsSet(name)) surface.color = values.GetColor(name).WithAlpha(surface.color.a);
    for (const ValueName name : {names.emissive, names.emissiveTint}) {
        if (!values.IsSet(name)) continue;
        const Color glow = values.GetColor(name);
        const Color own = surface.color;
        // Glow can brighten a channel but not darken it: 0.2 with a glow of 0.7 becomes 0.7, and
        // 0.9 stays.
        surface.color = {std::max(own.r, glow.r), std::max(own.g, glow.g), std::max(own.b, glow.b), own.a};
    }
    // The opacity is the same at both ends, so freezing changes only the colour. At 0.5, a red of
    // 1 becomes 0.8.
    surface.color = Lerp(surface.color, Ice.WithAlpha(surface.color.a), Clamp01(values.GetFloat(names.freezing)));
    surface.grey = Clamp01(values.GetFloat(names.grey));
    surface.fadesByUv2 = values.GetFloat(names.fadesByUv2) > 0;
    if (values.IsSet(names.source)) surface.source = values.GetFloat(names.source);
    if (values.IsSet(names.target)) surface.target = values.GetFloat(names.target);
    if (Ref<Texture> mask = values.GetTexture(names.mask)) {
        Vec4 tile = values.GetVector(names.maskTile), place = values.GetVector(names.maskPlace);
        // Tiles are squares of the size `tile.w`, counted by y and z. Column 2 and row 1 with a
        // size of 0.25 give a part that begins at 0.5, 0.25.
        surface.stencil = Stencil{mask,
                                  Cut(tile.x),
                                  {tile.y * tile.w, tile.z * tile.w, tile.w, tile.w},
                                  {place.x, place.y, place.z, place.w}};
    }

    // What is solid by nature stays lit, and one-sided, while it fades.
    const bool isSolidKind = !material->Shader() || material->Shader()->queue <= Material::CutOut;
    // A value of 0.6 leaves 1 - 0.6 / 1.2 = 0.5, and from 1.2 on nothing is left.
    const float opacity = 1 - Clamp01(values.GetFloat(names.dissolving) / Dissolved);
    surface.color.a *= opacity;
    // What dissolves must be blended even if its material's queue is a solid one.
    surface.isTransparent = material->Queue() > Material::CutOut || opacity < 1;
    surface.isCutOut = material->Queue() == Material::CutOut;
    surface.isLit = isSolidKind;
    surface.hasBackSide = !isSolidKind;
    return surface;
}
} // namespace Engine
