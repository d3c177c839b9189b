#pragma once
#include "engine/reflect/Describe.h"
#include <string>

namespace Morvane::test::autotest {
// What a recording takes, and what it says of itself.
struct Recording {
    std::string gameID;
    std::string version;
    bool profiler = false;    // the engine's profiler
    bool capture = false;     // a screenshot in every 30th frame
    bool network = false;     // traffic, on Android
    bool resAnalyzer = false; // the loaded resources, twice a second
    std::string userId;
    std::string comment;

    // What the native library measures, on Android.
    bool resource = false;
    bool basic = false;
    bool memory = false;
    bool wwise = false;
    bool stack = false;

    bool IsNative() const { return resource || basic || memory || wwise || stack; }
};

// The recorder of the game's performance, as the game and its scripts reach it. See docs/devtools.md.
class qTrayInterface {
  public:
    static inline bool m_setUploadIP = false; // uploads go to a chosen address, and never to the public server

    static void StartRecord(const Recording& recording);
    static void StopRecord();
    static void StopRecordAndUpload(bool compress, bool internet);
    static void SetUploadIP(const std::string& ip, int port);

  private:
    static void StartFromScript(const std::string& gameID, const std::string& version, bool profiler, bool capture,
                                bool network, bool resAnalyzer, const std::string& userId, const std::string& comment,
                                bool resource, bool basic, bool memory, bool wwise, bool stack);

    DESCRIBE_CLASS(qTrayInterface, ()) {
        MEMBERS(qTrayInterface, m_setUploadIP, StopRecord, StopRecordAndUpload, SetUploadIP)
        d.Member("StartRecord", &qTrayInterface::StartFromScript);
    }
};
} // namespace Morvane::test::autotest
