/*
 * Keeps the mesh of whatever a canvas draws and hands it to the painter. A change marks the
 * graphic dirty; Mesh() then has the subclass fill the mesh and passes it through the modifiers on
 * the same object, and Paint adds what the material says about texture, colour, grey and cropping.
 * Shadow and Outline are such modifiers and put shifted copies behind the mesh. Masks narrow the
 * clip area of the scope they are given and also decide whether DrawnMaterial returns a private
 * copy.
 */
#include "engine/ui/Graphic.h"
#include "engine/paint/Painter.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"

namespace Engine {
REGISTER(UiVertex, UiMesh, Graphic, HitArea, Mask, MeshModifier, Shadow, Outline)

void UiMesh::Clear() {
    vertices.clear();
    triangles.clear();
}

void UiMesh::AddQuad(const Rect& place, const Rect& uv, Color32 color, float lean) {
    int first = static_cast<int>(vertices.size());
    auto add = [&](float x, float y, float u, float v) {
        vertices.push_back({.position = {x, y, 0}, .color = color, .uv0 = {u, v}});
    };
    add(place.xMin, place.yMin, uv.xMin, uv.yMin);
    add(place.xMin + lean, place.YMax(), uv.xMin, uv.YMax());
    add(place.XMax() + lean, place.YMax(), uv.XMax(), uv.YMax());
    add(place.XMax(), place.yMin, uv.XMax(), uv.yMin);
    // The corners run low left, high left, high right, low right, so the two triangles share the
    // diagonal from 0 to 2. Crop relies on these two being opposite.
    for (int corner : {0, 1, 2, 2, 3, 0}) triangles.push_back(first + corner);
}

void UiMesh::ReadStream(std::vector<UiVertex>& into) const {
    into.clear();
    into.reserve(triangles.size());
    for (int index : triangles) into.push_back(vertices.at(static_cast<std::size_t>(index)));
}

void UiMesh::SetStream(std::span<const UiVertex> stream) {
    vertices.assign(stream.begin(), stream.end());
    // Leftover vertices that make no whole triangle get no index: 8 vertices give 6 indices.
    triangles.resize(vertices.size() / 3 * 3);
    for (std::size_t i = 0; i < triangles.size(); ++i) triangles[i] = static_cast<int>(i);
}

void Graphic::SetColor(const Engine::Color& value) {
    if (value == color) return;
    color = value;
    MarkVertices();
}

void Graphic::SetMaterial(const Ref<Engine::Material>& value) {
    material = value;
    MarkMaterial();
}

bool Graphic::IsMasked() const {
    // A mask on the graphic's own object does not count, since it cuts only what lies below it.
    for (auto& mask : Object()->AllAbove<Mask>())
        if (mask->Object() != Object() && mask->IsActive()) return true;
    return false;
}

Ref<Material> Graphic::DrawnMaterial() {
    Ref<Engine::Material> base = material ? material : Material::Default();
    if (!IsMasked()) return base;
    // The copy is made anew when the base is another one or was marked dirty, and whatever was
    // written to the old copy is lost then.
    if (!copy || copied != base || isMaterialDirty) {
        if (copy) Scene::DestroyNow(copy);
        copy = base->Copy();
        copied = base;
    }
    isMaterialDirty = false;
    return copy;
}

void Graphic::Destroyed() {
    // The copy belongs to this graphic alone; `material` may be shared and is left as it is.
    if (copy) Scene::DestroyNow(copy);
}

void Graphic::Changed() {
    UiPart::Changed();
    MarkVertices();
}

void Graphic::MarkVertices() {
    isDirty = true;
    onVerticesDirty();
}

const UiMesh& Graphic::Mesh() {
    Vec2 size = Rect().LaidOutSize();
    // Filling may bring glyphs that give the texture another size, which makes the first ones wrong.
    for (int i = 0; i < 4 && (isDirty || size != filledSize || filledVersion != Version()); ++i) {
        // All three are noted before Fill, so a change that happens while filling is seen by the
        // loop's condition and leads to another round. After four rounds the mesh is returned as
        // it is, and the next call tries again.
        isDirty = false;
        filledSize = size;
        filledVersion = Version();
        mesh.Clear();
        Fill(mesh);
        for (auto& modifier : Object()->All<MeshModifier>())
            if (modifier) Log::Guard("mesh modifier", [&] { modifier->ModifyMesh(mesh); });
    }
    return mesh;
}

// Cuts shares off the edges of an upright picture, given by its four corners.
static void Crop(std::vector<Painter::Corner>& corners, Vec2 fromLow, Vec2 fromHigh) {
    // These are copies because the loop overwrites the corners it measures against.
    const Painter::Corner low = corners[0], high = corners[2];
    const Vec2 size = (high.position - low.position).XY();
    for (Painter::Corner& corner : corners) {
        const Vec2 whole = (corner.position - low.position).XY();
        const Vec2 share{size.x != 0 ? whole.x / size.x : 0, size.y != 0 ? whole.y / size.y : 0};
        // With 0.25 off the low edge and 0.5 off the high one, shares 0 and 1 become 0.25 and 0.5.
        // Where the cuts overlap, as with 0.7 and 0.6, the upper bound is raised to 0.7 and the
        // picture shrinks to nothing.
        const Vec2 kept{Clamp(share.x, fromLow.x, std::max(1 - fromHigh.x, fromLow.x)),
                        Clamp(share.y, fromLow.y, std::max(1 - fromHigh.y, fromLow.y))};
        corner.position = {low.position.x + size.x * kept.x, low.position.y + size.y * kept.y, corner.position.z};
        // The texture coordinates take the same share as the position, so the picture is cut and
        // not squeezed.
        corner.uv = low.uv + (high.uv - low.uv) * kept;
    }
}

namespace {
// The values of a material that graphics show.
struct GraphicNames {
    ValueName texture = "_MainTex";
    ValueName color = "_Color";
    ValueName cutOut = "_CutOut";
    ValueName grey = "_GrayFactor";
    ValueName usesGrey = "_UseGray";
    ValueName greySlider = "_Slider";
    ValueName left = "_L", right = "_R", top = "_T", bottom = "_B";
};
} // namespace

void Graphic::Paint(Painter& painter, Engine::Color tint) {
    const UiMesh& shown = Mesh();
    if (shown.triangles.empty()) return;
    Painter::Surface surface{.texture = MainTexture(), .color = tint, .testsDepth = false};
    std::vector<Painter::Corner> corners;
    for (const UiVertex& vertex : shown.vertices) corners.push_back({vertex.position, vertex.uv0, vertex.color});
    if (material) {
        static const GraphicNames names;
        const Engine::Material& look = *material;
        // The graphic's own texture goes first; the material's fills in only where there is none.
        if (!surface.texture) surface.texture = look.GetTexture(names.texture);
        if (look.IsSet(names.texture)) {
            surface.offset = look.GetOffset(names.texture);
            surface.scale = look.GetScale(names.texture);
        }
        if (look.IsSet(names.color)) surface.color = surface.color * look.GetColor(names.color);
        surface.color.a *= 1 - Clamp01(look.GetFloat(names.cutOut));
        // A material without the switch counts as switched on. A grey of 0.8 with the slider at
        // 0.5 gives 0.4.
        if (!look.IsSet(names.usesGrey) || look.GetFloat(names.usesGrey) > 0)
            surface.grey = Clamp01(look.GetFloat(names.grey) * (1 - look.GetFloat(names.greySlider)));
        const Vec2 fromLow{look.GetFloat(names.left), look.GetFloat(names.bottom)};
        const Vec2 fromHigh{look.GetFloat(names.right), look.GetFloat(names.top)};
        // Only a single quad can be cropped. A mesh that went through AddCopies has more corners
        // and is drawn whole.
        if (corners.size() == 4 && (fromLow != Vec2() || fromHigh != Vec2())) Crop(corners, fromLow, fromHigh);
    }
    painter.Triangles(corners, shown.triangles, surface);
}

void Mask::ApplyBelow(UiScope& scope) const {
    std::array<Vec2, 4> corners;
    std::ranges::transform(Rect().WorldCorners(), corners.begin(), [&](Vec3 corner) {
        // Without a camera the world corners already serve as screen points.
        return (scope.camera ? scope.camera->WorldToScreen(corner) : corner).XY();
    });
    // The first mask starts from an area far larger than a screen; one further down narrows what
    // is there already.
    if (!scope.clip) scope.clip = ClipArea({-1e6f, -1e6f, 2e6f, 2e6f});
    scope.clip->Narrow(corners);
}

void MeshModifier::Changed() {
    UiPart::Changed();
    if (auto graphic = Target()) graphic->MarkVertices();
}

void Shadow::AddCopies(UiMesh& mesh, std::span<const Vec2> offsets) const {
    // Mesh() also calls disabled modifiers, so the check has to be here.
    if (!IsActive()) return;
    std::vector<UiVertex> stream, all;
    mesh.ReadStream(stream);
    for (Vec2 shift : offsets)
        for (UiVertex vertex : stream) {
            vertex.position += Vec3{shift.x, shift.y, 0};
            // The copy fades with the graphic: a shadow alpha of 0.5 on a vertex with half alpha
            // gives about 0.25.
            vertex.color = color * Engine::Color{1, 1, 1, static_cast<float>(vertex.color.a) / 255};
            all.push_back(vertex);
        }
    // The original goes last and is thus drawn over its copies. A quad is 6 vertices as a stream,
    // so a shadow makes 12 and an outline 30.
    all.insert(all.end(), stream.begin(), stream.end());
    mesh.SetStream(all);
}

void Shadow::ModifyMesh(UiMesh& mesh) { AddCopies(mesh, {&offset, 1}); }

void Outline::ModifyMesh(UiMesh& mesh) {
    Vec2 o = Offset();
    // Both signs of each axis are used, so the sign of the offset makes no difference here.
    AddCopies(mesh, std::array{Vec2{o.x, o.y}, Vec2{o.x, -o.y}, Vec2{-o.x, o.y}, Vec2{-o.x, -o.y}});
}
} // namespace Engine
