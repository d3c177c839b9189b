/*
 * Changes how a girl is drawn: the materials in her renderers' slots, her body's parameters, the
 * offsets that her clothes' materials read, and her textures. Material changes pick renderers from
 * renderController, edit a copy of the list of materials and hand it back, or write straight into
 * a material. Parameters take a value at once through SetValue or hold one in delayedValue.
 * ReloadSetting reads the configuration again and then rebuilds what was derived from it, down to
 * the present motion.
 */
#include "engine/live2d/Live2DRendering.h"
#include "engine/math/Arithmetic.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/effects/Live2DEffectBase.h"
#include "features/live2d/effects/Live2DTextures.h"
#include "features/live2d/model/Live2DLoader.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/touch/Live2DDebug.h"
#include "features/live2d/touch/Live2DEvent.h"

using namespace Engine;

namespace Game {
namespace {
// What ModifyMaterial does; the numbers are the scripts'.
enum class MaterialChange { ReplaceByBlend = 1, Append, Reset, Remove };

// The renderer's blend number is the index, so the order here must stay in step with it. The first
// three are loaded from the row's Material, the last three from its MaterialMask.
constexpr const char* blendVariants[] = {"unlit", "unlit_additive", "unlit_multiply",
                                         "mask",  "mask_additive",  "mask_multiply"};

// Puts the material of each renderer's blend kind into a slot.
void ReplaceByBlend(const Live2D::L2dMaterialEffect& row, int slot, const std::vector<Ref<Live2DRenderer>>& renderers) {
    Ref<Material> materials[std::size(blendVariants)];
    for (std::size_t i = 0; i < std::size(materials); ++i)
        materials[i] = Live2DLoader::LoadMaterial(i < 3 ? row.Material : row.MaterialMask, blendVariants[i]);
    // Both the "unlit" and the "mask" variant must have loaded, or no renderer is touched.
    const bool isComplete = materials[0] && materials[3];
    if (!isComplete) return;

    for (const auto& renderer : renderers) {
        auto shown = renderer->Shown()->SharedMaterials();
        // A slot that this renderer lacks skips it alone; the list is never made longer.
        if (slot < 0 || slot >= std::ssize(shown)) continue;
        // A blend of 4, for example, takes "mask_additive".
        shown[std::size_t(slot)] = materials[static_cast<int>(renderer->blend)];
        renderer->Shown()->SetSharedMaterials(shown);
    }
}
} // namespace

// Without PSDs the row means every renderer, otherwise only those whose object's name is listed.
// Renderers that have no Shown() are left out, so callers use it without a check.
std::vector<Ref<Live2DRenderer>> Live2DModel::RenderersOf(const Live2D::L2dMaterialEffect& row) const {
    std::vector<Ref<Live2DRenderer>> found;
    if (!renderController) return found;
    for (const auto& renderer : renderController->Renderers()) {
        if (!renderer || !renderer->Shown()) continue;
        const bool isNamed = std::ranges::count(row.PSDs, renderer->Object()->Name()) > 0;
        if (isNamed || row.PSDs.empty()) found.push_back(renderer);
    }
    return found;
}

// An id without a row changes nothing. ReplaceByBlend does its whole work before the loop, which
// then passes over each renderer, because `added` is null and nothing is to be removed. If the
// material to append fails to load, the loop likewise leaves the lists alone.
void Live2DModel::ModifyMaterial(int id, int type, int slot) {
    const auto row = Live2DConfig::GetL2dMaterialEffect(id, girl, suit);
    if (!row) return;
    const auto renderers = RenderersOf(*row);
    const auto change = static_cast<MaterialChange>(type);
    if (change == MaterialChange::ReplaceByBlend) ReplaceByBlend(*row, slot, renderers);

    const auto added =
        change == MaterialChange::Append ? Live2DLoader::LoadMaterial(row->Material, "normal") : Ref<Material>();
    for (const auto& renderer : renderers) {
        if (change == MaterialChange::Reset) renderer->ResetMaterial();
        auto materials = renderer->Shown()->SharedMaterials();
        // Erasing moves the later materials down: with slot 1 of three removed, the old slot 2
        // answers to 1 from then on.
        if (added)
            materials.push_back(added);
        else if (change == MaterialChange::Remove && slot >= 0 && slot < std::ssize(materials))
            materials.erase(materials.begin() + slot);
        else
            continue;
        renderer->Shown()->SetSharedMaterials(materials);
    }
}

// Sets the property on the material itself, so no list has to be handed back. Values that hold no
// float are ignored, and so are negative slots and renderers with too few slots.
void Live2DModel::ModifyMaterialValue(int slot, const std::string& property, const Value& value) {
    const float* number = value.Get<float>();
    if (!number || !renderController || slot < 0) return;
    for (const auto& renderer : renderController->Renderers()) {
        const auto shown = renderer ? renderer->Shown() : nullptr;
        if (shown && slot < std::ssize(shown->SharedMaterials()))
            if (const auto& material = shown->SharedMaterials()[std::size_t(slot)])
                material->SetFloat(property, *number);
    }
}

void Live2DModel::UpdateHXStatus() {
    if (!hxParameter) return;
    // Written as the delayed value too, so that both agree on 0 while isHX is set and 1 otherwise.
    const float value = isHX ? 0 : 1;
    hxParameter->delayedValue = value;
    hxParameter->SetValue(value);
}

void Live2DModel::ResetParameters() {
    if (!body) return;
    for (const auto& parameter : body->Parameters())
        if (parameter) parameter->SetValue(parameter->Default());
}

// Drops the held values and leaves the present ones as they are; ResetParameters does the
// opposite.
void Live2DModel::ResetParameterValue() {
    if (!body) return;
    for (const auto& parameter : body->Parameters())
        if (parameter) parameter->delayedValue.reset();
}

// Passing nullopt releases the held value; a name that the body lacks is ignored.
void Live2DModel::SetParameterValue(const std::string& param, std::optional<float> value) {
    if (const auto parameter = body ? body->Parameter(param) : nullptr) parameter->delayedValue = value;
}

// The materials of clothes need to know how far each piece, and all of them, are from the girl.
void Live2DModel::UpdateClothMeshInfo() {
    // Also keeps the division by the size below from dividing by zero.
    if (ClothMeshes.empty()) return;
    Vec3 all;
    for (const auto& [part, renderer] : ClothMeshes) {
        if (!renderer) continue;
        const Vec3 offset = renderer->Bounds().center - Object()->Position();
        if (const auto material = renderer->OwnMaterial())
            material->SetVector("_PosOffset", {offset.x, offset.y, offset.z, 0});
        all += offset;
    }
    all = all / static_cast<float>(ClothMeshes.size());
    // Needs a second pass, since the mean is known only once each offset is summed. Two pieces at
    // x 1 and 3 both get 2.
    for (const auto& [part, renderer] : ClothMeshes)
        if (const auto material = renderer ? renderer->SharedMaterial() : nullptr)
            material->SetVector("_GirlOffset", {all.x, all.y, all.z, 0});
}

// Sets the same "_GirlOffset" as UpdateClothMeshInfo, from a bone instead of the mean.
// UpdateMotion calls this one last, so its value stays on a material that both reach.
void Live2DModel::UpdateClothBoneInfo() {
    if (!BoneTrans) return;
    const auto renderer = Object()->Below<MeshRenderer>();
    if (!renderer) return;
    const Vec3 place = BoneTrans->Position() - Object()->Position();
    for (const auto& material : renderer->SharedMaterials())
        if (material) material->SetVector("_GirlOffset", {place.x, place.y, place.z, 0});
}

// pEnd is called before this returns, even if there was nothing to reload.
void Live2DModel::ReloadTextures(const Callback<void()>& pEnd) {
    if (l2dTexture) {
        if (live2dAnimaton)
            l2dTexture->UpdateSpineBone();
        else
            l2dTexture->ReloadTextures();
    }
    pEnd();
}

void Live2DModel::UnLoadTextures(bool needUpdateTexture) {
    if (l2dTexture && !live2dAnimaton) l2dTexture->UnLoadTextures(needUpdateTexture);
}

// The cached motions must go before SetStandMotion, or it would find the old row again. Passing
// szIdel back keeps the kind of idling, and an empty one stays off instead of falling back to the
// default loop.
void Live2DModel::ReloadSetting() {
    actions = Live2DConfig::GetActions(girl, suit);
    motions.clear();
    ReadMouths();
    if (l2dEvent) l2dEvent->Reload();
    if (const auto debug = Object()->Get<Live2DDebug>()) debug->Reload();
    ForeachEffect([](Live2DEffectBase& effect) { effect.Reload(); });
    ReloadUIPos();
    SetIdelType(!szIdel.empty(), szIdel);
    SetStandMotion("");
    curMotion = standMotion;
}

// Some parameters open with the mouth; the others keep a value while she speaks.
void Live2DModel::ReadMouths() {
    mouths.clear();
    for (const auto& row : Live2DConfig::GetLive2DMouths(girl, suit)) {
        auto& mouth = mouths.emplace_back();
        mouth.parameter = row->Param;
        mouth.closed = mouth.open = row->Default;
        // Parameters that do not open keep Default for both ends. For those that do, a Range of
        // 0.2 and 0.8 gives closed 0.2 and open 0.8; with fewer than two entries, closed stays at
        // Default and open becomes 1.
        if (!row->isMouthOpen) continue;
        if (row->Range.size() > 1) mouth.closed = row->Range[0];
        mouth.open = row->Range.size() > 1 ? row->Range[1] : 1;
    }
}

void Live2DModel::ForeachModels(const Callback<void(Ref<Live2DBody>)>& pCall) {
    if (body) pCall(body);
}

void Live2DModel::ForeachRendererController(const Callback<void(Ref<Live2DRenderController>)>& action) {
    if (renderController) action(renderController);
}

void Live2DModel::ForeachMouth(const Callback<void(Ref<Live2DMouthController>)>& action) {
    if (mouthController) action(mouthController);
}
} // namespace Game
