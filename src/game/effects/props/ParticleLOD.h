#pragma once
#include "engine/scene/SceneObject.h"

// Shows the finer parts of an effect as far as the effect quality allows.
class ParticleLOD : public Engine::Component {
  public:
    // The effect pool also calls it, for effects that it hands out without activating them.
    void Enabled() override;

    Engine::Ref<Engine::SceneObject> LOD_M; // from middle quality on
    Engine::Ref<Engine::SceneObject> LOD_H; // at high quality

    DESCRIBE(ParticleLOD, (Engine::Component), LOD_M, LOD_H)
};
