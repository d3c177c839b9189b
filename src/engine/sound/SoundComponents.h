#pragma once
#include "engine/scene/Component.h"

namespace Engine {
// Where sounds come from. Posting needs none: it only holds settings.
class SoundEmitter final : public Component {
  public:
    bool heedsEnvironments = true;

  private:
    DESCRIBE(SoundEmitter, (Component), heedsEnvironments)
};

// Where sounds are heard, such as a camera or the player.
class AudioListener final : public Component {
    DESCRIBE(AudioListener, (Component))
};

// Initialises the sound engine, and puts it to sleep while the phone shows another app.
class SoundStarter final : public Component {
  public:
    void Created() override;
    void Paused(bool isPaused) override;

  private:
    DESCRIBE(SoundStarter, (Component))
};
} // namespace Engine
