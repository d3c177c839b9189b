/*
 * Writes for each frame how much four Android traffic counters have grown since the row before.
 * The order in which Read returns them is the order of the columns.
 */
#include "app/devtools/recorder/AndroidPerf.h"
#include "app/devtools/recorder/RecordFolder.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"

REGISTER(Morvane::test::autotest::AndroidOSData)

namespace Morvane::test::autotest {
using namespace Engine;

void AndroidOSData::Init() {
    constexpr std::string_view process = "android/os/Process";
    constexpr std::string_view traffic = "android/net/TrafficStats";
    // The last argument is the Java signature: "()I" takes nothing and returns an int, "(I)J"
    // takes an int and returns a long.
    myPid = Phone::Find(process, "myPid", "()I");
    myUid = Phone::Find(process, "myUid", "()I");
    uidReceived = Phone::Find(traffic, "getUidRxBytes", "(I)J");
    uidSent = Phone::Find(traffic, "getUidTxBytes", "(I)J");
    totalReceived = Phone::Find(traffic, "getTotalRxBytes", "()J");
    totalSent = Phone::Find(traffic, "getTotalTxBytes", "()J");
}

AndroidPerf::AndroidPerf(const std::string& path) {
    RecordFolder::Check(path);
    // Has to come before GetUid and Read, which call the methods looked up here.
    osData.Init();
    uid = osData.GetUid();
    // Without this start the first row would hold all traffic since the phone started.
    last = Read();
    m_sw = File::Stream(path + "/_androidperf.tab", File::Mode::Create);
    m_sw.Write("values\n");
}

AndroidPerf::Counters AndroidPerf::Read() const {
    return {osData.GetUidRxBytes(uid), osData.GetUidTxBytes(uid), osData.GetTotalRxBytes(), osData.GetTotalTxBytes()};
}

void AndroidPerf::Record(int frame) {
    const Counters now = Read();
    std::string row = std::to_string(frame);
    // A growth of 1536 bytes becomes "@@1.5", and none becomes "@@0".
    for (std::size_t i = 0; i < now.size(); ++i)
        row += Text::Format("@@{0:0.##}", static_cast<float>(now[i] - last[i]) / 1024);
    m_sw.Write(row + "\n");
    last = now;
}
} // namespace Morvane::test::autotest
