#pragma once
#include "combat/DamageCompent.h"
#include "engine/scene/SceneObject.h"
#include <memory>

// The body of a girl in a fight.
class SchoolPlayerCharacter : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> Model; // the current one
    DESCRIBE(SchoolPlayerCharacter, (Engine::Component), Model)
};

// What steers a unit in a fight.
class SchoolBaseController : public Engine::Component {
  public:
    std::shared_ptr<Game::DamageCompent> DamageCom; // its combat component
    DESCRIBE(SchoolBaseController, (Engine::Component))
};

// What steers a girl.
class SchoolPlayerController : public SchoolBaseController {
  public:
    Engine::Ref<SchoolPlayerCharacter> character;
    DESCRIBE(SchoolPlayerController, (SchoolBaseController), character)
};
