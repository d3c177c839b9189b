/*
 * Loads, hands out and frees the pictures of a Live2D model, and lays other pictures over them
 * while a motion plays. InitTextures has to run first, since it makes the entries that
 * ReloadTextures later fills and UpdateTextures gives to the drawables. The effects share two
 * values with it: the renderer's defaultTexture, which they fall back to, and the drawable's
 * currentTexture, the number by which a replacement finds its targets. Where the model has a
 * live2dAnimaton, a replacement goes through the materials of a mesh renderer instead of these
 * numbers.
 */
#include "features/live2d/effects/Live2DTextures.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/live2d/Live2DRendering.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/effects/UIRenderTexture.h"
#include "features/live2d/model/Live2DAnimation.h"
#include "features/live2d/model/Live2DLoader.h"
#include "features/live2d/model/Live2DModel.h"
#include "game/config/tables/Parser.h"
#include <algorithm>

using namespace Engine;

REGISTER(Game::Live2DTextures, Game::Live2DTextureReplace, Game::Live2DTextTexture)

namespace Game {
using Names = std::vector<std::string>;

// Calls call(drawable, renderer) for every drawable of a model.
static void ForEachDrawable(const Component& part, const auto& call) {
    const auto model = part.Object()->Get<Live2DModel>();
    // Without a model or a body nothing is called, so callers need no check of their own for the
    // drawables.
    if (!model || !model->body) return;
    for (const auto& drawable : model->body->Drawables())
        if (const auto renderer = drawable ? drawable->Object()->Get<Live2DRenderer>() : nullptr)
            call(*drawable, *renderer);
}

// Picture and number go back together. Replacements look for currentTexture, so a renderer that is
// reset without it would be missed by the next row, or matched by the wrong one.
static void ShowDefault(Live2DDrawable& drawable, Live2DRenderer& renderer) {
    renderer.SetMainTexture(renderer.defaultTexture);
    drawable.currentTexture = drawable.Texture();
}

// Numbers are padded to two digits: girl 3 in suit 12 gives "girl03" and "l2d12". The object must
// have a Live2DModel.
std::string Live2DTextures::GetTextureRoot() const {
    const auto model = Object()->Get<Live2DModel>();
    return Live2DMgr::GetTexturePath(Text::Format("girl{0:D2}", model->girl), Text::Format("l2d{0:D2}", model->suit));
}

Live2DTextures::TexturePtr Live2DTextures::GetTexture(const std::string& path) const {
    const TexturePtr* texture = textures.Find(path);
    // Just a path that InitTextures didn't enter is logged. A known one that isn't loaded gives
    // null silently, which is normal after UnLoadTextures.
    if (!texture) Logger::Error("get texture failed: {0}", path);
    return texture ? *texture : nullptr;
}

void Live2DTextures::InitTextures() {
    const auto controller = Object()->Get<Live2DRenderController>();
    if (!controller) return;
    // Naming the entry is enough to make it, with a null texture; ReloadTextures takes null as
    // still to be loaded.
    for (const std::string& name : controller->TextureNames()) textures[GetTextureRoot() + name];
}

// One loaded texture is enough, because UnLoadTextures asks this of the other copies to learn
// whether the pictures are still in use.
bool Live2DTextures::IsLoaded() const {
    return std::ranges::any_of(textures, [](const auto& entry) { return static_cast<bool>(entry.second); });
}

// Skips what is loaded, so it can be called repeatedly. A path that fails stays null and is tried
// again at the next call.
void Live2DTextures::ReloadTextures() {
    for (auto& [path, texture] : textures) {
        if (texture) continue;
        texture = Live2DLoader::Load<Texture>(path);
        if (texture) texture->wrap = TextureWrap::Clamp; // no part reaches beyond it, and this paints twice as fast
    }
    UpdateTextures();
}

// Clothes of a plain blend kind get a material that swings.
void Live2DTextures::UpdateClothes() {
    const auto model = Object()->Get<Live2DModel>();
    const auto cloth = Live2DConfig::GetClothCfg(model->girl, model->suit);
    // Cleared before the config is tested, so that a suit without a cloth row doesn't keep the
    // meshes of an earlier pass.
    model->ClothMeshes.clear();
    if (!cloth) return;

    const auto material = Live2DLoader::LoadUnlitMaterial(cloth->ClothMat);
    const auto names = Parser::As<Names>(cloth->ClothMesh);
    ForEachDrawable(*this, [&](const Live2DDrawable& drawable, Live2DRenderer& renderer) {
        const std::string& name = drawable.Object()->Name();
        if (!std::ranges::count(names, name)) return;
        // A named mesh is recorded whatever its blend kind; just the change of material depends on
        // Normal and on the material having loaded.
        model->ClothMeshes[name] = renderer.Shown();
        if (material && renderer.blend == Live2DBlend::Normal) renderer.SetMaterial(material);
    });
}

void Live2DTextures::UpdateTextures() {
    const auto controller = Object()->Get<Live2DRenderController>();
    if (!controller) return;
    // Clothes come first, so that the textures below are set on renderers that already have their
    // final material.
    UpdateClothes();
    const std::string root = GetTextureRoot();
    const Names names = controller->TextureNames();
    ForEachDrawable(*this, [&](Live2DDrawable& drawable, Live2DRenderer& renderer) {
        const int index = drawable.Texture();
        // A drawable whose index has no name keeps what it shows.
        if (index < 0 || index >= std::ssize(names)) return;
        renderer.defaultTexture = GetTexture(root + names[std::size_t(index)]);
        ShowDefault(drawable, renderer);
        // Must follow ShowDefault, which has just written the drawable's own index. With -1, a
        // replacement of that index passes over a drawable whose picture isn't loaded.
        if (!renderer.defaultTexture) drawable.currentTexture = -1;
    });
}

void Live2DTextures::UpdateSpineBone() {
    const auto model = Object()->Get<Live2DModel>();
    if (!model) return;
    // Reset first, so that each return below leaves no bone of an earlier suit. The bone is the
    // skeleton's child named by the first entry of ClothMesh.
    model->BoneTrans = nullptr;
    const auto cloth = Live2DConfig::GetClothCfg(model->girl, model->suit);
    if (!cloth || !model->live2dAnimaton || !model->live2dAnimaton->skeleton) return;
    const auto names = Parser::As<Names>(cloth->ClothMesh);
    if (!names.empty()) model->BoneTrans = model->live2dAnimaton->skeleton->Object()->Child(names.front());
}

void Live2DTextures::UnLoadTextures(bool needUpdateTexture) {
    const auto model = Object()->Get<Live2DModel>();
    const auto holdsThem = [](const auto& copy) {
        const auto own = copy->Model()->l2dTexture;
        return own && own->IsLoaded();
    };
    // Copies of a model use the same cached pictures. While another copy has some loaded, this one
    // lets go of its references but leaves cache and textures alone.
    const bool isShared = std::ranges::any_of(Live2DMgr::OtherCopies(*model), holdsThem);
    for (auto& [path, texture] : textures) {
        // The value is emptied but the key stays, so ReloadTextures can load the same paths again
        // without InitTextures.
        const TexturePtr unloaded = std::exchange(texture, nullptr);
        if (!unloaded || isShared) continue;
        Assets::RemoveKeyFromCache(path);
        Resources::Unload(unloaded);
    }
    model->ClothMeshes.clear();
    model->BoneTrans = nullptr;
    if (!needUpdateTexture) return;
    // The entries are null now, so this takes the pictures off the renderers as well; it also
    // fills ClothMeshes again, as the next call does for BoneTrans.
    UpdateTextures();
    UpdateSpineBone();
}

// Replacement

void Live2DTextureReplace::Begin(const Live2D::Replace& row) {
    if (Object()->Get<Live2DModel>()->live2dAnimaton) {
        ReplaceOnSkeleton(/*isBack=*/false);
        return;
    }
    // The path must be one that InitTextures entered. DestId 3 leads to "texture_03.png" under the
    // root.
    const auto all = Object()->Get<Live2DTextures>();
    const auto texture = all->GetTexture(Text::Format("{0}texture_{1:D2}.png", all->GetTextureRoot(), row.DestId));
    ForEachDrawable(*this, [&](Live2DDrawable& drawable, Live2DRenderer& renderer) {
        // Compares with what is shown now, not with the drawable's own index, so rows can build on
        // each other: after a row from 0 to 2, a row from 2 to 3 finds the same drawables.
        if (drawable.currentTexture != row.OriginalId) return;
        renderer.SetMainTexture(texture);
        drawable.currentTexture = row.DestId;
    });
    currentTextureId = row.DestId;
}

void Live2DTextureReplace::End(const Live2D::Replace& row) {
    // Without Reset the replacement outlasts its row, and currentTextureId is kept for Enabled.
    if (row.Reset == 0) return;
    if (Object()->Get<Live2DModel>()->live2dAnimaton)
        ReplaceOnSkeleton(/*isBack=*/true);
    else
        Restore(row.DestId);
}

// Touches just the drawables that still show textureId; one that another row has since given a
// different number is left alone.
void Live2DTextureReplace::Restore(int textureId) {
    ForEachDrawable(*this, [&](Live2DDrawable& drawable, Live2DRenderer& renderer) {
        if (drawable.currentTexture == textureId) ShowDefault(drawable, renderer);
    });
    currentTextureId = -1;
}

void Live2DTextureReplace::Enabled() {
    if (HasReplaced()) Restore(currentTextureId);
}

// The scripts name a folder, the usual texture and the one in its place. Only the renderer's own values change.
void Live2DTextureReplace::ReplaceOnSkeleton(bool isBack) {
    const auto model = Object()->Get<Live2DModel>();
    const auto renderer = Object()->Below<HeldMeshRenderer>();
    if (!renderer) return;
    const auto names = Lua::Call<Names>("GirlCommon.tbConfig.GetSpineReplaceTex", model, Names());
    if (names.size() != 3) return;
    const std::string& from = names[isBack ? 2 : 1];
    const auto texture = Assets::Load<Texture>(names[0] + names[isBack ? 1 : 2], Assets::Way::Temp10);
    const auto& materials = renderer->SharedMaterials();
    for (std::size_t i = 0; i < materials.size(); ++i) {
        const auto shown = materials[i] ? materials[i]->MainTexture() : nullptr;
        // The script's name has to contain the texture's name, not equal it, so "body.png" fits a
        // texture called "body".
        if (!shown || from.find(shown->Name()) == std::string::npos) continue;
        ShaderValues values;
        // Read before writing, so that the slot's other overrides are kept when the set goes back.
        renderer->ReadOverrides(values, static_cast<int>(i));
        values.SetTexture("_MainTex", texture);
        renderer->SetOverrides(values, static_cast<int>(i));
    }
}

// Texts

void Live2DTextTexture::Begin(const Live2D::TextTexure& row) {
    // Noted before the picture is asked for: the callback can come at once or much later, and
    // EndPlay needs the index in both cases.
    textureIdx = row.TextureIdx;
    if (row.texture) {
        Apply(row);
        return;
    }
    constexpr int size = 256;
    // The picture may arrive when another row is shown. This copy still names the row that asked,
    // so the picture is stored there for its next use, and is applied just when that row is still
    // the current one.
    const auto text = shown; // the row itself
    const auto keep = [this, text](const Ref<Texture>& texture) {
        text->texture = texture;
        if (text == shown) Apply(*text);
    };
    UIRenderTexture::LoadRenderTexture(text->GetStyle(UIRenderTextureType::live2d9book, size, size), {this, keep});
}

void Live2DTextTexture::Apply(const Live2D::TextTexure& row) {
    if (!row.texture) return;
    ForEachDrawable(*this, [&](const Live2DDrawable& drawable, Live2DRenderer& renderer) {
        // Goes by the drawable's own index and leaves currentTexture as it is, so the text doesn't
        // disturb the search of a replacement.
        if (drawable.Texture() == row.TextureIdx) renderer.SetMainTexture(row.texture);
    });
}

void Live2DTextTexture::EndPlay() {
    Live2DRowEffect::EndPlay();
    // Taking the index out makes a second call do nothing.
    const int covered = std::exchange(textureIdx, -1);
    if (covered < 0) return;
    ForEachDrawable(*this, [&](const Live2DDrawable& drawable, Live2DRenderer& renderer) {
        if (drawable.Texture() == covered) renderer.SetMainTexture(renderer.defaultTexture);
    });
}
} // namespace Game
