#pragma once
#include "engine/scene/Component.h"

// Where the player hears from. Its object lasts as long as the game.
class SoundListener : public Engine::Component {
  public:
    static bool IsInitialized() { return static_cast<bool>(instance); }

    static Engine::Ref<SoundListener> Get(); // makes it when it is missing

  private:
    static inline Engine::Ref<SoundListener> instance;
};
