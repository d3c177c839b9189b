#pragma once
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

// The two actors of the sample scene.
namespace Sample {
// Walks after its prey along the navigation mesh, with the NavigationAgent on its object.
class Hunter : public Engine::Component {
  public:
    void Follow(Engine::Ref<Engine::SceneObject> who);
    void Rest();
    void Frame() override;

  private:
    Engine::Ref<Engine::SceneObject> prey;
    DESCRIBE(Hunter, (Engine::Component), Follow, Rest)
};

// Jumps aside when something gets too close.
class Dodger : public Engine::Component {
  public:
    float speed = 6;      // metres a second
    float seconds = 0.5f; // of one jump
    void Dodge();

  private:
    Engine::Routine Jump(Engine::Vec3 direction);
    int jumps = 0;
    DESCRIBE(Dodger, (Engine::Component), speed, seconds, Dodge)
};
} // namespace Sample
