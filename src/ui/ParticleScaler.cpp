#include "ui/ParticleScaler.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::ParticleScaler)

namespace Game {
void ParticleScaler::SetScaleMultiplier(float value) {
    multiplier = value;
    NOT_BUILT("rescales the particle systems below");
}
} // namespace Game
