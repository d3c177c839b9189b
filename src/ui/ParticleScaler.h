#pragma once
#include "engine/scene/Component.h"

namespace Game {
// Scales all particle systems below its object together.
class ParticleScaler : public Engine::Component {
  public:
    float ScaleMultiplier() const { return multiplier; }

    void SetScaleMultiplier(float value);

  private:
    float multiplier = 1;

    DESCRIBE_CLASS(ParticleScaler, (Engine::Component)) {
        d.Property("ScaleMultiplier", &ParticleScaler::ScaleMultiplier, &ParticleScaler::SetScaleMultiplier);
    }
};
} // namespace Game
