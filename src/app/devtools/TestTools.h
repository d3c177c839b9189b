#pragma once
#include "engine/NotBuilt.h"
#include "engine/scene/Component.h"

// The test SDK, which records the game's performance.
class qTrayInterface {
  public:
    struct Recording {
        std::string gameID;
        std::string version;
        bool profiler = false;
        bool capture = false;
        bool network = false;
        bool resAnalyzer = false;
        std::string userId;
        std::string comment;
        bool resource = false;
        bool basic = false;
        bool memory = false;
        bool wwise = false;
        bool stack = false;
    };

    static void StartRecord(const Recording& recording) { NOT_BUILT("starts a recording"); }

    static void StopRecord() { NOT_BUILT("stops the recording"); }

    static void StopRecordAndUpload(bool compress, bool internet) { NOT_BUILT("stops and uploads the recording"); }

    static void SetUploadIP(const std::string& ip, int port) { NOT_BUILT("chooses where uploads go"); }
};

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
