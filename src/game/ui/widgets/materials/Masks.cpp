/*
 * Masks UI graphics by computing mesh data. For the alpha mask, a graphic finds the AlphaMask
 * above it, takes that mask's material and writes into its vertices where its corners lie on the
 * mask's sprite; LateFrame asks for a new mesh when the graphic has moved. The polygon mask builds
 * a mesh from the positions of its children, and the image mask spreads coordinates from 0 to 1
 * over a sprite.
 */
#include "game/ui/widgets/materials/Masks.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Image.h"
#include "game/assets/Assets.h"

REGISTER(Game::AlphaMask, Game::AlphaMaskableGraphic, Game::CutInMask, MaskImage)

using namespace Engine;

namespace Game {
namespace {
// The order of the corner arrays and of a mesh's first four vertices; ModifyMesh indexes both with
// it.
enum Corner { BottomLeft, TopLeft, TopRight, BottomRight, CornerCount };

float Ratio(float part, float whole) { return whole != 0 ? part / whole : 0; }

// How far a way leads along an edge, as a share of the edge.
float Along(Vec2 way, Vec2 edge) { return Ratio(Dot(way, edge), edge.SquaredLength()); }
} // namespace

// The alpha mask

void AlphaMask::Created() {
    UiPart::Created();
    material.CopyOf(
        Assets::Load<Material>("Assets/_Game/AssetBundle/Materials/Cartoon/UIAlphaMask.mat", Cache::Unload::Temp10));
}

void AlphaMask::UpdateMaterialTexture() const {
    static const ValueName maskTexture = "_MaskTex";
    if (SpriteMask && material) material->SetTexture(maskTexture, SpriteMask->Texture());
}

void AlphaMask::UpdateChildrenMaterial(bool enable) { ClaimBelow(*Object(), enable); }

void AlphaMask::ClaimBelow(const SceneObject& object, bool enable) {
    for (const Ref<SceneObject>& child : object.Children()) {
        // A nested mask keeps its own graphics, so nothing below it is claimed either.
        if (child->Get<AlphaMask>()) continue;
        if (const auto graphic = child->Get<AlphaMaskableGraphic>()) {
            graphic->alphaMask = this;
            graphic->UpdateMaterial(enable);
        }
        ClaimBelow(*child, enable);
    }
}

void AlphaMaskableGraphic::Created() {
    MeshModifier::Created();
    FindAlphaMask();
}

void AlphaMaskableGraphic::Enabled() {
    MeshModifier::Enabled();
    UpdateMaterial(true);
}

void AlphaMaskableGraphic::Disabled() {
    MeshModifier::Disabled();
    UpdateMaterial(false);
}

void AlphaMaskableGraphic::FindAlphaMask() {
    // Keeps a mask it already has. The search starts at the parent, so a mask on the graphic's own
    // object doesn't count.
    if (!alphaMask && Object()->Parent()) alphaMask = Object()->Parent()->Above<AlphaMask>();
}

void AlphaMaskableGraphic::UpdateMaterial(bool enable) const {
    if (const Ref<Graphic> graphic = Target())
        graphic->SetMaterial(enable && IsMasked() && IsEnabled() ? alphaMask->AlphaMaskMaterial() : nullptr);
}

void AlphaMaskableGraphic::LateFrame() {
    FindAlphaMask();
    if (!IsMasked()) return;
    const Pose pose{Rect().AnchoredPosition(), Object()->Scale(), Object()->Rotation()};
    // The mask coordinates depend on where the graphic is, so a new pose needs a new mesh.
    if (std::exchange(oldPose, pose) != pose) Changed();
}

void AlphaMaskableGraphic::ModifyMesh(UiMesh& mesh) {
    if (!IsActive() || !IsMasked() || mesh.vertices.size() < CornerCount) return;

    const auto mask = alphaMask->Rect().WorldCorners();
    const Vec2 maskAcross = (mask[BottomRight] - mask[BottomLeft]).XY();
    const Vec2 maskUp = (mask[TopLeft] - mask[BottomLeft]).XY();
    const Engine::Rect uv = alphaMask->SpriteMask ? alphaMask->SpriteMask->Uv() : Engine::Rect{0, 0, 1, 1};

    const auto world = Rect().WorldCorners();
    const auto model = Rect().Corners();
    const Vec3 size = mesh.vertices[TopRight].position - mesh.vertices[BottomLeft].position;
    for (int i = 0; i < CornerCount; ++i) {
        UiVertex& vertex = mesh.vertices[i];
        const Vec2 inMask = (world[i] - mask[BottomLeft]).XY();
        const Vec3 inset = vertex.position - model[i];
        // For a mask 200 wide, a corner 50 along it gives 50 * 200 / 40000 = 0.25. The inset adds
        // the vertex's distance from its rectangle's corner, as a share of the mesh's size.
        const Vec2 share{Along(inMask, maskAcross) + Ratio(inset.x, size.x),
                         Along(inMask, maskUp) + Ratio(inset.y, size.y)};
        // Maps the share into the sprite's area of its texture: with a minimum of 0.5 and a size
        // of 0.25, 0.25 becomes 0.5625. uv2 and uv3 carry that area's bounds.
        vertex.uv1 = uv.Min() + uv.Size() * share;
        vertex.uv2 = uv.Min();
        vertex.uv3 = uv.Min() + uv.Size();
    }
}

// The polygon

void CutInMask::Started() {
    meshFilter = Object()->GetOrAdd<MeshHolder>();
    meshRender = Object()->GetOrAdd<MeshRenderer>();
    meshRender->SetEnabled(true);
    SetVert();
    SetMat();
}

void CutInMask::SetVert() {
    meshPoint.clear();
    for (const Ref<SceneObject>& child : Object()->Children()) meshPoint.push_back(child->Get<UiRect>());
    // The new mesh is empty, so the next CreatMesh with enough points fills it.
    if (meshFilter) meshFilter->SetSharedMesh(mesh.Reset(new Mesh));
}

void CutInMask::SetMat() const {
    if (meshRender && maskMat) meshRender->SetSharedMaterial(maskMat);
}

void CutInMask::CreatMesh() const {
    if (!mesh || meshPoint.size() < 3) return;
    if (std::ranges::any_of(meshPoint, [](const Ref<UiRect>& point) { return !point; })) return;

    const auto place = [](const Ref<UiRect>& point) {
        return Vec3{point->AnchoredPosition().x, point->AnchoredPosition().y, 0};
    };
    // Compares with the mesh's own vertices, so an outline that hasn't changed isn't rebuilt.
    if (std::ranges::equal(meshPoint, mesh->Vertices(), {}, place)) return;

    std::vector<Vec3> vertices;
    std::ranges::transform(meshPoint, std::back_inserter(vertices), place);
    std::vector<int> fan;
    // The triangles fan out from point 0: five points give 0 1 2, 0 2 3 and 0 3 4. This fills a
    // convex outline.
    for (int i = 2; i < std::ssize(vertices); ++i) fan.insert(fan.end(), {0, i - 1, i});
    // Must come before `vertices` is moved away, as it needs their number.
    mesh->data.colors.assign(vertices.size(), Color::White);
    mesh->SetVertices(std::move(vertices));
    mesh->SetTriangles(std::move(fan));
}

void CutInMask::Destroyed() {
    if (meshFilter) meshFilter->SetSharedMesh(nullptr);
    if (meshRender) meshRender->SetSharedMaterial(nullptr);
}
} // namespace Game

void MaskImage::ModifyMesh(UiMesh& mesh) {
    const Ref<Image> image = Object()->Get<Image>();
    if (!IsActive() || !image || !image->ShownSprite()) return;
    const Engine::Rect uv = image->ShownSprite()->Uv();
    if (uv.width == 0 || uv.height == 0) return;

    // For a sprite that starts at 0.25 and is 0.5 wide, 0.625 becomes 0.75. The sizes are
    // divisors, which is why zero returns above.
    for (UiVertex& vertex : mesh.vertices)
        vertex.uv1 = {(vertex.uv0.x - uv.xMin) / uv.width, (vertex.uv0.y - uv.yMin) / uv.height};
}
