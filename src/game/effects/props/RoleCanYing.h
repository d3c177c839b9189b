#pragma once
#include "engine/scene/Component.h"

namespace Engine {
class Material;
class Mesh;
} // namespace Engine

// Leaves a trail of afterimages behind the skinned mesh on its object.
class RoleCanYing : public Engine::Component {
  public:
    Engine::Ref<Engine::Material> material;
    float interval = 0.2f; // seconds between two afterimages
    float lifeCycle = 2;   // seconds over which each one fades

    void NotifyEnableCanYing() { enable = true; }

    void NotifyDisableCanYing() { enable = false; }

    void Frame() override;

  private:
    bool enable = false;
    float lastCombinedTime = 0;

    DESCRIBE(RoleCanYing, (Engine::Component), material, interval, lifeCycle, NotifyEnableCanYing, NotifyDisableCanYing)
};

// Fades out one afterimage, and then destroys its object, mesh and material.
class CanYingFadeOut : public Engine::Component {
  public:
    float lifeCycle = 0; // seconds
    float startTime = 0;
    Engine::Ref<Engine::Mesh> mesh;
    Engine::Ref<Engine::Material> mat;

    void DestroyImmediate();

    void Frame() override;

    void Destroyed() override { DestroyImmediate(); }

    DESCRIBE(CanYingFadeOut, (Engine::Component), lifeCycle, startTime, DestroyImmediate)
};
