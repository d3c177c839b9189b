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
    for (int corner : {0, 1, 2, 2, 3, 0}) triangles.push_back(first + corner);
}

void UiMesh::ReadStream(std::vector<UiVertex>& into) const {
    into.clear();
    into.reserve(triangles.size());
    for (int index : triangles) into.push_back(vertices.at(static_cast<std::size_t>(index)));
}

void UiMesh::SetStream(std::span<const UiVertex> stream) {
    vertices.assign(stream.begin(), stream.end());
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
    for (auto& mask : Object()->AllAbove<Mask>())
        if (mask->Object() != Object() && mask->IsActive()) return true;
    return false;
}

Ref<Material> Graphic::DrawnMaterial() {
    Ref<Engine::Material> base = material ? material : Material::Default();
    if (!IsMasked()) return base;
    if (!copy || copied != base || isMaterialDirty) {
        if (copy) Scene::DestroyNow(copy);
        copy = base->Copy();
        copied = base;
    }
    isMaterialDirty = false;
    return copy;
}

void Graphic::Destroyed() {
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

void Graphic::Paint(Painter& painter, Engine::Color tint) {
    const UiMesh& shown = Mesh();
    if (shown.triangles.empty()) return;
    Painter::Surface surface{.texture = MainTexture(), .color = tint, .testsDepth = false};
    if (material && material->IsSet("_Color")) surface.color = surface.color * material->MainColor();
    std::vector<Painter::Corner> corners;
    for (const UiVertex& vertex : shown.vertices) corners.push_back({vertex.position, vertex.uv0, vertex.color});
    painter.Triangles(corners, shown.triangles, surface);
}

void Mask::ApplyBelow(UiScope& scope) const {
    std::array<Vec2, 4> corners;
    std::ranges::transform(Rect().WorldCorners(), corners.begin(), [&](Vec3 corner) {
        return (scope.camera ? scope.camera->WorldToScreen(corner) : corner).XY();
    });
    if (!scope.clip) scope.clip = ClipArea({-1e6f, -1e6f, 2e6f, 2e6f});
    scope.clip->Narrow(corners);
}

void MeshModifier::Changed() {
    UiPart::Changed();
    if (auto graphic = Target()) graphic->MarkVertices();
}

void Shadow::AddCopies(UiMesh& mesh, std::span<const Vec2> offsets) const {
    if (!IsActive()) return;
    std::vector<UiVertex> stream, all;
    mesh.ReadStream(stream);
    for (Vec2 shift : offsets)
        for (UiVertex vertex : stream) {
            vertex.position += Vec3{shift.x, shift.y, 0};
            vertex.color = color * Engine::Color{1, 1, 1, static_cast<float>(vertex.color.a) / 255};
            all.push_back(vertex);
        }
    all.insert(all.end(), stream.begin(), stream.end());
    mesh.SetStream(all);
}

void Shadow::ModifyMesh(UiMesh& mesh) { AddCopies(mesh, {&offset, 1}); }

void Outline::ModifyMesh(UiMesh& mesh) {
    Vec2 o = Offset();
    AddCopies(mesh, std::array{Vec2{o.x, o.y}, Vec2{o.x, -o.y}, Vec2{-o.x, o.y}, Vec2{-o.x, -o.y}});
}
} // namespace Engine
