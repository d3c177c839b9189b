#pragma once
#include "engine/device/Phone.h"
#include "engine/io/File.h"
#include <array>

namespace Morvane::test::autotest {
// The traffic that Android has counted since the phone started, in bytes. What can't be looked up is 0.
class AndroidOSData {
  public:
    void Init();

    int GetPid() const { return static_cast<int>(Engine::Phone::Number(myPid)); }

    int GetUid() const { return static_cast<int>(Engine::Phone::Number(myUid)); }

    std::int64_t GetUidRxBytes(int uid) const { return Engine::Phone::Number(uidReceived, {uid}); }

    std::int64_t GetUidTxBytes(int uid) const { return Engine::Phone::Number(uidSent, {uid}); }

    std::int64_t GetTotalRxBytes() const { return Engine::Phone::Number(totalReceived); }

    std::int64_t GetTotalTxBytes() const { return Engine::Phone::Number(totalSent); }

  private:
    using Method = std::shared_ptr<Engine::PhoneMethod>;
    Method myPid;
    Method myUid;
    Method uidReceived; // by one user, which is one app
    Method uidSent;
    Method totalReceived;
    Method totalSent;

    DESCRIBE(AndroidOSData, (), Init, GetPid, GetUid, GetUidRxBytes, GetUidTxBytes, GetTotalRxBytes, GetTotalTxBytes)
};

// Writes a row of traffic for each frame: frame, then KB received and sent by the app, received and sent by the phone.
class AndroidPerf {
  public:
    // Throws unless the folder is that of a recording.
    explicit AndroidPerf(const std::string& path);

    void Record(int frame);

  private:
    using Counters = std::array<std::int64_t, 4>;
    Counters Read() const;

    AndroidOSData osData;
    int uid = 0;
    Counters last{};
    Engine::File::Stream m_sw;
};
} // namespace Morvane::test::autotest
