#pragma once
#include "engine/reflect/Describe.h"
#include <string>

namespace Morvane::test::autotest {
// A log of messages of the network, in files named "NetworkDetail_1" and so on. Whoever sends or receives may add to it
// from any thread, while it is on.
class NetworkDetail {
  public:
    struct NetMessage {
        std::string Tag;
        std::string Cmd;
        int Size = 0;
        DESCRIBE(NetMessage, (), Tag, Cmd, Size)
    };

    static inline int MaxMsgSize = 40000; // so many waiting messages are written at once

    static bool Enabled();
    static void Add(NetMessage message); // forgets it while the log is off
    // Throws unless the folder is that of a recording.
    static void SetOutputPath(const std::string& outputPath);
    // Switching off writes the rest, and waits until all is written.
    static void SetState(bool state);
    // Writes what waits as the next file, in the background.
    static void Output();
    // Does so once enough messages wait.
    static void OutputIfDue();

    DESCRIBE(NetworkDetail, (), MaxMsgSize, Enabled, Add, SetOutputPath, SetState, Output)
};
} // namespace Morvane::test::autotest
