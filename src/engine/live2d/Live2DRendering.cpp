/*
 * Puts a model's drawables on screen and paints the masks that cut them. The render controller
 * writes colour and sorting order to the mesh renderers, while the mask controller gives drawables
 * with the same masks a common tile in a mask texture. Its late step queues the masks in the one
 * Live2DMaskBuffer, whose own LateStep must follow those of the models, as it takes over the queue
 * and has the textures painted. What differs between drawables travels in renderer overrides, so
 * materials can be shared.
 */
#include "engine/live2d/Live2DRendering.h"
#include "engine/live2d/Live2DHooks.h"
#include "engine/paint/Painter.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include <map>

namespace Engine {
REGISTER(Live2DRenderer, Live2DRenderController, Live2DMaskTexture, Live2DMaskController)

namespace {
// In the order of Live2DBlend, whose value is the index.
constexpr const char* materialNames[] = {"Unlit",       "UnlitAdditive",       "UnlitMultiply",
                                         "UnlitMasked", "UnlitAdditiveMasked", "UnlitMultiplyMasked"};

// The game's material, else a plain one.
Ref<Material> MaterialNamed(const std::string& name) {
    if (const Ref<Material> material = Live2DHooks::material(name)) return material;
    // Allocated and not freed, so no destructor runs at exit while other statics may still use the
    // materials.
    static auto& plain = *new std::map<std::string, Ref<Material>>;
    Ref<Material>& material = plain[name];
    if (material) return material;
    material = new Material(Shader::Find("Transparent"), name);
    const bool adds = name.find("Additive") != name.npos, multiplies = name.find("Multiply") != name.npos;
    if (adds || multiplies) {
        // Additive adds the source times its alpha to the target. Multiply gives source * target +
        // target * (1 - alpha): at alpha 1, a source of 0.5 over 0.8 leaves 0.4.
        material->SetFloat("_SrcColor", adds ? BlendFactor::SourceAlpha : BlendFactor::TargetColor);
        material->SetFloat("_DstColor", adds ? BlendFactor::One : BlendFactor::OneMinusSourceAlpha);
    }
    return material;
}

// Reads the overrides, changes them and writes them back, because the main texture, the colour and
// the mask values share one set and must survive each other's updates.
template <class Change>
void ChangeOverrides(Renderer& renderer, Change change) {
    static ShaderValues values; // keeps its memory: this runs for each drawable in every frame
    renderer.ReadOverrides(values);
    change(values);
    renderer.SetOverrides(values);
    values.Clear();
}

// Null until Made is first called, and again after FreeShared.
std::unique_ptr<Live2DMaskBuffer> maskBuffer;

Ref<Live2DMaskTexture>& SharedMasks() {
    static auto& shared = *new Ref<Live2DMaskTexture>;
    return shared;
}
} // namespace

Ref<Texture> Live2DRenderer::MainTexture() const {
    const auto renderer = Shown();
    if (!renderer) return nullptr;
    ShaderValues values;
    renderer->ReadOverrides(values);
    return values.GetTexture("_MainTex");
}

void Live2DRenderer::SetMainTexture(const Ref<Texture>& value) {
    if (const auto renderer = Shown())
        ChangeOverrides(*renderer, [&](ShaderValues& values) { values.SetTexture("_MainTex", value); });
}

Ref<Material> Live2DRenderer::Material() const {
    const auto renderer = Shown();
    return renderer && !renderer->SharedMaterials().empty() ? renderer->SharedMaterials().front() : nullptr;
}

void Live2DRenderer::SetMaterial(const Ref<Engine::Material>& value) {
    if (const auto renderer = Shown()) renderer->SetSharedMaterial(value);
}

void Live2DRenderer::ResetMaterial() {
    // The material is looked up once and then reused. The clamp keeps a blend from outside the
    // enum within the six names.
    if (!made) made = MaterialNamed(materialNames[Clamp(static_cast<int>(blend), 0, 5)]);
    if (const auto renderer = Shown()) renderer->SetSharedMaterials({made});
}

std::vector<std::string> Live2DRenderController::TextureNames() const {
    const auto* model = Model();
    return model ? model->textures : std::vector<std::string>();
}

// Collected on first use and kept while there is a model. A drawable without a renderer gets a
// null entry, so that an index here is also the drawable's index in the body; LateStep relies on
// that.
const std::vector<Ref<Live2DRenderer>>& Live2DRenderController::Renderers() {
    if (!Model()) renderers.clear();
    if (!renderers.empty() || !Model()) return renderers;
    const bool shares = !Live2DHooks::usesSharedMesh || Live2DHooks::usesSharedMesh(Object()->Name());
    for (const auto& drawable : Body()->Drawables()) {
        Ref<Live2DRenderer> renderer = drawable ? drawable->Object()->Get<Live2DRenderer>() : nullptr;
        if (renderer) {
            renderer->usesSharedMesh = shares;
            if (!shares) drawable->Object()->GetOrAdd<MeshHolder>()->OwnMesh();
        }
        renderers.push_back(renderer);
    }
    return renderers;
}

void Live2DRenderController::Show(bool isShown) {
    for (const auto& renderer : Renderers())
        if (const auto shown = renderer ? renderer->Shown() : nullptr) shown->SetEnabled(isShown);
}

void Live2DRenderController::LateStep() {
    const auto& all = Renderers();
    if (all.empty()) return;
    // Comes before the loop, so that meshes and opacities are read after the parameters' changes
    // have been applied.
    Body()->UpdateMeshes();
    for (std::size_t i = 0; i < all.size(); ++i) {
        const auto shown = all[i] ? all[i]->Shown() : nullptr;
        const auto& drawable = Body()->Drawables()[i];
        if (!shown || !drawable) continue;
        shown->sortingOrder = sortingOrder;
        // The three opacities multiply: 0.8, 0.5 and 0.5 leave 0.2.
        const Color seen{color.r, color.g, color.b, color.a * opacity * drawable->Opacity()};
        ChangeOverrides(*shown, [&](ShaderValues& values) { values.SetColor("_Color", seen); });
    }
}

// A square of the grid holds four masks, one for each colour channel, so 4 subdivisions make 4 * 4
// * 4 = 64 tiles. The clamp to at least 1 means that the list of users is not empty, which Claim
// needs.
Live2DMaskTexture::Live2DMaskTexture(int pixels, int subdivisionCount)
    : Asset("Live2D masks"), subdivisions(Clamp(subdivisionCount, 1, 64)),
      users(std::size_t(subdivisions * subdivisions * 4)),
      picture(new RenderTexture(Clamp(pixels, 1, 8192), Clamp(pixels, 1, 8192), 0)) {}

Live2DMaskTexture::~Live2DMaskTexture() {
    if (picture) Scene::DestroyNow(picture);
}

int Live2DMaskTexture::Claim() {
    auto tile = std::ranges::find(users, 0);
    // When no tile is free, the last one is shared. Its count then exceeds one, and it becomes
    // free once its holders have all given it back.
    if (tile == users.end()) --tile;
    ++*tile;
    return static_cast<int>(tile - users.begin());
}

void Live2DMaskTexture::GiveBack(int tile) {
    if (tile >= 0 && std::size_t(tile) < users.size() && users[std::size_t(tile)] > 0) --users[std::size_t(tile)];
}

Live2DMaskTexture::Tile Live2DMaskTexture::TileAt(int number) const {
    // Channels fill up before the next square is begun. With 4 subdivisions, tile 22 is channel 2
    // of square 5, in column 1 and row 1, with size 0.25.
    const int place = number / 4;
    return {number % 4, place % subdivisions, place / subdivisions, 1.0f / static_cast<float>(subdivisions)};
}

Ref<Live2DMaskTexture> Live2DMaskTexture::Shared() {
    Ref<Live2DMaskTexture>& shared = SharedMasks();
    const Live2DMaskSize& size = Live2DHooks::sharedMasks;
    if (!shared) shared = new Live2DMaskTexture(size.pixels, size.subdivisions);
    return shared;
}

void Live2DMaskTexture::FreeShared() {
    if (SharedMasks()) Scene::DestroyNow(SharedMasks());
    // Drops queued drawings as well. A painting that is still due checks for the missing buffer.
    maskBuffer = nullptr;
}

const Ref<Live2DMaskTexture>& Live2DMaskController::Texture() {
    // A model that has gone gives its tiles back before anything else happens.
    if (!Model()) DisableStep();
    if (texture || !Model()) return texture;
    const std::optional<Live2DMaskSize> size = Live2DHooks::maskSize(Object()->Name());
    isOwn = size.has_value();
    return texture = isOwn ? new Live2DMaskTexture(size->pixels, size->subdivisions) : Live2DMaskTexture::Shared();
}

void Live2DMaskController::Collect() {
    if (isCollected || !Model()) return;
    // Set even when no drawable has masks, so the search isn't repeated in each frame.
    isCollected = true;
    // The key is the list of ids in its order, so the same masks in another order make another
    // group. The value is an index, because groups may move in memory as the vector grows.
    std::map<std::vector<std::string>, std::size_t> known;
    for (const auto& drawable : Body()->Drawables()) {
        if (!drawable || drawable->Masks().empty()) continue;
        const auto [entry, isNew] = known.try_emplace(drawable->Masks(), groups.size());
        if (isNew) {
            Group& group = groups.emplace_back();
            for (const std::string& id : drawable->Masks())
                if (const auto mask = Body()->Drawable(id)) group.masks.push_back(mask);
            group.tile = Texture()->Claim();
        }
        groups[entry->second].masked.push_back(drawable);
    }
}

// The rectangle around the current bounds of the group's masks. It is stretched over the tile, so
// small masks use the full resolution too.
Rect Live2DMaskController::Group::Place() const {
    std::optional<Box> all;
    for (const auto& mask : masks)
        if (const auto mesh = mask ? mask->ShownMesh() : nullptr)
            all = all ? all->Including(mesh->Bounds()) : mesh->Bounds();
    if (!all) return {0, 0, 1, 1};
    // Paint divides by width and height, so neither may be zero.
    constexpr float Least = 1e-4f;
    const Vec3 size{std::max(all->size.x, Least), std::max(all->size.y, Least), 0};
    return {all->center.x - size.x / 2, all->center.y - size.y / 2, size.x, size.y};
}

void Live2DMaskController::EnableStep() { Collect(); }

void Live2DMaskController::DisableStep() {
    // The groups are taken out first, so a second call finds nothing and can't give a tile back
    // twice.
    for (const Group& group : std::exchange(groups, {})) {
        if (texture) texture->GiveBack(group.tile);
        for (const auto& drawable : group.masked) // others may get the tile
            if (const auto shown = drawable ? drawable->Object()->Get<MeshRenderer>() : nullptr)
                ChangeOverrides(*shown, [](ShaderValues& values) { values.SetTexture("_MaskTexture", nullptr); });
    }
    isCollected = false;
}

void Live2DMaskController::Free() {
    // Tiles go back while the texture still exists. A shared texture stays, since other models may
    // use it.
    DisableStep();
    if (isOwn && texture) Scene::DestroyNow(texture);
}

void Live2DMaskController::LateStep() {
    if (!Model()) return DisableStep();
    Collect();
    Body()->UpdateMeshes();
    for (const Group& group : groups) {
        if (!texture) return;
        const auto tile = texture->TileAt(group.tile);
        // Worked out anew in each step because the masks move. The same rectangle goes to the
        // painting and to the shader values, which must agree for the mask to lie in the right
        // place.
        const Rect place = group.Place();
        for (const auto& mask : group.masks) Live2DMaskBuffer::Made().asked.push_back({texture, tile, place, mask});
        for (const auto& drawable : group.masked) {
            const auto shown = drawable ? drawable->Object()->Get<MeshRenderer>() : nullptr;
            if (!shown) continue;
            ChangeOverrides(*shown, [&](ShaderValues& values) {
                values.SetTexture("_MaskTexture", texture->Picture());
                values.SetVector("_MaskTile", {float(tile.channel), float(tile.column), float(tile.row), tile.size});
                values.SetVector("_MaskPlace", {place.xMin, place.yMin, place.width, place.height});
            });
        }
    }
}

Live2DMaskBuffer* Live2DMaskBuffer::Instance() { return maskBuffer.get(); }

Live2DMaskBuffer& Live2DMaskBuffer::Made() {
    if (!maskBuffer) maskBuffer = std::make_unique<Live2DMaskBuffer>();
    return *maskBuffer;
}

void Live2DMaskBuffer::LateStep() {
    drawn.clear();
    // The swap leaves the queue empty for the next frame. The drawings stay in drawn because the
    // painting below may run later and reads them there.
    drawn.swap(asked);
    static std::uint32_t pass = 0;
    ++pass;
    for (auto first = drawn.begin(); first != drawn.end(); ++first) {
        const auto isSame = [&](const Drawing& other) { return other.texture == first->texture; };
        // One callback paints everything for its texture, so just the first drawing of a texture
        // requests it. Drawings on A, B and A make two requests, and A is cleared once.
        if (!first->texture || std::any_of(drawn.begin(), first, isSame)) continue;
        // The captured pointer is compared and not followed, so it may outlive its texture.
        first->texture->Picture()->PaintLater(pass, [texture = first->texture.Get()](RenderTexture& picture) {
            Painter(picture).Clear({0, 0, 0, 0});
            if (!maskBuffer) return;
            for (const Drawing& drawing : maskBuffer->drawn)
                if (drawing.texture.Get() == texture && drawing.mask) Paint(drawing, picture);
        });
    }
}

void Live2DMaskBuffer::Paint(const Drawing& drawing, RenderTexture& picture) {
    const Ref<Mesh> mesh = drawing.mask->ShownMesh();
    const auto renderer = drawing.mask->Object()->Get<MeshRenderer>();
    if (!mesh || !renderer) return;
    const auto& [channel, column, row, share] = drawing.tile;
    // In pixels: a share of 0.25 in a picture 1024 wide is 256, so column 1 starts at 256.
    const float size = share * static_cast<float>(picture.Width());
    const Rect tile{static_cast<float>(column) * size, static_cast<float>(row) * size, size, size};
    const Vec3 scale{size / drawing.place.width, size / drawing.place.height, 1};
    Painter painter(picture);
    // Keeps the mask out of neighbouring tiles.
    painter.SetClip(tile);
    // Maps the group's rectangle onto the tile. With xMin -1 and width 2 on a tile from 256 to
    // 512, the scale is 128 and the offset 384, so -1 lands on 256 and 1 on 512.
    painter.SetSpace(
        Matrix::Pose({tile.xMin - drawing.place.xMin * scale.x, tile.yMin - drawing.place.yMin * scale.y, 0},
                     Rotation::Identity, scale));
    Painter::Surface surface = painter.SurfaceOf(*renderer, 0);
    surface.color = Color::White; // a mask that fades still cuts
    surface.hasBackSide = true;
    surface.isLit = false;
    surface.stencil = {};
    // The other channels of this square may hold the masks of other groups.
    surface.onlyChannel = channel;
    painter.Triangles(Painter::CornersOf(*mesh, mesh->Vertices()), mesh->Triangles(0), surface);
}
} // namespace Engine
