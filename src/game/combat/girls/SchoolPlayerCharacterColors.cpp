// A girl's damage flash, which spares her weapons, her muzzle light, her highlight and her hurt face.
#include "engine/render/MeshRenderer.h"
#include "game/combat/girls/PlayerExpression.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/online/FightConfig.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;
using AIData::FEmissiveData;
using MatInfo = SchoolCharacterBase::MatInfo;

namespace {
constexpr int HurtExpression = 2;
constexpr float FlashLightRangeMetres = 1.5f;
constexpr std::string_view FlashLightPlace = "_PointLightPosXYZRangeW";

// Appends the slots of a weapon's skinned meshes or, if it has none, of its plain ones.
void AppendWeaponSlots(const SceneObject& weapon, std::vector<MatInfo>& slots) {
    // Inactive parts count too, so a weapon that is hidden while the lists are built still has its
    // slots in them.
    const auto skinned = weapon.AllBelow<SkinnedMeshRenderer>(Include::Inactive);
    for (const auto& renderer : skinned) MatInfo::AppendSlots(renderer, slots);
    if (!skinned.empty()) return;
    for (const auto& renderer : weapon.AllBelow<MeshRenderer>(Include::Inactive)) MatInfo::AppendSlots(renderer, slots);
}

void MoveSkinsToLayer(const SceneObject& body, int layer) {
    // The layer is set on the objects that carry a skinned renderer, so parts with plain meshes
    // keep theirs.
    for (const auto& renderer : body.AllBelow<SkinnedMeshRenderer>()) renderer->Object()->SetLayer(layer);
}
} // namespace

void SchoolPlayerCharacter::BuildCharacterMaterials() {
    // The lists stay as they are on a server, so the loops over them below find nothing there
    // unless something else fills them.
    if (Online::FightConfig::IsServer()) return;

    weaponMats.clear();
    for (const ObjectRef& weapon : Shown().weaponGameObjects)
        if (weapon) AppendWeaponSlots(*weapon, weaponMats);

    matInfos.clear();
    for (const auto& renderer : Shown().renderers) MatInfo::AppendSlots(renderer, matInfos);

    // weaponMats has to be complete by now, since it decides what is taken out of this copy.
    // matInfos itself keeps all slots of the shown renderers.
    withoutWeaponMats = matInfos;
    std::erase_if(withoutWeaponMats, [this](const MatInfo& slot) {
        // Slots are compared by shared material, not by renderer, so every slot with a material
        // that a weapon uses drops out.
        return std::ranges::count(weaponMats, slot.sharedMat, &MatInfo::sharedMat) > 0;
    });
    SchoolCharacterBase::BuildCharacterMaterials();
}

void SchoolPlayerCharacter::OnTakeDamage(const OnTakeDamageInfo& info) {
    SchoolCharacterBase::OnTakeDamage(info);
    if (TeamFighting::isOpenExpressionChange) ChangePlayerExpression(HurtExpression);
}

void SchoolPlayerCharacter::SetEmissiveColor() { Flash(withoutWeaponMats); }

void SchoolPlayerCharacter::ResetColor() {
    // Black adds no glow, so the flash ends by overwriting the emissive colour rather than by
    // removing the override.
    for (const MatInfo& slot : withoutWeaponMats) FEmissiveData::SetBlockColor(slot.render, Color::Black, slot.matId);
}

void SchoolPlayerCharacter::SetMatFlashLightEnable(Vec3 position, Color color) {
    // The shader value packs the place into x, y, z and the range into w: a light at (1, 2, 3)
    // becomes (1, 2, 3, 1.5).
    const Vec4 light{position.x, position.y, position.z, FlashLightRangeMetres};
    // Muzzle light falls on body and weapons alike, so both lists are needed, unlike in the damage
    // flash.
    for (const auto* slots : {&withoutWeaponMats, &weaponMats}) {
        for (const MatInfo& slot : *slots) {
            Utils::SetBlockVector(slot.render, FlashLightPlace, light, slot.matId);
            Utils::SetBlockColor(slot.render, "_PointLightColor", color, slot.matId);
        }
    }
}

void SchoolPlayerCharacter::SetMatFlashLightDisable() {
    // The zero vector sets the range in w to 0. The colour stays behind, and the next
    // SetMatFlashLightEnable overwrites it.
    for (const auto* slots : {&withoutWeaponMats, &weaponMats})
        for (const MatInfo& slot : *slots) Utils::SetBlockVector(slot.render, FlashLightPlace, {}, slot.matId);
}

void SchoolPlayerCharacter::SetLayerToHighlight(const Arguments&) {
    MoveSkinsToLayer(*Object(), Game::Layers::Highlight);
}

// The earlier layer isn't remembered: whatever it was, the skins end up on Pawn.
void SchoolPlayerCharacter::SetLayerBack(const Arguments&) { MoveSkinsToLayer(*Object(), Game::Layers::Pawn); }

void SchoolPlayerCharacter::ChangePlayerExpression(int expressionType) {
    // A girl who is switched off keeps the expression she has; the request is dropped, not put
    // off.
    if (playerExpression && Object()->IsActive()) playerExpression->ConditionChangeExpression(expressionType);
}
