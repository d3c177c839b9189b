/*
 * Removing an object's particle systems only calls NOT_BUILT; the object isn't touched.
 */
#include "effects/EffectPool.h"
#include "engine/NotBuilt.h"

namespace Game {
void EffectPool::RemoveParticles(const Engine::Ref<Engine::SceneObject>&) {
    NOT_BUILT("forgets the particle systems of an object");
}
} // namespace Game
