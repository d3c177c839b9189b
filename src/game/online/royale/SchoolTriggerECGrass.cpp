/*
 * Tracks which patch of grass a girl stands in and, on an online client, redraws her as the local
 * leader would see her. Contacts lead to ChangePlayerState, which writes grassId and IsInGrass on
 * the girl, and then to ChangeGrassState, which turns the viewer's CanSee into mesh, shadow and
 * material. The state has to be written before the redraw, which reads it. IsMeshShow and
 * IsGrassMat remember what was last applied, so a call that changes nothing returns early.
 */
#include "game/online/royale/SchoolTriggerECGrass.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/render/Renderer.h"
#include "game/assets/AssetCache.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/effects/CharacterCustomization.h"
#include "game/effects/shadows/FastShadowComponent.h"
#include "game/effects/shadows/FastShadowManager.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

namespace Online {
using namespace Engine;
using namespace Game;
REGISTER(SchoolTriggerECGrass)

constexpr const char* GrassMaterial = "Assets/FastShadow/Materials/Effect_E_jy_liangbian_stencil.mat";
constexpr const char* HideEffect = "Particle/other/scene/ec_HideBody.prefab";
constexpr float HideEffectSeconds = 1;

int SchoolTriggerECGrass::GrassId() const { return Object()->InstanceId(); }

void SchoolTriggerECGrass::ContactBegan(Collider& other) {
    if (const auto girl = other.Object()->Get<SchoolPlayerController>()) ChangePlayerState(*girl, /*isIn=*/true);
}

void SchoolTriggerECGrass::ContactEnded(Collider& other) {
    if (const auto girl = other.Object()->Get<SchoolPlayerController>()) ChangePlayerState(*girl, /*isIn=*/false);
}

void SchoolTriggerECGrass::ChangePlayerState(SchoolPlayerController& unit, bool isIn) const {
    // Say she walks from patch 11 into an overlapping patch 12: entering sets grassId to 12, and
    // the later exit from 11 finds 12 and changes nothing. Without this check she would count as
    // out of the grass while standing in 12.
    if (!isIn && unit.grassId != GrassId()) return; // she has entered the next patch already

    unit.grassId = isIn ? GrassId() : 0;
    unit.IsInGrass = isIn;
    // The state above is kept on the server as well; only the drawing is left to clients.
    if (FightConfig::IsOnlineClient()) ChangeGrassState(unit);
}

void SchoolTriggerECGrass::ChangeGrassState(SchoolPlayerController& unit) {
    const auto viewer = Fight::GetLocalLeader();
    if (!viewer) return;

    const auto refresh = [&](SchoolPlayerController& girl) {
        const bool canSee = viewer->CanSee(girl);
        ChangePlayerRender(girl, canSee);
        // A girl who cannot be seen keeps her old material until a later refresh finds her
        // visible.
        if (canSee) ChangeMat(girl, girl.IsInGrass);
    };

    // What the local player sees of everybody depends on where she stands herself.
    if (viewer == &unit) {
        // Only the current leader of each squad is refreshed, and squads without one are skipped.
        for (const auto& player : Fight::Players())
            if (const auto leader = player->team->leader) refresh(*leader->playerController);
    } else {
        // When somebody else moves, only the view of her can have changed, so one refresh is
        // enough.
        refresh(unit);
    }

    // IsInGrass is already false on the way out, so the effect plays on entering only.
    if (unit.IsInGrass) unit.PlayOnlineEffect(HideEffect, HideEffectSeconds, /*isFree=*/true);
}

void SchoolTriggerECGrass::ChangePlayerRender(SchoolPlayerController& unit, bool canSee) {
    const auto team = unit.Team();
    const bool show = canSee || (team && team->isFiring);
    if (unit.IsDead() || show == unit.IsMeshShow) return;

    Log::Guard("SchoolTriggerECGrass.ChangePlayerRender", [&] {
        const auto model = unit.character->Model();
        // The model's own object stays active and only its renderer is switched, while its
        // children are switched as whole objects.
        if (const auto renderer = model->Get<Renderer>()) renderer->SetEnabled(show);
        EnableShadowSimple(unit, show);
        for (const auto& child : model->Children()) child->SetActive(show);
        // Set last, so if a step above throws, the flag keeps its old value and the next call
        // tries again.
        unit.IsMeshShow = show;
    });
}

void SchoolTriggerECGrass::EnableShadowSimple(SchoolPlayerController& unit, bool isEnable) {
    // Needs both a shadow on this girl and a running manager; otherwise there is nothing to
    // switch.
    if (!unit.Object()->Get<FastShadowComponent>() || !FastShadowManager::_manager) return;

    if (isEnable)
        FastShadowManager::EnableShadowSimple(unit.Index());
    else
        FastShadowManager::DisEnableShadowSimple(unit.Index());
}

void SchoolTriggerECGrass::ChangeMat(SchoolPlayerController& unit, bool isInGrass) {
    if (unit.IsDead() || unit.IsGrassMat == isInGrass) return;

    // The flag lets only a change through, so entering a second patch directly from the first does
    // not override the material again.
    unit.IsGrassMat = isInGrass;
    if (isInGrass) {
        const auto material = AssetCache::LoadObject<Material>(GrassMaterial, AssetCache::ObjectRef::None);
        CharactorMaterials::Override(unit.Object(), material, CharactorMaterials::Lines::Keep);
    } else {
        CharactorMaterials::Restore(unit.Object());
    }
}
} // namespace Online
