#pragma once
#include "engine/scene/SceneObject.h"

namespace Game {
class EffectPool {
  public:
    static void RemoveParticles(const Engine::Ref<Engine::SceneObject>& object); // forgets its particle systems
};
} // namespace Game
