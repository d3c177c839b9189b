#pragma once
#include "engine/scene/Component.h"

namespace Engine {
class Material;
class ParticleSystem;
} // namespace Engine

namespace Game {
// Scales all particle systems on and below its object together. Going back to 1 restores them.
class ParticleScaler : public Engine::Component {
  public:
    bool isTransformScale = true;
    bool isPsStartSizeScale = true;
    bool isPsGravityScale = true;
    bool isPsStartSpeedScale = true;

    float ScaleMultiplier() const { return _scaleMultiplier; }

    // Does nothing for the present value.
    void SetScaleMultiplier(float value);
    void SetParticleScaler(float psScaler);

  private:
    void scalePs(Engine::ParticleSystem& system, float factor) const;

    float _scaleMultiplier = 1;

    DESCRIBE_CLASS(ParticleScaler, (Engine::Component)) {
        MEMBERS(ParticleScaler, _scaleMultiplier, isTransformScale, isPsStartSizeScale, isPsGravityScale,
                isPsStartSpeedScale, SetParticleScaler)
        d.Property("ScaleMultiplier", &ParticleScaler::ScaleMultiplier, &ParticleScaler::SetScaleMultiplier);
    }
};

// Keeps a particle system without a proper material from showing as plain squares.
class ParticleCheck : public Engine::Component {
  public:
    Engine::Ref<Engine::Material> mtl; // stands in; without one the system isn't drawn

    void checkMaterial();

    void Started() override { checkMaterial(); }

    DESCRIBE(ParticleCheck, (Engine::Component), mtl, checkMaterial)
};
} // namespace Game
