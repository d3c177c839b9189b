#pragma once
#include "engine/scene/Component.h"

namespace Engine {
// What plays an authored scene: it advances once a frame, after the frame hooks and before the late ones. Callbacks may
// start, stop and destroy players at any time. A disabled one stands still.
class ScenePlayer : public Component {
  public:
    virtual bool IsPlaying() const = 0;

  protected:
    void Enlist(); // for as long as it is busy

    virtual bool IsBusy() const { return IsPlaying(); }

    virtual void Advance(double seconds, double realSeconds) = 0;

  private:
    friend struct ScenePlayers;
    bool enlisted = false;
    DESCRIBE(ScenePlayer, (Component), IsPlaying)
};
} // namespace Engine
