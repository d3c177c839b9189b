#pragma once
#include "engine/scene/SceneObject.h"

// The body of a girl in a fight.
class SchoolPlayerCharacter : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> Model; // the current one
    DESCRIBE(SchoolPlayerCharacter, (Engine::Component), Model)
};

// What steers a girl in a fight.
class SchoolPlayerController : public Engine::Component {
  public:
    Engine::Ref<SchoolPlayerCharacter> character;
    DESCRIBE(SchoolPlayerController, (Engine::Component), character)
};
