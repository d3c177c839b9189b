#pragma once
#include "engine/scene/Component.h"

namespace Game {
// Where a voice chat would plug in. No such service is behind it, so nothing here has any effect.
class Voice : public Engine::Component {
  public:
    void JoinRoom(const std::string& roomName) {}

    void ExitRoom(const std::string& roomName) {}

    void ActiveMic(bool bOpen) {}

    void ActiveSpeaker(bool bOpen) {}

    void Pause() {}

    void Resume() {}

    void AvoidPlayer(bool isAvoid) {}

    DESCRIBE(Voice, (Engine::Component), JoinRoom, ExitRoom, ActiveMic, ActiveSpeaker, Pause, Resume, AvoidPlayer)
};
} // namespace Game
