#pragma once
#include "core/SimpleDictionary.h"
#include "engine/scene/Component.h"

namespace Engine {
class UiText;
}

namespace Game {
// Shows how well the link to the room server works: frame rate, ping, received bytes and lost pings. Without an overlay
// its static methods do nothing.
class UI_PvpDebug : public Engine::Component {
  public:
    static inline Engine::Ref<UI_PvpDebug> Ins; // the newest

    static void AddBytes(int n);
    static void SendPing(int frameIdx);
    static void OnPingRsp(int frameIdx);

    void Started() override;
    void Frame() override;
    void PhysicsStep() override;

    DESCRIBE(UI_PvpDebug, (Engine::Component), Ins, AddBytes, SendPing, OnPingRsp)

  private:
    void ShowLink();

    Engine::Ref<Engine::UiText> _txtFPS;
    Engine::Ref<Engine::UiText> _txtPing;
    Engine::Ref<Engine::UiText> _txtBytes;
    Engine::Ref<Engine::UiText> _txtLost;
    int _nFrameCount = 0;     // since the last update of the frame rate
    int _fixedFrameCount = 0; // physics steps; also the number of each ping
    float _lastTime = 0;      // real time of that update
    int _totalBytes = 0;

    // Of the present window of 60 steps
    float _pingTime = 0; // seconds, of all answered pings
    int _pingSendCount = 0;
    int _pingRecvCount = 0;
    SimpleDictionary<int, float> _dicPing; // when each open ping was sent
};
} // namespace Game
