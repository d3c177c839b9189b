/*
 * Rescales particle effects by the ratio between the new multiplier and the last one. No original
 * values are kept, so the stored multiplier must match what has been applied so far. Independently
 * of that, ParticleCheck replaces a missing or default material, or else turns the renderer off.
 */
#include "game/ui/widgets/followers/ParticleScaler.h"
#include "engine/reflect/Register.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"

REGISTER(Game::ParticleScaler, Game::ParticleCheck)

using namespace Engine;

namespace Game {
void ParticleScaler::SetScaleMultiplier(float value) {
    if (value != _scaleMultiplier) SetParticleScaler(value);
}

void ParticleScaler::SetParticleScaler(float psScaler) {
    // Every change is relative to the last, so nothing could bring an effect back from 0.
    constexpr float minScale = 1e-4f;
    // A tiny negative value becomes the positive minimum too.
    if (std::abs(psScaler) < minScale) psScaler = minScale;
    // Going from 2 to 3 gives 1.5, which takes a start size of 2 to 3.
    const float ratio = psScaler / std::exchange(_scaleMultiplier, psScaler);

    for (const Ref<ParticleSystem>& system : Object()->AllBelow<ParticleSystem>()) {
        if (system->scaling == ParticleScaling::Hierarchy) continue; // follows its object's scale
        system->Stop();
        scalePs(*system, ratio);
        system->Play();
    }
    if (isTransformScale) Object()->SetLocalScale(Object()->LocalScale() * ratio);
}

void ParticleScaler::scalePs(ParticleSystem& system, float factor) const {
    if (isPsStartSizeScale) system.startSize *= factor;
    if (isPsGravityScale) system.gravity *= factor;
    if (isPsStartSpeedScale) system.startSpeed *= factor;
}

void ParticleCheck::checkMaterial() {
    // Objects without a particle system yield no renderer here and keep their material.
    const Ref<Renderer> renderer = Object()->Get<ParticleSystem>() ? Object()->Get<Renderer>() : nullptr;
    if (!renderer) return;
    const Ref<Material> material = renderer->SharedMaterial();
    // A part of the name is enough, so a name with something added to it matches as well.
    if (material && material->Name().find("Default-Material") == std::string::npos) return;

    if (mtl)
        renderer->SetSharedMaterial(mtl);
    else
        renderer->SetEnabled(false);
}
} // namespace Game
