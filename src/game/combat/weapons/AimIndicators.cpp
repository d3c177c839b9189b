/*
 * Draws the aim of a skill as flat meshes: a sector with a fan and two edges, a line with an
 * arrow, or a ring. Each component builds its meshes and child objects in Init, which Update and
 * the colour setters call first, so either may come first. After that, Update redraws only when
 * the numbers it watches have changed. Colours and tiling are laid over the materials per part, so
 * indicators can share a material. The components create their meshes themselves and destroy them
 * in Destroyed.
 */
#include "game/combat/weapons/AimIndicators.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/fight/level/GameMode.h"

using Engine::Color;
using Engine::Mesh;
using Engine::Ref;
using Engine::Rotation;
using Engine::Scene;
using Engine::Vec3;
using ObjectRef = AimEffTools::ObjectRef;

REGISTER(SectorAimEff, LineAimEff, RangeAimEff)

namespace {
constexpr int SectorArcPoints = 18;
// The ring's first and last points fall on the same spot, so 36 points make 35 pieces.
constexpr int RingPoints = 36;
constexpr float FullCircle = 360;

// A shader's colour for a valid and for an invalid aim. The names differ in case on purpose.
struct AimColor {
    const char* property;
    Color normal;
    Color red;
};

constexpr AimColor LineColor{"_Diffice_Color", {0.65f, 0.6f, 0.77f, 1}, {1.5f, 0.35f, 0, 1}};
constexpr AimColor FrontColor{"_Emissioncolor", {1.08f, 1.08f, 2.71f, 1}, {1.5f, 0.45f, 0, 1}};
constexpr AimColor RangeColor{"_eissian_color", {0.77f, 1.35f, 2.7f, 0.1f}, {1.5f, 0.35f, 0, 0.6f}};
constexpr AimColor ArcColor1{"_Backcolor", {0.19f, 0.51f, 0.48f, 1}, {3, 0.45f, 0, 1}};
constexpr AimColor ArcColor2{"_emissioncolor", {0.44f, 0.68f, 0.88f, 1}, {3, 0.45f, 0, 1}};
constexpr AimColor SectorColor1{"_Basecolor1", {0.9f, 1.09f, 1.4f, 1}, {1.34f, 0.47f, 0.47f, 1}};
constexpr AimColor SectorColor2{"_Basecolor2", {0.46f, 0.69f, 1, 0.3f}, {1, 0.06f, 0, 1}};

// Changes the values that lie over the material of one part, so that the shared material is never copied.
void ChangeOverrides(const ObjectRef& part, auto change) {
    static Engine::ShaderValues values; // keeps its memory
    const auto renderer = part->Get<Engine::Renderer>();
    // The present values are read first, so that setting one keeps the others. A new colour on the
    // sector, for example, leaves its tiling as it was.
    renderer->ReadOverrides(values);
    change(values);
    renderer->SetOverrides(values);
}

void SetColor(const ObjectRef& part, const AimColor& color, bool isNormal) {
    ChangeOverrides(part, [&](auto& values) { values.SetColor(color.property, isNormal ? color.normal : color.red); });
}

void SetFloat(const ObjectRef& part, const char* property, float value) {
    ChangeOverrides(part, [&](auto& values) { values.SetFloat(property, value); });
}

// Returns the direction of one of the points along an arc that is centred on forward.
Vec3 ArcDirection(float angle, int point, int pointCount) {
    const float arc = std::min(angle, FullCircle);
    // There must be at least two points, or this divides by zero. With 90 degrees and 4 points the
    // step is 30, and the directions lie at -45, -15, 15 and 45 degrees.
    const float step = arc / static_cast<float>(pointCount - 1);
    return Rotation::About(Vec3::Up, step * static_cast<float>(point) - arc / 2) * Vec3::Forward;
}

void SetVertices(Mesh& mesh, std::vector<Vec3> vertices) {
    mesh.SetVertices(std::move(vertices));
    // The bounds must follow the vertices, since the renderer uses them to decide whether the mesh
    // is in view.
    mesh.ComputeBounds();
}

// Moves the vertices only and keeps the triangles and texture coordinates. So vecNum must be the
// number that the mesh was created with.
void RefreshSectorMesh(Mesh& mesh, float outRadius, float inRadius, float angle, int vecNum) {
    std::vector<Vec3> vertices;
    AimEffTools::RefreshSectorVectors(outRadius, inRadius, angle, vecNum, vertices);
    SetVertices(mesh, std::move(vertices));
}

// Returns a fan round its first vertex.
Ref<Mesh> CreatFadeOutMesh(std::vector<Vec3> vertices) {
    const int count = static_cast<int>(vertices.size());
    std::vector<int> triangles;
    // Four vertices give the triangles 0, 1, 2 and 0, 2, 3.
    for (int i = 1; i + 1 < count; ++i) triangles.insert(triangles.end(), {0, i, i + 1});

    const Ref<Mesh> mesh = new Mesh;
    mesh->data.uv.assign(vertices.size(), {1, 1});
    // The centre gets 0 and the rim 1, so a shader can fade between them. The list must not be
    // empty, as front() needs an entry.
    mesh->data.uv.front() = {0, 0};
    SetVertices(*mesh, std::move(vertices));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

// Hides the indicator and returns true if the level is over.
bool HideAfterLevel(const ObjectRef& indicator) {
    if (!Game::GameMode::IsEnd()) return false;
    indicator->SetActive(false);
    return true;
}
} // namespace

Ref<Mesh> AimEffTools::CreatSectorMesh(float outRadius, float inRadius, float angle, int vecNum) {
    const Ref<Mesh> mesh = new Mesh;
    // The vertices go in before the triangles, which refer to them by index.
    RefreshSectorMesh(*mesh, outRadius, inRadius, angle, vecNum);

    std::vector<int> triangles;
    for (int i = 0; i < vecNum; ++i) {
        // Runs from 0 at the first point to 1 at the last, so a texture stretches once along the
        // arc. Its other coordinate is 1 on the outer rim and 0 on the inner one.
        const float along = static_cast<float>(i) / static_cast<float>(vecNum - 1);
        mesh->data.uv.insert(mesh->data.uv.end(), {{along, 1}, {along, 0}});

        // RefreshSectorVectors writes an outer and an inner vertex for each point, so outer ones
        // have even indices. The first piece is made of 0, 3, 1 and 0, 2, 3. The last point starts
        // no piece.
        const int outer = 2 * i;
        if (i + 1 < vecNum)
            triangles.insert(triangles.end(), {outer, outer + 3, outer + 1, outer, outer + 2, outer + 3});
    }
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

void AimEffTools::RefreshSectorVectors(float outRadius, float inRadius, float angle, int vecNum,
                                       std::vector<Vec3>& meshVectors) {
    meshVectors.clear();
    for (int i = 0; i < vecNum; ++i) {
        const Vec3 direction = ArcDirection(angle, i, vecNum);
        meshVectors.insert(meshVectors.end(), {direction * outRadius, direction * inRadius});
    }
}

Ref<Mesh> AimEffTools::CreatLineMesh() {
    const Ref<Mesh> mesh = new Mesh;
    // One unit wide about x = 0 and one unit long from z = 0. A local scale of width and length
    // therefore sizes it, and the mesh never needs to be rebuilt.
    SetVertices(*mesh, {{-0.5f, 0, 0}, {0.5f, 0, 0}, {-0.5f, 0, 1}, {0.5f, 0, 1}});
    mesh->data.uv = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    mesh->SetTriangles({0, 2, 1, 2, 3, 1});
    return mesh;
}

ObjectRef AimEffTools::AddChild(const ObjectRef& parent, std::string_view childName, const Ref<Engine::Material>& mt,
                                const Ref<Mesh>& mesh) {
    const ObjectRef child = CreatChild(parent, childName);
    child->Add<Engine::MeshRenderer>()->SetSharedMaterial(mt);
    child->Add<Engine::MeshHolder>()->SetSharedMesh(mesh);
    return child;
}

ObjectRef AimEffTools::CreatChild(const ObjectRef& root, std::string_view name) {
    const ObjectRef child = Scene::New(name, root);
    // The child takes over the root's layer, so that cameras which select by layer treat both
    // alike.
    child->SetLayer(root->Layer());
    return child;
}

void SectorAimEff::Init() {
    // The mesh doubles as the mark that everything below has been built.
    if (SectorMesh) return;

    SectorMesh = AimEffTools::CreatSectorMesh(OutRadius, OutRadius - SectorWidth, Angle, SectorArcPoints);
    SectorFadeOutMesh = CreatFadeOutMesh(FanVertices());
    LineMesh = AimEffTools::CreatLineMesh();
    Sector = AimEffTools::AddChild(Object(), "Sector", SectorMt, SectorMesh);
    FadeOut = AimEffTools::AddChild(Object(), "FadeOut", FadeOutMt, SectorFadeOutMesh);
    LeftLine = AimEffTools::AddChild(Object(), "LeftLine", LineMt, LineMesh);
    RightLine = AimEffTools::AddChild(Object(), "RightLine", LineMt, LineMesh);

    RefreshSectorMt();
    RefreshOutLine();
    // Remembers what was just drawn, so that the next Update does not build it again.
    shownNumbers = Numbers();
}

void SectorAimEff::Update() {
    Init();
    if (shownNumbers == Numbers()) return;

    RefreshSectorMesh(*SectorMesh, OutRadius, OutRadius - SectorWidth, Angle, SectorArcPoints);
    SetVertices(*SectorFadeOutMesh, FanVertices());
    RefreshSectorMt();
    RefreshOutLine();
    shownNumbers = Numbers();
}

void SectorAimEff::SetShowColor(bool isShowNormal) {
    Init();
    SetColor(Sector, ArcColor1, isShowNormal);
    SetColor(Sector, ArcColor2, isShowNormal);
    SetColor(FadeOut, RangeColor, isShowNormal);
    SetColor(LeftLine, LineColor, isShowNormal);
    SetColor(RightLine, LineColor, isShowNormal);
}

void SectorAimEff::Destroyed() {
    // Both edges use the one LineMesh, so it is destroyed once here and not per edge.
    for (const auto& mesh : {SectorMesh, SectorFadeOutMesh, LineMesh}) Scene::Destroy(mesh);
}

void SectorAimEff::RefreshSectorMt() {
    const float tiledLength = OutRadius * Engine::Pi * Angle / FullCircle;
    // Without a positive tiling length the texture is laid once, which also avoids a division by
    // zero.
    SetFloat(Sector, "_uu", MtTilingLength > 0 ? tiledLength / MtTilingLength : 1);
}

void SectorAimEff::RefreshOutLine() {
    // A sector of 90 degrees gets its edges at -45 and 45 degrees, where the outermost points of
    // the arc lie.
    for (const auto& [edge, degrees] : {std::pair(LeftLine, -Angle / 2), std::pair(RightLine, Angle / 2)}) {
        // A full circle has no open sides, so its edges are hidden.
        edge->SetActive(Angle < FullCircle);
        edge->SetLocalScale({LineWidth, 1, OutRadius});
        edge->SetLocalRotation(Rotation::About(Vec3::Up, degrees));
    }
}

std::vector<Vec3> SectorAimEff::FanVertices() const {
    // The centre comes first, as CreatFadeOutMesh builds its fan round the first vertex. The rest
    // use the same directions as the sector's outer rim, so the two shapes meet.
    std::vector<Vec3> vertices{Vec3{}};
    for (int i = 0; i < SectorArcPoints; ++i) vertices.push_back(ArcDirection(Angle, i, SectorArcPoints) * OutRadius);
    return vertices;
}

void LineAimEff::Init() {
    if (LineMesh) return;

    LineMesh = AimEffTools::CreatLineMesh();
    LeftLine = AimEffTools::AddChild(Object(), "LeftLine", LineMt, LineMesh);
    ArrowLine = AimEffTools::AddChild(Object(), "ArrowLine", ArrowMt, LineMesh);
    RightLine = AimEffTools::AddChild(Object(), "RightLine", LineMt, LineMesh);
}

void LineAimEff::Update() {
    if (HideAfterLevel(Object())) return;

    Init();
    // Only Length and Width are watched. The arrow's size and tiling follow from them in Refresh.
    if (Length == lastLength && Width == lastWidth) return;
    Refresh();
    lastLength = Length;
    lastWidth = Width;
}

void LineAimEff::SetShowColor(bool isShowNormal) {
    Init();
    SetColor(ArrowLine, FrontColor, isShowNormal);
    SetColor(LeftLine, LineColor, isShowNormal);
    SetColor(RightLine, LineColor, isShowNormal);
}

void LineAimEff::Destroyed() { Scene::Destroy(LineMesh); }

void LineAimEff::Refresh() {
    // The sides lie half the width to the left and right: a Width of 3 puts them at -1.5 and 1.5.
    for (const auto& [side, x] : {std::pair(LeftLine, -Width / 2), std::pair(RightLine, Width / 2)}) {
        side->SetLocalScale({LineWidth, 1, Length});
        side->SetLocalPosition({x, 0, 0});
    }

    // This must come before the next two lines, which use the arrow width and tiling length it
    // sets.
    AutoSetArmScale();
    ArrowLine->SetLocalScale({ArrowWidth, 1, Length});
    SetFloat(ArrowLine, "_vv", ArrowTillingLength > 0 ? Length / ArrowTillingLength : 1);
}

void LineAimEff::AutoSetArmScale() {
    // With limits 1 and 5, a width of 2 gives (2 - 1) / (5 - 1) = 0.25, a quarter of the way from
    // the smallest arrow to the largest. Widths outside the limits stay at 0 or 1. Equal limits
    // never reach the division.
    const float share = Width <= minWidth ? 0 : Width >= maxWidth ? 1 : (Width - minWidth) / (maxWidth - minWidth);
    ArrowWidth = Engine::Lerp(minArrowWidth, maxArrowWidth, share);
    ArrowTillingLength = Engine::Lerp(minTillingLength, maxTillingLength, share);
}

void RangeAimEff::Init() {
    if (RangeMesh) return;

    // The ring is a sector of 360 degrees, whose inner radius is smaller by Width().
    RangeMesh = AimEffTools::CreatSectorMesh(Radius, Radius - Width(), FullCircle, RingPoints);
    Range = AimEffTools::AddChild(Object(), "Range", RangeMt, RangeMesh);
    lastRadius = Radius;
    lastWidth = Width();
}

void RangeAimEff::Update() {
    if (HideAfterLevel(Object())) return;

    Init();
    if (Radius == lastRadius && Width() == lastWidth) return;
    // The point count must stay the RingPoints used in Init, because the triangles are not
    // rebuilt.
    RefreshSectorMesh(*RangeMesh, Radius, Radius - Width(), FullCircle, RingPoints);
    lastRadius = Radius;
    lastWidth = Width();
}

void RangeAimEff::SetShowColor(bool isShowNormal) {
    Init();
    SetColor(Range, RangeColor, isShowNormal);
}

// Sets other shader properties than SetShowColor, so neither call undoes the other's colours.
void RangeAimEff::SetTargetShowColor(bool isShowNormal) {
    Init();
    SetColor(Range, SectorColor1, isShowNormal);
    SetColor(Range, SectorColor2, isShowNormal);
}

void RangeAimEff::Destroyed() { Scene::Destroy(RangeMesh); }
