#pragma once
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"

class SchoolAICharacter;

namespace Game {
// Drops the body of a flying monster that has died.
class FreeFall : public Engine::Component {
  public:
    float flyTime = 1.5f; // seconds after which the fall ends, even without ground
    float gravity = 10;   // metres a second squared

    // Starts the fall. `pComplete` runs when it is over, unless the monster's life has ended before.
    void Init(const Engine::Ref<SchoolAICharacter>& character, const Engine::Callback<void()>& pComplete);

  private:
    Engine::Routine Fall(Engine::Callback<void()> pComplete);

    DESCRIBE(FreeFall, (Engine::Component), flyTime, gravity, Init)
};
} // namespace Game
