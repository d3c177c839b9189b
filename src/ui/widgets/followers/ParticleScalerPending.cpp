/*
 * Registers ParticleScaler and ParticleCheck for reflection and defines their methods, whose
 * bodies consist of a NOT_BUILT call with the method's name. The multipliers and the particle
 * system passed in are neither read nor changed.
 */
#include "config/records/Levels.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "ui/widgets/followers/ParticleScaler.h"

REGISTER(Game::ParticleScaler)
REGISTER(Game::ParticleCheck)

auto Game::ParticleScaler::SetScaleMultiplier(float) -> void { NOT_BUILT("SetScaleMultiplier"); }

auto Game::ParticleScaler::SetParticleScaler(float) -> void { NOT_BUILT("SetParticleScaler"); }

auto Game::ParticleScaler::scalePs(Engine::ParticleSystem&, float) const -> void { NOT_BUILT("scalePs"); }

auto Game::ParticleCheck::checkMaterial() -> void { NOT_BUILT("checkMaterial"); }
