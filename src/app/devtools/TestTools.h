#pragma once
#include "engine/NotBuilt.h"
#include "engine/scene/Component.h"

// The panel for trying sounds.
class WwiseOptimize : public Engine::Component {
  public:
    void Started() override { NOT_BUILT("shows the sound test panel"); }
};

namespace RemoteDebugger {
// The server of the remote scene inspector.
class RemoteServer : public Engine::Component {
  public:
    void Started() override { NOT_BUILT("listens for the inspector"); }
};
} // namespace RemoteDebugger

namespace TesselSDK {
// The agent of automated UI tests.
class TesselSdkInit {
  public:
    static void DestorySDK() { NOT_BUILT("removes the agent"); }
};
} // namespace TesselSDK
