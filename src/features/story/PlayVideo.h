#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"

namespace Game {
// Plays a film once its object is shown.
class PlayVideo : public Engine::Component {
  public:
    std::string videoPath; // below "Raw/" it lies in the writable folder
    bool canskip = false;
    bool canReplay = false;
    bool bRightSkipBtn = false;
    bool needCloseMusicVolume = false;
    Engine::Callback<void()> preparedCall; // the film is ready to play
    Engine::Callback<void()> callback;     // it has ended or was skipped

    void Started() override;

    DESCRIBE(PlayVideo, (Engine::Component), videoPath, canskip, canReplay, bRightSkipBtn, needCloseMusicVolume)
};
} // namespace Game
