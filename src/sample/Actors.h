#pragma once
#include "engine/routine/Event.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

// What the sample scene is made of, besides the engine's own components.
namespace Sample {
// Walks after its prey along the navigation mesh, with the NavigationAgent on its object.
class Hunter : public Engine::Component {
  public:
    int id = 0; // of its row in the monster table
    void Follow(Engine::Ref<Engine::SceneObject> who);
    void Rest();
    void Frame() override;

  private:
    Engine::Ref<Engine::SceneObject> prey;
    DESCRIBE(Hunter, (Engine::Component), id, Follow, Rest)
};

// Jumps aside when something gets too close.
class Dodger : public Engine::Component {
  public:
    float speed = 6;      // metres a second
    float seconds = 0.5f; // of one jump
    Engine::Event<void()> landed;
    void Dodge();

  private:
    Engine::Routine Jump(Engine::Vec3 direction);
    int jumps = 0;

    DESCRIBE_CLASS(Dodger, (Engine::Component)) {
        MEMBERS(Dodger, speed, seconds, Dodge)
        d.Member("landed", &Dodger::landed, Engine::NotSaved);
    }
};

// Starts the script of its scene: "Arena" loads Arena.lua and calls Arena.Start. Does nothing while there are no
// scripts. The callbacks of maps will do this.
class SceneScript : public Engine::Component {
  public:
    std::string script;
    void Started() override;
    DESCRIBE(SceneScript, (Engine::Component), script)
};
} // namespace Sample
