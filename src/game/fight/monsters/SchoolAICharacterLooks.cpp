// A monster's hit flash, and the dissolves that fade it in and out.
#include "engine/render/MeshRenderer.h"
#include "engine/time/Time.h"
#include "game/effects/shadows/FastShadowManager.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAICharacter_Shield.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/FightConfig.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;
using AIData::FEmissiveData;

namespace {
// Values of the shaders' "_echoMix".
constexpr float FullyVisible = -0.3f;
constexpr float NearlyGone = 0.8f;
constexpr float FullyDissolved = 1.2f;

// Shares of the dissolve a second.
constexpr float DeathDissolveRate = 0.5f;
constexpr float BirthDissolveRate = 1.25f;

// Calls `visit(material, position)` for the own materials of all renderers of this class in a model.
template <class RendererClass>
void ForEachOwnMaterial(const Ref<SceneObject>& model, auto visit) {
    // The count runs on across renderers, so two walks over an unchanged model give each material
    // the same position. SetEmissiveColor and ResetColor rely on this to match colours to
    // materials.
    std::size_t position = 0;
    for (const auto& renderer : model->AllBelow<RendererClass>())
        for (const Ref<Material>& material : renderer->OwnMaterials()) visit(material, position++);
}

void PaintSkinned(const Ref<SceneObject>& model, Color color) {
    if (!model) return;
    ForEachOwnMaterial<SkinnedMeshRenderer>(
        model, [&](const Ref<Material>& material, std::size_t) { FEmissiveData::SetColor(material, color); });
}
} // namespace

void SchoolAICharacter::BuildCharacterMaterials() {
    if (Online::FightConfig::IsServer()) return;

    // Without this, a second build would list every slot twice.
    matInfos.clear();
    for (const auto& renderer : renderers) MatInfo::AppendSlots(renderer, matInfos);
    SchoolCharacterBase::BuildCharacterMaterials();
}

// Needs a shield. Its callers get here only after ruling out the case without one.
bool SchoolAICharacter::IsShieldMaterial(const Ref<Material>& material) const {
    return std::ranges::count(shield->mats, material) > 0;
}

void SchoolAICharacter::SetEmissiveColor() {
    if (!bSwitchModle && !shield) {
        SchoolCharacterBase::SetEmissiveColor();
        return;
    }

    const int band = GetEmissiveIndex();
    // A hit during a flash is dropped, so it neither prolongs the flash nor lets the static
    // model's flash colour be remembered as its original.
    if (band < 0 || IsCallPending("ResetColor")) return;
    const Color color = EmissiveParam.basic[band].EmissiveColor;

    if (!bSwitchModle) {
        for (const MatInfo& slot : matInfos)
            if (!IsShieldMaterial(slot.sharedMat)) FEmissiveData::SetBlockColor(slot.render, color, slot.matId);
    } else if (!bIsInFeign && staticModel) {
        ForEachOwnMaterial<MeshRenderer>(staticModel, [&](const Ref<Material>& material, std::size_t position) {
            EmissiveParam.Remember(position, FEmissiveData::GetColor(material));
            FEmissiveData::SetColor(material, color);
        });
    } else {
        PaintSkinned(skeletalModel, color);
    }
    CallLater("ResetColor", EmissiveParam.EmissiveLightTime);
}

void SchoolAICharacter::ResetColor() {
    if (!bSwitchModle && !shield) {
        SchoolCharacterBase::ResetColor();
    } else if (!bSwitchModle) {
        // The position also advances past the shield's slots, so it stays the index in matInfos:
        // with body, shield, body, the last slot reads colour 2.
        for (std::size_t position = 0; const MatInfo& slot : matInfos) {
            const Color original = EmissiveParam.Remembered(position++);
            if (!IsShieldMaterial(slot.sharedMat)) FEmissiveData::SetBlockColor(slot.render, original, slot.matId);
        }
    } else if (!bIsInFeign && staticModel) {
        ForEachOwnMaterial<MeshRenderer>(staticModel, [&](const Ref<Material>& material, std::size_t position) {
            FEmissiveData::SetColor(material, EmissiveParam.Remembered(position));
        });
    } else {
        // The skinned model's colours were not remembered, so its glow goes back to black.
        PaintSkinned(skeletalModel, FEmissiveData::Black);
    }
}

// Ends a running flash at once. The pending call is cancelled first, as it would otherwise fire
// later and block new flashes until then.
void SchoolAICharacter::EndFlash() {
    if (!IsCallPending("ResetColor")) return;
    CancelCalls("ResetColor");
    ResetColor();
}

// Reaches only the slots gathered by the last BuildCharacterMaterials, the shield's among them if
// its renderers had been added by then.
void SchoolAICharacter::SetDissolve(float amount) {
    for (const MatInfo& slot : matInfos) Game::Utils::SetBlockFloat(slot.render, "_echoMix", amount, slot.matId);
}

// Only a body that stays for a while after death dissolves. The fresh value also drops the time
// elapsed in an earlier dissolve.
void SchoolAICharacter::SetMatDissloveOn() {
    if (delayDestroy > 0) deathDissolve = {.runs = true};
}

void SchoolAICharacter::SetMatDissloveOff() {
    deathDissolve = {};
    SetDissolve(FullyVisible);
}

void SchoolAICharacter::BeginBirthEff(int id) {
    if (id == 1) birthDissolve = {.runs = true};
}

void SchoolAICharacter::DieDissolve() {
    if (!deathDissolve.runs) return;

    deathDissolve.elapsed += Time::Delta();
    // The share of the dissolve is seconds times rate, so death takes 1 / 0.5 = 2 s. NearlyGone is
    // reached after two thirds of that, about 1.33 s.
    const float amount = Lerp(0, FullyDissolved, deathDissolve.elapsed * DeathDissolveRate);
    SetDissolve(amount);
    // The layer flag makes this happen once per dissolve, although the amount stays above the
    // threshold for many frames.
    if (amount >= NearlyGone && !_currTmpLayer) {
        SetTmpLayer(true);
        FastShadowManager::DeleteShadowSimple(*Controller());
    }
    // Tested after the amount is written, so the last frame still shows the fully dissolved value.
    deathDissolve.runs = amount < FullyDissolved;
}

void SchoolAICharacter::AliveDissolve() {
    if (!birthDissolve.runs) return;

    birthDissolve.elapsed += Time::Delta();
    // Runs backwards from 1.2 to 0, in 1 / 1.25 = 0.8 s.
    const float amount = Lerp(FullyDissolved, 0, birthDissolve.elapsed * BirthDissolveRate);
    SetDissolve(amount);
    birthDissolve.runs = amount > 0;
}

void SchoolAICharacter::SetTmpLayer(bool isTmp) {
    // Stores the new state and compares the old one, so a repeated request touches no renderer.
    if (std::exchange(_currTmpLayer, isTmp) == isTmp) return;
    for (const auto& renderer : renderers)
        if (renderer) SetTmpLayer(renderer->Object(), isTmp);
}

// Moves an object only if it is on the layer being left; one on any other layer keeps it.
void SchoolAICharacter::SetTmpLayer(const ObjectRef& setObj, bool isTmp) {
    const int from = isTmp ? Game::Layers::Monster : Game::Layers::DiyWall;
    const int to = isTmp ? Game::Layers::DiyWall : Game::Layers::Monster;
    if (setObj->Layer() == from) setObj->SetLayer(to);
}
