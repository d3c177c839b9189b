// The damage flash, the colour fades of buffs, frost and rim light.
#include "engine/render/Renderer.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/utils/Utils.h"

using namespace Engine;
using AIData::FEmissiveData;
using Game::Utils;
using MatInfo = SchoolCharacterBase::MatInfo;

namespace {
constexpr float FrozenMix = 0.5f;

void SetSlotFloats(const std::vector<MatInfo>& slots, std::string_view name, float value) {
    for (const MatInfo& slot : slots) Utils::SetBlockFloat(slot.render, name, value, slot.matId);
}

// Unlike the block values, which belong to one renderer's slot, the keyword is switched on the
// shared material itself.
void SetRimLight(const std::vector<MatInfo>& slots, bool isOn) {
    for (const MatInfo& slot : slots)
        if (slot.sharedMat) slot.sharedMat->SetKeyword("_RimEnhance", isOn);
}
} // namespace

void MatInfo::AppendSlots(const Ref<Renderer>& render, std::vector<MatInfo>& slots) {
    if (!render) return;

    // The index starts again at 0 for each renderer, because matId is the material's place within
    // its own renderer, not within the whole list.
    int index = 0;
    for (const Ref<Material>& material : render->SharedMaterials()) slots.push_back({render, material, index++});
}

// Starts the fade anew from the present time. Forgetting the settled direction makes Excute write
// colours again, even if Restore has not changed.
void SchoolCharacterBase::MatColorChange::SetDuration(float seconds) {
    duration = seconds;
    overTime = Time::Now() + seconds;
    settledRestore.reset();
}

std::string_view SchoolCharacterBase::MatColorChange::sType() const {
    return Type == EShaderColorType::_Emissive ? "_Emissive" : "_Amient";
}

void SchoolCharacterBase::MatColorChange::Excute(const std::vector<MatInfo>& mats) {
    // A finished fade writes nothing more, so a damage flash stays visible over it. Turning
    // Restore round makes the two differ and sets the fade going again.
    if (settledRestore == Restore) return;

    const float secondsLeft = overTime - Time::Now();
    // With a duration of 2 seconds and 0.5 left, progress is 0.75. A duration of 0 leaves no time,
    // so it takes the 1 and never divides by zero.
    const float progress = secondsLeft > 0 ? (duration - secondsLeft) / duration : 1;
    // Settled only now, after the check at the top, so the end colour is still written below in
    // this call.
    if (secondsLeft <= 0) settledRestore = Restore;

    for (const MatInfo& slot : mats) {
        const auto* colors = mc.Find(slot.sharedMat);
        if (!colors) continue;
        const auto& [start, target] = *colors;
        Utils::SetBlockColor(slot.render, sType(),
                             Restore ? Lerp(target, start, progress) : Lerp(start, target, progress), slot.matId);
    }
}

void SchoolCharacterBase::UpdateColorChanges() {
    for (MatColorChange& change : mcc) change.Excute(matInfos);
    // This follows the loop so that a restored fade has written its start colour before it is
    // dropped. Fades that are not being restored stay in the list after they end, because
    // ResetColor looks up their target there.
    std::erase_if(mcc, [](const MatColorChange& change) { return change.Restore && change.OverTime() < Time::Now(); });
}

// Colours are remembered by position in matInfos, and ResetColor reads them by the same position.
// If the list changes, they must be taken again.
void SchoolCharacterBase::BuildCharacterMaterials() {
    for (std::size_t i = 0; i < matInfos.size(); ++i)
        EmissiveParam.Remember(i, FEmissiveData::GetBlockColor(matInfos[i].render, matInfos[i].matId));
}

// Returns the first band that holds the health, or -1 if there is no controller or no fitting
// band. Both ends belong to a band, so with 0 to 0.5 followed by 0.5 to 1, a health of 0.5 gets
// index 0. Health below zero counts as 0.
int SchoolCharacterBase::GetEmissiveIndex() const {
    if (!Controller()) return -1;

    const float health = std::max(Controller()->GetHealthPercent(), 0.0f);
    const auto& bands = EmissiveParam.basic;
    const auto band = std::ranges::find_if(
        bands, [&](const AIData::FEmissiveBasic& one) { return one.healthBellow <= health && health <= one.healthUp; });
    return band == bands.end() ? -1 : static_cast<int>(band - bands.begin());
}

void SchoolCharacterBase::SetEmissiveColor() { Flash(matInfos); }

void SchoolCharacterBase::Flash(const std::vector<MatInfo>& slots) {
    const int band = GetEmissiveIndex();
    // A hit during a flash changes nothing, so quick hits do not put off the pending ResetColor.
    if (band < 0 || IsCallPending("ResetColor")) return;

    const Color color = EmissiveParam.basic[static_cast<std::size_t>(band)].EmissiveColor;
    for (const MatInfo& slot : slots) FEmissiveData::SetBlockColor(slot.render, color, slot.matId);
    CallLater("ResetColor", EmissiveParam.EmissiveLightTime);
}

void SchoolCharacterBase::ResetColor() {
    for (std::size_t i = 0; i < matInfos.size(); ++i) {
        const MatInfo& slot = matInfos[i];

        // The latest buff that makes this material glow wins over its own colour.
        Color color = EmissiveParam.Remembered(i);
        // The loop runs to the end, so the last match in mcc wins. Fades on their way out are
        // passed over, and a fade still coming in gives its full target until Excute next writes.
        for (const MatColorChange& change : mcc) {
            const auto* colors = change.mc.Find(slot.sharedMat);
            if (colors && change.Type == EShaderColorType::_Emissive && !change.Restore) color = colors->back();
        }
        FEmissiveData::SetBlockColor(slot.render, color, slot.matId);
    }
}

void SchoolCharacterBase::SetMatFreezingOn() { SetSlotFloats(matInfos, "_FreezeMix", FrozenMix); }

void SchoolCharacterBase::SetMatFreezingOff() { SetSlotFloats(matInfos, "_FreezeMix", 0); }

void SchoolCharacterBase::SetMatRimEnhanceOn() { SetRimLight(matInfos, true); }

void SchoolCharacterBase::SetMatRimEnhanceOff() { SetRimLight(matInfos, false); }

void SchoolCharacterBase::SetMatRimEnhanceScale(float scale) { SetSlotFloats(matInfos, "_RimScale", scale); }
